/*
 * Leads a song from its MIDI bytes to the notes on the field. Parse works from the bytes and a
 * ChartTask and puts what it finds, faults included, into a ParsedChart; Apply then writes that to
 * the song and to the shared PlayedChart. GenerateNotes does both and reports through the
 * callbacks. A JSON text inside the file may override the song's own values, and ReadNotes picks
 * the parser by the tracks and the note time unit.
 */
#include "charts/midi_generator_new.h"

#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "catalogue/song_sections.h"
#include "charts/midi/midi_parser.h"
#include "charts/midi/old_format.h"
#include "charts/midi/tempo_map.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"

namespace {

constexpr float kFinestTimeUnit = 0.1f;  // milliseconds; up to it a chart is read in the old format

// By the number of sharps, from seven flats on.
constexpr const char* MajorKey[] = {"Cb", "Gb", "Db", "Ab", "Eb", "Bb", "F", "C",
                                    "G",  "D",  "A",  "E",  "B",  "F#", "C#"};
constexpr const char* MinorKey[] = {"Ab", "Eb", "Bb", "F",  "C",  "G",  "D", "A",
                                    "E",  "B",  "F#", "C#", "G#", "D#", "A#"};

// The elements that this player meets by now.
ChartSwitches SwitchesOfPlayer() {
  NewGameplayConfig& config = ConfigManager::Instance()->configsFrb->MusicalizationConfig();
  ChartSwitches switches;
  switches.Intensity = config.Intensity().IsEnable();
  switches.CompanionTile = config.CompanionTile().IsEnable();
  switches.SliderTile = config.SliderTile().IsEnable();
  switches.BigTile = config.BigTile().IsEnable();
  switches.LongDotTile = config.LongDotTile().IsEnable();
  switches.TempoFollow = config.TempoFollow().IsEnable();
  switches.MoodChange = config.MoodChange().IsEnable();
  switches.WavyAndFlickNote =
      Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->WavyAndFlickNote.IsEnabled();
  // Either source is enough to force it.
  switches.forceMotif = config.forceFullMotif || ABTestManager::Instance()->ABTestKVB().forceMotif;
  return switches;
}

// Other texts are passed over in silence. With several headers in one file the later ones are laid
// over the earlier ones.
void ReadHeader(const std::string& text, std::optional<MidiJsonHeader>& header) {
  if (!Trim(text).starts_with('{')) return;
  const Json::Parsed json = Json::Parse(text);
  MidiJsonHeader read;
  if (!json || !ReadJson(json.value, read)) return;
  if (!header) header.emplace();
  // The two flags are replaced by each header, since a false can't be told from a missing value.
  header->isCrypto = read.isCrypto;
  header->isChangePitch = read.isChangePitch;
  // For the rest a zero or an empty string means that the header doesn't say, so an earlier value
  // stays.
  const auto take = [&](auto MidiJsonHeader::*member) {
    if (read.*member != std::remove_cvref_t<decltype(read.*member)>()) (*header).*member = read.*member;
  };
  take(&MidiJsonHeader::gameSpeedIncrease);
  take(&MidiJsonHeader::str_SongClip);
  take(&MidiJsonHeader::str_SongSpeed);
  take(&MidiJsonHeader::beginDistanceBySecond);
  take(&MidiJsonHeader::addExtraDistance);
  take(&MidiJsonHeader::noteTimeUnit);
}

// Called in the order of the tracks: the last name and the last tempo stay, while texts, times and
// keys are collected.
void ReadMetaEvent(const MidiEvent& event, ParsedChart& chart) {
  using Kind = MidiEvent::Kind;
  if (event.kind == Kind::Text) {
    chart.about.texts.push_back(event.text);
    ReadHeader(event.text, chart.header);
  } else if (event.kind == Kind::TrackName) {
    chart.about.name = event.text;
  } else if (event.kind == Kind::Tempo && event.microsecondsPerQuarter > 0) {
    chart.beatsPerMinute = int(Round(60000000.0 / event.microsecondsPerQuarter));
  } else if (event.kind == Kind::TimeSignature && event.denominatorPower < 31) {
    chart.about.times.push_back({event.numerator, 1 << event.denominatorPower});
  } else if (event.kind == Kind::KeySignature && std::abs(event.sharps) <= 7) {
    chart.about.keys.push_back(
        {(event.minor ? MinorKey : MajorKey)[event.sharps + 7], event.minor ? "Minor" : "Major"});
  }
}

// By the shorter way.
float PitchFromC(const std::string& key) {
  static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G above C
  const int root = kSteps[key[0] - 'A'] + int(key.ends_with('#')) - int(key.size() > 1 && key.ends_with('b'));
  // More than six semitones up become fewer down: "Eb" is 3 and gives about 1.19, "Ab" is 8, so
  // -4, and gives about 0.79.
  return std::exp2(float(root > 6 ? root - 12 : root) / 12);
}

// Takes the beats from the chart, so ReadMetaEvent must have seen this tempo first.
std::string Told(const MidiEvent& tempo, const MidiFile& file, const ParsedChart& chart) {
  return std::to_string(chart.beatsPerMinute) + " beats a minute, " +
         std::to_string(tempo.microsecondsPerQuarter) + " microseconds a quarter, " +
         ToText(TempoMap::SecondsPerTick(tempo, file.ticksPerQuarter)) + " seconds a tick, " +
         std::to_string(file.ticksPerQuarter) + " ticks a quarter";
}

// What the header says goes before the song's row.
void ApplyHeader(const MidiJsonHeader& header, ChartTask& task) {
  if (header.beginDistanceBySecond != 0) task.beginDistanceBySecond = header.beginDistanceBySecond;
  if (header.noteTimeUnit != 0) task.noteTimeUnit = header.noteTimeUnit;
  SongSections& sections = task.sections;
  if (!header.str_SongClip.empty())
    sections.starts = ConfigSongDataItem::GetListFloatFromString(header.str_SongClip);
  if (!header.str_SongSpeed.empty())
    sections.speeds = ConfigSongDataItem::GetSpeedsFromString(header.str_SongSpeed);
}

// The task is a copy, so what the header overrides doesn't reach the caller's.
void ReadNotes(const MidiFile& file, ChartTask task, ParsedChart& chart) {
  MidiEvents metaEvents;
  for (const MidiTrack& track : file.tracks) {
    for (const MidiEvent& event : track.events) {
      // Whatever is no channel event goes in, exclusive messages too, track after track and not by
      // tick.
      if (!event.IsChannel()) metaEvents.push_back(&event);
    }
  }
  chart.log.push_back("Tempo events");
  for (const MidiEvent* event : metaEvents) {
    ReadMetaEvent(*event, chart);
    if (event->kind == MidiEvent::Kind::Tempo) chart.log.push_back(Told(*event, file, chart));
  }
  if (chart.header) ApplyHeader(*chart.header, task);
  SongSections& sections = task.sections;
  // After the header, which may have replaced both lists.
  sections.scaledStarts = ScaledSectionStarts(sections.starts, sections.speeds);

  const ChartTracks tracks(file);
  // Stays empty without a main track, and Apply then leaves the value in play as it is.
  if (tracks.mainTrack) chart.canMovePerfectLine = !tracks.isMain2;
  const ChartSource source{file, tracks, metaEvents, task};
  // The negation sends a NaN to the old format as well.
  const bool isOld = !tracks.mainTrack || !(task.noteTimeUnit > kFinestTimeUnit);
  try {
    // One speed is needed even without section starts; three starts need three speeds.
    if (sections.speeds.size() < std::max<size_t>(1, sections.starts.size()))
      throw ChartFault("the song has more sections than speeds");
    if (isOld) {
      ParseDataOld(source, chart);
    } else if (tracks.isMain2) {
      MidiParserMainTrack2(source).ParseDataME(chart);
    } else {
      MidiParserDefault(source).ParseDataME(chart);
    }
  } catch (const ChartFault& fault) {
    chart.error = (isOld ? "ParseOld: exception: " : "ParseME: exception: ") + std::string(fault.what());
  }
}

}  // namespace

