#pragma once

#include "config/text/localization.h"
#include "engine/draw/text_renderer.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// Shows a text of the table on the label beside it, and follows the player's language. Without a key the
// label's own text is the key.
class NewUILocalize : public Component, public quillet::vs::IVisualStateListener {
 public:
  std::string key, defaultText, additionalText;
  bool isBold = false, toUpper = false;

  void SetValue(std::string_view value);
  void OnLocalize();
  void OnVSChange() override { OnLocalize(); }  // a state may have changed its key
  void OnFirstFrame() override;
  void OnEnabled() override;

 private:
  bool IsShown() const;

  bool mStarted_ = false;
  struct {
    std::string key, language, text;
    int changes = 0;  // of the table
  } shown_;           // on its label
};

// Shows the state that has the language's name, else "DEFAULT".
class UpdateStateForLanguage : public Component {
 public:
  Ref<VisualState> state;
  void UpdateState();
  void OnEnabled() override;
  void OnDestroyed() override {
    Localization::onLocalize().Remove(this, &UpdateStateForLanguage::UpdateState);
  }
};

// One sentence around a picture: what stands before the mark in one label, what follows in the other.
class SplitTextPic : public Component {
 public:
  Ref<Label> text1, text2;
  std::string keySplit;
  void UpdateText();
  void OnEnabled() override { UpdateText(); }
};

// A background that hugs a label.
class PreferredImageToText : public Component {
 public:
  Ref<Label> textFolow;
  int preferredFont = 12;
  void PreferredImage();
  void OnEnabled() override;
};

// A text that pops up, and goes as its animation ends.
class TextArea : public Component {
 public:
  Ref<Label> lable;
  void Show(std::string_view text);
  void Hide();
  void OnShowCompelete() { Hide(); }
  void OnCreated() override { Hide(); }
};

// For finding out why a text doesn't show: logs how many characters its label has, each time it is shown.
class UITextHelper : public Component {
 public:
  Ref<Label> uiText;  // none: the one beside it
  void OnEnabled() override;
};

// Sets a long text of the world smaller.
class BestFitTextMesh : public Component {
 public:
  int defineLength = 0;        // characters that fit at the full size; 0: all do
  Ref<TextRenderer> textMesh;  // none: the one beside it
  float ratio = 0.95f;
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }
  void Refresh();

 private:
  float cacheFontSize_ = 0;
};
