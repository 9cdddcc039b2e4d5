/*
 * Reaches members of components by name or by path, and lists described types. gc::Reflection
 * takes a single name, looks it up in the component's TypeInfo and warns when a get, set or call
 * finds no such member. ReflectionExtension takes paths that may go through list items; PlainPath
 * turns them into the engine's form first, and a path that fails there yields nothing.
 * TypeUtilities filters the table of all types by their base.
 */
#include "base/sdk/reflection.h"

#include "engine/data/text.h"

namespace {

enum class Kind { Field, Property };

// A null object, an empty name, a component without a description and a member of the other kind
// all come out as null, so callers need one test. A member with a getter counts as a property, one
// without as a field.
const Field* Find(const Component* object, std::string_view name, Kind kind) {
  const TypeInfo* type = object && !name.empty() ? object->Type() : nullptr;
  const Field* field = type ? type->FindField(name) : nullptr;
  return field && (field->get != nullptr) == (kind == Kind::Property) ? field : nullptr;
}

std::string TypeOf(const Component& object) {
  return object.Type() ? object.Type()->name() : "?";
}

void Report(std::string_view what, const std::string& of, std::string_view kind, std::string_view name) {
  LogWarning(std::string(what) + " Error : <" + of + "> does not contains a " + std::string(kind) +
             " with name <" + std::string(name) + ">");
}

// The same path as the engine writes it, "list[2]"; none for one that it can't be.
std::optional<std::string> PlainPath(std::string_view path) {
  constexpr std::string_view kItem = ".Array.data[";
  std::string plain;
  // Each turn copies the text before the next item, then its index in brackets.
  // "list.Array.data[2].name" adds "list", then "[2]", then ".name", which makes "list[2].name".
  while (true) {
    const size_t item = path.find(kItem);
    // Brackets may come only from the long form, so a path that already reads "list[2]" is
    // refused.
    if (path.substr(0, item).find_first_of("[]") != path.npos) return std::nullopt;
    plain += path.substr(0, item);
    if (item == path.npos) return plain;
    path.remove_prefix(item + kItem.size());
    const size_t end = path.find(']');
    // Between the brackets there must be digits and nothing else: "[]", "[-1]" and a bracket that
    // is never closed are refused.
    if (end == path.npos || end == 0 || path.find_first_not_of("0123456789") != end) return std::nullopt;
    plain.append("[").append(path.substr(0, end + 1));
    path.remove_prefix(end + 1);
  }
}

}  // namespace

namespace gc {

bool Reflection::HasMethod(const Component* object, std::string_view name) {
  return object && object->Type() && object->Type()->FindMethod(name);
}
bool Reflection::HasField(const Component* object, std::string_view name) {
  return Find(object, name, Kind::Field);
}
bool Reflection::HasProperty(const Component* object, std::string_view name) {
  return Find(object, name, Kind::Property);
}

bool Reflection::Invoke(Component* object, std::string_view name, const Any* argument) {
  if (!object || name.empty()) return false;
  if (HasMethod(object, name)) return CallMethod(*object, name, argument);
  LogWarning("Invoke Error : <" + std::string(name) + "> is not a method of type <" + TypeOf(*object) + ">");
  return false;
}

std::optional<Json> Reflection::GetField(const Component* object, std::string_view name) {
  // The false is a value and not a failure: a null object or an empty name gives it, while an
  // unknown field gives nullopt.
  if (!object || name.empty()) return Json(false);
  if (HasField(object, name)) return GetMember(*object, name);
  Report("GetField", TypeOf(*object), "field", name);
  return std::nullopt;
}

void Reflection::SetField(Component* object, std::string_view name, const Json& value) {
  if (!object || name.empty()) return;
  if (HasField(object, name)) {
    SetMember(*object, name, value);
  } else {
    Report("SetField", TypeOf(*object), "field", name);
  }
}

std::optional<Json> Reflection::GetProperty(const Component* object, std::string_view name) {
  if (!object || name.empty()) return std::nullopt;
  if (HasProperty(object, name)) return GetMember(*object, name);
  Report("GetProperty", TypeOf(*object), "property", name);
  return std::nullopt;
}

void Reflection::SetProperty(Component* object, std::string_view name, const Json& value) {
  if (!object || name.empty()) return;
  if (HasProperty(object, name)) {
    SetMember(*object, name, value);
  } else {
    Report("SetProperty", object->Path(), "property", name);
  }
}

}  // namespace gc

