/*
 * Fills marked references in components from a table of named objects. Injectable records a key
 * under the address of a described field, so it has to run before the injection and the field must
 * stay where it is. InjectInto then goes through a component's fields, finds each key through
 * KeyOf and sets the first entry that FindMatchingDependency accepts.
 */
#include "base/util/dependency_injector.h"

#include "engine/object/type_name.h"

namespace {

// Types are described once for the whole program.
std::unordered_map<const Field*, std::string>& Keys() {
  static std::unordered_map<const Field*, std::string> keys;
  return keys;
}

// The key of a member as its own class, or the one that it comes from, describes it; none for one that isn't
// marked.
const std::string* KeyOf(const TypeInfo* type, const std::string& member) {
  // Climbs from the component's own class to its bases, so the nearest mark wins.
  for (; type; type = type->base()) {
    const auto found = Keys().find(type->FindField(member));
    if (found != Keys().end()) return &found->second;
  }
  return nullptr;
}

}  // namespace

Field& Injectable(Field& field, std::string_view key) {
  Keys()[&field] = key;
  return field;
}

void DependencyInjector::InjectInto(SceneObject& object, const Table& table) {
  for (const auto& component : object.components()) InjectInto(*component, table);
}

void DependencyInjector::InjectInto(Component& component, const Table& table) {
  const TypeInfo* const type = component.Type();
  // With an empty table the marked references keep what they hold and no warning is logged.
  if (!type || table.empty()) return;
  for (const Field* const field : type->fields()) {
    const std::string* const key = KeyOf(type, field->name);
    if (!key || !field->type->reference) continue;
    const ValueType::Reference& wanted = *field->type->reference;
    Tracked* found = nullptr;
    for (const auto& [name, dependency] : table) {
      // Without a key the entries are tried in the table's order, which decides between several
      // that fit. With one, entries under other names are passed over.
      if (key->empty() || *key == name) found = FindMatchingDependency(wanted, dependency.Get());
      if (found) break;
    }
    if (found) {
      wanted.set(field->In(type->Members(component)), found);
    } else {
      // The reference is left as it was.
      LogWarning("[DI] No dependency found for " + TypeName(wanted.type) + " (key: '" + *key + "') in " +
                 TypeName(type->id()) + "." + field->name);
    }
  }
}

Tracked* DependencyInjector::FindMatchingDependency(const ValueType::Reference& fieldType,
                                                    Tracked* dependency) {
  if (!dependency) return nullptr;
  // Only the very same class matches here. A scene object that doesn't match is searched instead,
  // and its first component that fits is taken.
  if (typeid(*dependency) == fieldType.type) return dependency;
  const auto* const object = dynamic_cast<SceneObject*>(dependency);
  if (!object) return nullptr;
  for (const auto& component : object->components()) {
    if (fieldType.fits(*component)) return component.get();
  }
  return nullptr;
}
