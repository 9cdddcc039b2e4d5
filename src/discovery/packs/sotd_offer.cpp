/*
 * Offers the song of the day for an advert to a player who has just done well in it. MakeRow puts
 * the banner in a list when IsThere agrees, Show fills it and starts the video on a press, and
 * Take hands over the song afterwards. Between press and reward the song waits in PerRun storage.
 */
#include "discovery/packs/sotd_offer.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "discovery/packs/sotd_banner.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

namespace Orvane {
namespace {

constexpr int kPlayedWell = 3;  // stars

// Midnight may pass while its video runs.
struct SongOfVideo {
  std::shared_ptr<ConfigSongDataItem> song;
};

void TellOfOffer(const char* event, Utils::Params params = {}) {
  Utils::AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, std::move(params));
}

}  // namespace

// One that is open on other days too has nothing to win.
bool SOTDOffer::IsThere() {
  const auto& song = GlobalService::Instance()->CurrentSongPlay();
  if (!song || !SongOfTheDay::Instance()->IsSongOfTheDay(song->qrdID, song->id)) return false;
  const auto record = PlayerDataService::Instance()->GetSongData(song.get());
  // Three stars are enough, two are not. A song already won by an advert isn't offered again.
  return record && record->star >= kPlayedWell && !record->IsAdReward() && !IsOpenEveryDay(*song);
}

std::shared_ptr<DataItemSongList> SOTDOffer::MakeRow() {
  if (!IsThere()) return nullptr;
  TellOfOffer("sotd_banner_impression");
  return std::make_shared<DataItemSongList>(ItemSongType::SOTDBanner);
}

void SOTDOffer::Show(SOTDBanner& banner) {
  const auto song = GlobalService::Instance()->CurrentSongPlay();
  banner.SetData(song);
  // The song is captured as the banner showed it, while IsThere is asked again because the offer
  // may have ended since.
  banner.SetPressAction([song] {
    if (!IsThere()) return;
    TellOfOffer("sotd_banner_click", {{"unlock_type", "ad"}});
    PerRun<SongOfVideo>().song = song;
    AdHelper::Instance()->UnlockSongsWithVideo(song, "SongListUnlockSongWithVideo", "sotd_banner");
  });
}

void SOTDOffer::Take() {
  if (!AdHelper::Instance()->isWatchAdSOTD) return;
  // Taking the song out empties the store, so a second call can't reward it twice.
  const auto song = std::exchange(PerRun<SongOfVideo>().song, nullptr);
  if (!song || IsOpenEveryDay(*song)) return;
  const auto player = PlayerDataService::Instance();
  Profile().SetUnlockMethod(song.get(), UNLOCK_METHOD::REWARD_AD, "");
  Profile().OwnSongs({song->GetCorrectSongId()});
  // Follows both changes to the profile, so that they are saved together.
  player->ForceSave(true);
  TellOfOffer("sotd_banner_success");
  Playlist::UI::ToastMessage::ShowText(FillText("1231", {song->songName}), 1);
}

}  // namespace Orvane
