// Tags of songs, requests for missing ones, and the titles of full lists.

#include <gtest/gtest.h>

#include "cards/song_tag_script.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/text/localization.h"
#include "discovery/items/item_chart_controll_ugui.h"
#include "discovery/items/request_song_popup_handler.h"
#include "discovery/tab/discovery_bases.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "navigation/view_stack/sv_root.h"
#include "services/local_sink.h"
#include "ui/hex_colour.h"

using Orvane::SongTagScript;

// Checks what small discovery views show for given input: the style of a song tag, the count in a
// list title, the request popup and the badges of a chart. Each test starts its own TestApp and
// then either instantiates a template, wires a list by hand or opens the popup through SV_Root.
// Input goes in through the views' own methods, and the result is read from their labels, sprites
// and active objects, or from the log and the local sink.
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
  // The unknown name was set four times in all, but is reported only once.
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
  // With showPlayed the text comes from entry 1054 loaded above, otherwise it is the bare "3/10".
  // The last case has nothing to count and expects the title in state 0.
  for (const auto& [played, total, showPlayed, line, state] :
       {std::tuple(3, 10, true, "3 of 10 played", 1), std::tuple(3, 10, false, "3/10", 1),
        std::tuple(0, 0, false, "0/0", 0)}) {
    list.SetTitle("Songs", played, total, showPlayed);
    EXPECT_EQ(list.playedTxt->Text(), line);
    EXPECT_EQ(lines.state(), state);
  }
}

TEST(SongRequests, TellWhatWasWrittenAndRefuseNothing) {
  TestApp app;
  MessageBus::Instance()->Initialize();
  const auto open = [&app]() -> Orvane::RequestSongPopupHandler& {
    SV_Root::Instance()->LoadPopup("RequestSongPopup");
    app.run(0.5);
    // A cast to a reference throws if another view is on top, so a wrong popup cannot go
    // unnoticed.
    return dynamic_cast<Orvane::RequestSongPopupHandler&>(*SV_Root::Instance()->top());
  };
  auto& popup = open();
  const std::string hint = popup.subSongNameLbl->Text();
  popup.OnRequestBtnClicked();
  app.run(0.5);
  EXPECT_EQ(popup.subSongNameLbl->Text(), "RequestNoSong");
  popup.OnCloseButtonClicked();
  app.run(0.5);

  // Opened again, the popup must show its first hint and not the complaint of the last visit.
  auto& next = open();
  EXPECT_EQ(next.subSongNameLbl->Text(), hint);
  // An artist alone is enough for a request; the field left empty must not appear among the
  // parameters.
  next.requestArtistField->SetText("Clara");
  next.OnRequestBtnClicked();
  app.run(0.5);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  const auto sent = localSink().records({.name = "request_submit", .sink = "analytics"});
  ASSERT_EQ(sent.size(), 1u);
  const auto has = [&](std::string_view name) {
    return std::any_of(sent[0].params.begin(), sent[0].params.end(),
                       [&](const auto& one) { return one.name == name; });
  };
  EXPECT_TRUE(has("request_artist"));
  EXPECT_FALSE(has("song_name"));
}

TEST(ChartRanks, ShowWhereASongCameFrom) {
  TestApp app;
  auto& item =
      *Instantiate(*LoadResource<Template>("templates/discovery/ChartRank")).Get<ItemChartControllUGUI>();
  // A rise from 4 to 1 shows "3" and a fall from 2 to 9 shows "7". An unchanged rank and the jump
  // from 21 to 2 have no number to check. Ranks 5 and 9 share badge 3.
  for (const auto& [rank, previous, badge, status, number] :
       {std::tuple(1, 4, 0, 1, "3"), std::tuple(5, 5, 3, 3, ""), std::tuple(2, 21, 1, 0, ""),
        std::tuple(9, 2, 3, 2, "7")}) {
    item.SetData({.rank = rank, .previous = previous});
    // Without this, two empty sprites would pass as equal in the next check.
    ASSERT_TRUE(item.imgRank->sprite);
    EXPECT_EQ(item.imgRank->sprite, item.listImgRank[size_t(badge)]);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(item.lStatus[size_t(i)]->IsActive(), i == status) << rank;
    if (*number) EXPECT_EQ(item.lStatus[size_t(status)]->GetInChildren<Label>(true)->Text(), number);
  }
}
