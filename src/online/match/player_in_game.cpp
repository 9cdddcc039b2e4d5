/*
 * Keeps a row of player places above the lanes in step with the room's player list. Setup hides
 * the surplus places and fills LastRank, and each Refresh then compares the room's present order
 * with LastRank, moves portraits, starts slides and emotions, and writes the new order back. Setup
 * has to run first, because Refresh handles no more players than LastRank holds. A place draws one
 * player and animates by itself in OnFrame. While another player is being watched, the controller
 * also reacts when that player is out and picks the next.
 */
#include "online/match/player_in_game.h"

#include <charconv>

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "online/lobby/seat_portrait.h"

using namespace Mutiplayer;

DESCRIBE(PlayerInGame) {
  field("frame", &PlayerInGame::frame).Required();
  field("position", &PlayerInGame::position).Required();
  field("score", &PlayerInGame::score).Required();
  field("rank", &PlayerInGame::rank).Required();
  field("rankImg", &PlayerInGame::rankImg).Required();
  // Not required: SetupRankImg shows no picture for a place beyond the list.
  field("rankSprite", &PlayerInGame::rankSprite);
  field("flash", &PlayerInGame::flash).Required();
  field("content", &PlayerInGame::content).Required();
  field("die", &PlayerInGame::die).Required();
  field("viewMeBtn", &PlayerInGame::viewMeBtn).Required();
  field("mine", &PlayerInGame::mine).Required();
  field("spectatorSprite", &PlayerInGame::spectatorSprite);
  field("emotionComp", &PlayerInGame::emotionComp).Required();
  field("emotionGfxComp", &PlayerInGame::emotionGfxComp).Required();
  method("ViewPlayer", &PlayerInGame::ViewPlayer);
}
DESCRIBE(PlayerInGameController) {
  field("listItem", &PlayerInGameController::listItem).Required();
  field("canvas", &PlayerInGameController::canvas).Required();
  field("group", &PlayerInGameController::group).Required();
  field("laneWidth", &PlayerInGameController::laneWidth);
}

namespace {

constexpr float kSlideTime = 0.25f;
constexpr float kLaneShare = 0.95f;  // that a place may take of its lane, on a long phone  // seconds
constexpr int kInFront = 25;         // above tiles, score and effects

// A status other than RUNNING, DIE and OUT_ROOM would pass neither this test nor HasEnded, so one
// can't be replaced by the negation of the other.
bool StillPlays(const ServerPlayerView& player) {
  return player.status == int(PLAYER_VIEW_STATUS::RUNNING);
}
bool HasEnded(const ServerPlayerView& player) {
  return player.status == int(PLAYER_VIEW_STATUS::DIE) || player.status == int(PLAYER_VIEW_STATUS::OUT_ROOM);
}

}  // namespace

// ---- A place

void PlayerInGame::OnCreated() {
  emotions_.emplace(*emotionComp, *emotionGfxComp);
  face_.portrait = frame->GetInChildren<PlayerPortrait>();
}
void PlayerInGame::OnEnabled() {
  MessageBus::Hear(MessageBusType::StopAllEmotes, this, &PlayerInGame::OnStopEmotes);
}

// The portrait is hung into this frame instead of being loaded again. Its player comes along in
// the same Face, so the Refresh that follows finds the picture already right and does not call
// Show.
void PlayerInGame::TakeFace(const Face& face) {
  face_ = face;
  face_.portrait->object().SetParent(frame.Get(), false);
}

// The number belongs to the place, not to the player, so it is set once in Setup and stays when
// portraits move. Place 0 takes the first sprite and reads "1".
void PlayerInGame::SetupRankImg(int place) {
  rankImg->sprite = size_t(place) < rankSprite.size() ? rankSprite[size_t(place)] : nullptr;
  position->SetText(std::to_string(place + 1));
}

