/*
 * Small components that fill, measure or resize labels, several of them following the language.
 * NewUILocalize looks up its key, writes the result to the label and remembers what it wrote, so
 * that showing the object again costs a lookup only if something changed. UpdateStateForLanguage
 * listens for language changes itself, while SplitTextPic and PreferredImageToText work when they
 * are enabled or when OnLocalize is called by name.
 */
#include "ui/text/localized.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/scheduler.h"
#include "game.h"

DESCRIBE(NewUILocalize) {
  field("key", &NewUILocalize::key);
  field("defaultText", &NewUILocalize::defaultText);
  field("isBold", &NewUILocalize::isBold);
  field("toUpper", &NewUILocalize::toUpper);
  field("additionalText", &NewUILocalize::additionalText);
  method("OnLocalize", &NewUILocalize::OnLocalize);
}
DESCRIBE(UpdateStateForLanguage) {
  field("state", &UpdateStateForLanguage::state).Required();
}
DESCRIBE(SplitTextPic) {
  field("text1", &SplitTextPic::text1).Required();
  field("text2", &SplitTextPic::text2).Required();
  field("keySplit", &SplitTextPic::keySplit);
  method("OnLocalize", &SplitTextPic::UpdateText);
}
DESCRIBE(PreferredImageToText) {
  field("textFolow", &PreferredImageToText::textFolow);
  field("preferredFont", &PreferredImageToText::preferredFont);
  method("OnLocalize", &PreferredImageToText::OnEnabled);
}
DESCRIBE(TextArea) {
  field("lable", &TextArea::lable).Required();
  method("OnShowCompelete", &TextArea::OnShowCompelete);
}
DESCRIBE(UITextHelper) {
  field("uiText", &UITextHelper::uiText);
}
DESCRIBE(BestFitTextMesh) {
  field("defineLength", &BestFitTextMesh::defineLength);
  field("textMesh", &BestFitTextMesh::textMesh);
  field("ratio", &BestFitTextMesh::ratio);
}

namespace {
constexpr std::string_view kCollectToPlayOn = "670";
constexpr float kLocalizedSettled = 0.2f;  // seconds until a label has its text
constexpr float kAroundText = 10;          // layout units, both sides together
}  // namespace

void NewUILocalize::SetValue(std::string_view value) {
  // An empty value leaves the label as it is.
  if (value.empty()) return;
  const std::string text = std::string(value) + " " + additionalText;
  if (TextOrv* label = object().Get<TextOrv>()) {
    label->SetText(text);
  } else if (Label* plain = object().Get<Label>()) {
    plain->SetText(text);
  } else if (TextRenderer* inWorld = object().Get<TextRenderer>()) {
    inWorld->text = text;
  }
}

void NewUILocalize::OnLocalize() {
  const Label* label = object().Get<Label>();
  // The label's text is taken as the key only while there is none. Afterwards the label holds a
  // translation, which must not be taken for a key.
  if (key.empty() && label) key = label->Text();
  if (key.empty()) return;
  SetValue(defaultText.empty() ? Localization::Get(key, isBold, toUpper)
                               : Localization::Get(key, defaultText, isBold, toUpper));
  if (!label) return;
  shown_.key = key;
  shown_.language = Localization::language();
  // Read back from the label, not taken from the value: a TextOrv may have cut it to its limit,
  // and IsShown compares with what the label really holds.
  shown_.text = label->Text();
  shown_.changes = Localization::changes();
}

// Lists hide and show their rows all the time.
bool NewUILocalize::IsShown() const {
  const Label* const label = object().Get<Label>();
  // A changed key, language or table, or a text that somebody else wrote on the label, makes this
  // false and brings a new lookup.
  return label && key == shown_.key && Localization::language() == shown_.language &&
         Localization::changes() == shown_.changes && label->Text() == shown_.text;
}

void NewUILocalize::OnFirstFrame() {
  // Until this is set OnEnabled does nothing, so the first lookup is made here.
  mStarted_ = true;
  OnLocalize();
}

void NewUILocalize::OnEnabled() {
  if (mStarted_ && !IsShown()) OnLocalize();
}

void UpdateStateForLanguage::UpdateState() {
  if (!state) return;
  const std::vector<std::string>& names = state->stateNames;
  const bool isKnown = std::find(names.begin(), names.end(), Localization::language()) != names.end();
  state->SetState(isKnown ? Localization::language() : "DEFAULT");
}

void UpdateStateForLanguage::OnEnabled() {
  UpdateState();
  // Removed before it is added, so that repeated enabling leaves one entry. Disabling doesn't
  // remove it: a hidden object still follows the language until it is destroyed.
  Localization::onLocalize().Remove(this, &UpdateStateForLanguage::UpdateState);
  Localization::onLocalize().Add(this, &UpdateStateForLanguage::UpdateState);
}

void SplitTextPic::UpdateText() {
  std::string text = Localization::Get(kCollectToPlayOn);
  if (!keySplit.empty()) {
    // Every keySplit becomes "-", the mark that the split below looks for. A keySplit that is
    // itself "-" must stop the loop, since replacing it with the same would never end.
    for (size_t at; (at = text.find(keySplit)) != std::string::npos && keySplit != "-";) {
      text.replace(at, keySplit.size(), "-");
    }
  }
  // "Collect - to play - on" gives "Collect " and " to play ": a second mark ends the second text.
  // Without a mark the first label gets everything and the second is emptied.
  const size_t mark = text.find('-');
  const std::string rest = mark == std::string::npos ? "" : text.substr(mark + 1);
  if (text1) text1->SetText(text.substr(0, mark));
  if (text2) text2->SetText(rest.substr(0, rest.find('-')));
}

void PreferredImageToText::OnEnabled() {
  CallLater(kLocalizedSettled, [this] { PreferredImage(); }, {.owner = this, .id = {}, .gameTime = true});
}

void PreferredImageToText::PreferredImage() {
  if (!textFolow) return;
  if (textFolow->style.bestFit) textFolow->style.size = float(preferredFont);
  TextStyle line = textFolow->style;
  line.wrap = line.bestFit = false;
  TextLayout layout;
  layout.Set(textFolow->Text(), line);
  RectOf(object()).SetWidth(layout.PreferredSize().x + kAroundText);
}

void TextArea::Show(std::string_view text) {
  if (!lable) return;
  lable->SetText(text);
  lable->object().SetActive(true);
}

void TextArea::Hide() {
  if (lable) lable->object().SetActive(false);
}

void UITextHelper::OnEnabled() {
  if (!uiText) uiText = object().Get<Label>();
  // Counts whole characters, so one that takes two UTF-16 units counts once.
  if (uiText) LogError(Path() + ": " + std::to_string(ToUtf32(uiText->Text()).size()) + " characters");
}

void BestFitTextMesh::OnCreated() {
  if (!textMesh) textMesh = object().Get<TextRenderer>();
  // Refresh starts from this size each time, so calling it again doesn't shrink the text further.
  if (textMesh) cacheFontSize_ = textMesh->style.size;
}

void BestFitTextMesh::Refresh() {
  if (!textMesh) return;
  const int length = int(LengthUtf16(textMesh->text));
  const bool isLong = defineLength > 0 && length > defineLength;
  // With room for 10 characters, a text of 20 at size 30 and ratio 0.95 gives 14.25, cut to 14.
  textMesh->style.size =
      isLong ? std::trunc(ratio * cacheFontSize_ * (float(defineLength) / float(length))) : cacheFontSize_;
}
