/*
 * Spreads a new background picture over the old one as a wave of squares. A table holds the
 * distance of each square, RunWave() starts a tween, and DrawSquares() turns its time into a mesh
 * at each step; at the end the sprite behind takes the new picture and the squares go. Phases and
 * fevers share the one wave, and phaseBkup keeps the phase that returns when a fever ends.
 * listMainSpr must hold at least one picture, since indices are clamped to its last.
 */
#include "presentation/cosmetics/slice_anim.h"

#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "session/global_service.h"

DESCRIBE(SliceAnim) {
  field("mainSpr", &SliceAnim::mainSpr).Required();
  field("groupSlice", &SliceAnim::groupSlice).Required();
  field("listMainSpr", &SliceAnim::listMainSpr).Required();
  field("feverBg", &SliceAnim::feverBg).Required();
  field("scaleToFill", &SliceAnim::scaleToFill).Required();
  field("delay", &SliceAnim::delay);
  field("SquareAnimDuratrion", &SliceAnim::SquareAnimDuratrion);
  field("decay", &SliceAnim::decay);
  field("SquareScalingAnim", &SliceAnim::SquareScalingAnim);
  field("ElasticEasing", &SliceAnim::ElasticEasing);
  field("timeShowBgAgain", &SliceAnim::timeShowBgAgain);
  field("mapIndexForBg", &SliceAnim::mapIndexForBg);
  field("timeChangeBg", &SliceAnim::timeChangeBg);
  method("RunNewMood", &SliceAnim::RunNewMood);
  method("ChangeBgMainSprite", &SliceAnim::ChangeBgMainSprite);
  method("ChangeBackgroundColor", &SliceAnim::ChangeBackgroundColor);
}

namespace {

constexpr float kFeverTime = 0.65f;  // of the usual times

// The distances from the perfect line, which lies between two rows.
constexpr float kLineRow = 12, kMiddleColumn = SliceAnim::kColumns / 2.0f;
constexpr float kDistance = 1.45f;  // from one square to the next

}  // namespace

void SliceAnim::OnCreated() {
  for (int row = 0; row < kRows; ++row) {
    for (int column = 0; column < kColumns; ++column) {
      // Rows count from the top, so row 0, column 4 lies {0, -11.5} from the line's middle: 11.5 *
      // 1.45 = 16.7, which at a decay of 10 starts it 1.67 seconds late.
      const Vec2 way{float(column) + 0.5f - kMiddleColumn, float(row) + 0.5f - kLineRow};
      distances_[size_t(row)][size_t(column)] = way.Length() * kDistance;
    }
  }
}

void SliceAnim::Init() {
  phaseBkup = 0;
  curPhase = -1;
  isFever_ = false;
  mainSpr->sprite = listMainSpr[0];
  object().SetActive(true);
  scaleToFill->Scale();
  RunPhase(0);
  bInitialized = true;
}

void SliceAnim::FillView(Camera& camera) {
  scaleToFill->mainCam = camera;
  scaleToFill->Scale();
}

void SliceAnim::RunPhase(int phase) {
  if (AbtestController::Instance()->GetOptionAb(ABName::AB_THEME_SELECTION) != -1 || phase == curPhase)
    return;
  // Phase 3 spreads over picture 2, whatever was there before; phase 0 leaves the sprite as it is.
  if (!isFever_) return ShowPhase(phase, phase - 1);
  phaseBkup = curPhase = std::clamp(phase, 0, int(listMainSpr.size()) - 1);  // comes when the fever is over
}

void SliceAnim::RunNewMood(int phase) {
  GlobalService::Instance()->bgIdxMoodChange = phase;
  ShowPhase(phase, phaseBkup);
}

// The new picture spreads over that of the phase `behind`.
void SliceAnim::ShowPhase(int phase, int behind) {
  phaseBkup = curPhase = std::clamp(phase, 0, int(listMainSpr.size()) - 1);
  if (behind >= 0) mainSpr->sprite = listMainSpr[size_t(behind)];
  const bool isDefault = GlobalService::Instance()->actionPhaseThemes ==
                         Norq::GameConfig::GameConfigManager::Shared().GameInfo->DefaultTheme();
  // Outside the default theme the squares stay hidden, but the tween still runs, so the picture
  // changes at its end.
  RunWave(listMainSpr[size_t(curPhase)], 1, timeShowBgAgain, isDefault);
}

void SliceAnim::RunBgFeverMode(bool isOn) {
  isFever_ = isOn;
  const Ref<Sprite> phase = listMainSpr[size_t(phaseBkup)];
  mainSpr->sprite = isOn ? phase : feverBg;
  RunWave(isOn ? feverBg : phase, kFeverTime, Longest() * kFeverTime, true);
}

void SliceAnim::RunWave(Ref<Sprite> picture, float factor, float seconds, bool showsSquares) {
  // An older tween would, at its end, put the new picture_ there too early and hide the squares.
  wave_.Kill();
  picture_ = std::move(picture);
  factor_ = factor;
  groupSlice->texture = picture_->texture;
  groupSlice->colour = {};
  groupSlice->SetEnabled(showsSquares);
  DrawSquares(0);
  // The number runs from 0 to `seconds` in that many seconds, so with linear easing it is the time
  // elapsed.
  wave_ = TweenNumber(*this, 0, seconds, seconds, [this](float time) { DrawSquares(time); });
  wave_.SetEase(Ease::Linear).OnComplete([this] {
    mainSpr->sprite = picture_;
    groupSlice->SetEnabled(false);
  });
}

