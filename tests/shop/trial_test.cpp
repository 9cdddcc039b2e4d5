// An album on trial: a part of a song, and then the offer.

#include "shop/trial/trial_themes_ctrl.h"

#include "cards/album_purchase.h"
#include "engine/scene/world.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/tiles/tile_base.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"
#include "session/run_result.h"
#include "shop/shop_popup.h"

namespace {

// Puts a player past the tutorial in front of album 4 and takes the first song of that album, so a
// test can change the album, call Try and then move the trial along by hand.
struct TrialRun : PlayedRun {
  std::shared_ptr<ConfigSongPackItem> album;
  SongRow song;

  TrialRun() {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Orvane::SongManager::SongManager::LoadAlbum();
    // Bound by reference, so the wait below sees the pointer that loading fills in; a copy taken
    // now could stay null.
    const auto& albums = ConfigManager::Instance()->configSongPack;
    app.runUntil([&] { return albums != nullptr; });
    album = albums->GetPackById(4);
    song = ConfigManager::Instance()->configSongData()->GetSongDataItemById(std::stoi(album->SongIDs()[0]));
  }
  void Try() {
    StartPlay({.song = song, .themes = song->ActionPhase, .mode = GAME_PLAY_MODE::TRIALTHEMES});
    // A throw ends the whole test, while an ASSERT would only return from Try.
    if (!Start()) throw std::runtime_error("the trial doesn't start");
  }
  static TrialThemesCtrl& Trial() { return dynamic_cast<TrialThemesCtrl&>(*Scene()->trialCtrl); }
  static bool IsOffered() { return Trial().trialContent->object().IsActive(); }
  // Lends the first active tile another note time for the length of one hit and then puts the old
  // one back. A test so reaches second 20 at once, without playing that long. It needs an active
  // tile: at(0) throws without one.
  static void HitTileOf(float second) {
    GamePlayCore& field = *GamePlayCore::Instance();
    TileBase& tile = *field.activeTiles.at(0);
    const float before = std::exchange(tile.noteData->timeAppear, second);
    field.OnTileHit_Completed(tile);
    tile.noteData->timeAppear = before;
  }
  // Home has come, and nothing was written.
  void ExpectHome() {
    ASSERT_TRUE(app.runUntil([] { return IsShown("MergeSceneUI_3"); }, 5));
    EXPECT_FALSE(IsShown("ResultUI"));
    EXPECT_EQ(PlayerDataService::Instance()->GetSongData(song.get()), nullptr);
    ASSERT_TRUE(LastRun());
    EXPECT_EQ(LastRun()->end, RunEnding::TrialOver);
  }
};

}  // namespace

TEST(Trial, EndsAtItsTimeWithTheOffer) {
  TrialRun run;
  run.album->trialTime = 20;
  run.Try();
  // The limit itself counts as over: with a time of 20 a note at 19.9 plays on and one at 20 ends
  // the trial.
  run.HitTileOf(19.9f);
  EXPECT_TRUE(GamePlayCore::Instance()->isPlaying);
  run.HitTileOf(20);
  EXPECT_FALSE(GamePlayCore::Instance()->isPlaying);
  run.app.run(1.5);
  ASSERT_TRUE(run.IsOffered());

  // Without diamonds the offer stays, below the shop.
  PlayerDataService& player = *PlayerDataService::Instance();
  player.AddRuby(-player.GetRuby());
  ASSERT_TRUE(run.app.tap("Buy"));
  run.app.run(1);
  ASSERT_TRUE(ShopPopup::Instance());
  ShopPopup::Instance()->OnClose();
  run.app.run(1);
  ASSERT_TRUE(run.IsOffered());

  // Exactly the price, so a balance of 0 afterwards shows that the album was paid for once.
  player.AddRuby(run.album->priceDiamond);
  ASSERT_TRUE(run.app.tap("Buy"));
  run.Trial().ReturnSongList();
  EXPECT_EQ(player.GetRuby(), 0);
  EXPECT_TRUE(player.IsSongPurchased(run.song.get()));
  run.ExpectHome();
}

TEST(Trial, IsOverOnceTheShopHasSoldTheAlbum) {
  TrialRun run;
  run.Try();
  run.HitTileOf(run.album->trialTime);
  run.app.run(1.5);
  PlayerDataService& player = *PlayerDataService::Instance();
  player.AddRuby(-player.GetRuby());
  ASSERT_TRUE(run.app.tap("Buy"));
  run.app.run(1);
  ASSERT_TRUE(ShopPopup::Instance());
  // The diamonds come while the shop is open and the album is bought past the offer's own button.
  // Nobody calls ReturnSongList here: the sale alone has to close the shop and lead home.
  player.AddRuby(run.album->priceDiamond);
  ASSERT_TRUE(BuyAlbum(run.album, "songlist"));
  run.ExpectHome();
  EXPECT_FALSE(ShopPopup::Instance());
}

TEST(Trial, EndsWithALossOrWithTheSong) {
  for (const bool isLost : {true, false}) {
    SCOPED_TRACE(isLost);
    TrialRun run;
    // An album time of 0 becomes 30 in the controller. The 999 can't run out within the 200 that
    // the wait below allows, so there the offer has to come from the song's end.
    run.album->trialTime = isLost ? 0 : 999;
    run.Try();
    EXPECT_EQ(run.Trial().trialTime, isLost ? 30 : 999);
    if (!isLost) GamePlayCore::Instance()->SetAutoplay(true);
    ASSERT_TRUE(run.app.runUntil(run.IsOffered, 200));
    EXPECT_FALSE(run.Scene()->IsEndLessPopupShowing());
    run.Scene()->OnKeyBack();
    run.Scene()->OnKeyBack();
    run.ExpectHome();
  }
}

TEST(Trial, IsBookedWhenItIsLeftAfterAPause) {
  TrialRun run;
  run.Try();
  for (const bool isPaused : {true, false}) World::Current().TellPaused(isPaused);
  run.app.run(0.5);
  EXPECT_FALSE(GamePlayCore::Instance()->isPlaying) << "it waits for a finger";
  run.Trial().ReturnSongList();
  run.ExpectHome();
}

TEST(Trial, OfASongWithoutAnAlbumLeadsHome) {
  TrialRun run;
  // Replaces only the song. The hit at 30 then has to lead home with no offer to answer.
  run.song = ConfigManager::Instance()->configSongData()->GetSongDataItemById(17);
  run.Try();
  run.HitTileOf(30);
  run.ExpectHome();
}
