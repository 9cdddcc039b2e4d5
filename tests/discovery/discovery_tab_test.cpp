// The discovery tab and its search, as a player goes through them.

#include "analytics/scene_popup_tracking.h"
#include "analytics/sent_events.h"
#include "cards/album_purchase.h"
#include "cards/song_card_ugui.h"
#include "cards/songs_of_rows.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/items/difficulty_scroll_view.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/playlist_discovery.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/search/search_layout.h"
#include "discovery/tab/discovery_samples.h"
#include "discovery/tab/discovery_scrollview.h"
#include "discovery/tab/genre_controller.h"
#include "discovery/tab/grid_list_discovery.h"
#include "discovery/tab/layout_discovery.h"
#include "discovery/tab/song_list_discovery.h"
#include "discovery/tab/suggestion_artist_discovery.h"
#include "discovery/tab/suggestion_list_discovery.h"
#include "engine/input/touch.h"
#include "engine/net/http.h"
#include "home/heard_and_lit.h"
#include "home/home_run.h"
#include "kit/review/made_list.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/profile_songs.h"
#include "playerdata/who_plays.h"
#include "playlists/model/config_playlist_icon.h"
#include "playlists/model/playlist_manager.h"
#include "session/song_of_the_day.h"

using Orvane::Playlist::UI::StackViewController;

namespace {

// A running app with the discovery tab open, and the moves of a player in it. Most steps run the
// app for 0.6 seconds or more afterwards, so that fades are over before Seen is asked.
struct Strolling : HomeRun {
  Strolling() : HomeRun(5, [] {}) {
    // Loading ends in a callback, so the app has to run until it came. Only then are there songs
    // from which the category cache can be built.
    LoadForSample(Home(), [this] { isReady_ = true; });
    app.runUntil([this] { return isReady_; });
    PlayerDataService::Instance()->BuildCacheCategoryPosition();
    OpenDiscovery();
  }
  void OpenDiscovery() {
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::DISCOVERY));
    // The tab is made some frames after the message. Its rows may not exist yet, so they are
    // looked for before they are asked whether they are built.
    app.runUntil(
        [] { return FindOfType<DiscoveryScrollview>() && FindOfType<DiscoveryScrollview>()->IsBuilt(); });
    app.run(1);
  }
  static LayoutDiscovery& Tab() { return *FindOfType<LayoutDiscovery>(true); }
  static SearchLayout& Search() { return *Tab().searchLayout; }
  // The view in front, as the player sees it.
  static std::string Seen() {
    std::string seen;
    const auto add = [&](const Ref<CanvasGroup>& group, const char* name) {
      // A view counts when it is active and more than half visible. Two views left in front by
      // mistake therefore show up as two names.
      if (group->object().IsActive() && group->alpha > 0.5f) seen += name;
    };
    add(Tab().bigScrollGroup, "rows ");
    add(Tab().gridGroup, "grid ");
    add(Tab().songGroup, "songs ");
    for (size_t i = 0; i < 2; ++i) {
      // There are just two page objects for any number of artists in a chain, so the title tells
      // which artist is shown.
      if (Tab().suggestionGroup[i]->object().IsActive() && Tab().suggestionGroup[i]->alpha > 0.5f)
        seen += "page:" + Tab().suggestionList[i]->titleTxt->Text() + " ";
    }
    if (Tab().isShowSearch) seen += "search ";
    if (!StackViewController::Instance()->IsEmpty()) seen += "under a playlist ";
    // Cuts the last space; nothing is subtracted when no view was found.
    return seen.substr(0, seen.size() - !seen.empty());
  }
  // Goes through the home screen, as the back key does, so a step back from the rows can also
  // leave the tab.
  std::string Back() {
    Home().OnKeyBack();
    app.run(0.6);
    return Seen();
  }
  std::string Go(std::vector<std::string> paths) {
    // Both callbacks append, so a navigation that reported twice would read "yes yes" and not pass
    // for one answer.
    std::string answer;
    Home().Navigate({.mergeScene = MergeSceneType::DISCOVERY,
                     .paths = std::move(paths),
                     .onSuccess = [&] { answer += "yes "; },
                     .onFail = [&] { answer += "no "; }});
    app.run(1);
    return answer + Seen();
  }
  void OpenArtist(size_t place) {
    const auto artist = ConfigManager::Instance()->configArtistDiscovery->GetSortedArtist()[place];
    Tab().ShowArtist(artist, 1, Tab().artistModel, true);
  }
  // Sets the whole text and not one more letter, so a shorter text stands for deleting.
  void Type(const std::string& text) {
    Search().TextField->SetText(text);
    app.step(2);
  }
  // Songs are written as "name|" and artists as "(name)", in the order of the result rows, so one
  // text shows both kinds and their order.
  static std::string Rows() {
    std::string rows;
    for (const SearchResultItem& row : Search().rows()) {
      rows += row.dataSong ? row.dataSong->songName + "|" : "";
      for (const auto& artist : row.listdataArtist) rows += "(" + artist->name + ")";
    }
    return rows;
  }
  // As after a song.
  void LeaveHomeAndComeBack() {
    app.runUntil([] { return Tab().rows->IsBuilt(); });  // new songs may still be coming in
    // The tab is destroyed and made again from its template. Whatever the new one shows of the old
    // must have been kept outside of it.
    DestroyNow(Tab().object());
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Discovery"), &canvas).SetActive(true);
    app.run(1.5);
  }
  bool isReady_ = false;
};

}  // namespace

