// The rooms of the older note engine: what they answer, and the tiles, lights and marks that they bring.

#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/scene/scene_reader.h"
#include "legacy/older_run.h"
#include "legacy/themes/action_phase_themes.h"
#include "legacy/themes/note_skins.h"
#include "legacy/themes/score_marks.h"
#include "session/theme_choice.h"

using namespace Orvane::Cantrels;

namespace {

// A play whose theme is chosen by name. Open() works like Begin() but leaves the start tile
// untouched, so a test can look at the room first or tap the start itself. Theme() and FirstNote()
// dereference what they find and are for use only after Open() has returned true.
struct RoomRun : OlderRun {
  explicit RoomRun(const char* theme) { preferences().SetText("PREF_OVERRIDE_THEME", theme); }
  bool Open(GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL) {
    StartPlay({.song = run.Song(0), .mode = mode, .from = "songlist"});
    if (!run.app.runUntil([this] { return InGameUIControllerSyncOp3::Instance() && Field().gameStarted; }))
      return false;
    run.app.run(1.2);
    return true;
  }
  ActionPhaseBGMainGameController& Theme() const { return *ThemeOfPlay(); }
  const NoteBase& FirstNote() const { return *Field().Notes().front(); }
};

// Builds a room straight from its template with no play around it, so the test has to call or
// announce whatever the room should answer.
Ref<ActionPhaseBGMainGameController> MakeRoom(const char* theme) {
  return Instantiate(*LoadResource<Template>(std::string("ThemesActionPhase/") + theme))
      .Get<ActionPhaseBGMainGameController>();
}
Ref<ActionPhaseBGMainGameController> MakeRoom(const char* theme, const std::string& otherClass) {
  if (otherClass.empty()) return MakeRoom(theme);
  std::string text = ReadFile(SourceAssetsFolder() + "/ThemesActionPhase/" + theme + ".xml").value();
  // The first tag inside the first Object names the class. Only that name is exchanged, up to the
  // next space, so the attributes stay: A x="1" becomes B x="1". A class that no theme has can
  // thus be tried with this theme's parts.
  const size_t name = text.find('<', text.find("<Object") + 1) + 1;
  text.replace(name, text.find(' ', name) - name, otherClass);
  const std::string file = testing::TempDir() + otherClass + ".xml";
  WriteFile(file, text);
  SceneReader reader(file);
  reader.Build(10);
  DeleteFile(file);
  return Instantiate(Template(std::move(reader.TakeRoots().at(0)))).Get<ActionPhaseBGMainGameController>();
}

// Columns are 2.72 wide, and x = 0 is the edge between 1 and 2. So x = 1.36 gives 2.5 and column
// 2, and x = -4.08 gives 0.5 and column 0. The cast cuts towards zero, so a light somewhat left of
// the field would also count as column 0.
int ColumnOf(const SceneObject& light) {
  return int(light.Position().x / 2.72f + 2);
}

}  // namespace

