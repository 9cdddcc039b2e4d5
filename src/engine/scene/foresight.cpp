/*
 * Finds the pictures that a scene's XML and its templates name, and sends them to the graphics
 * card. LoadPicturesOf parses the files in the background, then asks for each picture.
 * PicturesOnTheirWay counts the answers and, after the last one, sends the pictures over as many
 * rounds as it takes. The caller's function runs at the end, also when there is nothing to load.
 */
#include "engine/scene/foresight.h"

#include <chrono>
#include <pugixml.hpp>
#include <unordered_set>

#include "engine/data/text.h"
#include "engine/draw/device.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture_data.h"
#include "engine/files/files.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

constexpr std::string_view kSceneFiles[] = {".xml"};

// The values in a file and its templates that may be a picture's name. From any thread.
class NamesInScene : pugi::xml_tree_walker {
 public:
  explicit NamesInScene(std::string scene) {
    files_.push_back(std::move(scene));
    // A work list that grows while the loop runs, as Take adds the templates that a file names.
    // Hence the index, and the copy in from_: growing may move the strings.
    for (size_t i = 0; i < files_.size(); ++i) {
      from_ = files_[i];
      const std::optional<std::string> text = ReadFile(from_);
      pugi::xml_document document;
      if (text && document.load_buffer(text->data(), text->size())) document.traverse(*this);
    }
  }
  std::unordered_set<std::string> names;

 private:
  bool for_each(pugi::xml_node& node) override {
    for (const pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view value = attribute.value();
      // With use="kit/Button" this takes "templates/kit/Button", and the slash makes the lines
      // below take "kit/Button" too.
      if (attribute.name() == std::string_view("use")) Take("templates/" + std::string(value));
      if (value.find('/') == value.npos) continue;
      for (const std::string& part : Split(value, ',')) Take(std::string(Trim(part)));
    }
    return true;
  }

  void Take(const std::string& written) {
    const std::string name = ResourceSeenFrom(from_, written);
    if (!names.insert(name).second) return;
    std::string file = ResourceFile(name, kSceneFiles);
    // Two names may lead to one file, so the file is checked as well; templates that use each
    // other would otherwise be read without end.
    if (!file.empty() && std::find(files_.begin(), files_.end(), file) == files_.end())
      files_.push_back(std::move(file));
  }

  std::vector<std::string> files_;  // the scene's and those of its templates
  std::string from_;                // the one that is read now
};

// How long sending pictures to the graphics card may hold up a frame.
constexpr std::chrono::milliseconds kSending(4);

struct PicturesOnTheirWay : std::enable_shared_from_this<PicturesOnTheirWay> {
  std::vector<Ref<Texture>> pictures;
  size_t missing = 0, sent = 0;
  std::function<void(std::vector<Ref<Texture>>)> done;

  void Take(Ref<Texture> picture) {
    // A picture that failed to load still counts as an answer, or the others would wait for ever.
    if (picture) pictures.push_back(std::move(picture));
    if (--missing == 0) Send();
  }
  // Whoever waits for them has work to do, and gets a frame without any of this.
  void Send() {
    const auto end = std::chrono::steady_clock::now() + kSending;
    bool isIdle = true;
    while (sent < pictures.size() && std::chrono::steady_clock::now() < end) {
      // The same picture is offered again until the answer is false; only then does sent move on.
      if (pictures[sent] && Device::Send(*pictures[sent])) {
        isIdle = false;
        if (pictures[sent]->IsComing()) break;
      } else {
        ++sent;
      }
    }
    if (isIdle && sent == pictures.size()) return done(std::move(pictures));
    PostToMain([self = shared_from_this()] { self->Send(); });
  }
};

}  // namespace

void LoadPicturesOf(const std::string& file, std::function<void(std::vector<Ref<Texture>>)> done) {
  static constexpr std::string_view kPictureFiles[] = {".png", ".jpg", ".jpeg", ".webp"};
  const auto files = std::make_shared<std::unordered_set<std::string>>();
  const auto others = std::make_shared<std::unordered_set<std::string>>();
  const auto look = [file, files, others] {
    for (const std::string& name : NamesInScene(file).names)
      (ResourceFile(name, kPictureFiles).empty() ? others : files)->insert(name);
  };
  const auto load = [files, others, done = std::move(done)]() mutable {
    std::unordered_set<std::string> pages;
    for (const std::string& name : *others) {
      if (std::string page = AtlasPageOf(name); !page.empty()) pages.insert(std::move(page));
    }
    if (files->empty() && pages.empty()) return done({});
    const auto coming = std::make_shared<PicturesOnTheirWay>();
    // The full count stands before the first load is asked for, so an early answer can't bring it
    // to zero too soon.
    coming->missing = files->size() + pages.size();
    coming->done = std::move(done);
    for (const std::string& page : pages)
      LoadResourceLater<Texture>(page, [coming](Ref<Texture> texture) { coming->Take(texture); });
    for (const std::string& name : *files)
      LoadResourceLater<Sprite>(
          name, [coming](Ref<Sprite> sprite) { coming->Take(sprite ? sprite->texture : nullptr); });
  };
  RunInBackground(look, load);
}

}  // namespace engine
