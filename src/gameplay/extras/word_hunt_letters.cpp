/*
 * Times the letters of a word hunt within a song and records those found. SetLettersToCollect
 * fills the lists at the first start of a game. OnLetterShown then notes each letter as it
 * appears, and WordHuntManager_OnCollected looks it up there once it is found. Both move
 * timeToSpawnLetter, the song time from which the next letter is due.
 */
#include "gameplay/extras/word_hunt_letters.h"

#include "analytics/song_starts.h"
#include "analytics/word_hunt_events.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"

DESCRIBE(WordHuntLetters) {
  field("collected", &WordHuntLetters::collected);
  field("timeToSpawn1stLetter", &WordHuntLetters::timeToSpawn1stLetter);
  field("timeToSpawnLetterCheckPoint", &WordHuntLetters::timeToSpawnLetterCheckPoint);
}

namespace {
// The total has to exceed this, so letters begin with a total of 3.
constexpr int kSongsBefore = 2;
constexpr float intervalUntilNextLetter = 30, intervalUntilRespawn = 10;
}  // namespace

void WordHuntLetters::OnFirstFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  if (!field) return;
  field->OnGameFirstStart.Add(this, &WordHuntLetters::SetLettersToCollect);
  field->OnGameStart.Add(this, [this](int) {
    // A time set by a start at a checkpoint is kept, so it stands whichever of the two signals
    // comes first.
    if (timeToSpawnLetter != timeToSpawnLetterCheckPoint) timeToSpawnLetter = timeToSpawn1stLetter;
  });
  TileStart::onStartInCheckPoint().Add(this,
                                       [this](int, int) { timeToSpawnLetter = timeToSpawnLetterCheckPoint; });
  if (ProfileWordHunt* const hunt = AskedByProfile().wordHunt())
    hunt->Collected().Add(this, &WordHuntLetters::WordHuntManager_OnCollected);
}

bool WordHuntLetters::HasBegun() {
  return SongStarts::Total(false) > kSongsBefore;
}

bool WordHuntLetters::isWordHuntGame() {
  return AskedByProfile().wordHunt() && ABTestManager::Instance()->ABTestWordHunt().enabled &&
         GlobalService::Instance()->Rules().hasSurprises && HasBegun();
}

void WordHuntLetters::SetLettersToCollect() {
  // Cleared before the early return, so that a play without a hunt doesn't carry on with the
  // letters of the last one.
  letterCollected = letterShown = 0;
  letters.clear();
  letterShownInfos.clear();
  if (!isWordHuntGame() || !whoPlays().IsGrownUp()) return;
  // isWordHuntGame has just found a hunt, so the pointer isn't tested again.
  const ProfileWordHunt& hunt = *AskedByProfile().wordHunt();
  std::tie(lettersIndexInWord, letters) = hunt.GetLettersToCollect();
  FullWord = hunt.Word();
}

const WordHuntLetters::LetterShownInfo* WordHuntLetters::GetLetterShownInfo(const std::string& letter) const {
  // Searched from the end because a missed letter can be shown again. The pointer leads into
  // letterShownInfos and may dangle after the next OnLetterShown.
  const auto last = std::find_if(letterShownInfos.rbegin(), letterShownInfos.rend(),
                                 [&](const auto& shown) { return shown.letter == letter; });
  return last == letterShownInfos.rend() ? nullptr : &*last;
}

void WordHuntLetters::WordHuntManager_OnCollected(const std::vector<std::string>& hunted) {
  PlayerDataModel& profile = Profile();
  profile.huntedLetters = hunted;
  profile.NeedSave();
  ++letterCollected;
  // OnLetterShown had already added 10 seconds; this makes it 30 from the appearance. A letter
  // shown at 20 sets 30, and finding it moves that to 50.
  timeToSpawnLetter += intervalUntilNextLetter - intervalUntilRespawn;
  // The letter just found is taken to be the last of the list. One that this play hasn't shown is
  // saved and counted, but not logged.
  const LetterShownInfo* const shown = hunted.empty() ? nullptr : GetLetterShownInfo(hunted.back());
  if (!shown) return;
  // The index counts from 0, the logged number from 1.
  WordHuntEventTracking::LogWordHuntLetterCollected(shown->index + 1, FullWord, profile.countCycleWordHunt,
                                                    shown->position == WordPosEnum::CENTER ? "in" : "out",
                                                    shown->timeAppear);
}

void WordHuntLetters::OnLetterShown(const LetterShownInfo& shown) {
  letterShownInfos.push_back(shown);
  timeToSpawnLetter = shown.timeAppear + intervalUntilRespawn;
}

void WordHuntLetters::TileWord_OnHit(Vec3 place) {
  if (collected) {
    collected->object().SetPosition(place);
    collected->Play();
  }
  if (ProfileWordHunt* const hunt = AskedByProfile().wordHunt()) hunt->ShowNotification();
}
