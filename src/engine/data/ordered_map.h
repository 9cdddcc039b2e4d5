#pragma once

#include <initializer_list>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace engine {

// Entries in the order in which they came, found by key at once. An entry stays where it is in memory
// until it is removed.
template <class K, class V>
class OrderedMap {
 public:
  using Entry = std::pair<const K, V>;
  using iterator = typename std::list<Entry>::iterator;
  using const_iterator = typename std::list<Entry>::const_iterator;
  // What a key is asked by: texts without making a std::string.
  using Wanted = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) Set(entry.first, entry.second);
  }
  OrderedMap(const OrderedMap& other) {
    for (const Entry& entry : other) Set(entry.first, entry.second);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    entries_.swap(other.entries_);
    places_.swap(other.places_);
  }

  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }

  bool Has(Wanted key) const { return places_.count(key) > 0; }
  // The value, or none.
  V* Find(Wanted key) {
    const auto found = places_.find(key);
    return found == places_.end() ? nullptr : &found->second->second;
  }
  const V* Find(Wanted key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  V Or(Wanted key, V fallback) const {
    const V* value = Find(key);
    return value ? *value : fallback;
  }
  // The value; a new one at the end where there was none.
  V& operator[](Wanted key) {
    if (V* value = Find(key)) return *value;
    const iterator made = entries_.emplace(entries_.end(), std::piecewise_construct,
                                           std::forward_as_tuple(key), std::forward_as_tuple());
    places_.emplace(made->first, made);
    return made->second;
  }
  void Set(Wanted key, V value) { (*this)[key] = std::move(value); }
  bool Remove(Wanted key) {
    const auto found = places_.find(key);
    if (found == places_.end()) return false;
    const iterator entry = found->second;
    places_.erase(found);  // first: its key may be a view of the entry's
    entries_.erase(entry);
    return true;
  }
  void clear() {
    places_.clear();
    entries_.clear();
  }

  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries_ == b.entries_; }

 private:
  std::list<Entry> entries_;
  std::unordered_map<Wanted, iterator> places_;
};

}  // namespace engine
