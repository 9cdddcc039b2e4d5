/*
 * Holds what the discovery rows and the sliding full lists have in common. A row gets its model
 * and layout through InitData, follows changes of language and party through the message bus, and
 * puts a party message aside when it can't be applied yet. Its see-all click records the place in
 * the session and in analytics. A full list is moved by one tween on listRect, which Center stops
 * before a new slide begins.
 */
#include "discovery/tab/discovery_bases.h"

#include "analytics/analytics_helper.h"
#include "analytics/scene_popup_tracking.h"
#include "config/text/localization.h"
#include "discovery/tab/layout_discovery.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "session/global_service.h"
#include "session/song_location.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(DiscoveryCateModel) {
  field("id", &DiscoveryCateModel::id);
  field("name", &DiscoveryCateModel::name);
  field("localized", &DiscoveryCateModel::localized);
  field("pos", &DiscoveryCateModel::pos);
  field("limit", &DiscoveryCateModel::limit);
  field("packid", &DiscoveryCateModel::packid);
}
DESCRIBE(BaseDiscoveryScrollview) {
  using Row = BaseDiscoveryScrollview;
  field("ItemName", &Row::ItemName);
  field("loopList", &Row::loopList);
  field("title", &Row::title);
  field("seeAllBtn", &Row::seeAllBtn);
  method("OnSeeAllClicked", &Row::OnSeeAllClicked);
}
DESCRIBE(BaseListDiscovery) {
  using List = BaseListDiscovery;
  field("listRect", &List::listRect).Required();
  field("titleTxt", &List::titleTxt).Required();
  field("playedTxt", &List::playedTxt).Required();
  field("titleVS", &List::titleVS).Required();
  method("OnBack", &List::OnBack);
}

// ---- Rows

void BaseDiscoveryScrollview::OnCreated() {
  MessageBus::Subscribe(MessageBusType::LanguageChanged, this, &BaseDiscoveryScrollview::OnLanguageChanged);
  MessageBus::Subscribe(MessageBusType::OnPartyStatusChange, this,
                        &BaseDiscoveryScrollview::OnPartyStatusChange);
}

void BaseDiscoveryScrollview::OnEnabled() {
  // Taken out of party_ before it is applied, so the next enabling doesn't apply the same message
  // again.
  if (const std::optional<Any> party = std::exchange(party_, std::nullopt)) UpdateContent(*party);
}

void BaseDiscoveryScrollview::OnPartyStatusChange(Message& message) {
  // There is one slot, so a newer message that has to wait replaces the older one.
  if (!UpdateContent(message.data)) party_ = message.data;
}

void BaseDiscoveryScrollview::InitData(Model model, Ref<LayoutDiscovery> layout) {
  _data = std::move(model);
  _layout = layout;
  ShowTitle();
}

void BaseDiscoveryScrollview::ShowTitle() {
  // A change of language can arrive before InitData, when there is no model to take the title's
  // key from.
  if (title && _data) title->SetText(Localization::Get(_data->localized));
}

int BaseDiscoveryScrollview::GetSiblingIndex() const {
  const auto siblings = object().parent()->children();
  return int(std::find(siblings.begin(), siblings.end(), &object()) - siblings.begin());
}

// Needs a model, so InitData must have run. The album, artist and genre rows call this before they
// open their grid.
void BaseDiscoveryScrollview::OnSeeAllClicked() {
  constexpr const char* kEvent = "see_all_click";
  ScenePopupTracking::StoreCurrentPopup("see_all " + _data->name);
  songLocation().discoverySeeAllClicked = true;
  songLocation().SetDiscoverySubLoc(SongLocation::DiscoveryRow{_data->pos, _data->name}, "", 0);
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  const int count = analytics.GetAccumulatedCount(kEvent, 1) + 1;
  // Stored before the event is sent, and the event carries the raised number, so this click is
  // included.
  analytics.SetAccummulatedCount(kEvent, count);
  analytics.LogNormalAnalyticMultipleKeyValue(
      kEvent, {{"location", ToLower(EnumName(E_DISCOVERY(_data->id)))}, {"accumulated_count", count}});
}

// ---- Full lists

void BaseListDiscovery::SetTitle(std::string_view title, int played, int total, bool showPlayed) {
  titleTxt->SetText(title);
  const std::string first = std::to_string(played), second = std::to_string(total);
  // State 1 has room for the second line; a total of 0 selects state 0, for the title alone.
  titleVS->SetState(total != 0 ? 1 : 0, true);
  if (total != 0) playedTxt->SetText(FillText("1054", {first, second}));
  // Replaces the text set just before: for 3 of 10 the line becomes plain "3/10" instead of the
  // filled sentence.
  if (!showPlayed) playedTxt->SetText(first + "/" + second);
}

void BaseListDiscovery::SetTitleAndDescription(std::string_view title, std::string_view description) {
  titleTxt->SetText(title);
  titleVS->SetState(1, true);
  playedTxt->SetText(description);
}

float BaseListDiscovery::ScreenWidth() const {
  const Canvas* const canvas = object().GetInParents<Canvas>();
  return canvas ? RectOf(canvas->object()).Width() : kLayoutSize.x;
}

void BaseListDiscovery::Center() {
  // An unfinished slide would go on writing x, and one begun by MoveOut would switch the list off
  // at its end although MoveIn has just brought it back.
  KillTweens(*listRect);
  RectOf(*listRect).position = {};
}

void BaseListDiscovery::OnBack() {
  // The layout is told instead of calling MoveOut here, so it decides what going back means.
  if (LayoutDiscovery* const layout = object().GetInParents<LayoutDiscovery>()) layout->OnKeyBack();
}

void BaseListDiscovery::MoveIn(bool skipAnim) {
  // Center already puts the list in its final place, so skipAnim has nothing more to do. Switching
  // the object on is left to the caller.
  Center();
  if (skipAnim) return;
  RectOf(*listRect).position.x = ScreenWidth();
  SlideTo(0, false);
}

void BaseListDiscovery::MoveOut() {
  Center();
  SlideTo(ScreenWidth(), true);
}

// The tween belongs to listRect, the same object on which Center kills tweens. Leaving speeds up
// and arriving slows down, and the object is switched off only once it has left.
void BaseListDiscovery::SlideTo(float x, bool leaves) {
  UiRect& rect = RectOf(*listRect);
  TweenValue(
      *listRect, [&rect] { return Vec4{rect.position.x}; },
      [&rect](Vec4 place) { rect.position.x = place.x; }, {x}, ANIM_TIME)
      .SetEase(leaves ? Ease::InQuad : Ease::OutQuad)
      .OnComplete([this, leaves] {
        if (leaves) object().SetActive(false);
      });
}
