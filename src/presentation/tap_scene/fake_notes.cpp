/*
 * Runs a scene for trying out tap effects, in which notes and bursts follow one mood level kept
 * for the run. The spawner places copies of a template at random spots and sets them moving. A
 * note ends by a click, judged by its height against the button, or by itself on reaching it;
 * either way its burst is detached and outlasts it. The start tile holds back its base class's
 * click until its burst and fade are over. The streak counter is independent of the notes: it
 * counts presses on its own area and drops to zero on one elsewhere.
 */
#include "presentation/tap_scene/fake_notes.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "engine/time/scheduler.h"
#include "gameplay/tiles/tile_base.h"
#include "session/global_service.h"

DESCRIBE(MoodManager) {
  field("moodText", &MoodManager::moodText).Required();
}
DESCRIBE(FakeNote) {
  field("appearStates", &FakeNote::appearStates);
  field("explosionPerfect", &FakeNote::explosionPerfect).Required();
  field("explosionGood", &FakeNote::explosionGood).Required();
  field("explosionMiss", &FakeNote::explosionMiss).Required();
  field("button", &FakeNote::button).Required();
  field("DistPerfect", &FakeNote::DistPerfect);
  field("DistGood", &FakeNote::DistGood);
}
DESCRIBE(FakeNoteAutoTrigger) {
  field("button", &FakeNoteAutoTrigger::button).Required();
  field("explosionPerfect", &FakeNoteAutoTrigger::explosionPerfect).Required();
  field("DistPerfect", &FakeNoteAutoTrigger::DistPerfect);
}
DESCRIBE(FakeNoteMovement) {
  field("moveSpeed", &FakeNoteMovement::moveSpeed);
}
DESCRIBE(FakeNoteSpawner) {
  using Spawner = FakeNoteSpawner;
  field("fakenoteTemplate", &Spawner::fakenoteTemplate).Required();
  field("positionPool", &Spawner::positionPool).Required();
  field("spawnInterval", &Spawner::spawnInterval);
  field("moveSpeed", &Spawner::moveSpeed);
  method("StartSpawning", &Spawner::StartSpawning);
}
DESCRIBE(FakeNoteStarting) {
  using Start = FakeNoteStarting;
  base<TileStart>();
  field("appearStates", &Start::appearStates);
  field("explosionPerfect", &Start::explosionPerfect);
  field("_songName", &Start::_songName).Required();
  field("_authorName", &Start::_authorName).Required();
  field("_animator", &Start::_animator).Required();
}
DESCRIBE(ButtonClickParticle) {
  using Button = ButtonClickParticle;
  field("particleGroupsComboFx", &Button::particleGroupsComboFx);
  field("particleGroupsPerfectLineTop", &Button::particleGroupsPerfectLineTop);
  field("particleGroupsPerfectLineBottom", &Button::particleGroupsPerfectLineBottom);
  field("particleGroupMiss", &Button::particleGroupMiss).Required();
  field("streakThresholds", &Button::streakThresholds);
  field("hitObject", &Button::hitObject);
  field("missObject", &Button::missObject).Required();
  field("streakText", &Button::streakText);
}

namespace {

// Kept per run and not in a MoodManager, so the static functions work without one in the scene.
struct TapMood {
  int level = 1;
};

// Levels count from 1: with two entries, level 1 gives entry 0 and level 4 gives min(2, 4) - 1 =
// 1. An empty list has no last entry to fall back on and gives null, which callers have to expect.
Ref<SceneObject> OfMood(const PerMood& all) {
  return all.empty() ? nullptr : all[std::min(all.size(), size_t(MoodManager::currentMoodLevel())) - 1];
}
void Hide(const PerMood& all) {
  for (const Ref<SceneObject>& each : all) each->SetActive(false);
}

// A burst outlives whoever made it. Answers its seconds.
float Burst(const Ref<SceneObject>& burst) {
  // Zero seconds lets a caller that waits for the burst go on without a pause.
  if (!burst) return 0;
  burst->SetActive(true);
  burst->SetParent(nullptr);
  const Animator* const animator = burst->Get<Animator>();
  // Without an animator to measure, the burst stays for one second.
  const float seconds = animator ? animator->Length() : 1;
  // This is the object itself and not a copy, so a burst can be used once.
  Destroy(burst, seconds);
  return seconds;
}
// Keeps x and z, so a burst stays in its note's column but appears level with the button.
void MoveToHeight(const Ref<SceneObject>& object, const SceneObject& other) {
  const Vec3 place = object->Position();
  object->SetPosition({place.x, other.Position().y, place.z});
}

// Switching on an object that is already on would change nothing, so it goes off first.
void Restart(const Ref<SceneObject>& object) {
  object->SetActive(false);
  object->SetActive(true);
}

}  // namespace

