/*
 * Gathers the event names, parameter names and logging calls of battles as static members, so
 * callers need no instance. The place and the start time are shared for the whole run: callers set
 * them as the player moves on, and error and time events read them later. An instance matters for
 * the two overrides, which receive news of the connection and report it through TellError.
 */
#pragma once

#include "online/net/client_handler.h"
#include "services/event_params.h"

// What the game counts of battles. As a component it tells when the connection ends, or the server closes.
class OnlineAnalyticHelper : public Mutiplayer::ClientHandler {
 public:
  // The names go out with error events as they are described in the source file, so a new place
  // needs an entry there too.
  enum class LOCATION : int32_t {
    login_qm,
    login_cm,
    in_room_qm,
    in_room_cm,
    create_room_cm,
    join_room_cm,
    join_room_qm,
    actionphase,
    loading_song,
    room_list,
    result,
  };
  // The value is the index into the table of names in LogEventOnlineWithResult. A new state needs
  // its name there at the same position, or the lookup runs past the end.
  enum class STATE_EVENT : int32_t { successful, fail, exit };

  // Of this run.
  static LOCATION& location();
  // A reference to the stored value, so assigning to it moves the start for the time events.
  static float& startTime();  // of the latest wait, in real time

  // The counts of calls that are events of their own.
  static inline const std::vector<int> LOG_ONLINEMODE_CLICK_LIST = {1};
  // By this list the 7th, 9th, 10th and 14th starts have an event, while the 8th has none.
  static inline const std::vector<int> LOG_ONLINEMODE_SONGSTART_LIST = {7, 9, 10, 14};
  static constexpr const char* PREF_ONLINEMODE_CLICK = "onlinemode_click_counter";
  static constexpr const char* PREF_ONLINEMODE_SONGSTART_COUNTER = "pref_onlinemode_songstart_counter";

  using Text = const char*;
  // These texts are sent unchanged as event names, so editing one splits its counts into an old
  // and a new event.
  static constexpr Text ONLINEMODE_CLICK = "onlinemode_click";
  static constexpr Text ONLINEMODE_TYPEMODE_CLICK = "onlinemode_typemode_click";
  static constexpr Text ONLINEMODE_QM_SEARCHINGPLAYER = "onlinemode_qm_searchingplayer";
  static constexpr Text ONLINEMODE_CM_SEARCHINGPLAYER = "onlinemode_cm_searchingplayer";
  static constexpr Text ONLINEMODE_QM_LOADINGSONG = "onlinemode_qm_loadingsong";
  static constexpr Text ONLINEMODE_CM_LOADINGSONG = "onlinemode_cm_loadingsong";
  static constexpr Text ONLINEMODE_QM_READY = "onlinemode_qm_ready";
  static constexpr Text ONLINEMODE_CM_READY = "onlinemode_cm_ready";
  static constexpr Text ONLINEMODE_SONGSTART = "onlinemode_songstart";
  static constexpr Text ONLINEMODE_SONGEND = "onlinemode_songend";
  static constexpr Text ONLINEMODE_QM_BUYSONG = "onlinemode_qm_buysong";
  static constexpr Text ONLINEMODE_CM_BUYSONG = "onlinemode_cm_buysong";
  static constexpr Text ONLINEMODE_REPLAY = "onlinemode_replay";
  static constexpr Text ONLINEMODE_EXIT = "onlinemode_exit";
  static constexpr Text ONLINEMODE_CM_CREATEROOM_CLICK = "onlinemode_cm_createroom_click";
  static constexpr Text ONLINEMODE_CM_CREATEROOM = "onlinemode_cm_createroom";
  static constexpr Text ONLINEMODE_CM_JOINROOM_CLICK = "onlinemode_cm_joinroom_click";
  static constexpr Text ONLINEMODE_CM_JOINROOM = "onlinemode_cm_joinroom";
  // For errors that come as a bare response code; those with a text, and maintenance, go under the
  // next name.
  static constexpr Text ONLINEMODE_ERROR = "onlinemode_error";
  static constexpr Text ONLINEMODE_SERVER_DISCONNECT = "onlinemode_server_disconnect";
  static constexpr Text ONLINEMODE_UNKNOWN_ERROR = "onlinemode_unknown_error";
  static constexpr Text ONLINEMODE_CHANGE_SCENE = "onlinemode_change_scene";
  static constexpr Text ONLINEMODE_WAITING_TIME = "onlinemode_waiting_time";
  static constexpr Text ONLINEMODE_SERVER_KICK = "onlinemode_server_kick";
  static constexpr Text BATTLERANKING_INFO_CLICK = "battleranking_info_click";
  static constexpr Text BATTLERANKING_INFO_CLOSE = "battleranking_info_close";
  static constexpr Text BATTLERANKING_SEASON_ENDED_POPUP_SHOW = "battleranking_season_ended_popup_show";
  static constexpr Text BATTLERANKING_SEASON_ENDED_REWARD_OPEN = "battleranking_season_ended_reward_open";
  static constexpr Text BATTLERANKING_SEASON_ENDED_REWARD_CLAIM = "battleranking_season_ended_reward_claim";
  static constexpr Text BATTLERANKING_PROMO_POPUP_SHOW = "battleranking_promo_popup_show";
  static constexpr Text BATTLERANKING_PROMO_POPUP_CLICK = "battleranking_promo_popup_click";
  // The first is a parameter's name, the other two are its possible values in
  // LogEventOnlineWithType.
  static constexpr Text TYPEMODE = "typemode", QUICKMATCH = "quickmatch", CUSTOMMATCH = "custommatch";
  // Parameter names as well: one for LogUnknownError, the other for the events that carry seconds.
  static constexpr Text REASON = "reason", TIME = "time";

  // The other logging calls end here. The pairs are taken by value and moved on, so a caller can
  // pass a temporary list.
  static void LogEventOnlineNormal(const std::string& event, Orvane::Utils::Params pairs = {});
  static void LogEventOnlineWithType(const std::string& event, bool isCustomMatch);
  static void LogEventOnlineWithResult(const std::string& event, STATE_EVENT state);
  static void LogEventOnlineBuySong(const std::string& event, const std::string& songId);
  // The error text may be empty, in which case the code's name stands in for it. The place isn't a
  // parameter but is taken from location().
  static void LogEventOnlineError(Mutiplayer::ResponseType code, Mutiplayer::RequestType request,
                                  const std::string& error, bool hasInternet);
  static void LogUnknownError(const std::string& reason);
  // With the seconds since SetTimer.
  static void LogWaitingTime();
  static void LogServerKick();
  static void LogChangeScene();

  // Call it when a wait begins; a second call discards the earlier start.
  static void SetTimer();
  // Stays in force until the next call, so a screen that doesn't set it has its errors logged
  // under the previous place.
  static void SetCurrentLocation(LOCATION now) { location() = now; }
  // Answers at once from the reachability of a network, unlike the check in TellError, which
  // answers through a callback.
  static bool HasInternet();

  void OnDisconnected() override;
  void OnServerMaintain() override;

 private:
  // Returns before the event is necessarily sent, as the internet check comes first.
  void TellError(Mutiplayer::ResponseType code, const std::string& error);
};
