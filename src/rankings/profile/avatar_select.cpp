/*
 * Builds two grids of faces and keeps one face selected among them. AvatarGrid makes its items
 * over several frames and then raises OnRenderUICompleted; when both are complete,
 * AvatarSelectGroup gives the items ids, locks and a click handler, and selects the player's face.
 * Before that Find returns null and nothing is selected, so callers must allow for both. A tap
 * goes from OnClicked through SelectAvatar to OnItemSelected.
 */
#include "rankings/profile/avatar_select.h"

#include "catalogue/assets/resources_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"

using Orvane::AvatarGrid, Orvane::AvatarSelectGroup, Orvane::AvatarSelectItem;

DESCRIBE_ENUM(Orvane::UnlockType) {
  value("Free", Orvane::UnlockType::Free);
  value("RewardedAd", Orvane::UnlockType::RewardedAd);
}
DESCRIBE(AvatarSelectItem) {
  field("avatar", &AvatarSelectItem::avatar).Required();
  field("check", &AvatarSelectItem::check).Required();
  field("highlight", &AvatarSelectItem::highlight).Required();
  field("lockedIcon", &AvatarSelectItem::lockedIcon).Required();
  field("lockedOverlay", &AvatarSelectItem::lockedOverlay).Required();
  field("baseUnlockType", &AvatarSelectItem::baseUnlockType);
  method("OnClicked", &AvatarSelectItem::OnClicked);
}
DESCRIBE(AvatarGrid) {
  field("_gridLayout", &AvatarGrid::_gridLayout).Required();
  field("item", &AvatarGrid::item).Required();
  field("_count", &AvatarGrid::_count);
}
DESCRIBE(AvatarSelectGroup) {
  field("_basicSet", &AvatarSelectGroup::_basicSet).Required();
  field("_specialSet", &AvatarSelectGroup::_specialSet).Required();
}