// The first half follows paths, where each Go starts from wherever the last one ended. The second
// half opens views by hand and takes them back one by one.
TEST(DiscoveryTab, OpensWhatAPathSaysAndGoesBackStepByStep) {
  Strolling run;
  EXPECT_EQ(run.Seen(), "rows");
  EXPECT_EQ(run.Go({"ALBUM"}), "yes grid");
  EXPECT_EQ(run.Go({"ALBUM", "5"}), "yes songs");
  // A path is followed as far as it can be. The unknown third part makes it fail, but the album
  // stays open; with an unknown album, next, the grid of albums stays.
  EXPECT_EQ(run.Go({"ALBUM", "5", "nothing"}), "no songs");
  EXPECT_EQ(run.Go({"ALBUM", "999"}), "no grid");
  EXPECT_EQ(run.Go({"GENRE"}), "yes grid");
  EXPECT_EQ(run.Go({"GENRE", "Jazz"}), "yes songs");
  EXPECT_EQ(run.Go({"GENRE", "Polka"}), "no grid");
  // "lud" is no artist's id, so it becomes a text to search for. The full id below opens the
  // artist's page instead.
  EXPECT_EQ(run.Go({"ARTIST", "lud"}), "yes search");
  EXPECT_EQ(run.Go({"ARTIST", "johann-pachelbel"}), "yes page:Johann Pachelbel");
  // An unknown first part fails and closes what was open.
  EXPECT_EQ(run.Go({"ELSEWHERE"}), "no rows");
  EXPECT_EQ(run.Go({"PLAYLIST"}), "yes grid");
  // There is no list of favourites yet, so the path ends at the grid. Once one is added, the same
  // path opens it over the rows.
  EXPECT_EQ(run.Go({"PLAYLIST", "FAVORITE"}), "no grid");
  Orvane::Playlist::PlaylistManager::Instance()->AddPlaylist({.name = "My favourites", .isFavorite = true});
  EXPECT_EQ(run.Go({"PLAYLIST", "FAVORITE"}), "yes rows under a playlist");
  EXPECT_EQ(run.Go({"PLAYLIST", "PREMIUM"}), "no grid");
  // The word has to match exactly.
  EXPECT_EQ(run.Go({"PLAYLIST", "favourite"}), "no grid");

  run.Go({"ELSEWHERE"});
  // Moves the header away, so that the check below shows that opening a view brings it back.
  run.Tab().MoveRectUp();
  run.app.run(0.1);
  EXPECT_EQ(run.Go({"ALBUM"}), "yes grid");
  EXPECT_EQ(run.Tab().header->alpha, 1) << "a view opens below the header";
  // Opened from the grid of albums, which therefore is the next stop on the way back.
  run.Tab().ShowAlbum(AlbumDiscoveryScrollview::FindAlbum("5"), 0, run.Tab().albumModel);
  run.app.run(0.6);
  // A second artist is asked for while the first page is still opening and must be ignored. The
  // one after the pause is accepted.
  run.OpenArtist(0);
  run.OpenArtist(3);  // too early: it is dropped
  run.app.run(0.6);
  run.OpenArtist(1);
  run.app.run(0.6);
  EXPECT_EQ(run.Seen(), "page:Traditional");
  run.Search().OnBtnClickTextfield();
  run.app.run(0.6);
  EXPECT_EQ(run.Seen(), "search");
  EXPECT_EQ(run.Back(), "page:Traditional");
  // Beethoven's page was opened before this one but isn't met again: after the search only the
  // page in front is left, and behind it comes the album.
  EXPECT_EQ(run.Back(), "songs");
  EXPECT_EQ(run.Back(), "grid");
  EXPECT_EQ(run.Back(), "rows");
  // From the rows there is nothing left to close, so this step leaves for the home tab.
  run.Back();
  EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);
}

TEST(DiscoveryTab, KeepsTheRightPageInFront) {
  Strolling run;
  // Three pages in a chain share two page objects, so the third takes over the one that the first
  // had.
  for (const size_t artist : {0, 1, 2}) {
    run.OpenArtist(artist);
    run.app.run(0.6);
  }
  run.Search().OnBtnClickTextfield();
  run.app.run(0.6);
  EXPECT_EQ(run.Back(), "page:Johann Pachelbel");
  run.OpenArtist(3);
  run.app.run(0.6);
  EXPECT_EQ(run.Seen(), "page:Scott Joplin");
  EXPECT_EQ(run.Back(), "page:Johann Pachelbel");

  // Left in the middle of a fade: afterwards pages open and close.
  run.OpenArtist(4);
  run.app.run(0.1);
  // Switching the tab off cuts the fade short. If it still counted as under way, the next artist
  // would be dropped as too early.
  run.Tab().object().SetActive(false);
  run.Tab().object().SetActive(true);
  run.OpenArtist(5);
  run.app.run(0.6);
  EXPECT_EQ(run.Seen(), "page:Wolfgang Amadeus Mozart");
  // The page whose fade was cut off still counts as opened and is found on the way back.
  EXPECT_EQ(run.Back(), "page:Edvard Grieg");

  // Who is known to the content service has a list instead.
  const auto known =
      std::make_shared<ConfigArtistDiscoveryItem>(ConfigArtistDiscoveryItem{.name = "Known", .qrdId = "7"});
  run.Tab().ShowArtist(known, 1, run.Tab().artistModel, true);
  run.app.run(0.6);
  EXPECT_EQ(run.Seen(), "songs");
  EXPECT_EQ(run.Back(), "rows");
}

