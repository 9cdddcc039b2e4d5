/*
 * Chooses the button order by the player's experiment option and keeps the counts that the ranking
 * model works from. Sent analytics events arrive in CountEvent, which raises numbers in the
 * model's record, and Save writes that record to a file. GetData draws an order, reuses a kept
 * one, or sends the record and answers with the order from an earlier reply. Except for orders
 * drawn from the start, all this waits until a day has passed since IsOpen was first called.
 */
#include "results/ordering/vrax_analytics.h"

#include "analytics/dispatch.h"
#include "base/files/file_utilities.h"
#include "config/abtest/abtest_controller.h"
#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "rankings/ranking_questions.h"

namespace {

// The variable is there for its initializer, which registers the start step.
[[maybe_unused]] const bool notesSongBoards = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByRankings().noteSongBoard = VRAXAnalytics::SetLeadboardSong_click;
});

constexpr const char* kOrderFile = "VRAX_DATA_LOCAL";
constexpr const char* kFirstAsked = "TIME_LEFT_FOR_VRAX";
constexpr const char* kDrawnOrder = "VRAX_GROUP_2_DATA";
constexpr const char* kModelOrder = "VRAX_CACHE_LIST";
constexpr const char* kModelAnswer = "VRAX_DATA_SERVER";

enum OrderTest { kByModel = 0, kDrawnOnce = 1, kDrawnAnew = 2, kDrawnFromTheStart = 3 };
// A negative option means that the player is outside the experiment.
int OrderOption() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_VRAX_GROUP);
}

std::string JoinOrder(const VRAXAnalytics::Order& order, char between) {
  std::string text;
  for (const int index : order) text += (text.empty() ? "" : std::string(1, between)) + std::to_string(index);
  return text;
}
// None where a part is no number.
std::optional<VRAXAnalytics::Order> SplitOrder(const std::string& text, char between) {
  VRAXAnalytics::Order order;
  for (const std::string& part : Split(text, between)) {
    const auto number = ParseInt(part);
    if (!number) return std::nullopt;
    order.push_back(int(*number));
  }
  return order;
}

}  // namespace

void VRAXAnalytics::Begin() {
  if (OrderOption() >= 0) Instance();
}

void VRAXAnalytics::OnCreated() {
  timeStart = Time().LocalNow();
  analyticsDispatch().onSent.Add(this, [this](const std::string& name, const Orvane::Utils::Params& params) {
    CountEvent(name, params);
  });
}

VRAXModel* VRAXAnalytics::Model() {
  // Loaded at the first need and then kept. A file that can't be loaded counts as empty text.
  if (!model_ && OrderOption() >= 0)
    model_ = VRAXModel::FromText(FileUtilities::LoadFile(kOrderFile).value_or(""));
  return model_ ? &*model_ : nullptr;
}

// The first call also starts the day, by storing the time. Whole hours are compared: 86399 seconds
// are 23 hours and still closed, 86400 are 24 and open. True also means that Model() isn't null,
// which LogEngagement relies on.
bool VRAXAnalytics::IsOpen() {
  constexpr int64_t kHour = 3600, kDay = 24;
  const int now = int(UnixSeconds(Time().UtcNow()));
  if (preferences().GetInt(kFirstAsked, -1) < 0) preferences().SetInt(kFirstAsked, now);
  return (now - preferences().GetInt(kFirstAsked)) / kHour >= kDay && Model();
}

// ---- Counting

void VRAXAnalytics::CountEvent(std::string name, const Orvane::Utils::Params& parameters) {
  // Model() is asked first, so events of players outside the experiment don't start the day.
  if (!Model() || !IsOpen()) return;
  std::ranges::replace_if(
      name, [](char c) { return c == ' ' || c == '-'; }, '_');
  // These are counted by package: "Coin_exchange_Life" with the package "small" raises
  // "count_Coin_exchange_Life_small".
  if (name == "Coin_exchange_Diamond" || name == "Coin_exchange_Life") {
    const auto package = std::ranges::find(parameters, "Package", &Orvane::Utils::Param::name);
    if (package != parameters.end()) name += "_" + package->value.ToText();
  }
  // Events without a number in the record are passed over.
  if (int* const count = Model()->Find("count_" + name)) ++*count;
}

