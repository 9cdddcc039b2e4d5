/*
 * Runs the challenge cards: each shows two best scores and a cover, starts its song, and opens its
 * leaderboard. The card finds its song by typeSong each time it needs it, so it holds no row of
 * the table. A tap goes through the permission question if that is still unanswered, and then to
 * Play. What the leaderboard needs is left in ChallengeListView, which may be absent, so each use
 * checks for it.
 */
#include "home/entries/challenge_list_view.h"

#include "analytics/analytics_helper.h"
#include "cards/song_cover.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/challenge_best_score.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "services/permissions.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "ui/text/fill_text.h"

using Orvane::Cantrels::ChallengeItemView_UI, Orvane::Cantrels::ChallengeListView;

DESCRIBE_ENUM(GAME_PLAY_MODE) {
  using enum GAME_PLAY_MODE;
  value("CHALLENGE_BEGINNER", CHALLENGE_BEGINNER);
  value("CHALLENGE_SKILLED", CHALLENGE_SKILLED);
  value("CHALLENGE_MASTER", CHALLENGE_MASTER);
}
// Has no fields to set: both of its values are written by the cards at run time.
DESCRIBE(ChallengeListView) {}
DESCRIBE(ChallengeItemView_UI) {
  using Card = ChallengeItemView_UI;
  field("itemMode", &Card::itemMode);
  field("typeSong", &Card::typeSong);
  field("lbWordBestValue", &Card::lbWordBestValue).Required();
  field("lbYourBest", &Card::lbYourBest).Required();
  field("cover", &Card::cover);
  field("popupScene", &Card::popupScene);
  method("OnChallengeButtonClicked", &Card::OnChallengeButtonClicked);
  method("OpenDailyLeaderBoard", &Card::OpenDailyLeaderBoard);
  method("ShowSample", &Card::ShowSample);
}

namespace Orvane::Cantrels {
namespace {

// Gives null while the table isn't loaded; both callers check for it.
SongRow SongOfChallenge(const std::string& typeSong) {
  const auto songs = ConfigManager::Instance()->configSongData();
  return songs ? songs->GetSongByTypeSong(typeSong) : nullptr;
}

// A score that nobody has is told in words.
void WriteBest(TextOrv& line, std::string_view key, std::string_view score, std::string_view nobody) {
  // Scores arrive as text, so both an empty one and "0" mean that there is none: "98,765" is put
  // in for [score], "0" is replaced by the text of the key in nobody.
  const bool isNone = score.empty() || score == "0";
  line.SetText(FillText(key, "[score]", isNone ? Localization::Get(nobody) : std::string(score)));
}

}  // namespace

Ref<ChallengeListView> ChallengeListView::Instance() {
  return FindOfType<ChallengeListView>();
}

void ChallengeItemView_UI::SetWordBestScore(std::string_view score) {
  WriteBest(*lbWordBestValue, "132", score, "133");
}
void ChallengeItemView_UI::SetYouBestScore(std::string_view score) {
  WriteBest(*lbYourBest, "134", score, "135");
}

void ChallengeItemView_UI::OnEnabled() {
  // The world's best isn't known here, so the line says that nobody has one until SetWordBestScore
  // is called with a score.
  SetWordBestScore("");
  SetYouBestScore(
      std::to_string(ChallengeBestScore::Stored(ChallengeBestScore::kMine).GetBestScoreByType(itemMode)));
  const SongRow song = SongOfChallenge(typeSong);
  // A card may have no cover, and the table may have no such song; the card then keeps its
  // picture.
  if (cover && song) cover->Show(song);
}

void ChallengeItemView_UI::OnChallengeButtonClicked() {
  if (permissions().isAnswered) return Play();
  // The popup can outlive the card. The reference is therefore tested when the answer comes, and a
  // card that is gone starts nothing.
  const std::function<void()> play = [self = Ref<ChallengeItemView_UI>(this)] {
    if (self) self->Play();
  };
  ::Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ConfirmPermission, play);
}

void ChallengeItemView_UI::Play() {
  const SongRow song = SongOfChallenge(typeSong);
  // Leaves before the request, the analytics and the change to the session, so a missing song has
  // no effect but the log entry.
  if (!song) return LogError("No song for the challenge " + typeSong);
  GetTotalUser(object().name());
  Utils::AnalyticsHelper& analytics = Utils::AnalyticsHelper::Instance();
  analytics.LogNormalAnalytic(itemMode == GAME_PLAY_MODE::CHALLENGE_BEGINNER ? "Challenge beginer"
                                                                             : "Challenge skilled");
  // Cleared before StartPlay, so that no value from an earlier song goes along into this one.
  GlobalService::Instance()->CurrentSongPlayType = "";
  StartPlay({.song = song, .themes = song->ActionPhase, .mode = itemMode});
  analytics.LogNormalAnalytic("Challenge_play");
}

// Asks in the background, and Play doesn't wait for it. The continuation holds nothing of the card
// and looks the list up afresh, so both may be gone by the time the answer comes.
void ChallengeItemView_UI::GetTotalUser(const std::string& challengeType) {
  constexpr int kShownUsers = 100000;  // whatever the answer says
  engine::Json asked = engine::Json::Object();
  asked.members().emplace_back("challengeType", challengeType);
  ParseCloudClient::CallCloudFunctionAsync<engine::Json>("GetTotalUser", asked)
      ->ContinueWith([](const auto& task) {
        // After a failure the list keeps the total it had.
        if (task.IsFaulted()) return LogError("GetTotalUser er " + task.Fault());
        if (const auto list = ChallengeListView::Instance()) list->currentTotalUser = kShownUsers;
      });
}

void ChallengeItemView_UI::OpenDailyLeaderBoard() {
  // Set before the popup opens, so the key is already there when the leaderboard appears.
  if (const auto list = ChallengeListView::Instance()) list->keyChallenge = object().name();
  OpenSpecifiedPopup();
}
// The object's name goes along as data, which is why each card's object must be named after its
// challenge.
void ChallengeItemView_UI::OpenSpecifiedPopup() {
  ::Cantrels::SceneManager::Instance()->OpenPopup(popupScene, object().name());
}

void ChallengeItemView_UI::ShowSample() {
  // One real score and one "0" show both wordings side by side.
  SetWordBestScore("98,765");
  SetYouBestScore("0");
  if (cover) cover->UpdateImageURL("jar:covers/ode-to-joy.png");
}

}  // namespace Orvane::Cantrels