TEST(OlderRooms, AnswerStarsAndCrowns) {
  const struct {
    // Parts are looked up in this order, so each entry of shown has to name them in the same
    // order, one space apart.
    const char *theme, *parts;
    const char* shown[7];     // by phase, those before stay
    const char* others = "";  // classes that no theme has, furnished like it
  } rooms[] = {
      {"DEFAULT",
       "Bubbles Petals Stars",
       {"", "Bubbles", "Bubbles Petals", "Bubbles Petals", "Bubbles Stars", "Bubbles Petals Stars",
        "Bubbles Petals Stars"}},
      {"POPULAR",
       "RisingSparks RisingNotes",
       {"", "RisingSparks", "RisingNotes", "RisingNotes", "RisingNotes", "RisingNotes", "RisingNotes"}},
      {"POPULAR_GLENTIC",
       "Rising Festival",
       {"", "Rising", "Festival", "Festival", "Festival", "Festival", "Festival"}},
      {"BLUESKY",
       "Gulls Foam",
       {"", "Gulls", "Gulls", "Gulls Foam", "Gulls Foam", "Gulls Foam", "Gulls Foam"},
       "PianoActionPhaseThemes"},
      {"VALLEY",
       "FallingLeaves Birds",
       {"", "FallingLeaves", "FallingLeaves", "FallingLeaves Birds", "FallingLeaves Birds",
        "FallingLeaves Birds", "FallingLeaves Birds"},
       "BlueSkyActionPhaseThemes IndipendentEffectActionThemes"},
      {"SUMMER",
       "Bubbles Shoal",
       {"", "Bubbles", "Bubbles Shoal", "Bubbles Shoal", "Bubbles Shoal", "Bubbles Shoal", "Bubbles Shoal"},
       "SummerActionPhaseThemes"},
      {"ROCKCONCERT",
       "Fire NotesLeft",
       {"", "Fire", "Fire", "Fire NotesLeft", "Fire NotesLeft", "Fire NotesLeft", "Fire NotesLeft"},
       "RockThemesActionThemes"},
      {"WORLDCUP",
       "Confetti1 Haze2",
       {"", "Confetti1", "Confetti1 Haze2", "Confetti1 Haze2", "Confetti1 Haze2", "Confetti1 Haze2",
        "Confetti1 Haze2"},
       "WorldCupThemesActionThemes"},
      {"INDEPENDENCEDAY",
       "Fireflies",
       {"", "Fireflies", "Fireflies", "Fireflies", "Fireflies", "Fireflies", "Fireflies"}},
  };
  MakeGameContent();
  for (const auto& room : rooms) {
    // The leading space puts an empty name in front, for which MakeRoom() keeps the theme's own
    // class. VALLEY is thus tried as itself and under two others.
    for (const std::string& otherClass : Split(std::string(" ") + room.others, ' ')) {
      SCOPED_TRACE(room.theme + (" " + otherClass));
      TestApp app;
      MessageBus::Instance()->Initialize();
      const auto theme = MakeRoom(room.theme, otherClass);
      // One room goes through all the phases in turn. A part may also leave again: DEFAULT drops
      // Petals in phase 4, when Stars come, and shows both in 5.
      for (int phase = 0; phase <= 6; ++phase) {
        MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, phase));
        app.run(2.5);
        std::string shown;
        for (const std::string& part : Split(room.parts, ' ')) {
          if (theme->object().FindBelow(part)->IsActive()) shown += (shown.empty() ? "" : " ") + part;
        }
        EXPECT_EQ(shown, room.shown[phase]) << phase;
      }
      EXPECT_EQ(app.problems(), std::vector<std::string>());
    }
  }
}

TEST(OlderRooms, LiftLightsWithTheSpeedOfTheNotes) {
  const struct {
    const char* theme;
    // Neighbouring speeds stand on either side of a step. In VALLEY 2650 still has the lower
    // height and 2651 the next; in WORLDCUP 4500 itself is already on the higher side, and 20000
    // lifts no further than 5000.
    std::vector<std::pair<float, float>> heights;
  } rooms[] = {
      {"VALLEY", {{2650, 340}, {2651, 550}, {3500, 640}, {3501, 740}}},
      {"POPULAR_GLENTIC", {{2500, 0}, {2800, 150}, {2800.5f, 200}}},
      {"WORLDCUP", {{4499.9f, -0.19f}, {4500, -0.15f}, {5000, -0.13f}, {20000, -0.13f}}},
  };
  MakeGameContent();
  TestApp app;
  for (const auto& room : rooms) {
    const auto theme = MakeRoom(room.theme);
    for (const auto& [speed, height] : room.heights) {
      theme->OnChangeCameraSpeed(speed);
      EXPECT_EQ(theme->effectTouch->AddYNoMulti, height) << room.theme << " " << speed;
    }
  }
}

TEST(OlderRooms, ChangeAllTilesAtOnceAndForGood) {
  RoomRun room("valley");
  ASSERT_TRUE(room.Open());
  const auto tile = [&] { return room.FirstNote().sprite->sprite->name; };
  EXPECT_EQ(tile(), "tile_leaf");
  room.run.app.tap(*FindObject("TileChoices/Plain"));
  room.run.app.run(0.2);
  EXPECT_EQ(tile(), "long");
  // Choosing a tile must not start the song, so the start tile still shows.
  EXPECT_TRUE(room.Field().startObj->UIcurrent->IsActive());
  // The choice is kept for each theme: VALLEY now has 0, while SUMMER still has 1.
  EXPECT_EQ(TileStyle("VALLEY"), 0);
  EXPECT_EQ(TileStyle("SUMMER"), 1);
}

