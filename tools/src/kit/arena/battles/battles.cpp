/*
 * Runs the rooms in which players meet, load a song and play against each other. Requests enter
 * through Ask, and a Refusal thrown on the way becomes a reply with an error code. A room goes
 * from OPEN through WAIT_SYNC to RUNNING, and after the battle back to OPEN or away; Settle sorts
 * the seats after a change, tells the players and takes the next step. A player's room is the id
 * of the room where they have a seat, or 0, and both must change together. Time comes in from
 * outside as now_, and Move uses it to send away the late and the silent.
 */
#include "kit/arena/battles/battles.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/data/text.h"

using engine::Json, Mutiplayer::ROOM_TYPE;

namespace arena {
namespace {

// The start is a time that is told to the players, loading counts from the first one who is ready,
// and silence from a player's last request.
constexpr double kAutoStart = 60, kLoading = 35, kSilence = 60;        // seconds
constexpr size_t kName = 40, kText = 120, kId = 128, kAddress = 2000;  // characters
constexpr int kEnoughReports = 3;
constexpr int64_t kHighestScore = 1'000'000'000;
constexpr int kEmoticons = 4;
constexpr double kToRead = 0.4, kUnread = 2;  // seconds for what somebody says, and the most that may wait

// Why somebody doesn't get what they ask for.
struct Refusal {
  std::string why;
  Result code = Result::Unknow;
};

Json Reply(Result code, Json with = Json::Object()) {
  with.Set("result_code", int(code));
  return with;
}
Json Message(Push type, Json with = Json::Object()) {
  with.Set("type", int(type));
  return with;
}

// The length counts characters, not bytes, hence the conversion. Empty text passes, so a caller
// that needs some must check. The result refers into value and lives no longer than it.
const std::string& ReadText(const Json& value, size_t longest, const char* what) {
  if (!value.IsText() || engine::ToUtf32(value.AsText()).size() > longest)
    throw Refusal{std::string("no ") + what};
  return value.AsText();
}
// Takes 0 up to and including highest; a value of another kind is refused rather than read as a
// number.
int64_t ReadNumber(const Json& value, int64_t highest, const char* what) {
  const int64_t number = value.AsInt(-1);
  if (!value.IsNumber() || number < 0 || number > highest) throw Refusal{std::string("no ") + what};
  return number;
}

struct Known {
  const char* key;
  size_t longest;  // 0: a number
};
// The name may be far longer here than kName, since TakeAbout cuts it.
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
  // Goes by the table and not by the data, so unknown keys aren't even looked at. A missing key is
  // skipped, but one of the wrong kind refuses the whole request.
  for (const Known& known : all) {
    const Json* const value = data.Find(known.key);
    if (!value) continue;
    if (known.longest) ReadText(*value, known.longest, known.key);
    else if (!value->IsNumber()) throw Refusal{std::string("no ") + known.key};
    taken.Set(known.key, *value);
  }
  return taken;
}

// The number goes first: songId 12 gives "12", while 0 or none gives the qrdId. If both are
// missing the result is empty, which ChooseSong refuses.
std::string SongOf(const Json& song) {
  const int64_t id = song["songId"].AsInt();
  return id > 0 ? std::to_string(id) : song["qrdId"].AsText();
}

}  // namespace

// ---- Who is here

const Battles::Seat* Battles::Room::Find(const std::string& sid) const {
  // Passes over seats marked OUT_ROOM: who left a running battle keeps the seat for the ranking,
  // but is no longer found. The pointer goes into the vector, so it is void once seats are sorted,
  // added or erased.
  const auto found = std::ranges::find_if(
      seats, [&](const Seat& seat) { return seat.play != Play::OUT_ROOM && seat.player->sid == sid; });
  return found == seats.end() ? nullptr : &*found;
}

const Battles::Player* Battles::Find(Line line) const {
  const auto found = players_.find(line);
  return found == players_.end() ? nullptr : found->second.get();
}
// If several players share a name, the first one in the map is found.
const Battles::Player* Battles::Find(std::string_view name) const {
  for (const auto& [line, player] : players_) {
    if (engine::EqualsIgnoreCase(player->name, name)) return player.get();
  }
  return nullptr;
}

