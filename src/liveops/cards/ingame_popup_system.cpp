/*
 * Decides which news cards are due and hands them to the carousel. Initialize waits for the remote
 * configuration, loads the history of showings and then has the documents downloaded;
 * ParseConfigToList reads each one, starts loading its picture and lists the card if it is due.
 * Show later drops the cards whose picture hasn't come, counts the others in the history and
 * passes them on. The history lives in the preferences as one JSON text and must be loaded before
 * the first document is judged.
 */
#include "liveops/cards/ingame_popup_system.h"

#include "analytics/named_events.h"
#include "base/time/time_manager.h"
#include "catalogue/assets/load_web_image.h"
#include "config/config_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/time/read_date.h"
#include "liveops/cards/carousel_view_controller.h"
#include "liveops/cards/cs_config_downloader.h"
#include "navigation/navigation_questions.h"
#include "playerdata/database/sqlite_service.h"
#include "playerdata/player_data_service.h"

DESCRIBE(IngamePopup) {
  field("popupId", &IngamePopup::popupId);
  field("title", &IngamePopup::title);
  field("content", &IngamePopup::content);
  field("contentTextSize", &IngamePopup::contentTextSize);
  field("contentTextAlignment", &IngamePopup::contentTextAlignment);
  field("contentTopPadding", &IngamePopup::contentTopPadding);
  field("contentHeight", &IngamePopup::contentHeight);
  field("backgroundImageUrl", &IngamePopup::backgroundImageUrl);
  field("priority", &IngamePopup::priority);
  field("limitPerDay", &IngamePopup::limitPerDay);
  field("showCloseButton", &IngamePopup::showCloseButton);
  field("onClose", &IngamePopup::onClose);
  field("showConfirmButton", &IngamePopup::showConfirmButton);
  field("onConfirm", &IngamePopup::onConfirm);
  field("buttonConfirmText", &IngamePopup::buttonConfirmText);
  field("conditionBegin", &IngamePopup::conditionBegin);
  field("conditionEnd", &IngamePopup::conditionEnd);
  field("dateTimeBegin", &IngamePopup::dateTimeBegin);
  field("dateTimeEnd", &IngamePopup::dateTimeEnd);
  field("isRecipientTimeZone", &IngamePopup::isRecipientTimeZone);
  field("requirePassTutorial", &IngamePopup::requirePassTutorial);
  field("isBackgroundLoaded", &IngamePopup::isBackgroundLoaded);
}
DESCRIBE(IngamePopupPref) {
  field("popupId", &IngamePopupPref::popupId);
  field("lastShowTime", &IngamePopupPref::lastShowTime);
  field("todayShowCount", &IngamePopupPref::todayShowCount);
}
DESCRIBE(IngamePopupPrefList) {
  field("ingamePopupPrefList", &IngamePopupPrefList::ingamePopupPrefList);
}

namespace {

// One set for the run. The carousel writes hasShown in its Show, and isShowing when it is enabled
// and disabled.
struct NewsOfRun {
  bool isReserved = false, hasShown = false, isShowing = false;
};

// Without a zone the text is taken as device time unchanged. With one it goes by way of UTC: 12:00
// at +02:00 is 10:00 UTC, and 05:00 on a device five hours behind. A text that can't be read gives
// the empty time.
LocalTime DateOnDevice(const std::string& text) {
  const std::optional<WrittenDate> date = ReadDate(text);
  if (!date) return {};
  if (date->zone == WrittenDate::Zone::None) return {date->ticks};
  return Time().ToLocal(UtcTime{date->ticks - date->offsetTicks});
}

// Local minus UTC at that moment, so a zone with summer time can give one hour in January and two
// in July.
int64_t OffsetAt(LocalTime time) {
  return time.ticks - Time().ToUtc(time).ticks;
}

// What a condition says; none for what isn't one reading statement.
std::optional<int> Ask(const std::string& condition) {
  std::optional<int> answer;
  const bool isAllowed = SQLiteService().ExecuteReadOnlyQuery(
      condition, [&answer](const SQLiteResult& result) { answer = result.GetIntValueInRow(0, 0); });
  // A permitted statement that yields no value gives the lowest int, which is neither the 1 nor
  // the 0 that IsMatchedConditionToShow looks for.
  return isAllowed ? answer.value_or(std::numeric_limits<int>::lowest()) : std::optional<int>();
}

}  // namespace

LocalTime IngamePopup::dateTimeBeginDT() const {
  return DateOnDevice(dateTimeBegin);
}
LocalTime IngamePopup::dateTimeEndDT() const {
  return DateOnDevice(dateTimeEnd);
}

// ---- What was shown

