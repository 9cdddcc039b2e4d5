/*
 * Shows a name in a box and lets it run when it can't be made to fit. Setting a text only marks
 * the box as dirty; Place measures text and box, and calls LayOut when either has changed. LayOut
 * tries more lines and smaller letters before it decides to run. OnLateFrame then moves both
 * labels, and partners agree on a common start by writing the same time into both boxes.
 */
#include "ui/text/move_text_box.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/ui/canvas.h"

DESCRIBE(MoveTextBox) {
  field("textA", &MoveTextBox::textA).Required();
  field("textB", &MoveTextBox::textB).Required();
  field("partner", &MoveTextBox::partner);
  field("offset", &MoveTextBox::offset);
  field("lines", &MoveTextBox::lines);
  field("minSize", &MoveTextBox::minSize);
  field("timeDelayRunText", &MoveTextBox::timeDelayRunText);
  property("text", &MoveTextBox::text, &MoveTextBox::SetText);
}

namespace {

constexpr float kFade = 16;

// Where a running label is drawn: on even tenths, so that its letters don't shimmer.
float OnEvenTenths(float place) {
  // An odd tenth goes up to the next even one: 1.3 becomes 1.4, and -1.3 becomes -1.2.
  const float tenths = std::round(place * 10);
  return std::fmod(tenths, 2.0f) != 0 ? (tenths + 1) / 10 : place;
}

}  // namespace

void MoveTextBox::OnCreated() {
  // Naming the partner on one side is enough. A partner that already has one keeps it.
  if (partner && !partner->partner) partner->partner = this;
  for (const Ref<TextOrv>& label : {textA, textB}) {
    if (!label) continue;
    label->style.wrap = label->style.bestFit = false;
    label->style.overflow = TextOverflow::Show;
  }
}

void MoveTextBox::OnFirstFrame() {
  const DefaultConfig& settings = ConfigManager::Instance()->configsFrb->defaultConfig;
  speed = settings.speedMoveText;
  if (timeDelayRunText == 0) timeDelayRunText = settings.timeDelayRunText;
}

void MoveTextBox::SetText(std::string_view text) {
  // The same text again changes nothing, so a running name isn't thrown back to its start. A
  // switch between marked and plain text still goes through.
  if (!isSet_ || text != currentText_ || (textA && !textA->style.markup)) UpdateText(text, true);
}

void MoveTextBox::SetPlainText(std::string_view text) {
  if (!isSet_ || text != currentText_ || (textA && textA->style.markup)) UpdateText(text, false);
}

void MoveTextBox::UpdateText(std::string_view text, bool markup) {
  currentText_ = text;
  isSet_ = true;
  for (const Ref<TextOrv>& label : {textA, textB}) {
    if (!label) continue;
    label->style.markup = markup;
    label->SetText(currentText_);
  }
  isDirty_ = true;
}

void MoveTextBox::SetColour(Colour colour) {
  if (textA) textA->colour = colour;
  if (textB) textB->colour = colour;
}

bool MoveTextBox::isDelayToRun() const {
  return isLongChar_ && partner && partner->isLongChar_;
}

void MoveTextBox::Place() {
  if (!textA || !textB) return;
  // Whoever translates texts writes the first label.
  if (textA->Text() != currentText_ || textB->Text() != currentText_) {
    // Where the texts differ, the first label wins over the second and over currentText_.
    UpdateText(std::string(textA->Text()), textA->style.markup);
  }
  // LayOut may have left wrapping on. The width needed here is that of the unbroken line, so
  // wrapping is off while measuring and is then put back.
  const bool isBroken = std::exchange(textA->style.wrap, false);
  const float width = PreferredSizeOf(textA->object()).x, room = RectOf(object()).Width();
  textA->style.wrap = isBroken;
  // LayOut starts the round anew, so it must not be called while nothing has changed.
  if (!isDirty_ && width == withText_ && room == withParent_) return;
  withText_ = width;
  withParent_ = room;
  LayOut();
}

