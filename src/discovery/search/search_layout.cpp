/*
 * Runs the search field and its results. Tapping the field or DoSearch leads through EnterSearch,
 * and typing leads to UpdateSearchData, which has FindSongs fill both found() and
 * listResultSearchItem. ShowRows then gives the list a count and a callback, and cells are made
 * from listResultSearchItem when the list asks for them. isInSearch says whether typing counts,
 * and SearchedText() holds the last text searched for. On the ways out that report a search,
 * LogSongSearch has to run before ForgetKeyword and before SearchedText() is cleared, as it reads
 * both.
 */
#include "discovery/search/search_layout.h"

#include "actions/action_questions.h"
#include "analytics/scene_popup_tracking.h"
#include "base/logging/log_v2.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/country/geo_location_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "discovery/config_artist_discovery.h"
#include "discovery/search/song_list_search_cache.h"
#include "discovery/tab/discovery_samples.h"
#include "discovery/tab/layout_discovery.h"
#include "discovery/tab/suggestion_artist_discovery.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "session/global_service.h"
#include "session/song_location.h"

using Orvane::Cantrels::ShowSongCard;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(SearchLayout) {
  field("BtnClear", &SearchLayout::BtnClear).Required();
  field("BtnCancel", &SearchLayout::BtnCancel).Required();
  field("BtnTextField", &SearchLayout::BtnTextField).Required();
  field("BtnRequest", &SearchLayout::BtnRequest).Required();
  field("TextField", &SearchLayout::TextField).Required();
  field("LayoutSearchSong", &SearchLayout::LayoutSearchSong).Required();
  field("BlankLayoutPreSearch", &SearchLayout::BlankLayoutPreSearch).Required();
  field("noResult", &SearchLayout::noResult).Required();
  field("ListSongSearch", &SearchLayout::ListSongSearch).Required();
  field("BtnRequestVS", &SearchLayout::BtnRequestVS).Required();
  field("BtnRequestIcon", &SearchLayout::BtnRequestIcon).Required();
  method("OnBtnClickTextfield", &SearchLayout::OnBtnClickTextfield);
  method("OnSearchTextfieldChange", &SearchLayout::OnSearchTextfieldChange);
  method("OnBtnClickClearTxt", &SearchLayout::OnBtnClickClearTxt);
  method("OnBtnClickCancel", &SearchLayout::OnBtnClickCancel);
  method("OnRequestBtnClicked", &SearchLayout::OnRequestBtnClicked);
  method("ShowSample", &SearchLayout::ShowSample);
  method("ShowSampleEmpty", &SearchLayout::ShowSampleEmpty);
  method("ShowSampleNothing", &SearchLayout::ShowSampleNothing);
  method("ShowSampleOffline", &SearchLayout::ShowSampleOffline);
}

namespace {

constexpr const char* kSearch = "search";
constexpr float kRoomAtRest = 20, kRoomInUse = 120;      // at the field's right
constexpr float kFieldMoves = 0.25f, kHintFades = 0.5f;  // seconds
constexpr int kQuietAfterTyping = 1000;                  // milliseconds
constexpr int kToldResults = 5;

bool IsBlank(std::string_view text) {
  return Trim(text).empty();
}

bool IsOffline() {
  return NetworkReachability() == Reachability::None;
}

// In kid mode there is no request button, and a search yields neither artists nor the additional
// offline songs.
bool IsChild() {
  return ABTestManager::Instance()->IsInKidMode();
}

// Lives in ConfigManager and not in this layout. It is handed out by reference, so callers change
// it in place.
std::string& SearchedText() {
  return ConfigManager::Instance()->CurrentSearchTxt;
}

}  // namespace

void SearchLayout::OnCreated() {
  layoutDiscovery = object().GetInParents<LayoutDiscovery>();
  ListSongSearch->Show(0, {});
}

void SearchLayout::OnEnabled() {
  // The counterpart of OnDisabled, which removes the popup but leaves isInSearch set; a layout
  // shown again in mid-search has to register it anew.
  if (isInSearch) ScenePopupTracking::StoreCurrentPopup(kSearch);
}

