// Opens every screen, tab and popup that a player can reach, in the game as it ships, with a graphics device
// open. It prints for each the longest frame and the time until it stands: the least of several tours.
//
//   SLOW=10 bench/run Tour          also says when each frame above 10 ms began and ended, on the clock of
//                                   `perf record -k CLOCK_MONOTONIC` and `perf script --time`
//   PICTURES=DIR bench/run Tour     also keeps a picture of each
//   PARTS="Song Party" bench/run Tour  goes only there: the names are those in Tour::Go

#include <benchmark/benchmark.h>

#include <map>

#include "../benched_game.h"
#include "actions/home_questions.h"
#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "ads/house/house_plan.h"
#include "cards/open_shop_data.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/text_sheet.h"
#include "devtools/pages/sheets.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/tool_pages.h"
#include "discovery/playlists/add_to_playlist_view_controller.h"
#include "discovery/playlists/create_playlist_view_controller.h"
#include "discovery/playlists/playlist_view_controller.h"
#include "discovery/playlists/search_song_to_add_view_controller.h"
#include "discovery/playlists/share_playlist_view_controller.h"
#include "discovery/playlists/stack_view_controller.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/draw/screen.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "gameplay/tiles/start/tile_start.h"
#include "home/feed/ugui_home.h"
#include "home/settings/feedback_popup.h"
#include "home/shell/content_scene_controller.h"
#include "kit/review/made_list.h"
#include "legacy/home/older_home.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "liveops/cards/carousel_view_controller.h"
#include "liveops/party/party_listener.h"
#include "liveops/party/party_manager.h"
#include "liveops/surveys/in_app_survey_question.h"
#include "liveops/surveys/survey_controller.h"
#include "liveops/surveys/survey_payment_popup.h"
#include "liveops/weekly/weekly_challenge_entry.h"
#include "navigation/messages/message_data.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/tutorial_popup.h"
#include "online/lobby/onboarding_online.h"
#include "online/match/match_result.h"
#include "online/net/socket_io_manager.h"
#include "playerdata/player_data_service.h"
#include "playlists/model/playlist_manager.h"
#include "services/remote_source.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "shop/shop_popup.h"

namespace {

// Each tour takes the same route and the least values are kept, so a disturbance counts only if it
// comes in all the tours.
constexpr int kTours = 3;
// Close to one frame at 60 per second, which is 1000 / 60 = 16.7 ms. A screen above it is marked
// in the table and counted as "too long".
constexpr double kLongest = 16;  // ms

// On Linux the steady clock is CLOCK_MONOTONIC, so these seconds can be given to perf as they are
// printed.
double Monotonic() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// The least values of one screen over the tours so far. Both begin far above any real measurement,
// so the first one replaces them through std::min. A screen that never stood keeps 1e9, which puts
// it at the head of the sorted table and marks it as too long.
struct Opening {
  double longest = 1e9;  // ms of the main thread's own time
  double stands = 1e9;   // seconds
};
using Openings = std::map<std::string, Opening>;

// One walk through the game. Go() runs the parts one after the other on the same game, so each
// part begins with the state that the one before has left. Open() is the one place that writes
// results, and it does so through Frame(), which runs and times a single frame. Where a part calls
// game_.LongestFor() instead, time passes without being recorded: the value it returns is dropped,
// and the work done meanwhile isn't charged to the next screen.
class Tour {
 public:
  // The results belong to the caller and must outlive the tour, as they gather the values of
  // several tours.
  explicit Tour(Openings& openings) : openings_(openings) {}

  void Go() {
    Start();
    // The parts begin from the home screen. If it isn't there the tour ends, and what Start() has
    // measured until then stays in the results.
    if (!BenchedGame::IsShown("MergeSceneUI_3")) return;
    // The order is part of the route. "Older" leaves its own answer installed for the file of the
    // field, and "OldHomes" starts the game with another home, so both come after the parts that
    // need the usual ones.
    const std::pair<const char*, void (Tour::*)()> parts[] = {
        {"Home", &Tour::HomesSongs},    {"Tabs", &Tour::Tabs},           {"News", &Tour::News},
        {"Survey", &Tour::Survey},      {"Discovery", &Tour::Discovery}, {"Playlists", &Tour::Playlists},
        {"Popups", &Tour::Popups},      {"Battles", &Tour::Battles},     {"Tools", &Tour::DevelopersTools},
        {"Song", &Tour::Songs},         {"Party", &Tour::Party},         {"Older", &Tour::OlderSong},
        {"OldHomes", &Tour::OlderHomes}};
    // Read once for the whole process, so all tours go to the same parts.
    static const char* const wanted = std::getenv("PARTS");
    for (const auto& [name, go] : parts) {
      // Without PARTS everything runs. Otherwise a part's name is looked for anywhere in the text,
      // and case counts: "OldHomes" holds "Home" too, so it selects both parts.
      if (!wanted || std::string_view(wanted).find(name) != std::string_view::npos) (this->*go)();
    }
  }

