/*
 * Shows the player's profile in layouts that may have only some of its parts: no field is
 * required, and each is tested before it is written. Refresh writes what comes from the profile,
 * ShowWays decides which buttons lead anywhere, and ShowLanguage sets the language's name and
 * flag. OnEnabled subscribes to the level and to several messages, so a change made elsewhere
 * comes back here as another Refresh. The click handlers only open popups or pages or announce a
 * message; they don't write to the profile themselves.
 */
#include "rankings/profile/user_profile_ugui.h"

#include "actions/actions.h"
#include "ads/consent/cmp_wrapper.h"
#include "analytics/analytics_helper.h"
#include "catalogue/assets/resources_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/framework/game_config_manager.h"
#include "config/framework/game_info.h"
#include "config/holder/home_tab.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/language_names.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

using Orvane::ResourcesManager;

DESCRIBE(UserProfileUGUI) {
  field("txtName", &UserProfileUGUI::txtName);
  field("txtLevel", &UserProfileUGUI::txtLevel);
  field("txtStar", &UserProfileUGUI::txtStar);
  field("txtCrown", &UserProfileUGUI::txtCrown);
  field("txtSongs", &UserProfileUGUI::txtSongs);
  field("txtScore", &UserProfileUGUI::txtScore);
  field("txtLanguage", &UserProfileUGUI::txtLanguage);
  field("txtExperience", &UserProfileUGUI::txtExperience);
  field("ImgAvatar", &UserProfileUGUI::ImgAvatar);
  field("imgFlag", &UserProfileUGUI::imgFlag);
  field("imgLanguageFlag", &UserProfileUGUI::imgLanguageFlag);
  field("snowObj", &UserProfileUGUI::snowObj);
  field("imageFrameAvatar", &UserProfileUGUI::imageFrameAvatar);
  field("expSlider", &UserProfileUGUI::expSlider);
  field("closeButton", &UserProfileUGUI::closeButton);
  field("IsIncludeLocalizationLevel", &UserProfileUGUI::IsIncludeLocalizationLevel);
  field("settings", &UserProfileUGUI::settings);
  field("battlePicture", &UserProfileUGUI::battlePicture);
  field("rating", &UserProfileUGUI::rating);
  field("_privacyLinkButton", &UserProfileUGUI::_privacyLinkButton);
  field("privactOptionsBtn", &UserProfileUGUI::privactOptionsBtn);
  method("OnCloseUserProfile", &UserProfileUGUI::OnCloseUserProfile);
  method("OnSettingsClicked", &UserProfileUGUI::OnSettingsClicked);
  method("OnEditProfileClicked", &UserProfileUGUI::OnEditProfileClicked);
  method("OnEditAvatarClicked", &UserProfileUGUI::OnEditAvatarClicked);
  method("OnLevelClicked", &UserProfileUGUI::OnLevelClicked);
  method("OnChooseLanguageClicked", &UserProfileUGUI::OnChooseLanguageClicked);
  method("OnBattleRankingSeasonAvatarPopup", &UserProfileUGUI::OnBattleRankingSeasonAvatarPopup);
  method("OnShowPopupRating", &UserProfileUGUI::OnShowPopupRating);
  method("OnClickPrivacyLink", &UserProfileUGUI::OnClickPrivacyLink);
  method("OnEditPrivacyOptions", &UserProfileUGUI::OnEditPrivacyOptions);
}

namespace {

const Norq::GameConfig::GameInfo& GameInfo() {
  return *Norq::GameConfig::GameConfigManager::Shared().GameInfo;
}

constexpr float kEngagedAfter = 3;  // seconds
// Each of these leads to the same Refresh. LanguageChanged is kept apart because the language's
// name and flag have to follow as well.
constexpr MessageBusType kProfileNews[] = {MessageBusType::SwitchBackToHome,
                                           MessageBusType::PlayerDataSyncFinished,
                                           MessageBusType::SetUserAvatar, MessageBusType::SetUsername};

void WriteProfileText(const Ref<TextOrv>& text, const std::string& value) {
  if (text) text->SetPlainText(value);
}
void ShowWay(const Ref<SceneObject>& way, bool isThere) {
  if (way) way->SetActive(isThere);
}
bool HasPopup(const char* name) {
  // Popups are looked up among the resources by name, so a build without one also goes without the
  // button to it.
  return HasResource(std::string("templates/StateView/Popups/") + name);
}
constexpr const char *kBattlePicturePopup = "BattleRankingSeasonAvatarPopup",
                     *kRatingPopup = "RateMessagePopup";

void ShowProfilePicture(const Ref<Image>& image, const Ref<Sprite>& sprite) {
  if (!image) return;
  // Without a sprite the whole object is hidden, so that no empty or outdated picture is seen.
  image->object().SetActive(bool(sprite));
  if (sprite) image->sprite = sprite;
}

}  // namespace

