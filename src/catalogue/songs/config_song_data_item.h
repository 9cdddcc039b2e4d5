#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "catalogue/songs/data_item_song_list.h"
#include "engine/data/described.h"

class ConfigSongData;
struct ConfigSongDataSimple;

namespace Cantrel {
enum class Difficulty : int32_t { SuperEasy, Easy, Normal, Advanced, SuperHard, NUM_TYPE };
}

// How a song is unlocked.
enum class SongTypes : int32_t {
  NONE,
  LEVEL,
  RUBY,
  COIN,
  VIP,
  LEVEL_REWARD,
  UNLOCK_BY_VIDEO,
  PACK_DIAMOND,
  PACK_COIN,
  PACK_VIDEO,
  PACK,
  EVENT,
  PREMIUM,
  CHALLENGE,
  POPULAR,
  PACK_POPULAR,
  PACK_POPULAR_NOR,
  VIDEO_REWARD,
  AUTO_GENERATED,
  AMAZON_PRIME,
  SONG_SHARD,
};

// What a song's levelUnlock says when it is no level.
namespace unlock_code {
enum : int { kVideo = -1, kPack = -2, kOpen = -3, kEventDrop = -4, kShard = -5, kPackReward = -6 };
}

// A song's place in the song chart.
struct ChartDataParseItem {
  int id = 0, point = 0, rank = 0;
  int previous = 0;  // 21 and more: it wasn't in the chart before
};

// From a time in the song's sound on, the field moves at that speed, in world units a second.
struct SpeedPoint {
  float time = 0, speed = 0;
  friend bool operator==(const SpeedPoint&, const SpeedPoint&) = default;
};
using SpeedList = std::vector<SpeedPoint>;

// One song of the catalogue. Screens share it with its table, compare it by identity and write into it.
class ConfigSongDataItem : public DataItemSongList {
 public:
  static constexpr const char* RECOMMEND_PLAYLIST_KEY = "reco_playlist_global_v1";
  static constexpr const char* SONG_ZQ_ID = "id";
  static constexpr int kNotPopular = 6969;

  // The installed main song table, or none.
  static std::shared_ptr<ConfigSongData>& cacheSongMainList();

  int id = 0;  // below 1: known by qrdID only
  std::string songName, singerName;
  int levelUnlock = 0;  // the player's level, from 1, or an unlock_code
  int priceRuby = 0, priceCoin = 0;
  int songLoop = 0;
  int totalVideoUnlock = 0;
  float versionNoteData = 0, versionAudioFile = 0;
  std::string urlNoteData, urlAudioFile, urlAudioFile2, urlPreview;
  int isCrypto = 0;
  int unlockWithVideo = 0;  // as read; Types_S decides
  float gameSpeedBegin = 1, gameSpeedIncrease = 0.25f;
  int forceLinkS3 = 0;
  std::string str_SongClip, str_SongSpeed;  // starts (seconds) and speeds of the sections: "0;35;70"
  float beginDistanceBySecond = 0, addExtraDistance = 0;
  std::string typeSong;
  int Category = 0;  // 1 piano, 2 band, 3 guitar
  float offer = 0;   // the discount: 0.3 is 30 % off
  std::string artistId;
  std::string types_Str;
  std::string ActionPhase;
  int packid = 0;
  bool isChangePitch = false;
  std::string coverUrl, genre;
  int availableForSOTD = 0;
  int delayTime = 0;
  std::string gameMode, bgitemsongurl, Territory;
  int popularPos = kNotPopular;
  std::string squareCover, qrdID;
  std::string musicaliztionMidi;  // a chart that goes before urlNoteData
  float noteTimeUnit = 0;         // milliseconds
  float manualContentSpeed = 1;
  std::string bgCornerImgUrl;
  float startTime = 0, endTime = 0;  // the part of the sound that is played; both 0: all of it
  std::string country = "GL";
  float autoContentSpeed = 0;
  std::string tmpCover;

  // What the game finds out, not kept with the song.
  int songBPM = 0;
  bool highlight = false;
  std::vector<std::string> reco_song_ids;
  std::optional<std::string> reco_playlist_global_v1;
  std::string decade;
  std::shared_ptr<const SpeedList> speedByTempo;  // or none
  float speedByRiveZod = 0;                       // one speed for the whole song; 0: none
  int indexInList = 0;
  bool IsSongRecommend = false, IsSetFreeUnlock = false, IsBlueprint = false;
  Cantrel::Difficulty difficult = Cantrel::Difficulty::Advanced;
  int starsToUnlock = 0;  // kept
  std::shared_ptr<const ChartDataParseItem> chartData;
  int fakePackid = 0;

  explicit ConfigSongDataItem(ItemSongType type = ItemSongType::SONG) : DataItemSongList(type) {}
  ConfigSongDataItem(int _id, std::string _songName, std::string _singerName, float _delay, int _isLocalFile,
                     std::string _urlNoteData, std::string _urlAudioFile, int _distance);

