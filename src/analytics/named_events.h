/*
 * Gives game code a method for each thing it reports, so that event names and parameter keys are
 * chosen here and not by the callers. Events that need only their arguments are sent in line, and
 * those that look up other state or keep some are defined elsewhere. Three private senders decide
 * whether a running count goes along and under which key. Two structs of static methods report
 * exceptions, notifications and popups.
 */
#pragma once

#include <cstdint>
#include <string>

#include "services/event_params.h"

struct AudioDeviceInfo;
// Declaring the enum with its underlying type is enough to pass it by value without its header;
// int32_t has to match the full definition.
enum class GAME_PLAY_MODE : int32_t;

namespace Orvane::Utils {

// The part of AnalyticsHelper that tells of everything that has an event of its own.
class NamedEvents {
 public:
  using Text = std::string;

  // ---- Screens, and the way to them

  void LogOpenScene(const Text& name);
  // The event's name serves as its key as well, so a rename has to change both.
  void LogScreenView(const Text& name) { Send("screen_view", {{"screen_view", name}}); }
  // Sends the same event as LogScreenView, so calling both for one screen reports it twice.
  void LogScreenShow(const Text& name) { LogScreenView(name); }
  void LogBottomClickWithAccum(const Text& placement) {
    SendCounted("bottom_click", {{"placement", placement}});
  }
  void LogOnBoarding(const Text& step) { Send("Onboarding", {{"Onboarding", step}}); }
  // A new value needs a line in the DESCRIBE_ENUM block of the source file too, which supplies the
  // text that is sent.
  enum class FeatureScreen { play, search };
  void LogTutorialPopupShown(FeatureScreen feature);
  void LogTutorialButtonClick(FeatureScreen feature);
  void LogTutorialExitClick(FeatureScreen feature);
  void LogClickItem(const Text& /*item*/) {}

  // ---- Loading

  enum class LoadingType { song_select_loading, initial_loading };
  // An empty errorId goes out as a blank value, not as empty text, so a success needs no argument
  // for it.
  void LogLoadingResult(LoadingType type, const Text& songId, const Text& songName, double seconds,
                        const Text& result, const Text& errorId = {});
  // With the id of the present loading of a song. The next one after a reset has a new one.
  void LogGameSessionLoadingEvent(const Text& name, Params params);
  void ResetGameSessionLoadingEvent();
  void LogSongListOTACheck(bool isChanged);
  void LogSongListOTALoadStart(const Text& url);
  void LogSongListOTALoadSuccess(const Text& url, double seconds);
  void LogAlbumOTACheck(bool isChanged);
  void LogAlbumOTALoadStart(const Text& url);
  void LogAlbumOTALoadSuccess(const Text& url, double seconds);
  // Sent without a count, so repeated errors with the same text can't be told apart by their
  // parameters.
  void LogDevError(const Text& info) { Send("dev_error", {{"info", info}}); }

  // ---- The device

  void LogAudioDeviceConnect(const AudioDeviceInfo* device);
  void LogAudioDeviceDisconnect(const AudioDeviceInfo* device);
  // Static, since it reads the device from the analytics context and needs nothing of the helper.
  static Text GetAudioDeviceInfo();  // "bluetooth.My Speaker"

  // ---- Advertisements

  void NativeAds_Request(const Text& event, const Text& placement);
  // This and the three variants after it send the same parameters, so only the event name from the
  // caller tells a failure from a success, click or impression.
  void NativeAds_RequestFail(const Text& event, const Text& placement) {
    NativeAds_Request(event, placement);
  }
  void NativeAds_RequestSuccess(const Text& event, const Text& placement) {
    NativeAds_Request(event, placement);
  }
  void NativeAds_Clicked(const Text& event, const Text& placement) { NativeAds_Request(event, placement); }
  void NativeAds_Impression(const Text& event, const Text& placement) { NativeAds_Request(event, placement); }
  // Only the start is reported; a call with false sends nothing.
  void LogAdsFullStateEvent(bool isStart) {
    if (isStart) Send("fullscreen_started");
  }
  void CrossPromo_Click(const Text& partyId) { SendCounted("crosspromo_click", {{"party_id", partyId}}); }

  // ---- Rewards, missions, levels

