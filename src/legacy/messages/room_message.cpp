/*
 * Turns records into Protocol Buffers bytes and back, and merges, copies, compares, hashes and
 * prints them, all by walking the ValueType that describes them. Write and WriteValue call each
 * other down through nested records, as ReadMessage and ReadValue do on the way back. IsFilled
 * decides what counts as present for writing, merging, hashing and JSON alike. Reading goes
 * through one MessageReader, whose first fault stops the rest and is returned to the caller.
 */
#include "legacy/messages/room_message.h"

#include "engine/data/text.h"
#include "engine/data/value_reader.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

namespace {

using Kind = ValueType::Kind;

// The order is the format: these are the values 0 to 5 of a key's lowest three bits. 6 and 7 have
// no meaning, and Skip refuses them.
enum Wire : uint32_t { kVarint, kEightBytes, kLengthAndBytes, kGroup, kGroupEnd, kFourBytes };

// A map travels as a list of these.
struct MessageMapEntry {
  // Optional, so that an empty key or a zero value is still written: what is held counts as
  // filled, whatever it is.
  std::optional<std::string> key;
  std::optional<int32_t> value;
};

// A box is written as what it holds. Lists and maps would come out as kVarint here, so WriteField
// and ReadField deal with them before they ask.
Wire WireOf(const ValueType& type) {
  switch (type.kind) {
    case Kind::Box: return WireOf(*type.item);
    case Kind::Text:
    case Kind::Record: return kLengthAndBytes;
    case Kind::Float: return kFourBytes;
    default: return kVarint;
  }
}

std::span<const Field* const> FieldsOf(const ValueType& message) {
  return TypeInfo::Find(message.id)->fields();
}
std::vector<const Field*> FieldsByNumber(const ValueType& message) {
  const auto fields = FieldsOf(message);
  std::vector<const Field*> sorted(fields.begin(), fields.end());
  // A description may go in another order, as GeneralEmitFromServer does with 4 before 3; sorted,
  // the bytes and the JSON follow the numbers.
  std::ranges::sort(sorted, {}, &Field::number);
  return sorted;
}

const std::string& TextIn(const void* value) {
  return *static_cast<const std::string*>(value);
}
float FloatIn(const void* value) {
  return *static_cast<const float*>(value);
}

// Only maps from text to int32_t fit here, as the values are cast to that. The sorted copy makes
// bytes, hash and comparison independent of the order in which the map itself yields its entries.
std::map<std::string, int32_t> EntriesOf(const ValueType& type, const void* map) {
  std::map<std::string, int32_t> entries;
  type.map->each(map, &entries, [](void* into, std::string key, const void* value) {
    static_cast<std::map<std::string, int32_t>*>(into)->emplace(std::move(key),
                                                                *static_cast<const int32_t*>(value));
  });
  return entries;
}

// Whether a field has something to write.
bool IsFilled(const ValueType& type, const void* value) {
  switch (type.kind) {
    case Kind::Text: return !TextIn(value).empty();
    // NaN counts as filled, since it differs from 0, and -0.0 doesn't.
    case Kind::Float: return FloatIn(value) != 0;
    case Kind::Box: return type.box->get(value) != nullptr;
    case Kind::List: return type.list->size(value) > 0;
    case Kind::Map: return !EntriesOf(type, value).empty();
    case Kind::Record: return true;
    default: return LoadWhole(type, value) != 0;
  }
}

const void* ItemOf(const ValueType& list, const void* value, size_t index) {
  return list.list->at(const_cast<void*>(value), index);
}

// ---- Writing

void WriteNumber(uint64_t number, std::string& out) {
  // Seven bits a byte, lowest first, with the top bit set while more follow: 300 gives AC 02.
  for (; number >= 0x80; number >>= 7) out += char(number | 0x80);
  out += char(number);
}

template <class F>
void WriteWithLength(std::string& out, F write) {
  const size_t start = out.size();
  write();
  // The length comes first but is known last, so it's pushed in before the content, which moves
  // up. Inner parts are complete by then, so their own lengths are counted.
  std::string length;
  WriteNumber(out.size() - start, length);
  out.insert(start, length);
}

void WriteValue(const ValueType& type, const void* value, std::string& out) {
  switch (type.kind) {
    case Kind::Text:
      WriteNumber(TextIn(value).size(), out);
      out += TextIn(value);
      break;
    case Kind::Float: out.append(static_cast<const char*>(value), sizeof(float)); break;
    case Kind::Box:
      if (const void* const held = type.box->get(value)) {
        WriteValue(*type.item, held, out);
      } else {
        WriteNumber(0, out);  // none in a list of messages is an empty one
      }
      break;
    case Kind::Record: WriteWithLength(out, [&] { MessageCodec::Write(type, value, out); }); break;
    // A negative number widens to 64 bits and takes ten bytes: -1 is nine times FF, then 01.
    default: WriteNumber(uint64_t(LoadWhole(type, value)), out);
  }
}

void WriteField(const Field& field, const void* value, std::string& out) {
  const ValueType& type = *field.type;
  // Number 10 with a text gives 10 << 3 | 2 = 82, the single byte 52 in hex; from number 16 on a
  // key takes two bytes.
  const auto writeKey = [&](Wire wire) { WriteNumber(uint32_t(field.number) << 3 | wire, out); };
  if (type.kind == Kind::Map) {
    for (const auto& [key, number] : EntriesOf(type, value)) {
      const MessageMapEntry entry{key, number};
      writeKey(kLengthAndBytes);
      WriteValue(kValueType<MessageMapEntry>, &entry, out);
    }
  } else if (type.kind != Kind::List) {
    writeKey(WireOf(type));
    WriteValue(type, value, out);
  } else if (WireOf(*type.item) == kVarint) {
    // Numbers written as varints share one key and one length: 1 and 300 become 03 01 AC 02 after
    // the key.
    writeKey(kLengthAndBytes);
    WriteWithLength(out, [&] {
      for (size_t i = 0; i < type.list->size(value); ++i) WriteValue(*type.item, ItemOf(type, value, i), out);
    });
  } else {
    for (size_t i = 0; i < type.list->size(value); ++i) {
      writeKey(kLengthAndBytes);
      WriteValue(*type.item, ItemOf(type, value, i), out);
    }
  }
}

// ---- Reading

class MessageReader {
 public:
  explicit MessageReader(std::string_view input) : input_(input), end_(input.size()) {}

