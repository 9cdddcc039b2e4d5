/*
 * Holds the switches for parts of the play and answers whether each is on for this player. A
 * switch is a text such as "enable,me_start:3"; Criteria parses it on the first request and keeps
 * the result in the slot of its index. IsEnable then compares a stored counter with the threshold
 * at every call, so a switch can come on while the game runs. The parsed result also keeps
 * generalEnabled as it was at that moment, so later changes to the fields show only after Reset.
 */
#include "config/remote/new_gameplay_config.h"

#include "base/preference_keys.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"

DESCRIBE(NewGameplayConfig) {
  field("useHaptic", &NewGameplayConfig::useHaptic);
  field("generalEnabled", &NewGameplayConfig::generalEnabled);
  field("forceFullMotif", &NewGameplayConfig::forceFullMotif);
  field("songUrl", &NewGameplayConfig::songUrl);
  field("companionTile", &NewGameplayConfig::companionTile);
  field("sliderTile", &NewGameplayConfig::sliderTile);
  field("pitch", &NewGameplayConfig::pitch);
  field("intensity", &NewGameplayConfig::intensity);
  field("bigTile", &NewGameplayConfig::bigTile);
  field("longDotTile", &NewGameplayConfig::longDotTile);
  field("tempoFollow", &NewGameplayConfig::tempoFollow);
  field("moodChange", &NewGameplayConfig::moodChange);
}

NewGameplayCriteria::NewGameplayCriteria(std::string_view text, bool generalEnabled) {
  const std::vector<std::string> parts = engine::Split(text, ',');
  const std::string& word = parts[0];
  // The match is exact: "True" or " enable" leaves the switch off.
  enabled = generalEnabled && (word == "true" || word == "enable" || word == "1");
  if (parts.size() < 2) return;
  // "me_start:3" gives the event me_start and the threshold 3. Without a colon front and back are
  // the same part, which is no number, so the threshold becomes 0.
  const std::vector<std::string> condition = engine::Split(parts[1], ':');
  checkEvent = condition.front();
  userUniqueSong = int(engine::ParseInt(condition.back()).value_or(0));
}

bool NewGameplayCriteria::IsEnable() const {
  if (!enabled) return false;
  const engine::Preferences& kept = engine::preferences();
  int count;
  if (checkEvent == "song_start") {
    count = kept.GetInt(PreferenceKey::kSongStarts);
  } else if (checkEvent == "unique_song_start") {
    // The stored text is a JSON list of songs, and its length is the count; "[]" stands in before
    // the first one.
    count = int(engine::Json::Parse(kept.GetText(PreferenceKey::kStartedSongs, "[]")).value.items().size());
  } else if (checkEvent == "song_end") {
    count = kept.GetInt(PreferenceKey::kSongEnds);
  } else if (checkEvent == "unique_song_end") {
    count = kept.GetInt(PreferenceKey::kNewSongEnds);
  } else if (checkEvent == "song_result" || checkEvent == "me_start" || checkEvent == "me_result") {
    // These events are counted under preferences of their own name.
    count = kept.GetInt(checkEvent);
  } else {
    // An empty or unknown event is off even with a threshold of 0.
    return false;
  }
  return count >= userUniqueSong;
}

const NewGameplayCriteria& NewGameplayConfig::Criteria(int index, std::string_view preference,
                                                       const std::string& text) {
  std::optional<NewGameplayCriteria>& criteria = criteria_[size_t(index)];
  if (!criteria) {
    const std::string forced = engine::preferences().GetText(preference);
    criteria.emplace(forced.empty() ? text : forced, generalEnabled);
  }
  return *criteria;
}
