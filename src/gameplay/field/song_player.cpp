/*
 * Puts two ways of playing a song behind the SongPlayer interface: one drives the shared native
 * player, the other an audio source of the scene. PlaysSongsNatively tells which is wanted, and
 * the two Make functions build them; neither of these asks for that choice itself.
 */
#include "gameplay/field/song_player.h"

#include "audio/cantrel_native_audio.h"
#include "audio/native_player.h"
#include "audio/sp.h"
#include "config/abtest/abtest_controller.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"

namespace {

// Holds no state: each call looks up the player's single instance. Apart from IsReady, Sound,
// Pause and Close, the calls need that instance to exist.
class NativeSongPlayer : public SongPlayer {
 public:
  bool IsReady() const override { return SP::isReadyToPlay() && SP::duration() > 0; }
  double Length() const override { return Player()->GetClipLength(); }
  double Position() const override { return Player()->GetCurrentTimeInClip(); }
  bool IsSounding() const override { return Player()->IsPlay(); }
  void SetSpeed(float speed, bool changesPitch) override {
    Player()->SetChangePitch(changesPitch);
    Player()->SetPlayingSpeed(speed);
    SP::SetSlowdown(speed);
  }
  void SetVolume(float volume) override { Player()->SetVolume(volume); }
  void Seek(double seconds) override { Player()->Seek(float(seconds)); }
  void Play() override { Player()->SetPlayOrPause(true); }
  // At the end of the game the player may be gone before the run.
  void Pause() override {
    if (const auto player = Player()) player->SetPlayOrPause(false);
  }
  void Close() override {
    if (const auto player = Player()) player->CloseAudio();
  }
  std::shared_ptr<const SoundData> Sound() const override { return nativecpp::GetSound(); }

 private:
  static Ref<CantrelNativeAudio> Player() { return CantrelNativeAudio::Instance(); }
};

// Without a source the calls do nothing, and report zero length, zero position and no sound.
class SourceSongPlayer : public SongPlayer {
 public:
  SourceSongPlayer(Ref<AudioSource> source, const Ref<AudioClip>& clip) : source_(std::move(source)) {
    if (source_) source_->SetClip(clip);
  }
  bool IsReady() const override { return source_ && source_->clip() && source_->clip()->length() > 0; }
  double Length() const override { return IsReady() ? source_->clip()->length() : 0; }
  double Position() const override { return source_ ? source_->time() : 0; }
  bool IsSounding() const override { return source_ && source_->IsPlaying(); }
  void SetSpeed(float speed, bool changesPitch) override {
    if (!source_) return;
    source_->SetPitch(speed);
    // The faster sound keeps the song's pitch by way of a group that turns it back.
    AudioGroup* group = nullptr;
    // At speed 1.25 the source's pitch is 1.25 and the group's 0.8, which multiply to 1. At speed
    // 1, or when the pitch may change, the null group below takes the source out of an earlier
    // correction.
    if (speed != 1 && !changesPitch) {
      group = &GetAudioGroup("song");
      group->SetParameter("pitch", 1 / speed);
    }
    source_->SetGroup(group);
  }
  void SetVolume(float volume) override {
    if (source_) source_->SetVolume(volume);
  }
  void Seek(double seconds) override {
    if (source_) source_->SetTime(float(seconds));
  }
  void EndBefore(double seconds) override {
    if (source_) source_->EndBefore(seconds);
  }
  void Play() override {
    // A source that is already sounding is left alone, so repeated calls are harmless to its place
    // in the song.
    if (source_ && !source_->IsPlaying()) source_->Play();
  }
  void Pause() override {
    if (source_) source_->Pause();
  }
  void Close() override {}
  std::shared_ptr<const SoundData> Sound() const override {
    return IsReady() ? source_->clip()->sound() : nullptr;
  }

 private:
  Ref<AudioSource> source_;
};

}  // namespace

bool PlaysSongsNatively() {
  // The stored choice comes before all else: -1 means none was made, 0 picks the source, any other
  // value the native player. Without a choice, the remote setting must be on and the experiment's
  // option negative.
  const int chosen = preferences().GetInt("gm_use_superpowered", -1);  // by a developer
  if (chosen != -1) return chosen != 0;
  return GameConfigFirebase::useSuperpowered() &&
         AbtestController::Instance()->GetOptionAb(ABName::AB_USE_MIXER2) < 0;
}

std::unique_ptr<SongPlayer> MakeNativeSongPlayer() {
  return std::make_unique<NativeSongPlayer>();
}
std::unique_ptr<SongPlayer> MakeSourceSongPlayer(const Ref<AudioSource>& source, const Ref<AudioClip>& clip) {
  return std::make_unique<SourceSongPlayer>(source, clip);
}
