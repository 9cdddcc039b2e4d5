/*
 * Presents a result by running two routines side by side, one that sends stars or crowns flying
 * and one that lights up their places. UpdateInfo stores the run and darkens the panel, then
 * Active starts the score count and the stars once for that run. Show and Launch don't signal each
 * other: they meet only through the times below, so a change to one of those has to keep both in
 * step. Numbers up to 3 mean stars, and 4 to 6 mean one to three crowns.
 */
#include "results/classic/star_crown_result_controller.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/draw/particles.h"
#include "engine/time/tween.h"
#include "ui/text/fill_text.h"

DESCRIBE(CurveMoveAnimation) {
  using Flight = CurveMoveAnimation;
  field("controlPoint1", &Flight::controlPoint1).Required();
  field("controlPoint2", &Flight::controlPoint2).Required();
  field("targetPoint", &Flight::targetPoint);
  field("picture", &Flight::picture).Required();
  field("bigStarEffectStep1", &Flight::bigStarEffectStep1).Required();
  field("starEffectStep2", &Flight::starEffectStep2).Required();
  field("totalTime", &Flight::totalTime);
  field("numSegments", &Flight::numSegments);
}
DESCRIBE(StarEffectResultController) {
  field("listStarEffect", &StarEffectResultController::listStarEffect).Required();
  field("listCrownEffect", &StarEffectResultController::listCrownEffect).Required();
}
DESCRIBE(StarCrownResultController) {
  using Panel = StarCrownResultController;
  field("txtSongName", &Panel::txtSongName).Required();
  field("txtArtist", &Panel::txtArtist).Required();
  field("listObjStar", &Panel::listObjStar).Required();
  field("listObjCrown", &Panel::listObjCrown).Required();
  field("objStar", &Panel::objStar).Required();
  field("objCrown", &Panel::objCrown).Required();
  field("txtScore", &Panel::txtScore).Required();
  field("txtHighScore", &Panel::txtHighScore).Required();
  field("imgBestScore", &Panel::imgBestScore).Required();
  field("starEffect", &Panel::starEffect).Required();
  // May be left out, so both places that warm the room test for it first.
  field("room", &Panel::room);
}

namespace {
constexpr float kCalm = 0.5f;  // before anything moves; all in seconds
// Together these make 0.5, the same as kCalm, so the first star lands about when its place lights
// up.
constexpr float kFlight = 0.4f, kBeforeFlight = 0.1f;
constexpr float kBetweenStars = 0.22f, kStarPop = 0.15f;
constexpr float kScoreTime = 1;
}  // namespace

// ---- One star on its way

void CurveMoveAnimation::OnCreated() {
  // Taken before any flight, because flying moves and scales this object, and Reset has to bring
  // it back for the next one.
  beginPos = object().LocalPosition();
  beginScale_ = object().LocalScale();
  Reset();
}

void CurveMoveAnimation::Reset() {
  // First the tweens end, or they would go on moving the object away from the place set here.
  KillTweens(object());
  object().SetLocalPosition(beginPos);
  object().SetLocalScale(beginScale_);
  for (const Ref<SceneObject>& part : {picture, bigStarEffectStep1, starEffectStep2}) part->SetActive(false);
}

// The running routine is stopped before Reset, so it can't switch parts on again afterwards. A
// time above 0 replaces totalTime for later flights too.
void CurveMoveAnimation::PlayAnimation(std::function<void()> onComplete, float time) {
  StopRoutine(startAnimation);
  Reset();
  if (time > 0) totalTime = time;
  OnComplete = std::move(onComplete);
  startAnimation = StartRoutine(Fly());
}

Routine CurveMoveAnimation::Fly() {
  co_await EndOfFrame();  // the places are laid out then
  const SceneObject& parent = *object().parent();
  // beginPos is local to the parent, so the other three points are brought from the world into the
  // same space.
  const Vec3 way[] = {beginPos, parent.ToLocal(controlPoint1->Position()),
                      parent.ToLocal(controlPoint2->Position()), parent.ToLocal(targetPoint->Position())};
  std::vector<Vec3> points;
  // Samples a cubic Bezier curve, ends included: 10 segments give 11 points. At t = 0.5 the four
  // weights are 0.125, 0.375, 0.375 and 0.125. numSegments divides, so it must be at least 1.
  for (int i = 0; i <= numSegments; ++i) {
    const float t = float(i) / float(numSegments), s = 1 - t;
    points.push_back(way[0] * (s * s * s) + way[1] * (3 * s * s * t) + way[2] * (3 * s * t * t) +
                     way[3] * (t * t * t));
  }
  picture->SetActive(true);
  TweenScale(object(), 1, totalTime).SetEase(Ease::OutSine);
  const Tween flight = TweenPath(object(), points, totalTime).SetEase(Ease::OutSine);
  const auto hasLanded = [&flight] { return !flight.IsRunning(); };
  co_await Until(hasLanded);

  picture->SetActive(false);  // the one that it brought takes over
  // The second effect waits for the first one's duration. Both stay switched on until the next
  // Reset.
  for (const Ref<SceneObject>& effect : {bigStarEffectStep1, starEffectStep2}) {
    effect->SetActive(true);
    co_await Seconds(effect->Get<ParticleSystem>()->duration);
  }
  if (OnComplete) OnComplete();
}

