// Each door to a song with each lock: what begins, and what a closed song leads to.

#include "actions/action_system.h"
#include "ads/ad_helper.h"
#include "audio/play_song_preview_manager.h"
#include "discovery/tab/song_discovery_scrollview.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "results/screen/result_scene_controller.h"
#include "results/suggestions/result_suggest_song.h"
#include "rewards/song_pack_reward.h"
#include "session/run_result.h"
#include "session/song_of_the_day.h"
#include "shop/shop_popup.h"
#include "ui/toast_message.h"

namespace {

// A player of level 1 who has nothing.
struct Doors : HomeRun {
  // Adding the negative of what the player owns brings coins and rubies to zero, so no lock below
  // can open by a purchase. The canvas holds the cards that tests make by hand.
  Doors() {
    SongOfTheDay::Instance()->songOfTheDayID.reset();
    PlayerDataService& player = *PlayerDataService::Instance();
    player.SetIsTutorialDone(true);
    player.AddCoin(-player.GetCoin());
    player.AddRuby(-player.GetRuby());
    canvas_ = SceneObject::Make("Canvas").Add<Canvas>().object();
    CloseAll();
  }
  // The beginning of a name is enough, and the first match wins. The result is used unchecked, so
  // the song must exist.
  static SongRow Song(const std::string& name) {
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    return *std::ranges::find_if(songs,
                                 [&](const SongRow& song) { return song->songName.starts_with(name); });
  }
  template <class T>
  T& Make(const char* name) {
    SceneObject& made = Instantiate(*LoadResource<Template>(name), canvas_.Get());
    made.SetActive(true);
    return *made.Get<T>();
  }
  void CloseAll() {
    while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), app.run(0.5);
  }
  // The label keeps its last text, so this tells what was said last and not whether it is still on
  // view.
  static std::string Toast() {
    const auto toast = Orvane::Playlist::UI::ToastMessage::Instance();
    return toast->object().FindBelow("Label")->Get<Label>()->Text();
  }
  // What comes of it.
  std::string Through(const std::function<void()>& door) {
    // A shop left open by the door before would otherwise be taken for this door's answer.
    CloseAll();
    const std::string before = Toast();
    // A start writes its origin here, so any other word than this marker after the door shows that
    // a song has begun. The reference keeps looking at the session's own text.
    std::string& begun = GlobalService::Instance()->songPlayFrom = "nobody";
    door();
    app.step(2);
    if (begun != "nobody") {
      app.runUntil([] { return IsShown("GamePlay"); });
      // Back to home once the game has opened, so that the next door is tried from the same place.
      Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
      app.runUntil([] { return IsShown("MergeSceneUI_3"); });
      return "begins";
    }
    app.run(1);
    // The shop is asked before the toast, and its open tab tells which kind of lock was met. A
    // toast counts only if its text has changed, and an empty answer means that nothing happened.
    if (const ShopPopup* const shop = ShopPopup::Instance())
      return shop->CurTabShopType() == TabShopType::Packages ? "albums" : "songs for sale";
    return Toast() == before ? "" : Toast();
  }

 private:
  Ref<SceneObject> canvas_;
};

}  // namespace

TEST(WaysIntoASong, LeadPlayersToWhatOpensIt) {
  Doors run;
  // One song for each kind of lock, with the answer both cards must give. A video and a link are
  // expected to begin all four, whatever the lock.
  const struct {
    const char *song, *answer;
  } kLocks[] = {{"Ode to Joy", "begins"},
                {"Moonlight Sonata", "Opens at level 45"},
                {"Habanera", "songs for sale"},
                {"Flight of the Bumblebee", "albums"}};
  for (const auto& [name, answer] : kLocks) {
    const SongRow song = run.Song(name);
    EXPECT_EQ(run.Through([&] {
      SongCardUGUI& card = run.Make<SongCardUGUI>("kit/SongCard");
      card.SetModel(song);
      card.OnSongPlay();
    }),
              answer)
        << name << ", a card";
    // The big card may just have shown the same words. Emptying the toast lets Through notice them
    // when the small card repeats them.
    Orvane::Playlist::UI::ToastMessage::ShowText("", 0);
    EXPECT_EQ(run.Through([&] {
      SongDiscoveryItem& card = run.Make<SongDiscoveryItem>("templates/discovery/SongItem");
      card.SetData(song, {}, {});
      EXPECT_EQ(card.imgLockTag->IsActive(), !checkSongUnlock(*song));
      card.OnSongClicked();
    }),
              answer)
        << name << ", a small card";
    EXPECT_EQ(run.Through([&] {
      SongDiscoveryItem& card = run.Make<SongDiscoveryItem>("templates/discovery/SongItem");
      card.SetData(song, {}, {});
      // No video runs here: the song that was to be unlocked is noted by hand, and then the
      // message that follows a watched video is sent.
      AdHelper::Instance()->songIdToUnlock = {song->id, ""};
      MessageBus::Announce(Message(MessageBusType::UnlockSongWithVideo, song->id));
    }),
              "begins")
        << name << ", a video";
    EXPECT_EQ(run.Through([&] {
      Orvane::ActionSystem::ActionSystem::ExecuteAction(R"({"type": "PlaySong", "param": {"songID": ")" +
                                                        song->IdToString() + "\"}}");
    }),
              "begins")
        << name << ", a link";
  }
  Orvane::Playlist::UI::ToastMessage::ShowText("", 0);
  EXPECT_EQ(run.Through([&] {
    SongCardUGUI& card = run.Make<SongCardUGUI>("kit/SongCard");
    card.SetModel(run.Song("Moonlight Sonata"));
    // Every button in the group is clicked behind a single door, so none of them may start the
    // closed song or lead elsewhere.
    for (Button* const lock : card.groupButtons->GetAllInChildren<Button>()) lock->Click();
  }),
            "Opens at level 45");
  // Songs begun by a video or a link are not booked as bought.
  EXPECT_EQ(Profile().song_buy.size(), 0u);
}

