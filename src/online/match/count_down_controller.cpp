/*
 * Counts 3, 2, 1 on the screen and then calls back. StartCountDown fills in the song if asked and
 * starts Count, a routine that gives each figure one second and has RunLight send two lights from
 * the sides to the middle.
 */
#include "online/match/count_down_controller.h"

#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "session/global_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(CountDownController) {
  field("songName", &CountDownController::songName).Required();
  field("author", &CountDownController::author).Required();
  field("difficulty", &CountDownController::difficulty).Required();
  field("figure", &CountDownController::figure).Required();
  field("leftLight", &CountDownController::leftLight);
  field("rightLight", &CountDownController::rightLight);
  field("line", &CountDownController::line);
}

namespace {
constexpr int kFrom = 3;
constexpr float kRun = 0.7f, kPop = 0.25f, kLarge = 1.5f;
}  // namespace

void CountDownController::StartCountDown(std::function<void()> complete, bool showsSong) {
  object().SetActive(true);
  if (showsSong) ShowSong();
  // A count under way is dropped and its complete isn't called; only the newest one reports.
  StopAllRoutines();
  StartRoutine(Count(std::move(complete)));
}

void CountDownController::ShowSong() {
  const SongRow song = GlobalService::Instance()->CurrentSongPlay();
  songName->SetPlainText(song ? ToUpper(FillText("657", "[song]", song->songName)) : "");
  // Without a singer the text is left empty, or its wording would stand there with no name.
  author->SetPlainText(
      song && !song->singerName.empty() ? FillText("658", "[author]", ArtistLine(song->singerName)) : "");
  const bool isTested = AbtestController::Instance()->GetOptionAb(ABName::AB_SHOW_DIFFICULTY) >= 0;
  // A negative option hides the difficulty; its text is set either way.
  difficulty->object().SetActive(isTested);
  difficulty->SetText(song ? Localization::Get("957") + " " + song->GetDifficultText() : "");
}

Routine CountDownController::Count(std::function<void()> complete) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  const Rect seen = Camera::Main()->WorldRect();
  // With no field, the lights start from the edges of what the camera sees.
  const float from = field ? field->left->Position().x : seen.x;
  const float to = field ? field->right->Position().x : seen.Right();
  for (int left = kFrom; left > 0; --left) {
    figure->SetText(std::to_string(left));
    figure->object().SetLocalScale({kLarge, kLarge});
    TweenScale(figure->object(), 1, kPop);
    RunLight(*leftLight, from);
    RunLight(*rightLight, to);
    co_await Seconds(1);
  }
  // Hidden before the call, or a complete that starts a new count would have it hidden at once.
  object().SetActive(false);
  complete();
}

void CountDownController::RunLight(SpriteRenderer& light, float from) {
  const Vec3 middle = (line ? *line : *GamePlayCore::Instance()->perfectLine).Position();
  // The movement belongs to the object and the fade to the light, so both are stopped before a new
  // run.
  KillTweens(light.object());
  KillTweens(light);
  light.object().SetPosition({from, middle.y, light.object().Position().z});
  light.SetAlpha(1);
  TweenPosition(light.object(), {middle.x, middle.y, light.object().Position().z}, kRun)
      .SetEase(Ease::InOutQuad);
  // Fades from 0.7 to 0.95 seconds, done before the next figure at 1 second.
  TweenAlpha(light, 0, kPop).SetDelay(kRun);
}
