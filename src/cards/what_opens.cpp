/*
 * Decides by a song's levelUnlock what happens when it is closed; the first case that fits ends
 * the search. The test for a grown-up comes before those that lead to a shop, so that for others
 * each negative code ends with the text "NotOpenYet".
 */
#include "cards/what_opens.h"

#include "base/bus/message_bus.h"
#include "cards/open_shop_data.h"
#include "cards/song_purchase.h"
#include "config/holder/home_tab.h"
#include "playerdata/who_plays.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

void ShowWhatOpens(const ConfigSongDataItem& song) {
  using Orvane::Playlist::UI::ToastMessage;
  const int code = song.levelUnlock;
  if (code < 0 && !whoPlays().IsGrownUp()) return ToastMessage::ShowText(Localization::Get("NotOpenYet"), 1);
  if (code == unlock_code::kPack) return OpenShop(ShopItemType::SongPack);
  if (code == unlock_code::kShard)
    return MessageBus::Announce(Message(MessageBusType::LockSongShard, MergeSceneType::ONLINE));
  // Without a price there is nothing to sell, and the song falls through to the message below.
  if (code == unlock_code::kEventDrop && PriceOf(song).full > 0) return OpenShop(ShopItemType::Song);
  ToastMessage::ShowText(
      code >= 0 ? FillText("OpensWithLevel", {std::to_string(code)}) : Localization::Get("NotOpenYet"), 1);
}
