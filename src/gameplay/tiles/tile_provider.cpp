/*
 * Maps a note's type to a kind of tile and lends one from the newest tile set that covers the
 * note's time. The base set stands first in the list and has no ranges, so it is asked last and
 * answers at any time. A lent tile carries its set's id in homeSet; ReuseTile uses that to return
 * it to the right pool, or destroys it when that set is no longer listed. Apart from this, the
 * field's setup event lays a pooled overlay over tiles whose note carries a mood code.
 */
#include "gameplay/tiles/tile_provider.h"

#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"

using Cantrel::NoteDataType;

DESCRIBE(TileProvider) {
  field("prefabs", &TileProvider::Prefabs);
  field("gamePlay", &TileProvider::gamePlay).Required();
  field("moodOverlay", &TileProvider::moodOverlay);
}

namespace {

constexpr float kParkedLanes = 20;  // to the left of the field
struct SetCount {
  uint32_t last = 0;
};

std::optional<TileKind> KindOf(NoteDataType type) {
  switch (type) {
    case NoteDataType::Single:
    case NoteDataType::Dual_Single: return TileKind::Short;
    case NoteDataType::Multi:
    case NoteDataType::Dual_Multi:
    case NoteDataType::Hold:
    case NoteDataType::Multi_Sfx:
    case NoteDataType::Dual_Multi_Sfx:
    case NoteDataType::Companion_Tile: return TileKind::Long;
    case NoteDataType::Slide:
    case NoteDataType::Dual_Slide: return TileKind::Slide;
    case NoteDataType::Big_Tile: return TileKind::Big;
    case NoteDataType::Single_Mood_Change: return TileKind::MoodChange;
    case NoteDataType::Single_Flick:
    case NoteDataType::Dual_Single_Flick: return TileKind::Flick;
    case NoteDataType::Red_Tile_Single:
    case NoteDataType::Red_Tile_Dual_Single: return TileKind::ShortRed;
    case NoteDataType::Red_Tile_Multi:
    case NoteDataType::Red_Tile_Dual_Multi: return TileKind::LongRed;
    default: return std::nullopt;
  }
}

}  // namespace

TileOverridedData::TileOverridedData(std::vector<Range> ranges, std::vector<Ref<TileBase>> tiles)
    : id_(++PerRun<SetCount>().last), _ranges(std::move(ranges)) {
  // The first tile of a kind becomes its template and later ones are ignored, so the order of the
  // list decides.
  for (const Ref<TileBase>& tile : tiles) {
    if (!tile) continue;
    Pool& pool = pools_[size_t(tile->Kind())];
    if (!pool.prefab) pool.prefab = tile;
  }
}

void TileOverridedData::PoolPrefabs() {
  for (Pool& pool : pools_) {
    if (!pool.prefab) continue;
    pool.free.reserve(2 * countInstancePerPrefab);
    for (int i = 0; i < countInstancePerPrefab; ++i) Make(pool);
  }
}

// A new tile goes through ReuseTile like a returned one, so it starts out parked and at the back
// of its pool. Its homeSet must be set before it is lent, or it could not find its way back.
void TileOverridedData::Make(Pool& pool) {
  TileBase& tile = Instantiate(*pool.prefab, _trans.Get());
  tile.homeSet = id_;
  ReuseTile(tile);
}

TileBase* TileOverridedData::GetPrefabInstance(TileKind kind) {
  Pool& pool = pools_[size_t(kind)];
  if (!pool.prefab) return nullptr;
  // The pool grows only when it has run dry: with 15 made in advance, the sixteenth tile out at
  // the same time is made here and stays in the pool once it returns.
  if (pool.free.empty()) Make(pool);
  TileBase* const tile = pool.free.front().Get();
  pool.free.erase(pool.free.begin());
  return tile;
}

bool TileOverridedData::IsActiveAndSupport(TileKind kind, float time) const {
  if (!GetPrefab(kind)) return false;
  // Both ends count: a range from 10 to 20 still covers a note at 20.
  return _ranges.empty() || std::any_of(_ranges.begin(), _ranges.end(), [time](const Range& range) {
           return range.from <= time && time <= range.to;
         });
}

void TileOverridedData::ReuseTile(TileBase& tile) {
  const GamePlayCore* const field = GamePlayCore::GetInstance(false).Get();
  const Vec3 place = tile.object().Position();
  // With the field's left edge at -2 and tiles 1 wide, a free tile waits at x = -22. Its y and z
  // stay as they were.
  const float x = field ? field->left->Position().x - kParkedLanes * field->tileSizeX : -100;
  tile.object().SetPosition({x, place.y, place.z});
  tile.OnUnused();
  if (tile.tileWord) tile.tileWord->SetActive(false);
  pools_[size_t(tile.Kind())].free.emplace_back(tile);
}

void TileOverridedData::DestroyAll() {
  for (Pool& pool : pools_) {
    // Only free tiles are destroyed. Those still lent out follow when they come back and no listed
    // set has their id.
    for (const Ref<TileBase>& tile : pool.free) {
      if (tile) Destroy(tile->object());
    }
    pool.free.clear();
  }
}

