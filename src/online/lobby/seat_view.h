#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "online/net/battle_records.h"
#include "ui/text/text_orv.h"

class ChatInPlayerItem;
class InfoDropBoxController;
class PlayerPortrait;

// A seat of the lobby: an empty chair in the dark, or a player in the light of the lamp above.
class MutilItemView : public Component {
 public:
  using Player = std::shared_ptr<Mutiplayer::ServerPlayerView>;

  Ref<TextOrv> lbName, rank, lbWin, lbLose, lbElo;
  Ref<PlayerPortrait> portrait;
  Ref<SceneObject> groupPlayer, loadingObj;  // of a player, and of an empty seat
  Ref<SceneObject> hostObj, iconMute;
  Ref<CanvasGroup> light;
  Ref<Button> press;
  Ref<ChatInPlayerItem> itemChat;
  Ref<InfoDropBoxController> dropBox;  // what can be done about the player
  Player itemPlayer;                   // or none

  const std::string& M_idPlayer() const;  // "" for an empty seat

  // `index` counts from 0.
  void RefeshUI(const std::string& ownSid, Player player, bool isCustomRoom, int index);
  void ShowChat(const std::string& text);
  void OnPressed();
  void CheckShowMuteIcon();
  void Glow(float seconds);  // of an empty seat: somebody looks for company
  void Shine();              // the light is full, whoever sits there

  void OnCreated() override;
  void OnDisabled() override { isKnown_ = false; }

  void ShowSample();

 private:
  void ShowPlayer(bool isMe, bool isCustomRoom, int index);
  void Light(float to);
  void ComeToFront();

  bool isKnown_ = false;  // whether somebody sits here: who comes then is heard
  float lit_ = 0;
};
