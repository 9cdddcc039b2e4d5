// The session with the content service, against a real one on the test's clock.

#include <gmock/gmock.h>

#include "content/content_peer.h"
#include "engine/data/compress.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "services/local_sink.h"

using namespace Music::QRD;
using testing::ElementsAre;

namespace {

// A token that nobody knows any more; the one that renews it may be used up as well.
void SpoilTokens(GameService& session, bool alsoRefresh) {
  // The access token is spoiled in the header that is sent, the refresh token where it is stored.
  // With alsoRefresh the client can't renew its session and has to sign in anew with its key.
  session.ApiHandlerCaller().SetHeader(APIHeader::AUTHORIZATION, "old");
  if (alsoRefresh) preferences().SetText("@Qrd_cached_refresh_token@", "used");
}

}  // namespace

// A request refused for its token leads to /refresh, and to /init if the refresh token is refused
// as well. Then the same request is sent once more, and the caller sees the last answer alone.
TEST(ContentSession, RenewsAnOutdatedTokenOnceAndAsksAgain) {
  ContentPeer service;
  service.SignIn();
  for (const bool isRefreshUsed : {false, true}) {
    SpoilTokens(service.session(), isRefreshUsed);
    // The paths are cleared after SpoilTokens, so that the lists below begin with the refused
    // search.
    service.paths.clear();
    const auto answer = service.Ask();
    service.app.runUntil([&] { return answer->IsDone(); });
    EXPECT_EQ(answer->StatusCode, 200);
    if (isRefreshUsed) EXPECT_THAT(service.paths, ElementsAre("/search", "/refresh", "/init", "/search"));
    else EXPECT_THAT(service.paths, ElementsAre("/search", "/refresh", "/search"));
  }

  // Three requests leave with the same outdated token. Whichever of them starts the renewal, the
  // other two must come to a good answer as well and not be left with their 401.
  SpoilTokens(service.session(), false);
  const auto a = service.Ask(), b = service.Ask(), c = service.Ask();
  service.app.runUntil([&] { return a->IsDone() && b->IsDone() && c->IsDone(); });
  for (const auto& each : {a, b, c}) EXPECT_EQ(each->StatusCode, 200);

  // Now the service refuses everything, also after a renewal. The list must end with the second
  // /search: a client that renewed again after each 401 would never finish.
  service.special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.status = 401, .body = "{}"}; };
  service.paths.clear();
  const auto refused = service.Ask();
  service.app.runUntil([&] { return refused->IsDone(); });
  EXPECT_EQ(refused->StatusCode, 401);
  EXPECT_THAT(service.paths, ElementsAre("/search", "/refresh", "/init", "/search"));
}

TEST(ContentSession, WaitsForASilentServiceButNotForEver) {
  ContentPeer service;
  service.SignIn();
  SpoilTokens(service.session(), false);
  service.special = [&](const HttpPeer::Asked& asked) {
    // The renewal alone is silent here; /init and /search still get real answers, so there is a
    // way out once the client gives up on /refresh.
    return asked.path.ends_with("/refresh") ? HttpPeer::Answer{.delay = 1000}
                                            : service.library->Answer(asked);
  };
  const double begin = Time().RealTime();
  const auto renewed = service.Ask();
  service.app.runUntil([&] { return renewed->IsDone(); }, 40);
  EXPECT_EQ(renewed->StatusCode, 200);
  // The wait for /refresh ends after about 15 s. Signing in and repeating the search add next to
  // nothing, since the library answers those without delay.
  EXPECT_NEAR(Time().RealTime() - begin, 15, 0.5);

  // The token is good again by now, so this measures the limit of an ordinary request: it is still
  // open at 59 s and given up by 61 s.
  service.special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.delay = 1000}; };
  const auto silent = service.Ask();
  service.app.run(59);
  EXPECT_FALSE(silent->IsDone()) << "it may be slow";
  service.app.run(2);
  // No status ever came over the wire, so the 408 is the client's own and is looked for in
  // ResponseCode.
  EXPECT_EQ(silent->ResponseCode, 408);
  EXPECT_EQ(silent->ErrorMessage, "Request timeout");
}

