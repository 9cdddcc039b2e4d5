/*
 * Lets the player pick boosters before a song begins, beside the song's name and the player's
 * best, and takes the picked ones from the inventory at the first start. InitBoostUI clears the
 * last choice and fills the panel at each set-up. From then on a tap goes through Decide to
 * Choose, which hands the state of the toggles to the shield and the multiplier, so a choice takes
 * effect before the song runs. UseBoost reads the same toggles once more to charge for them, so
 * they must keep their state until then.
 */
#include "presentation/hud/ui_boost.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"
#include "session/learning.h"
#include "session/multiplier_system.h"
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
  method("ShowSample", &UIBoost::ShowSample);
  method("ShowSampleEmpty", &UIBoost::ShowSampleEmpty);
  method("ShowSampleLong", &UIBoost::ShowSampleLong);
}

namespace {
constexpr float kToolTipTime = 0.2f, kToolTipStay = 3;  // seconds

// Who never had a booster sees no empty shelf.
bool IsEmpty(const ItemInventory& items) {
  // A single booster is enough, be it one in stock or one that runs without end.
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
  // During this onboarding the toggles get no handlers, so a tap on them reaches neither Decide
  // nor Choose.
  if (GlobalService::Instance()->isSkipCheckPointOnboarding) return;
  buttonMultiplier->changed.Add(this, &UIBoost::ButtonMultiplier_OnClick);
  buttonShield->changed.Add(this, &UIBoost::ButtonShield_OnClick);
  buttonCheckpoint->changed.Add(this, &UIBoost::ButtonCheckpoint_OnClick);
}

void UIBoost::InitBoostUI() {
  const ItemInventory& items = Profile().Inventory();
  GlobalService::Instance()->boosterUsed.clear();
  for (const Ref<Toggle>& button : {buttonMultiplier, buttonShield, buttonCheckpoint})
    button->SetSilently(false);
  // Passes the cleared toggles on, even if the panel stays hidden below; otherwise the choice of
  // the last play would still hold in the shield and the multiplier.
  Choose();
  const bool isShown = ABTestManager::Instance()->ABTestNextEvolution().isUsingBooster &&
                       !IsLearningInPhases() && !IsEmpty(items) && whoPlays().IsGrownUp();
  object().SetActive(isShown);
  if (!isShown) return;
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  if (!song) return;
  if (textSongName) textSongName->SetPlainText(song->songName);
  if (textArtist) textArtist->SetPlainText(ArtistLine(song->singerName));
  ShowResult(OwnBestOfPlay());
  ShowBoosters(items, GlobalService::Instance()->Rules().hasShield, MultiplierSystem::IsUsingMultiplier());
}

// Nothing uses checkpoints: a song that has one offers it to everybody.
void UIBoost::ShowBoosters(const ItemInventory& items, bool hasShield, bool hasMultiplier) {
  ShowBooster(*buttonShield, *textShieldAmount, *shieldBlack, items.boostShield, items.infShield, hasShield);
  // The false keeps the cover on, so Decide answers each tap with a tooltip.
  ShowBooster(*buttonCheckpoint, *textCheckpointAmount, *checkBlack, items.boostCheckpoint,
              items.infCheckpoint, false);
  ShowBooster(*buttonMultiplier, *textMultiplierAmount, *mulBlack, items.boostMultiplier, items.infMultiplier,
              hasMultiplier);
}

void UIBoost::ShowResult(const PlayerDataModel::SongRecord& record) {
  // Crowns take the place of stars: a record with three stars and two crowns shows the row of
  // crowns with two lit. Without a record nothing is lit and the score reads 0.
  const bool hasCrown = record && record->crown > 0;
  const int reached = !record ? 0 : hasCrown ? record->crown : record->star;
  const std::vector<Ref<SceneObject>>& row = hasCrown ? crowns : stars;
  const Ref<SceneObject>& greyRow = hasCrown ? grayCrowns : grayStars;
  if (greyRow) greyRow->SetActive(true);
  // Limited on both sides, as the record may hold more than the row has, or a negative number.
  for (size_t i = 0; i < std::min(row.size(), size_t(std::max(reached, 0))); ++i) {
    row[i]->SetActive(true);
    // The grey picture under a lit one goes away, so greyRow needs its children in the order of
    // row and at least as many as are lit.
    if (greyRow) greyRow->children()[i]->SetActive(false);
  }
  const int best = record ? std::max({record->score, record->scoreMult, 0}) : 0;
  if (textHighscore)
    textHighscore->SetText(Localization::Get("676", "Highscore", false, false) + ": <color=#FFFF00>" +
                           std::to_string(best) + "</color>");
}

// One that runs without end needs no choice.
void UIBoost::ShowBooster(Toggle& button, TextOrv& amount, SceneObject& cover, int count, float endless,
                          bool helps) {
  // With count 3 and nothing endless the toggle is free and shows 3. With count 0 and an endless
  // one that helps, it is on, locked and shows INF. With neither it is hidden.
  const bool isOwned = count >= 1 || endless > 0, runs = helps && endless > 0;
  button.object().SetActive(isOwned);
  button.interactable = isOwned && !runs;
  button.SetSilently(runs);
  // More than a picture: Decide reads the cover to tell whether the booster is of use in this
  // song.
  cover.SetActive(!helps);
  amount.SetText(endless > 0 ? INF : std::to_string(count));
}

// ---- The choice

void UIBoost::ButtonMultiplier_OnClick(bool) {
  Decide(*buttonMultiplier, *mulBlack);
}
void UIBoost::ButtonShield_OnClick(bool) {
  Decide(*buttonShield, *shieldBlack);
  // Switching it off, or a refusal by Decide, needs no explanation of the shield.
  if (!IsChosen(*buttonShield)) return;
  const int misses = ConfigManager::Instance()->configsFrb->maxContinuePerGame;
  ShowToolTip(*buttonShield->object().Find("ToolTip"), FillText("ShieldHelps", {std::to_string(misses)}));
}
void UIBoost::ButtonCheckpoint_OnClick(bool) {
  Decide(*buttonCheckpoint, *checkBlack);
}

// Under a cover the pick is taken back silently and a tooltip shown. Choose is skipped then, as
// the choice has not changed.
void UIBoost::Decide(Toggle& button, const SceneObject& cover) {
  if (!cover.IsActive()) return Choose();
  button.SetSilently(false);
  ShowToolTip(*button.object().Find("ToolTip"), Localization::Get("1225"));
}

// A booster that runs without end is on but locked, so it does not count as chosen.
bool UIBoost::IsChosen(const Toggle& button) {
  return button.IsOn() && button.interactable;
}

void UIBoost::Choose() {
  // The cast gives null for no shield or one of another kind, and then only the multiplier is set.
  if (auto* const shield = dynamic_cast<ShieldActivation*>(GamePlayCore::Instance()->shield.Get())) {
    shield->BoostedShields =
        IsChosen(*buttonShield) ? ConfigManager::Instance()->configsFrb->maxContinuePerGame : 0;
    // Has to follow the new BoostedShields, which is what changed for the shield.
    GamePlayCore::Instance()->CheckShieldGameplay();
  }
  multiplierSystem().BoostedMultiplier = IsChosen(*buttonMultiplier);
  // Asked after BoostedMultiplier is set, so that the label shows the total including this choice.
  textMultiplier->object().SetActive(MultiplierSystem::IsUsingMultiplier());
  textMultiplier->SetText("x" + std::to_string(multiplierSystem().TotalMultiplier()));
}

void UIBoost::ShowToolTip(SceneObject& toolTip, std::string_view msg) {
  // Only one tooltip stays open: the one before shrinks when another opens.
  if (openingToolTip && openingToolTip != &toolTip) TweenScale(*openingToolTip, 0, kToolTipTime);
  openingToolTip = toolTip;
  // A second tap on the same button would otherwise meet the delayed closing of the first and lose
  // its tooltip early.
  KillTweens(toolTip);
  if (!msg.empty()) toolTip.GetInChildren<TextOrv>(true)->SetText(msg);
  toolTip.SetActive(true);
  toolTip.SetLocalScale(0);
  // Opens in 0.2 s, stays for 3 and closes in 0.2. The reference is tested because the tooltip may
  // be gone by then.
  TweenScale(toolTip, 1, kToolTipTime).OnComplete([shown = Ref(toolTip)] {
    if (shown) TweenScale(*shown, 0, kToolTipTime).SetDelay(kToolTipStay);
  });
}

// The first tap uses up what was chosen.
void UIBoost::UseBoost() {
  PlayerDataService& player = *PlayerDataService::Instance();
  ItemInventory& items = Profile().Inventory();
  std::string& used = GlobalService::Instance()->boosterUsed;
  const auto use = [&used](const Toggle& button, int& count, const char* name) {
    if (!button.IsOn()) return;
    // Only a chosen booster costs one. An endless one is on but locked, so it is noted as used and
    // the stock stays as it is.
    if (button.interactable) --count;
    // With both on, the text becomes "shield,multiplier"; InitBoostUI empties it for the next
    // play.
    used.append(used.empty() ? "" : ",").append(name);
  };
  use(*buttonShield, items.boostShield, "shield");
  use(*buttonMultiplier, items.boostMultiplier, "multiplier");
  // Saved after both counts are settled, and also when nothing was used.
  player.ForceSave(true);
}

void UIBoost::ShowSample() {
  object().SetActive(true);
  ShowBoosters({.boostShield = 3, .boostCheckpoint = 2, .boostMultiplier = 12}, true, true);
  // Comes after ShowBoosters, which sets every toggle itself and would switch this one off again.
  buttonShield->SetSilently(true);
}
void UIBoost::ShowSampleEmpty() {
  // Counts not named are 0, so the other two buttons are hidden.
  ShowBoosters({.boostShield = 1}, true, false);
}
void UIBoost::ShowSampleLong() {
  // A count of four digits beside an endless multiplier, which comes out switched on and locked.
  ShowBoosters({.boostShield = 1200, .boostCheckpoint = 2, .infMultiplier = 60}, true, true);
  ShowToolTip(*buttonCheckpoint->object().Find("ToolTip"), Localization::Get("1225"));
}
