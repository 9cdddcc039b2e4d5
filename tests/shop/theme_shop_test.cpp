// Themes to choose from before a song.

#include "shop/themes/theme_shop.h"
#include "ads/ad_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/assets/resources2.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/text.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/tiles/start/tile_start_check_point.h"
#include "kit/library/bundle_shelf.h"
#include "playerdata/player_data_service.h"
#include "presentation/presentation_questions.h"
#include "services/ad_mediation.h"

namespace {

// A player past the tutorial, with a song waiting to be started and the theme shop before it.
// Pressing a theme puts it on, while unlocking it is a separate matter that the start tile
// settles: on a locked theme the tap leads to a video, on an open one it begins the song. Many
// tests below turn on what happens between those two taps.
struct ThemedRun : PlayedRun {
  ThemedRun() { PlayerDataService::Instance()->SetIsTutorialDone(true); }
  // This returns when the song could be started, with 1.5 seconds more for the room to settle. A
  // theme name nobody knows is allowed and ends in "DEFAULT".
  void Open(const std::string& theme = "DEFAULT") {
    StartPlay({.song = Song(0), .themes = theme});
    if (!app.runUntil(CanStart)) throw std::runtime_error("the song doesn't come");
    app.run(1.5);
  }
  static ThemeShop& Shop() { return static_cast<ThemeShop&>(*Scene()->themeShop); }
  // The chosen name and the theme that is really in the scene must agree, since a load can fail or
  // come late and leave them apart. The object's name may differ in case, the chosen one may not.
  static bool IsWorn(const std::string& theme) {
    const ThemeController* const worn = FindOfType<CosmeticController>()->GetCurTheme();
    return ThemeShop::themeSelected() == theme && EqualsIgnoreCase(worn->object().name(), theme);
  }
  // A theme without a cell in the shop is passed over silently, so tests check with IsWorn that
  // the press had an effect.
  void Press(const std::string& theme) {
    for (ThemeShopItem* const cell : Shop().object().GetAllInChildren<ThemeShopItem>())
      if (cell->ThemeID() == theme) cell->OnClickTheme();
  }
  // Of what sounds before a song.
  static float IdleVolume() {
    const AudioEffectManager& sounds = *AudioEffectManager::Instance();
    for (const AudioSource* const source : sounds.object().GetAllInChildren<AudioSource>())
      if (source->IsPlaying() && source->clip()->name == "actionPhaseBackgroundIdle") return source->volume();
    // No such sound playing gives -1, which keeps it apart from one that plays at volume 0.
    return -1;
  }
  void TapStart() {
    // The tap goes to a point on the screen, 2 units above the tile's position in the world, not
    // to the tile itself. The place is worked out anew each time, as a change of theme may bring
    // another tile.
    app.tap(
        GamePlayCore::Instance()->cam->ToScreen(Scene()->StartTile()->object().Position() + Vec3(0, 2)).XY());
  }
};

}  // namespace

TEST(ThemeShop, KnowsItsThemes) {
  ThemedRun run;
  // Spaces around the name and its case don't matter here. IsNotLoadMoodChangeDefault below is
  // strict about case.
  EXPECT_TRUE(ThemeShop::HasTheme(" plommerik "));
  EXPECT_TRUE(ThemeShop::HasTheme("polarbear"));
  EXPECT_FALSE(ThemeShop::HasTheme("AURORA"));
  EXPECT_TRUE(ThemeShop::IsNotLoadMoodChangeDefault("XMAS2024"));
  EXPECT_FALSE(ThemeShop::IsNotLoadMoodChangeDefault("xmas2024"));

  ThemeShop::SaveThemeLocally("CAT");
  // One assignment makes the theme both the chosen one and the song's own. That puts it at the
  // front of the list, while the saved "CAT" comes thirteenth, right behind "DEFAULT".
  GlobalService::Instance()->songsOwnTheme = ThemeShop::themeSelected() = "MEXICO";
  const std::vector<std::string> all = ThemeShop::InOrder(ThemeShop::themesToUnlock());
  EXPECT_EQ(all.size(), 64u);
  EXPECT_EQ(
      std::vector(all.begin(), all.begin() + 14),
      (std::vector<std::string>{"MEXICO", "USA", "INDIA", "BRAZIL", "TURKEY", "INDONESIA", "FRANCE",
                                "GERMANY", "ITALY", "THAILAND", "RUSSIA", "DEFAULT", "CAT", "CAPYBARA"}));
}

