// Nobody pays for what they have, nor is it offered to them: the walk from one shop window to the next.

#include "ads/ads_helper_v2.h"
#include "cards/album_purchase.h"
#include "cards/discount_songs_service.h"
#include "cards/song_purchase.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "gameplay/scene/played_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "results/suggestions/result_suggest_song.h"
#include "session/run_result.h"
#include "session/song_lock.h"
#include "shop/albums_page.h"
#include "shop/shop_popup.h"

namespace {

constexpr int kStormyWeather = 4;

// A player with a known balance and the albums loaded, shared by the tests below. PlayedRun is the
// base and so is built before the member that fetches the player service. The helpers look things
// up anew on each call, since cards come and go while a test runs.
struct Market : PlayedRun {
  PlayerDataService& player = *PlayerDataService::Instance();

  explicit Market(int diamonds) {
    player.SetIsTutorialDone(true);
    // Adding the difference sets the balance exactly: with 1000 wanted, a player who has 20 gets
    // 980, and one who has 1500 loses 500. The tests compare balances to the diamond, so what the
    // profile begins with must not count.
    player.AddRuby(diamonds - player.GetRuby());
    Orvane::SongManager::SongManager::LoadAlbum();
    // Album() reads the pack table through this pointer, so the table has to be there before a
    // test asks for the album.
    app.runUntil([] { return ConfigManager::Instance()->configSongPack != nullptr; });
  }
  static std::shared_ptr<ConfigSongPackItem> Album() {
    return ConfigManager::Instance()->configSongPack->GetPackById(kStormyWeather);
  }
  static SongRow SongForDiamonds() {
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    // The result is used without a check, so the song table must have at least one song with a
    // price in diamonds.
    return *std::ranges::find_if(songs, [](const SongRow& song) { return song->priceRuby > 0; });
  }
  static std::vector<SongRow> ClosedSongsOfAlbum(ConfigSongPackItem& album = *Album()) {
    std::vector<SongRow> songs;
    // The album gives a null row behind its last song, which ends the loop. Songs that are open
    // every day are left out, as nobody has to win them to hold the album.
    for (int i = 0; const SongRow song = album.GetSongChildByIndex(i); ++i)
      if (!IsOpenEveryDay(*song)) songs.push_back(song);
    return songs;
  }
  void OpenShop(const char* tab) {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::ShopPopup, ShopItemType::Diamond);
    app.runUntil([] { return ShopPopup::Instance() != nullptr; }, 2);
    app.run(1);
    app.tap(*ShopPopup::Instance()->object().FindBelow(tab));
    app.run(1);
  }
  static bool IsAlbumInShop() {
    // The card's pack is compared by pointer, so this finds the very object that the pack table
    // holds, not one with equal contents.
    return std::ranges::any_of(ShopPopup::Instance()->object().GetAllInChildren<PromoteAlbumItem>(),
                               [](const PromoteAlbumItem* item) { return item->songPackData == Album(); });
  }
};

}  // namespace

TEST(Held, IsToldOnceWhateverMadeItTheirs) {
  // Declared before the run, and so destroyed after it: the subscriber below writes into it by
  // reference for as long as the run lasts.
  std::vector<std::vector<std::string>> told;
  Market run(1000);
  MessageBus::Subscribe(MessageBusType::OnBuySong, &run.player,
                        [&told](Message& news) { told.push_back(news.data.Or(std::vector<std::string>())); });
  const SongRow sold = run.SongForDiamonds();
  // The ways below hold this by reference and read it when they are called. The pair drawn at the
  // start of each round is therefore what the gift gives and the shards unlock, though the list is
  // empty when the table is built.
  std::vector<SongRow> won;
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"a song that was bought", [&] { BuySong(sold, PriceOf(*sold), "test"); }},
      {"an album", [&] { BuyAlbum(run.Album(), "test"); }},
      {"a gift of two", [&] { SongGift{.songs = won}.Give(UNLOCK_METHOD::NORMAL); }},
      {"shards", [&] { run.player.UnlockWithShard(won[0].get()); }},
  };
  for (const auto& [what, take] : ways) {
    SCOPED_TRACE(what);
    told.clear();
    won = SongGift::Next(2).songs;
    // Each way is taken twice. The first time must announce the songs, the second must stay silent
    // because they are already held. A gift of two also makes one announcement, not one for each
    // song.
    for (int time = 0; time < 2; ++time) {
      take();
      run.app.run(1);
    }
    ASSERT_EQ(told.size(), 1u);
    // News without a list of keys is recorded as an empty list, and fails here instead of passing
    // as an announcement.
    EXPECT_FALSE(told[0].empty());
    for (const std::string& key : told[0]) EXPECT_TRUE(run.player.IsSongPurchased(key));
  }
}

TEST(Held, AnAlbumOfWhichAllSongsWereWonIsNotSold) {
  Market run(1000);
  run.OpenShop("AlbumsTab");
  ASSERT_TRUE(run.IsAlbumInShop());
  std::vector<SongRow> songs = run.ClosedSongsOfAlbum();
  // With a single closed song the first gift would be empty, and the check that the album stays in
  // the shop would prove nothing.
  ASSERT_GT(songs.size(), 1u);
  const SongRow last = songs.back();
  songs.pop_back();
  SongGift{.songs = songs}.Give(UNLOCK_METHOD::NORMAL);
  run.app.run(0.5);
  EXPECT_TRUE(run.IsAlbumInShop()) << "one is left";
  SongGift{.songs = {last}}.Give(UNLOCK_METHOD::NORMAL);
  run.app.run(0.5);
  EXPECT_FALSE(run.IsAlbumInShop());
  EXPECT_TRUE(BuyAlbum(run.Album(), "an old card")) << "who has all its songs, holds it";
  // The balance is what it was at the start: buying an album that is already held succeeds without
  // taking diamonds.
  EXPECT_EQ(run.player.GetRuby(), 1000);
}

