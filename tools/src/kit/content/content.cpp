#include "kit/content/content.h"

#include <filesystem>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/atlas.h"
#include "kit/content/drawing.h"
#include "kit/content/fault.h"
#include "kit/content/names.h"
#include "kit/content/sheet.h"

namespace kit {
namespace {

namespace fs = std::filesystem;

constexpr char kColours[] = "art/colours.txt", kShared[] = "art/shared.svg";

std::string Read(const std::string& file) {
  if (auto text = engine::ReadFile(file)) return *std::move(text);
  throw Fault(file, "there is no such file");
}

DrawingKit ReadDrawingKit(const std::string& assets) {
  const std::string colours = assets + "/" + kColours, shared = assets + "/" + kShared;
  return DrawingKit::Read(colours, Read(colours), shared, Read(shared));
}

bool IsDrawing(const std::string& file) {
  return file.ends_with(".svg") || file.ends_with(".family");
}

// The drawings of a file or a folder, called by their folder and name below art/ ("kit/button").
std::vector<Drawing> FindDrawings(const DrawingKit& kit, const std::string& assets,
                                  const std::string& source) {
  const fs::path path = assets + "/" + source;
  std::vector<std::string> files;
  if (fs::is_directory(path)) {
    for (const std::string& name : engine::ListFolder(path))
      if (IsDrawing(name)) files.push_back(path / name);
  } else {
    files.push_back(path);
  }
  std::vector<Drawing> drawings;
  for (const std::string& file : files) {
    std::string folder = fs::relative(fs::path(file).parent_path(), assets + "/art");
    folder = folder == "." ? "" : folder + "/";
    for (Drawing& drawing : ReadDrawings(kit, file, Read(file))) {
      drawing.name = folder + drawing.name;
      drawings.push_back(std::move(drawing));
    }
  }
  return drawings;
}

std::vector<Picture> RasteriseAll(const std::vector<Drawing>& drawings, float scale) {
  std::vector<Picture> pictures(drawings.size());
  ForAll(drawings.size(), [&](size_t i) { pictures[i] = Rasterise(drawings[i], scale); });
  return pictures;
}

// Turns the rules into jobs.
class Planner {
 public:
  explicit Planner(const ContentFolders& folders)
      : folders_(folders), drawingKit_(ReadDrawingKit(folders.assets)) {}

  void Add(const Rule& rule) {
    static const std::map<std::string, void (Planner::*)(const Rule&)> kinds = {
        {"atlas", &Planner::AddAtlas},
        {"pictures", &Planner::AddPictures},
        {"sheet", &Planner::AddSheet},
        {"file", &Planner::AddFile},
        {"font", &Planner::AddFont}};
    const auto kind = kinds.find(rule.kind);
    if (kind == kinds.end()) throw Fault(rule.file, rule.line, "there is no kind \"" + rule.kind + "\"");
    (this->*kind->second)(rule);
  }
  const std::vector<Job>& jobs() const { return jobs_; }

 private:
  float Scale(const Rule& rule, const std::string& word) {
    const auto scale = engine::ParseNumber(word);
    if (!scale || *scale <= 0 || *scale > 16)
      throw Fault(rule.file, rule.line, "\"" + word + "\" is no scale");
    return float(*scale);
  }
  // The drawings of a source that a rule names; without any the source is missing.
  std::vector<Drawing> Find(const Rule& rule, const std::string& source) {
    if (!fs::exists(folders_.assets + "/" + source))
      throw Fault(rule.file, rule.line, "there is no " + folders_.assets + "/" + source);
    auto drawings = FindDrawings(drawingKit_, folders_.assets, source);
    if (drawings.empty()) throw Fault(rule.file, rule.line, "nothing is drawn in " + source);
    return drawings;
  }
  std::vector<std::string> DrawingSources() const {
    return {folders_.code + "/content", folders_.assets + "/" + kColours, folders_.assets + "/" + kShared};
  }