Battles::Room& Battles::RoomOf(const Player& player) {
  const auto found = rooms_.find(player.room);
  if (found == rooms_.end()) throw Refusal{"is in no room", Result::Room_Not_Exist};
  return found->second;
}
// The condition for what only a host may do: not in a quick room, not once the battle is being
// loaded, and not while the host still reads the last result.
Battles::Room& Battles::HostedBy(const Player& player) {
  Room& room = RoomOf(player);
  if (room.isQuick || room.host != player.sid) throw Refusal{"isn't the host"};
  if (room.state != State::OPEN || room.Find(player.sid)->isReading) throw Refusal{"comes too late"};
  return room;
}

// ---- Requests

Json Battles::Ask(Line line, const Json& request, double now) {
  // Set first, because the deadlines below are reckoned from it.
  now_ = now;
  const auto type = RequestType(request["type"].AsInt());
  try {
    return Choose(line, type, request["data"]);
  } catch (const Refusal& refusal) {
    // After a refused first login there is no player on the line yet.
    const Player* const player = Find(line);
    others_.say((player ? player->name : "somebody") + " asks for " + std::string(engine::EnumName(type)) +
                " and " + refusal.why);
    return Reply(refusal.code);
  }
}

Json Battles::Choose(Line line, RequestType type, const Json& data) {
  // The one request that needs no player; the others are refused until somebody is logged in on
  // the line.
  if (type == RequestType::Login) return Login(line, data);
  const auto found = players_.find(line);
  if (found == players_.end()) throw Refusal{"isn't logged in"};
  Player& player = *found->second;
  // Any request from somebody with a seat counts as a sign of life, even if it is refused
  // afterwards. The seat is there because player.room is set back whenever it is lost.
  if (const auto room = rooms_.find(player.room); room != rooms_.end())
    room->second.Find(player.sid)->heardAt = now_;
  switch (type) {
    case RequestType::RequestRoomList: return ListRooms();
    case RequestType::KickOut: KickOut(player, data); break;
    case RequestType::ChooseSong: ChooseSong(player, data); break;
    case RequestType::AutoPlay: return SetAuto(player, data);
    case RequestType::CreateRoom: return Create(player, data);
    case RequestType::JoinRoom: return Join(player, data);
    // RoomOf is called just for its refusal; GetUp alone would silently accept somebody without a
    // room.
    case RequestType::LeaveRoom: RoomOf(player), GetUp(player); break;
    case RequestType::Chat: {
      const std::string& text = ReadText(data["content"], kText, "line");
      if (text.empty() || others_.banTime(player.Account()) > 0) throw Refusal{"may not chat"};
      Speak(player, Message(Push::OnRoomChat, Json::Object({{"sid", player.sid}, {"content", text}})));
      break;
    }
    case RequestType::SyncScore: TakeScore(player, data, false); break;
    case RequestType::Move2GamePlay: Start(HostedBy(player)); break;
    case RequestType::Ready2Play: TakeReady(player); break;
    case RequestType::JoinQuickMatch: Search(player); break;
    case RequestType::PlayerMiss: TakeScore(player, data, true); break;
    case RequestType::FetchRoom: return Fetch(player);
    case RequestType::UpdateProfile: TakeAbout(player, data); break;
    case RequestType::ResetSong: {
      Room& room = HostedBy(player);
      // An empty song lets Start choose one.
      room.song = {};
      Tell(room, Message(Push::OnRoomResetSong));
      break;
    }
    case RequestType::ReportUser: TakeReport(player, data); break;
    case RequestType::Emoticon: {
      const int64_t emoticon = ReadNumber(data, kEmoticons - 1, "emoticon");
      Speak(player, Message(Push::OnRoomEmo, Json::Object({{"sid", player.sid}, {"emo", emoticon}})));
      break;
    }
    default: throw Refusal{"that is nothing here"};
  }
  return Reply(Result::Ok);
}

// Take refuses before anything is changed, so a bad profile leaves the old one whole. Keys that
// weren't sent keep their values, which lets UpdateProfile send a part.
void Battles::TakeAbout(Player& player, const Json& data) {
  const Json taken = Take(kAboutPlayer, data);
  for (const auto& [key, value] : taken.members()) player.about.Set(key, value);
  player.userId = player.about["user_id"].AsText();
  player.deviceId = player.about["device_id"].AsText();
  // Nobody chose their account's name for this place: a long one is cut, not refused.
  player.name = engine::ToUtf8(engine::ToUtf32(player.about["user_name"].AsText()).substr(0, kName));
  // Written back, because Describe sends about and the others should see the cut name.
  player.about.Set("user_name", player.name);
}

