/*
 * Turns the list of waiting popups into JSON text and back. WritePopupFlow stores scene and flow
 * as numbers and the data under the name of its type, which ReadData uses to build a value of that
 * same type again. Callbacks can't be stored, so a popup that has been read comes back without
 * one. BeforePopupFlow hands out an event that is kept for the run.
 */
#include "navigation/popup_flow.h"

#include "engine/data/describe.h"

DESCRIBE_ENUM(StackPopUpShowFlow) {
  using enum StackPopUpShowFlow;
  value("Test", Test);
  value("DailyQuestPopup", DailyQuestPopup);
  value("BattleRankingPromotePopup", BattleRankingPromotePopup);
  value("AlbumPromotePopup", AlbumPromotePopup);
  value("SagaPromotePopup", SagaPromotePopup);
  value("PopularSongPopup", PopularSongPopup);
  value("DailyRewardPopUp", DailyRewardPopUp);
  value("Rating", Rating);
  value("FirstAdsReward", FirstAdsReward);
  value("DailyAdsOffer", DailyAdsOffer);
  value("SpecialGift", SpecialGift);
  value("LogInFB", LogInFB);
  value("HalloweenPopup", HalloweenPopup);
  value("NotificationsEventPopup", NotificationsEventPopup);
}

namespace {

struct PopupFlowNews {
  Event<> before;
};

// Data with the name of its type, {"int": 5}: it has to come back as the same one.
template <class T>
bool Write(const Any& data, const char* type, Json& to) {
  // The result tells whether the type fitted, which lets WriteData stop at the first match.
  const T* const value = data.As<T>();
  if (value) to.Set(type, *value);
  return value != nullptr;
}

Json WriteData(const Any& data) {
  Json written;
  // Empty data ends the chain at once and leaves {}, which ReadData turns back into empty data. An
  // int of 5 fails the test for bool, is written as {"int": 5} and is read as an int again.
  if (data.IsEmpty() || Write<bool>(data, "bool", written) || Write<int>(data, "int", written) ||
      Write<int64_t>(data, "long", written) || Write<float>(data, "float", written) ||
      Write<double>(data, "double", written) || Write<std::string>(data, "text", written))
    return written;
  // Other data needs a described type. Without one the object stays empty, and the popup comes
  // back with no data.
  const TypeInfo* const type = TypeInfo::Find(data.Type());
  const void* const record = type ? type->In(data) : nullptr;
  if (record) written.Set(type->name(), WriteJson(*type, record));
  return written;
}

Any ReadData(const Json& written) {
  if (!written.IsObject() || written.empty()) return {};
  // Only the first member counts, as WriteData writes no more than one.
  const auto& [name, value] = written.members()[0];
  if (name == "bool") return value.AsBool();
  // The casts matter: the receiver asks the Any for an exact type, and a number in JSON doesn't
  // say which it was.
  if (name == "int") return int(value.AsInt());
  if (name == "long") return value.AsInt();
  if (name == "float") return float(value.AsNumber());
  if (name == "double") return value.AsNumber();
  if (name == "text") return value.AsText();
  const TypeInfo* const type = TypeInfo::Find(name);
  return type ? type->ReadAny(value) : Any();
}

}  // namespace

Event<>& BeforePopupFlow() {
  return PerRun<PopupFlowNews>().before;
}

std::string WritePopupFlow(const std::vector<ModelPopUpShowWithFlow>& list) {
  Json written = Json::Array();
  for (const ModelPopUpShowWithFlow& popup : list) {
    written.Add(Json::Object({{"scene", int(popup.scene)},
                              {"flow", int(popup.flow)},
                              {"data", WriteData(popup.data)},
                              {"callback", nullptr}}));
  }
  return written.Dump();
}

std::vector<ModelPopUpShowWithFlow> ReadPopupFlow(const std::string& text) {
  const Json::Parsed read = Json::Parse(text);
  if (!read) LogWarning("The popups that were to be shown can't be read: " + read.error);
  std::vector<ModelPopUpShowWithFlow> list;
  for (const Json& popup : read.value.items()) {
    // A missing scene is read as -1. An entry whose number has no name in Scenes is dropped, and
    // the rest of the list keeps its order.
    const auto scene = Scenes(popup["scene"].AsInt(-1));
    if (EnumName(scene).empty()) continue;
    list.push_back({scene, StackPopUpShowFlow(popup["flow"].AsInt()), ReadData(popup["data"]), {}});
  }
  return list;
}
