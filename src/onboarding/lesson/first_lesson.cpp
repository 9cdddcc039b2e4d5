/*
 * Teaches the game with a short lesson before the first song. Load fetches the lesson's row, notes
 * and sound and reports through OnReady, whether or not it worked. Begin then gives them to the
 * field as its tutorial and listens to the field's events, by which the overlay and the touch hint
 * move along. When the round ends, GoOnToSong clears the overlay and has the field skip to the
 * song. Empty notes_ mean that there is no lesson, and Begin then only takes away the skip button.
 */
#include "onboarding/lesson/first_lesson.h"

#include "audio/song_sound.h"
#include "catalogue/songs/config_song_data.h"
#include "charts/midi_generator_new.h"
#include "config/config_manager.h"
#include "config/framework/offload_features_manager.h"
#include "engine/app/focus.h"
#include "engine/data/describe.h"
#include "engine/net/http.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/service_holder.h"
#include "onboarding/lesson/tap_practice.h"
#include "onboarding/lesson/ui_tutorial2.h"
#include "onboarding/video/tile_start_video.h"
#include "playerdata/player_data_service.h"
#include "presentation/effects/effect_touch_start.h"
#include "session/learning.h"

DESCRIBE(FirstLesson) {
  field("overlay", &FirstLesson::overlay).Required();
  field("practice", &FirstLesson::practice);
  field("touchHint", &FirstLesson::touchHint);  // the scene names it
  field("source", &FirstLesson::source).Required();
}

namespace {
constexpr int kAnnounced = 3;          // tiles after the first whose time is told
constexpr double kClosingWords = 1.5;  // seconds from their beginning until the lesson goes
constexpr double kPatience = 10;       // seconds for the notes
}  // namespace

std::vector<std::shared_ptr<ConfigSongDataItem>> FirstLesson::Songs() {
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  // Rows with a negative id are left out, and without a table the result is empty.
  if (const auto table = ConfigManager::Instance()->configTutorialSongData)
    std::ranges::copy_if(table->records, std::back_inserter(songs),
                         [](const auto& row) { return row->id >= 0; });
  return songs;
}

bool FirstLesson::IsInPhases() {
  return IsLearningInPhases();
}

bool FirstLesson::IsTaught() {
  return IsInPhases() && PlayerDataService::Instance()->Tutorial2Step() != UITutorial2::TUTORIAL_FINISH_STEP;
}

void FirstLesson::Load() {
  // A second call does nothing while a load is running or its notes still wait for Begin.
  if (isLoading_ || !notes_.empty() || !IsTaught()) return;
  isLoading_ = true;
  StartRoutine(LoadLesson());
}

// Beside the song's own loader, whose chart is the one that is played.
Routine FirstLesson::LoadLesson() {
  auto table = ConfigManager::Instance()->configTutorialSongData;
  // Who knows the game gets no table of first songs any more, but may ask for the lesson again.
  const Ref<TextAsset> shipped =
      PlayerDataService::Instance()->forceTutorial ? LoadResource<TextAsset>("tutorial_songdata") : nullptr;
  // The shipped table only steps in when the configured one is missing or empty, and it serves
  // this load alone.
  if (shipped && (!table || table->isEmpty())) {
    table = std::make_shared<ConfigSongData>();
    const std::function<void(bool)> noCallback;
    co_await table->ManualParseDataSequence(shipped->text, noCallback);
  }
  row_ = table ? table->GetSongDataItemById(kId) : nullptr;
  if (!row_) {
    LogWarning("The table of first songs has no lesson: the song begins without it");
    isLoading_ = false;
    // Called on failure too, so whoever waits for the lesson can go on to the song.
    OnReady();
    co_return;
  }
  HttpCall call{.url = row_->GetMidiUrl()};
  call.limits.whole = kPatience;
  const std::shared_ptr<HttpRequest> file = SendHttp(std::move(call));
  bool hasSound = false;
  // Started before the notes are awaited, so both load side by side. hasSound is set whatever the
  // clip is: an empty one ends the wait as well, and clip_ is tested afterwards.
  SongSound::Of(*row_).Load({5, 1}, [self = Ref(this), &hasSound](const Ref<AudioClip>& clip) {
    if (!self) return;
    self->clip_ = clip;
    hasSound = true;
  });
  co_await Until(file);
  // The closure owns the bytes and the task, so the parsing in the background doesn't touch this
  // object.
  const auto parse = [bytes = file->TakeBody(), task = MidiGeneratorNew::TaskOf(*row_)] {
    return MidiGeneratorNew::Parse(bytes, task);
  };
  const ParsedChart chart = co_await InBackground(parse);
  const auto isHeard = [&hasSound] { return hasSound; };
  co_await Until(isHeard);
  // Both parts have to be there. Notes without a clip are dropped, so notes_ that aren't empty
  // stand for a complete lesson.
  if (clip_ && chart.error.empty()) notes_ = chart.notes;
  if (notes_.empty()) LogWarning("The lesson didn't load: the song begins without it. " + chart.error);
  isLoading_ = false;
  OnReady();
}

