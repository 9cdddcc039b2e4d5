#pragma once

#include <functional>

#include "base/bus/message_bus.h"
#include "cards/card_questions.h"
#include "cards/song_cover.h"
#include "cards/song_offer.h"
#include "cards/song_tag_script.h"
#include "cards/what_opens.h"
#include "catalogue/assets/styles/song_card_bg_style.h"
#include "catalogue/files/pre_download_song_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/recycling_list.h"
#include "session/play_request.h"
#include "ui/lists/item_in_song_list.h"
#include "ui/text/move_text_box.h"
#include "ui/visual_state/visual_state.h"

class ConfigSongDataItem;
struct SOTDFeature;

namespace Orvane::Cantrels {

// A song as every list shows it: what it is, how well the player knows it, whether it is open. A tap on it
// plays its preview, its button plays the song. Lists use a card for one song after another; give it the song
// first, then where it stands:
//
//   card.SetModel(song);
//   card.SetTxtIndex(index + 1), card.tempPos = index + 1, card.from = "search";
class SongCardUGUI : public ItemInSongList {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  const SongRow& Model() const { return model; }
  void SetModel(SongRow song);
  int TxtIndex() const { return txtIndex; }
  void SetTxtIndex(int index);
  int tempPos = 0;                                  // in its list, from 1: where a play comes from
  std::string from;                                 // the list: "playlist", "result"
  std::function<void(const SongRow&)> callBefore;   // runs before some plays
  Event<SongCardUGUI*, SongRow> OnSongPlayClicked;  // a play starts here
  std::function<void(const std::string& contentId, bool)> OnRemoveFromPlaylistToggle;
  // Where a play and a purchase go that begin here. A list may have rules of its own for them.
  std::function<void(PlayRequest)> OnSongSelected = StartPlay;
  std::function<void()> OnTryToBuySong = [this] { SongPriceCtrl->Buy(from); };

  // The picture that stands for the song's instruments.
  std::string getCategoryImgName2(const ConfigSongDataItem& song) const;

  virtual void RefreshItemView();        // all that the song says
  virtual void CheckCommonSongStatus();  // all that the player has to do with it
  void HighlightCard(bool isHighlighted);
  void HideAllPlayBtn();
  // For screens that show the card alone: without a way to play it.
  void SetActiveSongCardControls(bool isActive, bool exceptPlayBtn);
  // In place of its button the card gets a box to tick, for songs that leave a playlist.
  void SetRemovePlaylistMode(bool isOn);
  void RefreshButtonRemoveStatus(bool isOn) { buttonRemove->SetSilently(isOn); }

  // ---- What its parts call

  virtual void OnSongCardClick();
  virtual void OnSongPlay();
  void OnBtnUnlockAds() { PlayOnce(); }
  void OnBtnPlayOpenSong() { PlayOnce(); }
  void OnBtnUnlockLevel();
  void OnBtnUnlockPackage() { OnSongPlay(); }
  void OnBtnUnlockAmazon() { OnSongPlay(); }
  void OnBtnBuy() { OnTryToBuySong(); }
  void OnBtnUnlockSongShard() { OnSongPlay(); }
  void OnBtnLockSongShard() { ShowWhatOpens(*model); }
  void OnBtnLockPackage() { ShowWhatOpens(*model); }
  virtual void OnBtnPreviewPlay();
  virtual void OnBtnPreviewPause();
  void OnBtnToggleFavorite(bool isOn);
  void OnBtnShowRanking();
  void OnBtnPredownload();
  void ButtonAddPlaylist_OnClick();
  void ToggleRemoveFromPlaylist_OnValueChanged(bool isOn);
  void OpenSOTDInfo();

  // ---- Hints

  void ShowTut();  // to the way into a playlist, by the first card that is asked
  void TriggerPlayTutorial() { AskedByCards().pointAtPlay(object(), *groupButtons); }
  void PredownLoadAndCacheSongData();  // fetches its files ahead, if there is a network

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

