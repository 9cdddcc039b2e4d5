/*
 * Sets up an app, a table of songs and a playlist manager loaded from the profile, ready for a
 * test to add lists.
 */
#pragma once

#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "playerdata/profile_songs.h"
#include "playlists/model/config_playlist_icon.h"
#include "playlists/model/playlist_manager.h"

// A player with a table of three faces: a plain one, and those for the favourites and for gifts.
struct PlaylistRun {
  using Manager = Orvane::Playlist::PlaylistManager;
  using Playlist = Orvane::Playlist::Playlist;

  TestApp app;
  ProfileSongs songs;
  // Comes after app and songs because members are made in this order, and Begin needs the app's
  // profile.
  Manager& lists = Begin();
  std::string error;

  // Static and repeatable, so a test can load the manager anew after a restart. The faces are in
  // place before the lists are loaded.
  static Manager& Begin() {
    const auto faces = std::make_shared<ConfigPlaylistIcon>();
    faces->AppendConfigFromData(
        "iconUrl\twidecardUrl\tisFavorite\tisPremium\njar:a.png\tjar:aw.png\t0\t0\njar:h.png\tjar:hw."
        "png\t1\t0\n"
        "jar:g.png\tjar:gw.png\t0\t1\n");
    ConfigManager::Instance()->configPlaylistIcons = faces;
    Manager::Instance()->Load(Profile().playlists);
    return *Manager::Instance();
  }
  // Gives back the new list's id, which is empty if the manager refused it.
  std::string Add(const std::string& name, std::vector<std::string> ids = {}) {
    return lists.AddPlaylist({.name = name, .songIds = std::move(ids)}).id;
  }
};