TEST(ThemeShop, OffersWhatShips) {
  ThemedRun run;
  run.Open("AURORA");  // nobody knows it
  EXPECT_TRUE(run.IsWorn("DEFAULT"));
  EXPECT_EQ(run.Shop().Items()[0]->themeId, "DEFAULT");
  EXPECT_GE(run.Shop().Items().size(), 6u);
  for (const auto& item : run.Shop().Items()) {
    SCOPED_TRACE(item->themeId);
    EXPECT_TRUE(HasResource("theme_icons/" + item->themeId));
    // The themes are put on one after another in the same scene, so each load also has to clear
    // away the one before it. The empty list of problems at the end covers all these changes.
    run.Shop().StartLoadTheme(item->themeId);
    run.app.run(0.5);
    EXPECT_TRUE(run.IsWorn(item->themeId));
  }
  EXPECT_EQ(run.app.problems(), std::vector<std::string>());
}

// The harbour of tools/library: at first it comes over the web; the next time the library is closed.
TEST(ThemeShop, OffersAThemeThatOnlyTheLibraryHas) {
  // The process id keeps test runs at the same time out of each other's folder. It is emptied
  // first, because what an earlier run left would spoil the count of requests.
  const std::string folder = testing::TempDir() + "harbour-" + std::to_string(getpid());
  DeleteFolder(folder);
  const BundleShelf shelf(SourceAssetsFolder() + "/..", folder + "/tree");
  ASSERT_TRUE(shelf.IsOpen());
  struct Play {
    // The first play fetches the theme with 7 requests. The other two meet a closed library and
    // ask once, for the list. The last one must still wear MOURAVEL, from what the first has
    // stored.
    const char* theme;
    bool isOpen;
    size_t asked;    // the list, and each bundle once
    int frames = 0;  // until the song can begin
  } plays[] = {{"MOURAVEL", true, 7}, {"DEFAULT", false, 1}, {"MOURAVEL", false, 1}};
  for (Play& play : plays) {
    SCOPED_TRACE(std::string(play.theme) + (play.isOpen ? "" : ", closed"));
    // Each play is a new run on the same data folder. Nothing but that folder carries the theme
    // from the first play to the third.
    PlayedRun run({.dataFolder = folder + "/data"});
    HttpPeer library;
    library.Answers([&](const HttpPeer::Asked& asked) {
      return play.isOpen ? *shelf.Answer(asked) : HttpPeer::Answer{.status = 503};
    });
    Resources2::Api()->SetConfig({.urlConfig = {.assetBundlePath = library.Url(BundleShelf::kPlace)}}, true);
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    StartPlay({.song = run.Song(0), .themes = play.theme});
    for (; !PlayedRun::CanStart(); ++play.frames) run.app.step();
    run.app.run(1.5);
    EXPECT_EQ(library.asked().size(), play.asked);
    EXPECT_TRUE(ThemedRun::IsWorn(play.theme));
    EXPECT_EQ(ThemedRun::Shop().Items()[0]->themeId, play.theme);
    EXPECT_TRUE(run.Start());
  }
  // Frames and not seconds are compared: a stored theme must not wait for the library that refuses
  // to answer.
  EXPECT_EQ(plays[2].frames, plays[1].frames) << "as soon as any other";
  DeleteFolder(folder);
}

TEST(ThemeShop, MarksWhatAPartyWears) {
  ThemedRun run;
  // The answer has to be in place before the song is opened, as the theme is chosen on the way in.
  // It wins over the "DEFAULT" that Open asks for.
  AskedByPresentation().partyCosmetics.Anew() = [] {
    return CosmeticIds{"POLARBEAR", "POLARBEAR", "POLARBEAR"};
  };
  run.Open();
  EXPECT_TRUE(run.IsWorn("POLARBEAR"));
  EXPECT_EQ(run.Shop().Items()[0]->themeId, "POLARBEAR");
  ASSERT_TRUE(run.Start());
  EXPECT_EQ(GlobalService::Instance()->actionPhaseThemes, "DEFAULT") << "the song's own, after the party";
}