const IngamePopupPref* IngamePopupPrefList::FindPrefInList(const std::string& id) const {
  // The pointer leads into the vector, so it is good only until the list next changes.
  const auto found = std::ranges::find(ingamePopupPrefList, id, &IngamePopupPref::popupId);
  return found == ingamePopupPrefList.end() ? nullptr : &*found;
}

void IngamePopupPrefList::UpdatePref(const std::string& id, const IngamePopupPref* pref) {
  if (!pref) return;
  // Copied first, because pref may point into the very list that the next line erases from.
  // Afterwards the id stands there once, at the end.
  const IngamePopupPref kept = *pref;
  std::erase_if(ingamePopupPrefList, [&id](const IngamePopupPref& old) { return old.popupId == id; });
  ingamePopupPrefList.push_back(kept);
  SavePref(IngamePopupSystem::PREF_INGAME_POPUP);
}

void IngamePopupPrefList::SavePref(const char* key) const {
  preferences().SetText(key, WriteJson(*this).Dump());
  preferences().Save();
}

// ---- Life

bool& IngamePopupSystem::IsReserved() {
  return PerRun<NewsOfRun>().isReserved;
}
bool& IngamePopupSystem::HasShownThisSession() {
  return PerRun<NewsOfRun>().hasShown;
}
bool& IngamePopupSystem::IsShowing() {
  return PerRun<NewsOfRun>().isShowing;
}

void IngamePopupSystem::OnCreated() {
  // The earlier taker is kept and asked first; the carousel gets the back key only when that one
  // declines.
  const auto before = AskedByNavigation().takesBack;
  AskedByNavigation().takesBack = [this, before] { return before() || (carousel && carousel->TakeBack()); };
}

Routine IngamePopupSystem::Initialize() {
  const auto isConfigured = [] {
    const auto remote = FireBaseConfigManager::Instance();
    return remote->fetchCompleteOK && remote->object().IsActiveInHierarchy();
  };
  co_await Until(isConfigured);
  // Before the download, because kept documents call back at once and IsReadyToShow already looks
  // into the history.
  InitializeIngamePopupPrefList();
  CSConfigDownloader::DownloadConfig(GetConfigs(), [self = Ref(this)](const std::string& text) {
    // If the system is gone when a document arrives, the answer is false and the downloader
    // doesn't keep the text.
    return self && self->ParseConfigToList(text);
  });
}

std::vector<std::string> IngamePopupSystem::GetConfigs() {
  const auto& remote = ConfigManager::Instance()->configsFrb;
  if (!remote) return {};
  return isInTestMode() ? remote->INGAME_POPUP_Test : remote->INGAME_POPUP;
}
bool IngamePopupSystem::isInTestMode() {
  return preferences().GetInt(PREF_TEST_IG_POPUP) == 1;
}

void IngamePopupSystem::InitializeIngamePopupPrefList() {
  const std::string kept = preferences().GetText(PREF_INGAME_POPUP);
  if (kept.empty()) return;
  const Json::Parsed history = Json::Parse(kept);
  if (history) {
    // An unreadable history is logged, and the list as it stands is saved over it below.
    ReadJson(history.value, ingamePopupPrefList);
  } else {
    LogError("[IngamePopupSystem] InitializeIngamePopupPrefList error: " + history.error);
  }
  const int64_t today = TimeManager::Instance()->GameTime().Date().ticks;
  for (IngamePopupPref& card : ingamePopupPrefList.ingamePopupPrefList) {
    // Both times are cut to their dates: a card shown at 23:50 and looked at again at 00:10 counts
    // as shown on the day before, not twenty minutes ago.
    if (IsDayOver(LocalTime{card.lastShowTime.ticks}.Date().ticks, today, kTicksPerDay))
      card.todayShowCount = 0;
  }
  ingamePopupPrefList.SavePref(PREF_INGAME_POPUP);
}

// The answer tells the downloader whether the text could be read, not whether the card is due. A
// card that isn't due yet still gives true, so its document is kept and can be judged again in a
// later run.
bool IngamePopupSystem::ParseConfigToList(const std::string& text) {
  const Json::Parsed document = Json::Parse(text);
  if (!document) LogError("[IngamePopupSystem] ParseConfigToList error: " + document.error);
  if (!document || !document.value.IsObject()) return false;
  const Card card = std::make_shared<IngamePopup>();
  ReadJson(document.value, *card);
  // Asked for even if the card turns out not to be due. The callback holds the card, so it lives
  // until the picture has answered.
  LoadWebImage::PreloadImage(card->backgroundImageUrl,
                             [card](bool isThere) { card->isBackgroundLoaded = isThere; });
  if (!IsReadyToShow(*card)) return true;
  CommunicationEventTracking::LogIngamePopupReady(card->popupId);
  ingamePopups.push_back(card);
  LogInfo("[IngamePopupSystem] Added igpopup popupId: " + card->popupId);
  return true;
}

