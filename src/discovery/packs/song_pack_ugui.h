#pragma once

#include "cards/price_tag.h"
#include "cards/song_card_ugui.h"
#include "catalogue/assets/load_web_image.h"
#include "catalogue/songs/config_song_pack.h"

using SongRow = std::shared_ptr<ConfigSongDataItem>;

// An album in a song list. It unfolds to its songs, can be tried, and is sold.
class SongPackUGUI : public ItemInSongList {
 public:
  using Pack = std::shared_ptr<ConfigSongPackItem>;
  // In the units of the older lists, in which sizes of list items are told.
  static constexpr float kClosed = 325, kSongHeight = 260, kSheetEnd = 30;
  static constexpr float kUnit = 154.0f / kSongHeight;  // of them, as the game is drawn

  SongPackUGUI() { type = ItemSongType::SONGPACK, _size = kClosed; }

  Ref<MoveTextBox> lblTitle;
  Ref<TextOrv> lblDecription, lblCountSong;
  Ref<PriceTag> lblPriceDiamond;
  Ref<LoadWebImage> iConPack;
  Ref<BGStyleLoader> btnStyleLoader;  // a card of its own for some albums
  Ref<SceneObject> favoriteIcon, grouplock, btnTrial, btnTrialWithVideo;
  Ref<SceneObject> objBtnUnlock;      // in place of the price, for who has the event tickets
  Ref<SceneObject> araw;              // the way to its songs; switched off where they stand elsewhere
  Ref<SceneObject> bgChilds, childs;  // the sheet, and what comes down with it: the songs
  Ref<SceneObject> snow1, snow2;      // in winter
  bool isInOlderList = false;         // which tries albums without a video, and counts less
  Event<bool, Pack> expend;           // it opens or closes
  Event<> OnSetup;

  void SetUp(Pack pack);
  void UpdateTheme() override;
  bool CheckLock();
  void SetDefaultState(bool isOpen);  // at once
  const Pack& DataPack() const { return dataPack; }
  float MaxSize() const { return maxSize; }
  const std::vector<Ref<Orvane::Cantrels::SongCardUGUI>>& songs() const { return listSOngItem; }

  // ---- What its parts call

  void ExpendClick();
  void buyPack();
  void OnFullET(Message&);  // there are tickets enough for a popular album
  void UnLockClick();
  SongRow SongToTry() const;  // or none
  void PlayTrial();
  void OnTrialWithAds_Click();

  void OnEnabled() override;
  void ShowSample();
  void ShowSampleLong();
  void ShowSampleHeld();
  void ShowSampleOpen();
  void ShowSampleNew();

 private:
  Routine GenItemSong(bool atOnce);
  void ClearSongItem();
  void Unfold(float share);
  void TellOfTrial() const;
  void PlayInTrial(const SongRow& song);
  void OnNews(Message&);
  void OnTrialSong(Message& message);
  void ShowAlbumOf(const char* name, const char* by, const char* price, const char* cover, bool isOpen);

  Pack dataPack;
  std::vector<Ref<Orvane::Cantrels::SongCardUGUI>> listSOngItem;
  float maxSize = kClosed;
  bool waitAnim = false, isFilling_ = false;
  bool ShouldProcessSongItemClick = true;  // until it has started a song
};
