/*
 * Turns the pairs of a link into an action document and passes it to whoever follows deep links. A
 * shared playlist takes a shorter way and needs no type.
 */
#include "analytics/apps_flyer_callback.h"

#include "analytics/analytics_questions.h"
#include "engine/data/json.h"

void AppsFlyerCallback::ProcessDeepLink(const TextMap& values) {
  std::string type;
  Json param = Json::Object();
  for (const auto& [key, value] : values) {
    // Ends the walk wherever it stands among the pairs; what was gathered before is discarded.
    if (key == "playlist_id") return AskedByAnalytics().openSharedPlaylist(value);
    if (key == "type") type = value;
    if (key == "songID") param.Set(key, value);
    if (key == "path") {
      std::string path = value;
      // Dots stand for slashes in a link's path: "Shop.Songs" becomes "Shop/Songs".
      std::replace(path.begin(), path.end(), '.', '/');
      param.Set(key, path);
    }
  }
  if (type != "Navigate" && type != "PlaySong" && type != "PlaySongAndUnlock" && type != "OpenStore")
    return LogWarning("[DeepLink] ignored a link of type \"" + type + "\"");
  AskedByAnalytics().followDeepLink(Json::Object({{"type", type}, {"param", std::move(param)}}).Dump());
}
