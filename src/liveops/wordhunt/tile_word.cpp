/*
 * Shows one letter of the hunted word on a tile or next to it, offers it to the manager when it is
 * hit, and logs once that it has come into the camera's view. SetWordHuntLetter starts a letter
 * afresh, Take ends it, and OnFrame watches in between.
 */
#include "liveops/wordhunt/tile_word.h"

#include "analytics/word_hunt_events.h"
#include "engine/data/describe.h"
#include "engine/draw/camera.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "playerdata/player_data_service.h"

DESCRIBE(DailyActivities::WordHunt::ZQ::TileWord) {
  field("wordMesh", &TileWord::wordMesh).Required();
  field("box", &TileWord::box).Required();
}

namespace {
constexpr float kUpperThird = 5 / 6.0f;  // its middle, in shares of the tile's height
}

void TileWord::SetWordHuntLetter(const std::string& letter, float timeShown, WordPosEnum wordPos) {
  object().SetActive(!letter.empty());
  wordMesh->text = letter;
  timeAppear_ = timeShown;
  isShownEventLog_ = false;
  // The text has to be set before this, as HasLetter reads it from the mesh.
  box->SetEnabled(HasLetter() && wordPos != WordPosEnum::CENTER);
  if (!HasLetter()) return;
  wordPos_ = wordPos;
  const TileBase& tile = *object().GetInParents<TileBase>();
  const Vec2 size{tile.tileSizeX, tile.tileSizeY};
  box->size = size;
  // On a tile 2 wide and 3 high, CENTER gives (0, 2.5), LEFT (-2, 1.5) and TOP (0, 4.5).
  Vec2 place{0, size.y * (wordPos == WordPosEnum::CENTER ? kUpperThird : 0.5f)};
  if (wordPos == WordPosEnum::LEFT) place.x -= size.x;
  if (wordPos == WordPosEnum::RIGHT) place.x += size.x;
  if (wordPos == WordPosEnum::TOP) place.y += size.y;
  if (wordPos == WordPosEnum::BOTTOM) place.y -= size.y;
  object().SetLocalPosition({place.x, place.y});
}

void TileWord::Take() {
  // A copy, since Text() refers to the mesh's own string, which is emptied before OnHit passes the
  // letter on.
  const std::string letter = Text();
  if (letter.empty() || !WordHuntManager::Instance()->Collect(letter)) return;
  SetWordHuntLetter("", 0, wordPos_);
  OnHit(*this, letter);
}

bool TileWord::IsTargetVisible() const {
  const Ref<Camera>& camera = TileBase::CurrentCamera();
  return camera && camera->WorldRect().Contains({object().Position().x, object().Position().y});
}

void TileWord::OnFrame() {
  if (isShownEventLog_ || !IsTargetVisible()) return;
  isShownEventLog_ = true;
  if (auto* const letters = FindOfType<WordHuntLetters>())
    WordHuntEventTracking::LogWordHuntLetterShown(
        letters->FullWord, Profile().countCycleWordHunt, ++letters->letterShown,
        wordPos_ == WordPosEnum::CENTER ? "in" : "out", timeAppear_);
}
