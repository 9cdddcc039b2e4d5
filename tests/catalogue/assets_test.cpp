/*
 * Drives the asset loader, which reads from the web, from kept copies and from the files a game
 * ships with, and the picture cache above it, against a local HTTP peer. A test usually starts a
 * request, hangs callbacks on it and then runs the app so that answers can arrive. The peer's
 * count of requests tells whether a result came from the server or from something kept. The
 * picture tests add a screen of 30 images and a switch that makes the peer send empty bodies. The
 * last tests call the single steps of loading directly.
 */
#include <gmock/gmock.h>

#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/assets/r2_group.h"
#include "catalogue/assets/r2_routines.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/assets/resources_manager.h"
#include "config/shipped.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"
#include "picture.h"
#include "services/device.h"

using namespace engine;
using testing::ElementsAre, testing::FloatNear, testing::StartsWith;

namespace {

// A game that ships with a text and a template, and a server with newer ones.
class AssetsTest : public Shipped {
 protected:
  AssetsTest() {
    Ship("notes/hall.txt", "built in");
    Start();
  }
  TestApp& Start() {
    app_ = &Shipped::Start();
    return *app_;
  }
  void Run() { app_->run(0.5); }
  // What came, or "error: " and why not.
  template <class T>
  std::string Get(R2_AssetT<T> request) {
    std::string got;
    // The callbacks hold a reference to got, so the request has to finish within the half second
    // of Run. An empty result means that either an empty text or no answer at all came.
    request.Set_OnComplete([&](const auto& result) {
      if constexpr (std::is_same_v<T, std::string>) {
        got = result;
      } else {
        got = "it";
      }
    });
    request.Set_OnError([&](const std::string& error) { got = "error: " + error; });
    Run();
    return got;
  }

  HttpPeer peer_;
  TestApp* app_;
};

TEST_F(AssetsTest, EachLocationHasItsPlacesInOrder) {
  peer_.Answers("/hall.txt", {.body = "newer"});
  const std::string url = peer_.Url("/hall.txt");
  EXPECT_EQ(Get(Resources2::Load_Resources<std::string>("notes\\HALL.txt")), "built in");
  EXPECT_EQ(Get(Resources2::Load_StreamingAssets<std::string>("notes/hall.txt")), "built in");
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>("jar:notes/hall.txt")), "built in");
  EXPECT_THAT(Get(Resources2::Load_Local<std::string>("jar:notes/hall.txt")), StartsWith("error:"))
      << "the game's own files need no second copy";
  // The local folder has nothing for this address until Load_WebCache has fetched it. After that
  // both read the kept copy, which is why the server has been asked just once.
  EXPECT_THAT(Get(Resources2::Load_Local<std::string>(url)), StartsWith("error:  File not found !"));
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>(url)), "newer");
  EXPECT_EQ(Get(Resources2::Load_Local<std::string>(url)), "newer");
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>(url)), "newer");
  EXPECT_EQ(peer_.asked().size(), 1u);
  peer_.Answers("/hall.txt", {.body = "newest"});
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>(url).PreferWebContent()), "newest");
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>(peer_.Url("/none"))), "error: HTTP 404");
  EXPECT_THAT(Get(Resources2::Load_Web<Sprite>(url)), StartsWith("error: Unsupported load type <Sprite>"));
  EXPECT_EQ(Get(Resources2::Load_Resources<std::string>("")), "");
}

TEST_F(AssetsTest, ABuiltInCopyServesUntilTheNewerOneIsThere) {
  Resources2::Api()->SetConfig({.urlConfig = {.webPath = peer_.Url("")}}, true);
  peer_.Answers("/notes/hall.txt", {.body = "newer"});
  // The first call hands out the shipped text and fetches the newer one alongside; the second
  // finds it kept and asks no server.
  EXPECT_EQ(Get(Resources2::Load_UpdatableResources<std::string>("notes/hall.txt")), "built in");
  EXPECT_EQ(Get(Resources2::Load_UpdatableResources<std::string>("notes/hall.txt")), "newer");
  EXPECT_EQ(peer_.asked().size(), 1u);
}

