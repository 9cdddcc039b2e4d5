#pragma once

#include "base/bus/singletons.h"
#include "ui/lists/item_in_song_list.h"

class TextOrv;

// Items of song lists that wait for their next use, by kind.
class ObjSongListManager : public SingletonMonoDontDestroy<ObjSongListManager> {
 public:
  ItemInSongList* PopObjByType(ItemSongType type);  // none for a kind without a template
  void PushObj(ItemInSongList& item);

 private:
  std::vector<Ref<ItemInSongList>> ListContan;
};

// Of kinds that have no view of their own: it says what they are.
class PlainListItem : public ItemInSongList {
 public:
  Ref<TextOrv> title;
};
