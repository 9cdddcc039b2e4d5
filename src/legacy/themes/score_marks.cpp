/*
 * Compares the running score with a list of friends' bests, lowest first, and puts a picture on
 * the note where the next one comes within reach. Init must run first: it reads the limits,
 * gathers the friends and starts loading their pictures. From then on two indices walk the same
 * list independently, indexCheck for the notes and indexprogress for the display above the field.
 * Without friends to mark, the player's own best takes their place and is marked once.
 */
#include "legacy/themes/score_marks.h"

#include "catalogue/files/resource_loader_manager.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/picture_addresses.h"
#include "session/counter.h"
#include "session/own_best.h"

using namespace Orvane::Cantrels;

DESCRIBE(ProgessFriendPoint) {
  field("avatarDefault", &ProgessFriendPoint::avatarDefault).Required();
  field("meScore", &ProgessFriendPoint::meScore).Required();
  field("progressScore", &ProgessFriendPoint::progressScore);
}
DESCRIBE(FriendPoolInGame) {}

// ---- Who is marked

bool ProgessFriendPoint::CheckNeedShow() {
  const int always = ConfigManager::Instance()->configs->defaultAbFriendInGame;
  // -1 leaves the decision to a draw; other values decide for everyone, 0 meaning off.
  if (always != -1) return always != 0;
  int drawn = preferences().GetInt(AB_ADDFRIEND_AVATAR_IN_GAMEPLAY, -1);
  if (drawn == -1) {
    drawn = Dice().Range(0, 100) > 49;
    // Kept, so that the player stays on the same side of the test in later plays.
    preferences().SetInt(AB_ADDFRIEND_AVATAR_IN_GAMEPLAY, drawn);
  }
  LogInfo("abtest: " + std::to_string(drawn));
  return drawn != 0;
}

void ProgessFriendPoint::Init() {
  if (!CheckNeedShow()) {
    needAdd = false;
    return LogInfo("off AB");
  }
  // A second call leaves both indices where they are, so friends already marked are not marked
  // again.
  if (std::exchange(isInit, true)) return;
  const GameConfigModel& config = *ConfigManager::Instance()->configs;
  numTilesForShow = config.tilesRangeForShowNextFriend;
  numScoreForShow = config.scoreRangeForShowFriend;
  minScoreForShow = config.minScoreForShow;
  std::vector<InfoPlayerInSong>& friends = listPlayerRankingForAddToNotes;
  // A list that was filled beforehand is kept.
  if (friends.empty()) friends = FriendsInSong();
  needAdd = !friends.empty() && config.isShowProgressScoreInGame;
  for (const InfoPlayerInSong& one : friends) DowloadAvatarAndCache(one.player_id);
  const int best = ScoreOf(OwnBestOfPlay());
  if (!needAdd && best >= minScoreForShow) {
    hightScore = best;
    LogInfo("Best score to beat: " + std::to_string(best));
  }
  ShowProgessOnGameplay();
}

void ProgessFriendPoint::GetFriendToShow(NoteBase& note) {
  // Marks come ahead of the score. With 95 points and a lead of 10, a best of 105 is marked now
  // and one of 106 is not.
  const int reach = counter().score + numScoreForShow;
  if (!needAdd) {
    if (hightScore < 1 || reach < hightScore) return;
    AddMeToNotes(note);
    hightScore = 0;
    return;
  }
  if (indexCheck >= listPlayerRankingForAddToNotes.size()) {
    needAdd = false;
    return;
  }
  const InfoPlayerInSong& next = listPlayerRankingForAddToNotes[indexCheck];
  if (reach < next.score) return;
  // Moves on before the checks below, so a friend who is passed over is not tried on a later note.
  // One call deals with one friend at most.
  ++indexCheck;
  const bool isSeen = next.score > minScoreForShow;
  // The player's own entry is exempt from the distance between marks and does not count towards
  // it.
  if (next.player_id == Profile().facebook_id) {
    if (isSeen) AddMeToNotes(note);
    return;
  }
  // With the last mark on tile 20 and a distance of 5, tiles 20 to 24 stay free and 25 may be
  // marked. A negative way, when tiles are counted anew, does not hold a mark back.
  const int way = note.tileIndex - currentTilesBefore;
  if (way >= 0 && way < numTilesForShow) return;
  currentTilesBefore = note.tileIndex;
  if (isSeen) AddFriendToNotes(note, next.player_id);
}

