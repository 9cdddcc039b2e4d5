#pragma once

#include "catalogue/assets/bundles/published_bundle.h"
#include "catalogue/assets/resources2.h"
#include "engine/data/compress.h"
#include "engine/data/text.h"
#include "engine/net/http_peer.h"

// A web server with published bundles. A game that uses it asks there for its own.
class BundleServer : public engine::HttpPeer {
 public:
  using Files = std::vector<engine::ZipEntry>;
  static constexpr BundleMode kMode = BundleMode::UNC_ENCRYPT_RECOMPRESS;

  void Use(float manifestTimeOut = 3) {
    Resources2::Api()->SetConfig(
        {.manifestTimeOut = manifestTimeOut, .urlConfig = {.assetBundlePath = Url("/")}}, true);
  }
  void Publish(const std::string& name, const Files& files, std::vector<std::string> dependencies = {}) {
    const std::string archive = engine::PackZip(files);
    Answers("/" + PublishedPath(kMode, name), {.body = ::Publish(archive, name, kMode)});
    List({{name, BundleHash(archive), std::move(dependencies)}});
  }
  // One template, as a file of the game would hold it.
  void Publish(const std::string& name, const std::string& text) {
    Publish(name, Files{{name.substr(name.rfind('/') + 1) + ".xml", text}});
  }
  // In the list of all, whatever becomes of its file.
  void List(const std::vector<ListedBundle>& bundles) {
    for (const ListedBundle& bundle : bundles) {
      std::erase_if(listed_, [&](const ListedBundle& old) { return old.name == bundle.name; });
      listed_.push_back(bundle);
    }
    Answers("/" + PublishedPath(kMode, R2_Unity::PlatformName),
            {.body = ::Publish(WriteBundleList(listed_), R2_Unity::PlatformName, kMode)});
  }
  void ListMissing(const std::vector<std::string>& names) {
    std::vector<ListedBundle> bundles;
    for (const std::string& name : names) bundles.push_back({name, std::string(32, 'a'), {}});
    List(bundles);
  }
  // The same for the list and each bundle, from now on.
  void AnswersAll(const Answer& answer) {
    Answers("/" + PublishedPath(kMode, R2_Unity::PlatformName), answer);
    for (const ListedBundle& bundle : listed_) Answers("/" + PublishedPath(kMode, bundle.name), answer);
  }
  const std::vector<ListedBundle>& listed() const { return listed_; }

  // The names of those that were asked for, "Android" for the list.
  std::vector<std::string> AskedFor() const {
    std::vector<std::string> names;
    for (const Asked& each : asked()) {
      const std::string path = each.path.substr(0, each.path.find('?'));
      constexpr std::string_view kTree = "/unc/Android/", kEnding = ".z";
      names.push_back(path.substr(kTree.size(), path.size() - kTree.size() - kEnding.size()));
    }
    return names;
  }

 private:
  std::vector<ListedBundle> listed_;
};