// A search may have begun before, when the panels couldn't be shown or hidden yet.
void SearchLayout::OnFirstFrame() {
  if (isInSearch) {
    ShowPanels(!IsBlank(TextField->Text()));
  } else {
    LayoutSearchSong->ToggleOnOff(false);
    BlankLayoutPreSearch->ToggleOnOff(false);
    ShowField(false, true);
  }
  const auto& request = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongRequest;
  if (!request.IsEnabled() || !request.Config()->AlternateIcon) return;
  BtnRequestIcon->sprite = request.Config()->AlternateIcon;
  BtnRequestVS->SetState(1);
}

void SearchLayout::OnDisabled() {
  if (!IsPlaying()) return;  // what it asks may be gone
  // The order matters: ForgetKeyword clears the keyword that LogSongSearch compares with, so the
  // other way round a search already told would be told a second time.
  LogSongSearch(SearchFinishAction::close_search_bar_or_navigate_away);
  ForgetKeyword();
  if (isInSearch) ScenePopupTracking::RemoveCurrentPopup(kSearch);
}

void SearchLayout::ForgetKeyword() {
  found().lastSearchedKeyword.clear();
  charRemovedCount = 0;
}

// ---- Ways in and out

void SearchLayout::OnBtnClickTextfield() {
  EnterSearch();
  TextField->Focus();
}

void SearchLayout::DoSearch(std::string_view txt) {
  // EnterSearch reads the text back from the field and searches for it, so it has to be in place
  // first.
  TextField->SetSilently(txt);
  EnterSearch();
}

// Can run while a search is already open, as it does when the text is cleared. With a blank field
// it just shows the panel for an empty search; otherwise it searches at once.
void SearchLayout::EnterSearch() {
  AskedByActions().allowOnboardingHints(false);
  ScenePopupTracking::StoreCurrentPopup(kSearch);
  songLocation().SetDiscoverySubLoc(SongLocation::DiscoveryRow{0, kSearch}, "", 0);
  ShowField(true, false);
  if (layoutDiscovery) layoutDiscovery->HideLayoutDiscovery();
  isInSearch = true;
  SongListSearchCache::Instance()->CheckInitSearchData(false);  // begins while the player types
  const std::string text = TextField->Text();
  ShowPanels(!IsBlank(text));
  if (!IsBlank(text)) UpdateSearchData(text);
}

void SearchLayout::EndSearch() {
  // Several ways out may follow one another. The exchange lets the first one remove the popup, and
  // later calls find false and do nothing.
  if (std::exchange(isInSearch, false)) ScenePopupTracking::RemoveCurrentPopup(kSearch);
}

void SearchLayout::ShowField(bool isUsed, bool atOnce) {
  BtnTextField->SetActive(!isUsed);
  BtnCancel->SetActive(isUsed);
  BtnRequest->SetActive(isUsed && !IsChild());
  BtnClear->SetActive(isUsed && !TextField->Text().empty());
  UiRect& field = RectOf(TextField->object());
  const auto leaveRoom = [&field](float room) {
    // The room at the right is a positive number here but a negative offset in the rect: a room of
    // 120 is stored as -120.
    field.SetOffsets(field.OffsetMin(), {-room, field.OffsetMax().y});
  };
  const float wanted = isUsed ? kRoomInUse : kRoomAtRest;
  KillTweens(*TextField);
  if (atOnce) return leaveRoom(wanted);
  // Starts from the room the field has now and not from a constant, so turning round in the middle
  // of a move doesn't make it jump. From rest to use it goes from 20 to 120.
  TweenNumber(*TextField, -field.OffsetMax().x, wanted, kFieldMoves, leaveRoom);
}

void SearchLayout::ShowPanels(bool hasText) {
  LayoutSearchSong->ToggleOnOff(hasText);
  BlankLayoutPreSearch->ToggleOnOff(!hasText);
}

void SearchLayout::OnBtnClickClearTxt() {
  // Needs SearchedText(), which is cleared at the end of this method.
  LogSongSearch(SearchFinishAction::clear_search_bar);
  ForgetKeyword();
  TextField->SetSilently("");
  // The field is blank by now, so this opens the empty search without calling UpdateSearchData.
  // That is why SearchedText() is cleared separately below.
  OnBtnClickTextfield();
  SearchedText().clear();
}

