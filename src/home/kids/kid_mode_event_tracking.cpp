/*
 * Turns moments of the child's mode into named analytics events. Each Log method builds its
 * parameters, with At giving the place as a text, and hands them to Send, which passes them to
 * AnalyticsHelper. No state is kept between calls, so they can come in whatever order.
 */
#include "home/kids/kid_mode_event_tracking.h"

#include "analytics/analytics_helper.h"

using Orvane::Utils::Param, Orvane::Utils::Params;

namespace {

// A location other than intro is sent as "profile", so a new enumerator needs its own text here.
Param At(KidModeEventTracking::Location location) {
  return {"location", location == KidModeEventTracking::Location::intro ? "intro" : "profile"};
}

}  // namespace

// Takes the parameters by value and moves them on, as nothing here needs them afterwards.
void KidModeEventTracking::Send(const Text& event, Params params) {
  Orvane::Utils::AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, std::move(params));
}

void KidModeEventTracking::LogPasswordPermissionShown(Location location) {
  Send("password_permission_shown", {At(location)});
}
// The status goes out as the text TRUE or FALSE, not as a bool.
void KidModeEventTracking::LogPasswordPermissionAccept(Location location, bool status) {
  Send("password_permission_accept", {At(location), {"status", status ? "TRUE" : "FALSE"}});
}
void KidModeEventTracking::LogPasswordPermissionReject(Location location) {
  Send("password_permission_reject", {At(location)});
}
void KidModeEventTracking::LogAvatarChosen(int id, int position) {
  Send("avatar_chosen", {{"id", id}, {"position", position}});
}
void KidModeEventTracking::LogCreateNameSuccess(const Text& username, Location location) {
  Send("create_name_success", {{"user_name", username}, At(location)});
}
void KidModeEventTracking::LogCreateNameInvalid(const Text& username, Location location) {
  Send("create_name_invalid", {{"user_name", username}, At(location)});
}
void KidModeEventTracking::LogDiscoverPlaylistClick(E_DISCOVERY type) {
  Send("discover_playlist_click", {{"name", GetDiscoverPlaylistName(type)}});
}

// The texts are fixed and don't follow the enumerators: KID_FUN gives time_to_play!, with its
// exclamation mark. A changed text would reach the analytics as another playlist.
std::string KidModeEventTracking::GetDiscoverPlaylistName(E_DISCOVERY type) {
  switch (type) {
    case E_DISCOVERY::KID_RECENTLY: return "recently_played";
    case E_DISCOVERY::KID_FAVORITE: return "favorite";
    case E_DISCOVERY::KID_FUN: return "time_to_play!";
    case E_DISCOVERY::KID_NURSERY: return "nurseryz_rhyme_fun";
    case E_DISCOVERY::KID_WORLD: return "let_see_the_world";
    case E_DISCOVERY::KID_INSTRUMENTAL: return "intelligence_instrumental";
    case E_DISCOVERY::KID_ROAD: return "roadtrip_jams";
    case E_DISCOVERY::KID_PARTY: return "kids_love_party";
    case E_DISCOVERY::KID_PLAYGROUND: return "playground_tunes";
    case E_DISCOVERY::KID_POP: return "pop_for_kids";
    default: return "";
  }
}
