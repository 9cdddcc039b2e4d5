/*
 * Checks who is offered a choice of themes and how an item in that list prepares its set of tiles.
 * The first test enters the player into one or both A/B tests, changes one circumstance and asks
 * ConfigABThemeSelection for its answers. The second gives an item an incomplete set, then a
 * complete one, and follows its frame through being selected and left.
 */
#include "gameplay/loading/theme_selection.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "gameplay/tiles/start/tile_start.h"
#include "session/global_service.h"

namespace {

// Adds a test with a single data string to the controller's list. Entries pile up, so each case
// begins with a new TestApp.
void Enter(const char* test, const std::string& data) {
  auto model = std::make_shared<AbTestModel>();
  model->abName = test;
  model->listData = {data};
  AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
}

}  // namespace

TEST(ThemeSelection, OffersAThemeToWhomItIsMeantFor) {
  const struct {
    const char* what;
    // Both limits count in the second test. With levelX alone the answer is still no, as the
    // number of songs has a limit of its own when left out; songStartX of -1 lifts it.
    const char* config;  // of AB_THEME_SELECTION_V2; none: not in it
    std::function<void()> change;
    // The first test ignores these limits: "too early" is a yes for v1 and a no for v2. Being
    // offline, another theme or a popular song rules out both.
    bool v1, v2;
  } cases[] = {
      {"after three songs", R"({"songStartX":3})", [] { preferences().SetInt("song_start_total", 3); }, true,
       true},
      {"too early", R"({"songStartX":3})", [] {}, true, false},
      {"by level, but songs count too", R"({"levelX":1})", [] {}, true, false},
      {"by level", R"({"songStartX":-1,"levelX":1})", [] {}, true, true},
      {"not in the second test", nullptr, [] {}, true, false},
      {"offline", R"({"songStartX":0})", [] { SetReachability(Reachability::None); }, false, false},
      {"another theme", R"({"songStartX":0})",
       [] { GlobalService::Instance()->actionPhaseThemes = "SUMMER"; }, false, false},
      {"the default under its other name", R"({"songStartX":0})",
       [] { GlobalService::Instance()->actionPhaseThemes = "EFFECT_01"; }, true, true},
      {"a popular song", R"({"songStartX":0})",
       [] {
         const auto song = std::make_shared<ConfigSongDataItem>();
         song->SetTypes_S(SongTypes::PACK_POPULAR);
         GlobalService::Instance()->SetCurrentSongPlay(song);
       },
       false, false},
  };
  for (const auto& each : cases) {
    TestApp app;
    SetReachability(Reachability::LocalNetwork);
    GlobalService::Instance()->actionPhaseThemes = "DEFAULT";
    Enter("AB_THEME_SELECTION", "");
    if (each.config) Enter("AB_THEME_SELECTION_V2", each.config);
    // Runs after the common settings, so that a case can replace the network state or the theme
    // set above.
    each.change();
    EXPECT_EQ(ConfigABThemeSelection::RunSelectionTheme(), each.v1) << each.what;
    EXPECT_EQ(ConfigABThemeSelection::RunSelectionThemeV2(), each.v2) << each.what;
    EXPECT_FALSE(ConfigABThemeSelection::RunSelectionThemeTiles());
  }
}

TEST(ThemeSelection, AnItemMakesTheTilesOfItsSet) {
  TestApp app;
  SceneObject& parent = SceneObject::Make("List");
  // Fills in the pictures while the item is being made, before Setup or Select can need them.
  TileSetItem& item = SceneObject::Make("Item").Add<TileSetItem>([](TileSetItem& made) {
    made.icon = SceneObject::Make("Icon").Add<Image>();
    made.imgSelected = SceneObject::Make("Frame").Add<Image>();
  });
  const auto set = std::make_shared<TileSet>();
  set->name = "frost";
  set->tileStart = SceneObject::Make("Start").Add<TileStart>();
  item.Setup(set, &parent);
  // Setup refuses a set with a part missing, and the item stays without one.
  EXPECT_FALSE(item.tileSet());  // it has no lose tile
  const Ref<SpriteRenderer> original = SceneObject::Make("Lose").Add<SpriteRenderer>();
  set->tileLose = original;
  item.Setup(set, &parent);
  ASSERT_EQ(item.tileSet(), set);
  // Setup has put its own copy into the set, named after the set and the part, so the tile handed
  // in is no longer the one in use.
  EXPECT_NE(set->tileLose, original);
  EXPECT_EQ(set->tileLose->object().name(), "frost_tileLose");
  EXPECT_TRUE(parent.Find("frost_tilestart"));

  item.Select();
  // The frame fades, so its end state is looked at after 0.6 seconds: fully opaque when selected,
  // switched off when left.
  app.run(0.6);
  EXPECT_EQ(item.imgSelected->colour.a, 1);
  item.UnSelect();
  app.run(0.6);
  EXPECT_FALSE(item.imgSelected->object().IsActive());
}
