#pragma once

#include "cards/song_cover.h"
#include "cards/song_tag_script.h"
#include "engine/draw/particles.h"
#include "results/presentation/result_pieces.h"
#include "rewards/level/level_bar_ugui.h"
#include "ui/text/localized.h"
#include "ui/text/move_text_box.h"

namespace Orvane {

// The song that was played, its cover in a glow of its difficulty's colour.
class SongCoverController : public Component {
  DESCRIBED;

 public:
  void UpdateInfo(const SongCover::Song& song);
  void SetGlow(float share);

 private:
  Ref<MoveTextBox> _songName, _artist;
  Ref<SongTagScript> _tag;
  Ref<Image> _glow;
  Ref<SongCover> _cover;
  std::vector<Colour> _difficultyColors;  // from easy to hell, and one for all others
  bool isSmall_ = false;                  // composers stand by their last name
};

class SongAccuracyTextUI : public Component {
  DESCRIBED;

 public:
  void Show(const RunResult& run, float share);  // of the way up

 private:
  Ref<TextOrv> _perfectPoint, _greatPoint, _goodPoint, _badPoint;
};

// What a run is honoured with: every hit PERFECT, an unbroken streak, a fine run.
enum class ResultBadge : int32_t { None = -1, Perfect = 0, Streak = 1, Fine = 2 };
ResultBadge BadgeFor(const RunResult& run);

class SongPointController : public Component {
  DESCRIBED;

 public:
  void Show(const RunResult& run, float share);
  void HideBadge();
  void ShowBadge(ResultBadge badge, float seconds);

 private:
  Ref<TextOrv> _levelPoint;
  Ref<SongAccuracyTextUI> _songAccuracyTextUI, _newSongAccuracyTextUI;  // as the grades look in a song
  Ref<Image> _badge;
  Ref<NewUILocalize> badgeWord;
  std::vector<Ref<Sprite>> _badgeSprites;
};

class StarAndCrownController : public Component {
  DESCRIBED;

 public:
  void Prepare(const RunResult& run);      // dark; crowns have a row only when one was won
  Routine Ring(int count, float seconds);  // one after another, each a step higher
  void Glimmer(const RunResult& run);      // of the next star to win

 private:
  std::vector<Ref<SceneObject>> _starsAndCrow;  // three and three
  Ref<ResultRoom> room;
  Ref<SceneObject> _crowns;
};

// The presentation of a result: the score runs up, a record shines, stars and crowns ring one after another,
// a badge swings in. Until that no touch counts.
class NewResultScreenController : public Component {
  DESCRIBED;

 public:
  void UpdateInfo(std::shared_ptr<const RunResult> run);  // all dark and at zero
  bool Active();                                          // begins, unless it is over or under way
  Event<> OnAnimationCompelete;

 private:
  Routine Play();
  void ShowRecord();

  Ref<SongCoverController> _cover;
  Ref<SongPointController> _score;
  Ref<StarAndCrownController> _points;
  Ref<TextOrv> bestLine;
  Ref<levelBarUGUI> levelBar;
  Ref<SceneObject> _newRecordFrame;
  float _eachStarAnimTime = 0.22f, _badgeAnimTime = 0.5f;  // seconds
  float _eachTextAnimTime = 1.25f;                         // a speed: 1 is a second

  std::shared_ptr<const RunResult> run_;
  RoutineHandle playing_;
  bool _animationFinished = false;
};

}  // namespace Orvane
