// Albums in song lists, and the banners between songs.

#include "analytics/sent_events.h"
#include "cards/album_purchase.h"
#include "catalogue/songs/song_manager.h"
#include "discovery/packs/song_banner.h"
#include "discovery/packs/song_pack_promoted.h"
#include "discovery/packs/song_pack_ugui.h"
#include "discovery/packs/song_shard_discovery.h"
#include "discovery/packs/sotd_banner.h"
#include "discovery/tab/discovery_samples.h"
#include "discovery/tab/discovery_scrollview.h"
#include "engine/files/preferences.h"
#include "engine/ui/canvas.h"
#include "home/home_run.h"
#include "home/shell/bot_btn_item.h"
#include "home/shell/top_bar_controller.h"
#include "session/song_lock.h"
#include "shop/shop_popup.h"
#include "shop/song_popups.h"

namespace {

// Sets up a running home screen and checks how albums, shard songs and banners follow purchases,
// experiments and clicks. The fixture waits until its sample data is loaded, and Make then hangs
// views from templates on one canvas. Albums and song rows come from the shared ConfigManager and
// purchases go into the shared player data, so a sale made through one view or through BuyAlbum
// has to show in the others. Much of this takes several frames, which is why the tests run the app
// between an action and its check.
struct Albums : HomeRun {
  // The loading reports back through isReady_, so the app has to run here until the callback has
  // come; the tests start with the loading done.
  Albums() : HomeRun(5) {
    LoadForSample(Home(), [this] { isReady_ = true; });
    app.runUntil([this] { return isReady_; });
    canvas_ = SceneObject::Make("Canvas").Add<Canvas>().object();
  }
  // The view hangs on the canvas and the caller gets a plain reference to its component. The
  // template must carry a T, since the result of Get is dereferenced at once. Activation makes the
  // view visible whatever state its template has.
  template <class T>
  T& Make(const char* name) {
    SceneObject& made = Instantiate(*LoadResource<Template>(name), canvas_.Get());
    made.SetActive(true);
    return *made.Get<T>();
  }
  static SongRow SongOf(int id) {
    return ConfigManager::Instance()->configSongData()->GetSongDataItemById(id);
  }
  static SongPackUGUI::Pack Album(int id) {
    return ConfigManager::Instance()->configSongPack->GetPackById(id);
  }

 private:
  bool isReady_ = false;
  Ref<SceneObject> canvas_;
};

}  // namespace

TEST(SongPack, UnfoldsToItsSongsOnce) {
  Albums run;
  SongPackUGUI& item = run.Make<SongPackUGUI>("templates/discovery/ItemSongPack");
  const auto album = std::make_shared<ConfigSongPackItem>();
  // Five songs add 1300 to the 355 of an album without songs, which is 260 a song.
  for (const auto& [songs, size] : {std::pair("1;2;3;4;5", 1655.0f), std::pair("", 355.0f)}) {
    const auto made = std::make_shared<ConfigSongPackItem>(*album);
    made->str_songID = songs;
    // Setting up the same album twice must not count its songs twice.
    for (int time = 0; time < 2; ++time) item.SetUp(made);
    EXPECT_EQ(item.MaxSize(), size);
    EXPECT_EQ(item._size, 325);
  }
  item.SetUp(run.Album(5));
  item.ExpendClick();
  item.ExpendClick();  // too early
  run.app.run(0.5);
  // The second click came while the album was unfolding and must not count, or the album would be
  // folding again by now.
  EXPECT_TRUE(run.Album(5)->state);
  EXPECT_EQ(item._size, item.MaxSize());
  EXPECT_EQ(item.songs().size(), run.Album(5)->SongIDs().size());
  // Kept to be looked for among the rows of album 3, after this album has folded and given its
  // cards back.
  const Ref<SongCardUGUI> card = item.songs().front();
  item.ExpendClick();
  run.app.run(0.5);
  EXPECT_TRUE(item.songs().empty());
  item.SetUp(run.Album(3));
  item.ExpendClick();
  run.app.run(0.5);
  EXPECT_TRUE(std::ranges::count(item.songs(), card)) << "rows come from the pool";
}

