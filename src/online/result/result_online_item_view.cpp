/*
 * Shows one player of a battle: place, name, picture, score and state. While others play,
 * RefreshItem takes the newest figures and OnFrame lets the score run towards them. At the end
 * ShowRubyResult decides what the place brings and how the row looks, and ComeToRest moves it into
 * its final form. SetIndex has to come before both, since the look of the row depends on the
 * place. StandAt is called by the owner of the rows and slides this one to its height.
 */
#include "online/result/result_online_item_view.h"

#include <charconv>

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "online/lobby/seat_portrait.h"
#include "online/match/spectator_mode.h"
#include "playerdata/player_data_service.h"
#include "session/sign_in.h"

using namespace Mutiplayer;

DESCRIBE(ResultOnlineItemView) {
  using Row = ResultOnlineItemView;
  field("lbScore", &Row::lbScore).Required();
  field("lbIndex", &Row::lbIndex).Required();
  field("rank", &Row::rank).Required();
  field("lbCupShow", &Row::lbCupShow).Required();
  field("lbName", &Row::lbName).Required();
  field("portrait", &Row::portrait).Required();
  field("statusVS", &Row::statusVS).Required();
  field("loginObj", &Row::loginObj).Required();
  field("cupObj", &Row::cupObj).Required();
  field("noPoints", &Row::noPoints).Required();
  field("viewMeBtn", &Row::viewMeBtn).Required();
  field("mine", &Row::mine).Required();
  field("figures", &Row::figures).Required();
  field("flash", &Row::flash).Required();
  field("sweep", &Row::sweep).Required();
  field("shards", &Row::shards).Required();
  method("ViewPlayer", &Row::ViewPlayer);
  method("SignInHere", &Row::SignInHere);
}

namespace {

constexpr float kCountTime = 0.2f, kRowSlide = 0.25f;  // seconds
constexpr float kEdge = 20;                            // from the figures to the right
constexpr const char* kPlaces[] = {"1st", "2nd", "3rd", "4th"};

}  // namespace

// Places outside 1 to 4 have no label and are left blank.
void ResultOnlineItemView::SetIndex(int place) {
  if (std::exchange(index, place) == place) return;
  lbIndex->SetText(place >= 1 && place <= 4 ? Localization::Get(kPlaces[place - 1]) : "");
}

// ---- While others play

void ResultOnlineItemView::RefreshItem(const std::string& ownSid, const Player& player) {
  if (!player) return;
  // It has to be known before UpdateStatus and ShowWho, which treat the player's own row
  // differently.
  isMe = player->sid == ownSid;
  SetScore(player->score);
  UpdateStatus(*player);
  // Compared before m_player is replaced. Name and picture are set again only for another player,
  // while score and state are taken over each time.
  const bool isSame = m_player && m_player->sid == player->sid;
  m_player = player;
  if (!isSame) ShowWho(*player);
}

void ResultOnlineItemView::SetScore(int score) {
  if (cacheScore == score) return;
  // INT_MIN stands for no score yet: the first one is shown at once. Later ones take 0.2 seconds
  // whatever the distance, so going from 100 to 300 runs at 1000 a second.
  if (cacheScore == INT_MIN) shownScore_ = float(score);
  cacheScore = score;
  scoreStep_ = (float(score) - shownScore_) / kCountTime;
}

void ResultOnlineItemView::UpdateStatus(const ServerPlayerView& player) {
  using enum PLAYER_VIEW_STATUS;
  cacheStatus = player.status;
  const bool isRunning = player.status == int(RUNNING);
  SetState(isRunning                        ? (index == 1 ? "Top" : "Running")
           : player.status == int(DIE)      ? "Die"
           : player.status == int(OUT_ROOM) ? "Out"
                                            : "Normal");
  // Nobody watches themselves, and only a player who still runs can be watched, where there is a
  // spectator mode.
  const bool canWatch = !isMe && isRunning && SpectatorMode::Current();
  if (canWatch != viewMeBtn->IsActive()) ShowButton(*viewMeBtn, canWatch);
}

// The figures make room for it.
void ResultOnlineItemView::ShowButton(SceneObject& button, bool shown) {
  button.SetActive(shown);
  // A button 60 wide puts the figures at -80, and a hidden one at -20.
  RectOf(*figures).position.x = -kEdge - (shown ? RectOf(button).Width() : 0);
}

void ResultOnlineItemView::SetState(const char* state) {
  if (statusVS->stateName() != state) statusVS->SetState(state);
}

void ResultOnlineItemView::ShowWho(const ServerPlayerView& player) {
  mine->SetActive(isMe);
  lbName->SetPlainText(isMe ? Localization::Get("You") : NameOf(player));
  portrait->Show(LookOf(player, isMe));
  // A player without a battle rank, 0 or less, gets no badge at all.
  rank->object().parent()->SetActive(player.battleRank > 0);
  rank->SetText(std::to_string(player.battleRank));
}

