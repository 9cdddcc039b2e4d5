/*
 * Builds the dotted text that tells analytics where a song was found. The screens of discovery
 * record their row, subcategory and suggestions here as the player moves, and GetDetailSongLoc
 * joins them when a song's place is asked for. On other screens the text comes from the current
 * scene, the battle room or the caller.
 */
#include "session/song_location.h"

#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "session/global_service.h"
#include "session/session_questions.h"

namespace {

// "({0}){1}." with the name as analytics writes names.
std::string Step(int pos, std::string_view name) {
  // Step(2, "Top Hits") gives "(2)top_hits.", with the dot that the next part needs.
  std::string text = ToLower(name);
  std::replace(text.begin(), text.end(), ' ', '_');
  return "(" + std::to_string(pos) + ")" + text + ".";
}

// The place counts only for the owner of a custom match: 4 gives "battle_mode.(2)custom_match.4",
// and -1 means a random song.
std::string BattleLocation(int place) {
  const std::optional<BattleRoom> room = AskedBySession().battleRoom();
  if (!room) return "";
  if (room->isQuickMatch) return "battle_mode.(1)quick_match.(0)_random.0";
  if (!room->isOwner) return "battle_mode.(2)custom_match.(0)_na.0";
  if (place == -1) return "battle_mode.(2)custom_match.(0)_random.0";
  return "battle_mode.(2)custom_match." + std::to_string(place);
}

}  // namespace

SongLocation& songLocation() {
  return PerRun<SongLocation>();
}

void SongLocation::SetDiscoverySubLoc(std::optional<DiscoveryRow> row, std::string sub, int pos) {
  disModel_ = std::move(row);
  subCatName_ = std::move(sub);
  subPos_ = pos;
}

// The announcement comes last, so that a listener who asks for the location finds the old way
// gone.
void SongLocation::ResetDiscoveryCache() {
  SetDiscoverySubLoc({}, "", 0);
  discoverySeeAllClicked = false;
  suggestStack_.clear();
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
}

void SongLocation::AddSuggestionItem(std::string_view name, int pos) {
  suggestStack_.push_back(Step(pos, name));
}
void SongLocation::RemoveSuggestionItem() {
  // One removal too many does nothing, whereas pop_back on an empty vector is undefined.
  if (!suggestStack_.empty()) suggestStack_.pop_back();
}

// The first match wins: the reward popup, then the result screen, then the open tab. `location` is
// used only for tabs without a case, so "playlist" and 3 give "playlist.3" there.
std::string SongLocation::GetDetailSongLoc(int tempPos, const std::string& location) const {
  const std::string place = std::to_string(tempPos);
  if (GlobalService::Instance()->isInRewardScreen && SV_Root::IsInstanceValid() &&
      SV_Root::Instance()->CurrentPopup() == GetName(Scenes::RewardSongPopup2))
    return "is_reward_screen." + place;
  if (Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI) return "result." + place;
  switch (ConfigManager::Instance()->CurrentSceneType()) {
    case MergeSceneType::SEARCH:
    case MergeSceneType::DISCOVERY: return DiscoveryLocation(place);
    case MergeSceneType::HOME: return "home." + place;
    case MergeSceneType::ONLINE: return BattleLocation(tempPos);
    default: return location.empty() ? "" : location + "." + place;
  }
}

std::string SongLocation::DiscoveryLocation(const std::string& place) const {
  if (!disModel_) return "";
  std::string way = "discovery." + Step(disModel_->pos, disModel_->name);
  if (discoverySeeAllClicked) way += "(0)see_all.";
  // Suggestions count only within a subcategory, and only the last is named. With "Pop" at 1 and
  // two suggestions, the last "Chill Mix" at 4, this adds
  // "(1)pop.(0)_multi_suggested.(4)chill_mix.".
  if (!subCatName_.empty()) {
    way += Step(subPos_, subCatName_);
    if (suggestStack_.size() > 1) way += "(0)_multi_suggested.";
    if (!suggestStack_.empty()) way += suggestStack_.back();
  }
  return way + place;
}