float SliceAnim::Longest() const {
  float farthest = 0;
  for (const auto& row : distances_) farthest = std::max(farthest, *std::ranges::max_element(row));
  // The farthest square begins last and still needs its own time: with the defaults 17.66 / 10 + 1
  // = 2.77 seconds, just under timeShowBgAgain.
  return delay + farthest / decay + SquareAnimDuratrion;
}

void SliceAnim::DrawSquares(float time) {
  Geometry& mesh = groupSlice->EditMesh();
  mesh.Clear();
  const Rect all = picture_->Bounds(), uv = picture_->Uv();
  const Vec2 size{all.width / kColumns, all.height / kRows}, uvSize{uv.width / kColumns, uv.height / kRows};
  const Ease ease = ElasticEasing ? Ease::OutElastic : Ease::OutBack;
  for (int row = 0; row < kRows; ++row) {
    for (int column = 0; column < kColumns; ++column) {
      // Dividing by the factor speeds it all up: at 1.3 seconds of a fever, 1.3 / 0.65 = 2, and a
      // square at distance 10, with a decay of 10 and no delay, has been running for 1 second.
      const float since = time / factor_ - delay - Distance(row, column) / decay;
      if (since <= 0) continue;
      const float share = Apply(ease, std::min(since / SquareAnimDuratrion, 1.0f));
      const Vec2 shown = SquareScalingAnim ? size * share : size;
      const Vec2 middle{all.x + size.x * (float(column) + 0.5f), all.Top() - size.y * (float(row) + 0.5f)};
      mesh.AddQuad({middle.x - shown.x / 2, middle.y - shown.y / 2, shown.x, shown.y},
                   {uv.x + uvSize.x * float(column), uv.y + uvSize.y * float(row), uvSize.x, uvSize.y},
                   Colour{1, 1, 1, SquareScalingAnim ? 1 : share});
    }
  }
}

void SliceAnim::ChangeBgMainSprite(int mood) {
  const int last = int(mapIndexForBg.size()) - 1;
  // Mood 3 gives phase 2 by default, and mood 9 counts as the last one. A fever that ends next
  // returns to this phase.
  phaseBkup = mapIndexForBg[size_t(std::clamp(mood, 0, last))];
  mainSpr->sprite = listMainSpr[size_t(phaseBkup)];
  GlobalService::Instance()->bgIdxMoodChange = phaseBkup;
}

void SliceAnim::DelayChangeBG(float seconds, int mood) {
  CallLater(seconds, [this, mood] { ChangeBgMainSprite(mood); }, {.owner = this, .gameTime = true});
}

void SliceAnim::ChangeBackgroundColor(Colour colour) {
  wave_.Kill();
  picture_ = listMainSpr[size_t(phaseBkup)];
  groupSlice->texture = picture_->texture;
  groupSlice->SetEnabled(true);
  // DrawSquares() divides by factor_, so this time shows every square in full, whatever factor the
  // last wave left.
  DrawSquares(Longest() * factor_);
  wave_ = TweenNumber(*this, 0, 1, timeChangeBg, [this, from = groupSlice->colour, colour](float share) {
    groupSlice->colour = Lerp(from, colour, share);
  });
}

float SliceAnim::CalcSpeedAnimBG(int beatsPerMinute) {
  constexpr float kSlowestSong = 60, kFastestSong = 170, kOfSlowest = 0.62f, kOfFastest = 0.075f;
  // 115 beats a minute lie halfway, so the result is 0.3475; below 60 and above 170 it stays at
  // the ends.
  const float share =
      std::clamp((float(beatsPerMinute) - kSlowestSong) / (kFastestSong - kSlowestSong), 0.0f, 1.0f);
  return Lerp(kOfSlowest, kOfFastest, share);
}

void SliceAnim::CaclFakeDis(const TileBase& tile) {
  constexpr float kSlowest = 0.05f;
  float speed = CalcSpeedAnimBG(MidiGeneratorNew::played().SongBPM);
  // A field at scale 1 leaves the speed alone, at 1.5 halves it, and from 2 on the lower limit
  // holds.
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    speed = std::max(speed - speed * (field->CurrentScale() - 1), kSlowest);
  const Vec3 place = object().ToLocal(tile.object().Position() + Vec3(0, tile.tileSizeY / 2));
  const Rect all = mainSpr->LocalBounds();
  const int fromRow = std::clamp(int((all.Top() - place.y) / all.height * kRows), 0, kRows - 1);
  const int fromColumn = std::clamp(int((place.x - all.x) / all.width * kColumns), 0, kColumns - 1);
  // The other tile of a pair lies two lanes away.
  const int other = (tile.lane == 3 ? fromColumn - 5 : fromColumn + 5) % kColumns;
  const bool isPair = GamePlayCore::isDualNote(&tile);
  for (int row = 0; row < kRows; ++row) {
    for (int column = 0; column < kColumns; ++column) {
      int columns = std::abs(fromColumn - column);
      if (isPair) columns = std::min(columns, std::abs(other - column));
      // Steps along rows and columns, not the straight line of OnCreated(). The table stays until
      // the next call, and DrawSquares() still divides it by decay.
      distances_[size_t(row)][size_t(column)] = speed * float(std::abs(row - fromRow) + columns);
    }
  }
}
