/*
 * Hangs the next missing letter of the word on a tile as the tile is set up, and lets it fly to
 * the top when it is caught. The field's events drive it: setup decides whether a letter is due, a
 * touch takes it, and the letter's own hit event starts the flight. The last carrier is remembered
 * so that one letter is out at a time.
 */
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "liveops/wordhunt/tile_word.h"
#include "liveops/wordhunt/word_hunt_manager.h"

// Lays the word's missing letters on tiles, one after the other. Beside a WordHuntLetters, which knows when.
class LettersOnTiles : public Component {
 public:
  Ref<Template> letter;

  void OnFirstFrame() override {
    const Ref<GamePlayCore> field = GamePlayCore::Instance();
    if (!field) return;
    letters_ = *object().Get<WordHuntLetters>();
    field->OnTile_Setup.Add(this, &LettersOnTiles::OnTileSetup);
    field->OnTileHit_PointerDown.Add(this, &LettersOnTiles::OnTileHit);
  }

 private:
  // Who is on the way to a letter gets no second one: it would be the same.
  bool IsDue(const TileBase& tile) const {
    const Cantrel::NoteData& note = *tile.noteData;
    // Once the letter on the last carrier is no longer active, the next tile may have one.
    const bool isCarried = carrier_ && carrier_->tileWord && carrier_->tileWord->IsActive();
    return !letters_->letters.empty() && !isCarried &&
           note.timeAppearScaleApplied >= letters_->timeToSpawnLetter &&
           note.type == Cantrel::NoteDataType::Single && !note.MoodCode();
  }
  void OnTileSetup(TileBase& tile) {
    if (!IsDue(tile)) return;
    const auto [places, missing] = WordHuntManager::Instance()->GetLettersToCollect();
    if (missing.empty()) return;
    if (!tile.tileWord) tile.tileWord = Instantiate(*letter, &tile.object());
    TileWord& word = *tile.tileWord->Get<TileWord>();
    // A tile's letter is used again, and without this a single hit would be heard twice.
    word.OnHit.Remove(this, &LettersOnTiles::OnLetterHit);
    word.OnHit.Add(this, &LettersOnTiles::OnLetterHit);
    const float time = tile.noteData->timeAppearScaleApplied;
    word.SetWordHuntLetter(missing.front(), time, TileWord::WordPosEnum::CENTER);
    letters_->OnLetterShown({places.front(), missing.front(), time});
    carrier_ = tile;
  }
  void OnTileHit(TileBase& tile, Vec3) {
    if (tile.tileWord && tile.tileWord->IsActive()) tile.tileWord->Get<TileWord>()->Take();
  }

  // It flies up to the word, which comes to meet it.
  void OnLetterHit(TileWord& word, const std::string& found) {
    constexpr float kFlight = 0.5f, kSmall = 0.5f, kBelowTop = 0.8f;
    letters_->TileWord_OnHit(word.object().Position());
    const GamePlayCore& field = *GamePlayCore::Instance();
    if (!flying_) flying_ = Instantiate(*letter, &field.cam->object());
    SceneObject& key = *flying_;
    // An earlier flight may still be running, and its end would hide this one.
    KillTweens(key);
    key.SetActive(true);
    key.Get<TileWord>()->SetEnabled(false);  // only its look is wanted
    key.Get<TileWord>()->wordMesh->text = found;
    key.SetPosition(word.object().Position());
    key.SetLocalScale(1);
    // The flying letter is a child of the camera, so its goal is measured from there: a top at 9
    // and a camera at 2 give 7, less 0.8 is 6.2.
    const float top = field.top->Position().y - field.cam->object().Position().y;
    TweenScale(key, kSmall, kFlight);
    TweenLocalPosition(key, {0, top - kBelowTop, key.LocalPosition().z}, kFlight).OnComplete([&key] {
      key.SetActive(false);
    });
  }

  Ref<WordHuntLetters> letters_;
  Ref<TileBase> carrier_;  // of the last letter
  // Made at the first hit, then hidden and used again.
  Ref<SceneObject> flying_;
};
DESCRIBE(LettersOnTiles) {
  field("letter", &LettersOnTiles::letter).Required();
}
