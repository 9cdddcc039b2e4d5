/*
 * A label whose font comes from one slot shared by all labels, which a start step keeps filled
 * with the chosen font. Ordinary labels take that font when created and compare it again when
 * enabled, since it may have changed while they were hidden. Language changes reach enabled labels
 * as messages. Advanced labels keep their own font until BecomeOrdinary is called.
 */
#include "ui/text/text_orv.h"

#include "config/files/game_setting_initial.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "game.h"

DESCRIBE(TextOrv) {
  base<Label>();
  property("text", &TextOrv::Text, &TextOrv::SetText).Alias("m_Text");
  field("limitChar", &TextOrv::limitChar);
  field("isAdvanced", &TextOrv::isAdvanced);
  method("LimitCharTest", &TextOrv::LimitCharTest);
  method("OnChangeFont", &TextOrv::OnChangeFont);
}

namespace {

struct LanguageFont {
  Ref<Font> current;
};

// Languages whose bold texts are drawn in their own font.
bool IsSetToNormal(std::string_view language) {
  for (const char* name : {"japanese", "korean", "chinese (simplified)", "chinese (traditional)"}) {
    // Both sides are in lower case, so "Japanese" matches.
    if (ToLower(language) == name) return true;
  }
  return false;
}

// The first units of a text; a character that would be cut in half stays out.
std::string FirstUnits(std::string_view text, size_t count) {
  std::u32string letters = ToUtf32(text);
  // Characters above 0xFFFF take two units. With a count of 3, two letters and an emoji keep just
  // the letters, as the emoji would end at 4.
  size_t units = 0, kept = 0;
  while (kept < letters.size() && (units += letters[kept] > 0xFFFF ? 2 : 1) <= count) ++kept;
  letters.resize(kept);
  return ToUtf8(letters);
}

[[maybe_unused]] const bool followsFont = AddStartStep(StartStage::BeforeFirstScene, [] {
  GameSettingInitial::OnFontChosen().Add([](Ref<Font> font) { TextOrv::currentFont() = font; });
});

}  // namespace

Ref<Font>& TextOrv::currentFont() {
  return PerRun<LanguageFont>().current;
}

void TextOrv::SetText(std::string_view text) {
  // With a limit of 10, a text of 12 units keeps 7 and gets "...". Limits up to 3 leave no room
  // for that and cut nothing.
  const bool cut = limitChar > 3 && LengthUtf16(text) > size_t(limitChar);
  Label::SetText(cut ? FirstUnits(text, size_t(limitChar) - 3) + "..." : std::string(text));
}

bool TextOrv::isSetToFontBold() const {
  return style.bold && IsSetToNormal(Localization::language());
}

void TextOrv::OnCreated() {
  if (!isAdvanced) BecomeOrdinary();
}

void TextOrv::BecomeOrdinary() {
  isAdvanced = false;
  savedBold_ = style.bold;
  if (currentFont()) style.font = currentFont();
  // Noted even when there is no font yet, so that OnEnabled notices one that has come since.
  languageFont_ = currentFont();
}

void TextOrv::OnEnabled() {
  FollowLanguage();
  if (languageFont_ != currentFont()) OnChangeFont(currentFont());
  MessageBus::Hear(MessageBusType::LanguageChanged, this, &TextOrv::OnLanguageChanged);
}

void TextOrv::OnDisabled() {
  // What OnEnabled compares with when the label is shown again.
  languageFont_ = currentFont();
}

void TextOrv::OnLanguageChanged(Message&) {
  FollowLanguage();
}

void TextOrv::FollowLanguage() {
  if (isAdvanced) return;
  if (isSetToFontBold()) {
    style.font = currentFont();
  } else if (!IsSetToNormal(Localization::language()) && savedBold_) {
    // Brings back the bold flag that the label had when it became ordinary.
    style.bold = *savedBold_;
  }
}

void TextOrv::OnChangeFont(Ref<Font> font) {
  if (!isAdvanced && (font || isSetToFontBold())) style.font = font;
}