void SearchLayout::OnBtnClickCancel() {
  AskedByActions().allowOnboardingHints(true);
  LogSongSearch(SearchFinishAction::close_search_bar_or_navigate_away);
  ForgetKeyword();
  // Comes before the field is touched: once isInSearch is false, OnSearchTextfieldChange ignores
  // whatever change leaving the field may bring.
  EndSearch();
  TextField->Leave();
  TextField->SetSilently("");
  SearchedText().clear();
  ShowField(false, false);
  LayoutSearchSong->ToggleOnOff(false);
  BlankLayoutPreSearch->ToggleFadeOnOff(false, kHintFades);
  if (layoutDiscovery) layoutDiscovery->isShowSearch = false;
  MessageBus::Announce(Message(MessageBusType::CancelSearch));
}

// Drops the rows and the cache's state as well, which cancelling keeps. The keyword is forgotten
// without being reported, and CancelSearch isn't announced.
void SearchLayout::ResetState() {
  SongListSearchCache::Instance()->ResetState();
  ForgetKeyword();
  SearchedText().clear();
  listResultSearchItem.clear();
  ListSongSearch->Show(0, {});
  EndSearch();
  TextField->SetSilently("");
  LayoutSearchSong->ToggleOnOff(false);
  BlankLayoutPreSearch->ToggleOnOff(false);
  ShowField(false, true);
}

// Hides the search but keeps the field's text, SearchedText() and the rows found.
void SearchLayout::HideUnusedUI() {
  LayoutSearchSong->ToggleOnOff(false);
  BlankLayoutPreSearch->ToggleOnOff(false);
  EndSearch();
  ShowField(false, false);
  if (layoutDiscovery) layoutDiscovery->isShowSearch = false;
}

void SearchLayout::LeaveText(std::string_view txt) {
  EndSearch();
  if (!IsBlank(TextField->Text())) TextField->SetSilently(txt);
}

void SearchLayout::OnRequestBtnClicked() {
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::RequestSongPopup);
}

// ---- Searching

void SearchLayout::OnSearchTextfieldChange(const std::string& txt) {
  if (IsBlank(txt) || !isInSearch) return LogV2::Log(LogV2Type::DEV, "Not yet Init Search here");
  UpdateSearchData(txt);
}

void SearchLayout::UpdateSearchData(const std::string& txt) {
  // Only this report waits for a pause in typing; the rows are searched for on every call. The
  // text is captured by value because txt may be gone a second later.
  _searchDebouncer.Debounce([this, txt] { LogSearch(txt); }, kQuietAfterTyping);
  SongListSearchCache::Instance()->CheckInitSearchData(false);
  BtnClear->SetActive(!IsBlank(txt));
  // Compares txt with the previous text, so it must run before SearchedText() is overwritten.
  const bool isCleared = CountRemoved(txt);
  SearchedText() = txt;
  ShowPanels(!IsBlank(txt));
  if (IsBlank(txt)) return;

  // FindSongs appends to this list, so the rows of the previous text have to go first.
  listResultSearchItem.clear();
  FindSongs(SearchQueries(txt, true));
  ShowRows();
  // SearchedText() and the results have changed by now, so the report is about the shortened text
  // and what was found for it.
  if (isCleared) LogSongSearch(SearchFinishAction::clear_search_bar);
}

// Whether the player takes the text back: true once, with the second character that goes.
bool SearchLayout::CountRemoved(const std::string& txt) {
  // From "moonlight" to "moonligh" the count becomes 1 and the answer is false; at "moonlig" it is
  // 2 and the answer true. Further removals give false until the text grows, which sets the count
  // back to 0. Taking two characters away at once gives true immediately. Lengths are in UTF-16
  // units, so a character outside the basic plane counts as two.
  const size_t before = LengthUtf16(SearchedText()), now = LengthUtf16(txt);
  if (now > before) charRemovedCount = 0;
  if (IsBlank(txt) || IsBlank(SearchedText()) || now >= before || charRemovedCount > 1) return false;
  charRemovedCount += int(before - now);
  return charRemovedCount > 1;
}