TEST_F(AssetsTest, NoNameLeadsOutOfTheFolder) {
  WriteFile(app_->dataFolder() + "/ProfileService", "mine");
  peer_.Answers([](const HttpPeer::Asked&) { return HttpPeer::Answer{.body = "theirs"}; });
  // Begins with the path of the data folder without lying in it: for a folder /d this is /dx/out.
  // A comparison of the prefix alone would take it for inside.
  const std::string outside = app_->dataFolder() + "x/out";
  for (const std::string& id :
       {std::string("ProfileService"), "file://" + outside, std::string("a/%2e%2e/../b/../../x")}) {
    EXPECT_THAT(Get(Resources2::Load_Local<std::string>(id)), StartsWith("error:  File not found !")) << id;
  }
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>(peer_.Url("/%2e%2e/%2e%2e/%2e%2e/ProfileService"))),
            "theirs");
  EXPECT_EQ(ReadFile(app_->dataFolder() + "/ProfileService"), "mine");
}

TEST_F(AssetsTest, WhatEarlierVersionsKeptIsFoundUnlessItIsAPage) {
  Resources2::Api()->SetConfig({.urlConfig = {.webPath = peer_.Url("")}}, true);
  peer_.Answers([](const HttpPeer::Asked&) { return HttpPeer::Answer{.body = "new"}; });
  const struct {
    std::string id, file;
  } cases[] = {{"skins/hall.txt", "skins/hall.txt"},
               {"http://there.example/a%20b.txt", "http/there.example/a b.txt"}};
  // A web address is kept under its scheme and host with the escapes resolved, so %20 in the id is
  // a blank in the file name.
  for (const auto& [id, file] : cases) {
    WriteFile(app_->dataFolder() + "/" + file, "old");
    EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>(id)), "old") << id;
  }
  // A byte order mark and a comment stand before the tag, and the tag is in capitals. The text
  // still has to count as a page, which is passed over in favour of the server's answer.
  WriteFile(app_->dataFolder() + "/skins/hall.txt", "\xEF\xBB\xBF<!-- hotel -->\n<HTML>Sign in</HTML>");
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>("skins/hall.txt")), "new");
}

TEST_F(AssetsTest, RequestsWithOneKeyAreOneLoad) {
  peer_.Answers("/song.txt", {.body = "notes"});
  const std::string url = peer_.Url("/song.txt"), missing = peer_.Url("/none");
  std::vector<std::string> told;
  const auto keep = [&](const std::string& text) { told.push_back(text); };
  // Each address is asked for twice under one key: two loads serve four requests, and the failed
  // load tells both of its callers.
  for (const std::string& from : {url, url, missing, missing})
    Resources2::Load_Web<std::string>(from).Set_GlobalId(from).Set_OnComplete(keep).Set_OnError(keep);
  // Text is already loading under this key, so a texture can't share the load and gets an error
  // instead of a third request.
  const auto other = Resources2::Load_Web<Texture>(url).Set_GlobalId(url).Set_OnError(keep);
  Run();
  EXPECT_THAT(told, testing::UnorderedElementsAre("notes", "notes", "HTTP 404", "HTTP 404",
                                                  StartsWith("Type missmatch! ")));
  EXPECT_EQ(peer_.asked().size(), 2u);
  EXPECT_EQ(Resources2::Api()->GetLoadedData<std::string>(url), "notes");

  // Another kind of thing under the key of a finished request loads by itself.
  peer_.Answers("/song.txt", {.body = WhitePng()});
  EXPECT_EQ(Get(Resources2::Load_Web<Texture>(url).Set_GlobalId(url)), "it");
  EXPECT_EQ(app_->logged("Duplicated globalId"), 1);
  other.Set_Priority(5);
  EXPECT_EQ(other->priority, 0);
  EXPECT_EQ(app_->logged("can not change configuration"), 1);
}

TEST_F(AssetsTest, ProgressAndLogStaySmall) {
  // 200 bytes at 5 milliseconds each take one second. Reports at least 0.02 seconds apart make at
  // most 55 calls in 1.1 seconds, instead of one for each byte.
  peer_.Answers("/long", {.body = std::string(200, 'n'), .byteEvery = 0.005});
  int calls = 0;
  float last = 0;
  Resources2::Load_Web<std::string>(peer_.Url("/long")).Set_OnProgress([&](float progress) {
    EXPECT_GE(progress, last);
    last = progress;
    ++calls;
  });
  app_->run(1.1);
  EXPECT_EQ(last, 1);
  EXPECT_LE(calls, 1.1 / 0.02);
  for (int i = 0; i < 210; ++i) Resources2::Load_Resources<std::string>("notes/" + std::to_string(i));
  EXPECT_EQ(Resources2::Api()->logs().size(), 200u);
}

