// What the steps of the start do.

#include "ads/ads_helper_v2.h"
#include "ads/mediation/segmentation_for_irs.h"
#include "ads/policy/interstitial_break_handler.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "analytics/my_fire_base_analytic.h"
#include "audio/audio_device_detector.h"
#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "base/game_const.h"
#include "base/logging/log_v2.h"
#include "base/net/web_utils.h"
#include "base/preference_keys.h"
#include "base/time/time_manager.h"
#include "catalogue/assets/addressables/addressables_loader.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/files/download_file_util.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/local_song.h"
#include "catalogue/songs/song_manager.h"
#include "config/abtest/ab_options.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "config/files/game_version_model.h"
#include "config/framework/feature_configs.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/offload_features_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/remote_config_manager.h"
#include "config/text/localization.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "home/kids/song_switch.h"
#include "imports/file_browser.h"
#include "liveops/notifications/firebase_message_service.h"
#include "liveops/party/party_manager.h"
#include "liveops/surveys/config_survey_payment.h"
#include "missions/daily/daily_quest_service.h"
#include "missions/quest_manager.h"
#include "navigation/scene_manager.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/config_playlist_icon.h"
#include "playlists/model/playlist_manager.h"
#include "rankings/profile/user_profile_services.h"
#include "results/ordering/vrax_analytics.h"
#include "rewards/level/config_user_level.h"
#include "services/device.h"
#include "session/global_service.h"
#include "startup/content_start.h"
#include "startup/game_initializer.h"
#include "startup/intro_analytics.h"
#include "startup/song_table_fetch.h"

using Norq::GameConfig::GameConfigManager;
using Orvane::SongManager::SongManager;
using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr double kLongestWait = 5;  // seconds for the remote configuration and the country
constexpr const char* kLevels = "Cantrel_level_2018_Mar1";
constexpr const char* kPlaylistIcons = "Cantrel_Playlist_Icon";
constexpr const char* kArtists = "Discovery_mapping_artist";

const Norq::GameConfig::FeatureConfig& Features() {
  return *GameConfigManager::Shared().FeatureConfig;
}
bool IsOnline() {
  return NetworkReachability() != Reachability::None;
}
// A resource that isn't there gives "", which Read below answers with a null table, so callers
// need no check of their own.
std::string BuiltIn(const std::string& name) {
  const Ref<TextAsset> text = LoadResource<TextAsset>(name);
  return text ? text->text : "";
}

// The table of a text, or none where it has no rows.
template <class Table>
std::shared_ptr<Table> Read(const std::string& text) {
  const auto table = std::make_shared<Table>();
  // The order matters: an empty text never reaches the parser, and isEmpty is asked after the rows
  // were added. A text that parses without giving a row counts as a failure too, so callers have
  // one pointer to test.
  return !text.empty() && table->AppendConfigFromData(text) && !table->isEmpty() ? table : nullptr;
}

Routine ReadSongs(std::string text, std::shared_ptr<ConfigSongData>& songs) {
  const auto table = std::make_shared<ConfigSongData>();
  bool isRead = false;
  const std::function<void(bool)> done = [&isRead](bool success) { isRead = success; };
  co_await table->ManualParseDataSequence(std::move(text), done);
  // The caller's pointer changes on success alone. After a failed parse it keeps what it held,
  // which is how callers with a null pointer see the failure.
  if (isRead) songs = table;
}

// This start counts; the first two tell a new player.
void CountStart() {
  Preferences& kept = preferences();
  // kIsNewUser climbs from missing to 0 to 1 and stays there. First start: -1 is read, 0 is stored
  // and kFirstSongWaits is set. Second start: 0 is read, 1 is stored. From the third on 1 is read
  // and just kSessions grows.
  const int before = kept.GetInt(PreferenceKey::kIsNewUser, -1);
  if (before < 0) kept.SetInt(PreferenceKey::kFirstSongWaits, 1);
  if (before < 1) kept.SetInt(PreferenceKey::kIsNewUser, before + 1);
  kept.SetInt(PreferenceKey::kSessions, kept.GetInt(PreferenceKey::kSessions) + 1);
  kept.Save();
}

