#pragma once

#include <string>

#include "base/bus/question.h"

// What the start asks of features that stand beside it. Each fills in its part; until then there is no ad and
// no consent to ask for, no message, link or update waits, and nothing else is to be loaded.
struct StartupQuestions {
  using Action = Question<void()>;

  // ---- Ads
  Action initAds = [] {}, initAdBreak = [] {};
  Action setUserCreationDate = [] {};  // at each start of a new player
  Question<bool()> areBannersEnabled = [] { return false; };
  Question<bool()> isConsentPassed = [] { return true; };
  Action loadConsentForm = [] {};
  Action showAdAtLaunch = [] {};  // if one may be shown
  Action makeNativeAds = [] {};

  // ---- Messages, links, updates, live events
  Action initMessages = [] {};
  Question<std::string()> messageToken = [] { return ""; };
  Action activateLinks = [] {};
  // Goes where a link wants to, a song or a screen; false when none waits.
  Question<bool()> followLink = [] { return false; };
  Question<bool()> mustUpdate = [] { return false; };
  Question<bool()> shouldUpdate = [] { return false; };
  Action showForcedUpdate = [] {};  // and reports it
  Question<bool(const std::string& address)> isEventPictureCached = [](const std::string&) { return false; };

  // ---- The player's lists
  Action initUserProfile = [] {}, loadGenres = [] {}, initImportedSongs = [] {};
};

// Those of this run.
StartupQuestions& AskedByStartup();
