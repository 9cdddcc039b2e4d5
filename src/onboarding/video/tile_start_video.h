#pragma once

#include "engine/draw/animator.h"
#include "engine/scene/scenes.h"
#include "engine/sound/source.h"
#include "engine/ui/controls.h"
#include "gameplay/tiles/start/tile_start.h"
#include "ui/text/text_orv.h"

// A little clip that shows how to tap. What happens in it also plays its music and brings the start button.
class NewVideoTutorial : public Component {
 public:
  void OnCreated() override {
    if (_startBtn) _startBtn->SetLocalScale(0);
  }
  void Play(int clip);  // 1 or 2; none of them hides it
  void PopupStartBtn();
  void PlayTextAudioClip() { PlayMusic(_musicTextClip); }
  void PlayNoTextAudioClip() { PlayMusic(_musicNoTextClip); }

  Ref<Animator> _animator;
  Ref<SceneObject> _startBtn;
  Ref<AudioClip> _musicTextClip, _musicNoTextClip;  // with a voice that explains, and without

 private:
  void PlayMusic(const Ref<AudioClip>& clip);

  bool _isPopupStartBtn = false;
};

// The start tile with that clip above it.
class TileStartVideo : public TileStart {
 public:
  void OnCreated() override;
  void OnFirstFrame() override;
  void UpdateSongInfo();
  void OnClickStartBtn() { OnPointerClick({}); }

  void ShowSample();

  std::vector<Ref<Button>> _startBtns;
  Ref<TextOrv> _songName, _authorName;
  Ref<NewVideoTutorial> video;
};

// The start tiles of players who have never seen one.
class NewTutorialController : public Component {
 public:
  const Ref<Template>& VideoTutorial() const { return _tutorialVideo; }
  const Ref<Template>& TutorialStartNote() const { return _tutorialStartNote; }

  Ref<Template> _tutorialVideo, _tutorialStartNote;
};
