/*
 * Loads, adds and unloads small scenes and compares the names of the root objects before and after
 * a step of the app. The fixture writes the files, starts an app on them and brings in First, so a
 * test begins with the roots "one" and "stays". A load that is asked for takes effect in a later
 * step, and the SceneLoad it returns tells how far it is.
 */
#include "engine/scene/scenes.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Scenes : public testing::Test {
 protected:
  Scenes() {
    LoadScene("First");
    app_.step();
  }
  ~Scenes() override { DeleteFolder(folder_); }

  static std::string MakeContent() {
    const std::string folder = testing::TempDir() + "brasswick-scenes-" + std::to_string(getpid());
    // The index gives the scenes their numbers from 0, so LoadScene(1) is Second and 7 is nobody.
    // Broken isn't listed but can be asked for by name.
    const std::pair<const char*, const char*> files[] = {
        {"index.txt", "First\nSecond\n"},
        {"First.xml", "<Scene><Object name='one'/><Object name='stays'/></Scene>"},
        {"Second.xml", "<Scene><Object name='two'><Object name='below'/></Object></Scene>"},
        {"Broken.xml", "<Scene><Object name='half'"}};
    for (const auto& [name, text] : files) EXPECT_TRUE(WriteFile(folder + "/scenes/" + name, text));
    return folder;
  }
  static std::vector<std::string> Roots() {
    std::vector<std::string> names;
    for (const SceneObject* root : RootObjects()) names.push_back(root->name());
    return names;
  }

  // This has to stand before app_: members are made in the order they are declared, and the app
  // needs the folder with its files.
  const std::string folder_ = MakeContent();
  TestApp app_{{.contentFolder = folder_}};
};

TEST_F(Scenes, AnotherTakesThePlaceOfAllThatIsntKept) {
  const Ref<SceneObject> one = FindObject("one");
  KeepAcrossScenes(*FindObject("stays"));
  const auto load = LoadScene(1);
  EXPECT_TRUE(one);
  EXPECT_FALSE(load->IsDone());
  app_.step();
  EXPECT_TRUE(load->IsDone());
  EXPECT_FALSE(one);
  // The object that was kept comes after those of the new scene.
  EXPECT_THAT(Roots(), ElementsAre("two", "stays"));
  EXPECT_EQ(ActiveScene(), load->scene());
  EXPECT_EQ(SceneObject::Make("new").scene()->name(), "Second");
}

TEST_F(Scenes, OneBesideTheOthersComesOverFramesWhenItMay) {
  const auto load = LoadSceneOverFrames("second", SceneMode::Add);
  load->allowActivation = false;
  app_.step(10);
  // Ten steps are plenty for so small a file, yet without leave to activate the load waits at 0.9
  // and none of its objects show among the roots.
  EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
  EXPECT_THAT(Roots(), ElementsAre("one", "stays"));
  load->allowActivation = true;
  app_.step();
  EXPECT_THAT(Roots(), ElementsAre("one", "stays", "two"));
  EXPECT_EQ(ActiveScene()->name(), "First");
  UnloadScene(*ActiveScene());
  app_.step();
  // "stays" goes too, because this test didn't ask to keep it. With First gone, the added scene
  // becomes the active one.
  EXPECT_THAT(Roots(), ElementsAre("two"));
  EXPECT_EQ(ActiveScene(), load->scene());
}

TEST_F(Scenes, AFailedLoadSaysSoAndLeavesTheRest) {
  const std::pair<std::shared_ptr<SceneLoad>, std::string> cases[] = {
      {LoadScene("Nowhere"), "Nowhere"}, {LoadScene(7), "number 7"}, {LoadScene("Broken"), "Broken.xml"}};
  app_.step();
  for (const auto& [load, word] : cases) {
    EXPECT_TRUE(load->IsDone() && load->HasFailed()) << word;
    EXPECT_THAT(load->error(), testing::HasSubstr(word));
    // The error goes to the log once for each load, and it is the same text that the load itself
    // gives.
    EXPECT_EQ(app_.logged(load->error()), 1);
  }
  EXPECT_THAT(Roots(), ElementsAre("one", "stays"));
}

}  // namespace
