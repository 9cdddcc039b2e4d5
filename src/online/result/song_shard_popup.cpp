/*
 * Plays the scene in which a won song comes out of its shards. OnSet fills in the song and puts
 * the parts in their starting state, then OnAfterShow starts Reveal, which moves them in timed
 * steps. The name and buttons take no input until the cover has had its time to grow.
 */
#include "online/result/song_shard_popup.h"

#include "audio/audio_effect_manager.h"
#include "cards/samples.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "ui/effects/fade_group.h"
#include "ui/text/fill_text.h"

DESCRIBE(SongShardPopup) {
  using Popup = SongShardPopup;
  base<SVView>();
  field("record", &Popup::record).Required();
  field("shards", &Popup::shards);
  field("light", &Popup::light).Required();
  field("square", &Popup::square).Required();
  field("cover", &Popup::cover).Required();
  field("title", &Popup::title).Required();
  field("artist", &Popup::artist).Required();
  field("rest", &Popup::rest).Required();
  method("OnClickPlay", &Popup::OnClickPlay);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

namespace {
constexpr float kApart = 150, kJoin = 0.4f, kBurst = 0.4f, kCoverGrows = 0.2f;  // the first is a distance
}

void SongShardPopup::OnSet(const Any& data) {
  won_ = data.Or(WonSong());
  // Without a song nothing is prepared, and OnAfterShow checks the same thing before it starts the
  // reveal.
  if (!won_.song) return;
  cover->Show(won_.song);
  title->SetPlainText(won_.song->songName);
  artist->SetPlainText(ArtistLine(won_.song->singerName));
  record->SetActive(true);
  square->SetLocalScale(0);
  light->colour.a = 0;
  rest->alpha = 0;
  rest->interactable = false;
  // The child is moved, not the shard itself: each shard is turned, so the same offset of 150
  // sends its piece in a different direction.
  for (const Ref<SceneObject>& shard : shards) RectOf(*shard->children()[0]).position.y = kApart;
}

void SongShardPopup::OnAfterShow() {
  SVView::OnAfterShow();
  // `rest` becomes interactable near the end of Reveal, so a further call after that doesn't play
  // it again.
  if (won_.song && !rest->interactable) StartRoutine(Reveal());
}

Routine SongShardPopup::Reveal() {
  for (const Ref<SceneObject>& shard : shards) {
    UiRect& piece = RectOf(*shard->children()[0]);
    TweenNumber(piece, kApart, 0, kJoin, [&piece](float away) {
      piece.position.y = away;
    }).SetEase(Ease::InQuad);
  }
  co_await Seconds(kJoin);
  AudioEffectManager::Instance()->PlayNewBestScore();
  record->SetActive(false);
  TweenNumber(*light, 1, 0.35f, kBurst, [this](float alpha) { light->colour.a = alpha; });
  TweenScale(*square, 1, kCoverGrows).SetEase(Ease::OutBack);
  // Buttons work 0.4 + 0.2 = 0.6 seconds after the start, while their fade goes on for another
  // 0.2.
  co_await Seconds(kCoverGrows);
  rest->interactable = true;
  FadeGroup(*rest, 1, kCoverGrows);
}

void SongShardPopup::OnClickPlay() {
  // Copied before OnClose, so that the call below doesn't need the popup to be there still.
  const auto play = won_.play;
  OnClose();
  if (play) play();
}

void SongShardPopup::ShowSample() {
  OnSet(WonSong{shop_samples::Songs()[0], {}});
  OnAfterShow();
}
void SongShardPopup::ShowSampleLong() {
  OnSet(WonSong{shop_samples::Songs()[1], {}});
  OnAfterShow();
}
