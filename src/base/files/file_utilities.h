#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/app/log.h"
#include "engine/data/describe.h"

struct JsonParseResult {
  bool Failed = false;
};

// Files of the player's own folder, by relative path, from any thread; an absolute path is taken as it is
// where the caller says so. A path that would leave the folder is refused.
struct FileUtilities {
  static std::string GetWritablePath(std::string_view relative);
  // Where a file fetched from that address is kept.
  static std::string GetWritablePathFromUrl(std::string_view url);

  static bool IsFileExist(std::string_view path, bool isAbsolutePath = false);
  static std::optional<std::string> LoadFile(std::string_view path, bool isAbsolutePath = false);
  static bool DeleteFile(std::string_view path, bool isAbsolutePath = false);
  // Replaces the file whole; answers its full path, or none.
  static std::optional<std::string> SaveFile(std::string_view bytes, std::string_view path,
                                             bool isAbsolutePath = false, bool isSaveResource = false);
  // Copies the built-in text resource under its name.
  static void SaveFileFromResources(std::string_view name);

  // The text codec of everything that is cached: plain text is legal input and comes back unchanged.
  static std::string EncodeData(std::string_view text);
  static std::string DecodeData(std::string_view text);

  // A name from an address, a reply or a link, where it may become a file's: one plain segment that is none
  // of the game's own files.
  static std::optional<std::string> OutsideName(std::string_view name);
  // What something from the web is called on disk: the last part of its address. Where a query follows, many
  // have the same one, and it may hold a key: those are a hash of the whole address.
  static std::string WebName(std::string_view url);

  template <class T>
  static JsonParseResult JsonSerialize(const T& data, std::string& text) {
    text = engine::WriteJson(data).Dump();
    return {};
  }
  // A text that doesn't read leaves the data as it was.
  template <class T>
  static JsonParseResult JsonDeserialize(std::string_view text, T& data) {
    if (engine::ReadJsonText(text, data)) return {};
    engine::LogError("fail when try parse data, type: " + TypeName(typeid(T)));
    return {.Failed = true};
  }

  template <class T>
  static void SerializeObjectToFile(const T* object, std::string_view name, std::string_view password = "",
                                    bool isAbsolutePath = false, bool isSaveResource = false) {
    if (!object) return;
    std::string text;
    JsonSerialize(*object, text);
    SaveFile(Encipher(text, password), name, isAbsolutePath, isSaveResource);
  }
  template <class T>
  static std::unique_ptr<T> DeserializeObjectFromFile(std::string_view name, std::string_view password = "",
                                                      bool isAbsolutePath = false) {
    return ReadObject<T>(LoadFile(name, isAbsolutePath), name, password);
  }
  template <class T>
  static std::unique_ptr<T> DeserializeObjectFromFileWithoutDictionary(std::string_view name,
                                                                       std::string_view password = "",
                                                                       bool isAbsolutePath = false) {
    return DeserializeObjectFromFile<T>(name, password, isAbsolutePath);
  }
  template <class T>
  static std::unique_ptr<T> DeserializeObjectFromResourceWithoutDictionary(std::string_view name,
                                                                           std::string_view password = "") {
    return ReadObject<T>(LoadTextResource(name), name, password);
  }

 private:
  static std::string TypeName(const std::type_info& type);
  static std::string Encipher(std::string_view text, std::string_view password);
  static std::optional<std::string> LoadTextResource(std::string_view name);
  // The plain text of a stored object, or none, with its line in the log.
  static std::optional<std::string> PlainText(const std::optional<std::string>& stored, std::string_view name,
                                              std::string_view password);
  template <class T>
  static std::unique_ptr<T> ReadObject(const std::optional<std::string>& stored, std::string_view name,
                                       std::string_view password) {
    const auto text = PlainText(stored, name, password);
    auto object = std::make_unique<T>();
    return text && !JsonDeserialize(*text, *object).Failed ? std::move(object) : nullptr;
  }
};
