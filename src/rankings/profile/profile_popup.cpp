/*
 * Fills a popup with the player's name, totals, level and the way to the next one, in a single
 * pass over Profile() each time it is enabled. The highest level in configUserLevel decides
 * whether a next one is shown at all. The two samples write their values into the profile and then
 * run the same pass.
 */
#include "catalogue/assets/resources_manager.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/player_data_service.h"
#include "rankings/profile/player_pictures.h"
#include "rewards/level/config_user_level.h"
#include "ui/text/fill_text.h"
#include "ui/text/text_orv.h"

// The player's level, and how far the next one is.
class ProfilePopup : public SVView {
 public:
  Ref<TextOrv> lblName, lblLevel, lblExp, lblCrown, lblStar, lblNext;
  Ref<Image> avatar;
  Ref<Slider> expBar;
  Ref<AvatarFrameLevelLoader> frame, nextFrame;

  void OnEnabled() override;
  void LoadInfo();
  // Points beyond the need, such as 150 of 100, give 1 and not 1.5.
  void setProgress(float progress) { expBar->SetSilently(std::clamp(progress, 0.0f, 1.0f)); }

  void ShowSample();
  void ShowSampleLast();
};

DESCRIBE(ProfilePopup) {
  base<SVView>();
  field("lblName", &ProfilePopup::lblName).Required();
  field("lblLevel", &ProfilePopup::lblLevel).Required();
  field("lblExp", &ProfilePopup::lblExp).Required();
  field("lblCrown", &ProfilePopup::lblCrown).Required();
  field("lblStar", &ProfilePopup::lblStar).Required();
  field("lblNext", &ProfilePopup::lblNext).Required();
  field("avatar", &ProfilePopup::avatar).Required();
  field("expBar", &ProfilePopup::expBar).Required();
  field("frame", &ProfilePopup::frame).Required();
  field("nextFrame", &ProfilePopup::nextFrame).Required();
  method("ShowSample", &ProfilePopup::ShowSample);
  method("ShowSampleLast", &ProfilePopup::ShowSampleLast);
}

void ProfilePopup::OnEnabled() {
  SVView::OnEnabled();
  LoadInfo();
}

void ProfilePopup::LoadInfo() {
  const PlayerDataModel& player = Profile();
  lblName->SetPlainText(player.username);
  lblLevel->SetText(FillText("198", "-", std::to_string(player.levelNew)));
  lblStar->SetText(std::to_string(player.GetTotalStar()));
  lblCrown->SetText(std::to_string(player.GetTotalCrown()));
  frame->LoadSprite(player.levelNew);
  const int needed = player.NextLevelXP();
  const auto& levels = ConfigManager::Instance()->configUserLevel;
  // While the table of levels isn't there, a next level is assumed. With a highest level of 50,
  // level 49 still has a next one and level 50 has none.
  const bool hasNext = !levels || player.levelNew < levels->GetMaxLevelInConfig();
  // The parent is switched and not the frame alone, so whatever else hangs under it goes too. The
  // frame and number of the next level are still filled in at the last level.
  nextFrame->object().parent()->SetActive(hasNext);
  nextFrame->LoadSprite(player.levelNew + 1);
  lblNext->SetText(std::to_string(player.levelNew + 1));
  avatar->sprite = Orvane::ResourcesManager::Instance()->GetAvatar(player.avatarId);
  // With 32 points of 128 this reads "32 / 128" and the bar stands at 0.25. At the last level a
  // text takes the place of the points and the bar is empty.
  lblExp->SetText(hasNext ? std::to_string(player.xp) + " / " + std::to_string(needed)
                          : Localization::Get("207"));
  setProgress(hasNext ? float(player.xp) / float(needed) : 0);
}

void ProfilePopup::ShowSample() {
  PlayerDataModel& player = Profile();
  player.username = "Clara";
  player.levelNew = 4, player.xp = 32;
  LoadInfo();
}
void ProfilePopup::ShowSampleLast() {
  // This shows the end of the levels only if the table is there and its highest level is 99 or
  // lower.
  Profile().levelNew = 99;
  LoadInfo();
}