TEST(OlderRooms, PlayWithTheUsualTilesWhereAThemeHasNone) {
  RoomRun room("japan_01");
  ASSERT_TRUE(room.Open());
  // No room comes up under the name asked for; DEFAULT stands in, with the same "long" tile that
  // the plain choice gives in VALLEY.
  EXPECT_EQ(room.Theme().object().name(), "DEFAULT");
  EXPECT_FALSE(room.Theme().isHaveStyleNote());
  EXPECT_EQ(room.FirstNote().sprite->sprite->name, "long");
  EXPECT_EQ(TileStyle("JAPAN_01"), 0);
}

TEST(OlderRooms, LightEachFingerThatHolds) {
  for (const char* const theme : {"valley", "popular"}) {
    SCOPED_TRACE(theme);
    RoomRun room(theme);
    ASSERT_TRUE(room.Open());
    Cantrel::NoteList& notes = CantrelGameplayData::Instance()->notesData;
    // Turns the first note into a pair of long ones, one for each finger. This has to come before
    // PrepareNewGame(), which lays out the field anew, and 3 leaves room for the three looks of
    // 0.4 each.
    notes[0]->type = Cantrel::NoteDataType::Dual_Multi;
    notes[0]->duration = 3;
    room.Play().PrepareNewGame();
    room.run.app.step();
    room.run.app.tap(room.OnScreen(*room.Field().startObj));
    ASSERT_TRUE(room.run.app.runUntil([&] { return room.OnLine(); }));
    // By column: the lights under fingers, and those of the theme.
    using Lit = std::set<int>;
    // Lets 0.4 pass so that lights can come and go, then gathers both kinds by column. A finger's
    // light counts only while its picture is enabled and not fully transparent.
    const auto lit = [&] {
      room.run.app.run(0.4);
      std::pair<Lit, Lit> columns;
      for (const NoteTouchEffect* const light : FindAllOfType<NoteTouchEffect>()) {
        const SpriteRenderer& picture = *light->object().Get<SpriteRenderer>();
        if (picture.IsEnabled() && picture.colour.a > 0) columns.first.insert(ColumnOf(light->object()));
      }
      for (const Ref<SceneObject>& light : room.Theme().effectTouch->getListMulti()) {
        if (light->IsActive()) columns.second.insert(ColumnOf(*light));
      }
      return columns;
    };
    // POPULAR lights the held columns itself as well; in VALLEY only the lights under the fingers
    // are expected.
    const auto expected = [&](Lit columns) {
      return std::pair(columns, theme == std::string("popular") ? columns : Lit());
    };
    int held[2];
    for (const int finger : {0, 1}) {
      // The two notes of the pair are the first two on the field. Both fingers come down before
      // the app runs on, so neither note is left waiting.
      const NoteBase& note = *room.Field().Notes()[size_t(finger)];
      held[finger] = note.indexColumn;
      FingerDown(finger + 1, room.OnScreen(note));
    }
    EXPECT_EQ(lit(), expected({held[0], held[1]}));
    FingerUp(2);
    EXPECT_EQ(lit(), expected({held[0]}));
    FingerUp(1);
    EXPECT_EQ(lit(), expected({}));
  }
}

TEST(OlderRooms, AnswerATapWithARing) {
  RoomRun room("valley");
  ASSERT_TRUE(room.Open());
  room.run.app.tap(room.OnScreen(*room.Field().startObj));
  const SceneObject& ring = *room.Theme().effectTouch->object().FindBelow("Tap1");
  ASSERT_TRUE(room.run.app.runUntil([&] { return room.OnLine(); }));
  // Kept before the tap, after which OnLine() means another note or none.
  const int column = room.OnLine()->indexColumn;
  room.run.app.tap(room.OnScreen(*room.OnLine()));
  EXPECT_TRUE(ring.IsActive());
  EXPECT_EQ(ColumnOf(ring), column);
  room.run.app.run(0.5);
  EXPECT_FALSE(ring.IsActive());
}

