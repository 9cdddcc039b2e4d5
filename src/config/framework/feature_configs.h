/*
 * Defines the records that flags carry as their settings, mostly plain fields with a few methods
 * that interpret them. The initialisers matter: a flag with nothing authored or sent has a record
 * made from them alone. The JSON names are kept apart, in the descriptions in feature_configs.cpp,
 * so a new field needs a line there before it can be read or written.
 */
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/files/link_config.h"
#include "config/framework/sound_assets.h"
#include "engine/object/ref.h"

namespace engine {
class Sprite;
}

// The settings that feature flags carry.
namespace Norq::GameConfig {

// Of a feature that is only switched on or off.
struct NoConfig {};

// Numbered from 0, so BoldAndItalic is 3; a constant put in the middle would shift those after it.
enum class FontStyle : int32_t { Normal, Bold, Italic, BoldAndItalic };
enum class StartExplosionType : int32_t { Default, Instant };

struct WavyAndFlickNoteConfig {
  float FlickNoteDistance = 1;
};

struct SongPackRewardConfig {
  int afterNumFreeSong = 0;
  // Indexed by day, not a running list of offers; entry 0 is also the amount for days that the
  // list doesn't reach.
  std::vector<int> amountSongsOffer = {2};
  bool dailyOfferSong = true;
  bool bannerClick = true;
  bool bannerColor = true;

  // How many songs are offered on the player's given day.
  int GetAmountSongOffer(int day) const;
  // The bound is included: with afterNumFreeSong at 3, 2 songs played give false and 3 give true.
  // The default of 0 allows the offer from the start.
  bool CanOfferSongPackReward(int freeSongsPlayed) const { return freeSongsPlayed >= afterNumFreeSong; }
};

struct NativeAdsConfig {
  bool home = false;
  bool result = false;
  bool actionPhase = false;
  bool songlistTutorialReward = false;
};

struct SongTagDifficultyConfigData {
  std::string title;
  std::string titleColor;
  std::string backgroundColor;
  std::vector<std::string> gradientColors;
};

struct SongDifficultyConfig {
  // Colours are texts in the form #RRGGBB. In these defaults a tag has either a background colour
  // or gradient colours: "Hell" leaves the background empty and gives two gradient colours
  // instead.
  std::vector<SongTagDifficultyConfigData> songTagConfigData = {
      {"Easy", "#FFFFFF", "#39D722", {}},   {"Normal", "#FFFFFF", "#2EB9FF", {}},
      {"Hard", "#FFFFFF", "#FA7A40", {}},   {"Expert", "#FFFFFF", "#F94045", {}},
      {"Master", "#FFFFFF", "#BB33EF", {}}, {"Hell", "#FFFFFF", "", {"#E686CE", "#9B94FE"}},
  };
  FontStyle songTagFontStyle = FontStyle::Bold;
  bool IsShowAtTutorial = false;
};

struct SongPromoteData {
  std::string CountryCode;
  std::vector<std::string> SongIds;
  std::string ToText() const;
};

struct SongPromotionConfig {
  int Position = 0;
  std::vector<SongPromoteData> SongPromoteDatas;
  std::string PromoteSongListURL;
  std::string ToText() const;
};

struct ActionPhaseSoundConfig {
  bool EnableSfxStartBtn = false;
  bool EnableSfxMoodChange = false;
  bool EnableSfxSongFinish = false;
  bool EnableSfxReviveCountDown = false;
  bool EnableSfxEndlessCountDown = false;
  bool EnableSfxBottomTap = false;
  bool EnableSfxScreenTap = false;
  // Null until something sets it, which CopyTo allows for. Copies of this config share the one
  // object.
  std::shared_ptr<SFXSoundClass> SFXSound;
  void CopyTo(ActionPhraseSoundSO& sounds) const;
};

struct SongDifficultyFilter {
  std::string DifficultyTag;
  int Amount = 0;
};

struct WeeklyChallengeConfig {
  int EventDuration = 7;
  std::string SongCountry = "GL";
  bool ReplayRewardAds = true;
  std::string LeaderBoardDataURL = CdnFile("spinoff/weekly-challenge-leaderboard.csv");
  int NumberOfUserShowOnLeaderBoard = 100;
  int LevelUnlockWeeklyChallenge = 4;
  std::vector<SongDifficultyFilter> WeeklyChallengeDifficultyFilters;
};

struct SongCardEffectConfig {
  bool EnableTutorialCardHighlight = false;
};

struct SongRequestConfig {
  engine::Ref<engine::Sprite> AlternateIcon;
};

struct NewSongsDiscoveryConfig {
  int BannerPosition = 0;
  std::string BannerUrl;
};

struct ChallengePromoteConfig {
  std::vector<SongDifficultyFilter> SongDifficultyHistory;
  std::string BannerURL;
  std::vector<std::string> PositionBannerUnderTag;
};

struct AccuracyTextConfig {
  std::string TypeUI = "old";
  // Empty stands for the usual steps, so read it through GetStreakPerfectValidated, which then
  // returns 10, 20, 50, 100, 200.
  std::vector<int> StreakPerfect;
  int StreakPerfectLast = 20;

  // The match is exact: "New" or any other text counts as not new.
  bool IsNewUI() const { return TypeUI == "new"; }
  const std::vector<int>& GetStreakPerfectValidated() const;
};

struct SeasonalBannerConfig {
  bool EnableBanner = false;
  std::string BannerURL;
  int Position = 0;
  std::string AlbumID;
};

struct SeasonalUIConfig {
  std::string Season;
  std::string SeasonalThemeID;
  bool EnableSeasonalUI = false;
  bool EnableMenuBackground = false;
  bool EnableMenuParticlesEffect = false;
  bool EnableDefaultTheme = false;
  // The full name is needed because the member takes the type's own name inside this struct.
  Norq::GameConfig::SeasonalBannerConfig SeasonalBannerConfig;
};

struct PopupRatingConfig {
  int PopupShowCountCondition = 0;
  int MaxShowTime = 0;
};

struct TutorialConfig {
  bool IsShuffled = false;
  std::vector<int> SongIds;
};

struct SplashScreenConfig {
  bool EnableEffect = false;
};

struct TileColliderSizeConfig {
  float SizeYMultiplier = 0;
  float OffsetYAddition = 0;
};

struct OnboardingHintConfig {
  int OnboardingHintType = 0;
  int VideoType = 0;
};

struct ActionPhaseVFXConfig {
  bool IsByDifficultyEnabled = false;
};

struct StartExplodeConfig {
  StartExplosionType ExplosionType = StartExplosionType::Default;
};

struct PromoteNewSongsConfig {
  int Index = 0;
};

struct LoadingScreenVFXConfig {
  bool IsSmallCoversEnabled = false;
  bool IsShownOnTutorial = false;
};

struct ForcedThemeConfig {
  // From song id to theme; a song without an entry keeps the theme it was given.
  std::map<std::string, std::string> ForcedSongs;
  // The theme that a song is always played with, else the given one.
  std::string TryGetForcedTheme(const std::string& songId, const std::string& theme) const;
};

struct TutorialCachingConfig {
  bool IsSkipped = false;
  std::vector<int> CachedSongIds;
};

}  // namespace Norq::GameConfig
