#pragma once

#include "content/records.h"
#include "engine/ui/controls.h"
#include "game.h"

namespace Orvane::Cantrels {
class SongCardUGUI;
}

// On a song's card: chooses one of several files that the content service has for the song.
class SongCardFileSelection : public Component {
 public:
  enum class FileType : int32_t { AUDIO = 0, LEVEL_DESIGN = 1, OTHERS = 2 };

  FileType fileType = FileType::AUDIO;
  Ref<Orvane::Cantrels::SongCardUGUI> songCard;
  Ref<engine::Button> btnSelect;  // asks what there is
  Ref<DropDown> dropdown;

  std::string GetContentId(int index) const;  // "" for none
  std::string ChosenId() const { return GetContentId(dropdown->Value()); }
  void Select();
  void Offer(const std::vector<Music::QRD::Content>& files);  // those of its kind

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnabled() override;

 private:
  std::string _slotId;
  std::vector<Music::QRD::Content> _contents;
};
