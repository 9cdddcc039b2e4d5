// The older homes' song list, and the chart in it.

#include "analytics/sent_events.h"
#include "base/preference_keys.h"
#include "cards/local_song_pack.h"
#include "catalogue/songs/local_song.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/packs/song_pack_ugui.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "gameplay/scoring/run_booking.h"
#include "home/home_run.h"
#include "legacy/home/songs/chart_ranking_manager.h"
#include "legacy/home/songs/song_list_view_fillter.h"
#include "navigation/view_stack/sv_root.h"
#include "session/own_best.h"
#include "session/song_of_the_day.h"

namespace {

// The constructor doesn't return until the callback of LoadForSample has set isReady_, so a test
// that makes a list finds home already loaded.
struct OlderListRun : HomeRun {
  OlderListRun() : HomeRun(5) {
    LoadForSample(Home(), [this] { isReady_ = true; });
    app.runUntil([this] { return isReady_; });
  }
  // In home's place.
  static SongListViewFillter* MakeList() {
    // Home goes off before the list is made, so the two are never active side by side; the list
    // then gets a canvas of its own to be laid out in.
    Home().object().SetActive(false);
    SceneObject& canvas = SceneObject::Make("Older");
    canvas.Add<Canvas>();
    return Instantiate(*LoadResource<Template>("templates/legacy/SongList"), &canvas)
        .Get<SongListViewFillter>();
  }
  static SongRow SongOf(int id) {
    return ConfigManager::Instance()->configSongData()->GetSongDataItemById(id);
  }

 private:
  bool isReady_ = false;
};

}  // namespace

TEST(SongChart, KeepsItsDiscountsForAsLongAsItLasts) {
  OlderListRun run;
  ChartRankingManager& chart = ChartRankingManager::Instance();
  // Collects what SongInTopChart gives for each song, in the order asked: the discount the chart
  // holds for it, or 0 for a song outside the chart.
  const auto sales = [&chart](std::initializer_list<int> songs) {
    std::vector<float> found;
    for (const int song : songs) found.push_back(chart.SongInTopChart(song));
    return found;
  };
  // The remote config offers one possible discount at a time, so the numbers below tell which
  // config was in force when a chart was taken.
  ConfigManager::Instance()->configsFrb->listSaleInChart = {0.1f};
  const ChartDataParseResult first{
      .last_time = "2026-12-21", .data = {{.id = 1, .rank = 1}, {.id = 2, .rank = 2}, {.id = 1, .rank = 3}}};
  // Three entries come in and two stay: song 1 stands at 1 and at 3, its place 1 is dropped, and
  // song 2 now comes before it.
  chart.Take(first);
  EXPECT_EQ(chart.Data().size(), 2u);
  EXPECT_EQ(chart.Data().back()->rank, 3) << "of a song that stands there twice the last place counts";
  EXPECT_EQ(sales({1, 2, 3}), (std::vector{0.1f, 0.1f, 0.0f}));
  // The offer changes but the chart has the same last_time, so its songs keep 0.1. Without that
  // rule a price would change each time the same chart is fetched.
  ConfigManager::Instance()->configsFrb->listSaleInChart = {0.3f};
  chart.Take(first);
  EXPECT_EQ(sales({1, 2}), (std::vector{0.1f, 0.1f}));
  // A new last_time replaces the whole chart: song 1 falls out and gives 0, while song 3 gets the
  // 0.3 now on offer.
  chart.Take({.last_time = "2026-12-28", .data = {{.id = 3, .rank = 1}}});
  EXPECT_EQ(sales({1, 3}), (std::vector{0.0f, 0.3f}));
  ConfigManager::Instance()->configsFrb->listSaleInChart.clear();
  // The first chart differs from the one that stands now, so it counts as new even though it was
  // here before. With no discount on offer song 1 gets 0, and its old 0.1 isn't remembered.
  chart.Take(first);
  EXPECT_EQ(sales({1, 3}), (std::vector{0.0f, 0.0f}));
  // A result without a date and entries empties the chart instead of leaving the last one
  // standing.
  chart.Take({});
  EXPECT_FALSE(chart.IsSongInChart(1));
}

