// Bundles of assets: how they are published, and their way to whoever asks for something in them.

#include <gmock/gmock.h>

#include "catalogue/assets/bundles/r2_asset_bundle_manifest.h"
#include "catalogue/bundle_server.h"
#include "config/shipped.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "kit/bundles/bundles.h"
#include "picture.h"

using testing::ElementsAre, testing::IsEmpty, testing::StartsWith;

TEST(PublishedBundles, AreMaskedByTheirName) {
  // The mask covers as many bytes as the key has, at most 1024: a key of 20 changes 20 of 2000
  // bytes, one of 1500 changes 1024. It does not start over at the key's end.
  const struct {
    std::string bytes, key;
    size_t changed;
  } cases[] = {{"abc", "a/b", 3},
               {std::string(2000, 'n'), std::string(20, 'k'), 20},
               {std::string(2000, 'n'), std::string(1500, 'k'), 1024},
               {"abc", "", 0}};
  for (const auto& each : cases) {
    std::string bytes = each.bytes;
    Resources2::Crypt(bytes, each.key);
    size_t changed = 0;
    for (size_t i = 0; i < bytes.size(); ++i) changed += bytes[i] != each.bytes[i];
    EXPECT_EQ(changed, each.changed);
    Resources2::Crypt(bytes, each.key);
    EXPECT_EQ(bytes, each.bytes);
  }
  std::string bytes = "abc";
  Resources2::Crypt(bytes, "a/b");
  // A slash in the key masks like a dash, so the name a/b works as a-b.
  EXPECT_EQ(bytes, std::string({'a' ^ 'a', 'b' ^ '-', 'c' ^ 'b'}));
}

TEST(PublishedBundles, LieWhereTheirModeSays) {
  TestApp app;
  const std::string hash(32, '5');
  EXPECT_EQ(R2_AssetBundle::GetBundleURL("http://here/", "themes/default", "?h=" + hash),
            "http://here/unc/Android/themes/default.z?h=" + hash);
  EXPECT_EQ(R2_AssetBundle::GetBundleCachePath(hash), app.dataFolder() + "/" + hash + ".c");
  const struct {
    BundleMode mode;
    // On the server .c stands for masked, .r for packed again and .z for both. The kept file has
    // lost the second packing but not the mask, so of .z just .c remains.
    const char *path, *kept;
  } cases[] = {{BundleMode::UNC, "unc/Android/x", ""},
               {BundleMode::LZ4, "lz4/Android/x", ""},
               {BundleMode::LZMA_ENCRYPT, "lzma/Android/x.c", ".c"},
               {BundleMode::LZ4_RECOMPRESS, "lz4/Android/x.r", ""},
               {BundleMode::LZMA_ENCRYPT_RECOMPRESS, "lzma/Android/x.z", ".c"}};
  for (const auto& each : cases) {
    R2_AssetBundle::SetMode(each.mode);
    EXPECT_EQ(R2_AssetBundle::GetBundleURL("", "x", ""), each.path);
    EXPECT_EQ(R2_AssetBundle::GetBundleCachePath("h"), app.dataFolder() + "/h" + each.kept);
    const std::string bytes = Publish("an archive", "x", each.mode);
    std::optional<std::string> back = Unpublish(bytes, each.mode);
    ASSERT_TRUE(back);
    // Unpublish undoes the packing alone; the mask has to come off afterwards, with the bundle's
    // name as the key.
    if (Has(each.mode, MODE_ENCRYPT)) Resources2::Crypt(*back, "x");
    EXPECT_EQ(*back, "an archive");
  }
  R2_AssetBundle::SetMode(BundleMode(0));
  EXPECT_EQ(app.logged("Invalid mode: 27 --> 0"), 1);
}

