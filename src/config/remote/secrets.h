#pragma once

#include <string_view>

// Keys and passwords that stand in configuration documents. They never appear in the log.

bool IsSecret(std::string_view key);
// Those of a JSON document; it may be damaged.
void HideSecretsOf(std::string_view document);