TEST(DiscoveryTab, StandsWhereThePlayerLeftIt) {
  Strolling run;
  // Calls the tab directly and not through the home screen; the states below are about the tab
  // alone.
  const auto go = [&](std::vector<std::string> paths) {
    run.Tab().Navigate({.paths = std::move(paths)}), run.app.run(0.6);
  };
  const auto openAlbum = [&] {
    run.Tab().ShowAlbum(AlbumDiscoveryScrollview::FindAlbum("5"), 0, run.Tab().albumModel);
    run.app.run(0.6);
  };
  const auto openArtist = [&](size_t artist) { run.OpenArtist(artist), run.app.run(0.6); };
  // What is opened, and what is seen then and on the way back from it.
  const std::pair<std::function<void()>, const char*> kStates[] = {
      {[] {}, "rows"},
      {[&] { go({"ALBUM"}); }, "grid < rows"},
      {[&] {
         go({"ALBUM", "5"});
       },
       "songs < rows"},
      {[&] { go({"ALBUM"}), openAlbum(); }, "songs < grid < rows"},
      {[&] { openAlbum(), openArtist(0), openArtist(1); },
       "page:Traditional < page:Ludwig van Beethoven < songs < rows"},
      {[&] { openAlbum(), run.Search().DoSearch("lud"); }, "search < songs < rows"}};
  for (const auto& [open, way] : kStates) {
    open();
    run.app.run(0.6);
    // The rows are scrolled after the views were opened, so their place has to be kept even while
    // something covers them.
    run.Tab().rows->GoTo(200);
    run.LeaveHomeAndComeBack();
    EXPECT_EQ(run.Tab().rows->Place(), 200);
    // The kept place is used up once it was applied; otherwise a later opening would jump there
    // again.
    EXPECT_EQ(discoveryState().BigScrollY, DiscoveryState::kNothing);
    std::string seen = run.Seen();
    // OnKeyBack answers false when only the rows are left. That ends the loop and leaves a clean
    // start for the next case.
    while (run.Tab().OnKeyBack()) {
      run.app.run(0.6);
      seen += " < " + run.Seen();
    }
    EXPECT_EQ(seen, way);
  }

  // New songs come while an album covers the rows.
  openAlbum();
  // The news rebuilds the rows behind the album. Neither that nor the new tab afterwards may close
  // the album.
  MessageBus::Announce(Message(MessageBusType::SongListChanged));
  run.app.run(0.5);
  run.LeaveHomeAndComeBack();
  EXPECT_EQ(run.Seen(), "songs");
}

TEST(DiscoveryTab, RowsStandWhereTheyWereBehindAnAlbum) {
  Strolling run;
  std::vector<std::pair<ScrollView*, float>> moved;
  for (const auto& row : run.Tab().rows->rows()) {
    ScrollView& view = row->loopList->View();
    // A row that can't be scrolled as far as 150 would be stopped by its end, so it is left out.
    if (view.Range().x < 150) continue;
    view.SetOffset({150, 0});
    // The offset is read back rather than assumed, as the view may have adjusted it.
    moved.emplace_back(&view, view.Offset().x);
  }
  // Makes sure that the loop below has rows to compare.
  EXPECT_GT(moved.size(), 3u);
  run.app.step(2);
  run.Tab().ShowAlbum(AlbumDiscoveryScrollview::FindAlbum("5"), 0, run.Tab().albumModel);
  run.app.run(0.6);
  EXPECT_EQ(run.Back(), "rows");
  for (const auto& [view, place] : moved) EXPECT_NEAR(view->Offset().x, place, 0.5f) << view->Path();
}

// Few rows are there before the search is first seen.
TEST(DiscoveryTab, EndsWhatAListPlayedWithIt) {
  // A song from home sounds first. Each card of the list then replaces it, and closing the list
  // has to bring it back.
  Strolling run;
  const auto heard = [&run] {
    // Three seconds let the sound change over before it is asked which song is heard and lit.
    run.app.run(3);
    return HeardAndLit();
  };
  AudioEffectManager::Instance()->PlayBGwithCache(run.Song(3));
  const std::string home = heard();
  EXPECT_EQ(home, std::to_string(run.Song(3)->GetIndexSong()));
  run.Tab().ShowSongList({.title = "Two", .data = {run.Song(5), run.Song(6)}});
  run.app.run(1);
  // Asks each card for its own song, so the order in which the cards are found doesn't matter.
  for (SongCardUGUI* const card : run.Tab().songList->object().GetAllInChildren<SongCardUGUI>()) {
    card->OnSongCardClick();
    EXPECT_EQ(heard(), std::to_string(card->Model()->GetIndexSong()));
  }
  run.Back();
  EXPECT_EQ(heard(), home);
}

TEST(DiscoveryTab, GoesBackToASearchWithoutTheHintBeforeIt) {
  Strolling run;
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  // The canvas is off while the search is made and begun, so DoSearch runs before the screen was
  // ever shown. What the screen sets up at its first showing must not put the hint back over the
  // results.
  canvas.SetActive(false);
  SearchLayout& search =
      *Instantiate(*LoadResource<Template>("templates/discovery/Search"), &canvas).Get<SearchLayout>();
  search.DoSearch("lud");
  canvas.SetActive(true);
  run.app.step(2);
  EXPECT_TRUE(search.LayoutSearchSong->isVisible());
  EXPECT_FALSE(search.BlankLayoutPreSearch->isVisible());
}

// The row below them has no songs yet.
TEST(DiscoveryTab, OpensTheArtistThatANewPlayerTouches) {
  Strolling run;
  const SceneObject& artist = FindOfType<ArtistDiscoveryItem>()->object();
  ScrollView& rows = *run.Tab().rows->bigScroll;
  // Scrolls the artist's card into view before the touch. Places below have a negative y while the
  // offset grows downwards, hence the -1.
  rows.SetOffset({0, rows.object().ToLocal(artist.Position()).y * -1});
  run.app.run(1);
  run.app.tap(artist);
  run.app.run(1);
  // Touching an artist's card leads to the search here, not to a page.
  EXPECT_EQ(run.Seen(), "search");
}

