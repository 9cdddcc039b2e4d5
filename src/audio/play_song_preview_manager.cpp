/*
 * Decides which song is heard or lit in the menus, while AudioEffectManager makes the sound.
 * heard_ holds an entry for a place (home, tab, page, popup or video) with its song and how it is
 * heard; the last entry is the uppermost and rules. Requests write an entry and then load a
 * preview or let music play. When the uppermost place closes, OnFrame() drops the closed ones and
 * GoOn() takes up what lies below. coming_ is the one load whose result still counts.
 */
#include "audio/play_song_preview_manager.h"

#include <algorithm>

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
#include "ui/text/fill_text.h"
#include "ui/toast_message.h"

namespace {

struct LitCard {
  PlaySongPreviewManager::SongRow song;
};

void Announce(MessageBusType news, Any data = {}) {
  MessageBus::Announce(Message(news, std::move(data)));
}

// On a result only its songs are heard.
bool HasMenuMusic() {
  return !PlaySongPreviewManager::LightsCards() || AskedByAudio().openScreen() != "ResultUI";
}

// Of those that lie over home's songs, or 0.
uint64_t OpenTab() {
  const MergeSceneType tab = ConfigManager::Instance()->CurrentSceneType();
  const bool isThere = tab != MergeSceneType::HOME && AskedByAudio().openScreen().starts_with("MergeSceneUI");
  return isThere ? uint64_t(tab) : 0;
}

}  // namespace

// ---- Which song

bool PlaySongPreviewManager::IsSongPlaying(int id, std::string_view qrdId) const {
  // An id below 1 doesn't tell songs apart, so the text id decides then.
  return id < 1 ? qrdId == _qrdid : id == _idSongPlay;
}

void PlaySongPreviewManager::SetSong(const SongRow& song) {
  _idSongPlay = song ? song->id : -1;
  _qrdid = song ? song->qrdID : "";
  // A load that still runs becomes unwanted by this, since End() compares its song with coming_.
  coming_ = nullptr;
}

PlaySongPreviewManager::SongRow PlaySongPreviewManager::Coming() {
  const Ref<PlaySongPreviewManager> previews = IsInstanceValid() ? Instance() : nullptr;
  return previews ? previews->coming_ : nullptr;
}

bool PlaySongPreviewManager::LightsCards() {
  return Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->SongCardEffect.IsEnabled();
}

void PlaySongPreviewManager::Light(const SongRow& song) {
  // Remembered even when cards aren't lit, because BeSilent() reads it.
  PerRun<LitCard>().song = song;
  if (LightsCards()) Announce(MessageBusType::HighlightSongCard, song);
}

const PlaySongPreviewManager::SongRow& PlaySongPreviewManager::CurrentHighlightSong() {
  return PerRun<LitCard>().song;
}

// ---- Places

PlaySongPreviewManager::Place PlaySongPreviewManager::Top() const {
  // Asked from the uppermost layer down. The number of a page is its depth: with two pages open
  // the place is page 2.
  if (isInVideo_) return {Place::Video};
  if (const std::vector<uint64_t> popups = AskedByAudio().openPopups(); !popups.empty())
    return {Place::Popup, popups.back()};
  if (const int pages = AskedByAudio().openPages(); pages > 0) return {Place::Page, uint64_t(pages)};
  const uint64_t tab = OpenTab();
  return tab > 0 ? Place{Place::Tab, tab} : Place{};
}

bool PlaySongPreviewManager::IsOpen(const Place& place) const {
  switch (place.layer) {
    case Place::Video: return isInVideo_;
    // A popup counts as open anywhere in the stack, not only on top.
    case Place::Popup: return std::ranges::count(AskedByAudio().openPopups(), place.number) > 0;
    // Page 2 is open as long as two or more pages are; when one of two closes, 2 <= 1 fails.
    case Place::Page: return place.number <= uint64_t(AskedByAudio().openPages());
    case Place::Tab: return OpenTab() == place.number;
    default: return true;
  }
}

