#include "catalogue/songs/local_song.h"

#include "base/bus/message_bus.h"
#include "base/files/generic_save_load.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"

DESCRIBE(LocalSongItem) {
  field("id", &LocalSongItem::id);
  field("songName", &LocalSongItem::songName);
  field("urlNoteData", &LocalSongItem::urlNoteData);
  field("urlAudioFile", &LocalSongItem::urlAudioFile);
  field("songTrackClip", &LocalSongItem::songTrackClip);
}
DESCRIBE(LocalSongPackData) {
  field("songDataItems", &LocalSongPackData::songDataItems);
}
DESCRIBE(LocalSongPlayerData) {
  field("songs", &LocalSongPlayerData::songs);
  field("favoritedSongs", &LocalSongPlayerData::favoritedSongs);
}

namespace {

constexpr const char* kSongsFile = "localSongPack";
constexpr const char* kPlayerFile = "localSongPlayerData";
constexpr int kFirstId = 100000;

// An unreadable file counts as a missing one.
template <class T>
std::unique_ptr<T> LoadOrMake(const char* file) {
  auto loaded = GenericSaveLoad::LoadObjectFromFile<T>(file);
  return loaded ? std::move(loaded) : std::make_unique<T>();
}

std::string NameOfFile(std::string_view path) {
  const std::string_view name = path.substr(path.find_last_of('/') + 1);
  return std::string(name.substr(0, name.find_last_of('.')));
}

}  // namespace

const std::shared_ptr<ConfigSongDataItem>& LocalSongItem::CatalogueRow() {
  if (configSongDataItem) return configSongDataItem;
  const auto row = std::make_shared<ConfigSongDataItem>(ItemSongType::LOCAL_SONG);
  row->id = id;
  row->songName = songName;
  row->urlAudioFile = row->urlPreview = urlAudioFile;
  row->beginDistanceBySecond = 1900;
  row->addExtraDistance = 1000;
  row->types_Str = "AUTO_GENERATED";
  row->str_SongSpeed = "1;1;1";
  row->str_SongClip = "0;0;0";
  row->Category = 1;
  row->ActionPhase = "DEFAULT";
  row->indexInList = index;
  return configSongDataItem = row;
}

LocalSong& LocalSong::Instance() {
  return PerRun<LocalSong>();
}

LocalSong::LocalSong()
    : pack_(LoadOrMake<LocalSongPackData>(kSongsFile)), player_(LoadOrMake<LocalSongPlayerData>(kPlayerFile)) {
  CountSongs();
}

void LocalSong::CountSongs() {
  int place = 0;
  for (const auto& song : pack_->songDataItems) song->index = ++place;
}

std::shared_ptr<LocalSongItem> LocalSong::AddLocalSong(const std::string& audioPath) {
  if (audioPath.empty()) return nullptr;
  auto& songs = pack_->songDataItems;
  const auto known = std::ranges::find(songs, audioPath, &LocalSongItem::urlAudioFile);
  if (known != songs.end()) return *known;
  const auto song = std::make_shared<LocalSongItem>();
  song->id = kFirstId;
  for (const auto& other : songs) song->id = std::max(song->id, other->id + 1);
  song->urlAudioFile = audioPath;
  song->songName = NameOfFile(audioPath);
  songs.insert(songs.begin(), song);
  CountSongs();
  pack_->isExpanded = true;
  GenericSaveLoad::SaveObjectToFile(*pack_, kSongsFile);
  preferences().SetInt("free_trial_import_song", 1);
  preferences().Save();
  MessageBus::Announce(Message(MessageBusType::LocalSongDataChanged));
  return song;
}

bool LocalSong::IsFavorite(int id) const {
  return std::ranges::count(player_->favoritedSongs, id) > 0;
}

void LocalSong::SetFavorite(int id, bool isOn) {
  if (IsFavorite(id) == isOn) return;
  isOn ? player_->favoritedSongs.push_back(id) : void(std::erase(player_->favoritedSongs, id));
  GenericSaveLoad::SaveObjectToFile(*player_, kPlayerFile);
  MessageBus::Announce(Message(MessageBusType::FavoriteChanged));
}

std::shared_ptr<PlayerSongModel> LocalSong::GetSongData(int id) const {
  const auto found = std::ranges::find(player_->songs, id, &PlayerSongModel::id);
  return found == player_->songs.end() ? nullptr : *found;
}

bool LocalSong::UpdateSongData(int id, int crown, int star, int score, bool isWatchRewarded) {
  std::shared_ptr<PlayerSongModel> record = GetSongData(id);
  const bool isNew = !record;
  if (isNew) {
    record = std::make_shared<PlayerSongModel>(id, crown, star, score, score, isWatchRewarded, "");
    player_->songs.push_back(record);
  }
  const PlayerSongModel before = *record;
  if (star != before.star && (before.crown < crown || before.star < star)) record->star = star;
  record->crown = std::max(before.crown, crown);
  record->score = record->scoreMult = std::max(before.score, score);
  record->isWatchRewarded = isWatchRewarded;
  const auto told = [](const PlayerSongModel& one) {
    return std::tuple(one.star, one.crown, one.score, one.isWatchRewarded);
  };
  if (!isNew && told(*record) == told(before)) return false;
  GenericSaveLoad::SaveObjectToFile(*player_, kPlayerFile);
  return true;
}
