/*
 * Compares the game's version with the remote rules, tells whether an update is demanded or may be
 * offered, and shows the popup for it. A caller asks IsForceUpdate or IsOptionalUpdate first and
 * then calls DemandUpdate or OfferUpdate, which rely on rules being there. Offers are limited by
 * three counts: one in all and one per day in the preferences, and one per session in the handler.
 * The last rules seen are kept as text, so that a new optional version can start the count in all
 * afresh.
 */
#include "liveops/visit/require_update_popup.h"

#include "actions/actions.h"
#include "analytics/analytics_helper.h"
#include "analytics/song_starts.h"
#include "base/game_const.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/messages/sample_texts.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

DESCRIBE(RequireUpdateConfig) {
  using Config = RequireUpdateConfig;
  field("forceVersion", &Config::forceVersion);
  field("optionalVersion", &Config::optionalVersion);
  field("forceSpecificVersions", &Config::forceSpecificVersions);
  field("maxShow", &Config::maxShow);
  field("showPerSession", &Config::showPerSession);
  field("showPerDay", &Config::showPerDay);
}

namespace {

constexpr const char *kOffered = "PREF_OPTIONAL_UPDATE_SHOW_COUNT",
                     *kOfferedToday = "PREF_OPTIONAL_UPDATE_SHOW_PER_DAY_COUNT",
                     *kDayOfOffers = "PREF_OPTIONAL_UPDATE_SHOW_PER_DAY_TIME",
                     *kLastConfig = "PREF_REQUIRE_UPDATE_CONFIG_CACHE";

// None while nobody says anything about versions.
const RequireUpdateConfig* UpdateRules() {
  // The pointer leads into the remote config, so callers fetch it anew for each use instead of
  // keeping it.
  const auto& remote = ConfigManager::Instance()->configsFrb;
  return remote && remote->requireUpdateConfig ? &remote->requireUpdateConfig.As<RequireUpdateConfig>()
                                               : nullptr;
}

}  // namespace

// ---- Versions

int64_t RequireUpdatePopupHandler::ParseVersionToLong(const std::string& version) {
  const std::vector<std::string> parts = Split(version, '.');
  // Short or empty text gives 0, so a rule whose version is left empty can't make the game look
  // too old.
  if (parts.size() < 3) return 0;
  const auto number = [&parts](size_t i) { return ParseInt(parts[i]).value_or(0); };
  // "2.14.3" becomes 2014003. A part that isn't a number counts as 0, and a fourth part is
  // ignored. The second and third parts must stay below 1000, or they run into the one before:
  // "1.1000.0" would equal "2.0.0".
  return number(0) * 1'000'000 + number(1) * 1'000 + number(2);
}
int RequireUpdatePopupHandler::CompareVersions(const std::string& version1, const std::string& version2) {
  const int64_t first = ParseVersionToLong(version1), second = ParseVersionToLong(version2);
  // The sign is the reverse of the usual compare functions. "1.2.0" against "1.10.0" is 1002000
  // against 1010000 and gives 1, where comparing them as text would put 1.10.0 first.
  return first == second ? 0 : first < second ? 1 : -1;
}

bool RequireUpdatePopupHandler::HasPage() {
  struct Told {
    bool isTold = false;
  };
  if (!ForceUpdateConfig::linkUpdateGame().empty()) return true;
  // The exchange returns the old flag and sets it, so the warning is written once in a run
  // although the checks may be repeated.
  if (!std::exchange(PerRun<Told>().isTold, true))
    LogWarning("A newer version is announced, and the game doesn't know its page");
  return false;
}

bool RequireUpdatePopupHandler::IsForceUpdate() const {
  const RequireUpdateConfig* const rules = UpdateRules();
  if (!rules) return false;
  const std::string mine = GameConst::VERSION();
  // Two ways to be too old: below forceVersion, or equal to one of the listed versions, which can
  // also be newer than forceVersion. The version equal to forceVersion itself is fine.
  const bool isTooOld = CompareVersions(mine, rules->forceVersion) == 1 ||
                        std::ranges::any_of(rules->forceSpecificVersions, [&mine](const auto& one) {
                          return CompareVersions(mine, one) == 0;
                        });
  // HasPage comes last because it warns about an announced version, which is true just when the
  // rest has passed.
  return isTooOld && HasPage();
}

bool RequireUpdatePopupHandler::IsOptionalUpdate() const {
  const RequireUpdateConfig* const rules = UpdateRules();
  // Each limit is a number of offers, so maxShow at 3 allows counts 0, 1 and 2. The limits default
  // to 0, and a rule that leaves one out therefore allows no offer at all.
  return rules && CompareVersions(GameConst::VERSION(), rules->optionalVersion) == 1 &&
         GetOptionalUpdateShowCount() < rules->maxShow && showPerSessionCount < rules->showPerSession &&
         GetOptionalUpdateShowPerDayCount() < rules->showPerDay && HasPage();
}

// ---- What was shown

int RequireUpdatePopupHandler::GetOptionalUpdateShowCount() {
  return preferences().GetInt(kOffered);
}
int RequireUpdatePopupHandler::GetOptionalUpdateShowPerDayCount() {
  return preferences().GetInt(kOfferedToday);
}

void RequireUpdatePopupHandler::StoreCheckedOptionalUpdateVersion() {
  CountPreference(kOffered);
  CountPreference(kOfferedToday);
  preferences().Save();
  // Lives in the handler and isn't saved, which is what makes it the count of this session.
  ++showPerSessionCount;
}

