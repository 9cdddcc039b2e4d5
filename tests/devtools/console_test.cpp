// Lines that developers type, and requests of their browser.

#include "base/game_const.h"
#include "devtools/console/console_commands.h"
#include "devtools/console/console_window.h"
#include "devtools/console/remote_console.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"

using Framework::ConsoleCommands;

namespace {

struct ConsoleRun {
  ConsoleRun() {
    ConsoleCommands::AddCommandProvider({
        {"coin", {"rb"}, "coin", [this](int32_t rb) { coins += rb; }},
        {"say", {"words"}, "say", [](const std::string& words) { return "<" + words + ">"; }},
        {"Five", {}, "", [] { return std::string("5"); }},
        {"Pay",
         {"amounts", "factor"},
         "Pays \"much\"",
         [this](const std::vector<int32_t>& amounts, float factor) {
           for (const int32_t amount : amounts) coins += int(float(amount) * factor);
         },
         "More"},
        {"Pay", {}, "", [] { return std::string("nothing"); }},
        {"ChangeServer", {"url", "accessKey"}, "", [](const std::string&, const std::string&) {}},
    });
  }
  TestApp app;
  int coins = 0;
};

TEST(Console, ReadsWhatIsTyped) {
  ConsoleRun run;
  const std::string mismatch = "ERROR: Could not find matching parameter list for command ";
  const struct {
    const char* line;
    int coins;
    std::string answer;
  } cases[] = {
      {"coin 5000", 5000, ""},
      {"coin (5000)", 5000, ""},
      {"  COIN   5000 ", 5000, ""},
      {"coin 10 20", 0, mismatch + "\"coin\" with parameters [10 20]."},
      {"coin abc", 0, mismatch + "\"coin\" with parameters [abc]."},
      {"coin 5000000000", 0, mismatch + "\"coin\" with parameters [5000000000]."},
      {"coin [five]", 5, ""},
      {"coin {say {five}}", 0, mismatch + "\"coin\" with parameters [<5>]."},
      {"coin [sing]", 0, "ERROR: Unknown command \"sing\""},
      {R"(say "a \"b\" c")", 0, R"(<a "b" c>)"},
      {"say \"open", 0, "<\"open>"},
      {"pay (10 20) 1.5", 45, ""},
      {"pay", 0, "nothing"},
      {"", 0, ""},
      {"   ", 0, ""},
  };
  for (const auto& [line, coins, answer] : cases) {
    run.coins = 0;
    EXPECT_EQ(ConsoleCommands::ExecuteCommand(line), answer) << line;
    EXPECT_EQ(run.coins, coins) << line;
  }
}

TEST(Console, HelpsAndKeepsKeysToItself) {
  ConsoleRun run;
  const std::string frame = std::string(89, '-') + "\n";
  EXPECT_EQ(
      ConsoleCommands::GetCommandHelp("PAY"),
      frame + "> Pay (Int32[] amounts, Single factor)\n> Pays \"much\"\n> More\n\n> Pay()\n> \n" + frame);
  EXPECT_EQ(ConsoleCommands::GetCommandHelp("sing"), "Command \"sing\" not found.");
  ConsoleCommands::ExecuteCommand("ChangeServer http://there \"key-of-mine\"");
  ConsoleCommands::ExecuteCommand("say [ChangeServer http://there key-within]");
  EXPECT_EQ(run.app.logged("key-of-mine") + run.app.logged("key-within"), 0);
  EXPECT_EQ(run.app.logged("ChangeServer http://there"), 2);
}

TEST(Console, KeepsTwentyLinesAndWhatWasTyped) {
  TestApp app;
  const Ref<ConsoleWindow> console = ConsoleWindow::Instance();
  for (int i = 1; i <= 21; ++i) console->LogMessage("line " + std::to_string(i), "Hall");
  EXPECT_EQ(console->MessagesOf("Hall").size(), 20u);
  EXPECT_EQ(console->MessagesOf("Hall").front().message, "line 2");

  for (const char* line : {"one", "two", "three"}) console->Enter(line);
  EXPECT_EQ(console->Recall(-1), "three");
  EXPECT_EQ(console->Recall(-1), "two");
  console->Enter("two");  // what came after it is cut
  EXPECT_EQ(console->Recall(-1), "two");
  EXPECT_EQ(console->Recall(-1), "one");

  preferences().SetInt("kept", 1);
  console->Enter("clear");
  EXPECT_TRUE(console->groupNames().empty());
  EXPECT_TRUE(preferences().Has("kept"));
}

TEST(Console, AnswersABrowserOnlyWithTheToken) {
  TestApp app;
  const auto ask = [](const char* host, const char* authorization, const char* line) {
    return RemoteConsole::Answer({.method = "POST",
                                  .path = "/command",
                                  .body = line,
                                  .headers = {{"Host", host}, {"Authorization", authorization}}},
                                 "word");
  };
  const struct {
    const char *host, *authorization, *line;
    int status;
    const char* body;
  } refused[] = {
      {"localhost:8090", "", "set gameautoplay 1", 401, "the token is missing or wrong"},
      {"localhost:8090", "Bearer words", "set gameautoplay 1", 401, "the token is missing or wrong"},
      {"example.com", "Bearer word", "set gameautoplay 1", 403, "not by that name"},
      {"127.0.0.1", "Bearer word", "set gameautoplay 1 2", 200,
       "Wrong command format, ONE integer argument is expected in this command\n"},
      {"127.0.0.1", "Bearer word", "set gamespeed fast", 200,
       "Wrong float format, some example: 0.01, 0.005, 1.5, 2.8\n"},
  };
  for (const auto& [host, authorization, line, status, body] : refused) {
    const HttpPeer::Answer answer = ask(host, authorization, line);
    EXPECT_EQ(answer.status, status) << line;
    EXPECT_EQ(answer.body, body);
    EXPECT_FALSE(GameConst::Now().isPlayAuto);
  }
  ask("localhost:8090", "Bearer word", "SET gameautoplay 1");
  EXPECT_TRUE(GameConst::Now().isPlayAuto);
}

}  // namespace
