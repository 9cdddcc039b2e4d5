/*
 * Fills the oldest home page and answers its taps. Each time the page is enabled it refreshes the
 * tip and the last song, fades in and starts a routine that adds the cards, hot songs before new
 * ones. The cards report back to the page, which first asks about keeping songs and then starts
 * the play. A flag shared by these steps lets one play start for each visit.
 */
#include "legacy/home/home_scene_controller.h"

#include "actions/home_questions.h"
#include "ads/ad_helper.h"
#include "ads/native/native_ads_item.h"
#include "analytics/analytics_helper.h"
#include "cards/discount_songs_service.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rankings/songs/level_ranking_service.h"
#include "ui/effects/fade_group.h"

using Orvane::Cantrels::SongCardUGUI;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(HomeSceneController) {
  using Page = HomeSceneController;
  base<SSController>();
  field("songContainer", &Page::songContainer).Required();
  field("emptyPref", &Page::emptyPref).Required();
  field("itemLastPlay", &Page::itemLastPlay).Required();
  field("leaderBoardHome", &Page::leaderBoardHome).Required();
  field("TipsObj", &Page::TipsObj).Required();
  field("ojbOnline", &Page::ojbOnline).Required();
  field("lbTips", &Page::lbTips).Required();
  field("page", &Page::page).Required();
  method("ReplayLastSong", &Page::ReplayLastSong);
  method("PlayHotSong", &Page::PlayHotSong);
  method("ShowRubyVideo", &Page::ShowRubyVideo);
  method("OnlineTap", &Page::OnlineTap);
  method("OnlineTapbelow", &Page::OnlineTapbelow);
  method("OpenCrossPromotionInHome", &Page::OpenCrossPromotionInHome);
  method("ShowSample", &Page::ShowSample);
  method("ShowSampleEmpty", &Page::ShowSampleEmpty);
}

// ---- Its life

void HomeSceneController::OnFirstFrame() {
  SSController::OnFirstFrame();
  DiscountSongsService::Instance()->Begin();
  LevelRankingService::Instance()->Begin();
}

void HomeSceneController::OnEnabled() {
  constexpr float kComes = 0.25f;  // seconds
  SSController::OnEnabled();
  // Lets a song start again on this visit; PlaySong takes it back once a play has begun.
  ShouldProcessSongItemClick = true;
  ojbOnline->SetActive(ConfigManager::Instance()->configsFrb->onlineChallenge &&
                       AskedByHome().hasBattleMenu());
  ShowTip();
  // The row keeps what it showed if the song table is missing or empty.
  if (const SongRow last = LastSong()) itemLastPlay->SetModel(last);
  leaderBoardHome->SetActive();
  page->alpha = 0;
  FadeGroup(*page, 1, kComes);
  StartRoutine(SpawnItems());
}

void HomeSceneController::OnFocus(bool isFocus) {
  SSController::OnFocus(isFocus);
  // Losing the focus leaves the menu alone, so the screen that takes over can set its own state.
  if (!isFocus) return;
  const auto scenes = Cantrels::SceneManager::Instance();
  scenes->SetMenuState(MainMenuState::ShowAll);
  scenes->SetMenuBtn(MergeSceneType::HOME);
}

void HomeSceneController::OnKeyBack() {
  const auto scenes = Cantrels::SceneManager::Instance();
  if (!scenes->IsWaiting()) scenes->OpenScene(Scenes::MergeSceneUI_1, MergeSceneType::SONGLIST);
}

void HomeSceneController::ShowTip() {
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  // An empty list counts as no tip, which also keeps the draw below from picking out of nothing.
  const bool hasTip = config.enableTips && !config.tipsKey.empty();
  TipsObj->SetActive(hasTip);
  if (hasTip)
    lbTips->SetText(Localization::Get(config.tipsKey[size_t(Dice().Range(0, int(config.tipsKey.size())))]));
}

// ---- Its songs

// One a frame: each is a whole card. Who left meanwhile finds the others as they come back.
Routine HomeSceneController::SpawnItems() {
  co_await NextFrame();
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) co_return;
  std::vector<SongRow> songs;
  for (const auto& kind : {table->GetAllHotSong(), table->GetAllNewSong()})
    songs.insert(songs.end(), kind.begin(), kind.end());
  // Indices below this belong to hot songs, the others to new ones.
  const size_t hot = table->GetAllHotSong().size();
  // Goes on after the cards that exist, so a run that was broken off continues and a finished one
  // adds nothing. With 5 hot songs, 8 new ones and 3 cards made, it starts at index 3, makes two
  // more hot cards, and index 5 becomes the first new one, with number 6. This needs the hot songs
  // to stay in front and each card to stay in its list.
  for (size_t i = listHotSongItems.size() + listNewSongItems.size(); i < songs.size(); ++i) {
    (i < hot ? listHotSongItems : listNewSongItems).emplace_back(Spawn(songs[i], int(i) + 1));
    co_await NextFrame();
  }
  // The routine runs on each visit, so an ad that is already in the container ends it here.
  if (!NativeAdsItem::HasAny() || songContainer->GetInChildren<NativeAdsItem>(true)) co_return;
  constexpr int kAdPlace = 6;
  const Ref<Template> ad = LoadResource<Template>("templates/ads/NativeAdsItem");
  NativeAdsItem& item = *Instantiate(*ad, songContainer.Get()).Get<NativeAdsItem>();
  // A short list pulls the ad forward: with the gap at index 4 it goes to 4 instead of 6, and so
  // stays before the gap.
  item.object().SetSiblingIndex(std::min(kAdPlace, emptyPref->SiblingIndex()));
  item.OnInit();
}

