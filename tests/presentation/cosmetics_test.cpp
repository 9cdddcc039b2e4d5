// How a play is dressed: what is chosen, what becomes of it on a bad day, and how it fits the field.

#include <gmock/gmock.h>

#include "catalogue/bundle_server.h"
#include "catalogue/config_cosmetics_shop.h"
#include "config/abtest/abtest_controller.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "gameplay/played_field.h"
#include "gameplay/scene/played_run.h"
#include "presentation/cosmetics/cosmetic_controller.h"
#include "presentation/presentation_questions.h"

namespace {

// A server of themes that has none, unless a test says otherwise.
struct ThemeServer : BundleServer {
  // Declaring one is enough, as it puts itself to use.
  ThemeServer() { Use(); }
};

void ChooseWith(const PlayedRun& run, const std::string& theme) {
  StartPlay({.song = run.Song(0), .themes = theme, .from = "songlist"});
}

// To be asked only while the scene of a play is up, for neither the scene nor the component is
// checked for null.
CosmeticController& Cosmetics() {
  return *PlayedRun::Scene()->object().Get<CosmeticController>();
}

}  // namespace

// Each case sets up one more voice, and the bundles asked for show who was heard. A tester's
// override goes before a party, a party before what is equipped in the shop, and that before the
// theme the play came with.
TEST(Cosmetics, AreChosenByWhoeverHasMostToSay) {
  const auto party = [] {
    AskedByPresentation().partyCosmetics.Anew() = [] { return CosmeticIds{"party", "confetti", "dance"}; };
  };
  // The shop has a say only inside this experiment, even with empty data.
  const auto experiment = [] {
    auto model = std::make_shared<AbTestModel>();
    model->abName = "AB_COSMETIC_SHOP";
    model->listData = {"{}"};
    AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
  };
  // Gives the equipped theme, 201, and the equipped tiles, 101, bundles of their own. The mood
  // changes have no entry here: they go with the theme, so "night" is asked for twice.
  const auto shop = [&experiment] {
    experiment();
    const ConfigCosmeticsShop& table = *ConfigManager::Instance()->CosmeticsShop;
    table.GetThemeById(201)->urlData = "night";
    table.GetTileById(101)->urlData = "gems";
  };
  using Paths = std::vector<std::string>;
  // The theme is written in capitals, the bundles in small letters. SUMMER and NORQ77 come as one
  // bundle, while ZENDRA comes in three parts: theme, tiles and mood changes.
  const struct {
    const char *what, *theme;
    std::function<void()> change;
    Paths asked;
  } cases[] = {
      {"a whole theme", "SUMMER", [] {}, {"themes/summer"}},
      {"one of a family", "NORQ77", [] {}, {"themes/norq77"}},
      {"the shop's experiment", "SUMMER", experiment, {}},  // the default is equipped
      {"a pack without a theme",
       "SUMMER",
       [&] {
         // The experiment alone would put the equipped default in place of SUMMER. A pack song
         // whose own phase is DEFAULT keeps the play's theme.
         experiment();
         const auto song = std::make_shared<ConfigSongDataItem>();
         song->SetTypes_S(SongTypes::PACK);
         song->ActionPhase = "DEFAULT";
         GlobalService::Instance()->SetCurrentSongPlay(song);
       },
       {"themes/summer"}},
      {"parts", "ZENDRA", [] {}, {"themes/zendra", "tilesets/zendra", "moodchanges/zendra"}},
      {"equipped", "ZENDRA", shop, {"themes/night", "tilesets/gems", "moodchanges/night"}},
      {"only the tiles equipped",
       "ZENDRA",
       [&] {
         shop();
         // Without a bundle the equipped theme doesn't count, so theme and moods fall back to the
         // play's, but the equipped tiles stay.
         ConfigManager::Instance()->CosmeticsShop->GetThemeById(201)->urlData.clear();
       },
       {"themes/zendra", "tilesets/gems", "moodchanges/zendra"}},
      {"a party",
       "ZENDRA",
       [&] {
         // The shop is set up as well, to show that the party's three ids replace all of it.
         shop();
         party();
       },
       {"themes/party", "tilesets/confetti", "moodchanges/dance"}},
      {"a tester",
       "ZENDRA",
       [&] {
         // The party is on too, and the override still wins for all three parts. The blanks around
         // its name must be trimmed, or the paths would not match.
         party();
         preferences().SetText("PREF_OVERRIDE_THEME", " lab ");
       },
       {"themes/lab", "tilesets/lab", "moodchanges/lab"}},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    TestApp app;
    ThemeServer server;
    server.ListMissing(each.asked);
    GlobalService::Instance()->actionPhaseThemes = each.theme;
    each.change();
    CosmeticController& cosmetics = SceneObject::Make("Cosmetics").Add<CosmeticController>();
    cosmetics.StartLoadCosmetic();
    app.run(2);
    Paths asked = server.AskedFor();
    // This request belongs to no theme, so it is left out of the comparison, whether it came or
    // not.
    std::erase(asked, "Android");
    EXPECT_THAT(asked, testing::UnorderedElementsAreArray(each.asked));
    // None of the bundles could be loaded, and the controller must report itself ready all the
    // same, or the song would never begin.
    EXPECT_TRUE(cosmetics.IsThemesReady());
  }
}

