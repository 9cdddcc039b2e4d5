/*
 * Draws one album as an item of a song list, unfolds it to its songs, and handles buying and
 * trying it. SetUp fills in the texts, the lock and the trial buttons, and news of a purchase or a
 * sync runs it again for the same album. Whether it is open is kept in the shared album data, so
 * an item given another album follows that album's own state. Song cards are borrowed from
 * ObjSongListManager and go back when the item closes or changes album.
 */
#include "discovery/packs/song_pack_ugui.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "cards/album_purchase.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "discovery/packs/obj_song_list_manager.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "session/song_location.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

using Orvane::Cantrels::SongCardUGUI;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SongPackUGUI) {
  using Pack = SongPackUGUI;
  field("lblTitle", &Pack::lblTitle).Required();
  field("lblDecription", &Pack::lblDecription).Required();
  field("lblCountSong", &Pack::lblCountSong).Required();
  field("lblPriceDiamond", &Pack::lblPriceDiamond).Required();
  field("iConPack", &Pack::iConPack).Required();
  field("btnStyleLoader", &Pack::btnStyleLoader).Required();
  field("favoriteIcon", &Pack::favoriteIcon).Required();
  field("grouplock", &Pack::grouplock).Required();
  field("btnTrial", &Pack::btnTrial).Required();
  field("btnTrialWithVideo", &Pack::btnTrialWithVideo).Required();
  field("objBtnUnlock", &Pack::objBtnUnlock).Required();
  field("araw", &Pack::araw).Required();
  field("bgChilds", &Pack::bgChilds).Required();
  field("childs", &Pack::childs).Required();
  // Without Required these two may be unset, so OnEnabled checks each before use.
  field("snow1", &Pack::snow1);
  field("snow2", &Pack::snow2);
  method("ExpendClick", &Pack::ExpendClick);
  method("buyPack", &Pack::buyPack);
  method("UnLockClick", &Pack::UnLockClick);
  method("PlayTrial", &Pack::PlayTrial);
  method("OnTrialWithAds_Click", &Pack::OnTrialWithAds_Click);
  method("ShowSample", &Pack::ShowSample);
  method("ShowSampleLong", &Pack::ShowSampleLong);
  method("ShowSampleHeld", &Pack::ShowSampleHeld);
  method("ShowSampleOpen", &Pack::ShowSampleOpen);
  method("ShowSampleNew", &Pack::ShowSampleNew);
}

namespace {

constexpr int kFavouritesAlbum = 10000;
constexpr const char* kNewAlbumStyle = "dawn";
constexpr float kUnfolds = 0.3f;    // seconds
constexpr float kRowScale = 0.95f;  // on the sheet, which is a little narrower

// Null when there is no table or the key isn't a number, so callers check the result.
SongRow SongOfKey(const std::string& key) {
  const auto table = ConfigManager::Instance()->configSongData();
  const auto id = ParseInt(key);
  return table && id ? table->GetSongDataItemById(int(*id)) : nullptr;
}

}  // namespace

// ---- Which album it shows

void SongPackUGUI::SetUp(Pack pack) {
  // Compared before dataPack is replaced. The same album passed again, as OnEnabled and OnNews do,
  // keeps its cards and its height.
  const bool isOther = pack != dataPack;
  if (isOther) ClearSongItem();
  dataPack = std::move(pack);
  const bool isFavourites = dataPack->id == kFavouritesAlbum;
  lblTitle->SetPlainText(isFavourites ? Localization::Get("262", "Favorite", false, false)
                                      : dataPack->Title());
  lblDecription->style.markup = false;
  lblDecription->SetPlainText(isFavourites ? "" : FillText("639", "[author]", dataPack->By()));
  const bool isLocked = CheckLock();
  // In list units: three songs give 325 + 3 * 260 + 30 = 1135. SetDefaultState unfolds to this
  // below, so it has to be known first.
  maxSize = kClosed + kSongHeight * float(dataPack->SongIDs().size()) + kSheetEnd;
  lblCountSong->SetText("x " + std::to_string(dataPack->SongIDs().size()));
  grouplock->SetActive(isLocked);
  // CheckLock has just set the price again and this hides the ticket button, so what OnFullET
  // changes lasts only until the next SetUp.
  objBtnUnlock->SetActive(false);
  const bool canTry = isLocked && dataPack->trialTime > 0 && SongToTry();
  // Picks which of the two trial buttons may show; they never show together.
  const bool isAfterVideo = !isInOlderList && dataPack->checkPackIsPopular() &&
                            AbtestController::Instance()->GetOptionAb(ABName::AB_FREE_TRIAL_SONGLIST) == 0;
  btnTrial->SetActive(canTry && !isAfterVideo);
  btnTrialWithVideo->SetActive(canTry && isAfterVideo);
  if (isOther) SetDefaultState(dataPack->state && araw->IsActive());
  OnSetup();
}

