/*
 * Keeps a pool of idle song list rows, so that a list can reuse one instead of building it.
 * PopObjByType hands out a waiting row of the kind or makes one from its template, and PushObj
 * hides a row and takes it back under this object.
 */
#include "discovery/packs/obj_song_list_manager.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "ui/text/text_orv.h"

DESCRIBE(ObjSongListManager) {}
DESCRIBE(PlainListItem) {
  field("title", &PlainListItem::title).Required();
}

namespace {

struct ListItemKind {
  ItemSongType type;
  const char* pattern;
  const char* title = nullptr;  // of a plain one
};
constexpr const char* kPlainItem = "templates/discovery/PlainListItem";
constexpr ListItemKind kListItemKinds[] = {
    {ItemSongType::SONG, "templates/discovery/SongItemView"},
    {ItemSongType::SongOfTheDay, "templates/discovery/SongItemOfTheDay"},
    {ItemSongType::CROSS, "templates/ads/GameRow"},
    {ItemSongType::NativeAdsSongCard, "templates/ads/NativeAdsItem"},
    {ItemSongType::TAPJOY, "templates/ads/OfferRow"},
    {ItemSongType::CHARTLBL, "templates/discovery/ChartLabel"},
    {ItemSongType::LEADERBOARD, kPlainItem, "TabRankings"},
    {ItemSongType::BTN_ONLINE, kPlainItem, "TabBattle"},
    {ItemSongType::GIFT, "templates/rewards/LevelRewardRow"},
    {ItemSongType::SONGPACK, "templates/discovery/ItemSongPack"},
    {ItemSongType::SONGPACKITEM, "kit/SongCard"},
    {ItemSongType::TAPJOYLIMITED, "templates/ads/OfferRowOnce"},
    {ItemSongType::LOCAL_SONG_PACK, "templates/cards/LocalSongPack"},
    {ItemSongType::LOCAL_SONG, "templates/cards/LocalSongPackItem"},
};

}  // namespace

ItemInSongList* ObjSongListManager::PopObjByType(ItemSongType type) {
  // Rows destroyed while they waited leave empty references, which must go before the search below
  // reads their type.
  std::erase_if(ListContan, [](const Ref<ItemInSongList>& item) { return !item; });
  const auto idle = std::ranges::find(ListContan, type, [](const auto& item) { return item->type; });
  if (idle != ListContan.end()) {
    ItemInSongList& item = **idle;
    ListContan.erase(idle);
    // A reused row is still inactive and still a child of the pool, as PushObj left it; the caller
    // has to show and place it.
    return &item;
  }
  const auto kind = std::ranges::find(kListItemKinds, type, &ListItemKind::type);
  if (kind == std::end(kListItemKinds)) return nullptr;
  ItemInSongList& item =
      *Instantiate(*LoadResource<Template>(kind->pattern), &object()).Get<ItemInSongList>();
  // PushObj files rows by this field, and the kinds that share the plain template differ in
  // nothing else but their title.
  item.type = type;
  // The cast is unchecked: a kind with a title must use a template that carries PlainListItem.
  if (kind->title) static_cast<PlainListItem&>(item).title->SetText(Localization::Get(kind->title));
  return &item;
}

void ObjSongListManager::PushObj(ItemInSongList& item) {
  item.object().SetActive(false);
  item.object().SetParent(&object(), false);
  ListContan.emplace_back(item);
}
