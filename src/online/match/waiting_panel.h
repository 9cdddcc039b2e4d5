#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "online/net/client_handler.h"
#include "rankings/pictures/player_portrait.h"
#include "ui/text/text_orv.h"

// The card of a player while all wait for each other.
class PlayerItemView : public Component {
  DESCRIBED;

 public:
  using Player = std::shared_ptr<Mutiplayer::ServerPlayerView>;
  void InitUI(const std::string& ownSid, const Player& player);  // none: there is no card

  void OnFrame() override;

 private:
  std::vector<Ref<SceneObject>> stateWait, stateReady;
  Ref<PlayerPortrait> portrait;
  Ref<TextOrv> playerName, rank;
  Ref<CanvasGroup> light;  // breathes until the player is ready
  bool isReady_ = false;
};

// A card for each player, and the seconds that are left.
class WaittingPanelControll : public Mutiplayer::ClientHandler {
  DESCRIBED;

 public:
  Event<> roomIsGone;
  int waitTime = 35;  // seconds

  void RefreshSyncUI();
  // The cards shrink into those places, and the panel is gone.
  void FlyTo(const std::vector<Ref<SceneObject>>& places, std::function<void()> then);

  // It only reads the room.
  void OnEnabled() override;
  void OnDisabled() override { StopAllRoutines(); }

 private:
  Routine IECountDown();
  Routine Fly(std::vector<Ref<SceneObject>> places, std::function<void()> then);

  std::vector<Ref<PlayerItemView>> listPlayerOnline;
  Ref<TextOrv> timerTxt;
  Ref<CanvasGroup> rest;  // all but the cards
  Ref<LineLayout> column;
};
