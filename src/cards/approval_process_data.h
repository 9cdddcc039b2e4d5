#pragma once

#include <functional>
#include <string>

// For the popup "ApprovalProcessPopup": a song, and what becomes of the files that are chosen there.
struct ApprovalProcessData {
  std::string songId;                        // of the content service
  std::string mp3SlotId, levelDesignSlotId;  // where its files lie
  // "" for none.
  std::function<void(const std::string& sound, const std::string& levelDesign)> onBtnPlayClicked;
  std::string previewSlotId, coverImageSlotId;
};
