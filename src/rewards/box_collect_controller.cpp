/*
 * Drops a chest into view, opens it at a tap and gives what was in it. OnAfterShow starts Drop; a
 * tap starts Open, which draws the contents once and shows them; claiming or playing then goes
 * through AddRewardForUser, where the profile changes. The flags mark how far this opening has
 * come, so that repeated taps do nothing and an interrupted step can start again. When an
 * experiment fixes the contents, an advert can double the diamonds before the chest opens.
 */
#include "rewards/box_collect_controller.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/time/tween.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/play_request.h"
#include "ui/text/fill_text.h"

DESCRIBE(BoxCollectController) {
  using Popup = BoxCollectController;
  base<SVView>();
  field("anim", &Popup::anim).Required();
  field("lbBoxCount", &Popup::lbBoxCount).Required();
  field("lbDiamond", &Popup::lbDiamond).Required();
  field("lbSongReward", &Popup::lbSongReward).Required();
  field("lbAuthor", &Popup::lbAuthor).Required();
  field("count", &Popup::count).Required();
  field("rewardtf", &Popup::rewardtf).Required();
  field("songObj", &Popup::songObj).Required();
  field("diamondObj", &Popup::diamondObj).Required();
  field("btnOk", &Popup::btnOk).Required();
  field("btnReward", &Popup::btnReward).Required();
  field("btnThank", &Popup::btnThank).Required();
  field("flight", &Popup::flight).Required();
  method("OnBoxTap", &Popup::OnBoxTap);
  method("OnClaimBoxTap", &Popup::OnClaimBoxTap);
  method("OnPlaySongEventTap", &Popup::OnPlaySongEventTap);
  method("BtnWatchVideoToX2", &Popup::BtnWatchVideoToX2);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

namespace {

// What is in it is set, and an advert doubles it.
constexpr ABName kFixedBox = ABName::AB_WATCH_RW_TO_X2_GIFT;
constexpr double kBeforeFall = 0.1, kOpens = 0.8, kLies = 0.6;  // seconds
constexpr int kRichness = 2;                                    // of the chest
constexpr float kFall = 0.7f, kFallHeight = 900, kRewardGrows = 0.5f;

// Option -1 leaves the contents to chance, and the advert isn't offered.
bool IsBoxFixed() {
  return AbtestController::Instance()->GetOptionAb(kFixedBox) != -1;
}

// Only the diamonds are multiplied: 5 in the configuration become 10 after an advert, while the
// song stays one. An id of 0 or less means no song. The number of boxes plays no part here.
BoxReward FixedBox(int times) {
  const Json config = Json::Parse(AbtestController::Instance()->GetDataOptionAb(kFixedBox)).value;
  BoxReward box{.diamondReward = int(config["diamondReward"].AsInt()) * times};
  const auto song = config["idSongReward"].AsInt();
  if (song > 0) box.songReward = AskedByProfile().findSong(std::to_string(song));
  return box;
}

}  // namespace

// Longer song lists make a song likelier. With 10 songs a box draws from 0 to 99: below 30 brings
// nothing, 30 to 89 a diamond, 90 and up a diamond and a song. Three boxes drawing 12, 45 and 95
// give two diamonds and one song.
BoxReward OpenBoxes(int count, const std::vector<SongRow>& songs) {
  constexpr int kNothing = 30, kDiamond = 90;
  BoxReward box;
  for (int i = 0; i < count; ++i) {
    const int drawn = Dice().Range(0, int(songs.size()) + kDiamond);
    if (drawn >= kNothing) ++box.diamondReward;
    // One song at most; a later draw this high brings just its diamond. With an empty list the
    // draw stays below kDiamond, so the list isn't indexed.
    if (drawn >= kDiamond && !box.songReward)
      box.songReward = songs[size_t(Dice().Range(0, int(songs.size())))];
  }
  return box;
}

// ---- The box comes

void BoxCollectController::OnSet(const Any& data) {
  popupData = data.Or(BoxCollectData());
  box = {};
  giftBonusTimes = 1;
  isFinishShow = isClick = isDrawn_ = isFinishOpen = rewarded = false;
  flight->StandAsBelow();
  lbBoxCount->SetText(std::to_string(popupData.boxes));
  anim->Close(kRichness);
  anim->object().SetActive(false);
  count->SetActive(false);
  rewardtf->SetLocalScale({});
  btnOk->SetActive(false);
  ShowChoice(false);
}

void BoxCollectController::OnAfterShow() {
  SVView::OnAfterShow();
  // A fall that was interrupted starts again from the top. rewarded is asked as well because
  // claiming sets isFinishOpen back to false, and the chest would otherwise open once more.
  if (!isFinishShow) {
    StartRoutine(Drop());
  } else if (isClick && !isFinishOpen && !rewarded) {
    StartRoutine(Open());  // another popup lay over it meanwhile
  }
}

Routine BoxCollectController::Drop() {
  co_await Seconds(kBeforeFall);
  SceneObject& chest = anim->object();
  // Remembered from the first fall only. If another popup interrupts a fall, the chest hangs
  // somewhere above its place, and reading the height again would make that its new rest.
  if (!rest_) rest_ = chest.LocalPosition().y;
  const float rest = *rest_;
  chest.SetActive(true);
  chest.SetLocalPosition({chest.LocalPosition().x, rest + kFallHeight, 0});
  TweenLocalY(chest, rest, kFall).SetEase(Ease::OutBounce);
  co_await Seconds(kFall);
  count->SetActive(popupData.boxes > 1);
  // From here on a tap opens the chest.
  isFinishShow = true;
  ShowChoice(IsBoxFixed());
}

// ---- It opens

void BoxCollectController::OnBoxTap() {
  // The order matters: before the chest has landed the exchange isn't reached, so an early tap
  // doesn't use up isClick.
  if (!isFinishShow || std::exchange(isClick, true)) return;
  AudioEffectManager::Instance()->PlayOpenChestTap();
  ShowChoice(false);
  StartRoutine(Open());
}

void BoxCollectController::Draw() {
  // Open can run twice for one chest; a second draw would change the contents and log them again.
  if (std::exchange(isDrawn_, true)) return;
  if (IsBoxFixed()) {
    box = FixedBox(giftBonusTimes);
  } else {
    const auto songs = ConfigManager::Instance()->configSongData();
    // Without song data the list is empty, which leaves diamonds or nothing.
    box = OpenBoxes(popupData.boxes, songs ? songs->GetSongEventOpenFromBox() : std::vector<SongRow>());
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("EventBox_Claim", "param",
                                                                 box.songReward ? "withsong" : "nosong");
  }
}

Routine BoxCollectController::Open() {
  // Comes first, so giftBonusTimes has to be set before Open starts.
  Draw();
  count->SetActive(false);
  const std::function<void()> silence;
  co_await anim->Open(kRichness, silence);
  co_await Seconds(kOpens);
  ShowReward();
  TweenScale(*rewardtf, 1, kRewardGrows).SetEase(Ease::OutBack);
  // Slightly longer than the reward takes to grow, 0.6 against 0.5 seconds, so the button appears
  // when it has its full size.
  co_await Seconds(kLies);
  AudioEffectManager::Instance()->PlayOpenBoxEffect();
  btnOk->SetActive(true);
  // Both ways of taking the reward wait for this.
  isFinishOpen = true;
}

void BoxCollectController::ShowReward() {
  // A box with nothing in it still shows "+0", so the reward is not left blank.
  diamondObj->SetActive(box.diamondReward > 0 || !box.songReward);
  lbDiamond->SetText("+" + std::to_string(box.diamondReward));
  songObj->SetActive(box.songReward != nullptr);
  if (!box.songReward) return;
  lbSongReward->SetPlainText(box.songReward->songName);
  lbAuthor->SetPlainText(ArtistLine(box.songReward->singerName));
}

// ---- It is taken

void BoxCollectController::AddRewardForUser() {
  // Guards the profile against a second gift, whichever button asks for it.
  if (std::exchange(rewarded, true)) return;
  PlayerDataModel& profile = Profile();
  // Held at 0 if the profile has fewer boxes than the popup was opened with. The boxes go and the
  // gift comes before the same save, so one isn't stored without the other.
  profile.boxes = std::max(profile.boxes - popupData.boxes, 0);
  SongGift gift{.diamonds = box.diamondReward};
  if (box.songReward) gift.songs.push_back(box.songReward);
  gift.Give(UNLOCK_METHOD::NORMAL);
  PlayerDataService::Instance()->ForceSave(true);
  flight->Fly(*diamondObj, 0, box.diamondReward);
}

void BoxCollectController::OnClaimBoxTap() {
  // Clearing the flag makes a second claim do nothing, and a tap on play too, while the diamonds
  // are flying.
  if (!std::exchange(isFinishOpen, false)) return;
  AddRewardForUser();
  btnOk->SetActive(false);
  // Leaves the diamonds time to arrive. The popup may be gone by then, hence the check of self.
  // The callback is taken out before closing and called after it, so it doesn't depend on what
  // closing does to the popup's data.
  CallLater(flight->time, [self = Ref(this)] {
    if (!self) return;
    const auto callback = std::exchange(self->popupData.OnClose, {});
    self->OnClose();
    if (callback) callback();
  });
}

void BoxCollectController::OnPlaySongEventTap() {
  if (!isFinishOpen || !box.songReward) return;
  // Shares its flag with OnClaimBoxTap, so only one of the two goes through. This method doesn't
  // call popupData.OnClose itself.
  isFinishOpen = false;
  AddRewardForUser();
  OnClose();
  StartPlay({.song = box.songReward, .themes = box.songReward->ActionPhase, .from = "gift_box"});
}

void BoxCollectController::OnKeyBack() {
  // The back key stands for the next tap and so can't skip the reward. While the chest is still
  // opening, OnClaimBoxTap ignores it.
  isClick ? OnClaimBoxTap() : OnBoxTap();
}

// ---- Twice as much for an advert

void BoxCollectController::ShowChoice(bool isShown) {
  // isClick keeps the buttons away if the advert's answer comes after the chest was tapped.
  btnReward->SetActive(isShown && !isClick);
  btnThank->SetActive(isShown && !isClick);
}

void BoxCollectController::BtnWatchVideoToX2() {
  // Hidden while the advert is asked for, so it can't be asked for twice; OnVideo brings the
  // choice back if no reward comes.
  ShowChoice(false);
  AdHelper::Instance()->Ask({.type = TypeReward::X2GiftBox,
                             .placementId = "giftbox",
                             .answer = {this, &BoxCollectController::OnVideo}});
}

void BoxCollectController::OnVideo(RewardVideoResult result) {
  // The start of the video decides nothing yet; the result that follows does.
  if (result == RewardVideoResult::BEGIN_SHOW) return;
  if (result != RewardVideoResult::FINISH_REWARD_ADS) return ShowChoice(true);
  // Set before the tap, because the opening that it starts multiplies by this number.
  giftBonusTimes = 2;
  OnBoxTap();
}

// ---- Samples

void BoxCollectController::ShowSample() {
  OnSet(BoxCollectData{.boxes = 3});
  // OnSet hides chest and count until Drop shows them, and no fall is played here.
  anim->object().SetActive(true);
  count->SetActive(true);
}
void BoxCollectController::ShowSampleEmpty() {
  ShowSampleReward({});
}
void BoxCollectController::ShowSampleLong() {
  const auto song = std::make_shared<ConfigSongDataItem>();
  song->songName = "Twelve variations on Ah! vous dirai-je, maman";
  song->singerName = "Wolfgang Amadeus Mozart, arranged by his sister";
  ShowSampleReward({.diamondReward = 3, .songReward = song});
}

void BoxCollectController::ShowSampleReward(BoxReward reward) {
  // The reward is taken as given, without Draw, and the profile isn't touched. The scale is set
  // directly because the growing in Open is left out.
  box = std::move(reward);
  count->SetActive(false);
  StartRoutine(anim->Open(kRichness, {}));
  ShowReward();
  rewardtf->SetLocalScale(1);
  btnOk->SetActive(true);
}
