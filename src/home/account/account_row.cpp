/*
 * Shows one row in one of two forms: an invitation to keep progress, or the player's name with the
 * state of their copy below it. Enabling, another player, a finished sync and a new language all
 * end in Show, which sets the row up again from current data. Changes of the copy's state are not
 * heard but polled in OnFrame, against the state that Name last wrote.
 */
#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/ui/ui_rect.h"
#include "home/account/account_texts.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "services/sign_in.h"
#include "ui/text/text_orv.h"

// The way to the account on the player's page: an invitation, or their name and how their copy stands. There
// is no row where nobody could sign in.
class AccountRow : public Component {
 public:
  Ref<SceneObject> row;
  Ref<TextOrv> label, state;

  void OnCreated() override {
    whoPlays().onAnother.Add(this, [this](AnotherPlays) { Show(); });
  }
  void OnEnabled() override;
  void OnFrame() override;
  void OnClick() { SV_Root::Instance()->LoadPopup("AccountPopup"); }
  void ShowSample();
  void ShowSampleLong();

 private:
  void Show();
  void Name(const std::string& name, CloudAccount::State its);
  void OnNews(Message&) { Show(); }

  // Empty until Name first runs, and an empty optional equals no state, so it can't pass for one
  // already shown.
  std::optional<CloudAccount::State> shown_;
  // Set by Show alone. The samples call Name directly, so with nobody signed in OnFrame leaves
  // them standing.
  bool isNamed_ = false;
};

DESCRIBE(AccountRow) {
  field("row", &AccountRow::row).Required();
  field("label", &AccountRow::label).Required();
  field("state", &AccountRow::state).Required();
  method("OnClick", &AccountRow::OnClick);
  method("ShowSample", &AccountRow::ShowSample);
  method("ShowSampleLong", &AccountRow::ShowSampleLong);
}

std::string AccountStateText(CloudAccount::State state) {
  switch (state) {
    case CloudAccount::State::Saving: return Localization::Get("CopySaving");
    case CloudAccount::State::Waiting: return Localization::Get("CopyWaiting");
    case CloudAccount::State::Unreadable: return Localization::Get("CopyUnreadable");
    // Saved comes here, as does any state without a text of its own.
    default: return Localization::Get("CopySaved");
  }
}

void AccountRow::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::PlayerDataSyncFinished, MessageBusType::LanguageChanged})
    MessageBus::Hear(news, this, &AccountRow::OnNews);
  // Whatever changed while the row was disabled is caught up with here.
  Show();
}

void AccountRow::OnFrame() {
  if (isNamed_ && CloudAccount::Instance()->CurrentState() != shown_) Show();
}

void AccountRow::Show() {
  row->SetActive(SignInWithAppleHelper::IsActive());
  // A hidden row needs no texts, so the sign-in state isn't even asked for.
  if (!row->IsActive()) return;
  isNamed_ = CloudAccount::IsSignedIn();
  if (isNamed_) return Name(Profile().facebook_name, CloudAccount::Instance()->CurrentState());
  state->object().SetActive(false);
  // Undoes the lift from Name: without a state line the label goes from 14 back to 0.
  RectOf(label->object()).position.y = 0;
  label->SetText(Localization::Get("KeepProgress"));
}

void AccountRow::Name(const std::string& name, CloudAccount::State its) {
  constexpr float kUp = 14;  // makes room for the line below
  // Must be noted on each call, or OnFrame would find a difference and call Show every frame.
  shown_ = its;
  state->object().SetActive(true);
  state->SetText(AccountStateText(its));
  RectOf(label->object()).position.y = kUp;
  label->SetPlainText(name);
}

void AccountRow::ShowSample() {
  row->SetActive(true);
  Name("Clara", CloudAccount::State::Saved);
}
void AccountRow::ShowSampleLong() {
  row->SetActive(true);
  Name("Maximiliane von Hohenstein-Waldenburg", CloudAccount::State::Unreadable);
}
