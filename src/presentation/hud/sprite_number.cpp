/*
 * Draws whole numbers as rows of digit sprites: a score that follows the play while its component
 * is enabled, and a short number with a sign that is set by a call. The score display copies one
 * digit object per column when it is created; each new score is split into digits, dealt out from
 * the left, and the columns left over are blanked. It then moves its parent by half the number's
 * width, so whatever hangs under that parent shifts along. The number with the sign writes
 * straight to its renderers and runs the other way, units in the first slot.
 */
#include "presentation/hud/sprite_number.h"

#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/tiles/tile_base.h"
#include "playerdata/profile_neighbours.h"
#include "session/counter.h"

DESCRIBE(SpriteNumberItem) {
  field("numbers", &SpriteNumberItem::numbers);
  field("render", &SpriteNumberItem::render).Required();
}
DESCRIBE(SpriteNumberGeneric) {
  field("genaricNumber", &SpriteNumberGeneric::genaricNumber);
  field("limitNumberColumn", &SpriteNumberGeneric::limitNumberColumn);
  field("spaceAmongNumber", &SpriteNumberGeneric::spaceAmongNumber);
  field("x2Fever", &SpriteNumberGeneric::x2Fever);
  field("multiplier", &SpriteNumberGeneric::multiplier);
  field("textMultiplier", &SpriteNumberGeneric::textMultiplier);
  field("scale", &SpriteNumberGeneric::scale);
  field("showEffect", &SpriteNumberGeneric::showEffect);
}
DESCRIBE(PerfectContinuity) {
  field("_phase_1", &PerfectContinuity::_phase_1);
  field("_mainRendr", &PerfectContinuity::_mainRendr);
  field("_centerAlign", &PerfectContinuity::_centerAlign);
  field("test", &PerfectContinuity::test);
  method("testFun", &PerfectContinuity::testFun);
}

namespace {

constexpr size_t kExtraPicture = 10;  // the blank one, or the sign
constexpr int kHighestContinuity = 9999;

}  // namespace

void SpriteNumberItem::OnCreated() {
  SetInvisible();
}

// An index past the end clears the sprite. A negative number from SetNumber ends up here too, as
// it turns into a huge size_t.
void SpriteNumberItem::Show(size_t picture) {
  if (render) render->sprite = picture < numbers.size() ? numbers[picture] : Ref<Sprite>();
}

void SpriteNumberItem::SetNumber(int num) {
  Show(size_t(num));
  isInvisible = false;
}

// The flag spares blank columns the same work at every score. It starts out false, so the call
// from OnCreated does set the blank picture.
void SpriteNumberItem::SetInvisible() {
  if (isInvisible) return;
  Show(kExtraPicture);
  isInvisible = true;
}

void SpriteNumberItem::FadeOutRenderer(float time) {
  if (!render || !render->sprite) return;
  const Ref<SpriteRenderer> shown = render;
  TweenNumber(*render, render->colour.a, 0, time, [shown](float alpha) { shown->SetAlpha(alpha); });
}

void SpriteNumberGeneric::OnCreated() {
  if (!genaricNumber) return;
  // Without an answer from the test, showEffect keeps the value it was loaded with.
  if (const auto isBehindTiles = ABTestManager::Instance()->IsFeverBehindTiles())
    showEffect = !*isBehindTiles;
  MessageBus::Subscribe(MessageBusType::FeverModeColor, this, &SpriteNumberGeneric::OnFeverModeColor);
  for (int i = 0; i < limitNumberColumn; ++i) {
    SceneObject& made = Instantiate(*genaricNumber, &object());
    made.SetLocalPosition({spaceAmongNumber * float(i), 0});
    made.SetLocalScale(scale);
    made.SetActive(true);
    numbers.emplace_back(made.Get<SpriteNumberItem>());
  }
  // RenderNumber places the parent from this resting point each time; starting from its current
  // position would add up the shifts.
  if (object().parent()) cachePosition = object().parent()->LocalPosition();
  if (x2Fever) x2Fever->SetLocalScale(85);
}

void SpriteNumberGeneric::OnEnabled() {
  // Changes were not heard while this was disabled, so the current score is drawn at once.
  RenderNumber(counter().score);
  IncreaseScoreInGame::OnScoreChange().Add(this, &SpriteNumberGeneric::OnScoreChange);
}
void SpriteNumberGeneric::OnDisabled() {
  IncreaseScoreInGame::OnScoreChange().Remove(this, &SpriteNumberGeneric::OnScoreChange);
}

void SpriteNumberGeneric::OnScoreChange(int score) {
  RenderNumber(score);
  if (multiplier && !multiplier->IsActive()) ShowMultiplier();
}

void SpriteNumberGeneric::ShowMultiplier() {
  if (!AskedByProfile().isUsingMultiplier()) return;
  multiplier->SetActive(true);
  if (textMultiplier) textMultiplier->text = "x" + std::to_string(AskedByProfile().totalMultiplier());
}

// A negative number, or one with more digits than there are columns, leaves the last picture
// standing.
void SpriteNumberGeneric::RenderNumber(int number) {
  if (number < 0) return;
  const NumberDigits digits(number);
  if (size_t(digits.count) > numbers.size()) return;
  for (size_t i = 0; i < numbers.size(); ++i) {
    if (!numbers[i]) continue;
    if (int(i) < digits.count) {
      // Digits are stored units first: 482 is 2, 8, 4, so column 0 takes digit[2], the 4.
      numbers[i]->SetNumber(digits.digit[digits.count - 1 - int(i)]);
    } else {
      numbers[i]->SetInvisible();
    }
  }
  // Measured between the first and last digit: three digits 47 apart give 94, so the parent goes
  // 47 to the left.
  const float width = spaceAmongNumber * float(digits.count - 1);
  if (SceneObject* const parent = object().parent())
    parent->SetLocalPosition({cachePosition.x - width / 2, cachePosition.y, cachePosition.z});
  if (x2Fever) x2Fever->SetLocalPosition({width + 45, 32});
  if (multiplier) multiplier->SetLocalPosition({-60, 0});
}

void SpriteNumberGeneric::FadeOutScore(float duration) {
  for (const Ref<SpriteNumberItem>& digit : numbers) {
    if (digit) digit->FadeOutRenderer(duration);
  }
}

void SpriteNumberGeneric::OnFeverModeColor(Message& message) {
  if (showEffect && x2Fever) x2Fever->SetActive(TileBase::IsFever(message));
}

void PerfectContinuity::ShowPerfect(int add) {
  // Too large a number keeps the old picture, while one below 1 empties every slot.
  if (add > kHighestContinuity) return;
  const NumberDigits digits(std::max(add, 0));
  const int slots = int(_mainRendr.size());
  const int first = _centerAlign ? std::max(0, (slots - digits.count) / 2) : 0;
  for (int i = 0; i < slots; ++i) {
    if (!_mainRendr[size_t(i)]) continue;
    const int place = i - first;
    // The place just after the digits belongs to the sign: 199 without centring fills slots 0 to 3
    // with 9, 9, 1 and the sign.
    const bool isShown = add > 0 && place >= 0 && place <= digits.count;
    const size_t picture = isShown && place < digits.count ? size_t(digits.digit[place]) : kExtraPicture;
    _mainRendr[size_t(i)]->sprite = isShown && picture < _phase_1.size() ? _phase_1[picture] : Ref<Sprite>();
  }
}
