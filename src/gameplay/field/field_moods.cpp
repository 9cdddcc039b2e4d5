#include "charts/midi_generator_new.h"
#include "gameplay/field/game_play_core.h"

// A song's chart may say when its mood changes. Rooms, tiles and sounds follow; whoever wants to know listens
// to MoodChange.

void GamePlayCore::BeginMoods() {
  nextMood_ = 0;
  MessageBus::Announce(Message(MessageBusType::MoodChange, 0));
}

void GamePlayCore::AnnounceMoods() {
  const std::vector<MoodChange>& moods = MidiGeneratorNew::played().moodMapListNew;
  if (nextMood_ >= moods.size() || IsInTutorial()) return;
  const MoodChange& next = moods[nextMood_];
  if (fieldTime_ * currentScale_ < next.time - windowStart_) return;
  ++nextMood_;
  MessageBus::Announce(Message(MessageBusType::MoodChange, next.mood));
}