TEST(ThemeShop, KeepsAThemeForAVideo) {
  ThemedRun run;
  run.Open();
  run.Press("POLARBEAR");
  run.app.run(0.5);
  ASSERT_TRUE(run.IsWorn("POLARBEAR"));
  // This video is watched for diamonds while a locked theme is worn. Its reward must not open the
  // theme.
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "BuyDiamondPopUp", "diamond_shop");
  run.app.run(5);
  EXPECT_FALSE(ThemeShop::IsThemeUnlocked("POLARBEAR"));

  run.TapStart();
  run.app.run(1);
  // The sound goes on playing during the video, but at volume 0. After closing it must be heard
  // again, even though no reward was earned.
  EXPECT_EQ(run.IdleVolume(), 0);
  ASSERT_TRUE(run.app.tap("Close"));  // too early
  run.app.run(1);
  EXPECT_GT(run.IdleVolume(), 0);
  EXPECT_FALSE(ThemeShop::IsThemeUnlocked("POLARBEAR"));

  // On a locked theme this tap starts a video and not the song. Once that is watched, a further
  // tap is needed to begin.
  run.TapStart();
  EXPECT_FALSE(GamePlayCore::Instance()->isPlaying);
  run.app.run(5);
  EXPECT_TRUE(ThemeShop::IsThemeUnlocked("POLARBEAR"));
  EXPECT_EQ(run.app.logged("]   </color></b>theme_unlock "), 1) << "though a video tells of its end twice";
  run.TapStart();
  EXPECT_TRUE(GamePlayCore::Instance()->isPlaying);
  run.app.run(0.5);
  EXPECT_FALSE(run.Shop().object().IsActive());
  EXPECT_TRUE(run.IsWorn("POLARBEAR"));
  run.Scene()->EndGame("user_failed");
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  StartPlay(SameSongAgain());
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  EXPECT_TRUE(run.IsWorn("POLARBEAR")) << "a replay is played in the same room";

  // The restart shows that the unlocking was stored. "OCEAN", never paid for, is there to show
  // that not simply everything is open.
  run.app.restart();
  EXPECT_TRUE(ThemeShop::IsThemeUnlocked("POLARBEAR"));
  EXPECT_FALSE(ThemeShop::IsThemeUnlocked("OCEAN"));
}

TEST(ThemeShop, LetsASongHaveItsOwnThemeAfterAnotherOne) {
  ThemedRun run;
  ThemeShop::SaveThemeLocally("POLARBEAR");
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  // The table may write the theme in any case, so it is raised to upper case before it is
  // compared.
  const auto themeOf = [](const SongRow& song) { return ToUpper(song->ActionPhase); };
  const auto song = std::ranges::find(songs, "JAPAN_01", themeOf);
  ASSERT_NE(song, songs.end());
  StartPlay({.song = *song, .themes = (*song)->ActionPhase, .right = PlayRight::Makers});
  // The first round leaves the song's own theme for another one, the second returns to it. Both
  // are free to this player, so a single tap must begin the song. Each round ends with a replay,
  // which the next one starts from.
  for (const char* then : {"POLARBEAR", "JAPAN_01"}) {
    ASSERT_TRUE(run.app.runUntil(run.CanStart));
    run.app.run(1.5);
    run.Press(then);
    ASSERT_TRUE(run.app.runUntil([&] { return run.IsWorn(then); }, 5));
    run.TapStart();
    ASSERT_TRUE(GamePlayCore::Instance()->isPlaying) << then;
    run.Scene()->EndGame("user_failed");
    ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
    StartPlay(SameSongAgain());
  }
  // Another song without a theme of its own is set to be played. The right to JAPAN_01 came with
  // the song before, so it must end here.
  GlobalService::Instance()->SetSongToPlay(run.Song(0), "", GAME_PLAY_MODE::NORMAL, "");
  EXPECT_FALSE(ThemeShop::IsThemeUnlocked("JAPAN_01")) << "it is another song's";
}

