#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/math.h"
#include "engine/files/resources.h"
#include "engine/time/tween.h"

namespace pugi {
class xml_node;
}

namespace engine {

class Component;
class SceneObject;
struct ClipTarget;

// A motion: what some members of an object's tree do over time, and what happens on the way. The resource
// NAME.clip is one as a text:
//
//   <Clip length="0.5" loops="false">
//     <Track of="Icon" member="scale" keys="0: 0 0; 0.3: 1.1 1.1 OutBack; 0.5: 1 1"/>
//     <Track of="Icon:SpriteRenderer" member="sprite" keys="0: fx/ring1; 0.1: fx/ring2"/>
//     <Event at="0.5" call="OnShown"/>
//   </Clip>
//
// `of` is a path below the animated object, "" itself; a component follows its colon. Members of an object
// are position, rotation, scale and active; of a component all described ones, "colour.a" too. Between two
// keys the way is that of the later key's ease. Numbers move, everything else changes at its key.
class Clip : public Asset {
 public:
  struct Key {
    float time = 0;
    Vec4 numbers;
    std::string text;  // where it is no number
    Ease ease = Ease::OutQuad;
  };
  struct Track {
    std::string object, component, member;
    int numbers = 0;  // how many; 0: texts
    std::vector<Key> keys;
  };
  struct Event {
    float time = 0;
    std::string method;    // of any component of the animated object
    std::string argument;  // or ""
  };

  float length = 0;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Event> events;

  // Puts an object's tree where the clip has it at a time. What isn't there is left out.
  void Sample(SceneObject& object, float time) const;

  // The parts of an element; without a length, that of its last key or event.
  void Read(const pugi::xml_node& element);
};

// An XML file as loaders hand it on, a pugi::xml_document; what is broken is logged.
std::shared_ptr<void> ReadXmlFile(const std::string& file);

// A clip with the members that it moves in one tree, found once.
class BoundClip {
 public:
  BoundClip();
  ~BoundClip();
  void Bind(const Clip* clip, SceneObject& object);
  void Sample(float time);

 private:
  const Clip* clip_ = nullptr;
  std::vector<ClipTarget> targets_;
};

}  // namespace engine