void SongPackUGUI::UpdateTheme() {
  const auto& marked = ConfigManager::Instance()->configsFrb->globalConfig.ListAlbumIcon;
  // An album marked in the remote config takes the new style in place of its own.
  const bool isNew = std::ranges::find(marked, dataPack->id) != marked.end();
  btnStyleLoader->SetId(isNew ? kNewAlbumStyle : dataPack->backgroundUrlspecial);
  favoriteIcon->SetActive(dataPack->id == kFavouritesAlbum);
  // A playlist id that is empty or only spaces means the plain cover.
  iConPack->UpdateImageURL(Trim(dataPack->QrdPlaylistId()).empty() ? dataPack->coverimage
                                                                   : dataPack->trialimage);
}

// What is held or free has no price. Kinds that no store here sells count as held.
bool SongPackUGUI::CheckLock() {
  const TypesPack type = dataPack->TypeP();
  // Only these two kinds can be locked. An album of another kind counts as open here even when it
  // isn't held.
  const bool isLocked = (type == TypesPack::DIAMOND || type == TypesPack::NONE) && !IsHeld(*dataPack);
  const bool isForSale = IsForSale(*dataPack);
  lblPriceDiamond->object().SetActive(isForSale);
  if (isForSale) lblPriceDiamond->Show(dataPack->priceDiamond);
  return isLocked;
}

void SongPackUGUI::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::PlayerDataSyncFinished, MessageBusType::OnBuySong})
    MessageBus::Hear(news, this, &SongPackUGUI::OnNews);
  for (const Ref<SceneObject>& snow : {snow1, snow2}) {
    if (snow) snow->SetActive(ConfigManager::Instance()->configsFrb->showXmasHat2);
  }
  if (!dataPack) return;
  SetUp(dataPack);                                               // it may have been bought meanwhile
  if (waitAnim || isFilling_) SetDefaultState(dataPack->state);  // it was left as it unfolded
}

void SongPackUGUI::OnNews(Message&) {
  if (dataPack) SetUp(dataPack);
}

// ---- Its songs

void SongPackUGUI::Unfold(float share) {
  // A share of 0 is closed and 1 is open. Three songs at 0.5 give 730 units, drawn about 432 high;
  // the sheet takes the 405 above the closed size, about 240, and the arrow stands at 90 degrees.
  _size = Lerp(kClosed, maxSize, share);
  RectOf(object()).SetHeight(_size * kUnit);
  RectOf(*bgChilds).SetHeight((_size - kClosed) * kUnit);
  bgChilds->SetActive(share > 0);
  araw->SetLocalRotation(180 * share);
}

void SongPackUGUI::SetDefaultState(bool isOpen) {
  // A tween still running would go on changing the height after the jump. The flags are lowered by
  // hand, as a movement cut short may not get to it.
  KillTweens(*this);
  waitAnim = isFilling_ = false;
  if (isOpen) StartRoutine(GenItemSong(true));
  if (!isOpen) ClearSongItem();
  Unfold(isOpen ? 1 : 0);
}

void SongPackUGUI::ExpendClick() {
  // The exchange stands last, so only a click that will be obeyed raises waitAnim. Further clicks
  // are ignored until OnComplete lowers it.
  if (!dataPack || !araw->IsActive() || std::exchange(waitAnim, true)) return;
  // Stored in the album before the routine starts, because GenItemSong gives up when it finds the
  // album closed.
  const bool isOpen = dataPack->state = !dataPack->state;
  if (isOpen) StartRoutine(GenItemSong(false));
  TweenNumber(*this, isOpen ? 0 : 1, isOpen ? 1 : 0, kUnfolds, [this](float share) { Unfold(share); })
      .SetEase(Ease::OutQuad)
      .OnComplete([this, isOpen] {
        waitAnim = false;
        // The cards stay in view while the sheet folds and go back once it is shut.
        if (!isOpen) ClearSongItem();
      });
  expend(isOpen, dataPack);
}

