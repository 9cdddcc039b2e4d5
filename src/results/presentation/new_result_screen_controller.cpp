/*
 * Presents a finished run step by step. UpdateInfo keeps the run and puts the pieces at their
 * start; Active then starts the routine Play, which counts the numbers up while the cover's glow
 * rises, rings stars and crowns, fills the level bar and brings in the badge. Score, grades and
 * glow take a share from 0 to 1, so the same calls serve the dark start and the steps up to the
 * end. run_ and _animationFinished decide whether Active may begin, so UpdateInfo has to come
 * first.
 */
#include "results/presentation/new_result_screen_controller.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "ui/text/fill_text.h"

DESCRIBE(Orvane::SongCoverController) {
  using Cover = Orvane::SongCoverController;
  field("_songName", &Cover::_songName).Required();
  field("_artist", &Cover::_artist).Required();
  field("isSmall", &Cover::isSmall_);
  field("_tag", &Cover::_tag).Required();
  field("_glow", &Cover::_glow).Required();
  field("_cover", &Cover::_cover).Required();
  field("_difficultyColors", &Cover::_difficultyColors).Required();
}
// None of the four is required, so a layout may leave a grade out; Show skips an empty one.
DESCRIBE(Orvane::SongAccuracyTextUI) {
  using Grades = Orvane::SongAccuracyTextUI;
  field("_perfectPoint", &Grades::_perfectPoint);
  field("_greatPoint", &Grades::_greatPoint);
  field("_goodPoint", &Grades::_goodPoint);
  field("_badPoint", &Grades::_badPoint);
}
DESCRIBE(Orvane::SongPointController) {
  using Points = Orvane::SongPointController;
  field("_levelPoint", &Points::_levelPoint).Required();
  field("_songAccuracyTextUI", &Points::_songAccuracyTextUI).Required();
  field("_newSongAccuracyTextUI", &Points::_newSongAccuracyTextUI).Required();
  field("_badge", &Points::_badge).Required();
  field("badgeWord", &Points::badgeWord).Required();
  field("_badgeSprites", &Points::_badgeSprites).Required();
}
DESCRIBE(Orvane::StarAndCrownController) {
  field("_starsAndCrow", &Orvane::StarAndCrownController::_starsAndCrow).Required();
  field("_crowns", &Orvane::StarAndCrownController::_crowns).Required();
  field("room", &Orvane::StarAndCrownController::room);
}
DESCRIBE(Orvane::NewResultScreenController) {
  using Screen = Orvane::NewResultScreenController;
  field("_cover", &Screen::_cover).Required();
  field("_score", &Screen::_score).Required();
  field("_points", &Screen::_points).Required();
  field("bestLine", &Screen::bestLine).Required();
  field("levelBar", &Screen::levelBar).Required();
  field("_newRecordFrame", &Screen::_newRecordFrame).Required();
  field("_eachStarAnimTime", &Screen::_eachStarAnimTime);
  field("_eachTextAnimTime", &Screen::_eachTextAnimTime);
  field("_badgeAnimTime", &Screen::_badgeAnimTime);
}

