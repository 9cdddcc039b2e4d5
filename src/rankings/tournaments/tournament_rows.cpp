/*
 * Fills the badge of a place, the row of a player and the touch on a reward. Badge and row both
 * choose their pictures by Tournament::ClassOf, so each list of sprites needs an entry for every
 * class that it returns; at() throws if one is lacking. A row keeps its reward and a callback
 * until its gift is touched.
 */
#include "rankings/tournaments/tournament_rows.h"

#include "playerdata/player_data_service.h"
#include "ui/toast_message.h"

DESCRIBE(TournamentBadge) {
  field("rankImg", &TournamentBadge::rankImg).Required();
  field("textRank", &TournamentBadge::textRank).Required();
  field("badges", &TournamentBadge::badges).Required();
}
DESCRIBE(TournamentRankItemView) {
  using Row = TournamentRankItemView;
  base<RankRow>();
  field("rankNumberObject", &Row::rankNumberObject).Required();
  field("gift", &Row::gift).Required();
  field("gifts", &Row::gifts).Required();
  method("OpenRewardPopup", &Row::OpenRewardPopup);
}
DESCRIBE(TournamentInfoRewardItemView) {
  base<QuestRewardView>();
  method("OnClicked", &TournamentInfoRewardItemView::OnClicked);
}

void TournamentBadge::Show(int rank) {
  Show(rank, rank > 0 ? std::to_string(rank) : "");
}
void TournamentBadge::Show(int rank, const std::string& text) {
  rankImg->sprite = badges.at(size_t(Tournament::ClassOf(rank)));
  textRank->SetText(text);
}

// A row can be filled again for another player, so each call sets every part anew, the hidden ones
// too.
void TournamentRankItemView::SetRankData(const APITournamentResponse::TournamentPlayerRank& player,
                                         const std::vector<QuestReward>* reward, int index, ShowGift onGift) {
  const PlayerDataModel& me = Profile();
  const bool isMe = player.appsflyer_id == me.appsflyer_id;
  const bool isOwnName = isMe && !me.tournamentUsername.empty();
  // For the player's own row the profile's name and id go before those in the ranks, unless they
  // are empty.
  Show({.place = index + 1,
        .id = isMe && !me.facebook_id.empty() ? me.facebook_id : player.facebook_id,
        .name = isOwnName ? me.tournamentUsername : player.name,
        .figure = std::to_string(player.score),
        .isMe = isMe});
  // Classes with a medal give a negative number, and no number object is lit. With three medals,
  // class 3 gives 0 and lights the first object, class 4 the second.
  const int its = Tournament::ClassOf(index + 1), beyondMedals = its - int(medals.size());
  for (int i = 0; i < int(rankNumberObject.size()); ++i)
    rankNumberObject[size_t(i)]->SetActive(i == beyondMedals);
  // The reward is copied, so the pointer need not last beyond this call.
  tournamentReward = reward ? *reward : std::vector<QuestReward>();
  gift->object().parent()->SetActive(!tournamentReward.empty());
  gift->sprite = gifts.at(size_t(its));
  cbOnClick = std::move(onGift);
}

void TournamentRankItemView::OpenRewardPopup() {
  if (!tournamentReward.empty() && cbOnClick) cbOnClick(tournamentReward, RectOf(gift->object()));
}

void TournamentInfoRewardItemView::OnClicked() {
  constexpr float kShare = 0.6f;  // of the time that a message stays
  Orvane::Playlist::UI::ToastMessage::ShowText(Data().GetDescription(), kShare);
}