// A computer has albums in other formats than a phone, and longer songs: all that can be played. What is too
// short is refused by its length.
void PrepareOwnSongs() {
  if (!LocalSong::IsActiveLocalSong()) return;
  LocalSong::Instance();  // reads them
  FileBrowser::Rules& rules = FileBrowser::rules();
  rules.filters = {".mp3", ".ogg", ".oga", ".opus", ".flac", ".wav", ".aif", ".aiff", ".m4a"};
  rules.MIN_FILE_SIZE = 0;
  rules.MAX_FILE_SIZE = 100;
}

}  // namespace

// ---- Before the configuration

Routine GameInitializer::Init() {
  MyFireBaseAnalytic::DoInit();
  MessageBus::Instance()->Initialize();
  // This pair recurs through the steps: the progress is moved on, then a frame passes in which the
  // splash can show it before the next piece of work holds up the thread.
  UpdateStepProgress();
  co_await NextFrame();
  StartContentService();
  AddressablesLoader::Instance()->Initialize();
  // The list of bundles comes while the splash is seen, so that no song waits for it.
  if (!Resources2::Api()->config().urlConfig.assetBundlePath.empty())
    FireBaseConfigManager::Instance()->PreloadResources2();
  GeoLocationManager::Instance();  // asks for the country, beside all else
  GameSettingInitial::Instance()->Initialize();
  Cantrels::SceneManager::Instance()->Initialize();
  UpdateStepProgress();
  co_await NextFrame();
  SQLiteService::SetDatabasePathNative();
  UpdateStepProgress();
  co_await NextFrame();
  CountStart();
  CheckAndLogFN("FN After Splash Screen");
  AudioDeviceDetector::Instance()->RegisterAudioDeviceEvents();
  UpdateStepProgress();
  co_await NextFrame();
  UpdateStepProgress();
}

Routine GameInitializer::FetchFeatureFlags() {
  FireBaseConfigManager::Instance()->InitializeFirebase();
  // Firebase is started in either case, but the start waits for its answer only where the game's
  // settings insist on it.
  if (!GameConfigManager::Shared().GameInfo->ForceRemoteConfig) co_return;
  auto& source = *Norq::Gdk::FeatureFlag::RemoteConfigManager::Instance();
  const auto isAnswered = [&source] { return source.IsCompleted(); };
  // This wait has no limit of its own; it ends when the source reports completion, be it with
  // values or without.
  co_await Until(isAnswered);
  // Values cached earlier are enough, so a player who has them gets past this step without a
  // connection.
  if (source.HasCached()) co_return;
  bool isOnline = false;
  const std::function<void(bool)> answer = [&isOnline](bool isReached) { isOnline = isReached; };
  co_await WebUtils::CheckInternet(answer);
  // The check of the internet serves to choose the sentence: kFailedToLoad if it was reached,
  // kNoConnection if not. StartFailed carries that sentence to the player, where the runtime_error
  // of other steps leaves the usual one.
  throw StartFailed(isOnline ? kFailedToLoad : kNoConnection);
}

Routine GameInitializer::WaitingGeoLocationAndFirebaseRemoteConfig() {
  LogInfo("Start Waiting waitingGeoLocation");
  const double begun = Time().RealTime();
  // Asked once and kept for the whole step, so the wait and the choice of the configuration below
  // agree even if the connection changes meanwhile.
  const bool isOnline = IsOnline();
  const auto isWaiting = [] {
    return GeoLocationManager::Instance()->waitingRequest() ||
           !FireBaseConfigManager::Instance()->fetchCompleteOK;
  };
  // Offline the loop is skipped. Online it ends when both answers are there or the frames add up
  // to kLongestWait: at 0.02 s a frame that is about 250 frames. Running out of time isn't a
  // failure; the start goes on with what has arrived.
  for (double waited = 0; isOnline && isWaiting() && waited < kLongestWait; waited += Time().DeltaTime())
    co_await NextFrame();
  if (GeoLocationManager::Instance()->waitingRequest()) {
    LogWarning("the country isn't known in time");
  } else {
    LogInfo("waitingGeoLocation: " + ToText(Time().RealTime() - begun) + " s");
  }
  UpdateStepProgress();
  co_await NextFrame();

  ConfigManager& config = *ConfigManager::Instance();
  // Offline, the settings are read from the file built into the game into a fresh object, so
  // fields missing there keep their defaults. Online, the object is shared with configsFrb and not
  // copied, also when the wait above ran out.
  if (isOnline) {
    config.spinoffConfig = config.configsFrb->spinoffConfig;
  } else {
    config.spinoffConfig = std::make_shared<GameSpinoffConfig>();
    ReadJsonText(BuiltIn(config_file), *config.spinoffConfig);
  }
  UserProfileServices::Instance()->Initialize();
  // The clock is handed over as a function, so that the time can be asked for later and isn't
  // fixed at this moment.
  if (const auto parties = LiveOp::PartySystem::PartyManager::Instance())
    parties->Init([] { return TimeManager::Instance()->GameTime(); });
}

