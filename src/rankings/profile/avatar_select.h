#pragma once

#include <optional>
#include <vector>

#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "game.h"

namespace Orvane {

enum class UnlockType : int32_t { Free = 0, RewardedAd = 1 };

// One of the game's faces, to be chosen.
class AvatarSelectItem : public Component {
 public:
  Event<AvatarSelectItem*> OnClick;
  Ref<Image> avatar;
  Ref<SceneObject> check, highlight, lockedIcon, lockedOverlay;
  UnlockType baseUnlockType = UnlockType::RewardedAd;  // Free: it is never locked

  const std::string& AvatarId() const { return avatarId_; }
  void SetAvatarId(std::string_view id);
  UnlockType GetUnlockType();
  void SetUnlockType(UnlockType type);  // keeps it, too
  void SetIsSelected(bool isSelected);
  bool IsLocked() { return GetUnlockType() == UnlockType::RewardedAd; }

  void RefreshUI();
  void ShowOpening();  // the lock falls off
  void OnClicked() { OnClick(this); }

 private:
  std::string avatarId_;
  bool isSelected_ = false;
  std::optional<UnlockType> unlockType_;
};

// So many copies of an item, four in a row, a few in each frame.
class AvatarGrid : public Component {
 public:
  Ref<GridLayout> _gridLayout;
  Ref<SceneObject> item;  // the pattern
  int _count = 0;
  Event<> OnRenderUICompleted;

  const std::vector<Ref<AvatarSelectItem>>& Items() const { return _items; }
  bool IsRenderUICompleted() const { return isComplete_; }

  void Initialize();
  void OnFirstFrame() override { Initialize(); }

 private:
  Routine RenderUI();

  std::vector<Ref<AvatarSelectItem>> _items;
  int _previousCount = 0;
  bool isComplete_ = false;
};

// One choice among the player's faces and those that open for a video.
class AvatarSelectGroup : public Component {
 public:
  Ref<AvatarGrid> _basicSet, _specialSet;
  Event<AvatarSelectItem*> OnItemSelected;

  AvatarSelectItem* SelectedItem() const { return _selectedItem.Get(); }
  AvatarSelectItem* Find(std::string_view id) const;  // or none
  void SelectAvatar(AvatarSelectItem* item);
  void SelectCurrent();  // the player's own face

  void OnFirstFrame() override;

 private:
  void OnGridBuilt();
  void AddItem(AvatarSelectItem& item, UnlockType type);

  std::vector<Ref<AvatarSelectItem>> _avatarSelectItems;
  Ref<AvatarSelectItem> _selectedItem;
};

}  // namespace Orvane
