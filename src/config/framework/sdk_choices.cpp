/*
 * Describes the version record and the ad service choices, and builds the choice that a JSON text
 * names. ReadAdSdk looks at "class" first, because the type to create must be known before its
 * fields can be read.
 */
#include "config/framework/sdk_choices.h"

#include "engine/data/describe.h"

using namespace Norq::SpinOff::Runtime;
using Norq::SDKInfoSO;

DESCRIBE(SDKInfoSO) {
  field("AndroidAPI", &SDKInfoSO::AndroidAPI);
  field("FirebaseSDKVersion", &SDKInfoSO::FirebaseSDKVersion);
  field("MaxSDKVersion", &SDKInfoSO::MaxSDKVersion);
  field("IronSourceSDKVersion", &SDKInfoSO::IronSourceSDKVersion);
  field("AdQualitySDKVersion", &SDKInfoSO::AdQualitySDKVersion);
}

DESCRIBE(IronSourceAdSdk) {
  field("_prefabName", &IronSourceAdSdk::_prefabName);
  field("_scriptingDefineSymbols", &IronSourceAdSdk::_scriptingDefineSymbols);
}

DESCRIBE(MaxAdSdk) {
  field("_prefabName", &MaxAdSdk::_prefabName);
}

// Reads into the concrete type, since the descriptions above belong to the derived classes, and
// hands it out as the base.
template <class T>
static std::shared_ptr<BaseAdSdk> ReadAs(const engine::Json& json) {
  auto sdk = std::make_shared<T>();
  engine::ReadJson(json, *sdk);
  return sdk;
}

std::shared_ptr<BaseAdSdk> Norq::SpinOff::Runtime::ReadAdSdk(const std::string& text) {
  const engine::Json json = engine::Json::Parse(text).value;
  const std::string& kind = json["class"].AsText();
  // Has no fields, so there is nothing to read from the JSON.
  if (kind == "NoOpAdSdk") return std::make_shared<NoOpAdSdk>();
  if (kind == "IronSourceAdSdk") return ReadAs<IronSourceAdSdk>(json);
  if (kind == "MaxAdSdk") return ReadAs<MaxAdSdk>(json);
  // Names must match exactly, including case. Callers have to expect a null pointer here.
  engine::LogError("there is no such choice of ads: \"" + kind + "\"");
  return nullptr;
}
