/*
 * Checks that songs, pictures and assets are fetched over HTTP, kept on disk and served again
 * without the network. A test gives the local peer scripted answers, starts a download with
 * callbacks that write down what they hear, and then lets the app's time pass with run or step,
 * since transfers move on only with it. The peer's count of requests is what tells a fetch from a
 * kept copy. An address without an answer gives HTTP 404, on which the failing cases rely.
 */
#include <gmock/gmock.h>

#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/files/asset_downloader.h"
#include "catalogue/files/download_file_util.h"
#include "catalogue/files/downloader.h"
#include "catalogue/files/pre_download_song_manager.h"
#include "catalogue/files/resource_loader_manager.h"
#include "catalogue/files/song_files.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/shipped.h"
#include "engine/net/http_peer.h"
#include "engine/time/clock.h"
#include "picture.h"
#include "services/device.h"

using namespace engine;
using testing::ElementsAre, testing::Pair;

namespace {

class DownloadTest : public testing::Test {
 protected:
  TestApp app_;
  HttpPeer peer_;
  std::vector<std::pair<int, std::string>> errors_;
  std::optional<DownloadFileUtil::WWW> www_;
  int answers_ = 0;

  // Retries are gathered in errors_, while the final answer overwrites www_ and raises answers_. A
  // second Get therefore replaces the earlier result, and www_ is empty when the answer brings
  // nothing.
  void Get(DownloadFileUtil::Download download) {
    download.onDownloadError = [this](int attempt, const std::string& error) {
      errors_.emplace_back(attempt, error);
    };
    DownloadFileUtil::Instance()->OnDownloadFile(std::move(download), [this](auto www) {
      www_ = www;
      ++answers_;
    });
  }
};

TEST_F(DownloadTest, WhatStandsStillIsTriedAgainAndGivenUp) {
  peer_.Answers("/stalls", {.body = "notes", .stallAfter = 0});
  Get({.url = peer_.Url("/stalls"), .secondTimeout = 5, .maxRetry = 2});
  // The sum counts fifty waits of 0.1 s, each with a frame of 1/60 s on top, so a timeout of 5
  // takes about 5.83 s of the app's time.
  const double attempt = 50 * (0.1 + 1 / 60.0);
  app_.run(attempt - 0.1);
  EXPECT_EQ(peer_.asked().size(), 1u);
  // This goes from 5.73 s to 6.23 s, over the end of the first attempt, so the second request must
  // be out.
  app_.run(0.5);
  EXPECT_EQ(peer_.asked().size(), 2u);
  EXPECT_THAT(errors_, ElementsAre(Pair(0, "timeout")));
  app_.run(2 * attempt);
  // Three requests are the first one and maxRetry = 2 more. Only the first timeout came through
  // onDownloadError; the end is told by the single answer, which is empty.
  EXPECT_EQ(peer_.asked().size(), 3u);
  EXPECT_EQ(errors_.size(), 1u);
  EXPECT_EQ(answers_, 1);
  EXPECT_FALSE(www_);
}

TEST_F(DownloadTest, WhatCrawlsArrivesAndIsKept) {
  // Five bytes at 0.9 s each need 4.5 s: nothing is there after 4 s and all of it after 5. The
  // negative timeout below must not cut the transfer short.
  peer_.Answers("/late", {.body = "notes", .byteEvery = 0.9});
  Get({.url = peer_.Url("/late"), .secondTimeout = -3});
  app_.run(4);
  EXPECT_FALSE(www_);
  app_.run(1);
  ASSERT_TRUE(www_);
  EXPECT_EQ(www_->bytes(), "notes");
  // No time runs after this call, so its answer can only come from what is kept, and the peer's
  // count stays at one.
  Get({.url = peer_.Url("/late")});
  EXPECT_EQ(answers_, 2);
  EXPECT_EQ(peer_.asked().size(), 1u);

  Get({.url = peer_.Url("/none")});
  app_.run(0.5);
  // A failed status still hands over an object with its error set. The loader must not keep it, or
  // a later request would be served the failure.
  EXPECT_EQ(www_->error(), "HTTP 404");
  EXPECT_FALSE(ResourceLoaderManager::Instance()->GetWWW(peer_.Url("/none")));
  // The empty address is answered at once with nothing, which clears the 404 that www_ still held.
  Get({.url = ""});
  EXPECT_FALSE(www_);
  EXPECT_TRUE(errors_.empty());
}

TEST_F(DownloadTest, OneDownloadOfAPictureAnswersAllWhoAsk) {
  peer_.Answers("/wide.png", {.body = WhitePng(30, 20)});
  ResourceLoaderManager& pictures = *ResourceLoaderManager::Instance();
  std::vector<Ref<Sprite>> sprites;
  const auto keep = [&](Ref<Sprite> sprite) { sprites.push_back(sprite); };
  // Both requests are made before any time passes, so the second has to join the transfer of the
  // first and get the very same sprite.
  pictures.DownloadSprite(peer_.Url("/wide.png"), keep);
  pictures.DownloadSprite(peer_.Url("/wide.png"), keep);
  app_.run(0.5);
  ASSERT_EQ(sprites.size(), 2u);
  EXPECT_EQ(sprites[0], sprites[1]);
  // The sprite shows the square in the middle: of 30 by 20 pixels it takes 20 by 20, starting at
  // (30 - 20) / 2 = 5.
  EXPECT_EQ(sprites[0]->rect, (Rect{5, 0, 20, 20}));
  EXPECT_EQ(peer_.asked().size(), 1u);

  // Both who ask are told of the failure with null. The second round shows that a failed download
  // leaves nothing behind that would keep later callers waiting.
  for (int round = 0; round < 2; ++round) {
    sprites.clear();
    pictures.DownloadSprite(peer_.Url("/none.png"), keep);
    pictures.DownloadSprite(peer_.Url("/none.png"), keep);
    app_.run(0.5);
    EXPECT_THAT(sprites, ElementsAre(nullptr, nullptr)) << "also when it is asked for again";
  }
  pictures.FreeMemory();
  app_.step();
}

TEST_F(DownloadTest, PicturesOnDiskNeedNoNetwork) {
  peer_.Answers("/a/pic", {.body = WhitePng(3, 2)});
  // The first round fetches the picture and writes it to disk. The restart drops what is in
  // memory, so the second round has only the disk to read from.
  for (int round = 0; round < 2; ++round) {
    Ref<Sprite> sprite;
    ResourceLoaderManager::Instance()->DownloadSpriteDefault(
        peer_.Url("/a/pic"), [&](Ref<Sprite> got) { sprite = got; }, true);
    app_.run(0.5);
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->rect.width, 3);
    app_.restart();
  }
  EXPECT_EQ(peer_.asked().size(), 1u);
}

