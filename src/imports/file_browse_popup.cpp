/*
 * Shows the device's folders and sounds, and turns a picked sound into a song. FileBrowser holds
 * the place and the search and reports changes, which ShowFiles draws; SongImport makes the notes
 * and reports through OnAdded or OnFailed. A click on a file asks first, then begins the import
 * under a cover. Finished notes wait in made_ until the popup is fully on screen, are shown
 * briefly, and then the popup closes. The samples at the end feed the same drawing code with
 * invented data.
 */
#include "imports/file_browse_popup.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/local_song.h"
#include "config/abtest/abtest_controller.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/effects/fade_group.h"
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(FileItem) {
  field("nameText", &FileItem::nameText).Required();
  field("state", &FileItem::state).Required();
  method("OnItemClicked", &FileItem::OnItemClicked);
}
DESCRIBE(FileBrowsePopup) {
  using Popup = FileBrowsePopup;
  base<SVView>();
  field("listFileItem", &Popup::listFileItem).Required();
  field("backBtn", &Popup::backBtn).Required();
  field("homeBtn", &Popup::homeBtn).Required();
  field("loading", &Popup::loading).Required();
  field("loadingListFile", &Popup::loadingListFile).Required();
  field("emptyFolder", &Popup::emptyFolder).Required();
  field("popupVS", &Popup::popupVS).Required();
  field("scanBtnVS", &Popup::scanBtnVS).Required();
  field("currentPathText", &Popup::currentPathText).Required();
  field("songText", &Popup::songText).Required();
  field("outline", &Popup::outline).Required();
  method("OnHomeBtnClicked", &Popup::OnHomeBtnClicked);
  method("BackBtnClick", &Popup::BackBtnClick);
  method("OnScanBtnClicked", &Popup::OnScanBtnClicked);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleListening", &Popup::ShowSampleListening);
  method("ShowSampleListened", &Popup::ShowSampleListened);
}

namespace {

constexpr float kTilesSeen = 0.5f;  // seconds

FileBrowser& Browser() {
  return *FileBrowser::Instance();
}
void CountImport(const char* step) {
  AnalyticsHelper::Instance().LogNormalAnalytic(std::string("UploadLocalContent_popupimport_") + step);
}

}  // namespace

void FileItem::Init(const FileBrowser::FileData& data) {
  itemData = data;
  nameText->SetPlainText(data.name);
  state->SetState(int(data.fileType == FileBrowser::FileData::Type::FILE));
}

// ---- Its life

void FileBrowsePopup::OnCreated() {
  // Rows are known by path, so a file keeps its id when its index changes. It reads files_ when
  // called, so files_ must be replaced before the list is shown.
  listFileItem->idOf = [this](int index) { return std::hash<std::string>()(files_[size_t(index)].path); };
  Browser().OnListFileDataChanged.Add(this, &FileBrowsePopup::OnListFileDataChanged);
  // Only a search that ends by itself comes with this toast; StopSearch calls OnSearchDone
  // directly.
  Browser().OnSearchDone.Add(this, [this] {
    if (Browser().ListFileData().empty())
      Orvane::Playlist::UI::ToastMessage::ShowText(Localization::Get("NoMusicFound"), true, 1);
    OnSearchDone();
  });
  SongImport::Instance()->OnAdded.Add(this, &FileBrowsePopup::OnAdded);
  // Only the cover goes; the popup stays open for another pick.
  SongImport::Instance()->OnFailed.Add(this, [this] { ShowLoading(false); });
}

void FileBrowsePopup::OnSet(const Any&) {
  popupVS->SetState(AbtestController::Instance()->GetOptionAb(ABName::AB_LOCAL_SONG) == 1 ? 1 : 0);
  scanBtnVS->SetState(0);
  // Drops notes that an earlier opening received but didn't show.
  made_ = nullptr;
  // An import begun in an earlier opening may still be running, and then the cover is shown again.
  ShowLoading(SongImport::Instance()->IsRunning());
  ListAnew();
}

void FileBrowsePopup::OnAfterShow() {
  SVView::OnAfterShow();
  // Notes that came while the popup wasn't ready are shown now.
  if (made_) StartRoutine(ShowTilesAndLeave());
}

void FileBrowsePopup::OnBeforeHide() {
  SVView::OnBeforeHide();
  StopSearch();
}

// ---- The list

