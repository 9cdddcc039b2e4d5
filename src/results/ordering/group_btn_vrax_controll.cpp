/*
 * Puts up to three extra buttons on a result screen in a given order and reports what was shown
 * and pressed. SetupItem keeps the order it shows, each press adds a name to clickItem, and
 * LogEventWhenLeft sends both together. OnEnabled clears the presses, so the report has to go out
 * before the group is enabled again. Buttons are known by the numbers 0, 2, 3 and 4, which Place
 * turns into positions in lists without a gap.
 */
#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "rankings/songs/level_ranking_service.h"
#include "results/ordering/vrax_analytics.h"
#include "session/global_service.h"
#include "ui/text/text_orv.h"

using Orvane::Utils::AnalyticsHelper;

// Buttons for more after a song, in an order of the player's own.
class GroupBtnVraxControll : public Component {
 public:
  Ref<SceneObject> groupOld;                 // the usual ones
  std::vector<Ref<SceneObject>> lstItemBtn;  // by their numbers; there is none for 1
  std::vector<Ref<SceneObject>> lstPos;      // three places
  Ref<TextOrv> lbLevelRanking;               // the place among friends, in place of signing in

  void SetupItem(const std::optional<VRAXAnalytics::Order>& order) {
    // No order becomes an empty list: this group is hidden, the usual one shows, and the report
    // has no items.
    cacheListIndex = order.value_or(VRAXAnalytics::Order());
    object().SetActive(order.has_value());
    if (groupOld) groupOld->SetActive(!order);
    // All go dark first, so a button from an earlier order doesn't stay beside the new ones.
    for (const Ref<SceneObject>& button : lstItemBtn) button->SetActive(false);
    // Cut in the kept list itself, so the report names only buttons that had a place.
    if (cacheListIndex.size() > lstPos.size()) cacheListIndex.resize(lstPos.size());
    for (size_t i = 0; i < cacheListIndex.size(); ++i) {
      SceneObject& button = *lstItemBtn.at(Place(cacheListIndex[i]));
      // The parent comes first, because the zero position below is meant relative to the new
      // place.
      button.SetParent(lstPos[i].Get());
      button.SetLocalPosition({});
      button.SetActive(true);
    }
  }

  void ShowVideoReward() {
    AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "ResultScene", "diamond_result");
    // Notes the press, whatever becomes of the video.
    Note(2);
  }
  void OpenOnlineMode() {
    Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
    // When that scene is already the current one, only its tab is switched; otherwise the scene is
    // opened with the tab as its data.
    if (screens.CurrentScene() == Scenes::MergeSceneUI_1) {
      LogInfo("OpenOnlineMenu open cur scene");
      AskedByNavigation().openHomeTab(MergeSceneType::ONLINE);
      AnalyticsHelper::Instance().LogNormalAnalytic("MP_Click", "from", "Result");
    } else {
      LogInfo("OpenOnlineMenu open new scene");
      screens.OpenScene(Scenes::MergeSceneUI_1, MergeSceneType::ONLINE, true);
    }
    Note(3);
  }
  void ShowLeaderBoard() {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::LevelRanking,
                                                  GlobalService::Instance()->CurrentSongPlay());
    Note(4);
  }

  void RefreshLevelRanking() {
    const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
    // Ranks count from 0 and a negative one means none, also when there is no song. Rank 0 is
    // written "1" and hides the icon; -1 leaves the text empty and shows it.
    const int rank = song ? LevelRankingService::Instance()->GetRankMeBySong(song->GetCorrectSongId()) : -1;
    lbLevelRanking->SetText(rank < 0 ? "" : std::to_string(rank + 1));
    lbLevelRanking->object().parent()->Find("Icon")->SetActive(rank < 0);
  }

  // What was shown and pressed.
  void LogEventWhenLeft() {
    // Places beyond the order give an empty text, so the three items are sent even for a shorter
    // order.
    const auto item = [&](size_t i) { return i < cacheListIndex.size() ? Name(cacheListIndex[i]) : ""; };
    std::string order;
    // The order 3, 0, 2 is sent as "3,0,2": the numbers of the buttons, not their scores.
    for (const int index : cacheListIndex) order += (order.empty() ? "" : ",") + std::to_string(index);
    AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
        "result_screen_item", {{"item_1", item(0)},
                               {"item_2", item(1)},
                               {"item_3", item(2)},
                               {"clicked_item", clickItem.empty() ? "no_click" : clickItem},
                               {"vrax_predicted_probs", order}});
  }

  void OnEnabled() override {
    clickItem.clear();
    RefreshLevelRanking();
  }
  void ShowSample() { SetupItem(VRAXAnalytics::Order{3, 0, 2}); }
  void ShowSampleEmpty() { SetupItem(VRAXAnalytics::Order{2}); }

 private:
  // 0, 2, 3 and 4 become 0, 1, 2 and 3. lstItemBtn and kNames both follow this sequence, so they
  // have to change together.
  static size_t Place(int index) { return size_t(index == 0 ? 0 : index - 1); }
  static const char* Name(int index) {
    static constexpr const char* kNames[] = {"is_FB_login_all", "is_VideoAds_Show", "is_Battle_Mode_play",
                                             "is_LeadboardSong_click"};
    return kNames[Place(index)];
  }
  // Presses are strung together in their order, repeats included: 3 and then 4 give
  // "is_Battle_Mode_play,is_LeadboardSong_click".
  void Note(int index) { clickItem += (clickItem.empty() ? "" : ",") + std::string(Name(index)); }

  VRAXAnalytics::Order cacheListIndex;
  std::string clickItem;
};

DESCRIBE(GroupBtnVraxControll) {
  using Group = GroupBtnVraxControll;
  field("groupOld", &Group::groupOld);
  field("lstItemBtn", &Group::lstItemBtn).Required();
  field("lstPos", &Group::lstPos).Required();
  field("lbLevelRanking", &Group::lbLevelRanking).Required();
  method("ShowVideoReward", &Group::ShowVideoReward);
  method("OpenOnlineMode", &Group::OpenOnlineMode);
  method("ShowLeaderBoard", &Group::ShowLeaderBoard);
  method("LogEventWhenLeft", &Group::LogEventWhenLeft);
  method("ShowSample", &Group::ShowSample);
  method("ShowSampleEmpty", &Group::ShowSampleEmpty);
}
