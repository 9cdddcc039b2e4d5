/*
 * Decides which view of the discovery tab is in front and what Back returns to. stateShow names
 * the base, 0 for the rows and 1 for the grid; a song list, pages of artists and the search lie
 * above it, tracked by isShowSonglist, showSuggestion and isShowSearch. Opening a view hides the
 * one below and brings the header back, closing it shows that one again. SaveState packs all this
 * into discoveryState() on destruction, and CheckPreviousState opens the views again from there,
 * from the base upwards.
 */
#include "discovery/tab/layout_discovery.h"

#include "analytics/analytics_helper.h"
#include "analytics/scene_popup_tracking.h"
#include "catalogue/songs/artists_and_genres.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/search/search_layout.h"
#include "discovery/tab/discovery_hints.h"
#include "discovery/tab/discovery_scrollview.h"
#include "discovery/tab/grid_list_discovery.h"
#include "discovery/tab/song_list_discovery.h"
#include "discovery/tab/suggestion_list_discovery.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/main_menu.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"
#include "session/song_location.h"
#include "session/song_lock.h"

DESCRIBE(LayoutDiscovery) {
  field("contentRect", &LayoutDiscovery::contentRect).Required();
  field("header", &LayoutDiscovery::header).Required();
  field("searchBarRect", &LayoutDiscovery::searchBarRect).Required();
  field("rows", &LayoutDiscovery::rows).Required();
  field("searchLayout", &LayoutDiscovery::searchLayout).Required();
  field("songList", &LayoutDiscovery::songList).Required();
  field("gridList", &LayoutDiscovery::gridList).Required();
  field("suggestionList", &LayoutDiscovery::suggestionList).Required();
  field("bigScrollGroup", &LayoutDiscovery::bigScrollGroup).Required();
  field("gridGroup", &LayoutDiscovery::gridGroup).Required();
  field("songGroup", &LayoutDiscovery::songGroup).Required();
  field("suggestionGroup", &LayoutDiscovery::suggestionGroup).Required();
}

namespace {

constexpr float kViewFades = 0.35f, kHeaderGoes = 0.4f, kHeaderComes = 0.5f;  // seconds
constexpr float kHeaderHeight = 90, kTopBarHeight = 96;
constexpr const char* kSeeAll = "see_all";
// A key in the preferences: under another name the glide to the shards would come once more.
constexpr const char* kWereShardsShown = "ShardScroll";

// Of the content service, where the configuration names one.
std::string CollectionOfGenre(const std::string& genre) {
  // genre_kvb holds a JSON object with genres as its keys; it is parsed again at each call.
  return Json::Parse(ConfigManager::Instance()->configsFrb->genre_kvb).value[genre].AsText();
}

}  // namespace

// ---- Its life

void LayoutDiscovery::OnCreated() {
  // What is open was built for the former player, so it is closed without being saved.
  whoPlays().onAnother.Add(this, [this](AnotherPlays) { ResetState(); });
  MessageBus::Subscribe(MessageBusType::ClearStateDiscovery, this, &LayoutDiscovery::OnClearState);
  // Lists have titles.
  MessageBus::Subscribe(MessageBusType::LanguageChanged, this, &LayoutDiscovery::OnClearState);
}

void LayoutDiscovery::OnEnabled() {
  MessageBus::Hear(MessageBusType::OnDiscoverySearch, this, &LayoutDiscovery::OnOpenSearch);
  MessageBus::Hear(MessageBusType::CancelSearch, this, &LayoutDiscovery::OnCancelSearch);
  MessageBus::Hear(MessageBusType::DiscoveryMainMenuState, this, &LayoutDiscovery::OnMainMenuState);
  MessageBus::Hear(MessageBusType::ClosePlaylist, this, &LayoutDiscovery::OnClosePlaylist);
  discoveryState().DiscoverySection.clear();
  // A tween that still runs would go on placing the header after PlaceHeader(0).
  headerMoves_.Kill();
  isUp = false;
  PlaceHeader(0);
  StartRoutine(PointAtSearch(*this));
  StartRoutine(PointAtGiftPlaylist(*this));
}

void LayoutDiscovery::OnDisabled() {
  EndFades();
}

void LayoutDiscovery::OnClosePlaylist(Message&) {
  StartRoutine(PointAtGiftPlaylist(*this));
}

void LayoutDiscovery::OnDestroyed() {
  SaveState();
}