TEST(DiscoveryTab, KeepsTheEndOfALongPageAndItsArtists) {
  Strolling run;
  std::vector<SongRow> songs;
  for (size_t song = 0; song < 30; ++song) songs.push_back(run.Song(song));
  // The catalogue's own record is changed here, since the rows are shared pointers.
  songs.front()->artistId = "ludwig-van-beethoven";
  run.Tab().ShowSuggestionList("Long", songs);
  run.app.run(0.6);
  SuggestionListDiscovery& page = *run.Tab().suggestionList[0];
  // The songs take the places 0 to 29, so 30 is the row after them, which holds the strip of
  // artists.
  page.list->MoveTo(30);
  run.app.step(2);
  // Looked up anew at each use, because the row with the strip can be given up and made again
  // while the list scrolls.
  const auto strip = [&page]() -> const RecyclingList& {
    return *page.object().GetInChildren<SuggestionArtistDiscovery>()->list;
  };
  const_cast<RecyclingList&>(strip()).MoveTo(3);
  run.app.step(2);
  const auto artists = strip().Place();
  // The strip has to be moved away from its start, or a strip that was simply reset would pass the
  // comparisons below.
  EXPECT_GT(artists.first, 1);
  const float place = page.list->View().Offset().y;
  // Scrolling to the top and back takes the last row out of sight, and its strip has to return to
  // the same place.
  page.list->MoveTo(0);
  run.app.step(2);
  page.list->MoveTo(30);
  run.app.step(2);
  EXPECT_EQ(strip().Place(), artists);

  // The same after another page was opened and closed: now the page's own offset has to hold as
  // well.
  run.OpenArtist(1);
  run.app.run(0.6);
  run.Back();
  run.app.step(2);
  EXPECT_NEAR(page.list->View().Offset().y, place, 1);
  EXPECT_EQ(strip().Place(), artists);
}

TEST(DiscoveryTab, HeaderFollowsTheFingerAndNoRowThatComesAbove) {
  Strolling run;
  std::vector<SongRow> songs;
  for (size_t song = 0; song < 30; ++song) songs.push_back(run.Song(song));
  // Its card is larger than the others.
  SongOfTheDay::Instance()->songOfTheDayID = {songs[10]->id, songs[10]->qrdID};
  run.Tab().ShowSongList({.pos = {12, 150}, .title = "Long", .data = songs});
  run.app.run(0.6);
  RecyclingList& list = *run.Tab().songList->list;
  // The finger works in screen points, so the middle of the list is converted through the canvas
  // that shows it.
  const Vec2 middle =
      list.object().GetInParents<Canvas>()->ShownBy()->ToScreen(list.object().Position()).XY();
  // Down, up and down again: a drag upwards hides the header and one downwards shows it. The first
  // pass starts at the top, where the header must simply stay.
  for (const bool isFolded : {false, true, false}) {
    FingerDown(1, middle);
    // 70 units in steps of one per frame, slow enough for a row to come in above during the drag.
    // The header must follow the finger and not the shift which such a row causes.
    for (float way = 0; way <= 70; ++way) {
      run.app.step();
      FingerMove(1, middle + Vec2(0, isFolded ? way : -way));
    }
    FingerUp(1);
    run.app.run(0.6);
    EXPECT_EQ(run.Tab().header->alpha, isFolded ? 0 : 1);
    // With the header out, the larger card has to be among the rows laid out, or the drag would
    // not meet the case that is tested.
    EXPECT_TRUE(isFolded || list.ShownItem(10));
  }
}

TEST(DiscoveryTab, PointsAtTheSearchOnce) {
  Strolling run;
  run.Enter("AB_ONBOARDING");
  OnboardingManager& hints = *OnboardingManager::Instance();
  hints.CanShowOnboarding = true;
  const auto isPointed = [&hints] { return hints.IsShowing(); };
  run.LeaveHomeAndComeBack();
  // Stops the test if the hint never comes, since what follows is about closing it.
  ASSERT_TRUE(run.app.runUntil(isPointed, 3));
  // The hint must leave the search itself open to a touch.
  EXPECT_TRUE(IsInteractable(*run.Search().BtnTextField));
  KeyDown("Escape");
  run.app.step(2);
  EXPECT_FALSE(isPointed());
  // Closing the hint counts as having seen it, so a new tab waits the same three seconds in vain.
  run.LeaveHomeAndComeBack();
  EXPECT_FALSE(run.app.runUntil(isPointed, 3));
}

TEST(DiscoveryTab, RowsFollowTheDocumentAndTheFavourites) {
  Layout2020Config layout{
      .data = {{.id = 1, .pos = 3}, {.id = 25, .name = "difficulty", .pos = 1}, {.id = 2, .pos = 2}}};
  Strolling run;
  const auto order = [](Layout2020Config& rows) {
    // Called twice on purpose: a second pass must not add the extra row again.
    rows.Arrange();
    rows.Arrange();
    std::string ids;
    for (const DiscoveryCateModel& row : rows.data) ids += std::to_string(row.id) + " ";
    return ids;
  };
  // The positions 1, 2 and 3 put 25 before 2 and 1, and 26 is inserted right behind 25.
  EXPECT_EQ(order(layout), "25 26 2 1 ");  // the new songs come after the difficulties, once
  Layout2020Config withoutNew{.data = {{.id = 25, .name = "difficulty", .pos = 2}, {.id = 1, .pos = 1}}};
  // This layout has no row with the id 2, and no 26 is added to it. The positions alone decide, so
  // 1 comes before 25.
  EXPECT_EQ(order(withoutNew), "1 25 ");

  const auto names = [&] {
    std::string seen;
    for (const auto& row : run.Tab().rows->rows()) {
      // Rows without anything to show stay in the list but are inactive, so only the active ones
      // are named.
      if (row->object().IsActive()) seen += row->GetCateName() + " ";
    }
    return seen;
  };
  const std::string kRows =
      "recently_played popular My Playlists albums playlists_for_you difficulty New songs genres "
      "artists crowns unlocked ";
  EXPECT_EQ(names(), kRows);
  const SongRow song = run.Song(2);
  // Kept to show below that the content grows with the row of favourites and shrinks back to
  // exactly this height.
  const float height = RectOf(*run.Tab().rows->bigScroll->content).Height();
  Profile().SetFavorite(song.get(), true, "");
  run.app.run(0.2);
  EXPECT_EQ(names(), kRows + "favourites ");
  EXPECT_GT(RectOf(*run.Tab().rows->bigScroll->content).Height(), height);
  Profile().SetFavorite(song.get(), false, "");
  run.app.run(0.2);
  EXPECT_EQ(names(), kRows);
  EXPECT_EQ(RectOf(*run.Tab().rows->bigScroll->content).Height(), height);
}

