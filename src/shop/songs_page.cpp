/*
 * Builds the list of songs for sale and runs the card of each. Enabling the page collects the
 * premium songs that are not already open and shows either the rows or the empty state; later news
 * of a purchase or a sync removes the songs that have opened. Each card toggles its preview
 * through the one shared preview manager and redraws itself from that manager's messages, so no
 * card stores whether it is playing.
 */
#include "shop/songs_page.h"

#include "audio/play_song_preview_manager.h"
#include "cards/samples.h"
#include "catalogue/songs/config_song_data.h"
#include "engine/data/describe.h"
#include "navigation/main_menu.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "session/song_lock.h"
#include "shop/shop_popup.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongControllerInShop) {
  base<TabScrollBase>();
  field("emptyState", &SongControllerInShop::emptyState).Required();
  method("GoToSongs", &SongControllerInShop::GoToSongs);
  method("ShowSample", &SongControllerInShop::ShowSample);
}
DESCRIBE(SongItemShop) {
  base<SongOffer>();
  field("leftBanner", &SongItemShop::leftBanner).Required();
  field("uiSpritePreview", &SongItemShop::uiSpritePreview).Required();
  field("uiSpriteProgress", &SongItemShop::uiSpriteProgress).Required();
  method("PlayPreview", &SongItemShop::PlayPreview);
  method("BuySongInShop", &SongItemShop::BuySongInShop);
}

namespace {

// Progress above this counts as loaded: the veil still shows at 0.9 and is gone at 0.91.
constexpr float kAlmostLoaded = 0.9f;

// A song without a preview of its own is heard from its beginning.
bool CanBeHeard(const ConfigSongDataItem& song) {
  return !song.urlPreview.empty() || !song.urlAudioFile.empty();
}

constexpr std::array kPreviewNews{MessageBusType::OnPlayPreview, MessageBusType::OnStopPreview,
                                  MessageBusType::FailToLoadPreview, MessageBusType::OnProgressPreview};

}  // namespace

// ---- The list

std::vector<std::shared_ptr<ConfigSongDataItem>> SongControllerInShop::SongsForSale() {
  // The table may be null, and then ConfigSongData::Songs() is used without the premium filter.
  // `songs` is a copy, so the erase below leaves the source list whole.
  const auto& table = ConfigSongDataItem::cacheSongMainList();
  auto songs = table ? table->GetSongListFilter(SongListTabType::PREMIUM, ConfigSongData::kEveryCategory)
                     : ConfigSongData::Songs();
  std::erase_if(songs, [](const auto& song) { return IsOpenEveryDay(*song); });
  return songs;
}

