/*
 * Holds the song, mode and theme of the next play and answers the questions that lower layers ask
 * about them. SetSongToPlay sets the song and mode first, then announces the new game, and last
 * settles how the song came to be played, for analytics. The answers are hooked up in a start step
 * and look for the service at each call, so they also work while there is none. Time in the game
 * is summed per frame and stored in larger steps.
 */
#include "session/global_service.h"

#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "analytics/log_action_service.h"
#include "analytics/playback_session.h"
#include "analytics/song_starts.h"
#include "base/bus/async.h"
#include "base/bus/message_bus.h"
#include "base/preference_keys.h"
#include "base/time/time_manager.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "charts/cantrel_gameplay_data.h"
#include "charts/midi_generator_new.h"
#include "charts/play_questions.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/server_time_sync.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "services/haptics.h"
#include "session/action_from.h"
#include "session/recommendations.h"
#include "session/session_questions.h"
#include "session/song_location.h"
#include "session/song_of_the_day.h"
#include "session/theme_choice.h"

DESCRIBE(GlobalService) {}

using Norq::GameConfig::GameConfigManager;
using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::ParamValue;

SessionQuestions& AskedBySession() {
  return PerRun<SessionQuestions>();
}

SessionQuestions::SessionQuestions()
    : knownSong([](int id, const std::string& qrdId) -> SongRow {
        // Until the song list is loaded no song is known, and callers get null.
        const auto songs = ConfigManager::Instance()->configSongData();
        return songs ? songs->GetSongDataItemById(id, qrdId) : nullptr;
      }) {}

namespace {

constexpr const char* kTimeInGame = "INC_TIME_IN_GAME";
constexpr double kTimeInGameStep = 10;  // seconds between two additions to the stored sum

// What the player's device answers to questions from below.
[[maybe_unused]] const bool globalServiceRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  const auto session = [] { return GlobalService::Instance(); };
  PlayQuestions& play = AskedByPlay();
  play.song = [session] { return session() ? session()->CurrentSongPlay() : nullptr; };
  play.mode = [session] { return session() ? session()->playmode : GAME_PLAY_MODE::NORMAL; };

  // Turns a fact about the service into a question that can be asked at any time; without a
  // service the answer is an empty ParamValue.
  const auto told = [session](auto fact) {
    return [=] {
      const Ref<GlobalService> asked = session();
      return asked ? ParamValue(fact(*asked)) : ParamValue();
    };
  };
  AnalyticsContext& events = analyticsContext();
  events.song = play.song;
  events.session = [session] { return session() ? session()->CurrentSessionSongPlay() : nullptr; };
  events.isNewUser = IsNewUser;
  events.boosters = told([](const GlobalService& asked) { return asked.boosterUsed; });
  // The way the song came to be played goes first, and who chose it stands in where that is empty.
  events.playType = told([](const GlobalService& asked) {
    const std::string& type =
        asked.CurrentSongPlayType.empty() ? asked.songPlayFrom : asked.CurrentSongPlayType;
    return type.empty() ? ParamValue() : type;
  });
  events.location = [] {
    using Cantrels::SceneManager;
    return SceneManager::IsInstanceValid() ? EnumName(SceneManager::Instance()->SceneLocation())
                                           : ParamValue();
  };
  events.detailedLocation = [] { return ParamValue(songLocation().detailedSongLocation); };
  events.boosters = told([](const GlobalService& asked) { return asked.boosterUsed; });
  events.theme = [] { return ParamValue(loadedTheme().themeForAnalytic); };
  events.themeLoading = [] {
    // There are three states: no value means that the theme has not come yet, and only a value
    // tells success or failure.
    const std::optional<bool> hasCome = loadedTheme().themeLoadStatus;
    return !hasCome ? ParamValue() : *hasCome ? "success" : "fail";
  };
});

void NoteAlbumPlayed() {
  constexpr const char* kPlayed = "ALBUM_PLAYED";
  // -1 stands for a key that was not written yet, so the mark is stored and saved only once.
  if (preferences().GetInt(kPlayed, -1) != -1) return;
  preferences().SetInt(kPlayed, 1);
  preferences().Save();
}

}  // namespace

