#pragma once

#include <map>

#include "cards/approval_process_data.h"
#include "cards/song_cover.h"
#include "content/records.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// Asks which of a song's files are to be played, before they are approved.
class ApprovalProcessPopup : public SVView {
 public:
  Ref<TextOrv> _txtSongName, _txtArtist, _txtQrdId, _txtError;
  Ref<DropDown> _drdSelectMp3, _drdSelectLevelDesign, _drdSelectPreview, _drdSelectCoverImage;
  Ref<SceneObject> _btnPlay, again, _imgLoading, lists;
  Ref<SongCover> _imgCover;

  void OnSet(const Any& data) override;
  void Ask();
  void OnPlayClicked();
  std::string GetContentId(const std::string& slotId, int index) const;  // "" for none

  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  void ShowPart(SceneObject& part);  // in place of the others: the waiting sign, an error, the lists
  void Offer(const Music::QRD::SingleSongResponse& song);
  void Fail(const std::string& error);
  std::string Chosen(const std::string& slotId, const DropDown& list) const;

  ApprovalProcessData data_;
  std::map<std::string, std::vector<Music::QRD::Content>> allContents;  // by slot
  // Counts the questions: an old answer is nobody's.
  int asked_ = 0;
};
