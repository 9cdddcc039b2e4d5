#pragma once

#include <memory>
#include <optional>

#include "catalogue/assets/load_web_image.h"

class ConfigSongDataItem;

// The picture of a song, also from the content service. Lists may give it one song after another: those that
// are flung past ask for no picture. Without a default sprite it appears softly, over what lies below.
class SongCover : public LoadWebImage {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;
  SongCover() { keepsShape = true; }

  bool isSquare = false;   // shows the song's square cover, if it has one
  Ref<SceneObject> below;  // what stands there until it has come

  void Show(Song song);
  bool IsComing() const { return askAt_ || IsLoading(); }

  void OnCreated() override;
  void OnFrame() override;

 private:
  const std::string& Link() const;
  void Ask();
  void Appear(bool isThere);
  void ShowBelow(bool isShown);

  Song song_;
  std::optional<double> askAt_;  // when a song that stays in view gets its cover
  bool isLate_ = false;          // the player has seen that it wasn't there
};
