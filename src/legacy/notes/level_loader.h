#pragma once

#include "engine/ui/canvas.h"
#include "gameplay/loading/song_fetcher.h"
#include "legacy/notes/chart_note_generator.h"
#include "ui/text/text_orv.h"

namespace Orvane::Cantrels {

// Loads a song for the older note engine: its notes go to the play's data, its sound to the native player. It
// shows on a panel of its own how far it is.
class LevelLoader : public SongFetcher {
 public:
  Ref<TextOrv> lblMessage;
  Ref<CanvasGroup> BG;
  Ref<SceneObject> progressbar;  // seen while notes are downloaded
  Event<bool> OnSongParsed;
  std::shared_ptr<Cantrel::INoteGenerator> generator = std::make_shared<Cantrel::ChartNoteGenerator>();

  void DownLoadAndCacheSongData(SongRow song);
  int currentStep() const { return currentStep_; }  // 1 the notes, 2 the sound
  bool CheckSongpased() const { return songpased_; }
  void Hide();  // once the song begins

  void ShowSample();

 private:
  // Each answers nothing, and ends the load when it fails.
  Routine Load();
  Routine PrepareLevelData();
  Routine PrepareSoundTrack();
  Routine FadeAway();
  void ShowUIInfo(bool isProcessing, const std::string& text);
  bool IsLoading() const override { return song_ && !songpased_ && !hasFailed_; }
  void ShowPopUpOutOfStorage() override;
  void BeginStep(int step, std::string_view text);

  int currentStep_ = 0;
  bool songpased_ = false, hasFailed_ = false;
};

}  // namespace Orvane::Cantrels