 private:
  using Condition = std::function<bool()>;
  using Action = std::function<void()>;
  // Frames in this time after a screen stands still count for its longest frame, but not for the
  // time until it stands.
  static constexpr double kRest = 0.5;  // seconds

  // The frame in which it is asked for counts, and those that follow while it settles.
  void Open(const std::string& name, const Action& open, const Condition& stands, double patience = 4) {
    const double begun = Time().RealTime();
    // The action runs inside the first measured frame. That frame runs before the condition is
    // first asked, so even a screen that stands at once is charged for its action and one frame.
    double longest = Frame(name, open);
    while (!stands() && Time().RealTime() < begun + patience) longest = std::max(longest, Frame(name));
    // Taken before the rest below, or each screen would seem to need half a second more.
    const double time = Time().RealTime() - begun;
    // The condition is asked once more here, after the loop has ended. One that counts its calls
    // or moves something must therefore stay true once it has been true.
    if (!stands()) {
      std::fprintf(stderr, "%s didn't open\n", name.c_str());
      openings_.try_emplace(name);  // which is too long, unless another tour opens it
      return;
    }
    for (const double end = Time().RealTime() + kRest; Time().RealTime() < end;)
      longest = std::max(longest, Frame(name));
    // The picture is taken when the screen has settled, and outside Frame(), so the time to write
    // it counts for nothing. All tours use the same path for a screen.
    static const char* const pictures = std::getenv("PICTURES");
    if (pictures) SaveScreenshot(std::string(pictures) + "/" + name + ".png");
    // The two minima are independent: the longest frame may come from one tour and the time until
    // it stands from another.
    Opening& least = openings_[name];
    least.longest = std::min(least.longest, longest);
    least.stands = std::min(least.stands, time);
  }
  // Runs one frame, with the given action before it, and returns the milliseconds that both took
  // together. An empty action is skipped, which is how Open() calls it for the frames that follow
  // the first.
  double Frame(const std::string& name, const Action& first = {}) {
    static const char* const slow = std::getenv("SLOW");
    // Two clocks: Milliseconds() gives the cost that is compared and kept, Monotonic() only the
    // beginning and end that are printed for perf.
    const double from = Monotonic(), begun = Milliseconds();
    if (first) first();
    game_.Frame();
    const double time = Milliseconds() - begun;
    // A SLOW that isn't a number is 0 to atof, and then each frame with a cost above 0 is printed.
    if (slow && time > std::atof(slow))
      std::printf("slow %-30s %5.1f ms  %.6f,%.6f\n", name.c_str(), time, from, Monotonic());
    return time;
  }

  // A new player's first song, then the next start of one who knows the game; missions and tournaments are
  // switched on.
  void Start() {
    // Nothing has to be asked for, as the game is already starting. The empty action lets Open()
    // measure the frames until a song can begin.
    Open(
        "first song", [] {}, game_.CanBegin, 30);
    // The switches and the player's progress are set and saved before the second Start(), because
    // that start is meant to be the one of a player who is past the tutorial.
    for (const char* name : {"GM_isUsingMission", "GM_isUsingDailyQuest", "GM_isUsingTournament"})
      preferences().SetInt(name, 1);
    preferences().SaveNow();
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Profile().isQuestTutDone = true;
    Profile().levelNew = 4;  // all tabs are there
    PlayerDataService::Instance()->ForceSave(true);
    game_.Start();
    // One function answers both questions, and the answer is yes. It is installed before the home
    // is awaited below.
    AskedByHome().hasBoards.Anew() = AskedByHome().hasBattleMenu.Anew() = [] { return true; };
    Open(
        "splash", [] {}, [] { return BenchedGame::IsShown("SplashScreen"); }, 10);
    Open(
        "home", [] {},
        [] {
          // The controller is looked up at each call and tested before it is asked, because in the
          // first frames after a start there may be none yet.
          const auto tabs = FindOfType<ContentSceneController>();
          return BenchedGame::IsShown("MergeSceneUI_3") && tabs && tabs->IsInit();
        },
        20);
    // What the home still does after it stands passes here unrecorded, so that the first part
    // isn't charged for it.
    game_.LongestFor(2);
    // With a season, whose board stands in the tab; nobody answers for it.
    const auto& remote = ConfigManager::Instance()->configsFrb;
    remote->newRankingUrl = "http://127.0.0.1:1/";
    remote->defaultConfig.battleRankConfig =
        FeatureRecord(Json::Parse(R"({"enable": {"configs": [{"version": 1, "value": true}]}})").value);
  }

