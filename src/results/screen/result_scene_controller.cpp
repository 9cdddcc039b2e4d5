/*
 * Each time the result screen is enabled it takes the last run, chooses the new or the classic
 * presentation and lays out what stands below. A run it hasn't shown before also brings the
 * advert, the sounds and the level news. Present waits until no advert or popup disturbs and
 * starts the presentation; OnPresented follows with rewards, popups, missions and a lift of the
 * button to press. What stands below may load late, so ending can be null meanwhile, and news for
 * it goes through TellEnding, which waits. A restarted run skips all this and goes straight back
 * into the song.
 */
#include "results/screen/result_scene_controller.h"

#include "actions/home_questions.h"
#include "ads/ads_v2.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/song_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "discovery/playlists/playlist_result_component.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "home/shell/home_tabs.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/play_rules.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rewards/level/level_up_vfx_popup.h"
#include "session/global_service.h"
#include "ui/text/localized.h"

using Orvane::Cantrels::ResultSceneController;

DESCRIBE(ResultSceneController) {
  using Screen = ResultSceneController;
  base<SSController>();
  field("newResult", &Screen::newResult).Required();
  field("classicResult", &Screen::classicResult).Required();
  field("standing", &Screen::standing).Required();
  // Bound under the name "songs"; BringEnding may put something else in its place later.
  field("songs", &Screen::ending).Required();
  field("nextOfPlaylist", &Screen::nextOfPlaylist).Required();
  field("flight", &Screen::flight).Required();
  field("homeButton", &Screen::homeButton).Required();
  field("playlistButton", &Screen::playlistButton).Required();
  field("advert", &Screen::advert).Required();
  field("replayAdvert", &Screen::replayAdvert).Required();
  field("buttons", &Screen::buttons).Required();
  method("OnReplayClick", &Screen::OnReplayClick);
  method("NextSong", &Screen::NextSong);
  method("Menu", &Screen::Menu);
  method("AddToPlaylist", &Screen::AddToPlaylist);
  method("ShowSample", &Screen::ShowSample);
  method("ShowSampleEmpty", &Screen::ShowSampleEmpty);
  method("ShowSampleTwoStars", &Screen::ShowSampleTwoStars);
  method("ShowSampleLong", &Screen::ShowSampleLong);
  method("ShowSamplePlace", &Screen::ShowSamplePlace);
  method("ShowSamplePlaceLong", &Screen::ShowSamplePlaceLong);
  method("ShowSampleClassic", &Screen::ShowSampleClassic);
  method("ShowSampleClassicEmpty", &Screen::ShowSampleClassicEmpty);
  method("ShowSampleClassicTwoStars", &Screen::ShowSampleClassicTwoStars);
  method("ShowSampleClassicLong", &Screen::ShowSampleClassicLong);
}

namespace {

constexpr float kFadeIn = 0.2f;  // all in seconds
constexpr float kMusicDelay = 3;
constexpr float kShortPlay = 15;
constexpr float kLift = 1.05f, kLiftTime = 0.25f;  // of the button to press

const Norq::GameConfig::FeatureConfig& ResultFeatures() {
  return *Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
}

// The first two, for who counts what players begin with.
void NoteFirstPlayed(const ConfigSongDataItem& song) {
  PlayerDataService& player = *PlayerDataService::Instance();
  auto& first = Profile().SyncLocalData().songFirstPlayed;
  // The list holds at most two different songs. With one song in it, playing that song again
  // changes nothing, another one fills the list, and from then on it stays as it is.
  if (first.size() > 1 || song.qrdID.empty() || std::ranges::count(first, song.qrdID)) return;
  first.push_back(song.qrdID);
  player.ForceSave(true);
}

// New players begin with the lists that ship.
void FetchNewerLists() {
  using namespace Orvane::SongManager;
  const auto order = [] { PlayerDataService::Instance()->BuildCacheCategoryPosition(); };
  if (!SongListManager::GetMainSongListUrl().empty()) SongManager::LoadMainSongList(order);
  if (!AlbumManager::GetAlbumUrl().empty()) SongManager::LoadAlbum();
}

}  // namespace

