/*
 * Places the tile of a revive offer on the line in the lane it is given and passes taps on to the
 * two callbacks its user has set. Refresh picks a look from the kind of offer and the settings,
 * and that look is also the tile's memory of the kind: IsFree and IsExtraRevivesState read it back
 * from the visual state. UpdateProgress writes into the material that OnCreated makes, so it needs
 * that to have run.
 */
#include "gameplay/scene/revive_tile.h"

#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/input/touch.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "session/counter.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(ReviveTile) {
  field("sprite", &ReviveTile::sprite).Required();
  field("progress", &ReviveTile::progress).Required();
  field("tileVS", &ReviveTile::tileVS).Required();
  field("countText", &ReviveTile::countText).Required();
  field("extraReviveCount", &ReviveTile::extraReviveCount).Required();
  field("tapHintEffect", &ReviveTile::tapHintEffect).Required();
  field("restartBtn", &ReviveTile::restartBtn).Required();
  method("OnPointerClick", &ReviveTile::OnPointerClick);
  method("OnBackgroundClick", &ReviveTile::OnBackgroundClick);
}

namespace {

enum Look { kClassic = 0, kFree = 2, kClassicGreen = 3, kNewGreen = 4, kNew = 5, kExtra = 6 };

// The kind of offer goes before the settings: IsNewUI and IsGreenColor matter for a normal revive
// alone. The number goes straight to SetState, so it must fit the states of tileVS.
Look LookOf(ReviveType type, const ReviveUI& settings) {
  if (type == ReviveType::ExtraRevive) return kExtra;
  if (type == ReviveType::Free) return kFree;
  if (settings.IsNewUI) return settings.IsGreenColor ? kNewGreen : kNew;
  return settings.IsGreenColor ? kClassicGreen : kClassic;
}

// With revive_count_per_song_start at 2, a continue_count of 1 hides the button and 2 shows it.
bool IsRestartReviveEnabled() {
  const RestartReviveConfig& restart = ConfigManager::Instance()->configsFrb->restart_revive;
  return restart.enable && counter().continue_count >= restart.revive_count_per_song_start;
}

}  // namespace

void ReviveTile::OnCreated() {
  progress->material = Material::Make(Shader::Fill);
}

void ReviveTile::Refresh(ReviveType type, int lane, int extraRevives) {
  const GamePlayCore& field = *GamePlayCore::Instance();
  const ReviveUI settings = ConfigManager::Instance()->configsFrb->abReviveUI();
  object().SetActive(true);
  object().SetPosition({field.LaneCentre(lane), field.perfectLine->Position().y, -1});
  tileVS->SetState(LookOf(type, settings), true);
  extraReviveCount->text = "+ " + std::to_string(extraRevives);
  tapHintEffect->SetActive(settings.IsShowTapHint);
  restartBtn->SetActive(IsRestartReviveEnabled());
  for (const Ref<SpriteRenderer>& part : {sprite, progress})
    OrvHelpers::SetSize(part.Get(), {field.tileSizeX, field.tileSizeY});

  const auto tests = AbtestController::Instance();
  if (tests->GetOptionAb(ABName::AB_EXPAND_CONTINUE_TOUCH_ZONE) >= 0)
    sprite->object().Get<HitArea>()->size.x = 10 * field.tileSizeX;
  // OnDisabled ends this pulse and sets the scale back to 1, or the tile would come back in
  // whatever size it was hidden.
  if (type == ReviveType::Free || tests->GetOptionAb(ABName::AB_ANIM_BUTTON_CONTINUE) >= 0)
    TweenScale(object(), 1.1f, 0.65f).SetEase(Ease::OutSine).SetDelay(0.45f).SetLoops(-1, Loop::BackAndForth);
}

void ReviveTile::SetCountDown(int seconds) {
  countText->text = std::to_string(seconds);
}

void ReviveTile::UpdateProgress(float left) {
  // The fill is the time gone: with 0.25 left it is 0.75.
  progress->material->SetFloat("_Fill", 1 - left);
}

bool ReviveTile::IsExtraRevivesState() const {
  return tileVS->state() == kExtra;
}

bool ReviveTile::IsFree() const {
  return tileVS->state() == kFree;
}

void ReviveTile::OnPointerClick() {
  // An empty std::function throws when called, hence the test.
  if (OnClicked) OnClicked();
}

void ReviveTile::OnBackgroundClick() {
  if (OnBGClicked) OnBGClicked();
}

void ReviveTile::OnDisabled() {
  KillTweens(object());
  object().SetLocalScale(1);
}