// The last ones first: they are seen first as the sheet comes down.
Routine SongPackUGUI::GenItemSong(bool atOnce) {
  ClearSongItem();
  // A copy, as the loop may run over many frames and the item may get another album meanwhile.
  const std::vector<std::string> keys = dataPack->SongIDs();
  RectOf(*childs).SetHeight(kUnit * (kSongHeight * float(keys.size()) + kSheetEnd));
  const Pack pack = dataPack;
  isFilling_ = true;
  // Tests before it counts down: three keys give 2, 1, 0, and an empty album gives no pass.
  for (size_t i = keys.size(); i-- > 0;) {
    const SongRow song = SongOfKey(keys[i]);
    // Places come from i, so a key without a song leaves a gap and the other rows stay where they
    // are.
    if (!song) continue;
    auto& card = dynamic_cast<SongCardUGUI&>(
        *ObjSongListManager::Instance()->PopObjByType(ItemSongType::SONGPACKITEM));
    card.object().SetParent(childs.Get(), false);
    card.object().SetLocalScale(kRowScale);
    UiRect& rect = RectOf(card.object());
    rect.SetAnchor("top");
    // Rows lie 260 units apart, 154 as drawn, below half of the spare 30: rows 0 and 1 stand at
    // about -9 and -163.
    rect.position = {0, -kUnit * (kSongHeight * float(i) + kSheetEnd / 2)};
    card.SetModel(song);
    card.SetTxtIndex(-1), card.tempPos = int(i) + 1, card.from = isInOlderList ? "SongPack" : "album";
    card.object().SetActive(true);
    listSOngItem.emplace_back(card);
    if (atOnce) continue;
    co_await NextFrame();  // one a frame, so that a long album costs none much
    // The item may have closed or changed album during the frame, and more cards would then land
    // in the wrong list.
    if (dataPack != pack || !pack->state) co_return;
  }
  isFilling_ = false;
}

void SongPackUGUI::ClearSongItem() {
  // The list is emptied before the cards go back, so none is returned twice.
  for (const Ref<SongCardUGUI>& song : std::exchange(listSOngItem, {})) {
    if (song) ObjSongListManager::Instance()->PushObj(*song);
  }
}

// ---- Buying and trying

void SongPackUGUI::buyPack() {
  if (!dataPack) return;
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  // Its own pointer, so that the logs name the album of this click whatever the purchase does to
  // the item.
  const Pack pack = dataPack;
  const bool isHeld = BuyAlbum(pack, "songlist");
  if (isInOlderList) return;
  // The click is logged either way, the purchase only when BuyAlbum returns true.
  if (isHeld)
    analytics.LogNormalAnalyticMultipleKeyValue("album_purchased",
                                                {{"from", "album_tab"}, {"album", pack->albumName}});
  analytics.LogNormalAnalyticMultipleKeyValue("promote_album_click",
                                              {{"for", "purchase"}, {"album", pack->albumName}});
}

void SongPackUGUI::OnFullET(Message&) {
  if (!dataPack || !dataPack->checkPackIsPopular() || IsHeld(*dataPack)) return;
  lblPriceDiamond->object().SetActive(false);
  objBtnUnlock->SetActive(true);
}

void SongPackUGUI::UnLockClick() {
  PlayerDataService& player = *PlayerDataService::Instance();
  const Pack pack = dataPack;
  if (!pack || !player.BuySongPackByET(*pack)) return;
  // Saved before the popup opens, so the purchase doesn't wait for the player to close it.
  player.ForceSave(true);
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::UnlockPopularPopup, pack);
  AnalyticsHelper::Instance().LogNormalAnalytic("popular_unlock_click", "from", "menu");
}