TEST(SongChart, StaysWhenTheBackEndFails) {
  TestApp app;
  HttpPeer peer;
  // The settings file sends the game's cloud requests to the local peer. It needs the app first,
  // since the data folder belongs to it.
  WriteFile(app.dataFolder() + "/settings.json", R"({"cloudBaseUrl": ")" + peer.Url("") + "\"}");
  ChartRankingManager& chart = ChartRankingManager::Instance();
  // The first answer fills the chart with song 7. The second is well formed but reports code 1
  // with no entries, and the third isn't JSON at all; neither may remove song 7.
  for (const char* answer :
       {R"({"code": 0, "result": {"last_time": "2026-12-21", "data": [{"id": 7, "rank": 1}]}})",
        R"({"code": 1, "result": {"data": []}})", "no answer"}) {
    peer.Answers("/functions/GetSongChartRanking", {.body = answer});
    chart.InitRankChart();
    app.runUntil([&] { return peer.asked().size() > 0; });
    // The peer knows of a request before the game has read the answer, so this gives the game time
    // to take it in.
    app.run(0.5);
    EXPECT_TRUE(chart.IsSongInChart(7)) << answer;
  }
  // Three calls make three requests: a failed answer isn't asked for again by itself.
  EXPECT_EQ(peer.asked().size(), 3u);
}

namespace {

// The fixture holds one open list with its slots and scroll view. The run is declared first, so it
// is built before the references are filled and destroyed after them.
struct OlderSongs : testing::Test {
  OlderSongs() {
    list = run.MakeList();
    // The list gets two seconds to start and fill itself before its parts are taken from it.
    run.app.run(2);
    slots = list->itemScrollList;
    view = slots->object().Get<ScrollView>();
  }
  // Counts the rows of the open tab, not the slots; there may be far more rows than slots.
  size_t Count() const { return slots->dataItem.size(); }
  // The entry must stand in a slot at the moment, as ShownItem gives null for the others. Scroll
  // to it with loadDataByPos first.
  ItemInSongList& Item(int entry) const { return *slots->ShownItem(entry); }
  // Positions go negative downwards, so the sign is turned to get a distance from the top that
  // grows with the entry.
  float PlaceOf(int entry) const { return -RectOf(Item(entry).object()).position.y; }

  OlderListRun run;
  Ref<SongListViewFillter> list;
  Ref<WrapSongList> slots;
  Ref<ScrollView> view;
};

}  // namespace

TEST_F(OlderSongs, TakeTurnsInTheirSlots) {
  // Checks that the slots stand in order from top to bottom and returns the first and last entry
  // they show, such as "18-29 ".
  const auto shown = [&] {
    std::string places;
    float last = -1;
    for (const Ref<ItemInSongList>& item : slots->mChildItem()) {
      const float place = -RectOf(item->object()).position.y;
      EXPECT_GT(place, last) << "each stands below the one before, the last one too";
      last = place;
    }
    for (int entry = 0; entry < int(Count()); ++entry) {
      if (slots->ShownItem(entry)) places += std::to_string(entry) + " ";
    }
    // The text looks like "18 19 ... 29 ". The first part ends at the first space; the search for
    // the last one starts before the closing space, so it finds the one in front of 29.
    return places.substr(0, places.find(' ')) + "-" +
           places.substr(places.find_last_of(' ', places.size() - 2) + 1);
  };
  const auto songs = ConfigManager::Instance()->configSongData()->GetAllSong();
  list->SetType(SongListTabType::PREMIUM);
  slots->dataItem.clear();
  // The rows are put in by hand, repeating songs where the catalogue has fewer, so that the list
  // has 30 entries whatever the catalogue holds.
  for (size_t entry = 0; entry < 30; ++entry) slots->dataItem.push_back(songs[entry % songs.size()]);
  // Twelve slots can't start at entry 20 or 29 of 30 without running past the end, so both places
  // give the last full set, 18 to 29.
  for (const float entry : {20.5f, 29.5f}) {
    slots->loadDataByPos(entry * 260);
    EXPECT_EQ(shown(), "18-29 ");
  }
  slots->loadDataByPos(0);
  EXPECT_EQ(shown(), "0-11 ");
  const float window = RectOf(slots->object()).Height();
  // Small and large steps, down and up again. Each pass starts where the one before it ended, and
  // the large ones jump over several rows within a single frame.
  for (const float step : {70.0f, -70.0f, 900.0f, -1400.0f}) {
    for (float y = view->Offset().y; y >= 0 && y <= view->Range().y; y += step) {
      view->SetOffset({0, y});
      run.app.step();
      // Called for the checks of order inside it; the text isn't needed here.
      shown();
      const float first = -RectOf(slots->mChildItem().front()->object()).position.y;
      const float last = -RectOf(slots->mChildItem().back()->object()).position.y;
      ASSERT_LE(first, y + 10) << "the window is full";
      // The last slot must reach the lower edge of the window. Near the end of the list the demand
      // stops at 30 * 154 = 4620, as there are no more rows to fill the rest.
      ASSERT_GE(last + 144, std::min(y + window, 30 * 154.0f));
    }
  }
}