TEST(ThemeShop, LeavesTheChorusItsTiles) {
  ThemedRun run;
  const auto& songs = ConfigManager::Instance()->configSongData()->records;
  run.Choose(
      *std::ranges::find_if(songs, [](const SongRow& song) { return song->songName == "Night Express"; }));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  run.app.run(1.5);
  // A theme is put on and then the first one again, so the chorus tile has to survive two changes
  // of tiles before the song begins.
  for (const char* theme : {"POLARBEAR", "DEFAULT"}) {
    run.Press(theme);
    ASSERT_TRUE(run.app.runUntil([&] { return run.IsWorn(theme); }, 5));
  }
  run.TapStart();
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SetAutoplay(true);
  bool isGolden = false;
  field.OnTile_Setup.Add([&](TileBase& tile) {
    for (const SpriteRenderer* picture : tile.object().GetAllInChildren<SpriteRenderer>(true))
      isGolden |= picture->sprite && picture->sprite->name == "tile_chorus";
  });
  // The wait also ends with the last tile, so as not to run on for nothing. The second condition
  // then fails the test if no golden tile was seen by that time.
  EXPECT_TRUE(run.app.runUntil([&] { return isGolden || field.isEndLastTile; }, 200) && isGolden);
}

TEST(ThemeShop, OpensOnlyWhatALateVideoWasFor) {
  ThemedRun run;
  ConfigManager::Instance()->configsFrb->themeShopConfig.useTapToStartTile = true;  // one tile for all themes
  run.Open();
  const Ref<TileStart> tile = run.Scene()->StartTile();
  run.Press("POLARBEAR");
  run.app.run(0.5);
  // The reference turns empty when its object is destroyed. Being set and equal to the current
  // tile proves that the change of theme kept the same tile, whose next tap must ask about the new
  // theme.
  EXPECT_TRUE(tile && tile == run.Scene()->StartTile());
  housePlan().silent = true;
  run.TapStart();
  RewardedAd& network = adMediation()->Rewarded();
  network.opened({}), network.closed({});
  // Another locked theme is put on between the closing of the video and its reward. The reward
  // must open POLARBEAR, for which the video was started, and leave CAPYBARA closed.
  run.Press("CAPYBARA");
  run.app.run(0.5);
  ASSERT_TRUE(run.IsWorn("CAPYBARA"));
  network.rewarded({});
  run.app.run(0.5);
  EXPECT_TRUE(ThemeShop::IsThemeUnlocked("POLARBEAR"));
  run.TapStart();
  EXPECT_FALSE(GamePlayCore::Instance()->isPlaying);

  network.opened({}), network.closed({});
  // With the shop gone the late reward still has to be booked for the theme, so it can't rely on
  // the shop being alive.
  Destroy(run.Shop().object());
  run.app.run(0.5);
  network.rewarded({});
  run.app.run(0.5);
  EXPECT_TRUE(ThemeShop::IsThemeUnlocked("CAPYBARA")) << "the player has left";
}

TEST(ThemeShop, LeavesASongAloneThatHasBegun) {
  ThemedRun run;
  run.Open();
  // The load is begun and the song started before another frame has run. The theme arrives during
  // play and has to be dropped.
  run.Shop().StartLoadTheme("OCEAN");
  run.TapStart();
  ASSERT_TRUE(GamePlayCore::Instance()->isPlaying);
  run.app.run(1);
  EXPECT_TRUE(run.IsWorn("DEFAULT"));
}

