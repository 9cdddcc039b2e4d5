// What home is drawn with when it is looked at alone.

#include "actions/home_questions.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "home/shell/merge_scene_ui_3.h"
#include "navigation/messages/sample_texts.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"

// Writes made-up values into the player's profile and lets the MergeSceneUI_3 on the same object
// draw a tab from them. The samples of the HOME tab go through Open; the rankings and the profile
// page show the profile as it stands, or as PlayAll has filled it.
class HomeSamples : public Component {
 public:
  void ShowSample() { Open(4, 1250, 80); }
  void ShowSampleNew() { Open(1, 0, 0); }  // a player who has played nothing yet
  void ShowSampleLong() { Open(118, 4815162, 1234567, SampleTexts::kLongTitle); }
  void ShowKids() {
    // Set before Open, so that home is already drawn for a child; KidMode is told when the tab has
    // been set.
    PlayAsChildForSample();
    Open(4, 1250, 80);
    whoPlays().Tell(AnotherPlays::KidMode);
  }
  void ShowRankings() {
    // IsTabThere asks hasBoards about this tab, so the answer is replaced before the tab is set.
    AskedByHome().hasBoards.Anew() = [] { return true; };
    Home().OnSet(MergeSceneType::LEADERBOARD);
  }
  // Somebody who knows the game; `ShowMe` is the page before that.
  void ShowMePlayed() { StartRoutine(PlayAll()); }
  void ShowMe() { GoTo(MergeSceneType::PROFILE); }

 private:
  Routine PlayAll() {
    const auto areSongsThere = [] { return bool(ConfigManager::Instance()->configSongData()); };
    // The table of songs may not be loaded yet, and the loop below reads it without a test.
    co_await Until(areSongsThere);
    PlayerDataModel& player = Profile();
    const auto songs = ConfigManager::Instance()->configSongData();
    for (const SongRow& song : songs->records) {
      player.AddSongPlayed(song->id, song->qrdID);
      // The remainder varies the songs: ids 6, 7 and 8 give 0, 1 and 2.
      player.UpdateSongDataScore(song->id, int(song->id) % 3, 3, 61234, false, song->qrdID);
    }
    ShowMe();
  }
  MergeSceneUI_3& Home() { return *object().Get<MergeSceneUI_3>(); }
  void Open(int level, int coins, int diamonds, const char* name = "Clara") {
    // The order matters: the bus is set up before anything is announced, and the profile is filled
    // before home is set and UserDataChanged goes out, so whoever listens reads the new values.
    MessageBus::Instance()->Initialize();
    PlayerDataModel& player = Profile();
    player.levelNew = level;
    // Level 1 stands for a newcomer, who has no experience, name or country; a name passed in is
    // then ignored.
    player.xp = level > 1 ? 32 : 0;
    player.username = level > 1 ? name : "";
    player.country = level > 1 ? "vn" : "";
    player.SetCoin(coins);
    player.SetRuby(diamonds);
    Orvane::SongManager::SongManager::LoadMainSongList();
    Home().OnSet(MergeSceneType::HOME);
    MessageBus::Announce(Message(MessageBusType::UserDataChanged));
  }
  void GoTo(MergeSceneType tab) { Home().Navigate({.mergeScene = tab}); }
};

DESCRIBE(HomeSamples) {
  method("ShowSample", &HomeSamples::ShowSample);
  method("ShowSampleNew", &HomeSamples::ShowSampleNew);
  method("ShowSampleLong", &HomeSamples::ShowSampleLong);
  method("ShowKids", &HomeSamples::ShowKids);
  method("ShowRankings", &HomeSamples::ShowRankings);
  method("ShowMePlayed", &HomeSamples::ShowMePlayed);
  method("ShowMe", &HomeSamples::ShowMe);
}
