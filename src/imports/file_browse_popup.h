#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "imports/file_browser.h"
#include "imports/song_import.h"
#include "imports/song_outline.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// A folder or a file.
class FileItem : public Component {
 public:
  Ref<TextOrv> nameText;
  Ref<VisualState> state;  // 0 a folder, 1 a file
  Event<const FileBrowser::FileData&> OnClicked;

  void Init(const FileBrowser::FileData& data);
  void OnItemClicked() { OnClicked(itemData); }

 private:
  FileBrowser::FileData itemData;
};

// Lets the player pick a sound from the device and makes a song of it. Who closes it while the song is being
// made gets the song all the same.
class FileBrowsePopup : public SVView {
 public:
  Ref<RecyclingList> listFileItem;
  Ref<SceneObject> backBtn, homeBtn;
  Ref<CanvasGroup> loading;  // covers it while notes are made
  Ref<SceneObject> loadingListFile, emptyFolder;
  Ref<VisualState> popupVS;    // 1: the button to search with stands on top
  Ref<VisualState> scanBtnVS;  // 0 idle, 1 searching
  Ref<TextOrv> currentPathText, songText;
  Ref<SongOutline> outline;

  void OnSet(const Any& data) override;
  void OnCreated() override;
  void OnAfterShow() override;
  void OnBeforeHide() override;

  void OnHomeBtnClicked();
  void BackBtnClick();
  void OnScanBtnClicked();

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty();
  void ShowSampleListening();
  void ShowSampleListened();

 private:
  void OnListFileDataChanged();
  void OnSearchDone();
  void ListAnew();
  void OnItemClicked(const FileBrowser::FileData& clicked);
  void StopSearch();
  void GenerateLocalSongData(const std::string& audioUrl);
  void ShowLoading(bool show);
  void OnAdded(SongImport::Notes notes);
  Routine ShowTilesAndLeave();
  void ShowFiles(FileBrowser::Files files);

  FileBrowser::Files files_;
  std::string shownFolder_;
  SongImport::Notes made_;  // to be shown before it closes
};