void ResultSceneController::OnCreated() {
  SSController::OnCreated();
  // There may be no last run at all, and then nobody counts as new.
  const bool isNewPlayer = LastRun() && LastRun()->isFirst;
  if (isNewPlayer) FetchNewerLists();
  // Decided once, when the screen is made; ShowRun only reads it, and the samples set it
  // themselves.
  isTutorialUI = isNewPlayer && ResultFeatures().FreeSongTutorial.IsEnabled();
  newResult->OnAnimationCompelete.Add(this, &ResultSceneController::OnPresented);
  classicResult->onComplete.Add(this, &ResultSceneController::OnPresented);
  nextOfPlaylist->mayCount = [this] { return IsUndisturbed(); };
  MessageBus::Subscribe(MessageBusType::ResultSongSuggestion, this, &ResultSceneController::OnNextChanged);
  MessageBus::Subscribe(MessageBusType::OnChangeScene, this, &ResultSceneController::OnChangeScene);
  orv::AdsV2::eventHook().Add(this, &ResultSceneController::OnAdEvent);
  // Leave has closed the buttons by now. If the next screen fails, they have to work again, or the
  // player would be stuck here.
  if (const Ref<SSSceneManager> stack = SSSceneManager::Instance())
    stack->onScreenFailed.Add(this, [this](const std::string&) { isLeaving_ = false; });
  // The songs are connected before BringEnding, which may set them aside but can then bring them
  // back ready for use.
  TakeEnding(*ending);
  const Run run = LastRun();
  BringEnding(RulesOf(run ? run->mode : GAME_PLAY_MODE::NORMAL));
}

bool ResultSceneController::IsRestarting() {
  return LastRun() && LastRun()->end == RunEnding::Restarted;
}

void ResultSceneController::OnFirstFrame() {
  SSController::OnFirstFrame();
  if (IsRestarting()) {
    GlobalService::Instance()->CurrentSongPlayType = "restart";
    AudioEffectManager::Instance()->PlayGoToGame();
    // Returning here leaves out the fade below. OnEnableFS returns for a restart too, so no result
    // is shown on the way.
    return void(StartPlay(SameSongAgain()));
  }
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Show(false, kFadeIn);
}

void ResultSceneController::OnEnableFS() {
  SSController::OnEnableFS();
  const Run run = LastRun();
  if (!run || IsRestarting()) return;
  // Compares the pointers, not the contents: the same run object means the screen has only come
  // back. It has to be read before ShowRun, which stores the run in run_.
  const bool isNew = run != run_;
  maySurveyCome_ = isNew && !run->isFirst;
  ShowRun(run);
  Report();
  GlobalService& session = *GlobalService::Instance();
  session.isInRewardScreen = false;
  // What follows happens once for a run; a screen that comes back is only shown anew.
  if (!isNew) return;
  NoteFirstPlayed(*run->song);
  QRDHelper::Instance()->ForgetChosenFiles();
  session.SetCurrentSessionSongPlay(nullptr);
  ::Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::result);
  // Must come before AskForAd, which without an advert can go straight on to LoadResultPopups and
  // its ShowNews.
  if (run->level > run->levelBefore) LevelUpVFXPopup::CacheLevelUpData({run->levelBefore, run->level});
  AskForAd();
  nextOfPlaylist->ShowNextSong();
  if (run->isNewBest) AudioEffectManager::Instance()->PlayNewBestScore();
  AudioEffectManager::Instance()->PlayBGwithCache(nullptr, kMusicDelay);
}

