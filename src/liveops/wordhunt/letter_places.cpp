/*
 * Puts the letters of PIANO on the first five tiles below this object, with letter and place
 * counting up together, so that each tile shows another position.
 */
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "liveops/wordhunt/tile_word.h"

// For pictures: each tile below it has a letter at another place.
class LetterPlaces : public Component {
 public:
  Ref<Template> letter;
  void ShowSample() {
    const char* const letters[] = {"P", "I", "A", "N", "O"};
    int place = 0;
    for (TileBase* const tile : object().GetAllInChildren<TileBase>()) {
      // Further tiles stay bare; three tiles show P, I, A.
      if (place == int(std::size(letters))) break;
      Instantiate(*letter, &tile->object())
          .Get<TileWord>()
          ->SetWordHuntLetter(letters[place], 0, TileWord::WordPosEnum(place));
      ++place;
    }
  }
};
DESCRIBE(LetterPlaces) {
  field("letter", &LetterPlaces::letter).Required();
  method("ShowSample", &LetterPlaces::ShowSample);
}
