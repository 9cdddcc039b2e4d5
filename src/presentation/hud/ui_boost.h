#pragma once

#include "engine/ui/controls.h"
#include "playerdata/player_data_model.h"
#include "ui/text/move_text_box.h"

// The player's boosters before the first tap: a touch chooses one for the song, the next lets go. Whatever
// else it can tell of the song it tells where a scene has a place for it.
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
  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  void ShowResult(const PlayerDataModel::SongRecord& record);
  void ShowBoosters(const ItemInventory& items, bool hasShield, bool hasMultiplier);
  static void ShowBooster(Toggle& button, TextOrv& amount, SceneObject& cover, int count, float endless,
                          bool helps);
  void Decide(Toggle& button, const SceneObject& cover);
  static bool IsChosen(const Toggle& button);  // and not only running
  void Choose();
  void UseBoost();

  Ref<Toggle> buttonMultiplier, buttonShield, buttonCheckpoint;
  Ref<TextOrv> textMultiplierAmount, textShieldAmount, textCheckpointAmount;
  Ref<TextOrv> textMultiplier;
  Ref<SceneObject> mulBlack, shieldBlack, checkBlack;  // over what can't help in this play
  Ref<SceneObject> openingToolTip;                     // the last one

  Ref<MoveTextBox> textSongName, textArtist;
  Ref<TextOrv> textHighscore;
  std::vector<Ref<SceneObject>> stars, crowns;
  Ref<SceneObject> grayStars, grayCrowns;  // a row of three each
};