TEST_F(AssetsTest, AMethodIsHeldOnceAndGoesWithItsOwner) {
  struct Reader : Component {
    std::string read;
    void Read(std::string text) { read += text; }
  };
  const Ref<Reader> reader = SceneObject::Make("Reader").Add<Reader>(),
                    gone = SceneObject::Make("Gone").Add<Reader>();
  const auto request = Resources2::Load_Resources<std::string>("notes/hall");
  // Read appends, so holding the same method twice would give the text twice.
  request.Set_OnComplete(reader.Get(), &Reader::Read).Set_OnComplete(reader.Get(), &Reader::Read);
  request.Set_OnComplete(gone.Get(), &Reader::Read);
  Destroy(gone->object());
  Run();
  EXPECT_EQ(reader->read, "built in");
}

TEST_F(AssetsTest, AGroupIsDoneWhenAllOfItIs) {
  peer_.Answers("/one", {.body = "1", .delay = 0.3});
  std::string told;
  for (const char* second : {"notes/hall", "notes/none"}) {
    // Requests begun between BeginGroup and EndGroup belong to the group. In the second round one
    // of the two fails, so the group reports an error and not its results.
    const auto group = R2_Group::BeginGroup("hall");
    Resources2::Load_Web<std::string>(peer_.Url("/one"));
    Resources2::Load_Resources<std::string>(second);
    R2_Group::EndGroup("hall");
    group->onComplete.Add([&](const R2_Group::Results& all) { told += std::to_string(all.size()) + " "; });
    group->onError.Add([&](const std::string&) { told += "failed"; });
    Run();
  }
  EXPECT_EQ(told, "2 failed");
}

// ---- Pictures on a screen

class WebPicturesTest : public AssetsTest {
 protected:
  WebPicturesTest() {
    peer_.Answers([this](const HttpPeer::Asked&) {
      return HttpPeer::Answer{.body = isOnline_ ? WhitePng() : "", .delay = 0.1};
    });
  }
  // A screen with 30 pictures.
  SceneObject& Open() {
    SceneObject& screen = SceneObject::Make("Screen");
    pictures_.clear();
    const Ref<Sprite> placeholder = Sprite::Make(Texture::Make(1, 1, "\x88\x88\x88\xff"));
    for (int i = 0; i < 30; ++i) {
      Ref<LoadWebImage> picture = SceneObject::Make("Picture", &screen).Add<LoadWebImage>();
      picture->defaultSprite = placeholder;
      picture->ForceUpdateImgUrl(peer_.Url("/" + std::to_string(i) + ".png"), [this] { ++answered_; });
      pictures_.push_back(picture);
    }
    return screen;
  }
  int Shown() const {
    return int(std::count_if(pictures_.begin(), pictures_.end(), [](const Ref<LoadWebImage>& picture) {
      return picture && picture->sprite && picture->sprite != picture->defaultSprite;
    }));
  }

  std::vector<Ref<LoadWebImage>> pictures_;
  int answered_ = 0;
  bool isOnline_ = true;
};

TEST_F(WebPicturesTest, AFewLoadAtOnceAndTheNextRunHasThemAll) {
  Open();
  EXPECT_EQ(Shown(), 0);
  size_t before = 0;
  // An answer takes 0.1 seconds and a round 0.15, so five downloads at a time make six rounds for
  // 30 pictures.
  for (int round = 0; round < 6; ++round) {
    app_->run(0.05);
    EXPECT_LE(peer_.asked().size() - before, 5u);
    before = peer_.asked().size();
    app_->run(0.1);
  }
  app_->run(1);
  EXPECT_EQ(Shown(), 30);
  EXPECT_EQ(answered_, 30);
  const size_t asked = peer_.asked().size();
  EXPECT_EQ(asked, 30u);

  isOnline_ = false;
  app_->restart();
  Open();
  app_->run(1);
  EXPECT_EQ(Shown(), 30);
  EXPECT_EQ(peer_.asked().size(), asked);
}

