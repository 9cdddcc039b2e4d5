#pragma once

#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/data/describe.h"

// Rows of configuration: songs, levels, rewards, shop items. A table is text with a tab between its columns;
// the row type's description says what they are:
//
//   DESCRIBE(LevelRow) {
//     field("level", &LevelRow::level);
//     field("note", &LevelRow::note).IfEmpty("DEFAULT");   // what an empty column stands for
//     field("icon", &LevelRow::icon).NoColumn();           // filled by the game
//     field("extra", &LevelRow::extra).MayEnd();           // lines may end before it
//   }
//   class ConfigLevels : public GConfigDataTable<LevelRow> {
//     void OnDataLoaded() override { RebuildIndexField<int>("level"); }
//   };

class IConfigDataTable {
 public:
  virtual ~IConfigDataTable() = default;
  virtual const std::string& GetName() const = 0;
  virtual void BeginLoadAppend() = 0;
  virtual void EndLoadAppend() = 0;
  virtual void LoadFromString(std::string_view content) = 0;
  virtual void LoadFromAsset(const std::string* text) = 0;
  virtual void LoadFromAssetPath(std::string_view path) = 0;
  virtual void Clear() = 0;
};

// What tables of all row types share.
class ConfigTableBase : public IConfigDataTable {
 public:
  std::string name;
  bool isLoaded = false;

  const std::string& GetName() const final { return name; }
  // Between these two, loads add to the rows that are there.
  void BeginLoadAppend() final { isAppendLoading_ = true; }
  void EndLoadAppend() final;
  // Throws for an empty text and at the first fault in it; then the rows are as they were.
  void LoadFromString(std::string_view content) final;
  void LoadFromAsset(const std::string* text) final;
  void LoadFromAssetPath(std::string_view path) final;

  // Adds a whole text; answers false, with an error in the log, when it has a fault.
  bool AppendConfigFromData(std::string_view data);
  // The same with the fault as its answer, "" without one, and nothing in the log.
  std::string AppendConfigFromDataForCheck(std::string_view data);

  // Runs after each completed load: the place for indexes and derived lists.
  virtual void OnDataLoaded() {}

 protected:
  explicit ConfigTableBase(std::string name) : name(std::move(name)) {}
  virtual const std::type_info& RowType() const = 0;
  virtual std::shared_ptr<void> NewRow() const = 0;
  virtual void AddRows(std::vector<std::shared_ptr<void>> rows) = 0;
  // Whether a line that begins with "//" is left out.
  virtual bool SkipsComments() const { return true; }

  // The field to index; throws where the row type has none of that name or it is of another type than the
  // key.
  const engine::Field& IndexedField(std::string_view fieldName, std::type_index keyType) const;
  [[noreturn]] static void Mismatch(const char* message) { throw std::logic_error(message); }
  static std::string NotFound(std::string_view number, std::string_view index, std::string_view separator);

 private:
  void AppendWhole(std::string_view data);
  bool isAppendLoading_ = false;
};

template <class T>
class GConfigDataTable : public ConfigTableBase {
 public:
  using Row = std::shared_ptr<T>;
  // In the order in which they were read. Rows are shared: screens compare them by identity and write into
  // them.
  std::vector<Row> records;

  explicit GConfigDataTable(std::string name) : ConfigTableBase(std::move(name)) {}

  int count() const { return int(records.size()); }
  bool isEmpty() const { return records.empty(); }
  auto begin() const { return records.begin(); }
  auto end() const { return records.end(); }
  void Clear() final {
    records.clear();
    isLoaded = false;
  }

  template <class Key>
  void RebuildIndexField(std::string_view fieldName) {
    if (records.empty()) return;
    const engine::Field& field = IndexedField(fieldName, typeid(Key));
    auto index = std::make_unique<Index<Key>>();
    for (const Row& row : records) index->rows[*static_cast<const Key*>(field.In(row.get()))].push_back(row);
    indices_[std::string(fieldName)] = std::move(index);
  }
  template <class A, class B, class C>
  void RebuildThreeIndex(std::string_view a, std::string_view b, std::string_view c) {
    RebuildIndexField<A>(a);
    RebuildIndexField<B>(b);
    RebuildIndexField<C>(c);
  }
  bool IsFieldIndexed(std::string_view fieldName) const { return indices_.contains(std::string(fieldName)); }

  // The first row with that key, or none.
  template <class Key>
  Row FindRecordByIndex(std::string_view index, const Key& key) const {
    const IndexBase* found = FindIndex(index);
    if (!found) {
      engine::LogError(NotFound("1", index, ": "));
      return nullptr;
    }
    const std::vector<Row>* rows = As<Key>(*found, "Index type and search key mismatch").Find(key);
    return rows ? rows->front() : nullptr;
  }
  // All rows with that key in the table's order, as long as the index isn't built anew.
  template <class Key>
  std::span<const Row> FindRecordsByIndex(std::string_view index, const Key& key) const {
    const IndexBase* found = FindIndex(index);
    if (!found) throw std::logic_error(NotFound("2", index, ""));
    const std::vector<Row>* rows = As<Key>(*found, "Index type mismatch").Find(key);
    return rows ? std::span<const Row>(*rows) : std::span<const Row>();
  }
  // From that index only; the row stays.
  template <class Key>
  void DeleteRecordByIndex(std::string_view index, const Key& key) {
    const IndexBase* found = FindIndex(index);
    if (!found) return engine::LogError(NotFound("1", index, ": "));
    const_cast<Index<Key>&>(As<Key>(*found, "Index type and search key mismatch")).rows.erase(key);
  }

 protected:
  const std::type_info& RowType() const final { return typeid(T); }
  std::shared_ptr<void> NewRow() const final { return std::make_shared<T>(); }
  void AddRows(std::vector<std::shared_ptr<void>> rows) final {
    records.reserve(records.size() + rows.size());
    for (std::shared_ptr<void>& row : rows) records.push_back(std::static_pointer_cast<T>(std::move(row)));
  }

 private:
  struct IndexBase {
    virtual ~IndexBase() = default;
  };
  template <class Key>
  struct Index : IndexBase {
    std::unordered_map<Key, std::vector<Row>> rows;
    const std::vector<Row>* Find(const Key& key) const {
      const auto found = rows.find(key);
      return found == rows.end() ? nullptr : &found->second;
    }
  };
  const IndexBase* FindIndex(std::string_view name) const {
    const auto found = indices_.find(std::string(name));
    return found == indices_.end() ? nullptr : found->second.get();
  }
  template <class Key>
  static const Index<Key>& As(const IndexBase& index, const char* message) {
    if (const auto* own = dynamic_cast<const Index<Key>*>(&index)) return *own;
    Mismatch(message);
  }

  std::unordered_map<std::string, std::unique_ptr<IndexBase>> indices_;
};
