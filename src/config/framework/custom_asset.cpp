/*
 * Dresses screens from a data file. CustomAssetInit loads the sets on first use, and the
 * configuration picks the default or the alternative one by a seasonal flag. A component that is
 * created asks for the current set, finds the key of each override in it, takes the value of the
 * wanted kind and writes it to the named member. The set is chosen at creation, so a flag that
 * changes later doesn't dress existing objects again. The descriptions supply both the names in
 * the file and the member names that overrides of a rectangle use.
 */
#include "config/framework/custom_asset.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"

using Norq::CustomAsset::CustomAssetInit;
using Norq::CustomAsset::CustomAssetKey;
using Norq::CustomAsset::CustomAssetRectTransform;
using Norq::CustomAsset::CustomAssetSo;
using Norq::CustomAsset::CustomAssetUser;
using Norq::CustomAsset::CustomAssetValue;
using Norq::CustomAsset::ObjectClass;
using Norq::CustomAsset::OverrideProperty;
using KindOfValue = Norq::CustomAsset::ValueType;
using Sets = Norq::CustomAsset::CustomAssetConfig;

// The names have to match the enumerators one for one. A key that is added to the enum needs its
// line here as well, or its name stays unknown to the data.
DESCRIBE_ENUM(CustomAssetKey) {
  value("PreviewButtonBg", CustomAssetKey::PreviewButtonBg);
  value("AdLockedBtnBg", CustomAssetKey::AdLockedBtnBg);
  value("NormalPlayBtnBg", CustomAssetKey::NormalPlayBtnBg);
  value("UserProfileBg", CustomAssetKey::UserProfileBg);
  value("HomeBg", CustomAssetKey::HomeBg);
  value("FooterBg", CustomAssetKey::FooterBg);
  value("TopBg", CustomAssetKey::TopBg);
  value("HomeIcon", CustomAssetKey::HomeIcon);
  value("ReplayBtn", CustomAssetKey::ReplayBtn);
  value("ResultBtnBg", CustomAssetKey::ResultBtnBg);
  value("SearchIcon", CustomAssetKey::SearchIcon);
  value("LeaderboardIcon", CustomAssetKey::LeaderboardIcon);
  value("BattleIcon", CustomAssetKey::BattleIcon);
  value("ProfileIcon", CustomAssetKey::ProfileIcon);
  value("SongCardBg", CustomAssetKey::SongCardBg);
  value("SongTypeScrollViewBg", CustomAssetKey::SongTypeScrollViewBg);
  value("SongTypeScrollViewActiveBg", CustomAssetKey::SongTypeScrollViewActiveBg);
  value("LabelNewRecord", CustomAssetKey::LabelNewRecord);
  value("EndGameNextBtnBg", CustomAssetKey::EndGameNextBtnBg);
  value("FooterEndGameBg", CustomAssetKey::FooterEndGameBg);
  value("EndGameAdIcon", CustomAssetKey::EndGameAdIcon);
  value("EndGameNextBtnNoAdsIcon", CustomAssetKey::EndGameNextBtnNoAdsIcon);
  value("FooterMenu", CustomAssetKey::FooterMenu);
  value("EndGameNewRecord", CustomAssetKey::EndGameNewRecord);
  value("FooterIconActiveBg", CustomAssetKey::FooterIconActiveBg);
  value("HomeIconActive", CustomAssetKey::HomeIconActive);
  value("SearchIconActive", CustomAssetKey::SearchIconActive);
  value("LeaderboardIconActive", CustomAssetKey::LeaderboardIconActive);
  value("BattleIconActive", CustomAssetKey::BattleIconActive);
  value("ProfileIconActive", CustomAssetKey::ProfileIconActive);
  value("Crown", CustomAssetKey::Crown);
  value("Star", CustomAssetKey::Star);
  value("SongTabDot", CustomAssetKey::SongTabDot);
  value("EndGameSongName", CustomAssetKey::EndGameSongName);
  value("EndGameAuthorName", CustomAssetKey::EndGameAuthorName);
  value("EndGameScore", CustomAssetKey::EndGameScore);
  value("EndGameBg", CustomAssetKey::EndGameBg);
  value("ResultBg", CustomAssetKey::ResultBg);
  value("SongCardBtn", CustomAssetKey::SongCardBtn);
  value("LoadingBg", CustomAssetKey::LoadingBg);
  value("MenuBtn", CustomAssetKey::MenuBtn);
  value("MenuBtnBg", CustomAssetKey::MenuBtnBg);
  value("EndGameNextIcon", CustomAssetKey::EndGameNextIcon);
  value("EditProfileBtnBg", CustomAssetKey::EditProfileBtnBg);
  value("EditAvatarBtnBg", CustomAssetKey::EditAvatarBtnBg);
  value("LanguageBtnBg", CustomAssetKey::LanguageBtnBg);
  value("LanguageTopBg", CustomAssetKey::LanguageTopBg);
  value("LanguageItemBg", CustomAssetKey::LanguageItemBg);
  value("BtnAdIcon", CustomAssetKey::BtnAdIcon);
  value("NormalBtnPlayTextFont", CustomAssetKey::NormalBtnPlayTextFont);
  value("SongCardSotdBg", CustomAssetKey::SongCardSotdBg);
  value("SongCardSongNameFont", CustomAssetKey::SongCardSongNameFont);
  value("SongCardAuthorNameFont", CustomAssetKey::SongCardAuthorNameFont);
  value("CrownBg", CustomAssetKey::CrownBg);
  value("StarBg", CustomAssetKey::StarBg);
  value("FooterText", CustomAssetKey::FooterText);
  value("NormalBtnPlayTextFontMat", CustomAssetKey::NormalBtnPlayTextFontMat);
  value("AdLockedBtnFont", CustomAssetKey::AdLockedBtnFont);
  value("AdLockedBtnFontMat", CustomAssetKey::AdLockedBtnFontMat);
  value("BgVfxGo", CustomAssetKey::BgVfxGo);
  value("UserProfileNameFont", CustomAssetKey::UserProfileNameFont);
  value("EndGameNextTextFontMat", CustomAssetKey::EndGameNextTextFontMat);
  value("EndGameNextTextFont", CustomAssetKey::EndGameNextTextFont);
  value("UserProfileSliderBg", CustomAssetKey::UserProfileSliderBg);
  value("UserProfileLevelBg", CustomAssetKey::UserProfileLevelBg);
  value("UserProfileLevelFont", CustomAssetKey::UserProfileLevelFont);
  value("DefaultFont", CustomAssetKey::DefaultFont);
  value("UGUI_ProfileText", CustomAssetKey::UGUI_ProfileText);
  value("SongTagBg", CustomAssetKey::SongTagBg);
  value("TopOffset", CustomAssetKey::TopOffset);
  value("FooterIconNoti", CustomAssetKey::FooterIconNoti);
  value("SongTypeFont", CustomAssetKey::SongTypeFont);
  value("UserProfileSlider", CustomAssetKey::UserProfileSlider);
  value("LeaderboardSortByBtnBg", CustomAssetKey::LeaderboardSortByBtnBg);
  value("SplashScreenIdleObject", CustomAssetKey::SplashScreenIdleObject);
  value("SplashScreenBgEffect", CustomAssetKey::SplashScreenBgEffect);
  value("SplashScreenImage", CustomAssetKey::SplashScreenImage);
  value("SplashLoadingBg", CustomAssetKey::SplashLoadingBg);
  value("SplashLoadingFrontGround", CustomAssetKey::SplashLoadingFrontGround);
  value("UGUI_DiscoveryMainText", CustomAssetKey::UGUI_DiscoveryMainText);
  value("UGUI_DiscoverySubText", CustomAssetKey::UGUI_DiscoverySubText);
  value("LoadingTextFont", CustomAssetKey::LoadingTextFont);
  value("RewardAdLockedBtnBg", CustomAssetKey::RewardAdLockedBtnBg);
  value("RewardAdLockedBtnIcon", CustomAssetKey::RewardAdLockedBtnIcon);
}
DESCRIBE_ENUM(KindOfValue) {
  value("UnityObject", KindOfValue::UnityObject);
  value("Color", KindOfValue::Color);
  value("Int", KindOfValue::Int);
  value("Float", KindOfValue::Float);
  value("String", KindOfValue::String);
  value("Bool", KindOfValue::Bool);
  value("Vector2", KindOfValue::Vector2);
  value("Vector3", KindOfValue::Vector3);
  value("None", KindOfValue::None);
}
DESCRIBE(ObjectClass) {
  field("Type", &ObjectClass::Type);
  field("Value", &ObjectClass::Value);
}
DESCRIBE(CustomAssetValue) {
  // An entry without a key would otherwise keep the member's default, PreviewButtonBg, and answer
  // for that key.
  field("Key", &CustomAssetValue::Key).Required();
  field("_valueList", &CustomAssetValue::_valueList);
}
DESCRIBE(CustomAssetSo) {
  field("Name", &CustomAssetSo::Name);
  field("CustomAssetDictionary", &CustomAssetSo::CustomAssetDictionary);
}
DESCRIBE(Sets) {
  field("IsEnabled", &Sets::IsEnabled);
  field("DefaultCustomAssetSo", &Sets::DefaultCustomAssetSo);
  field("AlternativeCustomAssetSo", &Sets::AlternativeCustomAssetSo);
}
DESCRIBE(CustomAssetInit) {
  // Config() loads the sets by this name, so the component has nothing to work with when it is
  // left out.
  field("CustomAssetConfig", &CustomAssetInit::CustomAssetConfig).Required();
}
DESCRIBE(OverrideProperty) {
  field("CustomAssetKey", &OverrideProperty::CustomAssetKey);
  field("Component", &OverrideProperty::Component);
  field("PropertyName", &OverrideProperty::PropertyName);
  field("ValueType", &OverrideProperty::ValueType);
}
DESCRIBE(CustomAssetUser) {
  field("_overrideProperties", &CustomAssetUser::_overrideProperties);
  field("_eventCustomAssetKey", &CustomAssetUser::_eventCustomAssetKey);
  field("IsEventOnly", &CustomAssetUser::IsEventOnly);
  event("_onCustomAssetLoaded", &CustomAssetUser::_onCustomAssetLoaded);
}
DESCRIBE(CustomAssetRectTransform) {
  using Own = CustomAssetRectTransform;
  base<CustomAssetUser>();
  field("_targetTransform", &Own::_targetTransform);
  field("_overridePropertyList", &Own::_overridePropertyList);
  // These properties let an override name a setter as if it were a member: "Top" leads to SetTop.
  // The getters return zeros whatever the rectangle holds, so NotStored keeps those zeros from
  // being saved as if they were real places and sizes.
  property("Top", &Own::Number, &Own::SetTop).NotStored();
  property("Bottom", &Own::Number, &Own::SetBottom).NotStored();
  property("TopBottom", &Own::Pair, &Own::SetTopBottom).NotStored();
  property("LeftRight", &Own::Pair, &Own::SetLeftRight).NotStored();
  property("SizeDelta", &Own::Pair, &Own::SetSizeDelta).NotStored();
  property("Width", &Own::Number, &Own::SetWidth).NotStored();
  property("Height", &Own::Number, &Own::SetHeight).NotStored();
  property("Pivot", &Own::Pair, &Own::SetPivot).NotStored();
  property("PivotX", &Own::Number, &Own::SetPivotX).NotStored();
  property("PivotY", &Own::Number, &Own::SetPivotY).NotStored();
  // Takes three numbers, but the setter keeps x and y and drops z. PositionV2 writes the same two
  // from a pair.
  property("Position", &Own::Triple, &Own::SetPosition).NotStored();
  property("PositionV2", &Own::Pair, &Own::SetPositionV2).NotStored();
}

