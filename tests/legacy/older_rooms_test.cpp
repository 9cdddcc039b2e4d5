// The rooms of the older note engine: what they answer, and the tiles, lights and marks that they bring.

#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "legacy/older_run.h"
#include "legacy/themes/action_phase_themes.h"
#include "legacy/themes/note_skins.h"
#include "legacy/themes/score_marks.h"
#include "session/theme_choice.h"

using namespace Orvane::Cantrels;

namespace {

struct RoomRun : OlderRun {
  explicit RoomRun(const char* theme) { preferences().SetText("PREF_OVERRIDE_THEME", theme); }
  bool Open(GAME_PLAY_MODE mode = GAME_PLAY_MODE::NORMAL) {
    StartPlay({.song = run.Song(0), .mode = mode, .from = "songlist"});
    if (!run.app.runUntil([this] { return InGameUIControllerSyncOp3::Instance() && Field().gameStarted; })) return false;
    run.app.run(1.2);
    return true;
  }
  ActionPhaseBGMainGameController& Theme() const { return *ThemeOfPlay(); }
  const NoteBase& FirstNote() const { return *Field().Notes().front(); }
};

Ref<ActionPhaseBGMainGameController> MakeRoom(const char* theme) {
  return Instantiate(*LoadResource<Template>(std::string("ThemesActionPhase/") + theme)).Get<ActionPhaseBGMainGameController>();
}

}  // namespace

TEST(OlderRooms, AnswerStarsAndCrowns) {
  const struct {
    const char *theme, *parts;
    const char* shown[7];  // by phase, those before stay
  } rooms[] = {
      {"DEFAULT", "Bubbles Petals Stars", {"", "Bubbles", "Bubbles Petals", "Bubbles Petals", "Bubbles Stars", "Bubbles Petals Stars", "Bubbles Petals Stars"}},
      {"POPULAR", "RisingSparks RisingNotes", {"", "RisingSparks", "RisingNotes", "RisingNotes", "RisingNotes", "RisingNotes", "RisingNotes"}},
      {"POPULAR_GLENTIC", "Rising Festival", {"", "Rising", "Festival", "Festival", "Festival", "Festival", "Festival"}},
      {"BLUESKY", "Gulls Foam", {"", "Gulls", "Gulls", "Gulls Foam", "Gulls Foam", "Gulls Foam", "Gulls Foam"}},
      {"VALLEY", "FallingLeaves Birds", {"", "FallingLeaves", "FallingLeaves", "FallingLeaves Birds", "FallingLeaves Birds", "FallingLeaves Birds", "FallingLeaves Birds"}},
      {"SUMMER", "Bubbles Shoal", {"", "Bubbles", "Bubbles Shoal", "Bubbles Shoal", "Bubbles Shoal", "Bubbles Shoal", "Bubbles Shoal"}},
      {"ROCKCONCERT", "Fire NotesLeft", {"", "Fire", "Fire", "Fire NotesLeft", "Fire NotesLeft", "Fire NotesLeft", "Fire NotesLeft"}},
      {"WORLDCUP", "Confetti1 Haze2", {"", "Confetti1", "Confetti1 Haze2", "Confetti1 Haze2", "Confetti1 Haze2", "Confetti1 Haze2", "Confetti1 Haze2"}},
      {"INDEPENDENCEDAY", "Fireflies Lanterns", {"", "Fireflies", "Fireflies", "Fireflies Lanterns", "Fireflies Lanterns", "Fireflies Lanterns", "Fireflies Lanterns"}},
  };
  MakeGameContent();
  for (const auto& room : rooms) {
    TestApp app;
    MessageBus::Instance()->Initialize();
    const auto theme = MakeRoom(room.theme);
    for (int phase = 0; phase <= 6; ++phase) {
      MessageBus::Announce(Message(MessageBusType::ActionPhaseBG, phase));
      app.run(2.5);
      std::string shown;
      for (const std::string& part : Split(room.parts, ' ')) {
        if (theme->object().FindBelow(part)->IsActive()) shown += (shown.empty() ? "" : " ") + part;
      }
      EXPECT_EQ(shown, room.shown[phase]) << room.theme << " " << phase;
    }
    EXPECT_EQ(app.problems(), std::vector<std::string>()) << room.theme;
  }
}

