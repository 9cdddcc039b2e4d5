#pragma once

#include "charts/cantrel_gameplay_data.h"
#include "legacy/notes/note_base.h"
#include "legacy/themes/touch_lights.h"
#include "presentation/cosmetics/scale_to_fill.h"
#include "presentation/themes/decor.h"

// The rooms in which songs are played on the older engine. A room answers stars and crowns, the speed of the
// notes and touches; most do it by what their template lists.
class ActionPhaseBGMainGameController : public PlayTheme {
 public:
  Ref<SceneObject> perfectImg;                         // the perfect line; the field takes it over
  std::vector<Ref<Orvane::Cantrels::NoteBase>> notes;  // in the theme's own style
  Ref<Sprite> noteStart;                               // on the start tile, with such notes
  Ref<SceneObject> bgMain;                             // the room
  Ref<SpriteRenderer> bgBlur;                          // the same out of focus, once a trial is over
  std::vector<Ref<SceneObject>> firstStar, secondStar, thirdStar;  // shown from then on
  // Up to each speed of the notes, how high the lights of held ones stand. The last goes on for ever.
  std::vector<Vec2> heights;
  Ref<EffectTouchPopularController> effectTouch;  // or none
  Ref<SpectrumController> spectrum;               // or none
  float fadeOutDuration = 1.5f;

  template <class T>
  T* GetNoteStyle() const {
    for (const Ref<Orvane::Cantrels::NoteBase>& note : notes) {
      if (T* const found = dynamic_cast<T*>(note.Get())) return found;
    }
    return nullptr;
  }
  bool isHaveStyleNote() const override { return notes.size() > 1; }

  void OnChangeCameraSpeed(float speed) override;
  void NoteTouched(bool touchOn, bool endRoundMidi) override;
  void NoteTouched(Vec3 wPos, int tileIndex, bool isLongNote) override;
  void NoteTouched(SceneObject&, int, bool) override {}
  void NoteEnded(int tileIndex) override;
  virtual void EffectShowBlurBG(const std::function<void()>& completedShowBlurBG);

  void OnCreated() override;
  void OnEnabled() override;

 protected:
  virtual void OnActionPhase(int phase);  // 1 to 3 are stars, 4 to 6 crowns; 0 is a new run
  Tween Blur(SpriteRenderer& layer) const;
  void EndBlur(const std::function<void()>& completed) const;

 private:
  void OnChangeActionPhase(Message& message);
};

// ---- Rooms that are all in their templates

class BlueSkyActionPhaseThemes : public ActionPhaseBGMainGameController {};
class PianoActionPhaseThemes : public ActionPhaseBGMainGameController {};
class IndipendentEffectActionThemes : public ActionPhaseBGMainGameController {};
class BlueSkyReskinThemesActionThemes : public IndipendentEffectActionThemes {};
class ValleyReskinThemesActionThemes : public IndipendentEffectActionThemes {};
class RockThemesActionThemes : public ActionPhaseBGMainGameController {};
class RockReskinThemesActionThemes : public IndipendentEffectActionThemes {};

// ---- Rooms with a show of their own

class NormalActionPhaseThemes : public ActionPhaseBGMainGameController {
  DESCRIBED;

 protected:
  void OnActionPhase(int phase) override;

 private:
  Ref<Animator> bgAnimator;
  AirOfStars air_;
};

class PopularActionPhaseThemes : public ActionPhaseBGMainGameController {
  DESCRIBED;

 public:
  void EffectShowBlurBG(const std::function<void()>& completedShowBlurBG) override;

 protected:
  void OnActionPhase(int phase) override;

 private:
  Ref<MeltingLayers> layers;
};
class PopularFadedActionPhaseThemes : public PopularActionPhaseThemes {};

class SummerActionPhaseThemes : public ActionPhaseBGMainGameController {
  DESCRIBED;

 protected:
  void OnActionPhase(int phase) override;

 private:
  SummerSky sky_;
};
class SummerReskinThemesActionThemes : public SummerActionPhaseThemes {};

class WorldCupThemesActionThemes : public ActionPhaseBGMainGameController {
  DESCRIBED;

 protected:
  void OnActionPhase(int phase) override;

 private:
  Ref<Goal> goal;
};
class WorldCupReskinThemesActionThemes : public WorldCupThemesActionThemes {};

class IndependenceDayAPThemes : public ActionPhaseBGMainGameController {
  DESCRIBED;

 public:
  void OnTest();  // all at once

 protected:
  void OnActionPhase(int phase) override;

 private:
  FestiveSky sky_;
};

// Makes something as wide, or as deep, as the screen's shape asks for.
class AutoScaleEffectWithScreenSize : public Component {
  DESCRIBED;

 public:
  void OnCreated() override;

 private:
  bool scaleX = true;
};

namespace Orvane::Cantrels {

// Sets up the room of the present theme in that place, or the usual one. It stands in a later frame, as
// `currentThemes` of the play.
void SetUpTheme(SceneObject& themesParent);
Ref<ActionPhaseBGMainGameController> ThemeOfPlay();  // or none

}  // namespace Orvane::Cantrels
