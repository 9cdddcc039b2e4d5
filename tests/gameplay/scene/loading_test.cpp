// A song on its way: what the player sees, and what becomes of files that are no good.

#include <gmock/gmock.h>

#include "config/text/localization.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"
#include "engine/net/http_peer.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"
#include "services/device.h"
#include "services/local_sink.h"

namespace {

// A dress that comes when the test says so.
struct SlowCosmetics : PlayCosmetics {
  Ref<PlayCosmetics> plain;
  void StartLoadCosmetic() override {}
  bool IsThemesReady() override { return _themeProgress >= 1; }
  void ApplyThemes() override { plain->ApplyThemes(); }
  TileSet GetTileSet() override { return plain->GetTileSet(); }
  void Report(float progress) {
    _themeProgress = progress;
    OnProgress();
    if (progress >= 1) OnFinish();
  }
};

class SongOnItsWay : public testing::Test {
 protected:
  // A song that only the server has.
  void Choose(SongTypes type = SongTypes::NONE) {
    song_ = run_.Song(0)->Clone();
    song_->id = ++lastId_;  // nothing of it is on the device
    song_->versionNoteData = song_->versionAudioFile = 0;
    song_->urlNoteData = peer_.Url("/song.mid");
    song_->urlAudioFile = peer_.Url("/song.ogg");
    song_->SetTypes_S(type);
    run_.Choose(song_);
    ASSERT_TRUE(run_.app.runUntil([] { return PlayedRun::Scene(); }));
  }
  void Serve() {
    peer_.Answers("/song.mid", {.body = Shipped(".mid")});
    peer_.Answers("/song.ogg", {.body = Shipped(".ogg")});
  }
  static std::string Shipped(const std::string& ending) {
    return *ReadFile(ContentFolder() + "/songs/ode-to-joy" + ending);
  }
  // Until the buttons can be pressed.
  bool WaitForError(double seconds) {
    const auto hasFailed = [] {
      return PlayedRun::Scene()->loading->songLdState == PlayLoading::LoadingState::Error;
    };
    const bool came = run_.app.runUntil(hasFailed, seconds);
    run_.app.step(2);
    return came;
  }

  SongOnItsWay() {
    PlayLoading::OnLoadingInfoUpdated().Add([this](float, const std::string& text, bool isError) {
      if (isError) message_ = text;
    });
  }

