/*
 * Pairs the settings structs with the JSON names of their fields and holds their longer methods.
 * By these descriptions AnyFeature reads and writes authored settings and FeatureRemoteConfig
 * reads remote ones, so both sources use the same names. The methods turn raw settings into
 * answers, such as a fallback for an empty list or the theme for a song, and leave the settings
 * themselves unchanged.
 */
#include "config/framework/feature_configs.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/sprite.h"

using namespace Norq::GameConfig;

// Has no fields but is still described, since Feature<NoConfig> makes and writes a record like the
// other flags.
DESCRIBE(NoConfig) {}
// Each name is tied to its constant by hand, so a new style needs a line here as well as in the
// enum.
DESCRIBE_ENUM(FontStyle) {
  value("Normal", FontStyle::Normal);
  value("Bold", FontStyle::Bold);
  value("Italic", FontStyle::Italic);
  value("BoldAndItalic", FontStyle::BoldAndItalic);
}
DESCRIBE_ENUM(StartExplosionType) {
  value("Default", StartExplosionType::Default);
  value("Instant", StartExplosionType::Instant);
}

// In a remote entry the fields sit under "config": {"is_enabled": true, "config":
// {"FlickNoteDistance": 1.5}}.
DESCRIBE(WavyAndFlickNoteConfig) {
  field("FlickNoteDistance", &WavyAndFlickNoteConfig::FlickNoteDistance);
}

DESCRIBE(SongPackRewardConfig) {
  field("afterNumFreeSong", &SongPackRewardConfig::afterNumFreeSong);
  field("amountSongsOffer", &SongPackRewardConfig::amountSongsOffer);
  field("dailyOfferSong", &SongPackRewardConfig::dailyOfferSong);
  field("bannerClick", &SongPackRewardConfig::bannerClick);
  field("bannerColor", &SongPackRewardConfig::bannerColor);
}

DESCRIBE(NativeAdsConfig) {
  field("home", &NativeAdsConfig::home);
  field("result", &NativeAdsConfig::result);
  field("actionPhase", &NativeAdsConfig::actionPhase);
  field("songlistTutorialReward", &NativeAdsConfig::songlistTutorialReward);
}

DESCRIBE(SongTagDifficultyConfigData) {
  field("title", &SongTagDifficultyConfigData::title);
  field("titleColor", &SongTagDifficultyConfigData::titleColor);
  field("backgroundColor", &SongTagDifficultyConfigData::backgroundColor);
  field("gradientColors", &SongTagDifficultyConfigData::gradientColors);
}

DESCRIBE(SongDifficultyConfig) {
  field("songTagConfigData", &SongDifficultyConfig::songTagConfigData);
  field("songTagFontStyle", &SongDifficultyConfig::songTagFontStyle);
  field("IsShowAtTutorial", &SongDifficultyConfig::IsShowAtTutorial);
}

DESCRIBE(SongPromoteData) {
  field("CountryCode", &SongPromoteData::CountryCode);
  field("SongIds", &SongPromoteData::SongIds);
}

DESCRIBE(SongPromotionConfig) {
  field("Position", &SongPromotionConfig::Position);
  field("SongPromoteDatas", &SongPromotionConfig::SongPromoteDatas);
  field("PromoteSongListURL", &SongPromotionConfig::PromoteSongListURL);
}

// SFXSound has no field here, so the JSON carries the switches alone.
DESCRIBE(ActionPhaseSoundConfig) {
  field("EnableSfxStartBtn", &ActionPhaseSoundConfig::EnableSfxStartBtn);
  field("EnableSfxMoodChange", &ActionPhaseSoundConfig::EnableSfxMoodChange);
  field("EnableSfxSongFinish", &ActionPhaseSoundConfig::EnableSfxSongFinish);
  field("EnableSfxReviveCountDown", &ActionPhaseSoundConfig::EnableSfxReviveCountDown);
  field("EnableSfxEndlessCountDown", &ActionPhaseSoundConfig::EnableSfxEndlessCountDown);
  field("EnableSfxBottomTap", &ActionPhaseSoundConfig::EnableSfxBottomTap);
  field("EnableSfxScreenTap", &ActionPhaseSoundConfig::EnableSfxScreenTap);
}

