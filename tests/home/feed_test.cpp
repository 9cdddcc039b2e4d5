// The home's feed: which rows it has, and the ways to a song in it.

#include "home/feed/ugui_home.h"

#include <gtest/gtest.h>

#include "../catalogue/small_songs.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "discovery/tab/back_to_top_controller.h"
#include "engine/app/test_app.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "playerdata/who_plays.h"
#include "session/song_location.h"
#include "session/song_of_the_day.h"

namespace {

// Gives each test an app, a message bus made ready and no discovery of new songs. The app is a
// member, so it exists before the constructor's body runs.
struct Feed : testing::Test {
  Feed() {
    MessageBus::Instance()->Initialize();
    Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->NewSongsDiscovery.Read(
        Json::Object({{"_defaultIsEnabledValue", false}}));
  }
  // Songs from 1 on, each with its content id "song N"; even ones are dances.
  static void GiveSongs(int count) {
    std::vector<SongCells> songs;
    for (int id = 1; id <= count; ++id) {
      // Column 0 is the song's number, 32 its genre and 40 its content id. Song 30 is therefore a
      // dance, and navigation finds it as "song30".
      songs.push_back({{0, std::to_string(id)},
                       {1, "Song"},
                       {3, "-3"},
                       {32, id % 2 ? "Classical" : "Dance"},
                       {40, "song" + std::to_string(id)}});
    }
    ConfigManager::Instance()->SetConfigSongData(Songs(songs));
  }
  static std::string Rows(const std::string& filter) {
    std::string text;
    // Writes the rows as one line: a song by its number, a row of another kind as "banner" and a
    // null row as "none".
    for (const auto& row : MakeFeedRows(filter)) {
      const auto* const song = dynamic_cast<const ConfigSongDataItem*>(row.get());
      text += (text.empty() ? "" : " ") + (song ? std::to_string(song->id) : row ? "banner" : "none");
    }
    return text;
  }
  // Each feed gets a canvas of its own. The reference holds until the feed's object is destroyed.
  static UGUI_Home& Make() {
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    SceneObject& feed = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Home"), &canvas);
    feed.SetActive(true);
    return *feed.Get<UGUI_Home>();
  }
  static std::string Filter(UGUI_Home& feed, const char* key) {
    // The rows are counted straight after the click, without a frame between, so the filter has to
    // work within the call.
    feed.scrollViewTab->OnClickFilterItemNameManual(key);
    return std::to_string(feed.rows().size());
  }

  TestApp app;
};

}  // namespace

TEST_F(Feed, HasTodaysSongOnceAndInItsPlace) {
  GiveSongs(12);
  EXPECT_EQ(Rows("All"), "1 2 3 4 5 6 7 8 9 10 11 12");
  const auto today = SongOfTheDay::Instance();
  // The song is taken from its own place first and then put in at a position counted from 0: song
  // 1 at 2 gives "2 3 1 4". Position 12 lies beyond the 11 songs left, so song 4 isn't shown at
  // all. Under Dance the song of the day is missing altogether, even when it is a dance.
  for (const auto& [song, place, all, dance] :
       {std::tuple(10, 2, "1 2 10 3 4 5 6 7 8 9 11 12", "2 4 6 8 12"),
        std::tuple(1, 2, "2 3 1 4 5 6 7 8 9 10 11 12", "2 4 6 8 10 12"),
        std::tuple(4, 12, "1 2 3 5 6 7 8 9 10 11 12", "2 6 8 10 12")}) {
    today->songOfTheDayID = {song, ""};
    today->sotdPosition = place;
    EXPECT_EQ(Rows("All"), all);
    EXPECT_EQ(Rows("Dance"), dance);
  }
}

TEST_F(Feed, LeadsToASongAndAnswersOnce) {
  GiveSongs(40);
  // Early means that Navigate is called before the new feed has had a single frame, so the way has
  // to wait until the list is ready.
  for (const bool isEarly : {true, false}) {
    // Forgets the filter of the pass before, which ended on Dance.
    songLocation() = {};
    UGUI_Home& feed = Make();
    if (!isEarly) app.run(1);
    std::string said;
    const auto go = [&](std::vector<std::string> paths) {
      // Gathers every answer within a second, so a second one would show up as "yes yes " or "yes
      // no ".
      said.clear();
      feed.Navigate({.paths = std::move(paths),
                     .onSuccess = [&] { said += "yes "; },
                     .onFail = [&] { said += "no "; }});
      app.run(1);
      return said;
    };
    EXPECT_EQ(go({"SONG_LIST", "song30"}), "yes ");
    // Song 30 is row 29, counted from 0. The row is used in the next check, so the test stops if
    // it isn't shown.
    ASSERT_TRUE(feed.mLoopListView->ShownItem(29));
    // The row's top lies at the scroll offset, which means that the song has come to the top of
    // the view.
    EXPECT_NEAR(RectOf(*feed.mLoopListView->ShownItem(29)).position.y, -feed.mLoopListView->View().Offset().y,
                1);
    EXPECT_EQ(go({"ALBUM", "song30"}), "no ");
    Filter(feed, "Dance");
    EXPECT_EQ(go({"SONG_LIST", "song31"}), "no ") << "the filter hides it";
    DestroyNow(feed.object());
  }
}

