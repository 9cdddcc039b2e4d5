/*
 * Turns a result or a board into a request for a picture and brings the answer to the screen.
 * ShareBoard has FillWindow cut the board down to a few rows and passes them to ShareScreenshot,
 * which posts them as JSON and ends in either the picture or a message. CopyLink comes after that,
 * when the player takes the link. The request is remembered between calls, so a second one does
 * not start while the first still runs.
 */
#include "rankings/share/social_post.h"

#include "analytics/analytics_helper.h"
#include "base/bus/message_bus.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/text.h"
#include "engine/input/clipboard.h"
#include "engine/net/http.h"
#include "navigation/messages/message_data.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/who_plays.h"
#include "ui/toast_message.h"

using Orvane::Utils::AnalyticsHelper;

// ShareScreenshot sends these names as text through EnumName, so a changed name also changes the
// request.
DESCRIBE_ENUM(TYPESCENESHARE) {
  using enum TYPESCENESHARE;
  value("normalResultScore", normalResultScore);
  value("friendLeaderboard", friendLeaderboard);
  value("globalLeaderboard", globalLeaderboard);
  value("friendSongLeaderboard", friendSongLeaderboard);
  value("globalSongLeaderboard", globalSongLeaderboard);
  value("multiplayerResult", multiplayerResult);
  value("rankUp", rankUp);
  value("challengeResult", challengeResult);
}
DESCRIBE(RawDataUserShare) {
  field("rank", &RawDataUserShare::rank);
  field("fbId", &RawDataUserShare::fbId);
  field("name", &RawDataUserShare::name);
  field("totalCrown", &RawDataUserShare::totalCrown);
  field("level", &RawDataUserShare::level);
  field("score", &RawDataUserShare::score);
  field("me", &RawDataUserShare::me);
}
DESCRIBE(ShareDataRepones) {
  field("appId", &ShareDataRepones::appId);
  field("typeScene", &ShareDataRepones::typeScene);
  field("fbToken", &ShareDataRepones::fbToken);
  field("songName", &ShareDataRepones::songName);
  field("totalFriends", &ShareDataRepones::totalFriends);
  field("myRank", &ShareDataRepones::myRank);
  field("indexMe", &ShareDataRepones::indexMe);
  field("rawDataUser", &ShareDataRepones::rawDataUser);
}

namespace {

// Bounds both the request and the loading cover, so that the cover does not outlast the wait.
constexpr float kSharePatience = 40;  // seconds
constexpr size_t kSharedRows = 3;

// As events name the places from which something is shared.
std::string ShareEvent(TYPESCENESHARE scene, const char* what) {
  // Looked up by the enum's number, so the order must follow TYPESCENESHARE, and a new scene needs
  // its name here too. multiplayerResult is 5 and gives "Online_share_Click".
  constexpr const char* kNames[] = {"Result",
                                    "FriendLeaderboard",
                                    "GlobalLeaderboard",
                                    "FriendsongLeaderboard",
                                    "GlobalsongLeaderboard",
                                    "Online",
                                    "RankUp",
                                    "Challenge"};
  return std::string(kNames[size_t(scene)]) + "_share_" + what;
}

std::string ShareUrl() {
  return ConfigManager::Instance()->configsFrb->newShareUrl;
}

bool IsWebAddress(const std::string& address) {
  return address.starts_with("http://") || address.starts_with("https://");
}

// The slot for the request, reached through PerRun because ShareScreenshot is static and has no
// object to keep it in.
struct RunningShare {
  std::shared_ptr<HttpRequest> request;
};

void ShowShared(const IResultShareRequest& result) {
  if (ConfigManager::Instance()->IsOpenUserProfile)
    return MessageBus::Announce(Message(MessageBusType::CallUserProfileShareFacebook, result));
  SV_Root::Instance()->LoadPopup("SharePicturePopup", result);
}

}  // namespace

bool SocialPost::IsOpen() {
  return !ShareUrl().empty() && whoPlays().IsGrownUp();
}

// A name is never shown whole: "Robert" has six letters and becomes "Rober...", while "Clara" has
// five and becomes "C...". It is cut as UTF-32, so that no character is split between its bytes.
// An empty name gives just the dots.
std::string SocialPost::ParseNameUserToShare(const std::string& name) {
  constexpr size_t kShown = 5;
  const std::u32string letters = ToUtf32(name);
  return ToUtf8(letters.substr(0, letters.size() > kShown ? kShown : 1)) + "...";
}

void SocialPost::ShowpopUpResultShare(const std::string& text) {
  if (ConfigManager::Instance()->IsOpenUserProfile) {
    SV_Root::Instance()->LoadPopup(
        "MessagePopup",
        MessagePopup::MessagePopupData{
            .type = MessagePopup::MessagePopupType::Ok, .title = Localization::Get("325"), .content = text});
    return;
  }
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessageInviteFriends, MessageBoxDataModel(text, [] {
                                                  Cantrels::SceneManager::Instance()->CloseScene();
                                                }));
}

