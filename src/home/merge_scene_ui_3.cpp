#include "home/merge_scene_ui_3.h"

#include "audio/audio_effect_manager.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "discovery/items/song_card_ugui.h"
#include "engine/data/describe.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"

using Orvane::Cantrels::SongCardUGUI;

DESCRIBE(MergeSceneUI_3) {
  base<SSController>();
  field("songs", &MergeSceneUI_3::songs).Required();
}

void MergeSceneUI_3::OnEnableFS() {
  SSController::OnEnableFS();
  if (ConfigManager::Instance()->configSongData()) return ShowSongs();
  Orvane::SongManager::SongManager::LoadMainSongList([this] { ShowSongs(); }, this);
}

void MergeSceneUI_3::ShowSongs() {
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) return;
  // The place in the list stays when the player comes back from a song.
  songs->Show(
      int(table->records.size()),
      [this, table](int index) {
        SceneObject& row = songs->Take("ItemSong4");
        SongCardUGUI& card = *row.Get<SongCardUGUI>();
        card.SetModel(table->records[size_t(index)]);
        card.SetTxtIndex(index + 1);
        card.tempPos = index + 1;
        return &row;
      },
      true);
}

void MergeSceneUI_3::OnShow() {
  SSController::OnShow();
  AskedByNavigation().closeSplash();
  if (SmoothSwichScene::IsInstanceValid()) SmoothSwichScene::Instance()->Hide(0.2f);
  AudioEffectManager& sounds = *AudioEffectManager::Instance();
  sounds.SetInIntro(false);
  sounds.PlayBGwithCache(nullptr, 3);
  MessageBus::Announce(Message(MessageBusType::OnMergeSceneOpened, Ref<SSController>(this)));
}

void MergeSceneUI_3::OnKeyBack() {
  if (!Cantrels::SceneManager::Instance()->IsWaiting()) Cantrels::SceneManager::Instance()->QuitGame();
}

void MergeSceneUI_3::Navigate(const NavigateData& data) {
  data.mergeScene == MergeSceneType::HOME ? data.onSuccess() : data.onFail();
}