  // They go by, with the card of a tournament at their head; nobody answers for it.
  void HomesSongs() {
    constexpr int kFrames = 200;
    constexpr float kStep = 12;
    // A reference into the configuration, so the clear() at the end takes the address away again
    // and the later parts have no tournament.
    std::string& service = ConfigManager::Instance()->configsFrb->tournamentUrl;
    service = "http://127.0.0.1:1/";
    // A condition that is true at once makes the entry a measure of the action's frame and the
    // half second of rest after it. Its time until it stands is then that of a single frame. Many
    // entries below work in this way.
    Open(
        "home with a tournament", [] { MessageBus::Announce(Message(MessageBusType::SongListChanged)); },
        [] { return true; });
    ScrollView& list = FindOfType<UGUI_Home>()->mLoopListView->View();
    int frame = 0;
    // The condition does the scrolling. Open() asks it once after each frame, which moves the list
    // one step per frame, and it turns true when the way is done. The patience of 10 seconds
    // covers the 200 frames as long as they come at more than 20 per second.
    Open(
        "home's songs go by", [] {},
        [&] {
          // There and back: frame 50 gives 50 steps, or an offset of 600, frame 100 gives the
          // farthest offset, 1200, frame 150 is at 600 again and frame 200 at 0. The max keeps the
          // offset at 0 when the condition is asked once more after the end.
          const int there = std::max(std::min(frame, kFrames - frame), 0);
          list.SetOffset({0, kStep * float(there)});
          return ++frame > kFrames;
        },
        10);
    service.clear();
  }

  void Tabs() {
    using enum MergeSceneType;
    const Ref<ContentSceneController> tabs = FindOfType<ContentSceneController>();
    // Two rounds with names of their own, so that the first opening of a tab is kept apart from
    // the return to it.
    for (const char* visit : {"", " again"}) {
      // HOME comes last, so the second round and the parts that follow begin from there.
      for (const MergeSceneType tab :
           {DISCOVERY, LEADERBOARD, BATTLE_MODE, PROFILE, QUEST, COSMETIC_SHOP, HOME}) {
        // A tab that this player doesn't have is left out of the table; it isn't reported as one
        // that didn't open.
        if (!tabs->Layout(tab)) continue;
        Open(
            "tab " + std::string(EnumName(tab)) + visit, [&] { tabs->SetCurrentSceneType(tab); },
            [&] { return tabs->Layout(tab)->isInit; });
        SV_Root::Instance()->CloseAllPopup();  // what explains the tab
        if (tab != LEADERBOARD && tab != BATTLE_MODE) continue;
        Open(
            std::string(tab == LEADERBOARD ? "board" : "season's board") + visit,
            [&] { tabs->Layout(tab)->object().Broadcast("ShowSample"); }, [] { return true; });
        // The card of the weekly challenge is opened only from the battle tab, so the leaderboard
        // is done here.
        if (tab == LEADERBOARD) continue;
        Open(
            std::string("week") + visit,
            [] { FindOfType<Orvane::WeeklyChallengeInfoCard>()->OnInfoCardClick(); },
            [] { return bool(FindOfType<Orvane::WeeklyChallengeMainUI>()); });
        // The challenge's page is closed before the next tab is opened, or it would lie over that
        // tab while it is measured.
        SV_Root::Instance()->CloseAllPopup();
      }
    }
  }

  void News() {
    CarouselViewController& cards = *FindAllOfType<CarouselViewController>(true).front();
    Open(
        "news", [&] { cards.ShowSampleTwelve(); }, [&] { return cards.object().IsActive(); });
    // Hidden again, so that the cards aren't drawn in the parts that follow.
    cards.object().SetActive(false);
  }

