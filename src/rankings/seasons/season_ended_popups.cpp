// A season is over: the player's place, the gift, and what is in it. All of it is the player's by now.

#include "analytics/analytics_helper.h"
#include "audio/audio_effect_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/layout.h"
#include "navigation/view_stack/sv_root.h"
#include "rankings/pictures/picture_addresses.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/frame_box.h"
#include "rankings/seasons/ranking_requests.h"
#include "rewards/gift_chest.h"
#include "ui/text/fill_text.h"
#include "ui/visual_state/visual_state.h"

using BattleMode::ResultDataUserSeason;
using Orvane::Utils::AnalyticsHelper;

namespace {

constexpr const char* kRewardPopup = "BattleRankingRewardPopup";

// Which of the gifts a place brings, the richest first. The bands that end before the place count from the
// last gift.
int GiftOf(int place, int gifts) {
  // Places up to 10 get gift 0. For others the last band that ends before the place decides. With
  // bands ending at 10, 50, 100 and 500 and 4 gifts, place 60 stops at 50, which has two bands
  // after it: 4 - 2 = gift 2. Place 600 would give 4 and is held to 3. At least one gift is
  // needed, as the clamp's upper bound is gifts - 1.
  constexpr int kTop = 10;
  const auto& bands = APIRankingController::Instance()->seasonRewards;
  for (size_t i = bands.size(); place > kTop && i-- > 0;) {
    if (bands[i].rank < place) return std::clamp(gifts - int(bands.size() - 1 - i), 0, gifts - 1);
  }
  return 0;
}

// All that a band can bring.
ResultDataUserSeason SampleOfReward() {
  ResultDataUserSeason result;
  result.final_rank = 7;
  result.season = 6;
  result.data = {.rank = 10,
                 .rank_frame = "Frame_4,Medal_Gold",
                 .avatar = {"Epic_Owl", "Rare_Fox", "Common_Note"},
                 .diamond = 250};
  return result;
}

}  // namespace

// ---- The end

class BattleRankingSeasonEndedPopup : public SVView {
 public:
  Ref<TextOrv> contentRewardTxt, rankTxt, numRankTxt;
  Ref<Image> giftImg;
  std::vector<Ref<Sprite>> listGift;  // one for each band, the first places' first

  void OnSet(const Any& data) override;
  // The back key opens the gift as the button does, so the player can't pass by the reward.
  void OnKeyBack() override { BtnOpen_Click(); }
  void BtnOpen_Click();
  int GetStateGift(int finalRank) const { return GiftOf(finalRank, int(listGift.size())); }
  void ShowSample() { OnSet(SampleOfReward()); }
  void ShowSampleLong();

 private:
  void InitUI();
  ResultDataUserSeason resultDataUserSeason;
};

DESCRIBE(BattleRankingSeasonEndedPopup) {
  using Popup = BattleRankingSeasonEndedPopup;
  base<SVView>();
  field("contentRewardTxt", &Popup::contentRewardTxt).Required();
  field("rankTxt", &Popup::rankTxt).Required();
  field("numRankTxt", &Popup::numRankTxt).Required();
  field("giftImg", &Popup::giftImg).Required();
  field("listGift", &Popup::listGift).Required();
  method("BtnOpen_Click", &Popup::BtnOpen_Click);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

void BattleRankingSeasonEndedPopup::OnSet(const Any& data) {
  const auto* const reply = data.As<ResultDataUserSeason>();
  // The band's data is optional, and what follows reads it without asking again; a reply without
  // it leaves the popup as it was.
  if (!reply || !reply->data) return;
  resultDataUserSeason = *reply;
  InitUI();
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      "battleranking_season_ended_popup_show",
      {{"season_no", reply->season}, {"user_rank", reply->data->rank}});
}

void BattleRankingSeasonEndedPopup::InitUI() {
  const int rank = resultDataUserSeason.final_rank;
  // GiftOf stays within the list, so the index holds as long as at least one picture is set.
  giftImg->sprite = listGift[size_t(GetStateGift(rank))];
  contentRewardTxt->SetText(FillText("909", {std::to_string(resultDataUserSeason.season)}));
  rankTxt->SetText(Localization::Get("910"));
  numRankTxt->SetText(std::to_string(rank));
}

void BattleRankingSeasonEndedPopup::BtnOpen_Click() {
  OnClose();
  // The whole reply goes on to the next popup, which needs the place for the gift and the band for
  // its contents.
  SV_Root::Instance()->LoadPopup(kRewardPopup, resultDataUserSeason);
  AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_season_ended_reward_open");
}

