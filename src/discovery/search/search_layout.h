#pragma once

#include "analytics/analytics_helper.h"
#include "base/bus/async.h"
#include "engine/ui/recycling_list.h"
#include "ui/panels.h"
#include "ui/visual_state/visual_state.h"

struct ConfigArtistDiscoveryItem;
struct ConfigSongDataSimple;
class LayoutDiscovery;

// A row of what a search found.
struct SearchResultItem {
  enum class SearchResultType : int32_t { Label = 0, Song = 1, Artist = 2, ListArtist = 3 };
  SearchResultType myType = SearchResultType::Label;
  std::shared_ptr<ConfigArtistDiscoveryItem> dataArtist = {};
  std::shared_ptr<ConfigSongDataSimple> dataSong = {};
  std::vector<std::shared_ptr<ConfigArtistDiscoveryItem>> listdataArtist = {};  // side by side in one row
};

// The search: a field, and below it what answers to its text, with every key that is pressed. It lies over
// the other views of the discovery tab.
class SearchLayout : public Component {
 public:
  using Artists = std::vector<std::shared_ptr<ConfigArtistDiscoveryItem>>;
  using Songs = std::vector<std::shared_ptr<ConfigSongDataSimple>>;
  using SearchFinishAction = Orvane::Utils::AnalyticsHelper::SearchFinishAction;

  // BtnTextField covers the field while it rests.
  Ref<SceneObject> BtnClear, BtnCancel, BtnTextField, BtnRequest;
  Ref<InputField> TextField;
  // What was found, and what is there before.
  Ref<CanvasGroupController> LayoutSearchSong, BlankLayoutPreSearch;
  Ref<SceneObject> noResult;
  Ref<RecyclingList> ListSongSearch;
  Ref<VisualState> BtnRequestVS;
  Ref<Image> BtnRequestIcon;
  Ref<LayoutDiscovery> layoutDiscovery;  // in which it stands, or none
  bool isInSearch = false;

  // Opens the search, with the keyboard or with a text.
  void OnBtnClickTextfield();
  void DoSearch(std::string_view txt);
  void OnSearchTextfieldChange(const std::string& txt);
  void UpdateSearchData(const std::string& txt);
  void OnBtnClickClearTxt();
  void OnBtnClickCancel();
  void OnRequestBtnClicked();
  void ResetState();
  void LeaveText(std::string_view txt);  // what was found is looked at in another view
  void HideUnusedUI();                   // another view covers it

  // The place in the list, and the way back there.
  Vec2 GetSongOffset() const;
  void Jump(Vec2 offset);

  // Tells how a search ended, once for each text.
  static void LogSongSearch(SearchFinishAction searchFinishAction);
  void OnResultTapped() { LogSongSearch(SearchFinishAction::interact_with_search_result); }

  // The songs of an artist that was found come before the others, in the order of the artists.
  static Songs OrderListSongByArtistList(const Songs& songs, const Artists& artists);

  const std::vector<SearchResultItem>& rows() const { return listResultSearchItem; }
  void ShowSample();  // with artists
  void ShowSampleEmpty();
  void ShowSampleNothing();
  void ShowSampleOffline();

  void OnCreated() override;
  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnDisabled() override;

 private:
  // What the last search found. It can be told of without a screen.
  struct Found {
    Songs listSongResultSearchItem, listQrdResultSearchItem;
    Artists listArtistResultSearchItem;
    std::string lastSearchedKeyword;  // that was told of
  };
  static Found& found() { return PerRun<Found>(); }

  void EnterSearch();
  void EndSearch();
  void ShowField(bool isUsed, bool atOnce);
  void ShowPanels(bool hasText);
  bool CountRemoved(const std::string& txt);
  void FindSongs(const std::vector<std::string>& queries);
  void AddSongRows(const Songs& songs);
  void ShowRows();
  void ForgetKeyword();
  void LogSearch(const std::string& text);
  SceneObject* OnGetSearchSongItem(int index);
  SceneObject* MakeCell(const SearchResultItem& row, int index);

  std::vector<SearchResultItem> listResultSearchItem;
  Debouncer _searchDebouncer;
  int charRemovedCount = 0;  // since the text last grew
  bool isOffline_ = false;   // as the rows were made: they end with a word about it
};
