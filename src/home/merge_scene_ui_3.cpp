#include "home/merge_scene_ui_3.h"

#include "audio/audio_effect_manager.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/smooth_swich_scene.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

DESCRIBE(PlainSongCard) {
  field("title", &PlainSongCard::title).Required();
  field("artist", &PlainSongCard::artist).Required();
  field("cover", &PlainSongCard::cover).Required();
  field("stars", &PlainSongCard::stars);
  field("starPicture", &PlainSongCard::starPicture);
  field("crownPicture", &PlainSongCard::crownPicture);
  method("Play", &PlainSongCard::Play);
}
DESCRIBE(MergeSceneUI_3) {
  base<SSController>();
  field("songs", &MergeSceneUI_3::songs).Required();
}

void PlainSongCard::Show(const SongRow& song) {
  song_ = song;
  title->SetText(song->songName);
  artist->SetText(song->singerName);
  cover->UpdateImageURL(song->squareCover.empty() ? song->GetCoverUrl() : song->squareCover);
  const auto record = PlayerDataService::Instance()->GetSongData(song.get());
  for (size_t i = 0; i < stars.size(); ++i) {
    stars[i]->object().SetActive(record && int(i) < record->star);
    stars[i]->sprite = record && int(i) < record->crown ? crownPicture : starPicture;
  }
}

void PlainSongCard::Play() {
  if (!song_ || Cantrels::SceneManager::Instance()->IsWaiting()) return;
  GlobalService::Instance()->SetSongToPlay(song_, song_->ActionPhase, GAME_PLAY_MODE::NORMAL, "");
  Cantrels::SceneManager::Instance()->SetSmoothChangeToMainGame();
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
        SceneObject& card = songs->Take("Song");
        card.Get<PlainSongCard>()->Show(table->records[size_t(index)]);
        return &card;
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
