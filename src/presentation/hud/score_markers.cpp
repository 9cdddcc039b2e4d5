/*
 * Shows whom the player is about to overtake, by a banner above the field and by badges on short
 * tiles. OnInitFriendCtrl builds entries_ with the lowest score first, and two indices then walk
 * forwards through it. tileIndexCheck runs ahead, by an estimate of the score at which a new tile
 * will be met, while bannerTopIndexCheck follows the score really reached. Portraits are fetched
 * into dic_Avatar and may arrive later than the marks that use them. OneAtATime stands apart and
 * settles which of several things is seen.
 */
#include "presentation/hud/score_markers.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/files/resource_loader_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/tiles/short/tile_short.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "rankings/pictures/picture_addresses.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "session/own_best.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(ProgressScoreInGame) {
  field("avatar", &ProgressScoreInGame::avatar);
  field("lbName", &ProgressScoreInGame::lbName);
  field("lbScore", &ProgressScoreInGame::lbScore);
}
DESCRIBE(ProgessFriendPointInTile) {
  using Markers = ProgessFriendPointInTile;
  field("avatarDefault", &Markers::avatarDefault).Required();
  field("bestScore", &Markers::bestScore).Required();
  field("bannerFriend", &Markers::bannerFriend).Required();
}
DESCRIBE(OneAtATime) {
  field("wishes", &OneAtATime::wishes);
}

namespace {

constexpr float kBadgeScale = 0.8f, kPictureInBanner = 0.87f, kFade = 0.3f;

bool IsPlayer(const std::string& id) {
  // LoadData adds the player's own best without an id, so an empty one means the player.
  return id.empty() || id == Profile().facebook_id;
}
// What the player will have when a tile comes that is only set up now, if nothing goes wrong.
int ScoreBefore(const TileBase& tile) {
  const GamePlayCore& field = *GamePlayCore::Instance();
  const auto& ahead = field.activeTiles;
  const auto isToCome = [&](const auto& each) { return !each->isHit && each.Get() != &tile; };
  const auto tiles = std::ranges::count_if(ahead, isToCome);
  // With 500 points, 4 tiles ahead, 3 for a perfect hit, a multiplier of 1 and a fever factor of
  // 2, this gives 500 + 4 * 3 * 1 * 2 = 524.
  return counter().score + int(tiles) * ConfigManager::Instance()->configs->SCORE_PERFECT *
                               AskedByProfile().totalMultiplier() * field.FeverFactor();
}
bool ShowsBadge() {
  return ConfigManager::Instance()->configsFrb->activeBestScore;
}

}  // namespace

std::vector<InfoPlayerInSong> FriendsInSong() {
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  if (!song || !LevelRankingService::IsOpen()) return {};
  auto friends =
      LevelRankingService::Instance()->infoAllSong().GetListPlayerBySongId(song->GetCorrectSongId());
  // Scores are converted before the sort, because the order must hold for the numbers that are
  // compared later.
  for (InfoPlayerInSong& one : friends) one.score = ShownScore(one, AskedByProfile().isUsingMultiplier());
  std::ranges::stable_sort(friends, {}, &InfoPlayerInSong::score);
  return friends;
}

// ---- The banner

void ProgressScoreInGame::Init(const std::string& id, const std::string& name, int score) {
  currId_ = id;
  object().SetActive(true);
  if (lbName) lbName->SetPlainText(IsPlayer(id) ? Localization::Get("569") : name);
  if (lbScore) lbScore->text = std::to_string(score);
}

void ProgressScoreInGame::AddAvatar(Ref<Sprite> picture) {
  if (!picture || !avatar) return;
  avatar->sprite = picture;
  OrvHelpers::SetSize(avatar.Get(), {kPictureInBanner, kPictureInBanner});
}

// ---- The marks

void ProgessFriendPointInTile::OnFirstFrame() {
  bannerFriend->object().SetActive(false);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnGameFirstStart.Add(this, &ProgessFriendPointInTile::OnInitFriendCtrl);
  field->OnTile_Setup.Add(this, &ProgessFriendPointInTile::OnTileSetup);
  field->OnTileHit_PointerDown.Add(this, &ProgessFriendPointInTile::OnTileHit);
  IncreaseScoreInGame::OnScoreChange().Add(this, &ProgessFriendPointInTile::UpdateBanner);
}

void ProgessFriendPointInTile::OnInitFriendCtrl() {
  bannerFriend->object().SetActive(false);
  entries_.clear();
  tileIndexCheck = 0;
  // With -1 the first UpdateBanner skips its score test and picks an entry, whatever the score is.
  bannerTopIndexCheck = indexShowAudio = -1;
  isUsed_ = GlobalService::Instance()->Rules().hasSurprises;
  if (!isUsed_) return;
  LoadData();
  // Who starts from a checkpoint has passed some already.
  while (tileIndexCheck < entries_.size() && entries_[tileIndexCheck].score < counter().score)
    ++tileIndexCheck;
  UpdateBanner(counter().score);
}

