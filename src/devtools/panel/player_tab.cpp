/*
 * Builds the tab whose buttons change the player, and holds the work behind them. Simple gifts go
 * as text lines through GMTool::Command, while the others change the profile directly and mark or
 * force a save. What deletes or quits first goes through a question, and runs only as the callback
 * given to it. The reset of the tournament is the longest path: it clears the fields, uploads, and
 * then either wipes the player and quits or puts the old values back.
 */
#include "base/bus/message_bus.h"
#include "bridge/qrd_helper.h"
#include "content/sdk_settings.h"
#include "devtools/console/layout.h"
#include "devtools/panel/gm_tool.h"
#include "devtools/panel/panel_work.h"
#include "devtools/panel/skip_tutorial.h"
#include "devtools/panel/tool_pages.h"
#include "devtools/panel/wipe.h"
#include "discovery/playlists/playlist_tutorial.h"
#include "engine/data/colour.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "missions/quest_manager.h"
#include "navigation/messages/message_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

// What changes the player: money and levels, the way behind the tutorial, and all that deletes.

using Framework::Layout;

namespace {

PlayerDataService& PlayerOfPanel() {
  return *PlayerDataService::Instance();
}
// Parsed once, at the first call. The result is dereferenced without a check, so the text has to
// remain a colour that parses.
const Colour& Rose() {
  static const Colour rose = *ParseColour("#FF4D7E");
  return rose;
}

// Several lines, and what the button answers where they have nothing to say.
Layout::Answer Lines(const std::string& line, const std::string& answer, int times = 1) {
  // Everything is captured by copy, since the button runs this long after the caller's strings are
  // gone. With several times, only the last reply is shown.
  return [=] {
    std::string told;
    for (int i = 0; i < times; ++i) told = GMTool::Command(line);
    return told.empty() ? answer : told;
  };
}

std::string SkipLessons() {
  if (SkipTutorial::isSkipped() || PlayerOfPanel().isTutorialDone()) return "It is done already";
  if (!SkipTutorial::Skip()) return "There are no two songs for it";
  GMTool::Instance()->Back();
  // On success the panel has already gone back, so there is nothing to answer.
  return "";
}

// Ties references to the fields that ClearTourdata empties, so that one list serves both for the
// copy and for putting it back. A field that is cleared there but not named here would stay empty
// after a failed upload.
auto TournamentOf(PlayerDataModel& profile) {
  return std::tie(profile.userFirstPlayDate, profile.tournament_id, profile.appsflyer_id,
                  profile.claimedPersonalReward, profile.crownsTournament, profile.crownsOldTournament,
                  profile.first_score, profile.questCycle, profile.countCycleWordHunt, profile.currentQuests,
                  profile.wordHuntLastCycleTime, profile.huntingWord, profile.claimedWordHunts,
                  profile.huntedLetters, profile.otherWords);
}
// Turns the tuple of references into one of values. Without it the kept state would point into the
// profile and be cleared along with it.
template <class... Values>
std::tuple<Values...> CopyOf(const std::tuple<Values&...>& values) {
  return values;
}

std::string AskForTournament() {
  // Asked before the question, so that the button can answer at once. ClearTourdata asks again,
  // because the state may change while the question is open.
  if (!GlobalService::isReadySync()) return "No account is ready";
  AskBeforeWipe("Reset the tournament?", PanelWork::ClearTourdata);
  return "";
}

std::string ChangeQrdServer(const std::string& server, const std::string& key) {
  if (server.empty()) return "No address is set";
  // Must come before the command line is made, since that line contains the key.
  HideInLog(key);
  return Lines("ChangeQrdServer " + server + " \"" + key + "\"", "Asked")();
}

}  // namespace

std::string PanelWork::CheatBoost() {
  PlayerDataModel& profile = Profile();
  // A profile may have no inventory yet; an empty one is made so that the boosts have a place.
  if (!profile.inventory) profile.inventory.emplace();
  profile.inventory->boostShield = profile.inventory->boostCheckpoint = profile.inventory->boostMultiplier =
      99;
  profile.NeedSave();
  return "99 of each";
}

std::string PanelWork::CheatQuest() {
  if (!QuestManager::Instance()->ListPlayerQuests()) return "There are no missions";
  QuestManager::Instance()->CheatQuest();
  return "Done";
}

void PanelWork::CheatFirstDate() {
  PlayerDataModel& profile = Profile();
  profile.SetUserFirstPlayDate(LocalTime{0});
  // Raises a score of 0 to 1 and leaves a higher one alone: 0 becomes 1, 250 stays 250.
  profile.first_score = std::max(profile.first_score, 1);
  // Forced, not just marked as needed, because the game ends on the next line.
  PlayerOfPanel().ForceSave(true);
  Quit();
}

