/*
 * Reads clips from XML and moves objects by them. Clip::Read turns tracks into keys sorted by time
 * and collects the events. BoundClip::Bind looks up the object or component of each track once, so
 * that Sample only has to work out the value at a time and write it. Tracks made of numbers glide
 * between keys, while those with texts jump from one to the next. Targets point into the clip's
 * tracks, so the clip must outlive its binding and keep its tracks unchanged.
 */
#include "engine/draw/clip.h"

#include <pugixml.hpp>

#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/data/value_reader.h"
#include "engine/files/files.h"
#include "engine/object/object.h"

namespace engine {

struct ClipTarget {
  const Clip::Track* track;
  Ref<SceneObject> object;  // one of the two
  Ref<Component> component;
  int lastKey = -1;  // of texts: the one that is set
};

namespace {

// Takes texts like "0: 1 2; 0.5: 3 4", which gives two keys of two numbers each.
void ReadKeys(std::string_view text, Clip::Track& track) {
  for (const std::string& part : Split(text, ';')) {
    const size_t colon = part.find(':');
    const std::optional<double> time = ParseNumber(Trim(std::string_view(part).substr(0, colon)));
    // Parts without a colon or a valid time are left out. The check has to stand before colon + 1
    // is used, which would wrap to 0 for a missing colon.
    if (colon == part.npos || !time) continue;
    Clip::Key key;
    key.time = float(*time);
    key.text = Trim(std::string_view(part).substr(colon + 1));
    int numbers = 0;
    float* const into[] = {&key.numbers.x, &key.numbers.y, &key.numbers.z, &key.numbers.w};
    bool allNumbers = true;
    for (const std::string& word : Split(key.text, ' ')) {
      if (word.empty()) continue;
      // Four numbers fit. Any further word has to name an ease, or the key counts as text.
      if (const std::optional<double> number = ParseNumber(word); number && numbers < 4) {
        *into[numbers++] = float(*number);
      } else if (const std::optional<Ease> ease = EnumValue<Ease>(word)) {
        key.ease = *ease;
      } else {
        allNumbers = false;
      }
    }
    // The highest count of numbers in a key, or 0 for a track of texts. One text is enough and the
    // 0 stays: a number, a text and a number give 1, 0, 0.
    track.numbers =
        allNumbers && (track.keys.empty() || track.numbers > 0) ? std::max(track.numbers, numbers) : 0;
    track.keys.push_back(std::move(key));
  }
  // Keys of equal time keep their written order, which allows jumps: with 5 and then 9 at time 1,
  // the value runs up to 5 and is 9 from time 1 on.
  std::stable_sort(track.keys.begin(), track.keys.end(),
                   [](const Clip::Key& a, const Clip::Key& b) { return a.time < b.time; });
}

Vec4 NumbersAt(const Clip::Track& track, float time) {
  // There must be at least one key; Clip::Read drops tracks that have none.
  const std::vector<Clip::Key>& keys = track.keys;
  size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) ++next;
  // Before the first key and after the last the value stands still.
  if (next == 0) return keys.front().numbers;
  if (next == keys.size()) return keys.back().numbers;
  const Clip::Key &a = keys[next - 1], &b = keys[next];
  // The ease belongs to the key being approached. Here a.time <= time < b.time, so the divisor is
  // above zero. For keys at 0 and 2, time 0.5 gives 0.25 before easing.
  const float t = Apply(b.ease, (time - a.time) / (b.time - a.time));
  return {Lerp(a.numbers.x, b.numbers.x, t), Lerp(a.numbers.y, b.numbers.y, t),
          Lerp(a.numbers.z, b.numbers.z, t), Lerp(a.numbers.w, b.numbers.w, t)};
}

int KeyAt(const Clip::Track& track, float time) {
  // Before the first key's time its text already applies.
  int key = 0;
  while (key + 1 < int(track.keys.size()) && track.keys[size_t(key) + 1].time <= time) ++key;
  return key;
}

void MoveObject(SceneObject& object, const Clip::Track& track, Vec4 n) {
  const std::string_view member = track.member;
  // The present values fill in what a track doesn't give, such as z for a position of two numbers.
  // Tracks of a single axis have their number in n.x, whichever axis it is.
  const Vec3 place = object.LocalPosition();
  const Vec2 scale = object.LocalScale();
  if (member == "position") object.SetLocalPosition({n.x, n.y, track.numbers > 2 ? n.z : place.z});
  if (member == "position.x") object.SetLocalPosition({n.x, place.y, place.z});
  if (member == "position.y") object.SetLocalPosition({place.x, n.x, place.z});
  if (member == "rotation") object.SetLocalRotation(n.x);
  if (member == "scale") object.SetLocalScale(track.numbers > 1 ? Vec2{n.x, n.y} : Vec2{n.x, n.x});
  if (member == "scale.x") object.SetLocalScale({n.x, scale.y});
  if (member == "scale.y") object.SetLocalScale({scale.x, n.x});
  if (member == "active") object.SetActive(n.x != 0);
}

bool SetNumbers(const ValueType& type, void* member, Vec4 n) {
  switch (type.kind) {
    case ValueType::Kind::Float:
      if (type.size == sizeof(float)) {
        *static_cast<float*>(member) = n.x;
      } else {
        *static_cast<double*>(member) = double(n.x);
      }
      return true;
    case ValueType::Kind::Bool: *static_cast<bool*>(member) = n.x != 0; return true;
    case ValueType::Kind::Numbers: {
      const float values[] = {n.x, n.y, n.z, n.w};
      // Copies no more floats than the member has names, or it would write past a smaller one.
      std::copy_n(values, std::min(type.names.size(), std::size(values)), static_cast<float*>(member));
      return true;
    }
    default: {
      ValueReader reader({}, nullptr);
      // Other kinds get a whole number through the reader, so 2.6 arrives as 3.
      return reader.Read(Json(int64_t(std::lrint(n.x))), type, member);
    }
  }
}

bool SetText(const ValueType& type, void* member, const std::string& text) {
  ValueReader reader({}, nullptr);
  reader.written = true;
  // A text can stand for an asset by its path, which is loaded here. References to anything else
  // resolve to nothing.
  reader.resolve = [](std::string_view path, const ValueType::Reference& reference) -> Tracked* {
    return reference.to == ValueType::Reference::To::Asset ? detail::Load(reference.type, path).Get()
                                                           : nullptr;
  };
  return reader.Read(Json(text), type, member);
}

void Move(ClipTarget& target, float time) {
  const Clip::Track& track = *target.track;
  const Vec4 numbers = track.numbers > 0 ? NumbersAt(track, time) : Vec4{};
  if (SceneObject* object = target.object.Get()) {
    MoveObject(*object, track, numbers);
    return;
  }
  Component* const component = target.component.Get();
  const TypeInfo* const type = component ? component->Type() : nullptr;
  // A component destroyed since the binding leaves its reference empty, and the track does
  // nothing.
  if (!type) return;
  if (track.member == "enabled") {
    component->SetEnabled(numbers.x != 0);
    return;
  }
  const int key = track.numbers > 0 ? -1 : KeyAt(track, time);
  // Numbers are written at every sample, a text only when its key changes. This spares parsing or
  // loading it in each frame, and lastKey starts at -1 so that the first text is written.
  if (key >= 0 && key == target.lastKey) return;
  target.lastKey = key;
  const auto write = [&](const ValueType& member, void* value) {
    return key < 0 ? SetNumbers(member, value, numbers)
                   : SetText(member, value, track.keys[size_t(key)].text);
  };
  // By reference: a copy would take memory in every frame.
  FollowPath(*type, type->Members(*component), track.member, true, std::ref(write));
}

Component* FindComponent(const SceneObject& object, std::string_view type) {
  for (const auto& component : object.components()) {
    const TypeInfo* info = component->Type();
    const std::string_view name = info ? std::string_view(info->name()) : "";
    // The type may be given in full or by its end after a dot: "Image" finds "UI.Image" but not
    // "RawImage". The size is compared first so that the index can't fall below zero.
    if (name == type ||
        (name.size() > type.size() && name.ends_with(type) && name[name.size() - type.size() - 1] == '.'))
      return component.get();
  }
  return nullptr;
}

[[maybe_unused]] const bool clipsLoad = RegisterAssetLoader(
    typeid(Clip), {{".clip"}, ReadXmlFile, [](std::shared_ptr<void> document) -> std::unique_ptr<Asset> {
                     auto clip = std::make_unique<Clip>();
                     clip->Read(std::static_pointer_cast<pugi::xml_document>(document)->document_element());
                     return clip;
                   }});

}  // namespace

