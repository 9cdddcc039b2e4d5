#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/graphic.h"

class TextOrv;

// On a button that gives diamonds for a video: its caption, and how many are left today. "Free (3/5)"
class LableLimitVideo : public Component {
 public:
  Ref<Label> lblLimitVideo;
  std::string localizeID;

  void RefeshUI();
  void OnRewardRubyCount(Message&) { RefeshUI(); }
  void OnEnabled() override;

 protected:
  virtual bool IsLoud() const { return false; }  // bold, and in capitals
};

class LableLimitVideo_UI : public LableLimitVideo {
 protected:
  bool IsLoud() const override { return true; }
};

// On the sign that says "a video". A child gets the same without one, and sees no sign.
class VideoSign : public Component {
 public:
  void OnEnabled() override;

  Ref<SceneObject> caption;  // of its button, if any: without the sign it stands in the middle

 private:
  std::optional<float> captionBeside_;
};

// On a button that plays a video: which sign it has, and its caption.
class switchAdIcon : public Component {
 public:
  std::vector<Ref<Label>> _lbTexts;
  std::vector<Ref<TextOrv>> _lbTextsTMP;
  Ref<SceneObject> oldAd, newAd;
  bool isEnabled = false;

  void ChangeButtonText(const std::string& text);
  void OnCreated() override;
};
