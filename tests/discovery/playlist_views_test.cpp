// Playlists as a player uses them, over home and through songs.

#include <gmock/gmock.h>

#include "cards/card_questions.h"
#include "discovery/playlists/add_to_playlist_view_controller.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/playlist_result_component.h"
#include "discovery/playlists/playlist_tutorial.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/save_playlist_view_controller.h"
#include "discovery/playlists/search_song_to_add_view_controller.h"
#include "discovery/playlists/share_playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/search/song_list_search_cache.h"
#include "engine/input/clipboard.h"
#include "engine/net/http_peer.h"
#include "home/heard_and_lit.h"
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playlists/model/config_playlist_icon.h"
#include "results/screen/result_scene_controller.h"
#include "services/local_sink.h"
#include "session/run_result.h"
#include "session/song_of_the_day.h"
#include "ui/toast_message.h"

using namespace Orvane::Playlist;
using namespace Orvane::Playlist::UI;
using testing::ElementsAre;

namespace {

struct PlaylistsAtHome : HomeRun {
  using Ids = std::vector<std::string>;
  StackViewController& stack = *StackViewController::Instance();
  PlaylistManager& lists = *PlaylistManager::Instance();

  // HomeRun is the base, so it is built before stack and lists ask for their instances. What must
  // be in place earlier, such as a settings file, goes into prepare.
  explicit PlaylistsAtHome(const std::function<void()>& prepare = [] {}) : HomeRun(4, prepare) {
    const auto faces = std::make_shared<ConfigPlaylistIcon>();
    faces->AppendConfigFromData(LoadResource<TextAsset>("Cantrel_Playlist_Icon")->text);
    ConfigManager::Instance()->configPlaylistIcons = faces;
    // Loading nothing still leaves the favourites, so Count() is 1 before a test adds a list.
    lists.Load({});
    for (const char* tip : {"playlistTutorialPlay", "playlistTutorialShuffle", "playlistTutorialSelect",
                            "playlistTutorialSave"})
      preferences().SetInt(tip, 1);
    // Popups that come up with home are closed one after another. The second of app time after
    // each lets a following one appear while the loop still looks.
    app.run(1);
    while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), app.run(1);
  }
  Ids SongIds(size_t count) const {
    Ids ids;
    for (size_t i = 0; i < count; ++i) ids.push_back(Song(i)->qrdID);
    return ids;
  }
  std::string Add(const std::string& name, Ids ids) {
    return lists.AddPlaylist({.name = name, .songIds = std::move(ids)}).id;
  }
  void ClosePopups() {
    // The wait comes before the loop, so that a popup about to open is already there when
    // HavePopup is first asked.
    app.run(0.2);
    while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), app.run(0.5);
  }
  // Plays a list of three songs as far as the result of the first.
  void EndFirstOfAList() {
    // Leaves the result of Song(0) on screen, with Song(1) as the next one and its countdown still
    // running.
    PlaylistViewController::Create(Add("P", SongIds(3)), "");
    Top<PlaylistViewController>().PressPlayButton();
    EndSong();
    ClosePopups();
  }
  // Waits half a second first, so that a view just opened or closed has settled. It throws when
  // the top view has another type or the stack is empty, because a reference can't stand for
  // "none"; the test ends there instead of going on with the wrong view.
  template <class View>
  View& Top() {
    app.run(0.5);
    View* const view = dynamic_cast<View*>(stack.Peek());
    if (!view) throw std::runtime_error("another view is open");
    return *view;
  }
  // Looks at once, without the wait that Top has, and gives "" for an empty stack. Tests use that
  // to say that no playlist view is open.
  std::string TopName() const { return stack.Peek() ? stack.Peek()->object().name() : ""; }
  void Back() {
    inputEvents().back();
    app.run(0.5);
  }
  // A button that can't be tapped is reported, but the test goes on. The wait after the tap gives
  // the view it opens or closes time to move.
  void Answer(const char* button) {
    app.run(0.5);
    EXPECT_TRUE(app.tap(button));
    app.run(0.5);
  }
  // The song that is chosen ends.
  void EndSong() {
    // An ASSERT in here leaves EndSong and not the test that called it.
    ASSERT_TRUE(app.runUntil([] { return IsShown("GamePlay"); }));
    auto run = std::make_shared<RunResult>();
    run->song = GlobalService::Instance()->CurrentSongPlay();
    // The run carries nothing but its song. It is booked before ResultUI is opened, so it is in
    // place by the time that screen comes up.
    BookLastRun(run);
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
    ASSERT_TRUE(app.runUntil([] { return IsShown("ResultUI"); }));
  }
  // What the content service answers, when it does.
  PlaylistQuestions::Answer answer;
  // Nothing is answered by itself: the callback is kept until the test calls answer, which lets a
  // test change things while the question is open. A later question replaces the kept callback, so
  // answer belongs to the latest one.
  void Connect() {
    SetReachability(Reachability::LocalNetwork);
    AskedByPlaylists().isContentSetUp.Anew() = [] { return true; };
    AskedByPlaylists().getSongsByIds.Anew() = [this](const Ids&, PlaylistQuestions::Answer told) {
      answer = told;
    };
  }
};

}  // namespace