namespace {

class BundlesTest : public Shipped {
 protected:
  BundlesTest() {
    Ship("themes/plain.xml", "<Object name=\"OfGame\"/>");
    Ship("hall/song.txt", "of the game");
    app_ = &Start();
    server_.Use();
  }
  void Restart() {
    app_->restart();
    // Use comes after the restart, so that the started game has the server's address before it
    // loads a bundle.
    server_.Use();
  }
  // What came, or "error: " and why not.
  template <class T>
  std::shared_ptr<std::string> Ask(const std::string& id) {
    // The callbacks share the text, so an answer may come after the caller has gone. They append
    // instead of assigning: a request that reported twice would show both reports.
    const auto got = std::make_shared<std::string>();
    Resources2::Load_AssetBundle<T>(id)
        .Set_OnComplete([got](const auto& result) {
          if constexpr (std::is_same_v<T, std::string>) {
            *got += result;
          } else if constexpr (std::is_same_v<T, Template>) {
            *got += result->root().name();
          } else {
            *got += result->name;
          }
        })
        .Set_OnError([got](const std::string& error) { *got += "error: " + error; });
    return got;
  }
  template <class T = std::string>
  std::string Get(const std::string& id) {
    const auto got = Ask<T>(id);
    // Stops at the first text that isn't empty, or after 9 seconds; a request without an answer
    // and an empty asset both give an empty string.
    app_->runUntil([&] { return !got->empty(); }, 9);
    return *got;
  }
  // Archives in the player's folder, and what was unpacked of them.
  std::vector<std::string> Kept() const {
    std::vector<std::string> kept = ListFolder(CacheFolder() + "/bundles");
    // Android.c is the kept list of bundles and not an archive, so it isn't counted.
    for (const std::string& file : ListFolder(app_->dataFolder())) {
      if (file.ends_with(".c") && file != "Android.c") kept.push_back(file);
    }
    return kept;
  }

  BundleServer server_;
  TestApp* app_;
};

}  // namespace

TEST_F(BundlesTest, AThemeDoesntWaitBehindPictures) {
  server_.Publish("themes/harbour", "<Object name=\"Harbour\"/>");
  // The pictures fill the places for web downloads and won't answer for 1000 seconds. A bundle has
  // to come through without waiting for one of these places.
  for (int i = 0; i < 6; ++i) {
    const std::string path = "/" + std::to_string(i) + ".png";
    server_.Answers(path, {.delay = 1000});
    Resources2::Load_WebCache<Texture>(server_.Url(path));
  }
  app_->run(0.2);
  EXPECT_EQ(Get<Template>("themes/harbour"), "Harbour");
}

TEST_F(BundlesTest, AnIdNamesABundleAndWhatIsInIt) {
  server_.Publish("hall", {{"Lamp.txt", "a lamp"}, {"deep/stage.txt", "a stage"}, {"lamp.png", WhitePng()}});
  server_.Publish("one/note", {{"anything.txt", "a note"}});
  server_.Publish("sea/quay", {{"quay.txt", "the quay"}, {"ship.txt", "a ship"}});
  // The type asked for decides between Lamp.txt and lamp.png, and capitals don't matter on either
  // side of the bar.
  EXPECT_EQ(Get("hall|lamp"), "a lamp");
  EXPECT_EQ(Get("HALL|deep/Stage"), "a stage");
  EXPECT_EQ(Get("hall|any|stage"), "a stage");
  EXPECT_EQ(Get<Sprite>("hall"), "lamp") << "the only one of its kind";
  EXPECT_EQ(Get<AssetBundle>("hall"), "hall");
  EXPECT_EQ(Get("one/note"), "a note");
  EXPECT_EQ(Get("sea/quay||ship"), "the quay") << "that is called like the bundle";
  EXPECT_EQ(Get("themes|plain"), "<Object name=\"OfGame\"/>") << "not listed: the game's own";

  // A bundle named alone must offer one candidate of the type, or one that bears the bundle's
  // name. Here are two texts and neither is called hall.
  EXPECT_THAT(Get("hall"),
              StartsWith("error: Error loading assetBundle hall : .mainAsset is null and there are 2"));
  EXPECT_THAT(Get("hall|door"), StartsWith("error: Error loading asset <door> of type <"));
  EXPECT_THAT(Get("hall|lamp|door"), StartsWith("error: Error loading asset <lamp>"));
  EXPECT_EQ(Get("none"), "error: Bundle does not exist: none");
  EXPECT_THAT(Get("|lamp"), StartsWith("error: Invalid AssetBundle id, should in format"));
  EXPECT_THAT(Get("../up:hall"), StartsWith("error: Invalid AssetBundle id, should in format"));
  // The part before the colon asks for another list of bundles, which can't be had here.
  EXPECT_THAT(Get("other:hall|lamp"), StartsWith("error: Load Manifest error <"));
}

