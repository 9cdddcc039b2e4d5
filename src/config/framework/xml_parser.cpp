/*
 * Turns XML into JSON shaped by a type's description, which XMLParse then reads into the record.
 * Value walks the description, not the XML, so elements that no field asks for are ignored.
 */
#include "config/framework/xml_parser.h"

#include <pugixml.hpp>
#include <stdexcept>

#include "engine/files/files.h"

using namespace engine;

namespace {

Json Value(const pugi::xpath_node& found, const ValueType& type) {
  // A box adds no level in the XML, so its content is read from the same place.
  if (type.kind == ValueType::Kind::Box) return Value(found, *type.item);
  const TypeInfo* const record = TypeInfo::Find(type.id);
  // Not a described record, so it is a plain value: the attribute's if the path led to one, else
  // the element's text.
  if (!record) return found.attribute() ? found.attribute().value() : found.node().text().get();
  Json json = Json::Object();
  for (const Field* field : record->fields()) {
    const std::string& path = field->otherNames.empty() ? field->name : field->otherNames[0];
    const pugi::xpath_node_set all = found.node().select_nodes(path.c_str());
    if (field->type->kind == ValueType::Kind::List) {
      Json items = Json::Array();
      for (const pugi::xpath_node& item : all) items.Add(Value(item, *field->type->item));
      // Set even when nothing matched, as an empty array; a missing single value is left out
      // instead.
      json.Set(field->name, std::move(items));
    } else if (!all.empty()) {
      json.Set(field->name, Value(all.first(), *field->type));
    }
  }
  return json;
}

}  // namespace

Json Orvane::XMLParser::ToJson(std::string_view xml, const ValueType& type) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  if (!result) throw std::runtime_error(result.description());
  // Paths start below the root element, whose own name isn't checked.
  return Value(document.document_element(), type);
}

std::string Orvane::XMLParser::Text(const std::string& path) {
  std::optional<std::string> text = ReadFile(path);
  if (!text) throw std::runtime_error("Can't read " + path);
  return std::move(*text);
}
