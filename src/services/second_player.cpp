#include "services/second_player.h"

#include "engine/app/app.h"
#include "engine/sound/output.h"
#include "engine/sound/song_voice.h"

namespace {

// A computer has no such library: the game's own voice for songs does its work.
struct SecondPlayerOfRun {
  engine::SongVoice song{engine::mixer()};
  float volume = 1;
  SecondPlayer player;

  SecondPlayerOfRun() {
    player.SuperpoweredExample = [](int, int) {};
    player.onSettingMusicPlayer = [this](const std::string& path, int, int) { song.Open(path); };
    player.onPlayPause = [this](bool play) { play ? song.Play() : song.Pause(); };
    player.onSetChangePitch = [this](bool onNoChange) { song.SetKeepsPitch(onNoChange); };
    player.onChangePitch = [this](float pitch) { song.SetSpeed(pitch); };
    player.onSeek = [this](float seek) { song.Seek(seek / 1000.0); };
    player.onPlayAtPosition = [this](int64_t location, float volume, float pitch) {
      song.Seek(double(location) / 1000);
      player.onChangeVolumeAndPitch(volume, pitch);
      song.Play();
    };
    player.onChangeVolume = [this](float value) { song.SetVolume(volume = value); };
    player.onChangeVolumeAndPitch = [this](float volume, float pitch) {
      player.onChangeVolume(volume);
      song.SetSpeed(pitch);
    };
    player.onIsPlay = [this] { return song.IsPlaying(); };
    player.onClipLength = [this] { return int(song.Length() * 1000); };
    player.onCurrentTimeInClip = [this] { return float(song.Position() * 1000); };
    player.onGetCurrentVolume = [this] { return volume; };
    player.onReleaseData = [this] { song.Close(); };
  }
};

}  // namespace

SecondPlayer& secondPlayer() {
  return engine::PerRun<SecondPlayerOfRun>().player;
}