std::shared_ptr<void> ReadXmlFile(const std::string& file) {
  auto document = std::make_shared<pugi::xml_document>();
  const pugi::xml_parse_result result = document->load_file(file.c_str());
  if (!result) LogError(file + ": " + result.description());
  // A file that can't be read or parsed gives null, after the error is logged.
  return result ? document : nullptr;
}

void Clip::Read(const pugi::xml_node& element) {
  for (const pugi::xml_node child : element.children("Track")) {
    Track track;
    const std::string_view of = child.attribute("of").value();
    // "Arm:Sprite" means a component on the object Arm, "Arm" the object itself, and ":Sprite" a
    // component on the object that the clip is bound to. Without a colon the limit to size()
    // leaves the component empty.
    const size_t colon = std::min(of.find(':'), of.size());
    track.object = of.substr(0, colon);
    track.component = of.substr(std::min(colon + 1, of.size()));
    track.member = child.attribute("member").value();
    ReadKeys(child.attribute("keys").value(), track);
    if (track.keys.empty()) continue;
    length = std::max(length, track.keys.back().time);
    tracks.push_back(std::move(track));
  }
  for (const pugi::xml_node child : element.children("Event")) {
    events.push_back(
        {child.attribute("at").as_float(), child.attribute("call").value(), child.attribute("with").value()});
    length = std::max(length, events.back().time);
  }
  // Animator calls events in list order, so within a step they follow their times, and equal times
  // their order in the file.
  std::stable_sort(events.begin(), events.end(),
                   [](const Event& a, const Event& b) { return a.time < b.time; });
  // Until here the length is that of the last key or event. One given in the file replaces it,
  // even a shorter one.
  length = element.attribute("length").as_float(length);
  loops = element.attribute("loops").as_bool(loops);
}

