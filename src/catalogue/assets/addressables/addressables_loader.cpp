/*
 * Reads the index that maps keys and labels to paths, and finishes the loads that the templates in
 * the header start. A load waits for the index, looks up its path and ends in End, which tells
 * success from failure and keeps the handles that got something.
 */
#include "catalogue/assets/addressables/addressables_loader.h"

#include "engine/data/describe.h"

namespace {

struct AddressablesIndex {
  std::map<std::string, std::string> keys, labels;
};

}  // namespace

DESCRIBE(AddressablesIndex) {
  field("keys", &AddressablesIndex::keys);
  field("labels", &AddressablesIndex::labels);
}

void AddressablesLoader::Initialize() {
  // The handle is set before the reading begins, so a second call returns here even while the
  // first is under way. A failed index isn't read again either.
  if (initialization_) return;
  LogInfo("Addressables: initialisation");
  initialization_ = std::make_shared<AddressablesHandle>();
  initialization_->debugName = "config/addressables";
  LoadResourceLater<TextAsset>(
      initialization_->debugName,
      [this, known = initialization_](Ref<TextAsset> text) {
        AddressablesIndex index;
        if (!text) {
          known->error = "there is no index";
        } else if (!ReadJsonText(text->text, index)) {
          known->error = "the index can't be read";
        }
        keys_ = std::move(index.keys);
        labels_ = std::move(index.labels);
        // Comes after the maps and the error are set, since the waiting loads go on as soon as
        // this is true.
        known->isDone = true;
        if (known->error.empty()) return LogInfo("Addressables: initialised");
        LogError("Addressables: the initialisation failed, most likely catalogue requests timed out: " +
                 known->debugName + ".\nReason: " + known->error);
      },
      this);
}

AddressablesLoader::Word AddressablesLoader::WordOf(AddressablesLabel label) {
  // In the order of AddressablesLabel, whose value is the index here: ThemeIcons is 2 and gives
  // "ThemeIcons". A new label needs its name at the same place.
  constexpr const char* kNames[] = {"Default", "Avatars", "ThemeIcons", "CountryFlags",
                                    "DiscoveryGenreBanners"};
  return {kNames[int(label)], true};
}

std::string AddressablesLoader::PathOf(const Word& word) const {
  const std::map<std::string, std::string>& paths = word.isLabel ? labels_ : keys_;
  const auto found = paths.find(word.text);
  return found == paths.end() ? "" : found->second;
}

void AddressablesLoader::End(const Handle& handle, const Failure& failed) {
  handle->isDone = true;
  // One asset is enough for success: a folder where two of three files loaded counts as loaded.
  if (!handle->assets.empty()) {
    inUsedHandles_.push_back(handle);
    return;
  }
  // Set before the callback, which can read it from the handle. LoadAll also tells by it whether
  // to call the callback for success.
  handle->error = "there is no such asset";
  if (failed) failed(handle);
  LogError("<b><color=#DB3333>FAILED</color></b> to load asset: " + handle->debugName +
           ".\nReason: " + handle->error);
}

void AddressablesLoader::ReleaseAllHandles() {
  // The list is emptied before the handles are cleared. Whoever still holds a handle sees it done,
  // with no assets and no error.
  for (const Handle& handle : std::exchange(inUsedHandles_, {})) handle->assets.clear();
}
