#pragma once

#include <string>
#include <vector>

#include "engine/data/json.h"

// Joins what files for different features set from afar: objects by key, lists one after the other,
// experiments of equal "dataVersion" in one list. It is an error if two of them set one value, or if one
// doesn't read.
engine::Json::Parsed JoinRemoteFiles(const std::vector<std::string>& files);
// Joins `more` to it in the same way. Where both say something, the first holds.
void AddMissing(engine::Json& values, const engine::Json& more);