// It shows copies of closed songs, which can be heard before they are won.
TEST(WaysIntoASong, DoNotBeginAtAnOffer) {
  Doors run;
  auto result = std::make_shared<RunResult>();
  result->song = run.Song("Ode to Joy");
  GlobalService::Instance()->SetCurrentSongPlay(result->song);
  // The run is booked before the result screen opens, so that the screen has a result to show.
  BookLastRun(result);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("ResultUI"); }));
  run.app.run(4);
  // Popups that came up over the result by themselves are cleared away, so the one opened below is
  // on top when its card is looked up.
  run.CloseAll();
  const ResultSuggestSong& below = *FindOfType<ResultSuggestSong>();
  // Noted before the offer opens. Playing or previewing a copy in the offer must change neither
  // this suggestion nor the lit song once the offer is gone.
  const SongRow next = below.NextSong();
  SV_Root::Instance()->LoadPopup("RewardSongPackPopup", RewardSongPackPopupData{.from = "result"});
  run.app.run(1);
  SongCardUGUI& card = *SV_Root::Instance()->top()->object().GetInChildren<SongCardUGUI>();
  // Kept apart from the card, because the song is asked about again after the popup has closed.
  const SongRow offered = card.Model();
  EXPECT_FALSE(checkSongUnlock(*offered));
  card.OnSongPlay();
  card.OnBtnPreviewPlay();
  run.CloseAll();
  EXPECT_TRUE(HomeRun::IsShown("ResultUI"));
  EXPECT_EQ(below.NextSong(), next);
  EXPECT_EQ(PlaySongPreviewManager::CurrentHighlightSong(), next);

  // Claiming the pack is what opens the offered song; the taps on its copy did not.
  PlayerDataService::Instance()->OnClaimSongPackReward();
  EXPECT_TRUE(checkSongUnlock(*offered));
}

TEST(WaysIntoASong, DoNotEndAtNextWhenTheSongIsClosed) {
  Doors run;
  auto result = std::make_shared<RunResult>();
  result->song = run.Song("Ode to Joy");
  GlobalService::Instance()->SetCurrentSongPlay(result->song);
  for (const SongRow& song : ConfigManager::Instance()->configSongData()->records) {
    // Every other song gets a record as already played, which leaves the Moonlight one as the only
    // new song to suggest.
    if (!song->songName.starts_with("Moonlight"))
      Profile().SetSongData(song->IdToString(),
                            std::make_shared<PlayerSongModel>(song->id, 0, 1, 9, 9, false, song->qrdID));
  }
  BookLastRun(result);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("ResultUI"); }));
  run.app.run(4);
  run.CloseAll();
  ResultSuggestSong& below = *FindOfType<ResultSuggestSong>();
  ASSERT_TRUE(below.GetSongById(run.Song("Moonlight")->id)) << "the only new one";
  // The closed song may be among the suggestions, but the one chosen as next has to be open.
  EXPECT_TRUE(checkSongUnlock(*below.NextSong())) << below.NextSong()->songName;
  // The closed song is lit by hand, as if the player had picked it. Next must then say why it
  // can't begin and stay on the result, while an open song in its place leads into the game.
  below.HighlightedSongCardModel = run.Song("Moonlight Sonata");
  run.app.tap("Next");
  run.app.run(0.5);
  EXPECT_EQ(run.Toast(), "Opens at level 45");
  EXPECT_TRUE(HomeRun::IsShown("ResultUI"));
  below.HighlightedSongCardModel = run.Song("Greensleeves");
  run.app.tap("Next");
  EXPECT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("GamePlay"); }));
}

TEST(WaysIntoASong, LetNoOtherSongOvertake) {
  Doors run;
  const SongRow chosen = run.Song("Ode to Joy");
  const auto another = [&] {
    // Habanera is closed to this player, so the request brings a right of its own; otherwise the
    // lock could be what refuses it, rather than the song already on its way.
    return StartPlay(
        {.song = run.Song("Habanera"), .themes = "CHINA_01", .from = "late", .right = PlayRight::Makers});
  };
  ASSERT_TRUE(StartPlay({.song = chosen, .themes = "JAPAN_01", .from = "first"}));
  bool hasOvertaken = false;
  // Another start is tried at each check until the game is shown. If one succeeds, the flag stays
  // true and ends the wait at once, and the check below fails.
  ASSERT_TRUE(run.app.runUntil([&] { return run.IsShown("GamePlay") || (hasOvertaken |= another()); }));
  EXPECT_FALSE(hasOvertaken);
  GlobalService& session = *GlobalService::Instance();
  EXPECT_EQ(session.CurrentSongPlay(), chosen);
  // A refused start must leave no trace: theme and origin are still those of the first request.
  EXPECT_EQ(session.actionPhaseThemes + " " + session.songPlayFrom, "JAPAN_01 first");
}
