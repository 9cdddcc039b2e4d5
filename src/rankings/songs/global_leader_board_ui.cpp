/*
 * Runs a panel with two boards, the friends' on tab 0 and the global one on tab 1. Whenever it is
 * enabled it refreshes its buttons and loads the board of the current tab. The friends' board is
 * read at once from LevelRankingService, while the global one arrives through a callback. Both end
 * in the list and in the player's own row, and the panel keeps them, because sharing builds its
 * rows from the kept copies.
 */
#include "rankings/songs/global_leader_board_ui.h"

#include "actions/actions.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "navigation/messages/sample_texts.h"
#include "playerdata/player_data_service.h"
#include "rankings/share/social_post.h"
#include "rewards/notifications_manager.h"

DESCRIBE(GlobalLeaderBoard_UI) {
  using Panel = GlobalLeaderBoard_UI;
  field("listView", &Panel::listView).Required();
  field("me", &Panel::me).Required();
  field("tabs", &Panel::tabs).Required();
  field("tabButtons", &Panel::tabButtons).Required();
  field("btnShare", &Panel::btnShare).Required();
  field("fanPage", &Panel::fanPage).Required();
  method("TabFriend", &Panel::TabFriend);
  method("TabGlobal", &Panel::TabGlobal);
  method("MoveScrollToMeAndShare", &Panel::MoveScrollToMeAndShare);
  method("GoToFanPage", &Panel::GoToFanPage);
  method("ShowSample", &Panel::ShowSample);
  method("ShowSampleLong", &Panel::ShowSampleLong);
  method("ShowSampleEmpty", &Panel::ShowSampleEmpty);
}

void GlobalLeaderBoard_UI::OnCreated() {
  listView->again.Add(this, [this] { LoadGlobalBoard(true); });
}
void GlobalLeaderBoard_UI::OnEnabled() {
  MessageBus::Hear(MessageBusType::FinishSyncLevelRanking, this, &GlobalLeaderBoard_UI::OnNews);
  RefeshData();
}

void GlobalLeaderBoard_UI::RefeshData() {
  btnShare->SetActive(SocialPost::IsOpen());
  fanPage->SetActive(!ConfigManager::Instance()->configsFrb->FAN_PAGE_URL.empty());
  const bool hasFriends = LevelRankingService::Instance()->IsInit();
  tabs->SetActive(hasFriends);
  // Without friends the global board is forced. ChangeTab stores that choice, so the panel stays
  // on tab 1 when friends become available later, until the tab is changed.
  ChangeTab(hasFriends ? tab_ : 1);
  preferences().SetInt("VIEW_LEADERBOARD", 0);
  NotificationsManager::Instance().CheckNotifi(NotificationType::G2_leaderBoard);
}

// tab_ is set before loading, since the callback of the global board compares it to decide whether
// to draw.
void GlobalLeaderBoard_UI::ChangeTab(int tab) {
  tab_ = tab;
  for (int i = 0; i < int(tabButtons.size()); ++i) tabButtons[size_t(i)]->SetActive(i == tab);
  tab == 0 ? LoadFriendsBoard() : LoadGlobalBoard(false);
}

// A place of 0 or less means that the player has none: InitUIMe is still told, but no number is
// written.
void GlobalLeaderBoard_UI::ShowRankMe(int place) {
  me->InitUIMe(place);
  if (place > 0) me->place->SetText(ConvertNumToText(place));
}

// Whole millions only, with the rest cut off: 999999 is written in full, and 1234567 becomes "1M".
std::string GlobalLeaderBoard_UI::ConvertNumToText(int number) {
  constexpr int kMillion = 1'000'000;
  return number < kMillion ? std::to_string(number) : std::to_string(number / kMillion) + "M";
}

void GlobalLeaderBoard_UI::ReloadFriendBoard() {
  if (tab_ == 0) LoadFriendsBoard();
}
void GlobalLeaderBoard_UI::LoadFriendsBoard() {
  const LevelRankingService& service = *LevelRankingService::Instance();
  listFriends_.clear();
  if (service.playerMe()) listFriends_ = service.infoAllSong().GetDescFriendList(*service.playerMe());
  // The search gives an index from 0, so 1 is added to make it a place. A player who is not in the
  // list gets -1.
  const auto own = std::ranges::find_if(listFriends_, RankRow::IsPlayer, &OnePlayerRankingData::id);
  ShowRankMe(own == listFriends_.end() ? -1 : int(own - listFriends_.begin()) + 1);
  listView->InitData(listFriends_);
}

