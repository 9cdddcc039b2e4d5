#include "audio/play_song_preview_manager.h"

#include <algorithm>
#include <tuple>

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
  Remember();
  Silence();
}

void PlaySongPreviewManager::Silence() {
  const auto sounds = AudioEffectManager::Instance();
  if (!sounds) return;
  Forget();
  sounds->IsPreviewPlaying() ? sounds->ForceStopPreviewSong() : sounds->MuteBGSound(true);
  MessageBus::Announce(Message(MessageBusType::OnStopPreview));
}

// ---- Places

PlaySongPreviewManager::Heard PlaySongPreviewManager::HeardNow() const {
  const SongRow& lit = CurrentHighlightSong();
  const auto sounds = AudioEffectManager::Instance();
  const bool isPreview = coming_ || (sounds && sounds->IsPreviewPlaying());
  return {lit, !lit || IsSongPlaying(lit->id, lit->qrdID), isPreview, isPreview && sounds->previewAu->volume() == 1};
}

void PlaySongPreviewManager::Enter(const std::string& place) {
  if (std::ranges::find(places_, place, &Place::name) == places_.end()) places_.push_back({place, {}});
}

void PlaySongPreviewManager::Remember() {
  if (!places_.empty() && !places_.back().before) places_.back().before = HeardNow();
}

void PlaySongPreviewManager::Leave(const std::string& place) {
  const auto left = std::ranges::find(places_, place, &Place::name);
  if (left == places_.end()) return;
  const std::optional<Heard> before = left->before;
  const auto over = std::find_if(places_.erase(left), places_.end(), [](const Place& other) { return other.before; });
  if (!before || AskedByAudio().isFieldOpen()) return;
  if (over == places_.end()) return BringBack(*before);
  over->before = before;  // what is heard now began there
}

void PlaySongPreviewManager::BringBack(const Heard& before) {
  const auto sounds = AudioEffectManager::Instance();
  const Heard now = HeardNow();
  const auto what = [](const Heard& heard) { return std::tie(heard.song, heard.isHeard, heard.isPreview); };
  if (!sounds || (now.song && what(now) == what(before))) return;
  const SongRow& song = before.song;
  Silence();
  Light(song);
  if (!before.isHeard || !AudioEffectManager::IsMusicOn()) return;
  if (!song || !before.isPreview) {
    TakeAsMusic(song);  // it comes in a moment
    return sounds->BringBack(song);
  }
  before.isAskedFor ? Begin(song, {}, {}) : Suggest(song);
}

// ---- Loading

void PlaySongPreviewManager::PlayPreview(const SongRow& song, LoadComplete complete, LoadFail fail) {
  if (!song) return;
  Remember();
  Begin(song, std::move(complete), std::move(fail));
}

void PlaySongPreviewManager::Begin(const SongRow& song, LoadComplete complete, LoadFail fail) {
  if (!complete) complete = defaultLoadComplete;
  if (!fail) fail = defaultLoadFail;
  LoadAndPlayPreview(song, std::move(complete), std::move(fail));
  Light(song);
}

void PlaySongPreviewManager::PlayFirstSongAsPreview() {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (!songs || songs->isEmpty()) return;
  for (Place& place : places_) place.before.reset();  // it was of other songs
  Suggest(songs->records.front());
}

bool PlaySongPreviewManager::LightsCards() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongCardEffect.IsEnabled();
}

void PlaySongPreviewManager::LightCard(const SongRow& song) {
  if (!IsSongPlaying(song->id, song->qrdID)) Silence();
  Light(song);
}

void PlaySongPreviewManager::TakeAsMusic(const SongRow& song) {
  song ? SetID(song->id, song->qrdID) : Forget();
  MessageBus::Announce(Message(MessageBusType::OnPlayPreview));
  Light(song);
}

void PlaySongPreviewManager::Light(const SongRow& song) {
  PerRun<LitCard>().song = song;
  if (LightsCards()) MessageBus::Announce(Message(MessageBusType::HighlightSongCard, song));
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
  if (IsSongPlaying(song->id, song->qrdID)) return Light(song);
  if (!AudioEffectManager::IsMusicOn()) return LightCard(song);
  Begin(song, [](const SongRow& song, const Ref<AudioClip>& clip) { Play(song, clip, false); }, {});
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
