#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "gameplay/loading/level_loader2.h"
#include "gameplay/scene/play_cosmetics.h"

// Brings a song and its theme, on a layer over the field, and sets the field up with them. Every screen on
// which a song is played has one.
class PlayLoading : public Component {
  DESCRIBED;

 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;
  enum class LoadingState : int32_t { Idle, Loading, Error, Loaded };

  static Event<>& OnInitialized();  // a song is on its way
  // How much of it is there (per cent), a text for the player, and whether that tells of an error.
  static Event<float, std::string, bool>& OnLoadingInfoUpdated();

  float songShare = 0.4f;  // of the song in the whole, else the theme
  float fadeTime = 1;      // of the layer, once all is there
  Ref<PlayCosmetics> _Cosmetic;
  LoadingState songLdState = LoadingState::Idle;
  double startLoadingTime = 0;                              // of the latest try, in real time
  Ref<PlayBackground> sliceAnim;                            // the room, where the theme has one with moods
  std::function<bool()> isRestThere = [] { return true; };  // what else the screen waits for

  Event<bool> OnSongLoaded;  // whether it has come; again after each try
  Event<> OnReady;           // all is there: the screen sets up the field, once
  Event<> OnGoingHome;       // the player gives up

  // The theme is that of the session.
  void Load(SongRow song);
  void Stop();            // whatever comes from now on changes nothing
  void UpdateComplete();  // after something that the screen waited for
  bool IsSetUp() const { return isSetUp_; }

  // Dresses the field and readies it for the song, then the layer leaves. `dress` sees the tiles before.
  void SetUpField(const std::function<void(const TileSet&)>& dress = {});
  static void TakeTiles(const TileSet& tiles);  // onto the field

  const Cantrel::NoteList& notes() const { return notesData; }
  const SongRow& song() const { return songItem; }

  void OnClick_Retry();
  void OnClick_Home();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void LoadSong();
  void LoadSong_OnComplete(const Cantrel::NoteList& notes, const SongRow& song, const Ref<AudioClip>& sound);
  void LoadSong_OnError(const std::string& error);
  void LoadSong_UpdateStatus(bool isProcessing, const std::string& text);
  void LoadSong_OnProgress(float progress);
  void UpdateError(const std::string& error);
  void UpdateProgress();
  void SetAnimSlice(PlayBackground& background);
  void ShowLoadingInfo(bool isError);
  Routine HideLoading();

  Ref<LevelLoader2> levelLoader;
  Ref<CanvasGroup> canvasGroup;
  Ref<Label> _textMessage, _textPercent;
  Ref<Slider> _newLoadingSlider;
  Ref<SceneObject> panelButtons;  // Retry and Home

  SongRow wanted_;
  int songRetryLoadCount = 0;
  float _songProgress = 0, _currentPercent = 0;
  std::string _currentMessage;
  Cantrel::NoteList notesData;
  Ref<AudioClip> clip;
  SongRow songItem;
  bool isSetUp_ = false;
};
