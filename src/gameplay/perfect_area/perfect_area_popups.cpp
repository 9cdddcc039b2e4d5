/*
 * Lets the player choose between a perfect line that adapts and one that stays at a height they
 * set, and offers that choice once. In the settings popup two toggles mirror each other; the
 * choice goes into the preferences at once and is saved on leaving. The height is set on a panel
 * of the same popup, whose slider moves the line shown there and the one in
 * ChangeSyncLineBaseOnTouch. OfferPerfectAreaSetting puts up the second popup, which leads to the
 * settings or just closes.
 */
#include "gameplay/perfect_area/perfect_area_popups.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_test_manager.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "gameplay/field/change_sync_line_base_on_touch.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(PerfectAreaSettingPopup) {
  using Popup = PerfectAreaSettingPopup;
  base<SVView>();
  field("perfectAreaArrangerRect", &Popup::perfectAreaArrangerRect).Required();
  field("scrollbar", &Popup::scrollbar).Required();
  field("perfectArea", &Popup::perfectArea).Required();
  field("setPerfectAreaPositionBtn", &Popup::setPerfectAreaPositionBtn).Required();
  field("adaptableToggle", &Popup::adaptableToggle).Required();
  field("fixToggle", &Popup::fixToggle).Required();
  field("onboarding", &Popup::onboarding).Required();
  method("ButtonSetPosition_OnClick", &Popup::ButtonSetPosition_OnClick);
  method("ButtonDone_OnClick", &Popup::ButtonDone_OnClick);
  method("ButtonClose_OnClick", &Popup::ButtonClose_OnClick);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleFixed", &Popup::ShowSampleFixed);
  method("ShowSampleHeight", &Popup::ShowSampleHeight);
}
DESCRIBE(PerfectAreaOnboardingPopup) {
  base<SVView>();
  method("ButtonGoToSetting_OnClick", &PerfectAreaOnboardingPopup::ButtonGoToSetting_OnClick);
  method("ButtonNoThanks_OnClick", &PerfectAreaOnboardingPopup::ButtonNoThanks_OnClick);
  method("ShowSample", &PerfectAreaOnboardingPopup::ShowSample);
}

namespace {

// 1 means shown. Under new names, players who have seen the hint or the offer would get them
// again.
constexpr const char *kHintShown = "PREF_PERFECT_AREA_SETTING_ONBOARDING_SHOWN",
                     *kOfferShown = "PREF_PERFECT_AREA_AP_ONBOARDING_SHOWN";

void TellArea(const char* event, Params params = {}) {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, std::move(params));
}

}  // namespace

// ---- The choice

void PerfectAreaSettingPopup::OnSet(const Any&) {
  // The handlers come off while the state is set and are then added afresh, so a second OnSet
  // doesn't make them run twice.
  fixToggle->changed.Remove(this, &PerfectAreaSettingPopup::OnFixedPerfectAreaToggle);
  adaptableToggle->changed.Remove(this, &PerfectAreaSettingPopup::OnAdaptableToggle);
  scrollbar->changed.Remove(this, &PerfectAreaSettingPopup::OnScrollbarValueChanged);
  ShowChoice(preferences().GetInt(PreferenceKey::kIsPerfectLineFixed) == 1);
  fixToggle->changed.Add(this, &PerfectAreaSettingPopup::OnFixedPerfectAreaToggle);
  adaptableToggle->changed.Add(this, &PerfectAreaSettingPopup::OnAdaptableToggle);
  scrollbar->changed.Add(this, &PerfectAreaSettingPopup::OnScrollbarValueChanged);
}

void PerfectAreaSettingPopup::ShowChoice(bool isFixed) {
  // Silently, so that showing a choice, or a sample of it, neither logs nor stores one.
  fixToggle->SetSilently(isFixed);
  adaptableToggle->SetSilently(!isFixed);
  setPerfectAreaPositionBtn->SetActive(isFixed);
  perfectAreaArrangerRect->SetActive(false);
}