// Until the server has stored it nothing goes: what was played since the last upload would be lost.
void PanelWork::ClearTourdata() {
  if (!GlobalService::isReadySync()) return LogError("xxx not ready to sync data");
  PlayerDataModel& profile = Profile();
  // The copy has to be taken before the first field is cleared. It travels inside the callback, as
  // this function returns before the server answers.
  const auto before = CopyOf(TournamentOf(profile));
  profile.userFirstPlayDate = profile.tournament_id = profile.appsflyer_id = "";
  profile.claimedPersonalReward = profile.crownsTournament = profile.crownsOldTournament = 0;
  profile.first_score = profile.questCycle = 0;
  // This count starts over at -1, unlike the others, which go to 0.
  profile.countCycleWordHunt = -1;
  profile.currentQuests.reset();
  profile.wordHuntLastCycleTime = profile.huntingWord = "";
  profile.claimedWordHunts.clear();
  profile.huntedLetters.clear();
  profile.otherWords.clear();
  profile.NeedSave();
  GlobalService::SyncNewDataToServer([before](const CloudLoginResult& result) {
    LogError("xxx res: " + std::to_string(result.result_code));
    // Only the code 1 counts as stored. With anything else the player stays and the game goes on.
    if (result.result_code == 1) {
      WipePlayer();
      return Quit();
    }
    // Assigning to the tie writes through its references into the profile, which is fetched anew
    // because time has passed since the upload began.
    TournamentOf(Profile()) = before;
    Profile().NeedSave();
    SV_Root::Instance()->LoadPopup("MessagePopup",
                                   MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                                  .title = "Nothing was reset",
                                                                  .content = "The server hasn't stored it."});
  });
}

std::string PanelWork::UseContentTestServer() {
  return ChangeQrdServer(Music::QRD::QRDConstant::API_BASE_URL_STAGING(),
                         Music::QRD::QRDSetting::Shared().accessKey);
}

void BuildPlayerTab() {
  // The row lasts as long as this call, so the buttons made inside build stand side by side and
  // the next pair begins a new line.
  const auto pair = [](auto&& build) {
    const Layout::Horizontal row;
    build();
  };
  Layout::Title("Given at once");
  pair([] {
    Layout::Button("Coins", Lines("coin 5000", "+5,000"));
    Layout::Button("Diamonds", Lines("ruby 500", "+500"));
  });
  pair([] {
    Layout::Button("Experience", Lines("addexp 1000000", "+1,000,000"));
    // The same line a hundred times: 100 times 1,000,000 gives the 100,000,000 of the answer.
    Layout::Button("Highest level", Lines("addexp 1000000", "+100,000,000", 100));
  });
  pair([] {
    Layout::Button("Boosts", PanelWork::CheatBoost);
    Layout::Button("Complete missions", PanelWork::CheatQuest);
  });

  Layout::Title("On the way");
  pair([] {
    Layout::Button("Skip tutorial", SkipLessons);
    Layout::Button("Playlists' tutorial anew", [] {
      Orvane::Playlist::UI::PlaylistTutorial::ResetUserStep();
      return std::string("From its first step");
    });
  });
  pair([] {
    Layout::Button("End the week's challenge", [] {
      if (!Orvane::WeeklyChallengeController::Instance()->Initialized())
        return std::string("There is no challenge");
      MessageBus::Announce(Message(MessageBusType::EndWeeklyChallengeEvent));
      return std::string("Ended");
    });
    Layout::Button("First date, quits", [] {
      AskBeforeQuit("Set the first date?", "Nothing is deleted. The game ends.", PanelWork::CheatFirstDate);
    });
  });

  Layout::Title("Songs from the content service");
  pair([] {
    Layout::Button("Its test server", PanelWork::UseContentTestServer);
    // The players' server is asked with an empty key, the test server with the shared access key.
    Layout::Button("Its players' server",
                   [] { return ChangeQrdServer(Music::QRD::QRDConstant::API_BASE_URL(), ""); });
  });

  Layout::Title("Deletes the player, and quits");
  // Holds until the function ends, so it colours both buttons below. A harmless button added after
  // this line would be coloured too.
  const Layout::SetColor rose(Rose());
  pair([] {
    Layout::Button("Clear all data", [] {
      AskBeforeWipe("Clear all data?", [] {
        WipePlayer();
        Quit();
      });
    });
    Layout::Button("Reset the tournament", AskForTournament);
  });
}
