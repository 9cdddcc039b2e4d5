#pragma once

#include "actions/home_shell.h"
#include "base/bus/message_bus.h"
#include "discovery/tab/discovery_bases.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "session/discovery_state.h"

class ConfigSongPackItem;
class DiscoveryScrollview;
class GridListDiscovery;
class SearchLayout;
class SongListDiscovery;
class SuggestionListDiscovery;

// The discovery tab. Its views lie over each other, and one is seen: the rows or a grid, over them a list of
// songs, over that the pages of artists, over all the search. It stands where the player left it, also after
// a song.
class LayoutDiscovery : public Component, public HomeTabView {
 public:
  using Model = BaseDiscoveryScrollview::Model;
  using Artist = std::shared_ptr<ConfigArtistDiscoveryItem>;

  Ref<SceneObject> contentRect;  // all views with the header; it grows as the header goes
  Ref<CanvasGroup> header;
  Ref<SceneObject> searchBarRect;  // at which the hint points
  Ref<DiscoveryScrollview> rows;
  Ref<SearchLayout> searchLayout;
  Ref<SongListDiscovery> songList;
  Ref<GridListDiscovery> gridList;
  std::vector<Ref<SuggestionListDiscovery>> suggestionList;  // two that take turns
  Ref<CanvasGroup> bigScrollGroup, gridGroup, songGroup;
  std::vector<Ref<CanvasGroup>> suggestionGroup;
  Model artistModel, genreModel, albumModel;  // the rows of the layout
  bool isShowSearch = false;

  // ---- What rows and items open

  void ShowSongList(BackupSongListDiscovery list, bool skipAnim = false);
  void ShowAlbum(const std::shared_ptr<ConfigSongPackItem>& album, int pos, const Model& model,
                 bool skipAnim = false);
  void ShowArtist(const Artist& artist, int pos, const Model& model, bool fromSuggestion,
                  bool skipAnim = false);
  void ShowGenre(const std::string& name, const std::string& genre, int pos, const Model& model,
                 bool skipAnim = false);
  void ShowGrid(BackupGridDiscovery grid, bool skipAnim = false);
  void ShowSuggestionList(const std::string& title, const std::vector<SongRow>& songs, bool skipAnim = false);
  void ShowSearchResult(const std::string& text);
  // From which row, and what of it, the next song is played.
  static void Choose(const Model& model, const std::string& sub, int pos);

  // ---- And the ways back

  void HideSongList();
  void HideGrid();
  void HideSuggesionList();
  bool OnKeyBack() override;
  bool HasOpenList() const override {
    return isShowSearch || showSuggestion > 0 || isShowSonglist || stateShow == 1;
  }
  void ResetState();

  void HideLayoutDiscovery();  // the search opens over what is seen
  const std::vector<StateListSuggestion>& Stack() const { return stack; }

  void MoveRectUp();  // the header goes, and the home's top bar with it
  void MoveRectDown();
  void CheckPreviousState();   // once the rows are there
  static bool AreShardsNew();  // songs that music notes open wait to be shown

  void Navigate(const NavigateData& data) override;
  void OnTabOpened() override;
  void OnClickedTabSearch();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnOpenSearch(Message&) { OnClickedTabSearch(); }
  void OnCancelSearch(Message& message);
  void OnClearState(Message&) { ResetState(); }
  void OnMainMenuState(Message&) { MoveRectDown(); }
  void OnClosePlaylist(Message&);

  Routine ScrollShard();
  CanvasGroup& BaseGroup() const;
  void Show(CanvasGroup& group, bool skipAnim);
  void Hide(CanvasGroup& group, bool skipAnim);
  void Settle(CanvasGroup& group);
  void EndFades();
  void HideSearch();
  void SaveArtistOnSearch(const std::string& name);
  void ShowBase();
  void CoverBase(bool skipAnim);
  void OpenPage(const StateListSuggestion& page, int slot, int played);
  void MoveHeader(bool isUp, float seconds);
  void BringHeader();
  void PlaceHeader(float share);
  void SaveState();

  std::vector<StateListSuggestion> stack;  // the pages under the one in front
  int stateShow = 0;                       // the base view: 0 the rows, 1 the grid
  int showSuggestion = 0;                  // pages that are open
  int front_ = 0;                          // the slot of the one that is seen
  bool isUp = false;
  bool isShowSonglist = false, tempShowSonglist = false;  // the list of songs is open; it is covered
  bool isAnimSuggestList = false;                         // a fade runs: pages neither open nor close
  Ref<CanvasGroup> curHideGroup;                          // what the search covers
  int prevState = 0;
  Tween headerMoves_;
};
