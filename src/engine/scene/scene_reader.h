#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/object.h"

namespace engine {

// A scene or template file on its way to objects.
class SceneReader {
 public:
  // Reads the file and takes it apart; from any thread.
  explicit SceneReader(std::string file);
  ~SceneReader();

  // Why there will be no objects, or "".
  const std::string& error() const { return error_; }
  // Makes objects, all asleep, for about that many seconds or until they are all there; answers whether
  // they are. Main thread only.
  bool Build(double seconds);
  float Progress() const { return progress_; }
  std::vector<std::unique_ptr<SceneObject>> TakeRoots() { return std::move(roots_); }

 private:
  struct Document;
  std::unique_ptr<Document> document_;
  std::string error_;
  float progress_ = 0;
  std::vector<std::unique_ptr<SceneObject>> roots_;
};

}  // namespace engine
