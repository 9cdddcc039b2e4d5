/*
 * Checks which tile the provider hands out for a note, and when a tile is used again. SampleTile
 * carries a kind and a skin number, so a test can tell from the tile it gets which template it
 * came from. Tiles are taken with GetTileByType, which also reports how many the note needs, and
 * go back with ReuseTile. Overrides replace templates for a span of the song, while
 * SetTileTemplates replaces them for the field.
 */
#include "gameplay/tiles/tile_provider.h"

#include "engine/data/describe.h"
#include "gameplay/played_field.h"

using Cantrel::NoteDataType;

// A tile that only says what it is.
class SampleTile : public TileBase {
  DESCRIBED;

 public:
  int kind = 0, skin = 0;
  TileKind Kind() const override { return TileKind(kind); }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override {
    TileBase::Setup(std::move(note), setup);
    PlaceAtStart();
  }
  // No height counts as touchable, so a finger can't hit this tile.
  bool IsYInsideTouchableRange(Vec3) const override { return false; }
  float GetYTop() const override { return Bottom() + tileSizeY; }
  void LoseEffect() override {}
  Vec2 GetSizeRender() const override { return {tileSizeX, tileSizeY}; }
  float GetCompletePercent() const override { return isHit; }

  static Ref<TileBase> Template(TileKind kind, int skin = 0) {
    SampleTile& tile = SceneObject::Make("Sample").Add<SampleTile>();
    tile.kind = int(kind);
    tile.skin = skin;
    return tile;
  }
};
// A tile is copied from its template by this description; without these two fields the copies
// would lose their kind and skin.
DESCRIBE(SampleTile) {
  base<TileBase>();
  field("kind", &SampleTile::kind);
  field("skin", &SampleTile::skin);
}

namespace {
int SkinOf(const TileBase* tile) {
  const auto* sample = dynamic_cast<const SampleTile*>(tile);
  // -1 stands for a tile that isn't a sample, and also for null, since dynamic_cast gives null for
  // both.
  return sample ? sample->skin : -1;
}
}  // namespace

TEST(TileProvider, EveryKindOfNoteHasItsTile) {
  PlayedField play;
  std::vector<Ref<TileBase>> templates;
  for (int kind = 0; kind < kTileKinds; ++kind) templates.push_back(SampleTile::Template(TileKind(kind)));
  play.field->SetTileTemplates(templates);
  using enum TileKind;
  const struct {
    std::optional<TileKind> tile;
    // The row's place in the table is the number of the note type. An empty kind expects no tile,
    // yet still a count of 1.
    int count;
  } notes[] = {{Short, 1},    {Long, 1},       {{}, 1},    {{}, 1},    {Short, 2},    {Long, 2},
               {Long, 1},     {Slide, 1},      {Slide, 2}, {Long, 1},  {Long, 2},     {Long, 1},
               {Big, 1},      {MoodChange, 1}, {Flick, 1}, {Flick, 2}, {ShortRed, 1}, {LongRed, 1},
               {ShortRed, 2}, {LongRed, 2},    {{}, 1}};
  for (int type = 0; type <= 20; ++type) {
    // Begins at 0, so the expected 1 for a type without a tile must have been written by the call.
    int count = 0;
    const TileBase* const tile = play.field->TileProvider_->GetTileByType(NoteDataType(type), 0, count);
    EXPECT_EQ(tile ? std::optional(tile->Kind()) : std::nullopt, notes[type].tile) << type;
    EXPECT_EQ(count, notes[type].count) << type;
  }
}

TEST(TileProvider, AnOverrideServesItsPartOfTheSong) {
  PlayedField play;
  ITileProvider& provider = *play.field->TileProvider_;
  const auto chorus = std::make_shared<TileOverridedData>(
      std::vector<TileOverridedData::Range>{{10, 20}},
      std::vector<Ref<TileBase>>{SampleTile::Template(TileKind::Short, 7)});
  provider.AddTileOverride(chorus);
  int count;
  const auto skinAt = [&](float time, NoteDataType type = NoteDataType::Single) {
    TileBase* const tile = provider.GetTileByType(type, time, count);
    const int skin = SkinOf(tile);
    // Goes back at once, so that the calls don't use up the tiles one after another. The skin has
    // to be read before.
    provider.ReuseTile(*tile);
    return skin;
  };
  EXPECT_EQ(skinAt(9.99f), -1);
  EXPECT_EQ(skinAt(10), 7);
  EXPECT_EQ(skinAt(20), 7);
  EXPECT_EQ(skinAt(20.01f), -1);
  // The override holds one template, for short tiles, and this type still gets the usual one
  // inside the range.
  EXPECT_EQ(skinAt(15, NoteDataType::Multi), -1);
  provider.RemoveAllOverride();
  EXPECT_EQ(skinAt(15), -1);
}

TEST(TileProvider, GivesTheTileThatWasFreeForLongest) {
  PlayedField play;
  ITileProvider& provider = *play.field->TileProvider_;
  std::vector<TileBase*> taken;
  int count;
  // Takes one tile more than are made per template, so the last has to be added; the count checks
  // that none is handed out twice.
  for (int i = 0; i <= TileOverridedData::countInstancePerPrefab; ++i) {
    taken.push_back(provider.GetTileByType(NoteDataType::Single, 0, count));
    EXPECT_EQ(std::count(taken.begin(), taken.end(), taken.back()), 1);
  }
  // The third goes back before the first, so it has been free for longer and comes out first.
  provider.ReuseTile(*taken[3]);
  provider.ReuseTile(*taken[1]);
  EXPECT_EQ(provider.GetTileByType(NoteDataType::Single, 0, count), taken[3]);
}

TEST(TileProvider, ANewSkinComesWithTheNextLoop) {
  PlayedField play;
  play.AddTaps(5, 1, 0.5f);
  play.songLength = 4;
  play.field->SetAutoplay(true);
  // The new template is set while the next loop is being offered, before the yes. Tiles of the
  // first loop keep their look, and the first tile of the next one has skin 3.
  play.OfferEndless([&](const EndlessAnswers& answers) {
    play.field->SetTileTemplates({SampleTile::Template(TileKind::Short, 3)});
    answers.yes();
  });
  play.Start();
  play.app.step();
  EXPECT_EQ(SkinOf(&play.Tile(0)), -1);
  while (play.field->currentLoop == 0) play.app.step();
  // One more step, so that the new loop has its tiles on the field.
  play.app.step();
  EXPECT_EQ(SkinOf(&play.Tile(0)), 3);
}