TEST_F(OlderSongs, KeepTheirTabsAndPlaces) {
  Profile().levelNew = 3;
  // The list takes up the new level when the sync is announced, and two frames are enough for it
  // to scroll there.
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
  run.app.step(2);
  const float placeOfLevel = view->Offset().y;
  EXPECT_GT(placeOfLevel, 0) << "the first visit begins with the songs of the player's level";
  EXPECT_EQ(list->GetSongListTabType(), SongListTabType::SONGS);
  const size_t all = Count();
  list->SetCategory(3);
  EXPECT_LT(Count(), all / 2);
  list->SetCategory(ConfigSongData::kEveryCategory);
  EXPECT_EQ(Count(), all);
  list->SetType(SongListTabType::CHART);
  EXPECT_EQ(Count(), 12u) << "ten songs between two labels";
  list->SetType(SongListTabType::ALBUM);
  EXPECT_EQ(Count(), 10u);
  // The place is set in the album tab, then the default tab is opened and the album tab again. It
  // comes back to 50, so each visit must store and restore the offset of its own tab.
  view->SetOffset({0, 50});
  EXPECT_TRUE(list->SetDefaultTab());
  // The second call returns false because the default tab is already open, so a caller can tell
  // whether anything changed.
  EXPECT_FALSE(list->SetDefaultTab());
  list->SetType(SongListTabType::ALBUM);
  EXPECT_NEAR(view->Offset().y, 50, 0.01);
  // SetType was called from code, not by a tap, so the toggles have to follow it: the album's is
  // on and the others are off.
  for (const SongListTabItem* const tab : list->tabControll->object().GetAllInChildren<SongListTabItem>())
    EXPECT_EQ(tab->object().Get<Toggle>()->IsOn(), tab->songListType == SongListTabType::ALBUM);

  const float next = PlaceOf(1);
  // After 0.1 seconds the sheet is still on its way and the next album has already moved. Once it
  // has come to rest, the distance between the two equals the unfolded size in units.
  dynamic_cast<SongPackUGUI&>(Item(0)).ExpendClick();
  run.app.run(0.1);
  EXPECT_GT(PlaceOf(1), next) << "the albums below move with the sheet";
  run.app.run(0.5);
  EXPECT_NEAR(PlaceOf(1) - PlaceOf(0), Item(0)._size * SongPackUGUI::kUnit, 0.1);

  list->SetType(SongListTabType::FARIVOTE);
  EXPECT_TRUE(list->nothing->IsActive());
  // The open tab picks up a new favourite within two frames, without being chosen again.
  Profile().SetFavorite(run.Song(0).get(), true, "");
  run.app.step(2);
  EXPECT_EQ(Count(), 1u);
}

TEST_F(OlderSongs, FrameTodaysSong) {
  for (const bool isToday : {false, true}) {
    if (isToday)
      SongOfTheDay::Instance()->songOfTheDayID = {
          std::static_pointer_cast<ConfigSongDataItem>(slots->dataItem[2])->id, ""};
    // The slots are filled anew after the song of the day is set, as the row gets its frame and
    // its greater height, 355 instead of 260, when it is laid out.
    slots->loadDataByPos(slots->TopOf(2));
    EXPECT_EQ(Item(2).object().Find("Today") != nullptr, isToday);
    EXPECT_NEAR(slots->TopOf(3) - slots->TopOf(2), isToday ? 355 : 260, 1);
  }
}

