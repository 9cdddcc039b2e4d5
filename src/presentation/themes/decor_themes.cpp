#include "presentation/themes/decor_themes.h"

#include "engine/data/describe.h"

DESCRIBE(ThemeBlueSky) {
  base<ThemeController>();
  field("chim", &ThemeBlueSky::chim).Required();
  field("song", &ThemeBlueSky::song).Required();
  field("botbien", &ThemeBlueSky::botbien).Required();
}
DESCRIBE(ThemeValley) {
  base<ThemeController>();
  field("effectLacay", &ThemeValley::effectLacay).Required();
  field("effectChim", &ThemeValley::effectChim).Required();
}

void ThemeBlueSky::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  if (*phase == 1) chim->SetActive(true);
  if (*phase == 3) {
    song->SetActive(true);
    botbien->SetActive(true);
  }
}

void ThemeValley::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (!phase) return;
  if (*phase == 1) effectLacay->SetActive(true);
  if (*phase == 3) effectChim->SetActive(true);
}