TEST(DiscoveryTab, OffersAnAlbumUntilItIsHeld) {
  Strolling run;
  PlayerDataService::Instance()->AddRuby(1000);
  const auto& albums = ConfigManager::Instance()->configSongPack->GetSortedPack();
  for (const auto& album : albums) {
    // Only albums that are sold for diamonds are gone through, and the rubies added above pay for
    // them.
    if (album->TypeP() != TypesPack::DIAMOND) continue;
    EXPECT_TRUE(FindOfType<SongPackPromoteView>(true)->object().IsActive());
    ASSERT_TRUE(BuyAlbum(album, ""));
    run.app.run(0.6);  // prices rest after a sale
    // The offer goes as soon as its album is held. It isn't replaced on the spot; the next one
    // comes with a new tab.
    EXPECT_FALSE(FindOfType<SongPackPromoteView>(true)->object().IsActive());
    run.LeaveHomeAndComeBack();  // to the next one
  }
  // After the last purchase even a new tab has nothing more to offer.
  EXPECT_FALSE(FindOfType<SongPackPromoteView>(true)->object().IsActive());
}

TEST(DiscoveryTab, ShowsANewPlaylistAmongAll) {
  Strolling run;
  // The row of playlists may lie below the screen, and a tap needs the card in sight.
  run.Tab().rows->ScrollTo(*FindOfType<Orvane::Playlist::UI::PlaylistDiscoveryScrollview>());
  run.app.step(2);
  const SceneObject& card = FindOfType<Orvane::Playlist::UI::PlaylistGridView>()->object();
  // Two presses 0.1 seconds apart, the second while the view still opens. It must not open a
  // second one.
  for (int press = 0; press < 2; ++press) run.app.tap(card), run.app.run(0.1);
  run.app.run(1);
  FindOfType<Orvane::Playlist::UI::CreatePlaylistViewController>()->ButtonDone_OnClick();
  run.app.run(1);
  EXPECT_EQ(run.Seen(), "grid under a playlist");
  // The search for its songs, then the playlist itself.
  for (int view = 0; view < 2; ++view) StackViewController::Instance()->TakeBack(), run.app.run(0.5);
  // Two steps empty the stack. A second view from the double press would still lie there, and Seen
  // would say so.
  EXPECT_EQ(run.Seen(), "grid") << "though it was pressed twice";
  const int count = Orvane::Playlist::PlaylistManager::Instance()->Count();
  EXPECT_EQ(run.Tab().gridList->playedTxt->Text(), std::to_string(count) + "/100");
}

TEST(DiscoveryTab, HearsWhatHappensElsewhere) {
  Strolling run;
  const auto row = [&](E_DISCOVERY kind) {
    // The result isn't compared with the end, so the kind asked for must be among the rows.
    return std::ranges::find(run.Tab().rows->rows(), kind, &BaseDiscoveryScrollview::Kind)->Get();
  };
  auto& lists = *Orvane::Playlist::PlaylistManager::Instance();
  const auto faces = std::make_shared<ConfigPlaylistIcon>();
  faces->AppendConfigFromData(LoadResource<TextAsset>("Cantrel_Playlist_Icon")->text);
  ConfigManager::Instance()->configPlaylistIcons = faces;
  run.app.run(0.2);
  const auto ids = [&](size_t song) { return run.Song(song)->qrdID; };
  // Favourites are songs 0 and 1, and the own list begins with song 0. Then the favourites lose
  // song 0 and the own list gains song 1, so the two are changed in opposite ways.
  for (const size_t song : {0, 1}) Profile().SetFavorite(run.Song(song).get(), true, "");
  const std::string own = lists.AddPlaylist({.name = "P", .songIds = {ids(0)}}).id;
  run.app.run(0.2);
  lists.RemoveSongFromPlaylist(lists.GetFavorites()->id, ids(0));
  lists.AddSongToPlaylist(own, ids(1));
  run.app.run(0.2);
  // The change was made on the playlist, yet the row of favourites has to follow: only song 1 is
  // left.
  EXPECT_EQ(dynamic_cast<SongDiscoveryScrollview&>(*row(E_DISCOVERY::FAVORITE)).Songs().size(), 1u);
  dynamic_cast<SongDiscoveryScrollview&>(*row(E_DISCOVERY::FAVORITE)).OnSeeAllClicked();
  run.app.run(0.6);
  Profile().SetFavorite(run.Song(2).get(), true, "");  // on another device
  // The list is open while the favourites change, and this message makes it read them again: songs
  // 1 and 2.
  MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
  run.app.step(2);
  EXPECT_EQ(run.Tab().songList->list->Count(), 2);
  EXPECT_EQ(run.Back(), "rows");

  std::string counts;
  const RecyclingList& cards = *row(E_DISCOVERY::MY_PLAYLISTS)->loopList;
  for (int i = 1; i < 3; ++i)
    counts += cards.ShownItem(i)->Get<Orvane::Playlist::UI::PlaylistGridView>()->quantity->Text() + " ";
  // Both lists hold two songs by now: the favourites 1 and 2, the own list 0 and 1.
  EXPECT_EQ(counts, "2/100 2/100 ");

  const RecyclingList& popular = *row(E_DISCOVERY::POPULAR_SONG)->loopList;
  // The rim is held from before the announcement on, so the card already on the screen has to
  // light up, not one made later.
  const SceneObject& rim = *popular.ShownItem(0)->Get<SongDiscoveryItem>()->sotdRim;
  EXPECT_FALSE(rim.IsActive());
  const SongRow first = dynamic_cast<SongDiscoveryScrollview&>(*row(E_DISCOVERY::POPULAR_SONG)).Songs()[0];
  SongOfTheDay::Instance()->songOfTheDayID = {first->id, first->qrdID};
  SongOfTheDay::Instance()->OnSetSOTD(SongOfTheDay::Instance()->songOfTheDayID);
  EXPECT_TRUE(rim.IsActive());
}