void PlayerInGame::Refresh(const std::string& ownSid, const Player& player) {
  if (!player) return;
  const bool isMe = player->sid == ownSid;
  m_player = player;
  mine->SetActive(isMe);
  // This compares pointers, not sids: a new record object for the same player draws the portrait
  // again.
  if (face_.player != player) {
    face_.player = player;
    face_.portrait->Show(LookOf(*player, isMe));
  }
  UpdateStatus();
  // shownScore_ starts at -1, so a first score of 0 is still written; after that the text is
  // touched only on a change. Twelve characters hold any 32-bit int, whose longest form takes 11
  // with the sign.
  if (std::exchange(shownScore_, player->score) != player->score) {
    char text[12];
    const auto end = std::to_chars(text, std::end(text), player->score).ptr;
    score->SetText(std::string_view(text, size_t(end - text)));
  }
  if (std::exchange(shownRank_, player->battleRank) != player->battleRank) {
    rank->object().SetActive(player->battleRank > 0);
    rank->SetText(std::to_string(player->battleRank));
  }
  emotions_->UpdateSid(player->sid, player->rank);
  ShowSpectator();
  viewMeBtn->SetActive(!isMe && StillPlays(*player) && SpectatorMode::Current());
}

void PlayerInGame::UpdateStatus() {
  const bool isOut = HasEnded(*m_player);
  // Has to be asked before `die` is switched on below: its old state is what limits the emotion to
  // the moment the player goes out.
  if (isOut && !die->IsActive()) emotions_->ShowDieEmotion();
  die->SetActive(isOut);
}

void PlayerInGame::ShowSpectator() {
  const SpectatorMode* const watching = SpectatorMode::Current();
  // SIZE_MAX matches no index, so all sprites go dark when nobody is watching. DIE is tested
  // before the watched player, so a dead one shows sprite 2 even while still inspected.
  const size_t shown = !watching                                          ? SIZE_MAX
                       : m_player->status == int(PLAYER_VIEW_STATUS::DIE) ? 2
                       : watching->inspectedPlayer == m_player            ? 1
                                                                          : 0;
  for (size_t i = 0; i < spectatorSprite.size(); ++i) spectatorSprite[i]->SetActive(i == shown);
}

void PlayerInGame::ShowEmoticon(EmotionType type) {
  emotions_->ShowEmotion(type, true);
}
void PlayerInGame::ShowPassEmotion(EmotionType type) {
  if (!isStopEmotes && emotions_->MayPass()) ShowEmoticon(type);
}

// Moves the content at once, so that it isn't seen at its goal for a frame before the slide
// starts. The highest sibling index draws a rising place over those it passes.
void PlayerInGame::ComeFrom(float x, bool rises) {
  from_ = x;
  way_ = 0;
  Move(x);
  if (!rises) return;
  object().SetSiblingIndex(INT_MAX);
  flash->colour.a = 1;
}

// Only the content shifts; the place's own object keeps its position, which LayOut sets and
// Refresh measures from.
void PlayerInGame::Move(float x) {
  shift_ = x;
  const Vec3 place = content->LocalPosition();
  content->SetLocalPosition({x, place.y, place.z});
}

void PlayerInGame::OnFrame() {
  const float seconds = Time().DeltaTime();
  if (way_ < 1) {
    // Frames of 0.05 s add 0.2 each, so the slide ends after five. Halfway through, OutQuad gives
    // 0.75: a start of 100 has 25 left to go.
    way_ = std::min(way_ + seconds / kSlideTime, 1.0f);
    Move(from_ * (1 - Apply(Ease::OutQuad, way_)));
  }
  if (flash->colour.a > 0) flash->colour.a = std::max(flash->colour.a - seconds / (2 * kSlideTime), 0.0f);
  if (!isStopEmotes && m_player && StillPlays(*m_player) && !SpectatorMode::Current())
    emotions_->Tick(seconds);
  emotions_->Tick2(seconds);
}

// Pressing the player already watched does nothing, so it neither logs a switch nor starts another
// loading.
void PlayerInGame::ViewPlayer() {
  SpectatorMode* const watching = SpectatorMode::Current();
  if (!watching || !m_player || watching->inspectedPlayer == m_player) return;
  Orvane::Utils::AnalyticsHelper::Instance().LogSpectatorModeSwitch();
  watching->Watch(m_player);
}

// ---- All of them

