/*
 * Collects ad network identifiers in two separate ways. For the sheet, one request gets an access
 * token and a second one, started with that token, reads the cells; the rows are added to the two
 * public lists of a single component that is kept for the run. The caller has to empty those lists
 * before each reading, as the button does. For a page, a static function cuts a JSON object out of
 * the text and returns the identifiers without touching any shared state.
 */
#include "devtools/samples/network_ids.h"

#include "devtools/samples/sample_desk.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"

DESCRIBE(Read_SKAdNetwork_Data) {}

namespace {

struct NetworkIdsOfRun {
  Ref<Read_SKAdNetwork_Data> instance;
};

std::string SheetAddress() {
  // The range starts at B2, so the first row is left out, and it covers column B alone: at most
  // 4095 rows of one cell. It is escaped because it holds a space, which can't stand in an
  // address.
  return Setting("sheetServiceUrl") + "/v4/spreadsheets/" + Setting("sheetId") + "/values/" +
         EscapeUrl("info.plist file!B2:B4096");
}

}  // namespace

// Gives a reference to the slot itself, so that OnCreated can fill it as well as read it.
Ref<Read_SKAdNetwork_Data>& Read_SKAdNetwork_Data::instance() {
  return PerRun<NetworkIdsOfRun>().instance;
}

void Read_SKAdNetwork_Data::OnCreated() {
  // The first component stays. A later one removes itself before it can take the slot, so what was
  // read and any running request remain with the first.
  if (instance()) return Destroy(*this);
  instance() = this;
  KeepAcrossScenes(object());
}

Routine Read_SKAdNetwork_Data::RequestForAccessToken(std::function<void()> callback) {
  const std::string assertion = GetJWTForGoogleCloud();
  SampleLog(assertion.empty() ? "JWT: empty" : "JWT: signed");
  const HttpHeaders form = {{"grant_type", "urn:ietf:params:oauth:grant-type:jwt-bearer"},
                            {"assertion", assertion}};
  const auto request = SendHttp(PostForm(Setting("sheetTokenUrl") + "/token", form));
  co_await Until(request);
  if (request->error() != HttpError::None) {
    SampleLog(request->errorText(), LogLevel::Error);
    co_return;
  }
  const Json::Parsed reply = Json::Parse(request->body());
  if (!reply) throw std::runtime_error("the answer to the request for a token doesn't read");
  const std::string token = reply.value["access_token"].AsText();
  // Comes before the token is used, so that later log lines can't show it. The line below tells
  // merely whether there is one.
  HideInLog(token);
  SampleLog(token.empty() ? "An answer came, without an access token"
                          : "An answer came, and an access token");
  co_await RequestSheetValues(token, std::move(callback));
}

// Both parameters are values, since they must last through the wait for the answer.
Routine Read_SKAdNetwork_Data::RequestSheetValues(std::string access_token, std::function<void()> callback) {
  HttpCall call{.url = SheetAddress()};
  call.headers = {{"Authorization", "Bearer " + access_token}};
  const auto request = SendHttp(std::move(call));
  co_await Until(request);
  if (request->error() != HttpError::None) {
    SampleLog(request->errorText(), LogLevel::Error);
    co_return;
  }
  const Json::Parsed reply = Json::Parse(request->body());
  const Json* const values = reply.value.Find("values");
  if (!values) throw std::runtime_error("the sheet's answer has no values");
  for (const Json& row : values->items()) {
    for (const Json& cell : row.items()) {
      // A cell that isn't text is written as JSON, so the number 42 becomes "42" instead of being
      // lost.
      const std::string text = cell.IsText() ? cell.AsText() : cell.Dump();
      // A row with the cell " a.skadnetwork " gives "a.skadnetwork" and a tab in the list, and the
      // same with a line break after it in raw_Data.
      listSkADNetwork.push_back(std::string(Trim(text)) + "\t");
      raw_Data += listSkADNetwork.back();
    }
    raw_Data += "\n";
  }
  if (values->empty()) SampleLog("No data found.");
  if (callback) callback();
}

// Returns nothing where the mark is missing or is the very start of the text, and throws where a
// mark is there but no readable object follows. Identifiers come in the order of their first
// appearance.
std::vector<std::string> Read_SKAdNetwork_Data::GetSKAdNetworkFromString(std::string_view str) {
  // Searched from the end, so the last mention of the mark counts if the page has several.
  const size_t mark = str.rfind("PLIST_NETWORK_IDS");
  if (mark == str.npos || mark == 0) return {};
  // `npos` is the largest size_t, so the smaller of the two results is the ending that exists, or
  // the nearer one if both do. The JSON itself therefore mustn't contain a semicolon before a line
  // break.
  const size_t begin = str.find('{', mark), end = std::min(str.find(";\n", mark), str.find(";\r\n", mark));
  if (begin == str.npos || end == str.npos || end < begin)
    throw std::runtime_error("the page has no list of networks");
  const Json::Parsed list = Json::Parse(str.substr(begin, end - begin));
  if (!list || !list.value.IsObject()) throw std::runtime_error("the page's list of networks doesn't read");

  std::vector<std::string> ids;
  const auto take = [&](const Json& value) {
    // Repeats are dropped by a search through what was taken so far, which keeps the order, unlike
    // a set.
    if (value.IsText() && std::ranges::find(ids, value.AsText()) == ids.end()) ids.push_back(value.AsText());
  };
  const auto takeAll = [&](const Json& child) {
    for (const Json& value : child.items()) take(value);
    for (const auto& [name, value] : child.members()) take(value);
  };
  // Identifiers lie two levels below a network's name, and arrays and objects are accepted at
  // both. In the sample page "Lamp" holds an array, its item is an object, and the value of "id"
  // is taken.
  for (const auto& [network, about] : list.value.members()) {
    for (const Json& child : about.items()) takeAll(child);
    for (const auto& [name, child] : about.members()) takeAll(child);
  }
  return ids;
}

void LayNetworkIds(SampleDesk& desk) {
  desk.Press("Read the sheet", [] {
    if (Setting("sheetTokenUrl").empty())
      return SampleLog("No sheetTokenUrl is set: tools/arena gives its players one.", LogLevel::Warning);
    // The next line relies on OnCreated having filled the slot while the component was added.
    if (!Read_SKAdNetwork_Data::instance()) SceneObject::Make("Network ids").Add<Read_SKAdNetwork_Data>();
    Read_SKAdNetwork_Data& reader = *Read_SKAdNetwork_Data::instance();
    // RequestSheetValues appends, so without this a second press would list every identifier
    // twice.
    reader.raw_Data.clear();
    reader.listSkADNetwork.clear();
    reader.Init([&reader] {
      SampleLog(std::to_string(reader.listSkADNetwork.size()) + " ids:\n" +
                std::string(Trim(reader.raw_Data)));
    });
  });
  desk.Press("Read a page", [] {
    const std::string page =
        "var PLIST_NETWORK_IDS = {\"Lamp\": [{\"id\": \"lamp.skadnetwork\"}], "
        "\"Moth\": [{\"id\": \"moth.skadnetwork\"}, {\"id\": \"lamp.skadnetwork\"}]};\n";
    // Logs lamp.skadnetwork and then moth.skadnetwork; the second "lamp" under "Moth" is a repeat
    // and is dropped.
    for (const std::string& id : Read_SKAdNetwork_Data::GetSKAdNetworkFromString(page)) SampleLog(id);
  });
}