TEST(ContentSession, TurnsWhateverComesIntoAnAnswer) {
  const std::string text = R"({"total":3})", error = R"({"error":{"code":17,"message":"no","detail":"why"}})";
  // 65 MiB of spaces pack into very little, so the size of what arrives says nothing about what it
  // unpacks to. The client has to stop at a limit below that.
  const std::string bomb = Pack(std::string(size_t(65) << 20, ' '), Packing::Gzip);
  const auto packed = [](std::string body, const char* encoding) {
    return HttpPeer::Answer{.body = std::move(body), .headers = {{"Content-Encoding", encoding}}};
  };
  // The number called response is 1000 for success, the service's own code if its error has one
  // (17), 3007 for JSON without such a code and a status other than 200, and 0 if no usable JSON
  // came at all. Even 201 counts as an error, and the redirect is reported, not followed. Under
  // "br" the text arrives unpacked and is taken as it is; "deflate" may mean the raw form or the
  // one with a zlib header.
  const struct {
    const char* what;
    HttpPeer::Answer answer;
    bool hasError;
    int response, status;
    std::string message, data;
  } cases[] = {
      {"fine", {.body = text}, false, 1000, 200, "", text},
      {"created", {.status = 201, .body = "{}"}, true, 3007, 201, "Server Unknown Error", "{}"},
      {"known error", {.status = 404, .body = error}, true, 17, 404, "no", error},
      {"code 0",
       {.status = 404, .body = R"({"error":{}})"},
       true,
       3007,
       404,
       "Server Unknown Error",
       R"({"error":{}})"},
      {"a page", {.status = 502, .body = "<html>"}, true, 0, 502, "The answer is no JSON", ""},
      {"a redirect",
       {.status = 302, .body = "{}", .headers = {{"Location", "http://localhost:1/"}}},
       true,
       3007,
       302,
       "Server Unknown Error",
       "{}"},
      {"half of it", {.body = text, .closeAfter = 3}, true, 0, 200, "Transferred a partial file", ""},
      {"brotli", packed(text, "br"), false, 1000, 200, "", text},
      {"gzip", packed(Pack(text, Packing::Gzip), "gzip"), false, 1000, 200, "", text},
      {"deflate", packed(Pack(text, Packing::Deflate), "deflate"), false, 1000, 200, "", text},
      {"zlib", packed(Pack(text, Packing::Zlib), "deflate"), false, 1000, 200, "", text},
      {"a bomb", packed(bomb, "gzip"), true, 0, 200, "The answer can't be unpacked", ""}};
  ContentPeer service;
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    service.special = [&](const HttpPeer::Asked&) { return each.answer; };
    // The handler is called directly and not through ExecuteApi, so no signing in or renewal gets
    // between the answer and what is checked.
    const auto got =
        service.session().ApiHandlerCaller().AsyncCallApi(service.peer.Url("/v4/x"), RestType::GET);
    service.app.runUntil([&] { return got->IsDone(); });
    EXPECT_EQ(got->HasError, each.hasError);
    EXPECT_EQ(got->ResponseCode, each.response);
    EXPECT_EQ(got->StatusCode, each.status);
    EXPECT_EQ(got->ErrorMessage, each.message);
    EXPECT_EQ(got->Data, each.data);
  }
  // Without a network the answer must be complete as soon as the call returns: the app isn't run
  // before IsDone is checked.
  SetReachability(Reachability::None);
  const auto offline =
      service.session().ApiHandlerCaller().AsyncCallApi("https://content.example.com/", RestType::GET);
  EXPECT_TRUE(offline->IsDone());
  EXPECT_EQ(offline->ErrorMessage, "No internet connection to call api");
}

TEST(ContentSession, KeepsItsTokensForTheNextRun) {
  const std::string folder = testing::TempDir() + "content_session";
  // Files left by a run that broke off would bring a token of their own, so the folder is emptied
  // before the first game starts.
  DeleteFolder(folder);
  std::string token;
  {
    // The block ends the first game. The second one can then know the token from the data folder
    // alone.
    ContentPeer service({.dataFolder = folder});
    service.SignIn();
    token = preferences().GetText("@Qrd_cached_token@");
    EXPECT_EQ(token.size(), 32u);
    // What a hotel's page says is no reason to forget who we are.
    service.special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.body = R"({"welcome":1})"}; };
    std::string failure;
    // The answer is a 200 with proper JSON but holds no session. Init must report a failure and
    // leave the stored token as it was.
    service.session().Init(kTestKeys.content, [&](const auto& answer) { failure = answer.ErrorMessage; });
    service.app.runUntil([&] { return !failure.empty(); });
    EXPECT_EQ(failure, "Invalid answer");
    EXPECT_EQ(preferences().GetText("@Qrd_cached_token@"), token);
  }
  ContentPeer next({.dataFolder = folder});
  std::string sent;
  next.special = [&](const HttpPeer::Asked& asked) {
    sent = FindHeader(asked.headers, "x-access-token");
    return HttpPeer::Answer{.body = "{}"};
  };
  // There is no SignIn before this request, so the token in its header must be the stored one.
  const auto answer = next.Ask();
  next.app.runUntil([&] { return answer->IsDone(); });
  EXPECT_EQ(sent, token);
  DeleteFolder(folder);
}