// Cuts the path before its last step. "a.b.c" gives first "a.b" and last "c";
// "a.list.Array.data[3]" gives first "a.list" and index 3, and last isn't set.
ReflectionExtension::SplitInfo ReflectionExtension::SplitInfo::Split(std::string_view path) {
  SplitInfo info;
  info.memberPath = path;
  if (path.ends_with(']')) {
    const size_t item = path.rfind(".Array.data[");
    info.isInvalid = !PlainPath(path);
    if (info.isInvalid) return info;
    info.isArray = true;
    info.first = path.substr(0, item);
    // 12 is the length of ".Array.data[", and 13 adds the closing bracket, so just the digits are
    // left. item was found for certain, as PlainPath refuses a closing bracket without that text
    // before it.
    info.index = int(ParseInt(path.substr(item + 12, path.size() - item - 13)).value_or(0));
    return info;
  }
  const size_t point = path.rfind('.');
  // Without a point, npos + 1 wraps round to 0, so the whole path becomes last and first isn't
  // set.
  info.last = path.substr(point + 1);
  if (point != path.npos) info.first = path.substr(0, point);
  return info;
}

ReflectionExtension::SplitInfo ReflectionExtension::SplitInfo::Create(Component* target,
                                                                      std::string_view path) {
  SplitInfo info = Split(path);
  info.target = target;
  // A path is valid if it leads to a value or is the name of a method on the target. The test is
  // whether there is a value, so a member that holds false still passes; |= keeps a refusal by
  // Split.
  info.isInvalid |= !GetDeepValue(target, path) && !gc::Reflection::HasMethod(target, path);
  return info;
}

std::string ReflectionExtension::SplitInfo::ToString() const {
  const std::string object = target ? target->Path() : "";
  return std::string("SplitInfo: ") + (isInvalid ? "True" : "False") + " - " + object + " - " + memberPath +
         " - " + first + " - " + last + " - " + first + " - " + last + " ";
}

std::optional<Json> ReflectionExtension::GetDeepValue(const Component* target, std::string_view path) {
  const std::optional<std::string> plain = PlainPath(path);
  // An empty result can mean a null target, a path that PlainPath refuses, or no value from
  // GetMember; nothing is logged here.
  return target && plain ? GetMember(*target, *plain) : std::nullopt;
}

void ReflectionExtension::SetDeepValue(Component* target, std::string_view path, const Json& value) {
  const std::optional<std::string> plain = PlainPath(path);
  if (target && plain) SetMember(*target, *plain, value);
}

void ReflectionExtension::InvokeDeep(Component* target, std::string_view path) {
  // The whole path is taken as the name of a method on the target itself. If there is none,
  // nothing happens, without the warning that Invoke gives.
  if (target && gc::Reflection::HasMethod(target, path)) CallMethod(*target, path);
}

bool ReflectionExtension::IsMemberPathCorrect(Component* target, std::string_view path) {
  // An empty path counts as correct, even with a null target, since nothing is looked up for it.
  return path.empty() || !SplitInfo::Create(target, path).isInvalid;
}

std::vector<const TypeInfo*> TypeUtilities::FindAll(const std::type_info& base, bool includeAbstract) {
  std::vector<const TypeInfo*> found = TypeInfo::All();
  const TypeInfo* type = TypeInfo::Find(base);
  std::erase_if(found, [&](const TypeInfo* one) {
    // A base that isn't described leaves type null, which drops every entry and gives an empty
    // list. Types without component() are left out as abstract only if the base has one; for other
    // bases includeAbstract changes nothing.
    return !type || !one->Is(*type) || (!includeAbstract && type->component() && !one->component());
  });
  return found;
}

std::vector<const TypeInfo*> TypeUtilities::FindLeaves(const std::type_info& base, bool includeAbstract) {
  const std::vector<const TypeInfo*> all = FindAll(base, includeAbstract);
  std::vector<const TypeInfo*> leaves = all;
  // Drops each type that another one in the list has as its base. The search goes through all and
  // not leaves, because erase_if moves the elements of leaves while it runs.
  std::erase_if(leaves, [&](const TypeInfo* one) {
    return std::any_of(all.begin(), all.end(), [one](const TypeInfo* other) { return other->base() == one; });
  });
  return leaves;
}
