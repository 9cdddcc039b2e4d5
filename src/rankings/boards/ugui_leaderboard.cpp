/*
 * Fills one board and the player's own row from two separate requests, made anew when the screen
 * is enabled, when the tab or the sort order changes, and when a new name or avatar is announced.
 * All these ways end in RefreshData, which renews question_, resets the own row and then asks.
 * Rows are kept as view models in _leaderBoardItems, from which the recycling list draws. In place
 * of the list, one of three objects can stand: loading, empty or failed.
 */
#include "analytics/analytics_helper.h"
#include "catalogue/assets/resources_manager.h"
#include "engine/data/describe.h"
#include "engine/ui/recycling_list.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rankings/boards/leaderboard_item.h"
#include "rankings/boards/leaderboard_services.h"
#include "rankings/latest_question.h"
#include "rankings/profile/user_profile_services.h"
#include "ui/lists/scroll_view_tab_home.h"

using Orvane::LeaderboardItemViewModel, Orvane::LeaderboardSortSelectionManager;

// The boards of all players, for the world and for the player's country. The player's own row stays at the
// foot.
class UGUI_Leaderboard : public Component {
 public:
  Ref<RecyclingList> _loopListView;
  std::vector<Ref<Orvane::FilterTab>> _listTabs;  // the world, the country
  Ref<Image> countryFlag;
  // This is the row component; LeaderboardItem without the namespace is the server's entry, which
  // MapLeaderboardItemToViewModel turns into what a row shows.
  Ref<Orvane::LeaderboardItem> _leaderboardItemSelf;
  Ref<SceneObject> _loadingIndicator, empty, failed;

  void OnTabChange(int index);
  void OnSortSelectionClick() {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::LeaderboardSortSelectionPopup);
  }
  void RefreshData();

  void OnEnabled() override;
  void OnDisabled() override;

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleEmpty() { ShowRows({}); }
  void ShowSampleFailed();

 private:
  using Items = LeaderboardServices::Items;
  static constexpr const char* kPattern = "LeaderBoardItem";

  void LoadLeaderboard(const std::string& metric, const std::string& region);
  void LoadMyRank(const std::string& metric, const std::string& region);
  void UpdateMyRank(int rank, float rankPercentage);
  void ShowRows(std::vector<LeaderboardItemViewModel> rows);
  void ShowState(const Ref<SceneObject>& state);  // in place of the list, or none
  void OnSorted(Orvane::LeaderboardSortCriteria) { RefreshData(); }
  void OnIdentity(Message&) { RefreshData(); }
  static LeaderboardItemViewModel MapLeaderboardItemToViewModel(const LeaderboardItem& entry);

  std::vector<LeaderboardItemViewModel> _leaderBoardItems;
  int _currentTabId = 0;
  LatestQuestion question_;
  std::vector<DelayedCall> engagements_;  // one for each board that was read
};

DESCRIBE(UGUI_Leaderboard) {
  using Screen = UGUI_Leaderboard;
  field("_loopListView", &Screen::_loopListView).Required();
  field("_listTabs", &Screen::_listTabs).Required();
  field("countryFlag", &Screen::countryFlag).Required();
  field("_leaderboardItemSelf", &Screen::_leaderboardItemSelf).Required();
  field("_loadingIndicator", &Screen::_loadingIndicator).Required();
  field("empty", &Screen::empty).Required();
  field("failed", &Screen::failed).Required();
  method("OnTabChange", &Screen::OnTabChange);
  method("OnSortSelectionClick", &Screen::OnSortSelectionClick);
  method("RefreshData", &Screen::RefreshData);
  method("ShowSample", &Screen::ShowSample);
  method("ShowSampleLong", &Screen::ShowSampleLong);
  method("ShowSampleEmpty", &Screen::ShowSampleEmpty);
  method("ShowSampleFailed", &Screen::ShowSampleFailed);
}