void MoveTextBox::LayOut() {
  constexpr float kLine = 1.25f;
  isDirty_ = false;
  TextStyle look = textA->style;
  look.overflow = TextOverflow::Show;
  look.wrap = look.bestFit = false;
  float height = look.size * kLine;
  isLongChar_ = withParent_ < withText_;
  if (isLongChar_ && (lines > 1 || minSize > 0)) {
    // Wrapping and smaller letters are tried together, in a box of the allowed lines: at size 20
    // with two lines it is 50 high. Overflow is set to cut so that IsCut tells whether the text
    // failed to fit.
    TextStyle closer = look;
    closer.wrap = lines > 1;
    closer.bestFit = minSize > 0;
    // The lower limit may not exceed the label's own size.
    closer.minSize = std::min(minSize, look.size);
    closer.maxSize = look.size;
    closer.overflow = TextOverflow::Cut;
    TextLayout tried;
    tried.Set(currentText_, closer, {withParent_, height * float(lines)});
    if (!tried.IsCut()) {
      isLongChar_ = false;
      height = tried.Size().y;
      look = closer;
      look.overflow = TextOverflow::Show;
    }
  }
  if (lines > 1) RectOf(object()).SetHeight(height);
  moved_ = 0;
  startAt_.reset();
  for (const Ref<TextOrv>& label : {textA, textB}) {
    label->style.wrap = look.wrap;
    label->style.bestFit = look.bestFit;
    label->style.minSize = look.minSize;
    label->style.maxSize = look.maxSize;
    UiRect& rect = RectOf(label->object());
    rect.SetAnchor("stretch-left");
    rect.position.y = 0;
    // A text that fits has the whole box to align itself in.
    rect.sizeDelta = {isLongChar_ ? withText_ : withParent_, 0};
  }
  textB->object().SetActive(isLongChar_);
  PutLabels();
  // The first round starts at once, even with a partner; waiting begins when a round ends.
  isRun_ = isLongChar_;
}

void MoveTextBox::PutLabels() {
  if (ClipArea* const area = object().Get<ClipArea>()) {
    // The left fade grows with the way moved, up to its full width, so the first letters are clear
    // when a round starts.
    area->fadeLeft = isLongChar_ ? std::min(moved_, kFade) : 0;
    area->fadeRight = isLongChar_ ? kFade : 0;
  }
  // With a text of 300, an offset of 50 and 120 moved, the labels stand near -120 and 230.
  const float second = withText_ + offset - moved_;
  RectOf(textA->object()).position.x = OnEvenTenths(-moved_);
  RectOf(textB->object()).position.x = OnEvenTenths(second);
}

void MoveTextBox::OnLateFrame() {
  if (!isLongChar_) return;

  if (!isRun_) {
    // If either text has become short enough, there is nobody to wait for.
    if (!isDelayToRun()) {
      isRun_ = true;
    } else if (!startAt_ && !partner->isRun_) {
      // Set once both have stopped. Whichever box comes here first writes the time for both, so
      // they start together.
      startAt_ = partner->startAt_ = Time().GameTime() + timeDelayRunText;
    }
    if (startAt_ && HasCome(*startAt_, Time().GameTime())) {
      startAt_.reset();
      isRun_ = true;
    }
    if (!isRun_) return;
  }
  // The sign of the speed doesn't matter: the text goes left either way.
  moved_ += std::abs(speed) * Time().DeltaTime();
  const float round = withText_ + offset;
  if (moved_ >= round) {
    // The second label is where the first one began.
    isRun_ = !isDelayToRun();
    // Alone, it keeps what it overshot: 353 of a 350 round goes on at 3. With a running partner it
    // stops at 0 and waits.
    moved_ = isRun_ ? std::fmod(moved_, round) : 0;
  }
  PutLabels();
}