void ResultOnlineItemView::ShowSignedIn() {
  const std::string& account = Profile().facebook_id;
  if (account.empty() || !m_player) return;
  PlayerLook look = LookOf(*m_player, true);
  look.userId = account;
  portrait->Show(look);
  // What the place brings stands where it was offered.
  if (loginObj->IsActive() || noPoints->IsActive()) cupObj->SetActive(true);
  // Hidden only after the line above has asked whether they were shown; the other way round the
  // cup would never appear.
  noPoints->SetActive(false);
  ShowButton(*loginObj, false);
}

// ---- The end

void ResultOnlineItemView::ShowRubyResult(const Player& player, size_t players, int points) {
  // If the place brings points, an account sees the cup. The player's own row as a guest offers to
  // sign in, or shows noPoints where signing in isn't possible. Another guest's row shows none of
  // these.
  ShowButton(*viewMeBtn, false);
  const bool isGuest = LookOf(*player, isMe).IsGuest();
  const bool brings = player->score > 0 && points > 0;
  lbCupShow->SetText("+" + std::to_string(points));
  cupObj->SetActive(brings && !isGuest);
  ShowButton(*loginObj, isMe && WillOfferSignIn(*player, points));
  noPoints->SetActive(brings && isGuest && isMe && !loginObj->IsActive());

  // Nobody is shown as lost where all have ended.
  if (player->status != int(PLAYER_VIEW_STATUS::OUT_ROOM)) SetState("Normal");
  // Without a point there is no special look, not even for the first place.
  if (player->score < 1) return;
  const std::vector<int>& coins = ConfigManager::Instance()->configsFrb->coinForOnlie;
  if (index == 1) SetState("Top");
  // Needs a place that earns coins and at least as many players as the list has entries: with
  // three entries, the second of two players stays "Normal".
  if (index > 1 && size_t(index) <= coins.size() && coins[size_t(index) - 1] > 0 && players >= coins.size())
    SetState("Placed");
}

// Only an account keeps what the place brings in the season.
bool ResultOnlineItemView::WillOfferSignIn(const ServerPlayerView& own, int points) {
  return own.score > 0 && points > 0 && LookOf(own, true).IsGuest() && GameConfigFirebase::useFacebookLogin();
}

void ResultOnlineItemView::SignInHere() {
  SignIn("result");
}

void ResultOnlineItemView::ComeToRest(float delay) {
  constexpr float kSmall = 0.97f, kRest = 0.25f, kLit = 0.35f, kFade = 0.9f, kWay = 420, kRun = 0.9f,
                  kRise = 14;
  // The row starts slightly small and springs to full size after its delay. The points begin to
  // rise and fade in only when that is done.
  object().SetLocalScale(kSmall);
  TweenScale(object(), 1, kRest).SetDelay(delay).SetEase(Ease::OutBack);
  if (cupObj->IsActive()) {
    lbCupShow->colour.a = 0;
    TweenNumber(*lbCupShow, 0, 1, kRest, [this](float way) {
      RectOf(lbCupShow->object()).position.y = -kRise * (1 - way);
      lbCupShow->colour.a = way;
    }).SetDelay(delay + kRest);
  }
  // The winner's row lights up, if it has points, and the sweep is kept for the player's own win.
  // The owner has refreshed the row before, so m_player is set.
  if (index != 1 || m_player->score < 1) return;
  TweenNumber(*flash, kLit, 0, kFade, [this](float alpha) { flash->colour.a = alpha; }).SetDelay(delay);
  if (!isMe) return;
  sweep->object().parent()->SetActive(true);
  TweenNumber(*sweep, -kWay, kWay, kRun, [this](float x) { RectOf(sweep->object()).position.x = x; })
      .SetDelay(delay)
      .SetEase(Ease::InOutSine)
      .OnComplete([this] { sweep->object().parent()->SetActive(false); });
}

// ---- Motion

void ResultOnlineItemView::StandAt(float y, bool isRising) {
  UiRect& place = RectOf(object());
  // The first time there is nowhere to slide from, so the row is simply put in its place.
  if (!std::exchange(isPlaced_, true)) {
    place.position.y = y;
    return;
  }
  // A slide still under way is ended, or two would write the same height. The new one starts from
  // wherever the row is now, so it doesn't jump.
  KillTweens(place);
  if (isRising) object().SetSiblingIndex(INT_MAX);
  TweenNumber(place, place.position.y, y, kRowSlide, [&place](float now) { place.position.y = now; });
}

void ResultOnlineItemView::OnFrame() {
  const float left = float(cacheScore) - shownScore_, step = scoreStep_ * Time().DeltaTime();
  // Near the goal the step would overshoot, so the score is set to it exactly: at 290 on the way
  // to 300, a step of 16 gives 300.
  shownScore_ = std::abs(left) <= std::abs(step) ? float(cacheScore) : shownScore_ + step;
  const int shown = int(std::lround(shownScore_));
  // Most frames don't change the rounded number, and then the label isn't written again.
  if (cacheScore == INT_MIN || std::exchange(writtenScore_, shown) == shown) return;
  // The longest int, -2147483648, has 11 characters. to_chars adds no end mark, so the length is
  // passed along.
  char text[12];
  const auto end = std::to_chars(text, std::end(text), shown).ptr;
  lbScore->SetText(std::string_view(text, size_t(end - text)));
}