void PlaySongPreviewManager::OnFrame() {
  const auto sounds = AudioEffectManager::Instance();
  // The result over a match hides for who watches on.
  if (sounds && sounds->IsMusicHeard() && AskedByAudio().isFieldOpen()) sounds->Silence();
  // Only the uppermost entry is looked at each frame. One below that has closed stays until the
  // uppermost closes too, and is swept out with it.
  if (heard_.empty() || IsOpen(heard_.rbegin()->first)) return;
  std::erase_if(heard_, [this](const auto& other) { return !IsOpen(other.first); });
  GoOn();
}

void PlaySongPreviewManager::GoOn() {
  const auto sounds = AudioEffectManager::Instance();
  // Forgotten first, or LoadAndPlayPreview() would take the song for one that plays already and
  // fail.
  SetSong(nullptr);
  if (!sounds || AskedByAudio().isFieldOpen()) return;
  // Copies, because BringBack() and LoadAndPlayPreview() write to heard_. When it is empty, a
  // default place and entry stand in.
  const auto [place, now] = heard_.empty() ? std::pair<const Place, Heard>() : *heard_.rbegin();
  const bool isMusicOn = AudioEffectManager::IsMusicOn();
  if (now.how == How::Music && isMusicOn && HasMenuMusic()) {
    if (sounds->previewAu) sounds->previewAu->Stop();
    return sounds->BringBack(now.song);
  }
  sounds->Silence();
  Announce(MessageBusType::OnStopPreview);
  Light(now.song);
  if (now.IsPreview() && isMusicOn) LoadAndPlayPreview(place, now);
}

void PlaySongPreviewManager::BeSilent() {
  // The silence is an entry of its own: it keeps the lit card and holds until the place closes,
  // and then the entry below is heard again.
  heard_[Top()] = {CurrentHighlightSong(), How::Stopped};
  GoOn();
}

void PlaySongPreviewManager::BeginVideo() {
  // Set before BeSilent(), whose Top() must already answer with the video.
  isInVideo_ = true;
  if (const auto sounds = AudioEffectManager::Instance()) sounds->FadeActionPhaseBackgroundIdle(0);
  BeSilent();
}

void PlaySongPreviewManager::EndVideo() {
  // The entry of the video stays in heard_; OnFrame() finds it closed and goes on from there.
  if (!std::exchange(isInVideo_, false)) return;
  if (const auto sounds = AudioEffectManager::Instance())
    sounds->FadeActionPhaseBackgroundIdle(AudioEffectManager::kIdleVolume);
}

void PlaySongPreviewManager::Reset() {
  heard_.clear();
  SetSong(nullptr);
  const auto sounds = AudioEffectManager::Instance();
  if (!sounds) return;
  // Music that is heard is entered again as that of home, since the entries are gone; otherwise a
  // preview that plays is stopped.
  sounds->IsMusicHeard() ? void(TakeAsMusic(sounds->abtestSongClipBg)) : sounds->StopPreviewSong();
}

void PlaySongPreviewManager::SinkPreview() {
  bool isAnySunk = false;
  for (auto& [place, heard] : heard_) {
    if (heard.how == How::AskedFor) heard.how = How::Suggested, isAnySunk = true;
  }
  // A suggested preview isn't played with the music switched off, so one that was asked for must
  // end here and not just get quieter.
  if (isAnySunk && !AudioEffectManager::IsMusicOn()) return GoOn();
  if (const auto sounds = AudioEffectManager::Instance()) sounds->SinkPreview();
}

void PlaySongPreviewManager::OnMusicSwitch() {
  // Only on a result does what is lit wait for its moment.
  const auto isSilent = [](const auto& place) {
    return place.second.how == How::Stopped || (place.second.how == How::Lit && HasMenuMusic());
  };
  // Switching the music on lifts silences, so that a place below can be heard again.
  if (AudioEffectManager::IsMusicOn()) std::erase_if(heard_, isSilent);
  GoOn();
}

// ---- Who begins

void PlaySongPreviewManager::PlayPreview(const SongRow& song, LoadComplete complete, LoadFail fail) {
  if (song) LoadAndPlayPreview(Top(), {song, How::AskedFor}, std::move(complete), std::move(fail));
}

