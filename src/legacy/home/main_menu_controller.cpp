/*
 * Drives the menu around the oldest homes: its bars, the lit buttons, the countdown to the next
 * life and the coins that a song brought. Screens set the bars and buttons, while the counters
 * follow messages on the bus that are heard once the menu is enabled. After a song the gain label
 * and the coin counter work from the same two times, so that one follows the other.
 */
#include "legacy/home/main_menu_controller.h"

#include "cards/open_shop_data.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "home/entries/home_entries.h"
#include "home/shell/currency_counters.h"
#include "legacy/home/older_home.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_service.h"

namespace {

constexpr const char* kOldestPage = "HomeScene";    // no value of Scenes names it
// Shared by the label in OnCoinChanged and the counter in OlderCoins, which starts after 1 + 0.5 =
// 1.5 seconds, just as the label has finished rising. Change them together.
constexpr float kGainWaits = 1, kGainRises = 0.5f;  // seconds

}  // namespace

DESCRIBE(MainMenuController) {
  using Menu = MainMenuController;
  base<MainMenu>();
  field("menuAnimator", &Menu::menuAnimator).Required();
  field("lblcoinAnim", &Menu::lblcoinAnim).Required();
  field("lbLife2", &Menu::lbLife2).Required();
  field("lbLifeCountdown2", &Menu::lbLifeCountdown2).Required();
  field("goLifeCountdown2", &Menu::goLifeCountdown2).Required();
  field("Homes", &Menu::Homes).Required();
  field("btnSongList", &Menu::btnSongList).Required();
  field("btnHome", &Menu::btnHome).Required();
  field("btnSonglistConl", &Menu::btnSonglistConl).Required();
  field("btnSocialConl", &Menu::btnSocialConl).Required();
  field("tfTop", &Menu::tfTop).Required();
  field("tfBot", &Menu::tfBot).Required();
  field("tfHand", &Menu::tfHand).Required();
  field("goOnboardingOnline", &Menu::goOnboardingOnline).Required();
  field("onboardingAnm", &Menu::onboardingAnm).Required();
  method("OpenSongs", &Menu::OpenSongs);
  method("OpenPage", &Menu::OpenPage);
  method("OpenShop", &Menu::OpenShop);
  method("ShowSample", &Menu::ShowSample);
}

// After a song it waits until what the song brought has risen beside it.
class OlderCoins : public CoinTopbar {
 public:
  void OnEnabled() override {
    PlayerBalances().coins.Watch(this, [this](int coins) {
      const bool isAfterSong = Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI;
      // Only a rise above the value now shown waits for the label; a loss, or a change in another
      // scene, uses the short delay.
      const bool rises = isAfterSong && coins > CurrentValue;
      Show(coins, *lbCoin, *coinAnm, rises ? kGainWaits + kGainRises : kCountsAfter);
    });
  }

 private:
  static constexpr float kCountsAfter = 0.2f;
};
DESCRIBE(OlderCoins) {
  base<CoinTopbar>();
}

void MainMenuController::OnEnabled() {
  MainMenu::OnEnabled();
  MessageBus::Hear(MessageBusType::TimeLifeCountDown, this, &MainMenuController::OnLifeCountDown);
  MessageBus::Hear(MessageBusType::CoinChanged, this, &MainMenuController::OnCoinChanged);
}
void MainMenuController::OnDisabled() {
  // Forgetting the state makes the next SetMenuState take effect after the menu returns, even if
  // it asks for the same bars as before.
  currentState = MainMenuState::None;
}

// ---- Its bars

void MainMenuController::SetMenuState(MainMenuState next) {
  // Stores the new state and compares the old one in one step; a repeated state moves nothing.
  if (next == std::exchange(currentState, next)) return;
  menuAnimator->SetTop(next != MainMenuState::HideAll && next != MainMenuState::HideTopBar);
  const bool isAtHome = next == MainMenuState::ShowAll;
  menuAnimator->SetBot(isAtHome || next == MainMenuState::ShowBottomBar);
  // A result leads on by itself.
  if (isAtHome || next == MainMenuState::ShowTopBar) Homes->SetActive(isAtHome);
}