TEST(DiscoveryTab, NamesADifficultyInThePlayersLanguage) {
  Strolling run;
  auto& levels = *FindOfType<Orvane::DifficultyScrollView>(true);
  run.Go({"ALBUM"});
  Localization::SetLanguage("Japanese");
  run.app.run(0.2);
  // A change of language closes the open grid, since its title would stay in the old language.
  EXPECT_EQ(run.Seen(), "rows") << "a list keeps the title that it was opened with";
  EXPECT_EQ(levels.loopList->ShownItem(0)->Get<Orvane::DifficultyItem>()->difficultyText->Text(), "やさしい");
  // Opened after the change, the list takes its title from the new language.
  levels.OnItemClicked(Orvane::DifficultyState::EASY);
  run.app.run(1);
  EXPECT_EQ(run.Tab().songList->titleTxt->Text(), "やさしい");
}

TEST(Search, FollowsTheFingersAndTellsHowItEnded) {
  Strolling run;
  ASSERT_TRUE(run.app.tap("Rest"));
  run.app.run(0.5);
  EXPECT_EQ(run.Seen(), "search");
  // Events from the start-up are dropped, so that the counts below begin at zero.
  localSink().clear();
  const auto sent = [](const char* event) { return std::ranges::count(SentEvents(), event); };
  for (const char* const text : {"l", "lu", "lud"}) run.Type(text);
  EXPECT_TRUE(run.Rows().starts_with("(Ludwig van Beethoven)Ode to Joy|Für Elise|Pathétique: Adagio|"))
      << run.Rows();
  // Typing alone sends nothing. The event comes once the text has rested, and so once for the
  // three letters.
  EXPECT_EQ(sent("search"), 0);
  run.app.run(1.2);
  EXPECT_EQ(sent("search"), 1);

  // Deleting one letter doesn't end the search yet; going back as far as "l" does, and its event
  // is sent then.
  run.Type("lu");
  EXPECT_EQ(sent("song_search"), 0);
  run.Type("l");
  EXPECT_EQ(sent("song_search"), 1);
  run.Type("lu"), run.Type("lud");
  run.Search().OnResultTapped();
  // A second tap on the same results must not report them again, so the count goes from 1 to 2 and
  // not to 3.
  run.Search().OnResultTapped();
  EXPECT_EQ(sent("song_search"), 2);

  run.Type("x");
  EXPECT_EQ(run.Rows(), "");
  EXPECT_TRUE(run.Search().noResult->IsActiveInHierarchy());
  // Unlike "x", which finds nothing, this text brings the whole list of 63 rows.
  run.Type("_");
  EXPECT_EQ(run.Search().rows().size(), 63u);
}

TEST(DiscoveryTab, FillsItsRowsFromWhatThePlayerDid) {
  Strolling run;
  PlayerDataModel& profile = Profile();
  // The stars are id % 4: none for 4, one for 1 and 5, three for 3.
  for (const int id : {4, 1, 3, 999, 5}) {  // 4 was lost without a star, 999 no longer exists
    profile.AddSongPlayed(id, "");
    profile.SetSongData(std::to_string(id),
                        std::make_shared<PlayerSongModel>(id, 0, id % 4, 100, 100, false, ""));
    // A second between the songs gives each its own time, on which the order of the recent ones
    // rests.
    run.app.run(1);
  }
  for (const int id : {2, 4, 6})
    profile.SetFavorite(ConfigManager::Instance()->configSongData()->GetSongDataItemById(id).get(), true, "");
  // A copy, compared at the end: filling the rows must not reorder or change the player's own
  // list.
  const std::vector<std::string> favourites = profile.GetListIdSongFavourite();
  PlayerDataService::Instance()->BuildCacheCategoryPosition();

  // A limit of 0 means no limit. The recent songs come latest first and without 999, the
  // favourites likewise in reverse. NEAR_3_STAR takes those with one star, 5 and 1, but neither
  // the full 3 nor the 4 without any. CROWNS begins with the three stars of song 3 and leaves out
  // 4.
  const std::tuple<E_DISCOVERY, int, const char*> kRows[] = {
      {E_DISCOVERY::RECENTLY_PLAY, 0, "5 3 1 4"}, {E_DISCOVERY::RECENTLY_PLAY, 2, "5 3"},
      {E_DISCOVERY::FAVORITE, 0, "6 4 2"},        {E_DISCOVERY::FAVORITE, 2, "6 4"},
      {E_DISCOVERY::NEAR_3_STAR, 0, "5 1"},       {E_DISCOVERY::CROWNS, 0, "3 1 5"},
      {E_DISCOVERY::NEW_SONGS, 20, "13 14 10"},   {E_DISCOVERY::POPULAR_SONG, 4, "2 6 8 7"},
      {E_DISCOVERY::MY_PLAYLISTS, 0, ""}};
  for (const auto& [kind, limit, expected] : kRows) {
    std::string ids;
    for (const SongRow& song : SongsOfRow(kind, limit)) ids += (ids.empty() ? "" : " ") + song->IdToString();
    EXPECT_EQ(ids, expected) << int(kind) << " " << limit;
  }
  EXPECT_EQ(profile.GetListIdSongFavourite(), favourites);
}

