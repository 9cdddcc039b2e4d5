/*
 * Shows the way to the next star or crown as a bar whose fill is scaled along x, with flags at the
 * points that serve as checkpoints. Init works out which share of the bar each point sits at, and
 * LayOut turns the shares into positions from the width of the field. Tile events count up the
 * tiles since the last star, and GetPercentByStar makes a fill value of that count. A star change
 * starts the count anew and lights the points, at once or after a particle effect. Subscriptions
 * are made once at creation and have to work while the bar is switched off, because Init switches
 * it off and later events bring it back.
 */
#include "presentation/hud/star_crown_bar.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_manager.h"
#include "presentation/hud/reach_point_effect.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(CheckpointUI) {
  field("checkpointVS", &CheckpointUI::checkpointVS);
  field("particle", &CheckpointUI::particle);
  field("animator", &CheckpointUI::animator);
  field("flag", &CheckpointUI::flag);
  field("flagEffect", &CheckpointUI::flagEffect);
}
DESCRIBE(StarCrownBar) {
  field("FillProgress", &StarCrownBar::FillProgress).Required();
  field("BackgroundProgress", &StarCrownBar::BackgroundProgress).Required();
  field("StarPoints", &StarCrownBar::StarPoints);
  field("RemainEffects", &StarCrownBar::RemainEffects);
  field("ReachStarEffect", &StarCrownBar::ReachStarEffect);
  field("ReachCrownEffect", &StarCrownBar::ReachCrownEffect);
  field("HeadProgressEffect", &StarCrownBar::HeadProgressEffect);
  field("TrailProgressEffect", &StarCrownBar::TrailProgressEffect);
  field("TargetCamera", &StarCrownBar::TargetCamera);
  field("checkpointGO", &StarCrownBar::checkpointGO);
  field("checkpoints", &StarCrownBar::checkpoints);
  field("NormalStar", &StarCrownBar::NormalStar);
  field("ActiveStar", &StarCrownBar::ActiveStar);
  field("NormalCrown", &StarCrownBar::NormalCrown);
  field("ActiveCrown", &StarCrownBar::ActiveCrown);
}

namespace {

constexpr int kStars = 3, kCrowns = 6;
constexpr float kSide = 1, kSideOfThree = 4;  // what the bar is narrower than the field, also without crowns
constexpr float kFillMargin = 0.25f;
constexpr float kOverhang = 0.28f;  // the last point stands out by that much
constexpr float kPointHeight = 0.07f;
constexpr float kStepTime = 0.1f;

void Activate(const auto& part, bool active) {
  if (part) part->object().SetActive(active);
}

// Decides between six points and three, and with that the width of the bar and whether there are
// flags.
bool HasCrowns() {
  return PlayerDataService::Instance()->isTutorialDone() &&
         !Orvane::Playlist::PlaylistManager::IsPlayingPlaylist();
}
bool IsTrialTheme() {
  return GlobalService::Instance()->PlayMode() == GAME_PLAY_MODE::TRIALTHEMES;
}
bool IsReviveOverlay() {
  return ConfigManager::Instance()->configsFrb->abReviveUI().IsOverlay;
}

}  // namespace

// Also ends the reach effect: it switches off the particles and the animator that PlayReachEffect
// turned on.
void CheckpointUI::Setup(std::string_view type) {
  if (checkpointVS) checkpointVS->SetState(type == "checkpoint" ? 1 : 0);
  Activate(particle, false);
  if (animator) animator->SetEnabled(false);
}

void CheckpointUI::PlayReachEffect() {
  Activate(particle, true);
  if (particle) particle->Play();
  if (animator) animator->SetEnabled(true);
  CallLater(0.5,
            [this] {
              // A flag that was hidden within the half second is left as it is.
              if (object().IsActiveInHierarchy()) Setup("checkpoint");
            },
            {.owner = this});
}

void CheckpointUI::SetScaleInstant(Vec2 scale) {
  if (flag) flag->SetLocalScale(scale);
}
void CheckpointUI::SetScaleLerp(float endValue, float duration) {
  if (flag) TweenScale(*flag, endValue, duration);
}
void CheckpointUI::PlayFlagEffect() {
  if (flagEffect) flagEffect->Play();
}