void BattleRankingSeasonEndedPopup::ShowSampleLong() {
  ResultDataUserSeason late = SampleOfReward();
  late.final_rank = 12345;
  late.season = 128;
  OnSet(late);
}

// ---- What is in the gift

class BattleRankingRewardItem : public Component {
 public:
  // The names matter beyond the code: InitUI passes them on as names of visual states.
  enum class TYPE_REWARD : int32_t { coin = 0, diamond = 1, rank_frame = 3, avatar = 4 };

  Ref<LoadWebImage> icon;
  Ref<TextOrv> titleRewardTxt, rewardTxt;
  Ref<FrameBox> frameBox;
  Ref<VisualState> state;

  void InitUI(const ResultDataUserSeason& reply, TYPE_REWARD type, const std::string& id = "");
  // Which of the two pictures is in use depends on the kind of reward, so both are asked.
  bool IsLoading() const { return icon->IsLoading() || frameBox->IsLoading(); }
};

DESCRIBE(BattleRankingRewardItem) {
  using Item = BattleRankingRewardItem;
  field("icon", &Item::icon).Required();
  field("titleRewardTxt", &Item::titleRewardTxt).Required();
  field("rewardTxt", &Item::rewardTxt).Required();
  field("frameBox", &Item::frameBox).Required();
  field("state", &Item::state).Required();
}
DESCRIBE_ENUM(BattleRankingRewardItem::TYPE_REWARD) {
  using enum BattleRankingRewardItem::TYPE_REWARD;
  value("coin", coin);
  value("diamond", diamond);
  value("rank_frame", rank_frame);
  value("avatar", avatar);
}

// The reply must hold its data, which is read here without a test; the id is used for avatars
// only.
void BattleRankingRewardItem::InitUI(const ResultDataUserSeason& reply, TYPE_REWARD type,
                                     const std::string& id) {
  // A renamed or new value needs a state of the same name in the prefab.
  state->SetState(EnumName(type));
  state->RefreshState();
  const std::string rank = std::to_string(reply.final_rank);
  switch (type) {
    case TYPE_REWARD::coin:
      rewardTxt->SetText("x" + std::to_string(reply.data->coin));
      return titleRewardTxt->SetText(Localization::Get("946"));
    case TYPE_REWARD::diamond:
      rewardTxt->SetText("x" + std::to_string(reply.data->diamond));
      return titleRewardTxt->SetText(Localization::Get("943"));
    case TYPE_REWARD::rank_frame:
      frameBox->UpdateUI(reply.data->rank_frame, reply.final_rank);
      rewardTxt->SetText(Localization::Get("881") + " " + rank);
      return titleRewardTxt->SetText(Localization::Get("944"));
    case TYPE_REWARD::avatar:
      icon->SetAddress(APIRankingController::GetUrlAvatar(id));
      rewardTxt->SetText(RarityName(APIRankingController::GetStorageAvatar(id)));
      return titleRewardTxt->SetText(Localization::Get("945"));
  }
}

class BattleRankingRewardPopup : public SVView {
 public:
  Ref<SceneObject> parent, prefab;
  Ref<GiftChest> chest;
  // Also tells how far things are: hidden means the gift has not finished opening, which
  // OnAfterShow relies on.
  Ref<SceneObject> closeButton;

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void BtnClose_Click();
  void OnKeyBack() override { BtnClose_Click(); }

  void ShowSample();
  void ShowSampleLong();

 private:
  void AddItem(BattleRankingRewardItem::TYPE_REWARD type, const std::string& id = "");
  // Counted by the chest's own closed pictures; the gift matches that of the popup before only if
  // both have equally many.
  int Gift() const { return GiftOf(resultDataUserSeason.final_rank, int(chest->closed.size())); }
  Routine Open();

  ResultDataUserSeason resultDataUserSeason;
  std::vector<Ref<BattleRankingRewardItem>> listItem;
};

