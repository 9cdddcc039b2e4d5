/*
 * Turns an XML file into trees of sleeping objects, in steps small enough to spread over many
 * frames. Work's constructor parses the file; Build then calls Step until its time is up. Step
 * keeps a fixed order: first all objects and their components, then the components' members, then
 * single values from overrides, then event bindings, and at the end the check for required
 * references. Problems are logged with their line, and the work goes on. The template loader
 * registered at the end uses the same reader, so one build can run inside another.
 */
#include "engine/scene/scene_reader.h"

#include <chrono>
#include <pugixml.hpp>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/text.h"
#include "engine/data/value_reader.h"
#include "engine/files/files.h"
#include "engine/scene/foresight.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

using pugi::xml_node;

constexpr std::string_view kExtensions[] = {".xml"};
constexpr int kDeepestTree = 200;  // a tree beyond that is broken or hostile

// As people name it: below the game's own folders.
std::string ShortName(const std::string& file) {
  // With the content folder "/g/content", "/g/content/ui/a.xml" becomes "ui/a.xml". Any other file
  // keeps its full path, by which ReportMissing knows that it isn't the game's.
  for (const std::string& folder : {ContentFolder(), SourceAssetsFolder()}) {
    if (!folder.empty() && file.starts_with(folder + "/")) return file.substr(folder.size() + 1);
  }
  return file;
}

// The files that are being built now, each inside the one before.
struct OpenFiles {
  std::vector<std::string> names;
};

Component* ComponentOf(const SceneObject& object, const TypeInfo& type, int place = 0) {
  // place goes down only at a component that matches, so 0 gives the first match and 1 the second;
  // null means there are too few.
  for (const std::unique_ptr<Component>& component : object.components()) {
    const TypeInfo* its = component->Type();
    if (its && its->Is(type) && place-- == 0) return component.get();
  }
  return nullptr;
}

}  // namespace

// The state of one file between two calls of Build. Nodes are handles into document, and the plain
// object and component pointers lead into the trees that roots owns, so both must outlast the
// lists of work.
struct SceneReader::Work {
  // An element that describes an object: to be made below `parent`, or there already.
  struct Part {
    xml_node node;
    SceneObject* parent;
    SceneObject* object;
    int depth;
  };
  struct Members {
    xml_node node;
    Component* component;
  };

  // When the file can't be read or parsed, the lists stay empty, so the first step ends the build
  // without any roots.
  explicit Work(std::string path) : file(std::move(path)) {
    const std::optional<std::string> bytes = ReadFile(file);
    if (!bytes) {
      error = "can't read " + file;
      return;
    }
    text = *bytes;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    if (!result) {
      error = Place(result.offset) + ": " + result.description();
      return;
    }
    const xml_node root = document.document_element();
    if (root.name() == std::string_view("Object")) {
      parts.push_back({root, nullptr, nullptr, 0});
    } else {
      PushObjects(root, nullptr, 0);
    }
    for (xml_node node = root; node; node = Next(node)) ++elements;
  }

  // In document order, without recursion.
  static xml_node Next(xml_node node) {
    if (node.first_child()) return node.first_child();
    while (node && !node.next_sibling()) node = node.parent();
    return node ? node.next_sibling() : xml_node();
  }