TEST(Cosmetics, ABrokenThemeKeepsNobodyFromTheSong) {
  // Four ways to fail: no file, a file cut off in the middle, a readable file that holds no theme,
  // and a download of eight bytes that stalls after four.
  const struct {
    const char* what;
    const char* theme;  // or its file:
    HttpPeer::Answer answer;
  } cases[] = {{"missing", nullptr, {.status = 404}},
               {"damaged", "<Object name=\"zendra\"><Obj", {}},
               {"something else", "<Object name=\"zendra\"/>", {}},
               {"stalling", nullptr, {.body = "a bundle", .stallAfter = 4}}};
  for (const char* theme : {"ZENDRA", "SUMMER"}) {
    for (const auto& each : cases) {
      SCOPED_TRACE(std::string(theme) + " " + each.what);
      PlayedRun run;
      ThemeServer server;
      // Spoils all three parts for both themes, although SUMMER asks only for the first.
      for (const char* folder : {"themes/", "tilesets/", "moodchanges/"}) {
        const std::string name = folder + ToLower(theme);
        server.ListMissing({name});
        server.Answers("/" + PublishedPath(BundleServer::kMode, name), each.answer);
        if (each.theme) server.Publish(name, each.theme);
      }
      ChooseWith(run, theme);
      // The limit is wide because a stalled download has to be given up before the song can start.
      ASSERT_TRUE(run.app.runUntil(PlayedRun::CanStart, 33));
      EXPECT_TRUE(run.Start());
      EXPECT_EQ(Cosmetics().GetTileSet().name, "DEFAULT");
      // At most the three parts and one request more, so a failed bundle is not asked for over and
      // over.
      EXPECT_LE(server.asked().size(), 4u);
    }
  }
}

TEST(Cosmetics, OnlyAFailingDefaultIsTold) {
  PlayedRun run;
  ThemeServer server;
  // Takes only texts marked as errors; ordinary progress also comes through this event.
  std::string told;
  PlayLoading::OnLoadingInfoUpdated().Add([&](float, const std::string& text, bool isError) {
    if (isError) told = text;
  });
  // The theme chosen is now also the default, so there is nothing left to fall back on and the
  // player is told.
  Norq::GameConfig::GameConfigManager::Shared().GameInfo->defaultTheme = "ZENDRA";
  ChooseWith(run, "ZENDRA");
  ASSERT_TRUE(run.app.runUntil([&] { return !told.empty(); }));
  EXPECT_EQ(told, Localization::Get("647"));
  // ZENDRA is no longer the default. The retry fails to load it just the same, but now the song
  // can go on without it.
  Norq::GameConfig::GameConfigManager::Shared().GameInfo->defaultTheme = "";
  ASSERT_TRUE(run.app.tap("Retry"));
  EXPECT_TRUE(run.app.runUntil(PlayedRun::CanStart));
}

