/*
 * Writes scene and template files to a temporary folder, starts a test app on that folder and
 * compares the objects it finds with what the files say. SampleSheet and SampleNote are the
 * components and values being filled, and the DESCRIBE blocks at the end tie the names used in the
 * XML to their members. What is wrong in a file doesn't stop the load but lands in the app's list
 * of problems, so the tests of good files also check that this list is empty. Templates have to be
 * written before Start, because Start brings up the app with the scene.
 */
#include "engine/scene/scene_reader.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "engine/ui/ui_rect.h"
#include "game.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct SampleNote {
  std::string name;
  int length = 4;
};

// A member of each kind that scene files write.
class SampleSheet : public Component {
 public:
  std::string title;
  float speed = 1;
  bool isLoud = false;
  Vec2 size;
  Colour colour;
  std::vector<int> bars;
  std::vector<SampleNote> notes;
  SampleNote last;
  Ref<SceneObject> stand;
  Ref<SampleSheet> next;
  Event<float> onTurned;
  int page = 0;
  void Turn(int pages) { page += pages; }
  SceneObject* Desk() const { return nullptr; }
  void SetDesk(SceneObject& desk) { stand = desk; }  // none throws
};

// Files that are gone after the test, and the run that reads them.
class Reader : public testing::Test {
 protected:
  // The body of a destructor runs before the members go, so the app still exists while its folder
  // is deleted.
  ~Reader() override { DeleteFolder(folder_); }

  void Write(const std::string& name, std::string_view text) { WriteFile(folder_ + "/" + name, text); }
  // The scene file has to be there before the app is made, as the app gets "Test" as its first
  // scene. A test looks at the objects right after this, without a step.
  void Start(std::string_view scene) {
    Write("scenes/Test.xml", scene);
    app_ = std::make_unique<TestApp>(TestApp::Options{.firstScene = "Test", .contentFolder = folder_});
  }

  // The process id keeps two runs at the same time out of each other's files. Tests within one
  // process share the path, so each has to leave it empty for the next.
  const std::string folder_ = testing::TempDir() + "brasswick-reader-" + std::to_string(getpid());
  std::unique_ptr<TestApp> app_;
};

TEST_F(Reader, GivesEveryMemberItsValue) {
  Start(R"(<Scene>
  <Object name="Stand" x="1" y="2.5" scale="2 3" rotation="90" tag="wood" active="false">
    <Object name="Sheet">
      <SampleSheet title="Nocturne &amp; more" speed="0.5" isLoud="true" size="10 20" colour="#FF000080"
                   bars="3, 4, 5" stand="Stand" next="#Other" last.length="8"/>
    </Object>
  </Object>
  <Object name="Other">
    <SampleSheet enabled="false" stand=".">
      <notes>
        <note name="C" length="2"/>
        <note name="E"/>
      </notes>
    </SampleSheet>
    <On event="turned" call=":SampleSheet.Turn"/>
    <On event="turned" call="Other:SampleSheet.Turn" value="10"/>
  </Object>
</Scene>)");
  // Stand is written with active="false", which is why this lookup passes true while the one for
  // Other does without.
  SceneObject& stand = *FindObject("Stand", true);
  EXPECT_EQ(stand.LocalPosition(), Vec3(1, 2.5f));
  EXPECT_EQ(stand.LocalScale(), (Vec2{2, 3}));
  EXPECT_EQ(stand.LocalRotation(), 90);
  EXPECT_EQ(stand.tag, "wood");
  EXPECT_FALSE(stand.IsActive());

  const SampleSheet& sheet = *stand.Find("Sheet")->Get<SampleSheet>();
  EXPECT_EQ(sheet.title, "Nocturne & more");
  EXPECT_EQ(sheet.speed, 0.5f);
  EXPECT_TRUE(sheet.isLoud);
  EXPECT_EQ(sheet.size, (Vec2{10, 20}));
  // Of the digits FF 00 00 80 the third pair is blue, so a reader that mixed up the order of the
  // pairs would give 255 or 128 parts here.
  EXPECT_EQ(sheet.colour.b, 0);
  EXPECT_THAT(sheet.bars, ElementsAre(3, 4, 5));
  // The dotted attribute last.length reaches into the struct and sets one member of it, without an
  // element of its own.
  EXPECT_EQ(sheet.last.length, 8);
  EXPECT_EQ(sheet.stand, &stand);
  // Other comes later in the file than the sheet that names it, so a reference can't be settled at
  // the moment its attribute is read.
  EXPECT_EQ(sheet.next.Get(), FindObject("Other")->Get<SampleSheet>());

  SampleSheet& other = *FindObject("Other")->Get<SampleSheet>();
  EXPECT_FALSE(other.IsEnabled());
  ASSERT_EQ(other.notes.size(), 2u);
  EXPECT_EQ(other.notes[0].length, 2);
  EXPECT_EQ(other.notes[1].name, "E");
  other.onTurned(2);
  // One event makes two calls: the first has no value and passes on the 2 that was raised, the
  // second has its own value, 10. Together they turn 12 pages.
  EXPECT_EQ(other.page, 12);
  EXPECT_THAT(app_->problems(), testing::IsEmpty());
}

TEST_F(Reader, PlacesInterfaceObjectsInAnyOrderOfAttributes) {
  Start(R"(<Scene>
  <Object name="Board"><Canvas/>
    <Object name="Light" y="96" size="640x320"/>
  </Object>
</Scene>)");
  const UiRect& light = RectOf(*FindObject("Light"));
  EXPECT_EQ(light.position, Vec2(0, 96));
  EXPECT_EQ(light.Size(), Vec2(640, 320));
}

