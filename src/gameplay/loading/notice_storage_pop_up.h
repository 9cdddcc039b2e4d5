#pragma once

#include "navigation/screen_stack/ss_controller.h"

// Tells that the device has no room for the song. Out of the field its button leads back to where the
// player came from.
class NoticeStoragePopUp : public SSController {
 public:
  void OKTap();
  void OnEnabled() override;
  void OnKeyBack() override;

 private:
  void Back();
};