void SongControllerInShop::OnEnabled() {
  for (const MessageBusType news : {MessageBusType::OnBuySong, MessageBusType::PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &SongControllerInShop::OnSongsCame);
  // Collected anew at each enabling, because OnSongsCame can only take songs away, not bring one
  // back.
  datasong = SongsForSale();
  InitNewData();
}

// InitItem indexes datasong without a check, so the count given to the list has to match the
// vector. Whoever changes datasong calls this next.
void SongControllerInShop::InitNewData() {
  emptyState->SetActive(datasong.empty());
  list->KnowBy(datasong);
  list->Show(
      int(datasong.size()), [this](int index) { return InitItem(index); }, true);
}

SceneObject* SongControllerInShop::InitItem(int index) {
  SceneObject& row = list->Take("Song");
  row.Get<SongItemShop>()->ResetUI(datasong[size_t(index)], index + 1);
  return &row;
}

void SongControllerInShop::OnSongsCame(Message&) {
  // Rebuilds only if a song was really removed; other news leaves the rows as they are.
  if (std::erase_if(datasong, [](const auto& song) { return IsOpenEveryDay(*song); }) > 0) InitNewData();
}

void SongControllerInShop::ShowSample() {
  datasong = shop_samples::Songs();
  InitNewData();
}

void SongControllerInShop::GoToSongs() {
  if (shopPopup) shopPopup->OnClose();
  Cantrels::SceneManager::Instance()->SetMenuBtn(MergeSceneType::HOME);
}

// ---- A song

void SongItemShop::OnEnabled() {
  for (const MessageBusType type : kPreviewNews) MessageBus::Hear(type, this, &SongItemShop::OnPreviewNews);
}

void SongItemShop::ResetUI(const Song& song, int displayIndex) {
  // A category outside 1 to 3 gives an empty name, and the cover then keeps the default sprite it
  // has.
  if (const std::string instrument = getCategoryImgName2(*song); !instrument.empty())
    cover->defaultSprite = LoadResource<Sprite>("shop/" + instrument);
  // The two refreshes below read model without a check, so the song is set before them.
  SetSong(song);
  lbAuthor->SetPlainText(ShortArtistLine(song->artistId, song->singerName));
  index = displayIndex;
  ShowHidePreview();
  RefreshView();
}

void SongItemShop::RefreshView() {
  const bool isMarked = model->typeSong == "NEW" || model->typeSong == "HOT";
  leftBanner->object().SetActive(isMarked);
  if (isMarked) leftBanner->UpdateUI(model->typeSong);
}

std::string SongItemShop::getCategoryImgName2(const ConfigSongDataItem& song) {
  constexpr std::array kInstruments{"piano", "band", "guitar"};
  // Categories count from 1, the array from 0: 1 is piano, 3 is guitar, 0 and 4 give no name.
  if (song.Category < 1 || size_t(song.Category) > kInstruments.size()) return "";
  // Category 2 at priceRuby 0 gives "band-normal-locked", at 5 "band-premium-locked".
  return std::string(kInstruments[size_t(song.Category) - 1]) +
         (song.priceRuby < 1 ? "-normal-locked" : "-premium-locked");
}

// ---- Its preview

void SongItemShop::ShowHidePreview() {
  const bool hasPreview = CanBeHeard(*model);
  uiSpritePreview->object().SetActive(hasPreview);
  // Hidden at first; if this song is loading, the next progress message brings the veil back.
  uiSpriteProgress->object().SetActive(false);
  if (hasPreview) {
    uiSpritePreview->SetStateWithoutTransition(
        PlaySongPreviewManager::Instance()->IsSongPlaying(model->id, model->qrdID));
  }
}

// The manager decides which way the toggle goes. The icon is not touched here but follows in
// OnPreviewNews.
void SongItemShop::PlayPreview() {
  const auto previews = PlaySongPreviewManager::Instance();
  if (!model) return;
  previews->IsSongPlaying(model->id, model->qrdID) ? previews->StopPreview() : previews->PlayPreview(model);
}

// Each card hears the news of every song and asks the manager whether it is meant. Messages with a
// PreviewTypeCallBack drive the veil, those without one the play icon.
void SongItemShop::OnPreviewNews(Message& news) {
  if (!model || !CanBeHeard(*model)) return;
  const bool isMine = PlaySongPreviewManager::Instance()->IsSongPlaying(model->id, model->qrdID);
  const PreviewTypeCallBack* const loading = news.data.As<PreviewTypeCallBack>();
  const bool isLoading = isMine && loading && loading->progress <= kAlmostLoaded;
  uiSpriteProgress->object().SetActive(isLoading);
  // The fill is what is still to load: progress 0.25 leaves 0.75 covered.
  if (isLoading) uiSpriteProgress->style.fillAmount = 1 - loading->progress;
  if (!loading) uiSpritePreview->SetStateWithoutTransition(isMine && !PlaySongPreviewManager::Coming());
}

// ---- Buying

void SongItemShop::BuySongInShop() {
  if (model && Buy("shop") == PurchaseResult::Bought)
    SV_Root::Instance()->LoadPopup("BuySongPopUpInShop", model);
}
