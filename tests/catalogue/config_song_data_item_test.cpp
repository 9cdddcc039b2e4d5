/*
 * Builds single songs from rows of table cells and checks what comes out: defaults, numbers,
 * prices, sections, file names, countries, difficulty and the stored form. A helper lays the given
 * cells into an otherwise empty row and has ReadData fill a new song from it. Several tests then
 * change state outside the song, such as a preference, the list of AB tests or the answer to a
 * catalogue question, and ask the song again.
 */
#include "catalogue/songs/config_song_data_item.h"

#include <gmock/gmock.h>

#include "catalogue/catalogue_questions.h"
#include "config/abtest/abtest_controller.h"
#include "config/country/geo_location_manager.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "game_content.h"

using namespace engine;
using testing::ElementsAre, testing::FloatEq;

namespace {

// A line of the song table with a few of its cells filled.
std::shared_ptr<ConfigSongDataItem> Song(std::initializer_list<std::pair<size_t, std::string_view>> cells,
                                         size_t size = 48) {
  std::vector<std::string_view> line(size);
  // A column outside the row makes at() throw, so a test that shortens the row through size must
  // keep its cells below it.
  for (const auto& [column, text] : cells) line.at(column) = text;
  auto song = std::make_shared<ConfigSongDataItem>();
  EXPECT_TRUE(song->ReadData(line));
  return song;
}

using Floats = std::vector<float>;

}  // namespace

TEST(ConfigSongDataItem, AShortLineKeepsTheDefaultsOfWhatItLacks) {
  TestApp app;
  // With a size of 11 the row ends at column 10, so the later columns are missing rather than
  // empty.
  const auto song = Song({{0, "12"}, {1, "\"Ode\""}, {2, "  "}, {10, "a.mid"}}, 11);
  EXPECT_EQ(song->GetCorrectSongId(), "12");
  EXPECT_EQ(song->songName, "Ode");
  EXPECT_EQ(song->singerName, "");
  EXPECT_EQ(song->SongTrackSpeed(), Floats({1, 1, 1}));
  EXPECT_EQ(song->SongTrackClip(), Floats({0, 0, 0}));
  EXPECT_TRUE(song->UnlockWithVideo());
  EXPECT_EQ(song->beginDistanceBySecond, 1500);
  EXPECT_EQ(song->addExtraDistance, 1000);
  EXPECT_EQ(song->genre, "All");
  EXPECT_EQ(song->popularPos, 6969);
  EXPECT_EQ(song->country, "GL");
}

TEST(ConfigSongDataItem, ReadsNumbersWithAPointAndTakesBrokenOnesForZero) {
  TestApp app;
  // Column 21 holds no number and leaves the usual 1500, while column 38, just as unreadable,
  // gives 0. The comma in 1,200.5 separates thousands.
  const auto song = Song({{21, "far"}, {25, " 0.3"}, {30, "2"}, {38, "top"}, {4, "+50"}, {22, "1,200.5"}});
  EXPECT_EQ(song->beginDistanceBySecond, 1500);
  EXPECT_EQ(song->offer, 0.3f);
  EXPECT_FALSE(song->isChangePitch);
  EXPECT_EQ(song->popularPos, 0);
  EXPECT_EQ(song->addExtraDistance, 1200.5f);
  EXPECT_EQ(song->GetPriceWithOffer(), 0);
  // Without a type the price is 0; as a RUBY song it is 50 less 30 percent, which gives 35.
  song->SetTypes_S(SongTypes::RUBY);
  EXPECT_EQ(song->GetPriceWithOffer(), 35);
  EXPECT_TRUE(Song({{30, "1"}})->isChangePitch);
}

TEST(ConfigSongDataItem, ItsSectionsFollowItsTextsAndItsLength) {
  TestApp app;
  const auto song = Song({{19, "0;10;20"}, {20, "1;2;4"}});
  // Each stretch is divided by its own speed: 10 / 1 = 10, then 10 + 10 / 2 = 15.
  EXPECT_EQ(song->SongTrackClipScaled(), Floats({0, 10, 15}));
  EXPECT_EQ(song->GetSpeedinGameTrack(5), 1.25f);
  song->UpdateSongTrackClip("0,30;x;60; 90");
  song->UpdateSongSpeed("2;0;1");
  song->UpdateSongTrackScale();
  EXPECT_EQ(song->SongTrackClip(), Floats({0, 30, 60}));
  // With speeds 2, 0 and 1 this is 30 / 2 = 15, then 15 + 30 / 1 = 45.
  EXPECT_EQ(song->SongTrackClipScaled(), Floats({0, 15, 45})) << "a speed of 0 counts as 1";

  const auto part = Song({{43, "10"}, {44, "110"}});
  EXPECT_THAT(part->SongTrackClip(), ElementsAre(FloatEq(0), FloatEq(30), FloatEq(60)));
  EXPECT_TRUE(part->IsAutoSongTrackClip());
}