void ResultSceneController::ShowRun(Run run) {
  isLeaving_ = isPresenting_ = false;
  // A new player's tutorial has the classic result even when the new one is enabled.
  _isUsingNewScreen = ResultFeatures().NewResultScreen.IsEnabled() && !isTutorialUI;
  newResult->object().SetActive(_isUsingNewScreen);
  classicResult->object().SetActive(!_isUsingNewScreen);
  homeButton->SetActive(!isTutorialUI);
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  // Playlists are of the catalogue.
  const bool isOwnFile = song && song->GetTypeData() == ItemSongType::LOCAL_SONG;
  playlistButton->SetActive(!isOwnFile && IsTabBarThere());
  buttons->object().Find("Replay")->SetActive(!isTutorialUI);
  // For a run already shown the result keeps its contents, while the standing and the ending below
  // are told again.
  if (run_ != run) {
    run_ = std::move(run);
    _isUsingNewScreen ? newResult->UpdateInfo(run_) : classicResult->UpdateInfo(run_);
  }
  standing->ShowRun(run_, Header(), isTutorialUI);
  ShowEnding();
  StartRoutine(Present());
}

Routine ResultSceneController::Present() {
  {
    // The lock lives until the end of this block, so it is held for the 0.2 seconds of the fade
    // and not during the waits that follow.
    const ResultTouchLock lock;
    co_await Seconds(kFadeIn);
  }
  const auto isUndisturbed = [this] { return IsUndisturbed(); };
  co_await Until(isUndisturbed);
  // The exchange spends the permission, so a screen that comes back doesn't ask again for the same
  // run.
  if (std::exchange(maySurveyCome_, false)) AskedByHome().checkShowSurvey();
  // Waits a second time, because the survey may itself lie over the result.
  co_await Until(isUndisturbed);
  // Started as a routine of its own: if the ending is still loading, the presentation needn't wait
  // for it.
  StartRoutine(TellEnding(&ResultEnding::StartInit));
  // While this is true, LoadResultPopups only notes that popups are due, and OnPresented loads
  // them.
  isPresenting_ |= _isUsingNewScreen ? newResult->Active() : classicResult->Active();
}

NewResultScrollAnim& ResultSceneController::Header() const {
  // Both results carry this component. Which one is taken depends on _isUsingNewScreen, so ShowRun
  // has to set that before anybody asks for the header.
  return *(_isUsingNewScreen ? newResult->object() : classicResult->object()).Get<NewResultScrollAnim>();
}

void ResultSceneController::OnPresented() {
  // Cleared before LoadResultPopups is called below, which would otherwise put the popups off once
  // more.
  isPresenting_ = false;
  standing->Present();
  if (whoPlays().IsGrownUp()) flight->Fly(*Header().object().Find("Score"), run_->coins, run_->diamonds);
  if (arePopupsDue_) LoadResultPopups();
  InviteToChallenge();
  StartRoutine(ShowMissions());
  StartRoutine(TellEnding(&ResultEnding::Present));
  // State 0 lights replay and any other lights next, as ShowButtons sets it from isNextLit.
  SceneObject& chosen = *buttons->object().Find(buttons->state() == 0 ? "Replay" : "Next");
  Sequence lift(*this);
  // Waits 0.25 seconds, grows to 1.05 in 0.125 and shrinks back in as much: half a second in all.
  lift.AppendInterval(kLiftTime)
      .Append(TweenScale(chosen, kLift, kLiftTime / 2))
      .Append(TweenScale(chosen, 1, kLiftTime / 2));
}

void ResultSceneController::Report() const {
  // A run of exactly 15 seconds isn't reported yet.
  if (run_->seconds > kShortPlay)
    Orvane::Utils::AnalyticsHelper::Instance().Log_Me_Result(run_->song, run_->score, run_->accuracy, 0,
                                                             "normal");
}

// ---- What stands below

void ResultSceneController::TakeEnding(ResultEnding& taken) {
  ending = taken;
  // The header and the standing follow the same distance, so they stay together as the ending
  // scrolls.
  taken.scrolled.Add(this, [this](float distance) {
    Header().Follow(distance);
    standing->Follow(distance);
  });
  taken.plays.Add(this, &ResultSceneController::Play);
}