// Leaves the rows in front at once, whatever was open. Flags and groups have to change together,
// because BaseGroup and OnKeyBack go by the flags alone.
void LayoutDiscovery::ResetState() {
  stack.clear();
  stateShow = showSuggestion = 0;
  isShowSearch = isShowSonglist = tempShowSonglist = isAnimSuggestList = false;
  curHideGroup = nullptr;
  searchLayout->ResetState();
  for (const Ref<CanvasGroup>& group : {songGroup, gridGroup, suggestionGroup[0], suggestionGroup[1]})
    Hide(*group, true);
  Show(*bigScrollGroup, true);
}

// ---- One view goes, another comes

CanvasGroup& LayoutDiscovery::BaseGroup() const {
  // The view below song lists and pages. Those don't touch stateShow, so ShowBase finds the right
  // one when they close.
  return stateShow == 1 ? *gridGroup : *bigScrollGroup;
}

// As the fade leaves it.
void LayoutDiscovery::Settle(CanvasGroup& group) {
  // interactable is the goal of a fade, set before it starts, so the end state can be told from it
  // at any moment. Settling a group of whatever kind also lets pages move again.
  group.alpha = group.interactable ? 1 : 0;
  group.object().SetActive(group.interactable);
  isAnimSuggestList = false;
}

void LayoutDiscovery::Show(CanvasGroup& group, bool skipAnim) {
  // An earlier fade of this group would write its alpha against the new one. The new fade starts
  // from the present alpha, so turning round halfway makes no jump.
  KillTweens(group);
  group.interactable = true;
  group.object().SetActive(true);
  if (skipAnim) return Settle(group);
  TweenNumber(group, group.alpha, 1, kViewFades, [&group](float alpha) { group.alpha = alpha; })
      .SetEase(Ease::InQuad)
      .OnComplete([this, &group] { Settle(group); });
}

void LayoutDiscovery::Hide(CanvasGroup& group, bool skipAnim) {
  KillTweens(group);
  // Input stops at once, while the object stays active until Settle, so that the fade can be seen.
  group.interactable = false;
  if (skipAnim) return Settle(group);
  TweenNumber(group, group.alpha, 0, kViewFades, [&group](float alpha) { group.alpha = alpha; })
      .SetEase(Ease::OutQuad)
      .OnComplete([this, &group] { Settle(group); });
}

// So that nothing is found half open.
void LayoutDiscovery::EndFades() {
  for (const Ref<CanvasGroup>& group :
       {bigScrollGroup, gridGroup, songGroup, suggestionGroup[0], suggestionGroup[1]}) {
    if (!group) continue;
    // Killed before it is settled, or the next step of the tween would undo the end state.
    KillTweens(*group);
    Settle(*group);
  }
  for (BaseListDiscovery* const list : std::initializer_list<BaseListDiscovery*>{
           songList.Get(), gridList.Get(), suggestionList[0].Get(), suggestionList[1].Get()}) {
    if (list) list->Center();
  }
}

void LayoutDiscovery::ShowBase() {
  ConfigManager::Instance()->CurrentSearchTxt.clear();  // the search is over, and so are songs that it found
  // Only for the rows: when the grid is the base, the cache is kept.
  if (stateShow == 0) songLocation().ResetDiscoveryCache();
  Show(BaseGroup(), false);
}

void LayoutDiscovery::CoverBase(bool skipAnim) {
  Hide(BaseGroup(), skipAnim);
  HideSearch();
}

// As another view opens, below the header.
void LayoutDiscovery::HideSearch() {
  searchLayout->HideUnusedUI();
  // With no group left to bring back, OnCancelSearch can't put the old view over the one that
  // opens now.
  curHideGroup = nullptr;
  BringHeader();
}

void LayoutDiscovery::Choose(const Model& model, const std::string& sub, int pos) {
  std::optional<SongLocation::DiscoveryRow> row;
  // Without a model the location gets no row and DiscoverySection stays as it was; sub and pos are
  // set in both cases.
  if (model) {
    row = SongLocation::DiscoveryRow{model->pos, model->name};
    discoveryState().DiscoverySection = model->name;
  }
  songLocation().SetDiscoverySubLoc(std::move(row), sub, pos);
}

// ---- Lists of songs