void PlaySongPreviewManager::StopPreview() {
  if (LightsCards()) return BeSilent();
  heard_.clear();  // the music comes back
  SetSong(nullptr);
  const auto sounds = AudioEffectManager::Instance();
  if (!sounds) return;
  // Silence() also covers the case that the preview was still loading and nothing of it plays yet.
  sounds->IsPreviewPlaying() ? sounds->ForceStopPreviewSong() : sounds->Silence();
  Announce(MessageBusType::OnStopPreview);
}

void PlaySongPreviewManager::Suggest(const SongRow& song) {
  SuggestAt(Top(), song);
}

void PlaySongPreviewManager::SuggestAt(const Place& place, const SongRow& song) {
  // Equal places count as uppermost, so a new suggestion replaces the one at the same place.
  const bool isUppermost = heard_.empty() || heard_.rbegin()->first <= place;
  if (isUppermost && IsSongPlaying(song->id, song->qrdID)) return Light(song);
  if (isUppermost && AudioEffectManager::IsMusicOn())
    return LoadAndPlayPreview(place, {song, How::Suggested});
  // Below another place the suggestion is only noted, and GoOn() starts it when those above close.
  // With the music off its card is lit but nothing is loaded.
  heard_[place] = {song, How::Suggested};
  if (isUppermost) GoOn();
}

void PlaySongPreviewManager::LightCard(const SongRow& song) {
  heard_[{}] = {song, How::Lit};
  // A single entry means that nothing lies above home.
  if (heard_.size() == 1) GoOn();
}

void PlaySongPreviewManager::PlayLit() {
  const auto own = heard_.find({});
  // The song is copied, as SuggestAt() overwrites the entry it comes from.
  if (own != heard_.end() && own->second.how == How::Lit) SuggestAt({}, SongRow(own->second.song));
}

void PlaySongPreviewManager::PlayFirstSongAsPreview() {
  const auto songs = ConfigManager::Instance()->configSongData();
  if (!songs || songs->isEmpty()) return;
  heard_.clear();
  LightCard(songs->records.front());
  PlayLit();
}

// Asks leave for menu music and enters it for home. True means that the caller may play now; false
// can also mean that it is noted for later.
bool PlaySongPreviewManager::TakeAsMusic(const SongRow& song) {
  if (!HasMenuMusic()) return false;
  const auto own = heard_.find({});
  // The player listens to another there, or will again.
  const bool isHeard = coming_ || heard_.size() > 1 || AudioEffectManager::Instance()->IsPreviewPlaying();
  // A preview at home isn't replaced while something loads or plays, or while a place above hides
  // it.
  if (own != heard_.end() && own->second.IsPreview() && isHeard) return false;
  heard_[{}] = {song, How::Music};
  // Noted but not heard: GoOn() brings it back once the places above have closed.
  if (heard_.size() > 1) return false;
  if (!AudioEffectManager::IsMusicOn()) return GoOn(), false;
  SetSong(song);
  Announce(MessageBusType::OnPlayPreview);
  Light(song);
  return true;
}

// ---- Loading

void PlaySongPreviewManager::LoadAndPlayPreview(const Place& place, const Heard& heard, LoadComplete complete,
                                                LoadFail fail) {
  if (!complete) complete = [this](auto& song, auto& clip) { defaultLoadComplete(song, clip); };
  if (!fail) fail = defaultLoadFail;
  const SongRow song = heard.song;
  Announce(MessageBusType::OnStopPreview);
  // Nothing has been entered yet, so what sounded before stays on record.
  if (currSource > MAX_SOURCE_FOR_DOWNLOAD || IsSongPlaying(song->id, song->qrdID)) return fail(song);
  heard_[place] = heard;
  SetSong(song);
  // Comes after SetSong(), which clears it.
  coming_ = song;
  Light(song);
  ++currSource;
  // If the manager is gone when the load ends, neither complete nor fail is called.
  const auto end = [self = Ref(this), song, complete = std::move(complete),
                    fail = std::move(fail)](const Ref<AudioClip>& clip) {
    if (self) self->End(song, clip, complete, fail);
  };
  // The id goes along because a load that has been replaced still reports its progress.
  const auto progress = [id = song->id](float progress) {
    Announce(MessageBusType::OnProgressPreview, PreviewTypeCallBack{.id = id, .progress = progress});
  };
  SongSound::Of(*song).Load({.stallTime = 10, .retries = 3}, end, progress);
}