TEST(PlaylistViews, MakeFillAndChangeAPlaylist) {
  PlaylistsAtHome run;
  CreatePlaylistViewController::Create("", "", "");
  auto& create = run.Top<CreatePlaylistViewController>();
  TextTyped("Rain");  // in place of the suggested name
  run.app.step(2);
  EXPECT_EQ(create.playlistName->Text(), "Rain");
  run.Answer("Done");
  EXPECT_EQ(run.TopName(), "SearchSongToAddViewController(Clone)") << "a new playlist wants songs";
  auto& picker = run.Top<SearchSongToAddViewController>();
  // Rows 0, 1 and 2 are picked, then a second click on row 1 takes it back. That is why the
  // playlist ends up with songs 0 and 2.
  for (int row = 0; row < 3; ++row) picker.list->ShownItem(row)->Get<AddSongCardView>()->Button_OnClick();
  picker.list->ShownItem(1)->Get<AddSongCardView>()->Button_OnClick();
  run.Answer("Done");

  auto& view = run.Top<PlaylistViewController>();
  EXPECT_THAT(view.Model()->songIds, ElementsAre(run.Song(0)->qrdID, run.Song(2)->qrdID));
  EXPECT_EQ(view.list->Count(), 2);
  view.RemoveMode_OnClick();
  run.app.step(2);
  SongCardUGUI& card = *view.list->ShownItem(0)->GetInChildren<SongCardUGUI>();
  // The card's button marks the song. Done then ends the mode, and Yes answers the question that
  // follows, after which song 2 is the one left.
  card.buttonRemove->SetOn(true);
  run.Answer("Done");
  run.Answer("Yes");
  EXPECT_THAT(view.Model()->songIds, ElementsAre(run.Song(2)->qrdID));
  view.Delete_OnClick();
  run.Answer("Yes");
  EXPECT_EQ(run.TopName(), "");
  EXPECT_EQ(run.lists.Count(), 1) << "the favourites stay";
}

