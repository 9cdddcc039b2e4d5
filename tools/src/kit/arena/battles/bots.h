#pragma once

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/random.h"
#include "kit/arena/battles/battles.h"
#include "kit/arena/players.h"
#include "kit/arena/songs.h"

namespace arena {

// Made players who battle along. They ask for things as everybody does, play the song's own tiles, and lose
// at a moment of their own.
class Bots {
 public:
  using Players = std::vector<std::shared_ptr<MadePlayer>>;
  Bots(Battles& battles, Songs& songs, const Players& players, engine::Random& dice)
      : battles_(battles), songs_(songs), players_(players), dice_(dice) {}

  // A room of their own, in which they stay.
  struct Home {
    std::string name, password;
    int players = 2;
    bool isRestless = false;  // they play without guests, too
    int room = 0;             // its number, once it is open
  };
  void Open(const Home& home) { homes_.push_back(home); }

  // One more takes a seat; its name, or "" where there is none.
  std::string Join(int room, double now);
  void Move(double now);

 private:
  struct Bot {
    Battles::Line line = 0;
    std::shared_ptr<MadePlayer> who;
    Home* home = nullptr;  // none for one that came to play with somebody
    double joined = 0;

    Battles::State state = Battles::State::OPEN;
    double since = 0;        // that state
    double patience = 0;     // seconds until it does what there is to do
    double guestSince = -1;  // since when there is somebody to play with; -1: nobody
    bool hasSpoken = false, hasChosen = false;

    // The battle.
    Songs::Song song;
    size_t tile = 0;
    int points = 0;  // not told yet
    double roundBegan = 0, speed = 1, toldAt = 0, losesAt = 0;
  };

  Bot& Add(const Battles::Room* room, double now);
  void GoHome(const Bot& bot, double now);
  void Act(Bot& bot, const Battles::Room& room, double now);
  void Wait(Bot& bot, const Battles::Room& room, const std::string& sid, double now);
  void Begin(Bot& bot, const Battles::Room& room, double now);
  void Play(Bot& bot, const Battles::Seat& seat, double now);
  engine::Json Ask(const Bot& bot, RequestType type, engine::Json data, double now);
  void FillQuickRooms(double now);

  Battles& battles_;
  Songs& songs_;
  const Players& players_;
  engine::Random& dice_;
  std::list<Home> homes_;
  std::list<Bot> bots_;
  Battles::Line lastLine_ = 0;
};

}  // namespace arena