  // Each way to unlock a song has a control: its first state is locked, its second one open.
  Ref<VisualState> LevelUnlockCtrl, VideoUnlockCtrl, OpenSongCtrl, PackUnlockCtrl, AmazonPrimeCtrl,
      SongPackRewardCtrl, SongShardUnlockCtrl;
  Ref<SongPriceTag> SongPriceCtrl;  // of a song that is sold; stands in for its locked control
  Ref<TextOrv> txtLevelUnlock;
  Ref<VisualState> CardVS;  // at rest and highlighted
  Ref<VisualState> PlayVS;  // the same of its round button; none where something else is the one to press
  Ref<MoveTextBox> lbSongTitle, lbAuthor;
  Ref<TextOrv> lbIndex, lbSongRanking;
  Ref<CanvasGroup> song;  // what fades while it is locked
  Ref<SongCover> cover;
  Ref<SceneObject> stars, crowns;
  std::vector<Ref<SceneObject>> imgStars, imgCrowns;  // those that are lit
  bool dontShowInAtiveStar = false;                   // a song that was never played has no row of stars
  Ref<SongTagScript> songTag;
  Ref<BGStyleLoader> styleLoader;
  Ref<VisualState> PreviewCtrl, PredownloadCtrl, SongRankingCtrl;
  Ref<SceneObject> PreDownloadDoneImage;
  Ref<Toggle> toggleFavorite, buttonRemove;
  bool hasHeart = false;  // in place of the way into a playlist, while it is open
  Ref<SceneObject> buttonAddPlaylist, buttonRemoveRect, groupButtons, xmasSnow;
  // Of today's song: 0 it isn't, 1 it is, with the time that is left, 2 the same without a name of its own.
  Ref<VisualState> sotdState;
  Ref<SceneObject> sotdInfo;
  Ref<TextOrv> textSOTD, textSOTDAlbum, sotdTimer;
  Ref<Image> bgSOTD, bgRefresh, bgSOTDAlbum;
  std::vector<Ref<Image>> iconsSOTD;
  Ref<LoadWebImage> logoSOTDAlbum;

 protected:
  void CheckUIStatus();  // its names and cover
  void CheckPreviewStatus();

 private:
  void PlayOnce();
  void OnSongPlayHelper(PlayRight right);
  void AskForFiles();
  void ChooseFiles() const;
  void ShowGroup(VisualState& group, bool isOpen);
  void FitNames();
  void ShowAuthor();
  void ShowLevel();
  void ShowSongPrice();
  void ShowSongOfTheDay();
  void DressAsEvent(const SOTDFeature& event);
  void SetNumStarCrown(int crown, int star, int score);
  void HidePredownload();
  void LoadCoverIMG() {
    if (cover) cover->Show(model);
  }
  void ShowTime();
  Routine PointAtAdding();
  void Highlight(bool isHighlighted, bool atOnce);
  void ShowLight(bool atOnce);
  static bool PlayerLightsCards();  // a tap may

  void OnRefresh(Message&);
  void OnPreview(Message&);
  void OnUnlockSongWithVideo(Message& message);
  void OnDonePredownload(Message& message);

  SongRow model;
  int txtIndex = 0;
  float ownNameWidth_ = 0;      // beside an open song's button
  bool hasLittleRoom_ = false;  // for the names
  bool isLock = false;
  bool _interactable = true;  // until a play has started
  bool SongCardClicked = false;
  bool isSOTDInfoOpen = false;
  bool gmApprovalProcess = false;
  bool isStale_ = false;  // it was hidden since the player's things were last looked at
  int64_t shownSeconds_ = -1;
};

// The card of a song in a list with the patterns "ItemSong4" and, for today's song, "ItemSongSOTD4".
SceneObject& ShowSongCard(RecyclingList& list, const SongCardUGUI::SongRow& song, int index,
                          const std::string& from);
// So many stand in the middle of their list, if there is room for all.
void CentreSongCards(RecyclingList& list, size_t count);
// For the lists in which songs are tapped: whether it can be played now. The player is told when it can't.
bool IsSongAtHand(const ConfigSongDataItem& song);

}  // namespace Orvane::Cantrels
