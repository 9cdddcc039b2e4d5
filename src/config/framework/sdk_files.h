#pragma once

#include <string>
#include <vector>

// What the files of the phone's services say about their versions; see XMLParser.

namespace Orvane {

// A repository's own list of versions.
struct FirebaseInfo {
  struct Versioning {
    std::string release, lastUpdated;
    std::vector<std::string> Versions;
  };
  std::string groupId, artifactId;
  Versioning versioning;
};

struct AndroidPackage {
  std::string Spec;  // group:artifact:version
};
struct AndroidPackages {
  Orvane::AndroidPackage AndroidPackage;
};
struct IosPod {
  std::string Name, Version;
};
struct IosPods {
  Orvane::IosPod IosPod;
};
// What a service needs on each system, one package for each.
struct MaxSDKInfo {
  Orvane::AndroidPackages AndroidPackages;
  Orvane::IosPods IosPods;
};

}  // namespace Orvane

// The same with any number of packages.
struct IronSourceSDKInfo {
  struct Repositories {
    std::string Repository;
  };
  struct AndroidPackageInfo {
    std::string Spec;
    IronSourceSDKInfo::Repositories Repositories;
  };
  struct Sources {
    std::string Source;
  };
  struct IosPodInfo {
    std::string Name, Version;
    IronSourceSDKInfo::Sources Sources;
  };
  std::string UnityVersion;
  std::vector<AndroidPackageInfo> AndroidPackages;
  std::vector<IosPodInfo> IosPods;
};

// The same in several groups.
struct AdQualityInfo {
  struct AQRepositories {
    std::vector<std::string> RepositoryList;
  };
  struct AQAndroidPackage {
    std::string Spec;
    AdQualityInfo::AQRepositories AQRepositories;
  };
  struct AQAndroidPackages {
    std::vector<AQAndroidPackage> AQAndroidPackageList;
  };
  struct AQSources {
    std::vector<std::string> SourceList;
  };
  struct AQIosPod {
    std::string Name, Version;
    AdQualityInfo::AQSources AQSources;
  };
  struct AQIosPods {
    std::vector<AQIosPod> AQIosPodList;
  };
  std::string UnityVersion;
  std::vector<AQAndroidPackages> AQAndroidPackagesList;
  std::vector<AQIosPods> AQIosPodsList;
};
