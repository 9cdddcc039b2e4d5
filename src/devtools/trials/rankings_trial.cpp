// The scene "Rankings": signs in as one of the arena's players, and opens each board that no player's way
// leads to.

#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/cloud_account.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/sign_in.h"
#include "ui/text/text_orv.h"

// The methods open the boards, the newer ones through SV_Root or the scene manager and the older
// ones through SSSceneManager. None of them reports back; OnFrame asks the ranking service who is
// signed in and shows the answer.
class RankingsTrial : public Component {
 public:
  Ref<TextOrv> who;

  // The leading colons are needed: inside the class the plain name finds this method, which takes
  // no argument, and not the free function.
  void SignIn() { ::SignIn("profile"); }
  void SignOut() {
    // Nothing has to be done when it is finished, as OnFrame notices the missing account by
    // itself.
    CloudAccount::Instance()->SignOut([] {});
  }
  // The same popup serves songs and crowns: with a song as its data it is opened for that song,
  // without any for the crowns.
  void OpenSong() { SV_Root::Instance()->LoadScreen("LeaderboardPopup", FirstSong()); }
  void OpenCrowns() { SV_Root::Instance()->LoadScreen("LeaderboardPopup"); }
  void OpenChallenge() {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::DailyLeaderBoard, std::string("skilled"));
  }
  void OpenOlderSong() { SSSceneManager::Instance()->Screen("LevelRanking2", FirstSong()); }
  void OpenOlderCrowns() { SSSceneManager::Instance()->Screen("LeaderBoardAvatar2"); }
  void OpenHome() { Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3); }

  void OnCreated() override;
  void OnFrame() override;

 private:
  static std::shared_ptr<ConfigSongDataItem> FirstSong() {
    // The song table must be loaded and hold at least one song; at(0) throws on an empty one.
    return ConfigManager::Instance()->configSongData()->records.at(0);
  }
  std::string shown_;
};

DESCRIBE(RankingsTrial) {
  field("who", &RankingsTrial::who).Required();
  method("SignIn", &RankingsTrial::SignIn);
  method("SignOut", &RankingsTrial::SignOut);
  method("OpenSong", &RankingsTrial::OpenSong);
  method("OpenCrowns", &RankingsTrial::OpenCrowns);
  method("OpenChallenge", &RankingsTrial::OpenChallenge);
  method("OpenOlderSong", &RankingsTrial::OpenOlderSong);
  method("OpenOlderCrowns", &RankingsTrial::OpenOlderCrowns);
  method("OpenHome", &RankingsTrial::OpenHome);
}

// What the start of the game would have done.
void RankingsTrial::OnCreated() {
  MessageBus::Instance()->Initialize();
  FireBaseConfigManager::Instance()->InitDefaultData();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  Orvane::SongManager::SongManager::LoadMainSongList();
  // Both services begin here because OnFrame asks for the account and the friends from then on.
  // The account goes first, ahead of the rankings that are shown for it.
  CloudAccount::Instance()->Begin();
  LevelRankingService::Instance()->Begin();
}

void RankingsTrial::OnFrame() {
  const LevelRankingService& service = *LevelRankingService::Instance();
  // The name and the friends are read only if there is an account. A player called Ann with three
  // friends gives "Ann, 3 friends".
  const std::string text = LevelRankingService::HasAccount()
                               ? LevelRankingService::OwnName() + ", " +
                                     std::to_string(service.infoAllSong().dicFriend.size()) + " friends"
                               : "Nobody is signed in";
  // Compared with the last text, so the label is not set anew in each frame.
  if (text != shown_) who->SetPlainText(shown_ = text);
}
