/*
 * Shows the week's songs as a row of records with a dot for each, and suggests a preview of the
 * one in the middle. SetUpElement builds the cells and dots and hands their names to the scroll
 * view, which then drives everything through Place: positions, sizes, dots and the active song.
 * Arrows and touches move nothing themselves but ask the scroll view for a page. OnFrame turns the
 * active disc and waits for the row to rest before the preview.
 */
#include "liveops/weekly/weekly_challenge_carousel.h"

#include "audio/play_song_preview_manager.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/scene/scenes.h"
#include "navigation/view_stack/sv_root.h"

using namespace Orvane;

DESCRIBE(WeeklyChallengeSongUGUI) {
  using Record = WeeklyChallengeSongUGUI;
  field("_coverImage", &Record::_coverImage).Required();
  field("_difficultyBorder", &Record::_difficultyBorder).Required();
  field("disc", &Record::disc).Required();
  method("OnSongCardButtonClick", &Record::OnSongCardButtonClick);
}
DESCRIBE(WeeklyChallengeCarouselView) {
  using Carousel = WeeklyChallengeCarouselView;
  field("song", &Carousel::song).Required();
  field("dot", &Carousel::dot).Required();
  field("pages", &Carousel::pages).Required();
  method("ScrollLeft", &Carousel::ScrollLeft);
  method("ScrollRight", &Carousel::ScrollRight);
}

namespace Orvane {
namespace {

constexpr float kStep = 0.1f, kRestUntilHeard = 0.2f;  // seconds
// At -72 degrees a second a disc takes 5 seconds to go round.
constexpr float kLarge = 1.4f, kTurn = -72;            // degrees a second
constexpr float kBetween = 164, kRoomOfLarge = 34;     // layout units

}  // namespace

void WeeklyChallengeSongUGUI::Refresh(const WeeklyChallengeSongData& song) {
  constexpr const char* kLevels[] = {"", "easy", "normal", "hard", "expert", "master", "hell"};
  _songConfig = song;
  const auto level = std::ranges::find(kLevels, ToLower(song.SongData->typeSong));
  const auto& borders = WeeklyChallengeController::AssetConfig().DifficultyBorderSprites;
  // The place in kLevels is the index of the border: "Hard" is lowered to "hard" and gives 3. An
  // unknown level takes 0. The order must match DifficultyBorderSprites, and where that list is
  // too short the old sprite stays.
  const size_t border = level == std::end(kLevels) ? 0 : size_t(level - kLevels);
  if (border < borders.size()) _difficultyBorder->sprite = borders[border];
  _coverImage->Show(song.SongData);
}

void WeeklyChallengeSongUGUI::SetState(float share) {
  // Half way, at 0.5, a record has the scale 1.2.
  object().SetLocalScale(1 + (kLarge - 1) * share);
}

// ---- All of them

void WeeklyChallengeCarouselView::SetUpElement(const std::vector<WeeklyChallengeSongData>& songs, int first) {
  // Meant for one call per view: cells and dots are appended to those already there, while the
  // names would start again at 0.
  std::vector<std::string> names;
  for (const WeeklyChallengeSongData& data : songs) {
    SceneObject& cell = Instantiate(*song, song->parent());
    cell.SetName(std::to_string(names.size()));
    names.push_back(cell.name());
    cell.SetActive(true);
    WeeklyChallengeSongUGUI& record = *cell.Get<WeeklyChallengeSongUGUI>();
    record.Refresh(data);
    record.OnSongItemClick.Add(this, &WeeklyChallengeCarouselView::OnCarouselItemClick);
    _carouselCells.emplace_back(record);
    pages->AddChild(cell.Get<VisualState>());
    SceneObject& mark = Instantiate(*dot, dot->parent());
    mark.SetActive(true);
    dots_.emplace_back(mark.Get<Image>());
  }
  // Place indexes cells and dots, so both are filled before the scroll view begins to report. It
  // listens before the first scroll, or that one would choose no song.
  pages->OnProgressChanged.Add(this, &WeeklyChallengeCarouselView::Place);
  pages->OnDragging.Add(this, &WeeklyChallengeCarouselView::OnDragging);
  pages->Init(names);
  ScrollToIndex(first);
}

SongRow WeeklyChallengeCarouselView::ActiveSong() const {
  return active_ < 0 ? nullptr : _carouselCells[size_t(active_)]->SongData();
}

void WeeklyChallengeCarouselView::ScrollToIndex(int index) {
  if (_carouselCells.empty()) return;
  index = std::clamp(index, 0, int(_carouselCells.size()) - 1);
  // 0.1 seconds for each step, so from 1 to 4 takes 0.3. The least is one step, which also covers
  // an arrow pressed at either end, where the clamp leaves the index unchanged.
  pages->SetPage(index, kStep * float(std::max(std::abs(index - active_), 1)));
}

void WeeklyChallengeCarouselView::OnCarouselItemClick(WeeklyChallengeSongUGUI* pressed) {
  // Lifting the finger after a swipe can also press the record below it. That press is swallowed,
  // and the flag with it.
  if (std::exchange(wasDragged_, false)) return;
  const auto place = std::ranges::find(_carouselCells, pressed, &Ref<WeeklyChallengeSongUGUI>::Get);
  // A touch moves one step toward the pressed record, however far away it is. The active one
  // itself counts as right and leads to the next.
  place - _carouselCells.begin() >= active_ ? ScrollRight() : ScrollLeft();
}

void WeeklyChallengeCarouselView::Place(float progress) {
  const int nearest = int(std::lround(progress));
  for (int i = 0; i < int(_carouselCells.size()); ++i) {
    const float way = float(i) - progress;
    SceneObject& cell = _carouselCells[size_t(i)]->object();
    // The clamp makes room beside the large record gradually. At progress 1.25 cell 2 is 0.75 away
    // and lies at 123 + 25.5 = 148.5, with scale 1.1, while cell 3 has the full 34 added.
    RectOf(cell).position.x = kBetween * way + kRoomOfLarge * std::clamp(way, -1.0f, 1.0f);
    _carouselCells[size_t(i)]->SetState(std::max(1 - std::abs(way), 0.0f));
    dots_[size_t(i)]->colour.a = i == nearest ? 1 : 0.35f;
  }
  // Set again at every movement, so the wait for the preview starts when the last one is over.
  restsSince_ = Time().GameTime();
  // Place runs many times during one scroll, but listeners hear just of a change of song.
  if (std::exchange(active_, nearest) == nearest) return;
  isHeard_ = false;
  OnActiveCellChanged(ActiveSong());
}

// The chosen one turns, and is heard once it has come to rest. What lies over the screen keeps swipes to
// itself.
void WeeklyChallengeCarouselView::OnFrame() {
  pages->SetLock(SV_Root::Instance()->HavePopup());
  if (Fingers().empty()) wasDragged_ = false;
  if (active_ < 0) return;
  SceneObject& disc = *_carouselCells[size_t(active_)]->disc;
  disc.SetLocalRotation(disc.LocalRotation() + kTurn * Time().DeltaTime());
  // Nothing is suggested while a popup locks the row. The rest is 0.2 seconds, which keeps songs
  // that are merely passed from being heard.
  if (isHeard_ || pages->lockScroll || Time().GameTime() < restsSince_ + kRestUntilHeard) return;
  isHeard_ = true;
  if (const SongRow song = ActiveSong()) PlaySongPreviewManager::Instance()->Suggest(song);
}

void WeeklyChallengeCarouselView::OnDisabled() {
  // Lets the preview be suggested again when the view comes back with the same song.
  isHeard_ = false;
}

}  // namespace Orvane
