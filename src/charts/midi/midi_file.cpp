/*
 * Turns the bytes of a MIDI file into tracks of events and back. Reading cuts the bytes into
 * chunks and gives each track chunk a Reader of its own, so no length inside a track can reach
 * beyond it. Damage is thrown as a runtime_error deep inside and becomes an empty result in
 * MidiFile::Read. Reading sums the distances between events into ticks; writing sorts by tick and
 * takes the distances anew, so it ignores an event's `delta`. Some kinds that are read, such as
 * OtherChannel, make Write throw.
 */
#include "charts/midi/midi_file.h"

#include <algorithm>
#include <stdexcept>

namespace {

// The most that four groups of seven bits hold. As no tick read goes beyond it, the distance
// between two ticks of a track fits WriteVariable.
constexpr uint32_t kMaxTick = 0x0FFFFFFF;

// Walks bytes that may end anywhere.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : bytes_(bytes) {}
  bool AtEnd() const { return at_ == bytes_.size(); }
  size_t Left() const { return bytes_.size() - at_; }
  uint8_t Byte() {
    if (AtEnd()) throw std::runtime_error("the file ends too early");
    return uint8_t(bytes_[at_++]);
  }
  // At the end it gives 0, which has no status bit, so ReadTrack goes on and fails in its own
  // checks.
  uint8_t Peek() const { return AtEnd() ? 0 : uint8_t(bytes_[at_]); }
  // The highest byte comes first: 07 A1 20 gives 500000. More than four bytes would push the first
  // ones out of the value.
  uint32_t Number(int size) {
    uint32_t value = 0;
    while (size-- > 0) value = value << 8 | Byte();
    return value;
  }
  // Seven bits a byte, the highest group first; a set top bit says that another byte follows. 81
  // 48 gives 1 * 128 + 72 = 200.
  uint32_t Variable() {
    uint32_t value = 0;
    for (int i = 0; i < 4; ++i) {
      uint8_t byte = Byte();
      value = value << 7 | (byte & 0x7F);
      if (!(byte & 0x80)) return value;
    }
    throw std::runtime_error("a number has more than four bytes");
  }
  std::string_view Take(size_t size) {
    // Compared with what is left instead of added to `at_`, so a huge length can't overflow. The
    // view returned points into the caller's bytes.
    if (size > Left()) throw std::runtime_error("a length goes beyond the end");
    std::string_view taken = bytes_.substr(at_, size);
    at_ += size;
    return taken;
  }

 private:
  std::string_view bytes_;
  size_t at_ = 0;
};

void ReadMeta(Reader& in, MidiEvent& event, bool& ended) {
  using Kind = MidiEvent::Kind;
  uint8_t type = in.Byte();
  // The whole payload is taken before its type is looked at, so `in` stands at the next event even
  // if the type is unknown. A payload too short for its type stays OtherMeta, and surplus bytes
  // are dropped.
  Reader data(in.Take(in.Variable()));
  event.kind = Kind::OtherMeta;
  if (type == 0x2F) {
    ended = true;
  } else if (type == 0x01 || type == 0x03) {
    event.kind = type == 0x01 ? Kind::Text : Kind::TrackName;
    event.text = data.Take(data.Left());
  } else if (type == 0x51 && data.Left() >= 3) {
    event.kind = Kind::Tempo;
    event.microsecondsPerQuarter = data.Number(3);
  } else if (type == 0x58 && data.Left() >= 2) {
    event.kind = Kind::TimeSignature;
    event.numerator = data.Byte();
    event.denominatorPower = data.Byte();
  } else if (type == 0x59 && data.Left() >= 2) {
    event.kind = Kind::KeySignature;
    // The byte is signed: FD is -3, three flats.
    event.sharps = int8_t(data.Byte());
    event.minor = data.Byte() != 0;
  }
}

// Ends at the end-of-track event or with the bytes, so a track without that event is accepted.
// `in` is a copy, and what follows the end event isn't read.
MidiTrack ReadTrack(Reader in) {
  using Kind = MidiEvent::Kind;
  MidiTrack track;
  uint32_t tick = 0;
  uint8_t running = 0;
  for (bool ended = false; !ended && !in.AtEnd();) {
    MidiEvent event;
    event.delta = in.Variable();
    // Checked against the room that is left, since the sum itself could wrap.
    if (event.delta > kMaxTick - tick) throw std::runtime_error("a track is too long");
    event.tick = tick += event.delta;
    uint8_t status = running;
    // A byte without the top bit is already data: it stays unread, and the event takes the status
    // of the channel event before it.
    if (in.Peek() & 0x80) status = in.Byte();
    if (status == 0xFF) {
      ReadMeta(in, event, ended);
      // Meta and exclusive events end the running status. A data byte right after one then finds
      // status 0 and is refused.
      running = 0;
    } else if (status == 0xF0 || status == 0xF7) {
      event.kind = Kind::SystemExclusive;
      in.Take(in.Variable());
      running = 0;
    } else if (status >= 0x80 && status < 0xF0) {
      running = status;
      int message = status >> 4;
      event.note = in.Byte();
      // Program changes and channel pressure have one data byte. Reading a second would swallow
      // the start of the next event.
      if (message != 0xC && message != 0xD) event.velocity = in.Byte();
      if ((event.note | event.velocity) & 0x80) throw std::runtime_error("a data byte is out of range");
      event.kind = message == 0x8 || (message == 0x9 && event.velocity == 0) ? Kind::NoteOff
                   : message == 0x9                                          ? Kind::NoteOn
                                                                             : Kind::OtherChannel;
    } else {
      throw std::runtime_error("an event has no status");
    }
    if (event.kind == Kind::TrackName && track.name.empty()) track.name = event.text;
    // The end event isn't kept, as Write adds its own.
    if (!ended) track.events.push_back(std::move(event));
  }
  return track;
}

