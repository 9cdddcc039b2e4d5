/*
 * Draws the card above the player's own songs and the numbered rows below it, and leads to the
 * file browser. Setup keeps a pointer to the pack's data and RefreshUI draws from it;
 * LocalSongDataChanged fetches that data afresh, and before the first Setup the card draws nothing
 * and ignores the expand button. Both ways to import pass CheckPermission first: one opens the
 * browser directly, the other shows a rewarded video and opens it when VideoAdsRewarded arrives.
 */
#include "cards/local_song_pack.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "cards/card_questions.h"
#include "catalogue/songs/local_song.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(LocalSongPack) {
  using Pack = LocalSongPack;
  field("songNumberText", &Pack::songNumberText).Required();
  field("expandVS", &Pack::expandVS).Required();
  field("emptyVS", &Pack::emptyVS).Required();
  method("OnExpandClick", &Pack::OnExpandClick);
  method("OnImportBtnClicked", &Pack::OnImportBtnClicked);
  method("OnWatchAdsClicked", &Pack::OnWatchAdsClicked);
  method("ShowSample", &Pack::ShowSample);
}
DESCRIBE(LocalSongPackItem) {
  field("card", &LocalSongPackItem::card).Required();
  field("indexText", &LocalSongPackItem::indexText).Required();
  method("ShowSample", &LocalSongPackItem::ShowSample);
}

// ---- Above them

void LocalSongPack::Setup(LocalSongPackData& songs) {
  data = &songs;
  RefreshUI();
}

void LocalSongPack::RefreshUI() {
  if (!data) return;
  // Three songs read "x 3", an empty pack "x 0".
  songNumberText->SetText("x " + std::to_string(data->songDataItems.size()));
  expandVS->SetState(data->isExpanded ? 1 : 0);
  // With no songs there is nothing to unfold, so the expand button goes and emptyVS takes state 1.
  expandVS->object().SetActive(!data->songDataItems.empty());
  emptyVS->SetState(data->songDataItems.empty() ? 1 : 0);
}

void LocalSongPack::OnExpandClick() {
  if (!data || data->songDataItems.empty()) return;
  // The flag is changed through LocalSong, yet RefreshUI reads it from data. That works as long as
  // data points at LocalSong's own pack, as OnSongsChanged passes it. OnExpandChanged comes last,
  // so its listeners find the card redrawn.
  LocalSong::Instance().SetExpanded(!data->isExpanded);
  RefreshUI();
  OnExpandChanged();
}

void LocalSongPack::OnEnabled() {
  MessageBus::Hear(MessageBusType::LocalSongDataChanged, this, &LocalSongPack::OnSongsChanged);
  MessageBus::Hear(MessageBusType::VideoAdsRewarded, this, &LocalSongPack::OnRewarded);
}

void LocalSongPack::OnSongsChanged(Message&) {
  Setup(LocalSong::Instance().PackData());
}

// ---- The way to more

bool LocalSongPack::CheckPermission() {
  if (AskedByCards().mayLookForMusic()) return true;
  MessagePopup::MessagePopupData question{
      .type = MessagePopup::MessagePopupType::Confirm,
      .title = Localization::Get("267"),
      .content = Localization::Get("268") + "\n\n" + Localization::Get("269")};
  question.OnConfirm = [] {
    AskedByCards().askToLookForMusic();
    AnalyticsHelper::Instance().LogNormalAnalytic("UploadLocalContent_permission_confirm");
  };
  question.OnClose = [] {
    AnalyticsHelper::Instance().LogNormalAnalytic("UploadLocalContent_permission_close");
  };
  question.clearCloseCallback = true;
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessagePopup, std::move(question));
  // The answer comes later through the callbacks, so the tap that raised the question ends here.
  return false;
}

void LocalSongPack::OnImportBtnClicked() {
  if (CheckPermission()) OpenFileBrowsePopup();
}

void LocalSongPack::OpenFileBrowsePopup() {
  AnalyticsHelper::Instance().LogNormalAnalytic("UploadLocalContent_upload_click");
  SV_Root::Instance()->LoadPopup("FileBrowsePopup");
}

void LocalSongPack::OnWatchAdsClicked() {
  // Permission is settled before the video, so that nobody watches one for an import that can't
  // follow.
  if (CheckPermission())
    AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ImportSong, "HomeScene", "uploadlocal");
}

void LocalSongPack::OnRewarded(Message& message) {
  // Other rewards come by the same message. Without a TypeReward inside, reward is null and the
  // message is passed over.
  if (const auto* const reward = message.data.As<TypeReward>(); reward && *reward == TypeReward::ImportSong)
    OpenFileBrowsePopup();
}

// ---- One of them

void LocalSongPackItem::Setup(LocalSongItem& song) {
  card->SetModel(song.CatalogueRow());
  card->tempPos = song.index;
  indexText->SetText(std::to_string(song.index));
}

// ---- To be looked at

void LocalSongPack::ShowSample() {
  LocalSong::Instance().AddLocalSong("file:///music/Evening by the lake.mp3");
  Setup(LocalSong::Instance().PackData());
}
void LocalSongPackItem::ShowSample() {
  Setup(*LocalSong::Instance().AddLocalSong(
      "file:///music/Evening by the lake, recorded from the old radio.mp3"));
}
