/*
 * Runs two popups that give songs, with diamonds standing in when songs run short. The first opens
 * a chest: its gift is given and noted in the player's data before anything is seen, then shown
 * from those notes, which are cleared on closing. The second offers songs to choose from; a tap on
 * a row travels through the popup's event, changes the choice and its preview, and the confirm
 * button then gives the song and turns to the page for playing it. Both popups fill recycled lists
 * through callbacks, and share the helpers for title, diamonds and list height.
 */
#include "rewards/reward_songs.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "cards/card_looked_at.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "catalogue/songs/song_suggestions.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/json.h"
#include "engine/time/tween.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "session/song_location.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"
#include "ui/text/fill_text.h"

using Orvane::Cantrels::SongCardUGUI;
using Orvane::Utils::AnalyticsHelper;

// A song to choose: a touch plays a little of it.
class RewardSongItem : public Component {
 public:
  Ref<SongCover> cover;
  Ref<TextOrv> title, artist;
  Ref<SceneObject> frame, heard;  // while it is chosen, and while it plays

  void Init(const SongRow& song, RewardSongPopup2& popup, int place) {
    // Rows are reused and also drawn again for the same song; the watch for an impression starts
    // over just when the song changes.
    if (model_ != song) lookedAt_.Begin();
    model_ = song;
    tempPos_ = place;
    popup_ = popup;
    cover->Show(song);
    title->SetPlainText(song->songName);
    artist->SetPlainText(ArtistLine(song->singerName));
    ShowHeard();
  }
  void Select(bool isSelected) { frame->SetActive(isSelected); }
  void OnClick() {
    if (popup_) popup_->onRewardSongItemClicked(model_);
  }
  void OnEnabled() override {
    using enum MessageBusType;
    // Any preview news may concern this row or the one that played before, so each row asks afresh
    // whether its own song is playing.
    for (const MessageBusType news : {OnPlayPreview, OnStopPreview, OnProgressPreview, FailToLoadPreview})
      MessageBus::Hear(news, this, &RewardSongItem::OnPreview);
  }
  void OnFixedFrame() override {
    // Step is fed the row's rectangle on each fixed frame and decides when the song has been
    // looked at; until then nothing is logged.
    if (model_ && lookedAt_.Step(RectOf(object())))
      AnalyticsHelper::Instance().LogSongImpression(
          tempPos_, model_, songLocation().GetDetailSongLoc(tempPos_, "is_reward_screen"), "normal");
  }

 private:
  void OnPreview(Message&) { ShowHeard(); }
  void ShowHeard() {
    heard->SetActive(model_ && PlaySongPreviewManager::Instance()->IsSongPlaying(model_->id, model_->qrdID));
  }

  CardLookedAt lookedAt_;
  int tempPos_ = 0;  // from 1
  SongRow model_;
  Ref<RewardSongPopup2> popup_;
};

DESCRIBE(RewardSongItem) {
  field("cover", &RewardSongItem::cover).Required();
  field("title", &RewardSongItem::title).Required();
  field("artist", &RewardSongItem::artist).Required();
  field("frame", &RewardSongItem::frame).Required();
  field("heard", &RewardSongItem::heard).Required();
  method("OnClick", &RewardSongItem::OnClick);
}
DESCRIBE(RewardSongPopup) {
  using Popup = RewardSongPopup;
  base<SVView>();
  field("rewardBox", &Popup::rewardBox).Required();
  field("songsPage", &Popup::songsPage).Required();
  field("none", &Popup::none).Required();
  field("list", &Popup::list).Required();
  method("OnClaimButtonClick", &Popup::OnClaimButtonClick);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}