namespace Orvane {

// ---- One face

void AvatarSelectItem::SetAvatarId(std::string_view id) {
  avatarId_ = id;
  RefreshUI();
}

// Reads the preferences once and then keeps the answer; text there that names no type counts as
// RewardedAd. SetAvatarId already leads here through RefreshUI, and a later id doesn't renew the
// answer: only SetUnlockType does, which AddItem calls right after.
UnlockType AvatarSelectItem::GetUnlockType() {
  if (!unlockType_) {
    const auto kept = EnumValue<UnlockType>(preferences().GetText(avatarId_));
    unlockType_ =
        baseUnlockType == UnlockType::Free ? UnlockType::Free : kept.value_or(UnlockType::RewardedAd);
  }
  return *unlockType_;
}
void AvatarSelectItem::SetUnlockType(UnlockType type) {
  unlockType_ = type;
  const std::string_view name = EnumName(type);
  // Every building of the grids comes through here, so an unchanged type isn't saved again.
  if (preferences().GetText(avatarId_) != name) {
    preferences().SetText(avatarId_, name);
    preferences().SaveSoon();
  }
  RefreshUI();
}

void AvatarSelectItem::SetIsSelected(bool isSelected) {
  isSelected_ = isSelected;
  RefreshUI();
}

void AvatarSelectItem::RefreshUI() {
  const bool isLocked = IsLocked();
  // A locked face can be selected too, to be looked at; it gets the highlight but no check.
  check->SetActive(isSelected_ && !isLocked);
  highlight->SetActive(isSelected_);
  avatar->sprite = ResourcesManager::Instance()->GetAvatar(avatarId_);
  lockedIcon->SetActive(isLocked);
  lockedOverlay->SetActive(isLocked);
}

void AvatarSelectItem::ShowOpening() {
  constexpr float kFalls = 0.35f, kDeep = 60;
  // SetUnlockType has just hidden the lock, so it is brought back for its fall.
  lockedIcon->SetActive(true);
  const Vec3 place = lockedIcon->LocalPosition();
  TweenLocalY(*lockedIcon, place.y - kDeep, kFalls).SetEase(Ease::InQuad).OnComplete([this, place] {
    // Back to its place, in case it is needed again; whether it is seen is then up to the type.
    lockedIcon->SetLocalPosition(place);
    lockedIcon->SetActive(IsLocked());
  });
  TweenScale(avatar->object(), 1.15f, kFalls).SetBackwards();
}

// ---- A grid

void AvatarGrid::Initialize() {
  constexpr int kColumns = 4;
  // Four cells and the three gaps between them fill the width: 460 wide with gaps of 20 gives (460
  // - 60) / 4 = 100.
  const float side = (RectOf(_gridLayout->object()).Width() - float(kColumns - 1) * _gridLayout->spacing.x) /
                     float(kColumns);
  _gridLayout->cell = Vec2{side, side};
  _gridLayout->columns = kColumns;
  // With the same count, another call only sets the size of the cells.
  if (_count != _previousCount) StartRoutine(RenderUI());
}

Routine AvatarGrid::RenderUI() {
  constexpr int kInOneFrame = 10;
  // Noted before the first wait, so that an Initialize in the meantime doesn't start the same
  // build again.
  _previousCount = _count;
  isComplete_ = false;
  for (const Ref<AvatarSelectItem>& old : std::exchange(_items, {})) Destroy(old->object());
  for (int i = 0; i < _count; ++i) {
    SceneObject& made = Instantiate(*item, &_gridLayout->object());
    made.SetActive(true);
    _items.push_back(*made.Get<AvatarSelectItem>());
    // Waits after items 0, 10, 20 and so on: 25 items are made as 1, 10, 10 and 4.
    if (i % kInOneFrame == 0) co_await NextFrame();
  }
  isComplete_ = true;
  OnRenderUICompleted();
}

// ---- The choice

void AvatarSelectGroup::OnFirstFrame() {
  for (const Ref<AvatarGrid>& grid : {_basicSet, _specialSet})
    grid->OnRenderUICompleted.Add(this, &AvatarSelectGroup::OnGridBuilt);
  // Both grids may have been completed before they were listened to.
  OnGridBuilt();
}

void AvatarSelectGroup::OnGridBuilt() {
  // Called for each grid; whichever is complete last gets past this.
  if (!_basicSet->IsRenderUICompleted() || !_specialSet->IsRenderUICompleted()) return;
  _avatarSelectItems.clear();
  for (const Ref<AvatarSelectItem>& item : _basicSet->Items()) AddItem(*item, UnlockType::Free);
  for (const Ref<AvatarSelectItem>& item : _specialSet->Items()) AddItem(*item, UnlockType::RewardedAd);
  SelectCurrent();
}

void AvatarSelectGroup::AddItem(AvatarSelectItem& item, UnlockType type) {
  // The number runs on from one grid to the next: after 8 basic faces the first special one is
  // "avatar_9". The profile and the preferences keep these ids, so changing the basic count or the
  // order gives known ids to other faces.
  const std::string id = "avatar_" + std::to_string(_avatarSelectItems.size() + 1);
  item.SetAvatarId(id);
  const bool isOpen = Profile().unlockedAvatars.Has(id);
  // The profile decides here, and overwrites what the preferences held.
  item.SetUnlockType(isOpen ? UnlockType::Free : type);
  // Removed first, so that a face which is added a second time still answers a tap once.
  item.OnClick.Remove(this, &AvatarSelectGroup::SelectAvatar);
  item.OnClick.Add(this, &AvatarSelectGroup::SelectAvatar);
  _avatarSelectItems.push_back(item);
}

AvatarSelectItem* AvatarSelectGroup::Find(std::string_view id) const {
  const auto found =
      std::ranges::find(_avatarSelectItems, id, [](const auto& item) { return item->AvatarId(); });
  return found == _avatarSelectItems.end() ? nullptr : found->Get();
}

void AvatarSelectGroup::SelectCurrent() {
  // The popup may call this before the grids are built; OnGridBuilt calls it again then.
  if (_avatarSelectItems.empty()) return;
  AvatarSelectItem* const current = Find(Profile().avatarId);
  SelectAvatar(current ? current : _avatarSelectItems.front().Get());
}

void AvatarSelectGroup::SelectAvatar(AvatarSelectItem* item) {
  // The old one goes first, so that choosing the same face again leaves it selected. The new one
  // must not be null.
  if (_selectedItem) _selectedItem->SetIsSelected(false);
  _selectedItem = item;
  item->SetIsSelected(true);
  OnItemSelected(item);
}

}  // namespace Orvane
