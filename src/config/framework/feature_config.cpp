/*
 * Gives each flag of FeatureConfig the name under which its authored JSON is read and written. The
 * value under a name is an object of its own, handled by AnyFeature::Read and Write.
 * GameConfigManager loads the resource "FeatureConfig" by this description.
 */
#include "config/framework/feature_config.h"

#include "engine/data/describe.h"

using Norq::GameConfig::FeatureConfig;

// These names are not the remote keys: DefaultTextEffect is authored under that name, while its
// flag asks the remote source for "feature_in_game_text". A flag that is in the struct but not
// here is out of reach of the authored file and keeps its constructor's values.
DESCRIBE(FeatureConfig) {
  field("WavyAndFlickNote", &FeatureConfig::WavyAndFlickNote);
  field("SongPackReward", &FeatureConfig::SongPackReward);
  field("NativeAd", &FeatureConfig::NativeAd);
  field("SongDifficulty", &FeatureConfig::SongDifficulty);
  field("DefaultTextEffect", &FeatureConfig::DefaultTextEffect);
  field("NewResultScreen", &FeatureConfig::NewResultScreen);
  field("SongPromotion", &FeatureConfig::SongPromotion);
  field("ActionPhaseSound", &FeatureConfig::ActionPhaseSound);
  field("WeeklyChallenge", &FeatureConfig::WeeklyChallenge);
  field("SongCardEffect", &FeatureConfig::SongCardEffect);
  field("SongRequest", &FeatureConfig::SongRequest);
  field("NewSongsDiscovery", &FeatureConfig::NewSongsDiscovery);
  field("FreeSongTutorial", &FeatureConfig::FreeSongTutorial);
  field("SimpleTapEffect", &FeatureConfig::SimpleTapEffect);
  field("LaneTapEffect", &FeatureConfig::LaneTapEffect);
  field("ChallengePromoteConfig", &FeatureConfig::ChallengePromoteConfig);
  field("BattleMode", &FeatureConfig::BattleMode);
  field("AccuracyText", &FeatureConfig::AccuracyText);
  field("SeasonalUIConfig", &FeatureConfig::SeasonalUIConfig);
  field("LevelUpUI", &FeatureConfig::LevelUpUI);
  field("RatingPopupFeature", &FeatureConfig::RatingPopupFeature);
  field("TutorialConfig", &FeatureConfig::TutorialConfig);
  field("SplashScreenConfig", &FeatureConfig::SplashScreenConfig);
  field("TileColliderSizeConfig", &FeatureConfig::TileColliderSizeConfig);
  field("OnboardingHint", &FeatureConfig::OnboardingHint);
  field("ActionPhaseVFX", &FeatureConfig::ActionPhaseVFX);
  field("StartExplode", &FeatureConfig::StartExplode);
  field("PromoteNewSongs", &FeatureConfig::PromoteNewSongs);
  field("LoadingScreenVFX", &FeatureConfig::LoadingScreenVFX);
  field("ForcedTheme", &FeatureConfig::ForcedTheme);
  field("MoodChangeVFX", &FeatureConfig::MoodChangeVFX);
  field("AppShortcuts", &FeatureConfig::AppShortcuts);
}
