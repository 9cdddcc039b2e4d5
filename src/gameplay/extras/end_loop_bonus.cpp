/*
 * Sends rows of bonus keys through the field after a round, while holdsLoopEnd is set on the
 * field. The rows are planned and the keys pooled when a game is set up; the end of a round starts
 * them, and OnFrame adds rows as the top border climbs. A key moves itself and reports through
 * OnOutOfScreen when it has left, which takes it from shown_ back to poolTiles. End closes the
 * bonus when the keys are through, when time is up or when the game ends.
 */
#include "gameplay/extras/end_loop_bonus.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(BonusTile) {
  base<TileShort>();
  field("iconSprite", &BonusTile::iconSprite).Required();
  field("typeState", &BonusTile::typeState);
}
DESCRIBE(EndLoopBonusControl) {
  field("tile", &EndLoopBonusControl::tile).Required();
  field("title", &EndLoopBonusControl::title);
  field("bell", &EndLoopBonusControl::bell);
  event("begun", &EndLoopBonusControl::onBegun);
}

namespace {

constexpr size_t kPooledKeys = 30;
constexpr int kMostKeys = 200;
constexpr float kPauseBefore = 2, kLongestBonus = 12;  // seconds
constexpr float kPlayedKeyAlpha = 0.2f;
constexpr int kMajorScale[] = {0, 2, 4, 5, 7, 9, 11, 12};  // half tones

struct BonusChoice {
  EndLoopBonusConfig config = ConfigManager::Instance()->configsFrb->defaultConfig.endLoopBonusConfig;
  bool isInTest = AbtestController::Instance()->GetOptionAb(ABName::AB_COIN_FEELING) >= 0;

  BonusChoice() {
    const std::string data = AbtestController::Instance()->GetDataOptionAb(ABName::AB_COIN_FEELING);
    // Read into a separate object, so that text which can't be read leaves the usual config whole.
    EndLoopBonusConfig given;
    if (!data.empty() && ReadJsonText(data, given)) config = given;
  }
};
const EndLoopBonusConfig& BonusConfig() {
  return PerRun<BonusChoice>().config;
}
void TellBonus(const char* event) {
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, {});
}

}  // namespace

// ---- A key

void BonusTile::Setup(float x, float y, int index, bool isDiamond) {
  const GamePlayCore& field = *GamePlayCore::Instance();
  TileSetup setup;
  setup.startX = x;
  setup.startY = y;
  setup.sizeX = field.tileSizeX;
  setup.sizeY = field.tileSizeY;
  setup.cameraSpeed = field.currentCameraSpeed;
  setup.currentScale = field.CurrentScale();
  setup.syncPos = field.syncLine;
  setup.index = index;
  TileShort::Setup(noteData, setup);
  // A key from the pool still has this set from its last trip, and OnFrame would not move it.
  outScreen = false;
  if (typeState) typeState->SetState(isDiamond ? 1 : 0);
  iconSprite->SetAlpha(1);
}

void BonusTile::DoHitEffect(Vec3) {
  for (const Ref<SpriteRenderer>& part : {sprite, iconSprite}) part->SetAlpha(kPlayedKeyAlpha);
}

void BonusTile::OnFrame() {
  const GamePlayCore* const field = Field();
  if (!field || outScreen) return;
  // Moves first, as the checks below depend on the new place: autoplay hits in the very frame in
  // which the key reaches the line.
  UpdatePosition(Time().SmoothDeltaTime(), cameraSpeed);
  if (reachedSyncThisFrame && field->isAutoplay()) Hit(field->syncLine->Position());
  if (!IsTotallyOutOfScreen(field->bottom->Position().y)) return;
  // Set before the call, which hides the key and puts it back into the pool; a key reports its
  // leaving once per setup.
  outScreen = true;
  if (OnOutOfScreen) OnOutOfScreen(*this);
}

// ---- The rows

bool EndLoopBonusControl::IsActiveABBonus() {
  // Being in the test is enough, even where the config has the bonus switched off.
  return PerRun<BonusChoice>().isInTest || BonusConfig().enable;
}

void EndLoopBonusControl::OnFirstFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  if (!field) return;
  field->OnGameSetUp.Add(this, &EndLoopBonusControl::CheckAndInitBonusTiles);
  field->OnGameEndRound.Add(this, &EndLoopBonusControl::Begin);
  field->OnEndGame.Add(this, &EndLoopBonusControl::End);
  CheckAndInitBonusTiles();
}

// Each row has another number of keys than the one below it.
void EndLoopBonusControl::CheckAndInitBonusTiles() {
  tilePosition.clear();
  tileLanePosition.clear();
  isOver_ = false;
  if (!IsActiveABBonus()) return;
  // With a number of 0 or less no row is planned, and StartBonusTime then does nothing.
  const int total = std::min(BonusConfig().number, kMostKeys);
  std::vector<int> lanes{0, 1, 2, 3};
  for (int sum = 0, before = 0; sum < total;) {
    int keys = Dice().Range(1, 4);
    // Replaces a repeated count: 1 becomes 3, 2 becomes 4 and 3 becomes 1. The result stays
    // between 1 and 4, so there is a lane for every key.
    if (keys == before) keys = (before + 1) % 4 + 1;
    // The last row takes what is left, which may be as many as the row below has: with 2 keys in
    // all, a first row of 1 leaves 1.
    keys = std::min(keys, total - sum);
    Dice().Shuffle(lanes);
    tilePosition.push_back(keys);
    tileLanePosition.push_back(lanes);
    sum += keys;
    before = keys;
  }
  shown_.reserve(kPooledKeys);
  // Runs at every game setup, so keys that are already made, shown or not, are counted and just
  // the lacking ones are added.
  while (!tilePosition.empty() && poolTiles.size() + shown_.size() < kPooledKeys) {
    BonusTile& made = *Instantiate(*tile, &object()).Get<BonusTile>();
    made.object().SetActive(false);
    poolTiles.emplace_back(made);
  }
}

