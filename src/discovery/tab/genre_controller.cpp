/*
 * Decides which genres there are, in what order they stand and which songs belong to them. The
 * configuration comes from the remote settings or from a built-in resource and is kept in
 * GenresOfRun; the list of keys is read from it, and the sorted list is made from those keys.
 * ClearGenreData drops the configuration and the sorted list, so that the next question builds
 * them anew. A start step hands lambdas to the catalogue, the bridge and the lazy configuration,
 * which get their answers about genres through them.
 */
#include "discovery/tab/genre_controller.h"

#include <optional>

#include "bridge/bridge_questions.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/files/link_config.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/config_artist_discovery.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"
#include "game.h"

DESCRIBE(GenreConfigInfo) {
  field("genre", &GenreConfigInfo::genre);
  field("coverPath", &GenreConfigInfo::coverPath);
  field("iconPath", &GenreConfigInfo::iconPath);
  field("iconrectPath", &GenreConfigInfo::iconrectPath);
  field("songCover", &GenreConfigInfo::songCover);
  field("order", &GenreConfigInfo::order);
  field("name", &GenreConfigInfo::name);
  field("playlistId", &GenreConfigInfo::playlistId);
}
DESCRIBE(GenreConfig) {
  field("genre_song_url", &GenreConfig::genre_song_url);
  field("genreInfos", &GenreConfig::genreInfos);
}

namespace {

constexpr int kLastOfGenres = 1000;
// Keys of special lists, which stand among the genres from afar.
const std::unordered_set<std::string> kNoGenres = {"favorite", "battleonline", "history", "get3crown"};

struct GenresOfRow {
  std::vector<GenreDataModel> genres;
};
struct GenresOfRun {
  std::optional<GenreConfig> config;
  std::vector<GenreController::Genre> sorted;
  std::unordered_map<std::string, std::vector<SongRow>> songs;
};

GenresOfRun& genresOfRun() {
  return PerRun<GenresOfRun>();
}

[[maybe_unused]] const bool genreAnswersRegistered = AddStartStep(StartStage::TypesDescribed, [] {
  // The first of several genres counts, without regard to case: "Rock;Pop" looks for "rock".
  // Without a semicolon find gives npos, and substr then takes the whole text.
  AskedByCatalogue().genreCover = [](std::string_view genre) -> std::optional<GenreCover> {
    const std::string first = ToLower(genre.substr(0, genre.find(';')));
    for (const GenreConfigInfo& info : GenreController::CurrentGenreConfig().genreInfos) {
      if (ToLower(info.genre) == first)
        return GenreCover{GenreController::Picture(info.songCover), GenreController::Picture(info.iconPath)};
    }
    return std::nullopt;
  };
  AskedByCatalogue().artistIds = [](const std::vector<std::string>& contentIds) {
    std::string ids;
    const auto& artists = ConfigManager::Instance()->configArtistDiscovery;
    if (!artists) return ids;
    for (const auto& artist : artists->records) {
      // An artist without a qrdId is passed over, or an empty content id would match it. The ids
      // come out in the order of the artist table, not of contentIds.
      if (!artist->qrdId.empty() && std::ranges::find(contentIds, artist->qrdId) != contentIds.end())
        ids += (ids.empty() ? "" : ",") + artist->id;
    }
    return ids;
  };
  AskedByBridge().genres = [] {
    std::vector<std::string> keys;
    for (const GenreController::Genre& genre : GenreController::SortedGenre()) keys.push_back(genre->genre);
    return keys;
  };
  AskedByLazyConfig().genreSongUrl = [] { return GenreController::CurrentGenreConfig().genre_song_url; };
});

}  // namespace

GenreConfig::GenreConfig() : genre_song_url(CdnFile("ConfigGenenal/Cantrel_SongData_genre.txt")) {}

// With "1|5" position 0 gives 1 and position 1 gives 5; with "7" both give 7. A second part that
// is no number falls back to the first.
int GenreConfigInfo::GetOrder(int position) const {
  const std::vector<std::string> places = Split(order, '|');
  if (position == 1 && places.size() > 1) {
    if (const auto second = ParseInt(places[1])) return int(*second);
  }
  return int(ParseInt(places.front()).value_or(kLastOfGenres));
}

