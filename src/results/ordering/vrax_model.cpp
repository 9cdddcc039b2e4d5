/*
 * Keeps a row of numbers whose names stand in one fixed list, and turns it into JSON and back. A
 * name and its number share the same index, so values_ must have exactly as many entries as
 * Names(). VRAXAnalytics finds a counter by putting "count_" before an event's name, so adding or
 * removing a name here decides whether that event is counted. "sum_engagement_time_sec" has to
 * stay, since its number is raised without a test for null.
 */
#include "results/ordering/vrax_model.h"

#include "engine/data/json.h"

// In the order in which they are sent.
const std::vector<std::string_view>& VRAXModel::Names() {
  // clang-format off
  static const std::vector<std::string_view> names{
    "is_LikeFanpage", "sum_engagement_time_sec", "count_coin_spent_2", "count_ruby_spent_purchasesong_2",
    "count_VideoAds_Finish", "count_Battle_Mode_Win", "count_Battle_Mode_Lose", "count_MP_Custom_finish",
    "count_MP_Custom_Joinroom", "count_MP_Onboarding_Showpopup", "count_MP_Onboarding_Showpopup_Yes",
    "count_MP_Play_Click", "count_MP_Player_Battle", "count_MP_Player_Leave_Room", "count_Song_start",
    "count_FullAds_Click", "count_FullAds_Show", "count_Cecullar_User", "count_Wifi_User",
    "count_Challenge_beginer", "count_Challenge_skilled", "count_Challenge_share_Click",
    "count_Challenge_share_Shared", "count_Christmasbox_Click", "count_Continue_By_RewardVideo",
    "count_Continue_UseDiamond", "count_Continue_Game", "count_ContinuePopup_show",
    "count_DailyAdsPopUp_Show", "count_DailyAdsPopUp_Click", "count_Dailyreward_show",
    "count_Dailyreward_claim", "count_EventBox_Click", "count_FB_Invite_Friend_Click",
    "count_FB_Invite_Friend_Click_setting", "count_Fb_Invite_Success_setting",
    "count_Free_open_treasure_hunt", "count_Freetrial_pack_show", "count_Freetrial_pack_start",
    "count_friendchallenge_sent", "count_FriendLeaderboard_share_Click",
    "count_FriendLeaderboard_share_Shared", "count_FriendsongLeaderboard_share_Click",
    "count_FriendsongLeaderboard_share_Shared", "count_GACHA_BUY_KEY", "count_Gacha_Openby_key",
    "count_Gacha_watch_video", "count_GlobalLeaderboard_share_Click",
    "count_GlobalLeaderboard_share_Shared", "count_GlobalsongLeaderboard_share_Click",
    "count_GlobalsongLeaderboard_share_Shared", "count_Leadboard_click", "count_LevelReward_Claim",
    "count_LevelReward_Seen", "count_notification_dismiss", "count_notification_foreground",
    "count_notification_open", "count_notification_receive", "count_User_Deny_PN",
    "count_Online_share_Click", "count_Online_share_Shared", "count_OnRoomKickout", "count_Quest_Claimed",
    "count_RankUp_share_Click", "count_RankUp_share_Shared", "count_RateBtnClick",
    "count_Result_share_Click", "count_Result_share_Shared", "count_Setting_Click",
    "count_Tutorial_Setting", "count_tutorial_start", "count_Coin_exchange_Diamond_large",
    "count_Coin_exchange_Diamond_medium", "count_Coin_exchange_Diamond_small",
    "count_Coin_exchange_Life_large", "count_Coin_exchange_Life_medium", "count_Coin_exchange_Life_small",
    "count_Favorite_chose",
  };
  // clang-format on
  return names;
}

// Goes through the list from the front and gives null for an unknown name, which callers use to
// skip events that aren't counted.
int* VRAXModel::Find(std::string_view name) {
  const auto found = std::ranges::find(Names(), name);
  // "sum_engagement_time_sec" is second in the list, so it gives the address of values_[1]. The
  // pointer leads into this model, so writing through it changes the record directly, and it
  // mustn't outlive the model.
  return found == Names().end() ? nullptr : &values_[size_t(found - Names().begin())];
}

// The same text serves as the saved file and as the body sent to the ranking model, so a change of
// format affects both.
std::string VRAXModel::ToText() const {
  Json record = Json::Object();
  for (size_t i = 0; i < values_.size(); ++i) record.Set(Names()[i], values_[i]);
  return record.Dump();
}

VRAXModel VRAXModel::FromText(std::string_view text) {
  VRAXModel model;
  const Json record = Json::Parse(text).value;
  // Looked up by name and not by position, so a saved file still reads correctly after names have
  // changed places in the list. Names in the file that the list no longer has are ignored, and are
  // gone after the next save.
  for (size_t i = 0; i < model.values_.size(); ++i) model.values_[i] = int(record[Names()[i]].AsInt());
  return model;
}
