#pragma once

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/bus/singletons.h"
#include "engine/sound/clip.h"

class ConfigSongDataItem;

// What OnProgressPreview carries.
struct PreviewTypeCallBack {
  int id = -1;         // of the song
  float progress = 0;  // from 0 to 1
};

// What sounds in the menus is what is lit: only this lights a song, and it lights what it plays. What a tab
// of home, a list, a popup or a video plays ends with it, and what was heard before comes back.
//
// Song cards learn from the bus what happens: OnPlayPreview, OnStopPreview, OnProgressPreview,
// HighlightSongCard, and FailToLoadPreview, which carries the song's id.
class PlaySongPreviewManager : public MonoSingleton<PlaySongPreviewManager> {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;
  using LoadComplete = std::function<void(const SongRow&, const Ref<AudioClip>&)>;
  using LoadFail = std::function<void(const SongRow&)>;  // none: this screen has no previews

  static constexpr int MAX_SOURCE_FOR_DOWNLOAD = 10;  // one more may still begin beside so many

  // ---- What the player asks for, in whatever lies uppermost

  // Only the song asked for last plays; until it is there, what sounds goes on, and so it does if it fails.
  // One of those callbacks is called; without them it is played, or the cards are told. For a song that
  // plays, the second is.
  void PlayPreview(const SongRow& song, LoadComplete complete = {}, LoadFail fail = {});
  void StopPreview();  // it stays lit

  // ---- What begins by itself: with the music off it is only lit

  void Suggest(const SongRow& song);    // in whatever lies uppermost
  void LightCard(const SongRow& song);  // of the screen, in silence ...
  void PlayLit();                       // ... until now, unless the player has touched another there
  void PlayFirstSongAsPreview();        // of a song table that has come in place of another
  // The music of the menus; none: it has no card. Answers whether it is to be heard now.
  bool TakeAsMusic(const SongRow& song);

  // ---- What lies over what

  void BeSilent();  // what lies uppermost has a sound of its own
  void BeginVideo();
  void EndVideo();
  void Reset();          // the screen changes
  void SinkPreview();    // what was asked for goes on like what begins by itself
  void OnMusicSwitch();  // the player has switched the music

  // ---- Which song is heard, or on its way

  // Songs without an id go by their content id.
  bool IsSongPlaying(int id, std::string_view qrdId) const;
  int idSongPlay() const { return _idSongPlay; }
  const std::string& qrdSongPlay() const { return _qrdid; }
  static SongRow Coming();                       // or none
  static bool LightsCards();                     // a switch
  static const SongRow& CurrentHighlightSong();  // the one whose card is lit

  // Whether what comes must be dropped on the open screen.
  bool IsValidForPreviewPlaying() const;

  void OnFrame() override;

 private:
  enum class How { Lit, Stopped, Music, Suggested, AskedFor };
  struct Heard {
    SongRow song;
    How how = How::Music;
    bool IsPreview() const { return how >= How::Suggested; }
  };
  // Each lies over those before it. Tabs and pages have their number, popups that of their opening.
  struct Place {
    enum Layer { Screen, Tab, Page, Popup, Video } layer = Screen;
    uint64_t number = 0;
    auto operator<=>(const Place&) const = default;
  };
  Place Top() const;
  bool IsOpen(const Place& place) const;
  void SuggestAt(const Place& place, const SongRow& song);
  void GoOn();  // with what belongs to the uppermost place

  void LoadAndPlayPreview(const Place& place, const Heard& heard, LoadComplete complete = {},
                          LoadFail fail = {});
  void End(const SongRow& song, const Ref<AudioClip>& clip, const LoadComplete& complete,
           const LoadFail& fail);
  void ReturnToWhatSounds();
  void Light(const SongRow& song);
  void SetSong(const SongRow& song);  // or none
  void defaultLoadComplete(const SongRow& song, const Ref<AudioClip>& clip);
  static void defaultLoadFail(const SongRow& song);

  std::map<Place, Heard> heard_;  // where something was played or stopped; the last is what is heard
  Heard preview_;                 // whose sound the preview has
  SongRow coming_;
  int _idSongPlay = 0;
  std::string _qrdid;
  bool isInVideo_ = false;
  int currSource = 0;  // downloads
};
