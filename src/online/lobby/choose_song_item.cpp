/*
 * Fills one row of the song list and reports a press on it. Init stores the song and its position,
 * and refills texts, cover and preview only if the song id differs from the one held. The look of
 * the button is worked out again after Init and whenever the preview signals a change, since it
 * depends on which song is heard. A press hands the song and the row to OnItemSelect, and the
 * fixed frame logs an impression when lookedAt_ reports one.
 */
#include "online/lobby/choose_song_item.h"

#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/text/localization.h"
#include "engine/time/tween.h"
#include "online/lobby/label_config.h"
#include "session/song_location.h"
#include "ui/text/fill_text.h"

DESCRIBE(OnlineSongItem) {
  using Item = OnlineSongItem;
  field("titleText", &Item::titleText).Required();
  field("authorText", &Item::authorText).Required();
  field("diffTxt", &Item::diffTxt).Required();
  field("tagGround", &Item::tagGround).Required();
  field("cover", &Item::cover).Required();
  field("preview", &Item::preview).Required();
  field("btnSelect", &Item::btnSelect).Required();
  field("tossMsg", &Item::tossMsg).Required();
  method("OnSelectBtnClicked", &Item::OnSelectBtnClicked);
}

namespace {

constexpr float kToastFades = 0.75f, kToastStays = 2;  // seconds
constexpr float kAroundTag = 24;

}  // namespace

void OnlineSongItem::OnCreated() {
  preview->changed.Add(this, &OnlineSongItem::ShowWhetherLit);
}

void OnlineSongItem::Init(const SongRow& song, int position) {
  if (!song) return;
  pos = position;
  // Compared by id, not by pointer: a second Init with the same song keeps the texts, the preview
  // and a message that is still fading.
  const bool isNew = !songModel || songModel->GetCorrectSongId() != song->GetCorrectSongId();
  songModel = song;
  if (isNew) Refresh();
  ShowWhetherLit();
}

void OnlineSongItem::Refresh() {
  lookedAt_.Begin();
  // The row may still be showing the message for its former song. Without stopping the tween, it
  // would go on writing alpha after the reset below.
  KillTweens(*tossMsg);
  tossMsg->alpha = 0;
  cover->Show(songModel);
  titleText->SetPlainText(songModel->songName);
  authorText->SetPlainText(ShortArtistLine(songModel->artistId, songModel->singerName));
  preview->SetSong(songModel);
  ProcessTag();
}

void OnlineSongItem::ProcessTag() {
  const std::string& type = songModel->typeSong;
  tagGround->object().SetActive(!type.empty());
  if (type.empty()) return;
  diffTxt->SetText(Localization::Get(type, type, false, false));
  tagGround->colour = LabelConfig::GetLabelColor(type);
  // The width follows the text, so the text has to be set first: one that is 60 wide gives a tag
  // of 84.
  RectOf(tagGround->object()).SetWidth(diffTxt->PreferredSize().x + kAroundTag);
}

// The one that is heard, else the first.
void OnlineSongItem::ShowWhetherLit() {
  const bool isLit = SongPreviewButton::IsAnyHeard() ? preview->IsHeard() : pos == 1;
  btnSelect->SetState(isLit ? "First" : "Second");
}

void OnlineSongItem::OnSelectBtnClicked() {
  if (songModel && OnItemSelect) OnItemSelect(songModel, *this);
}

void OnlineSongItem::ShowToastMessage() {
  KillTweens(*tossMsg);
  tossMsg->alpha = 0;
  const auto show = [this](float alpha) { tossMsg->alpha = alpha; };
  // The whole message takes 0.75 + 2 + 0.75 = 3.5 seconds. Another call meanwhile starts it again
  // from invisible.
  Sequence(*tossMsg)
      .Append(TweenNumber(*tossMsg, 0, 1, kToastFades, show))
      .AppendInterval(kToastStays)
      .Append(TweenNumber(*tossMsg, 1, 0, kToastFades, show));
}

void OnlineSongItem::OnFixedFrame() {
  if (!songModel || !lookedAt_.Step(RectOf(object()))) return;
  Orvane::Utils::AnalyticsHelper::Instance().LogSongImpression(
      pos, songModel, songLocation().GetDetailSongLoc(pos, ""), "battle_mode");
}