TEST_F(Reader, TemplatesStandInsideEachOtherWithOverrides) {
  // A template is used by its path, as kit/Page is here, while one in the folder templates goes by
  // its bare name, as Book does below.
  Write("kit/Page.xml", R"(<Object name="Page" x="5">
  <SampleSheet title="blank" speed="2" stand="Corner"/>
  <Object name="Corner"/>
</Object>)");
  Write("templates/Book.xml", R"(<Object name="Book">
  <Object name="First" use="kit/Page"/>
  <Object name="Second" use="kit/Page" x="7"><SampleSheet title="two" next="First"/></Object>
</Object>)");
  Start(R"(<Scene><Object use="Book">
  <Override path="Second:SampleSheet.speed" value="9"/>
  <Override path="First/Corner" active="false"><Object name="Fold"/></Override>
</Object></Scene>)");
  SceneObject& book = *FindObject("Book");
  const SampleSheet &first = *book.Find("First")->Get<SampleSheet>(),
                    &second = *book.Find("Second")->Get<SampleSheet>();
  EXPECT_EQ(first.object().components().size(), 1u);
  EXPECT_EQ(first.title, "blank");
  // The template says stand="Corner" once, yet it is used twice in the book. The name has to lead
  // to the Corner within the same copy, not to the one in Second.
  EXPECT_EQ(first.stand.Get(), book.Find("First/Corner"));
  EXPECT_FALSE(first.stand->IsActive());
  EXPECT_NE(first.stand->Find("Fold"), nullptr);
  EXPECT_EQ(second.title, "two");
  // Three layers meet here: the page says 2, the book leaves the speed alone, and the override in
  // the scene says 9. The outermost wins, while the title "two" from the book stays.
  EXPECT_EQ(second.speed, 9);
  EXPECT_EQ(second.next, &first);
  EXPECT_EQ(second.object().LocalPosition().x, 7);
  EXPECT_THAT(app_->problems(), testing::IsEmpty());
}

TEST_F(Reader, PutsNewChildrenBetweenThoseOfATemplate) {
  Write("kit/Box.xml", "<Object name='Box'><Object name='Title'/><Object name='Buttons'/></Object>");
  Start(R"(<Scene><Object use="kit/Box">
  <Override path=".">
    <Object name="List" before="Buttons"/>
    <Object name="More" before="Buttons"/>
    <Object name="Close"/>
  </Override>
  <Object name="Lost" before="Curtain"/>
</Object></Scene>)");
  std::string order;
  for (const SceneObject* child : FindObject("Box")->children()) order += child->name() + " ";
  // Title and Buttons come from the template. List and More both go before Buttons and keep the
  // order they are written in; Close names no place and goes last. Lost asks for a sibling that
  // doesn't exist, so it is reported but still added at the end.
  EXPECT_EQ(order, "Title List More Buttons Close Lost ");
  EXPECT_THAT(app_->problems(), ElementsAre(HasSubstr("Test.xml:7: Box has no \"Curtain\"")));
}

TEST_F(Reader, SaysWhatIsWrongWithFileAndLine) {
  Write("templates/Mirror.xml", "<Object name='Mirror'>\n\n  <Object use='Mirror'/>\n</Object>");
  Start(R"(<Scene>
  <Object name="Sheet">
    <SampleSheet speed="fast"/>
    <Violin strings="4"/>
    <SampleSheet stand="Nowhere"/>
    <On event="turned" call="Sheet:SampleSheet.Burn"/>
    <SampleSheet colour="#00FF00" tempo="3"/>
    <SampleSheet desk=""/>
  </Object>
  <Object use="Mirror"/>
</Scene>)");
  // The order of the problems is left open, but not their number or their words: one more or one
  // less fails the test.
  EXPECT_THAT(app_->problems(),
              testing::UnorderedElementsAre(
                  "scenes/Test.xml:3: Sheet:SampleSheet.speed: expected a number, got \"fast\"",
                  "scenes/Test.xml:4: Sheet: there is no component \"Violin\"",
                  "scenes/Test.xml:5: Sheet:SampleSheet.stand: leads nowhere: \"Nowhere\"",
                  "scenes/Test.xml:6: Sheet: \"Sheet:SampleSheet.Burn\" leads nowhere",
                  "scenes/Test.xml:7: Sheet:SampleSheet.tempo: there is no such member",
                  "scenes/Test.xml:8: used a reference to a SceneObject that is gone or was never there",
                  "templates/Mirror.xml:3: the template \"Mirror\" contains itself"));
  // Four of the elements are SampleSheets, and each still makes its component though one of its
  // attributes is wrong. The unknown Violin makes none.
  EXPECT_EQ(FindObject("Sheet")->GetAllInChildren<SampleSheet>().size(), 4u);
}

}  // namespace

DESCRIBE(SampleNote) {
  field("name", &SampleNote::name);
  field("length", &SampleNote::length);
}
// Scene files use the names in quotes, which may differ from those of the members: onTurned is
// "turned" there. The field page isn't listed, so it changes through Turn alone.
DESCRIBE(SampleSheet) {
  field("title", &SampleSheet::title);
  field("speed", &SampleSheet::speed);
  field("isLoud", &SampleSheet::isLoud);
  field("size", &SampleSheet::size);
  field("colour", &SampleSheet::colour);
  field("bars", &SampleSheet::bars);
  field("notes", &SampleSheet::notes);
  field("last", &SampleSheet::last);
  field("stand", &SampleSheet::stand);
  field("next", &SampleSheet::next);
  // The desk has no field of its own: reading goes through Desk, which gives null, and writing
  // through SetDesk, which fills stand.
  property("desk", &SampleSheet::Desk, &SampleSheet::SetDesk).NotStored();
  event("turned", &SampleSheet::onTurned);
  method("Turn", &SampleSheet::Turn);
}