void StarEffectResultController::Play(int stars, std::function<void()> onComplete) {
  StopRoutine(starAnimation);
  starAnimation = StartRoutine(Launch(stars, std::move(onComplete)));
}

Routine StarEffectResultController::Launch(int stars, std::function<void()> onComplete) {
  co_await Seconds(kBeforeFlight);
  const auto& flights = stars < 4 ? listStarEffect : listCrownEffect;
  // 5 stands for two crowns, 5 - 3, so the first two of listCrownEffect fly. The list must hold
  // that many, as at() throws beyond its end.
  for (int i = 0; i < (stars < 4 ? stars : stars - 3); ++i) {
    flights.at(size_t(i))->PlayAnimation({}, kFlight);
    co_await Seconds(kBetweenStars);
  }
  // The last launch has already been followed by kBetweenStars, so three stars complete after 0.1
  // + 3 * 0.22 + 0.4 = 1.16 seconds.
  co_await Seconds(kFlight);
  if (onComplete) onComplete();
}

// ---- The panel

void StarCrownResultController::UpdateInfo(std::shared_ptr<const RunResult> run) {
  run_ = std::move(run);
  hasBegun_ = false;
  txtSongName->SetPlainText(run_->song ? run_->song->songName : "");
  txtArtist->SetPlainText(run_->song ? ArtistLine(run_->song->singerName) : "");
  txtScore->SetText("0");
  imgBestScore->SetActive(false);
  objStar->SetActive(run_->crowns == 0);
  objCrown->SetActive(run_->crowns > 0);
  SetHideAnim();
  ShowBestLine(*txtHighScore, *run_);
}

bool StarCrownResultController::Active() {
  // The flag is set only when there is a run, so a call that comes before UpdateInfo doesn't use
  // up the one start.
  if (!run_ || std::exchange(hasBegun_, true)) return false;
  SetAnimScore();
  // Three stars and two crowns give 5, which Show reads as two crowns.
  SetStarCrown(run_->stars + run_->crowns);
  return true;
}

void StarCrownResultController::SetStarCrown(int number) {
  numberStarCrown = number;
  Start(number);
}

void StarCrownResultController::SetHideAnim() {
  StopRoutine(showing_);
  if (room) room->Warm(0);
  // Both rows are hidden, since the next run may use the other one.
  for (const auto* row : {&listObjStar, &listObjCrown}) {
    for (const Ref<SceneObject>& point : *row) ResultPoint::Hide(*point);
  }
}

void StarCrownResultController::Start(int number) {
  StopRoutine(showing_);
  showing_ = StartRoutine(Show(number));
}

Routine StarCrownResultController::Show(int number) {
  const bool areCrowns = number > 3;
  objStar->SetActive(!areCrowns);
  objCrown->SetActive(areCrowns);
  const std::vector<Ref<SceneObject>>& points = areCrowns ? listObjCrown : listObjStar;
  // RetryAnimation comes here without UpdateInfo, so places lit by the last showing have to go
  // dark again.
  for (const Ref<SceneObject>& point : points) ResultPoint::Hide(*point);
  starEffect->Play(number);
  // A local of the routine, so it is held through all the waits below and while onComplete is
  // called.
  const ResultTouchLock lock;
  co_await Seconds(kCalm);
  for (int i = 0; i < (areCrowns ? number - 3 : number); ++i) {
    ResultPoint::Reach(*points.at(size_t(i)), kStarPop);
    if (room) room->Warm(areCrowns ? 3 : i + 1);
    // Stars use sounds 0 to 2 and crowns 3 to 5.
    AudioEffectManager::Instance()->PlayStarAndCrowSound(areCrowns ? i + 3 : i);
    co_await Seconds(kBetweenStars);
  }
  // The first place not reached glimmers: with one star that is points[1]. Three stars or any
  // crowns leave none.
  if (number < 3) ResultPoint::Glimmer(*points.at(size_t(number)));
  onComplete();
}

void StarCrownResultController::SetAnimScore() {
  imgBestScore->SetActive(run_->isNewBest);
  const auto step = [this](float share) {
    // Multiplied as double, because a float can't hold every large score: 123456789 would become
    // 123456792. A share of 1 gives the exact score.
    txtScore->SetText(std::to_string(int(double(run_->score) * double(share))));
  };
  TweenNumber(*txtScore, 0, 1, kScoreTime, step).SetDelay(kCalm).OnStart([] {
    AudioEffectManager::Instance()->PlayScoreCountSound();
  });
}