// As the player's other device changes them.
TEST(PlaylistViews, FollowWhatIsReadAnew) {
  PlaylistsAtHome run;
  PlayerDataModel& profile = Profile();
  const std::string id = run.Add("Rain", run.SongIds(2));
  PlaylistViewController::Create(id, "");
  run.app.run(0.5);
  // Every list is copied into a new object before the change, so a view that held on to the old
  // object would go on showing old data. The new lists go into the profile first, since Reload
  // follows them.
  const auto readAnew = [&](auto change) {
    auto lists = profile.playlists;
    for (auto& list : lists) list = std::make_shared<Playlist>(*list);
    change(lists);
    profile.playlists = lists;
    run.lists.Reload(false);
  };
  readAnew([&](auto& lists) { lists[0]->name = "Snow", lists[0]->songIds = run.SongIds(3); });
  auto& view = run.Top<PlaylistViewController>();
  EXPECT_EQ(view.list->Count(), 3);
  view.ButtonAdd_OnClick();
  auto& picker = run.Top<SearchSongToAddViewController>();
  // Nothing differs here but the objects themselves. The open picker must still add to the list
  // that now counts: its three songs and the one from row 4 make four.
  readAnew([](auto&) {});
  picker.list->ShownItem(4)->Get<AddSongCardView>()->Button_OnClick();
  run.Answer("Done");
  EXPECT_EQ(run.Top<PlaylistViewController>().list->Count(), 4);
  EXPECT_EQ(run.lists.GetPlaylistById(id)->songIds.size(), 4u);

  view.ButtonAdd_OnClick();
  run.app.run(0.5);
  // The picker lies over the view of a playlist that vanishes, so both have to close, not just the
  // upper one.
  readAnew([](auto& lists) { lists.clear(); });
  run.app.run(0.5);
  EXPECT_TRUE(run.stack.IsEmpty());
  PlaylistViewController::Create(run.lists.GetFavorites()->id, "");
  readAnew([](auto&) {});
  EXPECT_TRUE(run.stack.Peek()) << "the favorites stay";

  AddToPlaylistViewController::Create(run.Song(0)->qrdID, run.Song(0)->songName);
  auto& adds = run.Top<AddToPlaylistViewController>();
  const int before = adds.list->Count();
  // The open view has to gain a row without being opened again. The rename further down comes
  // while "far" is still typed, so the filter must be applied to the new name: "Near" doesn't
  // match, and no row is left.
  readAnew([](auto& lists) {
    lists.push_back(std::make_shared<Playlist>(Playlist{.id = "far", .name = "Far away"}));
  });
  EXPECT_EQ(adds.list->Count(), before + 1);
  adds.InputFieldSearch_OnValueChanged("far");
  readAnew([](auto& lists) { lists.back()->name = "Near"; });
  EXPECT_EQ(adds.list->Count(), 0);
}

TEST(PlaylistViews, ShowAllSongsOnceTheSearchFieldHasGone) {
  PlaylistsAtHome run;
  PlaylistViewController::Create(run.Add("P", run.SongIds(5)), "");
  auto& view = run.Top<PlaylistViewController>();
  // Three ways for the field to go: a second press on the button that opened it, the menu for
  // more, and cancel. Each round starts with the field closed, or the first press would close it
  // instead of opening it.
  const auto closes = {&PlaylistViewController::BtnTextField_OnClick,
                       &PlaylistViewController::ButtonMore_OnClick,
                       &PlaylistViewController::BtnCancel_OnClick};
  for (const auto close : closes) {
    view.BtnTextField_OnClick();
    TextTyped("Minuet");
    run.app.step(2);
    EXPECT_EQ(view.list->Count(), 1);
    (view.*close)();
    // The count is read without a step in between, so the handler itself has to bring back the
    // five songs.
    EXPECT_EQ(view.list->Count(), 5);
  }
}

// One list goes and another comes, so the number of lists is the same at both searches. A cache
// that compared no more than the count would still find "storm", which the first search has put
// into it.
TEST(PlaylistViews, AreFoundByTheirPresentNames) {
  PlaylistsAtHome run;
  const auto isFound = [](const char* name) {
    return !SongListSearchCache::Instance()->SearchPlaylist().Find(SearchQueries(name, false)).empty();
  };
  const std::string id = run.Add("Storm", {});
  EXPECT_TRUE(isFound("storm"));
  run.lists.RemovePlaylist(id);
  run.Add("Rain", {});
  EXPECT_FALSE(isFound("storm"));
  EXPECT_TRUE(isFound("rain"));
}

