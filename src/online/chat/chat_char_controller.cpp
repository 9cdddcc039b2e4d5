/*
 * Opens, closes and fills the chat box of a room, and sends what the player types. CheckShowChat
 * lets the player through to OnShowChat once the terms are accepted, OnShowChat turns away who is
 * still banned, and MoveBox does the sliding. SubmitChat checks the pace, censors the text and
 * hands it to Chat; it adds no line to the history itself, which grows through AddChatItemToBox.
 * The ban is kept in the battle session, so the time that BanLeft takes off there holds beyond
 * this box.
 */
#include "online/chat/chat_char_controller.h"

#include "base/util/bad_word_filter_service.h"
#include "config/text/localization.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "engine/ui/layout.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "online/chat/accept_terms_chat_pop_up.h"
#include "online/net/battle_session.h"

using Mutiplayer::ServerPlayerView;

DESCRIBE(ChatCharController) {
  using Chat = ChatCharController;
  field("parent", &Chat::parent).Required();
  field("line", &Chat::line).Required();
  field("inputText", &Chat::inputText).Required();
  field("blogForChatShow", &Chat::blogForChatShow).Required();
  field("scroll", &Chat::scroll).Required();
  event("boxMoved", &Chat::boxMoved);
  method("CheckShowChat", &Chat::CheckShowChat);
  method("SubmitChat", &Chat::SubmitChat);
  method("ShowSample", &Chat::ShowSample);
  method("ShowSampleLong", &Chat::ShowSampleLong);
}

namespace {

constexpr const char* kAcceptedTerms = "Accept_Terms_Chat";
constexpr double kBetweenLines = 1;  // seconds
constexpr float kBoxMoves = 0.25f;

// The seconds that the player still can't chat. Only whole ones are taken off: the rest counts the next time.
int BanLeft() {
  Mutiplayer::BattleSession& session = Mutiplayer::battleSession();
  if (!session.CurrentBattleUser) return 0;
  int& banTime = session.CurrentBattleUser->banTime;
  // With a ban of 90 and 12.7 seconds gone, 12 are taken off and 78 remain. The start moves on by
  // the same 12, so no second is counted twice and the 0.7 is still there at the next call.
  const double passed = std::floor(Time().RealTime() - session.timeSinceLoginBM);
  if (banTime > 0 && passed > 0) {
    banTime = int(std::max(0.0, banTime - passed));
    session.timeSinceLoginBM += passed;
  }
  return banTime;
}

}  // namespace

void ChatCharController::OnEnabled() {
  ClientHandler::OnEnabled();
  // The history starts empty each time the chat is enabled.
  for (const Ref<SceneObject>& old : cacheChatBox) {
    if (old) Destroy(*old);
  }
  cacheChatBox.clear();
}

void ChatCharController::OnDisabled() {
  ClientHandler::OnDisabled();
  HideChatHistory();
}

void ChatCharController::CheckShowChat() {
  if (preferences().GetInt(kAcceptedTerms) == 1) return OnShowChat();
  // The chat may be gone by the time the player agrees, hence the check of self. The agreement is
  // stored either way.
  const auto accepted = [self = Ref(this)] {
    preferences().SetInt(kAcceptedTerms, 1);
    preferences().SaveNow();
    if (self) self->OnShowChat();
  };
  SV_Root::Instance()->LoadPopup(
      "AcceptTermsChatPopUp",
      AcceptTermsChatPopupData{
          .title = Localization::Get("1076"), .content = Localization::Get("1077"), .OnConfirm = accepted});
}

void ChatCharController::OnShowChat() {
  // A ban only stops the box from opening; one that is open can still be closed.
  if (const int left = BanLeft(); left > 0 && !onShowChatBox_)
    return SV_Root::Instance()->LoadPopup("WarningChatFeaturePopup", left);
  // With no earlier try on record, the first line after this isn't held back by the pace check.
  timeChat = 0;
  MoveBox(!onShowChatBox_);
}

void ChatCharController::HideChatHistory() {
  if (onShowChatBox_) MoveBox(false);
}

