#pragma once

#include <array>

#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/time/tween.h"
#include "game.h"
#include "ui/visual_state/visual_state.h"

// Pieces that themes are furnished with. Most of them begin by themselves and go on until they are hidden.

// A firework that goes off again and again, each time somewhere else. Several calls let it go off more often.
class FireworkShow : public Component {
  DESCRIBED;

 public:
  void ActiveEffect(float min, float max);  // seconds between two

 private:
  Routine Burst(float min, float max);
  void RandomShowEffect() const;

  Ref<SceneObject> topRight, bottomLeft;  // where it may go off
  Ref<SceneObject> tfMain;
  Ref<Animator> pars;
  float minScale = 50, maxScale = 130;
};

// Whoever comes by now and then, with so many seconds between two times.
Routine ComesBy(Ref<Animator> visitor, Vec2 seconds);

// Pictures of an audience that take turns.
class Audience : public Component {
  DESCRIBED;

 public:
  std::vector<Ref<SpriteRenderer>> effects;

  void OnEnabled() override { PlayEffectAudience(0); }
  void OnDestroyed() override { tween.Kill(); }

 private:
  void PlayEffectAudience(int index);

  Tween tween;
};

// A goal, which is hardly seen until somebody scores.
class Goal : public Component {
  DESCRIBED;

 public:
  Ref<Animator> goal;
  Ref<SpriteRenderer> goalRend;

  void OnEnabled() override { FadeGoal(); }
  void Score();

 private:
  void FadeGoal() const;
};

// The room changes below layers that melt away. Then one effect is left.
class MeltingLayers : public Component {
  DESCRIBED;

 public:
  static constexpr float FADE_DURATION = 2;

  Ref<VisualState> bgVS;                       // the room, by phase
  std::vector<Ref<SceneObject>> effectsPhase;  // by phase
  std::vector<Ref<SpriteRenderer>> blurEffect;

  void OnEnabled() override;
  void Melt(int phase);

 private:
  void OnActiveEffect(int phase) const;
};

// What drifts through the air of a room; stars and crowns change it.
struct AirOfStars {
  Ref<ParticleSystem> particleBubble, particleStarDust, particleSnow, particleStarFly, particleWinter;

  void Reach(int phase);
  void HoldBack(bool isHeld);  // nothing new comes meanwhile

 private:
  void Begin(const Ref<ParticleSystem>& air) const;

  bool isHeld_ = false;
};

// A cloud that crosses the sky, and then another one.
class CloudsMove : public Component {
  DESCRIBED;

 public:
  float randomDelay = 2;  // seconds before a crossing, at most
  float speed = 10;       // seconds for a crossing
  Ref<SpriteRenderer> rend;

  void SetStartPos() { startPos = object().LocalPosition().XY(); }
  void SetEndPos() { endPos = object().LocalPosition().XY(); }
  void OnEnabled() override;

 private:
  Routine Cross();

  Vec2 startPos, endPos;
  Ref<SceneObject> tfMove;
  std::vector<Ref<Sprite>> clounds;
};

// A summer's day: the first star brings a ball and quickens the clouds, the third one colours them.
struct SummerSky {
  std::vector<Ref<CloudsMove>> clouds;
  Ref<Animator> ballAnm;
  float speed_1_star_clouds = 15;
  Colour colorClouds;

  void Reach(int phase, Component& theme) const;
};

// A night of celebration: planes with the first star, fireworks with the second.
struct FestiveSky {
  std::vector<Ref<FireworkShow>> fireworks;
  Ref<Animator> planes;
  float minRandomFirework = 2, maxRandomFirework = 5;

  void Reach(int phase, Component& theme) const;
};

// Flies upwards through an area and gets smaller on its way.
class RandomPosMove : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override;

 private:
  Routine Fly();

  Ref<SceneObject> bottomLeft, topRight;
  Vec2 limmitTimeWait{1, 10};  // seconds between two flights
  Vec2 normalSpeed{10, 40};
  Ref<SpriteRenderer> rendererImg;
};

// Plays its animation from time to time, each time at another angle.
class RandomRotateObj : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override;

 private:
  Routine Turn();

  Vec2 limmitRotate{-10, 10};
  Vec2 limmitTimeWait{0, 7};
  Ref<Animator> anm;
};

// A lamp that goes down and up.
class LightFade : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override;

 private:
  float speedFade = 0.5f, delayFade = 3, fadeEndValue = 0.2f;
  Ref<SpriteRenderer> rend;  // none: the one beside it
};

class SmokeEffect : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override;

 private:
  Ref<Animator> anm;
  float time = 0;  // seconds before it begins
};

// Trees that don't all begin to move at once.
class TreeAnimation : public Component {
 public:
  void OnFirstFrame() override;
  void doPlayAnim();

 private:
  Ref<Animator> mainAnimator;
};

// One column of a spectrum: bars above and below its middle.
class SpectrumContent : public Component {
  DESCRIBED;

 public:
  enum Mode { Split, Mirrored, Random };

  // `value` is from -1 to 1, and as many bars as `maxTile` a full half.
  void Show(float value, int maxTile, int mode, float mode2_delay);

 private:
  void PlayEffect() const;

  std::vector<Ref<SpriteRenderer>> listTop, listBot;  // the nearest first
  int numContent = 4;
  float lastTime = 0;
  int showTop = 0, showBot = 0;
};

// A spectrum whose waves grow higher while the player touches a tile.
class SpectrumController : public Component {
  DESCRIBED;

 public:
  void NoteTouch(bool touchOn, bool forceEnd);
  void PlaySpectrum() { isHit = true; }
  bool IsHit() const { return isHit; }
  void ChangeMode();
  void InitContent();  // fills it with copies of its first child
  void OnFrame() override;

 private:
  std::vector<Ref<SpectrumContent>> listContent;  // from the left
  float size = 85;                                // between two columns
  bool isHit = false;
  float hitDuration = 1;  // seconds that a touch lasts at least
  float angle = 0, speed = 20, step = 40;
  int maxTile = 3;
  int mode = SpectrumContent::Mirrored;
  float mode2_delay = 0.5f;
  float changeModeDuration = 3, changeModeElaspedTime = 0;
  bool shouldRandomMode = true;
  double cacheTime = 0;  // of the last touch that counted
};

// Particles that follow how loud a part of the music is.
class AudioReact : public Component {
  DESCRIBED;

 public:
  void UpdatePower(float s);
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  bool AlphaReact = true, SpeedReact = true, ScaleReact = false;
  float AlphaBoost = 2, SpeedBoost = 100, ScaleBoost = 2;
  float pMinScale = 0.1f, pMaxScale = 4;
  Ref<ParticleSystem> system_;
  float cAlpha = 1, cSpeed = 1, speedTemp = 0;
  float alpha_ = 1, alphaWanted_ = 1;
  std::array<float, 100> oldScaleArr{};
};