// What ships with the game holds until the settings say otherwise.
const GenreConfig& GenreController::CurrentGenreConfig() {
  std::optional<GenreConfig>& config = genresOfRun().config;
  if (config) return *config;
  // The defaults go in first, so genre_song_url has a value even when neither source is there.
  // What is chosen here stays until ClearGenreData, also when settings arrive later.
  config.emplace();
  if (const FeatureRecord& settings = ConfigManager::Instance()->configsFrb->genreConfig) {
    *config = settings.As<GenreConfig>();
  } else if (const auto shipped = LoadResource<TextAsset>("genres")) {
    ReadJsonText(shipped->text, *config);
  }
  return *config;
}

std::vector<std::string> GenreController::GetActiveGenre() {
  std::vector<std::string> keys;
  for (const GenreConfigInfo& info : CurrentGenreConfig().genreInfos) keys.push_back(info.genre);
  // No GenreConfigInfo exists for these, so SortedGenre logs them and leaves them out.
  if (keys.empty()) keys = {"blue", "dance", "edm", "hiphop", "jazz", "pop", "rnb", "rock"};
  return keys;
}

GenreController::Genre GenreController::GetGenreConfigInfo(std::string_view genre) {
  for (const GenreConfigInfo& info : CurrentGenreConfig().genreInfos) {
    // A copy, so that it outlives ClearGenreData. The key must match in case too, unlike in
    // genreCover.
    if (info.genre == genre) return std::make_shared<GenreConfigInfo>(info);
  }
  return nullptr;
}

int GenreController::GetGenreOrder(std::string_view genre) {
  if (const Genre info = GetGenreConfigInfo(genre)) return info->GetOrder(0);
  LogError("Could not found this genre name: " + std::string(genre));
  return kLastOfGenres;
}

const std::vector<GenreController::Genre>& GenreController::SortedGenre() {
  std::vector<Genre>& sorted = genresOfRun().sorted;
  if (!sorted.empty()) return sorted;
  // Starting from the special keys lets one insert turn away both those and a key that was seen
  // before.
  std::unordered_set<std::string> known = kNoGenres;
  for (const std::string& key : GetActiveGenre()) {
    if (!known.insert(key).second) continue;
    GetGenreOrder(key);  // tells of a genre that nothing is known about
    if (Genre info = GetGenreConfigInfo(key)) sorted.push_back(std::move(info));
  }
  // Stable, so genres with the same number keep the order of the configuration.
  std::stable_sort(sorted.begin(), sorted.end(),
                   [](const Genre& a, const Genre& b) { return a->GetOrder(0) < b->GetOrder(0); });
  return sorted;
}

const std::vector<SongRow>& GenreController::GetAndCacheSongsByGenre(std::string_view genre) {
  static const std::vector<SongRow> kNone;
  const std::string key = ToLower(genre);
  auto& known = genresOfRun().songs;
  if (const auto found = known.find(key); found != known.end()) return found->second;
  const auto& table = ConfigManager::Instance()->configGenreSong();
  // Nothing is cached while the table isn't there, so a later call can still find the songs.
  if (!table) return kNone;
  std::vector<SongRow>& songs = known[key] = table->GetSongsByGenre(key);
  // Numbers start at 1 and are written into the shared song objects, not into this list alone.
  for (size_t i = 0; i < songs.size(); ++i) songs[i]->indexInList = int(i) + 1;
  return songs;
}

void GenreController::ClearGenreData() {
  genresOfRun().config.reset();
  genresOfRun().sorted.clear();
}

const std::vector<GenreDataModel>& GenreController::genreData() {
  return PerRun<GenresOfRow>().genres;
}

void GenreController::LoadGenreData() {
  std::vector<GenreDataModel>& genres = PerRun<GenresOfRow>().genres;
  const Ref<TextAsset> list = LoadResource<TextAsset>("genre_config");
  if (list && ReadJsonText(list->text, genres)) Dice().Shuffle(genres);
}

// "pop" becomes "jar:genre/pop.png", while "../pop" gives an empty text, as dots and slashes are
// refused. The test for 128 comes first because isalnum depends on the locale for higher bytes.
std::string GenreController::Picture(std::string_view name) {
  const bool isName = !name.empty() && std::all_of(name.begin(), name.end(), [](unsigned char c) {
    return c < 128 && (std::isalnum(c) || c == '-' || c == '_');
  });
  return isName ? "jar:genre/" + std::string(name) + ".png" : "";
}
