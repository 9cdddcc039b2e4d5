#pragma once

#include <array>

#include "engine/scene/scenes.h"
#include "gameplay/tiles/moods/mood_change_tiles.h"

// One set of tile templates, the times of the song for which it is there, and its pools.
class TileOverridedData {
 public:
  static constexpr int countInstancePerPrefab = 15;
  using Range = Cantrel::NoteRange;

  // Without ranges it is there always.
  TileOverridedData(std::vector<Range> ranges, std::vector<Ref<TileBase>> tiles);
  void SetRanges(std::vector<Range> ranges) { _ranges = std::move(ranges); }
  void SetTrans(SceneObject& parent) { _trans = parent; }
  uint32_t id() const { return id_; }

  void PoolPrefabs();
  TileBase* GetPrefab(TileKind kind) const { return pools_[size_t(kind)].prefab.Get(); }
  // The one that has been free for longest, or a new one; none without a template of that kind.
  TileBase* GetPrefabInstance(TileKind kind);
  bool IsActiveAndSupport(TileKind kind, float time) const;
  void ReuseTile(TileBase& tile);
  void DestroyAll();

 private:
  struct Pool {
    Ref<TileBase> prefab;
    std::vector<Ref<TileBase>> free;  // the one that came first is at the front
  };
  void Make(Pool& pool);

  const uint32_t id_;
  std::vector<Range> _ranges;
  std::array<Pool, kTileKinds> pools_;
  Ref<SceneObject> _trans;
};

// Where the field's tiles come from, and go back to.
class ITileProvider : public Component {
 public:
  // The first of a kind serves. Default templates stand in for the kinds that are missing. An empty list
  // changes nothing, except that a field begins with the default ones.
  virtual void SetTilePrefabs(std::vector<Ref<TileBase>> tiles) = 0;
  virtual void AddTileOverride(std::shared_ptr<TileOverridedData> tiles) = 0;
  virtual void RemoveAllOverride() = 0;
  virtual void RemoveOverride(const std::shared_ptr<TileOverridedData>& tiles) = 0;
  // A tile for the note, and how many the note's kind asks for; none for a kind without tiles.
  virtual TileBase* GetTile(const Cantrel::NoteData& note, int& count) = 0;
  virtual TileBase* GetTileByType(Cantrel::NoteDataType type, float time, int& count) = 0;
  virtual void ReuseTile(TileBase& tile) = 0;
};

class TileProvider : public ITileProvider {
  DESCRIBED;

 public:
  Ref<GamePlayCore> gamePlay;

  void SetTilePrefabs(std::vector<Ref<TileBase>> tiles) override;
  void AddTileOverride(std::shared_ptr<TileOverridedData> tiles) override;
  void RemoveAllOverride() override;
  void RemoveOverride(const std::shared_ptr<TileOverridedData>& tiles) override;
  TileBase* GetTile(const Cantrel::NoteData& note, int& count) override;
  TileBase* GetTileByType(Cantrel::NoteDataType type, float time, int& count) override;
  void ReuseTile(TileBase& tile) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnTileSetUp(TileBase& tile);
  Orvane::TileOverlay* TakeOverlay();
  void ReuseOverlayTile(Orvane::TileOverlay& overlay);

  std::vector<Ref<Template>> Prefabs;
  Ref<Template> moodOverlay;  // lies over tiles on which a mood begins
  std::vector<Ref<Orvane::TileOverlay>> TileOverlayPool;
  std::vector<std::shared_ptr<TileOverridedData>> _overrideTileList;  // the base set, then the newer ones
  uint32_t reported_ = 0;  // bits of the kinds of notes that were reported as without a tile
};
