#pragma once

#include "engine/sound/source.h"
#include "game.h"

// How long somebody listens to a song.

namespace Music::QRD {

// The game's own player of songs, as far as a session needs it.
class ISuperPowered {
 public:
  virtual ~ISuperPowered() = default;
  virtual float clipLength() const = 0;
  virtual bool isPlaying() const = 0;
  virtual float time() const = 0;
};

namespace Playback {

class Session {
 public:
  // One of the two players, or none.
  Session(std::string qrdId, std::string contentUrl, std::string songName, Ref<AudioSource> source,
          std::shared_ptr<ISuperPowered> player, float startSeconds);

  const std::string& Guid() const { return _guid; }
  const std::string& QrdId() const { return _qrdId; }
  const std::string& ContentUrl() const { return _contentUrl; }
  const std::string& SongName() const { return _songName; }
  int PlaybackOffset() const { return _startOffset; }                     // milliseconds
  int PlaybackPosition() const { return int(_playbackPosition * 1000); }  // the furthest so far
  float AudioLength() const { return _length; }
  bool IsPlaying() const;

  void StartSession(const std::string& startType);
  void EndSession(const std::string& reason) const;
  void PauseSession(const std::string& reason) const;
  void ResumeSession(const std::string& reason) const;
  void Thredshold_Hit(int milliseconds) const;
  float UpdatePlaybackPosition();

  int ThresholdIndex = 0;  // how many were told

 private:
  std::string _guid, _qrdId, _contentUrl, _songName;
  Ref<AudioSource> _audioSource;
  std::shared_ptr<ISuperPowered> _superPowered;
  int _startOffset;
  float _length, _playbackPosition = 0;
};

// Tells when 15, 30 and 50 seconds have been heard.
class SessionManager : public Component {
 public:
  std::shared_ptr<Session> NewSession(std::string qrdId, std::string contentUrl, std::string songName,
                                      Ref<AudioSource> source, std::shared_ptr<ISuperPowered> player,
                                      float startSeconds);
  void OnFrame() override;

 private:
  std::shared_ptr<Session> _session;
  float _startTime = 0, _lastTime = 0;
};

}  // namespace Playback
}  // namespace Music::QRD