// ---- The mood

int MoodManager::currentMoodLevel() {
  return PerRun<TapMood>().level;
}
// Levels outside 1 to 4 are pulled to the nearest. The text isn't refreshed here; ShowLevel does
// that.
void MoodManager::SetMoodLevel(int mood) {
  PerRun<TapMood>().level = std::clamp(mood, 1, 4);
}
void MoodManager::OnTapped() {
  // Goes round: 1 % 4 + 1 = 2, and 4 % 4 + 1 = 1.
  SetMoodLevel(currentMoodLevel() % 4 + 1);
  ShowLevel();
}
void MoodManager::ShowLevel() {
  moodText->text = "Mood Level: " + std::to_string(currentMoodLevel());
}

// ---- Notes

void FakeNote::OnFirstFrame() {
  for (const PerMood* all : {&explosionPerfect, &explosionGood, &explosionMiss, &appearStates}) Hide(*all);
  // The look is chosen once, here. The burst is chosen at the click, so after a mood change the
  // two can belong to different levels.
  if (const Ref<SceneObject> look = OfMood(appearStates)) look->SetActive(true);
}

void FakeNote::OnNoteClick() {
  if (std::exchange(isGone_, true)) return;  // the button may have judged it with the same touch
  const float distance = std::abs(button->Position().y - object().Position().y);
  const bool isPerfect = distance < DistPerfect;
  // The limits themselves belong to the worse result: with 5 and 12, a distance of 4.9 is perfect,
  // 5 is good and 12 is a miss.
  const Ref<SceneObject> burst = OfMood(isPerfect             ? explosionPerfect
                                        : distance < DistGood ? explosionGood
                                                              : explosionMiss);
  // Only a perfect burst is moved to the button; the others go off where they are.
  if (isPerfect && burst) MoveToHeight(burst, *button);
  Burst(burst);
  Destroy(object());
}

void FakeNoteAutoTrigger::OnFrame() {
  // The zone reaches DistPerfect to both sides of the button. A note has to move less than twice
  // that in one frame to be sure of landing in it.
  if (std::abs(button->Position().y - object().Position().y) >= DistPerfect) return;
  // Nothing hides these at the start, so it happens just before one of them is switched on.
  Hide(explosionPerfect);
  const Ref<SceneObject> burst = OfMood(explosionPerfect);
  if (burst) MoveToHeight(burst, *button);
  Burst(burst);
  Destroy(object());
}

void FakeNoteMovement::OnFrame() {
  // The note's own downward direction in the world, so it follows the rotation.
  const Vec2 down = (object().ToWorld({0, -1}) - object().Position()).XY();  // as long as the note is large
  // A note scaled to nothing has no direction, and the division below would be by zero.
  if (down.Length() == 0) return;
  // Dividing by the length takes the scale out again: at scale 2, down is 2 long, and with speed 2
  // a frame of 0.5 seconds still moves the note by 1 unit.
  object().SetPosition(object().Position() + Vec3(down * (moveSpeed * Time().DeltaTime() / down.Length())));
}

void FakeNoteSpawner::StartSpawning() {
  // Repeated calls must not add a second stream of notes. After OnDisabled has stopped the
  // routine, this has to be called again.
  if (!spawning_.IsRunning()) spawning_ = StartRoutine(Spawn());
}

Routine FakeNoteSpawner::Spawn() {
  constexpr float kBeforeFirst = 1.2f;  // seconds
  // Only the first wait is 1.2 seconds; later ones take spawnInterval. An empty pool ends the
  // routine at once.
  for (float wait = kBeforeFirst; !positionPool.empty(); wait = spawnInterval) {
    co_await Seconds(wait);
    const Ref<SceneObject> place = positionPool[size_t(Dice().Range(0, int(positionPool.size())))];
    // The next round still waits its interval, so an unassigned place costs one note and can't
    // make the loop spin.
    if (!place) continue;
    SceneObject& note = Instantiate(*fakenoteTemplate, place->Position(), &object());
    note.SetActive(true);
    // The template needs no movement of its own; if it has one, the spawner's speed replaces the
    // one set there.
    note.GetOrAdd<FakeNoteMovement>().moveSpeed = moveSpeed;
  }
}

// ---- The start

