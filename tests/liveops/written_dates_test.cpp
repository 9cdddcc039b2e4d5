// Dates that people write into documents mean the same in each of them.

#include <gtest/gtest.h>

#include "engine/app/test_app.h"
#include "liveops/cards/ingame_popup.h"
#include "liveops/notifications/local_push_remote_config.h"
#include "liveops/party/party.h"

// Runs each text through the three readers of dates, an ingame card, a push campaign and a party,
// and expects the same moment from all of them. Texts with slashes put the month before the day
// unless the year leads, so 15/1/2026 is refused. An empty LocalTime stands for a text that is no
// date.
TEST(WrittenDates, HoldForCardsCampaignsAndParties) {
  TestApp app;
  const LocalTime evening = LocalTime::Of(2030, 12, 4, 18, 5);
  const std::pair<const char*, LocalTime> dates[] = {
      {"2030-12-04T18:05:00", evening},
      {"2030-12-04 18:05:00.000 +00:00", evening},
      {"2030/12/4 18:05", evening},
      {"12/4/2030 6:05 PM", evening},
      {"12/4/30 6:5 pm", evening},
      {"2030/12/04 23:05 +05:00", evening},
      {"4 Dec 2030 18:05", evening},
      {"December 4, 2030, 6:05:00 PM", evening},
      {" 1/15/26 ", LocalTime::Of(2026, 1, 15)},
      {"2026/01/15 12:30 AM", LocalTime::Of(2026, 1, 15, 0, 30)},
      {"15/1/2026", {}},
      {"2026/2/30", {}},
      {"1/15/26 13:00 PM", {}},
      {"1/15/26 25:00", {}},
      {"1/15/126", {}},
      {"soon", {}},
  };
  int unread = 0;
  for (const auto& [text, date] : dates) {
    SCOPED_TRACE(text);
    IngamePopup card;
    card.dateTimeBegin = text;
    EXPECT_EQ(card.dateTimeBeginDT(), date);
    // A refused text must be logged once by the card, even though the date is asked for a single
    // time here.
    unread += date.ticks == 0;
    EXPECT_EQ(app.logged("is no date"), unread);

    OrvNotificationData campaign;
    campaign.type = "one_time", campaign.fireTimeStr = campaign.endTimeStr = text,
    campaign.isRecipientTimeZone = true;
    const auto planned = GetFireTimesFromData(campaign, LocalTime::Of(2026, 1, 1));
    // Takes the written offset away: 23:05 at +05:00 is 18:05.
    const auto instant = [](const WrittenDate& written) {
      return LocalTime{written.ticks - written.offsetTicks};
    };
    EXPECT_EQ(planned.empty() ? LocalTime() : instant(planned[0].fireTime), date);
    EXPECT_EQ(instant(campaign.endTime()), date);

    const auto party = LiveOp::PartySystem::Party::ParseFromJSON(
        R"({"partyID": 7, "features": [], "startAt": ")" + std::string(text) + "\"}");
    EXPECT_EQ(party ? party->startAt : LocalTime(), date);
    // The campaign and the party may log the same text too, so the count is taken afresh for the
    // next card.
    unread = app.logged("is no date");
  }
}
