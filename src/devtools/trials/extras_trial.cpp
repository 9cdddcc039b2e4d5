// The scene "Field": what a run brings beside its notes, without being earned.

#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "gameplay/extras/bonus_boxes.h"
#include "gameplay/extras/end_loop_bonus.h"
#include "gameplay/extras/older_engine_marks.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/field/bare_field.h"
#include "online/match/spectator_mode.h"
#include "presentation/hud/score_markers.h"
#include "presentation/hud/skip_tile_effect.h"
#include "session/counter.h"
#include "session/global_service.h"

// Each public method only starts a routine, and each routine runs Play() before it works on the
// song. What has to be in place when the song begins is set before that call, what needs a running
// song comes after it.
class ExtrasTrial : public Component {
 public:
  Ref<BareField> scene;

  void ShowSampleExtras() { StartRoutine(ShowTogether(true)); }
  void ShowSampleBest() { StartRoutine(ShowTogether(false)); }
  void ShowSampleRows() { StartRoutine(ShowRows()); }
  void SkipOneLoop() { StartRoutine(PlayFast()); }
  void PlaySkipEffect() { StartRoutine(PlayFilm()); }
  void ShowOlderMarks() { StartRoutine(ShowMarks()); }
  void Watch() { StartRoutine(WatchAnother()); }

 private:
  Routine Play();
  Routine ShowTogether(bool withShield);
  Routine ShowRows();
  Routine PlayFast();
  Routine PlayFilm();
  Routine ShowMarks();
  Routine WatchAnother();
};

DESCRIBE(ExtrasTrial) {
  field("scene", &ExtrasTrial::scene).Required();
  method("ShowSampleExtras", &ExtrasTrial::ShowSampleExtras);
  method("ShowSampleBest", &ExtrasTrial::ShowSampleBest);
  method("ShowSampleRows", &ExtrasTrial::ShowSampleRows);
  method("SkipOneLoop", &ExtrasTrial::SkipOneLoop);
  method("PlaySkipEffect", &ExtrasTrial::PlaySkipEffect);
  method("ShowOlderMarks", &ExtrasTrial::ShowOlderMarks);
  method("Watch", &ExtrasTrial::Watch);
}

// The song with every kind of tile, which plays itself.
Routine ExtrasTrial::Play() {
  scene->ShowSample();
  const auto isUnderWay = [this] { return scene->field->isPlaying; };
  // Returns only once the field is playing, so whoever awaits Play() may rely on a song under way.
  co_await Until(isUnderWay);
}

Routine ExtrasTrial::ShowTogether(bool withShield) {
  const Ref<GamePlayCore> field = scene->field;
  // The cast is not checked at run time: the field's shield has to be a ShieldActivation.
  auto& shield = static_cast<ShieldActivation&>(*field->shield);
  // One friend with 260 points, the same number the wait further down compares with. Change both
  // together.
  field->object().GetInChildren<ProgessFriendPointInTile>()->listPlayer = {{.score = 260}};
  shield.BoostedShields = withShield ? 2 : 0;
  co_await Play();
  co_await Seconds(4);
  // The streak is written first, because the check on the next line is to find it already at 40.
  counter().current_perfect_streak = 40;
  field->CheckFeverModeCond();
  shield.ActivateShield();
  shield.object().Find("Exit")->SetActive(withShield);
  for (const Ref<TileBonus>& gift : FindAllOfType<TileBonus>(true)) {
    // A tile counts only if its lower edge is still above the top of the field, so a gift is never
    // put on a tile that has already come in.
    const auto isAbove = [&](const Ref<TileBase>& tile) { return tile->Bottom() > field->top->Position().y; };
    const auto next = std::ranges::find_if(field->activeTiles, isAbove);
    // With no such tile the gift is left as it is, and the loop goes on to the next. The search is
    // made anew for each gift, 0.7 seconds apart, while the song moves on.
    if (next != field->activeTiles.end()) gift->Setup(**next);
    co_await Seconds(0.7f);
  }
  // It stands where the best score was.
  const auto isPassed = [] { return counter().score > 260; };
  // The score has to go beyond the friend's: 260 still waits, 261 goes on.
  co_await Until(isPassed);
  BonusTileManager::OnTileBonus_Hit()(*FindOfType<TileBonus>(true));
}

Routine ExtrasTrial::ShowRows() {
  co_await Play();
  FindOfType<EndLoopBonusControl>()->StartBonusTime();
}

// In fast motion to the next round.
Routine ExtrasTrial::PlayFast() {
  const Ref<GamePlayCore> field = scene->field;
  co_await Play();
  // Skipping, silence and fivefold speed hold until currentLoop leaves 0. At that speed 60 seconds
  // of song time pass in 12.
  field->IsSkipping = true;
  field->SetAudioVolume(0);
  Time().SetScale(5);
  const auto isOver = [field] { return field->currentLoop > 0; };
  co_await Until(isOver);
  // Both are put back once the round is over, or the next one would go on skipping at five times
  // the speed.
  field->IsSkipping = false;
  Time().SetScale(1);
}

Routine ExtrasTrial::PlayFilm() {
  co_await Play();
  // The field is stopped before the effect is shown, so that the song does not run on beneath it.
  scene->field->Stop();
  auto& film = static_cast<SkipTileEffect&>(*scene->field->film);
  film.duration = 30;
  film.speed = 100;
  film.Show(3, 1500, [] {});
}

// Of the older note engine: a wrong touch, and a box that flies to its counter.
Routine ExtrasTrial::ShowMarks() {
  co_await Play();
  scene->field->Stop();
  // Both marks are instantiated with the camera's object, the wrong touch first and then the box,
  // which is given the position of the sync line for its animation.
  SceneObject* const view = &scene->field->cam->object();
  NoteDie& mark = *Instantiate(*LoadResource<Template>("templates/extras/NoteDie"), view).Get<NoteDie>();
  mark.Setup(480);
  mark.FadeOut(2, 1);
  counter().boxEventInGame = 2;
  Instantiate(*LoadResource<Template>("templates/extras/EventBoxes"), view)
      .Get<EventBoxInGameController>()
      ->PlayAnimation(scene->field->syncLine->Position());
}

// Loses, and watches a player who hits everything.
Routine ExtrasTrial::WatchAnother() {
  const Ref<GamePlayCore> field = scene->field;
  auto& spectator = static_cast<SpectatorMode&>(*field->spectator);
  // The routine keeps its own pointer to the view it gives the spectator, so that the loop at the
  // end can go on raising the score.
  const auto watched = std::make_shared<Mutiplayer::ServerPlayerView>();
  watched->user_name = "Clara";
  spectator.inspectedPlayer = watched;
  const auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_NEXT_EVOLUTION";
  test->listData = {R"({"isUsingSpectator": true})"};
  auto& tests = AbtestController::Instance()->listAllAbtestModel;
  // Put at the front, so that a search from the start of the list meets this entry before another
  // of the same name. It has to be there before the song begins.
  tests.insert(tests.begin(), test);
  co_await Play();
  co_await Seconds(2);
  // The mode is ONLINE only from here until the spectator is watching. With autoplay off and
  // nobody playing, the tiles are missed and the run is lost.
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  field->SetAutoplay(false);
  const auto hasLost = [&] { return spectator.IsWatching(); };
  co_await Until(hasLost);
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::NORMAL;
  spectator.StartFakeLoading(2, true);
  while (field->isPlaying) {
    // Six points every quarter of a second, which makes 24 a second, for as long as the field is
    // playing.
    watched->score += 6;
    co_await Seconds(0.25f);
  }
}