TEST(SongPack, IsSoldOnceAndOpensItsSongs) {
  Albums run;
  PlayerDataService& player = *PlayerDataService::Instance();
  const SongPackUGUI::Pack album = run.Album(4);
  const SongRow song = run.SongOf(7);
  SongPackUGUI& item = run.Make<SongPackUGUI>("templates/discovery/ItemSongPack");
  item.SetUp(album);
  EXPECT_EQ(PromoteNotify::CountUnplayed(), 0);
  const struct {
    int diamonds, left;
    bool isHeld;
  } kCases[] = {{199, 199, false}, {205, 5, true}, {20, 20, true}};
  // Each case goes on from the one before. The album costs 200: 199 buys nothing, 205 leaves 5,
  // and once it is held a further buyPack leaves the 20 untouched.
  for (const auto& [diamonds, left, isHeld] : kCases) {
    // AddRuby takes a difference, so this brings the balance to exactly the number of the case.
    player.AddRuby(diamonds - player.GetRuby());
    item.buyPack();
    run.app.run(0.5);
    EXPECT_EQ(player.GetRuby(), left);
    EXPECT_EQ(checkSongUnlock(*song), isHeld);
    EXPECT_EQ(item.lblPriceDiamond->object().IsActive(), !isHeld);
    EXPECT_EQ(item.grouplock->IsActive(), !isHeld);
  }
  EXPECT_EQ(PromoteNotify::CountUnplayed(), 2);
  // A result for song 7 takes it off the unplayed ones.
  Profile().SetSongData("7", std::make_shared<PlayerSongModel>(7, 0, 1, 100, 100, false, song->qrdID));
  EXPECT_EQ(PromoteNotify::CountUnplayed(), 1);
}

TEST(SongPack, IsNotForSaleWhereItWasHiddenDuringThePurchase) {
  Albums run;
  SongPackUGUI& item = run.Make<SongPackUGUI>("templates/discovery/ItemSongPack");
  SongCardUGUI& card = run.Make<SongCardUGUI>("kit/SongCard");
  SongDiscoveryItem& small = run.Make<SongDiscoveryItem>("templates/discovery/SongItem");
  item.SetUp(run.Album(4));
  card.SetModel(run.SongOf(7));
  small.SetData(run.SongOf(7), {}, {});
  const std::vector<SceneObject*> hidden = {&item.object(), &card.object(), &small.object()};
  const auto isForSale = [&] {
    return std::vector<bool>{item.grouplock->IsActive(), card.PackUnlockCtrl->state() == 0,
                             small.imgLockTag->IsActive()};
  };
  EXPECT_EQ(isForSale(), std::vector(3, true));
  // All three views are inactive while the sale happens, so they have to catch up with it when
  // they are shown again.
  for (SceneObject* const one : hidden) one->SetActive(false);
  PlayerDataService::Instance()->AddRuby(200);
  int announced = 0;
  // Counts only the news whose data is "songpack"; the fallback of Or is an empty string, which
  // adds 0.
  MessageBus::Subscribe(
      MessageBusType::OnPurchasedAlbum, PlayerDataService::Instance().Get(),
      [&announced](Message& news) { announced += news.data.Or(std::string()) == "songpack"; });
  EXPECT_TRUE(BuyAlbum(run.Album(4), "shop"));
  for (SceneObject* const one : hidden) one->SetActive(true);
  run.app.run(0.6);  // prices rest after a sale
  EXPECT_EQ(isForSale(), std::vector(3, false));
  // The album is held by now, so this call succeeds without a second sale: no shop opens and the
  // count stays at 1.
  EXPECT_TRUE(BuyAlbum(run.Album(4), "an old price"));
  run.app.run(0.5);
  EXPECT_FALSE(ShopPopup::Instance()) << "nobody needs more diamonds for what they have";
  EXPECT_EQ(announced, 1);
}

TEST(SongPack, IsTriedWithASongThatThePlayerLacks) {
  Albums run;
  SongPackUGUI& item = run.Make<SongPackUGUI>("templates/discovery/ItemSongPack");
  item.SetUp(run.Album(4));
  const std::vector<std::string> keys = run.Album(4)->SongIDs();
  std::vector<std::string> closed;
  // Leaves out songs that are open every day, as the trial is for those the player lacks. The
  // order of the album is kept, which makes closed[1] the next candidate once closed[0] is owned.
  std::ranges::copy_if(keys, std::back_inserter(closed),
                       [&](const std::string& key) { return !IsOpenEveryDay(*run.SongOf(std::stoi(key))); });
  // With fewer than two closed songs the test has to stop here, because closed[1] is read below.
  ASSERT_GT(closed.size(), 1u);
  PlayerDataModel& player = Profile();
  player.OwnSongs({closed[0]});
  run.app.run(0.5);
  EXPECT_TRUE(item.btnTrial->IsActive());
  item.PlayTrial();
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->IdToString(), closed[1]);
  player.OwnSongs(closed);
  run.app.step(2);
  EXPECT_EQ(item.SongToTry(), nullptr);
}

