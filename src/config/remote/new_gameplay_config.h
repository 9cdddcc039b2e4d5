#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

// Whether a part of the play is on for this player: "enable,me_start:3" from the third such event on.
struct NewGameplayCriteria {
  NewGameplayCriteria(std::string_view text, bool generalEnabled);

  // Asks the counters of this moment.
  bool IsEnable() const;

  bool enabled = false;
  std::string checkEvent;  // none without one: such a switch is never on
  int userUniqueSong = 0;  // how often the event must have come
};

// The parts of the play that a player meets one by one.
struct NewGameplayConfig {
  bool useHaptic = false;
  bool generalEnabled = false;  // without it all are off
  bool forceFullMotif = false;
  std::string songUrl;
  std::string companionTile = "disable,0";
  std::string sliderTile = "disable,0";
  std::string pitch = "disable,0";
  std::string intensity = "disable,0";
  std::string bigTile = "disable,0";
  std::string longDotTile = "disable,0";
  std::string tempoFollow = "disable,0";
  std::string moodChange = "disable,0";

  // The developer panel's text preference ("GM_CompanionTile" and so on) goes before what stands above. Each
  // is read once, until Reset.
  const NewGameplayCriteria& CompanionTile() { return Criteria(0, "GM_CompanionTile", companionTile); }
  const NewGameplayCriteria& SliderTile() { return Criteria(1, "GM_SliderTile", sliderTile); }
  const NewGameplayCriteria& Pitch() { return Criteria(2, "GM_Pitch", pitch); }
  const NewGameplayCriteria& Intensity() { return Criteria(3, "GM_Intensity", intensity); }
  const NewGameplayCriteria& BigTile() { return Criteria(4, "GM_BigTile", bigTile); }
  const NewGameplayCriteria& LongDotTile() { return Criteria(5, "GM_LongDotTile", longDotTile); }
  const NewGameplayCriteria& TempoFollow() { return Criteria(6, "GM_TempoFollow", tempoFollow); }
  const NewGameplayCriteria& MoodChange() { return Criteria(7, "GM_MoodChange", moodChange); }
  void Reset() { criteria_ = {}; }

 private:
  const NewGameplayCriteria& Criteria(int index, std::string_view preference, const std::string& text);

  std::array<std::optional<NewGameplayCriteria>, 8> criteria_;
};
