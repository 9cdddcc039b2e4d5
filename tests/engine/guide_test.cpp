// The examples of docs/engine.md, which a test compares with this file.

#include <gtest/gtest.h>

#include "cards/song_card_ugui.h"
#include "config/tables/data_table.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "engine/ui/recycling_list.h"
#include "game.h"
#include "navigation/scene_buttons.h"
#include "navigation/view_stack/info_prefabs.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/text/text_orv.h"

using Orvane::Cantrels::SongCardUGUI;
using SongRow = SongCardUGUI::SongRow;

// Strikes up to the number given to Start, then destroys the object it sits on, so a Ref to it has
// to be checked once the last beat may be over.
class Metronome : public Component {
 public:
  float beat = 0.5f;  // seconds
  Ref<SceneObject> lamp;
  Event<int> onStruck;

  void OnFirstFrame() override { Start(8); }
  void Start(int beats) { StartRoutine(Count(beats)); }

 private:
  Routine Count(int beats) {
    // The strike comes before the wait, so strike n falls at (n - 1) * beat seconds: with 0.5 the
    // third comes at 1.0 and the eighth at 3.5.
    for (int n = 1; n <= beats; ++n) {
      onStruck(n);
      // Of every four beats the first lights the lamp, here beats 1 and 5, and the others put it
      // out. A metronome without a lamp strikes all the same.
      if (lamp) lamp->SetActive(n % 4 == 1);
      co_await Seconds(beat);
    }
    // Reached only after the wait that follows the last strike, so eight beats of 0.5 end the
    // object at about 4 seconds.
    Destroy(object());
  }
};

DESCRIBE(Metronome) {
  field("beat", &Metronome::beat);
  field("lamp", &Metronome::lamp);
  method("Start", &Metronome::Start);
  event("struck", &Metronome::onStruck);
}

struct LampRow {
  int id = 0;
  std::string colour;
};
DESCRIBE(LampRow) {
  field("id", &LampRow::id);
  field("colour", &LampRow::colour).IfEmpty("white");
}
class ConfigLamps : public GConfigDataTable<LampRow> {
 public:
  ConfigLamps() : GConfigDataTable("ConfigLamps") {}
  // The look-up by "id" goes through this index, so it is built again from the rows of each load.
  void OnDataLoaded() override { RebuildIndexField<int>("id"); }
};

// The index counts from 0, while the card's number and tempPos count from 1.
void ShowSongRow(RecyclingList& songs, int index, const SongRow& song) {
  SongCardUGUI& card = *songs.Take("ItemSong4").Get<SongCardUGUI>();
  card.SetModel(song);
  card.SetTxtIndex(index + 1);
  card.tempPos = index + 1, card.from = "search";  // where a play comes from
}

class EncorePopup : public SVView {
 public:
  Ref<TextOrv> song;
  // Without a string in the data the popup shows "Silence"; the button in the last test opens it
  // that way.
  void OnSet(const Any& data) override { song->SetText(data.Or(std::string("Silence"))); }
};
DESCRIBE(EncorePopup) {
  base<SVView>();
  field("song", &EncorePopup::song);
}

namespace {

// Returns the text between each opening fence of this language and the next fence, in the order of
// the guide. A guide that can't be read gives no examples, which the count in the test then
// catches.
std::vector<std::string> Examples(std::string_view language) {
  const std::string guide = ReadFile(SourceAssetsFolder() + "/../docs/engine.md").value_or("");
  const std::string start = "```" + std::string(language) + "\n";
  std::vector<std::string> examples;
  for (size_t at = 0; (at = guide.find(start, at)) != guide.npos;) {
    at += start.size();
    examples.push_back(guide.substr(at, guide.find("```", at) - at));
  }
  return examples;
}

}  // namespace

TEST(Metronome, StrikesOnTheBeatAndGoes) {
  TestApp app;
  const Ref<Metronome> metronome = SceneObject::Make("Metronome").Add<Metronome>();
  int last = 0;
  metronome->onStruck.Add([&](int n) { last = n; });

  // By 1.1 seconds the strikes at 0, 0.5 and 1.0 have come.
  app.run(1.1);
  EXPECT_EQ(last, 3);
  app.run(3);
  EXPECT_EQ(last, 8);
  EXPECT_FALSE(metronome);
}

TEST(ConfigLamps, KnowWhatAnEmptyColumnMeans) {
  ConfigLamps lamps;
  EXPECT_TRUE(lamps.AppendConfigFromData("id\tcolour\n1\tred\n2\t\n"));
  EXPECT_EQ(lamps.FindRecordByIndex("id", 2)->colour, "white");
}

TEST(Guide, ShowsCodeThatCompilesAndASceneThatLoads) {
  const std::string source = ReadFile(SourceAssetsFolder() + "/../tests/engine/guide_test.cpp").value_or("");
  const std::vector<std::string> examples = Examples("cpp");
  // An example added to the guide has to raise this number. Each is searched for as exact text, so
  // spaces and line breaks count too.
  EXPECT_EQ(examples.size(), 6u);
  for (const std::string& example : examples) EXPECT_NE(source.find(example), source.npos) << example;

  const std::string folder = testing::TempDir() + "brasswick-guide-" + std::to_string(getpid());
  // The XML examples are taken by position: the scene, the lamp page, then the popup. Another
  // order in the guide would write them to the wrong paths.
  WriteFile(folder + "/scenes/Guide.xml", Examples("xml").at(0));
  WriteFile(folder + "/templates/LampPage.xml", Examples("xml").at(1));
  WriteFile(folder + "/" + InfoPrefabs::path + "EncorePopup.xml", Examples("xml").at(2));
  {
    TestApp app({.firstScene = "Guide", .contentFolder = folder});
    EXPECT_EQ(FindOfType<Metronome>()->lamp.Get(), FindObject("Lamp", true));
    EXPECT_TRUE(app.problems().empty());
    SV_Root::Instance()->LoadPopup("EncorePopup", std::string("Clair de lune"));
    app.run(0.5);
    EXPECT_EQ(FindOfType<EncorePopup>()->song->Text(), "Clair de lune");

    SceneObject& page = Instantiate(*LoadResource<Template>("templates/LampPage"));
    RecyclingList& lamps = *page.GetInChildren<RecyclingList>();
    EXPECT_EQ(app.logged("PopupButton"), 0);  // nothing to complain about
    lamps.Show(2, [&lamps](int) { return &lamps.Take("Lamp"); });
    EXPECT_TRUE(lamps.ShownItem(1));
    page.GetInChildren<Cantrels::PopupButton>()->OpenSpecifiedPopup();
    app.run(0.5);
    EXPECT_EQ(FindOfType<EncorePopup>()->song->Text(), "Silence");
  }
  // The inner block has ended the app by now, so its content folder is no longer in use.
  DeleteFolder(folder);
}
