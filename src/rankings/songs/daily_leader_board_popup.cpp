/*
 * Lists up to ten players of one challenge, as a cloud function returns them. OnSet stores the
 * challenge's name and asks, and the list's `again` event repeats the request with the same name.
 * The answer either becomes rows and a title with the time left, or puts the list in its error
 * state. The samples feed a made-up answer through the same display code.
 */
#include "base/bus/message_bus.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/view_stack/sv_view.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "rankings/latest_question.h"
#include "rankings/songs/list_view_item_controll.h"
#include "ui/text/fill_text.h"

// The best players of a challenge, and how long it still lasts. It opens with the challenge's name.
class DailyLeaderBoardPopup : public SVView {
 public:
  Ref<TextOrv> title;
  Ref<ListViewItemControll> listTopRank;

  void OnCreated() override {
    listTopRank->again.Add(this, [this] { HandleLeaderBoard(); });
  }
  void OnSet(const Any& challenge) override;

  void ShowSample() { ShowSamplePlayers(10, "Clara", 12840); }
  void ShowSampleLong() { ShowSamplePlayers(10, SampleTexts::kLongTitle, 9876543); }
  void ShowSampleEmpty() { ShowSamplePlayers(0, "", 0); }

 private:
  void HandleLeaderBoard();
  void ShowLeaderBoard(const engine::Json& answer);
  void ShowSamplePlayers(int count, const std::string& name, int score);

  std::string challenge_;
  LatestQuestion question_;
};

DESCRIBE(DailyLeaderBoardPopup) {
  using Popup = DailyLeaderBoardPopup;
  base<SVView>();
  field("title", &Popup::title).Required();
  field("listTopRank", &Popup::listTopRank).Required();
  method("OnClose", &Popup::OnClose);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}

// The name is stored first because the request and the reading of the answer both use it. The
// title set here is what stays if no time left arrives.
void DailyLeaderBoardPopup::OnSet(const Any& challenge) {
  challenge_ = challenge.Or(std::string());
  title->SetText(Localization::Get("ChallengeBoard"));
  HandleLeaderBoard();
}

void DailyLeaderBoardPopup::HandleLeaderBoard() {
  listTopRank->ShowState(StateRequestServer::PROGRESS);
  const engine::Json asked = engine::Json::Object({{"challengeTypes", engine::Json::Array({challenge_})}});
  question_.Renew();
  const auto take = question_.Answer(*this, [this](const CloudTask<engine::Json>& task) {
    const engine::Json& answer = task.Result().result;
    // An empty answer counts as a failure too, so the player gets the error state and not a list
    // without rows.
    if (!task.IsFaulted() && task.Result().code == 0 && !answer.empty()) return ShowLeaderBoard(answer);
    LogError("AddScore error " + task.Fault() + task.Result().error);
    listTopRank->ShowState(StateRequestServer::ERROR);
  });
  ParseCloudClient::CallCloudFunctionAsync<engine::Json>("GetChallengeLeader", asked)->ContinueWith(take);
}

void DailyLeaderBoardPopup::ShowLeaderBoard(const engine::Json& answer) {
  constexpr size_t kShown = 10;
  // "3-12" is split into "3" and "12", which fill text "201". With fewer than two parts the title
  // stays as it is.
  const std::vector<std::string> days = Split(answer["leftDay"].AsText(), '-');
  if (days.size() > 1) title->SetText(FillText("201", days));
  std::vector<RankRow::Facts> rows;
  for (const engine::Json& player : answer[challenge_].items()) {
    // Entries that are no objects are passed over without using up a place, since places are
    // counted from the rows made so far. Once there are ten rows the rest are passed over as well.
    if (!player.IsObject() || rows.size() == kShown) continue;
    const engine::Json& told = player["score"];
    // The score may come as text or as a number. Text that cannot be read as a number counts as 0.
    const int64_t score = told.IsText() ? ParseInt(told.AsText()).value_or(0) : told.AsInt();
    const std::string& picture = player["fbAvatar"].AsText();
    rows.push_back({.place = int(rows.size()) + 1,
                    .id = player["facebook_id"].AsText(),
                    .name = player["fbUsername"].AsText(),
                    .figure = std::to_string(score),
                    .picture = picture.starts_with("http") ? picture : ""});
  }
  listTopRank->InitSongData(std::move(rows));
}

// Scores go in as text, 77 apart, so 12840 is followed by 12763. The players are stored under
// challenge_, where ShowLeaderBoard looks for them.
void DailyLeaderBoardPopup::ShowSamplePlayers(int count, const std::string& name, int score) {
  question_.Renew();
  engine::Json players = engine::Json::Array();
  for (int i = 0; i < count; ++i)
    players.Add(engine::Json::Object({{"fbUsername", name}, {"score", std::to_string(score - 77 * i)}}));
  ShowLeaderBoard(engine::Json::Object({{"leftDay", "3-12"}, {challenge_, std::move(players)}}));
}