  PlayedRun run_;
  HttpPeer peer_;
  std::string message_;  // of the last error
  SongRow song_;
  int lastId_ = 900;
};

TEST_F(SongOnItsWay, RetryPlaysItOnceTheServerIsWell) {
  struct Case {
    const char* name;
    const char* path;
    HttpPeer::Answer answer;
    const char* text;
  };
  const Case cases[] = {{"no notes", "/song.mid", {.status = 404}, "142"},
                        {"garbage", "/song.mid", {.body = "a page to sign in"}, "SongOutOfReach"},
                        {"notes that stall", "/song.mid", {.body = "MThd and more", .stallAfter = 4}, "142"},
                        {"no audio", "/song.ogg", {.body = "a page to sign in"}, "145"}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Serve();
    peer_.Answers(c.path, c.answer);
    Choose();
    ASSERT_TRUE(WaitForError(30));
    EXPECT_THAT(message_, testing::StartsWith(Localization::Get(c.text)));
    Serve();
    ASSERT_TRUE(run_.app.tap("Retry"));
    EXPECT_TRUE(run_.Start());
    run_.Scene()->EndGame("user_quit");
    ASSERT_TRUE(run_.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
    run_.app.run(0.5);
  }
  EXPECT_FALSE(localSink().last("get_midi_fail").params.empty());
  SetReachability(Reachability::None);
  Choose();
  ASSERT_TRUE(WaitForError(5));
  EXPECT_EQ(message_, Localization::Get("140"));
  EXPECT_TRUE(run_.app.tap("Home"));
  EXPECT_TRUE(run_.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  run_.Choose(run_.Song(1));  // comes with the game
  EXPECT_TRUE(run_.app.runUntil(PlayedRun::CanStart));
}

TEST_F(SongOnItsWay, AnAnswerThatComesLateChangesNothingAfterRetry) {
  Serve();
  peer_.Answers("/song.mid", {.body = std::string(60, ' '), .byteEvery = 1});
  Choose();
  ASSERT_TRUE(WaitForError(40));  // the player is told to be patient
  Serve();
  ASSERT_TRUE(run_.app.tap("Retry"));
  ASSERT_TRUE(run_.app.runUntil(PlayedRun::CanStart));
  run_.app.run(30);
  EXPECT_TRUE(run_.Start());
  EXPECT_EQ(run_.Scene()->loading->songLdState, PlayLoading::LoadingState::Loaded);
  EXPECT_EQ(GamePlayCore::Instance()->noteDatas.size(), 115u);
}

TEST_F(SongOnItsWay, ItComesWithoutRetryHoweverLate) {
  Serve();
  peer_.Answers("/song.mid", {.body = Shipped(".mid"), .byteEvery = 0.03});
  Choose();
  ASSERT_TRUE(WaitForError(40));
  EXPECT_TRUE(run_.Start());
  EXPECT_FALSE(run_.app.tap("Retry"));
}

TEST_F(SongOnItsWay, ASoundWithoutNotesIsNamed) {
  peer_.Answers("/song.ogg", {.body = "a page to sign in"});
  Choose(SongTypes::AUTO_GENERATED);
  ASSERT_TRUE(WaitForError(5));
  EXPECT_EQ(message_, "No notes could be made from song.");
}

TEST_F(SongOnItsWay, AFullDeviceSaysSo) {
  Serve();
  device().freeMegabytes = [] { return 0; };
  Choose();
  ASSERT_TRUE(run_.app.runUntil([] { return PlayedRun::IsShown("OverloadHardDisk"); }));
  run_.app.run(0.5);
  EXPECT_FALSE(run_.CanStart());
  EXPECT_TRUE(run_.app.tap("Ok"));
  EXPECT_TRUE(run_.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
}

// The song and its dress come in either order, on a screen that was activated twice.
TEST(GamePlayScene, IsSetUpOnceWhateverComesFirst) {
  for (const bool isSongFirst : {true, false}) {
    SCOPED_TRACE(isSongFirst);
    PlayedRun run;
    PlayerDataService::Instance()->SetIsTutorialDone(true);  // beginners see no cover
    run.Choose(run.Song(0));
    ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::Scene(); }));
    PlayLoading& loading = *run.Scene()->loading;
    for (Component* const part : std::initializer_list<Component*>{run.Scene(), &loading})
      part->SetEnabled(false);
    SlowCosmetics& slow = loading.object().Add<SlowCosmetics>();
    slow.plain = std::exchange(loading._Cosmetic, slow);
    int setUps = 0;
    GamePlayCore::Instance()->OnGameSetUp.Add([&] { ++setUps; });
    float percent = 0;
    loading.OnLoadingInfoUpdated().Add([&](float now, const std::string&, bool) {
      percent = now;
      if (now >= 100) EXPECT_EQ(loading.songLdState, PlayLoading::LoadingState::Loaded) << "the cover leaves";
    });
    for (Component* const part : std::initializer_list<Component*>{run.Scene(), &loading})
      part->SetEnabled(true);

    LevelLoader2& loader = *FindOfType<LevelLoader2>();
    slow.Report(0.25f);
    loader.OnDownloadSongProgress(0.5f);
    EXPECT_EQ(percent, 35);
    SceneObject& panel = *FindObject("SongLoading")->FindBelow("Panel");
    for (const double seconds : {0.4, 2.5}) {  // the bar is on its way, and there
      run.app.run(seconds);
      const std::string shown = ToText(panel.Find("Bar")->Get<Slider>()->Value() * 100, 0);
      EXPECT_THAT(panel.Find("Message")->Get<TextOrv>()->Text(), testing::EndsWith("... " + shown + "%"));
    }
    loading.OnLoadingInfoUpdated()(percent, "It didn't come.", true);
    run.app.run(0.5);
    EXPECT_EQ(panel.Find("Message")->Get<TextOrv>()->Text(), "It didn't come.");
    const auto hasSong = [&] { return loading.songLdState == PlayLoading::LoadingState::Loaded; };
    if (!isSongFirst) slow.Report(1);
    ASSERT_TRUE(run.app.runUntil(hasSong));
    EXPECT_EQ(setUps, isSongFirst ? 0 : 1);
    if (isSongFirst) {
      slow.OnError("The theme didn't come.");
      loading.OnClick_Retry();
      EXPECT_TRUE(hasSong()) << "only the theme comes anew";
      slow.Report(1);
    }
    EXPECT_TRUE(run.Start());
    EXPECT_EQ(setUps, 1);
    EXPECT_EQ(percent, 100);
    EXPECT_EQ(loader.OnSongParsed.Count(), 1u);
    EXPECT_EQ(slow.OnFinish.Count(), 1u);
  }
}

}  // namespace