TEST(PlaylistViews, ComeBackAfterASongFromHomeOnly) {
  PlaylistsAtHome run;
  // Two views are left open at home, the picker over the playlist. They must be gone during the
  // song and its result, and come back in the same order with home.
  const std::string id = run.Add("P", run.SongIds(2));
  PlaylistViewController::Create(id, "");
  SearchSongToAddViewController::Create(id);
  run.app.run(0.1);  // in the middle of its slide
  run.Choose(run.Song(1));
  run.EndSong();
  EXPECT_TRUE(run.stack.IsEmpty());
  // This view is opened over the result, not at home, so it goes with the next song and isn't
  // among those that return.
  AskedByCards().addToPlaylist(*run.Song(0));
  EXPECT_EQ(run.TopName(), "AddToPlaylistViewController(Clone)");
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("GamePlay"); }));
  AskedByCards().addToPlaylist(*run.Song(0));  // as the end of a battle has it
  run.EndSong();
  EXPECT_TRUE(run.stack.IsEmpty());
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(0.5);
  EXPECT_EQ(run.TopName(), "SearchSongToAddViewController(Clone)");
  run.Back();
  EXPECT_EQ(run.TopName(), "PlaylistViewController(Clone)");
  run.Back();
  EXPECT_EQ(run.TopName(), "");

  // One that leaves while it still comes.
  PlaylistViewController::Create(id, "");
  run.app.run(0.1);
  run.Back();
  // A view backed out in the middle of its slide must leave nothing of the stack at this point,
  // where it could still take touches.
  const auto hits = HitsAt({360, 640});
  EXPECT_TRUE(std::ranges::none_of(
      hits, [&](const TouchHit& hit) { return hit.object->IsChildOf(run.stack.object()); }));
}

TEST(PlaylistViews, PlayThreeSongsNonstop) {
  PlaylistsAtHome run;
  PlaylistViewController::Create(run.Add("P", run.SongIds(3)), "");
  run.Top<PlaylistViewController>().PressPlayButton();
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("GamePlay"); }));
  // Leaving before the song has begun must end the playlist mode too. The second press on play
  // then starts again from Song(0), which the first round of the loop checks.
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);  // before the song has begun
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
  EXPECT_FALSE(run.lists.IsPlayingPlaylistMode());
  run.Top<PlaylistViewController>().PressPlayButton();
  for (size_t song = 0; song < 3; ++song) {
    run.EndSong();
    EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(song));
    run.ClosePopups();
    const SceneObject& screen = SSSceneManager::Instance()->GetController("ResultUI")->object();
    const SceneObject& next = *screen.Find("Hall/Safe/NextSong");
    // Songs 0 and 1 show what comes next, and song 2 shows the usual buttons instead. The last
    // round stops there, as it has no countdown to wait for.
    EXPECT_EQ(next.IsActive(), song < 2);
    EXPECT_EQ(screen.Find("Hall/Safe/Buttons")->IsActive(), song == 2);
    if (song == 2) break;
    const auto& parts = *next.Get<PlaylistResultComponent>();
    EXPECT_EQ(parts.txtCountdown->Text(), "Up next in 5");
    const auto isLastSecond = [&] { return parts.txtCountdown->Text() == "Up next in 1"; };
    ASSERT_TRUE(run.app.runUntil(isLastSecond)) << SV_Root::Instance()->CurrentPopup();
    run.app.step(2);
    // The result of the tap is left unchecked, since the button may be gone by now. What counts is
    // that the next song comes all the same, as the next round of the loop expects.
    run.app.tap("Cancel");  // too late
  }
  EXPECT_FALSE(run.lists.IsPlayingPlaylistMode());
  EXPECT_EQ(ToastMessage::Instance()->object().FindBelow("Label")->Get<Label>()->Text(),
            "That was all of \"P\". Bravo!");
  // The list was left once and Cancel was tapped twice in the last second, yet there is one
  // record, so the late taps can't each have been booked.
  EXPECT_EQ(localSink().records({.name = "nonstop_cancel"}).size(), 1u);
}

TEST(PlaylistViews, LetTheResultsSongBeHeardOnceTheNextIsCancelled) {
  PlaylistsAtHome run;
  run.EndFirstOfAList();
  run.app.run(2.5);
  ASSERT_TRUE(run.app.tap("Cancel"));
  // Five more seconds outlast what remained of the countdown, which starts at 5 and had already
  // run for more than two. Without the cancel the next song would have taken over by now.
  run.app.run(5);
  EXPECT_NE(HeardAndLit(), "-");
  EXPECT_EQ(HeardAndLit().find_first_not_of("0123456789"), std::string::npos) << HeardAndLit();
}