void UserProfileUGUI::OnEnabled() {
  for (const MessageBusType news : kProfileNews) MessageBus::Hear(news, this, &UserProfileUGUI::OnRefreshUI);
  MessageBus::Hear(MessageBusType::LanguageChanged, this, &UserProfileUGUI::UpdateLanguage);
  // Makes the next Refresh count as the first, so that the picture is put in place without the
  // turn when the panel opens.
  isRefreshed_ = false;
  PlayerBalances().level.Watch(this, [this](const PlayerLevel&) { Refresh(); });
  ShowWays();
  ShowLanguage();
  // The small picture isn't what a player engages with.
  if (txtName)
    engagement_ =
        CallLater(kEngagedAfter, [] { Orvane::Utils::AnalyticsHelper::Instance().LogProfileEngagement(); },
                  {.owner = this});
}
void UserProfileUGUI::OnDisabled() {
  // A player who leaves within the three seconds isn't logged as engaged.
  engagement_.Stop();
}

void UserProfileUGUI::OnRefreshUI(Message&) {
  Refresh();
}
void UserProfileUGUI::UpdateLanguage(Message&) {
  // Refresh writes translated texts too, such as the name of a guest, so it has to run again in
  // the new language.
  Refresh();
  ShowLanguage();
}

void UserProfileUGUI::Refresh() {
  PlayerDataService& service = *PlayerDataService::Instance();
  const PlayerDataModel& player = Profile();
  const ResourcesManager& pictures = *ResourcesManager::Instance();
  WriteProfileText(txtName, player.username.empty() ? Localization::Get("Guest") : player.username);
  const std::string level = std::to_string(player.levelNew);
  WriteProfileText(txtLevel, IsIncludeLocalizationLevel ? FillText("198", "-", level) : level);
  const int needed = player.NextLevelXP();
  // A need of 0 would mean a division by zero; the bar is shown full instead. With 30 points of
  // 120 it stands at 0.25.
  if (expSlider) expSlider->SetSilently(needed > 0 ? float(player.xp) / float(needed) : 1);
  WriteProfileText(txtExperience, std::to_string(player.xp) + " / " + std::to_string(needed));
  if (txtStar) txtStar->SetPlainText(std::to_string(player.GetTotalStar()));
  if (txtCrown) txtCrown->SetPlainText(std::to_string(player.GetTotalCrown()));
  if (txtSongs) txtSongs->SetPlainText(std::to_string(player.GetTotalUniqueSongPlayed()));
  // Turned into a 64-bit whole number, so that a score above 2147483647 is written in full and
  // without decimals.
  if (txtScore) txtScore->SetPlainText(std::to_string(int64_t(player.GetTotalScore())));
  // No country means no sprite, which hides the flag.
  ShowProfilePicture(imgFlag, player.country.empty() ? nullptr : pictures.GetCountryFlag(player.country));
  // The assignment also leaves the picture in the service's CurrentAvatarSprite, even in a layout
  // that has no ImgAvatar.
  ShowAvatar(service.CurrentAvatarSprite = pictures.GetAvatar(player.AvatarId()));
  // ProfilerUserPopup destroys this button's object after building the panel, so the reference may
  // well be empty here.
  if (closeButton) closeButton->object().SetActive(service.IsHideBottomBar());
  if (imageFrameAvatar) imageFrameAvatar->LoadSprite(player.levelNew);
  // Set last, because ShowAvatar above must still see false during the first Refresh.
  isRefreshed_ = true;
}

// A new one turns over like a card.
void UserProfileUGUI::ShowAvatar(const Ref<Sprite>& face) {
  // Refresh runs for many reasons, and most often the picture is the same. Without the comparison
  // the card would turn at every one of them.
  if (!ImgAvatar || ImgAvatar->sprite == face) return;
  if (!isRefreshed_) return ShowProfilePicture(ImgAvatar, face);
  constexpr float kHalfTurn = 0.125f;
  // The parent is turned, so whatever else hangs under it turns along with the picture.
  SceneObject& card = *ImgAvatar->object().parent();
  // The width shrinks to 0 in an eighth of a second, the sprite is swapped while nothing of it can
  // be seen, and the card widens again in another eighth.
  TweenScale(card, Vec2{0, 1}, kHalfTurn).SetEase(Ease::InQuad).OnComplete([this, face, &card] {
    ShowProfilePicture(ImgAvatar, face);
    TweenScale(card, 1, kHalfTurn);
  });
}

