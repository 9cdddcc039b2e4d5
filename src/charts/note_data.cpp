/*
 * Gives notes and their types the names by which the engine's describe layer knows them, and holds
 * the note's longer methods. The two tables and the struct in the header must be changed together.
 * ToString takes the name of the type from the enum table through EnumName. MoodCode reads the
 * dictionary that Clone empties, so a copy has no mood code even where its source had one.
 */
#include "charts/note_data.h"

#include "engine/data/describe.h"
#include "engine/data/text.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;

// The names are written out by hand, so an enumerator added in the header needs its own line here
// before EnumName can find it.
DESCRIBE_ENUM(NoteDataType) {
  value("Single", NoteDataType::Single);
  value("Multi", NoteDataType::Multi);
  value("Slash", NoteDataType::Slash);
  value("Shake", NoteDataType::Shake);
  value("Dual_Single", NoteDataType::Dual_Single);
  value("Dual_Multi", NoteDataType::Dual_Multi);
  value("Hold", NoteDataType::Hold);
  value("Slide", NoteDataType::Slide);
  value("Dual_Slide", NoteDataType::Dual_Slide);
  value("Multi_Sfx", NoteDataType::Multi_Sfx);
  value("Dual_Multi_Sfx", NoteDataType::Dual_Multi_Sfx);
  value("Companion_Tile", NoteDataType::Companion_Tile);
  value("Big_Tile", NoteDataType::Big_Tile);
  value("Single_Mood_Change", NoteDataType::Single_Mood_Change);
  value("Single_Flick", NoteDataType::Single_Flick);
  value("Dual_Single_Flick", NoteDataType::Dual_Single_Flick);
  value("Red_Tile_Single", NoteDataType::Red_Tile_Single);
  value("Red_Tile_Multi", NoteDataType::Red_Tile_Multi);
  value("Red_Tile_Dual_Single", NoteDataType::Red_Tile_Dual_Single);
  value("Red_Tile_Dual_Multi", NoteDataType::Red_Tile_Dual_Multi);
}

// Has a line for each data member but dataDic, so a mood code kept there doesn't travel with the
// described fields.
DESCRIBE(NoteData) {
  field("noteEvent", &NoteData::noteEvent);
  field("timeKeepSong", &NoteData::timeKeepSong);
  field("indexTrack", &NoteData::indexTrack);
  field("speedBegin", &NoteData::speedBegin);
  field("timeAppear", &NoteData::timeAppear);
  field("timeAppearScaleApplied", &NoteData::timeAppearScaleApplied);
  field("nodeID", &NoteData::nodeID);
  field("realDuration", &NoteData::realDuration);
  field("duration", &NoteData::duration);
  field("durationScaleApplied", &NoteData::durationScaleApplied);
  field("velocity", &NoteData::velocity);
  field("laneIndex", &NoteData::laneIndex);
  field("noteOrder", &NoteData::noteOrder);
  field("mood", &NoteData::mood);
  field("laneSlider", &NoteData::laneSlider);
  field("segmentLane", &NoteData::segmentLane);
  field("segmentMidi", &NoteData::segmentMidi);
  field("segmentDurationScaled", &NoteData::segmentDurationScaled);
  field("type", &NoteData::type);
  field("isLastNote", &NoteData::isLastNote);
  field("excludeFromRendering", &NoteData::excludeFromRendering);
  field("midiDuration", &NoteData::midiDuration);
  field("midiTimeOn", &NoteData::midiTimeOn);
  field("inCompanionPhase", &NoteData::inCompanionPhase);
  field("forceLanePos", &NoteData::forceLanePos);
  field("numberOfTap", &NoteData::numberOfTap);
  field("tutorial2_firstNote", &NoteData::tutorial2_firstNote);
}

// Looks the code up with find, which adds no entry to the map. A missing key and an entry that
// As<int>() gives no int for both end as nullopt.
std::optional<int> NoteData::MoodCode() const {
  const auto code = dataDic.find(MOOD_CODE);
  // The test against end() has to come first, since the end iterator must not be followed.
  const int* const mood = code == dataDic.end() ? nullptr : code->second.As<int>();
  return mood ? std::optional(*mood) : std::nullopt;
}

// Copies the whole note and then resets two members, so a field added later is carried over
// without a change here. The segment lists are held by value, so changing those of the copy leaves
// the source as it was.
std::shared_ptr<NoteData> NoteData::Clone() const {
  auto copy = std::make_shared<NoteData>(*this);
  copy->tutorial2_firstNote = false;
  copy->dataDic.clear();
  return copy;
}

// Shows a choice of fields for reading by eye. The lane is labelled stringIndex, and neither the
// segments nor the mood appear.
std::string NoteData::ToString() const {
  using engine::ToText;
  return "[NoteData] indexTrack: " + std::to_string(indexTrack) + " noteOrder: " + std::to_string(noteOrder) +
         " timeAppear: " + ToText(timeAppear) + " timeAppearScaleApplied: " + ToText(timeAppearScaleApplied) +
         " duration: " + ToText(duration) + " durationScaleApplied: " + ToText(durationScaleApplied) +
         " noteEvent: " + std::to_string(noteEvent) + " speedBegin: " + ToText(speedBegin) +
         " type: " + std::string(engine::EnumName(type)) + " nodeID: " + std::to_string(nodeID) +
         " stringIndex: " + std::to_string(laneIndex) + " timeKeepSong: " + ToText(timeKeepSong) +
         " isLastNote: " + (isLastNote ? "True" : "False");
}
