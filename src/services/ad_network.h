#pragma once

#include <functional>
#include <optional>

// How an ad goes on.
enum class AdNews { NotReady, Failed, Shown, Rewarded, Closed };

// What a test or a developer wants of the next ads.
enum class AdAnswer { Grant, Refuse, Fail, TimeOut };

// The networks that serve ads. A computer has none: an interstitial is refused, and a rewarded ad is a plain
// card that counts three seconds. Closed before, it gives no reward. News come in later frames.
class AdNetwork {
 public:
  using Listener = std::function<void(AdNews)>;
  void ShowInterstitial(Listener listener);
  void ShowRewarded(Listener listener);

  AdAnswer interstitial = AdAnswer::Refuse;
  std::optional<AdAnswer> rewarded;  // none: the card
};

// Those of this run.
AdNetwork& adNetwork();