// It comes from another device, say, while a finger is on the price: below it stands the next one then.
TEST(Held, WhatGoesUnderAFingerSellsNothingElse) {
  Market run(10000);
  run.OpenShop("AlbumsTab");
  const auto albums = ShopPopup::Instance()->object().GetAllInChildren<PromoteAlbumItem>();
  ASSERT_GT(albums.size(), 1u);
  // Height grows upwards, so the largest y is the card at the top. It has another one below it,
  // which moves up under the finger once this one is gone.
  const PromoteAlbumItem& first = **std::ranges::max_element(
      albums, {}, [](const PromoteAlbumItem* item) { return item->object().Position().y; });
  // The gift falls due 0.1 seconds into the tap of 0.5, between press and release. The songs are
  // worked out now and kept in the callback, so it doesn't need the card later.
  CallLater(0.1, [songs = run.ClosedSongsOfAlbum(*first.songPackData)] {
    SongGift{.songs = songs}.Give(UNLOCK_METHOD::NORMAL);
  });
  run.app.tap(*first.object().Find("Price"), 0.5);
  EXPECT_EQ(run.player.GetRuby(), 10000);
}

TEST(Held, TodaysOfferGoesWithAGift) {
  Market run(1000);
  // The offer of the day is drawn here, so this has to come before the song is asked for and
  // before the page is opened.
  DiscountSongsService::Instance()->InitSongsPremium();
  const SongRow today = DiscountSongsService::Instance()->SongDiscount();
  run.OpenShop("TodayTab");
  // Whether there is an offer is read from the "NoOffer" sign: while it is hidden, a song is on
  // sale.
  const auto isOffered = [] { return !ShopPopup::Instance()->object().FindBelow("NoOffer")->IsActive(); };
  ASSERT_TRUE(isOffered());
  SongGift{.songs = {today}}.Give(UNLOCK_METHOD::NORMAL);
  run.app.run(0.5);
  EXPECT_FALSE(isOffered());
  EXPECT_EQ(DiscountSongsService::Instance()->SongDiscount(), nullptr);
}

TEST(Held, CoinsAreExchangedOnceForADoubleTap) {
  Market run(1000);
  run.OpenShop("CoinsTab");
  // Index 2 is the option that the "Large" row sells, so its price is what one exchange may take.
  const int price = ConfigManager::Instance()->configsFrb->coins_exchange_prices.at(2);
  // The second tap follows 0.1 seconds after the first, and the last second lets whatever was
  // begun finish. Two exchanges would have taken twice the price.
  for (const double then : {0.1, 1.0}) {
    run.app.tap(*ShopPopup::Instance()->object().FindBelow("Large")->Find("Price"));
    run.app.run(then);
  }
  EXPECT_EQ(run.player.GetRuby(), 1000 - price);
}

// The song was tried before, for a video; then the shop over the result sells it.
TEST(Held, NoVideoIsAskedBelowAResultForWhatWasJustBought) {
  Market run(1000);
  AdsHelperV2::Instance()->Init();
  run.app.run(3);
  const SongRow song = run.SongForDiamonds();
  const SongRow next = SongsToWin().back();
  ASSERT_NE(next, song);
  // The other songs get a result on record, so that the next one is the only new song left to
  // suggest. The flag is set for the song just played alone.
  for (const SongRow& each : ConfigManager::Instance()->configSongData()->records) {
    if (each != next)
      Profile().SetSongData(each->IdToString(), std::make_shared<PlayerSongModel>(each->id, 0, 1, 100, 100,
                                                                                  each == song, each->qrdID));
  }
  RunResult reached;
  reached.song = song;
  // The song and its run are booked before the scene is opened, so the result has them when it
  // builds its buttons.
  GlobalService::Instance()->SetCurrentSongPlay(song);
  BookLastRun(std::make_shared<const RunResult>(reached));
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  run.app.run(3);
  const SceneObject& hall = *SSSceneManager::Instance()->GetController("ResultUI")->object().Find("Hall");
  const auto isForVideo = [&hall](const std::string& button) {
    return hall.Find("Safe/Buttons/" + button + "/Advert")->IsActiveInHierarchy();
  };
  const ResultSuggestSong& below = *hall.GetInChildren<ResultSuggestSong>();
  ASSERT_TRUE(below.GetSongById(next->id)) << "the only one that is new";
  // Highlighting the card ties the "Next" button to this song. Two frames later both buttons must
  // carry the video mark, otherwise its absence further down would prove nothing.
  MessageBus::Announce(Message(MessageBusType::HighlightSongCard, next));
  run.app.step(2);
  ASSERT_TRUE(isForVideo("Replay") && isForVideo("Next"));
  ASSERT_EQ(BuySong(song, PriceOf(*song), "shop"), PurchaseResult::Bought);
  // Each button loses its mark for a reason of its own: "Replay" because the song was bought,
  // "Next" because the suggested one was given.
  SongGift{.songs = {next}}.Give(UNLOCK_METHOD::NORMAL);
  run.app.run(0.5);
  EXPECT_FALSE(isForVideo("Replay") || isForVideo("Next"));
  run.app.tap("Replay");
  EXPECT_TRUE(run.app.runUntil(run.CanStart, 10));
}
