/*
 * Lets a developer point the game at other bundles, one theme for every song or another song list,
 * and shows where the configuration came from. The choices live in preferences: the Apply
 * functions write them, the Get functions read them for the page and for the note on the panel.
 * Bundles and themes are just stored, whereas a song list is downloaded and installed at once
 * through Sheets. Both pages and the note are registered while the program's static objects are
 * set up.
 */
#include "devtools/pages/test_asset_bundle.h"

#include "base/preference_keys.h"
#include "catalogue/assets/resources2.h"
#include "config/country/geo_location_manager.h"
#include "devtools/console/layout.h"
#include "devtools/pages/page_pieces.h"
#include "devtools/pages/sheets.h"
#include "devtools/panel/tool_pages.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "services/device.h"

using Framework::Layout;

namespace {

constexpr const char* kTriedSongs = "PREF_TEST_SONGLIST_URL";

// Whether there is one now.
bool KeepOrForget(const char* preference, const std::string& text) {
  // Blanks count as nothing, so "  " deletes the preference. Other text is stored untrimmed, which
  // is why readers of these preferences trim before they ask whether one is set.
  const bool isThere = !Trim(text).empty();
  isThere ? preferences().SetText(preference, text) : preferences().Delete(preference);
  // Saved at once, as the page quits the game right after bundles are applied.
  preferences().Save();
  return isThere;
}

}  // namespace

std::string TestAssetBundle::GetAppliedAssetBundleURL() {
  return preferences().GetText(PreferenceKey::kTestBundles);
}
std::string TestAssetBundle::GetOverrideTheme() {
  return preferences().GetText(PreferenceKey::kForcedTheme);
}
std::string TestAssetBundle::GetTestSonglistUrl() {
  return preferences().GetText(kTriedSongs);
}

std::string TestAssetBundle::ApplyBundles(const std::string& url) {
  return KeepOrForget(PreferenceKey::kTestBundles, url) ? "Apply test AssetBundle url"
                                                        : "Apply production AssetBundle url";
}

std::string TestAssetBundle::ApplyTheme(const std::string& theme) {
  return KeepOrForget(PreferenceKey::kForcedTheme, theme) ? "Apply overrided theme" : "Apply default theme";
}

// Tells its progress through tell: once at the start, and once more with the outcome, which comes
// in a later callback. If no address is known, that is all it tells.
void TestAssetBundle::ApplySongList(const std::string& url, Tell tell) {
  std::string address(Trim(url));
  // A blank field means the players' list. The tried address is forgotten before the download, so
  // it stays forgotten even if that fails.
  if (address.empty()) {
    KeepOrForget(kTriedSongs, "");
    address = preferences().GetText(PreferenceKey::kSongAddress);
  }
  if (address.empty()) return tell("No address of a song list is known");
  tell("Start applying songlist...");
  address = Sheets::TableOf(address);
  // The address and tell are captured by value, because the answer arrives after this function has
  // returned.
  Sheets::Fetch(address, [address, tell](Sheets::Answer answer) {
    if (!answer.error.empty()) return tell(answer.error);
    Sheets::InstallSongs(std::move(answer.text), [address, tell](bool isInstalled) {
      // Kept only once the songs are installed, so a link that fails doesn't replace the last one
      // that worked. What is kept is the table's address from TableOf, not the link as typed.
      if (isInstalled) KeepOrForget(kTriedSongs, address);
      tell(isInstalled ? "Load songlist done" : "Parsed songlist fail");
    });
  });
}

// ---- Its page

