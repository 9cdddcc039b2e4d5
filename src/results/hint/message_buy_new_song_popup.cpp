/*
 * Shows one of two labels by the number of songs handed to OnSet, and its buttons open another
 * scene or just close this one.
 */
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "ui/text/text_orv.h"

// Tells of songs that can be bought, and leads home to them.
class MessageBuyNewSongPopup : public SSController {
 public:
  Ref<TextOrv> lbl1, lbl2;  // with their number, and without

  void OnSet(const Any& data) override {
    const auto* const songs = data.As<int>();
    // Data that isn't an int leaves both labels as they are.
    if (!songs) return;
    lbl1->object().SetActive(*songs > 0);
    lbl2->object().SetActive(*songs < 1);
    const std::string count = "<color=#00A2F4FF><b>" + std::to_string(*songs) + "</b></color>";
    std::string text;
    // Each hyphen in the localized text is a slot for the coloured number, so a translation can't
    // use hyphens for anything else.
    for (const char letter : Localization::Get("320")) text += letter == '-' ? count : std::string(1, letter);
    lbl1->SetText(text);
  }
  void ClickOk() { Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3); }
  void Clocse() { Cantrels::SceneManager::Instance()->CloseScene(); }
  // The back key does the same as ClickOk instead of closing, and does nothing while the scene
  // manager is waiting.
  void OnKeyBack() override {
    if (!Cantrels::SceneManager::Instance()->IsWaiting()) ClickOk();
  }
  void ShowSample() { OnSet(3); }
  void ShowSampleEmpty() { OnSet(0); }
};

DESCRIBE(MessageBuyNewSongPopup) {
  using Popup = MessageBuyNewSongPopup;
  base<SSController>();
  field("lbl1", &Popup::lbl1).Required();
  field("lbl2", &Popup::lbl2).Required();
  method("ClickOk", &Popup::ClickOk);
  method("Clocse", &Popup::Clocse);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
}
