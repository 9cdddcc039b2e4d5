#include "audio/play_song_preview_manager.h"

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/song_sound.h"
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"

// ---- Which song

bool PlaySongPreviewManager::IsSongPlaying(int id, std::string_view qrdId) const {
  return id < 1 ? qrdId == _qrdid : id == _idSongPlay;
}

namespace {
struct LitCard {
  PlaySongPreviewManager::SongRow song;
};
}  // namespace

void PlaySongPreviewManager::SetID(int id, std::string qrdId) {
  _idSongPlay = id;
  _qrdid = std::move(qrdId);
  if (coming_ && !IsSongPlaying(coming_->id, coming_->qrdID)) coming_ = nullptr;
}

PlaySongPreviewManager::SongRow PlaySongPreviewManager::Coming() {
  const Ref<PlaySongPreviewManager> previews = IsInstanceValid() ? Instance() : nullptr;
  return previews ? previews->coming_ : nullptr;
}

void PlaySongPreviewManager::Reset() {
  Forget();
  if (const auto sounds = AudioEffectManager::Instance()) sounds->StopPreviewSong();
}

void PlaySongPreviewManager::StopPreview() {
  const auto sounds = AudioEffectManager::Instance();
  if (!sounds) return;
  const SongRow& music = sounds->abtestSongClipBg;
  const bool isMusic = music && IsSongPlaying(music->id, music->qrdID) && !sounds->IsPreviewPlaying();
  Forget();
  if (isMusic) {
    sounds->MuteBGSound(true);
  } else {
    sounds->ForceStopPreviewSong();
  }
}

// ---- Loading

void PlaySongPreviewManager::PlayPreview(const SongRow& song, LoadComplete complete, LoadFail fail) {
  if (!song) return;
  if (!complete) complete = defaultLoadComplete;
  if (!fail) fail = defaultLoadFail;
  LoadAndPlayPreview(song, std::move(complete), std::move(fail));
}

void PlaySongPreviewManager::PlayFirstSongAsPreview() {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (!songs || songs->isEmpty()) return;
  PlayPreview(songs->records.front());
  LightCard(songs->records.front());
}

bool PlaySongPreviewManager::LightsCards() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongCardEffect.IsEnabled();
}

void PlaySongPreviewManager::LightCard(const SongRow& song) {
  if (!LightsCards()) return;
  PerRun<LitCard>().song = song;
  MessageBus::Announce(Message(MessageBusType::HighlightSongCard, song));
}

const SongRow& PlaySongPreviewManager::CurrentHighlightSong() {
  return PerRun<LitCard>().song;
}

void PlaySongPreviewManager::LoadAndPlayPreview(const SongRow& song, LoadComplete complete, LoadFail fail) {
  MessageBus::Announce(Message(MessageBusType::OnStopPreview));
  if (currSource > MAX_SOURCE_FOR_DOWNLOAD || IsSongPlaying(song->id, song->qrdID)) {
    Forget();
    return fail(song);
  }
  SetID(song->id, song->qrdID);
  coming_ = song;
  ++currSource;
  const auto end = [self = Ref(this), song, complete = std::move(complete),
                    fail = std::move(fail)](const Ref<AudioClip>& clip) {
    if (self) self->End(song, clip, complete, fail);
  };
  const auto progress = [id = song->id](float progress) {
    MessageBus::Announce(
        Message(MessageBusType::OnProgressPreview, PreviewTypeCallBack{.id = id, .progress = progress}));
  };
  SongSound::Of(*song).Load({.stallTime = 10, .retries = 3}, end, progress);
}

void PlaySongPreviewManager::End(const SongRow& song, const Ref<AudioClip>& clip,
                                 const LoadComplete& complete, const LoadFail& fail) {
  --currSource;
  if (coming_ == song) coming_ = nullptr;
  if (IsValidForPreviewPlaying()) {
    Forget();
    return fail(nullptr);
  }
  const bool isWanted = IsSongPlaying(song->id, song->qrdID);
  if (clip && isWanted) return complete(song, clip);
  if (isWanted) Forget();
  fail(song);
}

bool PlaySongPreviewManager::IsValidForPreviewPlaying() const {
  const std::string screen = AskedByAudio().openScreen();
  const auto has = [&screen](const char* part) { return screen.find(part) != screen.npos; };
  if (has("SongList") || has("MergeSceneUI") || has("SettingUI") || has("ResultUI")) return false;
  if (has("Lobby") && ABTestManager::Instance()->ABTestNextEvolution().isUsingCustomMatch) return false;
  return !has("OnBoarding");
}

// ---- When nobody else takes care of it

void PlaySongPreviewManager::Suggest(const SongRow& song) {
  PlayPreview(song, [](const SongRow& song, const Ref<AudioClip>& clip) { Play(song, clip, false); });
}

void PlaySongPreviewManager::defaultLoadComplete(const SongRow& song, const Ref<AudioClip>& clip) {
  Play(song, clip, true);
}

void PlaySongPreviewManager::Play(const SongRow& song, const Ref<AudioClip>& clip, bool isAskedFor) {
  MessageBus::Announce(Message(MessageBusType::OnPlayPreview));
  Orvane::Utils::AnalyticsHelper::Instance().LogSongPreview(song);
  if (const auto sounds = AudioEffectManager::Instance()) sounds->PlayPreviewSong(clip, isAskedFor);
}

void PlaySongPreviewManager::defaultLoadFail(const SongRow& song) {
  if (song) MessageBus::Announce(Message(MessageBusType::FailToLoadPreview, song->id));
}
