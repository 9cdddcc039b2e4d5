/*
 * Small helpers that log bad list places, turn milliseconds into a date, mask identifiers and move
 * an object before calling a method by name.
 */
#include "base/util/game_utils.h"

#include "engine/data/text.h"

void ListExtensions::ReportIndex(int index, size_t count) {
  if (index < 0) {
    LogWarning("try get value error, index invalid " + std::to_string(index));
  } else {
    LogWarning("try get value error, index out of range index " + std::to_string(index) +
               " list count: " + std::to_string(count));
  }
}

UtcTime GameUtils::UnixTimeToDateTime(int64_t javaTimeStamp) {
  return FromUnixSeconds(javaTimeStamp / 1000);
}

std::string GameUtils::ToStringHide(std::string_view str) {
  const std::u32string letters = ToUtf32(str);
  // Hides three tenths, but at least three letters: of 20 letters 6 are hidden, of 5 letters 3,
  // and 3 or fewer give just "***". Counting in UTF-32 keeps a letter of several bytes whole.
  const size_t hidden = std::max<size_t>(3, letters.size() * 3 / 10);
  if (letters.size() <= hidden) return "***";
  return std::string(hidden, '*') + ToUtf8(std::u32string_view(letters).substr(hidden));
}

void PianoUtils::DoTweenMoveEasyType(SceneObject& target, Ref<SceneObject> objCallback, Vec3 vecStart,
                                     Vec3 vecEnd, std::string callbackFinish, Ease easyType, float time) {
  target.SetLocalPosition(vecStart);
  TweenLocalPosition(target, vecEnd, time)
      .SetEase(easyType)
      .OnComplete([objCallback = std::move(objCallback), callbackFinish = std::move(callbackFinish)] {
        if (!objCallback || callbackFinish.empty()) return;
        std::vector<Ref<Component>> components;
        // References are gathered first because a called method may add or remove components,
        // which would upset a loop over the object's own list. One that has gone by its turn is
        // skipped.
        for (const auto& component : objCallback->components()) components.emplace_back(*component);
        for (const Ref<Component>& component : components) {
          if (component) CallMethod(*component, callbackFinish);
        }
      });
}
