// What lower layers ask of those above, where the start knows the answer.

#include "actions/action_questions.h"
#include "ads/ad_helper.h"
#include "audio/audio_questions.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/lazy_config_loader.h"
#include "charts/made/audio_note_generator.h"
#include "charts/midi_generator_new.h"
#include "config/config_manager.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "discovery/config_artist_discovery.h"
#include "engine/scene/scenes.h"
#include "gameplay/loading/level_loader2.h"
#include "home/kids/config_kid_mode_avatar.h"
#include "navigation/messages/message_data.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/start_screen.h"
#include "rewards/reward_tables.h"

namespace {

void ShowPrompt(const GameSettingInitial::StoragePrompt& prompt) {
  MessageBoxDataModel box(prompt.message, prompt.yes, prompt.onYes, prompt.no, prompt.onNo, prompt.title);
  // The back key gets a handler that does nothing, so it runs neither onYes nor onNo.
  box.keyBack = [] {};
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

void ShowNotice(std::string_view title, std::string_view text) {
  // Title and text are keys that are looked up here, while ShowPrompt passes its texts on as they
  // come. OK is shown as written and has no action behind it.
  MessageBoxDataModel box(Localization::Get(text), "OK", {});
  box.title = Localization::Get(title);
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageBoxPopupNew, std::move(box));
}

// A table that has rows takes its place in the configuration.
template <class Table, std::shared_ptr<Table> ConfigManager::*kPlace>
bool Install(const std::string& text) {
  // The text is read into a fresh table, and kPlace names the member that takes it. Text that
  // fails or yields no rows returns false and leaves the earlier table in place.
  const auto table = std::make_shared<Table>();
  if (!table->AppendConfigFromData(text) || table->isEmpty()) return false;
  ConfigManager::Instance().Get()->*kPlace = table;
  return true;
}

// Setting up this constant registers the step; its value is not read. The step only stores
// functions, and the managers they use are looked up when they are called, so those needn't be
// ready at this stage.
[[maybe_unused]] const bool connected = AddStartStep(StartStage::TypesDescribed, [] {
  GameSettingInitial::ShowPrompt() = ShowPrompt;
  AskedByCatalogue().showNotice = ShowNotice;
  AskedByCatalogue().showStorageFull = [] {
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::OverloadHardDisk);
  };
  AskedByActions().showShortcutAd = [] {
    AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "app_shortcuts");
  };
  AskedByNavigation().closeSplash = [] {
    // Without a splash screen there is nothing to close; otherwise its whole object goes, not just
    // the component.
    if (StartScreen::Present()) Destroy(StartScreen::Present()->object());
  };
  // Each Install is bound to one table type and one member, so the asker needs to know neither and
  // just hands over text.
  AskedByLazyConfig().artists = Install<ConfigArtistDiscovery, &ConfigManager::configArtistDiscovery>;
  AskedByLazyConfig().kidModeAvatars = Install<ConfigKidModeAvatar, &ConfigManager::configKidModeAvatar>;
  AskedByLazyConfig().levelRewards = Install<ConfigLevelReward, &ConfigManager::config_level_reward>;
  AskedByLazyConfig().dailyRewards = Install<ConfigDailyReward, &ConfigManager::config_daily_reward>;
  AskedByFireBaseConfigManager().load = [](const std::string& bundle) {
    Resources2::Load_AssetBundle<Template>(bundle).Set_GlobalId(bundle);
  };
  AskedByFireBaseConfigManager().setManifestTimeOut = [](float seconds) {
    // The configuration is read, changed in one field and set as a whole, so the other settings
    // stay as they were.
    R2_Config config = Resources2::Api()->config();
    config.manifestTimeOut = seconds;
    Resources2::Api()->SetConfig(config, false);
  };
  noteMakers().GenerateRiveZod = [](const std::string& bytes, const NoteMakers::Song& song,
                                    NoteMakers::FromOnsets done, NoteMakers::Failed failed) {
    // song is dereferenced here, so it must not be empty.
    MidiGeneratorNew::GenerateRiveZod(bytes, *song, {}, done, failed);
  };
  noteMakers().GetNoteData = [](const std::string& url, const std::string& file, NoteMakers::FromSound done,
                                NoteMakers::Failed failed) {
    // The generator hands over a notes object, while the asker wants the data and the tempo as a
    // float. done moves into the lambda, so it is still there if the answer comes after this
    // function has returned.
    const auto use = [done = std::move(done)](const AudioNoteGenerator::Notes& notes) {
      done(notes->data, float(notes->bpm));
    };
    AudioNoteGenerator::GetNoteData(url, use, std::move(failed), file);
  };
  AskedByAudio().importedSongLength = []() -> std::optional<float> {
    const AudioNoteGenerator::Notes& notes = AudioNoteGenerator::CurrentNoteData();
    // Without notes there is no length at all, which the asker can tell from a length of zero.
    return notes ? std::optional(notes->duration) : std::nullopt;
  };
});

}  // namespace