  // Once this is set, Take and ReadNumber yield nothing and the loops end, so callers check it
  // before they use a result.
  std::optional<BadInput> fault;

  void ReadMessage(const ValueType& type, void* message) {
    const auto fields = FieldsOf(type);
    while (!fault && at_ < end_) {
      const uint32_t key = ReadKey();
      const auto field = std::ranges::find(fields, int(key >> 3), &Field::number);
      if (fault) return;
      // An unknown number, or a known one in an unexpected wire form, is passed over and lost;
      // ReadField hasn't consumed anything when it says false.
      if (field == fields.end() || !ReadField(*(*field)->type, Wire(key & 7), (*field)->In(message)))
        Skip(key);
    }
  }

 private:
  void Fail(std::string_view what) {
    if (!fault) fault = {std::string(what), at_};
  }

  std::string_view Take(uint64_t size) {
    // at_ never passes end_, so the difference can't wrap, whereas at_ + size could with a huge
    // size.
    if (size > end_ - at_) Fail("a field goes beyond the end");
    if (fault) return {};
    at_ += size;
    return input_.substr(at_ - size, size);
  }

  uint64_t ReadNumber(int longest = 10) {
    uint64_t number = 0;
    // Ten bytes of seven bits cover 64 bits; a key gets five, enough for 32. AC 02 reads as 44 + 2
    // * 128 = 300.
    for (int i = 0; i < longest; ++i) {
      const std::string_view byte = Take(1);
      if (fault) return 0;
      number |= uint64_t(byte[0] & 0x7F) << (7 * i);
      if (!(byte[0] & 0x80)) return number;
    }
    Fail("a number has too many bytes");
    return 0;
  }

