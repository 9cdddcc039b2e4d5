/*
 * Takes a song from its download to the start of the game, with a cover that shows progress or
 * failure. OpenSong leads to DownloadAndParseLevel, whose loader answers through the three
 * handlers; a parsed song waits for the room of its theme before OnSongReady is called.
 * StartNewGame then hands over to gamelogic. currentState decides what the cover shows and keeps a
 * game from being started twice.
 */
#include "legacy/notes/song_screen.h"

#include "audio/output_delay.h"
#include "catalogue/songs/config_song_data_item.h"
#include "charts/cantrel_gameplay_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "legacy/themes/action_phase_themes.h"
#include "missions/daily/daily_quest_service.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "session/global_service.h"

using Orvane::Cantrels::SongScreen;

DESCRIBE(SongScreen) {
  base<SSController>();
  field("levelLoader", &SongScreen::levelLoader).Required();
  field("gamelogic", &SongScreen::gamelogic).Required();
  field("progressbar", &SongScreen::progressbar).Required();
  field("lbMessage", &SongScreen::lbMessage).Required();
  field("buttons", &SongScreen::buttons).Required();
  field("themesParent", &SongScreen::themesParent).Required();
  method("OnRetryButtonClicked", &SongScreen::OnRetryButtonClicked);
  method("OnHomeButtonClicked", &SongScreen::OnHomeButtonClicked);
}

namespace Orvane::Cantrels {

void SongScreen::OnEnabled() {
  SSController::OnEnabled();
  ::Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::gameplay);
  levelLoader->OnSongParsed.Add(this, &SongScreen::OnSongParsed);
  levelLoader->OnDownloadSongError.Add(this, &SongScreen::OnSongDownloadError);
  levelLoader->OnDownloadSongProgress.Add(this, &SongScreen::OnSongDownloading);
  ChangeState(UIState::Initialized);
}

void SongScreen::OnDisabled() {
  SSController::OnDisabled();
  // The loader may be gone already when the screen closes; otherwise each handler added in
  // OnEnabled is taken off again.
  if (!levelLoader) return;
  levelLoader->OnSongParsed.Remove(this, &SongScreen::OnSongParsed);
  levelLoader->OnDownloadSongError.Remove(this, &SongScreen::OnSongDownloadError);
  levelLoader->OnDownloadSongProgress.Remove(this, &SongScreen::OnSongDownloading);
}

void SongScreen::OpenSong() {
  if (Setting("songEngine") == "oldest") ConfigManager::Instance()->configs->useBackupGamePlay = true;
  DailyQuestService::Instance()->ResetSession();
  if (DetectHeadset::Detect())
    DailyQuestService::Instance()->ReportDailyQuest({{DAILYQUEST_PARAM::HEADPHONE, 1}}, false);
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, 0.2f);
  if (const auto stack = SSSceneManager::Instance()) stack->DestroyInactiveScenes({object().name()});
  DownloadAndParseLevel();
}

void SongScreen::ChangeState(UIState state) {
  currentState = state;
  // The cover keeps its last look here, as StartNewGame hides it as a whole.
  if (state == UIState::TransitioningToGamePlay) return;
  const bool hasFailed = state == UIState::DownloadError || state == UIState::ParseError;
  buttons->SetActive(hasFailed);
  progressbar->object().SetActive(!hasFailed);
  lbMessage->SetText(Localization::Get(hasFailed                            ? "SongOutOfReach"
                                       : state == UIState::ParsingLevelData ? "91"
                                                                            : "90"));
}

void SongScreen::DownloadAndParseLevel() {
  ChangeState(UIState::Downloading);
  // The exchange returns the old value, so the theme is set up on the first call and a retry after
  // an error loads the song alone.
  if (!std::exchange(hasTheme_, true)) SetUpTheme(*themesParent);
  levelLoader->DownLoadAndCacheSongData(GlobalService::Instance()->CurrentSongPlay());
}

void SongScreen::OnSongDownloading(float progress) {
  progressbar->SetSilently(progress);
}
void SongScreen::OnSongDownloadError(const std::string& error) {
  LogInfo("Song download failed with error: " + error);
  ChangeState(UIState::DownloadError);
}
void SongScreen::OnSongParsed(bool success) {
  // A chart that parses but holds no notes counts as a failure too, which brings up the buttons
  // for another try.
  if (!success || CantrelGameplayData::Instance()->notesData.empty()) return ChangeState(UIState::ParseError);
  const auto hasRoom = [] { return bool(CantrelGameplayData::Instance()->currentThemes); };
  // SetUpTheme empties currentThemes and fills it when the room has loaded, which may be later
  // than the song. Without this wait OnSongReady could run with no room.
  CallWhen(hasRoom, [this] { OnSongReady(); }, 0, {.owner = this});
}

void SongScreen::StartNewGame() {
  LogInfo("StartNewGame");
  // A second call in this state does nothing; DownloadAndParseLevel changes the state and so
  // allows a new start.
  if (currentState == UIState::TransitioningToGamePlay) return;
  ChangeState(UIState::TransitioningToGamePlay);
  // The derived screen gets its turn before the notes are laid out, and touches are let in after
  // both.
  OnNewGame();
  gamelogic->PrepareNewGame();
  Field().gameStarted = Field().canTouch = true;
  levelLoader->Hide();
}

void SongScreen::ContinueGame(bool afterPause) {
  gamelogic->ContinueGame(afterPause);
}

void SongScreen::ChooseSampleSong() {
  GlobalService& session = *GlobalService::Instance();
  if (session.CurrentSongPlay()) return;
  const Ref<TextAsset> table = LoadResource<TextAsset>("main_song_list/songs");
  // The second line of the table is the sample; at(1) throws if there is none.
  const std::vector<std::string> cells = Split(Split(table->text, '\n').at(1), '\t');
  // The views point into cells, which therefore has to outlive ReadData.
  const std::vector<std::string_view> views(cells.begin(), cells.end());
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->ReadData(views);
  session.SetCurrentSongPlay(song);
}

void SongScreen::OnHomeButtonClicked() {
  ::Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
}

}  // namespace Orvane::Cantrels
