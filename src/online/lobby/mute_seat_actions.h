#pragma once

#include "online/net/client_handler.h"
#include "ui/text/text_orv.h"

// What can be done about the player on a seat. It opens at the seat, and a press elsewhere closes it.
class InfoDropBoxController : public Mutiplayer::ClientHandler {
 public:
  Ref<SceneObject> btnKick, btnMute, btnReport;
  Ref<TextOrv> textMute;
  Event<> muteChanged;

  // Who sits there now, or nobody.
  void SetPlayer(std::shared_ptr<Mutiplayer::ServerPlayerView> player);
  void ShowInfoDropBox();
  void ButtonCallBack() { object().SetActive(false); }

  void Kick();
  void Info();
  void ClickMuteUnMuteBtn();
  void Report();

  void OnFrame() override;

  void ShowSample();

 private:
  void SetMaster(bool isHost);
  void ChangeNameTextMute();
  std::string IdToReport() const;

  std::shared_ptr<Mutiplayer::ServerPlayerView> player_;
};
