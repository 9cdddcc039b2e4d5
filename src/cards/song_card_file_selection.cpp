/*
 * Lets somebody pick one file of a given kind for the song on a card. Select asks the content
 * service by the song's qrdID, and the answer comes later to Offer, which fills the dropdown with
 * the files of the wanted slot. _contents and the dropdown's options are cleared and filled
 * together, so that an option's index finds its file in GetContentId.
 */
#include "cards/song_card_file_selection.h"

#include "base/logging/log_v2.h"
#include "bridge/qrd_helper.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"

DESCRIBE_ENUM(SongCardFileSelection::FileType) {
  value("AUDIO", SongCardFileSelection::FileType::AUDIO);
  value("LEVEL_DESIGN", SongCardFileSelection::FileType::LEVEL_DESIGN);
  value("OTHERS", SongCardFileSelection::FileType::OTHERS);
}
DESCRIBE(SongCardFileSelection) {
  field("fileType", &SongCardFileSelection::fileType);
  field("songCard", &SongCardFileSelection::songCard);
  field("btnSelect", &SongCardFileSelection::btnSelect).Required();
  field("dropdown", &SongCardFileSelection::dropdown).Required();
  method("Select", &SongCardFileSelection::Select);
}

void SongCardFileSelection::OnCreated() {
  // OTHERS has no slot, and Offer takes no file while _slotId is empty.
  _slotId = fileType == FileType::AUDIO          ? QRDHelper::BGM_SlotID_Test
            : fileType == FileType::LEVEL_DESIGN ? QRDHelper::LEVELDATA_SlotID_Test
                                                 : "";
}

void SongCardFileSelection::OnFirstFrame() {
  constexpr float kGap = 20;
  // Two choosers fit side by side: a parent 400 wide gives each 180.
  RectOf(object()).SetWidth(RectOf(*object().parent()).Width() / 2 - kGap);
}

void SongCardFileSelection::OnEnabled() {
  btnSelect->object().SetActive(true);
  // Files of an earlier song must not be chosen for the next one, so the list starts empty and the
  // button returns.
  _contents.clear();
  dropdown->options.clear();
  dropdown->SetSilently(0);
}

std::string SongCardFileSelection::GetContentId(int index) const {
  return index >= 0 && size_t(index) < _contents.size() ? _contents[size_t(index)].id : "";
}

void SongCardFileSelection::Select() {
  const auto song = songCard ? songCard->Model() : nullptr;
  if (!song || song->qrdID.empty() || !QRDHelper::IsSetUp()) return;
  Music::QRD::QRDSDK::Instance()->GetSong(
      song->qrdID, [](const std::string& error) { LogV2::LogError("The song's files: " + error); },
      [self = Ref(this)](const Music::QRD::SingleSongResponse& answer) {
        if (self) self->Offer(answer.contents.value_or(std::vector<Music::QRD::Content>()));
      });
}

void SongCardFileSelection::Offer(const std::vector<Music::QRD::Content>& files) {
  _contents.clear();
  dropdown->options.clear();
  for (const Music::QRD::Content& file : files) {
    if (_slotId.empty() || file.slot_id != _slotId) continue;
    _contents.push_back(file);
    dropdown->options.push_back(file.name);
  }
  dropdown->SetSilently(0);
  btnSelect->object().SetActive(false);
  // When no file fits, the list stays shut and ChosenId gives "".
  if (!_contents.empty()) dropdown->Open();
}