DESCRIBE(SongDifficultyFilter) {
  field("DifficultyTag", &SongDifficultyFilter::DifficultyTag);
  field("Amount", &SongDifficultyFilter::Amount);
}

DESCRIBE(WeeklyChallengeConfig) {
  field("EventDuration", &WeeklyChallengeConfig::EventDuration);
  field("SongCountry", &WeeklyChallengeConfig::SongCountry);
  field("ReplayRewardAds", &WeeklyChallengeConfig::ReplayRewardAds);
  field("LeaderBoardDataURL", &WeeklyChallengeConfig::LeaderBoardDataURL);
  field("NumberOfUserShowOnLeaderBoard", &WeeklyChallengeConfig::NumberOfUserShowOnLeaderBoard);
  field("LevelUnlockWeeklyChallenge", &WeeklyChallengeConfig::LevelUnlockWeeklyChallenge);
  field("WeeklyChallengeDifficultyFilters", &WeeklyChallengeConfig::WeeklyChallengeDifficultyFilters);
}

DESCRIBE(SongCardEffectConfig) {
  field("EnableTutorialCardHighlight", &SongCardEffectConfig::EnableTutorialCardHighlight);
}

DESCRIBE(SongRequestConfig) {
  field("AlternateIcon", &SongRequestConfig::AlternateIcon);
}

// These JSON names have underscores that the members lack. The readers' ignoreCase is about letter
// case, so the underscores have to be written.
DESCRIBE(NewSongsDiscoveryConfig) {
  field("banner_position", &NewSongsDiscoveryConfig::BannerPosition);
  field("banner_url", &NewSongsDiscoveryConfig::BannerUrl);
}

DESCRIBE(ChallengePromoteConfig) {
  field("SongDifficultyHistory", &ChallengePromoteConfig::SongDifficultyHistory);
  field("BannerURL", &ChallengePromoteConfig::BannerURL);
  field("PositionBannerUnderTag", &ChallengePromoteConfig::PositionBannerUnderTag);
}

// "ui" fills TypeUI, so {"ui": "new"} is what makes IsNewUI true.
DESCRIBE(AccuracyTextConfig) {
  field("ui", &AccuracyTextConfig::TypeUI);
  field("streak_perfect", &AccuracyTextConfig::StreakPerfect);
  field("streak_perfect_last", &AccuracyTextConfig::StreakPerfectLast);
}

DESCRIBE(SeasonalBannerConfig) {
  field("EnableBanner", &SeasonalBannerConfig::EnableBanner);
  field("BannerURL", &SeasonalBannerConfig::BannerURL);
  field("Position", &SeasonalBannerConfig::Position);
  field("AlbumID", &SeasonalBannerConfig::AlbumID);
}

DESCRIBE(SeasonalUIConfig) {
  field("Season", &SeasonalUIConfig::Season);
  field("SeasonalThemeID", &SeasonalUIConfig::SeasonalThemeID);
  field("EnableSeasonalUI", &SeasonalUIConfig::EnableSeasonalUI);
  field("EnableMenuBackground", &SeasonalUIConfig::EnableMenuBackground);
  field("EnableMenuParticlesEffect", &SeasonalUIConfig::EnableMenuParticlesEffect);
  field("EnableDefaultTheme", &SeasonalUIConfig::EnableDefaultTheme);
  field("SeasonalBannerConfig", &SeasonalUIConfig::SeasonalBannerConfig);
}

DESCRIBE(PopupRatingConfig) {
  field("PopupShowCountCondition", &PopupRatingConfig::PopupShowCountCondition);
  field("MaxShowTime", &PopupRatingConfig::MaxShowTime);
}

// The ids are numbers here, as in [12, 7], while SongPromoteData takes its ids as texts, as in
// ["12", "7"].
DESCRIBE(TutorialConfig) {
  field("is_shuffled", &TutorialConfig::IsShuffled);
  field("song_ids", &TutorialConfig::SongIds);
}

DESCRIBE(SplashScreenConfig) {
  field("enable_effect", &SplashScreenConfig::EnableEffect);
}

DESCRIBE(TileColliderSizeConfig) {
  field("SizeYMultiplier", &TileColliderSizeConfig::SizeYMultiplier);
  field("OffsetYAddition", &TileColliderSizeConfig::OffsetYAddition);
}