DESCRIBE(RewardSongPopup2) {
  using Popup = RewardSongPopup2;
  base<SVView>();
  field("list", &Popup::list).Required();
  field("songsPage", &Popup::songsPage).Required();
  field("unlockedPage", &Popup::unlockedPage).Required();
  field("confirm", &Popup::confirm).Required();
  field("confirmCaption", &Popup::confirmCaption).Required();
  field("none", &Popup::none).Required();
  field("wonTitle", &Popup::wonTitle).Required();
  field("wonArtist", &Popup::wonArtist).Required();
  field("wonCover", &Popup::wonCover).Required();
  method("ButtonConfirm_OnClick", &Popup::ButtonConfirm_OnClick);
  method("ButtonPlay_OnClick", &Popup::ButtonPlay_OnClick);
  method("ButtonLater_OnClick", &Popup::ButtonLater_OnClick);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

namespace {

// For samples.
void LoadSongs(Component& popup, std::function<void()> then) {
  Orvane::SongManager::SongManager::LoadMainSongList(std::move(then), &popup);
}

Json AdvertSongTest() {
  return Json::Parse(AbtestController::Instance()->GetDataOptionAb(ABName::AB_INTERSTITIAL_ADS_REWARD_SONG4))
      .value;
}

}  // namespace

void ShowDiamondsForSongs(SceneObject& place, int diamonds) {
  place.SetActive(diamonds > 0);
  place.Find("Title")->Get<TextOrv>()->SetText(FillCount("889", diamonds));
}

void NameGift(SceneObject& popup, bool hasSongs, const char* nameWithSongs) {
  NewUILocalize& title = *popup.Find("Box/Title")->Get<NewUILocalize>();
  // The new key has no effect on the text until OnLocalize is called.
  title.key = hasSongs ? nameWithSongs : "GiftForYou";
  title.OnLocalize();
}

void FitToRows(RecyclingList& list, size_t count) {
  list.object().SetActive(count > 0);
  // There is one gap fewer than there are rows: 3 rows of 100 with gaps of 10 need 3 × 110 - 10 =
  // 320. For no rows the sum would be negative, but the list is switched off then.
  list.object().GetOrAdd<LayoutElement>().preferredHeight =
      float(count) * (list.estimatedSize + list.spacing) - list.spacing;
}

// ---- Songs out of a chest

void RewardSongPopup::Win() {
  constexpr int kUsually = 2;
  const bool hasPacks =
      Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongPackReward.IsEnabled();
  // With song packs disabled, or an amount of 0 or less, the chest holds the usual number.
  const int amount = hasPacks ? PlayerDataService::Instance()->GetAmountSongPackReward() : 0;
  const SongGift gift = SongGift::Next(size_t(amount > 0 ? amount : kUsually));
  SyncLocalData& notes = Profile().SyncLocalData();
  // OnSet rebuilds the gift from these notes. A popup opened again before it was closed properly
  // thus shows the same songs and gives nothing twice.
  for (const SongRow& song : gift.songs) notes.wordHuntSongs.push_back(song->GetCorrectSongId());
  notes.wordHuntDiamonds += gift.diamonds;
  gift.Give(UNLOCK_METHOD::WORD_HUNT);
}

void RewardSongPopup::OnSet(const Any&) {
  const SyncLocalData& notes = Profile().SyncLocalData();
  if (notes.wordHuntSongs.empty() && notes.wordHuntDiamonds == 0) {  // won in an older version
    Win();
    PlayerDataService::Instance()->ForceSave(true);
  }
  // Assigning a whole new gift also empties its songs, so opening again does not add to an earlier
  // list. An id that findSong no longer knows is left out below.
  gift_ = {.diamonds = notes.wordHuntDiamonds};
  for (const std::string& id : notes.wordHuntSongs) {
    if (const SongRow song = AskedByProfile().findSong(id)) gift_.songs.push_back(song);
  }
  songsPage->SetActive(false);
  rewardBox->object().SetActive(true);
  rewardBox->Close(1);
}

void RewardSongPopup::OnAfterShow() {
  SVView::OnAfterShow();
  // The chest is still closed here; its opening waits until the popup has been shown.
  StartRoutine(Open());
}

// At once: as soon as it is gone, home looks for what is still to be given.
void RewardSongPopup::OnClose() {
  TakeNote();
  SVView::OnClose();
}

void RewardSongPopup::TakeNote() {
  SyncLocalData& notes = Profile().SyncLocalData();
  // Without anything noted there is nothing to clear, and the forced save is spared.
  if (!notes.wordHuntReward && notes.wordHuntSongs.empty() && notes.wordHuntDiamonds == 0) return;
  notes.wordHuntReward = false;
  notes.wordHuntSongs.clear();
  notes.wordHuntDiamonds = 0;
  PlayerDataService::Instance()->ForceSave(true);
}

Routine RewardSongPopup::Open() {
  constexpr double kWaits = 0.85, kStandsOpen = 1;
  constexpr float kGrows = 0.25f;
  // The chest waits 0.85 seconds, opens with its sound, and stands open for another second before
  // the songs replace it.
  co_await Seconds(kWaits);
  const std::function<void()> sound = [] { AudioEffectManager::Instance()->PlayOpenChestEffect(); };
  co_await rewardBox->Open(1, sound);
  co_await Seconds(kStandsOpen);
  rewardBox->object().SetActive(false);
  ShowSongs();
  // The page is filled first and then shrunk to nothing, so that it can grow to full size within a
  // quarter of a second.
  songsPage->SetLocalScale({});
  TweenScale(*songsPage, 1, kGrows);
}

void RewardSongPopup::ShowSongs() {
  songsPage->SetActive(true);
  NameGift(object(), !gift_.songs.empty(), "SongsForYou");
  ShowDiamondsForSongs(*none, gift_.diamonds);
  FitToRows(*list, gift_.songs.size());
  // The list asks for rows by an index from 0, while the number shown and the position kept in the
  // card start at 1.
  list->Show(int(gift_.songs.size()), [this](int index) {
    SceneObject& row = list->Take("ItemSong3");
    SongCardUGUI& card = *row.Get<SongCardUGUI>();
    card.SetModel(gift_.songs[size_t(index)]);
    card.SetTxtIndex(index + 1);
    card.tempPos = index + 1;
    card.from = "word_hunt";
    return &row;
  });
}

void RewardSongPopup::ShowSample() {
  LoadSongs(*this, [this] {
    // The gift is shown without Give, so a sample adds nothing to the player's songs or diamonds.
    gift_ = SongGift::Next(2);
    rewardBox->object().SetActive(false);
    ShowSongs();
  });
}
void RewardSongPopup::ShowSampleEmpty() {
  LoadSongs(*this, [this] {
    gift_ = {.diamonds = 2 * SongGift::kInsteadOfSong};
    ShowSongs();
  });
}

// ---- One to choose

bool RewardSongPopup2::CheckShowRewardSongPopup() {
  // The answer tells the caller whether a popup is on its way. The debt is not lowered here but in
  // CountClaim, so a popup left without confirming is still owed.
  if (Profile().owedForAds.songsToChoose < 1) return false;
  SV_Root::Instance()->LoadPopup("RewardSongPopup2",
                                 RewardSongPopupData{REWARD_FOR::INTERSTITIAL_ADS_REWARD_SONG4, "is_reward"});
  return true;
}

void RewardSongPopup2::OnSet(const Any& data) {
  payload_ = data.Or(RewardSongPopupData());
  // ButtonPlay_OnClick may have set this the last time; if it stayed set, the message that the
  // reward is done would not be sent.
  preventSendMessage = false;
  OfferSongs();
}

void RewardSongPopup2::OfferSongs() {
  constexpr int kUsually = 9;
  const bool isForAdverts = payload_.reward_for == REWARD_FOR::INTERSTITIAL_ADS_REWARD_SONG4;
  // The test's number applies to the advert reward alone; for other purposes, and for 0 or less, 9
  // songs are asked for. Just the songs of the gift are used, as ShowChoice settles the diamonds.
  const auto offered = isForAdverts ? AdvertSongTest()["rewardSongs"].AsInt() : 0;
  songs_ = SongGift::Next(size_t(offered > 0 ? offered : kUsually)).songs;
  ShowChoice();
}

void RewardSongPopup2::OnEnableFS() {
  SVView::OnEnableFS();
  for (const MessageBusType news : {MessageBusType::OnBuySong, MessageBusType::PlayerDataSyncFinished})
    MessageBus::Hear(news, this, &RewardSongPopup2::OnSongsCame);
}

// Another gift, or another device, may have brought one of them.
void RewardSongPopup2::OnSongsCame(Message&) {
  const auto isHeld = [](const SongRow& song) { return IsOpenEveryDay(*song); };
  // Once the won page is open the choice is over. A new offer would clear chosenSong, which the
  // play button there needs.
  if (!unlockedPage->IsActive() && std::ranges::any_of(songs_, isHeld)) OfferSongs();
}

void RewardSongPopup2::ShowChoice() {
  // This runs again with each new offer. Removing the handler first keeps it registered once;
  // registered twice, one tap would choose a song and at once drop it.
  onRewardSongItemClicked.Remove(this, &RewardSongPopup2::onRewardSongItemChosen);
  onRewardSongItemClicked.Add(this, &RewardSongPopup2::onRewardSongItemChosen);
  chosenSong = nullptr;
  songsPage->SetActive(true);
  unlockedPage->SetActive(false);
  // With no songs left to offer there is nothing to choose: the button is there from the start and
  // collects diamonds instead. Otherwise it appears with the first choice.
  confirm->SetActive(songs_.empty());
  confirmCaption->key = songs_.empty() ? "Collect" : "TakeThisSong";
  confirmCaption->OnLocalize();
  NameGift(object(), !songs_.empty(), "ChooseYourSong");
  ShowDiamondsForSongs(*none, songs_.empty() ? SongGift::kInsteadOfSong : 0);
  FitToRows(*list, songs_.size());
  list->Show(int(songs_.size()), [this](int index) { return MakeItem(index); });
}

SceneObject* RewardSongPopup2::MakeItem(int index) {
  SceneObject& row = list->Take("Song");
  RewardSongItem& item = *row.Get<RewardSongItem>();
  item.Init(songs_[size_t(index)], *this, index + 1);
  // A recycled row may still wear the frame of another song, so the frame is set each time, on or
  // off.
  item.Select(songs_[size_t(index)] == chosenSong);
  return &row;
}

void RewardSongPopup2::onRewardSongItemChosen(const SongRow& song) {
  // A second tap on the chosen song takes the choice back, which also stops the preview and hides
  // the button.
  chosenSong = chosenSong == song ? nullptr : song;
  const auto previews = PlaySongPreviewManager::Instance();
  chosenSong ? previews->PlayPreview(chosenSong) : previews->StopPreview();
  confirm->SetActive(chosenSong != nullptr);
  list->RefreshShown();
}

void RewardSongPopup2::ButtonConfirm_OnClick() {
  // Nothing is given without a choice while there are songs, nor on a second tap once the won page
  // is open or the popup is leaving.
  if ((!chosenSong && !songs_.empty()) || unlockedPage->IsActive() || IsLeaving()) return;
  if (payload_.reward_for == REWARD_FOR::INTERSTITIAL_ADS_REWARD_SONG4) CountClaim();
  SongGift gift{.diamonds = chosenSong ? 0 : SongGift::kInsteadOfSong};
  if (chosenSong) gift.songs.push_back(chosenSong);
  gift.Give(UNLOCK_METHOD::INTERSTITIAL_ADS_REWARD_SONG4);
  // The save comes after both CountClaim and Give, so the lowered debt and the gift are stored
  // together.
  PlayerDataService::Instance()->ForceSave(true);
  // Diamonds have no page of their own, so the popup closes at once.
  if (!chosenSong) return OnClose();
  wonTitle->SetPlainText(chosenSong->songName);
  wonArtist->SetPlainText(ArtistLine(chosenSong->singerName));
  wonCover->Show(chosenSong);
  songsPage->SetActive(false);
  unlockedPage->SetActive(true);
}

void RewardSongPopup2::CountClaim() {
  const Json test = AdvertSongTest();
  PlayerDataModel& winner = Profile();
  // The counter is raised before it is used, so the day's first claim is logged as 1: with 4 songs
  // in the test the text is "1_4". The debt stops at 0.
  const int claim = ++winner.RewardSongData().CurrentDailyClaim;
  winner.owedForAds.songsToChoose = std::max(winner.owedForAds.songsToChoose - 1, 0);
  AnalyticsHelper::Instance().LogRewardSongReceived(
      chosenSong ? chosenSong->songName : "",
      std::to_string(claim) + "_" + std::to_string(test["songs"].AsInt()), int(test["ads"].AsInt()));
  // The result screen may be lying below, and is told that the player's data has changed.
  if (Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI)
    MessageBus::Announce(Message(MessageBusType::UserDataChanged));
}

void RewardSongPopup2::ButtonPlay_OnClick() {
  // This has to be set before closing, as OnAfterHide reads it: play starts next, so the end of
  // the reward is not announced. chosenSong must be set, which holds on the won page because
  // ButtonConfirm_OnClick opens it for a chosen song.
  preventSendMessage = true;
  OnClose();
  StartPlay({.song = chosenSong, .themes = chosenSong->ActionPhase, .from = payload_.from});
}

// Also after another popup has lain over it.
void RewardSongPopup2::OnAfterShow() {
  SVView::OnAfterShow();
  // The flag is written for every purpose, so a popup that is not for adverts sets it to false.
  GlobalService::Instance()->isInRewardScreen =
      payload_.reward_for == REWARD_FOR::INTERSTITIAL_ADS_REWARD_SONG4;
}

void RewardSongPopup2::OnAfterHide() {
  SVView::OnAfterHide();
  // Other purposes leave the flag as it is and announce nothing.
  if (payload_.reward_for != REWARD_FOR::INTERSTITIAL_ADS_REWARD_SONG4) return;
  GlobalService::Instance()->isInRewardScreen = false;
  if (!preventSendMessage) MessageBus::Announce(Message(MessageBusType::DoneRewardInterAds));
}

void RewardSongPopup2::ShowSample() {
  LoadSongs(*this, [this] {
    songs_ = SongGift::Next(9).songs;
    ShowChoice();
    // This goes through the same handler as a tap, so the sample also plays the preview. at(0)
    // throws if no song could be offered.
    onRewardSongItemChosen(songs_.at(0));
  });
}
void RewardSongPopup2::ShowSampleEmpty() {
  LoadSongs(*this, [this] {
    songs_.clear();
    ShowChoice();
  });
}
void RewardSongPopup2::ShowSampleLong() {
  LoadSongs(*this, [this] {
    // The whole main list, in place of a handful, shows how the page copes with many rows.
    songs_ = *AskedByProfile().mainSongs();
    ShowChoice();
  });
}
