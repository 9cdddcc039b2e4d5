/*
 * Takes the battle data of a player through seasons, ranks, rewards, frames and a restart, and
 * checks the addresses of pictures. A test first makes a TestApp, then changes the data that the
 * one ranking controller holds and mostly asks the controller for the result. Since that data
 * belongs to the profile, it has to be saved before a restart to be found again. The addresses
 * come from the settings, which are read anew after a restart.
 */
#include <gtest/gtest.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "playerdata/player_data_service.h"
#include "rankings/pictures/picture_addresses.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/battle_ranking_config.h"

namespace {

TEST(BattleSeasons, ShowTheRankOfTheSeasonBefore) {
  TestApp app;
  APIRankingController& ranking = *APIRankingController::Instance();
  LocalRankBMData& data = ranking.RankingData();
  data.UpdateSeason(3);
  // A rank of zero means no rank yet and leaves no entry in the history.
  data.UpdateRank(0);
  EXPECT_TRUE(data.history.empty());
  data.UpdateRank(30);
  // While season 3 has the only entry, its own rank is what comes back.
  EXPECT_EQ(ranking.GetLastRank(), 30);
  // A new season starts without a rank, and it gets an entry only with its first one, so the
  // history still holds one.
  data.UpdateSeason(4);
  EXPECT_EQ(ranking.Rank(), 0);
  EXPECT_EQ(data.history.size(), 1u);
  data.UpdateRank(41);
  // A later rank in the same season replaces the one before: 40 is what season 5 sees below.
  data.UpdateRank(40);
  EXPECT_EQ(ranking.GetLastRank(), 30);
  data.UpdateSeason(5);
  EXPECT_EQ(ranking.GetLastRank(), 40);
}

TEST(BattleSeasons, KeepTenAndLookAtElevenForAReward) {
  TestApp app;
  APIRankingController& ranking = *APIRankingController::Instance();
  LocalRankBMData& data = ranking.RankingData();
  EXPECT_EQ(ranking.CheckIfLastSeasonGetReward(), -1);
  // Twelve ranked seasons, of which the two oldest drop out, leaving 3 to 12.
  for (int season = 1; season <= 12; ++season) {
    data.UpdateSeason(season);
    data.UpdateRank(season);
  }
  ASSERT_EQ(data.history.size(), 10u);
  EXPECT_EQ(data.history[0].season, 3);
  // Everything but season 3 is claimed, so 3 is the one reward that is still open.
  for (int season = 4; season <= 12; ++season) data.ClaimReward(season);
  // A claim for a season without a rank makes an entry of its own. The newest eleven are now 3 to
  // 12 and 20, so season 3 is still looked at.
  data.ClaimReward(20, 7);
  EXPECT_EQ(ranking.CheckIfLastSeasonGetReward(), 3);
  // The entry for season 2 is sorted in at the front. It is older than all others and moves
  // nothing out of view.
  data.ClaimReward(2);
  EXPECT_EQ(data.history[0].season, 2);
  EXPECT_EQ(ranking.CheckIfLastSeasonGetReward(), 3);
  // With 21 the newest eleven are 4 to 12, 20 and 21. Season 3 falls out, and -1 says that nothing
  // is left to claim.
  data.ClaimReward(21);
  EXPECT_EQ(ranking.CheckIfLastSeasonGetReward(), -1);
}

TEST(BattleSeasons, AFrameIsSplitWheneverItChanges) {
  TestApp app;
  APIRankingController& ranking = *APIRankingController::Instance();
  ranking.SetFrame("F1,M2");
  EXPECT_EQ(ranking.Frame() + "/" + ranking.SubFrame(), "F1/M2");
  // Written past SetFrame on purpose: the parts must follow the field itself, or M2 would remain
  // beside F10.
  ranking.RankingData().curAvatarFrameType = "F10";
  EXPECT_EQ(ranking.Frame() + "/" + ranking.SubFrame(), "F10/");
  ranking.SetFrame("");
  EXPECT_EQ(ranking.Frame() + ranking.SubFrame(), "");
}

TEST(BattleSeasons, AreKeptWithTheProfileAndOpenWithCrowns) {
  TestApp app;
  // The avatar that is listed twice comes back once, so two are left after the restart.
  APIRankingController::Instance()->RankingData().allAvatar = {"Epic_1", "Epic_1", "Rare_2"};
  APIRankingController::Instance()->RankingData().UpdateSeason(9);
  PlayerDataService::Instance()->ForceSave(true);
  app.restart();
  EXPECT_EQ(APIRankingController::Instance()->UserSeason(), 9);
  EXPECT_EQ(APIRankingController::Instance()->RankingData().allAvatar.size(), 2u);

  EXPECT_FALSE(BattleRankingConfig().IsEnable());
  // Being enabled isn't enough while crown is 3 and the profile has no songs. The score below
  // opens it.
  BattleRankingConfig config{.crown = 3};
  config.enable.configs = {{1, true}};
  EXPECT_FALSE(config.IsEnable());
  Profile().UpdateSongDataScore(5, 3, 3, 100, false, "");
  EXPECT_TRUE(config.IsEnable());
}

TEST(PlayerPictures, HaveAddressesOnlyWhereThereIsAServer) {
  TestApp app;
  EXPECT_EQ(PlayerPictureAddress("5"), "");
  EXPECT_EQ(LevelFrameAddress(3), "");
  // One address ends with a slash and another doesn't, and both must give a single slash before
  // the rest.
  WriteFile(app.dataFolder() + "/settings.json",
            R"({"playerPictureUrl": "https://p.test/", "levelFrameUrl": "https://l.test",
      "rankedArtUrl": "https://a.test/", "secrets": {"playerPictureAppId": "12", "playerPictureToken": "sesame"}})");
  app.restart();
  // The id and the token are escaped: the slash becomes %2F and the bar between app id and token
  // %7C, so neither can change the shape of the address.
  EXPECT_EQ(PlayerPictureAddress("5/6"), "https://p.test/5%2F6/picture?type=normal&access_token=12%7Csesame");
  EXPECT_EQ(LevelFrameAddress(3), "https://l.test/lv3.png");
  EXPECT_EQ(RankFrameAddress("F1"), "https://a.test/Battle_Mode/RankedFrames/F1.png");
  EXPECT_EQ(APIRankingController::GetUrlAvatar("EpicCommon_1"),
            "https://a.test/Battle_Mode/Avatars/Common/EpicCommon_1.png");
  // The address contains the token, which must not reach the log even when the whole address is
  // logged.
  LogInfo(PlayerPictureAddress("5"));
  EXPECT_EQ(app.logged("sesame"), 0);
}

}  // namespace