void WriteNumber(std::string& out, uint32_t value, int size) {
  while (size-- > 0) out += char(value >> (8 * size));
}

// A group is written once the value reaches it, so zeros inside the number stay and leading ones
// go: 200 becomes 81 48. Bits above the 28th are lost.
void WriteVariable(std::string& out, uint32_t value) {
  for (int shift = 21; shift > 0; shift -= 7) {
    if (value >> shift) out += char(0x80 | (value >> shift & 0x7F));
  }
  out += char(value & 0x7F);
}

void WriteMeta(std::string& out, int type, std::string_view data) {
  out += '\xFF';
  out += char(type);
  WriteVariable(out, uint32_t(data.size()));
  out += data;
}

void WriteEvent(std::string& out, const MidiEvent& event) {
  using Kind = MidiEvent::Kind;
  std::string data;
  switch (event.kind) {
    case Kind::NoteOn:
    case Kind::NoteOff:
      // Events don't keep their channel, so notes go out on the first one, each with its full
      // status byte.
      out += event.kind == Kind::NoteOn ? '\x90' : '\x80';
      out += char(event.note);
      out += char(event.velocity);
      break;
    case Kind::Text: WriteMeta(out, 0x01, event.text); break;
    case Kind::TrackName: WriteMeta(out, 0x03, event.text); break;
    case Kind::Tempo:
      WriteNumber(data, event.microsecondsPerQuarter, 3);
      WriteMeta(out, 0x51, data);
      break;
    case Kind::TimeSignature:
      data = {char(event.numerator), char(event.denominatorPower), 24, 8};
      WriteMeta(out, 0x58, data);
      break;
    case Kind::KeySignature:
      data = {char(event.sharps), char(event.minor)};
      WriteMeta(out, 0x59, data);
      break;
    default: throw std::logic_error("this kind of event isn't written");
  }
}

}  // namespace

// Note and velocity are cut to a byte here, and nothing checks that they stay below 128, as a data
// byte must.
MidiEvent MidiEvent::On(uint32_t tick, int note, int velocity) {
  MidiEvent event;
  event.tick = tick;
  event.kind = Kind::NoteOn;
  event.note = uint8_t(note);
  event.velocity = uint8_t(velocity);
  return event;
}

MidiEvent MidiEvent::Off(uint32_t tick, int note) {
  MidiEvent event = On(tick, note, 0);
  event.kind = Kind::NoteOff;
  return event;
}

MidiEvent MidiEvent::TempoAt(uint32_t tick, uint32_t microsecondsPerQuarter) {
  MidiEvent event;
  event.tick = tick;
  event.kind = Kind::Tempo;
  event.microsecondsPerQuarter = microsecondsPerQuarter;
  return event;
}

MidiEvent MidiEvent::TextAt(uint32_t tick, std::string text) {
  MidiEvent event;
  event.tick = tick;
  event.kind = Kind::Text;
  event.text = std::move(text);
  return event;
}

std::optional<MidiFile> MidiFile::Read(std::string_view bytes, std::string* error) {
  try {
    Reader in(bytes);
    if (in.Take(4) != "MThd") throw std::runtime_error("this is no MIDI file");
    // The header may state more than six bytes; the rest is skipped.
    Reader header(in.Take(in.Number(4)));
    uint32_t format = header.Number(2), count = header.Number(2), division = header.Number(2);
    if (format > 1) throw std::runtime_error("format " + std::to_string(format) + " isn't read");
    // With the top bit set the division counts parts of a second, which ticks a quarter can't
    // express.
    if (division == 0 || division & 0x8000)
      throw std::runtime_error("its time isn't in ticks a quarter note");
    MidiFile file;
    file.ticksPerQuarter = uint16_t(division);
    // Chunks of other types are passed over and don't count. A file with fewer tracks than it
    // states runs into its end and is refused as a whole.
    while (file.tracks.size() < count) {
      std::string_view type = in.Take(4);
      std::string_view chunk = in.Take(in.Number(4));
      if (type == "MTrk") file.tracks.push_back(ReadTrack(Reader(chunk)));
    }
    return file;
  } catch (const std::runtime_error& failure) {
    if (error) *error = failure.what();
    return std::nullopt;
  }
}

std::string MidiFile::Write() const {
  std::string out = "MThd";
  WriteNumber(out, 6, 4);
  WriteNumber(out, 1, 2);
  WriteNumber(out, uint32_t(tracks.size()), 2);
  WriteNumber(out, ticksPerQuarter, 2);
  for (const MidiTrack& track : tracks) {
    std::string body;
    uint32_t tick = 0;
    if (!track.name.empty()) {
      body += '\0';
      WriteMeta(body, 0x03, track.name);
    }
    for (const MidiEvent* event : InOrder({&track})) {
      // Sorted ticks keep this difference from wrapping below zero.
      WriteVariable(body, event->tick - tick);
      tick = event->tick;
      WriteEvent(body, *event);
    }
    body += '\0';
    WriteMeta(body, 0x2F, "");
    out += "MTrk";
    WriteNumber(out, uint32_t(body.size()), 4);
    out += body;
  }
  return out;
}

// The pointers lead into the tracks' own events, so the tracks must outlive the result and their
// lists must not change meanwhile.
std::vector<const MidiEvent*> MidiFile::InOrder(const std::vector<const MidiTrack*>& tracks) {
  std::vector<const MidiEvent*> order;
  for (const MidiTrack* track : tracks) {
    for (const MidiEvent& event : track->events) order.push_back(&event);
  }
  std::stable_sort(order.begin(), order.end(), [](auto* a, auto* b) { return a->tick < b->tick; });
  return order;
}
