// The end of the start: the last checks, and the way into the game.

#include "actions/actions.h"
#include "ads/ads_helper_v2.h"
#include "ads/consent/cmp_wrapper.h"
#include "analytics/analytics_helper.h"
#include "analytics/fps_tracker.h"
#include "audio/audio_effect_manager.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "bridge/qrd_helper.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "discovery/tab/genre_controller.h"
#include "engine/data/text.h"
#include "engine/files/kept_file.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"
#include "liveops/cards/ingame_popup_system.h"
#include "liveops/notifications/firebase_message_service.h"
#include "liveops/visit/require_update_popup.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"
#include "startup/game_initializer.h"
#include "startup/splash_scene_ugui.h"
#include "startup/start_frames.h"

using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr int kSessionsOfAnOldInstall = 5;

// Installs from before the counter have some sessions behind them.
void CountSession() {
  const int count = preferences().GetInt(PreferenceKey::kStarts);
  // A count of 0 is ambiguous: a new player goes to 1, while an older install without a counter is
  // set to 5. A count of 7 simply becomes 8.
  const bool isCounted = count != 0 || IsNewUser();
  preferences().SetInt(PreferenceKey::kStarts, isCounted ? count + 1 : kSessionsOfAnOldInstall);
}

void OpenUpdatePage() {
  const std::string address = ConfigManager::Instance()->configsFrb->linkUpdateGame;
  if (!Orvane::ActionSystem::OpenPageOrStore(address)) LogWarning("The update can't be opened: " + address);
}

bool IsTooOld() {
  // A build number that can't be parsed counts as 0, and so as too old whenever a minimum above 0
  // is set. A build equal to the minimum passes: 120 against 120 may go on, 119 may not.
  const int64_t build = ParseInt(GameConst::BUILD_NUMBER()).value_or(0);
  return build < ConfigManager::Instance()->configsFrb->versionCodeForceUpdate;
}

void TellConnection() {
  const Reachability network = NetworkReachability();
  // Without a network nothing is logged; whatever isn't the local network is counted as cellular.
  if (network == Reachability::None) return;
  AnalyticsHelper::Instance().LogNormalAnalytic(network == Reachability::LocalNetwork ? "Wifi_User"
                                                                                      : "Cecullar_User");
}

// Told once: that the player came back on another day.
void CheckReturn() {
  constexpr const char* kDay = "RR1";
  constexpr int kTold = -2;
  // The key holds the first day seen, then the mark kTold. A first start on the 14th stores 14,
  // another that day does nothing, and one on the 15th logs the event and stores -2, after which
  // nothing more happens.
  const int day = preferences().GetInt(kDay, -1), today = Time().LocalNow().Parts().day;
  if (day == -1) {
    preferences().SetInt(kDay, today);
  } else if (day != kTold && day != today) {
    AnalyticsHelper::Instance().LogAFAnalyticNotDic(kDay);
    preferences().SetInt(kDay, kTold);
  }
}

void CheckAndLogRetention() {
  PlayerDataService& player = *PlayerDataService::Instance();
  // Only the first session of a day may report, or one day would be counted several times.
  if (player.session_in_day_0h != 1) return;
  const int day = player.install_day_0h;
  const std::vector<int>& days = ConfigManager::Instance()->configsFrb->retentionLogDay;
  // The settings name the days of interest: with 1, 3 and 7 in the list, day 3 logs retention_r3
  // and day 4 logs nothing.
  if (std::find(days.begin(), days.end(), day) == days.end()) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("retention_r" + std::to_string(day), "level",
                                                Profile().Level());
}

// Home opens with the covers of its first songs.
void FetchFirstCovers() {
  constexpr size_t kSongsInView = 8;
  const auto songs = ConfigManager::Instance()->configSongData();
  if (!songs) return;
  const auto& rows = songs->GetAllSongInRecord();
  for (size_t i = 0; i < std::min(rows.size(), kSongsInView); ++i) {
    ConfigSongDataItem& song = *rows[i];
    ConfigSongDataItem::CheckValidSongCover(song, song.genre);
    // A copy, because the callback can run long after this loop has moved on.
    const std::string link = song.coverUrl;
    if (link.empty() || ImageFactory::Contains(link)) continue;
    Resources2::Load_WebCache<Texture>(link).Set_GlobalId(link).Set_OnComplete([link](Ref<Texture> texture) {
      // Called for its effect, as the returned sprite is dropped. A failed load brings an empty
      // texture and is passed over, so that cover is left to whoever shows it.
      if (texture) ImageFactory::TryGetSprite(link, *texture);
    });
  }
}

void TakePushToken() {
  constexpr const char* kPushId = "Push_id";
  PlayerDataModel& profile = Profile();
  if (!profile.Push_id().empty() && preferences().GetText(kPushId).empty()) return;
  const std::string token = FirebaseMessageService::Instance()->GetToken();
  profile.SetPush_id(token);
  preferences().SetText(kPushId, token);
}