TEST(OlderRooms, DrawLongNotesInTheirOwnWay) {
  RoomRun room("default");
  ASSERT_TRUE(room.Open());
  const auto noteOf = [&](const char* theme) {
    NoteMultiSyncOp3& note =
        Instantiate(*MakeRoom(theme)->GetNoteStyle<NoteMultiSyncOp3>(), room.Field().lineRoot.Get());
    // The height has to be set before SetUpTileUI(), which places the parts by it: in BLUESKY the
    // top piece sits at 390, which is 90 below 480.
    note.height = 480;
    note.SetUpTileUI();
    return Ref(note);
  };
  EXPECT_EQ(dynamic_cast<BLUESKY_multi_note&>(*noteOf("BLUESKY")).topNew->LocalPosition().y, 390);
  const Ref<NoteMultiSyncOp3> held = noteOf("POPULAR");
  held->ActiveTouchUI(1081.501f);
  EXPECT_NEAR(held->tailSprite->size.y / room.Field().scale(), 10, 0.001f);
}

TEST(OlderRooms, BlurAtTheEndOfATrialBeforeTheOffer) {
  RoomRun room("valley");
  ASSERT_TRUE(room.Open(GAME_PLAY_MODE::TRIALTHEMES));
  // Called directly, without playing the trial out. After the first wait the blur is visible and
  // the offer still hidden; after the second the main background is off.
  room.Field().EffectStopTrialThemes();
  room.run.app.run(1);
  EXPECT_GT(room.Theme().bgBlur->colour.a, 0.3f);
  EXPECT_FALSE(room.Field().packUI->object().IsActive());
  room.run.app.run(1);
  EXPECT_FALSE(room.Theme().bgMain->IsActive());
}

// The player gains two points with each note.
TEST(OlderRooms, MarkTheNotesWhereScoresAreReached) {
  RoomRun room("default");
  preferences().SetInt(ProgessFriendPoint::AB_ADDFRIEND_AVATAR_IN_GAMEPLAY, 1);
  ASSERT_TRUE(room.Open());
  // Sends one note through the indexes 0 to 299, each with the score a player would have there,
  // and returns those at which it got a mark. Each call uses a new ProgessFriendPoint, so nothing
  // carries over from the last one.
  const auto marked = [&](int best, std::vector<InfoPlayerInSong> friends) {
    const SongRow song = room.run.Song(0);
    Profile().UpdateSongDataScore(song->id, 0, 2, best, false, song->qrdID);
    auto& marks = SceneObject::Make("Marks").Add<ProgessFriendPoint>();
    marks.avatarDefault = marks.meScore = room.Field().friendPoint->meScore;
    marks.listPlayerRankingForAddToNotes = std::move(friends);
    marks.Init();
    NoteBase& note = *room.Field().Notes().front();
    std::vector<int> notes;
    for (note.tileIndex = 0; note.tileIndex < 300; ++note.tileIndex) {
      counter().score = 2 * note.tileIndex;
      // Cleared first, so that a mark found afterwards belongs to this index.
      note.addAvatar->SetEnabled(false);
      marks.GetFriendToShow(note);
      if (note.addAvatar->IsEnabled()) notes.push_back(note.tileIndex);
    }
    return notes;
  };
  EXPECT_EQ(marked(99, {}), std::vector<int>());
  // A mark stands 10 points, or 5 notes, ahead of its score: 100 is reached at note 50 and marked
  // at 45. A best of 99 is too low to be marked.
  EXPECT_EQ(marked(100, {}), std::vector({45}));
  EXPECT_EQ(marked(500, {}), std::vector({245}));
  // The second is too near to the first.
  const auto one = [](const char* id, int score) {
    return InfoPlayerInSong{.player_id = id, .score = score};
  };
  // By the same rule 150 and 170 are marked at 70 and 80, while 156 would fall on 73, only 3 notes
  // after the first. With these friends given, the own best of 500 gets no mark at 245.
  EXPECT_EQ(marked(500, {one("a", 150), one("b", 156), one("c", 170)}), std::vector({70, 80}));
}