bool RequireUpdatePopupHandler::IsNewDay(UtcTime last) {
  // The time of day is cut off the earlier date, so the day is measured from its midnight in UTC
  // and not from the moment of the last reset.
  return IsDayOver(last.Date().ticks, Time().UtcNow().ticks, kTicksPerDay);
}

void RequireUpdatePopupHandler::OnCreated() {
  const auto last = ParseDate(preferences().GetText(kDayOfOffers));
  // A missing or unreadable date becomes 0 ticks, which lies far back and so starts a new day.
  if (IsNewDay({last ? last->ticks : 0})) {
    preferences().SetInt(kOfferedToday, 0);
    preferences().SetText(kDayOfOffers, ToText(WrittenDate{Time().UtcNow().ticks, WrittenDate::Zone::Utc}));
  }
  CacheConfig();  // it was fetched earlier in the start
}

void RequireUpdatePopupHandler::OnEnabled() {
  MessageBus::Hear(MessageBusType::RemoteConfigFetched, this, &RequireUpdatePopupHandler::OnConfigFetched);
}

// A new version may be offered as often as the one before.
void RequireUpdatePopupHandler::CacheConfig() {
  const RequireUpdateConfig* const rules = UpdateRules();
  if (!rules) return;
  // The whole rules are compared as text, so nothing is parsed or written while they stay the
  // same.
  const std::string now = WriteJson(*rules).Dump(), before = preferences().GetText(kLastConfig);
  if (now == before) return;
  RequireUpdateConfig old;
  // Just another optionalVersion clears the count in all. If 1.4.0 was offered three times with
  // maxShow at 3, a change to 1.5.0 allows three more, while a change of maxShow alone keeps the
  // count. With nothing stored before, there is nothing to compare and the count stays.
  if (!before.empty() && ReadJsonText(before, old) && old.optionalVersion != rules->optionalVersion)
    preferences().SetInt(kOffered, 0);
  preferences().SetText(kLastConfig, now);
}

void RequireUpdatePopupHandler::Log(const std::string& event, const std::string& updateVersion) {
  Orvane::Utils::AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(
      event, {{"update_version", updateVersion}, {"current_version", GameConst::VERSION()}});
}

// ---- The prompt

void RequireUpdatePopupHandler::DemandUpdate() {
  // Rules must exist here, as the pointer isn't tested: call it after IsForceUpdate has said yes.
  Log("force_update_shown", UpdateRules()->forceVersion);
  SV_Root::Instance()->LoadPopup("RequireUpdatePopup", true);
}
void RequireUpdatePopupHandler::OfferUpdate() {
  Log("optional_update_shown", UpdateRules()->optionalVersion);
  SV_Root::Instance()->LoadPopup("RequireUpdatePopup", false);
  // Counted as it is shown, whatever the player then answers. Without this IsOptionalUpdate would
  // go on saying yes.
  StoreCheckedOptionalUpdateVersion();
}

class RequireUpdatePopup : public SVView {
 public:
  Ref<VisualState> popupVS;  // 0: the player must, 1: may
  Ref<TextOrv> title, message;

  void OnSet(const Any& data) override;  // whether the player must
  void OnUpdateClick();
  void OnNotNowClick();
  void OnKeyBack() override {
    // Back must not lead past a forced update, so it leaves the game instead of closing the popup.
    isForceUpdate ? Cantrels::SceneManager::Instance()->QuitGame() : OnNotNowClick();
  }

  void ShowSample() { OnSet(false); }
  void ShowSampleForced() { OnSet(true); }
  void ShowSampleLong() {
    OnSet(false);
    title->SetText(SampleTexts::kLongTitle);
    message->SetText(SampleTexts::Long());
  }

 private:
  bool isForceUpdate = false;
};

DESCRIBE(RequireUpdatePopup) {
  using Popup = RequireUpdatePopup;
  base<SVView>();
  field("popupVS", &Popup::popupVS).Required();
  field("title", &Popup::title).Required();
  field("message", &Popup::message).Required();
  method("OnUpdateClick", &Popup::OnUpdateClick);
  method("OnNotNowClick", &Popup::OnNotNowClick);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleForced", &Popup::ShowSampleForced);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

void RequireUpdatePopup::OnSet(const Any& data) {
  // Data that is missing counts as a mere offer, so the popup can then be closed.
  isForceUpdate = data.Or(false);
  title->SetText(Localization::Get("1264"));
  message->SetText(Localization::Get("1265"));
  popupVS->setState(isForceUpdate ? 0 : 1);
}

void RequireUpdatePopup::OnUpdateClick() {
  // The rules are needed for the event alone. The page is opened even if they have gone since the
  // popup came up.
  if (const RequireUpdateConfig* const rules = UpdateRules())
    RequireUpdatePopupHandler::Log(isForceUpdate ? "force_update_click" : "optional_update_click",
                                   isForceUpdate ? rules->forceVersion : rules->optionalVersion);
  // The popup isn't closed here, so a player who must update still finds it after coming back
  // without having done so.
  if (!Orvane::ActionSystem::OpenPageOrStore(ForceUpdateConfig::linkUpdateGame()))
    LogWarning("The update's page can't be opened");
}

void RequireUpdatePopup::OnNotNowClick() {
  if (const RequireUpdateConfig* const rules = UpdateRules())
    RequireUpdatePopupHandler::Log("optional_update_cancel", rules->optionalVersion);
  OnClose();
}
