#include "discovery/packs/obj_song_list_manager.h"

#include "engine/data/describe.h"
#include "engine/scene/scenes.h"

DESCRIBE(ObjSongListManager) {}

namespace {

const char* ListItemTemplate(ItemSongType type) {
  switch (type) {
    case ItemSongType::SONG: return "kit/SongCard";
    case ItemSongType::SONGPACK: return "templates/discovery/ItemSongPack";
    default: return nullptr;
  }
}

}  // namespace

ItemInSongList* ObjSongListManager::PopObjByType(ItemSongType type) {
  std::erase_if(ListContan, [](const Ref<ItemInSongList>& item) { return !item; });
  const auto idle = std::find_if(ListContan.begin(), ListContan.end(), [type](const auto& item) { return item->type == type; });
  if (idle != ListContan.end()) {
    ItemInSongList& item = **idle;
    ListContan.erase(idle);
    return &item;
  }
  const char* const name = ListItemTemplate(type);
  if (!name) return nullptr;
  ItemInSongList& item = *Instantiate(*LoadResource<Template>(name), &object()).Get<ItemInSongList>();
  item.type = type;
  return &item;
}

void ObjSongListManager::PushObj(ItemInSongList& item) {
  item.object().SetActive(false);
  item.object().SetParent(&object(), false);
  ListContan.emplace_back(item);
}
