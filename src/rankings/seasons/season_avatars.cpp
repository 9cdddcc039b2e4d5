// The player's picture in battles, chosen among those that were won.

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/assets/resources_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/player_portrait.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/avatar_notification.h"
#include "rankings/seasons/ranking_requests.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

DESCRIBE(AvatarNotification) {
  // It may stay unset; the dot then speaks for the whole collection instead of one picture.
  field("id", &AvatarNotification::id);
  field("notification", &AvatarNotification::notification).Required();
}

namespace {

constexpr std::string_view kAccount = "Facebook";

std::string SocialId() {
  return Profile().facebook_id;
}
// "" stands for the account's own picture.
std::string ChosenAvatar() {
  // An empty choice becomes the id under which the chooser lists the account's picture, the
  // account id followed by "Facebook", so that OnSet can find it among the items by plain
  // comparison.
  const std::string& chosen = APIRankingController::Instance()->Avatar();
  const std::string account = SocialId();
  return chosen.empty() && !account.empty() ? account + std::string(kAccount) : chosen;
}

}  // namespace

// ---- A dot beside what is new

std::vector<std::string> AvatarNotification::GetListCacheAvatar() {
  const std::string seen = preferences().GetText(APIRankingController::AVATAR_NOTIFICATION_PLAYER_PREFS);
  // The seen ids are kept as one text with '|' between them. An empty text is handled apart, so
  // that nothing seen gives a list without entries.
  return seen.empty() ? std::vector<std::string>() : Split(seen, '|');
}

void AvatarNotification::OnEnabled() {
  // The chooser announces this when it is hidden, see OnDisabled there.
  MessageBus::Hear(MessageBusType::SetUserAvatar, this, &AvatarNotification::OnSeen);
  Refresh();
}

// Without an id, one owned picture that was not seen is enough for the dot. With an id, that
// picture itself must be both owned and unseen: with A seen and A and B owned, the dot is on for B
// and for the collection, and off for A and for a C that is not owned.
void AvatarNotification::Refresh() {
  const std::vector<std::string> seen = GetListCacheAvatar();
  const std::vector<std::string>& owned = APIRankingController::Instance()->RankingData().allAvatar;
  const auto isNew = [&seen](const std::string& one) { return std::ranges::find(seen, one) == seen.end(); };
  notification->SetActive(id.empty() ? std::ranges::any_of(owned, isNew)
                                     : isNew(id) && std::ranges::find(owned, id) != owned.end());
}

// ---- One picture

class BattleRankingSeasonAvatarItem : public Component {
 public:
  Ref<LoadWebImage> avatar;
  Ref<VisualState> stateType;  // one for each rarity
  Ref<TextOrv> typeTxt;
  Ref<AvatarNotification> avatarNotification;
  Ref<SceneObject> selected;
  Event<BattleRankingSeasonAvatarItem&> OnSelectedAvatar;

  const std::string& id() const { return id_; }
  const std::string& urlAvatar() const { return avatar->Address(); }
  void InitUI(const std::string& id);
  void StateSelected(bool isSelected) { selected->SetActive(isSelected); }
  void OnAvatar_Click() { OnSelectedAvatar(*this); }

 private:
  std::string id_;
};

DESCRIBE(BattleRankingSeasonAvatarItem) {
  using Item = BattleRankingSeasonAvatarItem;
  field("avatar", &Item::avatar).Required();
  field("stateType", &Item::stateType).Required();
  field("typeTxt", &Item::typeTxt).Required();
  field("avatarNotification", &Item::avatarNotification).Required();
  field("selected", &Item::selected).Required();
  method("OnAvatar_Click", &Item::OnAvatar_Click);
}

void BattleRankingSeasonAvatarItem::InitUI(const std::string& id) {
  id_ = id;
  avatar->SetAddress(BattleAvatarAddress(id, ""));
  const std::string rarity = APIRankingController::GetStorageAvatar(id);
  stateType->SetState(rarity);
  stateType->RefreshState();
  typeTxt->SetText(RarityName(rarity));
  // The id has to be set before Refresh, which would otherwise judge this dot by the whole
  // collection.
  avatarNotification->id = id;
  avatarNotification->Refresh();
  StateSelected(false);
}

// ---- The chooser

class BattleRankingSeasonAvatarPopup : public SVView {
 public:
  Ref<SceneObject> parent, prefab, empty;
  Ref<LoadWebImage> avatar;  // the chosen one, large

  void OnSet(const Any& data) override;  // the ids of those that were won
  void BtnClose_Click() { OnClose(); }
  void OnClose() override;
  void OnDisabled() override;

  void ShowSample() {
    OnSet(std::vector<std::string>{"Common_Note", "Rare_Fox", "Epic_Owl", "Legendary_Moon"});
  }
  void ShowSampleLong();
  void ShowSampleEmpty() { OnSet(std::vector<std::string>()); }

 private:
  void HandleSelectedAvatar(BattleRankingSeasonAvatarItem& item);
  void Select(BattleRankingSeasonAvatarItem& item);
  void LogEventPopupClosed() const;

  std::vector<Ref<BattleRankingSeasonAvatarItem>> items_;
  // The item that carries the mark; none until Select was called for the present list.
  Ref<BattleRankingSeasonAvatarItem> previous;
  // Whether there is something to announce and save once the popup is hidden; OnDisabled reads and
  // clears it.
  bool selectedAvatar = false;
};

