/*
 * Turns the battle's records into JSON and back, and songs of the catalogue into records that can
 * be sent. Each record has a table of keys that Take reads by and Write writes by; nested players,
 * songs and rooms are handled by the records' own methods. Reading changes only what a message
 * names, so a room can be kept up to date by partial messages. Texts, speeds and addresses from
 * outside are checked on the way in, some in Take and the rest in ToSong and IsSafe.
 */
#include "online/net/battle_records.h"

#include <span>
#include <variant>

#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "session/global_service.h"

namespace Mutiplayer {
namespace {

// Counted in code points, not bytes.
constexpr size_t kLongestName = 40;

// What a text may hold.
enum class Holds : uint8_t { Anything, Id, Name, Words };

std::string Checked(const std::string& text, Holds holds) {
  if (holds == Holds::Anything) return text;
  // One character outside the set empties the whole id: "ab-1" stays, "ab/1" becomes "".
  if (holds == Holds::Id) {
    const auto fits = [](char c) {
      return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' ||
             c == '-';
    };
    return std::all_of(text.begin(), text.end(), fits) ? text : "";
  }
  const std::string line = OnOneLine(text);
  // The cut is made on UTF-32, since cutting UTF-8 by bytes could split a letter.
  return holds == Holds::Name ? ToUtf8(ToUtf32(line).substr(0, kLongestName)) : line;
}

// A speed that a host sends for a song of their own, within what songs have; 0 is none.
float Within(float sent, float least, float most, float usual) {
  // With limits 0.5 and 4 and a usual value of 1, a sent 9 gives 4, 0.1 gives 0.5 and 0 gives 1.
  return sent == 0 ? usual : std::clamp(sent, least, most);
}

// A member of a record and its key.
template <class Record>
struct Key {
  // Sent keys are skipped by Take and Read keys by Write, so a message can't set the former and we
  // don't send the latter.
  enum Ways : uint8_t { Both, Sent, Read };
  const char* name;
  std::variant<int Record::*, bool Record::*, float Record::*, std::string Record::*> member;
  Holds holds = Holds::Anything;
  Ways ways = Both;
};

// Goes through the members of the message, not through the table: a key that is absent leaves its
// field as it was. Unknown keys are passed over, and so is a value of the wrong kind for a number
// or a text.
template <class Record>
void Take(Record& record, const engine::Json& object, std::span<const Key<Record>> keys) {
  for (const auto& [name, value] : object.members()) {
    auto key = keys.begin();
    while (key != keys.end() && name != key->name) ++key;
    if (key == keys.end() || key->ways == Key<Record>::Sent) continue;
    if (const auto number = std::get_if<int Record::*>(&key->member)) {
      // Converting a double outside the range of int is undefined, so it is clamped first:
      // 3000000000 becomes 2147483647.
      if (value.IsNumber()) record.** number = int(std::clamp(value.AsNumber(), -2147483648.0, 2147483647.0));
    } else if (const auto flag = std::get_if<bool Record::*>(&key->member)) {
      record.** flag = value.AsBool(record.**flag);
    } else if (const auto fraction = std::get_if<float Record::*>(&key->member)) {
      record.** fraction = float(value.AsNumber(record.**fraction));
    } else if (value.IsText()) {
      record.*std::get<std::string Record::*>(key->member) = Checked(value.AsText(), key->holds);
    }
  }
}

// Unless isWhole is set, fields that equal their type's default (0, false or an empty text) are
// left out. Take then keeps the old value for them, so such an object is complete only for a fresh
// record.
template <class Record>
engine::Json Write(const Record& record, std::span<const Key<Record>> keys, bool isWhole) {
  engine::Json object = engine::Json::Object();
  for (const Key<Record>& key : keys) {
    if (key.ways == Key<Record>::Read) continue;
    std::visit(
        [&](auto member) {
          const auto& value = record.*member;
          if (isWhole || value != std::remove_cvref_t<decltype(value)>())
            object.members().emplace_back(key.name, value);
        },
        key.member);
  }
  return object;
}

using Player = ServerPlayerView;
// The type, maxReport and version are only told to the server; rank and result_code only come from
// it.
constexpr Key<Player> kPlayerKeys[] = {
    {"type", &Player::type, {}, Key<Player>::Sent},
    {"sid", &Player::sid},
    {"user_id", &Player::user_id, Holds::Id},
    {"user_name", &Player::user_name, Holds::Name},
    {"score", &Player::score},
    {"status", &Player::status},
    {"room_id", &Player::room_id},
    {"win", &Player::win},
    {"lose", &Player::lose},
    {"crown", &Player::crown},
    {"level", &Player::level},
    {"elo", &Player::elo},
    {"battleRank", &Player::battleRank},
    {"country", &Player::country, Holds::Id},
    {"avatarType", &Player::avatarType, Holds::Id},
    {"avatarFrameType", &Player::avatarFrameType, Holds::Id},
    {"avatarFrameSubType", &Player::avatarFrameSubType, Holds::Id},
    {"device_id", &Player::device_id},
    {"banTime", &Player::banTime},
    {"maxReport", &Player::maxReport, {}, Key<Player>::Sent},
    {"version", &Player::version, {}, Key<Player>::Sent},
    {"rank", &Player::rank, {}, Key<Player>::Read},
    {"result_code", &Player::result_code, {}, Key<Player>::Read},
};

using Song = DataSongInfor;
// The addresses are taken as they come here; IsSafe looks at them once the song has been read.
constexpr Key<Song> kSongKeys[] = {
    {"songId", &Song::songId},
    {"qrdId", &Song::qrdId},
    {"songName", &Song::songName, Holds::Words},
    {"author", &Song::author, Holds::Words},
    {"midFile", &Song::midFile},
    {"mp3File", &Song::mp3File},
    {"previewFile", &Song::previewFile},
    {"forceUseS3", &Song::forceUseS3},
    {"speedBegin", &Song::speedBegin},
    {"speedIncreaseAfterOneLoop", &Song::speedIncreaseAfterOneLoop},
    {"songTrackClip", &Song::songTrackClip},
    {"songTrackSpeed", &Song::songTrackSpeed},
    {"beginDistanceBySecond", &Song::beginDistanceBySecond},
    {"actionPhase", &Song::actionPhase, Holds::Id},
    {"isChangePitch", &Song::isChangePitch},
    {"musicMidi", &Song::musicMidi},
    {"noteVal", &Song::noteVal},
    {"result_code", &Song::result_code, {}, Key<Song>::Read},
};

using Room = RoomServerData;
// The players and the song aren't plain members, so RoomServerData reads and writes them itself.
// The password is in the table to be read, and ToJsonObject removes it again.
constexpr Key<Room> kRoomKeys[] = {
    {"result_code", &Room::result_code},
    {"unique_id", &Room::unique_id},
    {"room_name", &Room::room_name, Holds::Name},
    {"max_player", &Room::max_player},
    {"member_count", &Room::member_count},
    {"status", &Room::status},
    {"room_type", &Room::room_type},
    {"owner", &Room::owner},
    {"password", &Room::password},
    {"time_to_start", &Room::time_to_start},
    {"auto_mode", &Room::auto_mode},
};

constexpr Key<ListServerRoom> kListKeys[] = {{"result_code", &ListServerRoom::result_code}};

}  // namespace

std::string OnOneLine(std::string_view typed) {
  std::u32string letters = ToUtf32(typed);
  // Drops control characters and the Unicode line and paragraph separators. They are removed, not
  // replaced by a space: "a", a line break and "b" become "ab".
  std::erase_if(letters,
                [](char32_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; });
  return ToUtf8(letters);
}

engine::Json DefaultRequest::ToJsonObject() const {
  return engine::Json::Object({{"type", type}});
}

engine::Json ServerPlayerView::ToJsonObject() const {
  return Write<ServerPlayerView>(*this, kPlayerKeys, false);
}
void ServerPlayerView::AppendJsonObject(const engine::Json& object) {
  Take<ServerPlayerView>(*this, object, kPlayerKeys);
}

// The counterpart of ToSong: a field added here needs its line there and a key in kSongKeys, or it
// is lost on the way.
DataSongInfor::DataSongInfor(const ConfigSongDataItem& song)
    : songId(song.id),
      qrdId(song.qrdID),
      songName(song.songName),
      author(song.singerName),
      midFile(song.urlNoteData),
      mp3File(song.urlAudioFile),
      previewFile(song.urlPreview),
      forceUseS3(song.forceLinkS3),
      speedBegin(song.gameSpeedBegin),
      speedIncreaseAfterOneLoop(song.gameSpeedIncrease),
      songTrackClip(song.str_SongClip),
      songTrackSpeed(song.str_SongSpeed),
      beginDistanceBySecond(song.beginDistanceBySecond),
      actionPhase(song.ActionPhase),
      isChangePitch(song.isChangePitch),
      musicMidi(song.musicaliztionMidi),
      noteVal(song.noteTimeUnit) {}

// Builds the song in two steps: first from what the host sent, with speeds kept within limits,
// then from our own catalogue where the song is known.
std::shared_ptr<ConfigSongDataItem> DataSongInfor::ToSong() const {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->id = songId;
  song->qrdID = qrdId;
  song->songName = songName;
  song->singerName = author;
  song->urlNoteData = midFile;
  song->urlAudioFile = mp3File;
  song->urlPreview = previewFile;
  song->forceLinkS3 = forceUseS3;
  song->gameSpeedBegin = Within(speedBegin, 0.5f, 4, 1);
  song->gameSpeedIncrease = Within(speedIncreaseAfterOneLoop, 0, 1, 0.25f);
  song->beginDistanceBySecond = Within(beginDistanceBySecond, 500, 6000, 1500);
  song->str_SongClip = songTrackClip;
  const std::vector<float> speeds = ConfigSongDataItem::GetSpeedsFromString(songTrackSpeed);
  // One speed out of range discards the whole text, not just that speed: a 9 among the three gives
  // "1;1;1".
  const bool areSpeeds = std::ranges::all_of(speeds, [](float speed) { return speed >= 0.5f && speed <= 4; });
  song->str_SongSpeed = areSpeeds ? songTrackSpeed : "1;1;1";
  song->ActionPhase = actionPhase;
  song->isChangePitch = isChangePitch == 1;
  song->musicaliztionMidi = musicMidi;
  song->noteTimeUnit = noteVal;
  // Marks the files as the host's. ForgetFiles goes by this mark, and a song known here gets its
  // real versions back below.
  song->versionNoteData = song->versionAudioFile = kBorrowed;
  // For a known song our own files, speeds and covers win over the host's. The id, the title, the
  // singer, ActionPhase and isChangePitch stay as they were sent.
  if (const auto known = GlobalService::GetSongDataItemFromId(qrdId, songId)) {
    song->gameSpeedBegin = known->gameSpeedBegin;
    song->gameSpeedIncrease = known->gameSpeedIncrease;
    song->beginDistanceBySecond = known->beginDistanceBySecond;
    song->str_SongClip = known->str_SongClip;
    song->str_SongSpeed = known->str_SongSpeed;
    song->noteTimeUnit = known->noteTimeUnit;
    song->urlNoteData = known->urlNoteData;
    song->urlAudioFile = known->urlAudioFile;
    song->urlPreview = known->urlPreview;
    song->musicaliztionMidi = known->musicaliztionMidi;
    song->versionNoteData = known->versionNoteData;
    song->versionAudioFile = known->versionAudioFile;
    song->forceLinkS3 = known->forceLinkS3;
    song->isCrypto = known->isCrypto;
    song->coverUrl = known->coverUrl;
    song->squareCover = known->squareCover;
  }
  return song;
}

void DataSongInfor::ForgetFiles(const ConfigSongDataItem& song) {
  // Deletes only files that came with a host's song; those of a known song carry another version
  // and stay.
  if (song.versionAudioFile != kBorrowed || !engine::CanSave()) return;
  for (const std::string& file : {song.GetLocalAudioFilePath(), song.GetLocalNoteDataPath()}) {
    if (!file.empty()) engine::DeleteFile(file);
  }
}

engine::Json DataSongInfor::ToJsonObject() const {
  return Write<DataSongInfor>(*this, kSongKeys, true);
}
void DataSongInfor::AppendJsonObject(const engine::Json& object) {
  Take<DataSongInfor>(*this, object, kSongKeys);
}

bool DataSongInfor::IsSafe() const {
  const std::string* const addresses[] = {&midFile, &mp3File, &previewFile, &musicMidi};
  return std::all_of(std::begin(addresses), std::end(addresses), [](const std::string* address) {
    return address->empty() || address->starts_with("http://") || address->starts_with("https://") ||
           address->starts_with("jar:");
  });
}

void RoomServerData::AppendJsonObject(const engine::Json& object) {
  Take<RoomServerData>(*this, object, kRoomKeys);
  // The countdown is measured from the message that told it. A message without the key must leave
  // the mark alone, or the old seconds would start again.
  if (object.Find("time_to_start")) startToldAt_ = Time().RealTime();
  if (const engine::Json& players = object["list_player_view"]; players.IsArray())
    TakePlayers(players.items());
  const engine::Json& song = object["songData"];
  if (!song.IsObject()) return;
  // A song already there is updated in place, so a message may carry only the fields that changed.
  if (!songData) songData = std::make_shared<DataSongInfor>();
  songData->AppendJsonObject(song);
  // One refused address drops the whole song, not just that address.
  if (!songData->IsSafe()) songData = nullptr;
}

engine::Json RoomServerData::ToJsonObject() const {
  engine::Json room = Write<RoomServerData>(*this, kRoomKeys, true);
  room.Remove("password");
  engine::Json players = engine::Json::Array();
  for (const auto& player : list_player_view) players.Add(player->ToJsonObject());
  room.Set("list_player_view", std::move(players));
  if (songData) room.Set("songData", songData->ToJsonObject());
  return room;
}

double RoomServerData::SecondsToStart() const {
  // Told 10 seconds, it answers 6 after four of them and 0 after twelve, never less.
  return std::max(time_to_start - (Time().RealTime() - startToldAt_), 0.0);
}

// Players known by their sid keep their object, so whoever holds a pointer to one, as a spectator
// does, sees the new score. Players the message doesn't list leave the room's list.
void RoomServerData::TakePlayers(const std::vector<engine::Json>& players) {
  std::vector<std::shared_ptr<ServerPlayerView>> now;
  for (const engine::Json& player : players) {
    const std::string& sid = player["sid"].AsText();
    // Without a sid a player couldn't be found again at the next message.
    if (sid.empty()) continue;
    std::shared_ptr<ServerPlayerView> known = GetPlayer(sid);
    if (!known) known = std::make_shared<ServerPlayerView>();
    known->AppendJsonObject(player);
    // A player of the old list who is named twice is updated twice but added once.
    if (std::find(now.begin(), now.end(), known) == now.end()) now.push_back(std::move(known));
  }
  // Equal ranks keep the order in which they stood.
  const auto place = [this](const std::shared_ptr<ServerPlayerView>& player) {
    return std::find(list_player_view.begin(), list_player_view.end(), player);
  };
  // Newcomers aren't in the old list and get its end, so they come after the others. If A and B
  // stood there and C, B, A arrive with equal ranks, this gives A, B, C; the sort by rank is
  // stable and keeps that.
  std::stable_sort(now.begin(), now.end(), [&](const auto& a, const auto& b) { return place(a) < place(b); });
  std::stable_sort(now.begin(), now.end(), [](const auto& a, const auto& b) { return a->rank < b->rank; });
  // Replaced last, because both GetPlayer and the sorting still need the old list.
  list_player_view = std::move(now);
}

std::shared_ptr<ServerPlayerView> RoomServerData::GetPlayer(std::string_view sid) const {
  // Compares the sid of each player through the projection, which returns a reference and so
  // copies no text. The result is null when nobody has that sid.
  const auto found = std::ranges::find(
      list_player_view, sid, [](const auto& player) -> const auto& { return player->sid; });
  return found == list_player_view.end() ? nullptr : *found;
}

void ListServerRoom::AppendJsonObject(const engine::Json& object) {
  Take<ListServerRoom>(*this, object, kListKeys);
  const engine::Json& rooms = object["room_list"];
  if (!rooms.IsArray()) return;
  // Unlike a room's players, the rooms are made anew for each list, so pointers to earlier ones
  // are no longer updated. A message without a list leaves the old one standing.
  room_list.clear();
  for (const engine::Json& room : rooms.items()) {
    room_list.push_back(std::make_shared<RoomServerData>());
    room_list.back()->AppendJsonObject(room);
  }
}

}  // namespace Mutiplayer