void StarCrownBar::OnCreated() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  // Leaving before the subscriptions keeps the bar off for good, since no game event can then
  // switch it on again.
  if (!field || !FillProgress || !BackgroundProgress ||
      !ConfigManager::Instance()->configsFrb->enableStarCrownBar ||
      !GlobalService::Instance()->Rules().showsStars) {
    if (checkpointGO) checkpointGO->SetActive(false);
    return object().SetActive(false);
  }
  StarCrownManager::onTileRemoved().Add(this, &StarCrownBar::OnProgressChange);
  StarCrownManager::onTileRemovedForSync().Add(this, &StarCrownBar::OnTileRemovedForSync);
  StarCrownManager::onStarChange().Add(this, &StarCrownBar::OnStarChange);
  StarCrown3DController::OnRunEffectComplete().Add(this, &StarCrownBar::LightPoints);
  field->OnLaneSizeCalculated.Add(this, &StarCrownBar::LayOut);
  field->OnGameSetUp.Add(this, &StarCrownBar::OnGameSetUp);
  // No checkpoint counts as star 0, which matches no flag, so all three are shown as normal.
  field->OnCalculateCheckpointComplete.Add(this, [this](const CheckpointDataModel* checkpoint) {
    CheckAndInitCheckpoints(checkpoint ? checkpoint->star : 0, false);
  });
  field->OnCheckpointReached.Add(this, [this](int star) { CheckAndInitCheckpoints(star, true); });
  field->OnGameStart.Add(this, [this](int) { checkAndShowStarCrownBar(); });
  field->OnLoseGame.Add(this, &StarCrownBar::OnLoseGame);
  field->OnEndGame.Add(this, &StarCrownBar::OnEndGame);
  field->OnEndTrialTheme.Add(this, &StarCrownBar::OnEndTrialTheme);
  field->OnContinueGame.Add(this, &StarCrownBar::OnContinueGame);
  Init();
}

void StarCrownBar::OnEnabled() {
  MessageBus::Hear(MessageBusType::SkipCheckPointOnboardingDone, this,
                   &StarCrownBar::OnSkipCheckPointOnboardingDone);
}

void StarCrownBar::Init() {
  object().SetActive(false);
  if (checkpointGO) checkpointGO->SetActive(false);
  HideReachEffects();
  HideRemainEffects();
  // With six points the shares are 1/6, 2/6 and so on up to 1; without crowns they are 1/3, 2/3
  // and 1, and the crowns are switched off. Only points in use enter percentSegments, so its size
  // tells the other methods whether crowns count.
  const size_t count = HasCrowns() ? StarPoints.size() : std::min<size_t>(StarPoints.size(), kStars);
  // At least 1, so that a bar without points does not divide by zero.
  segmentPercent = 1 / float(std::max<size_t>(count, 1));
  percentSegments.clear();
  for (size_t k = 0; k < StarPoints.size(); ++k) {
    if (k < count) percentSegments.push_back(float(k + 1) / float(count));
    Activate(StarPoints[k], k < count);
  }
  OrvHelpers::SetLocalScaleX(FillProgress->object(), 0);
  LayOut();
  LightPoints();
  // Init runs again at each set-up, and without clearing, every picture would be listed once more.
  spriteRenderers.clear();
  StoreSpriteRenderers(object());
}

void StarCrownBar::LayOut() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  // With the sides of the field 10 apart, six points give a bar of 10 - 1 - 0.28 = 8.72 and a fill
  // of 8.47; three points give 5.72 and 5.47.
  const float width = std::abs(field->right->Position().x - field->left->Position().x) -
                      (percentSegments.size() > kStars ? kSide : kSideOfThree) - kOverhang;
  const float fillWidth = width - kFillMargin;
  BackgroundProgress->object().SetLocalPosition({-kOverhang / 2, 0});
  BackgroundProgress->size = {width, BackgroundProgress->LocalBounds().height};
  FillProgress->size = {fillWidth, FillProgress->LocalBounds().height};
  // The place where the fill is 0. In the example of 8.72 the bar is centred at -0.14 and spans
  // -4.5 to 4.22; start is -4.25, a margin inside the left end, and start plus fillWidth is 4.22,
  // the right end, where the last point sits.
  const Vec3 start(-fillWidth / 2 + kFillMargin / 2 - kOverhang / 2, 0);
  FillProgress->object().SetLocalPosition(start);
  if (HeadProgressEffect) HeadProgressEffect->SetLocalPosition(start);
  if (TrailProgressEffect) TrailProgressEffect->SetLocalPosition({fillWidth, 0});
  for (size_t k = 0; k < percentSegments.size(); ++k) {
    if (StarPoints[k])
      StarPoints[k]->object().SetLocalPosition(start + Vec3(fillWidth * percentSegments[k], kPointHeight));
  }
}

