/*
 * Shows the rules of the tournament on one tab and the prizes of its places on the other. OnSet
 * opens the rules, collects the prizes from tournament() and hands the list a callback, which
 * fills a TournamentInfoRankRewardView for the index it is asked for. The callback reads rewards_,
 * so that vector has to stay as it is while the list is in use.
 */
#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/tournaments/tournament_rows.h"
#include "rankings/tournaments/tournament_samples.h"

// What a place wins.
class TournamentInfoRankRewardView : public Component {
 public:
  Ref<TournamentBadge> rank;
  Ref<SceneObject> rewards;
  void Setdata(const std::vector<QuestReward>& band, int index) {
    // The list counts from 0 and the badge from 1, so index 0 shows as place 1.
    rank->Show(index + 1);
    ShowRewards(*rewards, band);
  }
};

// How the tournament goes, and what its places win.
class TournamentInfoPopup : public SVView {
 public:
  Ref<SceneObject> ruleObj, rewardObj;
  Ref<RecyclingList> loopListView;
  Ref<Toggle> playBtn, rewardBtn;

  void OnSet(const Any& data) override;
  void ChangeTab(int tab);  // 0 has the rules
  // Only the toggle that goes on changes the tab. The one that goes off is ignored, so a switch
  // from one to the other is handled once.
  void OnPlayTab(bool isOn) { isOn ? ChangeTab(0) : void(); }
  void OnRewardTab(bool isOn) { isOn ? ChangeTab(1) : void(); }

  void ShowSample();
  void ShowSamplePrizes();

 private:
  std::vector<std::vector<QuestReward>> rewards_;  // as the list showed them first
};

DESCRIBE(TournamentInfoRankRewardView) {
  field("rank", &TournamentInfoRankRewardView::rank).Required();
  field("rewards", &TournamentInfoRankRewardView::rewards).Required();
}
DESCRIBE(TournamentInfoPopup) {
  using Popup = TournamentInfoPopup;
  base<SVView>();
  field("ruleObj", &Popup::ruleObj).Required();
  field("rewardObj", &Popup::rewardObj).Required();
  field("loopListView", &Popup::loopListView).Required();
  field("playBtn", &Popup::playBtn).Required();
  field("rewardBtn", &Popup::rewardBtn).Required();
  method("OnClose", &Popup::OnClose);
  method("OnPlayTab", &Popup::OnPlayTab);
  method("OnRewardTab", &Popup::OnRewardTab);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSamplePrizes", &Popup::ShowSamplePrizes);
}

void TournamentInfoPopup::OnSet(const Any&) {
  constexpr int kPlaces = 20;
  ChangeTab(0);
  // Prizes found on an earlier opening stay. If there were none, rewards_ is still empty and the
  // next opening looks again.
  if (!rewards_.empty()) return;
  for (int place = 0; place < kPlaces; ++place) {
    if (const auto* const prize = tournament().PrizeOf(place)) rewards_.push_back(*prize);
  }
  loopListView->Show(int(rewards_.size()), [this](int index) {
    SceneObject& row = loopListView->Take("rankReward");
    row.Get<TournamentInfoRankRewardView>()->Setdata(rewards_[size_t(index)], index);
    return &row;
  });
}

void TournamentInfoPopup::ChangeTab(int tab) {
  ruleObj->SetActive(tab == 0);
  rewardObj->SetActive(tab == 1);
  (tab == 0 ? playBtn : rewardBtn)->SetOn(true);
}

void TournamentInfoPopup::ShowSample() {
  ShowTournamentForSample(7, "Clara", 48200);
  OnSet({});
}
void TournamentInfoPopup::ShowSamplePrizes() {
  ChangeTab(1);
}
