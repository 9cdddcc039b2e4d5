#include "presentation/hud/ui_boost.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "session/global_service.h"
#include "session/learning.h"
#include "session/own_best.h"
#include "ui/text/fill_text.h"

DESCRIBE(UIBoost) {
  field("buttonMultiplier", &UIBoost::buttonMultiplier).Required();
  field("buttonShield", &UIBoost::buttonShield).Required();
  field("buttonCheckpoint", &UIBoost::buttonCheckpoint).Required();
  field("textMultiplierAmount", &UIBoost::textMultiplierAmount).Required();
  field("textShieldAmount", &UIBoost::textShieldAmount).Required();
  field("textCheckpointAmount", &UIBoost::textCheckpointAmount).Required();
  field("textMultiplier", &UIBoost::textMultiplier).Required();
  field("mulBlack", &UIBoost::mulBlack).Required();
  field("shieldBlack", &UIBoost::shieldBlack).Required();
  field("checkBlack", &UIBoost::checkBlack).Required();
  field("textSongName", &UIBoost::textSongName);
  field("textArtist", &UIBoost::textArtist);
  field("textHighscore", &UIBoost::textHighscore);
  field("stars", &UIBoost::stars);
  field("crowns", &UIBoost::crowns);
  field("grayStars", &UIBoost::grayStars);
  field("grayCrowns", &UIBoost::grayCrowns);
}

namespace {
constexpr Colour kGrey{0.5f, 0.5f, 0.5f};
constexpr float kToolTipTime = 0.2f, kToolTipStay = 3;  // seconds

// Who never had a booster sees no empty shelf.
bool IsEmpty(const ItemInventory& items) {
  return std::max({items.boostShield, items.boostCheckpoint, items.boostMultiplier}) <= 0 &&
         std::max({items.infShield, items.infCheckpoint, items.infMultiplier}) <= 0;
}
}  // namespace

void UIBoost::OnCreated() {
  GamePlayCore& field = *GamePlayCore::Instance();
  field.OnGameSetUp.Add(this, &UIBoost::InitBoostUI);
  field.OnGameFirstStart.Add(this, &UIBoost::UseBoost);
  field.OnGameStart.Add(this, [this](int) { object().SetActive(false); });
  TileStart::onBeginStartInCheckpoint().Add(this, [this](int, int) { object().SetActive(false); });
  if (GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  buttonMultiplier->changed.Add(this, &UIBoost::ButtonMultiplier_OnClick);
  buttonShield->changed.Add(this, &UIBoost::ButtonShield_OnClick);
  buttonCheckpoint->changed.Add(this, &UIBoost::ButtonCheckpoint_OnClick);
}

void UIBoost::InitBoostUI() {
  PlayerDataService& player = *PlayerDataService::Instance();
  const ItemInventory& items = player.GetPlayerData().Inventory();
  const bool isShown = ABTestManager::Instance()->ABTestNextEvolution().isUsingBooster &&
                       !IsLearningInPhases() && !IsEmpty(items);
  object().SetActive(isShown);
  if (!isShown) return;
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return;
  if (textSongName) textSongName->SetPlainText(song->songName);
  if (textArtist) textArtist->SetPlainText(ArtistLine(song->singerName));
  ShowResult(OwnBestOfPlay());

  ShowBooster(*buttonShield, *textShieldAmount, *shieldBlack, items.boostShield, items.infShield);
  ShowBooster(*buttonCheckpoint, *textCheckpointAmount, *checkBlack, items.boostCheckpoint,
              items.infCheckpoint);
  ShowBooster(*buttonMultiplier, *textMultiplierAmount, *mulBlack, items.boostMultiplier,
              items.infMultiplier);
  if (!GamePlaySceneController::IsShowCheckPointHaveData())
    buttonCheckpoint->object().Find("Image")->Get<Image>()->colour = kGrey;
  textMultiplier->SetText("x" + std::to_string(AskedByProfile().totalMultiplier()));
}

void UIBoost::ShowResult(const PlayerDataModel::SongRecord& record) {
  const bool hasCrown = record && record->crown > 0;
  const int reached = !record ? 0 : hasCrown ? record->crown : record->star;
  const std::vector<Ref<SceneObject>>& row = hasCrown ? crowns : stars;
  const Ref<SceneObject>& greyRow = hasCrown ? grayCrowns : grayStars;
  if (greyRow) greyRow->SetActive(true);
  for (size_t i = 0; i < std::min(row.size(), size_t(std::max(reached, 0))); ++i) {
    row[i]->SetActive(true);
    if (greyRow) greyRow->children()[i]->SetActive(false);
  }
  const int best = record ? std::max({record->score, record->scoreMult, 0}) : 0;
  if (textHighscore)
    textHighscore->SetText(Localization::Get("676", "Highscore", false, false) + ": <color=#FFFF00>" +
                           std::to_string(best) + "</color>");
}

void UIBoost::ShowBooster(Toggle& button, TextOrv& amount, SceneObject& cover, int count, float endless) {
  button.interactable = count >= 1 && endless <= 0;
  cover.SetActive(button.interactable);
  button.object().Find("Image")->Get<Image>()->colour = button.interactable ? Colour() : kGrey;
  amount.SetText(endless > 0 ? INF : std::to_string(count));
  amount.style.colour = count < 1 ? kGrey : Colour();
}

// ---- None can be chosen: a touch says so

void UIBoost::ButtonMultiplier_OnClick(bool isOn) {
  if (isOn) ShowToolTip(*buttonMultiplier->object().Find("ToolTip"), Localization::Get("1225"));
}
void UIBoost::ButtonShield_OnClick(bool) {
  ShowToolTip(*buttonShield->object().Find("ToolTip"), Localization::Get("1225"));
}
void UIBoost::ButtonCheckpoint_OnClick(bool isOn) {
  if (isOn) ShowToolTip(*buttonCheckpoint->object().Find("ToolTip"), Localization::Get("1225"));
}

void UIBoost::ShowToolTip(SceneObject& toolTip, std::string_view msg) {
  if (openingToolTip && openingToolTip != &toolTip) TweenScale(*openingToolTip, 0, kToolTipTime);
  openingToolTip = toolTip;
  KillTweens(toolTip);
  if (!msg.empty()) toolTip.GetInChildren<TextOrv>(true)->SetText(msg);
  toolTip.SetActive(true);
  toolTip.SetLocalScale(0);
  TweenScale(toolTip, 1, kToolTipTime).OnComplete([shown = Ref(toolTip)] {
    if (shown) TweenScale(*shown, 0, kToolTipTime).SetDelay(kToolTipStay);
  });
}

void UIBoost::UseBoost() {
  PlayerDataService::Instance()->ForceSave(true);
}
