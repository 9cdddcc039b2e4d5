#include "kit/arena/battles/battles.h"

#include <algorithm>
#include <cmath>

#include "engine/data/text.h"

using engine::Json;

namespace arena {
namespace {

constexpr double kAutoStart = 60, kLoading = 35, kSilence = 60;        // seconds
constexpr size_t kName = 40, kText = 120, kId = 128, kAddress = 2000;  // characters
constexpr int kEnoughReports = 3;
constexpr int64_t kHighestScore = 1'000'000'000;
constexpr int kEmoticons = 4;

enum Reason : int { OwnerKicked = 1, TimeOutReady, RoomClosed, TimeOutScore };

// Why somebody doesn't get what they ask for.
struct Refusal {
  std::string why;
  int code = result::Refused;
};

Json Result(int code) {
  return Json::Object({{"result_code", code}});
}

const std::string& ReadText(const Json& value, size_t longest, const char* what) {
  if (!value.IsText() || engine::ToUtf32(value.AsText()).size() > longest)
    throw Refusal{std::string("no ") + what};
  return value.AsText();
}
int64_t ReadNumber(const Json& value, int64_t highest, const char* what) {
  const int64_t number = value.AsInt(-1);
  if (!value.IsNumber() || number < 0 || number > highest) throw Refusal{std::string("no ") + what};
  return number;
}

Json With(Json object, const char* key, Json value) {
  object.Set(key, std::move(value));
  return object;
}

struct Known {
  const char* key;
  size_t longest;  // 0: a number
};
constexpr Known kAboutPlayer[] = {{"user_id", kId},
                                  {"user_name", kAddress},
                                  {"win", 0},
                                  {"lose", 0},
                                  {"crown", 0},
                                  {"level", 0},
                                  {"elo", 0},
                                  {"battleRank", 0},
                                  {"country", kName},
                                  {"avatarType", kId},
                                  {"avatarFrameType", kId},
                                  {"avatarFrameSubType", kId},
                                  {"device_id", kId}};
constexpr Known kAboutSong[] = {{"songId", 0},
                                {"qrdId", kId},
                                {"songName", kAddress},
                                {"author", kAddress},
                                {"midFile", kAddress},
                                {"mp3File", kAddress},
                                {"previewFile", kAddress},
                                {"forceUseS3", 0},
                                {"speedBegin", 0},
                                {"speedIncreaseAfterOneLoop", 0},
                                {"songTrackClip", kAddress},
                                {"songTrackSpeed", kAddress},
                                {"beginDistanceBySecond", 0},
                                {"actionPhase", kAddress},
                                {"isChangePitch", 0},
                                {"musicMidi", kAddress},
                                {"noteVal", 0}};

// What is known, of the right kind; all else that somebody sends goes no further.
template <size_t N>
Json Take(const Known (&all)[N], const Json& data) {
  if (!data.IsObject()) throw Refusal{"sends no object"};
  Json taken = Json::Object();
  for (const Known& known : all) {
    const Json* const value = data.Find(known.key);
    if (!value) continue;
    if (known.longest)
      ReadText(*value, known.longest, known.key);
    else if (!value->IsNumber())
      throw Refusal{std::string("no ") + known.key};
    taken.Set(known.key, *value);
  }
  return taken;
}

std::string SongOf(const Json& song) {
  const int64_t id = song["songId"].AsInt();
  return id > 0 ? std::to_string(id) : song["qrdId"].AsText();
}

}  // namespace

// ---- Who is here

const Battles::Seat* Battles::Room::Find(const std::string& sid) const {
  const auto found = std::ranges::find_if(
      seats, [&](const Seat& seat) { return seat.play != Play::HasLeft && seat.player->sid == sid; });
  return found == seats.end() ? nullptr : &*found;
}

const Battles::Player* Battles::Find(Line line) const {
  const auto found = players_.find(line);
  return found == players_.end() ? nullptr : found->second.get();
}
const Battles::Player* Battles::Find(std::string_view name) const {
  for (const auto& [line, player] : players_) {
    if (engine::EqualsIgnoreCase(player->name, name)) return player.get();
  }
  return nullptr;
}

Battles::Room& Battles::RoomOf(const Player& player) {
  const auto found = rooms_.find(player.room);
  if (found == rooms_.end()) throw Refusal{"is in no room", result::NoRoom};
  return found->second;
}
Battles::Room& Battles::HostedBy(const Player& player) {
  Room& room = RoomOf(player);
  if (room.isQuick || room.host != player.sid) throw Refusal{"isn't the host"};
  if (room.state != State::Open || room.Find(player.sid)->isReading)
    throw Refusal{"comes too late"};
  return room;
}

// ---- Requests

Json Battles::Ask(Line line, const Json& request, double now) {
  now_ = now;
  const int type = int(request["type"].AsInt());
  try {
    return Choose(line, type, request["data"]);
  } catch (const Refusal& refusal) {
    const Player* const player = Find(line);
    others_.say((player ? player->name : "somebody") + " asks for " + std::to_string(type) + " and " +
                refusal.why);
    return Result(refusal.code);
  }
}

Json Battles::Choose(Line line, int type, const Json& data) {
  if (type == ask::Login) return Login(line, data);
  const auto found = players_.find(line);
  if (found == players_.end()) throw Refusal{"isn't logged in"};
  Player& player = *found->second;
  if (const auto room = rooms_.find(player.room); room != rooms_.end())
    room->second.Find(player.sid)->heardAt = now_;
  switch (type) {
    case ask::RoomList:
      return ListRooms();
    case ask::KickOut:
      KickOut(player, data);
      break;
    case ask::ChooseSong:
      ChooseSong(player, data);
      break;
    case ask::AutoPlay:
      return SetAuto(player, data);
    case ask::CreateRoom:
      return Create(player, data);
    case ask::JoinRoom:
      return Join(player, data);
    case ask::LeaveRoom:
      RoomOf(player), GetUp(player);
      break;
    case ask::Chat: {
      const std::string& text = ReadText(data["content"], kText, "line");
      if (text.empty() || others_.banTime(player.Account()) > 0) throw Refusal{"may not chat"};
      Speak(player, Json::Object({{"type", push::Chat}, {"sid", player.sid}, {"content", text}}));
      break;
    }
    case ask::SyncScore:
      TakeScore(player, data, false);
      break;
    case ask::MoveToPlay:
      Start(HostedBy(player));
      break;
    case ask::ReadyToPlay:
      TakeReady(player);
      break;
    case ask::JoinQuickMatch:
      Search(player);
      break;
    case ask::PlayerMiss:
      TakeScore(player, data, true);
      break;
    case ask::FetchRoom:
      return Fetch(player);
    case ask::UpdateProfile:
      TakeAbout(player, data);
      break;
    case ask::ResetSong: {
      Room& room = HostedBy(player);
      room.song = {};
      Tell(room, Json::Object({{"type", push::ResetSong}}));
      break;
    }
    case ask::ReportUser:
      TakeReport(player, data);
      break;
    case ask::Emoticon: {
      const int64_t emoticon = ReadNumber(data, kEmoticons - 1, "emoticon");
      Speak(player, Json::Object({{"type", push::Emoticon}, {"sid", player.sid}, {"emo", emoticon}}));
      break;
    }
    default:
      throw Refusal{"that is nothing here"};
  }
  return Result(result::Ok);
}

void Battles::TakeAbout(Player& player, const Json& data) {
  const Json taken = Take(kAboutPlayer, data);
  for (const auto& [key, value] : taken.members()) player.about.Set(key, value);
  player.userId = player.about["user_id"].AsText();
  player.deviceId = player.about["device_id"].AsText();
  // Nobody chose their account's name for this place: a long one is cut, not refused.
  player.name = engine::ToUtf8(engine::ToUtf32(player.about["user_name"].AsText()).substr(0, kName));
  player.about.Set("user_name", player.name);
}

Json Battles::Login(Line line, const Json& data) {
  if (loginResult != result::Ok && line > 0) return Result(loginResult);
  const auto player = std::make_shared<Player>();
  TakeAbout(*player, data);
  if (player->userId.empty()) throw Refusal{"has no id", result::LoginFailed};
  player->maxReport = int(data["maxReport"].AsInt(kEnoughReports));
  player->line = line;
  player->sid = "p" + std::to_string(++lastLogin_);
  HangUp(line, now_);
  players_[line] = player;
  return Json::Object(
      {{"result_code", result::Ok}, {"sid", player->sid}, {"banTime", others_.banTime(player->Account())}});
}

void Battles::Speak(const Player& player, const Json& push) {
  Room& room = RoomOf(player);
  if (room.Find(player.sid)->isReading) throw Refusal{"is away from the room"};
  Tell(room, push);
}

void Battles::TakeReport(const Player& player, const Json& data) {
  const Room& room = RoomOf(player);
  const Seat* const seat = room.Find(ReadText(data["sid"], kId, "sid"));
  const bool isMeant = seat && data["room_id"].AsText() == std::to_string(room.id) &&
                       !seat->player->Account().empty() &&
                       data["user_id"].AsText() == seat->player->Account();
  if (!isMeant || seat->player->Account() == player.Account())
    throw Refusal{"names nobody who can be reported"};
  const std::string account = seat->player->Account();
  if (others_.report(account, player.Account(), std::clamp(seat->player->maxReport, 1, kEnoughReports)))
    TellBan(account, others_.banTime(account));
}

// ---- Rooms before a battle

Json Battles::ListRooms() const {
  Json rooms = Json::Array();
  for (const auto& [id, room] : rooms_) {
    if (!room.isQuick) rooms.Add(Describe(room, false));
  }
  return Json::Object({{"result_code", result::Ok}, {"room_list", std::move(rooms)}});
}

Battles::Room& Battles::Open(bool isQuick) {
  Room& room = rooms_[++lastRoom_];
  room.id = lastRoom_;
  room.isQuick = isQuick;
  room.since = now_;
  return room;
}

void Battles::Sit(Player& player, Room& room) {
  GetUp(player);
  player.room = room.id;
  if (room.seats.empty()) room.host = player.sid;
  room.seats.push_back({.player = players_.at(player.line), .came = ++lastSeat_, .heardAt = now_});
}

Json Battles::Create(Player& player, const Json& data) {
  const std::string name = ReadText(data["room_name"], kText, "name for a room");
  const std::string password = ReadText(data["password"], kText, "password");
  Room& room = Open(false);
  room.name = name;
  room.password = password;
  Sit(player, room);
  return With(Describe(room, true), "result_code", result::Ok);
}

Json Battles::Join(Player& player, const Json& data) {
  const std::string& id = ReadText(data["unique_id"], kId, "room");
  const auto found = rooms_.find(int(engine::ParseInt(id).value_or(0)));
  if (found == rooms_.end() || found->second.isQuick) throw Refusal{"finds no room " + id, result::NoRoom};
  Room& room = found->second;
  if (room.state != State::Open) throw Refusal{"the battle runs", result::Playing};
  if (room.id == player.room) return Fetch(player);
  if (room.seats.size() >= kSeats) throw Refusal{"the room is full", result::Full};
  if (!room.password.empty() && data["password"].AsText() != room.password)
    throw Refusal{"doesn't know the password", result::WrongPassword};
  Sit(player, room);
  Settle(room, &player);
  return With(Describe(room, true), "result_code", result::Ok);
}

Json Battles::Fetch(Player& player) {
  Room& room = RoomOf(player);
  room.Find(player.sid)->isReading = false;
  if (room.state == State::Open) Settle(room, &player);
  return With(Describe(room, true), "result_code", result::Ok);
}

Json Battles::SetAuto(Player& player, const Json& data) {
  Room& room = HostedBy(player);
  if (data.kind() != Json::Kind::Bool) throw Refusal{"says neither yes nor no"};
  room.startsAt = data.AsBool() ? now_ + kAutoStart : 0;
  TellRoom(room, push::ChangedMode, &player);
  return With(Describe(room, false), "result_code", result::Ok);
}

void Battles::KickOut(Player& player, const Json& data) {
  Room& room = HostedBy(player);
  Seat* const seat = room.Find(ReadText(data, kId, "sid"));
  if (!seat || seat->player.get() == &player) throw Refusal{"names nobody who can be sent away"};
  SendAway(*std::shared_ptr<Player>(seat->player), Reason::OwnerKicked);
}

void Battles::ChooseSong(Player& player, const Json& data) {
  Room& room = HostedBy(player);
  Json song = Take(kAboutSong, data);
  if (SongOf(song).empty()) throw Refusal{"names no song"};
  room.song = song;
  Tell(room, With(std::move(song), "type", push::Song));
}

void Battles::GetUp(Player& player) {
  const auto found = rooms_.find(std::exchange(player.room, 0));
  if (found == rooms_.end()) return;
  Room& room = found->second;
  Seat* const seat = room.Find(player.sid);
  if (room.state == State::Runs)
    seat->play = Play::HasLeft;
  else
    room.seats.erase(room.seats.begin() + (seat - room.seats.data()));
  if (room.host == player.sid) {
    const auto next =
        std::ranges::find_if(room.seats, [](const Seat& one) { return one.play != Play::HasLeft; });
    room.host = next == room.seats.end() ? "" : next->player->sid;
  }
  Settle(room);
}

void Battles::SendAway(Player& player, int reason) {
  if (player.line > 0 && RoomOf(player).Find(player.sid)->IsThere())
    others_.push(player.line, Json::Object({{"type", push::Kicked}, {"reason", reason}}));
  GetUp(player);
}

void Battles::HangUp(Line line, double now) {
  now_ = now;
  const auto found = players_.find(line);
  if (found == players_.end()) return;
  const std::shared_ptr<Player> player = found->second;
  players_.erase(found);
  GetUp(*player);
}

// ---- A battle

void Battles::Search(Player& player) {
  GetUp(player);
  const auto open = std::ranges::find_if(
      rooms_, [](const auto& entry) { return entry.second.isQuick && entry.second.state == State::Open; });
  Room& room = open == rooms_.end() ? Open(true) : open->second;
  Sit(player, room);
  if (room.seats.size() > 1) Settle(room);
  if (room.seats.size() == kSeats) Start(room);
}

void Battles::Start(Room& room) {
  const auto isAway = [](const Seat& seat) { return seat.isReading; };
  if (std::ranges::count_if(room.seats, isAway) + 2 > ptrdiff_t(room.seats.size())) throw Refusal{"is alone"};
  if (room.song.IsNull()) room.song = others_.chooseSong();
  for (const Seat& seat : room.seats) {
    if (seat.isReading) seat.player->room = 0;
  }
  std::erase_if(room.seats, isAway);
  room.state = State::Loads;
  room.since = 0;
  TellRoom(room, push::MoveToPlay);
}

void Battles::TakeReady(Player& player) {
  const auto found = rooms_.find(player.room);
  if (found == rooms_.end()) {
    // It was called off while they loaded the song.
    if (player.line > 0) others_.push(player.line, Json::Object({{"type", push::CantPlay}}));
    throw Refusal{"there is no battle"};
  }
  Room& room = found->second;
  if (room.state != State::Loads) throw Refusal{"nobody waits"};
  room.Find(player.sid)->play = Play::Plays;
  if (room.since == 0) room.since = now_;
  Settle(room);
}

void Battles::TakeScore(Player& player, const Json& data, bool isLast) {
  const int score = int(ReadNumber(data, kHighestScore, "score"));
  Room& room = RoomOf(player);
  Seat& seat = *room.Find(player.sid);
  if (room.state != State::Runs || seat.play != Play::Plays) throw Refusal{"isn't playing"};
  if (score != seat.score) seat.score = score, seat.scoredAt = now_;
  if (isLast) seat.play = Play::IsOut;
  Settle(room);
}

void Battles::Settle(Room& room, const Player* asked) {
  const auto plays = [](const Seat& seat) { return seat.play == Play::Plays; };
  std::ranges::sort(room.seats, [&room](const Seat& a, const Seat& b) {
    const auto place = [&room](const Seat& seat) {
      const bool isRunning = room.state == State::Runs;
      return std::tuple(isRunning ? -seat.score : seat.player->sid != room.host,
                        isRunning ? seat.scoredAt : 0, seat.came);
    };
    return place(a) < place(b);
  });
  if (room.host.empty()) {
    if (room.state == State::Runs)
      Finish(room);
    else
      rooms_.erase(room.id);
  } else if (room.state == State::Open) {
    TellRoom(room, push::RoomInfo, asked);
  } else if (room.state == State::Loads) {
    TellRoom(room, push::SyncStatus);
    if (room.seats.size() < 2) {
      Tell(room, Json::Object({{"type", push::CantPlay}}));
      Close(room);
    } else if (std::ranges::all_of(room.seats, plays)) {
      room.state = State::Runs;
      room.since = now_;
      for (Seat& seat : room.seats) seat.heardAt = now_;
      Tell(room, Json::Object({{"type", push::Ready}}));
    }
  } else {
    TellRoom(room, push::Scores);
    const auto playing = std::ranges::count_if(room.seats, plays);
    if (playing == 0 || (playing == 1 && plays(room.seats.front()))) Finish(room);
  }
}

void Battles::Finish(Room& room) {
  BattleEnd end{.isQuick = room.isQuick, .song = SongOf(room.song), .places = {}};
  for (const Seat& seat : room.seats) {
    const Player& player = *seat.player;
    end.places.push_back({player.userId, player.deviceId, player.name, seat.score, player.line < 0});
  }
  room.state = State::IsOver;
  TellRoom(room, push::Finish);
  std::erase_if(room.seats, [](const Seat& seat) { return seat.play == Play::HasLeft; });
  if (room.isQuick || room.seats.empty()) {
    Close(room);
  } else {
    room.state = State::Open;
    room.since = now_;
    if (room.startsAt > 0) room.startsAt = now_ + kAutoStart;
    for (Seat& seat : room.seats) {
      seat.play = Play::Waits;
      seat.score = 0;
      seat.scoredAt = 0;
      seat.isReading = true;
    }
  }
  others_.tellEnd(end);
}

void Battles::Close(Room& room) {
  for (const Seat& seat : room.seats) {
    if (seat.play != Play::HasLeft) seat.player->room = 0;
  }
  rooms_.erase(room.id);
}

void Battles::Move(double now) {
  now_ = now;
  std::vector<std::pair<std::shared_ptr<Player>, int>> late;
  for (const auto& [id, room] : rooms_) {
    const bool isLate = room.state == State::Loads && room.since > 0 && now >= room.since + kLoading;
    for (const Seat& seat : room.seats) {
      if (isLate && seat.play == Play::Waits) late.emplace_back(seat.player, Reason::TimeOutReady);
      const bool isSilent =
          room.state == State::Runs && seat.play == Play::Plays && now >= seat.heardAt + kSilence;
      if (isSilent) late.emplace_back(seat.player, Reason::TimeOutScore);
    }
  }
  for (const auto& [player, reason] : late) {
    if (player->room) SendAway(*player, reason);
  }
}

// ---- What the others are told

Json Battles::Describe(const Room& room, bool isWhole) const {
  const auto members =
      std::ranges::count_if(room.seats, [](const Seat& seat) { return seat.play != Play::HasLeft; });
  const std::string id = std::to_string(room.id);
  Json told = Json::Object({{"unique_id", id},
                            {"room_name", room.name},
                            {"max_player", int(kSeats)},
                            {"member_count", int(members)},
                            {"status", int(room.state)},
                            {"room_type", room.isQuick ? 2 : 1},
                            {"owner", room.host},
                            {"password", room.password.empty() ? "" : "HAVE_PASS"},
                            {"time_to_start", int(std::ceil(std::max(room.startsAt - now_, 0.0)))},
                            {"auto_mode", room.startsAt > 0}});
  if (!isWhole) return told;
  Json players = Json::Array();
  for (const Seat& seat : room.seats) {
    Json player = seat.player->about;
    player.Set("sid", seat.player->sid);
    player.Set("score", seat.score);
    player.Set("status", int(seat.play));
    player.Set("room_id", id);
    player.Set("rank", int(players.size()) + 1);
    players.Add(std::move(player));
  }
  told.Set("list_player_view", std::move(players));
  // In a battle everybody has it, and scores come often.
  if (!room.song.IsNull() && room.state != State::Runs) told.Set("songData", room.song);
  return told;
}

void Battles::Tell(const Room& room, const Json& push, const Player* but) const {
  for (const Seat& seat : room.seats) {
    if (seat.IsThere() && seat.player->line > 0 && seat.player.get() != but)
      others_.push(seat.player->line, push);
  }
}

void Battles::TellRoom(const Room& room, int type, const Player* but) const {
  const bool isHeard = std::ranges::any_of(room.seats, [but](const Seat& seat) {
    return seat.IsThere() && seat.player->line > 0 && seat.player.get() != but;
  });
  if (!isHeard) return;
  Tell(room, With(Describe(room, true), "type", type), but);
}

void Battles::TellAll(const Json& push) const {
  for (const auto& [line, player] : players_) {
    if (line > 0) others_.push(line, push);
  }
}

void Battles::TellBan(const std::string& account, int seconds) const {
  for (const auto& [line, player] : players_) {
    if (line > 0 && player->Account() == account)
      others_.push(line, Json::Object({{"type", push::Reported}, {"banTime", seconds}}));
  }
}

bool Battles::SetScore(const Player& player, int score, double now) {
  now_ = now;
  try {
    TakeScore(*players_.at(player.line), score, false);
    return true;
  } catch (const Refusal&) {
    return false;
  }
}

bool Battles::EndPlay(const Player& player, double now) {
  now_ = now;
  const auto room = rooms_.find(player.room);
  if (room == rooms_.end()) return false;
  try {
    TakeScore(*players_.at(player.line), room->second.Find(player.sid)->score, true);
    return true;
  } catch (const Refusal&) {
    return false;
  }
}

}  // namespace arena
