/*
 * Keeps an advanced label readable when the language is one of the six named below. Enabling,
 * after a short wait, and a language change both lead to ReplaceWithLegacyText, which tries the
 * wide font first and turns the label into an ordinary one only if that font is not there. The
 * wide font sits in one slot that the labels share. A label that only changed fonts gets its
 * authored look back when the language no longer asks for the swap.
 */
#include "ui/text/advanced_text.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "ui/text/gradient_text_effect.h"

DESCRIBE(TMPFontAssetDownloader) {}
DESCRIBE(TMPTextReplacement) {
  field("customFontAfterReplaced", &TMPTextReplacement::customFontAfterReplaced);
  field("shouldBoldAfterReplaced", &TMPTextReplacement::shouldBoldAfterReplaced);
  field("dontReplaceFont", &TMPTextReplacement::dontReplaceFont);
}

namespace {

constexpr float kSettled = 0.05f;  // seconds until a label has its text

struct WideFont {
  Ref<Font> font;
};

// Compares squared distance over the four channels, so rounding noise counts as equal: one channel
// off by 0.000005 gives 2.5e-11, which is below the limit.
bool IsSame(Colour a, Colour b) {
  const float r = a.r - b.r, g = a.g - b.g, blue = a.b - b.b, alpha = a.a - b.a;
  return r * r + g * g + blue * blue + alpha * alpha < 9.9999994e-11f;
}

}  // namespace

bool IsSpecialFontLanguage() {
  const std::string_view names[] = {"Japanese",   "Korean", "Chinese (Simplified)", "Chinese (Traditional)",
                                    "Vietnamese", "Hindi"};
  return std::find(std::begin(names), std::end(names), Localization::language()) != std::end(names);
}

Ref<Font>& TMPFontAssetDownloader::fontAsset() {
  return PerRun<WideFont>().font;
}

void TMPFontAssetDownloader::LoadFont() {
  // A filled slot makes ShouldLoadFont false, so later calls load nothing. While it is empty, each
  // call in such a language asks again.
  if (ShouldLoadFont()) fontAsset() = LoadResource<Font>(FONT_ASSET_BUNDLE);
}

void TMPTextReplacement::OnEnabled() {
  CallLater(kSettled, [this] { ReplaceWithLegacyText(); }, {.owner = this, .id = {}, .gameTime = true});
  MessageBus::Hear(MessageBusType::LanguageChanged, this,
                   &TMPTextReplacement::ReplaceTextAfterChangeLanguage);
}

TextOrv* TMPTextReplacement::AdvancedLabel() const {
  TextOrv* label = object().Get<TextOrv>();
  return label && label->isAdvanced ? label : nullptr;
}

void TMPTextReplacement::ReplaceWithLegacyText() {
  TextOrv* label = AdvancedLabel();
  if (!label) return;
  if (ShouldReplace()) {
    // Replace clears isAdvanced through BecomeOrdinary, so AdvancedLabel finds nothing afterwards
    // and later language changes pass this component by.
    if (!ReplaceOnlyFontAsset()) Replace();
  } else if (authored_) {
    label->style.font = authored_->font;
    label->style.bold = authored_->bold;
    authored_.reset();
  }
}

bool TMPTextReplacement::ReplaceOnlyFontAsset() {
  TextOrv* label = AdvancedLabel();
  TMPFontAssetDownloader::LoadFont();
  const Ref<Font> wide = TMPFontAssetDownloader::fontAsset();
  if (!label || !wide) return false;
  // Remembered at the first swap only. Going from Japanese to Korean comes here again with the
  // wide font already set, and saving that would lose the authored one.
  if (!authored_) authored_ = {label->style.font, label->style.bold};
  label->style.font = wide;
  label->style.bold |= shouldBoldAfterReplaced;
  return true;
}

void TMPTextReplacement::Replace() {
  TextOrv* label = AdvancedLabel();
  if (!label) return;
  TextStyle& style = label->style;
  const std::string text = Localization::Get(label->Text());
  // An ordinary label is bold or italic, not both, and has whole sizes.
  const bool both = style.bold && style.italic;
  // Text that is both bold and italic loses both. `both` is worked out beforehand because this
  // line changes bold before italic is decided.
  style.bold = (style.bold && !both) || shouldBoldAfterReplaced;
  style.italic = style.italic && !both;
  style.minSize = std::trunc(style.minSize);
  style.maxSize = std::trunc(style.maxSize);
  style.size = style.bestFit ? style.minSize : std::trunc(style.size);
  if (GradientTextEffect* gradient = object().Get<GradientTextEffect>()) {
    // The gradient is about to be switched off, so a label that still has the default colour takes
    // over its upper left one.
    if (IsSame(label->colour, {}) && !IsSame(gradient->TopLeft(), {})) label->colour = gradient->TopLeft();
    gradient->SetEnabled(false);
  }
  // Saves the bold flag and sets the language's font, so the style must be ready before it and the
  // custom font must come after it.
  label->BecomeOrdinary();
  if (customFontAfterReplaced) style.font = customFontAfterReplaced;
  label->SetText(text);
}
