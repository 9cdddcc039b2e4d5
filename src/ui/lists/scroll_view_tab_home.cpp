/*
 * Builds one tab object for each key and label, and holds the keys, the objects and the chosen
 * index in the same order, so one index serves them all. Init and a change of language rebuild the
 * tabs; a click or a choice by name changes the index. RefreshLayout then lights the chosen tab
 * and scrolls the strip towards it. Init itself chooses none and doesn't refresh.
 */
#include "ui/lists/scroll_view_tab_home.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(Orvane::FilterTab) {
  using Orvane::FilterTab;
  field("_colorTextActive", &FilterTab::_colorTextActive);
  field("_colorTextInActive", &FilterTab::_colorTextInActive);
  field("_bg", &FilterTab::_bg).Required();
  field("_text", &FilterTab::_text).Required();
}
DESCRIBE(ScrollViewTabHome) {
  field("scrollRect", &ScrollViewTabHome::scrollRect).Required();
  field("tabItemTemplate", &ScrollViewTabHome::tabItemTemplate).Required();
  method("OnLocalize", &ScrollViewTabHome::OnLocalize);
}

namespace {

constexpr float kTabMargin = 44;  // of a label, both sides together
constexpr float kMoveTabs = 0.5f;

}  // namespace

void Orvane::FilterTab::SetActive(bool isActive) {
  _bg->object().SetActive(isActive);
  _text->colour = isActive ? _colorTextActive : _colorTextInActive;
}

void ScrollViewTabHome::Init(const Tabs& tabs) {
  tabs_ = tabs;
  selectItemIndex_ = -1;
  MakeTabs();
}

// The player may have chosen another language while they weren't seen.
void ScrollViewTabHome::OnLocalize() {
  // OnEnabled comes here too, perhaps before Init, when there are no tabs to rebuild. The chosen
  // index outlives a rebuild because the order of tabs_ is unchanged.
  if (keys_.empty() || language_ == Localization::language()) return;
  MakeTabs();
  RefreshLayout();
}

void ScrollViewTabHome::MakeTabs() {
  language_ = Localization::language();
  for (const Ref<SceneObject>& old : tabItemButton_) {
    if (old) Destroy(*old);
  }
  tabItemButton_.clear();
  keys_.clear();
  float width = 0;
  for (const auto& [key, label] : tabs_) {
    SceneObject& tab = Instantiate(*tabItemTemplate, scrollRect->content.Get());
    tab.SetActive(true);
    Label& text = *tab.Get<Orvane::FilterTab>()->_text;
    text.SetText(Localization::Get(label, label, false, false));
    UiRect& rect = RectOf(tab);
    rect.SetWidth(text.PreferredSize().x + kTabMargin);
    // The position is that of the pivot, not of the left edge: a tab 100 wide with pivot 0.5 that
    // begins at 80 stands at 130.
    rect.position.x = width + rect.Width() * rect.pivot.x;
    width += rect.Width();
    // The key is added further down, so the size is still this tab's own index, 0 for the first.
    tab.Get<Button>()->clicked.Add(this, [this, index = int(keys_.size())] { OnClickFilterItem(index); });
    keys_.push_back(key);
    tabItemButton_.emplace_back(tab);
  }
  RectOf(*scrollRect->content).SetWidth(width);
}

int ScrollViewTabHome::IndexOf(std::string_view key) const {
  const auto found = std::find(keys_.begin(), keys_.end(), key);
  return found == keys_.end() ? -1 : int(found - keys_.begin());
}

void ScrollViewTabHome::SetTabActiveByName(std::string_view key) {
  // An unknown key gives -1, which lights no tab and sends the strip back to its left end.
  selectItemIndex_ = IndexOf(key);
  RefreshLayout();
}

void ScrollViewTabHome::OnClickFilterItem(int index) {
  // This also drops the -1 that OnClickFilterItemNameManual passes on for an unknown key.
  if (index == selectItemIndex_ || index < 0 || size_t(index) >= keys_.size()) return;
  selectItemIndex_ = index;
  RefreshLayout();
  if (OnClickFilterItemCB) OnClickFilterItemCB(keys_[size_t(index)]);
}

void ScrollViewTabHome::RefreshLayout() {
  for (size_t i = 0; i < tabItemButton_.size(); ++i)
    tabItemButton_[i]->Get<Orvane::FilterTab>()->SetActive(int(i) == selectItemIndex_);
  // A move still under way would otherwise pull the strip towards the former tab at the same time.
  KillTweens(*this);
  TweenNumber(*this, scrollRect->Position().x, TargetPosition().x, kMoveTabs, [this](float x) {
    scrollRect->SetPosition({x, 1});
  });
}

// With the chosen tab in the middle, as far as the strip's ends let it.
Vec2 ScrollViewTabHome::TargetPosition() const {
  const float view = RectOf(scrollRect->object()).Width(), room = RectOf(*scrollRect->content).Width() - view;
  // Room is the divisor below, so a strip that fits its window has to leave here.
  if (selectItemIndex_ < 0 || room <= 0) return {0, 1};
  const UiRect& tab = RectOf(*tabItemButton_[size_t(selectItemIndex_)]);
  const float middle = tab.position.x + tab.Width() * (0.5f - tab.pivot.x);
  // With a view of 300 and a content of 900, a middle at 450 gives (450 - 150) / 600 = 0.5. One at
  // 100 would give less than 0 and is held at the left end.
  return {std::clamp((middle - view / 2) / room, 0.0f, 1.0f), 1};
}
