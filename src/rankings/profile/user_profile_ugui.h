#pragma once

#include "base/bus/message_bus.h"
#include "engine/time/scheduler.h"
#include "engine/ui/controls.h"
#include "rankings/profile/player_pictures.h"
#include "ui/text/text_orv.h"

// Who the player is and how far they have come: the profile tab of home, and the small picture in its top
// bar. What a place doesn't have is left out.
class UserProfileUGUI : public Component {
 public:
  Ref<TextOrv> txtName, txtLevel, txtStar, txtCrown, txtSongs, txtScore, txtLanguage;
  Ref<TextOrv> txtExperience;  // "120 / 150"
  Ref<Image> ImgAvatar, imgFlag, imgLanguageFlag;
  Ref<AvatarFrameLevelLoader> imageFrameAvatar;
  Ref<Slider> expSlider;
  Ref<Button> closeButton;
  bool IsIncludeLocalizationLevel = false;  // "Level 4" instead of "4"
  Ref<SceneObject> snowObj;                 // of the season
  // The ways on, each while it leads somewhere.
  Ref<SceneObject> settings, battlePicture, rating, _privacyLinkButton, privactOptionsBtn;

  void OnRefreshUI(Message& message);
  void UpdateLanguage(Message& message);
  void OnCloseUserProfile();
  void OnSettingsClicked();
  void OnEditProfileClicked();
  void OnEditAvatarClicked();
  void OnLevelClicked();
  void OnChooseLanguageClicked();
  void OnBattleRankingSeasonAvatarPopup();
  void OnShowPopupRating();
  void OnClickPrivacyLink();
  void OnEditPrivacyOptions();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  void ShowWays();
  void ShowAvatar(const Ref<Sprite>& face);
  void ShowLanguage();

  DelayedCall engagement_;
  bool isRefreshed_ = false;  // since it was enabled
};