// Also as the next song is just being asked for.
TEST(PlaylistViews, LeaveTheNextSongToWhoGoesHome) {
  PlaylistsAtHome run;
  run.EndFirstOfAList();
  // The current song changes to Song(1) while the result is still on screen. That is the narrow
  // moment in which Menu is called below, with the next song already on its way.
  const auto isAsked = [&run] { return GlobalService::Instance()->CurrentSongPlay() == run.Song(1); };
  ASSERT_TRUE(run.app.runUntil(isAsked, 10));
  dynamic_cast<Orvane::Cantrels::ResultSceneController&>(
      *SSSceneManager::Instance()->GetController("ResultUI"))
      .Menu();
  // Time enough for the song that was asked for to come up, had leaving not called it off. Home
  // must still be there afterwards.
  run.app.run(4);
  EXPECT_TRUE(HomeRun::IsShown("MergeSceneUI_3"));
  EXPECT_FALSE(run.lists.IsPlayingPlaylistMode());
}

TEST(PlaylistViews, PassOverWhatCannotBePlayed) {
  PlaylistsAtHome run;
  SetReachability(Reachability::None);
  const auto toast = [] {
    return ToastMessage::Instance()->object().FindBelow("Label")->Get<Label>()->Text();
  };
  const auto play = [&](const std::string& name, std::initializer_list<size_t> songs) {
    PlaylistsAtHome::Ids ids;
    for (const size_t song : songs) ids.push_back(run.Song(song)->qrdID);
    PlaylistViewController::Create(run.Add(name, ids), "");
    run.Top<PlaylistViewController>().PressPlayButton();
  };
  // Finds the part by its path even while it is inactive, so callers can ask whether it is shown.
  // Popups are closed first.
  const auto next = [&]() -> const PlaylistResultComponent& {
    run.ClosePopups();
    return *SSSceneManager::Instance()
                ->GetController("ResultUI")
                ->object()
                .Find("Hall/Safe/NextSong")
                ->Get<PlaylistResultComponent>();
  };
  // With no song of the day set, the outcome can't depend on which song it happens to be.
  SongOfTheDay::Instance()->songOfTheDayID.reset();
  for (const size_t closed : {0, 3}) run.Song(closed)->levelUnlock = 9;
  // Both files of Song(5) lie on a host that can't exist, and the network is off, so this song is
  // open to the player but can't be fetched.
  run.Song(5)->urlAudioFile = run.Song(5)->urlNoteData = "http://nobody.invalid/song";
  run.Song(5)->songName = "nowhere";

  // With both songs closed there is nothing to start: a toast says so, and the playlist stays open
  // until Back. The song chosen from home next must not be taken for part of this list.
  play("Closed", {0, 3});
  EXPECT_EQ(toast(), Localization::Get("PlaylistClosed"));
  run.Back();
  run.Choose(run.Song(1));
  run.EndSong();
  EXPECT_FALSE(next().object().IsActive()) << "a song from home has a result like any other";
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(0.5);

  // Of the six, 0 and 3 are closed and 5 can't be fetched, which makes the 3 in the toast. What
  // remains is played in the order of the list: 1, 2, 4.
  play("Five", {0, 1, 5, 3, 2, 4});
  EXPECT_EQ(toast(), "Songs left out for now: 3");
  run.EndSong();
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(1));
  EXPECT_EQ(next().card->Model(), run.Song(2));
  // Song(2) was playable when the list began, so it has to be checked again when its turn comes.
  // The card then moves on to Song(4) instead of stopping.
  run.Song(2)->levelUnlock = 9;  // while the player waits for it
  ASSERT_TRUE(run.app.runUntil([&] { return next().card->Model() == run.Song(4); }, 20));
  run.EndSong();
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(4));
  EXPECT_FALSE(next().object().IsActive()) << "the list is over";
}

