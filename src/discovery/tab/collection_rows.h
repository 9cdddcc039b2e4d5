/*
 * Declares three rows that share the life cycle of BaseDiscoveryScrollview but differ in what they
 * list. Each keeps its entries in datas, refilled by Refresh and read by index when the list asks
 * for a view. The ShowGrid methods are public because navigation opens the grids without a click
 * on the see-all button.
 */
#pragma once

#include "discovery/tab/collection_items.h"

// Rows of albums, artists and genres: what the player has begun comes first, what is done last.

class AlbumDiscoveryScrollview : public BaseDiscoveryScrollview {
 public:
  using Albums = std::vector<std::shared_ptr<ConfigSongPackItem>>;

  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;
  bool UpdateContent(const Any& party) override;
  void OnSeeAllClicked() override;
  // With skipAnim the request goes to the layout's ShowGrid unchanged; a click passes false.
  void ShowGridAlbum(bool skipAnim);
  static std::shared_ptr<ConfigSongPackItem> FindAlbum(std::string_view id);  // or none
  const Albums& albums() const { return datas; }

 private:
  SceneObject* OnGetItemByIndex(int index);
  // Refresh replaces this and calls Show right after, which keeps indexes and entries in step.
  Albums datas;
};

class ArtistDiscoveryScrollview : public BaseDiscoveryScrollview {
 public:
  using Artists = std::vector<std::shared_ptr<ConfigArtistDiscoveryItem>>;

  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;
  void OnSeeAllClicked() override;
  void ShowGridArtist(bool skipAnim);

 private:
  SceneObject* OnGetItemByIndex(int index);
  Artists datas;
};

class GenreDiscoveryScrollview : public BaseDiscoveryScrollview {
 public:
  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;
  void OnSeeAllClicked() override;
  void ShowGridGenre(bool skipAnim);

 private:
  SceneObject* OnGetItemByIndex(int index);
  std::vector<std::shared_ptr<const GenreDataModel>> datas;
};