  std::string Place(ptrdiff_t offset) const {
    if (lineEnds.empty()) {
      for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '\n') lineEnds.push_back(ptrdiff_t(i));
      lineEnds.push_back(PTRDIFF_MAX);
    }
    const auto end = std::ranges::lower_bound(lineEnds, offset);
    return ShortName(file) + ":" + std::to_string(1 + (end - lineEnds.begin()));
  }
  void Report(xml_node node, const std::string& problem) const {
    LogError(Place(node.offset_debug()) + ": " + problem);
  }

  // What came later than the game may be made for a newer one: then it is no good as a whole.
  void ReportMissing(xml_node node, const std::string& problem) {
    Report(node, problem);
    const bool isOfGame = ShortName(file) != file;
    if (!isOfGame && error.empty()) error = problem;
  }

  // The stack's top comes next, so the first child goes on last.
  void PushObjects(xml_node node, SceneObject* parent, int depth) {
    for (xml_node child = node.last_child(); child; child = child.previous_sibling()) {
      if (child.name() == std::string_view("Object")) parts.push_back({child, parent, nullptr, depth});
    }
  }

  std::unique_ptr<SceneObject> Begin(xml_node node) {
    const std::string use = node.attribute("use").value();
    if (use.empty()) return SceneObject::MakeAsleep("");
    // use="kit/Button" is looked for as "kit/Button", then as "templates/kit/Button". When neither
    // can be had, an empty object takes its place, so that the element's attributes and children
    // are still read.
    for (const std::string& name : {use, "templates/" + use}) {
      const std::string path = ResourceSeenFrom(file, name, kExtensions),
                        from = ResourceFile(path, kExtensions);
      if (from.empty()) continue;
      // A template can be copied only when its build has ended, so one that is still being built,
      // directly or through others, can't be used.
      const std::vector<std::string>& open = PerRun<OpenFiles>().names;
      if (std::find(open.begin(), open.end(), from) != open.end()) {
        Report(node, "the template \"" + use + "\" contains itself");
        return SceneObject::MakeAsleep("");
      }
      const Ref<Template> found = LoadResource<Template>(path);
      if (!found) break;
      return detail::CopyAsleep(found->root());
    }
    ReportMissing(node, "there is no template \"" + use + "\"");
    return SceneObject::MakeAsleep("");
  }

  void Make(const Part& part) {
    // An override brings the object it is about; otherwise one is made here. It joins its parent
    // before its attributes are read, because their messages give its path and PutBefore needs its
    // siblings.
    SceneObject* object = part.object;
    if (!object) {
      if (part.depth > kDeepestTree) return Report(part.node, "is nested too deeply");
      std::unique_ptr<SceneObject> made = Begin(part.node);
      object = made.get();
      if (part.parent) {
        detail::AddAsleep(std::move(made), *part.parent);
        if (const auto before = part.node.attribute("before")) PutBefore(before.value(), part.node, *object);
      } else {
        roots.push_back(std::move(made));
      }
    }
    ReadAttributes(part.node, *object, part.parent && part.parent->placer());

    std::unordered_map<const TypeInfo*, int> seen;
    std::vector<Part> overrides;
    for (const xml_node child : part.node.children()) {
      const std::string_view name = child.name();
      if (child.type() != pugi::node_element || name == "Object") continue;
      if (name == "On") {
        bindings.emplace_back(child, object);
      } else if (name == "Override") {
        Override(child, *object, part.depth, overrides);
      } else if (const TypeInfo* type = TypeInfo::Find(name); type && type->component()) {
        // The n-th element of a type stands for the n-th component of it. If a template has one
        // Metronome, the first such element changes that one, and the second finds none at place 1
        // and adds another.
        Component* component = ComponentOf(*object, *type, seen[type]++);
        const bool isNew = !component;
        if (isNew) component = &object->AddOfType(*type->component(), {});
        members.push_back({child, component});
        // Only components made here are checked for required references; those of a template were
        // checked in its own build.
        if (isNew) added.push_back({child, component});
      } else {
        ReportMissing(child, object->Path() + ": there is no component \"" + std::string(name) + "\"");
      }
    }
    PushObjects(part.node, object, part.depth + 1);
    // They go on top of the child objects and in reverse, so overrides are done first and in
    // document order.
    parts.insert(parts.end(), overrides.rbegin(), overrides.rend());
  }

  void PutBefore(std::string_view name, xml_node node, SceneObject& object) {
    // Children are made in document order, so this finds siblings from the template and those
    // written earlier. Find also takes a path, hence the check that both have the same parent.
    SceneObject* const next = object.parent()->Find(name);
    if (!next || next->parent() != object.parent() || next == &object)
      return Report(node,
                    object.parent()->Path() + " has no \"" + std::string(name) + "\" to put this before");
    object.SetSiblingIndex(next->SiblingIndex());
  }

  // Either one member, path="Label:TextOrv.text" value="RETRY", or more about an object that the template
  // has.
  void Override(xml_node node, SceneObject& object, int depth, std::vector<Part>& overrides) {
    const std::string_view path = node.attribute("path").value();
    const size_t colon = path.find(':');
    // Of "Label:TextOrv.text" this is "Label". The search runs before the element's own child
    // objects are made, so it meets what the template brought.
    const std::string_view name = path.substr(0, colon);
    SceneObject* target = name.empty() || name == "." ? &object : object.Find(name);
    if (!target) target = object.FindBelow(name);
    if (!target)
      return Report(node, object.Path() + " has no object \"" + std::string(name) + "\" to override");
    if (colon == path.npos) {
      overrides.push_back({node, target->parent(), target, depth + 1});
      return;
    }
    const std::string_view member = path.substr(colon + 1);
    // A type's name may have points too, so the longest that is one counts.
    for (size_t point = member.rfind('.'); point != member.npos && point > 0;
         point = member.rfind('.', point - 1)) {
      // For "UiRect.position.x" the first try is "UiRect.position"; if that is no component here,
      // the next is "UiRect", which leaves "position.x" as the member.
      const TypeInfo* type = TypeInfo::Find(member.substr(0, point));
      Component* component = type ? ComponentOf(*target, *type) : nullptr;
      if (!component) continue;
      // Kept for later: values are set after the members of all components, so an override wins
      // over an attribute for the same member.
      values.push_back({node, component, std::string(member.substr(point + 1))});
      return;
    }
    Report(node, target->Path() + " has no component for \"" + std::string(member) + "\"");
  }

  void ReadAttributes(xml_node node, SceneObject& object, bool inInterface) {
    const TypeInfo* const rectType = TypeInfo::Find("UiRect");
    Component* rect = rectType ? ComponentOf(object, *rectType) : nullptr;
    const auto isOfRect = [rectType](const pugi::xml_attribute& attribute) {
      return rectType && rectType->FindField(attribute.name());
    };
    // A UiRect is added unasked when the parent has a placer or an attribute is one of its fields.
    // It has to be there before the loop, which sends x and y to it.
    if (!rect && rectType && (inInterface || std::ranges::any_of(node.attributes(), isOfRect)))
      rect = &object.AddOfType(*rectType->component(), {});
    // The anchor decides what the others mean.
    if (const auto anchor = node.attribute("anchor"); anchor && rect)
      Set(node, *rect, "anchor", anchor.value());

    const bool isOverride = node.name() == std::string_view("Override");
    for (const pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view name = attribute.name(), value = attribute.value();
      const auto number = [&](float before) {
        const std::optional<double> read = ParseNumber(value);
        if (!read)
          Report(node,
                 object.Path() + ": " + std::string(name) + " is no number: \"" + std::string(value) + "\"");
        return read ? float(*read) : before;
      };
      // These belong to Make, to Override and to the lines above. On an Override element "before"
      // isn't passed over, as only a new object is put in front of another.
      if (name == "use" || name == "anchor" || (name == "before" && !isOverride) ||
          (isOverride && name == "path"))
        continue;
      if (name == "name") {
        object.SetName(value);
      } else if (name == "tag") {
        object.tag = value;
      } else if (name == "layer") {
        object.layer = int(number(float(object.layer)));
      } else if (name == "active") {
        object.SetActive(attribute.as_bool());
      } else if (name == "rotation") {
        object.SetLocalRotation(number(object.LocalRotation()));
      } else if (name == "scale") {
        Vec2 scale = object.LocalScale();
        // "1.5" goes to both axes, "1.5 2" is read as a vector.
        if (value.find_first_of(" ,") == value.npos) {
          scale.x = scale.y = number(scale.x);
        } else {
          Read(node, object, name, value, kValueType<Vec2>, &scale);
        }
        object.SetLocalScale(scale);
      } else if (name == "z" || (!rect && (name == "x" || name == "y"))) {
        // z is the object's own in any case, x and y only without a UiRect; with one they go to
        // its position.
        Vec3 position = object.LocalPosition();
        float& axis = name == "x" ? position.x : name == "y" ? position.y : position.z;
        axis = number(axis);
        object.SetLocalPosition(position);
      } else if (name == "x" || name == "y") {
        Set(node, *rect, "position." + std::string(name), value);
      } else if (isOfRect(attribute)) {
        Set(node, *rect, name, value);
      } else {
        Report(node, object.Path() + ": an object has no \"" + std::string(name) + "\"");
      }
    }
  }

  // The nearest of that name or path: below, then beside, then further up.
  SceneObject* Find(SceneObject& object, std::string_view path) const {
    if (path.empty() || path == ".") return &object;
    const bool anywhere = path[0] == '#';
    // Each round searches below one object, then climbs to its parent, so nearer finds win; within
    // a round Find goes ahead of FindBelow. A name with # skips the climb.
    for (SceneObject* from = anywhere ? nullptr : &object; from; from = from->parent()) {
      if (SceneObject* found = from->Find(path)) return found;
      if (SceneObject* found = from->FindBelow(path)) return found;
    }
    path.remove_prefix(anywhere);
    // For "Splash/Logo" the root named "Splash" is asked for "Logo"; the name of a root alone
    // gives that root. Names that the climb didn't find end here as well.
    const std::string_view first = path.substr(0, path.find('/'));
    for (const std::unique_ptr<SceneObject>& root : roots) {
      if (root->name() != first) continue;
      if (first == path) return root.get();
      if (SceneObject* found = root->Find(path.substr(first.size() + 1))) return found;
    }
    for (const std::unique_ptr<SceneObject>& root : roots) {
      if (SceneObject* found = root->FindBelow(path)) return found;
    }
    return nullptr;
  }

  // --- Values ---

  ValueReader ReaderFor(xml_node node, SceneObject& object, const std::string& owner) const {
    ValueReader reader({}, [this, node, owner](const std::string& path, const std::string& problem) {
      Report(node, owner + (path.empty() || path[0] == '[' ? "" : ".") + path + ": " + problem);
    });
    reader.written = true;
    reader.file = file;
    // Text without a type gives the object itself if the reference takes it, otherwise its first
    // component that fits; "Name:Type" allows only that component. The object is held by
    // reference, so the reader is for use on the spot.
    reader.resolve = [this, &object](std::string_view text,
                                     const ValueType::Reference& reference) -> Tracked* {
      const size_t colon = text.find(':');
      SceneObject* const found = Find(object, text.substr(0, colon));
      if (!found || (colon == text.npos && reference.fits(*found))) return found;
      const TypeInfo* const type = colon == text.npos ? nullptr : TypeInfo::Find(text.substr(colon + 1));
      if (colon != text.npos) return type ? ComponentOf(*found, *type) : nullptr;
      for (const std::unique_ptr<Component>& component : found->components()) {
        if (reference.fits(*component)) return component.get();
      }
      return nullptr;
    };
    return reader;
  }

  void Read(xml_node node, SceneObject& object, std::string_view name, std::string_view text,
            const ValueType& type, void* value) const {
    ReaderFor(node, object, object.Path() + ": " + std::string(name)).Read(Json(text), type, value);
  }

  void Set(xml_node node, Component& component, std::string_view path, const Json& value) const {
    const TypeInfo& type = *component.Type();
    const std::string owner = component.Path() + "." + std::string(path);
    // Set when the path leads to a member, whatever becomes of the value, so a value that doesn't
    // fit isn't reported as a missing member.
    bool exists = false;
    FollowPath(type, type.Members(component), path, true, [&](const ValueType& member, void* to) {
      exists = true;
      return ReaderFor(node, component.object(), owner).Read(value, member, to);
    });
    if (!exists) Report(node, owner + ": there is no such member");
  }

  // A value that is an element: members and items are attributes or elements in it.
  // `key` is the attribute that names an item of a map: <row key="5" id="50"/>. Not every key could name an
  // element.
  static Json ToJson(xml_node node, const ValueType& type, std::string_view key = "", int depth = 0) {
    using Kind = ValueType::Kind;
    if (depth > kDeepestTree) return {};
    if (type.kind == Kind::Box) return ToJson(node, *type.item, key, depth + 1);
    if (type.kind == Kind::List) {
      Json list = Json::Array();
      for (const xml_node child : node.children()) {
        if (child.type() == pugi::node_element) list.Add(ToJson(child, *type.item, "", depth + 1));
      }
      // Items may have any element name. When there are none, text such as "1 2 3" is passed on
      // whole.
      return list.empty() && *node.text().get() ? Json(node.text().get()) : list;
    }
    const TypeInfo* const record = type.kind == Kind::Record ? TypeInfo::Find(type.id) : nullptr;
    if (!record && type.kind != Kind::Map) {
      if (const auto value = node.attribute("value")) return value.value();
      return node.text().get();
    }
    Json object = Json::Object();
    for (const pugi::xml_attribute attribute : node.attributes()) {
      if (attribute.name() != key) object.Set(attribute.name(), attribute.value());
    }
    for (const xml_node child : node.children()) {
      if (child.type() != pugi::node_element) continue;
      if (!record) {
        // In a map of records, an element with key="5" id="50" becomes the entry "5" with an id of
        // "50": the key is read here, and the inner call leaves it out of the item.
        const pugi::xml_attribute named = child.attribute("key");
        object.Set(named ? named.value() : child.name(), ToJson(child, *type.item, "key", depth + 1));
      } else {
        const Field* const field = record->FindField(child.name());
        object.Set(child.name(), field ? ToJson(child, *field->type, "", depth + 1) : Json());
      }
    }
    return object;
  }

  void ReadMembers(const Members& part) {
    const TypeInfo& type = *part.component->Type();
    // Attributes come first, so an element for the same member has the last word. An unknown
    // element is passed to Set as well, which reports it.
    for (const pugi::xml_attribute attribute : part.node.attributes()) {
      Set(part.node, *part.component, attribute.name(), attribute.value());
    }
    for (const xml_node child : part.node.children()) {
      if (child.type() != pugi::node_element) continue;
      const Field* const field = type.FindField(child.name());
      Set(child, *part.component, child.name(), field ? ToJson(child, *field->type) : Json());
    }
  }

  void CheckRequired(const Members& part) const {
    const TypeInfo& type = *part.component->Type();
    for (const Field* field : type.fields()) {
      // Only a reference can be found missing, by being null. This runs last, so one that was
      // filled by an element or by an override counts as there.
      if (!field->required || field->type->kind != ValueType::Kind::Reference) continue;
      const void* const member = field->In(type.Members(*part.component));
      if (member && !field->type->reference->get(member))
        Report(part.node, part.component->Path() + "." + field->name + ": is missing");
    }
  }

  // --- Events ---

  void Bind(xml_node node, SceneObject& object) const {
    const std::string_view name = node.attribute("event").value(), call = node.attribute("call").value();
    Component* source = nullptr;
    const EventField* event = nullptr;
    for (const std::unique_ptr<Component>& component : object.components()) {
      const TypeInfo* const type = component->Type();
      if (type && !event && (event = type->FindEvent(name))) source = component.get();
    }
    if (!event)
      return Report(node, object.Path() + ": nothing here has an event \"" + std::string(name) + "\"");

    const size_t colon = call.find(':'), point = call.rfind('.');
    const std::string_view path = colon == call.npos ? "" : call.substr(0, colon);
    // "#Splash:GameInitializer.Retry" gives "#Splash", "GameInitializer" and "Retry". Without a
    // colon, colon + 1 wraps to 0 and the length comes out as point, so "Clock.Stop" gives
    // "Clock", looked for on the object itself.
    const std::string_view typeName = call.substr(colon + 1, point == call.npos ? 0 : point - colon - 1);
    SceneObject* const target = Find(object, path);
    const TypeInfo* const type = TypeInfo::Find(typeName);
    Component* const component = target && type ? ComponentOf(*target, *type) : nullptr;
    const Method* const method = component ? component->Type()->FindMethod(call.substr(point + 1)) : nullptr;
    if (!method) return Report(node, object.Path() + ": \"" + std::string(call) + "\" leads nowhere");

    BoundCall bound{component, method, nullptr};
    if (const auto value = node.attribute("value"); value && method->parameter) {
      // The argument is made and read once, now, and the bound call shares in owning it. A value
      // for a method without a parameter is passed over.
      const std::shared_ptr<void> argument = MakeValue(*method->parameter);
      Read(node, object, "value", value.value(), *method->parameter, argument.get());
      bound.argument = argument;
    }
    event->bind(static_cast<char*>(source->Type()->Members(*source)) + event->offset, std::move(bound));
  }

  // One small step; false when nothing is left to do.
  bool Step() {
    // Members wait until every object and component exists, as a reference may name something
    // further down in the file.
    if (!parts.empty()) {
      // Copied, since Make adds to parts and that may move its contents.
      const Part part = parts.back();
      parts.pop_back();
      at = part.node;
      Make(part);
    } else if (membersRead < members.size()) {
      // The index moves on before the work, so a step that throws isn't tried again.
      const Members& part = members[membersRead++];
      at = part.node;
      ReadMembers(part);
    } else if (valuesRead < values.size()) {
      const Value& value = values[valuesRead++];
      at = value.node;
      Set(value.node, *value.component, value.member, value.node.attribute("value").value());
    } else if (bound < bindings.size()) {
      const auto& [node, object] = bindings[bound++];
      at = node;
      Bind(node, *object);
    } else {
      for (const Members& part : std::exchange(added, {})) CheckRequired(part);
      return false;
    }
    ++steps;
    return true;
  }

  std::string file, text, error;
  mutable std::vector<ptrdiff_t> lineEnds;  // in the text, once there was a fault
  pugi::xml_document document;
  std::vector<std::unique_ptr<SceneObject>> roots;

  struct Value {
    xml_node node;
    Component* component;
    std::string member;
  };
  std::vector<Part> parts;  // a stack
  std::vector<Members> members, added;
  std::vector<Value> values;
  std::vector<std::pair<xml_node, SceneObject*>> bindings;
  size_t membersRead = 0, valuesRead = 0, bound = 0;
  int elements = 0, steps = 0;
  xml_node at;  // what the last step is about
};