void SearchLayout::FindSongs(const std::vector<std::string>& queries) {
  SongListSearchCache& cache = *SongListSearchCache::Instance();
  Found& results = found();
  results.listSongResultSearchItem = cache.SearchSongByAll().Find(queries);
  results.listArtistResultSearchItem.clear();
  results.listQrdResultSearchItem.clear();
  const bool isChild = IsChild();
  if (!isChild) results.listArtistResultSearchItem = cache.SearchArtistByAll().Find(queries);

  // A copy, so the reordering below affects the rows while the list in found() keeps the order in
  // which the index gave it.
  Songs songs = results.listSongResultSearchItem;
  if (const Artists& artists = results.listArtistResultSearchItem; !artists.empty()) {
    listResultSearchItem.push_back(
        {.myType = SearchResultItem::SearchResultType::ListArtist, .listdataArtist = artists});
    songs = OrderListSongByArtistList(songs, artists);
  }
  const std::string country = ToUpper(GeoLocationManager::GetCountryCode());
  // Runs after the ordering by artist and therefore outranks it: songs of the player's country
  // come first, and within both groups the artist order stays. For "FR", songs from US, FR, US, FR
  // become FR, FR, US, US. Only the player's code is put in upper case; the song's is compared as
  // stored.
  std::stable_partition(songs.begin(), songs.end(),
                        [&](const auto& song) { return song->countryCode == country; });
  AddSongRows(songs);

  // Also tells ShowRows to add a row at the end. It stays false in kid mode, even without a
  // connection.
  isOffline_ = !isChild && IsOffline();
  if (isOffline_) {
    results.listQrdResultSearchItem = cache.SearchQrdByAll().Find(queries);
    AddSongRows(results.listQrdResultSearchItem);
  } else if (!isChild) {
    cache.ClearDataSearchQrd();
  }
}

SearchLayout::Songs SearchLayout::OrderListSongByArtistList(const Songs& songs, const Artists& artists) {
  std::unordered_map<std::string_view, size_t> ranks;
  // The rank is the artist's place in the list, and an id that appears again keeps its first rank.
  // The keys are views into the artists' ids, so the map mustn't outlive them.
  for (const auto& artist : artists) ranks.try_emplace(artist->id, ranks.size());
  // The place breaks ties, so songs of equal rank keep their order although std::sort doesn't
  // promise that.
  std::vector<std::pair<size_t, size_t>> order;  // rank and place
  order.reserve(songs.size());
  for (const auto& song : songs) {
    const auto rank = IsBlank(song->singerID) ? ranks.end() : ranks.find(song->singerID);
    // Songs without a listed artist get a rank behind all others. With artists a and b, songs by
    // b, nobody and a get ranks 1, 2 and 0, and come out as a, b, nobody.
    order.emplace_back(rank == ranks.end() ? artists.size() : rank->second, order.size());
  }
  std::sort(order.begin(), order.end());
  Songs ordered;
  ordered.reserve(songs.size());
  for (const auto& [rank, place] : order) ordered.push_back(songs[place]);
  return ordered;
}

void SearchLayout::AddSongRows(const Songs& songs) {
  listResultSearchItem.reserve(listResultSearchItem.size() + songs.size());
  for (const auto& song : songs)
    listResultSearchItem.push_back({.myType = SearchResultItem::SearchResultType::Song, .dataSong = song});
}

// ---- Rows

void SearchLayout::ShowRows() {
  noResult->SetActive(listResultSearchItem.empty());
  // The flag counts as 0 or 1: twelve results make thirteen rows when offline, and index 12 is the
  // additional one. noResult looks at the results alone, so it can appear together with that row.
  ListSongSearch->Show(int(listResultSearchItem.size()) + isOffline_,
                       [this](int index) { return OnGetSearchSongItem(index); });
}