TEST(Cosmetics, TheShopExchangesThemUntilTheSongBegins) {
  PlayedRun run;
  ThemeServer server;
  // The second before each refusal keeps ZENDRA on its way when the next choice is made.
  server.Answers([](const HttpPeer::Asked&) { return HttpPeer::Answer{.status = 404, .delay = 1}; });
  StartPlay({.song = run.SongWithoutMoods(), .themes = "DEFAULT", .from = "songlist"});
  ASSERT_TRUE(run.app.runUntil(PlayedRun::CanStart));
  CosmeticController& cosmetics = Cosmetics();
  // Tells the themes apart by the name of their main background sprite.
  const auto picture = [&] {
    return cosmetics.GetCurTheme()->object().Find("Background/bgMain")->Get<SpriteRenderer>()->sprite->name;
  };
  const auto hasRoom = [&] { return cosmetics.object().GetInChildren<SliceAnim>() != nullptr; };
  EXPECT_TRUE(hasRoom());

  std::vector<std::string> loaded;
  // The theme's name is captured by value because the callback runs after this call has returned.
  // Loading alone changes nothing on the screen; the callback has to apply the loader.
  const auto choose = [&](const std::string& theme) {
    cosmetics.StartLoadThemeFromShop(theme,
                                     [&, theme](ThemeLoader& loader) {
                                       loaded.push_back(theme);
                                       cosmetics.ApplyThemesByThemeLoader(loader, theme);
                                     },
                                     {}, {});
  };
  choose("ZENDRA");  // is on its way when the player changes his mind
  choose("POLARBEAR");
  run.app.run(5);
  // Five seconds are more than ZENDRA's answer needs, so its callback was dropped and is not
  // merely late. POLARBEAR arrives although the server refuses every request, so it doesn't come
  // from there.
  EXPECT_EQ(loaded, std::vector<std::string>{"POLARBEAR"});
  EXPECT_EQ(picture(), "ice0");
  EXPECT_EQ(cosmetics.GetTileSet().icon->name, "tile_frost");
  // The room belongs to the default theme: it has to go with it and come back with it below.
  EXPECT_FALSE(hasRoom());

  choose("DEFAULT");
  run.app.run(1);
  EXPECT_EQ(picture(), "phase0");
  EXPECT_EQ(cosmetics.GetTileSet().name, "DEFAULT");
  EXPECT_TRUE(hasRoom());
  EXPECT_TRUE(run.Start());
}

TEST(Cosmetics, AThemeFitsEveryScreenAndClimbsWithTheField) {
  MakeGameContent();
  // Heights of about 1.78, 2.22 and 1.33 times the width: an ordinary phone, a tall one and a
  // tablet.
  for (const Vec2 screen : {Vec2{720, 1280}, Vec2{720, 1600}, Vec2{960, 1280}}) {
    SCOPED_TRACE(screen.y / screen.x);
    PlayedField play({.screen = screen});
    const Camera& camera = *play.field->cam;
    // Made as a child of the camera, which is what lets it climb with the view.
    Instantiate(*LoadResource<Template>("themes/default"), &camera.object());
    play.app.step(3);
    // Moves only after the theme has fitted itself, so everything below is measured at the new
    // height, without another step.
    camera.object().SetPosition(camera.object().Position() + Vec3(0, 100));

    const Rect view = camera.WorldRect();
    const SceneObject& theme = *camera.object().Find("default");
    const Rect room = theme.Find("Background/bgMain")->Get<SpriteRenderer>()->Bounds();
    // The background must reach past all four edges of the view, or a gap would show.
    EXPECT_TRUE(room.x <= view.x && room.Right() >= view.Right() && room.y <= view.y &&
                room.Top() >= view.Top());
    std::vector<float> lines;
    for (const SceneObject* child : theme.children()) {
      // Lines that are switched off don't count, as they aren't seen.
      if (child->name() == "LaneLine" && child->IsActive()) lines.push_back(child->Position().x);
    }
    // Four lanes have three lines between them, at one, two and three lane widths from the left
    // edge. Pointwise also fails if there are more or fewer lines than that.
    const float left = play.field->left->Position().x, lane = play.field->tileSizeX;
    EXPECT_THAT(lines, testing::Pointwise(testing::FloatNear(1e-4f),
                                          {left + lane, left + 2 * lane, left + 3 * lane}));
    const SpriteRenderer& line = *theme.FindBelow("SpriteLine")->Get<SpriteRenderer>();
    // The camera has climbed by 100, so this holds only if the theme's line and the field's
    // perfect line both went along.
    EXPECT_NEAR(line.object().Position().y, play.field->perfectLine->Position().y, 1e-3f);
    // The line has to be as wide as the view on each screen but keep the same thickness, so it
    // can't be scaled evenly.
    EXPECT_NEAR(line.Bounds().width, view.width, 1e-3f);
    EXPECT_NEAR(line.Bounds().height, 0.13f, 0.01f);
  }
}

TEST(Cosmetics, AFeverLightsLanesThatHaveNoLines) {
  MakeGameContent();
  PlayedField play;
  SceneObject& room = Instantiate(*LoadResource<Template>("themes/OCEAN"), &play.field->cam->object());
  ThemeController& theme = *room.Get<ThemeController>();
  // Reaches the controller's fields by name, as plain memory. The casts below must therefore name
  // the very types the fields have.
  const auto field = [&theme](const char* name) {
    return TypeInfo::Of<ThemeController>()->FindField(name)->In(&theme);
  };
  *static_cast<Ref<ScaleToFill>*>(field("scale")) = nullptr;
  *static_cast<bool*>(field("shouldSwitchLine")) = true;
  // The fields are changed before the first step, so the theme starts up with them.
  play.app.step(3);
  // The light may not have been made yet; a missing one counts as dark.
  const auto isLit = [&room] {
    const SceneObject* const line = room.FindBelow("GridLight");
    return line && line->IsActive();
  };
  for (const bool isOn : {true, false}) {
    // Any real colour turns the fever on, and the empty one turns it off.
    MessageBus::Announce(Message(MessageBusType::FeverModeColor, isOn ? Colour(1, 0.8f, 0.3f) : Colour()));
    play.app.step();
    EXPECT_EQ(isLit(), isOn);
  }
}

