/*
 * Keeps listed keys and passwords out of the log. HideSecretsOf searches a document as plain text
 * for each listed name and hands the value behind it to HideInLog. It doesn't parse the document
 * as a whole, so a damaged one still gives up its readable values. It has to run before anything
 * from the document is logged.
 */
#include "config/remote/secrets.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/app/log.h"
#include "engine/data/json.h"

namespace {

constexpr const char* kSecrets[] = {"passwordGM",
                                    "access_key_ranking",
                                    "PARSE_DOT_NET_KEY",
                                    "CLEVERTAP_TOKEN",
                                    "APPSFLYER_DEV_KEY",
                                    "APPSFLYER_DEV_KEY_IOS",
                                    "APPSFLYER_DEV_KEY_ANDROID",
                                    "ironSourceAppKey",
                                    "ironSourceAppKeyIOS",
                                    "oguryApiKey",
                                    "clientKey",
                                    "tapStreamSDKSecret"};

// The value that follows a member's name: a text with its quotes, or what stands there without.
std::string_view ValueAt(std::string_view rest) {
  // The min covers a name at the very end, where find_first_not_of gives npos and remove_prefix
  // would go too far.
  rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n:"), rest.size()));
  if (!rest.starts_with('"')) return rest.substr(0, rest.find_first_of(" \t\r\n,]}"));
  // Starts behind the opening quote. A backslash takes the next character with it, so an escaped
  // quote doesn't end the text.
  size_t end = 1;
  while (end < rest.size() && rest[end] != '"') end += rest[end] == '\\' ? 2 : 1;
  return rest.substr(0, end + 1);
}

}  // namespace

bool IsSecret(std::string_view key) {
  return std::find(std::begin(kSecrets), std::end(kSecrets), key) != std::end(kSecrets);
}

void HideSecretsOf(std::string_view document) {
  for (const char* key : kSecrets) {
    // With its quotes the name matches only as a whole: "APPSFLYER_DEV_KEY" isn't found inside
    // "APPSFLYER_DEV_KEY_IOS".
    const std::string name = '"' + std::string(key) + '"';
    for (size_t at = document.find(name); at != document.npos; at = document.find(name, at)) {
      // Moves past the name, so the next search finds a later occurrence and the loop ends.
      at += name.size();
      const std::string_view written = ValueAt(document.substr(at));
      const engine::Json value = engine::Json::Parse(written).value;
      if (value.IsNumber()) engine::HideInLog(written);
      engine::HideInLog(value.AsText());
      // As documents in the log have it.
      if (value.IsText()) engine::HideInLog(written.substr(1, written.size() - 2));
    }
  }
}
