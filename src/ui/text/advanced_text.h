#pragma once

#include "ui/text/text_orv.h"

// Languages that the advanced labels' own faces lack letters for, by their exact names.
bool IsSpecialFontLanguage();

// Brings the font that has the letters of all languages.
class TMPFontAssetDownloader : public Component {
 public:
  static constexpr const char* FONT_ASSET_BUNDLE = "font/arialunicode";
  // None until a language has asked for it.
  static Ref<Font>& fontAsset();

  static bool ShouldLoadFont() { return IsSpecialFontLanguage() && !fontAsset(); }
  static void LoadFont();
  void OnFirstFrame() override { LoadFont(); }
};

// Beside an advanced label: keeps it readable in every language. It gets the font that has all letters, as
// long as the language asks for it; where there is none it becomes an ordinary label, for good.
class TMPTextReplacement : public Component {
 public:
  Ref<Font> customFontAfterReplaced;  // of the ordinary label; none: the language's
  bool shouldBoldAfterReplaced = false;
  bool dontReplaceFont = false;

  bool ShouldReplace() const { return !dontReplaceFont && IsSpecialFontLanguage(); }
  void ReplaceWithLegacyText();
  bool ReplaceOnlyFontAsset();
  void Replace();

  void OnEnabled() override;

 private:
  void ReplaceTextAfterChangeLanguage(Message&) { ReplaceWithLegacyText(); }
  TextOrv* AdvancedLabel() const;

  struct Look {
    Ref<Font> font;
    bool bold;
  };
  std::optional<Look> authored_;  // while the label has the other font
};
