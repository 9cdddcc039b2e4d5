/*
 * Shows or hides a green quad when the component is enabled and when the setting's message
 * arrives. Both ways end in Show, which builds the quad on first need and from then on only
 * switches it.
 */
#include "gameplay/field/green_background.h"

#include "engine/data/describe.h"
#include "engine/draw/mesh_renderer.h"
#include "playerdata/player_data_service.h"
#include "session/theme_choice.h"

DESCRIBE(GreenBackground) {}

void GreenBackground::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnChangeBGGreen, this, &GreenBackground::CheckAndChangeBGGreen);
  Show();
}

void GreenBackground::Show() {
  // Needs both the green choice and the test song list; losing either hides the quad at the next
  // call.
  const bool isSeen = isUseGreenBG() && PlayerDataService::IsUseTestSongList();
  if (green_) return green_->SetActive(isSeen);
  if (!isSeen) return;
  constexpr Rect kBeyondEveryView{-50, -50, 100, 100};
  constexpr int kAboveRooms = -110;
  green_ = SceneObject::Make("Green", &object());
  green_->SetLocalPosition({0, 0, 105});
  MeshRenderer& plain = green_->Add<MeshRenderer>();
  plain.sortingOrder = kAboveRooms;
  plain.EditMesh().AddQuad(kBeyondEveryView, {}, Colour32(0, 177, 64, 255));
}
