/*
 * Tells the player of new levels and hands over their gifts. CacheLevelUpData gathers levels in
 * one record per run, ShowNews opens the popup with it, OnSet prepares pictures and gifts, and
 * Play runs the animation and takes the record out of the queue. With gifts the popup stays until
 * Collect has gone through them one by one; without any, Play closes it after a while.
 */
#include "rewards/level/level_up_vfx_popup.h"

#include "audio/audio_effect_manager.h"
#include "catalogue/assets/resources_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "engine/time/tween.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "ui/text/fill_text.h"

DESCRIBE(Orvane::LevelUpVFXPopup) {
  using Popup = Orvane::LevelUpVFXPopup;
  base<SVView>();
  field("levelText", &Popup::levelText).Required();
  field("player", &Popup::player).Required();
  field("avatar", &Popup::avatar).Required();
  field("avatarFrame", &Popup::avatarFrame).Required();
  field("burst", &Popup::burst).Required();
  field("giftLevel", &Popup::giftLevel).Required();
  field("amounts", &Popup::amounts).Required();
  field("coins", &Popup::coins).Required();
  field("diamonds", &Popup::diamonds).Required();
  field("song", &Popup::song).Required();
  field("cover", &Popup::cover).Required();
  field("songName", &Popup::songName).Required();
  field("songWords", &Popup::songWords).Required();
  field("collect", &Popup::collect).Required();
  field("flight", &Popup::flight).Required();
  field("_popupDuration", &Popup::_popupDuration);
  field("_duration", &Popup::_duration);
  field("_autoCloseAfter", &Popup::_autoCloseAfter);
  field("_initalEffectSize", &Popup::_initalEffectSize);
  field("_initialAlphaValue", &Popup::_initialAlphaValue);
  method("Collect", &Popup::Collect);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleEmpty", &Popup::ShowSampleEmpty);
  method("ShowSampleLong", &Popup::ShowSampleLong);
}