void ResultSceneController::BringEnding(const PlayRules& rules) {
  const std::string name = rules.ending;
  if (name.empty()) return;
  // From here until the template has come, ending is null: ShowEnding and ShowButtons do nothing
  // and TellEnding waits. The callback holds the songs, to find their place or to bring them back.
  const Ref songs = std::exchange(ending, nullptr);
  songs->object().SetActive(false);
  buttons->object().SetActive(false);  // nobody knows yet what they do
  const auto take = [this, songs, name](Ref<Template> loaded) {
    SceneObject& place = songs->object();
    // The component must sit on the root of the template; a template without it is treated like
    // one that didn't load.
    if (loaded && loaded->root().Get<ResultEnding>()) {
      SceneObject& made = Instantiate(*loaded, place.parent());
      made.SetSiblingIndex(place.SiblingIndex());  // the buttons lie over it
      TakeEnding(*made.Get<ResultEnding>());
    } else {
      LogError("Nothing can stand below a result that is called " + name);
      place.SetActive(true);
      // The songs aren't passed to TakeEnding again, since they are still connected from OnCreated
      // and would be heard twice.
      ending = songs;
    }
    buttons->object().SetActive(true);
    // Makes up for the call in ShowRun that found no ending. If no run has been shown yet it does
    // nothing, and ShowRun calls it later.
    ShowEnding();
  };
  LoadResourceLater<Template>(name, take, *this);
}

void ResultSceneController::ShowEnding() {
  if (!ending || !run_) return;
  // The crowns take their height only when there are some: with none the ending gets
  // Header().height, with one or more crownHeight is added once.
  ending->ShowRun(*run_, Header().height + (run_->crowns > 0 ? Header().crownHeight : 0), isTutorialUI);
  ShowButtons();
}

Routine ResultSceneController::TellEnding(void (ResultEnding::*news)()) {
  const auto isThere = [this] { return bool(ending); };
  // The ending is looked up after the wait, so the news reaches the one that stands there by then,
  // be it the loaded one or the songs.
  co_await Until(isThere);
  (*ending.*news)();
}

void ResultSceneController::ShowButtons() {
  if (!ending) return;
  constexpr float kRoomForSign = 20;
  const auto say = [](SceneObject& sign, const ResultButton& button) {
    sign.SetActive(button.isForVideo);
    SceneObject& label = *sign.parent()->Find("Label");
    // Set both ways, as the same button may lose its sign when the next song changes: 20 units
    // aside with it, 0 without.
    RectOf(label).position.x = button.isForVideo ? kRoomForSign : 0;
    NewUILocalize& text = *label.Get<NewUILocalize>();
    // The key has to be in place before OnLocalize, which makes the text from it.
    text.key = button.text;
    text.OnLocalize();
  };
  const ResultButtons said = ending->Buttons();
  say(*replayAdvert, said.replay);
  say(*advert, said.next);
  buttons->setState(said.isNextLit);  // also when it is so already: as they are made, both are lit
}

// ---- Samples

void ResultSceneController::ShowSampleRun(int stars, int crowns, bool isClassic) {
  const bool isLong = crowns > 0;
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = isLong ? "Twelve variations on Ah! vous dirai-je, maman, for four hands" : "Ode to Joy";
  song->singerName = isLong ? "Wolfgang Amadeus Mozart, arranged by his sister" : "Ludwig van Beethoven";
  song->typeSong = isLong ? "Master" : "Easy";
  song->coverUrl = "jar:covers/ode-to-joy.png";
  RunResult run;
  run.song = song;
  run.stars = stars;
  run.crowns = crowns;
  run.isNewBest = stars == 3;
  // Two stars give 412 * 2 + 38 = 862 points. Three give 1274, just over the best of 1240 below,
  // which fits isNewBest.
  run.score = isLong ? 128640 : 412 * stars + 38;
  run.bestBefore = 1240;
  run.perfect = isLong ? 1846 : 96 * stars + 9;
  run.great = 14 * stars;
  // One bad note with two stars, otherwise none.
  run.bad = stars == 2;
  run.levelBefore = 1, run.level = isLong ? 52 : 1;
  run.experienceBefore = 10, run.experience = 10 + 10 * stars;
  if (isLong) run.levelBefore = 51;
  // ShowRun reads this to choose the classic result, so it is set first. It also hides the home
  // and replay buttons in these pictures.
  isTutorialUI = isClassic;
  ShowRun(std::make_shared<const RunResult>(std::move(run)));
}
