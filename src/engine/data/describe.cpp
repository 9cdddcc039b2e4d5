/*
 * Keeps the descriptions of classes and enums and answers lookups by type or by name. Static
 * initialisers only record a function for each type. The first request for a class runs that
 * function through Ready, with a TypeBuilder that fills the TypeInfo: SetBase copies in the base's
 * members and Finish builds the lookup tables. Registering takes no lock, so it has to be over
 * before other threads look anything up.
 */
#include "engine/data/describe.h"

#include <cxxabi.h>

#include "engine/app/log.h"
#include "engine/data/text.h"

namespace engine {
namespace {

// "quillet.vs.VisualState" for a class quillet::vs::VisualState; the engine's own stand without a prefix.
std::string PlainName(const std::type_info& id) {
  // The demangler allocates with malloc, so the text goes back through free. Null means that it
  // failed, and the raw name is used.
  const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(id.name(), nullptr, nullptr, nullptr),
                                                    std::free);
  std::string name = text ? text.get() : id.name();
  const auto replace = [&name](std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = name.find(from, at)) != name.npos; at += to.size())
      name.replace(at, from.size(), to);
  };
  replace("(anonymous namespace)::", "");
  if (name.starts_with("engine::")) name.erase(0, 8);
  replace("::", ".");
  return name;
}

}  // namespace

// All descriptions of the program. They are registered by static initialisers and made on first use, from
// any thread.
class TypeRegistry {
 public:
  using DescribeEnum = void (*)(std::vector<std::pair<std::string, int64_t>>&);

  static TypeRegistry& Get() {
    static TypeRegistry& registry = *new TypeRegistry();  // outlives every static object
    return registry;
  }

  void Add(const std::type_info& id, TypeBuilder::Describe describe) {
    // A class's first description stays and later ones are ignored; for enums, below, the last one
    // counts.
    auto& entry = types_[id];
    if (!entry) entry.reset(new Type{TypeInfo(id), describe});
  }
  void Add(const std::type_info& id, DescribeEnum describe) {
    enums_.try_emplace(id).first->second.describe = describe;
  }

  const TypeInfo* Find(const std::type_info& id) {
    const auto found = types_.find(id);
    return found == types_.end() ? nullptr : &Ready(*found->second);
  }

  const TypeInfo* Find(std::string_view name) {
    {
      const std::lock_guard lock(mutex_);
      // Built at the first lookup by name and not altered afterwards, so the search below needs no
      // lock. All types must be registered by then to be found by name.
      if (names_.empty()) ListNames();
    }
    const auto found = names_.find(std::string(name));
    return found == names_.end() || !found->second ? nullptr : &Ready(*found->second);
  }

  std::vector<const TypeInfo*> All() {
    // Makes each description that isn't made yet. A hash map has no useful order, so the list is
    // sorted by name.
    std::vector<const TypeInfo*> all;
    for (const auto& [id, type] : types_) all.push_back(&Ready(*type));
    std::sort(all.begin(), all.end(),
              [](const TypeInfo* a, const TypeInfo* b) { return a->name() < b->name(); });
    return all;
  }

  struct Enum {
    DescribeEnum describe = nullptr;
    std::once_flag made;
    std::unordered_map<int64_t, std::string> names;
    std::unordered_map<std::string, int64_t> values;
  };
  const Enum* FindEnum(const std::type_info& id) {
    const auto found = enums_.find(id);
    if (found == enums_.end()) return nullptr;
    Enum& entry = found->second;
    std::call_once(entry.made, [&entry] {
      std::vector<std::pair<std::string, int64_t>> list;
      entry.describe(list);
      for (const auto& [name, value] : list) {
        entry.names.emplace(value, name);  // of two names for one value the first is written
        entry.values.emplace(name, value);
      }
    });
    return &entry;
  }

 private:
  struct Type {
    TypeInfo info;
    TypeBuilder::Describe describe;
    std::atomic<bool> ready = false;
  };

  TypeInfo& Ready(Type& type) {
    // The flag is set last, with release, so a thread that reads true here sees the finished
    // description without taking the lock. Until then a lookup makes it anew, so a description
    // must not ask for its own type.
    if (!type.ready.load(std::memory_order_acquire)) {
      const std::lock_guard lock(mutex_);  // recursive: a description asks for that of its base
      if (!type.ready.load(std::memory_order_relaxed)) {
        type.info.name_ = PlainName(type.info.id_);
        TypeBuilder builder(type.info);
        type.describe(builder);
        builder.Finish();
        type.ready.store(true, std::memory_order_release);
      }
    }
    return type.info;
  }

  // Lets a class be found by the last part of its name too: "quillet.vs.VisualState" as
  // "VisualState". When two classes share that part its entry becomes null, and Find answers as if
  // there were none. Find calls this with the lock held. PlainName is asked because name_ isn't
  // set before Ready.
  void ListNames() {
    std::unordered_map<std::string, Type*> last;
    for (const auto& [id, type] : types_) {
      const std::string name = PlainName(type->info.id_);
      names_.emplace(name, type.get());
      const size_t dot = name.rfind('.');
      if (dot == name.npos) continue;
      const auto [entry, isNew] = last.emplace(name.substr(dot + 1), type.get());
      if (!isNew) entry->second = nullptr;
    }
    for (const auto& [name, type] : last) names_.emplace(name, type);  // a full name goes first
  }

