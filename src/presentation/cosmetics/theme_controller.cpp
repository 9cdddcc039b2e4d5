/*
 * Fits a theme to the playing field and then changes it with the song. The theme's perfect line is
 * exchanged at creation, before the first frame scales the background, adds the lines of the lanes
 * and shows the picture of mood 0. From then on messages move the line, change the picture after a
 * short delay, or switch lines or tint the background for a fever. Many parts of a template are
 * optional and checked before use, and a missing field stops the setup.
 */
#include "presentation/cosmetics/theme_controller.h"

#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "engine/scene/scenes.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE_ENUM(ChorusVFXId) {
  value("Default", ChorusVFXId::Default);
  value("None", ChorusVFXId::None);
}
DESCRIBE(ThemeController) {
  using Theme = ThemeController;
  field("perfectImg", &Theme::perfectImg);
  field("tiles", &Theme::tiles);
  field("tileStart", &Theme::tileStart);
  field("tileStartCheckPoint", &Theme::tileStartCheckPoint);
  field("fadeOutDuration", &Theme::fadeOutDuration);
  field("scale", &Theme::scale);
  field("templateVerticalLine", &Theme::templateVerticalLine);
  field("spriteLose", &Theme::spriteLose);
  field("icon", &Theme::icon);
  field("canSwitchTileSet", &Theme::canSwitchTileSet);
  field("stateEffect", &Theme::stateEffect);
  field("moodChangeBgs", &Theme::moodChangeBgs);
  field("shouldSwitchLine", &Theme::shouldSwitchLine);
  field("timeChangeBg", &Theme::timeChangeBg);
  field("mapIndexForBg", &Theme::mapIndexForBg);
  field("bgSprite", &Theme::bgSprite);
  field("chorusId", &Theme::chorusId);
  field("usingChorusTile", &Theme::usingChorusTile);
  field("snowLayer", &Theme::snowLayer);
  field("snowflakeTemplate", &Theme::snowflakeTemplate);
  field("perfectLineObject", &Theme::perfectLineObject);
}

namespace {

constexpr int kBehindAll = -150;  // in the order of drawing
constexpr float kHundredth = 0.01f;

struct ThemeNews {
  Event<float> setUp;
};

// An index in range stays as it is; -1 or 7 of 5 gives a random one. The count must be above 0, or
// there is nothing to pick.
size_t IndexOrAny(int index, size_t count) {
  return size_t(index >= 0 && size_t(index) < count ? index : Dice().Range(0, int(count)));
}

}  // namespace

Event<float>& ThemeController::OnSetupThemeComplese() {
  return PerRun<ThemeNews>().setUp;
}

void ThemeController::OnCreated() {
  MessageBus::Subscribe(MessageBusType::MoodChange, this, &ThemeController::OnMoodChange);
  ReplacePerfectLineVisual();
}

void ThemeController::OnEnabled() {
  MessageBus::Hear(MessageBusType::FeverModeColor, this, &ThemeController::OnFeverModeActivate);
  MessageBus::Hear(MessageBusType::ActionPhaseBG, this, &ThemeController::OnChangeActionPhase);
  MessageBus::Hear(MessageBusType::SyncLineChanged, this, &ThemeController::OnSyncLineChanged);
}

const TileSet& ThemeController::GetTileSet() {
  // Built at the first call and kept: later changes of the fields or of the played theme's name
  // don't reach it.
  if (!tileSet) {
    tileSet.emplace();
    tileSet->name = ConfigABThemeSelection::themePlayedName;
    tileSet->icon = icon;
    tileSet->tiles = tiles;
    tileSet->tileStart = tileStart;
    tileSet->tileStartCheckPoint = tileStartCheckPoint;
    tileSet->tileLose = spriteLose;
  }
  return *tileSet;
}

// ---- Fitting itself to the field

// All themes share one perfect line. It takes the place and the width of the theme's own, and what that
// holds.
void ThemeController::ReplacePerfectLineVisual() {
  const Ref<Template> line = LoadResource<Template>("templates/SpriteLine");
  if (!perfectImg || !line) return;
  SceneObject& old = *perfectImg;
  SceneObject* measure = old.parent();
  constexpr float kExact = 0.00001f;
  // A parent at scale 1 says nothing about the height, so the one above it is asked, but none
  // further up.
  if (measure && std::abs(measure->LocalScale().y - 1) < kExact) measure = measure->parent();
  const float height = measure ? measure->LocalScale().y : 1;
  SceneObject& made = Instantiate(*line, old.parent());
  made.SetLocalPosition(old.LocalPosition());
  // Evens out a scaled parent, with 0.01 as the measure: under a height of 0.02 the line's own y
  // scale is halved. Heights of 1 and 0 leave it alone, which also avoids dividing by zero.
  made.SetLocalScale(
      {old.LocalScale().x, made.LocalScale().y / (height == 1 || height == 0 ? 1 : height / kHundredth)});
  if (Animator* moving = made.GetInChildren<Animator>()) moving->SetEnabled(false);
  while (!old.children().empty()) old.children()[0]->SetParent(&made);
  // The children have moved to the new line by now, or they would go with the old one.
  Destroy(old);
  perfectImg = made;
}