  void Discovery() {
    const Ref<ContentSceneController> tabs = FindOfType<ContentSceneController>();
    // The tab is opened and given a second before the measurements, so that its own opening isn't
    // charged to the list of songs.
    tabs->SetCurrentSceneType(MergeSceneType::DISCOVERY);
    game_.LongestFor(1);
    const Ref<LayoutDiscovery> tab = FindOfType<LayoutDiscovery>();
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    const auto now = [] { return true; };
    Open(
        "discovery: songs", [&] { tab->ShowSongList({.title = "All", .data = songs}); }, now);
    tab->ResetState();
    Open(
        "discovery: artist", [&] { tab->ShowSuggestionList("Somebody", songs); }, now);
    tab->ResetState();
    // No reset follows this one, because the results below are shown in the search that it opens.
    Open(
        "discovery: search", [&] { tab->OnClickedTabSearch(); }, now);
    Open(
        "discovery: found", [&] { tab->ShowSearchResult("a"); }, now);
    tab->ResetState();
    game_.LongestFor(0.5);
    // The next parts expect the home tab, so the way back happens here, unrecorded.
    tabs->SetCurrentSceneType(MergeSceneType::HOME);
    game_.LongestFor(0.5);
  }

  void Playlists() {
    using namespace Orvane::Playlist;
    using namespace Orvane::Playlist::UI;
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    // A playlist with all songs of the table, so the views that open it have the longest list
    // there can be without duplicates. Its id serves three of them: the playlist itself, the
    // picker and the sharing.
    Playlist wanted{.name = "All of it"};
    for (const SongRow& song : songs) wanted.songIds.push_back(song->qrdID);
    const std::string id = PlaylistManager::Instance()->AddPlaylist(std::move(wanted)).id;
    // Opens one view, then pops until the stack is empty, however many views were pushed. The
    // condition asks only whether anything is on the stack, so a view left behind would make the
    // next one seem open at once.
    const auto open = [&](const char* name, const Action& create) {
      Open(std::string("playlists: ") + name, create,
           [] { return !StackViewController::Instance()->IsEmpty(); });
      while (!StackViewController::Instance()->IsEmpty()) StackViewController::Instance()->Pop(false);
      game_.LongestFor(0.2);
    };
    open("one", [&] { PlaylistViewController::Create(id, ""); });
    open("picker", [&] { SearchSongToAddViewController::Create(id); });
    open("new", [&] { CreatePlaylistViewController::Create("", "", ""); });
    open("add to", [&] { AddToPlaylistViewController::Create(songs[0]->qrdID, songs[0]->songName); });
    open("share",
         [&] { SharePlaylistViewController::Create(PlaylistManager::Instance()->GetPlaylistById(id)); });
  }

  // Adds a model of the named experiment to the controller's list. The callers do this before they
  // open what depends on it.
  static void Join(const char* test) {
    auto model = std::make_shared<AbTestModel>();
    model->abName = test;
    model->listData = {""};
    AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
  }

  // The three questions about the player, each passed.
  void Survey() {
    Join("AB_DEMOGRAPHIC2");
    preferences().SetInt("TEMP_SHOWN_WELCOME", 1);
    const auto asks = [] { return FindOfType<InAppSurveyQuestion>(); };
    Open(
        "survey", [] { AskedByHome().beginSurvey(); }, [&] { return bool(asks()); });
    // A name belongs to the page that a pass leads to. The first question was measured as
    // "survey", and three passes lead from it to the thanks.
    for (const char* const page : {"survey: second", "survey: third", "survey: thanks"})
      Open(
          page, [] { AskedByHome().passSurveyQuestion(); }, [] { return true; });
    // Nothing is pressed here: the survey has to close by itself within 6 seconds after the
    // thanks.
    Open(
        "home after the survey", [] {}, [] { return !AskedByHome().isSurveyOpen(); }, 6);
  }

