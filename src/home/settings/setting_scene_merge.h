#pragma once

#include "home/settings/sound_and_touch.h"
#include "navigation/scene_manager.h"
#include "ui/text/text_orv.h"

namespace Orvane::Cantrels {

// What players set for themselves: sound, language, the first lesson again; and who made the game. The panel
// stands in a popup or on a tab.
class SettingSceneMerge : public SoundAndTouch {
 public:
  Ref<SceneObject> syncAudioObj, fanPage;           // not for everybody
  std::vector<Ref<SceneObject>> letters;            // as long as somebody receives them
  std::vector<Ref<SceneObject>> moreGames;          // as long as there are any
  Ref<SceneObject> perfectLineSetting, clearApply;  // for developers
  Ref<TextOrv> languageName;                        // the present one

  void OnMusicSyncClicked();
  void OnChooseLanguageClicked();
  void OnTutorialClicked();
  void OnFeedbackButtonClicked();
  void OnRequestButtonClicked();
  void LikeFanpage();
  void OnClickThankPopUp();
  void OnClickSpecialThankPopup();
  void OnAboutOrvane();
  void OnPerfectAreaSetting();
  void ClearApply();  // forgets all preferences but the present configuration, and quits
  void CloseScene();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLocalize();
  void ShowSample();

 private:
  void OnSoundSwitched(bool isOn) override;
  void OnHapticSwitched(bool isOn) override;

  SceneLocationForAnalytics lastScreen_{};  // where the player comes from
};

}  // namespace Orvane::Cantrels