TEST_F(DownloadTest, AVersionIsFetchedOnce) {
  peer_.Answers("/a/b.bin", {.body = "one"});
  const std::string url = peer_.Url("/a/b.bin");
  std::string told;
  const auto get = [&](int version) {
    // Both outcomes are added to the same string, so it records their order too. The last argument
    // is the limit in seconds that ends the stalled transfer further down.
    AssetDownloader::Instance()->DownloadAndCacheAsset(
        url, version, {}, [&](const std::string& error) { told += error + " "; },
        [&](AssetDownloader::WWW www) { told += www.bytes() + " "; }, 15);
    app_.run(0.1);
  };
  get(1);
  app_.restart();
  get(1);
  EXPECT_EQ(peer_.asked().size(), 1u);
  // Asking for version 2 gives up the kept version 1 even though the fetch fails: the next get(1)
  // brings "two" from the peer, not "one" from the disk.
  peer_.Answers("/a/b.bin", {.status = 500});
  get(2);
  peer_.Answers("/a/b.bin", {.body = "two"});
  get(1);
  EXPECT_EQ(told, "one one HTTP 500 two ");
  peer_.Answers("/a/b.bin", {.body = "two", .stallAfter = 1});
  // Without the removal the kept "two" would be served and the stalled answer would not be asked
  // for at all.
  AssetDownloader::Instance()->RemoveAsset(url);
  get(1);
  app_.run(15);
  EXPECT_EQ(told, "one one HTTP 500 two Request timed out ");
  // The name keeps its slash, and an empty address adds nothing to it.
  EXPECT_EQ(AssetDownloader::ExtractFileNameFromURL("https://a/b.png") +
                AssetDownloader::ExtractFileNameFromURL(""),
            "/b.png");
}

