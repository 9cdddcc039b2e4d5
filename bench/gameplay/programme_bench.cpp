#include <benchmark/benchmark.h>
#include <gtest/gtest.h>

#include "engine/data/text.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;

namespace {

enum class Played { BySliding, ByHolding, ByTapping };

Played HowIsIt(const NoteData& note) {
  if (note.segmentLane) return Played::BySliding;
  return note.duration > 0 && note.type != NoteDataType::Big_Tile ? Played::ByHolding : Played::ByTapping;
}

// A slide, a hold and a tap to be missed, as far as the song has them: those that bring a star first, and
// each so late that the shield for the one before has gone.
std::set<const NoteData*> ChooseFaults(const Cantrel::NoteList& notes) {
  constexpr float kApart = 9;  // seconds of the song; faster rounds need more than the shield's
  std::set<const NoteData*> faults;
  for (const Played how : {Played::BySliding, Played::ByHolding, Played::ByTapping}) {
    const NoteData* chosen = nullptr;
    for (const auto& note : notes) {
      const bool isFree = std::ranges::none_of(faults, [&](const NoteData* fault) {
        return std::abs(fault->timeAppearScaleApplied - note->timeAppearScaleApplied) < kApart;
      });
      const bool hasStar = note->noteEvent > 0 && note->noteEvent % 2 == 0;
      if (HowIsIt(*note) == how && isFree && (!chosen || hasStar)) chosen = note.get();
    }
    if (chosen) faults.insert(chosen);
  }
  return faults;
}

}  // namespace

// Every song plays itself through two rounds, but for some tiles that it misses under a shield: each costs
// one shield, and all stars come.
static void Programme(benchmark::State& state) {
  for (auto _ : state) {
    PlayedRun run;
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    if (size_t(state.range(0)) >= songs.size()) return state.SkipWithError("there is no such song");
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    const SongRow song = songs[size_t(state.range(0))];
    state.SetLabel(song->songName);
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist", .right = PlayRight::Makers});
    if (!run.app.runUntil(run.CanStart, 30)) return state.SkipWithError("it doesn't come");
    GamePlayCore& field = *GamePlayCore::Instance();
    auto& shield = static_cast<ShieldActivation&>(*field.shield);
    const std::set<const NoteData*> faults = ChooseFaults(field.noteDatas);
    const int shields = shield.BoostedShields = 3 * int(faults.size());
    shield.Setup();
    // What has reached the line already isn't played there.
    field.OnTile_Setup.Add([&](TileBase& tile) { tile.reachedSync = faults.contains(tile.noteData.get()); });
    field.SetAutoplay(true);
    if (!run.Start()) return state.SkipWithError("it doesn't start");
    std::string told, spentAt;
    int left = shields;
    for (const int stars : {3, 5}) {
      const int round = field.currentLoop;
      const auto isOver = [&] {
        if (shield.RemainingShields() < std::exchange(left, shield.RemainingShields()))
          spentAt += " " + ToText(field.elapsedTime() * field.CurrentScale(), 1);
        return field.isEnded || field.currentLoop > round || run.Scene()->IsEndLessPopupShowing();
      };
      const bool isPlayed = run.app.runUntil(isOver, 300) && !field.isEnded;
      const int spent = shields - shield.RemainingShields(), expected = (round + 1) * int(faults.size());
      if (!isPlayed || counter().star != stars || spent != expected) {
        told += "round " + std::to_string(round + 1) +
                (isPlayed ? "" : " is lost at " + ToText(field.elapsedTime())) + ": " +
                std::to_string(counter().star) + " stars, " + std::to_string(spent) + " shields for " +
                std::to_string(expected) + " faults, spent at" + spentAt + ". ";
      }
      if (!isPlayed) break;
      if (round > 0) continue;
      run.app.run(0.5);
      if (!run.app.tap("Play")) told += "There is no second round. ";
    }
    state.counters["faults"] = double(faults.size());
    if (!told.empty()) state.SkipWithError(told.c_str());
  }
}
BENCHMARK(Programme)->DenseRange(0, 61)->Iterations(1)->Unit(benchmark::kSecond);
