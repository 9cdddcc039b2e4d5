#include "audio/output_delay.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"

// Song and field, held together: the song stands where the field's time says, ahead by the delay of the
// output.

namespace {
constexpr double kTrueEnough = 0.003;  // seconds between song and field that nobody feels
constexpr double kCatchUpTime = 1;     // in which a small difference goes
constexpr double kFastestChange = 0.01;
constexpr double kSilence = 0.05;      // seconds that a song's sound has before its first note
constexpr double kBeforeNote = 0.005;  // in which a song fades in that starts with a touch
constexpr double kFeltAsOne = 0.06;    // a longer delay of the output would be seen as a field that hangs
constexpr double kNearLine = 0.02;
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

// A frame always comes late: begun in this silence, the first note is whole.
double GamePlayCore::SilenceBeforeSong() const {
  return std::min(kSilence, double(noteDatas.front()->timeAppearScaleApplied) + windowStart_) / currentScale_;
}

void GamePlayCore::StartSongWhenDue() {
  if (playAudioPoint <= fieldTime_) PlaySongFrom(SongTime(TrueFieldTime()));
}

// A note that a touch starts is heard at once and whole. The field waits until it is heard.
void GamePlayCore::StartSongWith(const TileBase& touched) {
  const double note = touched.noteData->timeAppearScaleApplied;
  const bool isOnLine = std::abs(note / currentScale_ - fieldTime_) < kNearLine;
  if (playAudioPoint > fieldTime_ || !isOnLine || delaySync_ > kFeltAsOne) return;
  PlaySongFrom(std::max(0.0, note + windowStart_ - kBeforeNote));
  // The step of this frame was over before the touch.
  waitsForSong_ = Time().SmoothDeltaTime() + delaySync_ + float(kBeforeNote / currentScale_);
}

void GamePlayCore::PlaySongFrom(double place) {
  const bool goesOn = playAudioPoint > songStart_;
  playAudioPoint = kNever;
  song_->Seek(place);
  // The field will stand still on the lesson's first note, which sounds when it is touched.
  if (IsInTutorial() && PlayerDataService::Instance()->Tutorial2Step() == 0)
    song_->EndBefore(noteDatas.front()->timeAppearScaleApplied + windowStart_);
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
