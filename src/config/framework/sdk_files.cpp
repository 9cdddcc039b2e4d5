/*
 * Tells XMLParser where in a service's XML each member is found. The parser uses the alias as an
 * XPath relative to the current element, or the field's name if there is no alias, and stores the
 * result under the name. Three shapes are covered: one package per system, a flat list of
 * packages, and packages kept in their groups. Whether a member is a list decides if the parser
 * takes all matches or just the first.
 */
#include "config/framework/sdk_files.h"

#include "engine/data/describe.h"

DESCRIBE(Orvane::FirebaseInfo::Versioning) {
  field("release", &Orvane::FirebaseInfo::Versioning::release);
  // The path steps through the wrapper element, so <versions> with two <version> children gives a
  // list of two texts.
  field("Versions", &Orvane::FirebaseInfo::Versioning::Versions).Alias("versions/version");
  field("lastUpdated", &Orvane::FirebaseInfo::Versioning::lastUpdated);
}
DESCRIBE(Orvane::FirebaseInfo) {
  // Without an alias the element must be spelled exactly like the field.
  field("groupId", &Orvane::FirebaseInfo::groupId);
  field("artifactId", &Orvane::FirebaseInfo::artifactId);
  field("versioning", &Orvane::FirebaseInfo::versioning);
}
DESCRIBE(Orvane::AndroidPackage) {
  // The @ selects an attribute: <androidPackage spec="g:a:1.0"/> gives "g:a:1.0".
  field("Spec", &Orvane::AndroidPackage::Spec).Alias("@spec");
}
DESCRIBE(Orvane::AndroidPackages) {
  // A single record and not a list, so further androidPackage elements are passed over.
  field("AndroidPackage", &Orvane::AndroidPackages::AndroidPackage).Alias("androidPackage");
}
DESCRIBE(Orvane::IosPod) {
  field("Name", &Orvane::IosPod::Name).Alias("@name");
  field("Version", &Orvane::IosPod::Version).Alias("@version");
}
DESCRIBE(Orvane::IosPods) {
  field("IosPod", &Orvane::IosPods::IosPod).Alias("iosPod");
}
DESCRIBE(Orvane::MaxSDKInfo) {
  field("AndroidPackages", &Orvane::MaxSDKInfo::AndroidPackages).Alias("androidPackages");
  field("IosPods", &Orvane::MaxSDKInfo::IosPods).Alias("iosPods");
}
DESCRIBE(IronSourceSDKInfo::Repositories) {
  // A single text: of several repository elements the first one counts.
  field("Repository", &IronSourceSDKInfo::Repositories::Repository).Alias("repository");
}
DESCRIBE(IronSourceSDKInfo::AndroidPackageInfo) {
  field("Spec", &IronSourceSDKInfo::AndroidPackageInfo::Spec).Alias("@spec");
  field("Repositories", &IronSourceSDKInfo::AndroidPackageInfo::Repositories).Alias("repositories");
}
DESCRIBE(IronSourceSDKInfo::Sources) {
  field("Source", &IronSourceSDKInfo::Sources::Source).Alias("source");
}
DESCRIBE(IronSourceSDKInfo::IosPodInfo) {
  field("Name", &IronSourceSDKInfo::IosPodInfo::Name).Alias("@name");
  field("Version", &IronSourceSDKInfo::IosPodInfo::Version).Alias("@version");
  field("Sources", &IronSourceSDKInfo::IosPodInfo::Sources).Alias("sources");
}
DESCRIBE(IronSourceSDKInfo) {
  // The alias is needed because XML names are case-sensitive, and the attribute or element must
  // match it letter by letter.
  field("UnityVersion", &IronSourceSDKInfo::UnityVersion).Alias("unityversion");
  // Flattens the groups: packages from several androidPackages elements land in one list.
  field("AndroidPackages", &IronSourceSDKInfo::AndroidPackages).Alias("androidPackages/androidPackage");
  field("IosPods", &IronSourceSDKInfo::IosPods).Alias("iosPods/iosPod");
}
DESCRIBE(AdQualityInfo::AQRepositories) {
  // A list, unlike the repository of IronSourceSDKInfo, so a package keeps all of its
  // repositories.
  field("RepositoryList", &AdQualityInfo::AQRepositories::RepositoryList).Alias("repository");
}
DESCRIBE(AdQualityInfo::AQAndroidPackage) {
  field("Spec", &AdQualityInfo::AQAndroidPackage::Spec).Alias("@spec");
  field("AQRepositories", &AdQualityInfo::AQAndroidPackage::AQRepositories).Alias("repositories");
}
DESCRIBE(AdQualityInfo::AQAndroidPackages) {
  field("AQAndroidPackageList", &AdQualityInfo::AQAndroidPackages::AQAndroidPackageList)
      .Alias("androidPackage");
}
DESCRIBE(AdQualityInfo::AQSources) {
  field("SourceList", &AdQualityInfo::AQSources::SourceList).Alias("source");
}
DESCRIBE(AdQualityInfo::AQIosPod) {
  field("Name", &AdQualityInfo::AQIosPod::Name).Alias("@name");
  field("Version", &AdQualityInfo::AQIosPod::Version).Alias("@version");
  field("AQSources", &AdQualityInfo::AQIosPod::AQSources).Alias("sources");
}
DESCRIBE(AdQualityInfo::AQIosPods) {
  field("AQIosPodList", &AdQualityInfo::AQIosPods::AQIosPodList).Alias("iosPod");
}
DESCRIBE(AdQualityInfo) {
  field("UnityVersion", &AdQualityInfo::UnityVersion).Alias("unityversion");
  // Keeps the groups apart. Two androidPackages elements with one and three packages give two
  // entries, with lists of one and three; the path used for IronSourceSDKInfo would give one list
  // of four.
  field("AQAndroidPackagesList", &AdQualityInfo::AQAndroidPackagesList).Alias("androidPackages");
  field("AQIosPodsList", &AdQualityInfo::AQIosPodsList).Alias("iosPods");
}
