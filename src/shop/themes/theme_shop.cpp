/*
 * Runs the strip of themes offered before a run: picking one loads it and dresses the field in it,
 * and a locked one turns the start tile into a way to unlock it by video. A tap on a cell passes
 * through StartLoadTheme and Load to OnLoaded, which records the choice, applies the theme and
 * updates the tile. Whether the run may start depends on isChosen_ and on the lock of the selected
 * theme, which IsWornOpen brings together. One load runs at a time, guarded by
 * waitingLoadingTheme.
 */
#include "shop/themes/theme_shop.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"
#include "engine/time/scheduler.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/who_plays.h"
#include "session/global_service.h"
#include "session/theme_choice.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(ThemeShop) {
  field("startTile", &ThemeShop::startTile);
  field("scene", &ThemeShop::scene);
  field("cosmetics", &ThemeShop::cosmetics);
  field("list", &ThemeShop::list).Required();
  field("group", &ThemeShop::group).Required();
  field("adsBadge", &ThemeShop::adsBadge).Required();
  field("burst", &ThemeShop::burst);
  method("BackToStart", &ThemeShop::BackToStart);
  method("ShowSample", &ThemeShop::ShowSample);
}

namespace {

// Seconds, and layout units.
constexpr float kWaitsForDisc = 0.8f, kRises = 0.25f, kLeaves = 0.12f, kScrollsBack = 0.5f,
                kPicturesStay = 0.5f, kRise = 24;

}  // namespace

// ---- Its life

void ThemeShop::OnEnabled() {
  if (startTile) startTile->object().SetActive(false);
  // Set before the list is shown, because InitItem compares each theme with it to mark the
  // selected cell.
  themeSelected() = ToUpper(loadedTheme().themeForAnalytic);  // a live event may have its own
  // Made once and kept when the strip is enabled again; InitItem reads the lock and the selection
  // afresh.
  if (themeShopItemsAll.empty()) MakeItems();
  list->Show(int(themeShopItemsAll.size()), [this](int index) { return InitItem(index); });

  MessageBus::Hear(MessageBusType::SyncLineChanged, this, &ThemeShop::OnSyncLineChanged);
  scene->OnStartTileChanged.Add(this, &ThemeShop::ShowTileForUnlock);
  group->alpha = 0;
  TweenNumber(*group, 0, 1, kRises, [this](float share) {
    group->alpha = share;
    // Height() is asked at each step, so the strip follows a start line that moves meanwhile. At
    // share 0.5 it is 12 units below its place.
    RectOf(group->object()).position.y = Height() - kRise * (1 - share);
  }).SetDelay(kWaitsForDisc);
}

void ThemeShop::OnDisabled() {
  // Undoes the Add of OnEnabled, so a disabled strip no longer changes the start tile. The scene
  // may be gone by then.
  if (scene) scene->OnStartTileChanged.Remove(this, &ThemeShop::ShowTileForUnlock);
}

// At the foot, or above the start tile where that one needs the place.
float ThemeShop::Height() const {
  constexpr float kGap = 12;
  const GamePlayCore& field = *GamePlayCore::Instance();
  const float bottom = field.bottom->Position().y;
  // Layout units per unit of the field: a parent 1920 high over a field 10 high gives 192.
  const float unit = RectOf(*group->object().parent()).Size().y / (field.top->Position().y - bottom);
  const float tile = (TileStart::PlaceOnLine(0).y - bottom) * unit;
  // Three quarters of the strip's height are room enough. For a strip 200 high, a tile at 160
  // leaves it at 12; a tile at 140 that is 100 high lifts it to 252.
  const bool hasRoomBelow = tile > 0.75f * RectOf(group->object()).Size().y;
  return hasRoomBelow ? kGap : tile + field.tileSizeY * unit + kGap;
}

void ThemeShop::Hide() {
  if (isChosen_) GlobalService::Instance()->actionPhaseThemes = themeSelected();  // a replay keeps it
  // The entrance may still be waiting or running and would raise alpha against this fade.
  KillTweens(*group);
  group->blocksTouches = false;
  TweenNumber(*group, group->alpha, 0, kLeaves, [this](float alpha) {
    group->alpha = alpha;
  }).OnComplete([this] { object().SetActive(false); });
}

