#pragma once

#include "cards/song_cover.h"
#include "discovery/playlists/base_view_controller.h"
#include "playlists/playlist_questions.h"
#include "ui/visual_state/visual_state.h"

struct ConfigSongDataSimple;

namespace Orvane::Playlist::UI {

// A song to pick.
class AddSongCardView : public Component {
 public:
  enum StateButtonAdd { CanAdd, Added, CannotAdd };

  Ref<SongCover> cover;
  Ref<TextOrv> song, artist;
  Ref<VisualState> stateButtonAdd;

  void SetModel(SongRow row);
  void SetStateButtonAdd(StateButtonAdd state) { stateButtonAdd->SetStateWithoutTransition(state); }
  std::function<void(AddSongCardView&, const SongRow&)> OnButtonAddClick;
  void Button_OnClick() { OnButtonAddClick(*this, model); }

 private:
  SongRow model;
};

// Picks songs for a playlist, out of all that the game knows and what the content service finds. They join it
// with Done.
class SearchSongToAddViewController : public BaseViewController {
 public:
  using Found = std::vector<std::shared_ptr<ConfigSongDataSimple>>;

  static void Create(const std::string& playlistId, std::function<void()> onAdded = {},
                     std::function<void()> onClosed = {});

  Event<> onAdded;      // the playlist has more songs now
  Ref<TextOrv> picked;  // how many

  void OnSearchTextfieldChange(const std::string& text);
  void ScrollRect_OnValueChanged(Vec2 position);
  void ButtonDone_OnClick();
  void Back() override;
  void OnAnimationEnded(bool isMoveIn) override;
  const Found& rows() const { return listResultSearchItem; }

 private:
  bool OnInitialized() override;
  bool OnPlaylistsLoaded() override;
  void ShowWith(const std::string& name, size_t songs) override;
  void ShowRows(bool keepPosition);
  void AddRows(const Found& songs);
  void SearchWithQrd();
  void OnPage(const SongPage& page);
  SceneObject* MakeRow(int index);
  void ButtonAdd_OnClick(AddSongCardView& row, const SongRow& song);
  void ShowPicked();

  std::shared_ptr<Playlist> model;
  std::vector<std::string> selectedSongIds;  // in the order in which they were picked
  Found listAllSongs, listResultSearchItem;
  std::unordered_map<std::string, SongRow> fromContent_;  // songs that no table has
  std::string currentTextSearch;                          // that the content service is asked for, or ""
  bool isAsking_ = false;                                 // it hasn't answered yet
  // Of the page that comes next, or is on its way; none: there is none.
  std::optional<std::string> pageToken;
};

}  // namespace Orvane::Playlist::UI