// ---- Texts

Routine GameInitializer::Step_InitializeLocalization() {
  UpdateStepProgress();
  co_await NextFrame();
  GameSettingInitial::Instance()->RefreshLocalizationData({});
}

Routine GameInitializer::LoadCSV_Localize() {
  GameSettingInitial& settings = *GameSettingInitial::Instance();
  // The texts are read first, then the language is chosen, then the font is set up, because
  // SetupGameFont takes the language that ChooseLanguage may just have changed.
  if (!Localization::Load(settings.LocalizationData)) throw std::runtime_error("The texts don't read");
  UpdateStepProgress();
  co_await NextFrame();
  ChooseLanguage();
  UpdateStepProgress();
  co_await NextFrame();
  settings.SetupGameFont(Localization::language());
  UpdateStepProgress();
  co_await NextFrame();
}

// The first start speaks the device's language, if the game is offered in it.
void GameInitializer::ChooseLanguage() {
  constexpr const char* kIsChosen = PreferenceKey::kIsLanguageChosen;
  if (preferences().GetInt(kIsChosen) != 0) return;
  // Noted before the search, so this happens once even if the device's language isn't offered.
  // Later starts leave the language alone, whether the player has changed it or not.
  preferences().SetInt(kIsChosen, 1);
  const std::string& wanted = device().language;
  for (const std::string& offered : ConfigManager::Instance()->configs->localizeConfig) {
    // An entry matches if it contains the device's language anywhere: "en" is found in "en-US".
    // What is set is the device's own text, "en", not the entry.
    if (offered.find(wanted) != offered.npos) return Localization::SetLanguage(wanted);
  }
}

// ---- Experiments and ads

Routine GameInitializer::InitAdsV2() {
  // Comes before the steps for songs and tables, since it may exchange their links and the names
  // of their local files.
  SetConfigAbTest();
  VRAXAnalytics::Begin();
  UpdateStepProgress();
  co_await NextFrame();
  InterstitialBreakHandler::Instance()->ABInterstitialBreakInit();
  // GamePreinitializer::AdInit leaves a 1 here when it has already initialized the ads, and a
  // second Init is then spared. The note is deleted because it holds for one start; the next one
  // must initialize again.
  if (preferences().GetInt(GameSettingInitial::isAdInit) == 1) {
    preferences().Delete(GameSettingInitial::isAdInit);
  } else {
    AdsHelperV2::Instance()->Init();
  }
  if (GameSettingInitial::Instance()->bDevMode) FirebaseMessageService::Instance()->Init();
  UpdateStepProgress();
  co_await NextFrame();
  if (IsNewUser()) SegmentationForIRS::SetUserCreationDate();
  UpdateStepProgress();
  co_await NextFrame();
  if (AdsHelperV2::Instance()->EnableBanner())
    MessageBus::Announce(Message(MessageBusType::SplashSceneInited));
}

