#pragma once

#include "base/bus/singletons.h"
#include "bridge/song_page.h"
#include "content/qrd_sdk.h"
#include "content/song_slots.h"
#include "engine/data/ordered_map.h"
#include "engine/sound/clip.h"

struct ConfigSongDataSimple;

// Which of the game's own traces are begun, and how often: in per cent.
struct QrdObserveEvent {
  std::string name;
  int percent = 0;
};
struct QrdObservability {
  bool enable = false;
  std::vector<QrdObserveEvent> events;
};

// The pages of a playlist or of an artist's songs that have come so far.
struct QRDCache {
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  bool isCompleted = false;
  int failedParseItemCount = 0;
  std::string nextPageToken;
  int Total() const { return int(songs.size()) + failedParseItemCount; }
};

// The game's way to the songs of the content service: finds them as rows of its own, fetches their files and
// remembers the songs for a time without a network. It is there before the service's client, which takes its
// key from it.
class QRDHelper : public MonoSingleton<QRDHelper>, public SongSlots {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;
  using Songs = std::vector<Song>;
  // Where nothing has come for 15 s it is an error; what comes after all is answered as well.
  using Answer = std::function<void(const SongPage&)>;
  using Then = std::function<void()>;

  static bool IsSetUp();   // the settings name a service
  static bool IsOnline();  // and there is a way to it

  // ---- Modes, each with a key and slots of its own

  bool UseKVB = false;             // the content back-end's
  bool gmApprovalProcess = false;  // that of testers, who approve songs
  // Of several files in a slot, for the next play.
  std::string CurrentBGMContentId, CurrentLevelDataContentId;
  void ChooseFiles(const std::string& sound, const std::string& levelData) {
    CurrentBGMContentId = sound;
    CurrentLevelDataContentId = levelData;
  }
  void ForgetChosenFiles() { CurrentBGMContentId = CurrentLevelDataContentId = ""; }
  std::string CurrentBGMSlotId, CurrentLevelDataSlotId, CurrentPreviewSlotId, CurrentSongImgSlotId,
      CurrentArtistImgSlotId;
  void ApplySlotId();
  // Once the settings from afar are in force and the tests are drawn.
  void CheckSwitchingAccessKey();

  // Finds the songs of earlier runs again, then takes out those that the service no longer has. The first is
  // for the start and works once: one of the two is told how the sign-in ended. `done` is called in every
  // case.
  void StartLoadQrd(Then flowSuccess = {}, Then flowFailure = {});
  void FilterSongs(Then done);
  void ClearQrdState();

  // ---- Traces that the game begins itself; none where the settings don't ask for one of that name

  static constexpr const char* SERVICE_NAME = "brasswick";
  Music::QRD::Span CreateActivity(std::string_view name) const;
  Music::QRD::Span CreateChildActivity(std::string_view name, const Music::QRD::Span& parent) const;
  void UpdateObservability(const QrdObservability& settings);  // kept for later runs

  // ---- Songs

  void GetSong(const std::string& id, Answer answer);
  void GetSongsByIds(const std::vector<std::string>& ids, int limit, Answer answer);
  void GetRecommendSongsById(const std::string& id, Answer answer);
  // The next page; the whole playlist once all of it is there.
  void GetSongByPlaylist(const std::string& playlistId, int limitPerPage, Answer answer);
  void GetRecommendPlaylistBySong(const ConfigSongDataItem& song, Answer answer);
  void GetSongsByArtistId(const std::string& id, int limit, Answer answer);
  std::unordered_map<std::string, QRDCache> CachePlaylists;  // by playlist or artist
  // While one search is on its way only the newest of the others waits; those between are never sent.
  void SearchSong(const std::string& keyword, const std::string& page, Answer answer);
  void SearchByGenre(const std::string& genre, const std::string& pageToken, Answer answer);
  // Songs that go with those that were played; `address` ends where the ids begin.
  static void RequestRecommendation(const std::string& address, const std::vector<std::string>& played,
                                    std::function<void(const std::vector<std::string>&)> onComplete);

  // ---- Their files, in the slots of the present mode; one that is named by its id, in those of testers

