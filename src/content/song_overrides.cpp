#include "content/song_overrides.h"

#include "engine/data/text.h"

namespace Music::QRD {

std::optional<SongOverrides> SongOverrides::ReadFromText(const std::string& text, Delimiter delimiter,
                                                         const std::string& idColumn) {
  const char separator = delimiter == Delimiter::Comma ? ',' : '\t';
  const auto cellsOf = [separator](std::string_view line) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    return Split(line, separator);
  };
  SongOverrides read;
  read.hash_ = Utils::GetHashSHA(text);
  read.size_ = int(LengthUtf16(text));
  const std::vector<std::string> lines = Split(text, '\n'), names = cellsOf(lines[0]);
  const size_t id = size_t(std::ranges::find(names, idColumn) - names.begin());
  if (id == names.size()) return read;
  for (size_t i = 1; i < lines.size(); ++i) {
    if (Trim(lines[i]).empty()) continue;
    const std::vector<std::string> cells = cellsOf(lines[i]);
    if (id >= cells.size()) return std::nullopt;
    if (Trim(cells[id]).empty()) continue;
    QRDDebug::WarningIf(read.byId_.contains(cells[id]), "Duplicate qrdId: " + cells[id]);
    std::vector<SongParam>& params = read.byId_[cells[id]];
    params.clear();
    for (size_t k = 0; k < std::min(cells.size(), names.size()); ++k) {
      if (k != id) params.push_back({names[k], cells[k]});
    }
  }
  return read;
}

bool SongOverrides::ReplaceSongParam(const std::vector<SongParam>& changes, std::vector<SongParam>& params) {
  bool wasThere = false;
  for (const SongParam& change : changes) {
    const auto found = std::ranges::find(params, change.key, &SongParam::key);
    if (found == params.end()) {
      params.push_back(change);
    } else {
      found->value = change.value;
      wasThere = true;
    }
  }
  return wasThere;
}

}  // namespace Music::QRD
