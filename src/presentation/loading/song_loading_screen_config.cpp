/*
 * Fills the icon views of a loading screen, either with five numbered pictures drawn at random or
 * with the icons of the remote configuration. The draw is kept per run, so screens opened later
 * show the same five until RandomLoadingIcon replaces them. Each screen is filled once, by
 * whichever of OnEnabled and Init comes first. A small component beside them counts hints.
 */
#include "presentation/loading/song_loading_screen_config.h"

#include <numeric>

#include "base/game_const.h"
#include "catalogue/assets/image_factory.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "game.h"

using Orvane::LoadingIconView;
using Orvane::SongLoadingScreenConfig;

// None of these is marked as required, so the methods check each one before they use it.
DESCRIBE(LoadingIconView) {
  field("icon", &LoadingIconView::icon);
  field("labelContainer", &LoadingIconView::labelContainer);
  field("label", &LoadingIconView::label);
}
DESCRIBE(SongLoadingScreenConfig) {
  field("iconviews", &SongLoadingScreenConfig::iconviews);
}
DESCRIBE_ENUM(HintInScene) {
  value("MENU", HintInScene::MENU);
  value("MAINGAME", HintInScene::MAINGAME);
}
DESCRIBE(RandomHintLoadingMainGame) {
  field("hintInScene", &RandomHintLoadingMainGame::hintInScene);
}
DESCRIBE(RandomHintLoadingMainGameUGUI) {
  base<RandomHintLoadingMainGame>();
}

namespace {
struct DrawnIcons {
  std::vector<int> numbers = std::vector<int>(30);
  DrawnIcons() {
    constexpr size_t kShown = 5;
    // Numbers 1 to 30 are shuffled and the first five kept, so no picture comes twice in a draw.
    std::iota(numbers.begin(), numbers.end(), 1);
    Dice().Shuffle(numbers);
    numbers.resize(kShown);
  }
};
}  // namespace

void LoadingIconView::Init(const LoadingIconConfig& config) {
  if (!config.imageUrl.empty()) {
    // Leaves before the label changes too, so a new label never stands beside an old picture.
    if (!ImageFactory::Contains(config.imageUrl)) return;
    if (icon) icon->sprite = ImageFactory::GetWithoutCheck(config.imageUrl);
  }
  ChangeLabel(config.label);
}

void LoadingIconView::ChangeLabel(std::string_view text) {
  if (labelContainer) labelContainer->SetActive(!text.empty());
  if (label) label->SetText(text);
}

void LoadingIconView::LoadImg(std::string_view imgName) {
  const Ref<Sprite> picture = LoadResource<Sprite>(imgName);
  if (icon && picture) icon->sprite = picture;
}

void SongLoadingScreenConfig::OnEnabled() {
  if (std::exchange(hasInit, true)) return;
  const std::vector<int>& icons = Icons();
  // The shorter list sets the end: with five numbers and three views the last two numbers go
  // unused, and surplus views stay as they are.
  for (size_t i = 0; i < std::min(icons.size(), iconviews.size()); ++i)
    iconviews[i]->LoadImg("loading_screen_image/square" + std::to_string(icons[i]));
}

const std::vector<int>& SongLoadingScreenConfig::Icons() {
  return PerRun<DrawnIcons>().numbers;
}

void SongLoadingScreenConfig::RandomLoadingIcon() {
  // Screens that were already filled keep their pictures, since hasInit stops a second round.
  PerRun<DrawnIcons>() = DrawnIcons();
}

void SongLoadingScreenConfig::Init() {
  // The flag is set even if pictures are still missing, and a later call won't fill them in;
  // IsImagesReady tells beforehand whether they have come.
  if (std::exchange(hasInit, true)) return;
  const std::vector<LoadingIconConfig>& icons =
      ConfigManager::Instance()->configsFrb->loadingScreenConfig.icons;
  for (size_t i = 0; i < std::min(icons.size(), iconviews.size()); ++i) iconviews[i]->Init(icons[i]);
}

bool SongLoadingScreenConfig::IsImagesReady() {
  const std::vector<LoadingIconConfig>& icons =
      ConfigManager::Instance()->configsFrb->loadingScreenConfig.icons;
  const auto isReady = [](const LoadingIconConfig& icon) {
    return icon.imageUrl.empty() || ImageFactory::Contains(icon.imageUrl);
  };
  // An empty list has to be ruled out by itself, because all_of is true for it.
  return !icons.empty() && std::ranges::all_of(icons, isReady);
}

void RandomHintLoadingMainGame::OnEnabled() {
  if (hintInScene == HintInScene::MAINGAME) ++GameConst::Now().HINT_GAMEPLAY;
}
