#include "audio/dsp_helper.h"
#include "charts/midi_generator_new.h"
#include "config/framework/game_config_manager.h"
#include "gameplay/field/game_play_core.h"

// A song's chart may say when its mood changes. Rooms, tiles and sounds follow; whoever wants to know listens
// to MoodChange.

namespace {

// The note of a change may lie that far from it, in seconds of the song.
constexpr float kMoodBefore = 0.1f, kMoodAfter = 0.5f;
constexpr float kMoodAround = 2;  // seconds to each side whose loudness counts

const std::vector<MoodChange>& ChartMoods() {
  return MidiGeneratorNew::played().moodMapListNew;
}

}  // namespace

// How loud the song is around each note that begins a mood; measured on a worker.
struct GamePlayCore::MoodLevels {
  struct Level {
    float time, decibels;
  };
  std::vector<Level> levels;
  bool isMeasured = false;
};

// Marks the notes on which a mood begins, and measures the song around them: what they sound like when they
// are played is to lie just below it.
void GamePlayCore::SetupMoodChangeNotes() {
  _songAveragedBs.reset();
  if (!Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->MoodChangeVFX.IsEnabled()) return;
  const auto measured = _songAveragedBs = std::make_shared<MoodLevels>();
  for (const MoodChange& change : ChartMoods()) {
    const float due = change.time - windowStart_;
    const auto note = std::ranges::find_if(
        noteDatas, [due](const auto& other) { return other->timeAppearScaleApplied >= due - kMoodBefore; });
    if (note == noteDatas.end() || (*note)->timeAppearScaleApplied > due + kMoodAfter) continue;
    (*note)->dataDic[Cantrel::NoteData::MOOD_CODE] = change.mood;
    measured->levels.push_back({(*note)->timeAppearScaleApplied, 0});
  }
  const std::shared_ptr<const SoundData> sound = SongSound();
  if (!sound || measured->levels.empty()) return;
  const auto measure = [sound, measured, start = windowStart_] {
    for (MoodLevels::Level& level : measured->levels) {
      const float middle = start + level.time;
      level.decibels =
          Norq::Gdk::DSPHelper::CalculateAverageDB(*sound, middle - kMoodAround, middle + kMoodAround);
    }
    std::erase_if(measured->levels, [](const auto& level) { return !std::isfinite(level.decibels); });
  };
  RunInBackground(measure, [measured] { measured->isMeasured = !measured->levels.empty(); });
}

float GamePlayCore::CurrengSongAVGdB() const {
  if (!_songAveragedBs || !_songAveragedBs->isMeasured) return std::numeric_limits<float>::quiet_NaN();
  const float now = float(fieldTime_ * currentScale_);
  const auto away = [now](const MoodLevels::Level& level) { return std::abs(level.time - now); };
  return std::ranges::min_element(_songAveragedBs->levels, {}, away)->decibels;
}

std::vector<Cantrel::NoteRange> GamePlayCore::FindMoodRange(int mood) const {
  const std::vector<MoodChange>& moods = ChartMoods();
  std::vector<Cantrel::NoteRange> ranges;
  for (size_t i = 0; i < moods.size(); ++i) {
    if (moods[i].mood != mood) continue;
    const float from = moods[i].time - windowStart_ - kMoodBefore;
    while (i + 1 < moods.size() && moods[i + 1].mood == mood) ++i;
    const float to = i + 1 < moods.size() ? moods[i + 1].time - windowStart_ - kMoodBefore
                                          : std::numeric_limits<float>::max();
    std::optional<Cantrel::NoteRange> range;
    for (const auto& note : noteDatas) {
      if (note->timeAppearScaleApplied < from || note->timeAppearScaleApplied >= to) continue;
      if (!range) range = {note->timeAppear, note->timeAppear};
      range->to = note->timeAppear;
    }
    if (range) ranges.push_back(*range);
  }
  return ranges;
}

void GamePlayCore::BeginMoods() {
  nextMood_ = 0;
  MessageBus::Announce(Message(MessageBusType::MoodChange, 0));
}

void GamePlayCore::AnnounceMoods() {
  const std::vector<MoodChange>& moods = ChartMoods();
  if (nextMood_ >= moods.size() || IsInTutorial()) return;
  const MoodChange& next = moods[nextMood_];
  if (fieldTime_ * currentScale_ < next.time - windowStart_) return;
  ++nextMood_;
  MessageBus::Announce(Message(MessageBusType::MoodChange, next.mood));
}
