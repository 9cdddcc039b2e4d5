/*
 * Holds each id twice, in a vector for the order and in a hash set for the lookup. Add, Remove and
 * clear change both together, and the vector is handed out only as const, so the two keep the same
 * ids.
 */
#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/data/value_type.h"

// Ids in the order in which they came, each once, found without a search. Stored as a plain list.
class IdList {
 public:
  const std::vector<std::string>& all() const { return ids_; }
  auto begin() const { return ids_.begin(); }
  auto end() const { return ids_.end(); }
  size_t size() const { return ids_.size(); }
  bool Has(std::string_view id) const { return known_.find(id) != known_.end(); }

  bool Add(std::string_view id) {  // false: it is there already
    if (!known_.emplace(id).second) return false;
    ids_.emplace_back(id);
    return true;
  }
  bool Remove(std::string_view id) {
    const auto found = known_.find(id);
    if (found == known_.end()) return false;
    // The vector goes first: *found is the set's own string, which is gone after known_.erase.
    // This step walks the whole list, unlike Has.
    std::erase(ids_, *found);
    known_.erase(found);
    return true;
  }
  void clear() {
    ids_.clear();
    known_.clear();
  }
  friend bool operator==(const IdList& a, const IdList& b) { return a.ids_ == b.ids_; }

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  std::vector<std::string> ids_;
  std::unordered_set<std::string, Hash, std::equal_to<>> known_;
};

extern const engine::ValueType::Other kIdListValue;
template <>
inline constexpr auto engine::kOther<IdList> = &kIdListValue;