TEST_F(BundlesTest, ATemplateFindsWhatItNamesInItsBundlesFirst) {
  server_.Publish("sea/pictures", {{"quay.png", WhitePng()}});
  server_.Publish(
      "sea/parts",
      {{"Boat.xml", R"(<Object name="Boat"><SpriteRenderer sprite="sea/pictures/quay"/></Object>)"}},
      {"sea/pictures"});
  // Boat comes from a bundle listed as a dependency, and its sprite from a third one. themes/plain
  // is in no bundle, so the game's own file fills in.
  server_.Publish(
      "themes/sea",
      {{"sea.xml",
        R"(<Object name="Sea"><Object use="sea/parts/Boat"/><Object use="themes/plain"/></Object>)"}},
      {"sea/parts", "sea/pictures"});
  Ref<Template> sea;
  Resources2::Load_AssetBundle<Template>("themes/SEA").Set_OnComplete([&](Ref<Template> it) { sea = it; });
  ASSERT_TRUE(app_->runUntil([&] { return bool(sea); }));
  EXPECT_EQ(sea->root().FindBelow("Boat")->Get<SpriteRenderer>()->sprite->name, "quay");
  EXPECT_TRUE(sea->root().FindBelow("OfGame"));
  EXPECT_THAT(app_->problems(), IsEmpty());

  // One that needs a newer game is no good in parts.
  server_.Publish("themes/new", R"(<Object name="New"><Hovercraft/></Object>)");
  Restart();
  EXPECT_THAT(Get<Template>("themes/new"), StartsWith("error: Error loading asset <"));
  EXPECT_EQ(app_->logged("there is no component \"Hovercraft\""), 1);
}

TEST_F(BundlesTest, EachBundleComesOnceAndIsKept) {
  server_.Publish("sea", {{"quay.txt", "the quay"}, {"ship.txt", "a ship"}}, {"a", "b"});
  server_.Publish("a", {{"a.txt", "a"}});
  server_.Publish("b", {{"b.txt", "b"}});
  // Both requests need sea while it is still loading and have to share one download. The
  // dependencies a and b come along though nobody asks for them.
  const auto quay = Ask<std::string>("sea|quay"), ship = Ask<std::string>("sea|ship");
  app_->run(1);
  EXPECT_EQ(*quay + *ship, "the quaya ship");
  EXPECT_THAT(server_.AskedFor(), testing::UnorderedElementsAre("Android", "sea", "a", "b"));

  server_.AnswersAll({.status = 503});
  Restart();
  EXPECT_EQ(Get("sea|quay"), "the quay");
  // The archive in the data folder outlives this, so the bundle is unpacked again and not fetched.
  DeleteFolder(CacheFolder() + "/bundles");  // the system may do so at any time
  Restart();
  EXPECT_EQ(Get("sea|ship"), "a ship");
  EXPECT_THAT(server_.AskedFor(),
              ElementsAre("Android", testing::_, testing::_, testing::_, "Android", "Android"));
}

TEST_F(BundlesTest, AFailedOneIsFetchedAnew) {
  server_.ListMissing({"sea"});
  EXPECT_THAT(Get("sea|quay"), StartsWith("error: Load Bundle error <HTTP 404>"));
  // A failure isn't remembered: the second try asks the server for sea again, but not for the
  // list.
  EXPECT_THAT(Get("sea|quay"), StartsWith("error: Load Bundle error <HTTP 404>"));
  EXPECT_THAT(server_.AskedFor(), ElementsAre("Android", "sea", "sea"));
}

