#pragma once

#include "base/bus/message_bus.h"
#include "engine/time/tween.h"
#include "gameplay/loading/theme_selection.h"
#include "presentation/cosmetics/scale_to_fill.h"
#include "ui/visual_state/visual_state.h"

enum class ChorusVFXId : int32_t { Default, None };

// The theme of a play: a background, the lines of the lanes and the perfect line, and tiles that go with
// them. It fits itself to the field and follows the moods and the fever of the song. Each theme has one at
// the root of its template, as it is or of a kind of its own.
class ThemeController : public Component {
  DESCRIBED;

 public:
  static constexpr const char* BG_MAIN = "bgMain";  // the picture below `scale`, unless `bgSprite` names one
  // Raised where the player may choose a theme, with the width of the view.
  static Event<float>& OnSetupThemeComplese();

  const TileSet& GetTileSet();
  const Ref<SceneObject>& PerfectLine() const { return perfectImg; }
  bool IsFullBackground() const { return moodChangeBgs.size() > 4; }

  // At the end of a trial of this theme; calls back when the play may be left.
  virtual void ShowBlurBG(const std::function<void()>& completed) { EndTrial(completed); }
  virtual void ChangeBgMainSprite(int mood);

  // What it shows in the chorus; names other than these two come with themes.
  ChorusVFXId chorusId = ChorusVFXId::Default;
  bool usingChorusTile = false;  // the chorus brings its own tiles

  std::vector<Ref<TileBase>> tiles;
  Ref<TileStart> tileStart, tileStartCheckPoint;
  bool canSwitchTileSet = true;

  void OnCreated() override;
  void OnEnabled() override;
  void OnFirstFrame() override { InitThemeVisual(); }

 protected:
  virtual void OnChangeActionPhase(Message&) {}  // stars and crowns
  virtual void OnMoodChange(Message& message);
  virtual void OnFeverModeActivate(Message& message);
  virtual void ReplacePerfectLineVisual();
  virtual void InitThemeVisual();

  // Calls back, the first time.
  void EndTrial(const std::function<void()>& completed);
  static Tween FadeIn(SpriteRenderer& picture, float seconds);
  // The picture of a list that goes with a mood's background; none: it stays as it is.
  void ShowWithMood(SpriteRenderer& shown, const std::vector<Ref<Sprite>>& pictures, int mood) const;

  Ref<SceneObject> perfectImg;  // the perfect line; its place in the template
  Ref<ScaleToFill> scale;       // of the background
  Ref<SpriteRenderer> bgSprite;
  std::vector<Ref<Sprite>> moodChangeBgs;
  std::vector<int> mapIndexForBg{0, 1, 2, 3, 4};  // the picture for each mood
  float timeChangeBg = 0.1f;                      // seconds from a mood to its picture
  float fadeOutDuration = 1;
  Ref<SceneObject> templateVerticalLine;  // stands between two lanes
  Ref<SpriteRenderer> spriteLose;
  Ref<Sprite> icon;
  Ref<VisualState> stateEffect;
  bool shouldSwitchLine = false;  // a fever changes the lines of the lanes, else the background
  Ref<SceneObject> snowLayer, snowflakeTemplate, perfectLineObject;  // for winter; the last holds the flakes

 private:
  std::vector<Ref<SceneObject>> AddLaneLines(const SceneObject& line);
  void OnSyncLineChanged(Message&) { FollowPerfectLine(); }
  void FollowPerfectLine();
  void LetItSnow();

  std::vector<Ref<SceneObject>> normalLine, feverLine;
  bool canCallback = true;  // a trial ends once
  std::optional<TileSet> tileSet;
};