  uint32_t ReadKey() {
    const uint32_t key = uint32_t(ReadNumber(5));
    if (key >> 3 == 0) Fail("a field has the number 0");
    return key;
  }

  // A part with its length before it.
  template <class F>
  void ReadPart(F read) {
    const size_t size = Take(ReadNumber()).size();
    if (depth_ == kDeepest) Fail("records are too deep");
    if (fault) return;
    at_ -= size;
    // Until read is done, end_ is the end of this part, so nothing inside can reach beyond it: at
    // 2 with size 5 it is 7.
    const size_t end = std::exchange(end_, at_ + size);
    ++depth_;
    read();
    --depth_;
    end_ = end;
  }

  // False, with nothing read, for what isn't written so.
  bool ReadField(const ValueType& type, Wire wire, void* value) {
    if (type.kind == Kind::Map) {
      if (wire != kLengthAndBytes) return false;
      MessageMapEntry entry;
      ReadValue(kValueType<MessageMapEntry>, &entry);
      if (!fault)
        *static_cast<int32_t*>(type.map->find(value, entry.key.value_or(""), true)) = entry.value.value_or(0);
    } else if (type.kind != Kind::List) {
      if (wire != WireOf(type)) return false;
      ReadValue(type, value);
    } else if (wire == WireOf(*type.item)) {
      ReadItem(type, value);
    } else if (wire == kLengthAndBytes && WireOf(*type.item) == kVarint) {
      ReadPart([&] {
        while (!fault && at_ < end_) ReadItem(type, value);
      });
    } else {
      return false;
    }
    return true;
  }

  void ReadItem(const ValueType& type, void* list) {
    const size_t size = type.list->size(list);
    // The item is read in its place, so the list grows first; on a fault the half-read item is
    // taken off again.
    type.list->resize(list, size + 1);
    ReadValue(*type.item, type.list->at(list, size));
    if (fault) type.list->resize(list, size);
  }

  void ReadValue(const ValueType& type, void* value) {
    switch (type.kind) {
      case Kind::Box: {
        // A record that comes twice is read into the one already held, so its fields merge instead
        // of starting anew.
        void* const held = type.box->get(value);
        ReadValue(*type.item, held ? held : type.box->fill(value));
        break;
      }
      case Kind::Record: ReadPart([&] { ReadMessage(type, value); }); break;
      case Kind::Text: {
        const std::string_view text = Take(ReadNumber());
        if (!IsValidUtf8(text)) Fail("a text isn't UTF-8");
        if (!fault) *static_cast<std::string*>(value) = text;
        break;
      }
      case Kind::Float: {
        const std::string_view bytes = Take(sizeof(float));
        if (!fault) std::memcpy(value, bytes.data(), sizeof(float));
        break;
      }
      default: {
        const uint64_t number = ReadNumber();
        if (fault) break;
        // Tested whole, since copying one byte would turn 256 into false.
        if (type.kind == Kind::Bool) {
          *static_cast<bool*>(value) = number != 0;
        } else {
          // Takes the lowest bytes on a little-endian machine: the ten bytes of -1 give FF FF FF
          // FF in an int32_t.
          std::memcpy(value, &number, type.size);
        }
      }
    }
  }

  void Skip(uint32_t key) {
    // Numbers of the open groups. Anything but a group ends after one round; a group goes on until
    // each one opened is closed by its own number, innermost first.
    std::vector<uint32_t> groups;
    while (true) {
      switch (key & 7) {
        case kVarint: ReadNumber(); break;
        case kEightBytes: Take(8); break;
        case kLengthAndBytes: Take(ReadNumber()); break;
        case kFourBytes: Take(4); break;
        case kGroup:
          if (groups.size() == kDeepest) Fail("groups are too deep");
          groups.push_back(key >> 3);
          break;
        case kGroupEnd:
          if (groups.empty() || groups.back() != key >> 3) return Fail("a group ends that hasn't begun");
          groups.pop_back();
          break;
        default: Fail("a field is of no known kind");
      }
      if (fault || groups.empty()) return;
      key = ReadKey();
      if (fault) return;
    }
  }