Json Battles::Login(Line line, const Json& data) {
  // Only lines above 0 are held up here, the same that get pushes; others log in even while the
  // battles are closed.
  if (loginResult != Result::Ok && line > 0) return Reply(loginResult);
  const auto player = std::make_shared<Player>();
  TakeAbout(*player, data);
  if (player->userId.empty()) throw Refusal{"has no id", Result::LogIn_Fail};
  player->maxReport = int(data["maxReport"].AsInt(kEnoughReports));
  player->line = line;
  player->sid = "p" + std::to_string(++lastLogin_);
  // Comes after the checks, so a refused login leaves the earlier player of this line in place.
  // Without it that player's seat would stay behind when the entry is replaced.
  HangUp(line, now_);
  players_[line] = player;
  return Reply(Result::Ok,
               Json::Object({{"sid", player->sid}, {"banTime", others_.banTime(player->Account())}}));
}

// The turn is taken last, so somebody who isn't allowed to speak here doesn't use one up.
void Battles::Speak(Player& player, const Json& push) {
  Room& room = RoomOf(player);
  if (room.Find(player.sid)->isReading) throw Refusal{"is away from the room"};
  TakeTurn(player);
  Tell(room, push);
}

// Each line adds 0.4 s of reading to what is still unread, and more than 2 s may not wait. At time
// 10, a saidUntil of 11.9 passes and becomes 12.3; the next one is refused until time 10.3.
// Silence saves nothing up, since the sum never starts before now.
void Battles::TakeTurn(Player& player) const {
  if (player.saidUntil > now_ + kUnread) throw Refusal{"says too much"};
  player.saidUntil = std::max(player.saidUntil, now_) + kToRead;
}

void Battles::TakeReport(const Player& player, const Json& data) {
  const Room& room = RoomOf(player);
  const Seat* const seat = room.Find(ReadText(data["sid"], kId, "sid"));
  // The seat, the room and the account must all fit together, so that a report that comes after a
  // change of seats or rooms doesn't hit somebody else.
  const bool isMeant = seat && data["room_id"].AsText() == std::to_string(room.id) &&
                       !seat->player->Account().empty() &&
                       data["user_id"].AsText() == seat->player->Account();
  if (!isMeant || seat->player->Account() == player.Account())
    throw Refusal{"names nobody who can be reported"};
  const std::string account = seat->player->Account();
  // The number of reports needed is what the reported player's login gave, held between 1 and 3:
  // 10 becomes 3, and 0 becomes 1.
  if (others_.report(account, player.Account(), std::clamp(seat->player->maxReport, 1, kEnoughReports)))
    TellBan(account, others_.banTime(account));
}

// ---- Rooms before a battle

Json Battles::ListRooms() const {
  Json rooms = Json::Array();
  for (const auto& [id, room] : rooms_) {
    // Quick rooms are filled by Search alone. Rooms in battle are listed too, with their status.
    if (!room.isQuick) rooms.Add(Describe(room, false));
  }
  return Reply(Result::Ok, Json::Object({{"room_list", std::move(rooms)}}));
}

// The new room has neither seats nor host; the caller has to Sit somebody in it, as Settle clears
// a room without a host away.
Battles::Room& Battles::Open(bool isQuick) {
  Room& room = rooms_[++lastRoom_];
  room.id = lastRoom_;
  room.isQuick = isQuick;
  room.since = now_;
  return room;
}

void Battles::Sit(Player& player, Room& room) {
  // Nobody has two seats. Getting up may erase the room that is left, so the room given here must
  // not be the one the player sits in; Join and Search see to that.
  GetUp(player);
  player.room = room.id;
  if (room.seats.empty()) room.host = player.sid;
  room.seats.push_back({.player = players_.at(player.line), .came = ++lastSeat_, .heardAt = now_});
}

Json Battles::Create(Player& player, const Json& data) {
  // Both texts are read before Open, so that a refusal leaves no empty room behind.
  const std::string name = ReadText(data["room_name"], kText, "name for a room");
  const std::string password = ReadText(data["password"], kText, "password");
  Room& room = Open(false);
  room.name = name;
  room.password = password;
  Sit(player, room);
  return Reply(Result::Ok, Describe(room, true));
}

