/*
 * Checks the calls to the back end, their cache, the start without a network and the device's ids.
 * An HttpPeer stands in for the server where an answer is needed; the other tests run without one
 * and expect the calls to fail in an orderly way. Results come through tasks or callbacks, so the
 * tests start something, let the app's time run, and look afterwards.
 */
#include "base/bus/message_bus.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/cloud/orv_passport.h"
#include "playerdata/cloud/parse_cloud_client.h"
#include "playerdata/player_data_service.h"

namespace {

struct ServerTime {
  int result_code = 0;
  int64_t server_time = 0;
};

class CloudTest : public testing::Test {
 protected:
  TestApp app;
  HttpPeer peer;
};

}  // namespace

// Ties the JSON keys to the members. A key that is absent leaves its member at 0, as the second
// case below shows.
DESCRIBE(ServerTime) {
  field("result_code", &ServerTime::result_code);
  field("server_time", &ServerTime::server_time);
}

TEST_F(CloudTest, AsksTheBackEnd) {
  // The settings file leads the client to the peer, so it has to be written before the first call.
  WriteFile(app.dataFolder() + "/settings.json", R"({"cloudBaseUrl": ")" + peer.Url("") + "\"}");
  // An answer that can be read isn't a fault, even with status 400: its own code is passed on, and
  // a missing code becomes -1. A body that isn't JSON or an answer that comes too late is a fault,
  // with everything else left at 0.
  struct {
    HttpPeer::Answer answer;
    bool faulted;
    int code;
    int64_t time;
  } const cases[] = {
      {{.body = R"({"code": 0, "result": {"result_code": 1, "server_time": 1767225600000}})"},
       false,
       0,
       1'767'225'600'000},
      {{.body = R"({"result": {}})"}, false, -1, 0},
      {{.status = 400, .body = R"({"code": 141, "error": "no such function"})"}, false, 141, 0},
      {{.body = "<html>"}, true, 0, 0},
      {{.body = "{}", .delay = 40}, true, 0, 0},
  };
  for (const auto& [answer, faulted, code, time] : cases) {
    peer.Answers("/functions/GetTimeServer", answer);
    const auto task = ParseCloudClient::CallCloudFunctionAsync<ServerTime>("GetTimeServer", {});
    EXPECT_FALSE(task->IsDone());
    // Ends before the 40 of the late answer, so that case can be done here just because the client
    // gave up waiting.
    app.run(30.1);
    ASSERT_TRUE(task->IsDone()) << answer.body;
    EXPECT_EQ(task->IsFaulted(), faulted) << task->Fault();
    EXPECT_EQ(task->Result().code, code);
    EXPECT_EQ(task->Result().result.server_time, time);
  }
  // A call without parameters still posts an empty object.
  EXPECT_EQ(peer.asked()[0].method, "POST");
  EXPECT_EQ(peer.asked()[0].body, "{}");
}

// The whole name is the key, with what follows the bar: "|7" and "|8" are different calls. A
// failed call is kept for the minute as well, so a dead back end isn't asked again and again.
TEST_F(CloudTest, OneCallAMinuteForTheSameThing) {
  const auto call = [](const char* name, bool force = false) {
    return CloudCallCache::CallFunctionAsync<Json>(name, Json::Object(), force);
  };
  const auto first = call("GetSongLeadMult|7");
  app.run(59);
  EXPECT_TRUE(first->IsFaulted());  // there is no back end
  EXPECT_EQ(call("GetSongLeadMult|7"), first);
  EXPECT_NE(call("GetSongLeadMult|8"), first);
  // Forcing makes a new task within the minute. After 61 more that one is too old in its turn, and
  // the same name gets another.
  const auto forced = call("GetSongLeadMult|7", true);
  EXPECT_NE(forced, first);
  app.run(61);
  EXPECT_NE(call("GetSongLeadMult|7"), forced);
  // Without a function name before the bar there is no task at all.
  EXPECT_FALSE(call("|7"));
}

TEST_F(CloudTest, StartsWithoutAnyNetwork) {
  struct Listener : Component {
    int heard = 0;
    void OnNews(Message&) { ++heard; }
  };
  MessageBus::Instance()->Initialize();
  auto& listener = SceneObject::Make("listener").Add<Listener>();
  MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, &listener, &Listener::OnNews);
  // Starting twice must still give the listeners one piece of news.
  for (int i = 0; i < 2; ++i) CloudSync::SessionStarted();
  int code = 0;
  CloudSync::SyncNewDataToServer([&](const CloudLoginResult& result) { code = result.result_code; });
  // The callback doesn't come from within the call but some frames later, so the caller can finish
  // its own work first.
  EXPECT_EQ(code, 0);
  app.step(2);
  EXPECT_EQ(code, -1);
  EXPECT_EQ(listener.heard, 1);
  EXPECT_FALSE(CloudSync::isReadySync());
}

TEST_F(CloudTest, TheDeviceKeepsItsOwnId) {
  using namespace Orvane::OrvSDK;
  std::string device, id;
  for (int run = 0; run < 2; ++run) {
    PlayerDataService::Instance()->Init();
    IOrvPassport* const passport = FindOfType<IOrvPassport>();
    ASSERT_TRUE(passport && passport->IsInitialized()) << testing::PrintToString(app.problems());
    if (run == 0) {
      device = passport->ORV_DEVICE_ID();
      id = passport->ORV_ID();
    }
    // Offers another id and starts the passport again. The id that was stored first must win, both
    // now and after the restart.
    SystemHelper::SetNewDeviceId("anr_of_another");
    StartPassport();  // the same again
    std::vector<std::string> errors;
    passport->OnInitComplete.Add([&](IOrvSDKService*, const std::string& error) { errors.push_back(error); });
    app.step();
    // The callback may come more than once; an empty error means success.
    EXPECT_FALSE(errors.empty());
    for (const std::string& error : errors) EXPECT_EQ(error, "");
    EXPECT_EQ(passport->ORV_DEVICE_ID(), device);
    EXPECT_EQ(passport->ORV_ID(), id);
    EXPECT_EQ(preferences().GetText("orv_device_id"), device);
    // The second run has to find the ids in what the first one saved, as they are noted in run 0
    // alone.
    app.restart();
  }
  EXPECT_TRUE(device.starts_with("anr_"));
  EXPECT_EQ(id.size(), 36u);
}