TEST_F(OlderSongs, HaveOneCategoryWithoutTabs) {
  SceneObject& object = SceneObject::Make("Guitars");
  // The object rests until its category and slots are set, since it fills the slots as soon as it
  // becomes active. The tabbed list goes off first, as both use the same slots.
  object.SetActive(false);
  Orvane::Cantrels::SongListView& guitars = object.Add<Orvane::Cantrels::SongListView>();
  guitars.indexCategory = 3;
  guitars.itemScrollList = slots;
  list->object().SetActive(false);
  object.SetActive(true);
  EXPECT_EQ(Count(), ConfigManager::Instance()->configSongData()->GetListSongsWithCategory(3).size());
  guitars.indexCategory = 0;
  guitars.UpdateSongsList();
  EXPECT_EQ(Count(), 0u) << "there are no favourites";
}

TEST_F(OlderSongs, AreNewForWhoSignsIn) {
  const float placeOfLevel = view->Offset().y;
  int shown = 0;
  // The old callback is copied into the lambda before the new one takes its place, so each fill is
  // counted and then done as before.
  slots->onInitializeItemRef = [&shown, show = slots->onInitializeItemRef](ItemInSongList& item, int entry) {
    ++shown;
    show(item, entry);
  };
  // The sync arrives once while the list is visible and once while it is hidden. In both cases the
  // slots are filled a single time and the scroll goes from 5 back to the level's place.
  for (const bool isSeenMeanwhile : {true, false}) {
    for (const bool isShown : {false, true, false}) list->object().SetActive(isShown);
    if (isSeenMeanwhile) list->object().SetActive(true);
    view->SetOffset({0, 5});
    shown = 0;
    MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
    run.app.step(2);
    list->object().SetActive(true);
    run.app.step(2);
    EXPECT_EQ(shown, WrapSongList::kSlots) << "once";
    EXPECT_EQ(view->Offset().y, placeOfLevel);
  }
}

TEST_F(OlderSongs, ArePlayedAndSoldByTheirList) {
  PlayerDataService& player = *PlayerDataService::Instance();
  // Finds the row in the open tab, scrolls until it has a slot and returns the card in it. The
  // song must be in that tab, or the search ends past the last entry.
  const auto cardOf = [&](int id) -> SongCardUGUI& {
    const auto entry = std::ranges::find(slots->dataItem, run.SongOf(id));
    slots->loadDataByPos(slots->TopOf(int(entry - slots->dataItem.begin())));
    return *Item(int(entry - slots->dataItem.begin())).object().GetInChildren<SongCardUGUI>();
  };
  // With no rubies left the purchase can't go through. The lesson ends then, and no popup opens
  // over it.
  player.AddRuby(-player.GetRuby());
  list->tutorialmode = true;
  cardOf(30).OnBtnBuy();
  EXPECT_FALSE(list->tutorialmode);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "") << "no shop comes into the lesson";
  player.AddRuby(20);
  localSink().clear();
  cardOf(30).OnBtnBuy();
  EXPECT_TRUE(player.IsSongPurchased("30"));
  EXPECT_LT(player.GetRuby(), 20);

  run.app.run(1);
  list->SetType(SongListTabType::CHART);
  // Entry 0 of the chart is a label, so the first song is entry 1.
  const int first = std::static_pointer_cast<ConfigSongDataItem>(slots->dataItem[1])->id;
  cardOf(first).OnSongPlay();
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->id, first);
  EXPECT_TRUE(GlobalService::Instance()->isInChartList);
}

