/*
 * Sets the song list, social, online and search panels to the left, centre or right according to
 * the current tab. SetDefault and Take put them in place with init, while a change of tab moves
 * them with SwitchTo. Both ways go through Place, which looks the targets up in PlacesFor. Panels
 * may come late or not at all, as empty refs are passed over.
 */
#include "home/menu/anim_controller_ugui.h"

#include "engine/data/describe.h"

DESCRIBE(AnimControllerUGUI) {
  field("animSonglist", &AnimControllerUGUI::animSonglist);
  field("animSocial", &AnimControllerUGUI::animSocial);
  field("animOnline", &AnimControllerUGUI::animOnline);
  field("animSearch", &AnimControllerUGUI::animSearch);
}
DESCRIBE(AnimVertical) {
  field("posCacheType", &AnimVertical::posCacheType);
  field("objActive", &AnimVertical::objActive);
  field("nextPos", &AnimVertical::nextPos);
  field("duration", &AnimVertical::duration);
  field("delayStep", &AnimVertical::delayStep);
  field("centerPos", &AnimVertical::centerPos);
  field("rightPos", &AnimVertical::rightPos);
  field("leftPos", &AnimVertical::leftPos);
  field("topPos", &AnimVertical::topPos);
  field("bottomPos", &AnimVertical::bottomPos);
  field("swichType", &AnimVertical::swichType);
  field("lBaseTrans", &AnimVertical::lBaseTrans);
}

namespace {

// Where the song list, the social, the online and the search panel belong.
struct PanelPlaces {
  MergeSceneType tab;
  PosCache panels[4];
  PosCache searchSlidesTo;  // else it is put to its place
};

// SOCIAL puts the song list LEFT, social CENTER, online LEFT and search LEFT, but in a slide
// search goes RIGHT. A tab without a row is logged and gets kOthers, so there is always an answer.
const PanelPlaces& PlacesFor(MergeSceneType tab) {
  using enum PosCache;
  static constexpr PanelPlaces kPlaces[] = {
      {MergeSceneType::SONGLIST, {CENTER, RIGHT, RIGHT, LEFT}, RIGHT},
      {MergeSceneType::SOCIAL, {LEFT, CENTER, LEFT, LEFT}, RIGHT},
      {MergeSceneType::ONLINE, {LEFT, RIGHT, CENTER, RIGHT}, RIGHT},
      {MergeSceneType::SEARCH, {LEFT, LEFT, LEFT, CENTER}, CENTER},
  };
  static constexpr PanelPlaces kOthers{MergeSceneType::NONE, {CENTER, RIGHT, RIGHT, RIGHT}, RIGHT};
  for (const PanelPlaces& places : kPlaces) {
    if (places.tab == tab) return places;
  }
  LogError("Could not found current anim Type: " + std::string(EnumName(tab)));
  return kOthers;
}

}  // namespace

void AnimControllerUGUI::SetDefault(MergeSceneType type) {
  currentType = type;
  Place(false);
}
void AnimControllerUGUI::Take(Ref<AnimHorizontal>& place, AnimHorizontal& anim) {
  place = anim;
  // Places every known panel anew, not just this one, and does so before OnUpdateAnim, so
  // listeners find it in position.
  Place(false);
  OnUpdateAnim(anim);
}
void AnimControllerUGUI::SetAnimSong2(AnimHorizontal& anim) {
  animSonglist = anim;
  OnUpdateAnim(anim);
}

void AnimControllerUGUI::OnChangeScene(MergeSceneType type) {
  currentType = type;
  StartAnim();
}
void AnimControllerUGUI::StartAnim(AnimHorizontal* songlist, AnimHorizontal* social) {
  // A null argument keeps the panel known so far.
  if (songlist) animSonglist = *songlist;
  if (social) animSocial = *social;
  Place(true);
}

void AnimControllerUGUI::Place(bool slides) {
  const PanelPlaces& places = PlacesFor(currentType);
  // Same order as PanelPlaces::panels, since the index ties each panel to its place.
  const Ref<AnimHorizontal>* const panels[] = {&animSonglist, &animSocial, &animOnline, &animSearch};
  for (size_t i = 0; i < std::size(panels); ++i) {
    AnimHorizontal* const panel = panels[i]->Get();
    if (!panel) continue;
    if (slides) {
      panel->SwitchTo(panel == animSearch.Get() ? places.searchSlidesTo : places.panels[i]);
    } else {
      panel->init(places.panels[i]);
    }
  }
}
