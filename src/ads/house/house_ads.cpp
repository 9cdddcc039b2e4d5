// The game's own ads: there for everybody, without a network behind them.

#include "ads/house/house_card.h"
#include "ads/house/house_plan.h"
#include "engine/files/settings.h"
#include "engine/scene/scenes.h"
#include "engine/time/scheduler.h"
#include "navigation/navigation_questions.h"
#include "services/ad_mediation.h"
#include "services/second_ads.h"

DESCRIBE(HousePlan) {
  field("failedLoads", &HousePlan::failedLoads);
  field("failedShows", &HousePlan::failedShows);
  field("loadSeconds", &HousePlan::loadSeconds);
  field("goodFor", &HousePlan::goodFor);
  field("silent", &HousePlan::silent);
  field("rewardAfterClose", &HousePlan::rewardAfterClose);
  field("revenue", &HousePlan::revenue);
}

HousePlan& housePlan() {
  // A local type, so that the settings are read in its constructor, as the plan of a run is made.
  // With no text the defaults of HousePlan stay. The plan doesn't stay constant afterwards:
  // FailsByPlan counts its numbers down.
  struct Plan : HousePlan {
    Plan() {
      const std::string text = Setting("houseAds");
      if (!text.empty()) ReadJsonText(text, static_cast<HousePlan&>(*this));
    }
  };
  return PerRun<Plan>();
}

// Asking uses up a failure, so ask once for each attempt. A count of 2 gives true, true and then
// false; 0 never fails; -1 stays as it is and fails every time.
bool FailsByPlan(int& count) {
  if (count > 0) return count-- > 0;
  return count < 0;
}

namespace {

using HouseAction = std::function<void()>;

const AdError kNoHouseAd{1, "the house has no card"};

// A card from the template, asleep until it is opened.
class HouseCardHolder {
 public:
  // Keeps the pointer and not a copy, so the name must outlive the holder, as a literal does.
  explicit HouseCardHolder(const char* name) : template_(name) {}

  // Makes the card at the first need, and again if it has gone. The result is null when the
  // template is missing, so callers check it before the first use.
  HouseCard* Get() {
    if (card_) return card_.Get();
    const Ref<Template> original = LoadResource<Template>(template_);
    if (!original) return nullptr;
    SceneObject& made = Instantiate(*original);
    made.SetActive(false);
    KeepAcrossScenes(made);
    card_ = made.Get<HouseCard>();
    return card_.Get();
  }
  bool IsOpen() const { return card_ && card_->object().IsActive(); }

 private:
  const char* template_;
  Ref<HouseCard> card_;
};

// One card serves all that fill the screen.
struct HouseCards : HouseCardHolder {
  HouseCards() : HouseCardHolder("templates/ads/HouseCard") {}
};

// What the formats have in common: an ad is on its way, then good for some time, then spent.
class HouseStock {
 public:
  HouseStock(HouseCardHolder& cards, AdMediation& service, AdInfo info, float loadSeconds, float goodFor)
      : info(std::move(info)),
        cards_(cards),
        service_(service),
        loadSeconds_(loadSeconds),
        goodFor_(goodFor) {}

  void Load(const HouseAction& loaded, const HouseAction& failed) {
    CallLater(housePlan().loadSeconds.value_or(loadSeconds_), [=, this] {
      HouseCard* const card = cards_.Get();
      // The card is asked for first, so that a missing template doesn't use up a planned failure.
      if (!card || FailsByPlan(housePlan().failedLoads)) return failed();
      if (!cards_.IsOpen()) card->Prepare();  // else as it opens again
      // Set before loaded(), so that a listener who asks at once finds the ad ready. Unless the
      // plan differs, an interstitial loaded at 100 seconds is good until 3700.
      goodUntil_ = Time().RealTime() + housePlan().goodFor.value_or(goodFor_);
      loaded();
    });
  }
  bool IsReady() const { return Time().RealTime() < goodUntil_; }