void Clip::Sample(SceneObject& object, float time) const {
  // Looks up every track anew for this one sample; a BoundClip that is kept does so once.
  BoundClip bound;
  bound.Bind(this, object);
  bound.Sample(time);
}

BoundClip::BoundClip() = default;
// Defined here because ClipTarget is complete in this file, which destroying the targets needs.
BoundClip::~BoundClip() = default;

void BoundClip::Bind(const Clip* clip, SceneObject& object) {
  clip_ = clip;
  // New targets also forget the last text set, so entering a state again writes its texts again.
  // Binding null leaves nothing to sample.
  targets_.clear();
  if (!clip) return;
  targets_.reserve(clip->tracks.size());
  for (const Clip::Track& track : clip->tracks) {
    SceneObject* const moved = track.object.empty() ? &object : object.Find(track.object);
    if (!moved) continue;
    ClipTarget target{&track, {}, {}};
    if (track.component.empty()) {
      target.object = moved;
    } else {
      target.component = FindComponent(*moved, track.component);
    }
    // Tracks whose object or component isn't found are dropped, and the rest of the clip still
    // plays.
    if (target.object || target.component) targets_.push_back(std::move(target));
  }
}

void BoundClip::Sample(float time) {
  for (ClipTarget& target : targets_) Move(target, time);
}

}  // namespace engine
