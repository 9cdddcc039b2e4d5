/*
 * Measures how far a listener gets through a song and reports it to the log service as events.
 * NewSession makes the session that the manager then follows, and each OnFrame moves that
 * session's furthest position on and tells a threshold when it is due. Start, pause, resume and
 * end are told when a caller asks for them.
 */
#include "content/playback.h"

#include "content/qrd_sdk.h"
#include "engine/data/random.h"

namespace Music::QRD::Playback {
namespace {

constexpr int kListened[] = {15, 30, 50};  // seconds

void TellSession(const Session& session, std::string_view what, Orvane::Utils::Param why) {
  QRDSDK::Instance()->GetLogService().SendEvent_Session(session, what, std::move(why));
}

}  // namespace

// The length is read from the members, since the parameters have been moved from by then. That
// relies on both players being declared before _length.
Session::Session(std::string qrdId, std::string contentUrl, std::string songName, Ref<AudioSource> source,
                 std::shared_ptr<ISuperPowered> player, float startSeconds)
    : _guid(NewGuid()),
      _qrdId(std::move(qrdId)),
      _contentUrl(std::move(contentUrl)),
      _songName(std::move(songName)),
      _audioSource(std::move(source)),
      _superPowered(std::move(player)),
      _startOffset(int(startSeconds * 1000)),
      _length(_audioSource && _audioSource->clip() ? _audioSource->clip()->length()
              : _superPowered                      ? _superPowered->clipLength()
                                                   : 0) {}

bool Session::IsPlaying() const {
  return _audioSource ? _audioSource->IsPlaying() : _superPowered && _superPowered->isPlaying();
}
// Keeps the maximum, so seeking back never lowers it. IsPlaying also proves that the player read
// here exists.
float Session::UpdatePlaybackPosition() {
  if (IsPlaying())
    _playbackPosition =
        std::max(_playbackPosition, _audioSource ? _audioSource->time() : _superPowered->time());
  return _playbackPosition;
}

void Session::StartSession(const std::string& startType) {
  UpdatePlaybackPosition();
  TellSession(*this, "start", {"start_type", startType});
}
void Session::EndSession(const std::string& reason) const {
  TellSession(*this, "end", {"end_reason", reason});
}
void Session::PauseSession(const std::string& reason) const {
  TellSession(*this, "pause", {"pause_reason", reason});
}
void Session::ResumeSession(const std::string& reason) const {
  TellSession(*this, "resume", {"resume_reason", reason});
}
void Session::Thredshold_Hit(int milliseconds) const {
  TellSession(*this, "threshold_hit", {"threshold_level", milliseconds});
}

std::shared_ptr<Session> SessionManager::NewSession(std::string qrdId, std::string contentUrl,
                                                    std::string songName, Ref<AudioSource> source,
                                                    std::shared_ptr<ISuperPowered> player,
                                                    float startSeconds) {
  // The manager drops its share of the previous session, which lives on only while a caller holds
  // it.
  _session = std::make_shared<Session>(std::move(qrdId), std::move(contentUrl), std::move(songName),
                                       std::move(source), std::move(player), startSeconds);
  _startTime = startSeconds;
  _lastTime = 0;
  return _session;
}

void SessionManager::OnFrame() {
  if (!_session || !_session->IsPlaying()) return;
  const float position = _session->UpdatePlaybackPosition();
  // Goes on once per second of progress and tells at most one threshold each time. After a start
  // at 40 seconds, the first is due at 55 and is sent as 15000.
  if (position - _lastTime < 1) return;
  _lastTime = position;
  int& told = _session->ThresholdIndex;
  if (told < int(std::size(kListened)) && int(position - _startTime) >= kListened[told])
    _session->Thredshold_Hit(kListened[told++] * 1000);
}

}  // namespace Music::QRD::Playback
