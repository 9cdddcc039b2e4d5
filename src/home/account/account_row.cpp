#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/ui/ui_rect.h"
#include "base/bus/message_bus.h"
#include "home/account/account_texts.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "services/sign_in.h"
#include "ui/text/text_orv.h"

// The way to the account on the player's page: an invitation, or their name and how their copy stands. There is no row
// where nobody could sign in.
class AccountRow : public Component {
 public:
  Ref<SceneObject> row;
  Ref<TextOrv> label, state;

  void OnEnabled() override;
  void OnFrame() override;
  void OnClick() { SV_Root::Instance()->LoadPopup("AccountPopup"); }

 private:
  void Show();
  void OnNews(Message&) { Show(); }

  std::optional<CloudAccount::State> shown_;
  bool isNamed_ = false;
};

DESCRIBE(AccountRow) {
  field("row", &AccountRow::row).Required();
  field("label", &AccountRow::label).Required();
  field("state", &AccountRow::state).Required();
  method("OnClick", &AccountRow::OnClick);
}

std::string AccountStateText(CloudAccount::State state) {
  switch (state) {
    case CloudAccount::State::Saving: return Localization::Get("CopySaving");
    case CloudAccount::State::Waiting: return Localization::Get("CopyWaiting");
    case CloudAccount::State::Unreadable: return Localization::Get("CopyUnreadable");
    default: return Localization::Get("CopySaved");
  }
}

void AccountRow::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::LogedIntoServer, MessageBusType::LogedOutServer,
                                    MessageBusType::LanguageChanged, MessageBusType::SwitchGameMode})
    MessageBus::Hear(news, this, &AccountRow::OnNews);
  Show();
}

void AccountRow::OnFrame() {
  if (isNamed_ && CloudAccount::Instance()->CurrentState() != shown_) Show();
}

void AccountRow::Show() {
  row->SetActive(SignInWithAppleHelper::IsActive());
  if (!row->IsActive()) return;
  isNamed_ = CloudAccount::IsSignedIn();
  state->object().SetActive(isNamed_);
  constexpr float kUp = 14;  // makes room for the line below
  RectOf(label->object()).position.y = isNamed_ ? kUp : 0;
  if (!isNamed_) return label->SetText(Localization::Get("KeepProgress"));
  shown_ = CloudAccount::Instance()->CurrentState();
  label->SetPlainText(PlayerDataService::Instance()->GetPlayerData().facebook_name);
  state->SetText(AccountStateText(*shown_));
}