DESCRIBE(BattleRankingRewardPopup) {
  using Popup = BattleRankingRewardPopup;
  base<SVView>();
  field("parent", &Popup::parent).Required();
  field("prefab", &Popup::prefab).Required();
  field("chest", &Popup::chest).Required();
  field("closeButton", &Popup::closeButton).Required();
  method("BtnClose_Click", &Popup::BtnClose_Click);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

void BattleRankingRewardPopup::OnSet(const Any& data) {
  const auto* const reply = data.As<ResultDataUserSeason>();
  if (!reply || !reply->data) return;
  // Copied before the items are made, since AddItem reads the member and not the reply.
  resultDataUserSeason = *reply;
  for (const Ref<BattleRankingRewardItem>& old : listItem) {
    if (old) Destroy(old->object());
  }
  listItem.clear();
  const BattleMode::SeasonReward& reward = *reply->data;
  using enum BattleRankingRewardItem::TYPE_REWARD;
  // The order here is the order on screen and of the entrance. Amounts of zero and empty texts get
  // no item.
  if (reward.coin > 0) AddItem(coin);
  if (reward.diamond > 0) AddItem(diamond);
  if (!reward.rank_frame.empty()) AddItem(rank_frame);
  for (const std::string& id : reward.avatar) {
    if (!id.empty()) AddItem(avatar, id);
  }
  const size_t count = listItem.size();
  constexpr size_t kMostAtFullSize = 6;
  constexpr float kSmall = 0.76f;
  // Four items stand two by two, others up to six in rows of three, and more in rows of four at
  // 0.76 of the size. A diamond, a frame and three avatars make 5, hence three columns; coins and
  // a fourth avatar make 7, hence four, smaller.
  parent->Get<GridLayout>()->columns = count == 4 ? 2 : count <= kMostAtFullSize ? 3 : 4;
  parent->SetLocalScale(count <= kMostAtFullSize ? 1 : kSmall);
  chest->Close(Gift());
  // The contents stay hidden until the chest is open; Open shows them.
  parent->SetActive(false);
  closeButton->SetActive(false);
  // Otherwise OnAfterShow starts the opening once the view has appeared.
  if (ViewState == quillet::sv2::SVState::Ready) StartRoutine(Open());  // it is shown already
}

void BattleRankingRewardPopup::AddItem(BattleRankingRewardItem::TYPE_REWARD type, const std::string& id) {
  SceneObject& made = Instantiate(*prefab, parent.Get());
  made.SetActive(true);
  listItem.push_back(made.Get<BattleRankingRewardItem>());
  listItem.back()->InitUI(resultDataUserSeason, type, id);
}

void BattleRankingRewardPopup::OnAfterShow() {
  SVView::OnAfterShow();
  // After the gift has opened the button is active, so being shown again doesn't open it a second
  // time.
  if (!closeButton->IsActive()) StartRoutine(Open());
}

// Pictures that fail or take long don't keep the gift shut.
Routine BattleRankingRewardPopup::Open() {
  constexpr double kLongestWait = 5;
  constexpr float kRises = 0.35f, kBetween = 0.15f, kFrom = -120;
  const double latest = Time().GameTime() + kLongestWait;
  // Asked until it is true: either no item is loading any more, or five seconds have passed. An
  // item that is gone counts as loaded.
  const auto areThere = [this, latest] {
    return HasCome(latest, Time().GameTime()) ||
           std::ranges::none_of(listItem, [](const auto& item) { return item && item->IsLoading(); });
  };
  co_await Until(areThere);
  const std::function<void()> ring = [] { AudioEffectManager::Instance()->PlayOpenBoxEffect(); };
  co_await chest->Open(Gift(), ring);
  parent->SetActive(true);
  // The grid has to place the items before their contents start to move.
  ForceLayout(*parent);
  float delay = 0;
  for (const Ref<BattleRankingRewardItem>& item : listItem) {
    if (!item) continue;
    // The content is moved within the item, because the item's own place is set by the grid.
    SceneObject& content = *item->object().Find("Content");
    content.SetLocalScale({});
    content.SetLocalPosition({0, kFrom});
    // Each item starts 0.15 seconds after the one before it: of five, the last starts at 0.6 and
    // is there at 0.95.
    TweenScale(content, 1, kRises).SetDelay(delay).SetEase(Ease::OutBack);
    TweenLocalY(content, 0, kRises).SetDelay(delay);
    delay += kBetween;
  }
  // The delay has already been raised past the last item, so for five this waits 0.75 + 0.35 = 1.1
  // seconds, a little longer than the entrance takes.
  co_await Seconds(delay + kRises);
  closeButton->SetActive(true);
  // Comes after all the waiting, so a telling that is broken off earlier is not reported as ended.
  APIRankingController::Instance()->EndTelling(resultDataUserSeason.season);
}

void BattleRankingRewardPopup::BtnClose_Click() {
  OnClose();
  AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_season_ended_reward_claim");
}

void BattleRankingRewardPopup::ShowSample() {
  OnSet(SampleOfReward());
  StartRoutine(Open());
}
void BattleRankingRewardPopup::ShowSampleLong() {
  // Seven items, to see the smaller layout with four columns and a long amount of coins.
  ResultDataUserSeason rich = SampleOfReward();
  rich.data->coin = 1200000;
  rich.data->avatar = {"Legendary_Moon", "Epic_Owl", "Rare_Fox", "Common_Note"};
  OnSet(rich);
  StartRoutine(Open());
}
