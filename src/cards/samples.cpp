/*
 * Builds made-up songs and albums for screens to show without a real catalogue. Both functions
 * walk a fixed table and make new objects on each call, so a caller may change what it gets
 * without touching another's. Albums fills each album with its own set from Songs, so the same
 * song ids occur in all of them.
 */
#include "cards/samples.h"

#include "catalogue/songs/config_song_data_item.h"
#include "catalogue/songs/config_song_pack.h"

namespace shop_samples {

std::vector<std::shared_ptr<ConfigSongDataItem>> Songs() {
  struct Sample {
    const char *name, *singer, *cover, *badge;
    int diamonds, coins;
  };
  constexpr Sample kSamples[] = {
      {"Clair de lune", "Claude Debussy", "canon-in-d", "NEW", 20, 0},
      {"Hungarian Dance No. 5", "Johannes Brahms", "mountain-king", "HOT", 35, 0},
      {"Habanera", "Georges Bizet", "the-entertainer", "Hard", 0, 1500},
      {"Khúc dạo đầu cho một đêm mưa không ngủ bên sông", "Người chơi đàn dưới hiên nhà cũ", "winter", "NEW",
       120, 0},
      {"長い冬の夜に灯りを数えながら歩く人のための練習曲", "名前のとても長い作曲家", "lanterns", "", 9999, 0},
      {"Variations on a theme that nobody remembers, arranged for four hands and a clock",
       "A society of friends", "fur-elise", "HOT", 0, 125000},
  };
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  for (const Sample& sample : kSamples) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    // The size before the push gives the number: the first song is 9001, the sixth 9006. Albums
    // count from 9001 too, so an id alone doesn't tell a song from an album.
    song->id = 9001 + int(songs.size());
    song->songName = sample.name;
    song->singerName = sample.singer;
    song->coverUrl = std::string("jar:covers/") + sample.cover + ".png";
    song->urlPreview = "jar:songs/ode-to-joy.ogg";
    song->typeSong = sample.badge;
    song->priceRuby = sample.diamonds;
    song->priceCoin = sample.coins;
    song->Category = 1;
    // A locked song card turns to its price for this code only, so with another one the prices
    // below wouldn't be seen there.
    song->levelUnlock = unlock_code::kEventDrop;
    // The coin price decides the type: Habanera with 1500 coins becomes COIN, Clair de lune with 0
    // coins and 20 diamonds RUBY. A row with both prices would count as COIN.
    song->SetTypes_S(sample.coins ? SongTypes::COIN : SongTypes::RUBY);
    songs.push_back(song);
  }
  return songs;
}

std::vector<std::shared_ptr<ConfigSongPackItem>> Albums() {
  struct Sample {
    const char *name, *by, *cover;
    int diamonds;
  };
  constexpr Sample kSamples[] = {
      {"Stormy Weather", "wind and strings", "stormy-weather", 60},
      {"Những bản nhạc dành cho những đêm dài nhất trong năm", "những người bạn cũ", "quiet-evening", 250},
      {"眠れない夜のための静かな小品集と、朝のための一曲", "遠くの灯台守", "house-music", 9999},
  };
  std::vector<std::shared_ptr<ConfigSongPackItem>> albums;
  for (const Sample& sample : kSamples) {
    const auto album = std::make_shared<ConfigSongPackItem>();
    album->id = 9001 + int(albums.size());
    album->albumName = sample.name;
    album->description = sample.by;
    album->coverimage = album->trialimage = std::string("jar:covers/albums/") + sample.cover + ".png";
    album->str_typeP = "DIAMOND";
    album->priceDiamond = sample.diamonds;
    album->ChildSongItems = Songs();
    albums.push_back(album);
  }
  return albums;
}

}  // namespace shop_samples
