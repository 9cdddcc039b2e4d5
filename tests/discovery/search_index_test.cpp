// Which songs and artists a typed text finds, and in which order.

#include <gtest/gtest.h>

#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/search/song_list_search_cache.h"
#include "engine/app/test_app.h"

namespace {

// What a tree of letters would answer, built letter by letter.
struct LetterTree {
  // Children stand in the order in which their letters first came, not by alphabet, and that order
  // decides the answers. Each child has its own allocation, so a Node pointer held during Add
  // stays valid when its parent's vector grows.
  struct Node {
    std::vector<int> values;
    std::vector<std::pair<char, std::unique_ptr<Node>>> next;
  };
  Node root;
  // Adds each end of the key with at least shortestEnd letters, the shortest first: "_ab" with 2
  // gives "ab", then "_ab". The unsigned subtraction would wrap round for a key more than one
  // letter too short, so the caller holds short keys back.
  void Add(const std::string& key, int value, size_t shortestEnd) {
    for (size_t begin = key.size() - shortestEnd + 1; begin-- > 0;) {
      Node* node = &root;
      for (const char letter : key.substr(begin)) node = &Next(*node, letter, true);
      node->values.push_back(value);
    }
  }
  // With makes off, an unknown letter leads to one shared node that stays empty, so the rest of
  // the query stays there too and Retrieve returns nothing.
  static Node& Next(Node& node, char letter, bool makes) {
    static Node none;
    for (auto& [one, child] : node.next) {
      if (one == letter) return *child;
    }
    return makes ? *node.next.emplace_back(letter, std::make_unique<Node>()).second : none;
  }
  // Takes the values of a node before those below it, so exact matches precede longer ones, and a
  // value reached twice keeps its first place.
  static void Collect(const Node& node, std::vector<int>& found) {
    for (const int value : node.values) {
      if (std::find(found.begin(), found.end(), value) == found.end()) found.push_back(value);
    }
    for (const auto& [letter, child] : node.next) Collect(*child, found);
  }
  std::vector<int> Retrieve(const std::string& query) {
    Node* node = &root;
    for (const char letter : query) node = &Next(*node, letter, false);
    std::vector<int> found;
    Collect(*node, found);
    return found;
  }
};

}  // namespace

TEST(SearchIndex, AnswersInTheOrderOfATreeOfLetters) {
  for (const int shortestEnd : {1, 2}) {
    WordIndex index(shortestEnd);
    LetterTree tree;
    uint32_t seed = 7;
    // The fixed seed gives the same keys on each run and for both lengths. The upper 16 bits are
    // used because the low bits of such a generator repeat quickly.
    const auto random = [&](int below) { return int((seed = seed * 1664525 + 1013904223) >> 16) % below; };
    for (int value = 0; value < 300; ++value) {
      for (int words = 1 + random(4); words > 0; --words) {
        std::string key = "_";
        for (int letters = random(7); letters > 0; --letters) key += char('a' + random(3));
        // The index gets the bare "_" even where ends need two letters, and has to agree with a
        // tree that never saw that key.
        index.Add(key, value);
        if (key.size() >= size_t(shortestEnd)) tree.Add(key, value, size_t(shortestEnd));
      }
    }
    for (const char* const query : {"a", "_", "_a", "b", "ca", "_bc", "abc", "aaaa", "_cabac", "x"})
      EXPECT_EQ(index.Find({query}), tree.Retrieve(query)) << query << " " << shortestEnd;
  }
}

TEST(SearchIndex, FindsWordsOfSongsAndArtists) {
  TestApp app;
  MessageBus::Instance()->Initialize();
  const auto song = [](int id, const char* name, const char* singer, SongTypes type = SongTypes::LEVEL) {
    const auto row = std::make_shared<ConfigSongDataItem>();
    row->id = id, row->songName = name, row->singerName = singer;
    row->SetTypes_S(type);
    return row;
  };
  const auto config = ConfigManager::Instance();
  const auto summary = std::make_shared<ConfigSongDataSummary>();
  summary->Register(
      std::vector{song(1, "Blue Harbour", "Mira Kane"), song(2, "Blue Album", "Mira Kane", SongTypes::PACK)},
      SongConfigType::Main);
  config->ConfigSongDataSummary = summary;
  config->configSongPack = std::make_shared<ConfigSongPack>();
  const auto artists = std::make_shared<ConfigArtistDiscovery>();
  artists->records.push_back(std::make_shared<ConfigArtistDiscoveryItem>());
  artists->records.back()->name = "Noa";
  config->configArtistDiscovery = artists;

  SongListSearchCache& cache = *SongListSearchCache::Instance();
  const auto isFound = [&](const char* query) { return cache.SearchSongByAll().Find({query}).size(); };
  // Two songs start with "Blue" and share a singer, but one is a PACK, which the search leaves
  // out; hence one hit each.
  for (const char* const query : {"_bl", "_har", "arb", "_mi", "ane", "_"})
    EXPECT_EQ(isFound(query), 1u) << query;
  // The "_" marks the start of a word, so "arb" inside "Harbour" fails with it. Capitals in a
  // query are not folded by Find.
  for (const char* const query : {"_arb", "Blue", "_album"}) EXPECT_EQ(isFound(query), 0u) << query;
  for (const char* const query : {"_n", "oa", "o"})
    EXPECT_EQ(cache.SearchArtistByAll().Find({query}).size(), 1u) << query;
  // For artists a last letter alone is no end to search by, while "o" is found above as the start
  // of "oa".
  EXPECT_TRUE(cache.SearchArtistByAll().Find({"a"}).empty());

  // Registering under Main again replaces the earlier songs. The lambda isFound asks the cache for
  // its index on each call, so it does not hold on to an old one.
  summary->Register(std::vector{song(3, "Red Harbour", "")}, SongConfigType::Main);
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::SongListChanged));
  EXPECT_EQ(isFound("_red"), 1u) << "after a new song list";
  EXPECT_EQ(isFound("_bl"), 0u);
}

TEST(SearchIndex, AsksForWhatThePlayerMeant) {
  using Words = std::vector<std::string>;
  // The first query marks the first word as a word start, and the plain words follow. Apostrophes
  // return to whole words only, so "candont" stays. With true, a leading blank counts as an empty
  // first word; with false, as below, blanks yield no words.
  const std::pair<const char*, Words> kTexts[] = {{"dont stop", {"_don't", "don't", "stop"}},
                                                  {"Stop dont", {"_stop", "stop", "don't"}},
                                                  {"Don_t", {"_don't", "don't"}},
                                                  {"don’t", {"_don't", "don't"}},
                                                  {" stop", {"_", "", "stop"}},
                                                  {"_", {"_", "", ""}},
                                                  {"its", {"_it's", "it's"}},
                                                  {"cantábile", {"_cantábile", "cantábile"}},
                                                  {"candont", {"_candont", "candont"}},
                                                  {"FÜR", {"_für", "für"}}};
  for (const auto& [text, queries] : kTexts) EXPECT_EQ(SearchQueries(text, true), queries) << text;
  EXPECT_EQ(SearchQueries("  moon  river ", false), (Words{"_moon", "moon", "river"}));
  EXPECT_TRUE(SearchQueries("   ", false).empty());
}