// Nothing that the player does would last: they hear of it before they begin.
Routine TellThatNothingIsSaved() {
  // Shared by the button's callback and this routine, so neither depends on how long the other
  // lives.
  const auto isRead = std::make_shared<bool>(false);
  MessageBoxDataModel box(
      Localization::Get("CantSaveText"), Localization::Get("PlayAnyway"), [isRead] { *isRead = true; }, {},
      {}, Localization::Get("CantSave"));
  // The back key gets nothing to do, which leaves the button as the answer that ends the wait.
  box.keyBack = [] {};
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
  // As a local of the routine it stays alive while the routine is suspended.
  const auto read = [isRead] { return *isRead; };
  co_await Until(read);
}

}  // namespace

// Last checks before entry. When the build is too old or an update is forced, isStepping_ is
// cleared: GoThroughSteps then ends without reaching AccessGame, and OnFrame no longer counts the
// time limit while the popup is open.
Routine GameInitializer::FinalStep() {
  // Counted ahead of the version checks, so a start that ends at an update popup counts too.
  CountSession();
  FPSTracker::Init();
  if (IsTooOld()) {
    isStepping_ = false;  // the game isn't entered
    Cantrels::SceneManager::Instance()->OpenPopup(
        Scenes::MessageInviteFriends, MessageBoxDataModel(Localization::Get("239"), OpenUpdatePage));
    co_return;
  }
  if (const auto updates = RequireUpdatePopupHandler::Instance(); updates->IsForceUpdate()) {
    isStepping_ = false;
    updates->DemandUpdate();
    co_return;
  }
  UpdateStepProgress();
  // Nothing here waits for the covers; they arrive while the start goes on.
  FetchFirstCovers();
  TakePushToken();
  // Has news ready for home.
  if (PlayerDataService::Instance()->isTutorialDone()) IngamePopupSystem::Instance();
  TellConnection();
  CheckReturn();
  CheckAndLogRetention();
}

// Fills the bar, enters the game and then starts what can wait until the first screen is up. The
// flag accessGame outlives a single run of the steps, so a later run can't enter twice.
Routine GameInitializer::AccessGame() {
  if (accessGame()) co_return;
  preferences().SetText(GameConst::LAST_GAME_VERSION, GameConst::BUILD_NUMBER());
  KeepPlayedSongsOpen();
  if (NetworkReachability() != Reachability::None && PlayerDataService::Instance()->isTutorialDone())
    co_await SongOfTheDay::Instance()->CheckSongOfTheDay();
  // Works hand in hand with OnFrame, which from now on raises the bar each frame and sets
  // progressFullFilled_ once it is full. Without this flag the wait below could last until the
  // time limit.
  needFillProgress_ = true;
  const auto isFull = [this] { return progressFullFilled_; };
  co_await Until(isFull);
  needFillProgress_ = false;
  if (!CanSave()) {
    // Clearing it stops the time limit, which would otherwise report a failure while the message
    // is being read.
    isStepping_ = false;  // the player may take their time
    co_await TellThatNothingIsSaved();
  }

  CheckAndLogFN("FN_loading_step_enterGame", true);
  // Set before EnterGame, so whatever that call sets off already finds the game loaded.
  accessGame() = true;
  splashScreen->EnterGame();
  StartFrames::SetStep("the first screen");
  AnalyticsHelper::Instance().InitFirebaseSegment();
  LogV2::Log(LogV2Type::LOG_CONFIG, "Total Loading Time:: " + ToText(Time().RealTime() - startTime_));
  LogV2::LogEnd(LogType::Log, LogV2Type::LOADING_TIME);
  // Measured from start_, which is taken after the render size was set, whereas the total logged
  // above begins before that.
  AnalyticsHelper::Instance().LogLoadingResult(AnalyticsHelper::LoadingType::initial_loading, "init_loading",
                                               "init_loading", Time().RealTime() - start_, "success");
  GenreController::LoadGenreData();
  GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
  // Takes the record out of the settings, so it is used at most once, and is dropped if the
  // content service isn't set up.
  const FeatureRecord traces = std::exchange(remote.ObserveConfig, {});
  if (QRDHelper::IsSetUp()) {
    QRDHelper::Instance()->CheckSwitchingAccessKey();
    QRDHelper::Instance()->StartLoadQrd([] { AudioEffectManager::Instance()->PreloadIntroSong(); });
    if (traces) QRDHelper::Instance()->UpdateObservability(traces.As<QrdObservability>());
  }
  const Ref<CMPWrapper> consent = CMPWrapper::Instance();
  // Consent goes first: a player who still has to give it gets the form, and no launch ad is shown
  // from here.
  if (remote.showCMPPopup && consent && !consent->ConsentCheckPassed()) {
    consent->TryLoadConsentForm();
  } else if (AdsHelperV2::IsCanShowWhenLaunch()) {
    AdsHelperV2::Instance()->ShowAppOpenAds();
  }
}
