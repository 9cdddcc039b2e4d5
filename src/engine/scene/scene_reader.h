#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/object.h"

namespace engine {

// A scene or template file on its way to objects. A scene has a list of them, a template is one:
//
//   <Object name="Retry" use="kit/Button" anchor="bottom" y="120">
//     <Metronome seconds="0.5" lamp="Lamp"/>
//     <Override path="Label:TextOrv.text" value="RETRY"/>
//     <On event="click" call="#Splash:GameInitializer.RetryLastInitialization"/>
//     <Object name="Lamp" active="false"/>
//   </Object>
//
// `use` begins with a copy of a template. An element is a component by its type's name, one that the template
// has or a new one; its attributes are members, written as a person would, and longer values are elements in
// it. A reference is an object's name or path, seen from where it is written: below, then beside, then
// further up; "." is the object itself, "#Name" any of the file, "Name:Type" one of its components.
//
// A new object comes after its siblings, or with before="Buttons" before the one of that name, also among
// those that a template has.
//
// What doesn't fit is logged with file and line, and left out.
class SceneReader {
 public:
  // Reads the file and takes it apart; from any thread.
  explicit SceneReader(std::string file);
  ~SceneReader();

  // Why there will be no objects, or "".
  const std::string& error() const;
  // Makes objects, all asleep, for about that many seconds or until they are all there; answers whether
  // they are. Main thread only.
  bool Build(double seconds);
  float Progress() const;
  std::vector<std::unique_ptr<SceneObject>> TakeRoots();

 private:
  struct Work;
  std::unique_ptr<Work> work_;
};

}  // namespace engine