// Gathers the pictures of all descendants, but not one on the parent itself.
void StarCrownBar::StoreSpriteRenderers(const SceneObject& parent) {
  for (const SceneObject* child : parent.children()) {
    if (auto* const picture = child->Get<SpriteRenderer>()) spriteRenderers.emplace_back(picture);
    StoreSpriteRenderers(*child);
  }
}

void StarCrownBar::checkAndShowStarCrownBar() {
  object().SetActive(GlobalService::Instance()->Rules().showsStars);
}

// The next play of one scene finds it as the first did.
void StarCrownBar::OnGameSetUp() {
  // Init switches the bar off, so showing it has to come second.
  Init();
  checkAndShowStarCrownBar();
}

// Gives the fill value from 0 to 1 for a player who holds that many stars, using the tiles counted
// since the last one.
float StarCrownBar::GetPercentByStar(int star) const {
  const std::array<int, 7>& points = StarCrownManager::Instance()->pointToNextStar;
  // There is no threshold after the last entry, so from six stars on the bar is full.
  if (star + 1 >= int(points.size())) return 1;
  const int step = points[size_t(star) + 1] - points[size_t(star)];
  // Two equal thresholds would mean dividing by zero; the piece then counts as full as soon as one
  // tile is counted.
  const float share =
      step == 0 ? float(totalRemovedTiles > 0) : Clamp01(float(totalRemovedTiles) / float(step));
  // The first piece begins at 0, which has no entry in percentSegments.
  if (star == 0) return share * percentSegments.front();
  // Two stars of six points give i = 1, the piece from 2/6 to 3/6, and half of the tiles for it
  // give 5/12. The upper limit keeps i + 1 inside the list when it holds two points or more.
  const size_t i = size_t(std::max(std::min(star - 1, int(percentSegments.size()) - 2), 0));
  return Lerp(percentSegments[i], percentSegments[i + 1], share);
}

void StarCrownBar::OnProgressChange() {
  // OnTileRemovedForSync takes tiles back from the same count but does not redraw; the fill shows
  // that at the next change.
  ++totalRemovedTiles;
  UpdateProgress(GetPercentByStar(currentStar), true);
}

void StarCrownBar::UpdateProgress(float value, bool tween) {
  SceneObject& fill = FillProgress->object();
  // A step still running would go on writing its own scale over the new one.
  KillTweens(fill);
  if (tween) {
    TweenScale(fill, {value, fill.LocalScale().y}, kStepTime);
  } else {
    OrvHelpers::SetLocalScaleX(fill, value);
  }
}

void StarCrownBar::UpdateProgress(float from, float to, float duration) {
  UpdateProgress(from, false);
  // Two runs at once would both set the fill and report stars.
  updateProgressTween.Kill();
  const auto step = [this](float value) {
    UpdateProgress(value, false);
    // 5/6 is five pieces, although it is a little less in single precision.
    constexpr float kRounding = 1e-4f;
    // With six points a value of 0.5 is three pieces, so three stars.
    const int star = int(value / segmentPercent + kRounding);
    // currentStar changes only in OnStarChange, so once that event has come in, the remaining
    // steps within a piece report nothing.
    if (star != currentStar) StarCrownManager::Instance()->UpdateStar(star, false);
  };
  updateProgressTween = TweenNumber(*this, from, to, duration, step).SetEase(Ease::Linear);
}