Json Battles::Join(Player& player, const Json& data) {
  const std::string& id = ReadText(data["unique_id"], kId, "room");
  // An id that can't be read becomes 0 and finds no room.
  const auto found = rooms_.find(int(engine::ParseInt(id).value_or(0)));
  if (found == rooms_.end() || found->second.isQuick)
    throw Refusal{"finds no room " + id, Result::Room_Not_Exist};
  Room& room = found->second;
  if (room.state != State::OPEN) throw Refusal{"the battle runs", Result::Room_Playing};
  // Who already sits here is answered as by FetchRoom and keeps the seat, and isn't asked for the
  // password.
  if (room.id == player.room) return Fetch(player);
  if (room.seats.size() >= kSeats) throw Refusal{"the room is full", Result::Room_Full};
  if (!room.password.empty() && data["password"].AsText() != room.password)
    throw Refusal{"doesn't know the password", Result::Wrong_Password};
  Sit(player, room);
  // The player who joins gets the room in the reply, so Settle tells only the others.
  Settle(room, &player);
  return Reply(Result::Ok, Describe(room, true));
}

Json Battles::Fetch(Player& player) {
  Room& room = RoomOf(player);
  // Ends the reading of the last result: from now on this player counts for the next battle and
  // hears the room again.
  room.Find(player.sid)->isReading = false;
  if (room.state == State::OPEN) Settle(room, &player);
  return Reply(Result::Ok, Describe(room, true));
}

Json Battles::SetAuto(Player& player, const Json& data) {
  Room& room = HostedBy(player);
  if (data.kind() != Json::Kind::Bool) throw Refusal{"says neither yes nor no"};
  // Only sets the time that Describe tells, 60 s from now, and 0 turns it off. The battle itself
  // begins with the host's Move2GamePlay.
  room.startsAt = data.AsBool() ? now_ + kAutoStart : 0;
  TellRoom(room, Push::OnRoomChangedMode, &player);
  return Reply(Result::Ok, Describe(room, false));
}

void Battles::KickOut(Player& player, const Json& data) {
  Room& room = HostedBy(player);
  Seat* const seat = room.Find(ReadText(data, kId, "sid"));
  if (!seat || seat->player.get() == &player) throw Refusal{"names nobody who can be sent away"};
  // The copied pointer holds the player until the call is over, although the seat it comes from is
  // erased on the way.
  SendAway(*std::shared_ptr<Player>(seat->player), ReasonKickOut::OwnerKicked);
}

void Battles::ChooseSong(Player& player, const Json& data) {
  Room& room = HostedBy(player);
  Json song = Take(kAboutSong, data);
  if (SongOf(song).empty()) throw Refusal{"names no song"};
  TakeTurn(player);
  room.song = song;
  Tell(room, Message(Push::OnRoomUpdateSongInfo, std::move(song)));
}

// Leaves the present room, if there is one. Settle at the end may erase that room, so no reference
// to it or its seats may be used after this call.
void Battles::GetUp(Player& player) {
  // Set to 0 at once, so a second call for the same player does nothing.
  const auto found = rooms_.find(std::exchange(player.room, 0));
  if (found == rooms_.end()) return;
  Room& room = found->second;
  Seat* const seat = room.Find(player.sid);
  // In a running battle the seat stays, marked as left, so that its score still counts in the
  // ranking; at other times it goes.
  if (room.state == State::RUNNING) seat->play = Play::OUT_ROOM;
  else room.seats.erase(room.seats.begin() + (seat - room.seats.data()));
  if (room.host == player.sid) {
    const auto next =
        std::ranges::find_if(room.seats, [](const Seat& one) { return one.play != Play::OUT_ROOM; });
    // An empty host means that nobody is left, which is how Settle knows that the room is over.
    room.host = next == room.seats.end() ? "" : next->player->sid;
  }
  Settle(room);
}

void Battles::SendAway(Player& player, ReasonKickOut reason) {
  // Pushed while the seat still exists; after GetUp the player has no room to look up.
  if (player.line > 0 && RoomOf(player).Find(player.sid)->IsThere())
    others_.push(player.line, Message(Push::OnPlayerWasKicked, Json::Object({{"reason", int(reason)}})));
  GetUp(player);
}

void Battles::HangUp(Line line, double now) {
  now_ = now;
  const auto found = players_.find(line);
  if (found == players_.end()) return;
  // Holds the player while GetUp still needs them, since the entry in players_ is erased first.
  const std::shared_ptr<Player> player = found->second;
  players_.erase(found);
  GetUp(*player);
}