void PlaySongPreviewManager::End(const SongRow& song, const Ref<AudioClip>& clip,
                                 const LoadComplete& complete, const LoadFail& fail) {
  --currSource;
  // If A is tapped and then B, A ends while coming_ is B: its clip isn't played, fail gets A, and
  // the entry of B is untouched.
  const bool isWanted = coming_ == song;
  if (isWanted) coming_ = nullptr;
  if (IsValidForPreviewPlaying()) {
    // The screen has no previews, so the entry goes without anything in its place. The null given
    // to fail keeps defaultLoadFail() from announcing a failure.
    if (isWanted) heard_.erase(std::prev(heard_.end())), SetSong(nullptr);
    return fail(nullptr);
  }
  if (clip && isWanted) {
    // Kept for ReturnToWhatSounds(), which enters it again if a later load fails while this one
    // plays.
    preview_ = heard_.rbegin()->second;
    return complete(song, clip);
  }
  const bool isOwn = song->GetTypeData() == ItemSongType::LOCAL_SONG;
  // Only a local song that the player asked for gets the message; a failed suggestion passes
  // without one.
  if (isWanted && isOwn && heard_.rbegin()->second.how == How::AskedFor)
    Orvane::Playlist::UI::ToastMessage::ShowText(FillText("SoundGone", {song->songName}), 1);
  if (isWanted) ReturnToWhatSounds();
  fail(song);
}

// Brings the entries and the lit card back in line with the sources after a failed load. Loading
// itself stops nothing, so an earlier preview or the music may still play.
void PlaySongPreviewManager::ReturnToWhatSounds() {
  const auto failed = std::prev(heard_.end());
  const auto sounds = AudioEffectManager::Instance();
  // Place and song are copied before the entry is erased.
  Place place = failed->first;
  Heard now{failed->second.song, How::Stopped};
  const bool wasSuggested = failed->second.how == How::Suggested;
  heard_.erase(failed);
  if (sounds && sounds->IsPreviewPlaying()) {
    now = preview_;
  } else if (sounds && sounds->IsMusicHeard()) {
    // Music belongs to home, wherever the failed preview was.
    place = {}, now = {sounds->abtestSongClipBg, How::Music};
  } else if (wasSuggested && HasMenuMusic()) {
    // With nothing to hear, a failed suggestion gives way to the entry below. One that was asked
    // for stays as a stopped entry with its card lit.
    return GoOn();
  }
  heard_[place] = now;
  // A stopped song isn't recorded as playing, so that it can be asked for again.
  SetSong(now.how == How::Stopped ? nullptr : now.song);
  Light(now.song);
}

// True makes End() drop the clip. The screens named here give false by a part of their name, the
// lobby only with custom matches; a screen with none of these parts gives true.
bool PlaySongPreviewManager::IsValidForPreviewPlaying() const {
  const std::string screen = AskedByAudio().openScreen();
  const auto has = [&screen](const char* part) { return screen.find(part) != screen.npos; };
  if (has("SongList") || has("MergeSceneUI") || has("SettingUI") || has("ResultUI")) return false;
  if (has("Lobby") && ABTestManager::Instance()->ABTestNextEvolution().isUsingCustomMatch) return false;
  return !has("OnBoarding");
}

// ---- When nobody else takes care of it

void PlaySongPreviewManager::defaultLoadComplete(const SongRow& song, const Ref<AudioClip>& clip) {
  Announce(MessageBusType::OnPlayPreview);
  Orvane::Utils::AnalyticsHelper::Instance().LogSongPreview(song);
  if (const auto sounds = AudioEffectManager::Instance())
    sounds->PlayPreviewSong(clip, preview_.how == How::AskedFor);
}

void PlaySongPreviewManager::defaultLoadFail(const SongRow& song) {
  // Null means that the screen ruled the preview out, which isn't announced as a failure.
  if (song) Announce(MessageBusType::FailToLoadPreview, song->id);
}
