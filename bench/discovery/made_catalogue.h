/*
 * Gives a benchmark a running app whose shared ConfigManager holds 10,000 made songs and their
 * albums. The song table is parsed before its records go to the summary. A further catalogue
 * replaces the table and the packs, but registers its songs with a summary that is already there.
 */
#pragma once

#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/config_song_data_summary.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "kit/review/made_list.h"

// A game with 10,000 songs.
struct MadeCatalogue {
  static constexpr int kSongs = 10'000;

  MadeCatalogue() {
    MessageBus::Instance()->Initialize();
    const auto config = ConfigManager::Instance();
    const auto table = std::make_shared<ConfigSongData>();
    table->ManualParseFromString(songs::MadeSongList(kSongs));
    config->SetConfigSongData(table);
    if (!config->ConfigSongDataSummary)
      config->ConfigSongDataSummary = std::make_shared<ConfigSongDataSummary>();
    config->ConfigSongDataSummary->Register(table->records, SongConfigType::Main);
    config->configSongPack = std::make_shared<ConfigSongPack>();
    config->configSongPack->AppendConfigFromData(songs::MadeAlbumList(kSongs));
  }
  // Members are made before the constructor's body runs, so the app exists when the tables are
  // filled, although it is declared last.
  engine::TestApp app;
};
