/*
 * Keeps what is known of the player in the preferences and hands it to the mediation service as a
 * segment. Each new fact is stored, saved and sent at once, and SetSegmentationIRS builds the
 * whole segment afresh from the preferences, so they are the only state.
 */
#include "ads/mediation/segmentation_for_irs.h"

#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "services/ad_mediation.h"

namespace {

void StoreFact(const char* key, const std::string& value) {
  preferences().SetText(key, value);
  preferences().Save();
  SegmentationForIRS::SetSegmentationIRS();
}

}  // namespace

std::string SegmentationForIRS::MapDemographicQuestion(int id) {
  if (id == 7 || id == 8) return AGE;
  return id == 10 ? GENDER : "";
}

std::string SegmentationForIRS::MapDemographicAnswer(std::string_view ids) {
  constexpr std::pair<std::string_view, const char*> kAnswers[] = {
      {"43", "15"}, {"44", "19"}, {"40", "29"}, {"45", "39"}, {"46", "55"}, {"35", "male"}, {"36", "female"}};
  // With "43,35" only "43" counts, which gives "15"; without a comma find returns npos and the
  // whole text is taken.
  const std::string_view first = ids.substr(0, ids.find(','));
  for (const auto& [answer, meaning] : kAnswers) {
    if (answer == first) return meaning;
  }
  return "";
}

void SegmentationForIRS::SetDemographicInfo(int questionId, std::string_view answerIds) {
  const std::string key = MapDemographicQuestion(questionId), value = MapDemographicAnswer(answerIds);
  // An unknown question or answer changes nothing, so an earlier fact stays.
  if (!key.empty() && !value.empty()) StoreFact(key.c_str(), value);
}

void SegmentationForIRS::SetUserCreationDate() {
  StoreFact(USER_CREATION_DATE, std::to_string(UnixSeconds(Time().UtcNow())));
}

void SegmentationForIRS::SetSegmentationIRS() {
  AdMediation* const service = adMediation();
  if (!service) return;
  AdSegment segment;
  // A text that is no number leaves the age unset, and the log below then omits it too.
  if (const auto age = ParseInt(preferences().GetText(AGE))) segment.age = int(*age);
  segment.gender = preferences().GetText(GENDER);
  segment.userCreationDate = ParseInt(preferences().GetText(USER_CREATION_DATE));
  service->SetSegment(segment);
  Json known = Json::Object();
  if (segment.age) known.Set("age", *segment.age);
  if (!segment.gender.empty()) known.Set("gen", segment.gender);
  if (segment.userCreationDate) known.Set("ucd", *segment.userCreationDate);
  LogInfo("[SegmentationForIRS] Current info: " + known.Dump());
}
