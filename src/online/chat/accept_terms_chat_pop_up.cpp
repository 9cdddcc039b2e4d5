/*
 * Asks for agreement to the chat terms and calls back once it is given. OnSet copies the caller's
 * data and fills the view from it. The toggle only changes how the accept button looks;
 * OnAcceptClicked reads the toggle itself and either confirms or lights up the spot that was
 * missed. The copied data also marks that an answer is awaited: OnClose drops it, and without it a
 * press on accept does nothing.
 */
#include "online/chat/accept_terms_chat_pop_up.h"

#include "actions/actions.h"
#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "engine/time/tween.h"

DESCRIBE(AcceptTermsChatPopUp) {
  using Terms = AcceptTermsChatPopUp;
  base<SVView>();
  field("title", &Terms::title).Required();
  field("content", &Terms::content).Required();
  field("closeBtn", &Terms::closeBtn).Required();
  field("termsLink", &Terms::termsLink).Required();
  field("toggle", &Terms::toggle).Required();
  field("accept", &Terms::accept).Required();
  field("checkLight", &Terms::checkLight).Required();
  method("OnToggled", &Terms::OnToggled);
  method("OnAcceptClicked", &Terms::OnAcceptClicked);
  method("OnTermsClicked", &Terms::OnTermsClicked);
  method("ShowSample", &Terms::ShowSample);
}

namespace {

constexpr float kNotYet = 0.4f;
constexpr float kLightGrows = 0.5f;  // seconds

const std::string& TermsAddress() {
  return Norq::GameConfig::GameConfigManager::Shared().GameInfo->TermOfServiceUrl;
}

}  // namespace

void AcceptTermsChatPopUp::OnEnabled() {
  SVView::OnEnabled();
  // A view that is shown again starts unticked, and OnToggled is called by hand so that the
  // button's look agrees with it.
  toggle->SetSilently(false);
  OnToggled(false);
}

void AcceptTermsChatPopUp::OnSet(const Any& data) {
  data_ = nullptr;
  if (const auto* const given = data.As<AcceptTermsChatPopupData>())
    data_ = std::make_shared<AcceptTermsChatPopupData>(*given);
  else LogWarning("Data is null!");
  title->SetText(data_ ? data_->title : "");
  content->SetText(data_ ? data_->content : "");
  closeBtn->SetActive(!data_ || data_->showClose);
  termsLink->SetActive(!TermsAddress().empty());
}

void AcceptTermsChatPopUp::OnClose() {
  data_ = nullptr;
  SVView::OnClose();
}

void AcceptTermsChatPopUp::OnToggled(bool isOn) {
  accept->alpha = isOn ? 1 : kNotYet;
}

void AcceptTermsChatPopUp::OnAcceptClicked() {
  if (!data_) return;
  if (toggle->IsOn()) {
    // Taken out before closing, because OnClose lets go of the data that holds it.
    const auto confirmed = data_->OnConfirm;
    OnClose();
    if (confirmed) confirmed();
    return;
  }
  // While the light still grows, another press doesn't start it over.
  if (IsTweening(*checkLight)) return;
  Image& light = *checkLight->Get<Image>();
  light.colour.a = 1;
  checkLight->SetLocalScale(0.6f);
  TweenScale(*checkLight, 1.6f, kLightGrows);
  TweenAlpha(light, 0, kLightGrows);
}

void AcceptTermsChatPopUp::OnTermsClicked() {
  Orvane::ActionSystem::OpenPage(TermsAddress());
}

void AcceptTermsChatPopUp::ShowSample() {
  OnSet(AcceptTermsChatPopupData{.title = Localization::Get("1076"), .content = Localization::Get("1077")});
}
