/*
 * Plays one clip on a main voice and one-shots on a growing pool of voices beside it. Volume and
 * speed are pushed to the voices when they change; a change in the group comes back through its
 * event into ApplySpeed. PlayDelayed starts the main voice, PlayOneShot takes a finished voice or
 * adds one. Between Pause and UnPause, paused_ marks that silent voices are only waiting, so
 * SetClip, PlayDelayed and Stop clear it.
 */
#include "engine/sound/source.h"

#include "engine/data/describe.h"
#include "engine/sound/output.h"

DESCRIBE(engine::AudioSource) {
  property("clip", &AudioSource::clip, &AudioSource::SetClip);
  property("volume", &AudioSource::volume, &AudioSource::SetVolume);
  property("pitch", &AudioSource::pitch, &AudioSource::SetPitch);
  property("loop", &AudioSource::loop, &AudioSource::SetLoop);
  property("group", &AudioSource::GroupName, &AudioSource::SetGroupName);
  property("fadeOut", &AudioSource::fadeOut, &AudioSource::SetFadeOut);
  field("playOnAwake", &AudioSource::playOnAwake);
  method("Play", &AudioSource::Play);
  method("Stop", &AudioSource::Stop);
}

namespace engine {

AudioSource::AudioSource() : voice_(mixer()) {
  AddOneShot();
}

// In recordings. Music is called by who plays it, too.
std::string AudioSource::NameOf(const AudioClip& clip) const {
  return clip.path.empty() ? object().name() + ": " + clip.name : clip.path;
}

// The reference holds only until the next call, since the vector may move its elements.
AudioSource::OneShot& AudioSource::AddOneShot() {
  return oneShots_.emplace_back(OneShot{std::make_unique<Voice>(mixer())});
}

void AudioSource::SetClip(Ref<AudioClip> clip) {
  if (clip.SameAs(clip_)) return;
  clip_ = std::move(clip);
  voice_.SetSound(clip_ ? clip_->sound() : nullptr);
  paused_ = false;
}

void AudioSource::SetVolume(float volume) {
  volume_ = volume;
  voice_.SetVolume(volume);
  // A one-shot of scale 0.5 at source volume 0.8 gets 0.4.
  for (OneShot& shot : oneShots_) shot.voice->SetVolume(volume * shot.scale);
}

void AudioSource::SetPitch(float pitch) {
  pitch_ = pitch;
  ApplySpeed();
}

void AudioSource::ApplySpeed() {
  const float turn = group_ ? group_->pitch() : 1;
  voice_.SetSpeed(pitch_, turn);
  for (OneShot& shot : oneShots_) shot.voice->SetSpeed(pitch_, turn);
}

void AudioSource::SetGroup(AudioGroup* group) {
  // The old group has to let go before group_ changes, or it would go on calling ApplySpeed.
  if (group_) group_->onChanged.Remove(groupChanged_);
  group_ = group;
  if (group) groupChanged_ = group->onChanged.Add(this, &AudioSource::ApplySpeed);
  ApplySpeed();
}

std::string AudioSource::GroupName() const {
  return group_ ? group_->name() : std::string();
}
void AudioSource::SetGroupName(const std::string& name) {
  SetGroup(name.empty() ? nullptr : &GetAudioGroup(name));
}

void AudioSource::PlayDelayed(float seconds) {
  if (!IsActing() || !clip_) return;
  if (voice_.IsPlaying() || voice_.IsAtEnd()) voice_.Seek(0);
  // The clip may have got other samples since.
  if (voice_.sound() != clip_->sound()) {
    // Read before the swap, so that the new samples go on at the same second.
    const double place = voice_.Position();
    voice_.SetSound(clip_->sound());
    voice_.Seek(place);
  }
  paused_ = false;
  voice_.SetName(NameOf(*clip_));
  voice_.Play(seconds);
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  paused_ = true;
  voice_.Pause();
  for (OneShot& shot : oneShots_) shot.voice->Pause();
}

void AudioSource::UnPause() {
  // The flag is cleared even when the source isn't acting, so a later UnPause does nothing.
  if (!std::exchange(paused_, false) || !IsActing()) return;
  voice_.Play();
  for (OneShot& shot : oneShots_) shot.voice->Play();
}

void AudioSource::Stop() {
  voice_.Pause();
  voice_.Seek(0);
  // The main voice keeps its sound for the next Play; one-shots give theirs up.
  for (OneShot& shot : oneShots_) shot.voice->SetSound(nullptr);
  paused_ = false;
}

void AudioSource::PlayOneShot(const Ref<AudioClip>& clip, float volumeScale) {
  if (!IsActing() || !clip) return;
  // One that is over sounds again.
  OneShot* over = nullptr;
  for (OneShot& shot : oneShots_) {
    // Paused one-shots don't count as playing either, and reusing one would lose what UnPause has
    // to bring back. So while paused, a voice is added instead.
    if (paused_ || shot.voice->IsPlaying()) continue;
    shot.voice->SetSound(nullptr);
    over = &shot;
  }
  OneShot& shot = over ? *over : AddOneShot();
  shot.scale = volumeScale;
  shot.voice->SetSound(clip->sound());
  shot.voice->SetName(NameOf(*clip));
  shot.voice->SetVolume(volume_ * volumeScale);
  shot.voice->SetSpeed(pitch_, group_ ? group_->pitch() : 1);
  shot.voice->Play();
}

bool AudioSource::IsPlaying() const {
  return voice_.IsPlaying() || std::any_of(oneShots_.begin(), oneShots_.end(),
                                           [](const OneShot& shot) { return shot.voice->IsPlaying(); });
}

void AudioSource::OnEnabled() {
  if (playOnAwake) Play();
}

void AudioSource::OnDisabled() {
  Stop();
}

void AudioSource::OnLateFrame() {
  // A clip that is gone falls silent.
  if (!clip_ && voice_.sound()) voice_.SetSound(nullptr);
}

// Each step goes through SetVolume, so running one-shots fade along, each at its own scale.
Tween TweenVolume(AudioSource& source, float to, float seconds) {
  return TweenValue(
      source, [&source] { return Vec4{source.volume()}; },
      [&source](Vec4 value) { source.SetVolume(value.x); }, {to}, seconds);
}

}  // namespace engine
