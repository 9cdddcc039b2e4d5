/*
 * Writes a small content folder with a scene, templates, an atlas and single pictures, has
 * LoadPicturesOf read the scene ahead, and checks which pictures it hands over.
 */
#include "engine/scene/foresight.h"

#include <gmock/gmock.h>

#include "engine/app/test_app.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"

using namespace engine;

// Also those of templates inside of templates, which may name each other; an atlas comes as a whole.
TEST(Foresight, LoadsThePicturesThatASceneWillShow) {
  const std::string folder = testing::TempDir() + "foresight-" + std::to_string(getpid());
  {
    TestApp app({.contentFolder = folder});
    // Widths from 1 to 4 in the order of the list: kit, moon, sun, unused.
    int width = 1;  // tells them apart
    for (const char* picture : {"atlas/kit", "covers/moon", "covers/sun", "covers/unused"})
      WriteFile(folder + "/" + picture + ".png", Texture::Make(width++, 8, "").ToPng());
    WriteFile(folder + "/atlas/kit.json",
              R"({"page": "atlas/kit.png", "sprites": {"kit/button": {"rect": [0, 0, 4, 4]}}})");
    // The sprite is written in another case than in the atlas and still has to bring in its page,
    // width 1.
    WriteFile(folder + "/templates/Card.xml",
              "<Object><Image sprite='Kit/Button'/><Object use='inner/Moon'/></Object>");
    // Card and Moon use each other, so following them must end. The picture named in the override
    // counts too.
    WriteFile(folder + "/templates/inner/Moon.xml",
              "<Object use='Card'><Override path='Picture:Image.sprite' value='covers/moon'/></Object>");
    // "covers/none" has no file; it is left out without a problem in the log.
    WriteFile(folder + "/scenes/Sky.xml",
              "<Scene><Object use='Card'><Sky pictures='covers/sun, covers/none'/></Object></Scene>");
    std::vector<int> loaded;
    LoadPicturesOf(folder + "/scenes/Sky.xml", [&](const std::vector<Ref<Texture>>& pictures) {
      for (const Ref<Texture>& picture : pictures) loaded.push_back(picture->width());
    });
    // The pictures arrive in a later frame, within a second at most.
    app.runUntil([&loaded] { return !loaded.empty(); }, 1);
    EXPECT_THAT(loaded, testing::UnorderedElementsAre(1, 2, 3));
    EXPECT_THAT(app.problems(), testing::IsEmpty());
  }
  DeleteFolder(folder);
}