// ---- A battle

void Battles::Search(Player& player) {
  // Before the search, because getting up may close the very quick room that would have been
  // found.
  GetUp(player);
  const auto open = std::ranges::find_if(
      rooms_, [](const auto& entry) { return entry.second.isQuick && entry.second.state == State::OPEN; });
  Room& room = open == rooms_.end() ? Open(true) : open->second;
  Sit(player, room);
  // The first one in a new room has nobody to share the news with.
  if (room.seats.size() > 1) Settle(room);
  if (room.seats.size() == kSeats) Start(room);
}

int64_t Battles::LowestLevel(const Room& room) {
  // Only players on lines above 0 count: levels 7 and 3 give 3. If there are none, the highest
  // possible number stays.
  int64_t lowest = std::numeric_limits<int64_t>::max();
  for (const Seat& seat : room.seats) {
    if (seat.player->line > 0) lowest = std::min(lowest, seat.player->about["level"].AsInt());
  }
  return lowest;
}

void Battles::Start(Room& room) {
  const auto isAway = [](const Seat& seat) { return seat.isReading; };
  // At least two must be back from reading the last result. Of three seats with two away, 2 + 2 is
  // more than 3 and it is refused; of four with two away it begins.
  if (std::ranges::count_if(room.seats, isAway) + 2 > ptrdiff_t(room.seats.size())) throw Refusal{"is alone"};
  if (room.song.IsNull()) room.song = others_.chooseSong(LowestLevel(room));
  for (const Seat& seat : room.seats) {
    // Who is still reading loses the seat. Their room must be cleared before the seats are erased,
    // or Choose would look for a seat that is gone.
    if (seat.isReading) seat.player->room = 0;
  }
  std::erase_if(room.seats, isAway);
  room.state = State::WAIT_SYNC;
  // 0 means that nobody is ready yet; the first TakeReady sets the time and Move counts from
  // there.
  room.since = 0;
  TellRoom(room, Push::OnRoomMove2GamePlay);
}

void Battles::TakeReady(Player& player) {
  const auto found = rooms_.find(player.room);
  if (found == rooms_.end()) {
    // It was called off while they loaded the song.
    if (player.line > 0) others_.push(player.line, Message(Push::OnRoomErrorToPlay));
    throw Refusal{"there is no battle"};
  }
  Room& room = found->second;
  if (room.state != State::WAIT_SYNC) throw Refusal{"nobody waits"};
  // While the room waits, RUNNING means ready; Settle begins the battle when all seats have it.
  room.Find(player.sid)->play = Play::RUNNING;
  if (room.since == 0) room.since = now_;
  Settle(room);
}

void Battles::TakeScore(Player& player, const Json& data, bool isLast) {
  const int score = int(ReadNumber(data, kHighestScore, "score"));
  const Room& room = RoomOf(player);
  // The limit holds only in a running battle, where since is its beginning; in other states Score
  // refuses anyway.
  const bool isPossible =
      room.state != State::RUNNING || score <= others_.mostPoints(room.song, now_ - room.since);
  if (!isPossible && !isLast) throw Refusal{"has more points than the song gives"};
  // A last score must still end the play. If the seat has 900 and the song can't have given more
  // than 2000, a last score of 5000 ends it with 900, while the same number in between is refused.
  Score(player, isPossible ? score : room.Find(player.sid)->score, isLast);
}

void Battles::Score(Player& player, int score, bool isLast) {
  Room& room = RoomOf(player);
  Seat& seat = *room.Find(player.sid);
  if (room.state != State::RUNNING || seat.play != Play::RUNNING) throw Refusal{"isn't playing"};
  // The time changes only with the score, so sending the same one again doesn't cost a place in a
  // tie.
  if (score != seat.score) seat.score = score, seat.scoredAt = now_;
  if (isLast) seat.play = Play::DIE;
  Settle(room);
}