void StarCrownBar::OnStarChange(int star, bool manual) {
  // Set before anything else, because LightPoints and ShowReachEffect read it, some of them only
  // later.
  currentStar = star;
  totalRemovedTiles = 0;
  if (star < 1) {
    LightPoints();
  } else if (star <= kCrowns && !StarCrown3DController::IsAnimStarCrown3D()) {
    // The earlier routine would otherwise wake up in the middle of the new effect and hide it.
    StopRoutine(reaching_);
    HideReachEffects();
    // A hidden bar plays no effect, so its points are lit directly.
    if (object().IsActiveInHierarchy()) {
      reaching_ = StartRoutine(ShowReachEffect(star <= kStars ? ReachStarEffect : ReachCrownEffect));
    } else {
      LightPoints();
    }
  }
  if (TrailProgressEffect) TrailProgressEffect->SetActive(star < kCrowns);
  // OnProgressChange also counts a tile, so after a manual change the count stands at 1, not 0.
  if (manual) OnProgressChange();
}

Routine StarCrownBar::ShowReachEffect(Ref<ParticleSystem> effect) {
  // Needs a star of at least 1, which OnStarChange makes sure of before it starts the routine.
  const size_t point = size_t(currentStar - 1);
  if (effect && point < percentSegments.size()) {
    effect->object().SetLocalPosition(StarPoints[point]->object().LocalPosition());
    effect->object().SetActive(true);
    effect->Play();
  }
  // Crowns too light up after the length of the star effect. If that lasts 0.5 s and the crown
  // effect 0.8 s, the point is lit at 0.5 and the effects are hidden at 0.8.
  const float lit = ReachStarEffect ? ReachStarEffect->duration : 0, shown = effect ? effect->duration : 0;
  co_await Seconds(lit);
  LightPoints();
  if (shown > lit) co_await Seconds(shown - lit);
  HideReachEffects();
}

// Paints every point from currentStar alone, so it can be called at any time and repeatedly. At 4
// the three stars and the first crown are lit.
void StarCrownBar::LightPoints() {
  for (int k = 0; k < int(StarPoints.size()); ++k) {
    if (!StarPoints[size_t(k)]) continue;
    const bool isLit = k < currentStar;
    StarPoints[size_t(k)]->sprite =
        k < kStars ? (isLit ? ActiveStar : NormalStar) : (isLit ? ActiveCrown : NormalCrown);
  }
}

void StarCrownBar::HideReachEffects() {
  Activate(ReachStarEffect, false);
  Activate(ReachCrownEffect, false);
}
void StarCrownBar::HideRemainEffects() {
  for (const Ref<ParticleSystem>& effect : RemainEffects) Activate(effect, false);
}

void StarCrownBar::OnLoseGame() {
  if (IsTrialTheme()) return object().SetActive(false);
  if (IsReviveOverlay()) object().SetActive(false);
  if (TargetCamera) TargetCamera->depth = 20;
  for (size_t i = 0; i < std::min(percentSegments.size(), RemainEffects.size()); ++i) {
    // With two stars reached, effects 0 and 1 go off and those from index 2 on play at the points
    // still missing.
    const bool isMissing = int(i) >= currentStar;
    if (isMissing && RemainEffects[i])
      RemainEffects[i]->object().SetLocalPosition(StarPoints[i]->object().LocalPosition());
    Activate(RemainEffects[i], isMissing);
  }
}

void StarCrownBar::OnContinueGame() {
  // Only in the overlay case did OnLoseGame hide the bar, so only then is it shown again.
  if (IsReviveOverlay()) object().SetActive(true);
  HideRemainEffects();
}

void StarCrownBar::OnEndTrialTheme() {
  if (IsTrialTheme()) object().SetActive(false);
}

void StarCrownBar::CheckAndInitCheckpoints(int star, bool playReach) {
  struct Flag {
    size_t point;
    int star;
  };
  // An index into StarPoints and the number of stars held there: the third star, the second crown
  // and the third crown. The order has to match that of checkpoints.
  static constexpr Flag kFlags[] = {{2, 3}, {4, 5}, {5, 6}};
  if (!HasCrowns() || !checkpointGO) return;
  // Without crowns there are three points only, and the later flags would have no place.
  if (checkpoints.size() < std::size(kFlags) || percentSegments.size() < size_t(kCrowns)) return;
  const bool isOnboarding = GlobalService::Instance()->isSkipCheckPointOnboarding;
  checkpointGO->SetActive(!isOnboarding);
  if (isOnboarding) {
    // The flags start from nothing so that DoAnimOnboarding can let them grow. The loop below
    // still runs and puts them in place while their group is hidden.
    for (const Ref<CheckpointUI>& flag : checkpoints) flag->SetScaleInstant({0, 0});
    StartRoutine(DoAnimOnboarding());
  }
  for (size_t i = 0; i < std::size(kFlags); ++i) {
    CheckpointUI& flag = *checkpoints[i];
    const bool isHere = kFlags[i].star == star;
    // Flags already passed disappear: with star 5 the first is off, the second is the checkpoint
    // and the third is normal.
    flag.object().SetActive(kFlags[i].star >= star);
    if (kFlags[i].star < star) continue;
    // Follows the point in x only, so LayOut must have placed the points before.
    OrvHelpers::SetX(flag.object(), StarPoints[kFlags[i].point]->object().Position().x);
    flag.Setup(isHere ? "checkpoint" : "normal");
    if (isHere && playReach) flag.PlayReachEffect();
  }
}