DESCRIBE(OnboardingHintConfig) {
  field("OnboardingHintType", &OnboardingHintConfig::OnboardingHintType);
  field("VideoType", &OnboardingHintConfig::VideoType);
}

DESCRIBE(ActionPhaseVFXConfig) {
  field("IsByDifficultyEnabled", &ActionPhaseVFXConfig::IsByDifficultyEnabled);
}

// The value goes by its name in the enum's description: {"ExplosionType": "Instant"}.
DESCRIBE(StartExplodeConfig) {
  field("ExplosionType", &StartExplodeConfig::ExplosionType);
}

DESCRIBE(PromoteNewSongsConfig) {
  field("Index", &PromoteNewSongsConfig::Index);
}

DESCRIBE(LoadingScreenVFXConfig) {
  field("IsSmallCoversEnabled", &LoadingScreenVFXConfig::IsSmallCoversEnabled);
  field("IsShownOnTutorial", &LoadingScreenVFXConfig::IsShownOnTutorial);
}

// An object from song id to theme, as in {"12": "neon"}. The theme is tidied in TryGetForcedTheme,
// so the stored text stays as authored.
DESCRIBE(ForcedThemeConfig) {
  field("ForcedSongs", &ForcedThemeConfig::ForcedSongs);
}

DESCRIBE(TutorialCachingConfig) {
  field("is_skipped", &TutorialCachingConfig::IsSkipped);
  field("cached_song_ids", &TutorialCachingConfig::CachedSongIds);
}

namespace Norq::GameConfig {

// The list is indexed by day, and entry 0 serves the days outside it. With {2, 3, 5}, day 1 gives
// 3 and day 2 gives 5, while days 0, 3 and -1 give 2. The default {2} gives 2 on any day.
int SongPackRewardConfig::GetAmountSongOffer(int day) const {
  // Entry 0 must exist before the next line can fall back on it.
  if (amountSongsOffer.empty()) return 0;
  // The lower bound is tested before the cast, since a negative day would become a huge index as
  // size_t.
  return amountSongsOffer[day >= 1 && day < int(amountSongsOffer.size()) ? size_t(day) : 0];
}

// For country US with ids a and b this gives "country code: US | songIds: a,b".
std::string SongPromoteData::ToText() const {
  std::string text = "country code: " + CountryCode + " | songIds: ";
  for (size_t i = 0; i < SongIds.size(); ++i) text.append(i ? "," : "").append(SongIds[i]);
  return text;
}

std::string SongPromotionConfig::ToText() const {
  std::string text = "[SongPromotion] promotion start position: " + std::to_string(Position) +
                     " \npromote song list URL: " + PromoteSongListURL + " \nPromotion datas: ";
  // The line break comes before each entry, so the first one starts below the heading and an empty
  // list adds nothing.
  for (const SongPromoteData& data : SongPromoteDatas) text += "\n" + data.ToText();
  return text;
}

// Replaces the whole set in sounds. With a null SFXSound a default-made set goes in, so what
// sounds held before doesn't survive either way. The Enable switches play no part here.
void ActionPhaseSoundConfig::CopyTo(ActionPhraseSoundSO& sounds) const {
  sounds.SFXSound = SFXSound ? *SFXSound : SFXSoundClass();
}

// Only emptiness is checked: {5, 3} comes back as authored. The result may refer into this config,
// so the caller must keep the config alive while using it.
const std::vector<int>& AccuracyTextConfig::GetStreakPerfectValidated() const {
  // Static because a reference to it is returned and must outlive the call.
  static const std::vector<int> kUsual = {10, 20, 50, 100, 200};
  return StreakPerfect.empty() ? kUsual : StreakPerfect;
}

// The song id must match exactly. With {"12": " neon "}, song "12" gives "NEON" whatever theme is
// passed, and song "13" gives the passed theme as it is, neither trimmed nor in capitals. An entry
// with an empty theme still counts as forced and gives an empty text.
std::string ForcedThemeConfig::TryGetForcedTheme(const std::string& songId, const std::string& theme) const {
  const auto forced = ForcedSongs.find(songId);
  return forced == ForcedSongs.end() ? theme : engine::ToUpper(engine::Trim(forced->second));
}

}  // namespace Norq::GameConfig