TEST(ContentSession, TriesToSignInUntilItsTimeIsOver) {
  // An empty key is refused by the client itself, hence no request at all; a wrong one is tried 6
  // times. In both cases the failure comes somewhat later than the timeout: after 3.1 s for 2, and
  // after 43 s for 30, where each answer takes 2 s.
  const struct {
    const char* key;
    int timeout;
    double delay, seconds;
    int asked;
    const char* error;
  } cases[] = {{"", 2, 0, 3.1, 0, "Invalid access key"}, {"wrong", 30, 2, 43, 6, "Invalid access key"}};
  for (const auto& each : cases) {
    ContentPeer service;
    service.special = [&](const HttpPeer::Asked& asked) {
      HttpPeer::Answer answer = service.library->Answer(asked);
      // The library decides what is answered and the case how late, so a wrong key gets the real
      // refusal.
      answer.delay = each.delay;
      return answer;
    };
    service.sdk().RefreshSetting({.accessKey = "any", .initTimeout = each.timeout, .debuggable = false});
    // This replaces the key "any" set just before. The case with the empty key shows it: with
    // "any" still in force, requests would be sent.
    service.sdk().SetEndpoint(service.peer.Url("/v4"), each.key);
    std::string error;
    // A listener that throws must not keep the failure from those who wait for it below.
    service.sdk().OnResponse_Initialize.Add(
        [](const SdkResponse<InitResponse>*) { throw std::runtime_error("mine"); });
    service.sdk().OnInitializationFailure.Add([&](const std::string& text) { error = text; });
    const double begin = Time().RealTime();
    service.sdk().Initialize();
    // The state has to change within the call itself, before the app takes another step.
    EXPECT_EQ(service.sdk().CurrentInitState == InitState::Entry, false);
    service.app.runUntil([&] { return !error.empty(); }, 60);
    EXPECT_EQ(error, each.error);
    EXPECT_EQ(int(service.paths.size()), each.asked);
    EXPECT_NEAR(Time().RealTime() - begin, each.seconds, 0.6);
  }
}

TEST(ContentSession, ALateAnswerBringsNoEarlierCatalogueBack) {
  // The first sign-in is overtaken by a switch to another key. Its answer comes late, either as a
  // refusal after 1 s or as a success after 3 s, and neither may touch the newer session.
  for (const bool isRefused : {false, true}) {
    ContentPeer service;
    service.special = [&](const HttpPeer::Asked& asked) {
      // Both sign-ins go to the same address, so the access key in the body tells them apart.
      const bool isOld = asked.body.find(kTestKeys.content) != std::string::npos;
      HttpPeer::Answer answer = service.library->Answer(asked);
      if (isOld && isRefused) answer = {.status = 503, .body = "{}"};
      answer.delay = !isOld ? 0 : isRefused ? 1 : 3;
      return answer;
    };
    service.sdk().Initialize();
    service.app.run(0.5);
    // Half a second after the start the first answer is still on its way. The one to this request
    // comes without delay, so its token is stored when the text is read below.
    service.sdk().SubmitSwitching(service.peer.Url("/v4"), kTestKeys.backEnd, {}, {});
    service.app.run(0.5);
    const std::string token = preferences().GetText("@Qrd_cached_token@");
    EXPECT_EQ(token.size(), 32u);
    // Ten seconds are well beyond both delays. An old success would have replaced the token by
    // then, and an old refusal would have changed the state.
    service.app.run(10);
    EXPECT_EQ(preferences().GetText("@Qrd_cached_token@"), token);
    EXPECT_EQ(service.sdk().CurrentInitState, InitState::Successful);
  }
}

TEST(ContentSession, FindsAServiceThatComesLater) {
  ContentPeer service;
  service.sdk().RefreshSetting({.accessKey = kTestKeys.content});
  service.special = [](const HttpPeer::Asked&) { return HttpPeer::Answer{.status = 503, .body = "{}"}; };
  service.sdk().Initialize();
  service.app.run(60);
  // A minute of refusals makes 10 tries but one line in the log, so a service that is away for
  // long doesn't flood it.
  EXPECT_EQ(service.paths.size(), 10u);
  EXPECT_EQ(service.app.logged("Init task has exception"), 1);
  service.special = nullptr;
  const auto search = service.Ask();  // signs in on its way, long before the next try
  service.app.runUntil([&] { return search->IsDone(); }, 5);
  EXPECT_FALSE(search->HasError);
  EXPECT_EQ(service.sdk().CurrentInitState, InitState::Successful);
  service.app.run(60);
  // Ten failed tries and the one made for the search give 11. An eleventh try that worked must
  // also end the repeating, or this further minute would add more.
  EXPECT_EQ(std::ranges::count(service.paths, "/init"), 11);
}

