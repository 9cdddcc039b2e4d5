/*
 * Logs an error for each required field that refers to nothing. Validate finds the component's
 * type and the address of its members, then hands both to Report, which does the checking.
 */
#include "base/sdk/null_ref_checker.h"

void NullRefChecker::Validate(const Component& component) {
  const TypeInfo* type = component.Type();
  if (!type) return;
  // Members is given a changeable component, hence the cast; Report takes the result as const
  // again.
  Report(*type, type->Members(const_cast<Component&>(component)),
         " in component: " + type->name() + " on GameObject: " + component.object().Path());
}

void NullRefChecker::Report(const TypeInfo& type, const void* members, const std::string& where) {
  for (const Field* field : type.fields()) {
    const void* value = field->required ? field->In(members) : nullptr;
    if (!value) continue;
    const ValueType::Reference* reference = field->type->reference;
    const ValueType::Box* box = field->type->box;
    // A required field whose type is neither a reference nor a box is passed over, as there is
    // nothing to test.
    if ((reference && !reference->get(value)) || (box && !box->get(value))) {
      LogError("Missing assignment for field: " + field->name + where);
    }
  }
}