// ---- Life

void GlobalService::Initial() {
  // A second call must not start the time sync and the session again.
  if (std::exchange(isInitial_, true)) return;
  serverTimeSync().Start();
  JsonSaveSystemForAdRewardSong();
  StoreUserFirstSessionTimeOfDay();
  SessionStarted();
}

void GlobalService::OnCreated() {
  ConfigManager::Instance()->onPlaceChanged.Add(
      this, [this](std::string place) { CurrentSongPlayType = std::move(place); });
  SongOfTheDay::Instance();  // which looks for one
  whoPlays().onAnother.Add(this, [this](AnotherPlays news) {
    // With no song set, the next CurrentSongPlay looks for one anew.
    if (news == AnotherPlays::KidMode) currentSongPlay_ = nullptr;  // the menus would go on playing it
  });
}

void GlobalService::OnFirstFrame() {
  gc::Async::Call([] { LogInfo("GCAsync inited"); });
}

// A play's time is added in one go when it is over.
void GlobalService::OnFrame() {
  const float step = Time().DeltaTime();
  timeInGame_ += step;
  newTimeInGame_ += step;
  // The sum waits until it is over 10 seconds and no field is open. If 4 seconds were waiting when
  // a play of 180 began, about 184 are added in the first frame after it.
  if (newTimeInGame_ <= kTimeInGameStep || isGamePlay) return;
  // exchange takes the waiting seconds and sets them to 0 in one go, so none is counted twice.
  const float total = preferences().GetFloat(kTimeInGame, 1) + float(std::exchange(newTimeInGame_, 0));
  preferences().SetFloat(kTimeInGame, total);
  AnalyticsHelper::Instance().AddFirebaseUserProperties("TotalTime", ToText(total));
}

void GlobalService::OnPaused(bool paused) {
  // A phone's system may end a paused app without a further word, so OnQuit can't be relied on for
  // saving.
  if (paused) PlayerDataService::Instance()->ForceSave(false);
}

void GlobalService::OnQuit() {
  preferences().SetInt(LAST_SESSION_DAYDIFF, PlayerDataService::Instance()->install_day_0h);
}

// ---- The song to play

void GlobalService::SetSongToPlay(SongRow song, std::string_view themes, GAME_PLAY_MODE mode,
                                  const std::string& from) {
  // Without a song everything stays as it was, the former song and mode included.
  if (!song) return LogError("SetSongToPlay without a song");
  const std::string theme = ChooseTheme(*song, themes);
  ReleaseUnused();
  LogInfo("themes: " + theme + "song name : " + song->songName);
  bgIdxMoodChange = 0;
  SetCurrentSongPlay(song);
  songPlayFrom = from;
  // Both begin with the same theme; GetStylesTiles goes by actionPhaseThemes alone.
  actionPhaseThemes = songsOwnTheme = theme;
  playmode = mode;

  const auto player = PlayerDataService::Instance();
  if (mode == GAME_PLAY_MODE::TRIALTHEMES) NoteAlbumPlayed();
  // Comes after song, theme and mode are set, so that whoever hears the event finds those of the
  // new play. The run's counter is cleared through it.
  ResetDataForNewGame();
  player->CalculateInstallDay0h(0);
  // The mode's rules decide whether the play enters the player's history.
  if (RulesOf(mode).countsAsPlayed) {
    player->CaculateCategoryPosition(int(mode), song);
    player->AddSongPlayed(song->id, song->qrdID);
  }
  if (!isInRewardScreen && SV_Root::IsInstanceValid()) SV_Root::Instance()->CloseAllPopup();

  // From here on a later match overwrites an earlier one. Today's song, played in ONLINE mode and
  // started from "pn", is first "song_of_the_day", then "battle_mode" and in the end "pn"; the
  // click is still logged as "battle_mode".
  if (SongOfTheDay::Instance()->IsSongOfTheDay(song->qrdID, song->id)) {
    CurrentSongPlayType = "song_of_the_day";
  } else if (const auto tab = AskedBySession().olderHomeTab()) {
    ConfigManager::Instance()->SetCurrentSceneType(*tab);
  }
  if (mode == GAME_PLAY_MODE::WEEKLY_CHALLENGE) CurrentSongPlayType = "weekly-challenge";
  if (mode == GAME_PLAY_MODE::ONLINE) {
    CurrentSongPlayType = "battle_mode";
    AnalyticsHelper::Instance().LogSongClick(song, "battle_mode");
  }
  recommendations().AskFor(song);
  if (Orvane::ActionSystem::ActionFrom::IsFromActionSystem(from)) CurrentSongPlayType = from;
}