// ---- Marks

void ProgessFriendPoint::Mark(NoteBase& note, Ref<Sprite> picture, Vec2 scale) {
  if (!note.addAvatar) return;
  note.addAvatar->sprite = picture;
  // Divided by the field's scale to cancel its stretch in height: at 1.25, 100 becomes 80.
  note.addAvatar->object().SetLocalScale({scale.x, scale.y / InGameUIControllerSyncOp3::Instance()->scale()});
  note.addAvatar->SetEnabled(true);
  if (note.hideLineNoteWhenBestScore && note.sptLine) note.sptLine->object().SetActive(false);
}

void ProgessFriendPoint::AddMeToNotes(NoteBase& note) const {
  Mark(note, meScore, {100, 100});
}

// As large as the own one, whatever the picture's size.
void ProgessFriendPoint::AddFriendToNotes(NoteBase& note, const std::string& id) const {
  constexpr float kFace = 146;  // units of the field
  const Ref<Sprite> picture = PictureOf(id);
  const Vec2 size = picture->Size();
  // Each side is scaled by itself, so a picture of 73 by 146 gets 2 and 1 and comes out square.
  Mark(note, picture, {kFace / size.x, kFace / size.y});
}

Ref<Sprite> ProgessFriendPoint::PictureOf(const std::string& id) const {
  const auto known = cacheAvatar.find(id);
  return known == cacheAvatar.end() ? avatarDefault : known->second;
}

void ProgessFriendPoint::DowloadAvatarAndCache(const std::string& id) {
  const std::string address = PlayerPictureAddress(id);
  // The default picture serves until the real one is there, and its entry keeps the same id from
  // being loaded twice. If loading fails, it stays.
  if (address.empty() || !cacheAvatar.try_emplace(id, avatarDefault).second) return;
  ResourceLoaderManager::Instance()->DownloadSprite(address, [self = Ref(this), id](Ref<Sprite> picture) {
    // The component may be gone by the time the picture arrives.
    if (!self || !picture) return;
    self->cacheAvatar[id] = picture;
    // The display may have moved on to another friend meanwhile.
    if (self->progressScore && self->progressScore->currId() == id) self->progressScore->AddAvatar(picture);
  });
}

// ---- Above the field

void ProgessFriendPoint::UpdateProgress() {
  // Reaching the shown score is enough to move on. The own best is not replaced here, since
  // needAdd is false with it.
  if (!isInit || !needAdd || !progressScore || counter().score < cacheScore) return;
  ++indexprogress;
  ShowProgessOnGameplay();
}

void ProgessFriendPoint::ShowProgessOnGameplay() {
  if (!progressScore) return;
  if (hightScore >= 1) {
    progressScore->Init("", "You", hightScore);
    return progressScore->AddAvatar(meScore);
  }
  const std::vector<InfoPlayerInSong>& friends = listPlayerRankingForAddToNotes;
  while (indexprogress < friends.size() && friends[indexprogress].score < 1) ++indexprogress;
  // After the last friend the display is hidden.
  const bool isShown = needAdd && indexprogress < friends.size();
  progressScore->object().SetActive(isShown);
  if (!isShown) return;
  const InfoPlayerInSong& next = friends[indexprogress];
  progressScore->Init(next.player_id, next.player_name, next.score);
  progressScore->AddAvatar(PictureOf(next.player_id));
  cacheScore = next.score;
}
