// What the result's two buttons do while songs to play next stand below it.

#include "ads/ad_helper.h"
#include "audio/play_song_preview_manager.h"
#include "discovery/packs/sotd_offer.h"
#include "playerdata/player_data_service.h"
#include "results/suggestions/result_suggest_song.h"
#include "session/global_service.h"
#include "session/song_lock.h"

// The next button's advert mark follows NextSong, so it changes with a highlight. Without a next
// song the mark is off.
ResultButtons ResultSuggestSong::Buttons() const {
  const Song next = NextSong();
  const bool isNextHeard = PlaySongPreviewManager::LightsCards();
  return {.replay = {isNextHeard ? "ReplayBesideLit" : "Replay", isReplayForVideo_},
          .next = {isNextHeard ? "PlayLitSong" : "NextSong", next && OpensWithVideo(*next)},
          .isNextLit = isAfterFirstSong || isPlayedWell_};
}

// ---- The same song

// One that was tried before the player had it.
bool ResultSuggestSong::IsReplayForVideo() {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  // A record of play together with a closed lock is what makes a replay cost a video. Song packs
  // are left out.
  return song && !song->IsSongPack() && PlayerDataService::Instance()->GetSongData(song.get()) &&
         !checkSongUnlock(*song);
}

void ResultSuggestSong::OnReplay() {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return OnNext();
  // Asked afresh instead of reading isReplayForVideo_, which may date from before a purchase.
  if (!IsReplayForVideo()) return plays(SameSongAgain());
  AdHelper::Instance()->WatchRewardAdsToPlayEndless(song->id, "ResultScene", "play_endless_result");
}

void ResultSuggestSong::OnReplayWon(Message& message) {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  // A reward for another song, or a message without an id, is ignored.
  if (!song || message.data.Or(0) != song->id) return;
  const auto record = PlayerDataService::Instance()->GetSongData(song.get());
  // A record already marked as a reward keeps its data; the replay starts either way.
  if (record && !record->IsAdReward()) {
    record->isWatchRewarded = true;
    record->unlockMethod = UNLOCK_METHOD::REWARD_AD;
  }
  plays(SameSongAgain());
}

// ---- The next one

bool ResultSuggestSong::OpensWithVideo(const ConfigSongDataItem& song) {
  return song.levelUnlock < 0 && !checkSongUnlock(song);
}

void ResultSuggestSong::OnNext() {
  // Does nothing if the songs are chosen. If they are still loading afterwards, there is no next
  // song and the press has no effect.
  StartInit();
  const Song next = NextSong();
  if (!next) return;
  if (!OpensWithVideo(*next)) return Play(next, PlayRight::None);
  AdHelper::Instance()->UnlockSongsWithVideo(next, "SongListUnlockSongWithVideo", "next_btn");
}

void ResultSuggestSong::OnSongUnlocked(Message& message) {
  // Comes before the early return, so it happens for every unlocking by video.
  Orvane::SOTDOffer::Take();
  if (AdHelper::Instance()->isWatchAdSOTD) return;
  const Song song = GetSongById(message.data.Or(0));
  // An id that isn't in the list falls back to the first song.
  if (song || firstSong) Play(song ? song : firstSong, PlayRight::Video);
}

void ResultSuggestSong::Play(const Song& song, PlayRight right) {
  plays({.song = song, .themes = song->ActionPhase, .from = "next_btn", .right = right});
}
