#pragma once

#include "catalogue/assets/load_web_image.h"
#include "engine/ui/graphic.h"
#include "rankings/pictures/picture_addresses.h"

// What a portrait tells of a player.
struct PlayerLook {
  bool isMe = false;
  std::string userId;      // of the account
  std::string avatarType;  // a ranked avatar, in place of the account's picture; a guest's own one
  std::string frameType, medalType;
  std::string country;
  bool IsGuest() const { return IsGuestId(userId); }
  friend bool operator==(const PlayerLook&, const PlayerLook&) = default;
};

// Where a player's picture in battles is: a ranked avatar, else that of the account. The latter stands among
// the ranked ones as its id and a word.
std::string BattleAvatarAddress(std::string avatarType, std::string_view accountId);

// A player as others see them: picture, frame, medal and flag. What isn't there yet is shown by our own
// pictures, at once; a picture that comes late, for somebody else by now, isn't shown. It may be told the
// same again and again.
class PlayerPortrait : public Component {
 public:
  Ref<LoadWebImage> picture, frame, medal;
  Ref<Image> flag;  // or none
  Ref<Sprite> defaultOther;
  Colour rimOfMine, rimOfOthers;  // the default frame's

  void Show(const PlayerLook& look);

  void OnCreated() override;

  void ShowSample();

 private:
  std::optional<PlayerLook> shown_;
  std::string shownFace_;  // the own one, by then
};
