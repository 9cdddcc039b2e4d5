/*
 * Runs a song's board with two tabs. OnSet takes the song and empties the screen;
 * ChangeTabLevelRanking then fills the list, for friends at once from what LevelRankingService
 * holds, for everybody by a request whose answer comes through question_. Either way Take keeps
 * the rows for sharing before the list gets them. tab_ is the tab that was last filled or asked
 * for, and -1 stands for none.
 */
#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/holder/home_tab.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_controller.h"
#include "playerdata/player_data_service.h"
#include "rankings/latest_question.h"
#include "rankings/share/social_post.h"
#include "rankings/songs/list_view_item_controll.h"
#include "session/multiplier_system.h"
#include "ui/lists/scroll_view_tab_home.h"
#include "ui/text/move_text_box.h"

// The older screen with a song's board. It asks nothing until a tab is chosen, and has no row for the player
// alone.
class LevelRanking2 : public SSController {
 public:
  Ref<MoveTextBox> songName;
  Ref<ListViewItemControll> list;
  std::vector<Ref<Orvane::FilterTab>> tabs;  // friends, everybody
  Ref<SceneObject> btnShare;

  void OnCreated() override {
    SSController::OnCreated();
    // The list can ask for another try; that is passed on to the service as again, where a change
    // of tab passes false.
    list->again.Add(this, [this] { GetGlobalLevelRanking(true); });
  }
  void OnEnabled() override {
    SSController::OnEnabled();
    MessageBus::Hear(MessageBusType::FinishSyncLevelRanking, this, &LevelRanking2::OnFinishSyncLevelRanking);
  }
  void OnSet(const Any& data) override;
  void TabFriend() { ChangeTabLevelRanking(0); }
  void TabGlobal() { ChangeTabLevelRanking(1); }
  void ShareScreenshot();
  void GoLeaderBoard() { Leave(MergeSceneType::LEADERBOARD); }
  void CloseScene() { Leave(MergeSceneType::SONGLIST); }
  void OnKeyBack() override { CloseScene(); }
  void ShowSample();

 private:
  static void Leave(MergeSceneType tab) {
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, tab);
  }
  void ChangeTabLevelRanking(int tab);
  void MarkTab(int tab) {
    for (int i = 0; i < int(tabs.size()); ++i) tabs[size_t(i)]->SetActive(i == tab);
  }
  void OnFinishSyncLevelRanking(Message&) {
    // Everybody's board stays as it is. In the other cases, also when no tab has been chosen yet,
    // the friends' tab is filled.
    if (tab_ == 1) return;
    // Without this, ChangeTabLevelRanking would return early, since tab 0 may be the present one.
    tab_ = -1;  // to fill it anew
    ChangeTabLevelRanking(0);
  }
  void GetGlobalLevelRanking(bool again);
  // Their rows, as they would be shared.
  void Take(std::vector<RawDataUserShare> rows);

  std::shared_ptr<ConfigSongDataItem> song_;
  int tab_ = -1;
  LatestQuestion question_;
  std::vector<RawDataUserShare> rows_;
};

DESCRIBE(LevelRanking2) {
  base<SSController>();
  field("songName", &LevelRanking2::songName).Required();
  field("list", &LevelRanking2::list).Required();
  field("tabs", &LevelRanking2::tabs).Required();
  field("btnShare", &LevelRanking2::btnShare).Required();
  method("TabFriend", &LevelRanking2::TabFriend);
  method("TabGlobal", &LevelRanking2::TabGlobal);
  method("ShareScreenshot", &LevelRanking2::ShareScreenshot);
  method("GoLeaderBoard", &LevelRanking2::GoLeaderBoard);
  method("CloseScene", &LevelRanking2::CloseScene);
  method("ShowSample", &LevelRanking2::ShowSample);
}

void LevelRanking2::OnSet(const Any& data) {
  // Data without a song falls back to the one set before. That may still be null, so the name is
  // checked for it.
  song_ = data.Or(song_);
  songName->SetPlainText(song_ ? song_->songName : "");
  tab_ = -1;
  btnShare->SetActive(false);
  // The first tab looks chosen while tab_ is -1, so a tap on either one, the marked one too, still
  // fills the list.
  MarkTab(0);
  list->Clear();
}