void LayoutDiscovery::ShowSongList(BackupSongListDiscovery list, bool skipAnim) {
  // It takes the place of pages, when one of them led here.
  if (std::exchange(showSuggestion, 0) > 0) {
    // Back from this list therefore leads to the base, not to one of the pages.
    stack.clear();
    tempShowSonglist = false;
    Hide(*suggestionGroup[size_t(front_)], skipAnim);
  }
  songList->InitSongs(std::move(list));
  songList->MoveIn(skipAnim);
  songGroup->alpha = 1;
  // At once, because the list itself moves in. This also ends a fade of the group that an earlier
  // closing or opening left running.
  Show(*songGroup, true);
  isShowSonglist = true;
  // The base fades even with skipAnim; CheckPreviousState ends that with EndFades.
  CoverBase(false);
}

void LayoutDiscovery::HideSongList() {
  ScenePopupTracking::RemoveCurrentPopup(kSeeAll);
  isShowSonglist = tempShowSonglist = false;
  // No fade here, since the list moves out by itself. From now on EndFades would settle the group
  // as hidden.
  songGroup->interactable = false;
  songList->MoveOut();
  ShowBase();
}

void LayoutDiscovery::ShowAlbum(const std::shared_ptr<ConfigSongPackItem>& album, int pos, const Model& model,
                                bool skipAnim) {
  // Songs of an album are looked up the first time it is opened; if there are still none, the list
  // is empty.
  if (!album->ChildSongItems) album->RefreshSongDataItems();
  BackupSongListDiscovery list;
  list.data = album->ChildSongItems.value_or(std::vector<SongRow>());
  // Written into the shared song objects, so a song that two albums share carries the id of the
  // one opened last.
  for (const SongRow& song : list.data) song->packid = album->id;
  list.title = album->Title();
  list.typePlayed = BackupSongListDiscovery::kAlbum;
  list.played = PlayerDataService::Instance()->NumPlayedByAlbum(album->id);
  list.total = int(list.data.size());
  list.qrdID = album->QrdPlaylistId();
  if (Trim(list.qrdID).empty()) list.description = album->By();
  if (IsForSale(*album)) list.forSale = album;
  // With the offer in the list a place moves on by one, so 3 becomes 4, but 0 stays 0 and keeps
  // the list at its top.
  list.pos = {float(pos > 0 && list.forSale ? pos + 1 : pos), 0};
  Choose(model, album->albumName, pos);
  ShowSongList(std::move(list), skipAnim);
}

void LayoutDiscovery::ShowGenre(const std::string& name, const std::string& genre, int pos,
                                const Model& model, bool skipAnim) {
  Choose(model, genre, pos);
  BackupSongListDiscovery list;
  list.title = Trim(name).empty() ? genre : Localization::Get(name, name, false, false);
  list.typePlayed = BackupSongListDiscovery::kGenre;
  list.played = PlayerDataService::Instance()->NumPlayedByGenre(genre);
  list.genre = genre;
  list.qrdID = CollectionOfGenre(genre);
  const auto add = [&](const std::vector<SongRow>& songs) {
    // A song may name several genres: one with "pop;rock" is found under "pop" and under "rock".
    // It is a search within the text, and case matters.
    std::copy_if(songs.begin(), songs.end(), std::back_inserter(list.data),
                 [&](const SongRow& song) { return song->genre.find(genre) != std::string::npos; });
  };
  const auto config = ConfigManager::Instance();
  // Songs of the table come first, those of other countries after them. Without a table the list
  // has just the latter.
  if (const auto table = config->configSongData()) add(table->records);
  add(config->listSongsofOtherCountry);
  ShowSongList(std::move(list), skipAnim);
}

// ---- The grid

void LayoutDiscovery::ShowGrid(BackupGridDiscovery grid, bool skipAnim) {
  HideSearch();
  gridList->InitGrid(std::move(grid));
  gridGroup->alpha = 1;
  Show(*gridGroup, true);
  gridList->MoveIn(skipAnim);
  stateShow = 1;
  // Named directly, because BaseGroup() gives the grid once stateShow is 1.
  Hide(*bigScrollGroup, skipAnim);
}

void LayoutDiscovery::HideGrid() {
  ScenePopupTracking::RemoveCurrentPopup(kSeeAll);
  // Must come before ShowBase, which would otherwise show the grid again.
  stateShow = 0;
  gridGroup->interactable = false;
  gridList->MoveOut();
  ShowBase();
}

// ---- Pages of artists