  void Show(HouseCard::Visit visit, const HouseAction& opened, const HouseAction& failed) {
    const bool isReady = IsReady();
    // Spent at the call, whatever comes of it, so a second Show without another load finds nothing
    // ready. isReady keeps the earlier answer for the delayed part.
    goodUntil_ = 0;
    // Neither opened nor failed is called, so the caller gets no answer at all, and the ad is
    // spent.
    if (housePlan().silent) return;
    CallLater(0, [=, this] {
      // FailsByPlan stands last, so a show that fails anyway doesn't count. A ready ad means that
      // Load has had a card, which is why Get() isn't tested below.
      if (!isReady || cards_.IsOpen() || FailsByPlan(housePlan().failedShows)) return failed();
      cards_.Get()->Open(visit);
      opened();
      service_.impression({info.adNetwork, info.instanceName, info.adUnit, housePlan().revenue});
    });
  }

  const AdInfo info;

 private:
  HouseCardHolder& cards_;
  AdMediation& service_;
  float loadSeconds_, goodFor_;
  double goodUntil_ = 0;  // real time
};

constexpr float kAnHour = 3600, kForever = 1e9f;  // seconds

class HouseInterstitial : public InterstitialAd {
 public:
  HouseInterstitial(HouseCardHolder& cards, AdMediation& service)
      : stock_(cards, service, {.adNetwork = "House", .adUnit = "interstitial"}, 0.5f, kAnHour) {}

  void Load() override {
    stock_.Load([this] { loaded(stock_.info); }, [this] { loadFailed(kNoHouseAd); });
  }
  bool IsReady() const override { return stock_.IsReady(); }
  void Show(const std::string& /*placement*/) override {
    constexpr float kStay = 5;  // seconds
    const auto opened = [this] {
      displayed(stock_.info);
      CallLater(0, [this] { informationChanged(stock_.info); });
    };
    stock_.Show({.seconds = kStay,
                 .clicked = [this] { clicked(stock_.info); },
                 .closed = [this] { closed(stock_.info); }},
                opened, [this] { displayFailed(kNoHouseAd); });
  }

 private:
  HouseStock stock_;
};

class HouseRewarded : public RewardedAd {
 public:
  // By default it loads without a wait, and with 1e9 seconds it in effect stays good until it is
  // shown.
  HouseRewarded(HouseCardHolder& cards, AdMediation& service)
      : stock_(cards, service, {.adNetwork = "House", .adUnit = "rewarded_video"}, 0, kForever) {}

  void Load() override {
    stock_.Load([this] { available(stock_.info); }, [this] { loadFailed(kNoHouseAd); });
  }
  bool IsAvailable() const override { return stock_.IsReady(); }
  void Show(const std::string& /*placement*/) override {
    constexpr float kStay = 3;  // seconds
    const auto reward = [this] {
      const auto give = [this] { rewarded(stock_.info); };
      // Half a second's delay lets a close within that time come before the reward, so listeners
      // must cope with both orders.
      housePlan().rewardAfterClose ? void(CallLater(0.5, give)) : give();
    };
    stock_.Show(
        {.seconds = kStay,
         .hasReward = true,
         .clicked = [this] { clicked(stock_.info); },
         .rewarded = reward,
         .closed = [this] { closed(stock_.info); }},
        [this] { opened(stock_.info); }, [this] { showFailed(kNoHouseAd, stock_.info); });
  }

 private:
  HouseStock stock_;
};

// A strip with the song alone.
class HouseBanner : public BannerAd {
 public:
  void Load() override {
    constexpr float kLoadSeconds = 0.5f;
    CallLater(housePlan().loadSeconds.value_or(kLoadSeconds), [this] {
      if (!strip_.Get() || FailsByPlan(housePlan().failedLoads)) return loadFailed(kNoHouseAd);
      strip_.Get()->Prepare();
      loaded();
    });
  }
  void Display() override { strip_.Get()->OpenStrip(); }
  void Hide() override {
    // Asks IsOpen() first, so that hiding a strip never makes one.
    if (strip_.IsOpen()) strip_.Get()->object().SetActive(false);
  }