TEST(PlaylistViews, LoseNoSongThatMayStillBeThere) {
  // A song leaves the playlist only if the answer is surely whole: as many songs as total says, no
  // next page, none unread and no error. One song with a total of 1 leaves 2 of the 3 ids, while
  // one song with a total of 2 is cut short and leaves all 3.
  const struct {
    const char* what;
    SongPage page;
    size_t left;
    bool isLate = false;
  } kAnswers[] = {{"a whole one", {.total = 1}, 2},
                  {"one with a next page", {.total = 1, .next = "2"}, 3},
                  {"one with a song that couldn't be read", {.total = 1, .unread = 1}, 3},
                  {"one that is cut short", {.total = 2}, 3},
                  {"a failure", {.error = "no"}, 3},
                  {"one that comes too late", {.total = 1}, 3, true}};
  PlaylistsAtHome run;
  run.Connect();
  for (const auto& [what, page, left, isLate] : kAnswers) {
    // A new playlist for each answer, so that a song dropped in one round isn't missing in the
    // next.
    const std::string id = run.Add("P", {run.Song(0)->qrdID, "gone", "12"});
    PlaylistViewController::Create(id, "");
    run.app.run(0.5);
    EXPECT_EQ(run.Top<PlaylistViewController>().list->Count(), 2) << "songs that the game knows don't wait";
    // The view is closed before its answer arrives, and an answer to a closed view must not change
    // the list. The Back at the end of the round is left out for this case, as there is no view to
    // close.
    if (isLate) run.Back();
    SongPage told = page;
    if (page.error.empty()) told.songs = {run.Song(0)};
    run.answer(told);
    run.app.run(0.5);
    EXPECT_EQ(run.lists.GetPlaylistById(id)->songIds.size(), left) << what;
    while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), run.app.run(0.5);
    if (!isLate) run.Back();
  }
}

TEST(PlaylistViews, PickUpToTheLimitAndEachSongOnce) {
  PlaylistsAtHome run;
  PlaylistsAtHome::Ids ids;
  // The ids stand for no real songs; they just fill the list to 98. Of the three picks below, two
  // fit and the third is refused, which gives "100/100" and one record.
  for (int i = 0; i < 98; ++i) ids.push_back("x" + std::to_string(i));
  const std::string id = run.Add("P", ids);
  run.Connect();
  std::vector<std::string> pages;
  // Keeps the page of each question as well as its callback, so that the end of the test can tell
  // how often the view asked.
  AskedByPlaylists().searchSong.Anew() = [&](const std::string&, const std::string& page,
                                             PlaylistQuestions::Answer told) {
    pages.push_back(page);
    run.answer = told;
  };
  SearchSongToAddViewController::Create(id);
  auto& view = run.Top<SearchSongToAddViewController>();
  for (int row = 0; row < 3; ++row) view.list->ShownItem(row)->Get<AddSongCardView>()->Button_OnClick();
  EXPECT_EQ(view.object().Find("Safe/TopBar/Count")->Get<Label>()->Text(), "100/100");
  EXPECT_EQ(localSink().records({.name = "add_song_limit_reached"}).size(), 1u);

  view.OnSearchTextfieldChange("Joy");
  ASSERT_EQ(view.rows().size(), 1u);
  const auto found = std::make_shared<ConfigSongDataItem>();
  found->qrdID = "new";
  found->songName = "Joy to the world";
  // The answer names Song(0) and a new song, but the row found on the device is already there. One
  // row and one new song make 2, so Song(0) isn't listed twice.
  run.answer({.songs = {run.Song(0), found}, .total = 9, .next = "2", .keyword = "joy"});
  EXPECT_EQ(view.rows().size(), 2u);
  run.app.step(2);
  EXPECT_TRUE(view.list->ShownItem(1)) << "the new one is seen";
  // Two scrolls to the end while page "2" is still awaited make one question. The answer to it has
  // no next page, so the third scroll asks nothing, although total is 9 and fewer songs have come.
  view.ScrollRect_OnValueChanged({0, 0});
  view.ScrollRect_OnValueChanged({0, 0});
  run.answer({.songs = {found}, .total = 9, .keyword = "joy"});
  view.ScrollRect_OnValueChanged({0, 0});
  EXPECT_THAT(pages, ElementsAre("", "2"));
}

