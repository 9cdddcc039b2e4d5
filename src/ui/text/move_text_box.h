#pragma once

#include "engine/ui/layout.h"
#include "ui/text/text_orv.h"

// A name on one line. A longer one takes more lines where there is room for them, then smaller letters. What
// doesn't fit in any way runs through its box, drawn by two labels that follow each other, and fades at the
// ends. Two such boxes can be partners: when both texts run, they start each round together.
class MoveTextBox : public LayoutPart {
 public:
  Ref<TextOrv> textA, textB;  // below this object; their places are set here
  Ref<MoveTextBox> partner;   // of either or both
  float speed = -100;         // units a second, to the left; as it starts, that of the settings
  float offset = 50;          // between the end of the text and its next beginning
  // So many have room; with more than one the box is as high as those that are taken.
  int lines = 1;
  float minSize = 0;           // of the letters, before the text runs; 0: they keep their own
  float timeDelayRunText = 0;  // seconds before partners start together; 0: that of the settings

  const std::string& text() const { return currentText_; }
  void SetText(std::string_view text);
  // A name that somebody typed: no mark in it acts.
  void SetPlainText(std::string_view text);
  void SetColour(Colour colour);

  // Whether it starts together with its partner.
  bool isDelayToRun() const;
  bool isRun() const { return isRun_; }

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnDisabled() override { startAt_.reset(); }
  void OnLateFrame() override;
  void Place() override;

 private:
  void UpdateText(std::string_view text, bool markup);
  void LayOut();
  void PutLabels();

  std::string currentText_;
  float withText_ = 0, withParent_ = 0;
  float moved_ = 0;                // since the start of the round
  std::optional<double> startAt_;  // with the partner
  bool isSet_ = false;             // by somebody; before that the labels have their author's texts
  bool isDirty_ = true, isLongChar_ = false, isRun_ = false;
};
