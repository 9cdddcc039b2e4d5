// What lower layers ask of those above, where the start knows the answer.

#include "catalogue/assets/resources2.h"
#include "catalogue/catalogue_questions.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "core/navigation/messages/message_data.h"
#include "core/navigation/navigation_questions.h"
#include "core/navigation/scene_manager.h"
#include "core/startup/splash_scene_ugui.h"
#include "engine/scene/scenes.h"

namespace {

// The texts are shown as they come, without a lookup. The back key gets an empty handler, so it
// runs neither onYes nor onNo.
void ShowPrompt(const GameSettingInitial::StoragePrompt& prompt) {
  MessageBoxDataModel box(prompt.message, prompt.yes, prompt.onYes, prompt.no, prompt.onNo, prompt.title);
  box.keyBack = [] {};
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

// Here title and text are keys, which Localization turns into what is shown; "OK" is literal.
void ShowNotice(std::string_view title, std::string_view text) {
  MessageBoxDataModel box(Localization::Get(text), "OK", {});
  box.title = Localization::Get(title);
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

// The initialiser registers the step before main, and the constant exists for that alone. The
// assignments inside wait for the TypesDescribed stage; until then closeSplash, for one, is the
// empty default of NavigationQuestions.
[[maybe_unused]] const bool connected = AddStartStep(StartStage::TypesDescribed, [] {
  GameSettingInitial::ShowPrompt() = ShowPrompt;
  AskedByCatalogue().showNotice = ShowNotice;
  AskedByCatalogue().showStorageFull = [] {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::OverloadHardDisk);
  };
  AskedByNavigation().closeSplash = [] {
    // The splash screen may be gone already, so it is looked up at the call and not captured here.
    if (SplashSceneUGUI::me()) Destroy(SplashSceneUGUI::me()->object());
  };
  AskedByFireBaseConfigManager().load = [](const std::string& bundle) {
    Resources2::Load_AssetBundle<Template>(bundle);
  };
});

}  // namespace
