#pragma once

#include <memory>
#include <mutex>

#include "discovery/search/word_index.h"
#include "engine/time/scheduler.h"

// Names that become an index of their words, once, on whichever thread comes first.
class NamesToIndex {
 public:
  explicit NamesToIndex(int shortestEnd) : words_(shortestEnd) {}
  void Add(std::string_view name, std::string_view secondName);
  const WordIndex& Words();

 private:
  void MakeWords();

  std::once_flag made_;
  std::string names_;  // of all values, each with a zero behind it
  WordIndex words_;
};

// Finds things by the words of their names, whatever the case.
template <class T>
class SearchIndex {
 public:
  using Value = std::shared_ptr<T>;

  explicit SearchIndex(int shortestEnd = 1) : names_(std::make_shared<NamesToIndex>(shortestEnd)) {}

  void Add(Value value, std::string_view name, std::string_view secondName = {}) {
    values_.push_back(std::move(value));
    names_->Add(name, secondName);
  }
  // Makes the index beside the frames. A search that comes earlier waits for it.
  void Prepare() const {
    engine::RunInBackground([names = names_] { names->Words(); });
  }
  // What answers every query, see WordIndex::Find. Queries are in lower case.
  std::vector<Value> Find(const std::vector<std::string>& queries) const {
    std::vector<Value> found;
    for (const int value : names_->Words().Find(queries)) found.push_back(values_[size_t(value)]);
    return found;
  }

 private:
  std::vector<Value> values_;
  std::shared_ptr<NamesToIndex> names_;
};
