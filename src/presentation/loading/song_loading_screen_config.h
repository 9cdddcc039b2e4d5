#pragma once

#include "config/remote/config_blocks.h"
#include "engine/ui/graphic.h"
#include "ui/text/text_orv.h"

namespace Orvane {

// One of the pictures that keep the player company while something loads.
class LoadingIconView : public Component {
  DESCRIBED;

 public:
  void Init(const LoadingIconConfig& config);  // nothing changes while its picture isn't there
  void ChangeLabel(std::string_view text);
  void LoadImg(std::string_view imgName);

 private:
  Ref<Image> icon;
  Ref<SceneObject> labelContainer;
  Ref<TextOrv> label;
};

// Five of the thirty, the same until others are drawn.
class SongLoadingScreenConfig : public Component {
  DESCRIBED;

 public:
  // Those of the remote configuration instead, and whether they have come.
  void Init();
  static bool IsImagesReady();
  static const std::vector<int>& Icons();  // the numbers of the five
  static void RandomLoadingIcon();         // draws others

  void OnEnabled() override;

 private:
  std::vector<Ref<LoadingIconView>> iconviews;
  bool hasInit = false;
};

}  // namespace Orvane

enum class HintInScene : int32_t { MENU = 0, MAINGAME = 1 };

// Counts how often a hint was shown in a play.
class RandomHintLoadingMainGame : public Component {
  DESCRIBED;

 public:
  HintInScene hintInScene = HintInScene::MAINGAME;
  void OnEnabled() override;
};
class RandomHintLoadingMainGameUGUI : public RandomHintLoadingMainGame {};