// A tap on any tile offers the video, and begins nothing.
TEST(ThemeShop, LetsNoTileStartASongInALockedTheme) {
  ThemedRun run;
  run.Enter("AB_CHECKPOINT");
  run.Enter("AB_THEME_TILES_SELECTION");
  ConfigManager::Instance()->configsFrb->enableIAP = true;
  PlayerDataModel& profile = Profile();
  const SongRow song = run.Song(0);
  profile.UpdateSongDataScore(song->id, 0, 3, 1000, false, song->qrdID);
  // The score and the checkpoint are stored before the song is opened, so that the golden
  // checkpoint tile is there beside the usual one.
  profile.SaveSongCheckpoint(song->GetCorrectSongId(), 1000, 3, false);
  run.Open();
  run.Press("POLARBEAR");
  run.app.run(0.5);
  ASSERT_TRUE(run.IsWorn("POLARBEAR"));
  GamePlayCore& field = *GamePlayCore::Instance();
  // A tile has refused if a video could be closed after the click and no start was noted. The
  // video is left early, so the theme stays locked for the next tile to be tried.
  const auto isRefused = [&](TileStart& tile) {
    tile.OnPointerClick({});
    run.app.run(1);
    const bool isOffered = run.app.tap("Close");  // too early for the reward
    run.app.run(2);
    return isOffered && !field.noteStartClicked;
  };
  EXPECT_TRUE(isRefused(*FindOfType<TileStartCheckPoint>())) << "the golden one";
  run.Scene()->ShowTileSetSelection();
  auto sets = FindAllOfType<TileSetItem>();
  ASSERT_GT(sets.size(), 1u);
  sets.back()->OnClick_Item();
  run.app.run(0.5);
  EXPECT_TRUE(isRefused(*run.Scene()->StartTile())) << "one of another set";
  run.TapStart();
  run.app.run(6);
  ASSERT_TRUE(ThemeShop::IsThemeUnlocked("POLARBEAR"));
  run.TapStart();
  EXPECT_TRUE(field.isPlaying);
}

TEST(ThemeShop, PutsNoThemeOnWhileARunRests) {
  ThemedRun run;
  run.Open();
  run.Shop().StartLoadTheme("OCEAN");
  run.TapStart();
  // The pause follows the start at once, so the load ends while the run stands still. A paused run
  // must count as begun, although nothing moves.
  GamePlayCore::Instance()->Pause();
  run.app.run(1);
  EXPECT_TRUE(run.IsWorn("DEFAULT"));
}

TEST(ThemeShop, FallsBackToTheUsualTheme) {
  ThemedRun run;
  run.Open("POLARBEAR");
  // An item of the shop is renamed to a theme that can't be loaded, so the failure comes from the
  // load itself and not from an unknown item.
  run.Shop().Items()[2]->themeId = "SUMMER";
  run.Shop().StartLoadTheme("SUMMER");
  run.app.run(1);
  EXPECT_TRUE(run.IsWorn("DEFAULT"));
  run.TapStart();
  EXPECT_TRUE(GamePlayCore::Instance()->isPlaying);
}

TEST(ThemeShop, KeepsWhatIsWornWhereTheUsualThemeFailsToo) {
  ThemedRun run;
  run.Open("POLARBEAR");
  run.Shop().Items()[1]->themeId = "SUMMER";
  // The usual theme is pointed at one that fails too, and an item is given the same name. The
  // fallback has nothing left to put on then, and POLARBEAR must stay.
  run.Shop().Items()[2]->themeId = Norq::GameConfig::GameConfigManager::Shared().GameInfo->defaultTheme =
      "XMAS";
  run.Shop().StartLoadTheme("SUMMER");
  run.app.run(3);
  // One error is for SUMMER, the other for XMAS. A third would mean that the fallback was tried
  // again after it had failed, which could go on without end.
  EXPECT_EQ(run.app.logged("Error loading "), 2) << "one for each, and no more";
  EXPECT_TRUE(run.IsWorn("POLARBEAR"));
  run.TapStart();
  EXPECT_TRUE(GamePlayCore::Instance()->isPlaying);
}

TEST(ThemeShop, StaysAwayFromAFirstSongAndWhereItIsSwitchedOff) {
  // Each pass has one reason for the shop to stay away. In the first it is switched on but the
  // tutorial is forced, in the second there is no tutorial but it is switched off.
  for (const bool isFirst : {true, false}) {
    // A new run for each pass, with both settings made before the song is opened, keeps the first
    // case from deciding the second.
    ThemedRun run;
    PlayerDataService::Instance()->forceTutorial = isFirst;
    ConfigManager::Instance()->configsFrb->themeShopConfig.themeShopEnable = isFirst;
    run.Open();
    EXPECT_FALSE(run.Shop().object().IsActive()) << isFirst;
  }
}
