/*
 * Decides whether the player may choose a theme before a song, and runs the items from which a
 * tile set is picked. The decisions combine A/B tests, the connection, the session's theme and
 * song and, for RunSelectionThemeV2, a threshold of songs or level. That threshold comes from a
 * config built once per run, while the rest is asked at each call. A TileSetItem takes a shared
 * TileSet in Setup, makes its start and lose tiles and hands itself to OnClick when tapped.
 */
#include "gameplay/loading/theme_selection.h"

#include "analytics/song_starts.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "engine/time/tween.h"
#include "gameplay/tiles/start/tile_start.h"
#include "gameplay/tiles/tile_base.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"
#include "session/theme_choice.h"
#include "ui/buttons.h"

DESCRIBE_ENUM(TypeSelectionThemeV2Data) {
  value("DEFAULT", TypeSelectionThemeV2Data::DEFAULT);
  value("REWARDED", TypeSelectionThemeV2Data::REWARDED);
  value("SPECIAL", TypeSelectionThemeV2Data::SPECIAL);
}
DESCRIBE(SelectionThemeV2Data) {
  field("type", &SelectionThemeV2Data::type);
  field("name", &SelectionThemeV2Data::name);
}
DESCRIBE(SelectionThemeV2Config) {
  field("songStartX", &SelectionThemeV2Config::songStartX);
  field("levelX", &SelectionThemeV2Config::levelX);
  field("listTheme", &SelectionThemeV2Config::listTheme);
  field("themePlayed", &SelectionThemeV2Config::themePlayed);
}
DESCRIBE(TileSet) {
  field("name", &TileSet::name);
  field("icon", &TileSet::icon);
  field("tiles", &TileSet::tiles);
  field("tileStart", &TileSet::tileStart);
  field("tileStartCheckPoint", &TileSet::tileStartCheckPoint);
  field("tileLose", &TileSet::tileLose);
  field("selectionThemeV2Data", &TileSet::selectionThemeV2Data);
}
DESCRIBE(TileSetData) {
  field("tileSet", &TileSetData::tileSet);
}
DESCRIBE(TileSetItem) {
  field("icon", &TileSetItem::icon).Required();
  field("imgSelected", &TileSetItem::imgSelected).Required();
  field("stateTypeSelectionTheme", &TileSetItem::stateTypeSelectionTheme);
  method("OnClick_Item", &TileSetItem::OnClick_Item);
}

namespace {

constexpr float kSelectTime = 0.5f;

// An option of -1 means that the player isn't in the test.
bool IsIn(ABName test) {
  return AbtestController::Instance()->GetOptionAb(test) != -1;
}
std::string DataOf(ABName test) {
  return AbtestController::Instance()->GetDataOptionAb(test);
}

// The config of the test replaces the remote one as a whole, not field by field. It is read into
// an object of its own, so JSON that fails halfway leaves the remote values as they were.
struct Selection {
  SelectionThemeV2Config config;

  Selection() {
    const FeatureRecord& remote = ConfigManager::Instance()->configsFrb->globalConfig.configSelectionThemeV2;
    if (remote) config = remote.As<SelectionThemeV2Config>();
    if (!IsIn(ABName::AB_THEME_SELECTION_V2)) return;
    SelectionThemeV2Config tested;
    const Json::Parsed json = Json::Parse(DataOf(ABName::AB_THEME_SELECTION_V2));
    if (json && ReadJson(json.value, tested)) config = std::move(tested);
  }
};

}  // namespace

const SelectionThemeV2Config& ConfigABThemeSelection::configTheme() {
  return PerRun<Selection>().config;
}
std::string& ConfigABThemeSelection::EventFromTheme() {
  // Without the leading :: this would call itself without end.
  return ::EventFromTheme();
}

std::string ConfigABThemeSelection::RunSelectionThemeData() {
  return DataOf(ABName::AB_THEME_SELECTION);
}
std::string ConfigABThemeSelection::RunSelectionThemeTilesData() {
  return DataOf(ABName::AB_THEME_TILES_SELECTION);
}
std::string ConfigABThemeSelection::RunSelectionThemeV2Data() {
  return DataOf(ABName::AB_THEME_SELECTION_V2);
}
bool ConfigABThemeSelection::HasInternet() {
  return NetworkReachability() != Reachability::None;
}