void ProgessFriendPointInTile::LoadData() {
  int before = 0;
  const std::vector<InfoPlayerInSong> players = listPlayer.empty() ? FriendsInSong() : listPlayer;
  for (const InfoPlayerInSong& player : players) {
    // The gap is taken from the player just before, kept or not: of 120, 140 and 160 only 120
    // enters, as the other two gaps are 20.
    if (player.score >= MIN_SCORE_TO_SHOW && player.score - before >= SCORE_FOR_ADD_TO_NOTE) {
      entries_.push_back(player);
      DowloadAvatarAndCache(player.player_id);
    }
    before = player.score;
  }
  const int highScore = ScoreOf(OwnBestOfPlay());
  // The own best stands in only when there is nobody at all, not when the others were filtered
  // out.
  if (players.empty() && highScore >= MIN_SCORE_TO_SHOW) entries_.push_back({.score = highScore});
}

void ProgessFriendPointInTile::DowloadAvatarAndCache(const std::string& id) {
  const std::string address = PlayerPictureAddress(id);
  if (address.empty() || dic_Avatar.contains(id)) return;
  // Entered before the download starts, so a second call for this id returns early, and without a
  // picture the default simply stays.
  dic_Avatar[id] = avatarDefault;
  ResourceLoaderManager::Instance()->DownloadSprite(address, [self = Ref(this), id](Ref<Sprite> picture) {
    if (!self || !picture) return;
    self->dic_Avatar[id] = picture;
    // The banner may have moved on to someone else by now, so the id decides whether it takes the
    // picture.
    if (self->bannerFriend && self->bannerFriend->currId() == id) self->bannerFriend->AddAvatar(picture);
  });
}

Ref<Sprite> ProgessFriendPointInTile::PictureOf(const InfoPlayerInSong& player) const {
  if (IsPlayer(player.player_id) && ShowsBadge()) return bestScore;
  const auto known = dic_Avatar.find(player.player_id);
  return known == dic_Avatar.end() ? avatarDefault : known->second;
}

void ProgessFriendPointInTile::OnTileSetup(TileBase& tile) {
  // Any other kind leaves the entry waiting for the next short tile; the cast below relies on this
  // check.
  if (!isUsed_ || tileIndexCheck == entries_.size() || tile.Kind() != TileKind::Short) return;
  const InfoPlayerInSong& next = entries_[tileIndexCheck];
  // With 524 expected, a friend at 550 is marked, since that is not above 524 + 30; one at 560
  // waits for a later tile.
  if (next.score > ScoreBefore(tile) + SCORE_FOR_ADD_TO_NOTE) return;
  const auto& marked = static_cast<TileShort&>(tile);
  if (!marked.avtRer) return;
  const Ref<Sprite> picture = PictureOf(next);
  marked.avtRer->sprite = picture;
  marked.avtRer->SetAlpha(1);
  marked.avtRer->object().SetLocalScale(kBadgeScale);
  if (picture != bestScore) OrvHelpers::SetSize(marked.avtRer.Get(), {1, 1});
  marked.avtRer->object().SetActive(true);
  if (marked.objTileLine) marked.objTileLine->SetActive(false);
  // OnTileHit answers to this index, which is that of the tile marked last.
  indexShowAudio = tile.globalIndex;
  ++tileIndexCheck;
}

void ProgessFriendPointInTile::OnTileHit(TileBase& tile, Vec3) {
  if (!isUsed_ || tile.globalIndex != indexShowAudio || tile.Kind() != TileKind::Short) return;
  AudioEffectManager::Instance()->PlayEffectAddAvatar();
  if (const auto& mark = static_cast<TileShort&>(tile).avtRer) TweenAlpha(*mark, 0, kFade);
}

void ProgessFriendPointInTile::UpdateBanner(int) {
  if (!isUsed_ || bannerTopIndexCheck == int(entries_.size())) return;
  const int score = counter().score;
  // The banner stays until its score is reached; to equal it is enough to move on.
  if (bannerTopIndexCheck >= 0 && score < entries_[size_t(bannerTopIndexCheck)].score) return;
  // With entries of 120, 200 and 300 and a score of 210, the first call goes from -1 past 120 and
  // 200 and stops at 300.
  do ++bannerTopIndexCheck;
  while (bannerTopIndexCheck < int(entries_.size()) && entries_[size_t(bannerTopIndexCheck)].score <= score);
  if (bannerTopIndexCheck == int(entries_.size())) return bannerFriend->object().SetActive(false);
  const InfoPlayerInSong& next = entries_[size_t(bannerTopIndexCheck)];
  bannerFriend->Init(next.player_id, next.player_name, next.score);
  bannerFriend->AddAvatar(PictureOf(next));
}

// ---- Who is seen

void OneAtATime::OnFrame() {
  bool isTaken = false;
  for (const Ref<SceneObject>& wish : wishes) {
    // Parents are shown up to and including that of the first active wish, and hidden after it:
    // wishes of off, on, on give parents of on, on, off.
    wish->parent()->SetActive(!isTaken);
    isTaken |= wish->IsActive();
  }
}