TEST_F(AssetsTest, WhatLiesOnTheDeviceWaitsForNoServer) {
  // Five of the six downloads hold their places for a minute and the sixth is not even asked for.
  // A shipped file needs no such place and arrives within half a second.
  for (int i = 0; i < 6; ++i) {
    const std::string path = "/" + std::to_string(i) + ".png";
    peer_.Answers(path, {.delay = 60});
    Resources2::Load_WebCache<Texture>(peer_.Url(path));
  }
  Run();
  EXPECT_EQ(peer_.asked().size(), 5u);
  EXPECT_EQ(Get(Resources2::Load_WebCache<std::string>("jar:notes/hall.txt")), "built in");
}

TEST_F(WebPicturesTest, OneThatFailedIsTriedAgainWhenItIsSeenAgain) {
  isOnline_ = false;
  SceneObject& screen = Open();
  app_->run(2);
  EXPECT_EQ(Shown(), 0);
  isOnline_ = true;
  screen.SetActive(false);
  screen.SetActive(true);
  app_->run(2);
  EXPECT_EQ(Shown(), 30);
}

TEST_F(WebPicturesTest, LeavingHalfWayOrFreeingTheCachesHarmsNothing) {
  SceneObject& first = Open();
  app_->run(0.15);
  ImageFactory::ClearTextureData();
  Destroy(first);
  Open();
  app_->run(0.15);
  ImageFactory::ClearTextureData();
  app_->run(2);
  EXPECT_EQ(Shown(), 30);
  ImageFactory::ClearTextureData();
  EXPECT_TRUE(pictures_[0]->sprite->texture) << "what is shown stays";
  EXPECT_TRUE(app_->problems().empty());
}

TEST_F(WebPicturesTest, ALatePictureLeavesItsPlaceAlone) {
  const Ref<LoadWebImage> picture = SceneObject::Make("Picture").Add<LoadWebImage>();
  int called = 0;
  const auto count = [&] { ++called; };
  picture->UpdateImageURL(peer_.Url("/old.png"), count);
  app_->run(0.05);
  // The old address is asked for but not answered when the new one takes over. Its picture still
  // goes into the cache and its callback still runs, but the sprite stays that of the new one.
  picture->UpdateImageURL(peer_.Url("/new.png"), count);
  app_->run(1);
  EXPECT_EQ(called, 2);
  EXPECT_EQ(picture->sprite, ImageFactory::GetWithoutCheck(peer_.Url("/new.png")));
  EXPECT_TRUE(ImageFactory::Contains(peer_.Url("/old.png")));
  // Nothing steps the app here, so both calls have to report at once: the first from the cache,
  // the second without an address and with the sprite left in place.
  picture->UpdateImageURL(peer_.Url("/new.png"), count);
  picture->UpdateImageURL("", count);
  EXPECT_EQ(called, 4);
  EXPECT_TRUE(picture->sprite);
  std::optional<bool> came;
  LoadWebImage::PreloadImage(" ", [&](bool is) { came = is; });
  EXPECT_EQ(came, false);
}

TEST_F(WebPicturesTest, TheCacheIsClearedAtTheEndOfAGameWhenItIsLarge) {
  device().memoryMegabytes = 4096;
  Texture& texture = Texture::Make(1, 1, "abcd");
  for (int i = 0; i < 645; ++i) ImageFactory::TryGetSprite(std::to_string(i), texture);
  ImageFactory::AddToLoadingQrd("song");
  // The loading marks go with this flush, while 645 pictures may stay; one more and the next flush
  // clears them.
  ImageFactory::FlushMemory();
  EXPECT_FALSE(ImageFactory::IsLoadingQrdCover("song"));
  EXPECT_TRUE(ImageFactory::Contains("7"));
  ImageFactory::TryGetSprite("one more", texture);
  ImageFactory::FlushMemory();
  EXPECT_FALSE(ImageFactory::Contains("7"));
}