void SocialPost::ShareScreenshot(ShareDataRepones data, TYPESCENESHARE scene) {
  std::shared_ptr<HttpRequest>& running = PerRun<RunningShare>().request;
  // Returns without a message when sharing is closed or an earlier request is not done. On the
  // first call there is no request yet, hence the null check.
  if (!IsOpen() || (running && !running->IsDone())) return;
  if (NetworkReachability() == Reachability::None) return ShowpopUpResultShare(Localization::Get("405"));
  AnalyticsHelper::Instance().LogNormalAnalytic(ShareEvent(scene, "Click"));
  // Set from `scene` whatever the caller has filled in, so the two cannot disagree.
  data.typeScene = EnumName(scene);
  HttpCall call = PostJson(ShareUrl(), WriteJson(data).Dump());
  call.limits.whole = kSharePatience;
  Cantrels::SceneManager::Instance()->SetLoadingVisible("sharing", true, kSharePatience);
  running = SendHttp(std::move(call), [scene](HttpRequest& request) {
    Cantrels::SceneManager::Instance()->SetLoadingVisible("sharing", false);
    const Json answer = Json::Parse(request.body()).value;
    const IResultShareRequest result{answer["image"].AsText(), answer["link"].AsText(), scene};
    // An answer that arrived still has to hold two web addresses to count. If it does not, text
    // "404" is shown, and if the transfer itself failed, text "405". Both are keys of localized
    // texts here, not HTTP codes.
    if (request.error() == HttpError::None && IsWebAddress(result.image) && IsWebAddress(result.link))
      return ShowShared(result);
    LogError("Nothing came to be shared: " + request.errorText());
    ShowpopUpResultShare(Localization::Get(request.error() == HttpError::None ? "404" : "405"));
  });
}

void SocialPost::CopyLink(const IResultShareRequest& result) {
  SetClipboard(result.link);
  Orvane::Playlist::UI::ToastMessage::ShowText(Localization::Get("1227"), 1);
  AnalyticsHelper::Instance().LogNormalAnalytic(ShareEvent(result.scene, "Shared"));
  MessageBus::Announce(Message(MessageBusType::SharedForAnalytic));
}

// ---- Boards

void SocialPost::ShareBoard(ShareDataRepones data, TYPESCENESHARE scene,
                            const std::vector<RawDataUserShare>& board, ptrdiff_t player) {
  // Checked before the board is looked at, so that an offline player is told about the connection
  // and not about an empty board.
  if (NetworkReachability() == Reachability::None) return ShowpopUpResultShare(Localization::Get("405"));
  FillWindow(data, board, player);
  if (data.rawDataUser.empty()) return ShowpopUpResultShare(Localization::Get("404"));
  ShareScreenshot(std::move(data), scene);
}

// `player` is an index from 0, or -1. On a board of ten, player 4 gets rows 3 to 5 and indexMe 2,
// player 9 gets rows 7 to 9 and indexMe 3, and -1 gets the top three and indexMe 0.
void SocialPost::FillWindow(ShareDataRepones& data, const std::vector<RawDataUserShare>& board,
                            ptrdiff_t player) {
  // With no rows `data` stays as it was, and ShareBoard takes the empty window as its sign to
  // stop. The padding at the end also needs a last row to count on from.
  if (board.empty()) return;
  const ptrdiff_t last = std::ssize(board) - 1;
  // The player between their neighbours, or at an end of the three.
  const ptrdiff_t first = player < 1 ? 0 : std::max<ptrdiff_t>(player == last ? last - 2 : player - 1, 0);
  for (ptrdiff_t i = first; i <= std::min<ptrdiff_t>(first + 2, last); ++i) {
    RawDataUserShare& row = data.rawDataUser.emplace_back(board[size_t(i)]);
    // The rows are copies, so clearing ids and shortening names leaves the caller's board whole.
    row.me = i == player;
    if (row.me) continue;
    row.fbId.clear();
    row.name = ParseNameUserToShare(row.name);
  }
  // Counted before the rows are moved below, and not changed by it: it tells the order of the
  // places, not the position in the list.
  data.indexMe = player < 0 ? 0 : int(player - first) + 1;
  // Of three the player comes first, then who is next to them.
  std::vector<RawDataUserShare>& rows = data.rawDataUser;
  // Places 4, 5, 6 with the player on 5 become 5, 6, 4. At the end of a board, 8, 9, 10 with the
  // player on 10 become 10, 9, 8. Shorter windows keep their order and are only filled up.
  if (rows.size() == kSharedRows && data.indexMe == 2)
    std::rotate(rows.begin(), rows.begin() + 1, rows.end());
  if (rows.size() == kSharedRows && data.indexMe == 3) std::reverse(rows.begin(), rows.end());
  while (rows.size() < kSharedRows) rows.push_back({.rank = rows.back().rank + 1, .name = "..."});
}
