#pragma once

#include <string>

#include "base/bus/question.h"
#include "base/bus/singletons.h"
#include "engine/time/routine.h"
#include "services/remote_source.h"

// What the loader of asset bundles does for FireBaseConfigManager. It stands higher up and fills this in.
struct BundleWork {
  Question<void(const std::string& bundle)> load = [](auto&&) {};
  Question<void(float seconds)> setManifestTimeOut = [](auto&&) {};
};
BundleWork& AskedByFireBaseConfigManager();

// Keeps ConfigManager's remote record: at the start the document of the last run, then that of the game with
// all that the remote source says otherwise.
class FireBaseConfigManager : public SingletonMonoDontDestroy<FireBaseConfigManager> {
 public:
  static constexpr const char* CONFIG_FIREBASE_LOCAL = "CONFIG_FIREBASE_LOCAL";  // the last document
  static constexpr const char* CP_SEGMENT_USER = "CP_SEGMENT_USER";  // 0 undecided, 1 came new, 2 was here

  bool isInit = false;           // a document is read
  bool isActiveCPro = false;     // this player came into the cross-promotion's segment in this run
  bool fetchCompleteOK = false;  // no fetch is under way, whatever came of the last

  // Reads the last document, so that the first scene has a configuration.
  void InitDefaultData();
  // What the start calls: the same if it is still to be done, then a fetch, or the one that is under way.
  void InitializeFirebase();
  // Fetches and applies; RemoteConfigFetched is announced at the end.
  void Fetchdata();

  // Fetch bundles that are asked for soon: those of the saga's popups, and that of the usual theme once the
  // first scene is left.
  void PreloadSagaPromotePopup();
  void PreloadResources2() { StartRoutine(CoPreloadResources2()); }

  // For the developer panel: the record as it is now holds at the next start.
  void GM_SaveCurrentConfig();

 private:
  struct Document;
  static void Merge(Document& document, const RemoteSource::Values& values);
  void InitialData();
  void OnFetchComplete(bool success);
  void Apply(const Document& document);
  void AfterFetch();
  Routine CoPreloadResources2();

  bool isRunning_ = false;
  double started_ = 0;  // real time
};
