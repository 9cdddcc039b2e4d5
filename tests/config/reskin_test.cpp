/*
 * Checks that named members of scene objects take their values from a set of assets, the default
 * one out of season and the alternative one in season. Start has to come first: it writes the two
 * JSON files, then makes the app on their folder and the object that loads the sets. The pictures
 * and the panel made after it name a key, a member and a kind, and the tests look at what was
 * written there. The last test leaves scenes aside and reads a config's text values directly.
 */
#include "config/framework/custom_asset.h"

#include <gmock/gmock.h>

#include "config/framework/custom_values.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"

using Norq::CustomAsset::CustomAssetInit;
using Norq::CustomAsset::CustomAssetKey;
using Norq::CustomAsset::CustomAssetRectTransform;
using Norq::CustomAsset::CustomAssetUser;
using Kind = Norq::CustomAsset::ValueType;
namespace Values = NorqSpinOff::Runtime::CustomAsset;

namespace {

// HomeBg stands in both sets, so its colour tells which one was used: red for the default, blue
// for the alternative. TopOffset stands in the alternative set alone, so a test that needs it has
// to start in season.
constexpr const char* kSets = R"({"IsEnabled": true,
  "DefaultCustomAssetSo": {"CustomAssetDictionary": [
    {"Key": "HomeBg", "_valueList": [{"Type": "Float", "Value": 3}, {"Type": "Color", "Value": "#FF0000"}]}]},
  "AlternativeCustomAssetSo": {"CustomAssetDictionary": [
    {"Key": "HomeBg", "_valueList": [{"Type": "Color", "Value": "#0000FF"}, {"Type": "UnityObject", "Value": "gone"}]},
    {"Key": "TopOffset", "_valueList": [{"Type": "Vector2", "Value": "10 20"}]}]}})";

class Reskin : public testing::Test {
 protected:
  ~Reskin() override { DeleteFolder(folder_); }
  // With remote false, _preferDefaultValue is true and the settings written here decide. With
  // remote true the flag is looked for at the remote source first, which doesn't have it, and the
  // default value written here still serves.
  void Start(bool isSeason, bool remote = false) {
    WriteFile(folder_ + "/Sets.json", kSets);
    WriteFile(folder_ + "/FeatureConfig.json",
              std::string(R"({"SeasonalUIConfig": {"_preferDefaultValue": )") + (remote ? "false" : "true") +
                  R"(, "_defaultIsEnabledValue": true, "_defaultConfigValue": {"EnableSeasonalUI": )" +
                  (isSeason ? "true" : "false") + "}}}");
    app = std::make_unique<TestApp>(TestApp::Options{.contentFolder = folder_});
    SceneObject::Make("Sets").Add<CustomAssetInit>(
        [](CustomAssetInit& own) { own.CustomAssetConfig = "Sets"; });
  }
  // A picture of which several members follow the home's background.
  static SceneObject& Dress(std::vector<std::pair<const char*, Kind>> members, bool isEventOnly = false,
                            int* told = nullptr) {
    // All the members get the key HomeBg and the same image as their target, so they differ in
    // name and kind alone. The callback keeps the pointer told, so the counter must live as long
    // as the picture does.
    SceneObject& object = SceneObject::Make("Picture");
    object.Add<UiRect>();
    Image& image = object.Add<Image>();
    object.Add<CustomAssetUser>([&](CustomAssetUser& own) {
      own.IsEventOnly = isEventOnly;
      own._eventCustomAssetKey = CustomAssetKey::HomeBg;
      own._onCustomAssetLoaded.Add([told] { told ? ++*told : 0; });
      for (const auto& [name, type] : members) {
        own._overrideProperties.push_back({CustomAssetKey::HomeBg, image, name, type});
      }
    });
    return object;
  }

  const std::string folder_ = testing::TempDir() + "brasswick-reskin-" + std::to_string(getpid());
  std::unique_ptr<TestApp> app;
};

}  // namespace

TEST_F(Reskin, AScreenWearsTheSetOfTheSeason) {
  for (const bool isSeason : {false, true}) {
    Start(isSeason);
    // Three misfits come before the one that fits: a member that doesn't exist, a sprite for which
    // the set holds no usable object, and a colour asked for as a Vector2. None of them may stop
    // the fourth or be reported as a problem.
    const SceneObject& object = Dress({{"nothing", Kind::Color},
                                       {"sprite", Kind::UnityObject},
                                       {"colour", Kind::Vector2},
                                       {"colour", Kind::Color}});
    EXPECT_EQ(object.Get<Image>()->colour, isSeason ? Colour(0, 0, 1) : Colour(1, 0, 0));
    EXPECT_THAT(app->problems(), testing::IsEmpty());
    // The assignment in Start makes the new app before it drops the old one, so without this reset
    // two apps would be alive at once in the second round.
    app.reset();
  }
}

