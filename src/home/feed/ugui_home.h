#pragma once

#include "actions/home_shell.h"
#include "base/bus/message_bus.h"
#include "engine/ui/recycling_list.h"
#include "home/feed/feed_rows.h"
#include "ui/lists/scroll_view_tab_home.h"

class ConfigSongData;
enum class AnotherPlays : uint8_t;

// The home's feed: every song of the game, narrowed by a strip of tabs. It opens where the player left it.
class UGUI_Home : public Component, public HomeTabView {
 public:
  Ref<RecyclingList> mLoopListView;
  Ref<ScrollViewTabHome> scrollViewTab;
  Ref<Image> dragHandler;  // shows where in the list the player is, while it moves
  Ref<Image> topShade;     // where songs go out of view, once they do
  Ref<SceneObject> emptyState;
  Ref<SceneObject> aside;    // the round buttons beside the tabs, for grown-ups
  Ref<SceneObject> toolTip;  // says once that the game can be rated

  // Scrolls to the song of ["SONG_LIST", content id]. One of its answers comes, once the feed is there.
  void Navigate(const NavigateData& data) override;
  void OnClickSongBannerItem();  // leads to the album of new songs
  void OpenTournamentLeaderboard();
  const FeedRows& rows() const { return mSongDataItem; }
  void ShowSample();  // with a song of the day, and some that were played
  void ShowSampleLong();
  void ShowSampleEmpty();

  void OnCreated() override;
  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void TakeSongs();
  void Begin();
  void InitSongDataItem();
  void InitFilterTab();
  void Rebuild(bool keepsPlace);
  void ShowRows(bool keepsPlace);
  SceneObject* MakeRow(int index);
  SceneObject* MakeBanner(const char* pattern, const std::string& url, std::function<void()> open);
  void OnFilterChanged(const std::string& key);
  void HandleNavigation(const NavigateData& data);
  void ScrollToRow(int index);
  void OnScrolled(Vec2 position);

  void OnRewardUnlocked(Message&) { mLoopListView->RefreshShown(); }
  void OnSongListChanged(Message&) { TakeSongs(); }
  void OnOwnSongsChanged(Message&);
  void OnOwnSongsUnfolded() { Rebuild(true); }
  void OnShowToolTip(Message&);
  void OnAnotherPlays(AnotherPlays);
  void OnLanguageChanged(Message&);

  FeedRows mSongDataItem;
  std::optional<NavigateData> navigateData;
  std::weak_ptr<ConfigSongData> table_;  // that the rows come from
  bool isInit = false;                   // they are there
  bool isFirstFramePast = false, isListViewInited = false;
  float scrollHandlerFadeDelay = 0;  // seconds
  bool stopHandlerAnim = true;
};
