/*
 * Packs a project's bundles once, when the shelf is made, then answers addresses below kPlace with
 * files of the packed tree; a single fault in packing leaves IsOpen false.
 */
#include "kit/library/bundle_shelf.h"

#include <cstdio>

#include "engine/files/files.h"
#include "kit/bundles/bundles.h"

BundleShelf::BundleShelf(const std::string& project, const std::string& tree) : tree_(tree) {
  const kit::PublishedBundles published =
      kit::PublishBundles(project, project + "/assets/library/bundles", tree);
  for (const std::string& fault : published.faults) std::fprintf(stderr, "%s\n", fault.c_str());
  isOpen_ = published.faults.empty();
}

std::optional<engine::HttpPeer::Answer> BundleShelf::Answer(const engine::HttpPeer::Asked& asked) const {
  if (!asked.path.starts_with(kPlace)) return std::nullopt;
  // The query isn't part of the file's name: "/bundles/a?b=1" reads "a".
  const std::string path = asked.path.substr(0, asked.path.find('?'));
  const auto file = engine::ReadFileIn(tree_, path.substr(std::string_view(kPlace).size()));
  return engine::HttpPeer::Answer{.status = file ? 200 : 404, .body = file.value_or("")};
}