void UGUI_Leaderboard::OnEnabled() {
  LeaderboardSortSelectionManager& sorting = *LeaderboardSortSelectionManager::Instance();
  sorting.OnSortCriteriaChanged.Remove(this, &UGUI_Leaderboard::OnSorted);
  sorting.OnSortCriteriaChanged.Add(this, &UGUI_Leaderboard::OnSorted);
  for (const MessageBusType news : {MessageBusType::SetUsername, MessageBusType::SetUserAvatar})
    MessageBus::Hear(news, this, &UGUI_Leaderboard::OnIdentity);
  const std::string& country = Profile().country;
  // Without a known country there is no second board: its tab is hidden and the world is chosen,
  // even if the country's tab was open before. Otherwise the last tab is taken up again. _listTabs
  // must hold at least two tabs.
  _listTabs[1]->object().SetActive(!country.empty());
  if (!country.empty()) countryFlag->sprite = Orvane::ResourcesManager::Instance()->GetCountryFlag(country);
  OnTabChange(country.empty() ? 0 : _currentTabId);
}

void UGUI_Leaderboard::OnDisabled() {
  question_.Renew();
  // The list is emptied and its calls are stopped, so a board left before its three seconds are
  // over is not logged.
  for (DelayedCall& engagement : std::exchange(engagements_, {})) engagement.Stop();
}

void UGUI_Leaderboard::OnTabChange(int index) {
  // The index is stored first because RefreshData picks the region by it.
  _currentTabId = index;
  for (int i = 0; i < int(_listTabs.size()); ++i) _listTabs[size_t(i)]->SetActive(i == index);
  RefreshData();
}

void UGUI_Leaderboard::RefreshData() {
  // Renewing comes before the two requests, so that their answers are bound to the new question.
  question_.Renew();
  const std::string region = _currentTabId == 0 ? LeaderboardServices::kWorld : Profile().country;
  const std::string metric =
      FactsOf(LeaderboardSortSelectionManager::Instance()->CurrentSortCriteria()).metric;
  // The own row is reset before asking: a known board answers within the call, and a later reset
  // would wipe the rank just shown.
  UpdateMyRank(-1, 1);
  LoadLeaderboard(metric, region);
  LoadMyRank(metric, region);
}

// ---- The board

void UGUI_Leaderboard::LoadLeaderboard(const std::string& metric, const std::string& region) {
  // The indicator goes up before the request for the same reason, or it would replace a board that
  // was answered at once.
  ShowState(_loadingIndicator);
  const auto take = [this](const Items& entries) {
    std::vector<LeaderboardItemViewModel> rows;
    for (const LeaderboardItem& entry : entries) rows.push_back(MapLeaderboardItemToViewModel(entry));
    ShowRows(std::move(rows));
    constexpr float kEngagedAfter = 3;  // seconds
    // Each answer, an empty board too, starts its own timer, and a change of tab or sorting does
    // not stop it. Two boards read in quick succession count as two engagements if the screen
    // stays.
    engagements_.push_back(CallLater(
        kEngagedAfter, [] { Orvane::Utils::AnalyticsHelper::Instance().LogLeaderboardEngagement(); },
        {.owner = this}));
  };
  const auto fail = question_.Answer(*this, [this] { ShowState(failed); });
  // The log stands outside the part wrapped by question_, so it does not depend on whether the
  // screen still takes the answer.
  const auto tell = [fail](const std::string& error) {
    LogError(error);
    fail();
  };
  LeaderboardServices::Instance()->GetLeaderboard(metric, region, false, question_.Answer(*this, take), tell);
}

LeaderboardItemViewModel UGUI_Leaderboard::MapLeaderboardItemToViewModel(const LeaderboardItem& entry) {
  // For the player's own entry only the rank and the percentage are taken from the server; the
  // rest is left to OfPlayer.
  if (entry.firebaseId == UserProfileServices::Instance()->FirebaseId())
    return LeaderboardItemViewModel::OfPlayer(entry.rank, entry.rankPercentage);
  const CustomInfo& info = entry.customInfo;
  // The sort order is stored in the row when it is mapped, so a change of sorting needs new rows,
  // which OnSorted brings by reloading.
  return {.Rank = entry.rank,
          .Username = entry.name,
          .AvatarId = entry.avatar,
          .Level = info.level,
          .Star = info.star,
          .Crown = info.crown,
          .Score = info.score,
          .UniqueSongPlayed = info.uniqueSongPlayed,
          .CountryCode = entry.region,
          .RankPercentage = entry.rankPercentage,
          .LeaderboardSortCriteria = LeaderboardSortSelectionManager::Instance()->CurrentSortCriteria()};
}

