/*
 * Shows a ranking board in a sheet: with a song it brings up that song's panel, without one the
 * panel by crowns. Both panels are made by Bring on first use, kept as children of one place, and
 * switched so that one is visible at a time. While the sheet is enabled it takes over requests to
 * share a picture and follows the outcome of the friend sync to show or hide the reload button.
 * Two smaller controllers at the end offer the boards in SSController frames.
 */
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "engine/scene/scenes.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_controller.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/share/share_picture.h"
#include "rankings/songs/global_leader_board_ui.h"
#include "rankings/songs/song_level_ranking.h"

// A sheet with the board of the song that it is opened with, else with the one by crowns. What is shared from
// there is shown on it.
class LeaderboardPopup : public SVView {
 public:
  Ref<SceneObject> board;  // its place
  Ref<SharePicture> ShareCanvas;
  Ref<SceneObject> reloadFriendBtn, loadingBg;

  void OnSet(const Any& opened) override;
  void OnEnabled() override;
  void OnClose() override;
  void OnKeyBack() override;
  void OnDisabled() override;
  void RetryFriendList();

  void ShowSample() { ShowSampleOf<SongLevelRanking>("ShowSample"); }
  void ShowSampleLong() { ShowSampleOf<SongLevelRanking>("ShowSampleLong"); }
  void ShowSampleEmpty() { ShowSampleOf<SongLevelRanking>("ShowSampleEmpty"); }
  void ShowSampleFailed() { ShowSampleOf<SongLevelRanking>("ShowSampleFailed"); }
  void ShowSampleFriends() { ShowSampleOf<SongLevelRanking>("ShowSampleFriends"); }
  void ShowSampleCrowns() { ShowSampleOf<GlobalLeaderBoard_UI>("ShowSample"); }
  void ShowSampleCrownsLong() { ShowSampleOf<GlobalLeaderBoard_UI>("ShowSampleLong"); }
  void ShowSampleCrownsEmpty() { ShowSampleOf<GlobalLeaderBoard_UI>("ShowSampleEmpty"); }

 private:
  template <class Panel>
  Panel& Bring();
  template <class Panel>
  void ShowSampleOf(const char* sample) {
    // Bring comes first because the panel must exist and be active before the sample is sent to
    // it.
    Bring<Panel>().object().Broadcast(sample);
  }
  void Reload();
  void ShowReload(Message&) { ShowReloadButton(); }
  // The service sets its flag before it announces success or failure, so reading it when the
  // message comes gives the new state. A sync from stored friends leaves the flag as it was.
  void ShowReloadButton() { reloadFriendBtn->SetActive(LevelRankingService::Instance()->dataNotMatch()); }
  void CallUserProfileShareFacebook(Message& message);

  // Both stay null until Bring makes them, which is why Reload checks before it uses one.
  Ref<SongLevelRanking> SongDataCtrl_;
  Ref<GlobalLeaderBoard_UI> GlobalDataCtrl_;
  // Empty means that nothing is saved, so there is nothing to put back.
  std::optional<bool> wasProfileOpen_;  // the profile may lie below
};

DESCRIBE(LeaderboardPopup) {
  using Popup = LeaderboardPopup;
  base<SVView>();
  field("board", &Popup::board).Required();
  field("ShareCanvas", &Popup::ShareCanvas).Required();
  field("reloadFriendBtn", &Popup::reloadFriendBtn).Required();
  field("loadingBg", &Popup::loadingBg).Required();
  method("OnClose", &Popup::OnClose);
  method("RetryFriendList", &Popup::RetryFriendList);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleFailed", &Popup::ShowSampleFailed);
  method("ShowSampleFriends", &Popup::ShowSampleFriends);
  method("ShowSampleCrowns", &Popup::ShowSampleCrowns);
  method("ShowSampleCrownsLong", &Popup::ShowSampleCrownsLong);
  method("ShowSampleCrownsEmpty", &Popup::ShowSampleCrownsEmpty);
}

template <class Panel>
Panel& LeaderboardPopup::Bring() {
  constexpr bool isSong = std::same_as<Panel, SongLevelRanking>;
  const char* const name =
      isSong ? "templates/Scene/UGUI/UGUI_SongLeaderBoard" : "templates/Scene/UGUI/UGUI_GlobalLeaderBoard";
  // The two fields differ in type, so the choice has to be made at compile time. The reference
  // lets the new panel be stored in the right field.
  Ref<Panel>& panel = [this]() -> Ref<Panel>& {
    if constexpr (isSong) return SongDataCtrl_;
    else return GlobalDataCtrl_;
  }();
  // This also switches off the wanted panel if it is there already; it is switched on again below.
  for (const Ref<SceneObject>& other : board->children()) other->SetActive(false);
  if (!panel) panel = Instantiate(*LoadResource<Template>(name), board.Get()).Get<Panel>();
  panel->object().SetActive(true);
  return *panel;
}