void FileBrowsePopup::ListAnew() {
  // A copy, because the calls below change the browser's path.
  const std::string folder = Browser().CurrentPath();
  const bool isThere = Browser().NameOfGone({.path = folder}).empty();
  // Entering the same folder again lists it afresh. If it is gone or can't be entered, the list
  // falls back to the root.
  if (!isThere || !Browser().SetCurrentPath(folder)) Browser().GoToRoot();
}

void FileBrowsePopup::OnListFileDataChanged() {
  ShowFiles(Browser().ListFileData());
}

// Takes the files as a parameter instead of asking the browser, so that the samples can use it
// too.
void FileBrowsePopup::ShowFiles(FileBrowser::Files files) {
  const FileBrowser& browser = Browser();
  const std::string& folder = browser.CurrentPath();
  const bool isSearching = browser.IsSearching(), isRoot = browser.IsRoot();
  // Worked out before shownFolder_ is replaced; afterwards it would be true for every folder but
  // the root.
  const bool isSamePlace = !isRoot && folder == shownFolder_;
  files_ = std::move(files);
  shownFolder_ = folder;
  backBtn->SetActive(!isSearching && !isRoot);
  homeBtn->SetActive(!isRoot);
  // Shown until the first find: a search with no files shows this, with three files neither this
  // nor emptyFolder, and an ended one with none shows emptyFolder.
  loadingListFile->SetActive(isSearching && files_.empty());
  emptyFolder->SetActive(!isSearching && files_.empty());
  currentPathText->SetPlainText(folder.empty() ? Localization::Get("YourMusic") : browser.CurrentName());
  const auto row = [this](int index) {
    SceneObject& view = listFileItem->Take("FileItem");
    FileItem& item = *view.Get<FileItem>();
    item.Init(files_[size_t(index)]);
    // Rows are reused, so the listener from last time goes first; otherwise one click would be
    // reported twice.
    item.OnClicked.Remove(this, &FileBrowsePopup::OnItemClicked);
    item.OnClicked.Add(this, &FileBrowsePopup::OnItemClicked);
    return &view;
  };
  listFileItem->Show(int(files_.size()), row, isSamePlace);
}

void FileBrowsePopup::OnHomeBtnClicked() {
  scanBtnVS->SetState(0);
  Browser().GoToRoot();
}

void FileBrowsePopup::BackBtnClick() {
  Browser().OnUpButtonPressed();
}

void FileBrowsePopup::OnScanBtnClicked() {
  // The same button starts and stops the search.
  if (Browser().IsSearching()) return StopSearch();
  // Set before the start, so that a search which ends at once can still set it back to 0.
  scanBtnVS->SetState(1);
  Browser().StartSearch();
}

void FileBrowsePopup::OnSearchDone() {
  scanBtnVS->SetState(0);
  // With nothing found it returns to the root. Otherwise the finds are drawn again, now that the
  // search is over, which brings the buttons up to date.
  Browser().ListFileData().empty() ? Browser().GoToRoot() : OnListFileDataChanged();
}

void FileBrowsePopup::StopSearch() {
  // Without this check, hiding the popup or clicking a row would run OnSearchDone with no search
  // to end.
  if (!Browser().IsSearching()) return;
  Browser().StopSearchFiles();
  OnSearchDone();
}

// ---- A song

void FileBrowsePopup::OnItemClicked(const FileBrowser::FileData& clicked) {
  const FileBrowser::FileData item = clicked;  // its row may show another one by the end of the search
  StopSearch();
  // The file may have vanished since it was listed; the name of what is missing comes back, or an
  // empty string if it is there.
  if (const std::string gone = Browser().NameOfGone(item); !gone.empty()) {
    Orvane::Playlist::UI::ToastMessage::ShowText(FillText("SoundGone", {gone}), true, 1);
    return ListAnew();
  }
  if (item.fileType == FileBrowser::FileData::Type::FOLDER) return void(Browser().SetCurrentPath(item.path));
  const std::string path = "file://" + item.path;
  using Type = MessagePopup::MessagePopupType;
  if (LocalSong::Instance().IsExist(path)) {
    return SV_Root::Instance()->LoadPopup(
        "MessagePopup",
        MessagePopup::MessagePopupData{
            .type = Type::Ok, .title = Localization::Get("325"), .content = Localization::Get("791")});
  }
  CountImport("show");
  MessagePopup::MessagePopupData question{.type = Type::Import,
                                          .title = Localization::Get("786"),
                                          .content = SongImport::NameOf(path),
                                          .isPlainText = true};
  // The popup may be gone when the answer comes, so the reference is checked; the answer is
  // counted either way.
  question.OnYes = [self = Ref(this), path] {
    CountImport("yes");
    if (self) self->GenerateLocalSongData(path);
  };
  question.OnNo = [] { CountImport("no"); };
  SV_Root::Instance()->LoadPopup("MessagePopup", std::move(question));
}