namespace {

// A button that fills a field, where there is something to fill it with.
void ShowFill(const char* name, const Ref<InputField>& field, const std::string& text, const char* said) {
  // The text is copied into the button, so it is the address known when the page was built.
  Layout::Button(name, [=] {
    if (text.empty()) return TellInPanel("No such address is known");
    field->SetText(text);
    TellInPanel(said);
  });
}

InputField& ShowAddress(const char* title, const char* hint, const std::string& text) {
  Layout::Title(title);
  return Layout::Field(hint, text);
}

// Without the setting this is "" rather than a bare folder, so that ShowFill can say that no
// address is known. The base should have no slash at its end, as one is added.
std::string TestFolder(const char* name) {
  const std::string base = Setting("testAssetUrl");
  return base.empty() ? "" : base + "/Assetbundle/" + name;
}

void BuildContentPage() {
  const std::string bundles = TestAssetBundle::GetAppliedAssetBundleURL(),
                    theme = TestAssetBundle::GetOverrideTheme();
  // Quits because bundles count from the next start on.
  const auto applyBundles = [](const std::string& url) {
    TellInPanel(TestAssetBundle::ApplyBundles(url));
    Quit();
  };
  const auto applyTheme = [](const std::string& text) {
    TellInPanel(TestAssetBundle::ApplyTheme(text));
    // The refresh builds the whole page anew, this button included, so it waits until the click
    // has been dealt with.
    CallLater(0, RefreshToolPage);
  };
  // These rows stand only while something is applied. Taking it out is applying "", which
  // KeepOrForget turns into a deletion.
  if (!Trim(theme).empty())
    PagePieces::WhatIsOn("Every song has " + ToUpper(Trim(theme)), "Take it out", [=] { applyTheme(""); });
  if (!Trim(bundles).empty())
    PagePieces::WhatIsOn("Test bundles", "Take them out, quits", [=] { applyBundles(""); });

  {
    const Ref<InputField> field = ShowAddress("Theme of every song", "A theme's name, as japan_01", theme);
    const Layout::Horizontal row;
    PagePieces::CopyAndClear(field, "Copied theme to clipboard", "Cleared theme");
    Layout::Button("Apply", [=] { applyTheme(field->Text()); });
  }
  {
    const Ref<InputField> field =
        ShowAddress("Songs from a sheet, until the game ends", "The link that a sheet is shared with",
                    TestAssetBundle::GetTestSonglistUrl());
    {
      // A row lasts as long as this object, so the inner braces end the first row before the
      // second begins.
      const Layout::Horizontal row;
      ShowFill("The test sheet", field, Setting("testSongSheetUrl"), "Fill default songlist url");
      ShowFill("The players' list", field, preferences().GetText(PreferenceKey::kSongAddress),
               "Fill production songlist url");
    }
    const Layout::Horizontal row;
    PagePieces::CopyAndClear(field, "Copied songlist url to clipboard", "Cleared songlist url");
    Layout::Button("Apply", [=] { TestAssetBundle::ApplySongList(field->Text(), TellInPanel); });
  }
  {
    // The field starts with the path that the loaded configuration uses, not with the preference,
    // so it also shows an address that nobody typed here. Without Resources2 it starts empty.
    const Ref<Resources2> assets = Resources2::Api();
    const Ref<InputField> field = ShowAddress("Where bundles come from", "Their address",
                                              assets ? assets->config().urlConfig.assetBundlePath : "");
    {
      const Layout::Horizontal row;
      ShowFill("Development", field, TestFolder("Development_Android"), "Fill development assetbundle url");
      ShowFill("QC", field, TestFolder("QC_Android"), "Fill QC assetbundle url");
      ShowFill("Production", field, preferences().GetText(PreferenceKey::kUsualBundles),
               "Fill production assetbundle url");
    }
    const Layout::Horizontal row;
    PagePieces::CopyAndClear(field, "Copied assetbundle url to clipboard", "Cleared asset bundle url");
    // The field is read at the click, so later typing counts.
    Layout::Button("Apply, quits", [=] { applyBundles(field->Text()); });
  }
}

// ---- Addresses of the configuration

void BuildAddressesPage() {
  Layout::Text("Country code: " + Orvane::Utils::GeoLocationManager::GetCountryCode());
  for (const char* const key :
       {PreferenceKey::kGameConfigAddress, PreferenceKey::kSongAddress, PreferenceKey::kSongPackAddress,
        "GM_LEVEL_CONFIG", "GM_GACHA_CONFIG", "GM_QUEST_CONFIG", "GM_IAP_CONFIG"}) {
    const std::string url = preferences().GetText(key);
    // Three cases: text that starts with "http", and so "https" as well, can be opened and is
    // written out below; an empty one stands for the game's own; anything else is shown as it is,
    // and a click on it does nothing.
    const bool isAddress = url.starts_with("http");
    Layout::Row(
        key, [=] { return std::string(isAddress     ? "Open"
                                      : url.empty() ? "the game's own"
                                                    : url); },
        [=] {
          if (isAddress && !device().openAddress(url)) TellInPanel("There is no browser");
        });
    if (isAddress) Layout::Text(url);
  }
}

// Both functions return true, so the && chain runs all three registrations. The variable exists
// only to have them run before main.
[[maybe_unused]] const bool hasContentPages =
    AddToolPage({"Other content", "A theme, songs from a sheet, bundles", BuildContentPage}) &&
    AddToolPage({"Addresses", "Where the configuration came from", BuildAddressesPage}) &&
    AddPanelNote({[] {
                    // A theme goes before bundles: with both set the note reads "One theme". With
                    // neither it is "", and the panel leaves the note out.
                    const bool isTheme = !Trim(TestAssetBundle::GetOverrideTheme()).empty();
                    return std::string(isTheme ? "One theme"
                                       : Trim(TestAssetBundle::GetAppliedAssetBundleURL()).empty()
                                           ? ""
                                           : "Test bundles");
                  },
                  "Other content"});

}  // namespace
