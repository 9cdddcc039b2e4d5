// Tags of songs, requests for missing ones, and the titles of full lists.

#include <gtest/gtest.h>

#include "config/text/localization.h"
#include "discovery/items/request_song_popup_handler.h"
#include "discovery/items/song_tag_script.h"
#include "discovery/tab/discovery_bases.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "ui/hex_colour.h"

#include "../analytics/sent_events.h"

using Orvane::SongTagScript;

TEST(SongTags, WearTheStyleOfTheirNameInAnyLetterCase) {
  TestApp app;
  SongTagScript& tag = *Instantiate(*LoadResource<Template>("kit/SongTag")).Get<SongTagScript>();
  tag.UpdateUI("hell");
  const Colour hell = tag._text->colour;
  tag.UpdateUI("Unheard of");
  EXPECT_EQ(tag._text->Text(), "Unheard of");
  EXPECT_NE(tag._text->colour, hell);
  tag.UpdateUI("HELL");
  EXPECT_EQ(tag._text->colour, hell);
  for (int i = 0; i < 3; ++i) tag.UpdateUI("Unheard of");
  const auto complaints = std::count_if(app.log().begin(), app.log().end(), [](const LogLine& line) {
    return line.text.find("difficulty not found: Unheard of") != std::string::npos;
  });
  EXPECT_EQ(complaints, 1);
}

TEST(DiscoveryLists, CountWhatWasPlayed) {
  TestApp app;
  Localization::Load("key\tEnglish\n1054\t{0} of {1} played\n");
  SceneObject& object = SceneObject::Make("List");
  auto& list = object.Add<BaseListDiscovery>();
  list.listRect = object;
  list.titleTxt = SceneObject::Make("Title", &object).Add<TextOrv>();
  list.playedTxt = SceneObject::Make("Played", &object).Add<TextOrv>();
  VisualState& lines = object.Add<VisualState>();
  lines.stateNames = {"One", "Two"};
  list.titleVS = lines;
  for (const auto& [played, total, showPlayed, line, state] :
       {std::tuple(3, 10, true, "3 of 10 played", 1), std::tuple(3, 10, false, "3/10", 1),
        std::tuple(0, 0, false, "0/0", 0)}) {
    list.SetTitle("Songs", played, total, showPlayed);
    EXPECT_EQ(list.playedTxt->Text(), line);
    EXPECT_EQ(lines.state(), state);
  }
}
