#include "engine/scene/scene_reader.h"

#include <pugixml.hpp>

namespace engine {

struct SceneReader::Document {
  pugi::xml_document xml;
};

SceneReader::SceneReader(std::string file) : document_(new Document) {
  const pugi::xml_parse_result result = document_->xml.load_file(file.c_str());
  if (!result) error_ = file + ": " + result.description();
}

SceneReader::~SceneReader() = default;

bool SceneReader::Build(double) {
  const auto fill = [](auto& self, SceneObject& object, pugi::xml_node node) -> void {
    object.SetActive(node.attribute("active").as_bool(true));
    for (const pugi::xml_node child : node.children("Object")) {
      self(self, SceneObject::Make(child.attribute("name").value(), &object), child);
    }
  };
  for (const pugi::xml_node node : document_->xml.document_element().children("Object")) {
    roots_.push_back(SceneObject::MakeAsleep(node.attribute("name").value()));
    fill(fill, *roots_.back(), node);
  }
  progress_ = 1;
  return true;
}

}  // namespace engine