TEST_F(DownloadTest, AFileIsFetchedIntoItsPlace) {
  Orvane::Downloader& downloader = SceneObject::Make("Downloader").Add<Orvane::Downloader>();
  peer_.Answers("/file", {.body = "bytes", .delay = 1});
  std::string told;
  const auto keep = [&](const std::string& text) { told += text + " "; };
  const std::string url = peer_.Url("/file");
  downloader.DownloadFile(url, "kept", keep, keep);
  app_.run(0.1);
  EXPECT_TRUE(downloader.IsDownloading(url));
  // The answer takes a second, so the cancel comes while the transfer is under way.
  downloader.CancelDownload(url);
  app_.run(0.1);
  downloader.DownloadFile(url, "kept", keep);
  app_.run(1.5);
  downloader.DownloadFile(url, "kept", keep);
  // The pattern begins with a space, so something was told before the two results: the cancelled
  // download reported too. The last call is answered at once from the file in its place, which
  // leaves two requests, the cancelled one and the complete one.
  EXPECT_THAT(told, testing::EndsWith(" bytes bytes "));
  EXPECT_EQ(peer_.asked().size(), 2u);
}

// Writes down the states in the order they are sent. It may be subscribed only to messages whose
// data is a PreDownloadSongManager::News, since the cast is not checked.
class Listener : public Component {
 public:
  std::vector<PreDownloadState> states;
  void OnMessage(Message& message) {
    states.push_back(message.data.As<PreDownloadSongManager::News>()->state);
  }
};

class FetchAheadTest : public Shipped {
 protected:
  // A game that ships with the notes of one song.
  FetchAheadTest() {
    // The name begins with the version, so the tests find this file as version 2 of "elise".
    Ship("local_song/2_elise.mid.txt", "notes");
    app_ = &Start();
    MessageBus::Instance()->Initialize();
    listener_ = SceneObject::Make("Listener").Add<Listener>();
    MessageBus::Subscribe(MessageBusType::DonePredownloadSong, listener_.Get(), &Listener::OnMessage);
    // A notice is written as title/text and a space, so a test can compare both their content and
    // their number.
    AskedByCatalogue().showNotice.Anew() = [this](auto title, auto text) {
      notices_ += std::string(title) + "/" + std::string(text) + " ";
    };
    song_.id = 12;
    song_.urlAudioFile = peer_.Url("/ode.ogg");
    song_.urlNoteData = peer_.Url("/ode.mid");
  }
  std::vector<PreDownloadState> Fetch() {
    // Clearing first makes the result hold only the states of this fetch. An empty result means
    // that nothing was started.
    listener_->states.clear();
    Manager().DownloadSong(song_);
    app_->run(0.5);
    return listener_->states;
  }
  PreDownloadSongManager& Manager() { return *PreDownloadSongManager::Instance(); }

  TestApp* app_;
  HttpPeer peer_;
  Ref<Listener> listener_;
  ConfigSongDataItem song_;
  std::string notices_;
};

TEST_F(FetchAheadTest, ASongIsThereForTheJourney) {
  peer_.Answers("/ode.ogg", {.body = "sound"});
  peer_.Answers("/ode.mid", {.body = "notes"});
  SetReachability(Reachability::None);
  EXPECT_THAT(Fetch(), ElementsAre());
  EXPECT_EQ(notices_, "325/140 ");
  EXPECT_EQ(Manager().CheckSongState(song_), PreDownloadState::EMPTY);

  SetReachability(Reachability::Carrier);
  EXPECT_THAT(Fetch(), ElementsAre(PreDownloadState::DOWNLOADING, PreDownloadState::DONE));
  EXPECT_THAT(Fetch(), ElementsAre());
  SetReachability(Reachability::None);
  std::string url = song_.urlAudioFile;
  EXPECT_TRUE(FindSongFile("cached_songs", song_.GetAudioFileName(), 0, url));
  EXPECT_EQ(ReadFile(url.substr(7)), "sound");
  EXPECT_EQ(FileUtilities::LoadFile(song_.GetNoteDataName()), "notes");
}

