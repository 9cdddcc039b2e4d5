#pragma once

#include "ads/open_house.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/framework/feature_remote_config.h"
#include "config/framework/offload_features_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "game_content.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "session/global_service.h"
#include "session/play_request.h"

// The game with its songs, for one who chooses a song and plays it.
struct PlayedRun {
  // `prepare` is called before the game's main scene comes.
  explicit PlayedRun(
      TestApp::Options options = {}, const std::function<void()>& prepare = [] {})
      : app(Begin(std::move(options))) {
    preferences().SetInt("music_tut", 7);  // knows all kinds of tiles
    prepare();
    OffloadFeaturesManager::Instance()->FetchFeaturesEnableStatus();
    MessageBus::Instance()->Initialize();
    FireBaseConfigManager::Instance()->InitDefaultData();
    Norq::Gdk::FeatureFlag::FeatureRemoteConfig::Instance()->Replace(
        {{"feature_song_pack_reward", "{}"}, {"feature_native_ad", "{}"}});
    Localization::Load(LoadResource<TextAsset>("localization")->text);
    Orvane::SongManager::SongManager::LoadMainSongList();
    OpenHouse();
    LoadScene("ScenesManager");
    app.runUntil([] { return ConfigManager::Instance()->configSongData() && SSSceneManager::Instance(); });
    Cantrels::SceneManager::Instance()->Initialize();
    app.run(0.5);
  }
  static TestApp::Options Begin(TestApp::Options options) {
    MakeGameContent();
    return options;
  }

  // The player takes part in that experiment, with its first option.
  static void Enter(const char* test, const char* data = "") {
    auto model = std::make_shared<AbTestModel>();
    model->abName = test;
    model->listData = {data};
    AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
  }

  SongRow Song(size_t index) const { return ConfigManager::Instance()->configSongData()->records.at(index); }
  // All others change the room themselves.
  SongRow SongWithoutMoods() const {
    const SongRow song = Song(0)->Clone();
    song->id = 900;
    song->versionNoteData = song->versionAudioFile = 0;
    song->urlNoteData = "jar:songs/first-touch.mid";
    song->urlAudioFile = "jar:songs/first-touch.ogg";
    return song;
  }
  // As a song's card does it.
  void Choose(const SongRow& song) {
    StartPlay({.song = song, .themes = song->ActionPhase, .from = "songlist"});
  }

  // The screen of the play, while it is open.
  static GamePlaySceneController* Scene() {
    const auto stack = SSSceneManager::Instance();
    return stack ? dynamic_cast<GamePlaySceneController*>(stack->GetController("GamePlay")) : nullptr;
  }
  static bool IsShown(const char* scene) { return SSSceneManager::Instance()->IsSceneActive(scene); }
  static bool CanStart() {
    return Scene() && Scene()->StartTile() && Scene()->StartTile()->CheckConditionToStart();
  }

  // Chooses nothing: the song is on its way.
  bool Start() {
    if (!app.runUntil(CanStart)) return false;
    GamePlayCore& field = *GamePlayCore::Instance();
    app.tap(field.cam->ToScreen(Scene()->StartTile()->object().Position() + Vec3(0, 2)).XY());
    return field.isPlaying;
  }
  TestApp app;
};
