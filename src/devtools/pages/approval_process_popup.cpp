/*
 * Fetches a song's files from the content service and offers them in one drop-down list for each
 * slot. OnSet stores the request and calls Ask, which empties the popup, shows the waiting sign
 * and asks for the song; the answer goes to Offer or Fail, and ShowPart then puts the lists or the
 * error in place of the sign. Offer fills allContents and the lists in step, so OnPlayClicked can
 * turn a chosen index back into a file id. The samples call Offer and Fail directly, without the
 * service.
 */
#include "devtools/pages/approval_process_popup.h"

#include "bridge/qrd_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "navigation/messages/sample_texts.h"

DESCRIBE(ApprovalProcessPopup) {
  using Popup = ApprovalProcessPopup;
  base<SVView>();
  field("_txtSongName", &Popup::_txtSongName).Required();
  field("_txtArtist", &Popup::_txtArtist).Required();
  field("_txtQrdId", &Popup::_txtQrdId).Required();
  field("_txtError", &Popup::_txtError).Required();
  field("_drdSelectMp3", &Popup::_drdSelectMp3).Required();
  field("_drdSelectLevelDesign", &Popup::_drdSelectLevelDesign).Required();
  field("_drdSelectPreview", &Popup::_drdSelectPreview).Required();
  field("_drdSelectCoverImage", &Popup::_drdSelectCoverImage).Required();
  field("_btnPlay", &Popup::_btnPlay).Required();
  field("again", &Popup::again).Required();
  field("_imgLoading", &Popup::_imgLoading).Required();
  field("lists", &Popup::lists).Required();
  field("_imgCover", &Popup::_imgCover).Required();
  method("Ask", &Popup::Ask);
  method("OnPlayClicked", &Popup::OnPlayClicked);
  method("OnClose", &Popup::OnClose);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

void ApprovalProcessPopup::OnSet(const Any& data) {
  const auto* const given = data.As<ApprovalProcessData>();
  // Data of another type leaves the popup as it was, and nothing is asked.
  if (!given) return;
  data_ = *given;
  Ask();
}

void ApprovalProcessPopup::Ask() {
  // Each call takes a new number, and an answer counts only while its number is the latest: if Ask
  // runs twice, the answer to 1 is dropped because asked_ is 2.
  const int question = ++asked_;
  for (const Ref<DropDown>& list :
       {_drdSelectMp3, _drdSelectLevelDesign, _drdSelectPreview, _drdSelectCoverImage}) {
    list->options.clear();
    list->SetSilently(0);
  }
  for (const Ref<TextOrv>& text : {_txtSongName, _txtArtist, _txtQrdId, _txtError}) text->SetText("");
  allContents.clear();
  ShowPart(*_imgLoading);
  // The texts and lists are emptied before this return, so a request without a song id shows no
  // names or files of the song before.
  if (data_.songId.empty()) return;
  if (!QRDHelper::IsSetUp()) return Fail("There is no content service.");
  if (const auto known = QRDHelper::Instance()->GetSongDataFromCache(0, data_.songId)) _imgCover->Show(known);
  // The reference is tested before asked_ is read, since the popup may be gone when the answer
  // comes.
  const auto isWanted = [self = Ref(this), question] { return self && self->asked_ == question; };
  Music::QRD::QRDSDK::Instance()->GetSong(
      data_.songId,
      [=, this](const std::string& error) {
        if (isWanted()) Fail(error);
      },
      [=, this](const Music::QRD::SingleSongResponse& song) {
        if (isWanted()) Offer(song);
      });
}

void ApprovalProcessPopup::ShowPart(SceneObject& part) {
  // Parts are told apart by address, so part has to be one of these three; any other object would
  // hide them all.
  for (SceneObject* const one : {_imgLoading.Get(), &_txtError->object(), lists.Get()})
    one->SetActive(one == &part);
  _btnPlay->SetActive(&part == lists.Get());
  again->SetActive(&part == &_txtError->object());
}

void ApprovalProcessPopup::Fail(const std::string& error) {
  Music::QRD::QRDDebug::Warning("The song's files: " + error);
  _txtError->SetPlainText(error);
  ShowPart(_txtError->object());
}

void ApprovalProcessPopup::Offer(const Music::QRD::SingleSongResponse& song) {
  std::string artists;
  for (const Music::QRD::Artist& artist : song.artists)
    artists += (artists.empty() ? "" : ", ") + artist.name;
  _txtSongName->SetPlainText(song.name);
  _txtArtist->SetPlainText(artists);
  _txtQrdId->SetPlainText(song.id);
  const std::pair<const std::string&, DropDown&> offers[] = {
      {data_.mp3SlotId, *_drdSelectMp3},
      {data_.levelDesignSlotId, *_drdSelectLevelDesign},
      {data_.previewSlotId, *_drdSelectPreview},
      {data_.coverImageSlotId, *_drdSelectCoverImage}};
  for (const Music::QRD::Content& file :
       song.contents ? *song.contents : std::vector<Music::QRD::Content>()) {
    allContents[file.slot_id].push_back(file);
    for (const auto& [slot, list] : offers) {
      // A list whose slot id is empty stays empty; without this test it would take files whose own
      // slot id is empty too.
      if (slot.empty() || slot != file.slot_id) continue;
      // Pushed in the same order as into allContents for this slot, so index n in the list is file
      // n of the slot.
      list.options.push_back(file.name);
      list.SetSilently(0);
      break;
    }
  }
  ShowPart(*lists);
}

std::string ApprovalProcessPopup::GetContentId(const std::string& slotId, int index) const {
  const auto files = allContents.find(slotId);
  // With ShowSample's files, slot "sound" and index 1 give id "2", while index 2 or an unknown
  // slot gives "".
  const bool isThere = files != allContents.end() && index >= 0 && size_t(index) < files->second.size();
  return isThere ? files->second[size_t(index)].id : "";
}
std::string ApprovalProcessPopup::Chosen(const std::string& slotId, const DropDown& list) const {
  // A list without options may still have the value 0, so its options are looked at first.
  return list.options.empty() ? "" : GetContentId(slotId, list.Value());
}

void ApprovalProcessPopup::OnPlayClicked() {
  // The callback and both ids are copied out before OnClose, so nothing is read from the popup
  // after it. An id is "" where nothing could be chosen.
  const auto play = data_.onBtnPlayClicked;
  const std::string sound = Chosen(data_.mp3SlotId, *_drdSelectMp3);
  const std::string notes = Chosen(data_.levelDesignSlotId, *_drdSelectLevelDesign);
  OnClose();
  if (play) play(sound, notes);
}

// ---- Samples

void ApprovalProcessPopup::ShowSample() {
  data_ = {.mp3SlotId = "sound", .levelDesignSlotId = "notes"};
  Offer({.artists = {{.name = "Ludwig van Beethoven"}},
         .contents =
             std::vector<Music::QRD::Content>{{.id = "1", .name = "Recorded in June", .slot_id = "sound"},
                                              {.id = "2", .name = "Recorded in May", .slot_id = "sound"},
                                              {.id = "3", .name = "First level", .slot_id = "notes"}},
         .id = "5f1c09aa73",
         .name = "Für Elise"});
}
void ApprovalProcessPopup::ShowSampleEmpty() {
  data_ = {};
  // With data_ empty Ask stops before it reaches the service, and its new number outdates answers
  // still under way, so none of them replaces the error shown next.
  Ask();
  Fail("There is no way to the content service. Is this device online?");
}
void ApprovalProcessPopup::ShowSampleLong() {
  data_ = {.mp3SlotId = "sound", .levelDesignSlotId = "notes"};
  const std::string name = SampleTexts::kLongTitle;
  Offer({.artists = {{.name = name}, {.name = "Wolfgang Amadeus Mozart"}},
         .contents = std::vector<Music::QRD::Content>{{.id = "1", .name = name, .slot_id = "sound"},
                                                      {.id = "3", .name = name, .slot_id = "notes"}},
         .id = "5f1c09aa-73b2-4f0e-9d2c-3a51b7e0c9d4",
         .name = name});
}
