/*
 * Runs the arena's bots, which log in and play by sending the rules in Battles the same requests
 * as any connection. Move drives it all: it fills quick rooms, brings homes up to their number of
 * bots, then lets each bot that sits in a room act by that room's state. As nothing is pushed to
 * bots, they read rooms and seats directly, and a request may change what was just read. What a
 * bot remembers between two calls is mostly moments, against which the given time is compared.
 */
#include "kit/arena/battles/bots.h"

#include <algorithm>
#include <cmath>

#include "engine/data/text.h"

using engine::Json;

namespace arena {
namespace {

constexpr double kSearch = 8, kNextBot = 1;  // seconds until bots join a search, and between two of them
constexpr double kSongAfter = 4, kStartAfter = 10;  // that somebody has come to a room of theirs
constexpr double kCountDown = 4, kTellEvery = 0.35;
constexpr int kWeak = 15;  // the skill of who loses to a beginner
constexpr int kGreat = 3, kPerfect = 5;

// Whoever has left or still reads a result doesn't count, so bots neither greet nor start a battle
// for them.
bool IsHuman(const Battles::Seat& seat) {
  return seat.player->line > 0 && seat.IsThere();
}

const char* HelloIn(const std::string& country) {
  static const std::map<std::string, const char*, std::less<>> hellos = {
      {"de", "Hallo!"}, {"fr", "Salut !"}, {"be", "Salut !"}, {"es", "¡Hola!"},
      {"mx", "¡Hola!"}, {"ar", "¡Hola!"},  {"it", "Ciao!"},   {"br", "Oi!"},
      {"pl", "Hej!"},   {"se", "Hej!"},    {"nl", "Hoi!"},    {"vn", "Xin chào!"}};
  const auto found = hellos.find(country);
  return found == hellos.end() ? "Hello!" : found->second;
}

// Level 10 with skill 65 gives 80 battles, 40 of them won; even skill 100 wins only 61 of those
// 80. The lost ones are the remainder, so both always add up.
Json Introduce(const MadePlayer& who) {
  constexpr int kBattlesEachLevel = 8;
  const int battles = who.level * kBattlesEachLevel, won = battles * who.skill / 130;
  return Json::Object({{"user_id", who.id},
                       {"user_name", who.name},
                       {"win", won},
                       {"lose", battles - won},
                       {"crown", who.crowns},
                       {"level", who.level},
                       {"elo", who.rating},
                       {"country", who.country},
                       {"device_id", "arena-" + who.id}});
}

}  // namespace

Json Bots::Ask(const Bot& bot, RequestType type, Json data, double now) {
  return battles_.Ask(bot.line, Json::Object({{"type", int(type)}, {"data", std::move(data)}}), now);
}

// Of three in a room one is weak.
Bots::Bot& Bots::Add(const Battles::Room* room, double now) {
  const auto isBot = [](const Battles::Seat& seat) { return seat.player->line < 0; };
  // True for the bot that comes when one is already there, so the second is the weak one. Without
  // a room nobody weak is asked for.
  const bool isWeak = room && std::ranges::count_if(room->seats, isBot) % 3 == 1;
  Players fitting, free;
  for (const auto& one : players_) {
    const auto isThat = [&one](const Battles::Seat& seat) { return seat.player->userId == one->id; };
    if ((one->skill <= kWeak) != isWeak || (room && std::ranges::any_of(room->seats, isThat))) continue;
    fitting.push_back(one);
    if (std::ranges::none_of(bots_, [&one](const Bot& bot) { return bot.who == one; })) free.push_back(one);
  }
  // First choice is somebody no other bot plays, then one who fits but also sits elsewhere, and
  // only then anybody at all.
  const Players& from = !free.empty() ? free : !fitting.empty() ? fitting : players_;
  Bot& bot = bots_.emplace_back();
  // Counts downwards, as a line below 0 is what marks a bot.
  bot.line = --lastLine_;
  bot.who = from.at(size_t(dice_.Range(0, int(from.size()))));
  bot.joined = bot.since = now;
  bot.patience = dice_.Range(1.5f, 4.0f);
  // The login has to come before the bot is handed back: callers send requests on its line at
  // once, and Move looks up its player.
  Ask(bot, RequestType::Login, Introduce(*bot.who), now);
  return bot;
}

// Answers the name of the bot sent, or an empty text where the room is gone, full or no longer
// open.
std::string Bots::Join(int id, double now) {
  const auto found = battles_.rooms().find(id);
  if (found == battles_.rooms().end() || found->second.state != Battles::State::OPEN ||
      found->second.seats.size() >= Battles::kSeats)
    return "";
  const Battles::Room& room = found->second;
  const Bot& bot = Add(&room, now);
  const std::string password = room.password;
  if (room.isQuick) Ask(bot, RequestType::JoinQuickMatch, {}, now);
  else
    Ask(bot, RequestType::JoinRoom, Json::Object({{"unique_id", std::to_string(id)}, {"password", password}}),
        now);
  return bot.who->name;
}

void Bots::GoHome(const Bot& bot, double now) {
  Home& home = *bot.home;
  if (battles_.rooms().contains(home.room)) {
    const std::string id = std::to_string(home.room);
    Ask(bot, RequestType::JoinRoom, Json::Object({{"unique_id", id}, {"password", home.password}}), now);
  } else {
    const Json room = Ask(bot, RequestType::CreateRoom,
                          Json::Object({{"room_name", home.name}, {"password", home.password}}), now);
    // The first bot of a home opens the room, and its number is kept so that the others join it.
    // An unreadable number becomes 0, and the next bot tries anew unless a room has that number.
    home.room = int(engine::ParseInt(room["unique_id"].AsText()).value_or(0));
  }
}

void Bots::FillQuickRooms(double now) {
  for (const auto& [id, room] : battles_.rooms()) {
    // A room open since second 100 gets its first bot at 108 and further ones at least a second
    // apart.
    if (!room.isQuick || room.state != Battles::State::OPEN || now < room.since + kSearch) continue;
    const bool isTooSoon = std::ranges::any_of(bots_, [&, id = id](const Bot& bot) {
      return now < bot.joined + kNextBot && battles_.Find(bot.line)->room == id;
    });
    if (!isTooSoon) Join(id, now);
    return;  // there is one at most, and it may have changed
  }
}

void Bots::Move(double now) {
  FillQuickRooms(now);
  for (Home& home : homes_) {
    const auto isThere = [&home](const Bot& bot) { return bot.home == &home; };
    for (auto there = std::ranges::count_if(bots_, isThere); there < home.players; ++there) {
      Bot& bot = Add(nullptr, now);
      // Bots keep the address of their home, so homes_ mustn't move its elements while bots live.
      bot.home = &home;
      GoHome(bot, now);
    }
  }
  for (auto bot = bots_.begin(); bot != bots_.end();) {
    const auto found = battles_.rooms().find(battles_.Find(bot->line)->room);
    const bool isInRoom = found != battles_.rooms().end();
    // Who lost the room goes back, but acts only from the next Move on, since the room was looked
    // up before.
    if (bot->home && !isInRoom) GoHome(*bot, now);
    // Unlike in IsHuman, a person who reads the result still counts here, so the bots stay for
    // another battle.
    if (!bot->home && (!isInRoom || std::ranges::none_of(found->second.seats, [](const Battles::Seat& seat) {
          return seat.player->line > 0 && seat.play != Battles::Play::OUT_ROOM;
        }))) {
      battles_.HangUp(bot->line, now);
      bot = bots_.erase(bot);
      continue;
    }
    if (isInRoom) Act(*bot, found->second, now);
    ++bot;
  }
}

void Bots::Act(Bot& bot, const Battles::Room& room, double now) {
  const Battles::Seat& seat = *room.Find(battles_.Find(bot.line)->sid);
  // Each new state draws a new patience, so that bots don't all answer at the same moment. Begin
  // must come after that, as it sets a longer one.
  if (room.state != bot.state) {
    bot.state = room.state;
    bot.since = now;
    bot.patience = dice_.Range(1.5f, 4.0f);
    if (room.state == Battles::State::RUNNING) Begin(bot, room, now);
  }
  const bool isTime = now >= bot.since + bot.patience;
  if (room.state == Battles::State::RUNNING) {
    if (seat.play == Battles::Play::RUNNING) Play(bot, seat, now);
  } else if (room.state == Battles::State::WAIT_SYNC) {
    if (isTime && seat.play == Battles::Play::WAIT) Ask(bot, RequestType::Ready2Play, {}, now);
  } else if (seat.isReading) {
    if (isTime) Ask(bot, RequestType::FetchRoom, {}, now);
  } else if (!room.isQuick) {
    Wait(bot, room, seat.player->sid, now);
  }
}

void Bots::Wait(Bot& bot, const Battles::Room& room, const std::string& sid, double now) {
  // In a restless home the bots battle each other without a guest, once two or more are there and
  // nobody is missing.
  const bool isAmongThem = bot.home && bot.home->isRestless && room.seats.size() > 1 &&
                           std::ranges::all_of(room.seats, &Battles::Seat::IsThere);
  if (!isAmongThem && std::ranges::none_of(room.seats, IsHuman)) {
    // Below 0 means that nobody is waiting; the next guest is greeted and timed afresh.
    bot.guestSince = -1;
    bot.hasSpoken = bot.hasChosen = false;
    return;
  }
  if (bot.guestSince < 0) bot.guestSince = now;
  if (!bot.hasSpoken && now >= bot.guestSince + bot.patience) {
    bot.hasSpoken = true;
    Ask(bot, RequestType::Chat, Json::Object({{"content", HelloIn(bot.who->country)}}), now);
  }
  // With a guest since second 100, the host chooses a song at 104 and starts at 110. Bots without
  // a home leave both to others.
  if (!bot.home || room.host != sid) return;
  if (!bot.hasChosen && now >= bot.guestSince + kSongAfter && !songs_.all.empty()) {
    bot.hasChosen = true;
    const Songs::Song& song = songs_.all[size_t(dice_.Range(0, int(songs_.all.size())))];
    Ask(bot, RequestType::ChooseSong, Songs::Describe(*song), now);
  } else if (now >= bot.guestSince + kStartAfter) {
    // Reset before the request, so that a room which stays open waits the full time again and gets
    // another song.
    bot.guestSince = -1;
    bot.hasChosen = false;
    Ask(bot, RequestType::Move2GamePlay, {}, now);
  }
}

void Bots::Begin(Bot& bot, const Battles::Room& room, double now) {
  constexpr float kShort = 12, kTwiceAsLong = 25;  // seconds; who has so much more skill plays twice as long
  bot.song = songs_.Find(room.song);
  bot.tile = 0;
  bot.points = 0;
  // Play divides by the speed, so it must stay above 0.
  bot.speed = std::clamp(room.song["speedBegin"].AsNumber(1), 0.5, 4.0);  // a host may say anything
  bot.roundBegan = bot.toldAt = now + kCountDown;
  // Skill 0 lasts about 12 seconds, 25 about 24, 50 about 48 and 100 about 192, each times 0.6 to
  // 1.4.
  bot.losesAt =
      bot.roundBegan + kShort * std::exp2(float(bot.who->skill) / kTwiceAsLong) * dice_.Range(0.6f, 1.4f);
  bot.patience = dice_.Range(8.0f, 25.0f);  // until it sends an emoticon
  bot.hasSpoken = false;
}

void Bots::Play(Bot& bot, const Battles::Seat& seat, double now) {
  const std::vector<float>& tiles = songs_.TilesOf(bot.song);
  const float perfects = 0.2f + 0.75f * float(bot.who->skill) / 100;
  // Tiles after the moment of losing give no points, however late this call comes.
  const double until = std::min(now, bot.losesAt);
  // Catches up on all tiles due since the last call: one at 3 seconds is due after 2 at speed 1.5.
  // The last time only ends the round and gives no points; it must be above 0, or the loop
  // wouldn't end.
  while (until >= bot.roundBegan + tiles[bot.tile] / bot.speed) {
    if (bot.tile + 1 < tiles.size()) {
      bot.points += dice_.Chance(perfects) ? kPerfect : kGreat;
      ++bot.tile;
    } else {  // the same again, faster
      // The round's length counts at the old speed, so this comes before the speed rises.
      bot.roundBegan += tiles.back() / bot.speed;
      bot.speed += bot.song ? bot.song->gameSpeedIncrease : 0;
      bot.tile = 0;
    }
  }
  if (!bot.hasSpoken && now >= bot.since + bot.patience) {
    bot.hasSpoken = true;
    Ask(bot, RequestType::Emoticon, dice_.Range(0, 4), now);
  }
  if (now >= bot.losesAt) {
    // The last request carries the points not yet told, so none are lost.
    Ask(bot, RequestType::PlayerMiss, seat.score + bot.points, now);
  } else if (bot.points > 0 && now >= bot.toldAt + kTellEvery) {
    bot.toldAt = now;
    // The rules get a total, not a gain; emptying the points keeps them from being added twice.
    Ask(bot, RequestType::SyncScore, seat.score + std::exchange(bot.points, 0), now);
  }
}

}  // namespace arena