TEST(DiscoveryTab, ShowsBegunAlbumsFirstAndTwoOnACard) {
  Strolling run;
  for (const int id : {13, 14, 7}) {  // all of the house's album, one of another
    Profile().SetSongData(std::to_string(id),
                          std::make_shared<PlayerSongModel>(id, 0, 1, 100, 100, false, ""));
  }
  // The row sorts albums by counts from this cache, so it has to be built after the songs were
  // added and before Refresh.
  PlayerDataService::Instance()->BuildCacheCategoryPosition();
  AlbumDiscoveryScrollview& row = *FindOfType<AlbumDiscoveryScrollview>();
  row.Refresh();
  run.app.step(2);
  ASSERT_EQ(row.albums().size(), 10u);
  // Two albums share a card, so ten make five.
  EXPECT_EQ(row.loopList->Count(), 5);
  // A completed album goes to the end and a begun one comes to the front.
  EXPECT_EQ(row.albums().back()->albumName, "House Music");
  EXPECT_EQ(row.albums().front()->albumName, "New songs");
  row.loopList->MoveTo(4);
  run.app.step(2);
  const auto& pair = row.loopList->ShownItem(4)->Get<Orvane::DoubleAlbumDiscoveryItem>()->albumDiscoveryItems;
  EXPECT_TRUE(pair[0]->object().IsActive());
  // The second half of the last card is shown only if the number of albums is even.
  EXPECT_EQ(pair[1]->object().IsActive(), row.albums().size() % 2 == 0);
}

TEST(DiscoveryTab, LaysOutGridsAndArtistPages) {
  Strolling run;
  GridListDiscovery& grid = *run.Tab().gridList;
  for (const float width : {588.0f, 1176.0f}) {
    // With both anchors in one point the width no longer depends on the parent, and SetWidth gives
    // exactly the size asked for.
    RectOf(grid.object()).anchorMin.x = RectOf(grid.object()).anchorMax.x = 0.5f;
    RectOf(grid.object()).SetWidth(width);
    grid.InitGrid({.album = ConfigManager::Instance()->configSongPack->GetSortedPack()});
    run.app.step(2);
    // 588 is the width at scale 1. At 1176 the cards are 436 high and the padding is 26, while the
    // gap between columns stays at 20.
    const float scale = width / 588;
    EXPECT_EQ(RectOf(*grid.gridList->ShownItem(0)).Height(), 218 * scale);
    EXPECT_EQ(grid.gridList->padding.left, 13 * scale);
    EXPECT_EQ(grid.gridList->columnSpacing, 20);
  }

  const auto& artists = ConfigManager::Instance()->configArtistDiscovery->GetSortedArtist();
  SuggestionListDiscovery& page = *run.Tab().suggestionList[0];
  std::vector<SongRow> songs;
  for (size_t song = 0; songs.size() < 3; ++song) {
    // The card of the song of the day is larger and would shift the rows that are measured below,
    // so it is passed over.
    if (!SongOfTheDay::Instance()->IsSongOfTheDay("", run.Song(song)->id)) songs.push_back(run.Song(song));
  }
  run.Tab().ShowSuggestionList("Three", songs);
  run.app.run(0.6);
  const auto topOf = [&](const SceneObject& row) {
    const UiRect& rect = RectOf(row);
    // Measures the top edge of a row within the content, where y is 0 at the top and falls
    // downwards; rounding takes away float noise.
    return std::lround(page.list->View().content->ToLocal(row.ToWorld({0, rect.Local().Top(), 0})).y);
  };
  // The rows begin 10 below the top and follow each other every 154: -10, -164, -318.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(topOf(*page.list->ShownItem(i)), -154 * i - 10);
  // The three rows end at 10 + 3 * 154 = 472, and "Below" begins 10 further down.
  EXPECT_EQ(topOf(*page.list->ShownItem(3)->Find("Below")), -482);
  EXPECT_EQ(RectOf(*page.list->View().content).Height(), 752);

  // On the third page in a chain the first two artists stand last.
  run.Tab().ResetState();
  for (const size_t artist : {0, 1, 2}) {
    run.OpenArtist(artist);
    run.app.run(0.6);
  }
  const auto& others =
      run.Tab().suggestionList[0]->object().GetInChildren<SuggestionArtistDiscovery>()->artists();
  // The page leaves out its own artist. The two visited before it are moved to the end, in the
  // order in which they were opened.
  ASSERT_EQ(others.size(), artists.size() - 1);
  EXPECT_EQ(others[others.size() - 2], artists[0]);
  EXPECT_EQ(others.back(), artists[1]);

  SceneObject& rows = *run.Tab().rows->bigScroll->content;
  while (!rows.children().empty()) DestroyNow(*rows.children()[0]);
  for (const float height : {300.0f, 200.0f, 250.0f})
    RectOf(Instantiate(*LoadResource<Template>("kit/Card"), &rows)).SetHeight(height);
  ForceLayout(rows);
  // The cards add up to 300 + 200 + 250 = 750, and the other 60 are the space around and between
  // them.
  EXPECT_EQ(RectOf(rows).Height(), 810);
}

