#pragma once

#include "navigation/view_stack/sv_view.h"
#include "rankings/pictures/player_portrait.h"
#include "ui/text/text_orv.h"

// Who somebody in the room is. Opened as "ProfileOnlinePopup", with their record.
class InfoPopUp : public SVView {
 public:
  Ref<PlayerPortrait> avatarSprite;
  Ref<TextOrv> lbName, lbLevel, lbWin, lbLose, lbCrow;

  void OnSet(const Any& data) override;
  void ShowSample();
  void ShowSampleLong();
};