void MidiGeneratorNew::GenerateNotes(std::string_view source, ConfigSongDataItem* songItem,
                                     const OnProgress& onProgress, const OnComplete& onComplete,
                                     const OnError& onError) {
  // None of the callbacks is called in this case.
  if (!songItem) return LogError("GenerateNotes => songItem is NULL.");
  const ParsedChart chart = Parse(source, TaskOf(*songItem));
  // Before the error is looked at, so the header's values and the log lines get through even if
  // the notes can't be read.
  Apply(chart, *songItem);
  if (!chart.error.empty()) {
    if (onError) onError(chart.error);
    return;
  }
  if (onProgress) onProgress(1, chart.unordered);
  if (onComplete) onComplete(chart.notes, chart.speeds);
}

ChartTask MidiGeneratorNew::PlainTaskOf(const ConfigSongDataItem& song) {
  ChartTask task;
  // The scaled starts stay empty here; ReadNotes works them out once the header has had its say.
  task.sections = {song.SongTrackClip(), song.SongTrackSpeed(), {}};
  task.noteTimeUnit = song.noteTimeUnit;
  task.startTime = song.startTime;
  task.endTime = song.endTime;
  task.beginDistanceBySecond = song.beginDistanceBySecond;
  return task;
}

ChartTask MidiGeneratorNew::TaskOf(const ConfigSongDataItem& song) {
  ChartTask task = PlainTaskOf(song);
  task.switches = SwitchesOfPlayer();
  task.tutorialsSeen = preferences().GetInt(PreferenceKey::kSeenTiles);
  // Drawn anew for each task, and it decides the lanes of an old chart. For the same lanes again,
  // Parse needs the same seed.
  task.seed = Dice().Next();
  return task;
}

