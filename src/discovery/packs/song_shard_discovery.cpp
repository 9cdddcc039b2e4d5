/*
 * Adds a shard counter to a row of songs: a bar and a text that set what the player holds against
 * what one unlock needs. Both numbers are read again at each Refresh, the need from the test rules
 * and the holding from the player's profile.
 */
#include "discovery/packs/song_shard_discovery.h"

#include "config/abtest/ab_test_manager.h"
#include "config/text/localization.h"
#include "discovery/tab/discovery_samples.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongShardDiscovery) {
  base<SongDiscoveryScrollview>();
  field("SongShardUI", &SongShardDiscovery::SongShardUI).Required();
  field("sldCurrentShard", &SongShardDiscovery::sldCurrentShard).Required();
  field("txtShardProgress", &SongShardDiscovery::txtShardProgress).Required();
  method("OnClickInfo", &SongShardDiscovery::OnClickInfo);
  method("ShowSample", &SongShardDiscovery::ShowSample);
}

// ---- The row

void SongShardDiscovery::Refresh() {
  SongDiscoveryScrollview::Refresh();
  const AbTestNextEvolution& rules = ABTestManager::Instance()->ABTestNextEvolution();
  // Only the counter is hidden when the rules don't use shards; the row itself is left to the base
  // class.
  SongShardUI->SetActive(rules.isUsingSongShard);
  const int held = Profile().SyncLocalData().CurrentSongShard;
  // The range is set before the value that is measured against it. With 12 held and 50 needed the
  // text reads "12/50", and it isn't capped when more are held.
  sldCurrentShard->max = float(rules.unlockShard);
  sldCurrentShard->SetSilently(float(held));
  txtShardProgress->SetText(std::to_string(held) + "/" + std::to_string(rules.unlockShard));
}

void SongShardDiscovery::OnClickInfo() {
  const int needed = ABTestManager::Instance()->ABTestNextEvolution().unlockShard;
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup,
      MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                     .title = Localization::Get("1128"),
                                     .content = FillText("MusicNoteInfo", {std::to_string(needed)})});
}

// ---- To be looked at

void SongShardDiscovery::ShowSample() {
  LoadForSample(*this, [this] {
    // Comes before InitData, so the row is filled with shards already in play.
    PlayWithShardsForSample();
    const DiscoveryCateModel row{.id = int(E_DISCOVERY::SONG_SHARD), .localized = "1128", .limit = 7};
    InitData(std::make_shared<DiscoveryCateModel>(row), {});
  });
}
