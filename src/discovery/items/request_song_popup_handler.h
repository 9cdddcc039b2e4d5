#pragma once

#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"

namespace Orvane {

// Asks the player which song is missing. One of the two fields is enough.
class RequestSongPopupHandler : public SVView {
 public:
  Ref<InputField> requestSongNameField, requestArtistField;
  Ref<Label> subSongNameLbl, subArtistLbl;  // hints below them

  bool ValidateRequest() const;
  void OnRequestBtnClicked();
  void OnCloseButtonClicked() { OnClose(); }
  void ShowSample();
  void ShowSampleLong();

  void OnSet(const Any& data) override;

 private:
  void ShowHints(std::string_view song, std::string_view artist, Colour colour);
  void RefuseEmpty();
};

}  // namespace Orvane