  // All there are, with data or with their sample.
  void Popups() {
    // The popups are found by listing the folder of their templates, so a new one is visited
    // without a change here. It has to reach its ready state either with what Data() has for its
    // name or without data and with its sample.
    SV_Root& root = *SV_Root::Instance();
    // The root may have no view at all, so that is tested first. A view that is there but still on
    // its way in doesn't count as standing.
    const auto stands = [&root] {
      return root.top() && root.top()->ViewState == quillet::sv2::SVState::Ready;
    };
    const auto close = [&] {
      root.CloseAllPopup();
      game_.LongestFor(0.4);
    };
    close();
    // The survey is called "evening" because that is the name Data() hands to SurveyPaymentPopup.
    ConfigManager::Instance()->configsFrb->surveyConditions =
        R"({"evening": {"enable": true, "questions": [{"content": "Why?", "choiceType": "free"}]}})";
    SurveyController::Config().Init();
    std::string popup;
    // Popups without data are filled here as soon as they are loaded. The name is compared with
    // the one that the tour is opening, so another popup that rises meanwhile isn't told to show a
    // sample.
    root.OnPopupLoaded.Add([&popup](const std::string& name) {
      SVView* const view = SV_Root::Instance()->top();
      if (view && name == popup && Data(popup).IsEmpty()) view->object().Broadcast("ShowSample");
    });
    for (const std::string& path : ListResources<Template>("templates/StateView/Popups")) {
      // The last part of the path is the name: "templates/StateView/Popups/ShopPopup" gives
      // "ShopPopup". Without a slash rfind returns npos, and npos + 1 is 0, so the whole text
      // would remain.
      popup = path.substr(path.rfind('/') + 1);
      // The shop and the search for a video come below; chests come from afar; the last belongs to a result.
      if (popup == "ShopPopup" || popup == "WaitingAdsPopup" || popup == "ProgressionFSReward" ||
          popup == "RewardAdUIPopup")
        continue;
      Open(
          popup, [&] { root.LoadPopup(popup, Data(popup)); }, stands);
      close();
    }
    // The experiment, the changed plan and the spent ad all come before the request, because the
    // popup is for the time in which a video is still being looked for.
    Join("AB_WAITING_ADS_POPUP");
    housePlan() = {.failedLoads = -1, .failedShows = -1};
    orv::AdsV2::Api()->RewardAds_Show("");  // spends the one that is there
    Open(
        "WaitingAdsPopup", [] { AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "", "here"); },
        stands);
    close();
    // Back to the default plan, so that the parts after this one don't run with the changed
    // counts.
    housePlan() = {};
    // In the loop above Data() gave this popup true. Here it is opened with false, under a name of
    // its own in the table.
    Open(
        "UserProfilerPopup: profile", [&] { root.LoadPopup("UserProfilerPopup", false); }, stands);
    close();
    // With no name in it, nothing that is loaded from here on matches in the handler above, and no
    // sample is sent.
    popup.clear();
    // These are opened as scenes and not through the root of the popups, so they are recognised by
    // the name of their scene and closed by the scene manager.
    for (const Scenes scene : {Scenes::ConfirmPermission, Scenes::GotoPermissionSetting,
                               Scenes::OverloadHardDisk, Scenes::DefeatFriendPopup, Scenes::LevelRanking}) {
      const std::string name(GetName(scene));
      Open(
          name, [&] { Cantrels::SceneManager::Instance()->OpenPopup(scene); },
          [&] { return game_.IsShown(name.c_str()); });
      SSSceneManager::Instance()->CloseAllPopupok();
      game_.LongestFor(0.4);
    }
    // The shop stays open while its pages are turned below, and is closed after the last one.
    Open(
        "ShopPopup", [] { OpenShop(ShopItemType::Diamond); }, stands);
    using enum TabShopType;
    // Only the first pair is spelled out, since the list takes its element type from it. The
    // braces after it are converted to that type.
    for (const auto& page :
         {std::pair("coins", Currencies), {"songs", Items}, {"today", Offer}, {"albums", Packages}})
      Open(
          std::string("shop: ") + page.first, [&] { ShopPopup::Instance()->setShowTab(page.second, false); },
          [] { return true; });
    close();
  }
  // What a popup is opened with, by its name. The empty value at the end has a meaning: the
  // handler in Popups() takes it as the sign to send "ShowSample". A popup that gets an entry here
  // therefore no longer receives its sample.
  static Any Data(const std::string& popup) {
    if (popup == "FeedbackPopup") return Orvane::Cantrels::FeedbackDataModel::OfFeedback();
    if (popup == "UserProfilerPopup") return true;
    // Once in a life.
    if (popup == "PopupTutorialMainMenu") return MsgTransformPos{.ValueString = "4|1|140|0"};
    if (popup == "SurveyPaymentPopup") return SurveyPaymentPopup::NewSurveyData{"evening", {}};
    if (popup == "TutorialPopup")
      return TutorialPopupData{.rect = FindOfType<Button>()->object(), .content = "Here"};
    if (popup == "DailyDiscountSongPopUp" || popup == "SongPurchasedPopup")
      return ConfigManager::Instance()->configSongData()->records.at(0);
    if (popup == "OnboardingOnline") return OnboardingOnlineController::IsComplete([](bool) {});
    if (popup == "ProfileOnlinePopup") return std::make_shared<Mutiplayer::ServerPlayerView>();
    return {};
  }

