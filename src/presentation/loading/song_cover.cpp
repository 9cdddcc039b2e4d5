/*
 * Sets the cover of a song on a particle system, from the image cache if it is there, else through
 * a load that ends later. The usual cover goes on first, so a missing song, an empty address or a
 * failed load simply leaves it in place.
 */
#include "presentation/loading/song_cover.h"

#include "catalogue/assets/image_factory.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/game_info.h"
#include "navigation/service_holder.h"
#include "session/global_service.h"

void ShowSongCover(const std::shared_ptr<ConfigSongDataItem>& song, ParticleSystem& disc) {
  if (!disc.material) disc.material = Material::Make(Shader::Rounded);
  disc.sprites = {Orvane::Singleton::GameConfigManager()->GameInfo->DefaultSongCover};
  if (!song) return;
  if (song->squareCover.empty())
    return LogInfo("Failed to load song cover, the current song may not have cover: \n" + song->songName);
  const std::string& cover = song->squareCover;
  if (ImageFactory::Contains(cover)) {
    disc.sprites = {ImageFactory::GetWithoutCheck(cover)};
    return;
  }
  const auto show = [song, shown = &disc](const Ref<Texture>& texture) {
    const Ref<Sprite> sprite = ImageFactory::TryGetSprite(song->squareCover, *texture);
    // A late load for song A is dropped if B is current by then, or it would replace B's cover.
    // The captured pointer keeps the song's data alive until this runs.
    if (GlobalService::Instance()->CurrentSongPlay() == song)
      shown->sprites = {sprite};  // no other was chosen meanwhile
  };
  Resources2::Load_WebCache<Texture>(cover)
      .Set_GlobalId(cover)
      .Set_OnComplete(&disc, show)
      .Set_OnError(
          [](const std::string& error) { LogError("Failed to load song cover from resources: " + error); });
}
