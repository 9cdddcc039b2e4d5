/*
 * Three popups around buying a song: one asks whether to play it now, one offers today's song, and
 * one confirms a purchase. Each takes its song through OnSet and keeps it, directly or in its
 * offer, for the buttons. A bought daily song is handed on to the confirming popup, and both
 * popups that can start a song do so through PlayBoughtSong.
 */
#include "shop/song_popups.h"

#include "base/bus/message_bus.h"
#include "base/preference_keys.h"
#include "cards/samples.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/view_stack/sv_root.h"
#include "session/play_request.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

DESCRIBE(BuySongPopUpInShop) {
  base<SVView>();
  field("lbSongName", &BuySongPopUpInShop::lbSongName).Required();
  method("PlaySongNow", &BuySongPopUpInShop::PlaySongNow);
  method("LaterPlay", &BuySongPopUpInShop::LaterPlay);
  method("ShowSample", &BuySongPopUpInShop::ShowSample);
}
DESCRIBE(DailyDiscountSongPopUp) {
  base<SVView>();
  field("offer", &DailyDiscountSongPopUp::offer).Required();
  field("toggle", &DailyDiscountSongPopUp::toggle).Required();
  method("BuySongDiscount", &DailyDiscountSongPopUp::BuySongDiscount);
  method("CloseScene", &DailyDiscountSongPopUp::CloseScene);
  method("ShowSample", &DailyDiscountSongPopUp::ShowSample);
}
DESCRIBE(SongpurchasedPopup) {
  base<SVView>();
  field("lbl1", &SongpurchasedPopup::lbl1).Required();
  field("lbl2", &SongpurchasedPopup::lbl2).Required();
  field("lbl3", &SongpurchasedPopup::lbl3).Required();
  field("cover", &SongpurchasedPopup::cover).Required();
  method("ClickPlay", &SongpurchasedPopup::ClickPlay);
  method("Clocse", &SongpurchasedPopup::Clocse);
  method("ShowSample", &SongpurchasedPopup::ShowSample);
}

namespace {

using BoughtSong = std::shared_ptr<ConfigSongDataItem>;

// A name's own marks stay letters beside the marks of a text.
std::string AsLetters(std::string_view name) {
  std::string letters;
  for (const char c : name) {
    letters += c;
    // "a<b" keeps its look, but the joint after the "<" keeps "<b" from being read as the start of
    // a mark.
    if (c == '<') letters += "\u2060";  // an invisible joint, with which it begins no mark
  }
  return letters;
}

void PlayBoughtSong(const BoughtSong& song) {
  StartPlay({.song = song, .themes = song->ActionPhase, .mode = GAME_PLAY_MODE::NORMAL, .from = ""});
}

}  // namespace

// ---- From the list

void BuySongPopUpInShop::OnSet(const Any& data) {
  model = data.Or(BoughtSong());
  if (model) lbSongName->SetPlainText(FillText("373", "{0}", model->songName));
}

void BuySongPopUpInShop::PlaySongNow() {
  // The callback holds the song itself and not the popup, so it doesn't depend on what model is by
  // the time it runs.
  if (model) AskToKeepSongs([song = model] { PlayBoughtSong(song); });
}

void BuySongPopUpInShop::LaterPlay() {
  OnClose();
  // EffectMoveInSonglist hears this and shows where the song has gone.
  MessageBus::Announce(Message(MessageBusType::PlayEffectShopBuySong));
}

void BuySongPopUpInShop::ShowSample() {
  OnSet(shop_samples::Songs()[0]);
}

// ---- Today's song

void DailyDiscountSongPopUp::OnSet(const Any& data) {
  const BoughtSong song = data.Or(BoughtSong());
  if (!song) return OnClose();
  offer->SetSong(song);
  // Without a stored choice the toggle begins switched on.
  toggle->SetSilently(preferences().GetInt(kNotify, 1) == 1);
}

// The shop may have sold it meanwhile.
void DailyDiscountSongPopUp::OnAfterShow() {
  SVView::OnAfterShow();
  // A song that is already open for good has nothing left to sell, so the offer closes as soon as
  // it has been shown.
  if (offer->model && IsOpenEveryDay(*offer->model)) CloseScene();
}

void DailyDiscountSongPopUp::BuySongDiscount() {
  // Any other result leaves the popup open. After a change of price the offer already shows the
  // new one, ready for another try.
  if (offer->Buy("discount") != PurchaseResult::Bought) return;
  CloseScene();
  SV_Root::Instance()->LoadPopup("SongPurchasedPopup", offer->model);
}

void DailyDiscountSongPopUp::CloseScene() {
  // The choice is stored on closing and not when the toggle is tapped. Buying and the back key
  // come through here too, so they keep it as well.
  preferences().SetInt(kNotify, toggle->IsOn());
  OnClose();
}

void DailyDiscountSongPopUp::ShowSample() {
  OnSet(shop_samples::Songs()[0]);
}

// ---- Bought

void SongpurchasedPopup::OnSet(const Any& data) {
  ShouldProcessSongItemClick = true;
  const auto album = data.Or(std::shared_ptr<ConfigSongPackItem>());
  // An album is tried first and gives its first song to play, while the title and cover below stay
  // those of the album.
  model = album ? album->GetSongChildByIndex(0) : data.Or(BoughtSong());
  if (!model) return;
  std::string title = Localization::Get("317");
  const std::string name = "<b>" + AsLetters(album ? album->Title() : model->songName) + "</b>";
  // Each dash in the text stands for the name. The search goes on behind the inserted name: "A-B"
  // with its marks is 10 characters, so after a dash at 0 it resumes at 10. Otherwise the dash
  // within the name would be replaced again and again without end.
  for (size_t at = title.find('-'); at != title.npos; at = title.find('-', at + name.size()))
    title.replace(at, 1, name);
  lbl1->SetText(title);
  const std::vector<std::string> parts = Split(Localization::Get("318"), '-');
  // A text without a dash has no second part, and both labels then keep what they had.
  if (parts.size() > 1) {
    lbl2->SetText(Trim(parts[0]));
    lbl3->SetText(Trim(parts[1]));
  }
  album ? cover->UpdateImageURL(album->coverimage) : cover->Show(model);
  preferences().SetInt(PreferenceKey::kPremiumSongLesson, 0);
  preferences().Save();
}

void SongpurchasedPopup::ClickPlay() {
  if (!model) return OnClose();
  // The flag is cleared as it is read, so a double tap starts the song once. OnSet sets it again
  // for the next purchase.
  if (std::exchange(ShouldProcessSongItemClick, false)) PlayBoughtSong(model);
}

void SongpurchasedPopup::ShowSample() {
  OnSet(shop_samples::Songs()[0]);
}
