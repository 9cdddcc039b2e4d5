#pragma once

#include "base/bus/message_bus.h"
#include "ui/text/text_orv.h"

// Counts the songs of bought albums that the player has never played.
class PromoteNotify : public Component {
 public:
  Event<int> OnChanged;

  virtual void UpdateState();
  static int CountUnplayed();

  void OnEnabled() override;

 private:
  void OnNews(Message&) { UpdateState(); }
  Routine CountSoon();
};

// That number beside the albums' title; "new" until the player has been there.
class SongPackPromoted : public Component {
 public:
  static constexpr const char* CACHE_SHOW_NOTIFY_ALBUM = "CACHE_SHOW_NOTIFY_ALBUM";

  Ref<PromoteNotify> promoteNotify;
  Ref<TextOrv> lbCount;
  Ref<SceneObject> newTagObj, notiObj;

  void ChangedNotify(int count);
  void OnAlbumClick();
  void OffNewLbl();

  void OnCreated() override;
  void OnEnabled() override;
};
