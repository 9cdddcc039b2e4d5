#pragma once

#include "game.h"

// Reads the identifiers of the ad networks from a sheet of a cloud service, or from the text of a page.
class Read_SKAdNetwork_Data : public Component {
 public:
  static Ref<Read_SKAdNetwork_Data>& instance();
  std::string raw_Data;                      // a line for each row
  std::vector<std::string> listSkADNetwork;  // each with a tab behind it

  // `callback` comes when the sheet was read, and never where that fails.
  void Init(std::function<void()> callback) { StartRoutine(RequestForAccessToken(std::move(callback))); }
  // Throws where what follows the page's mark doesn't read.
  static std::vector<std::string> GetSKAdNetworkFromString(std::string_view str);

  void OnCreated() override;

 private:
  Routine RequestForAccessToken(std::function<void()> callback);
  Routine RequestSheetValues(std::string access_token, std::function<void()> callback);
  // Signed with the service account's key. Nobody signs here: the service refuses the empty text.
  static std::string GetJWTForGoogleCloud() { return ""; }
};