namespace Orvane {
namespace {

constexpr float kSongIsRead = 2;  // seconds more than a level alone

// A child has no coins, and in one experiment each gift costs a video: they wait at home then.
std::vector<LevelGift> GiftsOf(const LevelUpVFXData& data) {
  std::vector<LevelGift> gifts;
  const bool costsVideo =
      AbtestController::Instance()->GetOptionAb(ABName::AB_TEST_GET_LEVELREAWRD_WITH_ADS_AUG2) >= 0;
  if (costsVideo || !whoPlays().IsGrownUp()) return gifts;
  // Going from level 3 to 5 looks at 4 and 5. A gift that is already claimed or still locked is
  // passed over.
  for (int level = data.OldLevel + 1; level <= data.NewLevel; ++level) {
    const std::optional<LevelGift> gift = GiftOfLevel(level);
    if (gift && PlayerDataService::Instance()->GetStateLevelReward(level) == RewardLevelState::Unlock)
      gifts.push_back(*gift);
  }
  return gifts;
}

SongRow SongOpenedBy(const LevelUpVFXData& data) {
  const auto songs = ConfigManager::Instance()->configSongData();
  // Searched from the newest level down, so the latest level that opens a song wins. Without a
  // song table the loop doesn't run and the answer is none.
  for (int level = data.NewLevel; songs && level > data.OldLevel; --level) {
    if (const auto opened = songs->GetSongsUnlockByLevel(level); !opened.empty()) return opened[0];
  }
  return nullptr;
}

// The next player hasn't reached it. Its gift waits at home.
[[maybe_unused]] const bool isForgotten = AddStartStep(StartStage::TypesDescribed, [] {
  // Setting isForgotten registers this step while the program starts; nothing reads its value.
  whoPlays().onAnother.Add([](AnotherPlays news) {
    if (news == AnotherPlays::Player) LevelUpVFXPopup::Forget();
  });
});

}  // namespace

void LevelUpVFXPopup::CacheLevelUpData(const LevelUpVFXData& data) {
  LevelUpVFXData& cached = Cached();
  // Levels 1 to 2 and then 2 to 3, both before the popup appears, become 1 to 3: only the first
  // call after the queue was empty sets the old level, while each call moves the new one.
  if (!std::exchange(cached.IsInQueue, true)) cached.OldLevel = data.OldLevel;
  cached.NewLevel = data.NewLevel;
}

void LevelUpVFXPopup::ShowNews() {
  if (IsInQueue() && Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->LevelUpUI.IsEnabled())
    SV_Root::Instance()->LoadPopup("LevelUpVFXPopup", Cached(), true);
}

void LevelUpVFXPopup::OnSet(const Any& data) {
  const LevelUpVFXData levels = data.Or(Cached());
  Dress(levels);
  gifts_ = GiftsOf(levels);
  areSeveral_ = gifts_.size() > 1;
  opened_ = SongOpenedBy(levels);
  isFlying_ = false;
  flight->StandAsBelow();
  ShowGift();
  // Hidden at zero size until Play lets it grow.
  player->SetLocalScale({});
}

void LevelUpVFXPopup::Dress(const LevelUpVFXData& data) {
  const ResourcesManager& pictures = *ResourcesManager::Instance();
  avatar->sprite = pictures.GetAvatar(Profile().AvatarId());
  avatarFrame->sprite = pictures.GetAvatarFrame(data.OldLevel);
  avatarFrame->colour.a = 1;
  levelText->SetText(FillText("LevelReached", "{0}", std::to_string(data.NewLevel)));
}

void LevelUpVFXPopup::ShowGift() {
  // An empty gift has zero amounts and no song, so the case without gifts runs through the same
  // steps and simply hides its parts.
  const LevelGift gift = gifts_.empty() ? LevelGift() : gifts_[0];
  const auto show = [](SceneObject& part, int amount) {
    part.SetActive(amount > 0);
    part.Find("Amount")->Get<TextOrv>()->SetText("+" + std::to_string(amount));
  };
  show(*coins, gift.coins);
  show(*diamonds, gift.diamonds);
  amounts->SetActive(gift.coins > 0 || gift.diamonds > 0);
  collect->parent()->SetActive(!gifts_.empty());
  giftLevel->object().SetActive(areSeveral_);
  if (areSeveral_) {
    giftLevel->SetText(FillText("GiftForLevel", {std::to_string(gift.level)}));
    // The song found in OnSet is from the whole range of levels. With several gifts, each may only
    // show what its own level opens, so the search is narrowed to that one.
    opened_ = SongOpenedBy({gift.level - 1, gift.level});
  }
  // A song that is given goes before one that merely opens.
  gift.song ? ShowSong(gift.song, "SongIsGift") : ShowSong(opened_, "SongOpens");
}

void LevelUpVFXPopup::ShowSong(const SongRow& shown, const char* words) {
  song->SetActive(shown != nullptr);
  if (!shown) return;
  cover->Show(shown);
  songName->SetPlainText(shown->songName);
  songWords->key = words;
  // A new key alone doesn't change the words on screen; this puts them in.
  songWords->OnLocalize();
}

void LevelUpVFXPopup::OnAfterShow() {
  SVView::OnAfterShow();
  StopRoutine(playing_);
  playing_ = StartRoutine(Play());
}

Routine LevelUpVFXPopup::Play() {
  // Copied before the first wait, since another level may be cached meanwhile. Clearing the flag
  // here makes that level start a new record instead of joining the one on show.
  const int level = Cached().NewLevel;
  Cached().IsInQueue = false;
  TweenScale(*player, 1, _popupDuration).SetEase(Ease::OutBack);
  co_await Seconds(_popupDuration);

  avatarFrame->sprite = ResourcesManager::Instance()->GetAvatarFrame(level);
  const auto fall = [this](float share) {
    // OutBack runs past 1 before it settles, and lerp follows it: a share of 1.1 gives a scale of
    // about 0.965, a small bounce. The alpha is capped, as it must not exceed 1.
    const float scale = std::lerp(_initalEffectSize, 1.0f, share);
    avatarFrame->object().SetLocalScale({scale, scale});
    avatarFrame->colour.a = std::lerp(_initialAlphaValue, 1.0f, std::min(share, 1.0f));
  };
  // Sets the starting size and alpha at once, so the new frame isn't seen at rest before it falls.
  fall(0);
  TweenNumber(*avatarFrame, 0, 1, _duration, fall).SetEase(Ease::OutBack);
  burst->Play();
  AudioEffectManager::Instance()->PlayLevelPopup();
  if (!gifts_.empty()) co_return;
  // The time counts from the start of the animation, of which _popupDuration has passed: 2.2 -
  // 0.35 leaves 1.85 seconds, or 3.85 with a song to read.
  co_await Seconds(_autoCloseAfter - _popupDuration + (opened_ ? kSongIsRead : 0));
  OnClose();
}

void LevelUpVFXPopup::Collect() {
  // While one gift flies, further touches do nothing, so the next one can't be taken unseen.
  if (isFlying_ || gifts_.empty()) return;
  // The gift may be gone by now. Then nothing flies, the delay is 0 and the popup moves on to the
  // next.
  const std::optional<LevelGift> gift = TakeGiftOfLevel(gifts_[0].level);
  gifts_.erase(gifts_.begin());
  float seconds = 0;
  if (gift) {
    AudioEffectManager::Instance()->PlayOpenBoxEffect();
    // Coins and diamonds fly together, so the wait is the longer of the two, not their sum.
    seconds = std::max(gift->coins > 0 ? flight->Fly(*coins, gift->coins, 0) : 0,
                       gift->diamonds > 0 ? flight->Fly(*diamonds, 0, gift->diamonds) : 0);
  }
  isFlying_ = true;
  const auto goOn = [this] {
    isFlying_ = false;
    gifts_.empty() ? OnClose() : ShowGift();
  };
  CallLater(seconds, goOn, {.owner = this});
}

// ---- Samples

void LevelUpVFXPopup::ShowSample() {
  Dress({1, 2, true});
  avatarFrame->sprite = ResourcesManager::Instance()->GetAvatarFrame(2);
  gifts_ = {{.level = 2, .diamonds = 5, .coins = 100}};
  areSeveral_ = false;
  ShowGift();
}
void LevelUpVFXPopup::ShowSampleEmpty() {
  gifts_.clear();
  areSeveral_ = false;
  opened_ = nullptr;
  ShowGift();
}
void LevelUpVFXPopup::ShowSampleLong() {
  Dress({4, 25, true});
  const auto longest = std::make_shared<ConfigSongDataItem>();
  longest->songName = "Twelve variations on Ah! vous dirai-je, maman, for four hands";
  longest->coverUrl = "jar:covers/ah-vous-dirai-je.png";
  gifts_ = {{.level = 25, .diamonds = 400, .coins = 12800, .song = longest}};
  // The flag alone makes ShowGift write the level line, even with a single gift in the list.
  areSeveral_ = true;
  ShowGift();
}

}  // namespace Orvane