// Runs the experiments and applies the chosen option of AB_TEST_SONGDATA: it replaces five links
// in the configuration, gives five local file names the option's suffix and keeps the option's
// name in lang. It can run again after Retry, so what it changes must be changed once.
void GameInitializer::SetConfigAbTest() {
  GameConfigModel& config = *ConfigManager::Instance()->configs;
  // A reference, not a copy: when getFrebase is off, the next line changes the manager's own
  // fetchCompleteOK, which others read as well.
  bool& isFetched = FireBaseConfigManager::Instance()->fetchCompleteOK;
  if (!config.getFrebase) isFetched = false;
  AbtestController& tests = *AbtestController::Instance();
  const bool isApplied = lang != "DEFAULT";  // before Retry
  if (isApplied) tests.RemoveAb(ABName::AB_TEST_SONGDATA);
  tests.RunAbSystem(isFetched);
  const auto test = tests.GetModelAb(ABName::AB_TEST_SONGDATA);
  // After a Retry lang already names the option, and going on would append the suffix a second
  // time, "songs_B_B" for "songs_B". A negative focusOp means that no option applies; it leaves
  // here before the cast to an unsigned size.
  if (isApplied || !test || test->focusOp < 0) return;

  std::vector<AbConfigUrlModel> urls;
  ReadJsonText(test->dataJsonStr, urls);
  const size_t option = size_t(test->focusOp);
  // One index is used on two lists, so it must fit both. With option 2 and two addresses the
  // method returns having changed nothing: lang stays "DEFAULT" and the usual links hold.
  if (option >= urls.size() || option >= test->eventName.size())
    return LogInfo("Error: array ABtest songlist");
  lang = test->eventName[option];
  config.ConfigSongData_Link = urls[option].songDataUrl;
  config.ConfigDailyReward_Link = urls[option].dailyBonusDataUrl;
  config.ConfigUserLevel_Link = urls[option].levelDataUrl;
  config.ConfigLevelReward_Link = urls[option].levelRewardDataUrl;
  config.ConfigQuest_Link = urls[option].questDataUrl;
  // The suffix gives each option files of its own: with lang "B" a name "songs" becomes "songs_B".
  // A table kept under the plain name is then not taken for that of the option.
  for (std::string GameConfigModel::*name :
       {&GameConfigModel::FILE_LOCAL_CONFIG_SONGDATA, &GameConfigModel::FILE_LOCAL_CONFIG_DAILY_REWARD,
        &GameConfigModel::FILE_LOCAL_CONFIG_LEVEL, &GameConfigModel::FILE_LOCAL_CONFIG_LEVEL_REWARD,
        &GameConfigModel::FILE_LOCAL_CONFIG_QUEST})
    config.*name += "_" + lang;
  LogInfo("[GameInitializer] ABtest: AB_TEST_SONGDATA = " + std::to_string(option) +
          " url = " + config.ConfigSongData_Link);
}

// ---- Songs

Routine GameInitializer::LoadConfigTutorialSong() {
  // Three cases. A finished tutorial gets an empty table. Without the feature, or offline, the
  // default table is loaded here. With the feature and a connection nothing happens yet:
  // OnStepDownloadSongConfig picks the songs once the main list is there.
  if (PlayerDataService::Instance()->isTutorialDone()) {
    ConfigManager::Instance()->configTutorialSongData = std::make_shared<ConfigSongData>();
  } else if (!Features().TutorialConfig.IsEnabled() || !IsOnline()) {
    co_await LoadDefaultTutorialConfig();
  }
}

Routine GameInitializer::LoadDefaultTutorialConfig() {
  std::shared_ptr<ConfigSongData> songs;
  SongTableFetch fetch;
  fetch.url = ConfigManager::Instance()->configsFrb->songlist_tutorial;
  fetch.version = "0";
  fetch.developerKey = "GM_TUTORIAL_SONGS";
  fetch.usesLocalCache = false;
  // The lambda writes to a local of this coroutine. That holds because the fetch is awaited below,
  // so the local outlives it.
  fetch.completed = [&songs](auto table, auto&) { songs = table; };
  fetch.failed = [](auto& error, auto&) { LogWarning("The first songs are those of the game. " + error); };
  if (!fetch.url.empty()) co_await SongTableFetch::CheckAndLoadConfigSongCoroutine(std::move(fetch));
  // Still null if there was no address or the fetch brought no table; both lead to the songs built
  // into the game. If these don't read either, the error is logged and the start goes on without
  // throwing.
  if (!songs) co_await ReadSongs(BuiltIn("tutorial_songdata"), songs);
  if (songs) {
    ConfigManager::Instance()->configTutorialSongData = songs;
  } else {
    LogV2::LogError(LogV2Type::LOG_CONFIG, "CONFIG TUTORIAL SONG Error !!!");
  }
}

