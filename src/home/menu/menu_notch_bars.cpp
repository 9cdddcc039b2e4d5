/*
 * Switches the bottom tab bar and the group at the top between a plain look and one for a notch,
 * and holds the touch camera at depth 0. OnFirstFrame settles the look once and stores it in
 * IsNotchScreen. SetTab only picks a click handler, and the handlers end in Choose, which moves
 * the animators and fades the backgrounds. Choose returns at once while IsNotchScreen is false, so
 * a tab chosen before the first frame leaves no trace.
 */
#include "home/menu/menu_notch_bars.h"

#include "engine/data/describe.h"
#include "engine/draw/camera.h"
#include "engine/time/tween.h"

DESCRIBE(MenuButtonBarX) {
  field("AlwaysActive", &MenuButtonBarX::AlwaysActive);
  field("SongList", &MenuButtonBarX::SongList);
  field("Social", &MenuButtonBarX::Social);
  field("Online", &MenuButtonBarX::Online);
  field("SongListAnimator", &MenuButtonBarX::SongListAnimator);
  field("AnimSocialAnimator", &MenuButtonBarX::AnimSocialAnimator);
  field("AnimOnlineAnimator", &MenuButtonBarX::AnimOnlineAnimator);
  field("SongListGos", &MenuButtonBarX::SongListGos);
  field("SocialGos", &MenuButtonBarX::SocialGos);
  field("OnlineGos", &MenuButtonBarX::OnlineGos);
  field("ActiveBarGo", &MenuButtonBarX::ActiveBarGo);
  field("SongListBackground", &MenuButtonBarX::SongListBackground);
  field("SocialBackground", &MenuButtonBarX::SocialBackground);
  field("OnlineBackground", &MenuButtonBarX::OnlineBackground);
  field("btnSearchConl", &MenuButtonBarX::btnSearchConl);
  field("btnOnlineConl", &MenuButtonBarX::btnOnlineConl);
  field("btnSonglistConl", &MenuButtonBarX::btnSonglistConl);
  method("OnSongListClick", &MenuButtonBarX::OnSongListClick);
  method("OnSocialClick", &MenuButtonBarX::OnSocialClick);
  method("OnOnlineClick", &MenuButtonBarX::OnOnlineClick);
  method("OnSearchClick", &MenuButtonBarX::OnSearchClick);
}
DESCRIBE(MenuTopBarX) {
  field("GroupLevelGos", &MenuTopBarX::GroupLevelGos);
}
DESCRIBE(MenuTouchEffect) {
  field("touchCamera", &MenuTouchEffect::touchCamera);
}
DESCRIBE(DragHomeEffect) {}

namespace {

constexpr float kTabFades = 0.3f;  // seconds
constexpr float kBrightTab = 0.5f, kDarkTab = 0.3f;

// The first for a plain screen, the second for one with a notch.
void ShowLook(const std::vector<Ref<SceneObject>>& looks, bool hasNotch) {
  // Only index 0 or 1 is ever lit. With three looks and a notch, index 1 goes on while 0 and 2 go
  // off; a list with a single look shows nothing on such a screen.
  for (size_t i = 0; i < looks.size(); ++i) {
    if (looks[i]) looks[i]->SetActive(i == (hasNotch ? 1 : 0));
  }
}

void ShowButton(const Ref<MenuBtnControll>& button, bool isSeen) {
  if (button) button->object().SetActive(isSeen);
}

}  // namespace

void MenuButtonBarX::OnFirstFrame() {
  IsNotchScreen = AlwaysActive || NotchScreenUtils::IsNotchScreen(GameOrientation);
  for (const auto* looks : {&SongListGos, &SocialGos, &OnlineGos}) ShowLook(*looks, IsNotchScreen);
  // Hiding comes before showing, so a button that is named in both groups ends up visible.
  for (const auto* button : {&btnSearchConl, &btnOnlineConl, &btnSonglistConl}) ShowButton(*button, false);
  for (const auto* button : {&SongList, &Social, &Online}) ShowButton(*button, true);
  if (!ActiveBarGo) return;
  // Only the image goes dark on a notched screen; its object is made active in both cases.
  ActiveBarGo->SetEnabled(!IsNotchScreen);
  ActiveBarGo->object().SetActive(true);
}

void MenuButtonBarX::SetTab(MergeSceneType type) {
  switch (type) {
    case MergeSceneType::SONGLIST: return OnSongListClick();
    case MergeSceneType::SOCIAL: return OnSocialClick();
    case MergeSceneType::ONLINE: return OnOnlineClick();
    case MergeSceneType::SEARCH: return OnSearchClick();
    default: return;
  }
}

// Both arguments are indices into the arrays below. They are separate because search has no
// animator here: it passes -1, which matches none and sets each "IsActive" to false, and 2, which
// brightens the online background.
void MenuButtonBarX::Choose(int animated, int bright) {
  if (!IsNotchScreen) return;
  const Ref<Animator>* const animators[] = {&SongListAnimator, &AnimSocialAnimator, &AnimOnlineAnimator};
  const Ref<Image>* const backgrounds[] = {&SongListBackground, &SocialBackground, &OnlineBackground};
  for (int i = 0; i < 3; ++i) {
    if (*animators[i]) (*animators[i])->SetBool("IsActive", i == animated);
    const Ref<Image>& background = *backgrounds[i];
    if (!background) continue;
    // The running fade has to end first, or two tweens would write the same alpha. The new one
    // starts from the alpha reached so far, so a quick change of tabs doesn't jump.
    KillTweens(*background);
    TweenNumber(*background, background->colour.a, i == bright ? kBrightTab : kDarkTab, kTabFades,
                [background](float alpha) { background->colour.a = alpha; });
  }
}

void MenuTopBarX::OnFirstFrame() {
  IsNotchScreen = NotchScreenUtils::IsNotchScreen(GameOrientation);
  ShowLook(GroupLevelGos, IsNotchScreen);
}

Routine MenuTouchEffect::Hold() {
  // Thirty rounds of 0.05 s watch the depth for about 1.5 s after each enabling, then the routine
  // ends. The camera is checked in each round, as it may go away between two of them.
  for (int i = 0; i < 30; ++i) {
    if (touchCamera && touchCamera->depth != 0) touchCamera->depth = 0;
    co_await Seconds(0.05f);
  }
}