ParsedChart MidiGeneratorNew::Parse(std::string_view bytes, ChartTask task) {
  ParsedChart chart;
  if (bytes.empty()) {
    chart.error = "BeginParse: MIDI file is empty";
    return chart;
  }
  std::string fault;
  const std::optional<MidiFile> file = MidiFile::Read(bytes, &fault);
  if (!file) {
    chart.error = "Midi Failed to Load!";
    // The cause goes to the log, while the caller gets the general message.
    LogError(chart.error + ": " + fault);
    return chart;
  }
  ReadNotes(*file, std::move(task), chart);
  return chart;
}

// The order matters: the header and the key count even for a chart with an error, the rest
// doesn't.
void MidiGeneratorNew::Apply(const ParsedChart& chart, ConfigSongDataItem& song) {
  for (const std::string& line : chart.log) LogV2::Log(LogV2Type::NOTE_GENERIATOR_META, line);
  if (const auto& header = chart.header) {
    song.isCrypto = header->isCrypto;
    song.isChangePitch = header->isChangePitch;
    if (header->gameSpeedIncrease != 0) song.gameSpeedIncrease = header->gameSpeedIncrease;
    if (header->beginDistanceBySecond != 0) song.beginDistanceBySecond = header->beginDistanceBySecond;
    if (header->addExtraDistance != 0) song.addExtraDistance = header->addExtraDistance;
    if (header->noteTimeUnit != 0) song.noteTimeUnit = header->noteTimeUnit;
    if (!header->str_SongClip.empty()) song.UpdateSongTrackClip(header->str_SongClip);
    if (!header->str_SongSpeed.empty()) song.UpdateSongSpeed(header->str_SongSpeed);
    song.UpdateSongTrackScale();
  }
  PlayedChart& played = MidiGeneratorNew::played();
  if (chart.canMovePerfectLine) played.canMovePerfectLine = *chart.canMovePerfectLine;
  // The first key signature counts; without one the pitch stays at 1.
  played.pitchFromC = chart.about.keys.empty() ? 1 : PitchFromC(chart.about.keys.front().key);
  // From here on the values of the chart played before stay in place if this one failed.
  if (!chart.error.empty()) return;
  played.tickPerTile = chart.tickPerTile;
  played.moodMapListNew = chart.moods;
  played.checkOverlappedNotes = true;
  played.music_tut = chart.music_tut.value_or(0);
  played.SongBPM = chart.beatsPerMinute;
}

// Clears both speeds first, so a song keeps none from an earlier chart, and then sets at most one
// of them.
void MidiGeneratorNew::SetSpeeds(const std::optional<SpeedList>& speeds, ConfigSongDataItem& song) {
  song.speedByTempo = nullptr;
  song.speedByRiveZod = 0;
  if (!speeds || speeds->empty()) return;
  const SpeedPoint first = speeds->front();
  // A negative time is the mark of SetTileUnit, whose entry holds beats a minute. Times from
  // FindSpeeds begin at 0.
  if (first.time < 0) {
    // As for a begin distance of that size. It doesn't become one: the next parse takes it for ticks.
    constexpr float kDistancePerBeat = 15.75f, kOldReferenceSpeed = 1900;
    // 120 beats give 120 * 15.75 / 1900, about 0.995, so a little under four tile lengths.
    song.speedByRiveZod = SIZE_Y_TILE * 4 * (first.speed * kDistancePerBeat / kOldReferenceSpeed);
  } else if (first.speed > 0) {
    song.speedByTempo = std::make_shared<SpeedList>(*speeds);
  }
}
