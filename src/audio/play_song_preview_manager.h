#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/bus/singletons.h"
#include "engine/sound/clip.h"

class ConfigSongDataItem;

// What OnProgressPreview carries.
struct PreviewTypeCallBack {
  int id = -1;         // of the song
  float progress = 0;  // from 0 to 1
};

// Lets the player hear a song before choosing it. Song cards learn from the bus what happens: OnPlayPreview,
// OnStopPreview, OnProgressPreview and FailToLoadPreview, which carries the song's id.
class PlaySongPreviewManager : public MonoSingleton<PlaySongPreviewManager> {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;
  using LoadComplete = std::function<void(const SongRow&, const Ref<AudioClip>&)>;
  using LoadFail = std::function<void(const SongRow&)>;  // none: this screen has no previews

  static constexpr int MAX_SOURCE_FOR_DOWNLOAD = 10;  // one more may still begin beside so many

  // Only the song asked for last plays. One of those callbacks is called; without them it is played, or the
  // cards are told. Asked again for a song, this forgets it, and it fails.
  void PlayPreview(const SongRow& song, LoadComplete complete = {}, LoadFail fail = {});
  void PlayFirstSongAsPreview();  // of the song table
  void StopPreview();             // it stays lit
  void Reset();  // the screen changes

  // Songs without an id go by their content id.
  bool IsSongPlaying(int id, std::string_view qrdId) const;
  int idSongPlay() const { return _idSongPlay; }
  const std::string& qrdSongPlay() const { return _qrdid; }
  void SetID(int id, std::string qrdId);  // another plays it
  void TakeAsMusic(const SongRow& song);  // the menu plays it; none: music that has no card
  // Whether the card of what is heard is lit; and the song whose card is.
  static bool LightsCards();
  static const SongRow& CurrentHighlightSong();
  // Lit, but not yet heard. No other song is, either.
  void LightCard(const SongRow& song);
  // The song that is on its way to be heard, or none.
  static SongRow Coming();

  // The same as PlayPreview for what nobody asked for: with the music off it is only lit.
  void Suggest(const SongRow& song);

  // A popup, page or video comes and goes, in any order. What was heard and lit before a song was touched there comes
  // back then.
  void Enter(const std::string& place);
  void Remember();  // the same for a place that begins a song by itself
  void Leave(const std::string& place);

  // Whether what comes must be dropped on the open screen.
  bool IsValidForPreviewPlaying() const;

 private:
  void LoadAndPlayPreview(const SongRow& song, LoadComplete complete, LoadFail fail);
  void End(const SongRow& song, const Ref<AudioClip>& clip, const LoadComplete& complete,
           const LoadFail& fail);
  void Forget() { SetID(-1, ""); }
  static void defaultLoadComplete(const SongRow& song, const Ref<AudioClip>& clip);
  void Light(const SongRow& song);
  void Silence();
  void Begin(const SongRow& song, LoadComplete complete, LoadFail fail);
  static void Play(const SongRow& song, const Ref<AudioClip>& clip, bool isAskedFor);
  static void defaultLoadFail(const SongRow& song);

  int _idSongPlay = 0;
  std::string _qrdid;
  SongRow coming_;
  struct Heard {
    SongRow song;  // that is lit
    bool isHeard, isPreview, isAskedFor;
  };
  Heard HeardNow() const;
  void BringBack(const Heard& before);
  struct Place {
    std::string name;
    std::optional<Heard> before;  // none while nothing was touched there
  };
  std::vector<Place> places_;  // that are open, the newest last
  int currSource = 0;  // downloads
};