TEST(ConfigSongDataItem, NamesItsFilesSafely) {
  MakeGameContent();
  TestApp app;
  // The last part of the address is kept, + becomes _ and % is dropped. The audio name starts with
  // version 3 and id 12, the preview's with the id alone.
  const auto song = Song({{0, "12"}, {9, "3"}, {11, "https://a.b/My+Song%20.mp3"}, {13, "x\\y/p+1.ogg"}});
  EXPECT_EQ(song->GetAudioFileName(), "3_12_My_Song20.mp3");
  EXPECT_EQ(song->GetAudioPreviewFileName(), "12_p_1.ogg");
  // The explicit length of 15 keeps the zero byte and the b behind it; without it the string would
  // end before that byte.
  song->urlAudioFile = std::string("https://a.b/a\0b", 15);
  EXPECT_EQ(song->GetLocalAudioFilePath(), "");
  EXPECT_EQ(app.logged("SongnameError = "), 1);
  song->id = 0, song->qrdID = "Cantrel";
  song->urlAudioFile = "https://a.b/level_2018_Mar1", song->versionAudioFile = 0;
  EXPECT_EQ(song->GetAudioFileName(), "") << "the game's own table";
}

TEST(ConfigSongDataItem, TellsItsCountriesAndItsUnlockType) {
  TestApp app;
  preferences().SetText(GeoLocationManager::kForced, "CN");
  const auto song = Song({{3, "-3"}, {45, "VN;th"}, {27, "BY_MAGIC"}, {40, "abc"}});
  EXPECT_EQ(song->levelUnlock, -1);
  EXPECT_EQ(Song({{3, "-5"}})->levelUnlock, -5);
  EXPECT_TRUE(song->IsCountrySupport("TH"));
  EXPECT_FALSE(Song({})->IsCountrySupport("TH"));
  EXPECT_EQ(song->Types_S(), SongTypes::NONE);
  // Asking again must not log the unknown type a second time.
  EXPECT_EQ(song->Types_S(), SongTypes::NONE);
  EXPECT_EQ(app.logged("BY_MAGIC"), 1);
  EXPECT_EQ(song->GetCorrectSongId(), "abc");
}

TEST(ConfigSongDataItem, IsCheaperWhileTheChartSaysSo) {
  TestApp app;
  float inChart = 0.2f;
  // The lambda holds inChart by reference, so changing it below changes the price of a song that
  // already exists: 50 less 20 percent is 40, and with 0 it is 50 again.
  AskedByCatalogue().discountInChart.Anew() = [&](int) { return inChart; };
  const auto song = Song({{4, "50"}, {27, "RUBY"}});
  EXPECT_TRUE(song->IsSafe());
  EXPECT_EQ(song->GetPriceWithOffer(), 40);
  EXPECT_EQ(Song({{4, "50"}, {25, "0.5"}, {27, "RUBY"}})->GetPriceWithOffer(), 25)
      << "its own offer comes first";
  inChart = 0;
  EXPECT_FALSE(song->IsSafe());
  EXPECT_EQ(song->GetPriceWithOffer(), 50);
  inChart = 0.2f;
  EXPECT_FALSE(Song({{27, "LEVEL"}})->IsSafe());
}

TEST(ConfigSongDataItem, TellsItsDifficultyWhereItIsShown) {
  TestApp app;
  const auto song = Song({{21, "1300"}});
  EXPECT_EQ(song->GetDifficultText(), "");
  const auto test = std::make_shared<AbTestModel>();
  test->abName = "AB_SHOW_DIFFICULTY";
  test->listData = {"1300,1700"};
  AbtestController::Instance()->listAllAbtestModel = {test};
  // Both borders belong to the upper step: 1299 gets 954, 1300 gets 955 and 1700 already gets 956.
  EXPECT_EQ(song->GetDifficultText(), Localization::Get("955"));
  EXPECT_EQ(song->GetDifficultTextByBeginDistance(1299), Localization::Get("954"));
  EXPECT_EQ(song->GetDifficultTextByBeginDistance(1700), Localization::Get("956"));
}

TEST(ConfigSongDataItem, ComesBackFromItsStoredForm) {
  TestApp app;
  const auto song = Song({{0, "7"}, {1, "Ode"}, {19, "0;10;20"}, {27, "COIN"}, {47, "1.5"}});
  song->SetIsLocalFile(1);
  song->songBPM = 99;
  const Json json = WriteJson(*song);
  EXPECT_EQ(json["SongTrackClip"].size(), 3u);
  EXPECT_EQ(json.Find("songBPM"), nullptr);
  ConfigSongDataItem read;
  ASSERT_TRUE(ReadJson(json, read));
  // Writing the song that was read once more shows up stored fields that got lost on the way.
  // Equals holds although songBPM is not in the JSON; Clone does carry it over.
  EXPECT_EQ(WriteJson(read), json);
  EXPECT_TRUE(read.Equals(*song));

  const auto copy = song->Clone();
  EXPECT_EQ(copy->songBPM, 99);
  EXPECT_EQ(copy->manualContentSpeed, 1);
  EXPECT_TRUE(copy->IsLocalFile());
}
