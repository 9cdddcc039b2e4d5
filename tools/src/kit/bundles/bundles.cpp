/*
 * Turns a folder of sources into named zip archives and publishes them with a list of their hashes
 * and dependencies. FindBundles reads which files belong to which bundle, MakeArchive packs them,
 * and FindNeeds and AllNeeds work out which bundles must come along with another. PublishBundles
 * makes a job for each bundle, with KeyOf as the rule that tells whether its content changed, and
 * then one for the list. The list comes last because it is made from the published files.
 */
#include "kit/bundles/bundles.h"

#include <filesystem>
#include <pugixml.hpp>
#include <set>

#include "catalogue/assets/resources2.h"
#include "engine/data/compress.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/content.h"
#include "kit/content/fault.h"
#include "kit/content/names.h"

namespace kit {
namespace {

namespace fs = std::filesystem;

// By the name on the disk, so that a tree is the same on each machine.
void AddFolder(BundleSource& bundle, const std::string& folder, const std::string& inside) {
  for (const std::string& name : engine::ListFolder(folder)) {
    // Names with a leading dot stay out, folders included. The others keep their path below the
    // bundle's folder, such as "sub/a.xml".
    if (name[0] == '.') continue;
    if (fs::is_directory(folder + "/" + name)) {
      AddFolder(bundle, folder + "/" + name, inside + name + "/");
    } else {
      bundle.files.push_back({inside + name, folder + "/" + name});
    }
  }
}

// Only the two lowest bits of the mode choose the level: 0 and 1 give 0, 2 gives 1, 3 gives 9.
int LevelOf(BundleMode mode) {
  constexpr int kLevels[] = {0, 0, 1, 9};
  return kLevels[int(mode) & 3];
}

std::string MakeArchive(const DrawingKit& kit, const BundleSource& bundle, BundleMode mode) {
  std::vector<engine::ZipEntry> entries;
  for (const auto& [inside, path] : bundle.files) {
    if (!IsDrawing(path)) {
      entries.push_back({inside, Read(path)});
      continue;
    }
    // The pictures take the place of the drawing's file: "cards/all.family" with a drawing
    // "spring" becomes "cards/spring.png". Without a slash, rfind gives npos, which plus 1 is 0,
    // so the folder is empty.
    const std::string folder = inside.substr(0, inside.rfind('/') + 1);
    for (const Drawing& drawing : ReadDrawings(kit, path, Read(path)))
      entries.push_back({folder + drawing.name + ".png", ToPng(Rasterise(drawing, bundle.scale))});
  }
  // A file of drawings brings in names that aren't in the order of the files. Sorting makes the
  // archive, and so its hash, independent of that.
  std::sort(entries.begin(), entries.end(),
            [](const engine::ZipEntry& a, const engine::ZipEntry& b) { return a.name < b.name; });
  return engine::PackZip(entries, LevelOf(mode));
}

// ---- Which names which

// The values in a scene file that may name an asset.
struct NamesInFile : pugi::xml_tree_walker {
  std::set<std::string> names;  // in lower case
  bool for_each(pugi::xml_node& node) override {
    for (const pugi::xml_attribute attribute : node.attributes()) {
      // A "use" names a template without its folder. The loop below adds the bare value as well.
      if (attribute.name() == std::string_view("use"))
        names.insert("templates/" + engine::ToLower(attribute.value()));
      // One attribute can hold several names: "a, B" gives "a" and "b".
      for (const std::string& part : engine::Split(attribute.value(), ','))
        names.insert(engine::ToLower(engine::Trim(part)));
    }
    // False would end the walk through the document.
    return true;
  }
};

using Needs = std::map<std::string, std::set<std::string>>;

Needs FindNeeds(const std::vector<BundleSource>& sources) {
  Needs needs;
  for (const BundleSource& bundle : sources) {
    NamesInFile found;
    for (const auto& [inside, path] : bundle.files) {
      pugi::xml_document document;
      // A file that doesn't parse adds no names and raises no fault here.
      if ((path.ends_with(".xml") || path.ends_with(".animator")) && document.load_file(path.c_str()))
        document.traverse(found);
    }
    // Makes an entry for a bundle without needs too; AllNeeds reads with at(), which throws where
    // there is none.
    std::set<std::string>& needed = needs[bundle.name];
    for (const BundleSource& other : sources) {
      const std::string name = engine::ToLower(other.name);
      const auto isIn = [&](const std::string& named) {
        // The slash keeps similar names apart: "themes/mouravel/x" is in "themes/mouravel", but
        // "themes/mouravel2" isn't.
        return named == name || named.starts_with(name + "/");
      };
      if (&other != &bundle && std::ranges::any_of(found.names, isIn)) needed.insert(other.name);
    }
  }
  return needs;
}

// Follows the needs of needs. A name is opened only when it is first inserted, so circles end: if
// a needs b, and b needs a and c, the answer for a is b and c. The set also gives them in order.
std::vector<std::string> AllNeeds(const Needs& needs, const std::string& name) {
  std::set<std::string> all;
  std::vector<std::string> open = {name};
  while (!open.empty()) {
    const std::string next = std::move(open.back());
    open.pop_back();
    for (const std::string& needed : needs.at(next)) {
      if (needed != name && all.insert(needed).second) open.push_back(needed);
    }
  }
  return {all.begin(), all.end()};
}

}  // namespace

std::vector<BundleSource> FindBundles(const std::string& list) {
  std::map<std::string, BundleSource> bundles;
  const std::string folder = fs::path(list).parent_path();
  for (const Rule& rule : ReadRules(list, Read(list))) {
    const auto scale = rule.words.empty() ? 1 : engine::ParseNumber(rule.words[0]);
    if (!scale || *scale <= 0 || *scale > 16) throw Fault(list, rule.line, "this is no scale");
    const std::string& name = rule.kind;
    const std::string above = name.substr(0, name.rfind('/') + 1);
    const auto add = [&](BundleSource bundle) {
      bundle.scale = float(*scale);
      // The key is in lower case, so names that differ only in case clash, as FindNeeds compares
      // them without case. The map also sets the order of the result.
      if (!bundles.emplace(engine::ToLower(bundle.name), bundle).second)
        throw Fault(list, rule.line, "there are two of " + bundle.name);
    };
    if (fs::is_directory(folder + "/" + name)) {
      BundleSource bundle{name, {}};
      AddFolder(bundle, folder + "/" + name, "");
      add(std::move(bundle));
      continue;
    }
    const bool isAny = name.starts_with(above + "*");
    bool isThere = false;
    for (const std::string& each : engine::ListFolder(folder + "/" + above)) {
      const std::string path = folder + "/" + above + each, stem = above + fs::path(each).stem().string();
      // Without a star the name is compared without its extension, so two files such as A.xml and
      // A.png both fit, and the second makes add throw.
      const bool isMeant = isAny ? each.ends_with(name.substr(above.size() + 1)) : stem == name;
      if (!isMeant || fs::is_directory(path)) continue;
      add({stem, {{each, path}}});
      isThere = true;
    }
    if (!isThere) throw Fault(list, rule.line, "there is no " + name);
  }
  std::vector<BundleSource> all;
  for (auto& [name, bundle] : bundles) all.push_back(std::move(bundle));
  return all;
}

std::vector<ListedBundle> ListBundles(const DrawingKit& kit, const std::vector<BundleSource>& sources) {
  const Needs needs = FindNeeds(sources);
  std::vector<ListedBundle> list(sources.size());
  ForAll(sources.size(), [&](size_t i) {
    const BundleSource& bundle = sources[i];
    // Each call writes only its own place in a list that already has its full size, so their order
    // doesn't matter.
    list[i] = {bundle.name, BundleHash(MakeArchive(kit, bundle, BundleMode::UNC)),
               AllNeeds(needs, bundle.name)};
  });
  return list;
}

std::string KeyOf(const DrawingKit& kit, const BundleSource& bundle) {
  // One line for the bundle and one for each file, with its name inside and the hash of its bytes.
  // A change of name, scale or content gives another key; a scale of 2 is written as "2.000000".
  std::string key = bundle.name + " " + std::to_string(bundle.scale);
  for (const auto& [inside, path] : bundle.files) {
    std::string bytes = Read(path);
    if (IsDrawing(path)) {
      // A drawing may have its pattern elsewhere.
      std::string drawn;
      for (const Drawing& drawing : ReadDrawings(kit, path, bytes)) drawn += drawing.name + drawing.svg;
      bytes = std::move(drawn);
    }
    key += "\n" + inside + " " + BundleHash(bytes);
  }
  return key;
}

PublishedBundles PublishBundles(const std::string& project, const std::string& source,
                                const std::string& tree, BundleMode mode) {
  PublishedBundles published;
  // A folder with content but no .json beside it isn't taken for a published tree, and is left as
  // it is.
  if (!engine::ListFolder(tree).empty() && !engine::FileExists(tree + ".json")) {
    published.faults.push_back(tree + " holds something else, which would be deleted");
    return published;
  }
  try {
    const std::vector<BundleSource> sources = FindBundles(source + "/bundles.txt");
    const DrawingKit kit = ReadDrawingKit(project + "/assets");
    const Needs needs = FindNeeds(sources);
    const std::vector<std::string> code = {project + "/tools/src/kit/bundles",
                                           project + "/tools/src/kit/content"};
    // The mode is part of each rule, so a change of mode changes them all.
    const std::string rule = std::to_string(int(mode));
    ProductFolder products(tree);
    std::vector<Job> jobs;
    Job list{R2_Unity::PlatformName, code, rule, {}};
    for (const BundleSource& bundle : sources) {
      Job job{bundle.name, code, rule + " " + KeyOf(kit, bundle), {}};
      // The kit and the bundle are held by reference, so both must stay in place until the jobs
      // have run.
      job.make = [mode, &kit, &bundle]() -> std::vector<Product> {
        return {
            {{PublishedPath(mode, bundle.name)}, Publish(MakeArchive(kit, bundle, mode), bundle.name, mode)}};
      };
      jobs.push_back(std::move(job));
      // The list depends on the published files and, through its rule, on the names and needs. A
      // new dependency changes it even where the set of bundles is the same.
      list.sources.push_back(tree + "/" + PublishedPath(mode, bundle.name));
      list.rule += "\n" + bundle.name;
      for (const std::string& needed : AllNeeds(needs, bundle.name)) list.rule += " " + needed;
    }
    list.make = [&]() -> std::vector<Product> {
      std::vector<ListedBundle> all;
      for (const BundleSource& bundle : sources) {
        std::optional<std::string> archive =
            Unpublish(Read(tree + "/" + PublishedPath(mode, bundle.name)), mode);
        if (!archive) throw Fault(bundle.name, "it can't be read back");
        if (Has(mode, MODE_ENCRYPT)) Resources2::Crypt(*archive, bundle.name);
        all.push_back({bundle.name, BundleHash(*archive), AllNeeds(needs, bundle.name)});
      }
      return {{{PublishedPath(mode, R2_Unity::PlatformName)},
               Publish(WriteBundleList(all), R2_Unity::PlatformName, mode)}};
    };
    // The list reads the bundles back from the tree, so it is made only after their run succeeded.
    if (products.Run(jobs)) products.Run({list});
    const BuildReport report = products.Finish();
    published.faults = report.faults;
    for (const BundleSource& bundle : sources) {
      const std::string file = tree + "/" + PublishedPath(mode, bundle.name);
      // The binary search needs the report's titles in sorted order.
      published.rows.push_back({bundle.name, size_t(engine::FileSize(file).value_or(0)),
                                std::ranges::binary_search(report.titles, bundle.name)});
    }
  } catch (const std::exception& fault) {
    // A fault thrown while building ends up in the result, so callers look at faults.
    published.faults.push_back(fault.what());
  }
  return published;
}

}  // namespace kit