TEST(OlderSongsLesson, LeadsToTheCheapestSongThatIsSold) {
  OlderListRun run;
  // The preference is set before the list is made, so the list finds the lesson due when it
  // starts.
  preferences().SetInt(PreferenceKey::kPremiumSongLesson, 1);
  const Ref<SongListViewFillter> list = run.MakeList();
  run.app.runUntil([&] { return list->currentStep == 2; }, 5);
  ASSERT_EQ(list->currentStep, 2);
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), 20);
  PlayerDataService::Instance()->AddRuby(-15);
  // Hides the list and shows it again, with two seconds after each, as a player does who leaves
  // and returns.
  const auto comeBack = [&] {
    for (const bool isShown : {false, true}) list->object().SetActive(isShown), run.app.run(2);
  };
  comeBack();
  // 20 less 15 leaves 5; a larger number would mean that the lesson gave its rubies again.
  EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), 5) << "they come once";
  EXPECT_FALSE(list->tutorialmode) << "what can't be paid isn't taught";
  // Back at 20 the song can be paid, so the next visit starts the lesson again, and it points at
  // the price of song 30.
  PlayerDataService::Instance()->AddRuby(15);
  comeBack();
  EXPECT_TRUE(list->tutorialmode);
  const auto cards = FindAllOfType<SongCardUGUI>();
  const auto meant =
      std::ranges::find(cards, run.SongOf(30), [](const SongCardUGUI* card) { return card->Model(); });
  ASSERT_NE(meant, cards.end());
  EXPECT_EQ(list->posPoint.Get(), &(*meant)->SongPriceCtrl->object());
  (*meant)->OnBtnBuy();
  run.app.run(0.5);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "SongPurchasedPopup");
}

TEST_F(OlderSongs, BeginWithThePlayersOwn) {
  // The list was built before this test group was entered, so it has to be updated to get the pack
  // of own songs at its head.
  PlayedRun::Enter("AB_LOCAL_SONG");
  list->UpdateSongsList();
  const size_t without = Count();
  slots->loadDataByPos(0);
  auto& head = dynamic_cast<LocalSongPack&>(Item(0));
  head.OnExpandClick();
  EXPECT_EQ(Count(), without) << "there is nothing to unfold";

  // Four calls leave two songs: the second Dawn and the empty path add nothing. The pack is
  // unfolded afterwards, so the list grows by two rows.
  for (const char* file : {"file:///a/Dawn.mp3", "file:///a/Dusk.v2.mp3", "file:///a/Dawn.mp3", ""})
    LocalSong::Instance().AddLocalSong(file);
  run.app.step(2);
  EXPECT_EQ(Count(), without + 2);
  EXPECT_EQ(head.songNumberText->Text(), "x 2");
  const SongCardUGUI& card = *dynamic_cast<LocalSongPackItem&>(Item(1)).card;
  // The song added last stands first. Its name loses the folder and the last extension, so the dot
  // inside "Dusk.v2" stays.
  EXPECT_EQ(card.Model()->songName, "Dusk.v2");
  card.toggleFavorite->SetOn(true);
  BeginRecord(*card.Model(), false);
  // The second run is worse in score and stars, so the record must still say 700 and 2 below.
  BookRun({.song = card.Model(), .end = RunEnding::Finished, .score = 700, .stars = 2});
  BookRun({.song = card.Model(), .end = RunEnding::Finished, .score = 500, .stars = 1});
  head.OnExpandClick();
  run.app.step(2);
  EXPECT_EQ(Count(), without);

  // A second object shares no memory with the first, so what it knows has to come from storage:
  // both songs, their order, the favourite and the best score.
  LocalSong later;  // after a restart
  EXPECT_FALSE(later.PackData().isExpanded);
  ASSERT_EQ(later.PackData().songDataItems.size(), 2u);
  EXPECT_EQ(later.PackData().songDataItems[0]->id, 100001);
  EXPECT_EQ(later.PackData().songDataItems[1]->index, 2);
  EXPECT_TRUE(later.IsFavorite(100001));
  EXPECT_FALSE(later.IsFavorite(100000));
  ASSERT_TRUE(later.GetSongData(100001));
  EXPECT_EQ(later.GetSongData(100001)->score, 700);
  // The player's data service finds the record of an own song too, although the profile doesn't
  // hold it.
  EXPECT_EQ(PlayerDataService::Instance()->GetSongData(card.Model().get())->star, 2);
  EXPECT_FALSE(Profile().GetPlayerSongData(100001, "")) << "the profile has none";
}
