/*
 * Shows a song's cover on a card that may be handed one song after another. Show sets a picture at
 * once where it can, and otherwise starts a short wait. OnFrame ends the wait through Ask, which
 * sets the address or first has the cover lent. Appear then hides what lies below.
 */
#include "cards/song_cover.h"

#include "bridge/qrd_helper.h"
#include "catalogue/assets/image_factory.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"

DESCRIBE(SongCover) {
  base<LoadWebImage>();
  field("isSquare", &SongCover::isSquare);
  field("below", &SongCover::below);
}

namespace {

constexpr double kInView = 0.1;  // seconds: what is flung past asks for no picture
constexpr float kFade = 0.12f;

}  // namespace

void SongCover::OnCreated() {
  LoadWebImage::OnCreated();
  loaded.Add(this, &SongCover::Appear);
}

const std::string& SongCover::Link() const {
  return isSquare && !song_->squareCover.empty() ? song_->squareCover : song_->coverUrl;
}

void SongCover::Show(Song song) {
  song_ = std::move(song);
  askAt_.reset();
  const bool isAtService = QRDHelper::HasCover(*song_);
  if (!isAtService) ConfigSongDataItem::CheckValidSongCover(*song_, song_->genre);
  const std::string& link = Link();
  // The same picture is already on its way, so starting over would only lose time.
  if (IsLoading() && link == Address()) return;

  isLate_ = false;
  KillTweens(*this);
  colour.a = 1;
  ShowBelow(true);
  if (ImageFactory::Contains(link) || (link.empty() && !isAtService)) return SetAddress(link);
  SetAddress("");
  // Shown at 5.0, a cover is asked for from 5.1 on; another Show before that drops the first
  // song's request.
  askAt_ = Time().RealTime() + kInView;
}

void SongCover::OnFrame() {
  if (askAt_ && HasCome(*askAt_, Time().RealTime())) Ask();
}

void SongCover::Ask() {
  askAt_.reset();
  isLate_ = true;
  if (!Link().empty()) return SetAddress(Link());
  QRDHelper::Instance()->LendCover(song_, [cover = Ref<SongCover>(this), song = song_] {
    // By the time this runs the card may be gone or hold another song; the answer is then dropped.
    if (cover && cover->song_ == song) cover->Ask();
  });
}

void SongCover::Appear(bool isThere) {
  // The exchange spends the flag, so one wait gives at most one fade.
  const bool isSoft = std::exchange(isLate_, false) && isThere && !defaultSprite;
  if (!isSoft) return ShowBelow(!isThere);
  colour.a = 0;
  TweenAlpha(*this, 1, kFade).OnComplete([this] { ShowBelow(false); });
}

// It would shine through a card that is dimmed.
void SongCover::ShowBelow(bool isShown) {
  if (below) below->SetActive(isShown);
}