 private:
  HouseCardHolder strip_{"templates/ads/HouseBanner"};
};

class HouseMediation : public AdMediation {
 public:
  void Init(const Setup& /*setup*/) override {
    // Put off so that Init returns before its listeners hear of it.
    CallLater(0, [this] { initialised(); });
  }
  InterstitialAd& Interstitial(const std::string& /*adUnit*/) override { return interstitial_; }
  RewardedAd& Rewarded() override { return rewarded_; }
  BannerAd& Banner() override { return banner_; }

  void ValidateIntegration() override { LogInfo("[House ads] There is one network, and it needs no key."); }
  // One card after the other, for nothing.
  void LaunchTestSuite() override {
    if (!cards_.Get() || cards_.IsOpen()) return;
    constexpr float kStay = 3;  // seconds
    const auto open = [this](HouseCard::Visit visit) {
      cards_.Get()->Prepare();
      cards_.Get()->Open(std::move(visit));
    };
    // Waits a step so that the first card can finish closing before it is opened again. The
    // lambdas hold copies of open, since they run after the method has returned.
    const auto second = [open] { CallLater(0, [open] { open({.seconds = kStay, .hasReward = true}); }); };
    open({.seconds = kStay, .closed = second});
  }

  // An open card takes the back key.
  bool TakeBack() {
    if (!cards_.IsOpen()) return false;
    cards_.Get()->Close();
    return true;
  }

 private:
  // Declared before the two formats, which take it in their initialisers. HouseOpenAd uses the
  // same holder, so both services share one card and can't fill the screen at the same time.
  HouseCardHolder& cards_ = PerRun<HouseCards>();
  HouseInterstitial interstitial_{cards_, *this};
  HouseRewarded rewarded_{cards_, *this};
  HouseBanner banner_;
};

// The same cards for the second service.
class HouseOpenAd : public FullScreenAd, public std::enable_shared_from_this<HouseOpenAd> {
 public:
  bool CanShow() const override { return !isSpent_; }
  void Show() override {
    isSpent_ = true;
    // Holds the ad until its callbacks are done, even if the caller lets go. It works just for an
    // ad owned by a shared_ptr, as Load makes it.
    CallLater(0, [self = shared_from_this()] {
      constexpr float kStay = 5;  // seconds
      HouseCardHolder& cards = PerRun<HouseCards>();
      if (!cards.Get() || cards.IsOpen() || FailsByPlan(housePlan().failedShows)) return self->failed();
      cards.Get()->Open(
          {.seconds = kStay, .clicked = [self] { self->clicked(); }, .closed = [self] { self->closed(); }});
      self->opened();
      // Reported in millionths: a revenue of 0.02 becomes 20000. Without one in the plan nothing
      // is reported as paid.
      if (const std::optional<double> revenue = housePlan().revenue)
        self->paid(std::llround(*revenue * 1e6), "USD");
    });
  }

 private:
  bool isSpent_ = false;
};

class HouseSecondAds : public SecondAds {
 public:
  void Init(std::function<void(const std::string&)> done) override {
    CallLater(0, [done] { done("ready"); });
  }
  void Load(Format /*format*/, const std::string& /*unitId*/, Loaded done) override {
    constexpr float kLoadSeconds = 0.5f;
    CallLater(housePlan().loadSeconds.value_or(kLoadSeconds), [done] {
      if (FailsByPlan(housePlan().failedLoads)) return done(nullptr, kNoHouseAd.description);
      done(std::make_shared<HouseOpenAd>(), "");
    });
  }
};

// The constant is there for its initialiser, which enters the start step; the services are set
// later, when that step runs.
[[maybe_unused]] const bool isHouseOpen = AddStartStep(StartStage::TypesDescribed, [] {
  SetAdMediation(PerRun<HouseMediation>());
  SetSecondAds(PerRun<HouseSecondAds>());
  AskedByNavigation().takesBack = [] { return PerRun<HouseMediation>().TakeBack(); };
});

}  // namespace
