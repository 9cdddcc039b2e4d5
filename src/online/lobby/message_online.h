#pragma once

#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// A battle's message: one text, one button. Open it as "MessageOnlinePopup", with the text.
class MessageOnline : public SVView {
 public:
  Ref<TextOrv> lbCommand;

  void OnSet(const Any& data) override;
  void ShowSample();
  void ShowSampleLong();
};

struct LocalizationConstant {
  static constexpr const char* CUSTOM_MATCH_ROOM_NAME =
      "1078";  // names for a new room, with "|" between them
};