void LayoutDiscovery::ShowArtist(const Artist& artist, int pos, const Model& model, bool fromSuggestion,
                                 bool skipAnim) {
  // Checked before the location is written, so a tap during the move of a page leaves no trace
  // there.
  if (isAnimSuggestList) return;
  if (fromSuggestion) {
    // A page reached from another adds a step to the location, which HideSuggesionList takes away
    // again; one reached from elsewhere sets the location anew.
    songLocation().AddSuggestionItem(artist->name, pos);
    if (model) discoveryState().DiscoverySection = model->name;
  } else {
    Choose(model, artist->name, pos);
  }
  const auto player = PlayerDataService::Instance();
  const auto found = player->TotalSongArtist.find(artist->id);
  const std::vector<SongRow> songs =
      found == player->TotalSongArtist.end() ? std::vector<SongRow>() : found->second;
  // Has to run before a list opens and hides the search, as the name is written only while
  // isShowSearch holds.
  SaveArtistOnSearch(artist->name);
  // Without a collection at the content service the artist gets a page with suggestions, otherwise
  // a plain list of songs.
  if (Trim(artist->qrdId).empty()) return ShowSuggestionList(artist->name, songs, skipAnim);
  BackupSongListDiscovery list{.title = artist->name, .typePlayed = BackupSongListDiscovery::kArtist};
  list.played = player->NumPlayedByArtist(artist->id);
  list.total = int(songs.size());
  list.data = songs;
  list.qrdID = artist->qrdId;
  ShowSongList(std::move(list), skipAnim);
}

void LayoutDiscovery::SaveArtistOnSearch(const std::string& name) {
  if (isShowSearch) searchLayout->LeaveText(name);
}

void LayoutDiscovery::OpenPage(const StateListSuggestion& page, int slot, int played) {
  CanvasGroup& group = *suggestionGroup[size_t(slot)];
  // Done by hand and not with Show, whose Settle would clear isAnimSuggestList just after
  // ShowSuggestionList has set it.
  KillTweens(group);
  group.interactable = true;
  group.alpha = 1;
  group.object().SetActive(true);
  suggestionList[size_t(slot)]->InitList(page, played, *this);
  front_ = slot;
}

// Two slots serve any number of pages. Starting from none, page A opens in slot 0, B in slot 1
// with A's state on the stack, and C in slot 0 again with A and B on the stack; showSuggestion is
// then 3.
void LayoutDiscovery::ShowSuggestionList(const std::string& title, const std::vector<SongRow>& songs,
                                         bool skipAnim) {
  if (isAnimSuggestList) return;
  int slot = 0;
  if (showSuggestion > 0) {
    stack.push_back(suggestionList[size_t(front_)]->GetState());
    Hide(*suggestionGroup[size_t(front_)], skipAnim);
    HideSearch();
    slot = 1 - front_;
  } else if (isShowSonglist) {
    // isShowSonglist stays set as well; this flag is what tells HideSuggesionList to return to the
    // songs.
    tempShowSonglist = true;
    Hide(*songGroup, skipAnim);
    HideSearch();
  } else {
    CoverBase(skipAnim);
  }
  // Blocks further pages until a fade settles, here that of the view which was hidden above.
  isAnimSuggestList = !skipAnim;
  StateListSuggestion page{.title = title, .total = int(songs.size()), .songs = songs};
  // The page learns its artist from the first song; without songs the id is empty.
  page.artistId = songs.empty() ? "" : songs.front()->artistId;
  OpenPage(page, slot, PlayerDataService::Instance()->NumPlayedByArtist(page.artistId));
  suggestionList[size_t(slot)]->MoveIn(skipAnim);
  ++showSuggestion;
}

void LayoutDiscovery::HideSuggesionList() {
  ScenePopupTracking::RemoveCurrentPopup(kSeeAll);
  if (isAnimSuggestList || showSuggestion == 0) return;
  --showSuggestion;
  songLocation().RemoveSuggestionItem();
  suggestionGroup[size_t(front_)]->interactable = false;
  suggestionList[size_t(front_)]->MoveOut();
  isAnimSuggestList = true;
  if (showSuggestion > 0 && !stack.empty()) {
    // The earlier page is built in the other slot, while the one in front is still moving out of
    // its own.
    const StateListSuggestion page = std::move(stack.back());
    stack.pop_back();
    OpenPage(page, 1 - front_, PlayerDataService::Instance()->NumPlayedByArtist(page.artistId));
    suggestionList[size_t(front_)]->Center();
    // OpenPage has set alpha to 1, and Show fades from the present value, so without this nothing
    // would be seen to fade.
    suggestionGroup[size_t(front_)]->alpha = 0;
    return Show(*suggestionGroup[size_t(front_)], false);
  }
  // Also reached when the count still promises a page but the stack has none; the count is then
  // put right.
  showSuggestion = 0;
  // Below the last page lies either the song list that led to it or the base.
  if (!std::exchange(tempShowSonglist, false)) return ShowBase();
  isShowSonglist = true;
  Show(*songGroup, false);
}