Routine GameInitializer::OnStepDownloadSongConfig() {
  const double begun = Time().RealTime();
  // The flag is shared with the callback instead of captured by reference, so that a callback
  // coming after this coroutine was given up still writes to living memory. The other waits of
  // this kind do the same.
  const auto isLoaded = std::make_shared<bool>(false);
  SongManager::LoadMainSongList([isLoaded] { *isLoaded = true; }, this);
  const auto isDone = [isLoaded] { return *isLoaded; };
  co_await Until(isDone);
  // The callback says just that loading has ended, not how; whether there is a table decides about
  // success.
  if (!ConfigManager::Instance()->configSongData()) throw std::runtime_error("Parse config song fail");
  LogInfo("StepDownloadSongConfig:: " + ToText(Time().RealTime() - begun));
  if (!Features().TutorialConfig.IsEnabled()) co_return;

  const std::vector<int> ids = Features().TutorialConfig.Config()->SongIds;
  // A feature that is on but names no songs falls back to the default tutorial table.
  if (ids.empty()) {
    co_await LoadDefaultTutorialConfig();
    co_return;
  }
  ConfigSongData::Songs chosen;
  for (const SongRow& song : *ConfigManager::Instance()->configSongData()) {
    // The order is that of the main list, not of the ids: ids 7, 3 and a list 3, 5, 7 give 3, 7.
    // An id that the list lacks is passed over without an error.
    if (std::find(ids.begin(), ids.end(), song->id) != ids.end()) chosen.push_back(song);
  }
  const auto songs = std::make_shared<ConfigSongData>();
  songs->SetData(chosen);
  ConfigManager::Instance()->configTutorialSongData = songs;
}

Routine GameInitializer::StepLoadConfigSongPack() {
  const int version = ConfigManager::Instance()->versionsData->ConfigUserSongPack_Version;
  // Three states in one value: empty while loading, false for a failure, true for success. The
  // wait ends at the first value of either kind, so the double dereference after it is valid.
  const auto isLoaded = std::make_shared<std::optional<bool>>();
  SongManager::LoadAlbum([isLoaded](bool isNew) { *isLoaded = isNew; }, this);
  const auto isDone = [isLoaded] { return isLoaded->has_value(); };
  co_await Until(isDone);
  if (!**isLoaded) throw std::runtime_error("Download config song pack fail");
  // Noted after success alone, so a failed load leaves the former version number in place.
  preferences().SetInt(GameConst::PREF_CONFIG_SONGPACK_VERSION, version);
  UpdateStepProgress();
  co_await NextFrame();
}

Routine GameInitializer::StepDownloadConfigOnlineSongs() {
  std::shared_ptr<ConfigSongData> songs;
  // The table is shipped with the game in encoded form and must pass DecodeData before it is
  // parsed. No connection is needed, and a failure here ends the step.
  co_await ReadSongs(FileUtilities::DecodeData(BuiltIn("GameCachedData/BM_custommatch_NEW_songdata")), songs);
  if (!songs) throw std::runtime_error("Parse config online song fail");
  ConfigManager::Instance()->SetConfigOnlineSong(songs);
  UpdateStepProgress();
  co_await NextFrame();
}

// ---- Smaller tables

Routine GameInitializer::DownloadGameConfig(bool isSameVersion, std::string localName, std::string remoteLink,
                                            ConfigCallBack& answer) {
  // The answer starts as the text kept on the device, decoded; a missing or empty file makes
  // result false. It is filled through a reference, so the caller has to keep it alive until this
  // coroutine has ended.
  const std::string kept = FileUtilities::DecodeData(FileUtilities::LoadFile(localName).value_or(""));
  answer = {!kept.empty(), kept, !kept.empty()};
  // A kept text of the same version is final. Offline there is nothing to add either, and the
  // caller gets the kept text even if it is of another version, or a false result if there is
  // none.
  if ((answer.result && isSameVersion) || !IsOnline()) co_return;
  LogInfo("Download file config :" + remoteLink);
  const auto file = std::make_shared<std::optional<DownloadFileUtil::WWW>>();
  // A failed download may itself arrive as an empty optional, so file can't tell "failed" from
  // "not yet here". This second flag does.
  const auto isHere = std::make_shared<bool>(false);
  DownloadFileUtil::Download download{.url = remoteLink, .secondTimeout = 10, .maxRetry = 3};
  DownloadFileUtil::Instance()->OnDownloadFile(std::move(download),
                                               [file, isHere](std::optional<DownloadFileUtil::WWW> result) {
                                                 *file = std::move(result);
                                                 *isHere = true;
                                               });
  const auto isDone = [isHere] { return *isHere; };
  co_await Until(isDone);
  // From here on the kept text no longer counts: if the download fails, the caller receives an
  // empty answer.
  answer = {};
  // The order guards the dereference: the result must exist before its error and its text are
  // looked at. A text that IsPage recognizes is refused as well, although the download itself
  // reported no error.
  if (!*file || !(*file)->error().empty() || KeptDownloads::IsPage((*file)->text())) {
    LogWarning("Fail To downloaded from server");
    co_return;
  }
  answer = {true, (*file)->text(), false};
  // Encoded on the way to the disk, because the reading at the top of this method decodes.
  FileUtilities::SaveFile(FileUtilities::EncodeData(answer.data), localName);
}

