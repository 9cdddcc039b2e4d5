/*
 * Draws one match player with sprites in the world: portrait, score and a mark for being out.
 * Refresh takes each new record, applies a changed status, swaps the portrait only when the sid
 * changes, and hands the score to RenderSpriteNumber, which sets one sprite per digit. A default
 * portrait stands in until the download arrives.
 */
#include "online/match/small_player_row.h"

#include "catalogue/files/resource_loader_manager.h"
#include "engine/data/describe.h"
#include "presentation/hud/sprite_number.h"
#include "rankings/pictures/picture_addresses.h"

using namespace Mutiplayer;

DESCRIBE(RenderSpriteNumber) {
  field("phase_1", &RenderSpriteNumber::phase_1);
  field("mainRendr", &RenderSpriteNumber::mainRendr);
  field("maxVal", &RenderSpriteNumber::maxVal);
  field("alignCenter", &RenderSpriteNumber::alignCenter);
  field("characterSize", &RenderSpriteNumber::characterSize);
}
DESCRIBE(PlayerItemViewInGame) {
  using Row = PlayerItemViewInGame;
  field("die", &Row::die).Required();
  field("rankObj", &Row::rankObj).Required();
  field("medalTrans", &Row::medalTrans).Required();
  field("tfAvatar", &Row::tfAvatar).Required();
  field("avatarSpriter", &Row::avatarSpriter).Required();
  field("frameSprite", &Row::frameSprite);
  field("medalSprite", &Row::medalSprite);
  field("defaultAvatarMe", &Row::defaultAvatarMe).Required();
  field("defaultAvatarOther", &Row::defaultAvatarOther).Required();
  field("scoreNum", &Row::scoreNum).Required();
  field("rankNum", &Row::rankNum);
  field("sizeAvatar", &Row::sizeAvatar);
  method("ShowSample", &Row::ShowSample);
}

void RenderSpriteNumber::RenderNumber(int number) {
  if (number < 0 || number > maxVal) return;
  const NumberDigits digits(number);
  float width = 0;
  for (int i = 0; i < int(mainRendr.size()); ++i) {
    // Digits are read from the last entry back to the first. For 507, renderers 0 to 2 read
    // entries 2, 1 and 0; any further renderer gets phase_1.size(), which means no digit and
    // clears its sprite.
    const size_t digit = i < digits.count ? size_t(digits.digit[digits.count - 1 - i]) : phase_1.size();
    mainRendr[size_t(i)]->sprite = digit < phase_1.size() ? phase_1[digit] : Ref<Sprite>();
    if (i < digits.count) width += characterSize * mainRendr[size_t(i)]->object().Scale().x;
  }
  const Vec3 place = object().LocalPosition();
  // Three digits at scale 1 are 0.96 wide, so x becomes (0.32 - 0.96) / 2 = -0.32. The object's
  // own local x is overwritten each time, not added to.
  if (alignCenter) object().SetLocalPosition({(characterSize - width) * 0.5f, place.y, place.z});
}

void PlayerItemViewInGame::Refresh(const std::string& ownSid, const Player& player) {
  if (!player) return;
  // Runs before m_player is set: with no player yet, UpdateStatus skips its cache and applies the
  // first status whatever it is.
  UpdateStatus(*player);
  if (!m_player || m_player->sid != player->sid) {
    SetAvatar(player->sid == ownSid ? defaultAvatarMe : defaultAvatarOther, false);
    // Has to be stored before the fetch, whose callback compares against m_player.
    m_player = player;
    FetchAvatar(player->user_id);
  }
  scoreNum->RenderNumber(player->score);
}

void PlayerItemViewInGame::FetchAvatar(const std::string& userId) {
  const std::string address = PlayerPictureAddress(userId);
  if (address.empty()) return;
  ResourceLoaderManager::Instance()->DownloadSprite(address, [self = Ref(this), userId](Ref<Sprite> picture) {
    // A late picture is dropped if the row is gone or shows another user by now.
    if (self && picture && self->m_player->user_id == userId) self->SetAvatar(picture, true);
  });
}

void PlayerItemViewInGame::UpdateStatus(const ServerPlayerView& player) {
  if (m_player && std::exchange(cacheStatus, player.status) == player.status) return;
  cacheStatus = player.status;
  const bool isOut =
      player.status == int(PLAYER_VIEW_STATUS::DIE) || player.status == int(PLAYER_VIEW_STATUS::OUT_ROOM);
  if (isOut && !die->IsActive()) {
    medalTrans->SetActive(false);
    rankObj->SetActive(false);
  }
  die->SetActive(isOut);
}

void PlayerItemViewInGame::SetAvatar(const Ref<Sprite>& picture, bool resizes) {
  constexpr float kPixels = 113.1f, kDrawn = 1.3f;
  const bool isMeasured = resizes && picture && picture->texture;
  // Width and height are scaled separately, so each picture ends up equally large: 377 by 754
  // pixels gives 0.3 by 0.15. Without a texture to measure, the fixed scale is used.
  sizeAvatar.x = isMeasured ? kPixels / float(picture->texture->width()) : kDrawn;
  sizeAvatar.y = isMeasured ? kPixels / float(picture->texture->height()) : kDrawn;
  tfAvatar->SetLocalScale(sizeAvatar.XY());
  avatarSpriter->sprite = picture;
}

void PlayerItemViewInGame::ShowSample() {
  const auto player = std::make_shared<ServerPlayerView>();
  player->sid = "1";
  player->score = 507;
  Refresh("1", player);
}