  void LogRewardSongShown(const Text& progress, const Text& rewardSong);
  void LogRewardSongReceived(const Text& song, const Text& progress, int ads) {
    SendCounted("is_reward_song_received",
                {{"song_name", song}, {"is_reward_song_progress", progress}, {"is_ad_unlock_song", ads}});
  }
  void LogRewardSongClose() { Send("is_reward_song_close"); }
  void LogQuestCompleted(int id);
  // packId goes out as given, while LogQuestCompleted takes its number from the profile as the
  // cycle plus 1. Pass a number counted from 1 if the two events are to agree.
  void LogQuestClick(int id, int packId, const Text& category, float progression) {
    SendMiscounted(
        "quest_click",
        {{"quest_id", id}, {"reward_pack_no", packId}, {"category", category}, {"progression", progression}});
  }
  void LogLevelUp(int level) { Send("level_up", {{"level", level}}); }
  void LogSongShardReceived(int amount, const Text& source) {
    Send("song_shard_received", {{"amount", amount}, {"source", source}});
  }
  void LogSongShardUnlock() { Send("song_unlock_shard_received"); }
  void LogSongShardClick() { Send("song_shard_click"); }

  // ---- Search

  void LogSongRequest(const Text& song, const Text& artist);
  void LogSongRequestPopupImpression() { Send("request_impression"); }
  enum class SearchFinishAction {
    close_search_bar_or_navigate_away,
    clear_search_bar,
    interact_with_search_result,
  };
  // The pairs in names and ids are added as they are, so the caller chooses their keys and must
  // avoid those that the method sets itself, such as "search_keywords".
  void LogSongSearch(const Text& keyword, SearchFinishAction action, int count, const Params& names,
                     const Params& ids);

  // ---- Other players

  void LogOpenLeaderBoardClick(const Text& location) {
    if (!location.empty()) SendCounted("ldb_click", {{"location", location}});
  }
  void LogFBLoginClick(const Text& location);
  // Takes its location from the last LogFBLoginClick of this run, and sends nothing without one.
  void LogFBLoginFailed();
  void LogLeaderboardImpression() { SendCounted("leaderboard_impression"); }
  void LogProfileImpression() { SendCounted("profile_impression"); }
  void LogBattleImpression() { SendCounted("battle_impression"); }
  void LogLeaderboardEngagement() { SendCounted("leaderboard_engagement"); }
  void LogProfileEngagement() { SendCounted("profile_engagement"); }
  // An empty id drops the whole event, whatever ownNumber is.
  void LogAvatarChangeClosed(int ownNumber, const Text& id) {
    if (!id.empty()) SendCounted("avt_change_close", {{"id", id}, {"own_number", ownNumber}});
  }
  // Belongs to the events whose count has the other spelling; moving it to SendCounted would
  // rename the key for its readers.
  void LogEmoSent(const Text& emotion) { SendMiscounted("emo_sent", {{"emo_type", emotion}}); }
  void LogSpectatorModeSwitch() { Send("spectator_mode_switch"); }
  void LogSpectatorModeClick() { Send("spectator_mode_click"); }
  void LogTourPopupShown() { Send("tour_popup_intro_shown"); }
  void LogTourPopupConfirm() { Send("tour_popup_confirmed"); }
  void LogEventChallenge(GAME_PLAY_MODE mode);
  void LogBattlePlayerInfo(int level, int songId);
  void LogBattleModeFinish(bool won);
  // The way to a battle, each with the time since the one before.
  void LogTimeBeginToMovetoGP();
  void LogTimeMoveToGPToReadySong();
  void LogTimeReadySongToBattleReady();

 private:
  // Params is taken by value and moved on from here, so a list that is written in the call needn't
  // be copied at this step.
  static void Send(const Text& event, Params params = {});
  static void SendCounted(const Text& event, Params params = {});  // with "accumulated_count"
  // The same with "accummulated_count", as the readers of some events know it.
  static void SendMiscounted(const Text& event, Params params = {});
};

}  // namespace Orvane::Utils

struct ReportLogService {
  static void LogException(const std::string& text);
};

// Notifications, and popups that are made afar.
struct CommunicationEventTracking {
  using Text = std::string;
  static void LogNotificationOpen(const Text& id, const Text& action);
  static void LogIngamePopupReady(const Text& id);
  static void LogIngamePopupImpression(const Text& id, const Text& location);
  static void LogIngamePopupClick(const Text& id, const Text& action);
  static void LogIngamePopupClose(const Text& id);
};
