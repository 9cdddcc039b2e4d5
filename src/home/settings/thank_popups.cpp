#include "engine/data/describe.h"
#include "navigation/view_stack/sv_view.h"

// Who wrote the songs.
class ThanksPopUp : public SVView {};
DESCRIBE(ThanksPopUp) {
  base<SVView>();
}

// Whose letters and libraries the game is made with.
class SpecialThankPopup : public SVView {};
DESCRIBE(SpecialThankPopup) {
  base<SVView>();
}