void MainMenuController::SetMenuBtn(MergeSceneType type) {
  const bool isPage = type == MergeSceneType::HOME;
  // Set silently, as the buttons follow a page that is already opening and should not open one
  // themselves.
  btnHome->SetSilently(isPage);
  btnSongList->SetSilently(!isPage);
  // The songs and social buttons share one bar, reached through the songs button. It goes out for
  // a type that is neither of the two.
  btnSonglistConl->objActiveBar->object().SetActive(type == btnSonglistConl->type ||
                                                    type == btnSocialConl->type);
  for (const Ref<MenuBtnControll>& button : {btnSonglistConl, btnSocialConl}) {
    if (button->type == type) button->SetActive();
  }
}

void MainMenuController::OpenSongs(bool isOn) {
  // A toggle also reports being switched off, when the other one takes over; only switching on
  // leads anywhere.
  if (isOn) btnSongList->object().Get<Orvane::Cantrels::SceneNavigationButton>()->OnClick();
}
void MainMenuController::OpenPage(bool isOn) {
  if (isOn) SSSceneManager::Instance()->Screen(kOldestPage);
}
// Only the home with the tabs has one for the shop.
void MainMenuController::OpenShop() {
  const Ref<OlderHome> home = OlderHome::Instance();
  const bool isShown = home && home->object().IsActiveInHierarchy();
  // The tab is used only while that home is on view. The leading colons are needed, since the
  // plain name would find this method instead of the free function.
  isShown ? home->OpenTab(MergeSceneType::SHOP) : ::OpenShop(ShopItemType::Diamond);
}

// ---- Its counters

void MainMenuController::OnLifeCountDown(Message& message) {
  constexpr int kMost = 59;
  const int* const left = message.data.As<int>();
  if (!left) return;
  // At zero there is nothing to wait for, and who has endless lives needs no countdown.
  const bool isShown = *left > 0 && lbLife2->Text() != "∞";
  goLifeCountdown2->SetActive(isShown);
  if (!isShown) return;
  char text[8];
  // 125 seconds give "02:05". Only the minutes are capped, which keeps the text within its buffer:
  // 3725 seconds are 62 minutes and 5 seconds and show as "59:05".
  std::snprintf(text, sizeof text, "%02d:%02d", std::min(*left / 60, kMost), *left % 60);
  lbLifeCountdown2->SetText(text);
}

// After a song, what it has brought rises beside the coins.
void MainMenuController::OnCoinChanged(Message& message) {
  constexpr float kWay = 40;
  const int gain = message.data.Or(ChangedData()).AddedData();
  // Spent coins and gains outside the result show no label.
  if (gain <= 0 || Cantrels::SceneManager::Instance()->CurrentScene() != Scenes::ResultUI) return;
  SceneObject& label = lblcoinAnim->object();
  // A second gain may come while the label still rises. The old tween has to go first, or its end
  // would hide the label in the middle of the new rise.
  KillTweens(label);
  label.SetLocalPosition({});
  label.SetActive(true);
  lblcoinAnim->SetText("+" + std::to_string(gain));
  TweenLocalY(label, kWay, kGainRises).SetDelay(kGainWaits).OnComplete([&label] { label.SetActive(false); });
}

// ---- The way to the battles

void MainMenuController::ActiveOnboardingOnline(Vec3 top, Vec3 bot, Vec3 end) {
  constexpr double kTapsAfter = 1;  // seconds
  for (const auto& [part, place] : {std::pair(tfTop, top), std::pair(tfBot, bot)}) {
    part->SetPosition(place);
    // Of the given place only the height remains: x and z go back to the middle of the parent. The
    // hand below keeps its own x and z in the world instead.
    part->SetLocalPosition({0, part->LocalPosition().y, 0});
  }
  const Vec3 hand = tfHand->Position();
  tfHand->SetPosition({hand.x, end.y, hand.z});
  goOnboardingOnline->SetActive(true);
  CallLater(kTapsAfter, [this] { onboardingAnm->PlayAnimation(); }, {.owner = goOnboardingOnline});
}

void MainMenuController::ShowSample() {
  SetMenuState(MainMenuState::ShowAll);
  SetMenuBtn(MergeSceneType::SONGLIST);
  // Has to be a number before the message below, because the endless sign would hide the
  // countdown. The 125 then shows as "02:05".
  lbLife2->SetText("3");
  MessageBus::Announce(Message(MessageBusType::TimeLifeCountDown, 125));
}
