#pragma once

#include <functional>
#include <string>

#include "config/remote/feature_record.h"

// What the start asks of features that stand beside it. Each fills in its part; until then there is no ad and
// no consent to ask for, no message, link or update waits, and nothing else is to be loaded.
struct StartupQuestions {
  using Action = std::function<void()>;

  // ---- Ads
  Action initAds = [] {}, initAdBreak = [] {};
  Action setUserCreationDate = [] {};  // at each start of a new player
  std::function<bool()> areBannersEnabled = [] { return false; };
  std::function<bool()> isConsentPassed = [] { return true; };
  Action loadConsentForm = [] {};
  Action showAdAtLaunch = [] {};  // if one may be shown
  Action makeNativeAds = [] {};

  // ---- Messages, links, updates, live events
  Action initMessages = [] {};
  std::function<std::string()> messageToken = [] { return ""; };
  Action activateLinks = [] {};
  // Goes where a link wants to, a song or a screen; false when none waits.
  std::function<bool()> followLink = [] { return false; };
  std::function<bool()> mustUpdate = [] { return false; };
  std::function<bool()> shouldUpdate = [] { return false; };
  Action showForcedUpdate = [] {};  // and reports it
  std::function<bool(const std::string& address)> isEventPictureCached = [](const std::string&) {
    return false;
  };

  // ---- The player's lists
  Action initUserProfile = [] {}, loadPlaylists = [] {}, loadGenres = [] {}, initImportedSongs = [] {};

  // The content service takes its settings out of the remote configuration.
  std::function<void(FeatureRecord settings)> updateObservability = [](auto&&) {};
};

// Those of this run.
StartupQuestions& AskedByStartup();