void FakeNoteStarting::OnFirstFrame() {
  ::Hide(explosionPerfect);
  // Unlike a note, the start tile shows all its looks, whatever the mood.
  for (const Ref<SceneObject>& look : appearStates) look->SetActive(true);
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  _songName->SetPlainText(song ? song->songName : "");
  _authorName->SetPlainText(song ? song->singerName : "");
}

// Works in three steps: the burst now, the fade once it is over, and the real click half a second
// later. A burst of 1 second puts the fade at 1 and the start of the song at 1.5; without a burst
// they come at 0 and 0.5.
void FakeNoteStarting::OnPointerClick(const Touch& touch) {
  constexpr float kFade = 0.5f;
  for (const PerMood* all : {&explosionPerfect, &appearStates})
    for (const Ref<SceneObject>& each : *all) each->SetActive(false);
  TileBase::Haptic();
  AudioEffectManager::Instance()->PlayStartBtnSound();
  // Takes the first burst, whatever the mood.
  const float burst = explosionPerfect.empty() ? 0 : Burst(explosionPerfect.front());
  // The tile may be gone by the time this runs, so it is held by a Ref and checked.
  CallLater(burst, [self = Ref(this)] {
    if (self) self->_animator->Play("tilestart_with_effect_fade");
  });
  // The touch is copied, because the reference needn't last until then. The base class's click
  // must come before the tile is destroyed.
  CallLater(burst + kFade, [self = Ref(this), touch] {
    if (!self) return;
    self->TileStart::OnPointerClick(touch);
    Destroy(self->object());
  });
}

// ---- The button

void ButtonClickParticle::OnFirstFrame() {
  if (hitObject) hitObject->SetActive(false);
  missObject->SetActive(false);
  UpdateStreakText();
}

void ButtonClickParticle::OnTapped() {
  ++streakCount;
  OnButtonClick();
}

// Celebrates the present count without raising it; OnTapped does that first.
void ButtonClickParticle::OnButtonClick() {
  UpdateStreakText();
  if (streakCount % 10 == 0) PlayParticleGroupComboFx(0);
  // Counts the thresholds reached, which must be in ascending order: with 5 and 20, a streak of 4
  // gives 0, 5 gives 1 and 20 gives 2. Combo group 0 is kept for the tenth hits, so bands use
  // groups from 1 on.
  const int band = int(std::ranges::upper_bound(streakThresholds, streakCount) - streakThresholds.begin());
  if (band > 0) {
    PlayParticleGroupComboFx(band);
    // Levels count from 1, groups from 0. This one depends on the mood and not on the band.
    PlayParticleGroupPerfectLine(MoodManager::currentMoodLevel() - 1);
  }
  hitObject ? Restart(hitObject) : LogWarning("hitObject is not assigned!");
  missObject->SetActive(false);
}

void ButtonClickParticle::OnOutsideClick() {
  if (hitObject) hitObject->SetActive(false);
  Restart(missObject);
  particleGroupMiss->Play();
  // Must be reset before the text is updated, or the old streak would stay visible.
  streakCount = 0;
  UpdateStreakText();
}

void ButtonClickParticle::UpdateStreakText() {
  constexpr float kMostTilt = 15;  // degrees
  if (!streakText) return LogWarning("StreakText object is not assigned!");
  // A single hit isn't a streak yet, so the text starts at "x2".
  streakText->text = streakCount < 2 ? "" : "x" + std::to_string(streakCount);
  if (streakCount < 2) return;
  streakText->object().SetLocalRotation(Dice().Range(0.0f, kMostTilt));
  Restart(streakText->object());
}

void ButtonClickParticle::PlayParticleGroupComboFx(int index) {
  // A negative index turns into a huge one here and fails the size check like one past the end.
  const size_t at = size_t(index);
  if (at < particleGroupsComboFx.size() && particleGroupsComboFx[at])
    return particleGroupsComboFx[at]->Play();
  LogWarning("Particle group combo fx at index " + std::to_string(index) + " is not assigned!");
}

void ButtonClickParticle::PlayParticleGroupPerfectLine(int index) {
  const size_t at = size_t(index);
  const auto& top = particleGroupsPerfectLineTop;
  const auto& bottom = particleGroupsPerfectLineBottom;
  // Top and bottom play as a pair: if either is absent, neither plays.
  if (at >= top.size() || at >= bottom.size() || !top[at] || !bottom[at])
    return LogWarning("Particle group perfectline at index " + std::to_string(index) + " is not assigned!");
  top[at]->Play();
  bottom[at]->Play();
}
