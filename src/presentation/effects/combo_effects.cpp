/*
 * Answers judged touches, shield hits and a lost game with words, particles and the streak's
 * number. The base class hears the field's events, hands the tile to the words and passes the
 * event on to whichever subclass is active. NormalComboEffect looks up a list of effects by grade;
 * NewComboEffect turns the grade into a word and picks its light by the streak. Its milestones are
 * prepared in OnCreated and read by Tier and IsStreakTransition, so they must be there before the
 * first touch.
 */
#include "presentation/effects/combo_effects.h"

#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "session/counter.h"

using namespace Orvane::ComboEffect;
using TextEffectType = NewComboEffect::TextEffectType;

DESCRIBE(ComboEffect) {
  field("words", &ComboEffect::words).Required();
}
DESCRIBE(NormalComboEffect::PrecisionEffectConfig) {
  using Row = NormalComboEffect::PrecisionEffectConfig;
  field("Hit", &Row::Hit);
  field("Effects", &Row::Effects);
  field("ShowCombo", &Row::ShowCombo);
}
DESCRIBE(NormalComboEffect) {
  base<ComboEffect>();
  field("_precisionEffectConfigs", &NormalComboEffect::_precisionEffectConfigs);
}
DESCRIBE_ENUM(TextEffectType) {
  value("None", TextEffectType::None);
  value("PERFECT", TextEffectType::PERFECT);
  value("GREAT", TextEffectType::GREAT);
  value("GOOD", TextEffectType::GOOD);
  value("LATE", TextEffectType::LATE);
  value("EARLY", TextEffectType::EARLY);
}
DESCRIBE(NewComboEffect::PrecisionEffectConfig) {
  using Row = NewComboEffect::PrecisionEffectConfig;
  field("Hit", &Row::Hit);
  field("TextEffect", &Row::TextEffect);
}
DESCRIBE(NewComboEffect) {
  base<ComboEffect>();
  field("_precisionEffectConfigs", &NewComboEffect::_precisionEffectConfigs);
  field("_transitionEffect", &NewComboEffect::_transitionEffect);
  field("_commonEffect", &NewComboEffect::_commonEffect);
  field("_perfectEffects", &NewComboEffect::_perfectEffects);
  field("_perfectTextEffect", &NewComboEffect::_perfectTextEffect);
  field("_perfectTextAnimation", &NewComboEffect::_perfectTextAnimation);
}

namespace {

constexpr int kGreatestTurn = 14;  // degrees, of the streak's number

// Both helpers pass over empty refs, so a row may leave its effect unset.
void Show(const Ref<EffectContent>& effect, int data = 0) {
  if (effect) effect->OnShowEffect(data);
}
void Hide(const Ref<EffectContent>& effect) {
  if (effect) effect->OnHideEffect();
}

}  // namespace

// Listens only while enabled, so of several combo effects in a scene just the active one answers.
// Without a field the touches are still heard, but shields and losses are not. OnDisabled has to
// mirror this list.
void ComboEffect::OnEnabled() {
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add(this, &ComboEffect::OnTouch);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnShieldHit_Completed.Add(this, &ComboEffect::OnShield);
  field->OnLoseGame.Add(this, &ComboEffect::OnLost);
}

void ComboEffect::OnDisabled() {
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Remove(this, &ComboEffect::OnTouch);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnShieldHit_Completed.Remove(this, &ComboEffect::OnShield);
  field->OnLoseGame.Remove(this, &ComboEffect::OnLost);
}

void ComboEffect::OnTouch(const OnTileHit_PointerDownArgs& touch) {
  // Set before the touch is passed on, so that the words already belong to this tile when the
  // subclass shows its effects. OnShield keeps the same order.
  words->tile = touch.Tile;
  OnJudged(touch);
}

void ComboEffect::OnShield(TileBase& tile, Vec3) {
  words->tile = tile;
  OnShieldHit();
}

// A grade without a row returns before HideAll, so the effects of the touch before it stay up.
// Otherwise all rows are hidden first and the chosen one shown after, because its own effects are
// among those hidden. Effects that do not show the combo are given 0.
void NormalComboEffect::PlayEffect(HitPrecision hit) {
  const int streak = counter().current_perfect_streak;
  const auto row = std::ranges::find(_precisionEffectConfigs, hit, &PrecisionEffectConfig::Hit);
  if (row == _precisionEffectConfigs.end()) return;
  HideAll();
  for (const Ref<EffectContent>& effect : row->Effects) Show(effect, row->ShowCombo ? streak : 0);
}

