/*
 * Counts unplayed songs of bought albums and shows the number as a badge, or a "new" tag in its
 * place. PromoteNotify counts shortly after it is enabled and again on news of purchases, rewards
 * or syncs, and passes the result through OnChanged. SongPackPromoted listens and sets badge and
 * tag, which are never switched on together.
 */
#include "discovery/packs/song_pack_promoted.h"

#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"

DESCRIBE(PromoteNotify) {
  method("UpdateState", &PromoteNotify::UpdateState);
}
DESCRIBE(SongPackPromoted) {
  field("promoteNotify", &SongPackPromoted::promoteNotify).Required();
  field("lbCount", &SongPackPromoted::lbCount).Required();
  field("newTagObj", &SongPackPromoted::newTagObj).Required();
  field("notiObj", &SongPackPromoted::notiObj).Required();
  method("OnAlbumClick", &SongPackPromoted::OnAlbumClick);
}

namespace {

constexpr float kBeforeFirstCount = 0.5f;  // seconds: the songs may still be on their way
constexpr MessageBusType kAlbumNews[] = {MessageBusType::PlayerDataSyncFinished,
                                         MessageBusType::AmazonClaimReward, MessageBusType::OnBuySong};

bool ComesWithAlbums(const ConfigSongDataItem& song) {
  // Besides PACK, any type with POPULAR in its name qualifies, so renaming an enum value can
  // change the count.
  const SongTypes type = song.Types_S();
  return type == SongTypes::PACK || EnumName(type).find("POPULAR") != std::string::npos;
}

}  // namespace

// ---- The count

// A song that stands in several albums counts for the first one.
int PromoteNotify::CountUnplayed() {
  const auto config = ConfigManager::Instance();
  const auto songs = config->configSongData();
  const auto& albums = config->configSongPack;
  if (!songs || !albums) return 0;
  const PlayerDataModel& player = Profile();
  int count = 0;
  for (const auto& album : albums->GetAllPacks()) {
    if (!player.songpack_buy.Has(std::to_string(album->id))) continue;
    for (const std::string& key : album->SongIDs()) {
      const auto song = songs->GetSongDataItemById(key);
      // The album found for the song must be the one being walked. A song in two bought albums
      // thus counts once, and one whose lookup gives an album that isn't bought doesn't count at
      // all.
      if (song && ComesWithAlbums(*song) && !player.GetPlayerSongData(song->id, song->qrdID) &&
          albums->GetPackContanSongId(key) == album)
        ++count;
    }
  }
  return count;
}

void PromoteNotify::UpdateState() {
  // Sent even if the number is the same as before, zero included.
  OnChanged(CountUnplayed());
}

void PromoteNotify::OnEnabled() {
  for (const MessageBusType news : kAlbumNews) MessageBus::Hear(news, this, &PromoteNotify::OnNews);
  StartRoutine(CountSoon());
}

Routine PromoteNotify::CountSoon() {
  co_await Seconds(kBeforeFirstCount);
  UpdateState();
}

// ---- The badge

void SongPackPromoted::OnCreated() {
  // Hidden until the first count arrives, so that the tag can show in the meantime.
  notiObj->SetActive(false);
  promoteNotify->OnChanged.Add(this, &SongPackPromoted::ChangedNotify);
}

void SongPackPromoted::OnEnabled() {
  OffNewLbl();
}

void SongPackPromoted::OffNewLbl() {
  // The default of -1 means that the albums were never opened; OnAlbumClick stores 1, which ends
  // the tag for good.
  newTagObj->SetActive(preferences().GetInt(CACHE_SHOW_NOTIFY_ALBUM, -1) == -1 && !notiObj->IsActive());
}

void SongPackPromoted::ChangedNotify(int count) {
  notiObj->SetActive(count > 0);
  if (count > 0) lbCount->SetText(std::to_string(count));
  // Has to follow the change of the badge, whose state decides whether the tag may show.
  OffNewLbl();
}

void SongPackPromoted::OnAlbumClick() {
  newTagObj->SetActive(false);
  preferences().SetInt(CACHE_SHOW_NOTIFY_ALBUM, 1);
  preferences().Save();
}
