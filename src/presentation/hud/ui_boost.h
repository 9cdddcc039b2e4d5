#pragma once

#include "engine/ui/controls.h"
#include "playerdata/player_data_model.h"
#include "ui/text/move_text_box.h"

// The player's boosters before the first tap. Whatever else it can tell of the song it tells where a scene
// has a place for it.
class UIBoost : public Component {
  DESCRIBED;

 public:
  static constexpr const char* INF = "∞";  // while it can be used without limit

  void InitBoostUI();
  void ButtonMultiplier_OnClick(bool isOn);
  void ButtonShield_OnClick(bool isOn);
  void ButtonCheckpoint_OnClick(bool isOn);
  void ShowToolTip(SceneObject& toolTip, std::string_view msg);

  void OnCreated() override;

 private:
  void ShowResult(const PlayerDataModel::SongRecord& record);
  void ShowBooster(Toggle& button, TextOrv& amount, SceneObject& cover, int count, float endless);
  void UseBoost();

  Ref<Toggle> buttonMultiplier, buttonShield, buttonCheckpoint;
  Ref<TextOrv> textMultiplierAmount, textShieldAmount, textCheckpointAmount;
  Ref<TextOrv> textMultiplier;
  Ref<SceneObject> mulBlack, shieldBlack, checkBlack;  // cover what can't be chosen here
  Ref<SceneObject> openingToolTip;                     // the last one

  Ref<MoveTextBox> textSongName, textArtist;
  Ref<TextOrv> textHighscore;
  std::vector<Ref<SceneObject>> stars, crowns;
  Ref<SceneObject> grayStars, grayCrowns;  // a row of three each
};