void PlayerInGameController::OnEnabled() {
  ClientHandler::OnEnabled();
  MessageBus::Hear(MessageBusType::FakeDieOnline, this, &PlayerInGameController::OnFakeDie);
  if (const Ref<GamePlayCore> field = GamePlayCore::Instance())
    field->OnLaneSizeCalculated.Add(this, &PlayerInGameController::LayOut);
}
void PlayerInGameController::OnDisabled() {
  ClientHandler::OnDisabled();
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnLaneSizeCalculated.Remove(this, &PlayerInGameController::LayOut);
}

// Ranks start at 0, which Refresh reads as "none yet", so nobody laughs or cries on the first one.
// LayOut comes last because it counts the entries of LastRank.
void PlayerInGameController::Setup() {
  if (!Room()) return;
  const auto& players = Room()->list_player_view;
  LastRank.clear();
  for (size_t i = 0; i < listItem.size(); ++i) {
    listItem[i]->object().SetActive(i < players.size());
    if (i >= players.size()) continue;
    listItem[i]->SetupRankImg(int(i));
    LastRank.push_back({players[i]->sid});
  }
  LayOut();
}

void PlayerInGameController::TakePlaces(WaittingPanelControll& cards) {
  object().SetActive(true);
  Setup();
  Refresh();
  std::vector<Ref<SceneObject>> places;
  for (const Ref<PlayerInGame>& place : listItem) places.emplace_back(place->object());
  // Hidden through alpha, not switched off: the places stay active and laid out as targets for the
  // cards, and appear once the flight calls back. The controller may be gone by then, hence the
  // check of `self`.
  Show(false);
  cards.FlyTo(places, [self = Ref(this)] {
    if (self) self->Show(true);
  });
}

// One above each lane; fewer stand in the middle.
void PlayerInGameController::LayOut() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  const float lane = field ? field->tileSizeX : laneWidth;
  if (lane <= 0 || LastRank.empty()) return;
  const float unit = canvas->object().Scale().x, middle = canvas->object().Position().x;
  // Without a field the lanes are taken as centred on the canvas, and the first centre lies
  // (MAX_LANE - 1) / 2 lanes left of its middle.
  const float first = field ? field->LaneCentre(0) : middle - lane * float(GamePlayCore::MAX_LANE - 1) / 2;
  // Free lanes are split evenly. With four lanes, two players get 1 and stand on lanes 1 and 2
  // counted from 0; three get 0.5 and stand between lanes.
  const float before = float(GamePlayCore::MAX_LANE - int(LastRank.size())) / 2;
  for (size_t i = 0; i < LastRank.size(); ++i) {
    const float x = first + lane * (float(i) + before);
    SceneObject& place = listItem[i]->object();
    place.SetLocalPosition({(x - middle) / unit, place.LocalPosition().y});
    // A place only ever shrinks. A lane of 2 world units at a canvas scale of 0.01 is 200 canvas
    // units, of which 190 may be used, so a place 250 wide is scaled to 0.76.
    place.SetLocalScale(Vec2(1, 1) * std::min(1.0f, kLaneShare * lane / unit / RectOf(place).Width()));
  }
}