// Both toggles end here: a tap on adaptableToggle switches fixToggle, whose change calls this. So
// the choice is logged and stored in one place, as 1 or 0, of which OnSet looks for 1.
void PerfectAreaSettingPopup::OnFixedPerfectAreaToggle(bool isFixed) {
  const bool isPlaying = HoldsField(::Cantrels::SceneManager::Instance()->CurrentScene());
  TellArea("perfect_zone_mode",
           {{"mode", isFixed ? "fix" : "adaptive"}, {"location", isPlaying ? "action_phase" : "setting"}});
  preferences().SetInt(PreferenceKey::kIsPerfectLineFixed, isFixed);
  setPerfectAreaPositionBtn->SetActive(isFixed);
  adaptableToggle->SetOn(!isFixed);
}

void PerfectAreaSettingPopup::ButtonClose_OnClick() {
  preferences().Save();
  OnClose();
  ChangeSyncLineBaseOnTouch::SetPerfectAreaPosition();  // at once, where a song waits for its start
}

void PerfectAreaSettingPopup::OnKeyBack() {
  // Back leaves the height panel first, and the popup at the next press.
  perfectAreaArrangerRect->IsActive() ? ButtonDone_OnClick() : ButtonClose_OnClick();
}

// ---- The height

void PerfectAreaSettingPopup::ButtonSetPosition_OnClick() {
  TellArea("change_perfect_pos_click");
  // Read before it is set below, else the hint wouldn't show on the first visit.
  const bool isHintNew = preferences().GetInt(kHintShown) != 1;
  ShowHeight(ChangeSyncLineBaseOnTouch::ShareOfFixedLine());
  onboarding->SetActive(isHintNew ||
                        ABTestManager::Instance()->abPerfectLineOptimization().alwaysShowOnboardingSetting);
  if (!isHintNew) return;
  preferences().SetInt(kHintShown, 1);
  preferences().Save();
}

void PerfectAreaSettingPopup::ShowHeight(float share) {
  perfectAreaArrangerRect->SetActive(true);
  scrollbar->SetSilently(share);
  UiRect& line = RectOf(*perfectArea);
  // Equal anchors move the line without stretching it: 0.25 puts it at a quarter of its parent's
  // height. The value is read back from the slider, so the two agree.
  line.anchorMin.y = line.anchorMax.y = scrollbar->Value();
}

void PerfectAreaSettingPopup::OnScrollbarValueChanged(float share) {
  // ShowHeight moves the slider silently, so this doesn't set itself off again. FixLineAt hears of
  // each change, which leaves ButtonDone_OnClick just the saving.
  ShowHeight(share);
  onboarding->SetActive(false);
  ChangeSyncLineBaseOnTouch::FixLineAt(share);
}

void PerfectAreaSettingPopup::ButtonDone_OnClick() {
  TellArea("change_perfect_pos_done");
  perfectAreaArrangerRect->SetActive(false);
  preferences().Save();
}

void PerfectAreaSettingPopup::ShowSampleHeight() {
  // In this order, as ShowChoice hides the panel that ShowHeight opens.
  ShowChoice(true);
  ShowHeight(0.25f);
  onboarding->SetActive(true);
}

// ---- The offer

void OfferPerfectAreaSetting() {
  const ABTestManager& tests = *ABTestManager::Instance();
  const int played = AnalyticsHelper::Instance().GetAccumulatedCount("song_ap", 0);
  // With numSongsToOnboardingAP at 3, a count of 2 is too early and 3 will do.
  if (!tests.IsABPerfectLineOptimization() || preferences().GetInt(kOfferShown) == 1 ||
      played < tests.abPerfectLineOptimization().numSongsToOnboardingAP)
    return;
  // Marked and saved before the popup loads, so leaving it unanswered doesn't bring it back.
  preferences().SetInt(kOfferShown, 1);
  preferences().Save();
  TellArea("perfect_zone_popup_shown");
  SV_Root::Instance()->LoadPopup("PerfectAreaOnboardingPopup");
}

void PerfectAreaOnboardingPopup::ButtonGoToSetting_OnClick() {
  TellArea("perfect_zone_popup_click", {{"status", "setting"}});
  OnClose();
  SV_Root::Instance()->LoadScreen("PerfectAreaSettingPopup");
}
void PerfectAreaOnboardingPopup::ButtonNoThanks_OnClick() {
  TellArea("perfect_zone_popup_click", {{"status", "close"}});
  OnClose();
}