void TileProvider::OnCreated() {
  if (!gamePlay) return;
  gamePlay->TileProvider_ = this;
  gamePlay->OnTile_Setup.Add(this, &TileProvider::OnTileSetUp);
  // Makes one overlay in advance and puts it away again, so the first tile with a mood finds one
  // ready.
  if (Orvane::TileOverlay* const first = TakeOverlay()) ReuseOverlayTile(*first);
}

void TileProvider::OnDestroyed() {
  if (gamePlay) gamePlay->OnTile_Setup.Remove(this, &TileProvider::OnTileSetUp);
}

// ---- What lies over tiles

void TileProvider::OnTileSetUp(TileBase& tile) {
  if (tile.Kind() == TileKind::MoodChange || !tile.noteData->MoodCode()) return;
  if (Orvane::TileOverlay* const overlay = TakeOverlay()) overlay->SetUp(tile);
}

Orvane::TileOverlay* TileProvider::TakeOverlay() {
  // Being active is what marks an overlay as taken, so it is switched on before it is handed out.
  for (const Ref<Orvane::TileOverlay>& overlay : TileOverlayPool) {
    if (overlay->object().IsActive()) continue;
    overlay->object().SetActive(true);
    return overlay.Get();
  }
  auto* const made = moodOverlay ? Instantiate(*moodOverlay, &object()).Get<Orvane::TileOverlay>() : nullptr;
  if (!made) return nullptr;
  made->OnTapComplete.Add(this, &TileProvider::ReuseOverlayTile);
  TileOverlayPool.emplace_back(made);
  return made;
}

void TileProvider::ReuseOverlayTile(Orvane::TileOverlay& overlay) {
  overlay.object().SetParent(&object(), false);
  overlay.object().SetActive(false);
}

// ---- Tiles

void TileProvider::SetTilePrefabs(std::vector<Ref<TileBase>> tiles) {
  if (tiles.empty() && !_overrideTileList.empty()) return LogError("Can not set null prefab list");
  // The defaults go behind the caller's tiles, so they fill only the kinds the caller left out.
  for (const Ref<Template>& prefab : Prefabs) {
    if (!prefab) continue;
    TileBase* const tile = prefab->root().Get<TileBase>();
    if (tile) tiles.emplace_back(tile);
  }
  for (const auto& set : _overrideTileList) set->DestroyAll();
  _overrideTileList.clear();
  AddTileOverride(std::make_shared<TileOverridedData>(std::vector<TileOverridedData::Range>(), tiles));
}

void TileProvider::AddTileOverride(std::shared_ptr<TileOverridedData> tiles) {
  tiles->SetTrans(object());
  tiles->PoolPrefabs();
  _overrideTileList.push_back(std::move(tiles));
}

void TileProvider::RemoveAllOverride() {
  while (_overrideTileList.size() > 1) RemoveOverride(std::shared_ptr(_overrideTileList.back()));
}

void TileProvider::RemoveOverride(const std::shared_ptr<TileOverridedData>& tiles) {
  tiles->DestroyAll();
  // The erase compares against this pointer while it moves elements about, so callers must pass a
  // copy of their own and not a reference into the list.
  std::erase(_overrideTileList, tiles);
}

TileBase* TileProvider::GetTile(const Cantrel::NoteData& note, int& count) {
  return GetTileByType(note.type, note.timeAppear, count);
}

TileBase* TileProvider::GetTileByType(NoteDataType type, float time, int& count) {
  // Red_Tile_Dual_Single gives 2 and Red_Tile_Single gives 1. The count is set even when no tile
  // is found.
  count = std::string_view(EnumName(type)).find("Dual") == std::string_view::npos ? 1 : 2;
  if (const std::optional<TileKind> kind = KindOf(type)) {
    for (size_t i = _overrideTileList.size(); i-- > 0;) {
      if (_overrideTileList[i]->IsActiveAndSupport(*kind, time))
        return _overrideTileList[i]->GetPrefabInstance(*kind);
    }
  }
  // One bit for each type keeps the warning from repeating with every note. The clamp keeps the
  // shift within 32 bits, so types from 31 upwards share the last bit.
  const uint32_t bit = 1u << std::clamp(int(type), 0, 31);
  if (!(reported_ & bit)) LogWarning("No tile for notes of type " + std::to_string(int(type)));
  reported_ |= bit;
  return nullptr;
}

void TileProvider::ReuseTile(TileBase& tile) {
  // An overlay still hanging under the tile is taken back first, so it is not parked or destroyed
  // along with it.
  for (const Ref<Orvane::TileOverlay>& overlay : TileOverlayPool) {  // one that was never played
    if (overlay->object().parent() == &tile.object()) ReuseOverlayTile(*overlay);
  }
  for (const auto& set : _overrideTileList) {
    if (set->id() == tile.homeSet) return set->ReuseTile(tile);
  }
  Destroy(tile.object());  // its set is gone
}