  // A room, as it is told; nobody answers for the list.
  void Battles() {
    const auto room = std::make_shared<Mutiplayer::RoomServerData>();
    room->AppendJsonObject(Json::Parse(R"({"unique_id": "7", "room_type": 1, "owner": "a", "list_player_view":
        [{"sid": "a", "user_name": "Clara"}, {"sid": "b", "user_name": "Fanny", "country": "fr"}]})")
                               .value);
    Mutiplayer::SocketIOManager::Instance()->Room = room;
    // Opens a scene and waits until an object with the scene's name is shown. The visit is added
    // to the name, so the two rounds have separate entries.
    const auto open = [this](const char* visit, Scenes scene, Any data = {}) {
      Open(
          GetName(scene) + visit, [&] { Cantrels::SceneManager::Instance()->OpenScene(scene, data); },
          [&] { return BenchedGame::IsShown(GetName(scene).c_str()); });
      game_.LongestFor(0.4);
    };
    for (const char* visit : {"", " again"}) {
      open(visit, Scenes::Lobby, Mutiplayer::ROOM_TYPE::NORMAL);
      open(visit, Scenes::RoomPlayer);
      Cantrels::SceneManager::Instance()->CloseAllPopup();
      // Put back after the popups are closed, so that the battle finds its room whatever the
      // closing has done with it.
      Mutiplayer::SocketIOManager::Instance()->Room = room;
      // The song and the online mode are chosen before the scene of the battle is opened, as the
      // call that opens it passes neither.
      GlobalService::Instance()->SetSongToPlay(ConfigManager::Instance()->configSongData()->records.at(0), "",
                                               GAME_PLAY_MODE::ONLINE, "");
      open(visit, Scenes::GamePlayOnline);
      game_.LongestFor(3);
      MatchResult& result = *FindOfType<MatchResult>(true);
      Open(
          std::string("a battle's result") + visit, [&] { result.Setup(); }, [] { return true; });
      game_.LongestFor(0.5);
      // The comma runs both calls within the one measured frame, TakeFinish() before OnFinish().
      Open(
          std::string("a battle's end") + visit, [&] { result.TakeFinish(), result.OnFinish(0); },
          [] { return true; });
      game_.LongestFor(1);
      // Home again, so that the second round begins where the first one did.
      open(visit, Scenes::MergeSceneUI_3);
    }
  }

  void DevelopersTools() {
    DeveloperPanel* panel = nullptr;
    // The pointer is filled within the action, because the panel is asked for only after
    // ShowGM(true). All the steps below use it.
    Open(
        "developer panel", [&] { GMTool::Instance()->ShowGM(true), panel = &GMTool::Instance()->Panel(); },
        [] { return GMTool::IsShown(); });
    for (const int tab : {1, 2, 3, 4}) {
      Open(
          "developer panel: tab " + std::to_string(tab), [&] { panel->ShowTab(tab); }, [] { return true; });
    }
    // The pages come from the tools' own list, so a new page is measured without a change here.
    for (const ToolPage& page : ToolPages())
      Open(
          "developer panel: " + page.name, [&] { panel->ShowPage(page.name); }, [] { return true; });
    panel->Close();
    bool isIn = false;
    // The table ends in a row that is cut short, so the entry below stands only if the
    // installation gets past it.
    std::string table = songs::MadeSongList(10'000) + "half a line\n";
    // The callback says whether the songs were taken. If it reports false or never comes, isIn
    // stays false and the entry is noted as one that didn't open after 20 seconds.
    Open(
        "ten thousand songs from a sheet",
        [&] { Sheets::InstallSongs(std::move(table), [&isIn](bool has) { isIn = has; }); },
        [&] { return isIn && BenchedGame::IsShown("MergeSceneUI_3"); }, 20);
    game_.LongestFor(1);
    // The length of the text so far makes each key unique. The heading has 19 characters, so the
    // first key is "text 19", and as that row has 29, the next is "text 48". The comma inside the
    // quotes means that a row can't be split at each comma.
    std::string texts = "key,English,French\n";
    while (texts.size() < 7'900'000)
      texts += "text " + std::to_string(texts.size()) + ",\"Hello, you\",Bonjour\n";
    // The songs above have left it true when they were taken, and then the texts would seem to be
    // in before they are.
    isIn = false;
    Open(
        "eight megabytes of texts from a sheet",
        [&] { TextSheet::Add(std::move(texts), [&isIn](bool has) { isIn = has; }); },
        [&isIn] { return isIn; }, 20);
  }

  // Asks for a song as the song list would, and leaves the waiting to the caller, which does it
  // with Open().
  static void Play(const SongRow& song) {
    StartPlay({.song = song, .from = "songlist", .right = PlayRight::Makers});
  }

  // The second song of a run, so that the field is made anew; then its loss, and its result.
  void Song(std::initializer_list<const char*> visits) {
    const auto songs = ConfigManager::Instance()->configSongData();
    for (const char* visit : visits) {
      // An empty visit points at its terminating zero, so "" plays the first song of the table,
      // while " again" and " of a party" play the second.
      const SongRow song = songs->records.at(*visit ? 1 : 0);
      Open(
          std::string("song") + visit, [&] { Play(song); }, game_.CanBegin, 20);
      // Open() has already noted the failure. Without a field there is no start tile to press and
      // no run to end, so the rest is left out.
      if (!game_.CanBegin()) return;
      // The press on the start tile begins the run, which stands once more than one second of it
      // has been played.
      Open(
          std::string("first tile") + visit, [&] { game_.Scene()->StartTile()->OnPointerClick({}); },
          [] { return counter().time_played > 1; });
      // Nobody touches a tile after the first, so the loss comes by itself. The empty action only
      // measures the frames until its popup is shown.
      Open(
          std::string("loss") + visit, [] {}, [] { return BenchedGame::IsShown("ContinuePopupABApr1"); }, 20);
      // Set before the run is ended, since this one was lost after a single tile and the result is
      // to be measured with its stars.
      counter().star = 6;
      Open(
          std::string("result") + visit, [&] { game_.Scene()->EndGame("user_failed"); },
          [] { return BenchedGame::IsShown("ResultUI"); });
      // The passing of time is the condition here: five seconds from this moment, within a
      // patience of six. All frames in which the stars come are measured, however long they take
      // to settle.
      const double shown = Time().RealTime();
      Open(
          std::string("result's stars") + visit, [] {}, [shown] { return Time().RealTime() > shown + 5; }, 6);
    }
    // Once, after the last visit, because each visit ends on its result.
    Open(
        "home from a result",
        [] { Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME); },
        [] { return BenchedGame::IsShown("MergeSceneUI_3"); });
  }

  void Songs() { Song({"", " again"}); }

  // The screens that a party dresses.
  void Party() {
    using namespace LiveOp::PartySystem;
    // The network, the remote text and then Init(), in this order, so that the manager finds both
    // when it is started.
    SetReachability(Reachability::LocalNetwork);
    remoteSource().play.text = R"({"PARTY_EVENT": ["jar:parties/lanterns.json"]})";
    PartyManager::Instance()->Init([] { return Time().LocalNow(); });
    // The card is tested before it is asked, as there is none until a party has begun.
    const auto isReady = [] {
      const auto& card = PartyListener::Current().promotion;
      return card && card->IsReady();
    };
    Open(
        "party begins", [] {}, isReady);
    const auto home = [] { return BenchedGame::IsShown("MergeSceneUI_3"); };
    Song({" of a party"});
    const Ref<ContentSceneController> tabs = FindOfType<ContentSceneController>();
    // The tabs change within the home's scene, so this condition doesn't wait for the new tab.
    // What counts is the frame of the change and those of the rest after it.
    Open(
        "discovery of a party", [&] { tabs->SetCurrentSceneType(MergeSceneType::DISCOVERY); }, home);
    Open(
        "home of a party", [&] { tabs->SetCurrentSceneType(MergeSceneType::HOME); }, home);
    // The older screens that follow are visited without a network.
    SetReachability(Reachability::None);
  }

  // Each after a start of its own, with its tabs and what rises over them.
  void OlderHomes() {
    for (const char* which : {"older", "oldest"}) VisitOlderHome(which);
  }
  void VisitOlderHome(const std::string& which) {
    using enum MergeSceneType;
    // Set before Start(), so that the start can choose its home by it, and removed at the end for
    // the tours that follow.
    setenv("BRASSWICK_homeScreen", which.c_str(), 1);
    game_.Start();
    // There is no instance in the first frames after a start, so that is tested before it is asked
    // whether it is busy.
    const auto isAtRest = [] { return OlderHome::Instance() && !OlderHome::Instance()->IsBusy(); };
    Open(
        which + " home", [] {}, isAtRest, 20);
    game_.LongestFor(2);
    // SOCIAL stands at both ends. Its two openings have the same name, so the table shows the
    // lesser values of the two.
    for (const MergeSceneType tab : {SOCIAL, ONLINE, SEARCH, SHOP, SOCIAL}) {
      if (OlderHome::Instance()->GetTabByType(tab))
        Open(
            which + " tab " + std::string(EnumName(tab)), [&] { OlderHome::Instance()->OpenTab(tab); },
            isAtRest);
    }
    // Each overlay is led in and then left with Back(), so the next one rises over the same tab.
    for (const MergeSceneType overlay : {SETTING, LEADERBOARD, CHALLENGE}) {
      Open(
          which + " over its tab " + std::string(EnumName(overlay)),
          [&] { OlderHome::Instance()->Lead(overlay); }, isAtRest);
      Open(
          which + " away " + std::string(EnumName(overlay)), [] { OlderHome::Instance()->Back(); }, isAtRest);
    }
    unsetenv("BRASSWICK_homeScreen");
  }

  void OlderSong() {
    const SongRow song = ConfigManager::Instance()->configSongData()->records.at(0);
    using Orvane::Cantrels::InGameUIControllerSyncOp3;
    // Whatever scene is asked for, the answer is now the older field. It has to be installed
    // before Play(), which leads to the question.
    AskedByNavigation().fileOfField.Anew() = [](Scenes) { return "MainGameSyncOp3"; };
    // Looked up at each call, because the field is made only while the song is being opened.
    const auto field = [] { return InGameUIControllerSyncOp3::Instance(); };
    Open(
        "older song", [&] { Play(song); }, [&] { return field() && field()->gameStarted; }, 20);
    // Without a field nothing below can be played. This is a weaker test than the one above: a
    // field that exists but hasn't started is still tried.
    if (!field()) return;
    const double begun = Time().RealTime();
    Open(
        "older play", [&] { field()->PlayAutoGame(); }, [begun] { return Time().RealTime() > begun + 3; });
    // The result is opened directly and not measured; it only ends the song before the battle.
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
    game_.LongestFor(2);
    // A new answer for the same question, this time with the older field of a battle, and again
    // before its scene is opened.
    AskedByNavigation().fileOfField.Anew() = [](Scenes) { return "OnlMainGameSyncOp3"; };
    GlobalService::Instance()->SetSongToPlay(song, "", GAME_PLAY_MODE::ONLINE, "");
    Open(
        "older battle", [] { Cantrels::SceneManager::Instance()->OpenScene(Scenes::GamePlayOnline); },
        [] { return BenchedGame::IsShown("OnlMainGameSyncOp3"); });
    game_.LongestFor(3);
    MatchResult& result = *FindOfType<MatchResult>(true);
    Open(
        "older battle's end", [&] { result.TakeFinish(), result.OnFinish(0); }, [] { return true; });
  }

  Openings& openings_;
  // Made and destroyed together with the tour, so each tour starts a game of its own.
  BenchedGame game_;
};

