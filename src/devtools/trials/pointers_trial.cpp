// The scene "Pointers": everything that points at something, to be tried by hand.

#include "base/bus/message_bus.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/song_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "engine/ui/ui_rect.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/bottom_tab_steps.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "onboarding/pointers/tutorial_boxes.h"
#include "onboarding/pointers/tutorial_popup.h"

// Most of the methods hand something to OnboardingManager or open a popup, and the state kept here
// is small: next_ moves on with each Point(), so that repeated calls wander through the elements.
class PointersTrial : public Component {
 public:
  // There must be at least one element, because Point() divides by their number, and at least four
  // entries in the bar, because PointAtBar() reads the places 0 to 3.
  std::vector<Ref<SceneObject>> elements, bar;  // the bar's in the order of the steps

  void OnCreated() override;
  // Hints are allowed just while this component is enabled; OnDisabled() takes the permission
  // back.
  void OnEnabled() override { OnboardingManager::Instance()->CanShowOnboarding = true; }
  void OnDisabled() override;

  void PointOnce() { Point(Localization::Get("new.onboarding.home.mission")); }
  void PointTwice();
  void PointAtBar();
  void PointAtPlay();
  void Lift(std::string name);
  void TellOfTab();
  void TellOfFavourites() {
    SV_Root::Instance()->LoadPopup("PopupTutorialResultScreen", MessageBoxDataModel());
  }

  // One of the earlier tutorials, over all this.
  void Open(std::string screen) { SSSceneManager::Instance()->PopUpNoShield(screen); }

  void ShowSample() { PointOnce(); }
  void ShowSampleLong();

 private:
  void Point(const std::string& text);
  size_t next_ = 0;
};

DESCRIBE(PointersTrial) {
  field("elements", &PointersTrial::elements).Required();
  field("bar", &PointersTrial::bar).Required();
  method("PointOnce", &PointersTrial::PointOnce);
  method("PointTwice", &PointersTrial::PointTwice);
  method("PointAtBar", &PointersTrial::PointAtBar);
  method("PointAtPlay", &PointersTrial::PointAtPlay);
  method("Lift", &PointersTrial::Lift);
  method("TellOfTab", &PointersTrial::TellOfTab);
  method("Open", &PointersTrial::Open);
  method("ShowSample", &PointersTrial::ShowSample);
  method("ShowSampleLong", &PointersTrial::ShowSampleLong);
  method("TellOfFavourites", &PointersTrial::TellOfFavourites);
}

// What the start of the game would have done.
void PointersTrial::OnCreated() {
  // The bus comes first, so that it is ready for whatever the later steps send or subscribe to.
  MessageBus::Instance()->Initialize();
  FireBaseConfigManager::Instance()->InitDefaultData();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  Orvane::SongManager::SongManager::LoadMainSongList();
}

void PointersTrial::OnDisabled() {
  const Ref<OnboardingManager> hints = OnboardingManager::Instance();
  if (!hints) return;  // the game ends
  // What is still waiting is dropped along with the permission, or hints for elements of this
  // scene would be left with the manager.
  hints->ClearAll();
  hints->CanShowOnboarding = false;
}

void PointersTrial::Point(const std::string& text) {
  // The counter goes up with each call and wraps by the remainder: with three elements the calls
  // point at 0, 1, 2 and then 0 again.
  const Ref<SceneObject> element = elements[next_++ % elements.size()];
  // An element with a height above 0 has its card at BOTTOM, any other at TOP; a height of exactly
  // 0 counts as lower.
  const bool isUpper = element->Position().y > 0;
  OnboardingManager::Instance()->Append({.rect = element,
                                         .text = text,
                                         .pos = isUpper ? OnboardingManager::BOTTOM : OnboardingManager::TOP,
                                         .delay = 0.25f});
}

void PointersTrial::ShowSampleLong() {
  // Hints are appended, so the earlier ones are cleared first; else the long sentence would have
  // to come after them.
  OnboardingManager::Instance()->ClearAll();
  Point("Small tasks, good rewards, and a very long sentence that needs three lines of the card");
}

// Two hints are appended without a pause, to try how the second follows the first. With more than
// one element they point at different ones.
void PointersTrial::PointTwice() {
  PointOnce();
  PointOnce();
}

void PointersTrial::PointAtBar() {
  // The places are fixed: shop, missions, battle, discover. Another order in the scene's list
  // would put a step on the wrong tab.
  OnboardingCosmeticShopBottom().Execute(bar[0]);
  OnboardingMissionBottom().Execute(bar[1]);
  OnboardingBattleBottom().Execute(bar[2]);
  OnboardingDiscoverBottom().Execute(bar[3]);
}

// The card lies over some of the others, and stays.
void PointersTrial::PointAtPlay() {
  Orvane::Cantrels::SongCardUGUI& card = *FindOfType<Orvane::Cantrels::SongCardUGUI>(true);
  // The card may have been switched off until now, so it is made active before its tutorial is
  // triggered.
  card.object().SetActive(true);
  card.TriggerPlayTutorial();
}

// The name is looked for below this component's own object, so only something within this part of
// the scene can be lifted out.
void PointersTrial::Lift(std::string name) {
  SV_Root::Instance()->LoadPopup("TutorialPopup", TutorialPopupData{.rect = object().FindBelow(name),
                                                                    .content = Localization::Get("315")});
}

void PointersTrial::TellOfTab() {
  preferences().Delete(PopupTutorialMainMenu::kShown);  // as if for the first time
  SV_Root::Instance()->LoadPopup("PopupTutorialMainMenu", MsgTransformPos{.ValueString = "4|1|140|0"});
}