void StarCrownBar::SetFullBarColor(Colour colour) {
  SetFullBarColor(colour, 0);
}

void StarCrownBar::SetFullBarColor(Colour colour, float duration) {
  for (const Ref<SpriteRenderer>& picture : spriteRenderers) {
    if (!picture) continue;
    // The picture of this name gets half the alpha: a colour with 50/255 gives it 25/255.
    const Colour to = colour.WithAlpha(picture->object().name() == "bar_0" ? colour.a / 2 : colour.a);
    // An older fade would keep overwriting the new colour.
    KillTweens(*picture);
    if (duration <= 0) {
      picture->colour = to;
      continue;
    }
    // Taken once at the start, so the fade blends from what is on screen now.
    const Colour from = picture->colour;
    TweenNumber(*picture, 0, 1, duration,
                [picture, from, to](float share) { picture->colour = Lerp(from, to, share); });
  }
}

// Brings the bar to the middle of the view, lets the flags grow, and takes it back.
Routine StarCrownBar::DoAnimOnboarding() {
  constexpr Colour kDim{1, 1, 1, 50 / 255.0f};
  SetFullBarColor(kDim);
  // Read before anything moves, as the way back ends here.
  const float home = object().LocalPosition().y;
  co_await Seconds(1);

  // The callbacks run later, when the bar may be gone, so each of them tests this reference first.
  const Ref<StarCrownBar> self = this;
  const auto settle = [self] {
    if (self) TweenScale(self->object(), 1, 0.4f);
  };
  const auto showFlags = [self] {
    if (!self) return;
    if (self->checkpointGO) self->checkpointGO->SetActive(true);
    for (const Ref<CheckpointUI>& flag : self->checkpoints) {
      flag->SetScaleLerp(1, 1);
      flag->PlayFlagEffect();
    }
  };
  const auto brighten = [self] {
    if (self) self->SetFullBarColor({}, 1.5f);
  };
  const auto done = [] { MessageBus::Announce(Message(MessageBusType::SkipCheckPointOnboardingTooltip)); };
  SceneObject& bar = object();
  Sequence shown(*this);
  // The shrinking takes 0.35 s and settle another 0.4 s, so the bar is back at full size just as
  // the move of 0.75 s ends.
  shown.Append(TweenLocalY(bar, home - 6.25f, 0.75f))
      .Join(TweenScale(bar, 0.8f, 0.35f).OnComplete(settle))
      .Append(TweenScale(bar, 1.125f, 0.25f))
      .Append(TweenScale(bar, 1, 0.2f))
      .AppendInterval(0.25f)
      .AppendCall(showFlags)
      .AppendInterval(1.5f)
      .Append(TweenScale(bar, 0.75f, 0.075f))
      .Append(TweenLocalY(bar, home, 0.5f))
      .Join(TweenScale(bar, 1, 0.5f))
      .OnStart(brighten)
      .OnComplete(done);
  // Kept so that OnSkipCheckPointOnboardingDone can cut the show short.
  sequence = shown;
}

void StarCrownBar::OnSkipCheckPointOnboardingDone(Message& message) {
  const bool* const isDone = message.data.As<bool>();
  // Counts only with a true value and while the show is running.
  if (!isDone || !*isDone || !sequence.IsRunning()) return;
  sequence.Complete();
  // The flags began at scale 0 and grow in tweens of their own, so their full size is set here
  // after the sequence has been completed.
  for (const Ref<CheckpointUI>& flag : checkpoints) flag->SetScaleInstant({1, 1});
  if (checkpointGO) checkpointGO->SetActive(true);
}
