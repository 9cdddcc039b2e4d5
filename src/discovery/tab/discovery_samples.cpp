/*
 * Sets up the discovery tab so that it can be looked at alone, with tables from resources and a
 * made-up player. A Show method sets its flags or a follow-up action and calls Play, which loads
 * everything through LoadForSample and then works in the callback. There the played songs, long
 * names and shard data are put in place before the tab is switched on, because switching it on
 * starts the building of its rows. The follow-up action runs last, on the active tab.
 */
#include "discovery/tab/discovery_samples.h"

#include "base/bus/async.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/tab/discovery_scrollview.h"
#include "discovery/tab/genre_controller.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"

void LoadForSample(Component& screen, std::function<void()> then) {
  struct Samples {
    // Numbers the calls within a run. After three calls their numbers are 1, 2 and 3, and when the
    // loads end just the third still equals the counter, so the other callbacks do nothing.
    int asked = 0;
  };
  // Of several samples the last one is meant.
  then = [then = std::move(then), own = ++PerRun<Samples>().asked] {
    if (own == PerRun<Samples>().asked) then();
  };
  MessageBus::Instance()->Initialize();
  if (const auto texts = LoadResource<TextAsset>("localization");
      texts && !Localization::localizationHasBeenSet())
    Localization::Load(texts->text);
  // Put into the configuration even if the resource is missing, so later code finds an empty table
  // instead of none.
  const auto artists = std::make_shared<ConfigArtistDiscovery>();
  if (const auto text = LoadResource<TextAsset>("GameCachedData/Discovery_mapping_artist"))
    artists->AppendConfigFromData(text->text);
  ConfigManager::Instance()->configArtistDiscovery = artists;
  if (const auto text = LoadResource<TextAsset>("firebaseconfig"))
    ReadJsonText(text->text, *ConfigManager::Instance()->configsFrb);
  GenreController::LoadGenreData();
  using Orvane::SongManager::SongManager;
  // Albums are asked for from the callback of the song list, so songs are there first. The result
  // of the album load is ignored: `then` follows 0.2 seconds later either way.
  SongManager::LoadMainSongList(
      [screen = Ref<Component>(screen), then = std::move(then)] {
        // The news of both lists comes first.
        SongManager::LoadAlbum([then](bool) { gc::Async::Call(then, 0.2f); }, screen.Get());
      },
      &screen);
}

void PlayAsChildForSample() {
  if (const auto text = LoadResource<TextAsset>("focusabtest"))
    ReadJsonText(text->text, AbtestController::Instance()->listAllAbtestModel);
  // Must be set before the tab builds its rows, which choose their layout by the mode; ShowKids
  // therefore calls this before Play.
  preferences().SetInt(PreferenceKey::kIsKidMode, 1);
  Profile().kidProfileName = "Maximilian X";
}

void PlayWithShardsForSample() {
  // The entries of listData are JSON texts inside JSON, which is why their quotes keep a backslash
  // even in a raw string.
  constexpr const char* kTest = R"([{"abName": "AB_NEXT_EVOLUTION_SONGSHARD_REVAMP",
                                     "listData": ["{\"isUsingSongShard\": true, \"unlockShard\": 10}"]}])";
  ReadJsonText(kTest, AbtestController::Instance()->listAllAbtestModel);
  const auto config = ConfigManager::Instance();
  const auto songs = std::make_shared<ConfigSongData>();
  // Copies the list of pointers, so the shard table and the main table share the same song
  // objects.
  songs->records = config->configSongData()->records;
  config->SetConfigSongShard(songs);
  PlayerDataModel& player = Profile();
  player.SyncLocalData().CurrentSongShard = 3;
  // Takes the second record, so the song table needs at least two.
  player.song_buy.Set(songs->records[1]->IdToString(), 1);
}

