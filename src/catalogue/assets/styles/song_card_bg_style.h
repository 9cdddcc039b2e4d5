#pragma once

#include "catalogue/assets/styles/corner_gradient.h"
#include "catalogue/songs/config_song_data_item.h"

// Which cards wear a style: those of a song, of an album, of a kind of songs. What isn't set fits all.
struct BackgroundSongItem {
  std::string name, bgStyleId;
  int songId = -1;
  int packId = 0;
  SongTypes songType = SongTypes::NONE;
  bool Fits(const ConfigSongDataItem& song) const;
  // One for the song itself counts more than its album's, and that more than one for its kind.
  int Closeness() const { return 4 * (songId >= 0) + 2 * (packId != 0) + (songType != SongTypes::NONE); }
};

// How a song card may be dressed, by the name that a song's row gives.
class SongCard_BGStyle {
 public:
  struct BGStyleInfo {
    std::string id;
    std::string url;                    // a picture in a bundle; without one it is the corners
    Ref<Sprite> sprite;                 // that of the address, once it is known
    std::array<Colour, 4> connerColor;  // upper left, upper right, lower right, lower left
  };
  std::vector<BGStyleInfo> listStyle;
  std::vector<BackgroundSongItem> themesPopular;  // for songs whose row gives none; the closest that fits

  static SongCard_BGStyle* Api();  // none where the table is missing
  static std::string StyleOf(const ConfigSongDataItem& song);
  // An id with "http" in it is a picture's address. What comes late is shown if `isWanted` still holds.
  void ApplyStyle(CornerGradient* gradient, Image* image, const std::string& id,
                  std::function<bool()> isWanted);
};

// Dresses the card on which it stands. Without an id, or with an unknown one, the card looks as it was made.
class BGStyleLoader : public Component {
 public:
  static constexpr float sizeYCorner = 27;  // layout units
  Ref<CornerGradient> uiGradient;
  Ref<Image> img, imgCorner;
  std::vector<Ref<Label>> secondTexts;  // lighter on a dressed card, so that they can be read on all

  const std::string& id() const { return id_; }
  void SetId(std::string_view id);
  const std::string& idCorner() const { return cornerId_; }
  void SetIdCorner(std::string_view link);  // the address of the badge in its corner

  void OnDisabled() override;

 private:
  void Refresh();
  void RefreshCornerImg();

  std::string id_, cornerId_;
  bool isDressed_ = false;
  Ref<Sprite> own_;  // the card's picture while it is dressed
  Colour ownColour_, ownTextColour_;
};