// Runs the tours and prints one table for all of them. Each Tour is a temporary, so its game is
// gone before the next one starts, while the openings stay and gather the least values. The time
// that the library reports is that of all the tours together; the table holds what matters.
void TourOfAllScreens(benchmark::State& state) {
  Openings openings;
  for (auto _ : state) {
    for (int tour = 0; tour < kTours; ++tour) Tour(openings).Go();
  }
  // The map is ordered by name, so its entries are copied to a vector that can be sorted by the
  // longest frame, the worst first.
  std::vector<std::pair<std::string, Opening>> sorted(openings.begin(), openings.end());
  std::ranges::sort(sorted, std::greater(), [](const auto& row) { return row.second.longest; });
  std::printf("%-36s longest frame   stands after\n", "screen");
  int over = 0;
  for (const auto& [name, opening] : sorted) {
    std::printf("%-36s %9.1f ms %11.2f s%s\n", name.c_str(), opening.longest, opening.stands,
                opening.longest > kLongest ? "  too long" : "");
    // The comparison counts as 1 or 0, which makes this the number of rows marked above.
    over += opening.longest > kLongest;
  }
  state.counters["screens"] = double(sorted.size());
  state.counters["too long"] = over;
}
BENCHMARK(TourOfAllScreens)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

}  // namespace
