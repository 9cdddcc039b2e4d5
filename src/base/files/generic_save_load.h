/*
 * Saves objects as JSON that FileUtilities enciphers, and loads them back by the reverse path.
 * SaveObjectToFile turns the object into text, and SaveTextToFile encodes that text and writes it;
 * LoadObjectFromFile decodes before it parses. Callers must test a loaded pointer, since text that
 * can't be parsed gives null.
 */
#pragma once

#include <memory>

#include "base/files/file_utilities.h"

// Objects kept as enciphered JSON in the player's folder.
struct GenericSaveLoad {
  static void SaveTextToFile(std::string_view text, std::string_view name, bool isAbsolute = false) {
    FileUtilities::SaveFile(FileUtilities::EncodeData(text), name, isAbsolute);
  }
  template <class T>
  static void SaveObjectToFile(const T& object, std::string_view name) {
    SaveTextToFile(GetStringFromObject(&object), name);
  }
  // A missing file gives a new object, an unreadable one none.
  template <class T>
  static std::unique_ptr<T> LoadObjectFromFile(std::string_view name) {
    const auto stored = FileUtilities::LoadFile(name);
    // An empty file counts as missing, so it gives a default object and not an error.
    if (!stored || stored->empty()) {
      engine::LogInfo(std::string(name) + " not exist, create default");
      return std::make_unique<T>();
    }
    auto object = LoadObjectFromString<T>(FileUtilities::DecodeData(*stored));
    if (!object) engine::LogError("Failed to de-serialize object for file " + std::string(name));
    return object;
  }
  template <class T>
  static std::unique_ptr<T> LoadObjectFromString(std::string_view text) {
    auto object = std::make_unique<T>();
    // A failed parse drops the object, so no caller gets one that is partly filled.
    return engine::ReadJsonText(text, *object) ? std::move(object) : nullptr;
  }
  template <class T>
  static std::string GetStringFromObject(const T* object) {
    return object ? engine::WriteJson(*object).Dump() : "";
  }
};
