/*
 * Builds content from a tiny project in the temporary folder and checks what is made, what is left
 * alone and which faults are told. The build tests write sources under assets/, hand Build the
 * text of names.txt, then look at the returned report or at the products under content/. The
 * folder stays in place between the builds of one test, so a second Build shows what the first
 * left to do. The atlas test at the end needs no files: it packs pictures in memory and reads the
 * pixels of the pages.
 */
#include "kit/content/content.h"

#include <filesystem>

#include "engine/data/json.h"
#include "engine/files/files.h"
#include "kit/content/atlas.h"

namespace {

namespace fs = std::filesystem;

// A small assets/ folder of its own and the products made from it.
class ContentTest : public testing::Test {
 protected:
  // The process number and the test's name keep runs that go on side by side out of each other's
  // folders.
  ContentTest()
      : root_(fs::temp_directory_path() / ("content-" + std::to_string(getpid()) + "-" + UnitName())) {
    // A run that was killed never reached its destructor, and process numbers come round again.
    // Old products left here could make a first build look up to date.
    fs::remove_all(root_);
    Write("assets/art/colours.txt", "coral #FF6B6B\n");
    Write("assets/art/shared.svg", "<svg xmlns='http://www.w3.org/2000/svg'/>");
    Write("assets/art/kit/key.svg", Square("10", "{coral}"));
    Write("assets/config/game.json", "{}");
    Write("tools/src/kit/content/version", "1");
  }
  ~ContentTest() override { fs::remove_all(root_); }

  static std::string UnitName() { return testing::UnitTest::GetInstance()->current_test_info()->name(); }
  static std::string Square(const std::string& size, const std::string& colour) {
    return "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 " + size + " " + size + "'><rect width='" +
           size + "' height='" + size + "' fill='" + colour + "'/></svg>";
  }
  // ASSERT_TRUE returns from the function around it, so it needs a void one and could not stand in
  // the constructor. A failed write ends this call only; the test goes on.
  void Write(const std::string& name, const std::string& text) {
    ASSERT_TRUE(engine::WriteFile(root_ / name, text));
  }
  // A product that cannot be read comes back as "none", so its absence is checked by the same
  // comparison as its text.
  std::string Product(const std::string& name) {
    return engine::ReadFile(root_ / "content" / name).value_or("none");
  }
  // Replaces names.txt as a whole, so a line that the next call leaves out is no longer part of
  // the build.
  kit::BuildReport Build(const std::string& names) {
    Write("assets/names.txt", names);
    return kit::BuildContent({root_, root_ / "content"});
  }

