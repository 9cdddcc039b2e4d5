#pragma once

#include <string>
#include <vector>

#include "engine/draw/sprite_renderer.h"
#include "engine/time/tween.h"
#include "engine/ui/graphic.h"
#include "game.h"
#include "ui/visual_state/visual_state.h"

class TileBase;
class TileStart;

// The badge of a theme that can be chosen before a song.
enum class TypeSelectionThemeV2Data : int32_t { DEFAULT, REWARDED, SPECIAL };

struct SelectionThemeV2Data {
  TypeSelectionThemeV2Data type = TypeSelectionThemeV2Data::DEFAULT;
  std::string name;  // of its tile set
};

struct SelectionThemeV2Config {
  int songStartX = 0;  // songs that must have been started
  int levelX = -1;     // the level that must be reached; -1: songs count instead
  std::vector<SelectionThemeV2Data> listTheme;
  SelectionThemeV2Data themePlayed;
};

// The tiles of one theme.
struct TileSet {
  std::string name;
  Ref<Sprite> icon;
  std::vector<Ref<TileBase>> tiles;
  Ref<TileStart> tileStart, tileStartCheckPoint;
  Ref<SpriteRenderer> tileLose;
  SelectionThemeV2Data selectionThemeV2Data;
};

// Whether the player may choose a theme before the song now chosen. Each is asked anew.
struct ConfigABThemeSelection {
  static constexpr const char* themePlayedName = "DEFAULT";
  static const SelectionThemeV2Config& configTheme();  // as it was when it was first asked for
  static std::string& EventFromTheme();                // the theme for which an ad was asked

  static bool RunSelectionTheme();
  static bool RunSelectionThemeV2();
  static bool RunSelectionThemeTiles();
  static bool RunOnlySongListAndThemeDefault();  // whether this play is one for a choice at all
  static std::string RunSelectionThemeData();
  static std::string RunSelectionThemeTilesData();
  static std::string RunSelectionThemeV2Data();
  static bool HasInternet();
};

// Carries the tile set of a template.
class TileSetData : public Component {
 public:
  TileSet tileSet;
};

// One choice in the list of tile sets.
class TileSetItem : public Component {
 public:
  Ref<Image> icon, imgSelected;
  Ref<VisualState> stateTypeSelectionTheme;  // a state for each badge
  std::function<void(TileSetItem&)> OnClick;

  // Shows the set and makes its start and lose tiles under `parent`; the set then refers to those.
  void Setup(std::shared_ptr<TileSet> tiles, SceneObject* parent);
  const std::shared_ptr<TileSet>& tileSet() const { return _tileSet; }
  void SetupV2();
  void OnClick_Item();
  void Select();
  void UnSelect();

  void OnCreated() override;

 private:
  Tween FadeFrame(float from, float to);
  std::shared_ptr<TileSet> _tileSet;
};
