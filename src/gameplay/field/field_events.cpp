/*
 * Adds up the time of a play and passes it, with the hits and the song, to analytics.
 * CountPlayTime runs on frames outside the tutorial and reports once when a play has lasted long
 * enough. BeginSession opens the session that TellStart and the thresholds use later; both test
 * for null, since without a song row none is opened.
 */
#include "analytics/analytics_context.h"
#include "analytics/analytics_helper.h"
#include "charts/cantrel_gameplay_data.h"
#include "engine/data/text.h"
#include "gameplay/field/game_play_core.h"
#include "session/counter.h"
#include "session/global_service.h"

// What the field tells of a play to those who count.

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::ParamValue;

// Both values are worked out when asked for, so they follow the play. Without a field the progress
// is empty, not 0.
[[maybe_unused]] static const bool fieldEventsRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  analyticsContext().playTime = [] { return counter().time_played; };
  analyticsContext().progress = [] {
    const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
    return field ? ParamValue(field->PercentHit()) : ParamValue();
  };
});

// 30 hits in a chart of 120 notes give 25; an empty chart gives 0 instead of a division by zero.
float GamePlayCore::PercentHit() const {
  return noteDatas.empty() ? 0 : float(counter().tile_hit) / float(noteDatas.size()) * 100;
}

void GamePlayCore::BeginSession(const SongRow& row) {
  isEngaged_ = false;
  if (!row) return;
  // The session may ask later, when the field or its song is gone; the position is then 0.
  const auto position = [self = Ref(this)] { return self && self->song_ ? self->song_->Position() : 0; };
  session = std::make_shared<Session>("", row->urlNoteData, row->NameForEvents(), position, windowStart_,
                                      playsWindow_ ? windowEnd_ : float(song_->Length()));
  GlobalService::Instance()->SetCurrentSessionSongPlay(session);
  const auto isNoNumber = [](const std::string& piece) { return !ParseNumber(piece); };
  // One piece that is no number is enough: "10;x;30" is logged, and the play begins all the same.
  if (!setup_.trackDuration.empty() && std::ranges::any_of(Split(setup_.trackDuration, ';'), isNoNumber))
    AnalyticsHelper::Instance().LogDevError("trackDuration:" + setup_.trackDuration + ":" +
                                            row->NameForEvents());
  AnalyticsHelper::Instance().LogSongStart(row, GlobalService::Instance()->Rules().reportedAs);
}

void GamePlayCore::CountPlayTime() {
  constexpr int kEngaged[] = {15};  // seconds after which the player means it
  counter().time_played += deltaTime;
  CantrelGameplayData::Instance()->timeInGamePlay += deltaTime;  // over several plays
  // The exchange is reached only after the time is, so the flag stays false until then and the
  // report is sent once until BeginSession clears it.
  if (counter().time_played >= kEngaged[0] && !std::exchange(isEngaged_, true)) {
    const bool isBattle = GlobalService::Instance()->playmode != GAME_PLAY_MODE::NORMAL;
    AnalyticsHelper::Instance().Log_Me_Start(GlobalService::Instance()->CurrentSongPlay(),
                                             isBattle ? "battle_mode" : "normal");
  }
  if (session) session->CountThresholds(kEngaged);
}

void GamePlayCore::TellStart(const char* startType) {
  if (session) AnalyticsTrackingPlayback::Log_Session_Start(*session, startType);
}

void GamePlayCore::TellEndless(const char* answer) {
  AnalyticsHelper::Instance().LogSongEndlessMode(GlobalService::Instance()->CurrentSongPlay(), answer,
                                                 "normal");
}
