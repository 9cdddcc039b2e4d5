/*
 * Switches between an invitation to sign in and a few rows around the player. Both messages lead
 * to SetActive, which puts the invitation back; RefeshListUser replaces it by rows if the player
 * is in the list.
 */
#include "rankings/older/leader_board_home.h"

#include "playerdata/player_data_service.h"

DESCRIBE(LeaderBoardHome) {
  field("login", &LeaderBoardHome::login).Required();
  field("data", &LeaderBoardHome::data).Required();
  field("watingAnim", &LeaderBoardHome::watingAnim).Required();
  field("listItem", &LeaderBoardHome::listItem).Required();
  method("ShowSample", &LeaderBoardHome::ShowSample);
}
DESCRIBE(ItemLeaderBoard) {
  field("ldBoardHome", &ItemLeaderBoard::ldBoardHome).Required();
}

void LeaderBoardHome::OnEnabled() {
  for (const MessageBusType news :
       {MessageBusType::FinishSyncLevelRanking, MessageBusType::FacebookLoginFailed})
    MessageBus::Hear(news, this, &LeaderBoardHome::OnNews);
}

void LeaderBoardHome::SetActive() {
  login->SetActive(true);
  data->SetActive(false);
  watingAnim->SetActive(false);
}

void LeaderBoardHome::RefeshListUser(const std::vector<OnePlayerRankingData>& friends) {
  const auto own = std::ranges::find_if(friends, RankRow::IsPlayer, &OnePlayerRankingData::id);
  const bool isThere = own != friends.end();
  // For an empty list last wraps round to the largest size_t, but isThere is false then and is
  // tested first wherever last is used.
  const size_t place = size_t(own - friends.begin()), last = friends.size() - 1;
  // Of six friends, place 3 gives first 2 and the rows 2 to 4, place 5 gives 3 to 5, and place 0
  // gives 0 to 2. In a list of two, min makes it 1 - 1 = 0 instead of going below zero.
  const size_t first = !isThere || place == 0 ? 0
                       : place < last         ? place - 1
                                              : last - std::min<size_t>(last, 2);
  for (size_t i = 0; i < listItem.size(); ++i) {
    const bool isShown = isThere && first + i <= last;
    listItem[i]->object().SetActive(isShown);
    if (isShown) listItem[i]->InitUI(int(first + i) + 1, friends[first + i]);
  }
  login->SetActive(!isThere);
  data->SetActive(isThere);
}

void LeaderBoardHome::ShowSample() {
  Profile().facebook_id = "me";
  RefeshListUser({{.id = "a", .name = "Clara", .level = 20, .totalCrown = 99},
                  {.id = "me", .name = "Antonin", .level = 18, .totalCrown = 84},
                  {.id = "b", .name = "Nadia", .level = 17, .totalCrown = 80}});
}
