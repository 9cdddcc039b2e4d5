/*
 * Turns one MainMenuState into the places of both bars and the room of the content. InitState
 * places them directly; later states come over the bus and, if they differ from currentState, go
 * on to RefreshPanelState. The bottom bar also depends on IsTabBarThere, which is asked each time,
 * so RefreshPanelState can change the layout even when the state is the same.
 */
#include "home/shell/layout_controller.h"

#include "engine/data/describe.h"
#include "home/shell/home_tabs.h"

DESCRIBE_ENUM(MainMenuState) {
  using enum MainMenuState;
  value("HideAll", HideAll);
  value("ShowTopBar", ShowTopBar);
  value("ShowBottomBar", ShowBottomBar);
  value("ShowAll", ShowAll);
  value("None", None);
  value("HideTopBar", HideTopBar);
}
DESCRIBE(LayoutController) {
  field("animTop", &LayoutController::animTop).Required();
  field("animBot", &LayoutController::animBot).Required();
  field("content", &LayoutController::content);
}

namespace {

bool HasTop(MainMenuState state) {
  return state == MainMenuState::ShowTopBar || state == MainMenuState::ShowAll;
}
bool HasBottom(MainMenuState state) {
  return (state == MainMenuState::ShowBottomBar || state == MainMenuState::ShowAll) && IsTabBarThere();
}

}  // namespace

void LayoutController::OnEnabled() {
  MessageBus::Hear(MessageBusType::SetMainMenuState, this, &LayoutController::OnSetMainMenuState);
}

void LayoutController::OnSetMainMenuState(Message& message) {
  const MainMenuState* const state = message.data.As<MainMenuState>();
  if (!state) return LogError("obj null, set state layout error");
  if (*state == currentState) return;
  // Stored first, for RefreshPanelState reads the state from here.
  currentState = *state;
  RefreshPanelState();
}

void LayoutController::InitState(MainMenuState state) {
  currentState = state;
  animTop->Place(HasTop(state));
  animBot->Place(HasBottom(state));
  // Follows the bar, not the state alone: with ShowAll but no tab bar, HasBottom is false and the
  // content is told that the bottom is hidden.
  if (content) content->SetStateHideBottom(!HasBottom(state));
}

void LayoutController::RefreshPanelState() {
  // Neither value describes a layout here, so the bars and the content stay as they are.
  if (currentState == MainMenuState::None || currentState == MainMenuState::HideTopBar)
    return LogError("Fail to set State MainMenu, currentState : " + std::string(EnumName(currentState)));
  animTop->SetActiveLocal(HasTop(currentState));
  if (currentState == MainMenuState::HideAll) {
    animBot->SetActive(false);
  } else {
    animBot->SetActiveLocal(HasBottom(currentState));
  }
  if (content) content->SetStateHideBottom(!HasBottom(currentState));
}
