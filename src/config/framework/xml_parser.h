#pragma once

#include <string>
#include <string_view>

#include "engine/data/describe.h"

namespace Orvane {

// Reads XML into a described record, for the tool that notes which versions of the phone's services a build
// contains. A member is read from the element of its name, or from where its second name leads: "@spec" to an
// attribute, "versions/version" to all such elements. Throws when the text or file doesn't read.
struct XMLParser {
  template <class T>
  static T XMLParse(std::string_view xml) {
    T record;
    engine::ReadJson(ToJson(xml, engine::kValueType<T>), record, {.textIsValue = true});
    return record;
  }
  template <class T>
  static T XMLParseFromFile(const std::string& path) {
    return XMLParse<T>(Text(path));
  }

 private:
  static engine::Json ToJson(std::string_view xml, const engine::ValueType& type);
  static std::string Text(const std::string& path);
};

}  // namespace Orvane
