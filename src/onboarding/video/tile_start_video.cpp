/*
 * Fills a start tile with the name and singer of the current song, and brings in a tutorial clip a
 * second later. The tile puts the clip's object to sleep on its first frame; when the timer ends
 * it wakes the object and hands it the number from the feature config, by which the clip picks its
 * animation.
 */
#include "onboarding/video/tile_start_video.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/feature_config.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "engine/time/tween.h"
#include "navigation/service_holder.h"
#include "session/global_service.h"

DESCRIBE(NewVideoTutorial) {
  using Video = NewVideoTutorial;
  field("_animator", &Video::_animator).Required();
  field("_startBtn", &Video::_startBtn);
  field("_musicTextClip", &Video::_musicTextClip);
  field("_musicNoTextClip", &Video::_musicNoTextClip);
  method("PopupStartBtn", &Video::PopupStartBtn);
  method("PlayTextAudioClip", &Video::PlayTextAudioClip);
  method("PlayNoTextAudioClip", &Video::PlayNoTextAudioClip);
}
DESCRIBE(TileStartVideo) {
  base<TileStart>();
  field("_startBtns", &TileStartVideo::_startBtns);
  field("_songName", &TileStartVideo::_songName).Required();
  field("_authorName", &TileStartVideo::_authorName).Required();
  field("video", &TileStartVideo::video).Required();
  method("ShowSample", &TileStartVideo::ShowSample);
}
DESCRIBE(NewTutorialController) {
  field("_tutorialVideo", &NewTutorialController::_tutorialVideo).Required();
  field("_tutorialStartNote", &NewTutorialController::_tutorialStartNote).Required();
}

// ---- The clip

void NewVideoTutorial::Play(int clip) {
  constexpr const char *VIDEO_ANIM_1 = "videoAnim", *VIDEO_ANIM_2 = "videoAnim_v2";
  // Any other number means that no clip is wanted, and the object goes to sleep.
  if (clip != 1 && clip != 2) return object().SetActive(false);
  _animator->Play(clip == 1 ? VIDEO_ANIM_1 : VIDEO_ANIM_2);
}

void NewVideoTutorial::PopupStartBtn() {
  // The flag is raised by the first call even if there is no button, and later calls do nothing,
  // so the bounce does not start over. The button has to begin at a scale other than 1 for it to
  // be seen.
  if (std::exchange(_isPopupStartBtn, true) || !_startBtn) return;
  TweenScale(*_startBtn, 1, 0.5f).SetEase(Ease::OutBounce);
}

void NewVideoTutorial::PlayMusic(const Ref<AudioClip>& clip) {
  // One source is used again and again, so a new clip takes the place of the last one and does not
  // sound over it.
  AudioSource& source = object().GetOrAdd<AudioSource>();
  source.SetClip(clip);
  source.Play();
}

// ---- The tile

void TileStartVideo::OnCreated() {
  TileStart::OnCreated();
  for (const Ref<Button>& button : _startBtns) button->clicked.Add(this, &TileStartVideo::OnClickStartBtn);
}

void TileStartVideo::OnFirstFrame() {
  TileStart::OnFirstFrame();
  ToggleInteractableState(true);
  UpdateSongInfo();
  video->object().SetActive(false);
  // The config is read when the second is over, not now. Waking comes before Play, because Play
  // may put the object back to sleep.
  const auto play = [this] {
    video->object().SetActive(true);
    video->Play(Orvane::Singleton::FeatureConfig()->OnboardingHint.Config()->VideoType);
  };
  CallLater(1, play, {.owner = this});
}

void TileStartVideo::UpdateSongInfo() {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  // Without a current song the labels keep the text they have.
  if (!song) return;
  _songName->SetPlainText(song->songName);
  _authorName->SetPlainText(song->singerName);
}

void TileStartVideo::ShowSample() {
  _songName->SetPlainText("Ah! vous dirai-je, maman, twelve variations");
  _authorName->SetPlainText("Wolfgang Amadeus Mozart");
  const auto play = [this] {
    video->object().SetActive(true);
    video->Play(1);
  };
  // Slightly longer than the second in OnFirstFrame: if both start together, this clip is played
  // last and stays, whatever the config asks for.
  CallLater(1.1, play, {.owner = this});
}