void FirstLesson::Begin() {
  if (notes_.empty()) return overlay->DisableSkipButton();
  GamePlayCore& field = *GamePlayCore::Instance();
  // Added before BeginTutorial, so that no event of the lesson's start is missed.
  field.OnGameFirstStart.Add(this, &FirstLesson::OnFirstStart);
  field.OnTutorialStop.Add(this, &FirstLesson::OnTutorialStop);
  field.OnAudioResume.Add(this, &FirstLesson::OnResume);
  field.OnGameEndRound.Add(this, &FirstLesson::OnEndRound);
  // Takes the notes out, so a further Begin without a new Load finds no lesson.
  PlaySetup lesson = PlaySetup::Of(*row_, std::exchange(notes_, {}));
  lesson.song = row_;
  lesson.player = MakeSourceSongPlayer(source, clip_);
  field.BeginTutorial(std::move(lesson));
  // A lesson that was asked for again opens with the practice in place of the start tile.
  if (!PlayerDataService::Instance()->forceTutorial) return;
  StartTileOfPlay().SetActive(false);
  practice->SetupTutorial();
}

Ref<Template> FirstLesson::StartTile() const {
  constexpr int kVideo = 1, kHand = 2;
  // Null when the tutorial is done, when the feature is off or when the configured type is neither
  // of the two.
  if (PlayerDataService::Instance()->isTutorialDone() ||
      !OffloadFeaturesManager::Instance()->IsIncludedAndEnabled(OffloadFeatureType::OnboardingHintUIX))
    return nullptr;
  const int type = Orvane::Singleton::FeatureConfig()->OnboardingHint.Config()->OnboardingHintType;
  const NewTutorialController& tiles = *object().Get<NewTutorialController>();
  return type == kVideo ? tiles.VideoTutorial() : type == kHand ? tiles.TutorialStartNote() : nullptr;
}

// The field tells others of a start only when the song begins.
void FirstLesson::OnFirstStart() {
  practice->object().SetActive(false);
  // During the lesson the start tile is therefore told from here.
  if (GamePlayCore::Instance()->IsInTutorial()) StartTileOfPlay().Get<TileStart>()->OnGameStart(0);
}

SceneObject& FirstLesson::StartTileOfPlay() const {
  return object().GetInParents<GamePlaySceneController>()->StartTile()->object();
}

void FirstLesson::OnTutorialStop(TileBase& tile) {
  // Points half a tile above the tile's position: for a height of 4 at y = 10 that is y = 12.
  overlay->ShowPhase(tile.object().Position() + Vec3(0, tile.tileSizeY / 2), tile.tileSizeY);
  touchHint->ShowOn(tile);
}

void FirstLesson::OnResume() {
  if (GamePlayCore::Instance()->IsInTutorial()) overlay->LiftDimness();
}

void FirstLesson::OnFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field || !field->IsInTutorial() || !field->isPlaying || !overlay->IsInStepPhase()) return;
  // The count belongs to the first active tile that hasn't been hit yet.
  const auto isNext = [](const Ref<TileBase>& tile) { return tile && !tile->isHit; };
  const auto next = std::ranges::find_if(field->activeTiles, isNext);
  if (next == field->activeTiles.end()) return;
  const Cantrel::NoteData& note = *(*next)->noteData;
  // From the fourth order number on the count is taken away.
  if (note.noteOrder > kAnnounced) return overlay->ShowCount(UITutorial2::kNoCount);
  // The note's time is divided by the scale: 3 seconds at a scale of 1.5 are due at 2, so with 1.2
  // elapsed the count shows 0.8.
  overlay->ShowCount(note.timeAppearScaleApplied / field->CurrentScale() - field->elapsedTime());
}

void FirstLesson::OnEndRound(int) {
  // The field also reports the end of rounds in the song itself; those are ignored.
  if (GamePlayCore::Instance()->IsInTutorial()) StartRoutine(GoOnToSong());
}

Routine FirstLesson::GoOnToSong() {
  co_await Seconds(kClosingWords);
  overlay->HidePhase();
  // The phase gets its time to leave before the mask is switched off.
  co_await Seconds(UITutorial2::kLeaves);
  overlay->mask->SetActive(false);
  while (!IsFocused()) co_await EndOfFrame();  // the song begins at once
  // Comes only after the wait for focus, so the song doesn't start while the player is away from
  // the game.
  GamePlayCore::Instance()->SkipTutorial();
  overlay->TextReady();
}