TEST_F(BundlesTest, OnlyANewListLetsGoOfOldBundles) {
  server_.Publish("sea", {{"quay.txt", "one lamp"}});
  EXPECT_EQ(Get("sea|quay"), "one lamp");
  const std::string old = server_.listed()[0].hash + ".c", database = "4823754324275785482736";
  // Of these names just the one with 32 letters before .c has the form of a bundle's hash. The
  // others belong to someone else and must outlast the tidying.
  for (const std::string& name :
       {database, database + ".c", std::string(31, 'a') + ".c", std::string(32, 'b') + ".c"})
    WriteFile(app_->dataFolder() + "/" + name, "theirs");

  const auto exists = [&](const std::string& name) { return FileExists(app_->dataFolder() + "/" + name); };
  SetReachability(Reachability::None);
  Restart();
  // Set on both sides of the restart, so neither the start nor the load below reaches the server.
  // Without a new list no kept bundle may go.
  SetReachability(Reachability::None);
  EXPECT_EQ(Get("sea|quay"), "one lamp");
  EXPECT_TRUE(exists(old));

  server_.Publish("sea", {{"quay.txt", "two lamps"}});
  Restart();
  EXPECT_EQ(Get("sea|quay"), "two lamps");
  EXPECT_FALSE(exists(old));
  EXPECT_FALSE(exists(std::string(32, 'b') + ".c"));
  EXPECT_TRUE(exists(database) && exists(database + ".c") && exists(std::string(31, 'a') + ".c"));
  // The four are database.c, the one with 31 letters, the new archive and its unpacked copy.
  EXPECT_EQ(Kept().size(), 4u);
}

TEST_F(BundlesTest, WhatIsDamagedFailsOnceAndLeavesNothing) {
  const std::string good = PackZip({{"quay.txt", "the quay"}}),
                    outside = PackZip({{"../preferences.json", "{}"}});
  const auto withLength = [&](std::array<uint8_t, 4> length) {
    std::string bytes = Publish(good, "sea", BundleServer::kMode);
    // The packing is the outermost layer, so its length can be rewritten without touching the
    // mask. Read from the low byte up, 0, 0, 128, 12 is 12 * 2^24 + 128 * 2^16, or 200 MiB.
    for (size_t i = 0; i < 4; ++i) bytes[5 + i] = char(length[i]);
    return bytes;
  };
  const std::string whole = Publish(good, "sea", BundleServer::kMode);
  const struct {
    const char* what;
    std::string archive, bytes;
  } cases[] = {{"another's", outside, whole},
               {"a length of -1", good, withLength({255, 255, 255, 255})},
               {"a length above the limit", good, withLength({0, 0, 128, 12})},
               {"a path that leads outside", outside, Publish(outside, "sea", BundleServer::kMode)},
               {"half of it", good, whole.substr(0, whole.size() / 2)},
               {"a page", good, "<html>Sign in</html>"}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    Restart();
    server_.Answers("/unc/Android/sea.z", {.body = each.bytes});
    // The hash comes from the archive the list promises, not from the bytes sent. In the first
    // case the bytes are a whole bundle with another hash; in the fourth the hash fits and
    // unpacking has to refuse the path.
    server_.List({{"sea", BundleHash(each.archive), {}}});
    const auto got = Ask<std::string>("sea|quay");
    app_->run(1);
    EXPECT_THAT(*got, StartsWith("error: Load Bundle error <Can not decompress: " +
                                 server_.Url("/unc/Android/sea.z")));
    EXPECT_EQ(got->find("error: ", 1), got->npos);
    EXPECT_THAT(Kept(), IsEmpty());
  }
}

