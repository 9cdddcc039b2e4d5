#pragma once

#include <optional>

#include "base/bus/message_bus.h"
#include "engine/ui/graphic.h"

// The label that every screen uses: its font follows the player's language, and a long text can be cut to a
// limit.
class TextOrv : public Label {
 public:
  // A limit above 3 cuts longer texts to it, "..." included; in UTF-16 units.
  int limitChar = 0;
  bool isAdvanced = false;  // set in a font of its own, whatever the language

  void SetText(std::string_view text);
  void LimitCharTest() { SetText("Limit CharLimit CharLimit CharLimit Char"); }

  // Whether a bold text is drawn with the language's own font in place of the authored one.
  bool isSetToFontBold() const;
  // The font of the language, shared by all labels; none until the language's font is set up.
  static Ref<Font>& currentFont();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLanguageChanged(Message& message);
  void OnChangeFont(Ref<Font> font);
  // From here on it follows the language's font, with the style that it has now.
  void BecomeOrdinary();

 private:
  void FollowLanguage();

  std::optional<bool> savedBold_;  // as authored
  Ref<Font> languageFont_;         // when it was last seen
};
