#pragma once

#include <functional>

#include "engine/data/ordered_map.h"
#include "engine/ui/controls.h"
#include "game.h"

namespace Orvane {

// One tab of a strip: lit while it is the chosen one.
class FilterTab : public Component {
 public:
  Colour _colorTextActive, _colorTextInActive;
  Ref<Image> _bg;
  Ref<Label> _text;

  void SetActive(bool isActive);
};

}  // namespace Orvane

// A strip of tabs, each as wide as its text. The chosen one moves into view.
class ScrollViewTabHome : public Component {
 public:
  using Tabs = engine::OrderedMap<std::string, std::string>;  // key to label

  std::function<void(const std::string& key)> OnClickFilterItemCB;  // another one was chosen
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> tabItemTemplate;

  void Init(const Tabs& tabs);
  void SetTabActiveByName(std::string_view key);  // tells nobody
  void OnClickFilterItem(int index);
  void OnClickFilterItemNameManual(std::string_view key) { OnClickFilterItem(IndexOf(key)); }

  int selectItemIndex() const { return selectItemIndex_; }  // -1 for none
  const std::vector<std::string>& keys() const { return keys_; }
  const std::vector<Ref<SceneObject>>& tabItemButton() const { return tabItemButton_; }

  void OnLocalize();
  void OnEnabled() override { OnLocalize(); }

 private:
  void MakeTabs();
  int IndexOf(std::string_view key) const;
  void RefreshLayout();
  Vec2 TargetPosition() const;

  Tabs tabs_;
  std::string language_;  // of their labels
  std::vector<std::string> keys_;
  std::vector<Ref<SceneObject>> tabItemButton_;
  int selectItemIndex_ = -1;
};