void GlobalService::FindCurrentSong() {
  const auto songs = ConfigManager::Instance()->configSongData();
  // Nothing is chosen before the songs are loaded. As the song stays null, the next
  // CurrentSongPlay tries again.
  if (!songs) return;
  if (const auto& today = SongOfTheDay::Instance()->songOfTheDayID)
    currentSongPlay_ = GetSongByQrdID(today->second);
  // Today's song may be missing from the list; then the one played last gets its turn.
  if (currentSongPlay_) return;
  const auto last = Profile().LastSongPlayNewID();
  if (last) currentSongPlay_ = songs->GetSongDataItemById(last->first, last->second);
}

void GlobalService::ResetDataForNewGame() {
  OnResetDataForNewGame();
}

SongRow GlobalService::GetSongByQrdID(const std::string& qrdId) {
  return AskedBySession().knownSong(0, qrdId);
}
SongRow GlobalService::GetSongByID(int id, const std::string&) {
  return AskedBySession().knownSong(id, "");
}
SongRow GlobalService::GetSongDataItemFromId(const std::string& qrdId, int id) {
  const auto summary = ConfigManager::Instance()->ConfigSongDataSummary;
  // The summary is asked first, by number. Then comes qrdId, if there is one, and last the number
  // again, among all known songs.
  SongRow song = summary ? summary->GetSongDataItem(id) : nullptr;
  if (!song && !qrdId.empty()) song = AskedBySession().knownSong(0, qrdId);
  return song ? song : AskedBySession().knownSong(id, "");
}

void GlobalService::CheckCachedData(const std::string& fileName, int version, std::string& dataURL,
                                    bool& isLocal) {
  isLocal = TakeSongFile(kCachedSongs, fileName, version, dataURL);
}

// ---- The play

void GlobalService::SetCurrentSessionSongPlay(std::shared_ptr<Session> session) {
  // The present session moves to the previous place, also when null comes in: one call with null
  // keeps the finished session there, and a second one lets it go.
  previousSessionSongPlay_ = std::exchange(currentSessionSongPlay_, std::move(session));
}

bool GlobalService::IsMoodChangeAvailable() {
  return !MidiGeneratorNew::played().moodMapListNew.empty();
}

// ---- What is counted

LocalTime GlobalService::GetUserFirstSessionTimeOfDay() {
  const std::string kept = preferences().GetText(UserFirstSessionTimeOfDay);
  // Nothing stored yet gives the present game time, while a stored text that can't be read gives
  // the device's time.
  if (kept.empty()) return TimeManager::Instance()->GameTime();
  const std::optional<WrittenDate> date = ParseDate(kept);
  return date ? LocalTime{date->ticks} : Time().LocalNow();
}
void GlobalService::StoreUserFirstSessionTimeOfDay() {
  const LocalTime now = TimeManager::Instance()->GameTime();
  // Must be asked separately: with nothing stored, GetUserFirstSessionTimeOfDay answers the
  // present time, whose date would match, and the first time would not be written.
  const bool isKept = !preferences().GetText(UserFirstSessionTimeOfDay).empty();
  // The first start of a day is kept. After one at 9:00, another at 18:00 changes nothing, but the
  // first one on the next day replaces it.
  if (isKept && GetUserFirstSessionTimeOfDay().Date() == now.Date()) return;
  preferences().SetText(UserFirstSessionTimeOfDay, ToText(WrittenDate{now.ticks}));
}

int GlobalService::GetStylesTiles() const {
  return TileStyle(actionPhaseThemes);
}