TEST(PlaylistViews, PassAPlaylistOnAsALink) {
  PlaylistsAtHome run;
  SetReachability(Reachability::LocalNetwork);
  const std::string id = run.Add("Shared", run.SongIds(3));
  SharePlaylistViewController::Create(run.lists.GetPlaylistById(id));
  run.Answer("Done");
  EXPECT_TRUE(Clipboard().ends_with("&playlist_id=" + id)) << Clipboard();
  run.Back();

  PlaylistViewController::Create(run.Add("Another", {}), "");
  run.app.run(0.5);
  // Follow opens the player's own playlist over "Another" rather than offering a copy. Two views
  // are open then, hence the two Backs.
  SavePlaylistViewController::Follow(id);
  EXPECT_EQ(run.Top<PlaylistViewController>().Model()->id, id) << "the player has it already";
  for (int view = 0; view < 2; ++view) run.Back();
  // The list is gone from the player's own, yet Follow can still show its three songs, so what was
  // shared is kept apart from them. Saving makes a playlist with an id of its own, and originalId
  // remembers where it came from.
  run.lists.RemovePlaylist(id);
  SavePlaylistViewController::Follow(id);
  EXPECT_EQ(run.Top<SavePlaylistViewController>().list->Count(), 3);
  run.Answer("Done");
  const auto copy = run.Top<PlaylistViewController>().Model();
  EXPECT_EQ(copy->originalId, id);
  EXPECT_NE(copy->id, id);
  EXPECT_EQ(copy->songIds, run.SongIds(3));
}

TEST(PlaylistViews, KeepASharedPlaylistUntilThePlayerIsHome) {
  std::optional<HttpPeer> storage;
  // The peer is started inside prepare, because its address has to be in the settings file before
  // home comes up.
  PlaylistsAtHome run([&storage] {
    storage.emplace();
    WriteFile(PersistentFolder() + "/settings.json", R"({"storageBaseUrl": ")" + storage->Url("") + "\"}");
  });
  SetReachability(Reachability::LocalNetwork);
  const std::string id = run.Add("Shared", run.SongIds(3));
  // The export has to come before the playlist is removed. The delay of 1 outlasts the half second
  // that passes after Follow, so the answer is still on its way when the song is chosen.
  storage->Answers("/playlists/" + id + ".json", {.body = run.lists.ExportPlaylist(id), .delay = 1});
  run.lists.RemovePlaylist(id);
  SavePlaylistViewController::Follow(id);
  run.app.run(0.5);
  run.Choose(run.Song(1));
  run.EndSong();
  // The answer has arrived by now, but the player is at the result, so the view must wait. It is
  // asked for once and shown on the return to home, without a second request.
  run.app.run(2);
  ASSERT_EQ(storage->asked().size(), 1u);
  EXPECT_EQ(run.TopName(), "") << "it lies over the result";
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(1);
  EXPECT_EQ(run.TopName(), "SavePlaylistViewController(Clone)");
  storage.reset();
}

TEST(PlaylistViews, PointToTheAddButtonOnceOnALaterDay) {
  PlaylistsAtHome run;
  PlaylistTutorial& tip = *PlaylistTutorial::Instance();
  const UiRect& button = RectOf(*HomeRun::Home().object().GetInChildren<Button>()->object().parent());
  PlayerDataService& player = *PlayerDataService::Instance();
  // Sets the day, asks for the tip and tells whether it came up, so the order of the calls below
  // matters: each builds on what the earlier ones have noted.
  const auto showsOn = [&](int day) {
    player.install_day_0h = day;
    tip.TutorialAddToPlaylist(button);
    return tip.IsShown();
  };
  EXPECT_FALSE(showsOn(0));
  EXPECT_FALSE(preferences().Has("playlistDaydiff")) << "hints aren't allowed now";
  // The refused call above noted no day, so counting starts here. The first call on day 0 and a
  // second on the same day show nothing; day 1 does.
  OnboardingManager::Instance()->CanShowOnboarding = true;
  EXPECT_FALSE(showsOn(0));
  EXPECT_FALSE(showsOn(0));
  EXPECT_TRUE(showsOn(1));
  run.app.step(2);
  run.app.tap(Vec2(360, 640));
  run.app.step(2);
  EXPECT_FALSE(tip.IsShown());
  // Once it has been shown and tapped away, the tip stays away, even on a later day.
  EXPECT_FALSE(showsOn(2));
}