// What the discovery tab is drawn with when it is looked at alone.
class DiscoverySamples : public Component {
 public:
  void ShowSample() { Play(5); }
  void ShowSampleEmpty() { Play(0); }  // a player who has played nothing yet
  void ShowSampleLong() {
    // Set before Play, because the load callback reads the flag later. The same goes for
    // hasShards_.
    isLong_ = true;
    Play(8);
  }
  void ShowKids() {
    PlayAsChildForSample();
    Play(5);
  }
  void ShowShards() {
    hasShards_ = true;
    Play(5);
  }
  void ShowAlbum() {
    // A second path element names one album; without it, as in ShowAlbums, the grid opens.
    After([this] { Tab().Navigate({.paths = {"ALBUM", "5"}}); });
  }
  void ShowAlbums() {
    After([this] { Tab().Navigate({.paths = {"ALBUM"}}); });
  }
  void ShowArtists() {
    After([this] { Tab().Navigate({.paths = {"ARTIST"}}); });
  }
  void ShowGenres() {
    After([this] { Tab().Navigate({.paths = {"GENRE"}}); });
  }
  // With a setting "contentUrl" also how it ends while more songs are on their way, or can't be had.
  void ShowGenre() {
    After([this] { Tab().ShowGenre("Ragtime", "Ragtime", 0, Tab().genreModel); });
  }
  void ShowArtist() {
    After([this] {
      const auto& artists = ConfigManager::Instance()->configArtistDiscovery->records;
      Tab().ShowArtist(artists.front(), 1, Tab().artistModel, true);
    });
  }

 private:
  // Has to find the tab while it may still be switched off, since Play uses this to switch it on.
  LayoutDiscovery& Tab() { return *object().GetInChildren<LayoutDiscovery>(true); }
  void After(std::function<void()> then) {
    // Kept until the load is over; Play runs it as its last step.
    then_ = std::move(then);
    Play(5);
  }
  void Play(size_t count) {
    LoadForSample(*this, [this, count] {
      const auto table = ConfigManager::Instance()->configSongData();
      const auto player = PlayerDataService::Instance();
      // Bounded by the table, so an empty one skips the body and the modulo by its size.
      for (size_t i = 0; i < std::min(count, table->records.size()); ++i) {
        // Takes every second song and wraps around: 5 plays from 8 songs use 0, 2, 4, 6 and 0
        // again, so one song is played twice.
        const auto& song = table->records[i * 2 % table->records.size()];
        player->AddSongPlayed(song->id, song->qrdID);
        // The value from i % 3 + 1 runs 1, 2, 3, 1, 2, which gives the cards different results to
        // show.
        Profile().SetSongData(
            song->IdToString(),
            std::make_shared<PlayerSongModel>(song->id, 0, int(i % 3) + 1, 100, 100, false, song->qrdID));
      }
      if (isLong_) {
        for (const auto& song : table->records)
          song->songName += " with a dozen variations, arranged for four hands";
      }
      // Comes after loading because it copies from the main song table, and before activation
      // because the shard row is made only when it has songs.
      if (hasShards_) PlayWithShardsForSample();
      player->BuildCacheCategoryPosition();
      Tab().object().SetActive(true);
      if (then_) then_();
    });
  }

  std::function<void()> then_;
  bool isLong_ = false, hasShards_ = false;
};

DESCRIBE(DiscoverySamples) {
  method("ShowSample", &DiscoverySamples::ShowSample);
  method("ShowSampleEmpty", &DiscoverySamples::ShowSampleEmpty);
  method("ShowSampleLong", &DiscoverySamples::ShowSampleLong);
  method("ShowKids", &DiscoverySamples::ShowKids);
  method("ShowShards", &DiscoverySamples::ShowShards);
  method("ShowAlbum", &DiscoverySamples::ShowAlbum);
  method("ShowAlbums", &DiscoverySamples::ShowAlbums);
  method("ShowArtists", &DiscoverySamples::ShowArtists);
  method("ShowGenres", &DiscoverySamples::ShowGenres);
  method("ShowGenre", &DiscoverySamples::ShowGenre);
  method("ShowArtist", &DiscoverySamples::ShowArtist);
}