TEST_F(BundlesTest, WithoutAListFromTheWebTheLastGoodOneHolds) {
  server_.Publish("sea", {{"quay.txt", "the quay"}});
  EXPECT_EQ(Get("sea|quay"), "the quay");
  const struct {
    const char* what;
    HttpPeer::Answer answer;
    // How long the game may take to fall back: a page is recognised at once, while silence lasts
    // until the manifest timeout of 3 seconds that Use sets.
    double longest;
  } cases[] = {{"a page for everything", {.body = "<html>Sign in</html>"}, 0.5},
               {"no answer at all", {.delay = 1000}, 3.2}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    server_.AnswersAll(each.answer);
    Restart();
    const auto kept = Ask<std::string>("sea|quay"), own = Ask<std::string>("hall|song"),
               none = Ask<std::string>("none");
    // Who waits for the list takes no other's place.
    const auto other = Resources2::Load_Resources<std::string>("hall/song");
    for (int i = 0; i < 6; ++i) Ask<std::string>("hall|song");
    app_->run(0.1);
    EXPECT_TRUE(other->isComplete());
    app_->run(each.longest);
    EXPECT_EQ(*kept, "the quay");
    EXPECT_EQ(*own, "of the game");
    EXPECT_EQ(*none, "error: Bundle does not exist: none");
  }
}

TEST_F(BundlesTest, WhatComesLateIsThereTheNextTime) {
  server_.Publish("sea", {{"quay.txt", "the quay"}});
  const std::string archive = PackZip({{"quay.txt", "the quay"}});
  server_.Answers("/unc/Android/sea.z", {.body = Publish(archive, "sea", BundleServer::kMode), .delay = 5});
  // Both tries give up before the answer comes, but the one download goes on and is kept, so the
  // third try needs no further request.
  for (int i = 0; i < 2; ++i) EXPECT_THAT(Get("sea|quay"), StartsWith("error: Load Bundle error <No answer"));
  app_->run(2);
  EXPECT_EQ(Get("sea|quay"), "the quay");
  EXPECT_THAT(server_.AskedFor(), ElementsAre("Android", "sea"));

  server_.Publish("sea", {{"quay.txt", "a new quay"}});
  const std::string list = Publish(WriteBundleList(server_.listed()), "Android", BundleServer::kMode);
  server_.Answers("/unc/Android/Android.z", {.body = list, .delay = 5});
  Restart();
  EXPECT_EQ(Get("sea|quay"), "the quay");
  // The list was due 5 seconds after the start, and the game settled for the old one after 3.
  // These 3 seconds let the late list arrive, to be used by the next start.
  app_->run(3);
  Restart();
  app_->run(0.1);
  const auto quay = Ask<std::string>("sea|quay");
  app_->run(6);
  EXPECT_THAT(*quay, StartsWith("error: Load Bundle error <No answer"));
  EXPECT_EQ(Get("sea|quay"), "a new quay");
}

TEST_F(BundlesTest, TheGamesOwnBundlesDontComeAgain) {
  const std::string plain = "<Object name=\"OfGame\"/>";
  server_.Publish("themes/plain", plain);
  server_.Publish("hall", {{"song.txt", "newer"}});
  std::vector<ListedBundle> own = server_.listed();
  // The shipped list has the server's hash for themes/plain, so that one is taken from the game.
  // The altered hash makes hall count as changed, and it is fetched.
  own[1].hash = std::string(32, '1');
  Ship("ab/Android.bytes", Publish(WriteBundleList(own), "Android", BundleMode::UNC_ENCRYPT));
  Restart();
  EXPECT_EQ(Get<Template>("themes/plain"), "OfGame");
  EXPECT_THAT(server_.AskedFor(), ElementsAre("Android"));
  EXPECT_EQ(Get("hall|song"), "newer");

  // What can't be had is what the game has.
  server_.List({{"hall", std::string(32, '2'), {}}});
  Restart();
  EXPECT_EQ(Get("hall|song"), "of the game") << "its address still answers, but with the old one";
  EXPECT_EQ(app_->logged("The game's own hall stands in"), 1);
}