void VRAXAnalytics::LogEngagement() {
  // Until the day is over timeStart stays put, so the first sum after it reaches back to
  // OnCreated. After that it moves on with each call, and no second is counted twice.
  if (!IsOpen()) return;
  const LocalTime now = Time().LocalNow();
  *Model()->Find("sum_engagement_time_sec") += int(now.SecondsSince(timeStart));
  timeStart = now;
}

void VRAXAnalytics::SetBattleModePlay() {
  preferences().SetInt("VRAX_IS_BATTLE_MODE_PLAY", 1);
}
void VRAXAnalytics::SetLeadboardSong_click() {
  preferences().SetInt("VRAX_IS_LEADERBOARD_SONG_CLICK", 1);
}

void VRAXAnalytics::Save() {
  if (!Model()) return;
  // Comes before the writing, so that the file includes the time up to now.
  LogEngagement();
  FileUtilities::SaveFile(Model()->ToText(), kOrderFile);
}

// ---- The model's order

void VRAXAnalytics::SendData() {
  // Needs an open experiment, as Model() is dereferenced below; GetData has checked that.
  LogEngagement();
  const auto take = [this](const std::optional<std::string>& text) {
    OnCompleteGetDataAws(text.value_or(""));
  };
  AswPOST().SendAmasonS3Request(Model()->ToText(), take, this);
}

void VRAXAnalytics::OnCompleteGetDataAws(const std::string& serverData) {
  if (serverData.empty()) return;
  preferences().SetText(kModelAnswer, serverData);
  std::vector<float> scores;
  const Json answer = Json::Parse(serverData).value;
  for (const Json& score : answer["outputs"]["output"]["floatVal"].items())
    scores.push_back(float(score.AsNumber()));
  // Scores are read up to index 4, so at least five are needed.
  if (scores.size() <= size_t(Leadboard_INDEX)) return;  // the order that there was holds
  indexTop3Item = GetIndexTop3(scores);
  preferences().SetText(kModelOrder, JoinOrder(indexTop3Item, '_'));
}

VRAXAnalytics::Order VRAXAnalytics::GetIndexTop3(const std::vector<float>& scores) {
  // Signing in and the song's ranking share a place.
  const bool isLogin = scores.at(FB_LOGIN_INDEX) > scores.at(Leadboard_INDEX);
  // With scores 0.6, 0.9, 0.1, 0.4, 0.3 signing in beats the ranking, 0.6 to 0.3, so 0, 2 and 3
  // are sorted into 0, 3, 2. The score at 1 isn't used, as no button has that number. Equal scores
  // keep the lower number first.
  Order order{isLogin ? FB_LOGIN_INDEX : 2, isLogin ? 2 : 3, isLogin ? 3 : Leadboard_INDEX};
  std::ranges::stable_sort(order, std::greater(), [&](int index) { return scores[size_t(index)]; });
  return order;
}

// ---- Drawn orders

VRAXAnalytics::Order VRAXAnalytics::DrawOrder() {
  indexTop3Item = {0, 2, 3};
  Dice().Shuffle(indexTop3Item);
  return indexTop3Item;
}

VRAXAnalytics::Order VRAXAnalytics::KeptOrder() {
  const auto kept = SplitOrder(preferences().GetText(kDrawnOrder), '-');
  const auto isCandidate = [](int index) { return index == 0 || index == 2 || index == 3; };
  // A stored order counts only with three numbers out of 0, 2 and 3. Otherwise a new one is drawn
  // and stored, and later calls find that one.
  if (kept && kept->size() == 3 && std::ranges::all_of(*kept, isCandidate)) return indexTop3Item = *kept;
  preferences().SetText(kDrawnOrder, JoinOrder(DrawOrder(), '-'));
  return indexTop3Item;
}

void VRAXAnalytics::GetData(const std::function<void(const std::optional<Order>&)>& result) {
  const int option = OrderOption();
  if (option < 0) return;
  // Asked before IsOpen, because this option doesn't wait for the day to pass.
  if (option == kDrawnFromTheStart) return result(DrawOrder());
  if (!IsOpen()) return result(std::nullopt);
  if (option == kDrawnOnce) return result(KeptOrder());
  if (option == kDrawnAnew) return result(DrawOrder());
  if (option != kByModel) return;
  SendData();  // for the next time
  const std::string order = preferences().GetText(kModelOrder);
  // Without an earlier usable reply this is none, which stands for the usual buttons.
  result(order.empty() ? std::nullopt : SplitOrder(order, '_'));
}