// Cells fade where the strip ends.
void ThemeShop::OnLateFrame() {
  const auto window = RectOf(list->object()).WorldCorners();
  for (int i = list->FirstShown(); i < list->Count(); ++i) {
    SceneObject* const cell = list->ShownItem(i);
    if (!cell) break;
    const auto corners = RectOf(*cell).WorldCorners();
    const float width = corners[2].x - corners[0].x;
    // The smaller overlap with the two edges: a cell 100 wide with 30 past the left edge gets
    // alpha 0.3. A cell wholly inside is clamped to 1, one wholly outside to 0.
    const float inside = std::min(corners[2].x - window[0].x, window[2].x - corners[0].x);
    cell->Get<CanvasGroup>()->alpha = Clamp01(inside / width);
  }
}

void ThemeShop::BackToStart() {
  ScrollView& view = list->View();
  TweenNumber(view, view.Position().x, 0, kScrollsBack, [&view](float x) {
    view.SetPosition({x, view.Position().y});
  });
}

// ---- What it offers

void ThemeShop::MakeItems() {
  std::vector<std::string> themeIds = themesToUnlock();
  const bool mayUnlock = whoPlays().IsGrownUp();
  // Without leave to unlock, a player sees just the themes that are already unlocked; locked ones
  // are not even listed.
  std::erase_if(themeIds, [mayUnlock](const std::string& themeId) {
    return !CanBeHad(themeId) || !(mayUnlock || IsThemeUnlocked(themeId));
  });
  for (const std::string& themeId : InOrder(std::move(themeIds))) {
    // Shared, so the loading callbacks and the cells work on the same data and a cell shows a
    // change at its next refresh.
    themeShopItemsAll.push_back(std::make_shared<ThemeShopItemData>());
    themeShopItemsAll.back()->themeId = themeId;
  }
}

SceneObject* ThemeShop::InitItem(int index) {
  const Item& item = themeShopItemsAll[size_t(index)];
  item->state = IsThemeUnlocked(item->themeId) ? ThemeShopItemState::UNLOCKED : ThemeShopItemState::LOCKED;
  item->isSelected = item->themeId == themeSelected();
  SceneObject& cell = list->Take("ThemeShopItem");
  ThemeShopItem& shown = *cell.Get<ThemeShopItem>();
  shown.Init(item);
  shown.OnClickItem = [this](ThemeShopItem& chosen) {
    LogInfo("OnThemeSelected " + chosen.ThemeID());
    if (chosen.ThemeID() != themeSelected()) StartLoadTheme(chosen.ThemeID());
  };
  return &cell;
}

void ThemeShop::RefreshSongDataItem() {
  list->RefreshShown();
}

ThemeShop::Item ThemeShop::Find(const std::string& themeId) const {
  const auto found = std::find_if(themeShopItemsAll.begin(), themeShopItemsAll.end(),
                                  [&](const Item& item) { return item->themeId == themeId; });
  return found == themeShopItemsAll.end() ? nullptr : *found;
}

// ---- Trying one

void ThemeShop::StartLoadTheme(const std::string& themeId) {
  // A tap during a load is dropped, not queued, and so is an id that is not on offer.
  if (const Item item = Find(themeId); item && !waitingLoadingTheme) Load(item, true);
}

void ThemeShop::Load(const Item& item, bool mayFallBack) {
  // Two flags with two uses: the strip's blocks further loads, the item's shows the veil on its
  // cell.
  waitingLoadingTheme = item->isLoading = true;
  item->progress = 0;
  RefreshSongDataItem();
  const auto progressed = [this, item](ThemeLoader& loader) {
    item->progress = loader.progress;
    RefreshSongDataItem();
  };
  const auto failed = [this, item, mayFallBack](ThemeLoader&) {
    waitingLoadingTheme = item->isLoading = false;
    RefreshSongDataItem();
    TellOfTheme(item, false, false);
    const Item usual = Find(Norq::GameConfig::GameConfigManager::Shared().GameInfo->DefaultTheme());
    // The default theme is tried once. That second load passes false, so its failure ends the
    // chain, and nothing is loaded if the default is not on offer or the start has been tapped.
    if (mayFallBack && usual && !GamePlayCore::Instance()->noteStartClicked) Load(usual, false);
  };
  cosmetics->StartLoadThemeFromShop(
      item->themeId, [this, item](ThemeLoader& loader) { OnLoaded(item, loader); }, failed, progressed);
}

