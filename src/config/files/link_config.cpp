/*
 * Builds addresses on the content network and picks the link for a country.
 */
#include "config/files/link_config.h"

#include "engine/data/describe.h"
#include "engine/files/settings.h"

DESCRIBE(LinkConfig::Data) {
  field("url", &LinkConfig::Data::url);
  field("country", &LinkConfig::Data::country);
}
DESCRIBE(LinkConfig) {
  field("listData", &LinkConfig::listData);
}

std::string CdnFile(std::string_view path) {
  return engine::Setting("cdnHost").append(path);
}

const LinkConfig::Data* LinkConfig::GetDataWithCoutryCode(std::string_view code) const {
  // The codes are the outer loop, so an exact match late in the list still wins over a default
  // entry that stands before it.
  for (const std::string_view country : {code, std::string_view(ConfigType::DEFAULT)}) {
    for (const Data& data : listData) {
      if (data.country == country) return &data;
    }
  }
  return nullptr;
}