// ---- The search

// To who has played a while, once.
bool LayoutDiscovery::AreShardsNew() {
  ABTestManager& tests = *ABTestManager::Instance();
  const AbTestNextEvolution& rules = tests.ABTestNextEvolution();
  return rules.isUsingSongShard && whoPlays().IsGrownUp() && preferences().GetInt(kWereShardsShown) == 0 &&
         Orvane::Utils::AnalyticsHelper::Instance().GetAccumulatedCount("song_result", 1) >=
             rules.maxSongResult;
}

void LayoutDiscovery::OnTabOpened() {
  if (AreShardsNew()) StartRoutine(ScrollShard());
}

Routine LayoutDiscovery::ScrollShard() {
  constexpr float kLooks = 0.5f, kGlides = 0.8f;  // seconds
  co_await Seconds(kLooks);
  const auto isBuilt = [this] { return rows->IsBuilt(); };
  // Rows are built over several frames, and GlideTo can find only a row that exists.
  co_await Until(isBuilt);
  // If another view is in front or the row is missing, nothing is marked as shown, so the next
  // opening of the tab tries again.
  if (!bigScrollGroup->interactable || !rows->GlideTo(E_DISCOVERY::SONG_SHARD, kGlides)) co_return;
  preferences().SetInt(kWereShardsShown, 1);
  preferences().Save();
  MessageBus::Announce(Message(MessageBusType::SongShardNotiEnable, false));
}

void LayoutDiscovery::OnClickedTabSearch() {
  searchLayout->OnBtnClickTextfield();
}

void LayoutDiscovery::ShowSearchResult(const std::string& text) {
  searchLayout->DoSearch(text);
}

void LayoutDiscovery::HideLayoutDiscovery() {
  // A second call must change nothing: isShowSonglist would already be false, and the song list to
  // return to would be forgotten.
  if (std::exchange(isShowSearch, true)) return;
  BringHeader();
  if (showSuggestion > 0) {
    curHideGroup = suggestionGroup[size_t(front_)];
  } else {
    tempShowSonglist = std::exchange(isShowSonglist, false);
    curHideGroup = tempShowSonglist ? *songGroup : BaseGroup();
  }
  prevState = stateShow;
  Hide(*curHideGroup, false);
}

// Of several pages the one in front stays.
void LayoutDiscovery::OnCancelSearch(Message&) {
  if (showSuggestion > 0) {
    // Back from that page now leads straight to the song list or the base below.
    showSuggestion = 1;
    if (stack.size() > 1) stack.erase(stack.begin(), stack.end() - 1);
  }
  // Empty when a view was opened out of the search; that view stays in front.
  if (!curHideGroup) return;
  Show(*std::exchange(curHideGroup, nullptr), false);
  stateShow = prevState;
  // While a page is open the flag stays parked, for HideSuggesionList to use.
  if (showSuggestion == 0) isShowSonglist = std::exchange(tempShowSonglist, false);
}

// ---- Back

bool LayoutDiscovery::OnKeyBack() {
  // Asked from the top view down. Pages come before the song list because isShowSonglist stays set
  // beneath them. False means that the rows are in front and nothing was closed.
  if (isShowSearch) {
    searchLayout->OnBtnClickCancel();
  } else if (showSuggestion > 0) {
    HideSuggesionList();
  } else if (isShowSonglist) {
    HideSongList();
  } else if (stateShow == 1) {
    HideGrid();
  } else {
    return false;
  }
  return true;
}

// ---- The header

void LayoutDiscovery::PlaceHeader(float share) {
  // A share of 0 shows the header, 1 has it gone. The upper offset starts at -96 and ends at 90
  // with a bottom bar (186 - 96), or at -6 without one (90 - 96).
  const bool hasBottomBar = !PlayerDataService::Instance()->IsHideBottomBar();
  UiRect& rect = RectOf(*contentRect);
  const float grown = share * (kHeaderHeight + (hasBottomBar ? kTopBarHeight : 0));
  rect.SetOffsets(rect.OffsetMin(), {rect.OffsetMax().x, grown - kTopBarHeight});
  header->alpha = 1 - share;
}