void PlayerInGameController::Refresh() {
  if (!Room()) return;
  const auto& players = Room()->list_player_view;
  // MAX_LANE is in the minimum because `before` is an array of that fixed size.
  const size_t count = std::min({players.size(), LastRank.size(), size_t(GamePlayCore::MAX_LANE)});
  // Where each one comes from, in the room's present order.
  struct Before {
    size_t place = SIZE_MAX;
    int rank = 0;
    float x = 0;
    PlayerInGame::Face face;
  };
  std::array<Before, GamePlayCore::MAX_LANE> before;
  // Everything is copied before anything moves, since the loops below overwrite faces and shifts.
  // Adding Shift() lets a place that is still sliding start again from where it is seen, not from
  // where it was heading.
  for (size_t i = 0; i < count; ++i) {
    const auto seen = std::ranges::find(LastRank, players[i]->sid, &Seen::sid);
    if (seen == LastRank.end()) continue;
    const size_t place = size_t(seen - LastRank.begin());
    before[i] = {place, seen->rank, listItem[place]->object().LocalPosition().x + listItem[place]->Shift(),
                 listItem[place]->face()};
  }

  // All change places, or none does.
  const std::span<const Before> moved(before.data(), count);
  // With a newcomer or a missing player the faces would not map one to one, and a frame could end
  // up with two portraits or none. In that case each place keeps its portrait and Refresh redraws
  // it for the new player.
  if (count == LastRank.size() &&
      std::ranges::none_of(moved, [](const Before& one) { return one.place == SIZE_MAX; })) {
    for (size_t i = 0; i < count; ++i) {
      if (before[i].place != i) listItem[i]->TakeFace(before[i].face);
    }
  }

  int out = 0;
  for (size_t i = 0; i < count; ++i) {
    const ServerPlayerView& player = *players[i];
    PlayerInGame& place = *listItem[i];
    const int rank = before[i].rank;
    // A lower rank is the better one: going from 2 to 3 cries, from 2 to 1 laughs.
    if (rank != 0 && player.status != int(PLAYER_VIEW_STATUS::DIE) && player.rank != rank)
      place.ShowPassEmotion(player.rank > rank ? EmotionType::Cry : EmotionType::Laughing);
    place.Refresh(Sid(), players[i]);
    // The offset is old position minus own position: coming from 300 to a place at 100 starts at
    // 200 and slides to 0. Place 2 to place 0 counts as rising.
    if (before[i].place != SIZE_MAX && before[i].place != i)
      place.ComeFrom(before[i].x - place.object().LocalPosition().x, before[i].place > i);
    out += HasEnded(player);
  }
  for (size_t i = 0; i < count; ++i) {
    if (LastRank[i].sid != players[i]->sid) LastRank[i].sid = players[i]->sid;
    LastRank[i].rank = players[i]->rank;
  }
  // One sound for each Refresh that finds a changed count, however many went out together.
  if (std::exchange(numUserDie, out) != out) AudioEffectManager::Instance()->PlayOnlineDeath();
  FollowWatched();
}

// The field loses with the watched player, once, and then shows another.
void PlayerInGameController::FollowWatched() {
  SpectatorMode* const watching = SpectatorMode::Current();
  if (!watching || !watching->inspectedPlayer || !HasEnded(*watching->inspectedPlayer)) return;
  // The watched player stays out through later refreshes, so the sid is remembered to tell the
  // field just once. It is stored before the call because FakeDieOnline announces the message that
  // OnFakeDie answers.
  if (fakedDeath_ == watching->inspectedPlayer->sid) return;
  fakedDeath_ = watching->inspectedPlayer->sid;
  watching->FakeDieOnline();
}

void PlayerInGameController::OnFakeDie(Message&) {
  WatchFirst(false);
}

bool PlayerInGameController::WatchFirst(bool now) {
  if (!Room()) return false;
  const auto& players = Room()->list_player_view;
  const auto first = std::ranges::find_if(players, [](const auto& player) { return StillPlays(*player); });
  SpectatorMode* const watching = SpectatorMode::Current();
  if (first == players.end() || !watching) return false;
  // Watch also starts the fake loading; ChangeTo merely swaps the player and leaves the field as
  // it is.
  now ? watching->Watch(*first) : watching->ChangeTo(*first);
  return true;
}

void PlayerInGameController::OnRoomEmo(const std::string& sid, int emotion) {
  if (!Room()) return;
  const auto& players = Room()->list_player_view;
  const auto who = std::ranges::find(players, sid, [](const auto& player) { return player->sid; });
  // When the sid is unknown this is players.size(), so the test for end() has to come before the
  // index is used.
  const size_t place = size_t(who - players.begin());
  if (who != players.end() && place < listItem.size() && listItem[place]->object().IsActive())
    listItem[place]->ShowEmoticon(EmotionType(emotion));
}

void PlayerInGameController::Show(bool shown) {
  group->alpha = shown ? 1 : 0;
}
void PlayerInGameController::BringToFront() {
  canvas->sortingOrder = kInFront;
  // The view buttons and spectator sprites depend on SpectatorMode::Current(), so they are brought
  // up to date here without waiting for the next sync.
  Refresh();
}
