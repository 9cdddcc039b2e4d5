// The order of the buttons after a song, by a ranking model or drawn.

#include <cstdlib>

#include "config/abtest/abtest_controller.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "results/ordering/vrax_analytics.h"

namespace {

using Order = VRAXAnalytics::Order;

struct OrderedPlayer {
  TestApp app;
  // Puts the player into one option of the test: with 0 the order comes from the model, with 1 it
  // is drawn.
  explicit OrderedPlayer(int option) {
    auto test = std::make_shared<AbTestModel>();
    test->abName = "AB_VRAX_GROUP";
    test->focusOp = option;
    AbtestController::Instance()->listAllAbtestModel.push_back(std::move(test));
  }
  // Gives back what GetData hands over at once, or nothing while no order is known.
  static std::optional<Order> Ask() {
    std::optional<Order> order;
    VRAXAnalytics::Instance()->GetData([&](const std::optional<Order>& answer) { order = answer; });
    return order;
  }
};

}  // namespace

TEST(ResultOrder, TakesTheBestThreeOfTheModelsScores) {
  // The sixth score isn't picked even at 0.9. In the second case 0 and 4 tie at 0.9 and just 4 is
  // taken; 2 and 3 follow with 0.5 and 0.2.
  EXPECT_EQ(VRAXAnalytics::GetIndexTop3({0.8f, 0.1f, 0.3f, 0.5f, 0.2f, 0.9f}), (Order{0, 3, 2}));
  EXPECT_EQ(VRAXAnalytics::GetIndexTop3({0.9f, 0.1f, 0.5f, 0.2f, 0.9f, 0.3f}), (Order{4, 2, 3}));
}

TEST(ResultOrder, ComesFromTheModelADayLater) {
  HttpPeer model;
  setenv("BRASSWICK_rankingModelUrl", model.Url("/endpoints/result-screen/invocations").c_str(), 1);
  setenv("BRASSWICK_rankingModelKeyId", "AKIDEXAMPLE", 1);
  setenv("BRASSWICK_rankingModelKey", "secret", 1);
  OrderedPlayer player(0);
  model.Answers("/endpoints/result-screen/invocations",
                {.body = R"({"outputs": {"output": {"floatVal": [0.8, 0.1, 0.3, 0.5, 0.2, 0.9]}}})"});
  EXPECT_FALSE(player.Ask()) << "only who has played for a day";
  player.app.setDate(UtcTime::Of(2026, 1, 16, 13));
  // Event and package make one key, with blank and dash turned into underscores:
  // count_Coin_exchange_Diamond_small.
  VRAXAnalytics::Instance()->CountEvent("Coin exchange-Diamond", {{"Package", "small"}});
  // This call sends the request and returns empty; the answer is there half a second later.
  EXPECT_FALSE(player.Ask());
  player.app.run(0.5);
  EXPECT_EQ(player.Ask(), (Order{0, 3, 2}));

  ASSERT_FALSE(model.asked().empty());
  const HttpPeer::Asked& asked = model.asked()[0];
  EXPECT_NE(asked.body.find(R"("count_Coin_exchange_Diamond_small":1)"), asked.body.npos) << asked.body;
  // Signed once more from the host, body and date that arrived, so the signature must cover
  // exactly what was sent.
  EXPECT_EQ(FindHeader(asked.headers, "Authorization"),
            AswPOST().Authorization(FindHeader(asked.headers, "Host"), asked.body,
                                    FindHeader(asked.headers, "x-amz-date"), "AKIDEXAMPLE", "secret"));

  // Neither an answer without scores nor an error may replace the order that is already known.
  for (const HttpPeer::Answer& answer : {HttpPeer::Answer{.body = "{}"}, HttpPeer::Answer{.status = 500}}) {
    model.Answers("/endpoints/result-screen/invocations", answer);
    player.Ask();
    player.app.run(0.5);
    EXPECT_EQ(player.Ask(), (Order{0, 3, 2}));
  }
  for (const char* name : {"Url", "KeyId", "Key"})
    unsetenv((std::string("BRASSWICK_rankingModel") + name).c_str());
}

TEST(ResultOrder, IsDrawnOnceForGood) {
  OrderedPlayer player(1);
  player.Ask();
  player.app.setDate(UtcTime::Of(2026, 1, 16, 13));
  const auto order = player.Ask();
  ASSERT_TRUE(order);
  for (int i = 0; i < 5; ++i) EXPECT_EQ(player.Ask(), order);
  // The drawn order is kept as text with dashes, and each call reads it from there: what is
  // written by hand comes back.
  preferences().SetText("VRAX_GROUP_2_DATA", "3-0-2");
  EXPECT_EQ(player.Ask(), (Order{3, 0, 2}));
}