// ---- Traces

TEST(ContentTrace, SpansEndOnceAndShareWhatConcernsAll) {
  TestApp app;
  // Half the sum of the two differences: ((160 - 100) + (165 - 125)) / 2 = (60 + 40) / 2 = 50. The
  // way there and the way back cancel out if they take equally long.
  EXPECT_EQ(GameService::ClockOffset(100, 160, 165, 125), 50);
  EXPECT_EQ(GameService::ClockOffset(1, 0, 0, 0), 0);
  const Span root = Activity::Begin("root"), child = root->CreateChild("child"),
             leaf = child->CreateChild("leaf");
  EXPECT_THAT(root->TraceId(), testing::MatchesRegex("[0-9a-f]{32}"));
  EXPECT_THAT(leaf->Trace().span_id, testing::MatchesRegex("[0-9a-f]{16}"));
  EXPECT_EQ(leaf->TraceId(), root->TraceId());
  // What is set on a leaf is read at the root, and the sampling set on the root below is read at
  // the leaf: these values belong to the whole trace and not to one span.
  leaf->SetStatusCode(404).SetCDNName("flex");
  EXPECT_EQ(root->Trace().status_code, "404");
  EXPECT_EQ(root->Trace().download_cdn_name, "flex");
  root->PresamplingWithValue(1);
  EXPECT_TRUE(leaf->Trace().samplingStatus);

  // The root's start serves for the leaf too, because the test's clock stands still until app.run.
  // An end of start + 40 therefore makes exactly 40 ms.
  const int64_t start = UnixMilliseconds(root->Trace().startTime);
  leaf->FinishSpan({}, start + 40);
  app.run(1);
  // Finishing the root finishes its open child with the same error. The leaf has ended already, so
  // it keeps its 40 ms and gets no error, although a second has passed.
  root->FinishSpan("broken");
  EXPECT_EQ(leaf->Trace().duration_ms, 40);
  EXPECT_FALSE(leaf->Trace().error);
  EXPECT_EQ(child->Trace().errorMessage, "broken");
  // A span begun under a finished parent is born finished, so nothing is left open that no one
  // would end.
  EXPECT_TRUE(root->CreateChild("late")->IsFinished());
}

TEST(ContentTrace, AChildMayOutliveItsParent) {
  TestApp app;
  Span root = Activity::Begin("root");
  const Span child = root->CreateChild("child");
  // The parent's last owner is gone here. The child must still write the values that concern the
  // whole trace, so it can't reach them through a bare pointer to its parent.
  root.reset();
  child->SetStatusCode(404).SetCDNName("flex").FinishSpan("late");
  EXPECT_EQ(child->Trace().status_code, "404");
}

// ---- Events

TEST(ContentEvents, KeepToTheLimitsOfTheAnalytics) {
  TestApp app;
  LogService log;
  // A text of 100 characters is still sent; one of 101 is left out whole and not cut short.
  Orvane::Utils::Params params{
      {"fits", std::string(100, 'a')}, {"long", std::string(101, 'a')}, {"flag", true}};
  for (int i = 0; i < 20; ++i) params.push_back({"n" + std::to_string(i), i});
  log.Log("sample", params);
  const SinkRecord sent = localSink().last("sample");
  std::string names;
  for (const auto& param : sent.params) names += param.name + " ";
  EXPECT_THAT(names, testing::HasSubstr("fits flag n0"));
  EXPECT_THAT(names, testing::Not(testing::HasSubstr("long")));
  // "fits", "flag" and the 20 numbers make 22, so a count above 25 shows that the log adds
  // parameters of its own.
  EXPECT_GT(sent.params.size(), 25u);
  log.SendEventSongStart("song", 3, "free");
  EXPECT_EQ(localSink().last("qrd_song_start").params[1].value.ToText(), "[]");
  // 2048 bytes in 1000 ms are 2.00 KB in a second. A time of 0 must give 0.00 and not divide by
  // it.
  EXPECT_EQ(LogService::SpeedText(2048, 1000), "2.00KB/s");
  EXPECT_EQ(LogService::SpeedText(2048, 0), "0.00KB/s");
}

