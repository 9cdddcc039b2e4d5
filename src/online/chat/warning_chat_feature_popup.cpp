#include <cstdio>

#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// For who can't chat for a while: how long. It is opened with the seconds.
class WarningChatFeaturePopup : public SVView {
 public:
  Ref<TextOrv> lblMidTime;

  void OnSet(const Any& data) override;
  void ShowSample() { OnSet(90061); }
};

DESCRIBE(WarningChatFeaturePopup) {
  base<SVView>();
  field("lblMidTime", &WarningChatFeaturePopup::lblMidTime).Required();
  method("ShowSample", &WarningChatFeaturePopup::ShowSample);
}

void WarningChatFeaturePopup::OnSet(const Any& data) {
  const int seconds = data.Or(0);
  char text[24];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
  lblMidTime->SetText(text);
}
