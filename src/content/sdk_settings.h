#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/files/resources.h"

// What the client of the content service is set up with, and its fixed words.

namespace Music::QRD {

// The file "QRDSetting". Whoever holds the key writes it in here before the client wakes.
struct QRDSetting {
  std::string accessKey;
  bool autoInitialize = true;
  int initTimeout = 0;  // seconds that the client tries to sign in; below 1: no end but that of its tries
  std::vector<std::string> embeddedPlaylistIds;
  bool debuggable = true;
  bool enableFirebaseAnalytics = true;
  bool useHoneycombProxy = true;

  static QRDSetting& Shared();  // of the run
};

struct QRDVersion {
  static constexpr int MAJOR = 4, MINOR = 2, REVISION = 4;
  static constexpr const char* META = "";
  static constexpr const char* VERSION = "4.2.4";
};

struct QRDConstant {
  static constexpr int MAX_RETRY = 2;
  static constexpr const char* EMBEDDED_MUSIC_FOLDER_NAME = "EmbeddedMusicFiles";
  static constexpr const char* EMBEDDED_PLAYLIST_FOLDER_NAME = "EmbeddedPlaylists";
  static constexpr int SONG_PER_PAGE = 50, ARTIST_PER_PAGE = 50;
  static constexpr const char* CACHE_PLAYLIST_SUFFIX = ".playlist";
  static constexpr const char* GENRE_TYPE = "tag";
  static constexpr const char* KVB_VERSION = "v4";

  // Settings; empty as shipped.
  static std::string API_BASE_URL();
  static std::string API_BASE_URL_STAGING();
  static std::string API_BASE_URL_QC();
  static std::string API_BASE_URL_DEV();
  static std::string BACKUP_CDN_DOWNLOAD_BASE_URL();
};

// Keys of what can be changed from afar.
struct QRDRemoteConfig {
  static constexpr const char* OVERRIDE_SONG_DATA = "qrd_override_song_data";
  static constexpr const char* CDN = "qrd_cdn";
  static constexpr const char* USE_UNITY_DOWNLOADER = "qrd_unity_downloader";
  static constexpr const char* USE_LIBHONEY_DOTNET = "qrd_use_libhoney_dotnet";
  static constexpr const char* USE_LIBHONEY_CS_LEGACY = "qrd_use_libhoney_cs_legacy";
};

}  // namespace Music::QRD
