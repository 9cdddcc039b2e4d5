/*
 * Holds the game's flags in one struct, each with its remote key and starting values, so that code
 * asks a member for IsEnabled and Config instead of spelling keys. The initialisers are the state
 * with nothing authored; the resource "FeatureConfig" can then replace key, preference, switch and
 * settings. Which source answers is settled at each call, inside AnyFeature.
 */
#pragma once

#include "config/framework/feature.h"
#include "config/framework/feature_configs.h"

namespace Norq::GameConfig {

// All features that can be switched from afar. Those marked kOwn never ask the remote source. A new one
// is a line here and one in the description.
struct FeatureConfig {
  template <class T>
  using Feature = Gdk::FeatureFlag::Feature<T>;
  // Passed as preferDefaultValue. It is only a starting value: an authored "_preferDefaultValue":
  // false makes a marked flag follow the remote source.
  static constexpr bool kOwn = true;

  Feature<WavyAndFlickNoteConfig> WavyAndFlickNote{"feature_wavy_and_flick_note", kOwn};
  // Not marked, so the remote entry decides. If the key is absent and nothing is authored, the
  // flag is off and its settings are those of a default SongPackRewardConfig.
  Feature<SongPackRewardConfig> SongPackReward{"feature_song_pack_reward"};
  Feature<NativeAdsConfig> NativeAd{"feature_native_ad"};
  Feature<SongDifficultyConfig> SongDifficulty{"feature_song_difficulty", kOwn};
  Feature<NoConfig> DefaultTextEffect{"feature_in_game_text", kOwn};
  Feature<NoConfig> NewResultScreen{"feature_new_result_screen", kOwn};
  Feature<SongPromotionConfig> SongPromotion{"feature_song_promotion", kOwn};
  Feature<ActionPhaseSoundConfig> ActionPhaseSound{"feature_action_phase_sound", kOwn};
  Feature<WeeklyChallengeConfig> WeeklyChallenge{"feature_weekly_challenge", kOwn};
  Feature<SongCardEffectConfig> SongCardEffect{"feature_song_card_effect", kOwn};
  Feature<SongRequestConfig> SongRequest{"feature_song_request", kOwn};
  Feature<NewSongsDiscoveryConfig> NewSongsDiscovery{"feature_new_songs_discovery", kOwn};
  // The third argument is the flag's own switch: with kOwn and nothing authored, IsEnabled returns
  // true.
  Feature<NoConfig> FreeSongTutorial{"feature_free_song_tutorial", kOwn, true};
  Feature<NoConfig> SimpleTapEffect{"feature_simple_tap_effect", kOwn};
  Feature<NoConfig> LaneTapEffect{"feature_lane_tap_effect", kOwn};
  // The type is qualified because the member has the same name, and within one struct a bare name
  // can't first mean the type and then the member.
  Feature<GameConfig::ChallengePromoteConfig> ChallengePromoteConfig{"feature_challenge_promote", kOwn};
  Feature<NoConfig> BattleMode{"feature_battle_mode", kOwn};
  Feature<AccuracyTextConfig> AccuracyText{"feature_accuracy_text", kOwn};
  Feature<GameConfig::SeasonalUIConfig> SeasonalUIConfig{"feature_seasonal_ui", kOwn};
  Feature<NoConfig> LevelUpUI{"feature_level_up_ui", kOwn};
  Feature<PopupRatingConfig> RatingPopupFeature{"feature_popup_rating", kOwn};
  Feature<GameConfig::TutorialConfig> TutorialConfig{"feature_tutorial", kOwn};
  Feature<GameConfig::SplashScreenConfig> SplashScreenConfig{"feature_splash_screen", kOwn};
  Feature<GameConfig::TileColliderSizeConfig> TileColliderSizeConfig{"feature_tile_collider_size", kOwn};
  Feature<OnboardingHintConfig> OnboardingHint{"feature_onboarding_hint", kOwn};
  Feature<ActionPhaseVFXConfig> ActionPhaseVFX{"feature_action_phase_vfx", kOwn};
  Feature<StartExplodeConfig> StartExplode{"feature_start_explode", kOwn};
  Feature<PromoteNewSongsConfig> PromoteNewSongs{"feature_promote_new_songs", kOwn};
  Feature<LoadingScreenVFXConfig> LoadingScreenVFX{"feature_loading_screen_vfx", kOwn};
  Feature<ForcedThemeConfig> ForcedTheme{"feature_forced_theme", kOwn};
  Feature<NoConfig> MoodChangeVFX{"feature_moodchange_vfx", kOwn, true};
  Feature<NoConfig> AppShortcuts{"feature_app_shortcuts", kOwn};

  // The words for touches, and what a shield says, are large and in colour.
  bool HasNewAccuracyText() const { return AccuracyText.IsEnabled() && AccuracyText.Config()->IsNewUI(); }
};

}  // namespace Norq::GameConfig