  void AddAtlas(const Rule& rule) {
    rule.Need(3, "atlas NAME SCALE SOURCE...");
    const float scale = Scale(rule, rule.words[1]);
    Job job{"atlas " + rule.words[0], DrawingSources(), rule.words[1], {}};
    std::vector<Drawing> drawings;
    for (size_t i = 2; i < rule.words.size(); ++i) {
      job.sources.push_back(folders_.assets + "/" + rule.words[i]);
      for (Drawing& drawing : Find(rule, rule.words[i])) {
        names_.Add(drawing.name + ".png", rule);
        drawings.push_back(std::move(drawing));
      }
    }
    job.make = [name = rule.words[0], scale, drawings = std::move(drawings)] {
      std::vector<Product> products;
      for (AtlasPage& page : PackAtlas(name, RasteriseAll(drawings, scale))) {
        const std::string file =
            "atlas/" + name + (products.empty() ? "" : "_" + std::to_string(products.size() / 2));
        products.push_back({{file + ".png"}, ToPng(page.pixels)});
        products.push_back({{file + ".json"}, std::move(page.sprites)});
      }
      return products;
    };
    jobs_.push_back(std::move(job));
  }

  void AddPictures(const Rule& rule) {
    rule.Need(2, "pictures SCALE SOURCE [NAME...]");
    const float scale = Scale(rule, rule.words[0]);
    auto drawings = Find(rule, rule.words[1]);
    if (rule.words.size() > 2 && drawings.size() != 1)
      throw Fault(rule.file, rule.line, "names of their own are for single drawings");
    for (Drawing& drawing : drawings) {
      std::vector<std::string> names(rule.words.begin() + 2, rule.words.end());
      if (names.empty()) names.push_back(drawing.name);
      for (std::string& name : names) names_.Add(name += ".png", rule);
      // The drawing's text is the source: one changed member of a family is made alone.
      std::vector<std::string> sources = {folders_.code + "/content"};
      std::string settings = rule.words[0] + "\n" + drawing.svg;
      jobs_.push_back({"picture " + names[0], std::move(sources), std::move(settings),
                       [names, scale, drawing = std::move(drawing)]() -> std::vector<Product> {
                         return {{names, ToPng(Rasterise(drawing, scale).pixels)}};
                       }});
    }
  }

  void AddSheet(const Rule& rule) {
    rule.Need(4, "sheet NAME SCALE COLUMNS SOURCE");
    const std::string name = rule.words[0] + ".png";
    const float scale = Scale(rule, rule.words[1]);
    const int columns = int(Scale(rule, rule.words[2]));
    names_.Add(name, rule);
    Job job{"sheet " + name, DrawingSources(), rule.words[1] + " " + rule.words[2], {}};
    job.sources.push_back(folders_.assets + "/" + rule.words[3]);
    job.make = [name, scale, columns, drawings = Find(rule, rule.words[3])]() -> std::vector<Product> {
      return {{{name}, ToPng(Grid(RasteriseAll(drawings, scale), columns))}};
    };
    jobs_.push_back(std::move(job));
  }

  void AddFile(const Rule& rule) {
    rule.Need(2, "file SOURCE NAME...");
    const std::string source = folders_.assets + "/" + rule.words[0];
    if (!fs::is_regular_file(source)) throw Fault(rule.file, rule.line, "there is no " + source);
    std::vector<std::string> names(rule.words.begin() + 1, rule.words.end());
    for (std::string& name : names) names_.Add(name += fs::path(source).extension(), rule);
    jobs_.push_back({"file " + names[0],
                     {source},
                     engine::ToText(double(names.size())),
                     [source, names]() -> std::vector<Product> {
                       return {{names, Read(source)}};
                     }});
  }

  void AddFont(const Rule& rule) {
    rule.Need(2, "font NAME FACE...");
    const std::string name = rule.words[0] + ".font";
    names_.Add(name, rule);
    std::string faces;
    for (size_t i = 1; i < rule.words.size(); ++i) faces += rule.words[i] + "\n";
    jobs_.push_back({"font " + name, {}, faces, [name, faces]() -> std::vector<Product> {
                       return {{{name}, faces}};
                     }});
  }

  const ContentFolders& folders_;
  DrawingKit drawingKit_;
  NameList names_;
  std::vector<Job> jobs_;
};

}  // namespace

BuildReport BuildContent(const ContentFolders& folders) {
  const std::string file = folders.assets + "/names.txt";
  Planner planner(folders);
  BuildReport wrong;
  for (const Rule& rule : ReadRules(file, Read(file))) {
    try {
      planner.Add(rule);
    } catch (const std::exception& error) {
      wrong.faults.push_back(error.what());
    }
  }
  if (!wrong.faults.empty()) return wrong;
  ProductFolder products(folders.products);
  products.Run(planner.jobs());
  return products.Finish();
}

std::vector<Picture> DrawPictures(const std::string& assets, const std::string& source, float scale) {
  return RasteriseAll(FindDrawings(ReadDrawingKit(assets), assets, source), scale);
}

}  // namespace kit
