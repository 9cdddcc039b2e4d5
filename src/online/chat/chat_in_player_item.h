#pragma once

#include "engine/time/scheduler.h"
#include "ui/text/text_orv.h"

// As wide as the text, and no wider than that: then it goes on below.
Vec2 FitChatText(TextOrv& label, std::string_view text, float widest);

// What somebody says, above their seat, for three seconds.
class ChatInPlayerItem : public Component {
 public:
  Ref<TextOrv> lbContent;
  Ref<Image> bg;
  float maxWidth = 233, addMoreBoder = 17;
  Vec2 limmitImgSize{120, 45};

  void InitChatShow(const std::string& text);
  void OnDisabled() override { goes_.Stop(); }

  void ShowSample();
  void ShowSampleLong();

 private:
  DelayedCall goes_;
};