  fs::path root_;
};

TEST_F(ContentTest, MakesOnlyWhatHasChanged) {
  // The second line gives one source two names: two things are made, but three products appear.
  // Both copies take .json from the source.
  const std::string names = "atlas interface 2 art/kit\nfile config/game.json 34658328956 other/name\n";
  EXPECT_EQ(Build(names).made, 2);
  EXPECT_EQ(Product("34658328956.json"), "{}");
  EXPECT_EQ(Product("other/name.json"), "{}");
  EXPECT_EQ(Build(names).made, 0);

  // The title carries only the first of the two names, yet both copies get the new text.
  Write("assets/config/game.json", "{\"a\":1}");
  EXPECT_EQ(Build(names).titles, std::vector<std::string>{"file 34658328956.json"});
  EXPECT_EQ(Product("other/name.json"), "{\"a\":1}");

  // No source has changed here; a missing product alone has the atlas made again.
  fs::remove(root_ / "content/atlas/interface.png");
  EXPECT_EQ(Build(names).titles, std::vector<std::string>{"atlas interface"});

  // Products that are no longer listed are removed, even though game.json itself is still in use.
  // The atlas folder goes too.
  EXPECT_TRUE(Build("file config/game.json 34658328956\n").faults.empty());
  EXPECT_EQ(Product("other/name.json"), "none");
  EXPECT_FALSE(fs::exists(root_ / "content/atlas"));
}

TEST_F(ContentTest, SaysWhereASourceIsWrong) {
  Write("assets/art/gap.svg", Square("10", "{plum}"));
  Write("assets/art/wide.svg", Square("3000", "red"));
  Write("assets/art/torn.svg", "<svg>\n\n<rect></svg>");
  const std::pair<const char*, const char*> cases[] = {
      {"\nfile config/none.json a", "names.txt:2: there is no"},
      {"file config/game.json a\nfile config/game.json A", "names.txt:2: the name \"A.json\" is given twice"},
      {"picture 1 art/kit", "names.txt:1: there is no kind"},
      {"pictures 1 art/gap.svg", "gap.svg: nothing is named {plum}"},
      {"pictures 1 art/torn.svg", "torn.svg:3"},
      {"atlas big 1 art/wide.svg", "wide: with 3000 x 3000 pixels it fits no page"},
  };
  for (const auto& [names, expected] : cases) {
    const auto faults = Build(names).faults;
    ASSERT_EQ(faults.size(), 1u) << names;
    EXPECT_NE(faults[0].find(expected), std::string::npos) << faults[0];
  }
}

TEST_F(ContentTest, JoinsWhatFeaturesHaveInFilesOfTheirOwn) {
  Write("assets/names/home.txt", "file config/game.json game\n");
  Write("assets/text/English/home.txt", "Songs  Songs\n");
  Write("assets/text/English/shop.txt", "# Prices\nBuy  Buy\n");
  Write("assets/text/English/.shop.txt.swp", "an editor has it open");
  Write("assets/text/Vietnamese/shop.txt", "Buy  Mua\n");
  const std::string names = "texts localization\n";
  ASSERT_TRUE(Build(names).faults.empty());
  EXPECT_EQ(Product("game.json"), "{}");
  // Rows follow the files by name, home before shop. Songs has no Vietnamese text yet, so its row
  // ends in a tab and an empty cell.
  EXPECT_EQ(Product("localization.txt"), "KEY\tEnglish\tVietnamese\nSongs\tSongs\t\nBuy\tBuy\tMua\n");

  Write("assets/text/Vietnamese/home.txt", "Songs  Bài hát\n");
  EXPECT_EQ(Build(names).titles, std::vector<std::string>{"texts"});

  const std::string text = root_ / "assets/text/", twice = ": the key \"Buy\" is given twice, first at ";
  Write("assets/text/English/home.txt", "Songs  Songs\nBuy  Get\n");
  EXPECT_EQ(Build(names).faults,
            std::vector{text + "English/shop.txt:2" + twice + text + "English/home.txt:2"});
}

TEST_F(ContentTest, ADrawingMarksItsPivotAndBorders) {
  Write(
      "assets/art/kit/tile.family",
      "<family xmlns='http://www.w3.org/2000/svg' hue='#00FF00'><svg viewBox='0 0 20 10'><rect width='20' "
      "height='10' "
      "fill='{hue}'/>{body}</svg><picture name='plain'/><picture name='marked' hue='#0000FF'><circle "
      "id='pivot' cx='5' "
      "cy='10' r='0'/><rect id='stretch' x='4' y='1' width='10' height='6' fill='none'/></picture></family>");
  ASSERT_TRUE(Build("atlas interface 2 art/kit\n").faults.empty());
  const auto list = engine::Json::Parse(Product("atlas/interface.json")).value;
  const auto& plain = list["sprites"]["kit/plain"];
  EXPECT_EQ(plain["pivot"], engine::Json::Array({0.5, 0.5}));
  EXPECT_EQ(plain["perUnit"].AsNumber(), 200);
  const auto& marked = list["sprites"]["kit/marked"];
  // The pivot is a share of the size, measured from the bottom left: 5 of 20 gives 0.25, and cy 10
  // in a height of 10 is the bottom edge, 0.
  EXPECT_EQ(marked["pivot"], engine::Json::Array({0.25, 0.0}));
  // Left, bottom, right and top, in pixels at scale 2: 4 * 2 = 8, (10 - 1 - 6) * 2 = 6, (20 - 4 -
  // 10) * 2 = 12 and 1 * 2 = 2.
  EXPECT_EQ(marked["border"], engine::Json::Array({8.0, 6.0, 12.0, 2.0}));
}

// Many pictures of all shapes: none may touch another, each keeps its own pixels.
TEST(AtlasTest, KeepsPicturesApart) {
  std::vector<kit::Picture> pictures;
  for (int i = 0; i < 150; ++i) {
    kit::Picture picture;
    picture.name = std::to_string(i);
    // Widths run from 20 to 319 and heights from 10 to 409. Picture 9, for one, is 20 + 333 % 300
    // = 53 wide and 10 + 477 % 400 = 87 high.
    picture.pixels = kit::Pixels(20 + i * 37 % 300, 10 + i * 53 % 400);
    // The values 1 to 150 fit a byte and differ for each picture, so a pixel tells whose it is.
    std::fill(picture.pixels.bytes.begin(), picture.pixels.bytes.end(), uint8_t(i + 1));
    pictures.push_back(std::move(picture));
  }
  size_t found = 0;
  for (const kit::AtlasPage& page : kit::PackAtlas("all", pictures)) {
    EXPECT_LE(page.pixels.width, kit::kPageWidth);
    EXPECT_LE(page.pixels.height, kit::kPageHeight);
    const engine::Json list = engine::Json::Parse(page.sprites).value;
    for (const auto& [name, sprite] : list["sprites"].members()) {
      const auto& rect = sprite["rect"];
      // With the frame around it, which repeats its edge.
      for (int y = int(rect[1].AsInt()) - 1; y <= rect[1].AsInt() + rect[3].AsInt(); ++y)
        for (int x = int(rect[0].AsInt()) - 1; x <= rect[0].AsInt() + rect[2].AsInt(); ++x)
          ASSERT_EQ(page.pixels.Row(y)[x * 4], std::stoi(name) + 1) << name;
      ++found;
    }
  }
  // A picture that was left out would fail none of the checks above, as they only visit what the
  // pages list.
  EXPECT_EQ(found, pictures.size());
}

}  // namespace
