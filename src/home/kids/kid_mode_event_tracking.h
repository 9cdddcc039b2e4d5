/*
 * Declares static calls that report what happens in the child's mode, so callers need no object.
 * Events without details are sent straight from here; the others fill in their parameters in the
 * source file, and both end in Send.
 */
#pragma once

#include <string>

#include "discovery/tab/discovery_bases.h"
#include "services/event_params.h"

// What is counted of the child's mode.
struct KidModeEventTracking {
  enum class Location { intro, profile };
  using Text = std::string;

  static void LogKidModeActivate() { Send("kid_mode_activate"); }
  static void LogKidModeDeactivate() { Send("kid_mode_deactivate"); }
  static void LogPasswordPermissionShown(Location location);
  static void LogPasswordPermissionAccept(Location location, bool status);
  static void LogPasswordPermissionReject(Location location);
  static void LogIntructPasswordPopupShown() { Send("intruct_password_popup_shown"); }
  static void LogNoPasswordPopupShown() { Send("no_password_popup_shown"); }
  static void LogAvatarChosen(int id, int position);
  static void LogCreateNameSuccess(const Text& username, Location location);
  static void LogCreateNameInvalid(const Text& username, Location location);
  static void LogDiscoverPlaylistClick(E_DISCOVERY type);
  static Text GetDiscoverPlaylistName(E_DISCOVERY type);  // "" for a row that isn't a child's

 private:
  // The empty default lets an event go out by its name alone, as LogKidModeActivate does.
  static void Send(const Text& event, Orvane::Utils::Params params = {});
};
