#pragma once

#include "online/match/match_result.h"
#include "ui/text/text_orv.h"

// The end of a battle on the older field: how far it is, and two ways out. It writes nothing down.
class ResultOnlineController : public MatchResult {
  DESCRIBED;

 public:
  void Setup() override;  // the player is out
  void RefreshUI() override {}
  void TakeFinish() override {}
  void OnFinish(int position) override;  // and so are all others
  bool IsSetup() const override { return isSetup_; }
  bool CanBack() const override { return btnClose->IsActive(); }
  void CloseResult() override;
  void OnReplay();

  void OnEnabled() override;
  void OnDisabled() override;

  void ShowSample() { Setup(); }
  void ShowSampleOver() { OnFinish(0); }

 private:
  Ref<TextOrv> lbStatusGame;
  Ref<SceneObject> btnClose;
  bool isSetup_ = false;
};
