#pragma once

#include <map>

#include "base/bus/singletons.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/json.h"
#include "engine/files/resources.h"
#include "engine/ui/ui_rect.h"

// The game can be dressed anew without new code: parts of screens name a key, one of their members and the
// kind of value that it takes, and a set of data has the values.
namespace Norq::CustomAsset {

// The numbers stand in stored sets and scenes.
enum class CustomAssetKey : int32_t {
  PreviewButtonBg = 0,
  AdLockedBtnBg = 1,
  NormalPlayBtnBg = 2,
  UserProfileBg = 5,
  HomeBg,
  FooterBg,
  TopBg,
  HomeIcon,
  ReplayBtn,
  ResultBtnBg,
  SearchIcon,
  LeaderboardIcon,
  BattleIcon,
  ProfileIcon,
  SongCardBg,
  SongTypeScrollViewBg,
  SongTypeScrollViewActiveBg,
  LabelNewRecord,
  EndGameNextBtnBg,
  FooterEndGameBg,
  EndGameAdIcon,
  EndGameNextBtnNoAdsIcon,
  FooterMenu,
  EndGameNewRecord,
  FooterIconActiveBg,
  HomeIconActive,
  SearchIconActive,
  LeaderboardIconActive,
  BattleIconActive,
  ProfileIconActive,
  Crown,
  Star,
  SongTabDot,
  EndGameSongName,
  EndGameAuthorName,
  EndGameScore,
  EndGameBg,
  ResultBg,
  SongCardBtn,
  LoadingBg,
  MenuBtn,
  MenuBtnBg,
  EndGameNextIcon,
  EditProfileBtnBg,
  EditAvatarBtnBg,
  LanguageBtnBg,
  LanguageTopBg,
  LanguageItemBg,
  BtnAdIcon,
  NormalBtnPlayTextFont,
  SongCardSotdBg,
  SongCardSongNameFont,
  SongCardAuthorNameFont,
  CrownBg,
  StarBg,
  FooterText,
  NormalBtnPlayTextFontMat,
  AdLockedBtnFont = 61,
  AdLockedBtnFontMat,
  BgVfxGo,
  UserProfileNameFont,
  EndGameNextTextFontMat,
  EndGameNextTextFont,
  UserProfileSliderBg,
  UserProfileLevelBg,
  UserProfileLevelFont,
  DefaultFont,
  UGUI_ProfileText,
  SongTagBg,
  TopOffset,
  FooterIconNoti,
  SongTypeFont,
  UserProfileSlider,
  LeaderboardSortByBtnBg,
  SplashScreenIdleObject,
  SplashScreenBgEffect,
  SplashScreenImage,
  SplashLoadingBg,
  SplashLoadingFrontGround,
  UGUI_DiscoveryMainText,
  UGUI_DiscoverySubText,
  LoadingTextFont,
  RewardAdLockedBtnBg,
  RewardAdLockedBtnIcon,
};

enum class ValueType : int32_t {
  UnityObject = 0,  // any asset, by its path
  Color = 1,
  Int = 2,
  Float = 3,
  String = 4,
  Bool = 5,
  Vector2 = 6,
  Vector3 = 7,
  None = 8,
};

struct ObjectClass {
  ValueType Type = ValueType::Int;
  Json Value;  // as a scene file has it: "kit/card", "#FFC857", "10 20"
};

// What a key stands for. It may have values of several kinds, for members of several kinds.
struct CustomAssetValue {
  CustomAssetKey Key = CustomAssetKey::PreviewButtonBg;
  std::vector<ObjectClass> _valueList;
  const Json* Value(ValueType type) const;  // or none
};

// One look of the whole game.
struct CustomAssetSo {
  std::string Name;
  std::vector<CustomAssetValue> CustomAssetDictionary;
  const CustomAssetValue* Find(CustomAssetKey key) const;  // or none
};

struct CustomAssetConfig {
  bool IsEnabled = false;
  CustomAssetSo DefaultCustomAssetSo, AlternativeCustomAssetSo;
  std::shared_ptr<GameConfig::GameConfigManager> GameConfigManager;

  // The set that screens which open now are dressed in.
  const CustomAssetSo& RunTimeCustomAssetSo();

 private:
  bool _isSeasonalUIEnabled() const;
  // A screen with hundreds of overrides opens within a frame, so the flag is read once in each.
  int64_t readFrame_ = -1;
  bool isSeasonal_ = false;
};

// Has the sets. It stands among the services.
class CustomAssetInit : public Gdk::Utilities::SingletonMono<CustomAssetInit> {
 public:
  std::string CustomAssetConfig;  // the file's name
  CustomAsset::CustomAssetConfig& Config();

 protected:
  void Init() override {}

 private:
  std::unique_ptr<CustomAsset::CustomAssetConfig> config_;
};

// One member of a component that follows a key.
struct OverrideProperty {
  CustomAsset::CustomAssetKey CustomAssetKey = CustomAsset::CustomAssetKey::PreviewButtonBg;
  Ref<engine::Component> Component;
  std::string PropertyName;
  CustomAsset::ValueType ValueType = CustomAsset::ValueType::UnityObject;
};

// Dresses parts of a screen, once, when its object is made.
class CustomAssetUser : public Component {
 public:
  std::vector<OverrideProperty> _overrideProperties;
  CustomAssetKey _eventCustomAssetKey = CustomAssetKey::PreviewButtonBg;
  bool IsEventOnly = false;
  Event<> _onCustomAssetLoaded;  // when the set has the event's key

  std::vector<CustomAssetKey> CustomAssetKeys() const;
  void OnCreated() override;

 protected:
  // What doesn't fit is left out, and the others still apply.
  static void ApplyOverrideProperty(const OverrideProperty& override, const CustomAssetSo& set);
};

// Gives a rectangle the places and sizes of the set.
class CustomAssetRectTransform : public CustomAssetUser {
 public:
  Ref<UiRect> _targetTransform;  // none: its own
  std::vector<OverrideProperty> _overridePropertyList;

  void SetTop(float top);
  void SetBottom(float bottom);
  void SetTopBottom(Vec2 both) { SetTop(both.x), SetBottom(both.y); }
  void SetLeftRight(Vec2 both);
  void SetSizeDelta(Vec2 size) { _targetTransform->sizeDelta = size; }
  void SetWidth(float width) { _targetTransform->sizeDelta.x = width; }
  void SetHeight(float height) { _targetTransform->sizeDelta.y = height; }
  void SetPivot(Vec2 pivot) { _targetTransform->pivot = pivot; }
  void SetPivotX(float x) { _targetTransform->pivot.x = x; }
  void SetPivotY(float y) { _targetTransform->pivot.y = y; }
  void SetPosition(Vec3 position) { _targetTransform->position = position.XY(); }
  void SetPositionV2(Vec2 position) { _targetTransform->position = position; }

  void OnCreated() override;

 private:
  DESCRIBED;
  // These members are only ever written.
  float Number() const { return 0; }
  Vec2 Pair() const { return {}; }
  Vec3 Triple() const { return {}; }
};

}  // namespace Norq::CustomAsset