  std::recursive_mutex mutex_;
  std::unordered_map<std::type_index, std::unique_ptr<Type>> types_;
  std::unordered_map<std::type_index, Enum> enums_;
  std::unordered_map<std::string, Type*> names_;
};

// The result is always true: it gives a static variable something to be initialised with.
bool TypeBuilder::Register(const std::type_info& id, Describe describe) {
  TypeRegistry::Get().Add(id, describe);
  return true;
}
bool RegisterEnum(const std::type_info& id, TypeRegistry::DescribeEnum describe) {
  TypeRegistry::Get().Add(id, describe);
  return true;
}

Field& TypeBuilder::AddField(std::string_view name, const ValueType& type, ptrdiff_t offset) {
  // Allocated one by one, so the reference stays good while more fields are added, and the tables
  // of Finish can point at them.
  Field& field = *type_.allFields_.emplace_back(new Field());
  field.name = name;
  field.type = &type;
  field.offset = offset;
  return field;
}

void TypeBuilder::SetBase(const std::type_info& id, ptrdiff_t offset) {
  // Makes the base's description first if need be. That already holds what the base took from its
  // own base, so one copy covers the whole chain.
  const TypeInfo* base = TypeInfo::Find(id);
  if (!base) {
    LogError(type_.name_ + ": its base " + PlainName(id) + " isn't described");
    return;
  }
  type_.base_ = base;
  // Offsets in the copies count from the start of the derived class: a field at 8 in a base that
  // lies at 16 gets 24.
  const auto moved = [offset](const auto& member) {
    auto copy = member;
    copy.offset += offset;
    return copy;
  };
  std::vector<std::unique_ptr<Field>> fields;
  for (const std::unique_ptr<Field>& field : base->allFields_) fields.emplace_back(new Field(moved(*field)));
  // Base fields go to the front whenever this is called. Methods and events are appended, so it
  // must run before the class adds its own for FindLast to prefer those.
  type_.allFields_.insert(type_.allFields_.begin(), std::make_move_iterator(fields.begin()),
                          std::make_move_iterator(fields.end()));
  for (const Method& method : base->methods_) type_.methods_.push_back(moved(method));
  for (const EventField& event : base->events_) type_.events_.push_back(moved(event));
}

void TypeBuilder::Finish() {
  for (const std::unique_ptr<Field>& field : type_.allFields_) {
    // Constants stay out of fields_ but can still be looked up by name.
    if (!field->constant) type_.fields_.push_back(field.get());
    // Assignment lets a class's field replace one of the same name from its base, as it comes
    // later. Other names go in by emplace, which never displaces an entry.
    type_.fieldsByName_[field->name] = field.get();
    type_.fieldsByLowerName_[ToLower(field->name)] = field.get();
    for (const std::string& name : field->otherNames) {
      type_.fieldsByName_.emplace(name, field.get());
      type_.fieldsByLowerName_.emplace(ToLower(name), field.get());
    }
  }
}

bool TypeInfo::Is(const TypeInfo& type) const {
  const TypeInfo* t = this;
  while (t && t != &type) t = t->base_;
  return t;
}

const Field* TypeInfo::FindField(std::string_view name, bool ignoreCase) const {
  // An exact match wins even when case is ignored, as two names may differ in case alone.
  if (const auto found = fieldsByName_.find(name); found != fieldsByName_.end()) return found->second;
  if (!ignoreCase) return nullptr;
  const auto found = fieldsByLowerName_.find(ToLower(name));
  return found == fieldsByLowerName_.end() ? nullptr : found->second;
}

// From the end: a class's own come after those of its base.
template <class Member>
static const Member* FindLast(const std::vector<Member>& members, std::string_view name) {
  for (size_t i = members.size(); i-- > 0;) {
    if (members[i].name == name) return &members[i];
  }
  return nullptr;
}
const Method* TypeInfo::FindMethod(std::string_view name) const {
  return FindLast(methods_, name);
}
const EventField* TypeInfo::FindEvent(std::string_view name) const {
  return FindLast(events_, name);
}

const TypeInfo* TypeInfo::Find(std::string_view name) {
  return TypeRegistry::Get().Find(name);
}
const TypeInfo* TypeInfo::Find(const std::type_info& id) {
  return TypeRegistry::Get().Find(id);
}

std::vector<const TypeInfo*> TypeInfo::All() {
  return TypeRegistry::Get().All();
}

// The view points into the registry, which is never destroyed. It is empty when the enum or the
// value is unknown.
std::string_view EnumName(const std::type_info& type, int64_t value) {
  const TypeRegistry::Enum* names = TypeRegistry::Get().FindEnum(type);
  if (!names) return {};
  const auto found = names->names.find(value);
  return found == names->names.end() ? std::string_view() : found->second;
}

std::optional<int64_t> EnumValue(const std::type_info& type, std::string_view name) {
  const TypeRegistry::Enum* names = TypeRegistry::Get().FindEnum(type);
  if (!names) return std::nullopt;
  const auto found = names->values.find(std::string(name));
  return found == names->values.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace engine