TEST(OlderRooms, LiftLightsWithTheSpeedOfTheNotes) {
  const struct {
    const char* theme;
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
  EXPECT_TRUE(room.Field().startObj->UIcurrent->IsActive());
  EXPECT_EQ(TileStyle("VALLEY"), 0);
  EXPECT_EQ(TileStyle("SUMMER"), 1);
}

TEST(OlderRooms, PlayWithTheUsualTilesWhereAThemeHasNone) {
  RoomRun room("japan_01");
  ASSERT_TRUE(room.Open());
  EXPECT_EQ(room.Theme().object().name(), "DEFAULT");
  EXPECT_FALSE(room.Theme().isHaveStyleNote());
  EXPECT_EQ(room.FirstNote().sprite->sprite->name, "long");
  EXPECT_EQ(TileStyle("JAPAN_01"), 0);
}

TEST(OlderRooms, LightEachFingerThatHolds) {
  RoomRun room("valley");
  ASSERT_TRUE(room.Open());
  Cantrel::NoteList& notes = CantrelGameplayData::Instance()->notesData;
  notes[0]->type = Cantrel::NoteDataType::Dual_Multi;
  notes[0]->duration = 3;
  room.Play().PrepareNewGame();
  room.run.app.step();
  room.run.app.tap(room.OnScreen(*room.Field().startObj));
  ASSERT_TRUE(room.run.app.runUntil([&] { return room.OnLine(); }));
  const auto lights = [&] {
    room.run.app.run(0.4);
    return std::ranges::count_if(FindAllOfType<NoteTouchEffect>(), [](const NoteTouchEffect* light) {
      return light->object().Get<SpriteRenderer>()->IsEnabled() && light->object().Get<SpriteRenderer>()->colour.a > 0;
    });
  };
  for (const int finger : {0, 1}) FingerDown(finger + 1, room.OnScreen(*room.Field().Notes()[size_t(finger)]));
  EXPECT_EQ(lights(), 2);
  FingerUp(1);
  EXPECT_EQ(lights(), 1);
  FingerUp(2);
  EXPECT_EQ(lights(), 0);
}

TEST(OlderRooms, DrawLongNotesInTheirOwnWay) {
  for (const auto& [theme, top] : {std::pair("bluesky", 390.0f), {"popular", 10.0f}}) {
    RoomRun room(theme);
    ASSERT_TRUE(room.Open());
    auto& note = Instantiate(*room.Theme().GetNoteStyle<NoteMultiSyncOp3>(), room.Field().lineRoot.Get());
    note.height = 480;
    note.SetUpTileUI();
    if (const auto* const coast = dynamic_cast<BLUESKY_multi_note*>(&note)) {
      EXPECT_EQ(coast->topNew->LocalPosition().y, top);
    } else {
      note.ActiveTouchUI(1081.501f);
      EXPECT_NEAR(note.tailSprite->size.y / room.Field().scale(), top, 0.001f);
    }
  }
}

TEST(OlderRooms, BlurAtTheEndOfATrialBeforeTheOffer) {
  RoomRun room("valley");
  ASSERT_TRUE(room.Open(GAME_PLAY_MODE::TRIALTHEMES));
  room.Field().EffectStopTrialThemes();
  room.run.app.run(1);
  EXPECT_GT(room.Theme().bgBlur->colour.a, 0.3f);
  EXPECT_FALSE(room.Field().packUI->object().IsActive());
  room.run.app.run(1);
  EXPECT_FALSE(room.Theme().bgMain->IsActive());
}

// ---- Scores to beat

namespace {

// The notes that get a mark when the player has that many points, or two a note.
std::vector<int> MarkedNotes(int best, std::vector<InfoPlayerInSong> friends, int from, int to) {
  RoomRun room("default");
  preferences().SetInt(ProgessFriendPoint::AB_ADDFRIEND_AVATAR_IN_GAMEPLAY, 1);
  const SongRow song = room.run.Song(0);
  if (best > 0) PlayerDataService::Instance()->GetPlayerData().UpdateSongDataScore(song->id, 0, 2, best, false, song->qrdID);
  if (!room.Open()) return {-1};
  auto& marks = SceneObject::Make("Marks").Add<ProgessFriendPoint>();
  marks.avatarDefault = marks.meScore = room.Field().friendPoint->meScore;
  marks.listPlayerRankingForAddToNotes = std::move(friends);
  marks.Init();
  NoteBase& note = *room.Field().Notes().front();
  std::vector<int> marked;
  for (note.tileIndex = from; note.tileIndex <= to; ++note.tileIndex) {
    counter().score = 2 * note.tileIndex;
    note.addAvatar->SetEnabled(false);
    marks.GetFriendToShow(note);
    if (note.addAvatar->IsEnabled()) marked.push_back(note.tileIndex);
  }
  return marked;
}

}  // namespace

TEST(OlderMarks, LieWhereScoresAreReached) {
  EXPECT_EQ(MarkedNotes(500, {}, 200, 300), std::vector({245}));
  EXPECT_EQ(MarkedNotes(99, {}, 0, 100), std::vector<int>());
  EXPECT_EQ(MarkedNotes(100, {}, 0, 100), std::vector({45}));
  // The second is too near, the third isn't.
  EXPECT_EQ(MarkedNotes(500, {{.player_id = "a", .score = 150}, {.player_id = "b", .score = 156}, {.player_id = "c", .score = 170}}, 0, 300),
            std::vector({70, 80}));
}