TEST(SongPack, GivesSongsThatJoinItToWhoHoldsIt) {
  Albums run;
  PlayerDataService& player = *PlayerDataService::Instance();
  // Marks the album as bought without a sale, so its songs are not handed out with it; LoadAlbum
  // has to make up for that.
  Profile().songpack_buy.Set("4", 1);  // when it had other songs
  EXPECT_FALSE(player.IsSongPurchased("7"));
  Orvane::SongManager::SongManager::LoadAlbum();
  run.app.run(0.5);
  EXPECT_TRUE(player.IsSongPurchased("7"));
}

TEST(SongPack, HasAllItsSongsWhenItWasLeftAsItUnfolded) {
  Albums run;
  SongPackUGUI& item = run.Make<SongPackUGUI>("templates/discovery/ItemSongPack");
  item.SetUp(run.Album(5));
  item.ExpendClick();
  // Two frames leave the unfolding under way when the item is hidden. Shown again, it must have
  // all its rows and accept the next click, which folds it.
  run.app.step(2);
  for (const bool isShown : {false, true}) item.object().SetActive(isShown);
  EXPECT_EQ(item.songs().size(), run.Album(5)->SongIDs().size());
  item.ExpendClick();
  run.app.run(0.5);
  EXPECT_TRUE(item.songs().empty());
}

TEST(SongPack, OpensForEventTickets) {
  Albums run;
  const SongPackUGUI::Pack album = run.Album(4);
  SongPackUGUI& item = run.Make<SongPackUGUI>("templates/discovery/ItemSongPack");
  item.SetUp(album);
  Message full(MessageBusType::fullET);
  item.OnFullET(full);
  EXPECT_FALSE(item.objBtnUnlock->IsActive()) << "tickets are for popular albums";
  // The same item answers the same message differently after this change, without another SetUp.
  album->priceIAP = "popular_4";
  item.OnFullET(full);
  EXPECT_TRUE(item.objBtnUnlock->IsActive());
  const int diamonds = PlayerDataService::Instance()->GetRuby();
  localSink().clear();
  // The second click comes before the app has run again and must not send a second event.
  for (int time = 0; time < 2; ++time) item.UnLockClick();
  run.app.run(0.5);
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), diamonds);
  EXPECT_TRUE(checkSongUnlock(*run.SongOf(7)));
  EXPECT_FALSE(item.objBtnUnlock->IsActive());
  EXPECT_EQ(std::ranges::count(SentEvents(), "popular_unlock_click"), 1);
  EXPECT_EQ(FindOfType<SongpurchasedPopup>()->lbl1->Text(), "<b>Stormy Weather</b> is yours!");
}

TEST(SongShards, LeadToTheBattlesUntilTheirSongIsOpen) {
  Albums run;
  SongShardDiscovery& row = run.Make<SongShardDiscovery>("templates/discovery/ShardRow");
  // Copies the list but not the rows behind its pointers, so the shard lock set on the second song
  // also holds in the main list. The count must be at least 2 for that row to exist. InitData
  // comes last, when the songs and the held shards are in place.
  const auto show = [&](size_t count, int held) {
    const auto songs = std::make_shared<ConfigSongData>();
    songs->records = ConfigManager::Instance()->configSongData()->records;
    songs->records.resize(count);
    songs->records[1]->levelUnlock = unlock_code::kShard;
    ConfigManager::Instance()->SetConfigSongShard(songs);
    Profile().SyncLocalData().CurrentSongShard = held;
    row.InitData(std::make_shared<DiscoveryCateModel>(
                     DiscoveryCateModel{.id = int(E_DISCOVERY::SONG_SHARD), .limit = 7}),
                 {});
  };
  show(3, 0);
  EXPECT_FALSE(row.SongShardUI->IsActive()) << "the experiment is off";
  EXPECT_FALSE(row.seeAllBtn->IsActive());
  run.Enter("AB_NEXT_EVOLUTION_SONGSHARD_REVAMP", R"({"isUsingSongShard": true, "unlockShard": 10})");
  Layout2020Config layout{.data = {{.id = 1, .pos = 1}, {.id = 3, .pos = 2}, {.id = 5, .pos = 3}}};
  // Puts a row with id 10 at place 2 and moves the later ones down by one: id 3 goes from 2 to 3,
  // id 5 from 3 to 4.
  layout.Arrange();
  std::string places;
  for (const DiscoveryCateModel& one : layout.data)
    places += std::to_string(one.id) + "@" + std::to_string(one.pos) + " ";
  EXPECT_EQ(places, "1@1 10@2 3@3 5@4 ");
  show(4, 12);
  EXPECT_TRUE(row.SongShardUI->IsActive());
  EXPECT_TRUE(row.seeAllBtn->IsActive());
  // Shards beyond the needed 10 are shown, not cut off.
  EXPECT_EQ(row.txtShardProgress->Text(), "12/10");
  run.app.step(2);
  SongShardDiscoverItem& card = *row.loopList->ShownItem(1)->Get<SongShardDiscoverItem>();
  EXPECT_TRUE(card.imgLockTag->IsActive());
  // Hidden buttons are included, so that the one for the battles is there to answer the click on
  // the locked song.
  for (BotBtnItem* const button : run.Home().object().GetAllInChildren<BotBtnItem>(true))
    button->object().SetActive(true);
  localSink().clear();
  card.OnSongClicked();
  run.app.step(2);
  EXPECT_EQ(std::ranges::count(SentEvents(), "song_shard_click"), 1) << "the button of the battles answers";
  // With the song unlocked, the same click makes it the current song.
  PlayerDataService::Instance()->UnlockWithShard(row.Songs()[1].get());
  card.OnSongClicked();
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), row.Songs()[1]);
}

