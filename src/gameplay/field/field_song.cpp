#include "audio/output_delay.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"

// Song and field, held together: the song stands where the field's time says, ahead by the delay of the
// output.

namespace {
constexpr double kTrueEnough = 0.003;  // seconds between song and field that nobody feels
constexpr double kCatchUpTime = 1;     // in which a small difference goes
constexpr double kFastestChange = 0.01;
constexpr double kMostLag = 0.012;  // seconds that the field may be late while its steps even out
}  // namespace

double GamePlayCore::SongTime(double fieldTime) const {
  return (fieldTime + delaySync_) * currentScale_ + windowStart_;
}

// Where the field would be now if its steps weren't evened out.
double GamePlayCore::TrueFieldTime() const {
  return fieldTime_ + Time().SmoothLag() - ahead_;
}

// A press comes after the field has climbed for the last frame and before it climbs for this one.
double GamePlayCore::FieldTimeAtPress(double age) const {
  return TrueFieldTime() + Time().SmoothDeltaTime() - age * Time().Scale();
}

// Even steps make up for a hitch within several frames; until then tiles would cross the line late. So the
// field leaps to where the song is, and what the steps bring after that is taken off again.
float GamePlayCore::CatchUp() {
  const double lag = Time().SmoothLag(), before = ahead_;
  if (lag - ahead_ > kMostLag) ahead_ = lag;
  ahead_ = std::clamp(ahead_, 0.0, std::max(lag, 0.0));
  return float(ahead_ - before);
}

void GamePlayCore::SetSongSpeed() {
  if (Time().Scale() > 0) timeScale_ = Time().Scale();
  song_->SetSpeed(currentScale_ * timeScale_, setup_.isChangePitch);
}

void GamePlayCore::PrepareSong() {
  delaySync_ = playsWindow_ ? 0 : GetOutputDelay().seconds;
  song_->Pause();
  SetSongSpeed();
  song_->SetVolume(0);
}

void GamePlayCore::StartSongWhenDue() {
  if (playAudioPoint > fieldTime_) return;
  const bool goesOn = playAudioPoint > songStart_;
  playAudioPoint = kNever;
  const double place = SongTime(TrueFieldTime());
  song_->Seek(place);
  song_->SetVolume(isInSpectatorMode() && !spectator->WatchedScore() ? 0 : 1);
  song_->Play();
  goesOn ? OnAudioSeek(float(place)) : OnAudioStart(noteDatas.front()->timeAppearScaleApplied);
}

// After a pause. Whatever moved the field meanwhile, the song follows as soon as it climbs.
void GamePlayCore::SyncSong() {
  ReadFieldHeight();
  ahead_ = Time().SmoothLag();
  if (!std::exchange(needSyncAudio, false)) return;
  accumulatedDeltaTimeCurrentLoop = std::max(fieldTime_, 0.0);
  playAudioPoint = std::max(fieldTime_, songStart_);
}

// The step of field time in this frame. The sound card has a clock of its own: while the song sounds, the
// field runs a little faster or slower until both agree.
float GamePlayCore::StepWithSong() {
  if (Time().Scale() != timeScale_) SetSongSpeed();
  const float step = deltaTime + CatchUp();
  if (playAudioPoint != kNever || !song_->IsSounding()) return step;
  const double heard = (song_->Position() - windowStart_) / currentScale_ - delaySync_;
  const double behind = heard - (TrueFieldTime() + step);
  if (std::abs(behind) < kTrueEnough) return step;
  return step + deltaTime * float(std::clamp(behind / kCatchUpTime, -kFastestChange, kFastestChange));
}

double GamePlayCore::GetAudioTime() const {
  return song_ ? song_->Position() / currentScale_ : 0;
}

void GamePlayCore::SetAudioTime(double songTime) {
  song_->Seek(songTime);
  OnAudioSeek(float(songTime));
}

void GamePlayCore::SetAudioVolume(float volume) {
  if (song_) song_->SetVolume(volume);
}