// The board that the service knows is shown at once; a newer one serves the next opening.
void GlobalLeaderBoard_UI::LoadGlobalBoard(bool again) {
  // The list and the player's own row are reset first, so that nothing of the friends' board stays
  // visible during the wait.
  listView->ShowState(StateRequestServer::PROGRESS);
  ShowRankMe(-1);
  question_.Renew();
  // `board` is null when none could be had. One that came is kept even if the player has changed
  // tabs meanwhile, but it is drawn only on tab 1, or a late answer would replace the friends'
  // list.
  const auto take = question_.Answer(*this, [this](const GlobalRankingData* board) {
    if (board) listGlobal_ = *board;
    if (tab_ != 1) return;
    board ? ShowGlobalBoard(*board) : listView->ShowState(StateRequestServer::ERROR);
  });
  LevelRankingService& service = *LevelRankingService::Instance();
  // Read before the first call, which may itself bring the board. The second call has no callback,
  // so its result does not change the list while someone reads it.
  const bool isKnown = service.globalRankingData().has_value();
  service.GetGlobalRankingData(false, 100, 0, take, again);
  if (isKnown) service.GetGlobalRankingData(true, 100, 0);
}

void GlobalLeaderBoard_UI::ShowGlobalBoard(const GlobalRankingData& board) {
  ShowRankMe(board.index_me);
  listView->InitData(board.data);
}

// ---- Its buttons

void GlobalLeaderBoard_UI::MoveScrollToMeAndShare() {
  std::vector<RawDataUserShare> board;
  ptrdiff_t player = -1;
  // Rank and player index both come from the rows added so far, so entries have to be added in the
  // order of their places.
  const auto add = [&](const std::string& id, const std::string& name, int crowns, int level) {
    if (RankRow::IsPlayer(id)) player = std::ssize(board);
    board.push_back(
        {.rank = int(board.size()) + 1, .fbId = id, .name = name, .totalCrown = crowns, .level = level});
  };
  if (tab_ == 0) {
    for (const OnePlayerRankingData& one : listFriends_) add(one.id, one.name, one.totalCrown, one.level);
    // A friends' board without the player is not shared: emptied, it makes ShareBoard show its
    // message instead.
    if (player < 0) board.clear();
    return SocialPost::ShareBoard({.totalFriends = int(board.size()), .myRank = int(player) + 1},
                                  TYPESCENESHARE::friendLeaderboard, board, player);
  }
  for (const GlobalRankingPlayer& one : listGlobal_.data)
    add(one.user_id, one.user_name, one.total_crown, one.level);
  // The place comes from the service and may lie beyond the rows that were loaded. Then `player`
  // stays -1 and the top three are shared, still with the right myRank.
  SocialPost::ShareBoard({.myRank = listGlobal_.index_me}, TYPESCENESHARE::globalLeaderboard, board, player);
}

void GlobalLeaderBoard_UI::GoToFanPage() {
  preferences().SetInt("DidClickedLikeFanpageButton", 1);
  Orvane::ActionSystem::OpenPage(ConfigManager::Instance()->configsFrb->FAN_PAGE_URL);
}

// ---- Samples

void GlobalLeaderBoard_UI::ShowSampleBoard(bool isLong) {
  // Renewed so that the sample belongs to a new question and not to a request made before it.
  question_.Renew();
  Profile().username = "Robert";
  tabs->SetActive(true);
  btnShare->SetActive(true);
  tab_ = 1;
  for (int i = 0; i < 2; ++i) tabButtons[size_t(i)]->SetActive(i == 1);
  listGlobal_ = {.index_me = isLong ? 1234567 : 12};
  // Names and countries repeat after eight, so both sample lists need at least eight entries.
  // Crowns fall by 7 a row, from 320 to 47 in the short sample.
  for (int i = 0; i < 40; ++i)
    listGlobal_.data.push_back({.user_id = "sample",
                                .user_name = isLong ? SampleTexts::kLongTitle : SampleTexts::kNames[i % 8],
                                .level = 99 - i,
                                .total_crown = (isLong ? 1234567 : 320) - 7 * i,
                                .country = SampleTexts::kCountries[i % 8]});
  ShowGlobalBoard(listGlobal_);
}
void GlobalLeaderBoard_UI::ShowSampleEmpty() {
  question_.Renew();
  tab_ = 1;
  ShowGlobalBoard({});
}