void ThemeShop::OnLoaded(const Item& item, ThemeLoader& loader) {
  // Cleared before the early return, or a load that ends after the start would block all later
  // ones.
  waitingLoadingTheme = item->isLoading = false;
  if (GamePlayCore::Instance()->noteStartClicked) return;  // also while the run rests
  isChosen_ = true;
  // The refresh and ShowTileForUnlock below read the selection and isChosen_, so both are set
  // first.
  themeSelected() = item->themeId;
  cosmetics->ApplyThemesByThemeLoader(loader, item->themeId);
  scene->ReloadTileSet();
  RefreshSongDataItem();
  ShowTileForUnlock();
  TellOfTheme(item, false, true);
  OnThemeLoaded();
  CallLater(kPicturesStay, [] { ReleaseUnused(); }, {.owner = this});
}

void ThemeShop::TellOfTheme(const Item& item, bool isUnlocked, bool isSuccess) const {
  // Counted from 1: the third theme is reported as 3. An item that is not in the list would give
  // the size plus 1.
  const int order =
      int(std::find(themeShopItemsAll.begin(), themeShopItemsAll.end(), item) - themeShopItemsAll.begin()) +
      1;
  // Uses the state that InitItem last stored, not the present lock, so the order of telling and
  // refreshing matters.
  const char* const type = item->state == ThemeShopItemState::LOCKED ? "ad_rw" : "free";
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  isUnlocked ? analytics.LogThemeUnlockedEvent(item->themeId, order, type, "action_phase", isSuccess)
             : analytics.LogThemePreviewEvent(item->themeId, order, type, "action_phase", isSuccess);
}

// ---- Keeping it

// What the field wore at first is the song's, the player's or a party's.
bool ThemeShop::IsWornOpen() const {
  return !isChosen_ || IsThemeUnlocked(themeSelected());
}

// On a locked theme the tap asks for the video instead of starting. Nothing here starts the run
// after the reward, so that takes another tap.
bool ThemeShop::MayStart() {
  if (IsWornOpen()) return true;
  OnTapUnlockTheme();
  return false;
}

void ThemeShop::ShowTileForUnlock() {
  TileStart& tile = *scene->StartTile();
  IsWornOpen() ? tile.HideAdsStateUnlock()
               : tile.InitForUnlockTheme([this] { OnTapUnlockTheme(); }, *adsBadge);
}

void ThemeShop::OnTapUnlockTheme() {
  // Copied now, since another theme may be selected when the video ends, and the reward belongs to
  // the one it was asked for.
  const std::string themeId = themeSelected();
  if (IsThemeUnlocked(themeId)) return;
  const auto watched = [=, self = Ref(this)](RewardVideoResult result) {
    if (result != RewardVideoResult::FINISH_REWARD_ADS) return;
    UnlockThemeLocally(themeId);  // also when the player has left meanwhile
    if (!self) return;
    self->Celebrate();
    // Told before the refresh: once InitItem has stored UNLOCKED, the event would say "free"
    // instead of "ad_rw".
    self->TellOfTheme(self->Find(themeId), true, true);
    self->ShowTileForUnlock();  // a video may pay late, when another theme is tried
    self->RefreshSongDataItem();
  };
  AdHelper::Instance()->Ask(
      {.type = TypeReward::unlock_theme, .placementId = "theme_shop", .answer = watched});
}

// Static, because the answer to a video can come when the strip no longer exists.
void ThemeShop::UnlockThemeLocally(const std::string& themeId) {
  SaveThemeLocally(themeId);
  LogInfo(themeId + " is now unlocked!");
}

void ThemeShop::Celebrate() {
  if (!object().IsActiveInHierarchy()) return;  // a song has begun meanwhile, in another one
  if (!burst) return;
  burst->object().SetPosition(scene->StartTile()->object().Position() + Vec3(0, 2.3f));
  burst->Play();
}

void ThemeShop::ShowSample() {
  // Skips the entrance, which would leave the strip unseen until its delay is over.
  group->alpha = 1;
}