TEST_F(FetchAheadTest, WhatShipsWithTheGameIsNotFetched) {
  song_.urlNoteData = "jar:songs/elise.mid";
  song_.versionNoteData = 2;
  // Asking for the state is enough to have the shipped notes copied into the data folder. The
  // copy's name is made of version 2, song id 12 and the file name. The sound is still missing,
  // hence the state for notes alone.
  EXPECT_EQ(Manager().CheckSongState(song_), PreDownloadState::DOWNLOADED_MIDI);
  app_->run(0.1);
  EXPECT_EQ(FileUtilities::LoadFile("2_12_elise.mid"), "notes");
  peer_.Answers("/ode.ogg", {.body = "sound"});
  Fetch();
  EXPECT_EQ(Manager().CheckSongState(song_), PreDownloadState::DONE);
  // The one request was for the sound.
  EXPECT_EQ(peer_.asked().size(), 1u);
}

// A table from afar may name a newer version of a song that ships.
TEST_F(FetchAheadTest, AShippedSongServesItsOwnVersionOnly) {
  Ship("songs/lake.ogg", "sound");
  Ship("songs/lake.mid", "notes");
  Ship("song_versions.json", R"({"lake.ogg": 7, "lake.mid": 8})");
  // The shipped sound is version 7, so 0, 6 and 8 must all fail and leave url as it was. 8 is the
  // version of the notes, which shows that the number is looked up for the file that url names.
  for (const int asked : {0, 6, 8}) {
    std::string url = "http://far/lake.ogg";
    EXPECT_FALSE(FindSongFile("cached_songs", "lake", asked, url)) << asked;
    EXPECT_EQ(url, "http://far/lake.ogg");
  }
  std::string url = "http://far/lake.ogg";
  ASSERT_TRUE(FindSongFile("cached_songs", "lake", 7, url));
  EXPECT_EQ(ReadFile(url.substr(7)), "sound");
  // Dropping removes downloaded copies; a shipped file has to survive it.
  DropSongFile(url.substr(7));
  EXPECT_EQ(ReadFile(url.substr(7)), "sound") << "nobody brings back a file of the game";
}

TEST_F(FetchAheadTest, AShippedSongPlaysWithoutItsCopy) {
  FileUtilities::SaveFile("", "elise/file");  // a folder in the place of the copy
  for (int play = 1; play <= 2; ++play) {
    std::string url = "http://far/elise.mid";
    ASSERT_TRUE(TakeSongFile("local_song", "elise", 2, url));
    EXPECT_EQ(ReadFile(url.substr(7)), "notes");
    app_->run(0.1);
    // The copy is tried again at each play, and each failure is logged once: one line after the
    // first play, two after the second.
    EXPECT_EQ(app_->logged("copy to local failed"), play);
  }
}

TEST_F(FetchAheadTest, AFailureIsToldOnceAndCanBeTriedAgain) {
  // Neither address has an answer, yet the two failures end in one EMPTY and one notice.
  EXPECT_THAT(Fetch(), ElementsAre(PreDownloadState::DOWNLOADING, PreDownloadState::EMPTY));
  EXPECT_EQ(notices_, "325/145 ");
  // 2 << 20 is 2,097,152 bytes. The sound alone fills two megabytes and the notes come on top, so
  // 2 free are too few and 3 are enough.
  peer_.Answers("/ode.ogg", {.body = std::string(2 << 20, 's')});
  peer_.Answers("/ode.mid", {.body = "notes"});
  ConfigManager::Instance()->configs->IS_CHECK_HARDDISK = true;
  int full = 0;
  AskedByCatalogue().showStorageFull.Anew() = [&] { ++full; };
  device().freeMegabytes = [] { return 2; };
  EXPECT_THAT(Fetch(), ElementsAre(PreDownloadState::DOWNLOADING, PreDownloadState::EMPTY));
  EXPECT_EQ(full, 1);
  device().freeMegabytes = [] { return 3; };
  EXPECT_THAT(Fetch(), ElementsAre(PreDownloadState::DOWNLOADING, PreDownloadState::DONE));
  // The full storage was told through showStorageFull alone, so the notices are still those of the
  // first failure.
  EXPECT_EQ(notices_, "325/145 ");
}

}  // namespace