// Once in a play, after its first loop; whether it goes on is asked when they are over.
void EndLoopBonusControl::Begin(int) {
  if (!isOver_ && PlayerDataService::Instance()->isTutorialDone()) StartBonusTime();
}

void EndLoopBonusControl::StartBonusTime() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!GlobalService::Instance()->Rules().hasCoinRows) return;
  if (bonusTime || tilePosition.empty() || !field || field->noteDatas.empty()) return;
  // isOver_ stays set until the next game setup plans new rows, so later rounds of the same play
  // don't start the bonus again.
  isOver_ = bonusTime = field->holdsLoopEnd = true;
  isSeen_ = false;
  // The distance covered in the pause, from half a tile below the line: with the line at -2, tiles
  // 2 high and a speed of 5 that is -2 - 1 + 10 = 7. The next step lifts it to the top border if
  // that is higher, so the first row doesn't begin in the middle of the field.
  startBonusY =
      field->syncLine->Position().y - field->tileSizeY / 2 + field->currentCameraSpeed * kPauseBefore;
  startBonusY = std::max(startBonusY, field->top->Position().y);
  lastLine = -1;
  tileCount = collected_ = 0;
  seconds_ = 0;
}

void EndLoopBonusControl::OnFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!bonusTime || !field || !field->isPlaying) return;
  seconds_ += Time().SmoothDeltaTime();
  const float above = field->top->Position().y + field->tileSizeY - startBonusY;
  // Rows are made one tile height ahead. With a start at 10 and tiles 2 high, a top border at 8.5
  // gives row 0 and one at 10 gives row 1. At 7 the quotient is -0.5; floor makes it -1, where a
  // plain cast would give 0 and bring row 0 too early.
  const int row = int(std::floor(above / field->tileSizeY));
  if (row > 0 && !std::exchange(isSeen_, true)) {  // the lowest keys come into view
    TellBonus("freezy_start");
    if (title) title->SetActive(true);
    onBegun();
  }
  if (row > lastLine) {
    lastLine = row;
    if (row < int(tilePosition.size())) Spawn(size_t(row));
  }
  // An empty field alone is no sign of the end, since it is also empty before the first row.
  const bool isThrough = lastLine >= int(tilePosition.size()) - 1 && shown_.empty();
  if (isThrough || seconds_ > kLongestBonus) End();
}

void EndLoopBonusControl::Spawn(size_t row) {
  const GamePlayCore& field = *GamePlayCore::Instance();
  for (int key = 0; key < tilePosition[row]; ++key) {
    BonusTile& made = GetBonusTile();
    made.object().SetActive(true);
    made.Setup(field.LaneCentre(tileLanePosition[row][size_t(key)]),
               startBonusY + field.tileSizeY * float(row), ++tileCount,
               BonusConfig().bonus_type == "diamond");
    // Both handlers are set at each use, as the key may be new or come from the pool.
    made.OnTileHit_Completed = [this](TileBase&) { OnTileBonusHit(); };
    made.OnOutOfScreen = [this](BonusTile& gone) {
      gone.object().SetActive(false);
      std::erase(shown_, Ref<BonusTile>(gone));
      poolTiles.emplace_back(gone);
    };
    shown_.emplace_back(made);
  }
}

BonusTile& EndLoopBonusControl::GetBonusTile() {
  // A key made here joins the pool when it leaves, so the pool may grow beyond its first size.
  if (poolTiles.empty()) return *Instantiate(*tile, &object()).Get<BonusTile>();
  const Ref<BonusTile> taken = poolTiles.back();
  poolTiles.pop_back();
  return *taken;
}

void EndLoopBonusControl::End() {
  // May be called at any time, as by the end of a game without a bonus: it acts once for each
  // start. The flag also falls before the keys are cleared away, so a late hit earns nothing. The
  // loop at the end finishes because each call takes its key out of shown_.
  if (!std::exchange(bonusTime, false)) return;
  LogInfo("-----> END bonusTime");
  if (title) title->SetActive(false);
  if (isSeen_) TellBonus("freezy_end");
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false)) field->holdsLoopEnd = false;
  while (!shown_.empty()) shown_.back()->OnOutOfScreen(*shown_.back());
}

void EndLoopBonusControl::OnTileBonusHit() {
  if (!bonusTime) return;
  const std::string& type = BonusConfig().bonus_type;
  if (type == "coin") ++counter().coin_collected;
  if (type == "diamond") ++counter().diamond_collected;
  // Climbs the scale and starts again after eight keys. The fifth key is 7 half tones up, a pitch
  // of 2^(7/12), about 1.5; the eighth is 12 up, which is exactly 2.
  const int step = kMajorScale[size_t(collected_) % std::size(kMajorScale)];
  if (collected_++ == 0) TellBonus("freezy_collect_bonustile");
  AudioEffectManager::Instance()->PlaySoundOneShot(bell, 0.6f, std::exp2(float(step) / 12));
}