Routine GameInitializer::StepPlaylistIcons() {
  // With its version passed as the same and no address given, the call below relies on a file
  // being there, so the game's own is put in place first.
  if (!FileUtilities::IsFileExist(kPlaylistIcons)) FileUtilities::SaveFileFromResources(kPlaylistIcons);
  ConfigCallBack answer;
  co_await DownloadGameConfig(true, kPlaylistIcons, "", answer);
  ConfigManager& config = *ConfigManager::Instance();
  const auto icons = Read<ConfigPlaylistIcon>(answer.data);
  if (icons) config.configPlaylistIcons = icons;
  // Icons that read note the present version. A local text that doesn't read notes -1, which marks
  // the file as unusable. With no text at all the preference stays as it was.
  if (icons || answer.isLocal) {
    preferences().SetInt(GameConst::PREF_PLAYLIST_ICON_VERSION,
                         icons ? config.versionsData->ConfigPlaylistIcon_Version : -1);
  }
}

// A damaged file of the device gives way to the game's own.
Routine GameInitializer::StepLoadConfigUserLevel() {
  std::shared_ptr<ConfigUserLevel> levels;
  // The first round takes the device's file, or the shipped one if there is none. If that gives no
  // rows, the second round overwrites it with the shipped file and reads again. A good file ends
  // the loop after one round.
  for (int attempt = 0; attempt < 2 && !levels; ++attempt) {
    if (attempt > 0 || !FileUtilities::IsFileExist(kLevels)) FileUtilities::SaveFileFromResources(kLevels);
    ConfigCallBack answer;
    co_await DownloadGameConfig(true, kLevels, "", answer);
    levels = Read<ConfigUserLevel>(answer.data);
  }
  if (!levels) levels = Read<ConfigUserLevel>(BuiltIn(kLevels));  // nothing can be saved
  if (!levels) throw std::runtime_error("Download game config fail");
  ConfigManager& config = *ConfigManager::Instance();
  config.configUserLevel = levels;
  preferences().SetInt(GameConst::Pref_Level_Version, config.versionsData->ConfigUserLevel_Version);
  LazyConfigLoader::TakeKeptRewards();
  UpdateStepProgress();
  co_await NextFrame();
}

Routine GameInitializer::StepArtistDiscoveryConfig() {
  ConfigManager& config = *ConfigManager::Instance();
  const int version = config.versionsData->ConfigArtistDiscovery_Version;
  const std::string developerUrl = Setting("developerArtistsUrl");
  std::string text;
  // Only a developer build with an address in its settings downloads; false for the version makes
  // it do so even when a file is kept. Otherwise the table comes from the game itself.
  if (GameSettingInitial::Instance()->bDevMode && !developerUrl.empty()) {
    ConfigCallBack answer;
    co_await DownloadGameConfig(false, kArtists, developerUrl, answer);
    // A kept file that doesn't read is marked with -1 before the check below throws, so the mark
    // remains after the failure. The present version is written further down, after a good read.
    if (answer.isLocal && !Read<ConfigArtistDiscovery>(answer.data))
      preferences().SetInt(GameConst::PREF_ARTIST_DISCOVEY_VERSION, -1);
    text = answer.data;
  } else {
    text = BuiltIn("GameCachedData/" + std::string(kArtists));
  }
  const auto artists = Read<ConfigArtistDiscovery>(text);
  if (!artists) throw std::runtime_error("Download artist discovery fail");
  config.configArtistDiscovery = artists;
  preferences().SetInt(GameConst::PREF_ARTIST_DISCOVEY_VERSION, version);
  preferences().SetText(PreferenceKey::kSongPackAddress, developerUrl);
  UpdateStepProgress();
  co_await NextFrame();
}

// ---- Services