TEST(DiscoveryTab, CountsACardThatWasLookedAtForTwoSeconds) {
  Strolling run;
  const auto impressions = [&](double seconds) {
    // Switching the tab off and on starts the watching anew, so each call measures its own stretch
    // of time.
    run.Tab().object().SetActive(false);
    run.Tab().object().SetActive(true);
    run.app.step(3);
    // Cleared after the first frames, so that only events from the measured time are counted.
    localSink().clear();
    run.app.run(seconds);
    return std::ranges::count(SentEvents(), "song_impression");
  };
  // 1.8 seconds stay just below the two that a card must be looked at, and 2.1 just above.
  EXPECT_EQ(impressions(1.8), 0);
  const auto seen = impressions(2.1);
  EXPECT_GT(seen, 0);
  // Looking longer adds nothing: a card counts once for each time it comes into view.
  EXPECT_EQ(impressions(5), seen);
  // With a popup in front the cards aren't looked at, though the tab below is still active.
  SV_Root::Instance()->LoadScreen("ThanksPopUp");
  run.app.run(0.5);
  EXPECT_EQ(impressions(3), 0);
}

TEST(Genres, StandInTheirOrder) {
  TestApp app;
  const auto sorted = [](const char* settings) {
    ConfigManager::Instance()->configsFrb->genreConfig = FeatureRecord(Json::Parse(settings).value);
    // The sorted genres are cached, so without this the settings of the former call would be used.
    GenreController::ClearGenreData();
    std::string keys;
    for (const auto& genre : GenreController::SortedGenre()) keys += genre->genre + " ";
    return keys;
  };
  // Sorted by the first number: b 1, d 2, a 3. The unreadable order of c puts it last, and
  // "history", which has none, doesn't appear.
  EXPECT_EQ(
      sorted(
          R"({"genreInfos": [{"genre": "a", "order": "3"}, {"genre": "b", "order": "1|5"}, {"genre": "history"},
                                      {"genre": "c", "order": "x"}, {"genre": "d", "order": "2"}]})"),
      "b d a c ");
  // "1|5" holds two orders; index 1 asks for the second.
  EXPECT_EQ(GenreController::GetGenreConfigInfo("b")->GetOrder(1), 5);
  EXPECT_EQ(sorted(R"({"genreInfos": []})"), "");
  EXPECT_EQ(GenreController::Picture("jazz-icon"), "jar:genre/jazz-icon.png");
  // A name that leads out of the picture folder gives no path.
  EXPECT_EQ(GenreController::Picture("../jazz"), "");
}

TEST(Search, TellsItsResultsOnce) {
  Strolling run;
  run.Search().DoSearch("lud");
  run.app.step(2);
  localSink().clear();
  run.Search().OnResultTapped();
  // Leaving the tab also ends the search, but its results were already reported by the tap, so no
  // second event may follow.
  run.Tab().object().SetActive(false);
  run.app.step(2);
  EXPECT_EQ(std::ranges::count(SentEvents(), "song_search"), 1);
  EXPECT_NE(ScenePopupTracking::Current(), "search") << "later songs don't come from there";
  std::string ids;
  // Each result has a parameter of its own, named by its position, so the text shows the order
  // too: the artist first, then the songs.
  for (const auto& param : localSink().last("song_search").params) {
    if (param.name.starts_with("result_id_pos_")) ids += param.value.ToText() + " ";
  }
  EXPECT_EQ(ids, "artist:ludwig-van-beethoven song:1 song:5 song:51 song:62 ");
}

TEST(Search, KnowsTheNetworkTheChildAndItsPlace) {
  Strolling run;
  SetReachability(Reachability::None);
  run.Search().DoSearch("_");
  run.app.step(2);
  const int last = int(run.Search().rows().size());
  RecyclingList& list = *run.Search().ListSongSearch;
  // One cell more than there are results, at the end of the list.
  EXPECT_EQ(list.Count(), last + 1);
  // The last cell is chosen when it is made and not when the search runs, so the network coming
  // back in between must show in it.
  SetReachability(Reachability::LocalNetwork);  // before its last cell is made
  list.MoveTo(last);
  run.app.step(2);
  EXPECT_EQ(list.ShownItem(last)->name(), "LoadMore");

  // A place in a long list, also in a search that begins before the screen's first frame.
  const auto table = std::make_shared<ConfigSongData>();
  table->ManualParseFromString(songs::MadeSongList(100));
  // The table has to be known to the manager and to the summary before the message goes out, since
  // its listeners read them at once.
  const auto useTable = [&] {
    ConfigManager::Instance()->SetConfigSongData(table);
    ConfigManager::Instance()->ConfigSongDataSummary->Register(table->records, SongConfigType::Main);
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::SongListChanged));
  };
  useTable();
  run.Search().DoSearch("_");
  run.app.step(2);
  // The place is a pair, the row 40 and an offset of 30, and it has to survive both the jump and a
  // newly made screen.
  run.Search().Jump({40, 30});
  run.app.step(2);
  EXPECT_EQ(run.Search().GetSongOffset(), Vec2(40, 30));
  run.LeaveHomeAndComeBack();
  EXPECT_EQ(run.Search().GetSongOffset(), Vec2(40, 30));

  SetKidMode(true);
  // Shortens the shared table itself, so it has to be registered again before anyone searches in
  // it.
  table->records.resize(3);
  useTable();
  whoPlays().Tell(AnotherPlays::KidMode);
  run.Search().DoSearch("_");
  ASSERT_EQ(run.Search().rows().size(), 3u);
  // In kid mode the search gives songs alone, so no row may be one of artists.
  for (const SearchResultItem& row : run.Search().rows()) EXPECT_TRUE(row.dataSong);
}