void NormalComboEffect::HideAll() {
  for (const PrecisionEffectConfig& row : _precisionEffectConfigs) std::ranges::for_each(row.Effects, Hide);
}

// Lengthens the milestones until there is one for each step between two perfect effects. With {10,
// 50}, a step of 100 and five effects it adds 150 and 250. These are the streaks at which
// IsStreakTransition would fire anyway, so the transitions stay the same. An empty list has no
// last value to go on from, and a step below 1 would never climb, so both are left as they are.
void NewComboEffect::OnCreated() {
  const auto config = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->AccuracyText.Config();
  _streakMilestone = config->GetStreakPerfectValidated();
  _streakLast = config->StreakPerfectLast;
  if (_streakMilestone.empty() || _streakLast < 1) return;
  while (_streakMilestone.size() + 1 < _perfectEffects.size())
    _streakMilestone.push_back(_streakMilestone.back() + _streakLast);
}

void NewComboEffect::OnFirstFrame() {
  if (_perfectTextEffect) _perfectTextEffect->ShowPerfect(0);
}

// Early or late matters for BAD alone; the other grades ignore it. NONE gives None, which shows no
// word unless a row is set up for it.
TextEffectType NewComboEffect::GetTextEffectType(HitPrecision hit, bool isTooEarly) {
  switch (hit) {
    case HitPrecision::PERFECT: return TextEffectType::PERFECT;
    case HitPrecision::GREAT: return TextEffectType::GREAT;
    case HitPrecision::GOOD: return TextEffectType::GOOD;
    case HitPrecision::BAD: return isTooEarly ? TextEffectType::EARLY : TextEffectType::LATE;
    case HitPrecision::NONE: break;
  }
  return TextEffectType::None;
}

void NewComboEffect::Play(TextEffectType type) {
  PlayTextEffect(type);
  PlayParticleEffect(type);
}

// As with the normal effect, a type without a row leaves the last word standing, and hiding comes
// before showing.
void NewComboEffect::PlayTextEffect(TextEffectType type) {
  const auto row = std::ranges::find(_precisionEffectConfigs, type, &PrecisionEffectConfig::Hit);
  if (row == _precisionEffectConfigs.end()) return;
  for (const PrecisionEffectConfig& other : _precisionEffectConfigs) Hide(other.TextEffect);
  Show(row->TextEffect);
}

// Clears the words and the number. Particles that are already playing are not touched.
void NewComboEffect::OnLost() {
  for (const PrecisionEffectConfig& row : _precisionEffectConfigs) Hide(row.TextEffect);
  if (_perfectTextEffect) _perfectTextEffect->ShowPerfect(0);
}

// PERFECT and GREAT take the streak's path; any other type plays the common effect and puts the
// number back to 0. The streak is read from the counter and not counted here, so the counter must
// have taken in the touch before this runs.
void NewComboEffect::PlayParticleEffect(TextEffectType type) {
  if (type != TextEffectType::PERFECT && type != TextEffectType::GREAT) {
    Show(_commonEffect);
    if (_perfectTextEffect) _perfectTextEffect->ShowPerfect(0);
    return;
  }
  const int streak = counter().current_perfect_streak;
  if (!_perfectEffects.empty()) Show(_perfectEffects[size_t(Tier(streak))]);
  if (_perfectTextEffect) {
    _perfectTextEffect->object().SetLocalRotation(float(Dice().Range(0, kGreatestTurn + 1)));
    _perfectTextEffect->ShowPerfect(streak);
  }
  if (_perfectTextAnimation) _perfectTextAnimation->Play();
  if (IsStreakTransition(streak)) Show(_transitionEffect);
}

// Counts the milestones already reached, which needs them in rising order. With {10, 50, 150, 250}
// and five effects, a streak of 9 gives 0, 10 gives 1 and 250 gives 4. The result is capped at the
// last effect; with no effects it is 0, so the caller checks for an empty list before using it as
// an index.
int NewComboEffect::Tier(int streak) const {
  const auto next = std::ranges::find_if(_streakMilestone, [streak](int at) { return at > streak; });
  return std::min(int(next - _streakMilestone.begin()), std::max(int(_perfectEffects.size()) - 1, 0));
}

// True on a milestone itself, and after the last one at every further _streakLast: with 250 and
// 100 that is 350, 450 and so on. A step of 0 is turned away before the remainder, which would
// divide by it.
bool NewComboEffect::IsStreakTransition(int streak) const {
  if (std::ranges::count(_streakMilestone, streak) > 0) return true;
  if (_streakMilestone.empty() || streak <= _streakMilestone.back() || _streakLast == 0) return false;
  return (streak - _streakMilestone.back()) % _streakLast == 0;
}