TEST_F(Feed, KeepsItsFilterAndPlaceForTheNextTime) {
  GiveSongs(60);
  UGUI_Home& feed = Make();
  app.run(1);
  EXPECT_EQ(Filter(feed, "Dance"), "30");
  // Row 12 and 40 further, a place that a plain return to the top or to a row wouldn't give.
  feed.mLoopListView->MoveTo(12, 40);
  app.step(2);
  EXPECT_EQ(Filter(feed, "Dance"), "30");
  const float offset = feed.mLoopListView->View().Offset().y;
  EXPECT_GT(offset, 500) << "the same filter again changes nothing";
  Destroy(feed.object());
  app.step(2);
  UGUI_Home& next = Make();
  app.run(1);
  EXPECT_EQ(next.rows().size(), 30u);
  EXPECT_NEAR(next.mLoopListView->View().Offset().y, offset, 1);
  // Unlike the same filter chosen twice, a different one sends the list back to its top.
  EXPECT_EQ(Filter(next, "All"), "60");
  EXPECT_EQ(next.mLoopListView->View().Offset().y, 0);
}

TEST_F(Feed, ShowsAllSongsWhenNewOnesHaveNotItsTab) {
  GiveSongs(20);
  UGUI_Home& feed = Make();
  app.run(1);
  EXPECT_EQ(Filter(feed, "Dance"), "10");
  // The only song left is classical, so the chosen Dance tab no longer exists. Telling who plays
  // makes the feed look at its songs again, and it falls back to All.
  ConfigManager::Instance()->SetConfigSongData(
      Songs({{{0, "1"}, {1, "Song"}, {3, "-3"}, {32, "Classical"}}}));
  whoPlays().Tell(AnotherPlays::KidMode);
  app.step();
  EXPECT_EQ(feed.rows().size(), 1u);
  EXPECT_EQ(songLocation().selectedSongTab, "All");
}

TEST_F(Feed, BeginsAtTheTopForWhoeverPlaysNext) {
  GiveSongs(60);
  UGUI_Home& feed = Make();
  app.run(1);
  feed.mLoopListView->MoveTo(30);
  // Here the feed is alive and hears of the change itself.
  whoPlays().Tell(AnotherPlays::KidMode);
  app.step(2);
  EXPECT_EQ(feed.mLoopListView->View().Offset().y, 0);
  feed.mLoopListView->MoveTo(30);
  Destroy(feed.object());
  app.step(2);
  // Now there is no feed to hear it. The place kept from the destroyed one must still be dropped,
  // or the next player would begin at row 30.
  whoPlays().Tell(AnotherPlays::Player);
  const UGUI_Home& next = Make();
  app.run(1);
  EXPECT_EQ(next.mLoopListView->View().Offset().y, 0);
}

// Without a network there is no song of the day, and no news of it.
TEST_F(Feed, StaysWhereItIsWhenTheWindowComesBack) {
  // Set before the feed is made, so it finds no network from the start.
  SetReachability(Reachability::None);
  GiveSongs(60);
  UGUI_Home& feed = Make();
  app.run(1);
  feed.mLoopListView->MoveTo(30);
  const float offset = feed.mLoopListView->View().Offset().y;
  SetPaused(true);
  SetPaused(false);
  app.run(1);
  EXPECT_EQ(feed.mLoopListView->View().Offset().y, offset);
}

TEST_F(Feed, GoesBackToItsTopAgainAfterItWasHiddenOnTheWay) {
  GiveSongs(60);
  UGUI_Home& feed = Make();
  app.run(1);
  // Hidden first, then not: being hidden stops the ride to the top for good, and the second pass
  // shows that a new one still gets there.
  for (const bool isHidden : {true, false}) {
    feed.mLoopListView->MoveTo(30);
    feed.object().Get<Orvane::BackToTopController>()->OnBackToTop();
    // Long enough for the ride to have begun, but not to have ended.
    app.run(0.1);
    if (isHidden) feed.object().SetActive(false), feed.object().SetActive(true);
    app.run(1);
    EXPECT_EQ(feed.mLoopListView->View().Offset().y == 0, !isHidden);
  }
}

TEST_F(Feed, HasTheSeasonsBanner) {
  GiveSongs(12);
  // Read before the feed is made, so that its first rows already have the banner.
  Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SeasonalUIConfig.Read(Json::Parse(R"({
      "_preferDefaultValue": true, "_defaultIsEnabledValue": true,
      "_defaultConfigValue": {"SeasonalBannerConfig": {"EnableBanner": true, "Position": 1, "AlbumID": "7"}}})")
                                                                                         .value);
  UGUI_Home& feed = Make();
  app.run(1);
  struct Heard : Tracked {
    // Subscribes as it is made and keeps the last part of the path that the banner sends, which is
    // the album.
    Heard() { MessageBus::Subscribe(MessageBusType::OnClickSongsBanner, this, &Heard::Take); }
    void Take(Message& message) { album = message.data.Or(NavigateData()).paths.back(); }
    std::string album;
  } heard;
  // Position 1 counts from 0, so the banner is the second row.
  const SceneObject* const banner = feed.mLoopListView->ShownItem(1);
  ASSERT_TRUE(banner);
  banner->Get<Button>()->Click();
  app.step();
  EXPECT_EQ(heard.album, "7");
}