// It comes from below the screen.
void ChatCharController::MoveBox(bool isShown) {
  onShowChatBox_ = isShown;
  boxMoved(isShown);
  SceneObject& box = *blogForChatShow;
  UiRect& place = RectOf(box);
  // A slide that is still under way is dropped, or it would go on pulling the box to its former
  // goal.
  KillTweens(box);
  if (!isShown) inputText->Leave();
  // There is no slide in this case: the box is hidden at once, even when it was asked to show.
  if (!IsActing()) {
    box.SetActive(false);
    return;
  }
  // A hidden box starts one full height below its place. One that is caught halfway goes on from
  // where it is, without a jump.
  if (!box.IsActive()) place.position.y = -place.Height();
  box.SetActive(true);
  const float to = isShown ? 0 : -place.Height();
  TweenValue(
      box, [&place] { return Vec4{place.position.y}; }, [&place](Vec4 now) { place.position.y = now.x; },
      {to}, kBoxMoves)
      .OnComplete([&box, isShown] { box.SetActive(isShown); });
  if (isShown) ResetScroll();
}

void ChatCharController::SubmitChat() {
  // The time is stored before the check, so a try that comes too early starts the wait anew. After
  // a line at 10.0, a try at 10.8 is refused, and so is one at 11.5, because it is measured from
  // 10.8. A try with an empty field counts too.
  const double before = std::exchange(timeChat, Time().RealTime());
  if (before > 0 && timeChat < before + kBetweenLines) {
    return Cantrels::SceneManager::Instance()->OpenPopup(
        Scenes::MessagePopup, MessagePopup::MessagePopupData{.type = MessagePopup::MessagePopupType::Ok,
                                                             .title = Localization::Get("1080"),
                                                             .content = Localization::Get("1081")});
  }
  if (inputText->Text().empty()) return;
  const std::string text =
      BadWordFilterService::CensorBadWords(inputText->Text(), BadWordFilterService::GetBadWords());
  inputText->SetText("");
  inputText->Focus();  // for the next line
  Chat(text);
}

void ChatCharController::AddChatItemToBox(const std::string& mySid, const ServerPlayerView& who,
                                          const std::string& text) {
  // With 100 lines there, the oldest goes before the new one comes.
  if (cacheChatBox.size() >= limmitHistoryChat) {
    Destroy(*cacheChatBox.front());
    cacheChatBox.pop_front();
  }
  // This has to be read before the line is added, since the new line makes the range longer. A
  // distance of up to 1 still counts as the end.
  const bool isAtEnd = scroll->Offset().y >= scroll->Range().y - 1;
  SceneObject& item = Instantiate(*line, parent.Get());
  item.SetActive(true);
  item.Get<ChatContentItem>()->Show(who, text, who.sid == mySid);
  cacheChatBox.emplace_back(item);
  // The player's own line always brings the view to the end. A line of somebody else does so only
  // if the view was there already, so that reading further up isn't disturbed.
  if (isAtEnd || who.sid == mySid) ResetScroll();
}

void ChatCharController::ResetScroll() {
  // The layout is brought up to date first, so that the position is set on contents that include
  // the newest line.
  ForceLayout(*parent);
  scroll->Stop();
  scroll->SetPosition({0, 0});
}

void ChatCharController::ShowSample() {
  ServerPlayerView me, other;
  me.sid = "me", other.sid = "other", other.user_name = "Clara";
  AddChatItemToBox("me", other, "Hello!");
  AddChatItemToBox("me", me, "Hi Clara. Für Elise?");
  AddChatItemToBox("me", other, "Yes please, but slowly");
  onShowChatBox_ = true;
  blogForChatShow->SetActive(true);
  RectOf(*blogForChatShow).position.y = 0;
}
void ChatCharController::ShowSampleLong() {
  ServerPlayerView me, other;
  me.sid = "me", other.sid = "other", other.user_name = "Johannes Chrysostomus Wolfgangus Theoph";
  const std::string text =
      "<b>{0}</b> I know that one: my sister played it every evening, for years, and the neighbours sang "
      "along";
  for (int i = 0; i < 8; ++i) AddChatItemToBox("me", i % 3 ? other : me, i % 2 ? text : "ねえ、もう一回");
}