namespace Norq::CustomAsset {

// The first value of the wanted kind wins, and a second one of that kind is never reached. The
// pointer leads into _valueList, so it holds only while that list is unchanged.
const Json* CustomAssetValue::Value(ValueType type) const {
  for (const ObjectClass& value : _valueList) {
    if (value.Type == type) return &value.Value;
  }
  return nullptr;
}

// Searches from the front, so of two entries with the same key the earlier one counts, even if
// just the later one has the kind of value that is wanted.
const CustomAssetValue* CustomAssetSo::Find(CustomAssetKey key) const {
  for (const CustomAssetValue& value : CustomAssetDictionary) {
    if (value.Key == key) return &value;
  }
  return nullptr;
}

// Needs GameConfigManager to be set, which RunTimeCustomAssetSo checks before the call. The flag's
// own IsEnabled is tested first, so its Config() isn't touched while the feature is off.
bool CustomAssetConfig::_isSeasonalUIEnabled() const {
  const auto& flag = GameConfigManager->FeatureConfig->SeasonalUIConfig;
  return flag.IsEnabled() && flag.Config()->EnableSeasonalUI;
}

const CustomAssetSo& CustomAssetConfig::RunTimeCustomAssetSo() {
  // The frame of the last read is kept, so a hundred calls in frame 120 read the flag once and the
  // first call in frame 121 reads it again. Without a manager nothing is read and the frame isn't
  // noted, so the last answer stands, which is at first the default set.
  if (const int64_t frame = Time().FrameCount(); GameConfigManager && readFrame_ != frame) {
    readFrame_ = frame;
    isSeasonal_ = _isSeasonalUIEnabled();
  }
  // Hands out a reference to a member, not a copy, so it is valid as long as this configuration
  // lives.
  return isSeasonal_ ? AlternativeCustomAssetSo : DefaultCustomAssetSo;
}

CustomAsset::CustomAssetConfig& CustomAssetInit::Config() {
  // Loads on the first call and keeps the object from then on. Later calls return the same one, so
  // references to its sets stay good while this component lives.
  if (!config_) {
    config_ = std::make_unique<CustomAsset::CustomAssetConfig>();
    // Inside this class the name CustomAssetConfig means the string member with the file's name.
    // The type of the same name therefore has to be written as CustomAsset::CustomAssetConfig.
    const Ref<TextAsset> text = LoadResource<TextAsset>(CustomAssetConfig);
    // Without the file the configuration keeps its defaults: IsEnabled is false and both sets are
    // empty, so lookups find nothing.
    if (text) ReadJsonText(text->text, *config_);
    // Shares ownership of the manager, so it can't be destroyed while the sets still ask it for
    // the seasonal flag.
    config_->GameConfigManager = GameConfig::GameConfigManager::Shared().shared_from_this();
  }
  return *config_;
}

// Keeps the order of the overrides and any repeats. The event's key isn't among them, nor are the
// keys of a derived class's own list.
std::vector<CustomAssetKey> CustomAssetUser::CustomAssetKeys() const {
  std::vector<CustomAssetKey> keys;
  for (const OverrideProperty& override : _overrideProperties) keys.push_back(override.CustomAssetKey);
  return keys;
}

void CustomAssetUser::ApplyOverrideProperty(const OverrideProperty& override, const CustomAssetSo& set) {
  // Two lookups have to succeed: the key in the set, then the kind within the key. If HomeBg has
  // just a Color and the override wants a UnityObject, the second gives null and the component
  // keeps its look.
  const CustomAssetValue* values = set.Find(override.CustomAssetKey);
  const Json* value = values ? values->Value(override.ValueType) : nullptr;
  if (!value || !override.Component) return;
  try {
    // The try stands round a single override, so a wrong member name or value that throws here
    // ends this one and the caller's loop goes on.
    SetMember(*override.Component, override.PropertyName, *value);
  } catch (const std::exception&) {
    // A member that refuses a value keeps its own.
  }
}

void CustomAssetUser::OnCreated() {
  const Ref<CustomAssetInit> sets = CustomAssetInit::Instance();
  // A configuration that is switched off stops the event as well as the overrides, so listeners
  // can't take the event as a sign that the object was created.
  if (!sets || !sets->Config().IsEnabled) return;
  const CustomAssetSo& set = sets->Config().RunTimeCustomAssetSo();
  if (!IsEventOnly) {
    for (const OverrideProperty& override : _overrideProperties) ApplyOverrideProperty(override, set);
  }
  // Comes after the overrides, so listeners see members that are already dressed. The key's
  // presence is enough, whatever kinds of value it has. The event key defaults to PreviewButtonBg,
  // so a component that sets none still fires when the set has that key.
  if (set.Find(_eventCustomAssetKey)) _onCustomAssetLoaded();
}

// The distance from the top is stored with its sign turned: SetTop(20) makes y of the upper offset
// -20. The x of that offset and the whole lower offset are passed back unchanged, since SetOffsets
// takes both corners at once.
void CustomAssetRectTransform::SetTop(float top) {
  _targetTransform->SetOffsets(_targetTransform->OffsetMin(), {_targetTransform->OffsetMax().x, -top});
}

// The lower offset takes the distance as it is, without turning the sign: SetBottom(20) stores 20.
void CustomAssetRectTransform::SetBottom(float bottom) {
  _targetTransform->SetOffsets({_targetTransform->OffsetMin().x, bottom}, _targetTransform->OffsetMax());
}

// x is the left distance and y the right one. {10, 30} gives 10 as x of the lower offset and -30
// as x of the upper one, while both heights stay.
void CustomAssetRectTransform::SetLeftRight(Vec2 both) {
  _targetTransform->SetOffsets({both.x, _targetTransform->OffsetMin().y},
                               {-both.y, _targetTransform->OffsetMax().y});
}

void CustomAssetRectTransform::OnCreated() {
  // Must come before the overrides, because the setters use _targetTransform without checking it.
  if (!_targetTransform) _targetTransform = RectOf(object());
  const Ref<CustomAssetInit> sets = CustomAssetInit::Instance();
  if (!sets) return;
  const CustomAssetSo& set = sets->Config().RunTimeCustomAssetSo();
  // Applied in the order of the list, so where two entries touch the same number the later one
  // stays: SizeDelta after Width replaces the width too. This loop takes the class's own list, not
  // the _overrideProperties of the base.
  for (const OverrideProperty& override : _overridePropertyList) ApplyOverrideProperty(override, set);
}

}  // namespace Norq::CustomAsset
