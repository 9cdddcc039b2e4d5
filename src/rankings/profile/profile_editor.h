#pragma once

#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// A popup that changes who the player is to others. It closes once that is accepted, else it says why not.
class ProfileEditor : public SVView {
 public:
  Ref<TextOrv> txtError;  // with a sign, on an object of their own

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void Send(const std::string& name, const std::string& avatarId);
  void ShowFault(const std::string& text);  // "" hides it

 private:
  int opening_ = 0;  // an answer is for the one that asked
};