  // One line of the song table. False, with an error in the log, when that failed.
  bool ReadData(std::span<const std::string_view> cells);
  // One line of a list of test songs, of at least 14 cells.
  bool ParseFromAutoTestFile(std::span<const std::string_view> cells, int index);
  std::shared_ptr<ConfigSongDataItem> Clone() const;
  // Its record for the summary, made while the table was read; the summary takes it.
  std::shared_ptr<ConfigSongDataSimple> summaryRecord;

  // The song's key everywhere: the id as text, or qrdID.
  const std::string& GetCorrectSongId() const { return id < 1 ? qrdID : IdToString(); }
  const std::string& IdToString() const;
  bool Equals(const ConfigSongDataItem& other) const;

  SongTypes Types_S() const;
  void SetTypes_S(SongTypes type) { types_ = type; }
  // A name that is none is logged once and means NONE.
  static SongTypes GetTypesFromString(const std::string& name);
  bool UnlockWithVideo() const { return Types_S() == SongTypes::UNLOCK_BY_VIDEO; }
  bool IsSongPack() const;
  std::string songTypeAnalyticsName() const;
  bool IsSongEvent() const { return false; }
  bool IsSongEventOpenWithBox() const { return false; }
  bool IsSongDailyRewardEvent() const { return false; }
  bool IsSongChart() const { return chartData != nullptr; }
  int isLocalFile() const { return isLocal_; }
  void SetIsLocalFile(int isLocal) { isLocal_ = isLocal; }
  bool IsLocalFile() const { return isLocal_ == 1; }
  template <class Player>
  bool IsSongApplicableForCustomMatch(const std::vector<Player>&) const {
    return true;
  }

  // Sections of the song: starts in its chart, speeds, starts in its sound. The lists are made on first use
  // and then kept; a text changed by hand shows only after the update.
  const std::vector<float>& SongTrackClip() const;
  const std::vector<float>& SongTrackSpeed() const;
  const std::vector<float>& SongTrackClipScaled() const;
  void UpdateSongTrackClip(std::string_view starts);
  void UpdateSongSpeed(std::string_view speeds);
  void UpdateSongTrackClip(float duration);  // three sections, placed by the song's length
  void UpdateSongTrackScale();
  bool IsAutoSongTrackClip() const { return autoSongTrackClip_; }
  float GetSpeedinGameTrack(int track) const;
  float GetGameSpeedIncrease() const { return gameSpeedIncrease; }
  float GetDistanceBySecond() const { return beginDistanceBySecond; }
  int GetIndexSong() const { return indexSong_; }
  void SetIndexSong(int index) { indexSong_ = index; }
  bool IsHaveStartEndTime() const { return startTime != 0 || endTime != 0; }
  float NoteTimeUnit() const { return noteTimeUnit / 1000; }  // seconds

  const std::vector<std::string>& SongGenres() const;
  const std::vector<std::string>& SongCountry() const;
  void UpdateSongGenre() { SongGenres(); }
  void UpdateSongCountry() { SongCountry(); }
  bool IsCountrySupport(std::string_view code) const;
  // "a;b,c"; a piece with a blank in it is left out.
  static std::vector<std::string> GetStringFromString(std::string_view text);
  static std::vector<float> GetListFloatFromString(std::string_view text);
  // The same for speeds. A section that stood still would never end: 0 counts as 1.
  static std::vector<float> GetSpeedsFromString(std::string_view text);

  // The title as events tell it. What a player's own file is called stays on the device.
  const std::string& NameForEvents() const;

  // Names and paths of the song's files on the device; "" when its address gives none that is safe.
  std::string GetAudioFileName() const;
  std::string GetNoteDataName() const;
  std::string GetAudioPreviewFileName() const;
  std::string GetLocalAudioFilePath() const;
  std::string GetLocalNoteDataPath() const;
  std::string GetLocalAudioPreviewFilePath() const;
  const std::string& GetMidiUrl() const;
  const std::string& GetAudioUrl() const { return urlAudioFile.empty() ? urlAudioFile2 : urlAudioFile; }
  const std::string& GetCoverUrl() const { return coverUrl; }
  // Gives a song without a cover that of the genre.
  static void CheckValidSongCover(ConfigSongDataItem& song, std::string_view genre);
  static std::string appleLink();  // shown with songs

  int GetPriceWithOffer() const;
  float Discount() const;  // as a share of its price
  bool IsSafe() const { return Discount() > 0; }
  std::string GetDifficultText() const { return GetDifficultTextByBeginDistance(beginDistanceBySecond); }
  static std::string GetDifficultTextByBeginDistance(float distance);

 private:
  DESCRIBED;
  ConfigSongDataItem(const ConfigSongDataItem&) = default;
  ConfigSongDataItem& operator=(const ConfigSongDataItem&) = delete;

  int isLocal_ = 0;
  int indexSong_ = 1;
  bool autoSongTrackClip_ = false;
  mutable SongTypes types_ = SongTypes::NONE;
  mutable std::string idToString_;
  mutable std::optional<std::vector<float>> songTrackClip_, songTrackSpeed_, songTrackClipScaled_;
  mutable std::optional<std::vector<std::string>> songGenres_, songCountry_;
};
