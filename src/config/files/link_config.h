#pragma once

#include <string>
#include <string_view>
#include <vector>

// The address of a file on the content network. While no host is set it is only the path, whose last part
// still names the built-in and the kept file.
std::string CdnFile(std::string_view path);

// Where one configuration file lies for each country.
struct LinkConfig {
  struct Data {
    std::string url, country;
  };
  struct ConfigType {
    static constexpr const char* DEFAULT = "default";
    static constexpr const char* AB_SONG_CONFIG = "ab_song_config";
    static constexpr const char* AB_LEVEL_CONFIG = "ab_level_config";
    static constexpr const char* SONG = "song";
    static constexpr const char* LEVEL = "level";
  };

  LinkConfig() = default;
  explicit LinkConfig(std::string url) : listData{{std::move(url), ConfigType::DEFAULT}} {}

  // The entry of exactly that country, else the default one, else none.
  const Data* GetDataWithCoutryCode(std::string_view code) const;

  std::vector<Data> listData;
};
