/*
 * Flings a recycling list of 300 song cards past its window and checks when covers are requested
 * and where they land. The peer answers after 0.3 seconds, so cards can be given other songs
 * between a request and its answer. The peer's count of requests shows whether scrolling alone
 * fetched anything, and the image cache says which sprite each shown row should hold.
 */
#include "cards/song_cover.h"

#include <gtest/gtest.h>

#include "../picture.h"
#include "cards/song_card_ugui.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/net/http_peer.h"
#include "engine/scene/scenes.h"

using Orvane::Cantrels::SongCardUGUI;

// 12,000 units a second, as fast as a finger flings it. Each third song has no picture.
TEST(SongCover, IsFetchedWhereAListStopsAndStaysWithItsSong) {
  constexpr int kSongs = 300, kRow = 144, kWindow = 800;
  TestApp app;
  MessageBus::Instance()->Initialize();
  HttpPeer server;
  server.Answers([](const HttpPeer::Asked&) { return HttpPeer::Answer{.body = WhitePng(), .delay = 0.3}; });
  std::vector<SongCover::Song> songs;
  for (int i = 0; i < kSongs; ++i) {
    songs.push_back(std::make_shared<ConfigSongDataItem>());
    if (i % 3) songs[size_t(i)]->coverUrl = server.Url("/" + std::to_string(i) + ".png");
  }

  SceneObject& window = SceneObject::Make("List", &SceneObject::Make("Canvas").Add<Canvas>().object());
  window.Add<UiRect>().sizeDelta = {600, kWindow};
  SceneObject& content = SceneObject::Make("Content", &window);
  content.Add<UiRect>().SetAnchor("stretch-top");
  ScrollView& view = window.Add<ScrollView>();
  view.content = content;
  RecyclingList& list = window.Add<RecyclingList>();
  list.estimatedSize = kRow;
  SceneObject& pattern = Instantiate(*LoadResource<Template>("kit/SongCard"), &window);
  pattern.SetActive(false);
  list.patterns = {pattern};
  list.Show(kSongs, [&](int index) {
    SceneObject& row = list.Take(pattern.name());
    row.Get<SongCardUGUI>()->SetModel(songs[size_t(index)]);
    return &row;
  });

  for (float y = 200; y < 200 * kRow; y += 200) {
    view.SetOffset({0, y});
    app.step();
  }
  EXPECT_EQ(server.asked().size(), 0u) << "flung past";
  app.run(0.2);
  const size_t asked = server.asked().size();
  // The last offset is 28,600, so with rows of 144 the window covers rows 198 to 204. Songs 198,
  // 201 and 204 have no link, which leaves four requests.
  EXPECT_GE(asked, 3u);
  EXPECT_LE(asked, 5u);
  view.SetOffset({0, 210 * kRow});  // the cards take other songs while the pictures are on their way
  app.run(2);
  int seen = 0;
  for (int i = list.FirstShown(); const SceneObject* const row = list.ShownItem(i); ++i, ++seen) {
    const std::string& link = songs[size_t(i)]->coverUrl;
    // A song without a link expects null, so a reused card has to drop the cover of its former
    // song.
    const Ref<Sprite> picture = link.empty() ? nullptr : ImageFactory::GetWithoutCheck(link);
    EXPECT_EQ(row->Get<SongCardUGUI>()->cover->sprite, picture) << i;
  }
  EXPECT_GE(seen, kWindow / kRow);
}