TEST_F(Reskin, OneThatOnlyListensWritesNothing) {
  Start(false);
  int told = 0;
  // With isEventOnly the colour must keep its default although the property fits, while the
  // callback is still called once.
  EXPECT_EQ(Dress({{"colour", Kind::Color}}, true, &told).Get<Image>()->colour, Colour());
  EXPECT_EQ(told, 1);
}

TEST_F(Reskin, ARectangleTakesItsEdges) {
  Start(true);
  SceneObject &parent = SceneObject::Make("Parent"), &object = SceneObject::Make("Panel", &parent);
  parent.Add<UiRect>().sizeDelta = {400, 400};
  UiRect& rect = object.Add<UiRect>();
  rect.Stretch();
  // It writes its own members, so it is made asleep, as in a scene file.
  object.SetActive(false);
  CustomAssetRectTransform& own = object.Add<CustomAssetRectTransform>();
  // The component is both the source of the list and the target of the write. "10 20" goes to
  // TopBottom as top 10 and bottom 20.
  own._overridePropertyList = {{CustomAssetKey::TopOffset, own, "TopBottom", Kind::Vector2}};
  object.SetActive(true);
  // Offsets are measured from the stretched anchors, right and up being positive. A top edge moved
  // inwards by 10 is therefore -10, and a bottom edge moved inwards by 20 is +20; the sides stay
  // at 0.
  EXPECT_EQ(rect.OffsetMax(), Vec2(0, -10));
  EXPECT_EQ(rect.OffsetMin(), Vec2(0, 20));
}

TEST_F(Reskin, TheFlagIsReadOnceForAWholeScreen) {
  Start(true, true);
  for (int i = 0; i < 200; ++i) Dress({{"colour", Kind::Color}});
  // A flag that the remote source doesn't have is reported each time that it is read.
  EXPECT_EQ(app->logged("Feature feature_seasonal_ui is not found"), 2);  // the flag, then its settings
}

TEST_F(Reskin, ValuesAreWrittenAsTheyAreRead) {
  Start(false);
  using Type = Values::CustomAssetFieldType;
  Values::CustomAssetConfig config;
  // Each element pairs a kind with its text. A text that doesn't fit gives the whole empty value
  // and no half of one: "1,0.5,0" lacks the fourth number of a colour, and "1,wide" doesn't become
  // (1, 0). For a Bool, "yes" isn't true.
  config.elements = {{"colour", Type::Color, "", "1,0.5,0,1"},
                     {"short", Type::Color, "", "1,0.5,0"},
                     {"broken", Type::Vector2, "", "1,wide"},
                     {"yes", Type::Bool, "", "true"},
                     {"no", Type::Bool, "", "yes"},
                     {"light", Type::Gradient, "", "0,1,0,0;1,0,0,1|0,1;1,0.5"},
                     {"curve", Type::AnimationCurve, "", ""}};
  config.Prepare();
  EXPECT_EQ(config.GetValue<Colour>("colour"), Colour(1, 0.5f, 0));
  EXPECT_EQ(config.GetValue<Colour>("short"), Colour(0, 0, 0, 0));
  EXPECT_EQ(config.GetValue<Colour>("missing"), Colour(0, 0, 0, 0));
  EXPECT_EQ(config.GetValue<Vec2>("broken"), Vec2());
  EXPECT_TRUE(config.GetValue<bool>("yes"));
  EXPECT_FALSE(config.GetValue<bool>("no"));
  EXPECT_TRUE(config.GetValue<Curve>("curve").keys.empty());
  const Gradient light = config.GetValue<Gradient>("light");
  // The keys before the bar are time, red, green and blue, those after it time and alpha. At 1
  // this gives blue from "1,0,0,1" and an alpha of 0.5 from "1,0.5".
  EXPECT_EQ(light.At(1), Colour(0, 0, 1, 0.5f));
  for (const size_t i : {0u, 5u, 6u}) {
    const Values::CustomAssetElement& element = config.elements[i];
    // This has to be a copy, since element refers to the very object that SetValue rewrites; a
    // reference would compare the text with itself. The empty curve must come back as an empty
    // text too.
    const std::string before = element.serializedData;
    config.elements[i].SetValue(element.fieldType, element.GetValue());
    EXPECT_EQ(element.serializedData, before);
  }
}
