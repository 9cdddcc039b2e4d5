#pragma once

#include "cards/song_card_ugui.h"

struct LocalSongItem;
struct LocalSongPackData;

// Stands above the songs that the player has brought along: how many there are, and the way to more.
class LocalSongPack : public ItemInSongList {
 public:
  LocalSongPack() { type = ItemSongType::LOCAL_SONG_PACK; }

  Ref<TextOrv> songNumberText;
  Ref<VisualState> expandVS;
  Ref<VisualState> emptyVS;  // without songs it is a card of its own: the next song isn't one of theirs
  Event<> OnExpandChanged;

  void Setup(LocalSongPackData& songs);
  void RefreshUI();
  void OnExpandClick();
  void OnImportBtnClicked();
  void OnWatchAdsClicked();
  // Whether the game may read the player's files. If it hasn't been asked yet, the player is, and may press
  // again.
  static bool CheckPermission();
  void ShowSample();

  void OnEnabled() override;

 private:
  void OpenFileBrowsePopup();
  void OnSongsChanged(Message&);
  void OnRewarded(Message& message);
  LocalSongPackData* data = nullptr;  // lasts as long as the run
};

// One of these songs: the usual card, with its number.
class LocalSongPackItem : public ItemInSongList {
 public:
  LocalSongPackItem() { type = ItemSongType::LOCAL_SONG; }

  Ref<Orvane::Cantrels::SongCardUGUI> card;
  Ref<TextOrv> indexText;

  void Setup(LocalSongItem& song);
  void ShowSample();
};