SceneObject* SearchLayout::OnGetSearchSongItem(int index) {
  // An index equal to the size is let through on purpose, as it stands for the additional row.
  if (index < 0 || size_t(index) > listResultSearchItem.size()) return nullptr;
  // The connection is asked for again here, so the row can turn into "LoadMore" if it has come
  // back since the search.
  if (size_t(index) == listResultSearchItem.size())
    return &ListSongSearch->Take(IsOffline() ? "NoInternet" : "LoadMore");
  SceneObject* const cell = MakeCell(listResultSearchItem[size_t(index)], index);
  if (!cell) return nullptr;
  for (Button* const button : cell->GetAllInChildren<Button>(true)) {
    // A cell may be one that was used before. Removing the handler first keeps a tap from being
    // heard twice.
    button->clicked.Remove(this, &SearchLayout::OnResultTapped);
    button->clicked.Add(this, &SearchLayout::OnResultTapped);
  }
  return cell;
}

SceneObject* SearchLayout::MakeCell(const SearchResultItem& row, int index) {
  using Type = SearchResultItem::SearchResultType;
  if (row.myType == Type::ListArtist) {
    SceneObject& cell = ListSongSearch->Take("ListArtist");
    SuggestionArtistDiscovery& strip = *cell.GetInChildren<SuggestionArtistDiscovery>(true);
    strip.onChosen = [this] { OnResultTapped(); };
    strip.InitListArtistForSearch(row.listdataArtist, layoutDiscovery);
    return &cell;
  }
  if (row.myType != Type::Song) {
    LogError("Could not found this type " + std::to_string(int(row.myType)));
    return nullptr;
  }
  // The song is looked up when its row is shown and not when it is found. If the lookup yields
  // nothing, the list gets no cell for that row.
  const SongRow song = GlobalService::GetSongDataItemFromId(row.dataSong->qrdId, row.dataSong->ID);
  return song ? &ShowSongCard(*ListSongSearch, song, index, kSearch) : nullptr;
}

// Packs the list's place into a vector: x is the row and y the distance. Jump takes the same pair
// to return there.
Vec2 SearchLayout::GetSongOffset() const {
  const auto [row, distance] = ListSongSearch->Place();
  return {float(row), distance};
}

void SearchLayout::Jump(Vec2 offset) {
  ListSongSearch->MoveTo(int(offset.x), offset.y);
}

// ---- What is told

void SearchLayout::LogSearch(const std::string& text) {
  AnalyticsHelper::Instance().LogSearchEvent({{"text", text}});
}

void SearchLayout::LogSongSearch(SearchFinishAction searchFinishAction) {
  const std::string& keyword = SearchedText();
  Found& results = found();
  // The same keyword is told once until ForgetKeyword runs, however many ways out are taken.
  if (IsBlank(keyword) || keyword == results.lastSearchedKeyword) return;
  results.lastSearchedKeyword = keyword;
  Params names, ids;
  const auto tell = [&](const std::string& id, const std::string& name) {
    // Artists and songs share one numbering from 1, because both add to ids. With two artists and
    // ten songs, the artists take places 1 and 2, the first three songs places 3 to 5, and the
    // count sent is 12.
    const std::string place = std::to_string(ids.size() + 1);
    ids.push_back({"result_id_pos_" + place, id});
    names.push_back({"result_name_pos_" + place, name});
  };
  for (const auto& artist : results.listArtistResultSearchItem) {
    if (ids.size() < kToldResults) tell("artist:" + artist->id, artist->name);
  }
  for (const auto& song : results.listSongResultSearchItem) {
    if (ids.size() < kToldResults) tell("song:" + std::to_string(song->ID), song->songName);
  }
  // Counts all artists and songs found, not just the five that are named. The offline results
  // aren't included.
  const size_t count = results.listArtistResultSearchItem.size() + results.listSongResultSearchItem.size();
  AnalyticsHelper::Instance().LogSongSearch(keyword, searchFinishAction, int(count), names, ids);
}

// ---- To be looked at

void SearchLayout::ShowSample() {
  LoadForSample(*this, [this] { DoSearch("b"); });
}
void SearchLayout::ShowSampleEmpty() {
  LoadForSample(*this, [this] { OnBtnClickClearTxt(); });
}
void SearchLayout::ShowSampleNothing() {
  LoadForSample(*this, [this] { DoSearch("A song that nobody has written yet, for four hands"); });
}
void SearchLayout::ShowSampleOffline() {
  // Set before the search starts, because FindSongs asks for the connection to choose its branch.
  SetReachability(Reachability::None);
  LoadForSample(*this, [this] { DoSearch("vivaldi"); });
}
