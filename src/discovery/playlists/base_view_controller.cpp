/*
 * Gives the playlist views what they share: the parts of the frame, closing when their playlist
 * has gone, questions, and tips that come once. Initialize stores the options and then calls the
 * view's OnInitialized, which decides whether there is anything to show. Closing goes through the
 * stack, and OnClosed follows when the object is destroyed. Answers and taps can come late, so Ask
 * and CloseTip look at isClosed before they call back.
 */
#include "discovery/playlists/base_view_controller.h"

#include "analytics/scene_popup_tracking.h"
#include "config/text/localization.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "playlists/model/playlist_manager.h"

DESCRIBE(Orvane::Playlist::UI::BaseViewController) {
  using View = Orvane::Playlist::UI::BaseViewController;
  method("ShowSample", &View::ShowSample);
  method("ShowSampleLong", &View::ShowSampleLong);
  method("ShowSampleEmpty", &View::ShowSampleEmpty);
}

namespace Orvane::Playlist::UI {
namespace {

constexpr float kArrow = 8;  // of a tip, from its edge

}  // namespace

bool BaseViewController::Initialize(ViewOptions given) {
  ScenePopupTracking::StoreCurrentPopup(object().name());
  // Has to come before OnInitialized, where the views read their options through Option().
  options = std::move(given);
  const SceneObject& top = *object().Find("Safe/TopBar");
  title = top.Find("Title")->Get<TextOrv>();
  quantity = top.Find("Count")->Get<TextOrv>();
  bottom = object().Find("Safe/Bottom");
  tip_ = object().Find("Tip");
  list = object().GetInChildren<RecyclingList>(true);
  imageSpin = object().Find("Safe/Loading");
  nothingFound = object().Find("Safe/Nothing");
  top.Find("Back")->Get<Button>()->clicked.Add(this, &BaseViewController::OnBack);
  PlaylistManager::Instance()->OnLoaded.Add(this, [this](const auto&) { CheckPlaylists(); });
  return OnInitialized();
}

void BaseViewController::CheckPlaylists() {
  // A view that still has its playlist stays. Otherwise the views above it go first, as Pop takes
  // the top one, and Peek is asked so that no other view is popped in its place.
  if (isClosed || OnPlaylistsLoaded()) return;
  const auto stack = StackViewController::Instance();
  stack->PopUntil(*this);
  if (stack->Peek() == this) stack->Pop(true);
}

void BaseViewController::ShowCount(int count) {
  quantity->SetText(std::to_string(count) + "/" +
                    std::to_string(PlaylistManager::Instance()->limitSongsPerPlaylist));
}

void BaseViewController::Back() {
  const auto stack = StackViewController::Instance();
  if (stack->Peek() == this) stack->Pop(true);
}

void BaseViewController::OnDestroyed() {
  if (IsPlaying()) OnClosed();
}

void BaseViewController::Tell(const std::string& text, const std::string& title,
                              std::function<void()> onClosed) {
  ::Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                           .title = title,
                                                           .content = text,
                                                           .OnClose = std::move(onClosed)});
}

void BaseViewController::Ask(const std::string& text, const std::string& title,
                             std::function<void(bool isYes)> answer, bool isNoSafe) {
  // The box can outlive the view, so the answer is dropped once the view is gone or closing. self
  // is tested before its isClosed is read.
  const auto react = [self = Ref(this), answer = std::move(answer)](bool isYes) {
    if (self && !self->isClosed) answer(isYes);
  };
  ::Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessagePopup, MessagePopup::MessagePopupData{.title = title,
                                                           .content = text,
                                                           .OnYes = [react] { react(true); },
                                                           .OnNo = [react] { react(false); },
                                                           .isNoSafe = isNoSafe});
}

bool BaseViewController::ShowTip(const char* preference, const SceneObject& control, std::string_view key,
                                 std::function<void()> onClosed) {
  // On false onClosed is neither kept nor called, so the caller goes on by itself. The mark is
  // saved before the tip opens: it counts as seen even if the game ends meanwhile.
  if (preferences().Has(preference)) return false;
  preferences().SetInt(preference, 1);
  preferences().Save();
  tip_->SetActive(true);
  // On the side of the control where there is room.
  const auto corners = RectOf(control).WorldCorners();
  // With the view at y 0 and a control from -300 to -220, the tip stands on the edge at -220 with
  // pivot 0 and grows upwards. For a control from 220 to 300 it hangs down from 220 with pivot 1.
  const bool isAbove = corners[0].y < object().Position().y;
  const Vec3 edge = isAbove ? (corners[1] + corners[2]) * 0.5f : (corners[0] + corners[3]) * 0.5f;
  RectOf(*tip_).pivot.y = isAbove ? 0 : 1;
  tip_->SetPosition({object().Position().x, edge.y, tip_->Position().z});
  SceneObject& arrow = *tip_->Find("Arrow");
  UiRect& arrowRect = RectOf(arrow);
  arrowRect.anchorMin.y = arrowRect.anchorMax.y = isAbove ? 0 : 1;
  arrowRect.position.y = isAbove ? kArrow : -kArrow;
  arrow.SetPosition({edge.x, arrow.Position().y, arrow.Position().z});
  tip_->Find("Text")->Get<TextOrv>()->SetText(Localization::Get(key));
  onTipClosed_ = std::move(onClosed);
  inputEvents().fingerReleased.Add(this, &BaseViewController::CloseTip);
  return true;
}

// After the control under the finger has heard of it.
void BaseViewController::CloseTip(const Finger&) {
  inputEvents().fingerReleased.Remove(this, &BaseViewController::CloseTip);
  const auto close = [this] {
    tip_->SetActive(false);
    // Emptied before it is called, so that the callback may open another tip and leave a callback
    // of its own.
    if (onTipClosed_ && !isClosed) std::exchange(onTipClosed_, nullptr)();
  };
  CallLater(0, close, {.owner = this});
}

}  // namespace Orvane::Playlist::UI
