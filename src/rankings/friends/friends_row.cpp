#include "base/bus/message_bus.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/who_plays.h"
#include "rankings/songs/level_ranking_service.h"

// The way to the board by crowns, with the player's friends; there for who has an account.
class FriendsRow : public Component {
 public:
  Ref<SceneObject> row;

  void OnCreated() override {
    whoPlays().onAnother.Add(this, [this](AnotherPlays) { Show(); });
  }
  void OnEnabled() override {
    MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this, &FriendsRow::OnNews);
    Show();
  }
  void OnClick() { SV_Root::Instance()->LoadScreen("LeaderboardPopup"); }

 private:
  void OnNews(Message&) { Show(); }
  void Show() { row->SetActive(LevelRankingService::IsOpen() && LevelRankingService::HasAccount()); }
};

DESCRIBE(FriendsRow) {
  field("row", &FriendsRow::row).Required();
  method("OnClick", &FriendsRow::OnClick);
}
