/*
 * Reaches the members and methods of a live component by name, and describes Component and
 * SceneObject themselves. The component's class at run time leads to its TypeInfo, which gives the
 * address its members are counted from; getting, setting and copying then go on as for a plain
 * record. Calls come in through CallMethod or, from a described event, through BoundCall, and both
 * convert arguments with ArgumentFrom. Where no type is found, CallMethod and SetMember answer
 * false, GetMember answers none and CopyMembers does nothing.
 */
#include "engine/data/value_reader.h"

DESCRIBE(engine::Component) {
  property("enabled", &engine::Component::IsEnabled, &engine::Component::SetEnabled);
}

DESCRIBE(engine::SceneObject) {
  using engine::SceneObject;
  property("localPosition", &SceneObject::LocalPosition, &SceneObject::SetLocalPosition);
  property("localRotation", &SceneObject::LocalRotation, &SceneObject::SetLocalRotation);
  // The cast names one signature, since property() has to deduce the setter's type from it.
  property("localScale", &SceneObject::LocalScale,
           static_cast<void (SceneObject::*)(engine::Vec2)>(&SceneObject::SetLocalScale));
}

namespace engine {
namespace {

// What a method's argument can be made from when it is of another type.
Json JsonOf(const Any& any) {
  const auto as = [&any]<class T>(std::optional<Json>& json, const T*) {
    if (const T* value = any.As<T>()) json = Json(*value);
  };
  std::optional<Json> json;
  const auto tryAll = [&]<class... T>(const T*... types) { (as(json, types), ...); };
  tryAll((const bool*)nullptr, (const int*)nullptr, (const int64_t*)nullptr, (const float*)nullptr,
         (const double*)nullptr, (const std::string*)nullptr, (const char* const*)nullptr,
         (const Json*)nullptr);
  return json.value_or(Json());
}

// Answers the argument for a method, or none when the value doesn't fit.
std::shared_ptr<void> ArgumentFrom(const Any& any, const Method& method) {
  const std::shared_ptr<void> argument = MakeValue(*method.parameter);
  if (method.take(any, argument.get())) return argument;
  // The text "5" is no int, so take() refuses it for an int parameter; as JSON it gets a second
  // try, with text allowed to stand for numbers.
  const Json json = JsonOf(any);
  ValueReader reader({.textIsValue = true}, nullptr);
  return !json.IsNull() && reader.Read(json, *method.parameter, argument.get()) ? argument : nullptr;
}

void Call(Component& component, const TypeInfo& type, const Method& method, const void* argument) {
  // The stored call casts the owner back to the class it was described for, so it needs the
  // address of that part of the object, not of the Component.
  method.call(method.method, static_cast<char*>(type.Members(component)) + method.offset, argument);
}

}  // namespace

const TypeInfo* Component::Type() const {
  return TypeInfo::Find(typeid(*this));
}

bool CallMethod(Component& component, std::string_view name, const Any* argument) {
  const TypeInfo* type = component.Type();
  const Method* method = type ? type->FindMethod(name) : nullptr;
  if (!method) return false;
  if (!method->parameter) {
    Call(component, *type, *method, nullptr);
    return true;
  }
  const std::shared_ptr<void> value = argument ? ArgumentFrom(*argument, *method) : nullptr;
  if (value) Call(component, *type, *method, value.get());
  return bool(value);
}

void BoundCall::operator()(const Any& news) const {
  const TypeInfo* type = target->Type();
  std::shared_ptr<const void> value = argument;
  if (method->parameter && !value) value = ArgumentFrom(news, *method);
  // An event is still answered when what it carries doesn't fit: the method then gets a newly made
  // value. CallMethod refuses in that case.
  if (method->parameter && !value) value = MakeValue(*method->parameter);
  Call(*target, *type, *method, value.get());
}

bool SetMember(Component& component, std::string_view path, const Json& value) {
  const TypeInfo* type = component.Type();
  return type && SetMember(*type, type->Members(component), path, value);
}
std::optional<Json> GetMember(const Component& component, std::string_view path) {
  const TypeInfo* type = component.Type();
  return type ? GetMember(*type, type->Members(const_cast<Component&>(component)), path) : std::nullopt;
}

void CopyMembers(const Component& from, Component& to, const Copies& copies) {
  const TypeInfo* type = from.Type();
  // The type of `from` serves both sides, so `to` must be of that type or derived from it.
  if (type) CopyMembers(*type, type->Members(const_cast<Component&>(from)), type->Members(to), copies);
}

}  // namespace engine