// ---- Which are due

bool IngamePopupSystem::IsReadyToShow(const IngamePopup& card) const {
  // Judged when the document arrives; Show asks only about the picture.
  return IsPassedTutorial(card.requirePassTutorial) &&
         IsMatchedTimeToShow(card.dateTimeBeginDT(), card.dateTimeEndDT(), card.isRecipientTimeZone) &&
         !IsReachLimitShowPerDay(card.popupId, card.limitPerDay);
}

bool IngamePopupSystem::IsPassedTutorial(bool requirePassTutorial) {
  return !requirePassTutorial || PlayerDataService::Instance()->isTutorialDone();
}

bool IngamePopupSystem::IsMatchedTimeToShow(LocalTime begin, LocalTime end, bool isRecipientTimeZone) {
  const TimeManager& clock = *TimeManager::Instance();
  // The offset at the beginning, not today's, because the beginning was turned into local time
  // with it. If 10:00 UTC became 11:00, then 10:30 UTC becomes 11:30 here, even if the clocks have
  // changed since. Without a beginning the present offset serves.
  const int64_t offset = OffsetAt(begin.ticks ? begin : Time().LocalNow());
  const LocalTime now =
      isRecipientTimeZone ? clock.GameTime() : LocalTime{clock.UtcGameTime().ticks + offset};
  // The beginning counts as inside and the end as outside. An end that isn't after the beginning
  // sets no limit, which covers a missing end with its 0 ticks.
  return now >= begin && (end <= begin || now < end);
}

bool IngamePopupSystem::IsReachLimitShowPerDay(const std::string& popupId, int limitPerDay) const {
  const IngamePopupPref* const shown = ingamePopupPrefList.FindPrefInList(popupId);
  // With a limit of 2, a count of 1 passes and 2 doesn't. A card without a record passes whatever
  // its limit; a limit of 0 is reached as soon as there is a record.
  return shown && shown->todayShowCount >= limitPerDay;
}

bool IngamePopupSystem::IsMatchedConditionToShow(const std::string& conditionBegin,
                                                 const std::string& conditionEnd) {
  // The first must answer exactly 1 and the second exactly 0. An empty condition has no say, while
  // one that isn't allowed or gives no value keeps the card back.
  if (!conditionBegin.empty() && Ask(conditionBegin) != 1) return false;
  return conditionEnd.empty() || Ask(conditionEnd) == 0;
}

// ---- Showing

bool IngamePopupSystem::Show() {
  // These cards leave the list for good, so a picture that comes later doesn't bring its card
  // back.
  std::erase_if(ingamePopups, [](const Card& card) { return !card->isBackgroundLoaded; });
  if (ingamePopups.empty()) return false;
  // Counts the whole row, including cards the player may never swipe to.
  for (const Card& card : ingamePopups) SaveIngamePopupPref(card->popupId);
  if (carousel) carousel->Show(ingamePopups);
  return bool(carousel);
}

std::string IngamePopupSystem::FaultIn(const std::string& jsonConfig) {
  const Json::Parsed document = Json::Parse(jsonConfig);
  if (!document) return document.error;
  // An empty text means no fault. Valid JSON that isn't an object, such as [1], is refused as
  // well.
  return document.value.IsObject() ? "" : "json syntax error";
}

void IngamePopupSystem::TestShow(const std::string& jsonConfig,
                                 const std::function<void(const std::string&)>& showResult) {
  const auto tell = [&showResult](const std::string& result) {
    if (showResult) showResult(result);
  };
  if (const std::string fault = FaultIn(jsonConfig); !fault.empty()) {
    LogError("[IngamePopupSystem] TestShow error: " + fault);
    return tell(fault);
  }
  // Goes straight to the carousel: neither dates, tutorial nor daily limit are asked, and the
  // history isn't touched.
  const Card card = std::make_shared<IngamePopup>();
  ReadJsonText(jsonConfig, *card);
  if (carousel) carousel->Show({card});
  tell("success");
}

void IngamePopupSystem::SaveIngamePopupPref(const std::string& popupId) {
  const IngamePopupPref* const before = ingamePopupPrefList.FindPrefInList(popupId);
  // Built in full before UpdatePref changes the list that before points into. A first showing
  // counts 1, and one after a count of 2 gives 3.
  const IngamePopupPref now{
      popupId, {TimeManager::Instance()->GameTime().ticks}, (before ? before->todayShowCount : 0) + 1};
  ingamePopupPrefList.UpdatePref(popupId, &now);
}