// Call this after any change to seats or their play. It may erase the room and it moves the seats,
// so callers must not touch either afterwards. The player in asked is left out of the news about
// an open room, as they get it in their reply.
void Battles::Settle(Room& room, const Player* asked) {
  const auto plays = [](const Seat& seat) { return seat.play == Play::RUNNING; };
  // In battle the highest score is first, and in a tie the one who reached it earlier: 500 at 12
  // s, 700 at 20 s and 500 at 9 s become 700, 500 from 9 s, 500 from 12 s. Otherwise the host
  // comes first, then the others as they came.
  std::ranges::sort(room.seats, [&room](const Seat& a, const Seat& b) {
    const auto place = [&room](const Seat& seat) {
      const bool isRunning = room.state == State::RUNNING;
      return std::tuple(isRunning ? -seat.score : seat.player->sid != room.host,
                        isRunning ? seat.scoredAt : 0, seat.came);
    };
    return place(a) < place(b);
  });
  if (room.host.empty()) {
    // A battle that everybody left is still finished properly, so that its result is reported.
    if (room.state == State::RUNNING) Finish(room);
    else rooms_.erase(room.id);
  } else if (room.state == State::OPEN) {
    TellRoom(room, Push::OnRoomInfoStatus, asked);
  } else if (room.state == State::WAIT_SYNC) {
    TellRoom(room, Push::OnRoomSyncStatus);
    // A battle needs two; if others leave while the song loads, it is called off and the room
    // closed.
    if (room.seats.size() < 2) {
      Tell(room, Message(Push::OnRoomErrorToPlay));
      Close(room);
    } else if (std::ranges::all_of(room.seats, plays)) {
      room.state = State::RUNNING;
      room.since = now_;
      // Loading may have taken long without a word, so silence counts only from the beginning of
      // the battle.
      for (Seat& seat : room.seats) seat.heardAt = now_;
      Tell(room, Message(Push::OnRoomReadyToPlay));
    }
  } else {
    TellRoom(room, Push::OnRoomSyncBehavior);
    const auto playing = std::ranges::count_if(room.seats, plays);
    // A last player who is behind may go on, as they can still overtake. With 800 for one who is
    // out and 600 for one who plays, the battle runs on; at 801 the player is sorted to the front
    // and it ends.
    if (playing == 0 || (playing == 1 && plays(room.seats.front()))) Finish(room);
  }
}

// Relies on Settle having just sorted the seats, as the places are reported in their order.
void Battles::Finish(Room& room) {
  BattleEnd end{.isQuick = room.isQuick, .song = SongOf(room.song), .places = {}};
  // Collected before the seats of those who left are erased, so they appear in the result too.
  for (const Seat& seat : room.seats) {
    const Player& player = *seat.player;
    end.places.push_back(
        {player.userId, player.deviceId, player.name, seat.score, player.line < 0, player.about});
  }
  room.state = State::FINISH;
  TellRoom(room, Push::OnRoomFinish);
  std::erase_if(room.seats, [](const Seat& seat) { return seat.play == Play::OUT_ROOM; });
  if (room.isQuick || room.seats.empty()) {
    Close(room);
  } else {
    room.state = State::OPEN;
    room.since = now_;
    // With automatic start on, the time begins anew with each battle.
    if (room.startsAt > 0) room.startsAt = now_ + kAutoStart;
    for (Seat& seat : room.seats) {
      seat.play = Play::WAIT;
      seat.score = 0;
      seat.scoredAt = 0;
      // Lasts until the player asks for the room again; who still reads when the next battle
      // starts is left behind.
      seat.isReading = true;
    }
  }
  // Comes last and uses only what was copied into end, because the room may be gone by now.
  others_.tellEnd(end);
}

void Battles::Close(Room& room) {
  for (const Seat& seat : room.seats) {
    // Who left may already sit in another room, so their room must not be cleared here.
    if (seat.play != Play::OUT_ROOM) seat.player->room = 0;
  }
  rooms_.erase(room.id);
}

void Battles::Move(double now) {
  now_ = now;
  // Gathered first and sent away afterwards, because SendAway changes seats and may erase rooms,
  // which the loop over rooms_ wouldn't survive.
  std::vector<std::pair<std::shared_ptr<Player>, ReasonKickOut>> late;
  for (const auto& [id, room] : rooms_) {
    // If the first one is ready at 100, whoever isn't by 135 is late. As long as nobody is ready,
    // since is 0 and nobody is.
    const bool isLate = room.state == State::WAIT_SYNC && room.since > 0 && now >= room.since + kLoading;
    for (const Seat& seat : room.seats) {
      if (isLate && seat.play == Play::WAIT) late.emplace_back(seat.player, ReasonKickOut::TimeOutReady);
      const bool isSilent =
          room.state == State::RUNNING && seat.play == Play::RUNNING && now >= seat.heardAt + kSilence;
      if (isSilent) late.emplace_back(seat.player, ReasonKickOut::TimeOutSyncScore);
    }
  }
  for (const auto& [player, reason] : late) {
    // Sending one away may have closed the room for the next on the list; without a room, SendAway
    // would throw a Refusal that nothing here catches.
    if (player->room) SendAway(*player, reason);
  }
}

