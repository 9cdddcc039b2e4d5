#include "engine/app/test_app.h"
#include "playerdata/profile_songs.h"

using namespace Orvane::Playlist;

namespace {

// As the manager does it: every change tells all playlists and the one concerned.
struct Playlists : ProfilePlaylists {
  News changed, loaded, favoritesChanged;
  std::shared_ptr<Playlist> favorites = std::make_shared<Playlist>();
  std::vector<std::shared_ptr<Playlist>> all = {favorites};

  Playlists() { favorites->isFavorite = true; }
  News& PlaylistChanged() override { return changed; }
  News& Loaded() override { return loaded; }
  News& FavoritesChanged() override { return favoritesChanged; }
  void Reload(bool) override {}
  void SetFavorites(std::vector<std::string> songs, bool setNoNotify) override {
    favorites->songIds = std::move(songs);
    if (!setNoNotify) favoritesChanged(PlaylistEventArgs{all, favorites});
    changed(PlaylistEventArgs{all, favorites, PlaylistEventArgs::EventType::FAVORITE_CHANGE});
  }
  void Add(std::string_view song) {
    favorites->AddSong(song);
    favoritesChanged(PlaylistEventArgs{all, favorites, PlaylistEventArgs::EventType::ADD_SONG});
  }
};

class PlaylistsTest : public testing::Test {
 protected:
  TestApp app;
  ProfileSongs songs;
  Playlists playlists;

  void Connect() {
    songs.Fill();
    AskedByProfile().playlists.Anew() = [this] { return &playlists; };
  }
};

using Ids = std::vector<std::string>;

}  // namespace

TEST_F(PlaylistsTest, FavouritesWithoutASongToday) {
  Profile().SetFavorite(songs[2], true, "card");
  // The catalogue ends at song 10, so this id has no content id and can't be shown in a playlist.
  // It has to outlive the exchange in both directions.
  Profile().favorite.Add("99999");
  Service().ForceSave(true);
  app.restart();
  playlists.favorites->songIds.clear();
  Connect();
  // The profile has to exist before the news goes out, or there is nobody to hear it.
  Profile();
  playlists.loaded(PlaylistEventArgs{playlists.all});
  EXPECT_EQ(playlists.favorites->songIds, Ids{"c2"});
  playlists.Add("c5");
  EXPECT_EQ(Profile().GetListIdSongFavourite(), (Ids{"2", "5", "99999"}));

  app.restart();
  Connect();
  EXPECT_TRUE(Profile().IsFavorite("99999"));
  Profile().SetFavorite(songs[2], false, "card");
  EXPECT_EQ(playlists.favorites->songIds, Ids{"c5"});
}

TEST_F(PlaylistsTest, KidsHaveFavouritesOfTheirOwn) {
  Connect();
  Profile().SetFavorite(songs[1], true, "card");
  SetKidMode(true);
  Profile().SetFavorite(songs[3], true, "card");
  playlists.loaded(PlaylistEventArgs{playlists.all});
  EXPECT_EQ(playlists.favorites->songIds, Ids{"c1"});
  // Rows count from 0, so rows[3] is song 4. "c1" can't be looked up from now on, yet song 1 must
  // stay a favourite.
  songs.rows = {songs.rows[3]};  // the kids' table
  playlists.Add("c4");
  // The playlists hold the normal favourites even in kid mode: "c4" joins those, and the kids' own
  // list keeps just song 3.
  EXPECT_EQ(Profile().favoriteKid.all(), Ids{"3"});
  EXPECT_EQ(Profile().favorite.all(), (Ids{"1", "4"}));
}

TEST_F(PlaylistsTest, KeepsThePlayersOwnLists) {
  Connect();
  Profile();
  const auto own = std::make_shared<Playlist>();
  own->name = "Rain";
  const auto shipped = std::make_shared<Playlist>();
  // A persistent list comes with the game, so news about it leaves nothing in the profile.
  shipped->IsPersistent = true;
  playlists.all = {playlists.favorites, own, shipped};
  playlists.changed(PlaylistEventArgs{playlists.all, shipped});
  EXPECT_TRUE(Profile().playlists.empty());
  playlists.changed(PlaylistEventArgs{playlists.all, own});
  app.restart();
  ASSERT_EQ(Profile().playlists.size(), 1u);
  EXPECT_EQ(Profile().playlists[0]->name, "Rain");
}