SongItemView& HomeSceneController::Spawn(const SongRow& song, int number) {
  // Without a stored value the default of -1 gives the ordinary card.
  const bool namesInstruments = preferences().GetInt("CACHE_AB_TEST_SONGLIST", -1) >= 1;
  const char* const form =
      namesInstruments ? "templates/legacy/SongItemFillter" : "templates/discovery/SongItemView";
  SongItemView& item = *Instantiate(*LoadResource<Template>(form), songContainer.Get()).Get<SongItemView>();
  // Taking the index of the gap pushes the gap one further, so the cards stand in the order in
  // which they were made and the gap stays last.
  item.object().SetSiblingIndex(emptyPref->SiblingIndex());
  SongCardUGUI& card = *item.card;
  card.OnSongSelected = [this](PlayRequest request) { OnSongItemClicked(std::move(request)); };
  card.OnTryToBuySong = [this, &card] { OnTryToBuySong(card); };
  item.SetModel(song, false);
  card.SetTxtIndex(number);
  card.tempPos = number, card.from = "home";
  return item;
}

void HomeSceneController::OnSongItemClicked(PlayRequest request) {
  // The answer may come when the page has gone, so the reference is tested before it is used.
  AskToKeepSongs([self = Ref(this), request = std::move(request)] {
    if (self) self->PlaySong(request);
  });
}

void HomeSceneController::PlaySong(PlayRequest request) {
  // If StartPlay returns false the flag stays up, and the next tap may try again.
  if (ShouldProcessSongItemClick) ShouldProcessSongItemClick = !StartPlay(std::move(request));
}

// Falls back to the first record when nothing was played yet, or when the table no longer has the
// song. Null comes back without a table or with an empty one, so callers test for it.
HomeSceneController::SongRow HomeSceneController::LastSong() const {
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table || table->records.empty()) return nullptr;
  const auto last = Profile().LastSongPlayNewID();
  const SongRow song = last ? table->GetSongDataItemById(last->first, last->second) : nullptr;
  return song ? song : table->records.front();
}

void HomeSceneController::ReplayLastSong() {
  LogInfo("Calling ReplayLastSong");
  if (const SongRow song = LastSong()) OnSongItemClicked({.song = song, .themes = "DEFAULT"});
}

void HomeSceneController::PlayHotSong() {
  // Takes the way of a tap on the first hot card, and does nothing until SpawnItems has made that
  // card.
  if (!listHotSongItems.empty()) listHotSongItems.front()->card->OnSongPlay();
}

void HomeSceneController::OnTryToBuySong(SongCardUGUI& card) {
  card.SongPriceCtrl->Buy("");
  card.RefreshItemView();
}

// ---- Its other ways

void HomeSceneController::ShowRubyVideo() {
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "HomeScene", "");
}
// Both battle buttons end here; they differ only in the origin that is logged.
void HomeSceneController::OpenBattles(const char* from) {
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer);
  AnalyticsHelper::Instance().LogNormalAnalytic("MP Player Battle", "From", from);
}
void HomeSceneController::OpenCrossPromotionInHome() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::CrossPromotionPopup);
}

// ---- To be looked at

void HomeSceneController::ShowSample() {
  LoadForSample(*this, [this] {
    StartRoutine(SpawnItems());
    itemLastPlay->lbSongTitle->SetText("Ah! vous dirai-je, maman, twelve variations for four hands");
    TipsObj->SetActive(true);
    lbTips->SetText(Localization::Get("OlderTip1"));
    leaderBoardHome->ShowSample();
  });
}
// No hot or new song, no friends, no tip.
void HomeSceneController::ShowSampleEmpty() {
  LoadForSample(*this, [this] {
    // Must come before the lists are cleared: a running SpawnItems keeps its own index and would
    // go on adding cards to the emptied page.
    StopAllRoutines();
    for (auto* const items : {&listHotSongItems, &listNewSongItems}) {
      for (const auto& item : *items) Destroy(item->object());
      items->clear();
    }
    itemLastPlay->SetModel(LastSong());
    leaderBoardHome->SetActive();
    TipsObj->SetActive(false);
  });
}
