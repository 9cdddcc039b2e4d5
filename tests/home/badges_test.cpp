/*
 * Checks that a badge shows while its group of notifications has a total above 0. SetNotifi stores
 * a count for one kind, and CountNotifi adds up the kinds of a group.
 */
#include "engine/app/test_app.h"
#include "home/badges/notifi_controll.h"

TEST(Badges, CountForTheirGroup) {
  TestApp app;
  NotificationsManager& badges = NotificationsManager::Instance();
  using enum NotificationType;
  NotifiControll& dot = SceneObject::Make("Songs").Add<NotifiControll>();
  dot.notiObj = SceneObject::Make("Dot");
  dot.type = SONG_LIST;
  // The dot has its object and type before this first frame, so it can start with both.
  app.step();
  badges.SetNotifi(G2_leaderBoard, 1);
  EXPECT_EQ(badges.CountNotifi(SONG_LIST), 0);
  badges.SetNotifi(G1_levelUpReward, 2);
  badges.SetNotifi(G1_playSong, 3);
  EXPECT_EQ(badges.CountNotifi(SONG_LIST), 5);
  // Replaces the 3 rather than adding to it, which leaves 2 in the group and the dot visible.
  badges.SetNotifi(G1_playSong, 0);
  EXPECT_TRUE(dot.notiObj->IsActive());  // the group's total
  badges.SetNotifi(G1_levelUpReward, 0);
  EXPECT_FALSE(dot.notiObj->IsActive());
}
