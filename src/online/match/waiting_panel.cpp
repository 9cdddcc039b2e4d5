/*
 * Shows the players of a room as cards while they wait, with the seconds that are left.
 * RefreshSyncUI copies the room's players into the cards by index and hides the cards left over.
 * FlyTo ends the wait: it stops the countdown, moves the cards to their new places, switches the
 * panel off and then calls the function it was given.
 */
#include "online/match/waiting_panel.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "online/lobby/seat_portrait.h"
#include "ui/effects/fade_group.h"

using namespace Mutiplayer;

DESCRIBE(PlayerItemView) {
  field("stateWait", &PlayerItemView::stateWait);
  field("stateReady", &PlayerItemView::stateReady);
  field("portrait", &PlayerItemView::portrait).Required();
  field("playerName", &PlayerItemView::playerName).Required();
  field("rank", &PlayerItemView::rank).Required();
  field("light", &PlayerItemView::light).Required();
}
DESCRIBE(WaittingPanelControll) {
  field("listPlayerOnline", &WaittingPanelControll::listPlayerOnline).Required();
  field("timerTxt", &WaittingPanelControll::timerTxt).Required();
  field("waitTime", &WaittingPanelControll::waitTime);
  field("rest", &WaittingPanelControll::rest).Required();
  field("column", &WaittingPanelControll::column).Required();
}

namespace {
constexpr float kFlight = 0.35f;
constexpr float kBreath = 2.4f, kDim = 0.45f,
                kDeep = 0.2f;  // seconds of one; how opaque, and by how much that changes
}  // namespace

void PlayerItemView::InitUI(const std::string& ownSid, const Player& player) {
  if (object().IsActive() != bool(player)) object().SetActive(bool(player));
  if (!player) return;
  // A player who is running, has died or has left the room counts as ready too; just WAIT does
  // not.
  isReady_ = player->status != int(PLAYER_VIEW_STATUS::WAIT);
  playerName->SetPlainText(NameOf(*player));
  for (const Ref<SceneObject>& part : stateWait) part->SetActive(!isReady_);
  for (const Ref<SceneObject>& part : stateReady) part->SetActive(isReady_);
  portrait->Show(LookOf(*player, player->sid == ownSid));
  rank->object().parent()->SetActive(player->battleRank > 0);
  rank->SetText(std::to_string(player->battleRank));
}

void PlayerItemView::OnFrame() {
  const double turn = Time().RealTime() / kBreath * 2 * std::numbers::pi;
  // The sine swings between -1 and 1, so a waiting card's light goes from 0.25 to 0.65 and back
  // within 2.4 seconds.
  light->alpha = isReady_ ? 1 : kDim + kDeep * float(std::sin(turn));
}

void WaittingPanelControll::OnEnabled() {
  timerTxt->SetText(std::to_string(waitTime));
  StartRoutine(IECountDown());
}

// What follows is the server's to say.
Routine WaittingPanelControll::IECountDown() {
  // waitTime itself is counted down, so a panel that is switched off and on again goes on from the
  // seconds left, not from 35.
  while (waitTime >= 1) {
    co_await Seconds(1);
    timerTxt->SetText(std::to_string(--waitTime));
  }
}

void WaittingPanelControll::RefreshSyncUI() {
  if (!Room()) return roomIsGone();
  object().SetActive(true);
  const auto& players = Room()->list_player_view;
  for (size_t i = 0; i < listPlayerOnline.size(); ++i)
    listPlayerOnline[i]->InitUI(Sid(), i < players.size() ? players[i] : nullptr);
}

void WaittingPanelControll::FlyTo(const std::vector<Ref<SceneObject>>& places, std::function<void()> then) {
  // A hidden panel has nothing to animate, so the caller goes on at once.
  if (!object().IsActiveInHierarchy()) return then();
  StopAllRoutines();
  StartRoutine(Fly(places, std::move(then)));
}

Routine WaittingPanelControll::Fly(std::vector<Ref<SceneObject>> places, std::function<void()> then) {
  FadeGroup(*rest, 0, kFlight);
  // The layout places the cards itself and would work against the tweens.
  column->SetEnabled(false);
  for (size_t i = 0; i < std::min(places.size(), listPlayerOnline.size()); ++i) {
    SceneObject& card = listPlayerOnline[i]->object();
    if (!card.IsActive()) continue;
    // Widths are compared as drawn: a place 100 wide and a card 400 wide, both at scale 1, give
    // 0.25.
    const float shrunk =
        RectOf(*places[i]).Width() * places[i]->Scale().x / (RectOf(card).Width() * card.Scale().x);
    TweenPosition(card, places[i]->Position(), kFlight);
    TweenScale(card, shrunk, kFlight);
  }
  co_await Seconds(kFlight);
  object().SetActive(false);
  then();
}