void FileBrowsePopup::GenerateLocalSongData(const std::string& audioUrl) {
  // If the import doesn't begin, the cover stays away.
  if (!SongImport::Instance()->Begin(audioUrl)) return;
  ShowLoading(true);
}

void FileBrowsePopup::ShowLoading(bool show) {
  // A fade still running would go on changing the alpha that is set below.
  KillTweens(*loading);
  // A cover that is already up keeps its name and doesn't fade in again.
  if (show && !loading->object().IsActive()) {
    // The name comes from SongImport, so it is also right for an import begun in an earlier
    // opening.
    songText->SetPlainText(SongImport::NameOf(SongImport::Instance()->Url()));
    outline->Listen();
    loading->alpha = 0;
    FadeGroup(*loading, 1, 0.25f);
  }
  loading->object().SetActive(show);
}

// The popup may just be on its way back from behind the question.
void FileBrowsePopup::OnAdded(SongImport::Notes notes) {
  if (!loading->object().IsActive()) return;
  made_ = std::move(notes);
  // In any other state the notes stay in made_, and OnAfterShow starts the routine.
  if (ViewState == quillet::sv2::SVState::Ready || ViewState == quillet::sv2::SVState::AfterShow)
    StartRoutine(ShowTilesAndLeave());
}

Routine FileBrowsePopup::ShowTilesAndLeave() {
  // Empties made_ at once, so that OnAfterShow can't show the same notes again.
  const SongImport::Notes notes = std::exchange(made_, nullptr);
  std::vector<float> sparks;
  // Each spark is a note's place as a fraction of the song: 30 seconds into 120 gives 0.25. The
  // minimum of 1 prevents a division by zero.
  for (const auto& note : notes->data) sparks.push_back(note->timeAppear / std::max(notes->duration, 1.0f));
  outline->Open(notes->outline, std::move(sparks));
  co_await Seconds(kTilesSeen);
  OnClose();
}

// ---- To be looked at

void FileBrowsePopup::ShowSample() {
  using Type = FileBrowser::FileData::Type;
  // Stops the search without OnSearchDone, which could send the browser to the root.
  Browser().StopSearchFiles();
  ShowFiles({{"Albums", "/music/Albums", Type::FOLDER},
             {"Choir", "/music/Choir", Type::FOLDER},
             {"Evening by the lake.mp3", "/music/1"},
             {"Lullaby for Anna.ogg", "/music/2"},
             {"夜想曲.flac", "/music/3"}});
  // After ShowFiles, which sets the buttons by the browser's real place.
  backBtn->SetActive(true);
  homeBtn->SetActive(true);
  currentPathText->SetText("Music");
}

void FileBrowsePopup::ShowSampleLong() {
  FileBrowser::Files files;
  // Many rows with long names try out both the reuse of rows and the fitting of text.
  for (int i = 1; i <= 2000; ++i) {
    files.push_back(
        {std::to_string(i) + " Evening by the lake, recorded from the old radio in grandmother's kitchen.mp3",
         "/music/" + std::to_string(i)});
  }
  ShowSample();
  ShowFiles(std::move(files));
  currentPathText->SetText("Everything that we have ever sung together");
}

void FileBrowsePopup::ShowSampleEmpty() {
  ShowSample();
  ShowFiles({});
  currentPathText->SetText("Letters");
}

void FileBrowsePopup::ShowSampleListening() {
  ShowSample();
  ShowLoading(true);
  // Replaces the name that ShowLoading took from the import.
  songText->SetText("Evening by the lake");
}

void FileBrowsePopup::ShowSampleListened() {
  ShowSampleListening();
  std::vector<float> loud, sparks;
  // Loudness stays between 0.25 and 0.85, as the product of the waves lies within 1 either way.
  for (int i = 0; i < 200; ++i)
    loud.push_back(0.55f + 0.3f * std::sin(float(i) / 9) * std::cos(float(i) / 2.3f));
  // Evenly spread fractions from 0 to just under 1, the same measure as in ShowTilesAndLeave.
  for (int i = 0; i < 120; ++i) sparks.push_back(float(i) / 120);
  outline->Open(loud, sparks);
}