void UGUI_Leaderboard::ShowRows(std::vector<LeaderboardItemViewModel> rows) {
  // The rows are stored before the list is shown, since its callback reads them by index. They
  // must stay in the member as long as the list can ask for a row.
  _leaderBoardItems = std::move(rows);
  ShowState(_leaderBoardItems.empty() ? empty : nullptr);
  _loopListView->Show(int(_leaderBoardItems.size()), [this](int index) {
    SceneObject& row = _loopListView->Take(kPattern);
    row.Get<Orvane::LeaderboardItem>()->SetLeaderboardItemViewModel(_leaderBoardItems[size_t(index)], false,
                                                                    false);
    return &row;
  });
}

void UGUI_Leaderboard::ShowState(const Ref<SceneObject>& state) {
  // A null state equals none of the three, so all go off and the list comes on; with a state
  // given, the list is hidden.
  for (const Ref<SceneObject>& one : {_loadingIndicator, empty, failed}) one->SetActive(one == state);
  _loopListView->object().SetActive(!state);
}

// ---- The player's own place

void UGUI_Leaderboard::LoadMyRank(const std::string& metric, const std::string& region) {
  const auto take = [this](const Items& own) {
    // Without an own entry the row keeps the -1 and 1 set by RefreshData, as it does after an
    // error.
    if (!own.empty()) UpdateMyRank(own[0].rank, own[0].rankPercentage);
  };
  const auto fail = [](const std::string& error) {
    LogError("An error occurred while loading the rank: " + error);
  };
  LeaderboardServices::Instance()->GetLeaderboard(metric, region, true, question_.Answer(*this, take), fail);
}

void UGUI_Leaderboard::UpdateMyRank(int rank, float rankPercentage) {
  _leaderboardItemSelf->SetLeaderboardItemViewModel(LeaderboardItemViewModel::OfPlayer(rank, rankPercentage),
                                                    false, true);
}

// ---- Samples

void UGUI_Leaderboard::ShowSample() {
  std::vector<LeaderboardItemViewModel> rows;
  // The row with i = 4 has rank 5 and is marked as the player's, in step with the own row set
  // below. Stars fall from 900 to 81, and avatars run 1, 8, 15, 2 and so on within 1 to 20.
  for (int i = 0; i < 40; ++i)
    rows.push_back({.Rank = i + 1,
                    .Username = SampleTexts::kNames[i % 8],
                    .AvatarId = "avatar_" + std::to_string(i * 7 % 20 + 1),
                    .Level = 40 - i,
                    .Star = 900 - 21 * i,
                    .CountryCode = SampleTexts::kCountries[i % 8],
                    .IsSelf = i == 4});
  ShowRows(std::move(rows));
  UpdateMyRank(5, 0.01f);
}

void UGUI_Leaderboard::ShowSampleLong() {
  ShowSample();
  // A copy is changed, and ShowRows then puts it in place of the member. Ranks become 996 to 1035,
  // so the fifth row is the first with four digits.
  std::vector<LeaderboardItemViewModel> rows = _leaderBoardItems;
  for (LeaderboardItemViewModel& row : rows) {
    row.Username = SampleTexts::kLongTitle;
    row.Rank += 995;
    row.RankPercentage = 0.24f;
    row.Score = 1234567890;
    row.LeaderboardSortCriteria = Orvane::LeaderboardSortCriteria::HighestScore;
  }
  ShowRows(std::move(rows));
}

void UGUI_Leaderboard::ShowSampleFailed() {
  ShowState(failed);
}