  struct FileAnswer {
    std::function<void(const std::string&)> OnDownloadError;
    std::function<void(float)> OnDownloading;
    std::function<void(const Music::QRD::DownloadInfo&)> OnDownloadSuccess;
  };
  void DownloadMp3(const std::string& songId, const std::string& contentId, FileAnswer answer) {
    Download(contentId.empty() ? CurrentBGMSlotId : BGM_SlotID_Test, songId, contentId, std::move(answer));
  }
  void DownloadPreviewMp3(const std::string& songId, const std::string& contentId, FileAnswer answer) {
    Download(CurrentPreviewSlotId, songId, contentId, std::move(answer));
  }
  void DownloadLevelData(const std::string& songId, const std::string& contentId, FileAnswer answer) {
    Download(contentId.empty() ? CurrentLevelDataSlotId : LEVELDATA_SlotID_Test, songId, contentId,
             std::move(answer));
  }
  void DownloadSongImage(const std::string& songId, const std::string& contentId, FileAnswer answer) {
    Download(CurrentSongImgSlotId, songId, contentId, std::move(answer));
  }
  void DownloadSongCardImage(const std::string& songId, const std::string& contentId, FileAnswer answer) {
    Download(SONG_CARD_BG_SlotID_ZQ, songId, contentId, std::move(answer));
  }

  // Whether a song without this address for a file has it at the service.
  static bool IsOfContent(const std::string& url, const std::string& qrdId);
  // Whether a file can come now. What ships with the game needs no network.
  static bool CanCome(const std::string& url, const std::string& qrdId);
  // Whether the song is on the device, or can come.
  static bool IsInReach(const ConfigSongDataItem& song);
  // A sound on the device. One of the two is called.
  static void GetAudioData(const std::string& path, std::function<void(const std::string&)> OnLoadError,
                           std::function<void(const Ref<AudioClip>&)> OnLoadSuccess);
  // In the back-end's mode the service has the covers of songs that have no address for one. The song gets
  // the address of the file, or its genre's cover; then `then` is called.
  static bool HasCover(const ConfigSongDataItem& song);
  void LendCover(const Song& song, Then then);
  static std::string KeptCover(const std::string& id);  // its address, if it was fetched before

  // ---- Songs that were found before and stand in no table

  void CheckSongSearchForCache(const Songs& songs);
  void CheckSongSearchDiscovery(const Songs& songs, const std::string& genre);
  Songs GetSongsForDiscovery(const std::string& genre);
  // Of the main table first.
  Song GetSongDataFromCache(int songId, const std::string& qrdId) const;
  Song GetSongDataFromSimple(const ConfigSongDataSimple& simple) const;
  Songs CachedSongs() const;
  void SaveCacheSearch();

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Filed {
    Song song;
    std::shared_ptr<const ConfigSongDataItem> asFound;  // for the file: screens write into the other
  };
  struct Search {
    std::string keyword, page;
    Answer answer;
  };
  using FoundSongs = OrderedMap<std::string, Filed>;
  using Discovered = OrderedMap<std::string, std::vector<std::string>>;

  void Download(const std::string& slotId, const std::string& songId, const std::string& contentId,
                FileAnswer answer);
  std::string ChooseKey() const;
  void ReadObservability();
  void Ask(Music::QRD::QRDSearchAction& search, Answer answer, const std::string& keyword = {},
           const std::string& genre = {}, bool isByIds = false);
  SongPage ReadPage(const Music::QRD::SearchSongResponse& response, const std::string& genre);
  void C_SearchSong(Search search);
  void SearchExcludeGenres(const std::string& pageToken, Answer answer);

  void File(const Song& song);
  void Unfile(const std::string& key);
  void WriteCaches();
  Routine LoadCaches(Then then);
  Routine AutoSave();

  void Filter(const Then& done);
  void FilterMainSongList(Then done);
  void TakeOut(const Songs& withdrawn, const std::vector<int>& others);
  void FilterWhenOffline();
  void FilterOfflineCache();
  Routine StartFilters(Then flowSuccess, Then flowFailure);

  FoundSongs cacheSearchSong;
  std::unordered_map<std::string, Song> byContentId_;  // of those
  Discovered cacheDiscovery;
  bool needSaveSearch = false, needSaveDiscovery = false, isAutoSaving_ = false;
  int writing_ = 0;  // files on their way to the disk
  bool callLoadQrd = false;
  QrdObservability _observability;
  std::unordered_map<std::string, std::string> covers_;  // the files that came, by content id
  bool isSearching = false;
  int searchRun_ = 0;  // counts them: a late answer ends none but its own
  std::optional<Search> currentSearch;
  int filterRun_ = 0;  // counts them: what an old one is told changes nothing
};
