/*
 * Both topbars watch a balance in the player's data and pass what they hear to the shared Show,
 * with their own label, bumping object and delay. Show sets CurrentValue at once, while the label
 * follows by a tween, so the two differ until the count has ended. The first balance is written
 * straight away, without bump or sound.
 */
#include "home/shell/currency_counters.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "playerdata/balances.h"

DESCRIBE(CoinTopbar) {
  field("lbCoin", &CoinTopbar::lbCoin).Required();
  field("coinAnm", &CoinTopbar::coinAnm).Required();
}
DESCRIBE(DiamondTopbar) {
  field("lbDiamond", &DiamondTopbar::lbDiamond).Required();
  field("diamondAnm", &DiamondTopbar::diamondAnm).Required();
}

namespace {

// Seconds.
constexpr float kCoinsWait = 0.2f, kDiamondsWait = 0.5f, kBalanceCounts = 1, kBumpTime = 0.3f;
constexpr float kBumpScale = 1.25f;

}  // namespace

void CurrencyCounter::Show(int balance, Label& label, SceneObject& bump, float delay) {
  if (balance == CurrentValue) return;
  const bool isFirst = CurrentValue == -1;
  CurrentValue = balance;
  const auto write = [this, &label](int value) {
    // Kept with each write, so that a count cut short by a newer balance hands the next one the
    // number on screen to start from.
    shown_ = value;
    label.SetText(std::to_string(value));
  };
  if (isFirst) return write(balance);
  KillTweens(bump);
  bump.SetLocalScale(kBumpScale);
  TweenScale(bump, 1, kBumpTime);
  AudioEffectManager::Instance()->PlayRubyEffect();
  count_.Kill();
  // In whole numbers, for a float can't tell two large balances apart.
  count_ = TweenNumber(*this, 0, 1, kBalanceCounts, [write, from = shown_, balance](float share) {
             // From 100 to 250, a share of 0.5 writes 100 + int(150 * 0.5) = 175. At a share of 1
             // the balance itself is written, so no rounding is left over.
             write(share < 1 ? from + int((double(balance) - from) * share) : balance);
           }).SetDelay(delay);
}

void CoinTopbar::OnEnabled() {
  PlayerBalances().coins.Watch(this, [this](int coins) { Show(coins, *lbCoin, *coinAnm, kCoinsWait); });
}
void DiamondTopbar::OnEnabled() {
  PlayerBalances().diamonds.Watch(
      this, [this](int diamonds) { Show(diamonds, *lbDiamond, *diamondAnm, kDiamondsWait); });
}