// The first that the player doesn't have.
SongRow SongPackUGUI::SongToTry() const {
  if (!dataPack) return nullptr;
  for (const std::string& key : dataPack->SongIDs()) {
    const SongRow song = SongOfKey(key);
    // Null when no song is left to try, and SetUp then hides both trial buttons.
    if (song && !IsOpenEveryDay(*song)) return song;
  }
  return nullptr;
}

void SongPackUGUI::PlayTrial() {
  // Asked anew at each click, as songs may have been opened since SetUp showed the button.
  const SongRow song = SongToTry();
  if (!song) return;
  TellOfTrial();
  PlayInTrial(song);
  AnalyticsHelper::Instance().LogNormalAnalytic("Freetrial_pack_start", "SongpackID",
                                                std::to_string(dataPack->id));
}

void SongPackUGUI::OnTrialWithAds_Click() {
  const SongRow song = SongToTry();
  if (!song) return;
  TellOfTrial();
  // Comes before the video is asked for, so that even an immediate answer is heard.
  MessageBus::Subscribe(MessageBusType::TrialSong, this, &SongPackUGUI::OnTrialSong);
  AdHelper::Instance()->TrialSongWithVideo(song->IdToString(), "Album");
}

void SongPackUGUI::OnTrialSong(Message& message) {
  MessageBus::Unsubscribe(MessageBusType::TrialSong, this, &SongPackUGUI::OnTrialSong);
  const SongRow song = SongToTry();
  // The song to try is looked up again and must be the one the message names, so news of another
  // song's trial starts nothing here.
  if (song && song->IdToString() == message.data.Or(std::string())) PlayInTrial(song);
}

void SongPackUGUI::TellOfTrial() const {
  if (!isInOlderList && dataPack->checkPackIsPopular())
    AnalyticsHelper::Instance().LogNormalAnalytic("popular_trial_click", "from", dataPack->albumName);
}

void SongPackUGUI::PlayInTrial(const SongRow& song) {
  // The first call lowers the flag and goes on; a second tap stops here and can't start another
  // play.
  if (!std::exchange(ShouldProcessSongItemClick, false)) return;
  songLocation().detailedSongLocation = songLocation().GetDetailSongLoc(1, "");
  StartPlay({.song = song, .themes = song->ActionPhase, .mode = GAME_PLAY_MODE::TRIALTHEMES});
  if (isInOlderList) return;
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "promote_album_click", {{"for", "trial"}, {"album", dataPack->albumName}});
}

// ---- To be looked at

void SongPackUGUI::ShowAlbumOf(const char* name, const char* by, const char* price, const char* cover,
                               bool isOpen) {
  // The callback keeps bare pointers and may run after the caller has returned, so the texts must
  // be literals or live as long.
  LoadForSample(*this, [=, this] {
    const auto album = std::make_shared<ConfigSongPackItem>();
    album->id = 4;
    album->albumName = name, album->description = by, album->str_typeP = price, album->coverimage = cover;
    album->priceDiamond = 15, album->trialTime = 30;
    album->str_songID = "7;10;11";
    // Set before SetUp, which opens or closes the item by it.
    album->state = isOpen;
    SetUp(album);
    UpdateTheme();
  });
}

void SongPackUGUI::ShowSample() {
  ShowAlbumOf("Stormy Weather", "wind and strings", "DIAMOND", "jar:covers/albums/stormy-weather.png", false);
}
void SongPackUGUI::ShowSampleOpen() {
  ShowAlbumOf("Stormy Weather", "wind and strings", "DIAMOND", "jar:covers/albums/stormy-weather.png", true);
}
void SongPackUGUI::ShowSampleNew() {
  // 4 is the id that ShowAlbumOf gives its album, so UpdateTheme finds it marked.
  ConfigManager::Instance()->configsFrb->globalConfig.ListAlbumIcon = {4};
  ShowSample();
}
void SongPackUGUI::ShowSampleLong() {
  ShowAlbumOf("Những bản nhạc 夜想曲 for rainy evenings by the sea",
              "somebody with a very long name, and a friend", "DIAMOND", "", false);
}
void SongPackUGUI::ShowSampleHeld() {
  ShowAlbumOf("House Music", "the house", "FREE", "jar:covers/albums/house-music.png", false);
}
