/*
 * Finds a song or album list in one of several places, parses it and puts it into the
 * configuration. An entry method picks the address and hands a load routine to Run, which has
 * Answer await it and then call back. TakeNewest goes from one source to the next until the shared
 * `taken` flag is true. A List value holds what differs between songs and albums, so that both
 * pass through the same routines. Parsing and installing are separate: a reader leaves behind a
 * function, and Take calls it.
 */
#include "catalogue/songs/song_manager.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "base/files/kept_downloads.h"
#include "base/preference_keys.h"
#include "base/sdk/coroutine_handler.h"
#include "base/util/path_utilities.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/time/clock.h"
#include "game.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

using Orvane::Utils::AnalyticsHelper;

namespace Orvane::SongManager {

WaitingLists& waitingLists() {
  return PerRun<WaitingLists>();
}

namespace {

constexpr double kLongestSilence = 15;  // seconds
constexpr double kPatience = 4;  // seconds for which somebody waits; a later list is for the next start

// Until when. The second list doesn't begin a wait of its own where the first has had all of it.
struct ListPatience {
  // Starts far enough back that a first wait at time 0 counts as new: 0 is past -8 + 4.
  double end = -2 * kPatience;
  // A wait begun at 10 ends at 14. A list begun at 13 shares that end and has one second left; one
  // begun at 17 gets 14 too, which is over already. One begun at 19 is past 18 and gets an end of
  // its own, 23.
  double EndFor(double begun) { return end = begun > end + kPatience ? begun + kPatience : end; }
};

using InstallList = std::function<void()>;

// One of the two lists.
struct List {
  std::string url, resource;  // where it is published unless told otherwise from afar, and the one that ships
  // Kept with the list: where it came from, and the same for the testers.
  const char *lastUrl, *lastUrlForTesters;
  const char* olderEnding;  // of the file in which earlier versions kept it
  // Its events.
  void (AnalyticsHelper::*logCheck)(bool isNew);
  void (AnalyticsHelper::*logStart)(const std::string& url);
  void (AnalyticsHelper::*logEnd)(const std::string& url, double seconds);
  const char* tag;  // of its log lines
  // Leaves what installs the table of a text, or none for a text that isn't one.
  Routine (*read)(std::string text, std::shared_ptr<InstallList> install);
};

// Leaves none where the text has no song.
Routine ReadSongs(std::string text, std::shared_ptr<SongListManager::Table> read) {
  // Parsed into a table of its own, so a text that turns out to have no song leaves `read` as it
  // was.
  const auto table = std::make_shared<ConfigSongData>();
  const std::function<void(bool)> noCallback;
  co_await table->ManualParseDataSequence(std::move(text), noCallback);
  if (table->HasSongs()) *read = table;
}

// Success shows only in `install`: it stays an empty function when the text has no songs, and Take
// and KeepLate test just that.
Routine ReadSongList(std::string text, std::shared_ptr<InstallList> install) {
  const auto table = std::make_shared<SongListManager::Table>();
  co_await ReadSongs(std::move(text), table);
  if (!*table) co_return LogError("[SongListManager] Parse config song failed: Parse config song fail");
  *install = [table] {
    // Asked when the function is called, not when the text is parsed, because the child's lists
    // may come in or go during the frame in between.
    whoPlays().areChildsSongsIn ? void(waitingLists().songs = *table) : SongListManager::Install(*table);
  };
  co_await NextFrame();  // what becomes of a large table is work for a frame of its own
}

Routine ReadAlbumList(std::string text, std::shared_ptr<InstallList> install) {
  const auto table = std::make_shared<ConfigSongPack>();
  if (!table->AppendConfigFromData(text) || table->isEmpty())
    co_return LogError("[AlbumManager] Parse ConfigSongPack failed");
  *install = [table] {
    whoPlays().areChildsSongsIn ? void(waitingLists().albums = table) : AlbumManager::Install(table);
  };
}

// Built anew at each call from the current game info, so a List is a plain value that the routines
// can copy.
List SongList() {
  const auto& info = *Norq::GameConfig::GameConfigManager::Shared().GameInfo;
  return {.url = info.MainSongListUrl,
          .resource = "main_song_list/" + info.MainSongListName,
          .lastUrl = "main_song_list_pref_key",
          .lastUrlForTesters = PreferenceKey::kSongAddress,
          .olderEnding = "",
          .logCheck = &AnalyticsHelper::LogSongListOTACheck,
          .logStart = &AnalyticsHelper::LogSongListOTALoadStart,
          .logEnd = &AnalyticsHelper::LogSongListOTALoadSuccess,
          .tag = "[SongListManager]",
          .read = ReadSongList};
}

List AlbumList() {
  const auto& info = *Norq::GameConfig::GameConfigManager::Shared().GameInfo;
  return {.url = info.AlbumUrl,
          .resource = info.AlbumName,
          .lastUrl = "album_pref_key",
          .lastUrlForTesters = PreferenceKey::kSongPackAddress,
          .olderEnding = "_albums",
          .logCheck = &AnalyticsHelper::LogAlbumOTACheck,
          .logStart = &AnalyticsHelper::LogAlbumOTALoadStart,
          .logEnd = &AnalyticsHelper::LogAlbumOTALoadSuccess,
          .tag = "[AlbumManager]",
          .read = ReadAlbumList};
}

// In which earlier versions kept the list of that address; "" where it gives no safe name.
std::string OlderFile(const List& list, const std::string& url) {
  // The ending keeps the two lists apart where both addresses end in the same file name.
  const auto name = FileUtilities::OutsideName(PathUtilities::GetFileNameInUrl(url, ""));
  return name ? *name + list.olderEnding : "";
}

// The list and the text come by value because the coroutine lives on across its waits, when the
// caller's own variables may be gone.
Routine Take(List list, std::string text, std::shared_ptr<bool> taken) {
  const auto install = std::make_shared<InstallList>();
  co_await list.read(std::move(text), install);
  *taken = bool(*install);
  if (*taken) (*install)();
}

Routine TakeKept(List list, std::string url, std::string olderFile, std::shared_ptr<bool> taken) {
  std::optional<std::string> text = KeptDownloads::Find(url, olderFile);
  if (!text) co_return;
  co_await Take(list, std::move(*text), taken);
  // A kept text that can't be read would fail again at each start, so it goes.
  if (!*taken) KeptDownloads::Drop(url);
}

// For the next start.
Routine KeepLate(List list, std::shared_ptr<HttpRequest> late) {
  const auto isDone = [late] { return late->IsDone(); };
  co_await Until(isDone);
  if (late->error() != HttpError::None) co_return;
  const auto install = std::make_shared<InstallList>();
  co_await list.read(late->body(), install);
  if (*install) KeptDownloads::Keep(late->call().url, late->body());
}

// The last resort: where the resource is missing or isn't a list, `taken` stays false and the
// caller hears of it.
Routine TakeBuiltIn(List list, std::shared_ptr<bool> taken) {
  const Ref<TextAsset> resource = LoadResource<TextAsset>(list.resource);
  if (resource) {
    co_await Take(list, resource->text, taken);
  } else {
    LogError(std::string(list.tag) + " Load failed with error: Resource not found: " + list.resource);
  }
}

// Downloads, installs and then keeps the list of an address. Each early return leaves `taken`
// false, which sends TakeNewest on to the next source.
Routine TakeNew(List list, std::string url, bool keeps, bool isNew, bool isAwaited,
                std::shared_ptr<bool> taken) {
  if (url.empty()) co_return;
  // Real time measures the load for the event, while the patience below counts in game time.
  const double begun = Time().RealTime();
  const std::shared_ptr<HttpRequest> request =
      SendHttp({.url = url, .limits = {.firstByte = kLongestSilence, .silence = kLongestSilence}});
  const double latest = isAwaited ? PerRun<ListPatience>().EndFor(Time().GameTime()) : 0;
  // Without somebody waiting, the request alone decides when this ends, by its answer or its own
  // limits. The references are to variables of this coroutine, which stay in place while it
  // awaits.
  const auto isOver = [&] { return request->IsDone() || (isAwaited && Time().GameTime() > latest); };
  co_await Until(isOver);
  if (!request->IsDone()) {
    LogInfo(std::string(list.tag) + " " + url + " is late");
    // On the shared runner, because the component that asked may go before the answer comes.
    if (keeps) CoroutineHandler::GetStaticCoroutineRunner().StartRoutine(KeepLate(list, request));
    co_return;
  }
  if (request->error() != HttpError::None) {
    LogWarning(std::string(list.tag) + " " + url + ": " + request->errorText());
    co_return;
  }
  co_await Take(list, request->body(), taken);
  if (!*taken) co_return;
  // Kept only after Take has accepted it, so an error page that came with a good status is not
  // stored in place of a list.
  if (keeps) KeptDownloads::Keep(url, request->body());
  if (isNew) (AnalyticsHelper::Instance().*list.logEnd)(url, Time().RealTime() - begun);
}

// The list that ships is none of those that are published: it stands in when there is no other.
Routine TakeNewest(List list, std::string url, bool keeps, bool isAwaited, std::shared_ptr<bool> taken) {
  const std::string previous = preferences().GetText(list.lastUrl);
  const bool isNew = previous != url;
  AnalyticsHelper& events = AnalyticsHelper::Instance();
  (events.*list.logCheck)(isNew);
  if (isNew) (events.*list.logStart)(url);
  // False only where both addresses are empty; then the shipped list is all there is.
  if (isNew || !url.empty()) {
    // The same name in another folder: the older file is the list of before.
    const std::string olderFile = OlderFile(list, url), previousFile = OlderFile(list, previous);
    // When a/songs.csv becomes b/songs.csv, both give the same older file, and that holds the list
    // from a. It is then offered only for the previous address, further down.
    const bool isItsOwn = !isNew || olderFile != previousFile;
    if (keeps) co_await TakeKept(list, url, isItsOwn ? olderFile : "", taken);
    if (!*taken) co_await TakeNew(list, url, keeps, isNew, isAwaited, taken);
    // The address is noted only once its own list is in. If a fallback takes over instead, the old
    // address stays, and the next start sees this one as new and tries again.
    if (*taken) {
      preferences().SetText(list.lastUrl, url);
      preferences().SetText(list.lastUrlForTesters, url);
    }
    if (!*taken) co_await TakeKept(list, previous, previousFile, taken);
  }
  if (!*taken) co_await TakeBuiltIn(list, taken);
}

// Whatever goes wrong on the way: somebody waits for the answer.
Routine Answer(Routine load, std::shared_ptr<bool> taken, std::function<void(bool)> done) {
  // An exception must not swallow the callback. The wait for the next frame stands after the
  // handler because C++ allows no co_await inside a catch block.
  try {
    co_await std::move(load);
  } catch (...) {
    LogCurrentException("loading a list");
  }
  co_await NextFrame();
  if (done) done(*taken);
}

void Run(Component* runner, Routine load, std::shared_ptr<bool> taken, std::function<void(bool)> done) {
  // A runner that is missing or not acting is replaced by the shared one, so the work starts in
  // either case.
  Component& own = runner && runner->IsActing() ? *runner : CoroutineHandler::GetStaticCoroutineRunner();
  own.StartRoutine(Answer(std::move(load), std::move(taken), std::move(done)));
}

// The wrapper itself is never empty, so the test for a missing callback has to be in here; the one
// in Answer sees only the wrapper.
std::function<void(bool)> WithoutResult(std::function<void()> onComplete) {
  return [onComplete = std::move(onComplete)](bool) {
    if (onComplete) onComplete();
  };
}

bool IsNewPlayer() {
  return !PlayerDataService::Instance()->isTutorialDone();
}
bool IsForDevelopers() {
  return GameSettingInitial::Instance()->bDevMode;
}
bool IsForTesters() {
  return GameSettingInitial::Instance()->bIsUseTestSongList;
}

}  // namespace

void SongListManager::LoadMainSongList(std::function<void()> onComplete, Component* runner) {
  // A new player with nothing installed gets the shipped list at once and doesn't wait for the
  // network.
  if (!HasCached() && IsNewPlayer()) return LoadFromResources(std::move(onComplete), runner);
  const auto taken = std::make_shared<bool>(false);
  // Somebody waits only while no list is installed, or while the child's lists are in; otherwise
  // the download may take its time behind the installed list. `taken` is shared, as the load
  // writes it and Answer reads it.
  Run(runner,
      TakeNewest(SongList(), GetMainSongListUrl(), CreateLocalCache(),
                 !HasCached() || whoPlays().areChildsSongsIn, taken),
      taken, WithoutResult(std::move(onComplete)));
}

void SongListManager::LoadFromResources(std::function<void()> onComplete, Component* runner) {
  const auto taken = std::make_shared<bool>(false);
  Run(runner, TakeBuiltIn(SongList(), taken), taken, WithoutResult(std::move(onComplete)));
}

bool SongListManager::HasCached() {
  return ConfigManager::Instance()->configSongData() != nullptr;
}

// The first that applies wins: the developers' address, the testers', the remote configuration's,
// the one in the game info.
std::string SongListManager::GetMainSongListUrl() {
  if (IsForDevelopers()) return Setting("developerSongListUrl");
  if (IsForTesters()) return Setting("testSongListUrl");
  return ConfigManager::Instance()->configsFrb->songlist_ota_url.value_or(SongList().url);
}

bool SongListManager::CreateLocalCache() {
  return !IsForDevelopers() && !IsForTesters();
}

void SongListManager::Read(std::string text, std::function<void(const Table&)> done) {
  const auto read = std::make_shared<Table>();
  const auto isRead = std::make_shared<bool>(false);
  // `isRead` is there because Answer wants a flag, and nobody looks at it. The result is in
  // `read`, which is still null if parsing failed or threw, and `done` gets that null.
  Run(nullptr, ReadSongs(std::move(text), read), isRead, [read, done = std::move(done)](bool) {
    const auto isHalf = [](const auto& song) { return song->id == 0 && song->qrdID.empty(); };
    // A line with neither a number nor a content id can't be found again as a song. It has to
    // leave both row lists, and OnDataLoaded runs once more since the rows have changed.
    if (*read && std::erase_if((*read)->records, isHalf) > 0) {
      std::erase_if((*read)->positions, isHalf);
      (*read)->OnDataLoaded();
    }
    // What becomes of a large table is work for a frame of its own.
    PostToMain([read, done] { done(*read); });
  });
}

void SongListManager::Install(const Table& table) {
  // Set before the message goes out, so that whoever hears it and asks the configuration gets the
  // new table.
  ConfigManager::Instance()->SetConfigSongData(table);
  MessageBus::Announce(Message(MessageBusType::SongListChanged));
}

// TakeNewest notes the address of the installed list under kSongAddress. A text kept under it is
// what TakeKept finds at the next load, as long as the address is the same.
bool SongListManager::Keep(const std::string& text) {
  return CreateLocalCache() && !text.empty() &&
         KeptDownloads::Keep(preferences().GetText(PreferenceKey::kSongAddress), text);
}

// Needs a table, not null, since it is used right away. The unlock check comes before the message,
// so listeners meet a table that has been through it.
void AlbumManager::Install(const std::shared_ptr<ConfigSongPack>& table) {
  ConfigManager::Instance()->configSongPack = table;
  table->CheckUnlockSong();
  MessageBus::Announce(Message(MessageBusType::AlbumChanged));
}

void AlbumManager::LoadAlbum(std::function<void(bool)> onComplete, Component* runner) {
  if (!HasCached() && IsNewPlayer()) return LoadFromResources(std::move(onComplete), runner);
  const auto taken = std::make_shared<bool>(false);
  // Albums are kept for everybody, developers included, unlike the song lists.
  Run(runner,
      TakeNewest(AlbumList(), GetAlbumUrl(), true, !HasCached() || whoPlays().areChildsSongsIn, taken), taken,
      std::move(onComplete));
}

void AlbumManager::LoadFromResources(std::function<void(bool)> onComplete, Component* runner) {
  const auto taken = std::make_shared<bool>(false);
  Run(runner, TakeBuiltIn(AlbumList(), taken), taken, std::move(onComplete));
}

bool AlbumManager::HasCached() {
  return ConfigManager::Instance()->configSongPack != nullptr;
}

// Testers have no album address of their own and get the published one.
std::string AlbumManager::GetAlbumUrl() {
  if (IsForDevelopers()) return Setting("developerAlbumUrl");
  return ConfigManager::Instance()->configsFrb->album_ota_url.value_or(AlbumList().url);
}

}  // namespace Orvane::SongManager
