/*
 * Turns SVG files, and families that make many drawings from a few patterns, into pictures.
 * DrawingKit::Read gathers the colours and shared definitions first, since ReadDrawings puts them
 * into each drawing's text. A Drawing thus holds complete SVG, which Rasterise parses for its
 * size, pivot and border and then renders through librsvg and cairo. Faults name the source file,
 * with a line where one is known.
 */
#include "kit/content/drawing.h"

#include <librsvg/rsvg.h>

#include <filesystem>
#include <pugixml.hpp>
#include <sstream>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/fault.h"

namespace kit {
namespace {

using Values = std::map<std::string, std::string, std::less<>>;

int LineAt(std::string_view text, ptrdiff_t offset) {
  return 1 + int(std::count(text.begin(),
                            text.begin() + std::clamp<ptrdiff_t>(offset, 0, ptrdiff_t(text.size())), '\n'));
}

pugi::xml_document ParseXml(const std::string& file, std::string_view text) {
  pugi::xml_document document;
  const auto result =
      document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
  if (!result) throw Fault(file, LineAt(text, result.offset), result.description());
  return document;
}

std::string InnerXml(const pugi::xml_node& node) {
  std::ostringstream out;
  for (const auto& child : node.children()) child.print(out, "", pugi::format_raw);
  return out.str();
}

// Fills the gaps "{name}"; what is filled in may have gaps of its own.
std::string Fill(const std::string& file, std::string text, const std::vector<const Values*>& sources) {
  size_t from = 0;
  for (int filled = 0;;) {
    const size_t open = text.find('{', from);
    if (open == std::string::npos) return text;
    const size_t close = text.find('}', open);
    // A brace that isn't closed gives an empty name and so normally ends in the fault below. All
    // braces count as gaps, so a <style> with CSS rules can't stand in a drawing.
    const std::string name = close == std::string::npos ? "" : text.substr(open + 1, close - open - 1);
    const std::string* value = nullptr;
    // The first source that knows the name wins, so callers put the most particular one first.
    for (const Values* source : sources) {
      const auto found = source->find(name);
      if (found == source->end()) continue;
      value = &found->second;
      break;
    }
    if (!value) throw Fault(file, "nothing is named {" + name + "}");
    // Two values that name each other would be filled in for ever. The limit counts all
    // replacements in one text, not the depth.
    if (++filled > 100'000) throw Fault(file, "{" + name + "} stands for itself");
    text.replace(open, close - open + 1, *value);
    // Searching resumes at the start of the inserted value, so its own gaps are found: {edge}
    // becomes {red}, and that becomes #f00.
    from = open;
  }
}

std::string WithDefinitions(const DrawingKit& kit, const std::string& file, std::string svg) {
  const size_t root = svg.find("<svg");
  const size_t end = root == std::string::npos ? root : svg.find('>', root);
  if (end == std::string::npos) throw Fault(file, "there is no <svg> in it");
  // The definitions go right behind the root's opening tag, ahead of what refers to them.
  return svg.insert(end + 1, kit.definitions);
}

}  // namespace

DrawingKit DrawingKit::Read(const std::string& coloursFile, std::string_view colours,
                            const std::string& sharedFile, std::string_view shared) {
  DrawingKit kit;
  int number = 0;
  for (const std::string& line : engine::Split(colours, '\n')) {
    // Counts blank lines and comments too, so that a fault names the line as an editor shows it.
    ++number;
    std::istringstream words{line};
    std::string name, colour;
    if (!(words >> name) || name[0] == '#') continue;
    if (!(words >> colour)) throw Fault(coloursFile, number, "\"" + name + "\" has no colour");
    // A later line with the same name replaces the earlier one, and words after the colour are
    // ignored.
    kit.colours[name] = colour;
  }
  const auto document = ParseXml(sharedFile, shared);
  // Filled once and with the colours alone, so shared definitions can't use the values of a
  // family's member.
  kit.definitions = "<defs>" + Fill(sharedFile, InnerXml(document.child("svg")), {&kit.colours}) + "</defs>";
  return kit;
}

std::vector<Drawing> ReadDrawings(const DrawingKit& kit, const std::string& file, std::string_view text) {
  const std::filesystem::path path = file;
  if (path.extension() != ".family") {
    ParseXml(file, text);  // tells the line of a slip, which the rasteriser doesn't
    return {{path.stem(), file, WithDefinitions(kit, file, Fill(file, std::string(text), {&kit.colours}))}};
  }
  const auto document = ParseXml(file, text);
  const auto family = document.child("family");
  Values defaults;
  for (const auto& attribute : family.attributes()) defaults[attribute.name()] = attribute.value();
  std::vector<std::pair<std::string, std::string>> patterns;  // the end of their names, and what they draw
  // Stands outside the condition because the svg nodes below are handles into it.
  pugi::xml_document model;
  // Takes the patterns from another family beside this one, while defaults and members stay this
  // file's own. A missing file is read as empty text, which pugixml refuses for want of a root
  // element.
  if (const std::string like = family.attribute("like").value(); !like.empty()) {
    const std::string other = path.parent_path() / like;
    model = ParseXml(other, engine::ReadFile(other).value_or(""));
  }
  for (auto svg : (model.first_child() ? model.child("family") : family).children("svg")) {
    const std::string ending = svg.attribute("ending").value();
    // Removed so that it doesn't end up in the drawing's SVG.
    svg.remove_attribute("ending");
    std::ostringstream text;
    svg.print(text, "", pugi::format_raw);
    patterns.emplace_back(ending, text.str());
  }
  std::vector<Drawing> drawings;
  for (const auto& member : family.children("picture")) {
    Values values;
    for (const auto& attribute : member.attributes()) values[attribute.name()] = attribute.value();
    // Set after the attributes, so the member's content wins over an attribute called body.
    values["body"] = InnerXml(member);
    const std::string name = values["name"];
    if (name.empty()) throw Fault(file, LineAt(text, member.offset_debug()), "a picture without a name");
    // Combines the member with all patterns: "red" with the endings "" and "_big" gives "red" and
    // "red_big".
    for (const auto& [ending, pattern] : patterns) {
      const std::string svg = Fill(file + " (" + name + ")", pattern, {&values, &defaults, &kit.colours});
      drawings.push_back({name + ending, file, WithDefinitions(kit, file, svg)});
    }
  }
  return drawings;
}

Picture Rasterise(const Drawing& drawing, float scale) {
  const auto document = ParseXml(drawing.file, drawing.svg);
  const auto root = document.child("svg");
  float box[4] = {0, 0, 0, 0};
  std::istringstream numbers{root.attribute("viewBox").value()};
  if (!(numbers >> box[0] >> box[1] >> box[2] >> box[3]) || box[2] <= 0 || box[3] <= 0)
    throw Fault(drawing.file, "its viewBox says no size");

  Picture picture;
  picture.name = drawing.name;
  picture.perUnit = scale * 100;
  // The small deduction keeps a rounding error from adding a pixel: 64.005 gives 64, while 64.5
  // still gives 65.
  picture.pixels = Pixels(int(std::ceil(box[2] * scale - 0.01f)), int(std::ceil(box[3] * scale - 0.01f)));
  const auto find = [&](const char* id) {
    return root.find_node(
        [id](const pugi::xml_node& node) { return std::string_view(node.attribute("id").value()) == id; });
  };
  if (const auto pivot = find("pivot")) {
    // A fraction of the size, with y turned to count from the bottom. In a viewBox of 0 0 100 50,
    // a pivot at 50, 10 becomes 0.5, 0.8.
    picture.pivot[0] = (pivot.attribute("cx").as_float() - box[0]) / box[2];
    picture.pivot[1] = 1 - (pivot.attribute("cy").as_float() - box[1]) / box[3];
  }
  if (const auto stretch = find("stretch")) {
    const float x = stretch.attribute("x").as_float() - box[0],
                y = stretch.attribute("y").as_float() - box[1];
    // Left, bottom, right and top, in pixels. In a box of 100 by 50 at scale 2, a stretch at 10, 5
    // that is 80 wide and 30 high gives 20, 30, 20, 10.
    picture.border[0] = x * scale;
    picture.border[1] = (box[3] - y - stretch.attribute("height").as_float()) * scale;
    picture.border[2] = (box[2] - x - stretch.attribute("width").as_float()) * scale;
    picture.border[3] = y * scale;
  }

  GError* error = nullptr;
  RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawing.svg.data()),
                                                 drawing.svg.size(), &error);
  if (handle) {
    // Cairo draws straight into the picture's bytes, so these mustn't be resized before the
    // surface is destroyed. Its ARGB32 is premultiplied and in the machine's byte order.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        picture.pixels.bytes.data(), CAIRO_FORMAT_ARGB32, picture.pixels.width, picture.pixels.height,
        picture.pixels.width * 4);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle all{0, 0, double(picture.pixels.width), double(picture.pixels.height)};
    rsvg_handle_render_document(handle, context, &all, &error);
    cairo_destroy(context);
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
  }
  // Set by loading or by rendering. The message is copied before the error is freed, and the
  // handle is released by now, so throwing leaks nothing.
  if (error) {
    const std::string text = error->message;
    g_error_free(error);
    throw Fault(drawing.file, drawing.name + ": " + text);
  }
  return picture;
}

}  // namespace kit