namespace Orvane {
namespace {
constexpr float kBreath = 0.3f;  // between two steps, in seconds
constexpr float kRecordTime = 0.5f;
constexpr int kRecordSparks = 20;
constexpr float kGlowAlpha = 0.55f;
constexpr const char* kBadgeWords[] = {"AllPerfect", "Unbroken", "WellPlayed"};
}  // namespace

// ---- The cover

void SongCoverController::UpdateInfo(const SongCover::Song& song) {
  _songName->SetPlainText(song->songName);
  _artist->SetPlainText(isSmall_ ? ShortArtistLine(song->artistId, song->singerName)
                                 : ArtistLine(song->singerName));
  _tag->object().SetActive(!song->typeSong.empty());
  if (!song->typeSong.empty()) _tag->UpdateUI(song->typeSong);
  _cover->Show(song);

  static constexpr std::string_view kDifficulties[] = {"easy", "normal", "hard", "expert", "master", "hell"};
  // A difficulty's place in this list is its place in _difficultyColors: "hard" gives 2. An
  // unknown one gives 6, just past the list, which is the colour for all others. So the colours
  // need seven entries, or at() throws.
  const size_t place = size_t(std::ranges::find(kDifficulties, ToLower(song->typeSong)) - kDifficulties);
  _glow->colour = _difficultyColors.at(place);
  // The colour just copied brings its own alpha, so the glow is put out after it, not before.
  SetGlow(0);
}

void SongCoverController::SetGlow(float share) {
  _glow->colour.a = kGlowAlpha * share;
}

// ---- The score

void SongAccuracyTextUI::Show(const RunResult& run, float share) {
  // The cast cuts the fraction off: a count of 7 at a share of 0.5 reads 3. At share 1 the full
  // count stands there.
  const auto show = [share](const Ref<TextOrv>& label, int count) {
    if (label) label->SetText(std::to_string(int(float(count) * share)));
  };
  show(_perfectPoint, run.perfect);
  show(_greatPoint, run.great);
  show(_goodPoint, run.good);
  show(_badPoint, run.bad);
}

// Below three stars there is no badge. A continue, a good or a bad makes it Fine; without these, a
// single great turns Perfect into Streak. So 3 stars with 4 great and no continue, good or bad
// give Streak.
ResultBadge BadgeFor(const RunResult& run) {
  if (run.stars < 3) return ResultBadge::None;
  if (run.continues > 0 || run.good > 0 || run.bad > 0) return ResultBadge::Fine;
  return run.great > 0 ? ResultBadge::Streak : ResultBadge::Perfect;
}

void SongPointController::Show(const RunResult& run, float share) {
  // Multiplied as a double, because a float holds whole numbers exactly only up to 16,777,216 and
  // a larger score could end on a wrong figure.
  _levelPoint->SetText(std::to_string(int(double(run.score) * double(share))));
  const bool isNew = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->HasNewAccuracyText();
  // One of the two grade texts is seen at a time, and the hidden one isn't filled.
  _songAccuracyTextUI->object().SetActive(!isNew);
  _newSongAccuracyTextUI->object().SetActive(isNew);
  (isNew ? _newSongAccuracyTextUI : _songAccuracyTextUI)->Show(run, share);
}

void SongPointController::HideBadge() {
  // A swing still running from an earlier result would scale the badge up again, so it is stopped
  // before the scale goes to zero.
  KillTweens(_badge->object());
  _badge->object().SetLocalScale({});
}

void SongPointController::ShowBadge(ResultBadge badge, float seconds) {
  // None is -1 and would index outside the sprites and words, so it has to leave first. The badge
  // then stays at the zero scale that HideBadge gave it.
  if (badge == ResultBadge::None) return;
  _badge->sprite = _badgeSprites.at(size_t(badge));
  badgeWord->key = kBadgeWords[size_t(badge)];
  badgeWord->OnLocalize();
  TweenScale(_badge->object(), 1, seconds).SetEase(Ease::OutElastic);
  AudioEffectManager::Instance()->PlayBadgeSound();
}

// ---- Stars and crowns

void StarAndCrownController::Prepare(const RunResult& run) {
  for (const Ref<SceneObject>& point : _starsAndCrow) ResultPoint::Hide(*point);
  _crowns->SetActive(run.crowns > 0);
  if (room) room->Warm(0);
}

// Waits after each point, the last one too, so what follows Ring begins when the last has grown.
// Three stars and two crowns at 0.22 seconds take about 1.1. The room has three steps, so crowns
// leave it at its warmest.
Routine StarAndCrownController::Ring(int count, float seconds) {
  for (int i = 0; i < count; ++i) {
    ResultPoint::Reach(*_starsAndCrow.at(size_t(i)), seconds);
    if (room) room->Warm(std::min(i + 1, 3));
    AudioEffectManager::Instance()->PlayStarAndCrowSound(i);
    co_await Seconds(seconds);
  }
}

void StarAndCrownController::Glimmer(const RunResult& run) {
  // With 2 stars the index is 2, the third point, which is the first star not won. At three stars
  // the index would be a crown, so nothing glimmers.
  if (run.stars < 3) ResultPoint::Glimmer(*_starsAndCrow.at(size_t(run.stars)));
}

// ---- The whole

void NewResultScreenController::UpdateInfo(std::shared_ptr<const RunResult> run) {
  run_ = std::move(run);
  // Lets the new result play, even if the one before ran to its end.
  _animationFinished = false;
  if (run_->song) _cover->UpdateInfo(run_->song);
  _cover->object().SetActive(bool(run_->song));
  _score->Show(*run_, 0);
  _score->HideBadge();
  _points->Prepare(*run_);
  _newRecordFrame->SetActive(false);
  ShowBestLine(*bestLine, *run_);
  levelBar->HoldAt(run_->levelBefore, run_->experienceBefore);
}

// True just when this call began the presentation. It refuses without a run, after the end and
// while Play still runs, so a second call can't start a second count.
bool NewResultScreenController::Active() {
  if (!run_ || _animationFinished || playing_.IsRunning()) return false;
  playing_ = StartRoutine(Play());
  return true;
}

Routine NewResultScreenController::Play() {
  // Lives in the routine's frame, so it is held over the waits up to End below.
  ResultTouchLock lock;
  AudioEffectManager::Instance()->PlayScoreCountSound();
  const auto step = [this](float share) {
    _score->Show(*run_, share);
    _cover->SetGlow(share);
  };
  // _eachTextAnimTime is a speed, so its inverse is the length: 1 / 1.25 is 0.8 seconds.
  const Tween count = TweenNumber(*this, 0, 1, 1 / _eachTextAnimTime, step).SetEase(Ease::Linear);
  // Takes count by reference, which holds over the wait because both live in the frame of this
  // routine.
  const auto isCounted = [&count] { return !count.IsRunning(); };
  co_await Until(isCounted);

  if (run_->isNewBest) ShowRecord();
  co_await Seconds(kBreath);
  co_await _points->Ring(run_->stars + run_->crowns, _eachStarAnimTime);
  levelBar->FillUp(run_->level, run_->experience);
  co_await Seconds(kBreath);
  _score->ShowBadge(BadgeFor(*run_), _badgeAnimTime);
  // Touches count again and the result is marked as over before listeners hear of it, so whatever
  // they open can be pressed at once.
  lock.End();
  _animationFinished = true;
  _points->Glimmer(*run_);
  OnAnimationCompelete();
}

void NewResultScreenController::ShowRecord() {
  _newRecordFrame->SetActive(true);
  // An earlier record left the frame at full scale, so it has to start from zero again.
  _newRecordFrame->SetLocalScale({});
  TweenScale(*_newRecordFrame, 1, kRecordTime).SetEase(Ease::OutElastic);
  _newRecordFrame->GetInChildren<ParticleSystem>()->Emit(kRecordSparks);
  AudioEffectManager::Instance()->PlayNewRecordSound();
}

}  // namespace Orvane
