#pragma once

#include <string>

#include "engine/time/date.h"

// A card of news, as its document says it. Texts are keys or texts; buttons do what an action's document
// says.
struct IngamePopup {
  std::string popupId;
  std::string title, content;
  int contentTextSize = 0;  // 0: that of all cards
  // 1, 2 or 4 for left, centre and right; with 512 in the middle, with 1024 at the foot.
  int contentTextAlignment = 0;
  float contentTopPadding = 0;
  float contentHeight = 0;  // 0: all there is
  std::string backgroundImageUrl;
  int priority = 0;  // the highest is in front
  int limitPerDay = 0;

  bool showCloseButton = false, showConfirmButton = false;
  std::string onClose, onConfirm;
  std::string buttonConfirmText;

  std::string conditionBegin, conditionEnd;
  std::string dateTimeBegin, dateTimeEnd;
  bool isRecipientTimeZone = false;  // the dates are of the player's own clock
  bool requirePassTutorial = false;

  bool isBackgroundLoaded = false;

  // In local time where the text has a zone; 0 where there is none.
  engine::LocalTime dateTimeBeginDT() const;
  engine::LocalTime dateTimeEndDT() const;
};