TEST(BundlePacker, MakesATreeThatTheGameReads) {
  TestApp app;
  const std::string source = app.dataFolder() + "/source", tree = app.dataFolder() + "/tree";
  const std::string project = SourceAssetsFolder() + "/..";
  // The pattern makes a bundle of each matching file, and sea becomes one bundle named after its
  // folder.
  WriteFile(source + "/bundles.txt", "themes/*.xml\nsea 1.1\n");
  WriteFile(source + "/themes/HARBOUR.xml",
            R"(<Object name="Harbour"><SpriteRenderer sprite="sea/boat"/></Object>)");
  WriteFile(source + "/sea/boat.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 40">
      <rect width="100" height="40" fill="{coral}"/><rect id="stretch" x="40" y="10" width="20" height="20"/></svg>)");
  const auto pack = [&] {
    const kit::PublishedBundles published = kit::PublishBundles(project, source, tree);
    EXPECT_THAT(published.faults, IsEmpty());
    std::string packed;
    for (const auto& row : published.rows) packed += row.isNew ? row.name + " " : "";
    return packed;
  };
  EXPECT_EQ(pack(), "sea themes/HARBOUR ");
  const auto list = ReadFile(tree + "/unc/Android/Android.z");
  EXPECT_EQ(pack(), "");
  DeleteFolder(tree);
  // With this file goes what the packer knows of its last run. Both bundles are packed again, and
  // the list has to come out the same to the byte.
  DeleteFile(tree + ".json");
  EXPECT_EQ(pack(), "sea themes/HARBOUR ");
  EXPECT_EQ(ReadFile(tree + "/unc/Android/Android.z"), list);
  WriteFile(source + "/themes/HARBOUR.xml",
            R"(<Object name="Quay"><SpriteRenderer sprite="sea/boat"/></Object>)");
  EXPECT_EQ(pack(), "themes/HARBOUR ");

  HttpPeer server;
  server.Answers([&](const HttpPeer::Asked& asked) {
    // The game appends the hash as a query, which is no part of the file's name.
    return HttpPeer::Answer{.body = ReadFile(tree + asked.path.substr(0, asked.path.find('?'))).value_or("")};
  });
  for (const BundleMode mode :
       {BundleMode::UNC_ENCRYPT_RECOMPRESS, BundleMode::LZ4_ENCRYPT, BundleMode::LZMA_RECOMPRESS}) {
    SCOPED_TRACE(int(mode));
    EXPECT_THAT(kit::PublishBundles(project, source, tree, mode).faults, IsEmpty());
    app.restart();
    // The mode has to match the one just published, and it is set before the load because it
    // decides the address and the ending.
    R2_AssetBundle::SetMode(mode);
    Resources2::Api()->SetConfig({.urlConfig = {.assetBundlePath = server.Url("/")}}, true);
    Ref<Template> harbour;
    Resources2::Load_AssetBundle<Template>("themes/harbour").Set_OnComplete([&](Ref<Template> it) {
      harbour = it;
    });
    ASSERT_TRUE(app.runUntil([&] { return bool(harbour); }));
    EXPECT_EQ(harbour->root().name(), "Quay");
    const Ref<Sprite> boat = harbour->root().Get<SpriteRenderer>()->sprite;
    ASSERT_TRUE(boat);
    EXPECT_NEAR(boat->Size().x, 1, 0.01f);
    // The stretch rect begins at 40, and at the 1.1 given for sea in bundles.txt that is 44. The
    // size stays one unit: the scale adds pixels, not width.
    EXPECT_NEAR(boat->border.left, 44, 1);
  }

  WriteFile(app.dataFolder() + "/mine/letter.txt", "dear");
  // The folder holds a file that isn't the packer's, so publishing there is refused and the file
  // stays.
  EXPECT_FALSE(kit::PublishBundles(project, source, app.dataFolder() + "/mine").faults.empty());
  EXPECT_TRUE(FileExists(app.dataFolder() + "/mine/letter.txt"));
}
