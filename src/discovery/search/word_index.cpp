#include "discovery/search/word_index.h"

#include "engine/data/text.h"

namespace {

// A letter with all its bytes, or 0 at the end of a word.
uint32_t TakeLetter(const char*& rest) {
  uint32_t letter = uint8_t(*rest);
  if (!letter) return 0;
  while ((uint8_t(*++rest) & 0xC0) == 0x80) letter = letter << 8 | uint8_t(*rest);
  return letter;
}

bool HasLetters(const char* rest, int count) {
  while (count > 0 && TakeLetter(rest)) --count;
  return count == 0;
}

}  // namespace

// A word that holds the query, there as often as it holds it.
struct WordIndex::Hit {
  const char* rest;  // what follows the query
  int word;
  int next = -1;  // of those that go the same way through the tree
};

// Through the tree below a query. A value is found if all further queries have counted it.
struct WordIndex::Walk {
  struct Branch {
    uint32_t letter;
    int first, last;
  };
  const std::vector<std::vector<int>>& values;
  std::vector<Hit> hits;
  std::vector<int> counts;
  int wanted;
  std::vector<int> found{};
  std::vector<Branch> branches{};  // of all nodes on the way here
  std::vector<int> ends{};

  void Take(int value) {
    if (counts[size_t(value)] != wanted) return;
    counts[size_t(value)] = -1;
    found.push_back(value);
  }

  void Below(int first) {
    while (hits[size_t(first)].next >= 0) {
      const size_t begin = branches.size();
      Part(first, begin);
      if (branches.size() == begin) return;
      if (branches.size() > begin + 1) {
        for (size_t i = begin; i < branches.size(); ++i) Below(branches[i].first);
        return branches.resize(begin);
      }
      first = branches.back().first;
      branches.pop_back();
    }
    for (const int value : values[size_t(hits[size_t(first)].word)]) Take(value);
  }

  // Takes the values of the words that end here, and shares the others out by their next letter.
  void Part(int first, size_t begin) {
    ends.clear();
    for (int at = first, next; at >= 0; at = next) {
      Hit& hit = hits[size_t(at)];
      next = std::exchange(hit.next, -1);
      const uint32_t letter = TakeLetter(hit.rest);
      if (!letter) {
        const std::vector<int>& more = values[size_t(hit.word)];
        ends.insert(ends.end(), more.begin(), more.end());
        continue;
      }
      const auto branch = std::find_if(branches.begin() + ptrdiff_t(begin), branches.end(),
                                       [letter](const Branch& one) { return one.letter == letter; });
      if (branch == branches.end()) {
        branches.push_back({letter, at, at});
      } else {
        hits[size_t(std::exchange(branch->last, at))].next = at;
      }
    }
    std::sort(ends.begin(), ends.end());
    for (const int value : ends) Take(value);
  }
};

void WordIndex::Add(std::string_view word, int value) {
  const auto [place, isNew] = places_.try_emplace(std::string(word), int(values_.size()));
  if (isNew) {
    begins_.push_back(text_.size());
    text_.append(word).push_back('\0');
    values_.emplace_back();
  }
  std::vector<int>& values = values_[size_t(place->second)];
  if (values.empty() || values.back() != value) values.push_back(value);
  valueCount_ = std::max(valueCount_, value + 1);
}

std::vector<WordIndex::Hit> WordIndex::Hits(std::string_view query) const {
  std::vector<Hit> hits;
  size_t word = 0, firstOfWord = 0;
  for (size_t at = text_.find(query); at != text_.npos; at = text_.find(query, at + 1)) {
    if (word + 1 < begins_.size() && begins_[word + 1] <= at) {
      word =
          size_t(std::upper_bound(begins_.begin() + ptrdiff_t(word), begins_.end(), at) - begins_.begin()) -
          1;
      firstOfWord = hits.size();
    }
    if (!HasLetters(text_.data() + at, shortestEnd_)) continue;
    // Shorter ends come first.
    hits.insert(hits.begin() + ptrdiff_t(firstOfWord), {text_.data() + at + query.size(), int(word)});
  }
  return hits;
}

std::vector<int> WordIndex::Find(const std::vector<std::string>& queries) const {
  std::vector<int> counts(size_t(valueCount_), 0);
  const std::string* first = nullptr;
  int further = 0;
  for (const std::string& query : queries) {
    if (engine::Trim(query).empty()) continue;
    if (!first) {
      first = &query;
      continue;
    }
    // Says less than the first.
    if ((*first)[0] == '_' && std::string_view(*first).substr(1) == query) continue;
    for (const Hit& hit : Hits(query)) {
      for (const int value : values_[size_t(hit.word)]) {
        if (int& count = counts[size_t(value)]; count == further) ++count;
      }
    }
    ++further;
  }
  if (!first) return {};
  Walk walk{values_, Hits(*first), std::move(counts), further};
  if (walk.hits.empty()) return {};
  for (size_t i = 1; i < walk.hits.size(); ++i) walk.hits[i - 1].next = int(i);
  walk.Below(0);
  return std::move(walk.found);
}