// ---- What the others are told

Json Battles::Describe(const Room& room, bool isWhole) const {
  const auto members =
      std::ranges::count_if(room.seats, [](const Seat& seat) { return seat.play != Play::OUT_ROOM; });
  const std::string id = std::to_string(room.id);
  // The password itself isn't told, just that there is one. The time to start is rounded up and
  // never below 0: 59.8 s left are told as 60.
  Json told = Json::Object({{"unique_id", id},
                            {"room_name", room.name},
                            {"max_player", int(kSeats)},
                            {"member_count", int(members)},
                            {"status", int(room.state)},
                            {"room_type", int(room.isQuick ? ROOM_TYPE::RANK : ROOM_TYPE::NORMAL)},
                            {"owner", room.host},
                            {"password", room.password.empty() ? "" : "HAVE_PASS"},
                            {"time_to_start", int(std::ceil(std::max(room.startsAt - now_, 0.0)))},
                            {"auto_mode", room.startsAt > 0}});
  if (!isWhole) return told;
  Json players = Json::Array();
  for (const Seat& seat : room.seats) {
    if (seat.isReading && seat.player->sid != room.host) continue;  // nobody begins with them
    Json player = seat.player->about;
    player.Set("sid", seat.player->sid);
    player.Set("score", seat.score);
    player.Set("status", int(seat.play));
    player.Set("room_id", id);
    // The rank is simply the place in the list, so it is right only as far as Settle has sorted
    // the seats.
    player.Set("rank", int(players.size()) + 1);
    players.Add(std::move(player));
  }
  told.Set("list_player_view", std::move(players));
  // In a battle everybody has it, and scores come often.
  if (!room.song.IsNull() && room.state != State::RUNNING) told.Set("songData", room.song);
  return told;
}

void Battles::Tell(const Room& room, const Json& push, const Player* but) const {
  for (const Seat& seat : room.seats) {
    if (seat.IsThere() && seat.player->line > 0 && seat.player.get() != but)
      others_.push(seat.player->line, push);
  }
}

void Battles::TellRoom(const Room& room, Push type, const Player* but) const {
  // Asks first whether anybody would hear it, to save building the whole description for nobody.
  const bool isHeard = std::ranges::any_of(room.seats, [but](const Seat& seat) {
    return seat.IsThere() && seat.player->line > 0 && seat.player.get() != but;
  });
  if (!isHeard) return;
  Tell(room, Message(type, Describe(room, true)), but);
}

void Battles::TellAll(const Json& push) const {
  // Goes by players and not by rooms, so it also reaches those who sit nowhere.
  for (const auto& [line, player] : players_) {
    if (line > 0) others_.push(line, push);
  }
}

void Battles::TellBan(const std::string& account, int seconds) const {
  for (const auto& [line, player] : players_) {
    // An account may be logged in on several lines, and each of them is told.
    if (line > 0 && player->Account() == account)
      others_.push(line, Message(Push::OnReported, Json::Object({{"banTime", seconds}})));
  }
}

bool Battles::SetScore(const Player& player, int score, double now) {
  now_ = now;
  try {
    // Goes straight to Score, past the limit that TakeScore sets on what a song can give. The
    // player is fetched again by line, because the one passed in is const.
    Score(*players_.at(player.line), score, false);
    return true;
  } catch (const Refusal&) {
    return false;
  }
}

bool Battles::EndPlay(const Player& player, double now) {
  now_ = now;
  // Looked up by hand, since RoomOf would throw outside the try.
  const auto room = rooms_.find(player.room);
  if (room == rooms_.end()) return false;
  try {
    // Hands back the score the seat already has, so only the play ends and the time of the score
    // stays as it was.
    Score(*players_.at(player.line), room->second.Find(player.sid)->score, true);
    return true;
  } catch (const Refusal&) {
    return false;
  }
}

}  // namespace arena