bool ConfigABThemeSelection::RunOnlySongListAndThemeDefault() {
  const std::string theme = ToLower(GlobalService::Instance()->actionPhaseThemes);
  if (theme != "default" && theme != "effect_01") return false;
  if (!GlobalService::Instance()->Rules().choosesTheme) return false;
  const std::shared_ptr<ConfigSongDataItem> song = GlobalService::Instance()->CurrentSongPlay();
  // No song counts as NONE, which is neither of the two packs and so allows a choice.
  const SongTypes type = song ? song->Types_S() : SongTypes::NONE;
  return type != SongTypes::PACK_POPULAR && type != SongTypes::PACK_POPULAR_NOR;
}

bool ConfigABThemeSelection::RunSelectionThemeV2() {
  if (!HasInternet() || !IsIn(ABName::AB_THEME_SELECTION_V2) || !RunOnlySongListAndThemeDefault())
    return false;
  const SelectionThemeV2Config& config = configTheme();
  // One threshold counts at a time: songs started where levelX is -1, else the level, and then
  // songStartX must be -1. So 5 and -1 ask for five songs, -1 and 3 for level 3, while 5 and 3
  // give false.
  if (config.levelX == -1) return SongStarts::Total(false) >= config.songStartX;
  return config.songStartX == -1 && Profile().Level() >= config.levelX;
}

bool ConfigABThemeSelection::RunSelectionTheme() {
  if (!IsIn(ABName::AB_THEME_SELECTION)) return false;
  return RunSelectionThemeV2() || (HasInternet() && RunOnlySongListAndThemeDefault());
}

// Unlike the other two choices, this one doesn't need a connection.
bool ConfigABThemeSelection::RunSelectionThemeTiles() {
  return IsIn(ABName::AB_THEME_TILES_SELECTION) && RunOnlySongListAndThemeDefault();
}

void TileSetItem::OnCreated() {
  if (imgSelected) imgSelected->object().SetActive(false);
  object().GetOrAdd<ScaleBtnEffect>();
}

// Without a start and a lose tile the item keeps what it had. The set is shared, so its other
// holders see the new tiles too, and passing it again would copy the copies.
void TileSetItem::Setup(std::shared_ptr<TileSet> tiles, SceneObject* parent) {
  if (!tiles || !parent || !tiles->tileStart || !tiles->tileLose) return;
  _tileSet = std::move(tiles);
  // Takes the part by reference, as the copy replaces the template in the set. The checkpoint tile
  // may be missing and is then skipped.
  const auto make = [&](auto& part, const char* what) {
    if (!part) return;
    part = Instantiate(*part, parent);
    part->object().SetName(_tileSet->name + what);
  };
  make(_tileSet->tileStart, "_tilestart");
  make(_tileSet->tileLose, "_tileLose");
  make(_tileSet->tileStartCheckPoint, "_checkPoint");
  if (icon) icon->sprite = _tileSet->icon;
  SetupV2();
}

void TileSetItem::SetupV2() {
  // The enum's number picks the state: 0 for DEFAULT, 1 for REWARDED, 2 for SPECIAL.
  if (stateTypeSelectionTheme && _tileSet && ConfigABThemeSelection::RunSelectionThemeV2())
    stateTypeSelectionTheme->SetState(int(_tileSet->selectionThemeV2Data.type));
}

void TileSetItem::OnClick_Item() {
  LogInfo("OnClick_Item: " + object().name());
  if (OnClick) OnClick(*this);
}

Tween TileSetItem::FadeFrame(float from, float to) {
  // An earlier fade must stop before the frame is shown, or two would write the same alpha and the
  // end of UnSelect could hide a frame just selected.
  KillTweens(*imgSelected);
  imgSelected->object().SetActive(true);
  imgSelected->colour.a = from;
  return TweenNumber(*imgSelected, from, to, kSelectTime,
                     [this](float alpha) { imgSelected->colour.a = alpha; });
}

void TileSetItem::Select() {
  FadeFrame(0, 1);
}

// Meant for the item that is selected: the fade starts at full alpha, so on another one the frame
// would flash up.
void TileSetItem::UnSelect() {
  FadeFrame(1, 0).OnComplete([this] { imgSelected->object().SetActive(false); });
}