TEST_F(WebPicturesTest, TheCacheKeepsWhatWasSeenLast) {
  ImageFactory::Instance()->limitFlush = 10;
  Texture& texture = Texture::Make(1, 1, "abcd");
  const Ref<Sprite> shown = ImageFactory::TryGetSprite("shown", texture);
  for (int i = 0; i < 30; ++i) {
    ImageFactory::TryGetSprite(std::to_string(i), texture);
    ImageFactory::TryGetSprite("0", texture);
    EXPECT_LE(ImageFactory::Count(), 10);
  }
  // Ten places: one for shown, which the test still holds, one for 0, which is asked for in each
  // round, and eight for the newest, 22 to 29. So 23 is still there and 12 is long gone.
  for (const char* kept : {"shown", "0", "29", "23"}) EXPECT_TRUE(ImageFactory::Contains(kept)) << kept;
  EXPECT_FALSE(ImageFactory::Contains("12"));
  EXPECT_TRUE(shown->texture);
}

TEST_F(AssetsTest, AvatarsAndFlagsAreNeverMissing) {
  Ship("avatar/avatar_1.png", WhitePng());
  Ship("flag-pelko/unknown.png", WhitePng());
  const Ref<Orvane::ResourcesManager> pictures = Orvane::ResourcesManager::Instance();
  EXPECT_TRUE(pictures->GetAvatar("avatar_99"));
  EXPECT_EQ(pictures->GetLanguageFlag("Elvish"), pictures->GetCountryFlag(""));
}

// ---- Steps of loading

using namespace R2_Routines;

TEST_F(AssetsTest, FiveDownloadsOfAKindRunAtOnce) {
  peer_.Answers([](const HttpPeer::Asked& asked) {
    return HttpPeer::Answer{.body = "text", .stallAfter = asked.path == "/stalls" ? 1 : -1};
  });
  std::vector<std::string> told;
  const auto keep = [&](const std::string& text) { told.push_back(text); };
  R2_Begin<R2_WWW<std::string>>(peer_.Url("/stalls"), 3.0f)->SetOnError(keep);
  for (int i = 0; i < 6; ++i) R2_Begin<R2_WWW<std::string>>(peer_.Url("/fine"))->SetOnComplete(keep);
  // Seven loads were begun and two wait. The stalled one blocks one of the five places until its 3
  // seconds are over, while the six others go through the remaining four.
  EXPECT_EQ(R2_WWW<std::string>::Loader_N(), 5);
  app_->step();
  EXPECT_EQ(peer_.asked().size(), 5u);
  app_->run(1);
  EXPECT_EQ(told.size(), 6u);
  app_->run(2.1);
  EXPECT_EQ(told.back(), "Timeout loading \n" + peer_.Url("/stalls"));
  EXPECT_EQ(R2_WWW<std::string>::Loader_N(), 0);
}

TEST_F(AssetsTest, LargeFilesAreReadInPieces) {
  const std::string path = app_->dataFolder() + "/large";
  WriteFile(path, std::string(5 << 20, 'n'));
  std::vector<float> progress;
  size_t size = 0;
  const auto file = R2_Begin<R2_ReadAllBytesAsync>(path);
  file->SetOnProgress([&](float share) { progress.push_back(share); });
  file->SetOnComplete([&](const std::string& bytes) { size = bytes.size(); });
  app_->step(3);
  // Pieces of 2 MiB, one a step: 2, 4 and 5 of 5 MiB give 0.4, 0.8 and 1. Completion is told a
  // step after the last piece.
  EXPECT_THAT(progress, ElementsAre(FloatNear(0.4f, 1e-6f), FloatNear(0.8f, 1e-6f), 1));
  EXPECT_FALSE(file->IsDone());
  app_->step();
  EXPECT_EQ(size, 5u << 20);
  file->EndRoutine();
  EXPECT_EQ(app_->logged("Routine has been ended!"), 1);

  int waits = 0;
  // A wait of 0 has fired after the first step, a wait of 2 after the second and not before.
  R2_Begin<R2_WaitNFrame>([&] { ++waits; }, 0);
  R2_Begin<R2_WaitNFrame>([&] { ++waits; }, 2);
  app_->step();
  EXPECT_EQ(waits, 1);
  app_->step();
  EXPECT_EQ(waits, 2);
}

}  // namespace
