/*
 * Puts a figure at the end of each lane and colours the scene by mood. InitThemeVisual places the
 * heads and figures by the field's lane centres, then paints them for mood 0 through
 * ChangeBgMainSprite. While the theme is enabled, the field's touch events reach the handlers,
 * which find the figure by the tile's lane and switch its animator between states.
 */
#include "presentation/themes/theme_capybara.h"

#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "gameplay/field/game_play_core.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"

using Orvane::ThemeCapybara;
using Orvane::ThemeCapybaraAnimDecor;

DESCRIBE(ThemeCapybaraAnimDecor) {
  field("_animation", &ThemeCapybaraAnimDecor::_animation).Required();
  field("_lightEffect", &ThemeCapybaraAnimDecor::_lightEffect).Required();
}
// The palettes and _animDecors aren't marked Required: with an empty list ColourOfMood and DecorOf
// give null, and their callers then do nothing.
DESCRIBE(ThemeCapybara) {
  using Theme = ThemeCapybara;
  base<ThemeNormal>();
  field("_capyHeadDecor", &Theme::_capyHeadDecor).Required();
  field("_bottomBlur", &Theme::_bottomBlur).Required();
  field("_perfectLinePhaseColor", &Theme::_perfectLinePhaseColor);
  field("_bottomBlurColors", &Theme::_bottomBlurColors);
  field("_capyAnimHilightColors", &Theme::_capyAnimHilightColors);
  field("_animDecors", &Theme::_animDecors);
}

namespace {

constexpr float kLineHeight = 150;
constexpr int kColouredMoods = 4;

// None changes nothing.
const Colour* ColourOfMood(const std::vector<Colour>& colours, int mood) {
  // A mood outside 0 to 3 takes the first colour. One inside that range but past the end of a
  // short list gets none: with two colours, mood 5 gives the first and mood 2 gives null.
  const size_t index = mood >= 0 && mood < kColouredMoods ? size_t(mood) : 0;
  return index < colours.size() ? &colours[index] : nullptr;
}

bool IsHeld(const TileBase& tile) {
  return tile.noteData && tile.noteData->type == Cantrel::NoteDataType::Multi;
}

}  // namespace

// The loop flag is cleared too, else the next Play would choose Hold for a plain touch.
void ThemeCapybaraAnimDecor::Stop() {
  SetLoop(false);
  _animation->Play("Rest");
}

void ThemeCapybara::OnEnabled() {
  ThemeNormal::OnEnabled();
  // The rule has to be set before Scale, which then works with the new one.
  if (GlobalService::bIsIpadRatio() && scale) {
    scale->scaleRule = ScaleToFillRule::FitXY;
    scale->Scale();
  }
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnTileHit_PointerDown.Add(this, &ThemeCapybara::OnTileHitStart);
  field->OnTileHit_Completed.Add(this, &ThemeCapybara::OnTileHitComplete);
  field->OnTileHit_PointerUp.Add(this, &ThemeCapybara::OnTileHitEnd);
}
// Takes off the same three handlers that OnEnabled added, so the two lists must stay alike. The
// field may be gone by now, and then there is nothing to remove.
void ThemeCapybara::OnDisabled() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnTileHit_PointerDown.Remove(this, &ThemeCapybara::OnTileHitStart);
  field->OnTileHit_Completed.Remove(this, &ThemeCapybara::OnTileHitComplete);
  field->OnTileHit_PointerUp.Remove(this, &ThemeCapybara::OnTileHitEnd);
}

void ThemeCapybara::InitThemeVisual() {
  ThemeNormal::InitThemeVisual();
  // Both set-up steps read lane centres from the field, so without one they are left out. They
  // come before the colouring because it paints the sprites they collect.
  if (!GamePlayCore::GetInstance(false)) return;
  SetUpPerfectlineDecor();
  SetUpCapyAnimDecor();
  ChangeBgMainSprite(0);
}

void ThemeCapybara::SetUpPerfectlineDecor() {
  if (!perfectImg) return;
  const GamePlayCore& field = *GamePlayCore::Instance();
  if (!perfectImg->children().empty()) {
    SceneObject& line = *perfectImg->children()[0];
    line.SetActive(true);
    _perfectLineSprites.emplace_back(line.Get<SpriteRenderer>());
  }
  if (Animator* const moving = perfectImg->GetInChildren<Animator>()) moving->SetEnabled(false);
  OrvHelpers::SetLocalScaleY(*perfectImg, kLineHeight);
  // Each lane gets its own copy of the head, at the lane's centre and the height of the field's
  // perfect line. Its sprite joins the list that takes the mood's colour.
  for (int lane = 0; lane < GamePlayCore::MAX_LANE; ++lane) {
    SceneObject& head = Instantiate(*_capyHeadDecor);
    head.SetActive(true);
    head.SetParent(perfectImg.Get());
    head.SetPosition({field.LaneCentre(lane), field.perfectLine->Position().y});
    _perfectLineSprites.emplace_back(head.Get<SpriteRenderer>());
  }
  // The pattern is hidden once the copies are made, as it isn't one of the heads on show.
  _capyHeadDecor->SetActive(false);
}

void ThemeCapybara::SetUpCapyAnimDecor() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  // Stops at the shorter of the two counts, so spare figures or lanes without one do no harm.
  for (size_t lane = 0; lane < _animDecors.size() && lane < GamePlayCore::MAX_LANE; ++lane) {
    OrvHelpers::SetX(_animDecors[lane]->object(), field.LaneCentre(int(lane)));
    _animDecors[lane]->Stop();
  }
}

void ThemeCapybara::ChangeBgMainSprite(int mood) {
  ThemeNormal::ChangeBgMainSprite(mood);
  // Each palette is looked up by itself, so one may change while another keeps its colour. With
  // four line colours and two blur colours, mood 3 repaints the line and leaves the blur.
  if (const Colour* const colour = ColourOfMood(_perfectLinePhaseColor, mood)) {
    for (const Ref<SpriteRenderer>& part : _perfectLineSprites) {
      if (part) part->colour = *colour;
    }
  }
  if (const Colour* const colour = ColourOfMood(_bottomBlurColors, mood)) _bottomBlur->colour = *colour;
  if (const Colour* const colour = ColourOfMood(_capyAnimHilightColors, mood)) {
    for (const Ref<ThemeCapybaraAnimDecor>& decor : _animDecors) decor->SetLightEffectColor(*colour);
  }
}

ThemeCapybaraAnimDecor* ThemeCapybara::DecorOf(const TileBase& tile) const {
  // The sign is tested before the cast, which would turn -1 into a huge index. Callers must expect
  // null.
  return tile.lane >= 0 && size_t(tile.lane) < _animDecors.size() ? _animDecors[size_t(tile.lane)].Get()
                                                                  : nullptr;
}

void ThemeCapybara::OnTileHitStart(TileBase& tile, Vec3) {
  ThemeCapybaraAnimDecor* const decor = DecorOf(tile);
  if (!decor) return;
  // The flag has to be set before Play, which reads it to choose Hold or Nod.
  if (IsHeld(tile)) decor->SetLoop(true);
  decor->Play();
}

void ThemeCapybara::OnTileHitComplete(TileBase& tile) {
  ThemeCapybaraAnimDecor* const decor = DecorOf(tile);
  // A plain tile's nod is left to play out; a held one has to be stopped here.
  if (decor && IsHeld(tile)) decor->Stop();
}
void ThemeCapybara::OnTileHitEnd(TileBase& tile, Vec3) {
  // Letting go of a held tile ends the hold just as completing it does. If both events come, the
  // second merely plays Rest again.
  OnTileHitComplete(tile);
}
