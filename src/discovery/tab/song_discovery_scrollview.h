#pragma once

#include "cards/card_looked_at.h"
#include "cards/song_cover.h"
#include "discovery/tab/discovery_bases.h"
#include "engine/ui/controls.h"
#include "session/discovery_state.h"
#include "session/play_request.h"
#include "session/song_lock.h"
#include "ui/text/move_text_box.h"

// A song in a row of the tab: a smaller sister of the song card. A tap plays, or leads to what opens the
// song.
class SongDiscoveryItem : public BaseDiscoveryItem<SongRow> {
 public:
  Ref<SongCover> webImage;
  Ref<MoveTextBox> songName, authorName;
  std::vector<Ref<SceneObject>> imgStars;  // those that are lit
  Ref<SceneObject> newBadge, sotdRim, imgLockTag;
  Ref<TextOrv> sotdTimer;

  void SetData(SongRow song, Ref<LayoutDiscovery> layout, BaseDiscoveryScrollview::Model model) override;
  void OnSongClicked() { Play(PlayRight::None); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnFixedFrame() override;

 private:
  void ShowWhetherToday();
  void Play(PlayRight right);
  void Begin(const PlayRequest& play);
  void OnUnlockSongWithVideo(Message& message);
  void TellPlace() const;
  void ShowLock() {
    if (_data) imgLockTag->SetActive(!checkSongUnlock(*_data));
  }
  void OnNews(Message&) { ShowLock(); }

  CardLookedAt lookedAt_;
  int64_t shownSeconds_ = -1;
};

// A row of songs: what was played, what is popular, what is new.
class SongDiscoveryScrollview : public BaseDiscoveryScrollview {
 public:
  Ref<TextOrv> quietLine;  // in place of songs

  void InitData(Model model, Ref<LayoutDiscovery> layout) override;
  void Refresh() override;
  void OnSeeAllClicked() override;
  const std::vector<SongRow>& Songs() const { return datas; }

 private:
  SceneObject* OnGetItemByIndex(int index);
  void ShowTitle() override;
  std::vector<SongRow> datas;
  float fullHeight_ = 0;
};
