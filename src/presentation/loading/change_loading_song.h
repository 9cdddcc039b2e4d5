#pragma once

#include "ui/visual_state/visual_state.h"

// Changes the look of a loading view after some plays, for players in an experiment. Where the song's cover
// is shown over it there is no need for it.
class ChangeLoadingSong : public Component {
  DESCRIBED;

 public:
  static constexpr const char* COUNT_LOADING_CHANGE_SONG = "COUNT_LOADING_CHANGE_SONG";

  static bool DefaultChangeLoadingSong();    // the usual look
  static int GetCountLoadingChangeSong();    // plays since the tutorial
  static void SetCountLoadingChangeSong();   // one more
  static void SetCountIndexLoadingNormal();  // the next screen of the list for a play alone ...
  static void SetCountIndexLoadingOnline();  // ... or against others
  int GetIndexLoading() const;               // the present one; 0 without a list

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void InitData();

  Ref<VisualState> stateHint;  // the usual look, and the changed one
  int indexLoadingSong = 0;
  bool isInit = false;
};
