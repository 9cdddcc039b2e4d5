/*
 * Tests the popup in which a song for a battle is chosen. A table of three songs is put into the
 * configuration, the popup lists it, a search narrows the list, and a press on a row hands song
 * and position to the caller's callback.
 */
#include "online/lobby/choose_song_popup.h"

#include <gtest/gtest.h>

#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "game_content.h"
#include "navigation/view_stack/sv_root.h"

namespace {

TEST(OnlineSongChoice, GivesTheSongThatIsNamedAndOnlyOne) {
  TestApp app({.firstScene = (MakeGameContent(), "Battles")});
  app.step();
  const auto table = std::make_shared<ConfigSongData>();
  for (const char* name : {"Clair de lune", "Für Elise", "Elise again"}) {
    const auto song = std::make_shared<ConfigSongDataItem>();
    // Name and id are the same, so the recorded id tells which song was chosen.
    song->songName = song->qrdID = name;
    table->records.push_back(song);
  }
  ConfigManager::Instance()->SetConfigOnlineSong(table);

  std::vector<std::string> chosen;
  OnlineSelectSongPopup::PopupData choice;
  choice.OnSongSelected = [&](const auto& song, int position) {
    chosen.push_back(song->qrdID + " " + std::to_string(position));
  };
  SV_Root::Instance()->LoadPopup("OnlineSelectSongPopup", choice);
  app.run(1);
  OnlineSelectSongPopup& popup = *SV_Root::Instance()->top()->object().Get<OnlineSelectSongPopup>();
  ASSERT_EQ(popup.songListView->Count(), 3);
  // Case and outer spaces don't matter: two of the three names contain "elise".
  popup.inputSearchField->inputField->SetText("  ELISE ");
  app.step(2);
  ASSERT_EQ(popup.songListView->Count(), 2);

  OnlineSongItem& second = *popup.songListView->ShownItem(1)->Get<OnlineSongItem>();
  EXPECT_EQ(second.titleText->text(), "Elise again");
  second.OnSelectBtnClicked();
  // A press on another row after the choice must not call back again. The one answer reports
  // position 2, though the row's index in the narrowed list is 1.
  popup.songListView->ShownItem(0)->Get<OnlineSongItem>()->OnSelectBtnClicked();
  EXPECT_EQ(chosen, std::vector<std::string>{"Elise again 2"});
}

}  // namespace