// A button is there only if it has somewhere to lead: a popup among the resources, an address that
// isn't empty, or options the consent requires. It can be called again at any time, as it both
// shows and hides.
void UserProfileUGUI::ShowWays() {
  ShowWay(snowObj, ConfigManager::Instance()->configsFrb->showXmasHat2);
  ShowWay(settings, HasPopup("UserProfilerPopup"));
  ShowWay(battlePicture, HasPopup(kBattlePicturePopup) && !Setting("newRankingUrl").empty());
  ShowWay(rating, HasPopup(kRatingPopup) && !Orvane::ActionSystem::StorePage().empty());
  ShowWay(_privacyLinkButton, !GameInfo().PrivacyUrl.empty());
  ShowWay(privactOptionsBtn, CMPWrapper::isPrivacyOptionsRequired());
}

// The game has a flag for each language; a newer one may come from afar.
void UserProfileUGUI::ShowLanguage() {
  const std::string& language = Localization::language();
  WriteProfileText(txtLanguage, OwnNameOf(language));
  if (!imgLanguageFlag) return;
  // The game's own flag is set first, so there is something to see while another one loads, and it
  // stays if no entry names the language.
  imgLanguageFlag->sprite = ResourcesManager::Instance()->GetLanguageFlag(language);
  for (const std::string& entry : ConfigManager::Instance()->configs->localizeConfig) {
    const std::vector<std::string> parts = Split(entry, '#');
    // An entry consists of a language and a picture joined by '#'. "xx#flag" gives two parts; an
    // entry with no '#' or with two of them is skipped. The first entry for the language settles
    // it, as both ways below return.
    if (parts.size() != 2 || parts[0] != language) continue;
    if (!parts[1].starts_with("http")) return;  // a picture of the game itself
    return ResourcesManager::Instance()->LoadSpriteUrl(parts[1],
                                                       [self = Ref(this), language](const Ref<Sprite>& flag) {
                                                         // The picture may arrive after the panel has gone or
                                                         // another language was chosen. The captured copy of
                                                         // the language keeps a late flag from replacing the
                                                         // right one.
                                                         if (self && Localization::language() == language)
                                                           self->imgLanguageFlag->sprite = flag;
                                                       });
  }
}

void UserProfileUGUI::OnCloseUserProfile() {
  // The panel doesn't hide itself; it only announces that home is wanted.
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
}
void UserProfileUGUI::OnSettingsClicked() {
  // The `true` is the popup's data, which ProfilerUserPopup::OnSet reads as a wish for the
  // settings alone.
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::UserProfilerPopup, true);
}
void UserProfileUGUI::OnEditProfileClicked() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::EditUserProfilePopUp);
}
void UserProfileUGUI::OnEditAvatarClicked() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::EditAvatarPopUp);
}
void UserProfileUGUI::OnLevelClicked() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ProfilePopup);
}
void UserProfileUGUI::OnChooseLanguageClicked() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ChooseLanguagePopUp);
}
void UserProfileUGUI::OnBattleRankingSeasonAvatarPopup() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("avt_change_click");
  PlayerDataModel& player = Profile();
  // The list of the player's battle pictures goes along as the popup's data.
  SV_Root::Instance()->LoadPopup(kBattlePicturePopup, player.BattleModeRanking().allAvatar);
}
void UserProfileUGUI::OnShowPopupRating() {
  SV_Root::Instance()->LoadPopup(kRatingPopup, {}, true);
}
void UserProfileUGUI::OnClickPrivacyLink() {
  Orvane::ActionSystem::OpenPage(GameInfo().PrivacyUrl);
}
void UserProfileUGUI::OnEditPrivacyOptions() {
  // Without a CMPWrapper there is no form to show, and the click does nothing.
  if (const Ref<CMPWrapper> consent = CMPWrapper::Instance())
    consent->ShowPrivacyOptionsForm([self = Ref(this)](bool) {
      // The form may outlast the panel, hence the check. The buttons are weighed again because the
      // answer may change whether the options are still required.
      if (self) self->ShowWays();
    });
}
