/*
 * Picks what the player could still reach from the present score and draws it on the card, or
 * hides the card. The public Show searches through FindGoal and NextOfSong, where an empty Goal
 * means nothing was found; the private Show only fills in texts and badge, so the samples use it
 * without a search.
 */
#include "gameplay/scene/next_rank_card.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"
#include "rankings/songs/level_ranking_service.h"
#include "rankings/tournaments/tournament.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/multiplier_system.h"
#include "session/own_best.h"

DESCRIBE(NextRankCard) {
  field("milestone", &NextRankCard::milestone).Required();
  field("missing", &NextRankCard::missing).Required();
  field("place", &NextRankCard::place).Required();
  field("badge", &NextRankCard::badge).Required();
  field("badges", &NextRankCard::badges).Required();
  field("ownBest", &NextRankCard::ownBest).Required();
  method("ShowSample", &NextRankCard::ShowSample);
  method("ShowSampleBest", &NextRankCard::ShowSampleBest);
}

// Who stands above the player on the song's board, else a friend.
NextRankCard::Goal NextRankCard::NextOfSong(const ConfigSongDataItem* song, int score) {
  if (!song || GlobalService::Instance()->playmode != GAME_PLAY_MODE::NORMAL ||
      !LevelRankingService::IsOpen())
    return {};
  constexpr int kSeen = 200;  // places
  const LevelRankingService& boards = *LevelRankingService::Instance();
  const SongRankingGlobal* const board = boards.KnownBoard(LevelRankingService::BoardOf(*song));
  // Rows count from 0 and places from 1: for a player at place 5 the row above is 3, shown as
  // place 4. Testing for more than 1 first keeps the subtraction from wrapping below zero.
  const size_t above =
      board && board->index_me > 1 && board->index_me < kSeen ? size_t(board->index_me) - 2 : kSeen;
  // A row of 1000 points counts up to a score of 799, with 201 missing; from 800 on the friends
  // are searched instead.
  if (board && above < board->data.size() && board->data[above].score * 0.8 > score)
    return {board->data[above].score - score, int(above) + 1};
  Goal next;
  int place = 0;
  const bool usesMultiplier = MultiplierSystem::IsUsingMultiplier();
  for (const InfoPlayerInSong& one : boards.infoAllSong().GetListPlayerBySongId(song->GetCorrectSongId())) {
    const int its = ShownScore(one, usesMultiplier);
    ++place;
    // At 500 points, friends with 501 to 1000 qualify. The loop runs on, so the last match wins,
    // and the place counts those passed over too.
    if (its > score && its * 0.5 <= score) next = {its - score, place};
  }
  return next;
}

// The next place in the tournament, else the player's best; beyond that, who is the next to be passed.
NextRankCard::Goal NextRankCard::FindGoal(const ConfigSongDataItem* song, int score) {
  if (const int place = tournament().PlaceToPass(score); place > 0)
    return {tournament().ranks[size_t(place) - 1].score - score, place};
  const auto best = OwnBestOfPlay();
  // With bests of 900 and 1200 and a score of 1000, 200 are missing. Place stays 0, which the
  // drawing takes as the sign for the own best.
  const int toBest = best ? std::max(best->score, best->scoreMult) - score : 0;
  return toBest > 0 ? Goal{toBest} : NextOfSong(song, score);
}

void NextRankCard::Show(const ConfigSongDataItem* song) {
  const Goal goal = ABTestManager::Instance()->ABTestNextEvolution().isUsingReviveScreen
                        ? FindGoal(song, counter().score)
                        : Goal();
  object().SetActive(goal.missing > 0);
  if (goal.missing > 0) Show(goal);
}

void NextRankCard::Show(const Goal& goal) {
  milestone->text = Localization::Get(goal.place > 0 ? "ToNextRank" : "ToNextHighscore");
  missing->text = std::to_string(goal.missing);
  place->text = goal.place > 0 ? std::to_string(goal.place) : "";
  // ClassOf is the index here, so the sprites must be listed in the order of the classes; at()
  // throws if one is lacking.
  badge->sprite = goal.place > 0 ? badges.at(size_t(Tournament::ClassOf(goal.place))) : ownBest;
  // Set in both cases, since the same badge is reused and would otherwise stay gold.
  badge->colour = goal.place > 0 ? Colour() : *ParseColour("gold");
}

void NextRankCard::ShowSample() {
  object().SetActive(true);
  Show(Goal{12345, 124});
}
void NextRankCard::ShowSampleBest() {
  Show(Goal{7});
}
