#include "rankings/profile/user_profile_ugui.h"

#include "analytics/analytics_helper.h"
#include "catalogue/assets/resources_manager.h"
#include "config/holder/home_tab.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

using Orvane::ResourcesManager;

DESCRIBE(UserProfileUGUI) {
  field("txtName", &UserProfileUGUI::txtName);
  field("txtLevel", &UserProfileUGUI::txtLevel);
  field("txtStar", &UserProfileUGUI::txtStar);
  field("txtCrown", &UserProfileUGUI::txtCrown);
  field("txtLanguage", &UserProfileUGUI::txtLanguage);
  field("txtExperience", &UserProfileUGUI::txtExperience);
  field("ImgAvatar", &UserProfileUGUI::ImgAvatar);
  field("imgFlag", &UserProfileUGUI::imgFlag);
  field("imageFrameAvatar", &UserProfileUGUI::imageFrameAvatar);
  field("expSlider", &UserProfileUGUI::expSlider);
  field("closeButton", &UserProfileUGUI::closeButton);
  field("IsIncludeLocalizationLevel", &UserProfileUGUI::IsIncludeLocalizationLevel);
  field("settings", &UserProfileUGUI::settings);
  method("OnCloseUserProfile", &UserProfileUGUI::OnCloseUserProfile);
  method("OnSettingsClicked", &UserProfileUGUI::OnSettingsClicked);
}

namespace {

constexpr float kEngagedAfter = 3;  // seconds
constexpr MessageBusType kProfileNews[] = {MessageBusType::SwitchBackToHome, MessageBusType::LogedIntoServer,
                                           MessageBusType::SetUserAvatar, MessageBusType::SetUsername};

void WriteProfileText(const Ref<TextOrv>& text, const std::string& value) {
  if (text) text->SetPlainText(value);
}
void ShowProfilePicture(const Ref<Image>& image, const Ref<Sprite>& sprite) {
  if (!image) return;
  image->object().SetActive(bool(sprite));
  if (sprite) image->sprite = sprite;
}

}  // namespace

void UserProfileUGUI::OnEnabled() {
  for (const MessageBusType news : kProfileNews) MessageBus::Hear(news, this, &UserProfileUGUI::OnRefreshUI);
  MessageBus::Hear(MessageBusType::LanguageChanged, this, &UserProfileUGUI::UpdateLanguage);
  PlayerBalances().level.Watch(this, [this](const PlayerLevel&) { Refresh(); });
  ShowLanguage();
  // The small picture isn't what a player engages with.
  if (txtName)
    engagement_ = CallLater(
        kEngagedAfter, [] { Orvane::Utils::AnalyticsHelper::Instance().LogProfileEngagement(); }, {.owner = this});
}
void UserProfileUGUI::OnDisabled() {
  engagement_.Stop();
}

void UserProfileUGUI::OnRefreshUI(Message&) {
  Refresh();
}
void UserProfileUGUI::UpdateLanguage(Message&) {
  Refresh();
  ShowLanguage();
}

void UserProfileUGUI::Refresh() {
  PlayerDataService& service = *PlayerDataService::Instance();
  const PlayerDataModel& player = service.GetPlayerData();
  const ResourcesManager& pictures = *ResourcesManager::Instance();
  WriteProfileText(txtName, player.username.empty() ? Localization::Get("Guest") : player.username);
  const std::string level = std::to_string(player.levelNew);
  WriteProfileText(txtLevel, IsIncludeLocalizationLevel ? FillText("198", "-", level) : level);
  const int needed = player.NextLevelXP();
  if (expSlider) expSlider->SetSilently(needed > 0 ? float(player.xp) / float(needed) : 1);
  WriteProfileText(txtExperience, std::to_string(player.xp) + " / " + std::to_string(needed));
  WriteProfileText(txtStar, std::to_string(player.GetTotalStar()));
  WriteProfileText(txtCrown, std::to_string(player.GetTotalCrown()));
  ShowProfilePicture(imgFlag, player.country.empty() ? nullptr : pictures.GetCountryFlag(player.country));
  ShowProfilePicture(ImgAvatar, pictures.GetAvatar(player.AvatarId()));
  if (closeButton) closeButton->object().SetActive(service.IsHideBottomBar());
  if (settings) settings->SetActive(HasResource("templates/StateView/Popups/UserProfilerPopup"));
  ShowProfilePicture(imageFrameAvatar, pictures.GetAvatarFrame(player.levelNew));
}

void UserProfileUGUI::ShowLanguage() {
  WriteProfileText(txtLanguage, Localization::language());
}

void UserProfileUGUI::OnCloseUserProfile() {
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
}
void UserProfileUGUI::OnSettingsClicked() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::UserProfilerPopup, true);
}
