#pragma once

#include "cards/song_cover.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"
#include "rewards/gift_chest.h"
#include "rewards/reward_tables.h"
#include "ui/text/localized.h"

enum class REWARD_FOR : int32_t { WORD_HUNT = 0, MISSION = 1, INTERSTITIAL_ADS_REWARD_SONG4 = 2 };

struct RewardSongPopupData {
  REWARD_FOR reward_for = REWARD_FOR::WORD_HUNT;
  std::string from;
};

struct SongRewardManager {
  static SongGift FindRewardSong(size_t limit) { return SongGift::Next(limit); }
};

// In place of songs that can't be won: so many diamonds, or nothing for 0.
void ShowDiamondsForSongs(SceneObject& place, int diamonds);
// What a popup is called that has songs, or those diamonds.
void NameGift(SceneObject& popup, bool hasSongs, const char* nameWithSongs);

// Makes a popup's list as high as its rows; what has no room on the screen scrolls. Without rows there is
// none.
void FitToRows(RecyclingList& list, size_t count);

// The songs of a word hunt, out of a chest. All are the player's already, and are shown again until they were
// collected.
class RewardSongPopup : public SVView {
  DESCRIBED;

 public:
  // Gives the songs, for the popup to show. They are still to be saved.
  static void Win();

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnClose() override;
  void OnAfterHide() override { TakeNote(); }
  void OnClaimButtonClick() { OnClose(); }
  void ShowSample();
  void ShowSampleEmpty();

 private:
  Routine Open();
  void ShowSongs();
  static void TakeNote();  // they are collected

  Ref<GiftChest> rewardBox;
  Ref<SceneObject> songsPage, none;
  Ref<RecyclingList> list;
  SongGift gift_;
};

// One of several songs, for the player to choose.
class RewardSongPopup2 : public SVView {
  DESCRIBED;

 public:
  // Opens it while adverts have earned a song that isn't chosen yet; answers whether.
  static bool CheckShowRewardSongPopup();

  Event<const SongRow&> onRewardSongItemClicked;

  void OnSet(const Any& data) override;
  void OnEnableFS() override;
  void OnAfterShow() override;
  void OnAfterHide() override;
  void onRewardSongItemChosen(const SongRow& song);
  void ButtonConfirm_OnClick();
  void ButtonPlay_OnClick();
  void ButtonLater_OnClick() { OnClose(); }
  void ShowSample();
  void ShowSampleEmpty();
  void ShowSampleLong();

 private:
  void OfferSongs();
  void ShowChoice();
  void OnSongsCame(Message&);
  SceneObject* MakeItem(int index);
  void CountClaim();

  Ref<RecyclingList> list;
  Ref<SceneObject> songsPage, unlockedPage, confirm, none;
  Ref<NewUILocalize> confirmCaption;
  Ref<TextOrv> wonTitle, wonArtist;
  Ref<SongCover> wonCover;

  RewardSongPopupData payload_;
  std::vector<SongRow> songs_;  // without any there are diamonds
  SongRow chosenSong;
  bool preventSendMessage = false;
};