  static constexpr size_t kDeepest = 100;  // parts, and groups, inside each other
  std::string_view input_;
  size_t at_ = 0, end_, depth_ = 0;
};

// "userId" for user_id.
std::string JsonName(std::string_view name) {
  std::string written;
  for (size_t i = 0; i < name.size(); ++i) {
    const bool isRaised = i > 0 && name[i - 1] == '_';
    if (name[i] != '_') written += isRaised ? char(std::toupper(name[i])) : name[i];
  }
  return written;
}

}  // namespace

// The format fixes these numbers for map entries.
DESCRIBE(MessageMapEntry) {
  field("key", &MessageMapEntry::key).Number(1);
  field("value", &MessageMapEntry::value).Number(2);
}

namespace Orvane::server::protobuf::ZQ::Dataclass {

void MessageCodec::Write(const ValueType& type, const void* message, std::string& out) {
  for (const Field* const field : FieldsByNumber(type)) {
    if (const void* const value = field->In(message); IsFilled(*field->type, value))
      WriteField(*field, value, out);
  }
}

// Reads on top of what message holds: fields missing from the input keep their values, and lists
// grow.
std::optional<BadInput> MessageCodec::Read(const ValueType& type, void* message, std::string_view input) {
  MessageReader reader(input);
  reader.ReadMessage(type, message);
  return reader.fault;
}

void MessageCodec::Merge(const ValueType& type, void* to, const void* from) {
  switch (type.kind) {
    case Kind::Record:
      for (const Field* const field : FieldsOf(type)) {
        // Unfilled fields are passed over, so a merge can't set anything back to zero, and a box
        // in from is never null below.
        if (const void* const value = field->In(from); IsFilled(*field->type, value))
          Merge(*field->type, field->In(to), value);
      }
      break;
    case Kind::Box: {
      // A record already held is changed in place, so others that share it see the merge too.
      void* const held = type.box->get(to);
      Merge(*type.item, held ? held : type.box->fill(to), type.box->get(from));
      break;
    }
    case Kind::List: {
      const size_t own = type.list->size(to), added = type.list->size(from);  // both may be the same list
      type.list->resize(to, own + added);
      // Items are looked up after the resize, which may have moved them; 1, 2 merged into itself
      // gives 1, 2, 1, 2.
      for (size_t i = 0; i < added; ++i) type.item->copy(type.list->at(to, own + i), ItemOf(type, from, i));
      break;
    }
    case Kind::Map:
      for (const auto& [key, value] : EntriesOf(type, from))
        type.item->copy(type.map->find(to, key, true), &value);
      break;
    default: type.copy(to, from);
  }
}

void MessageCodec::Unshare(const ValueType& type, void* value) {
  if (type.kind == Kind::Record) {
    for (const Field* const field : FieldsOf(type)) Unshare(*field->type, field->In(value));
  } else if (type.kind == Kind::List) {
    for (size_t i = 0; i < type.list->size(value); ++i) Unshare(*type.item, type.list->at(value, i));
  } else if (type.kind == Kind::Box && type.box->get(value)) {
    // A second handle keeps the old record alive, because fill puts a new one in its place. The
    // copy is still shallow, so the records inside are parted in turn.
    const std::shared_ptr<void> shared = MakeValue(type);
    type.copy(shared.get(), value);
    void* const own = type.box->fill(value);
    type.item->copy(own, type.box->get(shared.get()));
    Unshare(*type.item, own);
  }
}

bool MessageCodec::AreEqual(const ValueType& type, const void* a, const void* b) {
  switch (type.kind) {
    case Kind::Text: return TextIn(a) == TextIn(b);
    case Kind::Float: return FloatIn(a) == FloatIn(b);
    case Kind::Map: return EntriesOf(type, a) == EntriesOf(type, b);
    case Kind::Record:
      // One and the same record is equal even with a NaN in it, while its Clone wouldn't be.
      return a == b || std::ranges::all_of(FieldsOf(type), [&](const Field* field) {
               return AreEqual(*field->type, field->In(a), field->In(b));
             });
    case Kind::Box: {
      const void *const heldByA = type.box->get(a), *const heldByB = type.box->get(b);
      return heldByA && heldByB ? AreEqual(*type.item, heldByA, heldByB) : heldByA == heldByB;
    }
    case Kind::List: {
      if (type.list->size(a) != type.list->size(b)) return false;
      for (size_t i = 0; i < type.list->size(a); ++i) {
        if (!AreEqual(*type.item, ItemOf(type, a, i), ItemOf(type, b, i))) return false;
      }
      return true;
    }
    default: return LoadWhole(type, a) == LoadWhole(type, b);
  }
}

size_t MessageCodec::Hash(const ValueType& type, const void* value) {
  size_t hash = 1;
  switch (type.kind) {
    case Kind::Text: return std::hash<std::string>()(TextIn(value));
    case Kind::Float: return std::hash<float>()(FloatIn(value));
    case Kind::Box: return type.box->get(value) ? Hash(*type.item, type.box->get(value)) : 0;
    case Kind::Record:
      for (const Field* const field : FieldsOf(type)) {
        const void* const member = field->In(value);
        // XOR makes the order of fields irrelevant, unlike the 31-fold sums for lists below.
        if (IsFilled(*field->type, member)) hash ^= Hash(*field->type, member);
      }
      return hash;
    case Kind::List:
      for (size_t i = 0; i < type.list->size(value); ++i)
        hash = 31 * hash + Hash(*type.item, ItemOf(type, value, i));
      return hash;
    case Kind::Map:
      for (const auto& [key, number] : EntriesOf(type, value))
        hash = 31 * hash + (std::hash<std::string>()(key) ^ size_t(number));
      return hash;
    default: return std::hash<int64_t>()(LoadWhole(type, value));
  }
}

Json MessageCodec::ToJson(const ValueType& type, const void* value) {
  switch (type.kind) {
    case Kind::Text: return TextIn(value);
    case Kind::Float: {
      const float number = FloatIn(value);
      if (std::isfinite(number)) return number;
      return std::isnan(number) ? "NaN" : number > 0 ? "Infinity" : "-Infinity";
    }
    case Kind::Bool: return LoadWhole(type, value) != 0;
    case Kind::Enum: {
      const int64_t number = LoadWhole(type, value);
      const std::string_view name = EnumName(type.id, number);
      return name.empty() ? Json(number) : Json(name);
    }
    case Kind::Box: return type.box->get(value) ? ToJson(*type.item, type.box->get(value)) : Json::Object();
    case Kind::List: {
      Json items = Json::Array();
      for (size_t i = 0; i < type.list->size(value); ++i)
        items.Add(ToJson(*type.item, ItemOf(type, value, i)));
      return items;
    }
    case Kind::Map: {
      Json entries = Json::Object();
      for (const auto& [key, number] : EntriesOf(type, value)) entries.Set(key, number);
      return entries;
    }
    case Kind::Record: {
      Json message = Json::Object();
      for (const Field* const field : FieldsByNumber(type)) {
        const void* const member = field->In(value);
        // Compared with the name as described, before JsonName changes it, and exact. An unset
        // secret doesn't appear at all.
        const bool isSecret = field->name == "password" || field->name == "token";
        if (IsFilled(*field->type, member))
          message.Set(JsonName(field->name), isSecret ? Json("***") : ToJson(*field->type, member));
      }
      return message;
    }
    default: {
      const int64_t number = LoadWhole(type, value);
      // Text for 64 bits, as many JSON readers keep numbers as doubles, exact only up to 2^53.
      return type.size == sizeof(int64_t) ? Json(std::to_string(number)) : Json(number);
    }
  }
}

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
