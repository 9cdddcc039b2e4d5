#pragma once

#include "catalogue/assets/load_web_image.h"
#include "discovery/tab/discovery_bases.h"
#include "discovery/tab/song_discovery_scrollview.h"
#include "ui/text/move_text_box.h"

class ConfigSongPackItem;
struct ConfigArtistDiscoveryItem;
struct GenreConfigInfo;
struct GenreDataModel;

// The cards of what holds songs: albums, artists and genres. A tap opens it.

class AlbumDiscoveryItem : public BaseDiscoveryItem<std::shared_ptr<ConfigSongPackItem>> {
 public:
  Ref<LoadWebImage> webImage;
  Ref<MoveTextBox> songName, authorName;

  void SetData(std::shared_ptr<ConfigSongPackItem> album, Ref<LayoutDiscovery> layout,
               BaseDiscoveryScrollview::Model model) override;
  void OnAlbumClicked();
  void OnFixedFrame() override;

 private:
  void Tell(const std::string& event, bool withParty) const;
  CardLookedAt lookedAt_;
};

namespace Orvane {

// Two albums side by side; the last one may stand alone.
class DoubleAlbumDiscoveryItem : public Component {
 public:
  std::vector<Ref<AlbumDiscoveryItem>> albumDiscoveryItems;
};

}  // namespace Orvane

// In a row it searches for the artist, in a strip of other artists it opens the page.
class ArtistDiscoveryItem : public BaseDiscoveryItem<std::shared_ptr<ConfigArtistDiscoveryItem>> {
 public:
  Ref<LoadWebImage> webImage;
  Ref<MoveTextBox> singerName;
  std::function<void()> onChosen;

  void SetData(std::shared_ptr<ConfigArtistDiscoveryItem> artist, Ref<LayoutDiscovery> layout,
               BaseDiscoveryScrollview::Model model) override;
  void OnArtistClicked();

 private:
  void ShowPicture();
};

// A genre as the row or as the settings know it.
template <class Genre>
class GenreCard : public BaseDiscoveryItem<std::shared_ptr<const Genre>> {
 public:
  Ref<LoadWebImage> picture;
  Ref<TextOrv> genreName;

  void SetData(std::shared_ptr<const Genre> genre, Ref<LayoutDiscovery> layout,
               BaseDiscoveryScrollview::Model model) override;
  void OnGenreClicked();
  void OnCreated() override;

 private:
  void OnLanguageChanged(Message&) { ShowName(); }
  void ShowName();
};
class NorqGenreDiscoveryItem : public GenreCard<GenreDataModel> {};
class GenreDiscoveryItem : public GenreCard<GenreConfigInfo> {};
