// On the field: a card beside the start tile, until the song begins.

#include "ads/ads_helper_v2.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"

// Works by two signals of the field: OnGameSetUp decides anew whether the card shows and where it
// lies, and OnGameStart hides it whatever was decided.
class NativeAdInPlay : public Component {
 public:
  Ref<GamePlayCore> field;
  Ref<SceneObject> card;

  void OnCreated() override {
    field->OnGameSetUp.Add(this, &NativeAdInPlay::OnGameSetUp);
    field->OnGameStart.Add(this, [this](int) { card->SetActive(false); });
  }

 private:
  void OnGameSetUp() {
    const auto features = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
    // All four conditions must hold; otherwise the card is switched off, even if an earlier set-up
    // had shown it.
    card->SetActive(AdsHelperV2::CanShowNativeAds() && features->NativeAd.Config()->actionPhase &&
                    PlayerDataService::Instance()->isTutorialDone() &&
                    !GamePlaySceneController::IsShowCheckPointHaveData());  // whose tile needs the room
    // The mean of places 0 and 1: with x at 1 and 2 the card would lie at 1.5. Its own z is kept.
    const Vec3 place = (TileStart::PlaceOnLine(0) + TileStart::PlaceOnLine(1)) * 0.5f;
    card->SetPosition({place.x, place.y, card->Position().z});
  }
};
DESCRIBE(NativeAdInPlay) {
  field("field", &NativeAdInPlay::field).Required();
  field("card", &NativeAdInPlay::card).Required();
}