void ThemeController::InitThemeVisual() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  if (scale) {
    scale->mainCam = field->cam;
    scale->Scale();
    if (templateVerticalLine) normalLine = AddLaneLines(*templateVerticalLine);
    const SceneObject* const main = bgSprite ? nullptr : scale->object().Find(BG_MAIN);
    if (main) bgSprite = main->Get<SpriteRenderer>();
  }
  FollowPerfectLine();
  // The test setting can only turn the switching of lines on, not off.
  if (ABTestManager::Instance()->IsFeverBehindTiles() == false) shouldSwitchLine = true;
  const Ref<Template> light = shouldSwitchLine ? LoadResource<Template>("templates/GridLight") : nullptr;
  if (light && templateVerticalLine) {
    feverLine = AddLaneLines(light->root());
    // Hidden lines mean that no fever is on: OnFeverModeActivate() reads the state from the first
    // of them.
    for (const Ref<SceneObject>& line : feverLine) line->SetActive(false);
  }
  LetItSnow();
  if (OnSetupThemeComplese().Count() > 0 && ConfigABThemeSelection::RunSelectionTheme()) {
    if (stateEffect) stateEffect->SetState(1);
    OnSetupThemeComplese()(scale ? scale->sizeViewPort.x : 0);
  }
  if (bgSprite) {
    bgSprite->sortingOrder = kBehindAll;
    bgSprite->object().SetLocalPosition({});
  }
  ChangeBgMainSprite(0);
}

// One between each two lanes.
std::vector<Ref<SceneObject>> ThemeController::AddLaneLines(const SceneObject& line) {
  const GamePlayCore& field = *GamePlayCore::Instance();
  std::vector<Ref<SceneObject>> lines;
  for (int i = 1; i < GamePlayCore::MAX_LANE; ++i) {
    // Goes below the template's own parent, also for lines made from GridLight, so
    // templateVerticalLine must be set.
    SceneObject& made = Instantiate(line, templateVerticalLine->parent());
    // Starts one tile in from the left edge: with that at -4 and tiles 2 wide, at -2, then 0, and
    // so on.
    made.SetPosition(
        {field.left->Position().x + field.tileSizeX * float(i), field.cam->object().Position().y});
    made.SetActive(true);
    lines.emplace_back(made);
  }
  return lines;
}

void ThemeController::FollowPerfectLine() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field || !perfectImg) return;
  OrvHelpers::SetY(*perfectImg, field->perfectLine->Position().y);
  OrvHelpers::SetSizeX(perfectImg->Get<SpriteRenderer>(), GamePlayCore::MAX_LANE * field->tileSizeX);
}

void ThemeController::LetItSnow() {
  if (!ConfigManager::Instance()->configsFrb->showXmasSnow2) return;
  if (snowLayer) snowLayer->SetActive(true);
  if (!snowflakeTemplate || !perfectLineObject) return;
  const GamePlayCore& field = *GamePlayCore::Instance();
  for (int i = 0; i <= GamePlayCore::MAX_LANE; ++i) {
    SceneObject& flake = Instantiate(*snowflakeTemplate, perfectLineObject.Get());
    flake.SetPosition(
        {field.left->Position().x + field.tileSizeX * float(i), field.perfectLine->Position().y});
    flake.SetActive(true);
  }
}

// ---- Following the song

void ThemeController::ChangeBgMainSprite(int mood) {
  if (!bgSprite || moodChangeBgs.empty()) return LogInfo("No Background in this theme");
  // Mood to map entry, then entry to picture, each random if out of range: with three pictures and
  // the default map, mood 4 gives entry 4 and so any of the three.
  const int wanted = mapIndexForBg[IndexOrAny(mood, mapIndexForBg.size())];
  const size_t picture = IndexOrAny(wanted, moodChangeBgs.size());
  bgSprite->sprite = moodChangeBgs[picture];
  // The picture's index, not the mood, so that listeners learn what a random pick chose.
  GlobalService::Instance()->bgIdxMoodChange = int(picture);
  MessageBus::Announce(Message(MessageBusType::ChangeSprite, int(picture)));
}

void ThemeController::ShowWithMood(SpriteRenderer& shown, const std::vector<Ref<Sprite>>& pictures,
                                   int mood) const {
  if (mapIndexForBg.empty()) return;
  const int picture = mapIndexForBg[size_t(std::clamp(mood, 0, int(mapIndexForBg.size()) - 1))];
  // An entry beyond moodChangeBgs got a random background, for which no picture is known to match,
  // so the old one stays.
  if (picture >= 0 && size_t(picture) < std::min(moodChangeBgs.size(), pictures.size()))
    shown.sprite = pictures[size_t(picture)];
}

Tween ThemeController::FadeIn(SpriteRenderer& picture, float seconds) {
  // Transparent before it is enabled, so that it doesn't flash up.
  picture.colour = {1, 1, 1, 0};
  picture.SetEnabled(true);
  picture.object().SetActive(true);
  return TweenAlpha(picture, 1, seconds);
}

void ThemeController::EndTrial(const std::function<void()>& completed) {
  // An empty callback doesn't use up the one call, and the flag falls before the call, so a nested
  // one does nothing.
  if (completed && std::exchange(canCallback, false)) completed();
}

void ThemeController::OnMoodChange(Message& message) {
  const int* const mood = message.data.As<int>();
  if (!mood) return;
  // The mood is copied, as the message may be gone when the delay is over.
  CallLater(timeChangeBg, [this, mood = *mood] { ChangeBgMainSprite(mood); },
            {.owner = this, .gameTime = true});
}

void ThemeController::OnFeverModeActivate(Message& message) {
  const Colour* const colour = message.data.As<Colour>();
  if (!colour) return;
  if (!shouldSwitchLine) {
    if (bgSprite) bgSprite->colour = *colour;
    return;
  }
  if (feverLine.empty()) return;
  // Each message with a colour flips the lines, whatever that colour is; its value counts only
  // where the background is tinted.
  const bool isFever = !feverLine[0]->IsActive();
  for (const Ref<SceneObject>& line : feverLine) line->SetActive(isFever);
  for (const Ref<SceneObject>& line : normalLine) line->SetActive(!isFever);
}
