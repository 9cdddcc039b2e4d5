/*
 * Turns tab-separated text into rows by the description of the row type and adds them to a table.
 * LoadFromString does the work, and the asset and append methods end in it. A plain load replaces
 * the rows of an earlier one and calls OnDataLoaded at once; between BeginLoadAppend and
 * EndLoadAppend rows pile up and OnDataLoaded waits for the end.
 */
#include "config/tables/data_table.h"

#include "base/logging/log_v2.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"

using namespace engine;

namespace {

std::string RowName(const std::type_info& type) {
  const TypeInfo* info = TypeInfo::Find(type);
  return info ? info->name() : type.name();
}

}  // namespace

void ConfigTableBase::LoadFromString(std::string_view content) {
  if (content.empty()) throw std::invalid_argument("Content is null or empty");
  const TypeInfo* type = TypeInfo::Find(RowType());
  if (!type || type->fields().empty()) throw std::logic_error("its rows are not read from text");

  // Rows gather here first and join the table only after the last line was read, so a fault
  // halfway changes nothing.
  std::vector<std::shared_ptr<void>> rows;
  std::vector<std::string_view> cells;
  int line = 0;
  for (size_t at = 0; at < content.size(); ++line) {
    const size_t end = std::min(content.find('\n', at), content.size());
    std::string_view text = content.substr(at, end - at);
    at = end + 1;
    if (text.ends_with('\r')) text.remove_suffix(1);
    // The first line holds the column names and is skipped, in appended texts too. Skipped lines
    // still count, so the line number in a fault fits the text.
    if (line == 0 || text.empty() || (SkipsComments() && Trim(text).starts_with("//"))) continue;
    cells.clear();
    // The <= matters: after a closing tab, from equals the size and one more, empty cell is added.
    // "a", tab, "b", tab gives three cells.
    for (size_t from = 0; from <= text.size();) {
      const size_t tab = std::min(text.find('\t', from), text.size());
      cells.push_back(text.substr(from, tab - from));
      from = tab + 1;
    }
    rows.push_back(NewRow());
    const std::string fault = ReadRow(cells, *type, rows.back().get());
    if (!fault.empty()) throw std::runtime_error("line " + std::to_string(line + 1) + ", " + fault);
  }
  // Clear also sets isLoaded to false; it is set again below.
  if (!isAppendLoading_ && isLoaded) Clear();
  AddRows(std::move(rows));
  if (isAppendLoading_) return;
  isLoaded = true;
  OnDataLoaded();
}

void ConfigTableBase::EndLoadAppend() {
  // Without a begun append this does nothing, so OnDataLoaded doesn't run twice.
  if (!isAppendLoading_) return;
  isAppendLoading_ = false;
  isLoaded = true;
  OnDataLoaded();
}

void ConfigTableBase::LoadFromAsset(const std::string* text) {
  if (!text) throw std::invalid_argument("Asset data is invalid");
  LoadFromString(*text);
}

void ConfigTableBase::LoadFromAssetPath(std::string_view path) {
  if (path.empty()) throw std::invalid_argument("Asset path is null or empty");
  const Ref<TextAsset> asset = LoadResource<TextAsset>(path);
  // Only logs; the null passed on below makes LoadFromAsset throw.
  if (!asset) LogV2::LogError("Cannot load text asset " + std::string(path) + "with error there is none");
  LoadFromAsset(asset ? &asset->text : nullptr);
}

void ConfigTableBase::AppendWhole(std::string_view data) {
  BeginLoadAppend();
  try {
    LoadFromString(data);
  } catch (...) {
    // The rows are as they were, and so is what was made of them.
    isAppendLoading_ = false;
    // OnDataLoaded isn't called on this path, as EndLoadAppend is passed over. The two callers
    // turn the exception into their answer.
    throw;
  }
  EndLoadAppend();
}

bool ConfigTableBase::AppendConfigFromData(std::string_view data) {
  try {
    AppendWhole(data);
    return true;
  } catch (const std::exception& error) {
    LogError("Fail To Parse configSongData:" + RowName(RowType()) + " " + error.what() + "\n" +
             std::string(data));
    return false;
  }
}

std::string ConfigTableBase::AppendConfigFromDataForCheck(std::string_view data) {
  try {
    AppendWhole(data);
    return "";
  } catch (const std::exception& error) {
    return std::string("Fail To Parse configSongData:") + error.what() + "\n";
  }
}

const Field& ConfigTableBase::IndexedField(std::string_view fieldName, std::type_index keyType) const {
  const TypeInfo* type = TypeInfo::Find(RowType());
  const Field* field = type ? type->FindField(fieldName) : nullptr;
  if (!field) throw std::logic_error("Field [" + std::string(fieldName) + "] not found");
  // RebuildIndexField reads the field's memory as a Key without converting it, so the types must
  // be the same: an int key for a float field ends here.
  if (keyType != field->type->id || field->get || field->constant) Mismatch("Index type mismatch");
  return *field;
}

std::string ConfigTableBase::NotFound(std::string_view number, std::string_view index,
                                      std::string_view separator) {
  // "1", "level" and ": " give "Index not found 1: level"; an empty index gives "Index not found
  // 1."
  std::string text = "Index not found " + std::string(number);
  return index.empty() ? text + "." : text.append(separator).append(index);
}