TEST(ContentEvents, TellHowLongSomebodyListened) {
  struct Player : ISuperPowered {
    float clipLength() const override { return 100; }
    bool isPlaying() const override { return true; }
    float time() const override { return now; }
    float now = 0;
  };
  TestApp app;
  const auto player = std::make_shared<Player>();
  Playback::SessionManager& manager = QRDSDK::Instance()->GetSessionManager();
  manager.NewSession("id", "", "Song", {}, player, 0);
  std::string told;
  // Each step tells one threshold at most. At 10 none is reached; at 40 both 15 s and 30 s are
  // passed, yet 15000 is told first and 30000 at 41. At 42 and 60 nothing new is told: last()
  // returns the previous record again, which is why 30000 and 50000 stand twice.
  for (const float at : {10.0f, 40.0f, 41.0f, 42.0f, 50.0f, 60.0f}) {
    player->now = at;
    app.step();
    const SinkRecord hit = localSink().last("content_playback_session_threshold_hit");
    for (const auto& param : hit.params) {
      if (param.name == "threshold_level") told += param.value.ToText() + " ";
    }
  }
  EXPECT_EQ(told, "15000 30000 30000 50000 50000 ");
}

// ---- Helpers

TEST(ContentUtils, DoWhatTheyAreNamedFor) {
  using U = Utils;
  using X = QRDExtensionMethods;
  // An empty value adds no parameter. In a long text four stars stand for what is hidden, however
  // much it is: of 12 letters 2 and 3 are kept, and the 7 between them become "****". A leading
  // dot starts no extension, and a host is given without user and port.
  const std::pair<std::string, std::string> cases[] = {
      {X::AddQuery("http://a/b", "k", "v w&"), "http://a/b?k=v%20w%26"},
      {X::AddQuery("http://a/b?c=d", "k", "v"), "http://a/b?c=d&k=v"},
      {X::AddQuery("http://a/b", "k", ""), "http://a/b"},
      {U::FindQrdIdHeader({" qrd_id ", "qrd_v3_id"}), "qrd_v3_id"},
      {U::FindQrdIdHeader({"id"}), ""},
      {U::MaskingString("abcdefghijkl", 2, 3), "ab****jkl"},
      {U::MaskingString("abcdef", 2, 2), "abcd**"},
      {U::MaskingString("abc", 1, 1), "a**"},
      {U::MaskingString("", 1, 1), "****"},
      {U::MaskingString("a", 1, 1), "a"},
      {U::GetFileExtension("a.b.ogg"), "ogg"},
      {U::GetFileExtension(".hidden"), ""},
      {U::GetHost("https://me@media.example.com:81/x?y"), "media.example.com"},
      {U::GetCDNInformation("https://media.example.com/x"), "https://media.example.com"}};
  for (const auto& [is, should] : cases) EXPECT_EQ(is, should);
  EXPECT_EQ(U::GetDelimiter({"a,b,c"}), Delimiter::Comma);
  EXPECT_EQ(U::GetDelimiter({"a\tb"}), Delimiter::Tab);
  // Rows with 2 and with 4 commas don't agree on a number of columns, so the comma isn't taken for
  // the delimiter. Tab is the answer when nothing else is certain, also for empty rows.
  EXPECT_EQ(U::GetDelimiter({"a,b,c", "a,b,c,d,e"}), Delimiter::Tab);
  EXPECT_EQ(U::GetDelimiter({"", "", ""}), Delimiter::Tab);
}

// ---- Files

TEST(ContentFiles, RememberWhereTheFilesOfSongsLie) {
  TestApp app;
  {
    // The first service goes out of scope, so the second can know the names from the saved file
    // alone. The short run gives the saving time to finish.
    CacheSongService songs;
    songs.UpdateSongIdSlotIdLocalName("song", "slot", "a.ogg", "content");
    // A name that leads out of the folder must not be kept, or a later lookup would hand out a
    // path to some other file.
    songs.UpdateSongIdSlotIdLocalName("bad", "slot", "../settings.json", "");
    songs.SaveData();
    app.run(0.3);
  }
  const CacheSongService songs;
  EXPECT_EQ(songs.GetLocalFileNameBySongIdAndSlotId("song", "slot", ""), "a.ogg");
  // The content id is enough to find the file, even with a slot that was never stored.
  EXPECT_EQ(songs.GetLocalFileNameBySongIdAndSlotId("song", "any", "content"), "a.ogg");
  EXPECT_EQ(songs.GetLocalFileNameBySongIdAndSlotId("bad", "slot", ""), "");
}