void LevelRanking2::ChangeTabLevelRanking(int tab) {
  // Past this line song_ is set, which the rest of the method and GetGlobalLevelRanking rely on.
  if (!song_ || tab == tab_) return;
  tab_ = tab;
  MarkTab(tab);
  if (tab == 1) {
    GetGlobalLevelRanking(false);
    return Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("LeadboardSong_click");
  }
  const auto friends =
      LevelRankingService::Instance()->infoAllSong().GetListPlayerBySongId(song_->GetCorrectSongId());
  std::vector<RawDataUserShare> rows;
  // Friends are ranked by their place in the list: the first is made while rows is empty and gets
  // 0 + 1 = 1. The global rows below bring their own rank.
  for (const InfoPlayerInSong& one : friends)
    rows.push_back(
        {.rank = int(rows.size()) + 1, .fbId = one.player_id, .name = one.player_name, .score = one.score});
  Take(std::move(rows));
  list->InitSongData(friends);
}

void LevelRanking2::GetGlobalLevelRanking(bool again) {
  // Shown before asking: should the answer come while AskSongBoard still runs, this would
  // otherwise cover its rows.
  list->ShowState(StateRequestServer::PROGRESS);
  // Going to everybody, to friends and back leaves two requests open, say numbers 1 and 2. When
  // the first is answered the number is already 2, so only the second fills the list.
  question_.Renew();
  const auto take = question_.Answer(*this, [this](const SongRankingGlobal* board) {
    // Neither the friends' tab nor OnSet renews the question, so an answer can still arrive after
    // them; the tab has to be compared as well.
    if (tab_ != 1) return;
    // An empty board is shown as an error, just like none at all.
    if (!board || board->data.empty()) return list->ShowState(StateRequestServer::ERROR);
    std::vector<RawDataUserShare> rows;
    for (const UserGlobalBySong& one : board->data)
      rows.push_back(
          {.rank = one.rank, .fbId = one.facebook_id, .name = one.facebook_name, .score = one.score});
    Take(std::move(rows));
    list->InitSongData(board->data);
  });
  LevelRankingService::Instance()->AskSongBoard(LevelRankingService::BoardOf(*song_), again, take);
}

void LevelRanking2::Take(std::vector<RawDataUserShare> rows) {
  rows_ = std::move(rows);
  // Sharing needs the player's own data for this song, not a row on the board, so ShareScreenshot
  // must also cope with a player who isn't in rows_.
  btnShare->SetActive(SocialPost::IsOpen() && PlayerDataService::Instance()->GetSongData(song_.get()));
}

void LevelRanking2::ShareScreenshot() {
  // The rank counts from 1 on the friends' tab, the index from 0: the third friend is shared as
  // myRank 3 and index 2. A player who isn't there gives -1 for both, and no rows.
  const auto own = std::ranges::find_if(rows_, RankRow::IsPlayer, &RawDataUserShare::fbId);
  const bool isThere = own != rows_.end();
  SocialPost::ShareBoard(
      {.songName = song_->songName, .myRank = isThere ? own->rank : -1},
      tab_ == 0 ? TYPESCENESHARE::friendSongLeaderboard : TYPESCENESHARE::globalSongLeaderboard,
      isThere ? rows_ : std::vector<RawDataUserShare>(), isThere ? own - rows_.begin() : -1);
}

void LevelRanking2::ShowSample() {
  // Fills the view alone: song_, tab_ and rows_ stay as they were.
  songName->SetPlainText("Ode to Joy");
  MarkTab(0);
  list->InitSongData(std::vector<InfoPlayerInSong>{
      {.player_id = "1", .player_name = "Clara", .score = 1640, .star = 3, .crown = 2, .country = "de"},
      {.player_id = "2", .player_name = "Antonin", .score = 1200, .star = 3, .country = "cz"}});
}
