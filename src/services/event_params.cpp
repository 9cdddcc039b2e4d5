/*
 * Carries event parameters over into text and JSON and back again, in their order. Types are not
 * all kept: a truth value becomes a text on the way in.
 */
#include "services/event_params.h"

#include "engine/data/json.h"
#include "engine/data/text.h"

using engine::Json;

namespace Orvane::Utils {

std::string ParamValue::ToText() const {
  if (const int64_t* number = std::get_if<int64_t>(this)) return std::to_string(*number);
  if (const double* number = std::get_if<double>(this)) return engine::ToText(*number);
  if (const std::string* text = std::get_if<std::string>(this)) return *text;
  // No value gives an empty text, just as an empty text does.
  return "";
}

Json ToJson(const Params& params) {
  Json object = Json::Object();
  object.members().reserve(params.size());
  for (const auto& [name, value] : params) {
    // At most one of the three checks fits; for a parameter without a value `member` stays as it
    // was made.
    Json member;
    if (const int64_t* number = std::get_if<int64_t>(&value)) member = *number;
    if (const double* number = std::get_if<double>(&value)) member = *number;
    if (const std::string* text = std::get_if<std::string>(&value)) member = *text;
    object.members().emplace_back(name, std::move(member));
  }
  return object;
}

Params ToParams(const Json& object) {
  Params params;
  for (const auto& [name, value] : object.members()) {
    // Null, lists and objects match none of the checks: the name is kept, with no value.
    ParamValue param;
    if (value.IsText()) param = value.AsText();
    // Becomes the text "True" or "False" in ParamValue, so ToJson would write it back as a text.
    if (value.kind() == Json::Kind::Bool) param = value.AsBool();
    if (value.kind() == Json::Kind::Int) param = value.AsInt();
    if (value.kind() == Json::Kind::Float) param = value.AsNumber();
    params.push_back({name, std::move(param)});
  }
  return params;
}

}  // namespace Orvane::Utils