DESCRIBE(BattleRankingSeasonAvatarPopup) {
  using Popup = BattleRankingSeasonAvatarPopup;
  base<SVView>();
  field("parent", &Popup::parent).Required();
  field("prefab", &Popup::prefab).Required();
  field("empty", &Popup::empty).Required();
  field("avatar", &Popup::avatar).Required();
  method("BtnClose_Click", &Popup::BtnClose_Click);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}

// Builds the list anew each time, so it can be called again for a popup that is already filled.
// Data of another type leaves everything as it was.
void BattleRankingSeasonAvatarPopup::OnSet(const Any& data) {
  const auto* const owned = data.As<std::vector<std::string>>();
  if (!owned) return;
  std::vector<std::string> ids = *owned;
  if (const std::string account = SocialId(); !account.empty()) {
    const std::string own = account + std::string(kAccount);
    // The account's own picture comes first, and is added only where the list lacks it: account
    // "42" gives "42Facebook", which a list that has it already doesn't get twice.
    if (std::ranges::find(ids, own) == ids.end()) ids.insert(ids.begin(), own);
  }
  for (const Ref<BattleRankingSeasonAvatarItem>& old : items_) Destroy(old->object());
  items_.clear();
  // It belongs to the old list; kept, it would make Select and HandleSelectedAvatar work with an
  // item that is gone.
  previous = {};
  selectedAvatar = false;
  empty->SetActive(ids.empty());
  // Until then it is the one at home.
  const std::string& atHome = Profile().AvatarId();
  avatar->defaultSprite = Orvane::ResourcesManager::Instance()->GetAvatar(atHome);
  // Cleared so that nothing of an earlier filling remains. Select sets the address again in the
  // loop below if the chosen id is in the list; if it is not, the default picture set above stays.
  avatar->SetAddress("");
  const std::string chosen = ChosenAvatar();
  for (const std::string& id : ids) {
    SceneObject& made = Instantiate(*prefab, parent.Get());
    made.SetActive(true);
    BattleRankingSeasonAvatarItem& item = *made.Get<BattleRankingSeasonAvatarItem>();
    item.InitUI(id);
    item.OnSelectedAvatar.Add(this, &BattleRankingSeasonAvatarPopup::HandleSelectedAvatar);
    items_.emplace_back(item);
    // Select and not HandleSelectedAvatar: this marks the choice that already holds, and must not
    // store it as a new one.
    if (id == chosen) Select(item);
  }
  // Now all of them have been seen; their dots stay for this visit.
  selectedAvatar = !ids.empty();
  APIRankingController::Instance()->SetAvatar(APIRankingController::Instance()->Avatar());
}

void BattleRankingSeasonAvatarPopup::HandleSelectedAvatar(BattleRankingSeasonAvatarItem& item) {
  // A tap on the marked item changes nothing, so it is not stored again either.
  if (previous == &item) return;
  Select(item);
  selectedAvatar = true;
  // The way back from ChosenAvatar: the account's picture is stored as an empty text, not under
  // the id its item has in the list.
  const bool isAccount = APIRankingController::GetStorageAvatar(item.id()) == kAccount;
  APIRankingController::Instance()->SetAvatar(isAccount ? "" : item.id());
}

// Changes only what is seen, the mark and the large picture; storing the choice is left to
// HandleSelectedAvatar. The old mark goes first, so that one item at most carries it.
void BattleRankingSeasonAvatarPopup::Select(BattleRankingSeasonAvatarItem& item) {
  if (previous) previous->StateSelected(false);
  previous = item;
  item.StateSelected(true);
  avatar->SetAddress(item.urlAvatar());
}

void BattleRankingSeasonAvatarPopup::OnClose() {
  // Asked before the base class closes the view, and logged only for a popup that was really
  // shown.
  if (IsShown()) LogEventPopupClosed();
  SVView::OnClose();
}

void BattleRankingSeasonAvatarPopup::LogEventPopupClosed() const {
  const std::string& chosen = APIRankingController::Instance()->Avatar();
  const bool isAccount = chosen.empty() || APIRankingController::GetStorageAvatar(chosen) == kAccount;
  // Three outcomes: a won picture in small letters, such as "rare_fox"; "fb" for the account's
  // picture; "default" where neither a choice nor an account exists.
  const std::string id = !isAccount ? ToLower(chosen) : SocialId().empty() ? "default" : "fb";
  Orvane::Utils::AnalyticsHelper::Instance().LogAvatarChangeClosed(int(items_.size()), id);
}

void BattleRankingSeasonAvatarPopup::OnDisabled() {
  // Reading and clearing in one step keeps a second hiding from announcing and saving again,
  // unless the list was filled or a picture chosen in between.
  if (!std::exchange(selectedAvatar, false)) return;
  MessageBus::Announce(Message(MessageBusType::SetUserAvatar));
  PlayerDataService::Instance()->ForceSave(true);
}

void BattleRankingSeasonAvatarPopup::ShowSampleLong() {
  std::vector<std::string> many;
  // The number at the end keeps the 24 ids apart while the rarities take turns: Common_Note0,
  // Rare_Fox1, up to Legendary_Moon23.
  for (int i = 0; i < 24; ++i)
    many.push_back(std::vector{"Common_Note", "Rare_Fox", "Epic_Owl", "Legendary_Moon"}[size_t(i % 4)] +
                   std::to_string(i));
  OnSet(many);
}
