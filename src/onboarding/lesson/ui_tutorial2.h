#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "ui/text/text_orv.h"

// Over the field of a new player's first song: the words of the lesson, with everything dim but the row to
// play, a way past it, and later a word after each mistake.
class UITutorial2 : public Component {
 public:
  static constexpr int TUTORIAL_FINISH_STEP = 2;
  static constexpr float kLeaves = 1;    // seconds that HidePhase takes
  static constexpr float kNoCount = 99;  // seconds so far ahead that ShowCount is silent

  void DisableSkipButton() { buttonSkip->SetActive(false); }
  // The tile lies on the line and waits to be tapped. Once.
  void ShowPhase(Vec3 tileCentre, float tileHeight);
  void LiftDimness();
  void ShowTapNow();
  void ShowCount(float seconds);  // until the tile must be tapped
  void TextReady();               // the song's first tile falls
  void HidePhase();
  void SkipButton_OnClick();
  void TapWhenDie();  // the field waits for the missed tile
  void OnGameEndRound(int loop);
  void OnTileHit(TileBase& tile, Vec3 place);
  bool IsInStepPhase() const { return mask->IsActiveInHierarchy(); }

  void OnCreated() override;
  void OnDisabled() override;
  void OnFirstFrame() override;
  void OnPaused(bool isPaused) override;
  void OnFocused(bool isFocused) override { OnPaused(!isFocused); }

  void ShowSample();
  void ShowSampleLong();

  Ref<SceneObject> mask;   // the row that stays light
  Ref<CanvasGroup> image;  // the dimness around it
  Ref<SceneObject> buttonSkip, uiSongTitle;
  Ref<TextOrv> text, textSafetyNet;
  Ref<Image> bgTxt;     // behind the words
  Ref<Canvas> sayings;  // all of them
  Ref<IncreaseScoreInGame> score;

 private:
  void PlaceSayings();
  void Say(const char* words);
  void SayNothing();
  void FadeWords(TextOrv& words, float to, float seconds);
  void OnResume();
  void TellSongStart() const;
  SpriteRenderer* PerfectLine();

  Ref<SpriteRenderer> themeSprite;
  Colour lineColour_;
  bool phase1Shown = false;
};