Routine GameInitializer::OnStep6Routine() {
  // The late part of the start, cut into pieces with a frame between them: player data first, then
  // playlists and analytics, then the songs and what is built on them. Several pieces use what
  // earlier ones set up, so moving one means checking what it reads.
  ConfigManager::Instance()->configSurveyPopup = std::make_shared<ConfigSurveyPayment>();
  PlayerDataService& player = *PlayerDataService::Instance();
  UpdateStepProgress();
  co_await NextFrame();
  FacebookSDKHelper::Initialize();
  OffloadFeaturesManager::Instance()->FetchFeaturesEnableStatus();
  player.Init();
  // Comes after Init so that the forced state is set on an initialized service and has the last
  // word.
  if (player.forceTutorial) player.SetTutorialState(false);
  DailyQuestService::Begin();
  // Puts the newest shipped file in place before the playlists are loaded in the next line.
  PlacePersistentPlaylists();
  Orvane::Playlist::PlaylistManager::LoadAll();
  // Filled once: an id that the profile already has isn't replaced by that of this device.
  if (std::string& id = Profile().appsflyer_id; id.empty()) id = analyticsSinks().attribution.deviceId();
  UpdateStepProgress();
  co_await NextFrame();
  InitializeAnalyticService();
  UpdateStepProgress();
  co_await NextFrame();
  CheckAndLogFN("FN_loading_step13");
  // Changed in the middle of the step, so that a failure or a standstill from here on is reported
  // under this name.
  loadingState = "loadingState_21_OnStep6_tapstream";
  if (ConfigManager::Instance()->configs->enableTapStream) AnalyticsHelper::Instance().InitializeTapStream();
  co_await LoadSongsOfPresentMode();
  // Captures nothing, because with the lazy loader it is put in a list and may run after this
  // coroutine has ended. Without that loader it runs at once.
  const auto orderSongs = [] { PlayerDataService::Instance()->BuildCacheCategoryPosition(); };
  LazyConfigLoader& loader = *LazyConfigLoader::Instance();
  if (loader.IsUsingLazyConfigLoader) {
    loader.NextLazyParseConfig.Add(&loader, orderSongs);
  } else {
    orderSongs();
  }
  UpdateStepProgress();
  co_await NextFrame();
  LogActionService::Instance()->Init();
  // The views of playlists are read before somebody waits for one. Their pictures don't hold up a frame.
  const auto views = std::make_shared<std::optional<Ref<Template>>>();
  LoadResourceLater<Template>(
      "templates/playlists/Stack", [views](Ref<Template> read) { *views = read; }, this);
  // A null template counts as an answer too, so the wait asks whether the reading has ended and
  // not whether it succeeded.
  const auto areRead = [views] { return views->has_value(); };
  co_await Until(areRead);
  Orvane::Playlist::UI::StackViewController::Instance();
  UpdateStepProgress();
  co_await NextFrame();
  QuestManager::Instance()->Begin();
  GlobalService::Instance()->Initial();
  PrepareOwnSongs();
  UpdateStepProgress();
  co_await NextFrame();
}

void GameInitializer::PlacePersistentPlaylists() {
  constexpr const char* kVersion = GameConst::PREF_PERSISTENT_PLAYLIST_VERSION;
  const std::string name = Orvane::Playlist::ConfigPersistentPlaylist::FileName();
  const int shipped = GameSettingInitial::Instance()->VersionFromResource().ConfigPersistentPlaylist_Version;
  // The copy on the device stays if its noted version is at least the shipped one and the file
  // exists. Noted 4 and shipped 5 copies again, and so does noted 5 with the file gone. A missing
  // note reads as -100.
  if (preferences().GetInt(kVersion, -100) >= shipped && FileUtilities::IsFileExist(name)) return;
  FileUtilities::SaveFileFromResources(name);
  preferences().SetInt(kVersion, shipped);
}

void GameInitializer::InitializeAnalyticService() {
  constexpr const char* kIsTold = "ZQ_REFERER_LOGED_EVENT";
  // The service is initialized first, since the events below go through it; among them is the
  // report of the logo that the intro left in the preferences.
  AnalyticsHelper::Instance().Initialize();
  IntroAnalytics::LogEventSplashScreenInfo();
  CheckAndLogFN("FN Loading Start");
  const std::string source = preferences().GetText("ZQ_REFERER_SOURCE");
  // The source is told once. While it is empty the mark isn't set, so a source that turns up at a
  // later start is still reported.
  if (source.empty() || preferences().GetInt(kIsTold) != 0) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("ReferrerSource", "ReferrerSource", source);
  preferences().SetInt(kIsTold, 1);
}