TEST(SongShards, AreShownToThePlayerOnce) {
  Albums run;
  run.Enter("AB_NEXT_EVOLUTION_SONGSHARD_REVAMP", R"({"isUsingSongShard": true, "unlockShard": 10})");
  ConfigManager::Instance()->SetConfigSongShard(ConfigManager::Instance()->configSongData());
  // Goes through HOME first so that DISCOVERY is entered anew each time, and returns the place the
  // tab has scrolled to.
  const auto visit = [&run] {
    for (const MergeSceneType tab : {MergeSceneType::HOME, MergeSceneType::DISCOVERY}) {
      MessageBus::Announce(Message(MessageBusType::SetSceneType, tab));
      run.app.run(4);
    }
    return FindOfType<DiscoveryScrollview>()->Place();
  };
  MessageBus::Announce(Message(MessageBusType::UserDataChanged));
  run.app.step(2);
  const SceneObject& dot = *run.Home().object().GetInChildren<TopBarController>()->DiscoveryRedDot;
  EXPECT_TRUE(dot.IsActive());
  const float place = visit();
  EXPECT_GT(place, 0);
  EXPECT_FALSE(dot.IsActive());
  DiscoveryScrollview& tab = *FindOfType<DiscoveryScrollview>();
  // Scrolling to the shards by hand changes nothing, which shows that the first visit had stopped
  // at them.
  tab.ScrollTo(*FindOfType<SongShardDiscovery>());
  EXPECT_EQ(tab.Place(), place);
  // Back at the top, a second visit has to stay there, as the shards were shown already.
  tab.GoTo(0);
  EXPECT_EQ(visit(), 0);
}

TEST(Banners, DoWhatTheirOwnersSay) {
  Albums run;
  Orvane::SongBanner& banner = run.Make<Orvane::SongBanner>("templates/discovery/SongBanner");
  localSink().clear();
  int pressed = 0;
  banner.SetBannerClickAction([&] { ++pressed; }, Orvane::SongBannerSetUpType::ADDTIONAL);
  banner.OnBannerClicked();
  run.app.run(0.5);
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::DISCOVERY) << "the default action stays";
  EXPECT_EQ(std::ranges::count(SentEvents(), "banner_click"), 0);
  // The click before this sent no banner_click; the event goes out once the banner has parameters
  // for it.
  banner.SetClickEventPram({{"id", "song_challenge_home"}});
  banner.OnBannerClicked();
  EXPECT_EQ(std::ranges::count(SentEvents(), "banner_click"), 1);

  Orvane::SOTDBanner& today = run.Make<Orvane::SOTDBanner>("templates/discovery/SOTDBanner");
  today.OnUnlockClicked();
  EXPECT_FALSE(Orvane::SOTDBanner::Data());
  today.SetData(run.Song(0));
  today.SetPressAction([&] { ++pressed; });
  // After two banner clicks pressed is 2. The set action runs first and the added one second, so
  // (2 + 1) * 10 = 30; the other order would give 21.
  today.AddPressAction([&] { pressed *= 10; });
  today.OnUnlockClicked();
  EXPECT_EQ(pressed, 30);
  EXPECT_EQ(Orvane::SOTDBanner::Data()->song, run.Song(0));
  // The data is reached through the class, not the object, and has to go when its banner is
  // destroyed.
  DestroyNow(today.object());
  EXPECT_FALSE(Orvane::SOTDBanner::Data());
}