void LayoutDiscovery::MoveHeader(bool up, float seconds) {
  // A running move isn't interrupted, which is why BringHeader kills it first. While the search is
  // open the header can't leave.
  if (isUp == up || headerMoves_.IsRunning() || (up && isShowSearch)) return;
  isUp = up;
  headerMoves_ =
      TweenNumber(*this, up ? 0 : 1, up ? 1 : 0, seconds, [this](float share) { PlaceHeader(share); });
  if (!PlayerDataService::Instance()->IsHideBottomBar())
    MessageBus::Announce(Message(MessageBusType::SetMainMenuState,
                                 up ? MainMenuState::ShowBottomBar : MainMenuState::ShowAll));
}
void LayoutDiscovery::MoveRectUp() {
  MoveHeader(true, kHeaderGoes);
}
void LayoutDiscovery::MoveRectDown() {
  MoveHeader(false, kHeaderComes);
}
void LayoutDiscovery::BringHeader() {
  // When the header is already on its way back isUp is false, and that move goes on.
  if (isUp) headerMoves_.Kill();  // it may still be leaving
  MoveRectDown();
}

// ---- Where the player stands

void LayoutDiscovery::SaveState() {
  DiscoveryState& state = discoveryState();
  if (!rows || !rows->WasSeen()) return;  // it was never seen: what is kept still holds
  state.Clear();
  state.BigScrollY = rows->Place();
  state.language = Localization::language();
  if (isShowSonglist || tempShowSonglist)
    state.BackupSong = std::make_unique<BackupSongListDiscovery>(songList->GetBackupSongList());
  if (stateShow == 1) state.BackupGrid = std::make_unique<BackupGridDiscovery>(gridList->GetBackupGridList());
  if (showSuggestion > 0) {
    // The page in front goes on top of the stack, where CheckPreviousState takes it from.
    stack.push_back(suggestionList[size_t(front_)]->GetState());
    state.BackUpStack = std::move(stack);
    state.Suggestion = showSuggestion;
  }
  if (isShowSearch) {
    state.SearchText = searchLayout->TextField->Text();
    state.PosSearch = searchLayout->GetSongOffset();
    state.DiscoverySection = "search";
  }
}

void LayoutDiscovery::CheckPreviousState() {
  // Taken out and cleared first, so that what was kept is used once.
  DiscoveryState kept = std::move(discoveryState());
  discoveryState().Clear();
  if (kept.BigScrollY <= DiscoveryState::kNothing) return;
  rows->GoTo(kept.BigScrollY);
  // Kept lists have titles in the former language, so only the place of the rows is restored.
  if (kept.language != Localization::language()) return;
  // Grid, songs, page and search are opened in the order in which they cover each other, so the
  // flags end up as if the player had opened them.
  if (kept.BackupGrid) ShowGrid(std::move(*kept.BackupGrid), true);
  if (kept.BackupSong) {
    songList->RefreshKept(*kept.BackupSong);
    ShowSongList(std::move(*kept.BackupSong), true);
  }
  if (!kept.BackUpStack.empty()) {
    const StateListSuggestion page = std::move(kept.BackUpStack.back());
    kept.BackUpStack.pop_back();
    // Remembers the song list beneath the page, as ShowSuggestionList does.
    tempShowSonglist = isShowSonglist;
    Hide(isShowSonglist ? *songGroup : BaseGroup(), true);
    stack = std::move(kept.BackUpStack);
    showSuggestion = kept.Suggestion;
    OpenPage(page, 0, PlayerDataService::Instance()->NumPlayedByArtist(page.artistId));
    suggestionList[0]->Center();
  }
  // ShowSongList has started to fade the base; the restored view should be complete at once.
  EndFades();
  if (Trim(kept.SearchText).empty()) return;
  searchLayout->DoSearch(kept.SearchText);
  searchLayout->Jump(kept.PosSearch);
  EndFades();
}

void LayoutDiscovery::Navigate(const NavigateData& data) {
  // onFail also runs when the exact target is missing but something near it was opened.
  rows->Navigate(data.paths, false) ? data.onSuccess() : data.onFail();
}