void LeaderboardPopup::OnEnabled() {
  SVView::OnEnabled();
  bool& isProfileOpen = ConfigManager::Instance()->IsOpenUserProfile;
  // Saved only once until OnDisabled. A second OnEnabled in between would otherwise save the true
  // that is set on the next line, and the old value would be lost.
  if (!wasProfileOpen_) wasProfileOpen_ = isProfileOpen;
  isProfileOpen = true;  // what is shared comes here
  MessageBus::Hear(MessageBusType::CallUserProfileShareFacebook, this,
                   &LeaderboardPopup::CallUserProfileShareFacebook);
  // Success and failure lead to the same handler, as it asks the service for the state and not the
  // message.
  for (const MessageBusType news :
       {MessageBusType::FinishSyncLevelRanking, MessageBusType::FailSyncLevelRanking})
    MessageBus::Hear(news, this, &LeaderboardPopup::ShowReload);
}
void LeaderboardPopup::OnDisabled() {
  // The exchange empties the saved value while it is put back, so the next OnEnabled saves anew.
  if (const auto tables = ConfigManager::Instance(); tables && wasProfileOpen_)
    tables->IsOpenUserProfile = *std::exchange(wasProfileOpen_, std::nullopt);
}

void LeaderboardPopup::OnSet(const Any& opened) {
  loadingBg->SetActive(false);
  ShareCanvas->object().SetActive(false);
  ShowReloadButton();
  // Anything that isn't a song row becomes an empty row, and that leads to the board by crowns.
  const SongRow song = opened.Or(SongRow());
  if (song) return Bring<SongLevelRanking>().OnSet(song);
  Bring<GlobalLeaderBoard_UI>();
}

void LeaderboardPopup::OnKeyBack() {
  // The first press only closes the shared picture, and the next one closes the sheet.
  if (ShareCanvas->object().IsActive()) return ShareCanvas->Close();
  OnClose();
}
void LeaderboardPopup::OnClose() {
  SVView::OnClose();
  MessageBus::Announce(Message(MessageBusType::OnShowMergeSceneUI));
}

void LeaderboardPopup::CallUserProfileShareFacebook(Message& message) {
  ShareCanvas->Show(message.data.Or(IResultShareRequest()));
}

void LeaderboardPopup::RetryFriendList() {
  MessageBoxDataModel question(
      Localization::Get("ReloadFriendsText"), Localization::Get("264"),
      [self = Ref(this)] {
        if (self) self->Reload();
      },
      Localization::Get("265"), {}, Localization::Get("325"));
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, question);
}

void LeaderboardPopup::Reload() {
  // Switched on before the call because the service can answer at once, with false, if it has not
  // begun. In the other order the cover would stay.
  loadingBg->SetActive(true);
  LevelRankingService::Instance()->RetryInitFriendData([self = Ref(this)](bool isThere) {
    if (!self) return;
    self->loadingBg->SetActive(false);
    if (!isThere) return;
    // Reached only after success. A panel by crowns that is hidden or was never made is left
    // alone.
    if (self->GlobalDataCtrl_ && self->GlobalDataCtrl_->object().IsActive())
      self->GlobalDataCtrl_->ReloadFriendBoard();
  });
}

// ---- The same in the older frames

class LevelRankingPopUp : public SSController {
 public:
  Ref<SongLevelRanking> controller;
  void OnSet(const Any& data) override {
    // Without a song the controller is not touched.
    if (const SongRow song = data.Or(SongRow())) controller->OnSet(song);
  }
  void OnKeyBack() override { Cantrels::SceneManager::Instance()->CloseScene(); }
};
DESCRIBE(LevelRankingPopUp) {
  base<SSController>();
  field("controller", &LevelRankingPopUp::controller).Required();
  method("OnKeyBack", &LevelRankingPopUp::OnKeyBack);
}

// Its name differs from LeaderboardPopup above by one capital letter only, so take care which one
// is meant. This one has its board in place from the start and merely switches it on.
class LeaderBoardPopup : public SSController {
 public:
  Ref<SceneObject> leaderBoard;
  void OnShow() override {
    SSController::OnShow();
    leaderBoard->SetActive(true);
  }
  void OnKeyBack() override { OnClose(); }
  void ShowSample() {
    leaderBoard->SetActive(true);
    leaderBoard->Broadcast("ShowSample");
  }
};
DESCRIBE(LeaderBoardPopup) {
  base<SSController>();
  field("leaderBoard", &LeaderBoardPopup::leaderBoard).Required();
  method("OnKeyBack", &LeaderBoardPopup::OnKeyBack);
  method("ShowSample", &LeaderBoardPopup::ShowSample);
}