TEST(Cosmetics, BackgroundsFillTheView) {
  // The view is 5.9 by 9.9 units and the picture 20 by 10. With a margin of 0.1 the width needs
  // (5.9 + 0.1) / 20 = 0.3 and the height (9.9 + 0.1) / 10 = 1. Scaled by 0.3 both ways, the
  // picture is 3 high and moves by (3 - 10) / 2 = -3.5.
  const struct {
    ScaleToFillRule rule;
    Vec2 scale;
    float y;
  } cases[] = {{ScaleToFillRule::Default, {1, 1}, 0},
               {ScaleToFillRule::FollowScaleX, {0.3f, 0.3f}, -3.5f},
               {ScaleToFillRule::FollowXFillYUp, {0.3f, 1}, 0},
               {ScaleToFillRule::FitXY, {0.3f, 1}, 0}};
  for (const auto& each : cases) {
    SCOPED_TRACE(int(each.rule));
    TestApp app({.screen = {590, 990}});
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    // The size is half the height, so the view is 9.9 high and, at 590 by 990, 5.9 wide.
    camera.size = 9.9f / 2;
    SceneObject& background = SceneObject::Make("Background");
    SpriteRenderer& picture = SceneObject::Make("Picture", &background).Add<SpriteRenderer>();
    // Two pixels by one, four bytes each, at 0.1 pixels to the unit: 20 by 10 units.
    picture.sprite = Sprite::Make(Texture::Make(2, 1, std::string(8, '\xff')), {0.5f, 0.5f}, 0.1f);
    auto& fill = background.Add<ScaleToFill>();
    fill.spriteRenderers = {picture};
    fill.scaleRule = each.rule;
    fill.mainCam = camera;
    // Scaled by hand here and again in the steps below. The result must be the same, so the second
    // time may not build on the first.
    fill.Scale();
    app.step(3);  // scales it once more
    EXPECT_NEAR(background.LocalScale().x, each.scale.x, 1e-4f);
    EXPECT_NEAR(background.LocalScale().y, each.scale.y, 1e-4f);
    EXPECT_NEAR(picture.object().LocalPosition().y, each.y, 1e-3f);
  }
}

// The chorus needs the switch on, a fifth picture and an id other than "None". An id that doesn't
// exist still brings a chorus.
TEST(Chorus, ComesWithItsMoodToThemesThatHaveAPictureForIt) {
  // Moods count from zero, so the picture for mood 4 is the fifth, and four pictures leave it
  // without one.
  const std::string four = "room/fair0, room/fair1, room/fair2, room/fair3", five = four + ", room/fair4";
  const struct {
    const char* what;
    std::string pictures, id;
    bool isOn, hasChorus;
  } cases[] = {{"five pictures", five, "Default", true, true},
               {"four", four, "Default", true, false},
               {"none wanted", five, "None", true, false},
               {"one that isn't there", five, "7", true, true},
               {"switched off", five, "Default", false, false}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    PlayedRun run;
    ThemeServer server;
    // The theme is put together for each case, with its pictures and chorus id written into the
    // controller's attributes.
    server.Publish("themes/zendra",
                   R"(<Object name="zendra" use="ThemeField"><ThemeController bgSprite="Background/bgMain")"
                   R"( moodChangeBgs=")" +
                       each.pictures + R"(" chorusId=")" + each.id + R"("/></Object>)");
    // Set before the song is chosen, so that the theme is loaded under it.
    ConfigManager::Instance()->configsFrb->enable_chorus_moodchange = each.isOn;
    ChooseWith(run, "ZENDRA");
    ASSERT_TRUE(run.Start());
    run.app.run(1);
    const SceneObject& chorus = *PlayedRun::Scene()->object().FindBelow("Chorus");
    // Announces a mood as the song would and gives the app a step to react.
    const auto isShownAt = [&](int mood) {
      MessageBus::Announce(Message(MessageBusType::MoodChange, mood));
      run.app.step();
      return chorus.IsActive();
    };
    EXPECT_FALSE(isShownAt(3));
    EXPECT_EQ(isShownAt(4), each.hasChorus);
    // Going back to an earlier mood has to hide the chorus again.
    EXPECT_FALSE(isShownAt(1));
  }
}
