/*
 * Offers a free cosmetic, from the button at home to the popup. Waiting decides whether a gift is
 * due; the button shows a dot for it and, when clicked, opens the popup with the gift as its data.
 * The popup unlocks nothing itself: it announces UnlockFreeCosmetic, and UGUI_Shop does the
 * unlocking and equipping. That page answers with EquipRewardCosmetic, on which the button checks
 * its dot again.
 */
#include "shop/cosmetics/reward_cosmetic_shop.h"

#include "audio/audio_effect_manager.h"
#include "base/bus/message_bus.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "shop/cosmetics/cosmetic_shop_event_tracking.h"

DESCRIBE(RewardCosmeticShop) {
  base<SVView>();
  field("titleTxt", &RewardCosmeticShop::titleTxt).Required();
  field("congratText", &RewardCosmeticShop::congratText).Required();
  field("iconReward", &RewardCosmeticShop::iconReward).Required();
  method("OnEquipClicked", &RewardCosmeticShop::OnEquipClicked);
  method("ShowSample", &RewardCosmeticShop::ShowSample);
  method("ShowSampleBackground", &RewardCosmeticShop::ShowSampleBackground);
}

ConfigCosmeticsShop::Row RewardCosmeticShop::Waiting() {
  const ABCosmeticShop& shop = ABTestManager::Instance()->CosmeticShop();
  // The count must have reached requiredME: with 3 required, 2 gives no gift and 3 does.
  if (!shop.enable || preferences().GetInt(PreferenceKey::kMeStarts) < shop.requiredME) return nullptr;
  const auto gift = ConfigManager::Instance()->CosmeticsShop->GetCosmeticById(shop.idRewardTile);
  const ShopData& owned = Profile().ShopData();
  // No gift either when the table doesn't know the configured id, or when the player's progress
  // says it was already given in full.
  return gift && owned.GetItemProgress(gift->id) != ShopData::kGivenInFull ? gift : nullptr;
}

void RewardCosmeticShop::OnSet(const Any& data) {
  // Logged before the check, so a popup without a cosmetic is counted too.
  CosmeticShopEventTracking::LogPopupRewardCosmeticShown();
  // Data that holds no row leaves this null, and OnEquipClicked then announces nothing.
  _cosmetic = data.Or(ConfigCosmeticsShop::Row());
  if (!_cosmetic) return LogError("xxx no cosmetic object");
  titleTxt->SetText(Localization::Get(_cosmetic->IsTileSet() ? "1346" : "1347"));
  congratText->SetText(Localization::Get(_cosmetic->IsTileSet() ? "1348" : "1349"));
  iconReward->UpdateImageURL(_cosmetic->Icon());
}

void RewardCosmeticShop::OnEquipClicked() {
  CosmeticShopEventTracking::LogPopupRewardCosmeticReceived();
  // The row travels with the message, so the listener needn't know of the popup, which closes
  // right after.
  if (_cosmetic) MessageBus::Announce(Message(MessageBusType::UnlockFreeCosmetic, _cosmetic));
  OnClose();
}

void RewardCosmeticShop::ShowSample() {
  // Goes through OnSet as a real opening does, so the shown event is logged here as well.
  OnSet(ConfigManager::Instance()->CosmeticsShop->GetCosmeticById(106));
}
void RewardCosmeticShop::ShowSampleBackground() {
  OnSet(ConfigManager::Instance()->CosmeticsShop->GetCosmeticById(205));
}

// Leads from home to what can be worn, with a dot while a gift waits there. Only players of the experiment
// see it.
class CosmeticShopButton : public Component {
 public:
  Ref<SceneObject> notiObj;

  void OnCreated() override {
    // Both kinds of news can change the progress that Waiting looks at: a gift was taken, or a
    // sync brought other player data.
    MessageBus::Subscribe(MessageBusType::EquipRewardCosmetic, this, &CosmeticShopButton::OnNews);
    MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, this, &CosmeticShopButton::OnNews);
    object().SetActive(ABTestManager::Instance()->EnableCosmeticShop());
  }
  void OnEnabled() override { ShowDot(); }
  void OnClick() {
    using Cantrels::SceneManager;
    AudioEffectManager::Instance()->PlayTabChange();
    CosmeticShopEventTracking::LogBottomClickShopTab();
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::COSMETIC_SHOP));
    // Set before the popup opens and before items are toggled, because LogShopItemPreview reports
    // only at this location.
    SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::shop);
    // Asked afresh rather than read from the dot, and the popup gets the very row that was found.
    if (const auto gift = RewardCosmeticShop::Waiting())
      SceneManager::Instance()->OpenPopup(Scenes::RewardCosmeticShop, gift);
  }

 private:
  void ShowDot() { notiObj->SetActive(RewardCosmeticShop::Waiting() != nullptr); }
  void OnNews(Message&) { ShowDot(); }
};
DESCRIBE(CosmeticShopButton) {
  field("notiObj", &CosmeticShopButton::notiObj).Required();
  method("OnClick", &CosmeticShopButton::OnClick);
}