SceneReader::SceneReader(std::string file) : work_(new Work(std::move(file))) {}
SceneReader::~SceneReader() = default;

const std::string& SceneReader::error() const {
  return work_->error;
}

bool SceneReader::Build(double seconds) {
  using std::chrono::steady_clock;
  const auto end = steady_clock::now() + std::chrono::duration<double>(seconds);
  std::vector<std::string>& open = PerRun<OpenFiles>().names;
  // The file is on the list only during this call, so a scene that waits for its next frame isn't
  // taken to contain the templates built meanwhile.
  open.push_back(work_->file);
  bool isBuilt = false;
  do {
    // A member that can't take its value throws; the rest of the file stands.
    try {
      isBuilt = !work_->Step();
    } catch (...) {
      LogCurrentException(work_->Place(work_->at.offset_debug()));
    }
  } while (!isBuilt && steady_clock::now() < end);
  open.pop_back();
  // Steps and elements aren't counted alike; this brings Progress to 1 for a file that was parsed.
  if (isBuilt) work_->steps = work_->elements;
  return isBuilt;
}

float SceneReader::Progress() const {
  return std::min(1.0f, float(work_->steps) / float(std::max(work_->elements, 1)));
}

std::vector<std::unique_ptr<SceneObject>> SceneReader::TakeRoots() {
  // To be called when Build has answered true: further steps would use objects that this reader no
  // longer owns, and look for references in an empty list.
  return std::move(work_->roots);
}

namespace {

[[maybe_unused]] const bool templatesLoad = RegisterAssetLoader(
    typeid(Template), {{".xml"},
                       [](const std::string& file) -> std::shared_ptr<void> {
                         auto reader = std::make_shared<SceneReader>(file);
                         if (!reader->error().empty()) LogError(reader->error());
                         return reader->error().empty() ? reader : nullptr;
                       },
                       [](std::shared_ptr<void> decoded) -> std::unique_ptr<Asset> {
                         auto& reader = *static_cast<SceneReader*>(decoded.get());
                         // That is about 31 years, so one call builds the whole template.
                         reader.Build(1e9);
                         std::vector<std::unique_ptr<SceneObject>> roots = reader.TakeRoots();
                         // A template is exactly one tree. The error is looked at again because a
                         // missing component or template may have set it during the build.
                         if (roots.size() != 1 || !reader.error().empty()) return nullptr;
                         return std::make_unique<Template>(std::move(roots[0]));
                       },
                       {},
                       [](const std::string& file, std::function<void(std::any)> done) {
                         // The textures go on inside one std::any, so whoever keeps that keeps the
                         // pictures loaded.
                         LoadPicturesOf(file, std::move(done));
                       }});

}  // namespace
}  // namespace engine
