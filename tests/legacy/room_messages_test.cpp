// The room messages on the wire, beside the format's own library, which knows them only by our descriptor.

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/type_resolver_util.h>

#include "engine/data/crypto.h"
#include "engine/data/random.h"
#include "legacy/messages/room_descriptor.h"
#include "legacy/messages/room_envelopes.h"
#include "legacy/messages/room_pushes.h"

namespace {

namespace pb = google::protobuf;
namespace room = Orvane::server::protobuf::ZQ::Dataclass;
using room::MessageCodec;

// Spaces are only there for the eye and are dropped first, so "52 01 72" becomes three bytes. The
// result is dereferenced at once, so a literal has to be valid hex.
std::string Bytes(const char* hex) {
  std::string plain(hex);
  std::erase(plain, ' ');
  return *engine::FromHex(plain);
}
// Every record written through here also has its announced size held against the bytes it really
// gave. A size that is wrong would spoil the length prefix of a record nested in another.
template <class M>
std::string Written(const M& message) {
  std::string bytes;
  message.WriteTo(bytes);
  EXPECT_EQ(message.CalculateSize(), int(bytes.size()));
  return bytes;
}
// M has to be named by the caller, because it can't be deduced from a lambda that is yet to become
// a std::function.
template <class M>
M Made(const std::function<void(M&)>& fill) {
  M message;
  fill(message);
  return message;
}

// One of the fifty by name, as ours and as theirs.
class BothMessages {
 public:
  // The name in their descriptor leads to our type, and the result of Find is dereferenced, so
  // each type of the file has to be registered with us. The prototype belongs to the factory,
  // which must outlive this object.
  BothMessages(const pb::Descriptor& type, pb::DynamicMessageFactory& factory)
      : info_(*TypeInfo::Find("Orvane.server.protobuf.ZQ.Dataclass." + type.name())),
        theirs(factory.GetPrototype(&type)->New()) {}

  // What ours makes of these bytes, or none.
  std::optional<std::string> Rewritten(const std::string& bytes) {
    // Begins with an empty record each time, so that nothing from an earlier input is merged into
    // this one. Read gives back a fault, if there is one, and then there is nothing to compare.
    ours_ = info_.ReadAny(Json::Object());
    if (MessageCodec::Read(type_, Record(), bytes)) return std::nullopt;
    std::string written;
    MessageCodec::Write(type_, Record(), written);
    return written;
  }
  // Tells of the record that the last Rewritten left in ours_, so that has to be called first.
  std::string Said() { return MessageCodec::ToJson(type_, Record()).Dump(); }
  std::string WrittenByThem() const {
    std::string bytes;
    pb::io::StringOutputStream stream(&bytes);
    pb::io::CodedOutputStream out(&stream);
    // Without this, the entries of a map could come in another order at each writing, and
    // comparing bytes would mean nothing.
    out.SetSerializationDeterministic(true);
    theirs->SerializeToCodedStream(&out);
    // The coded stream takes room in the string ahead of need. Trim gives back what wasn't used;
    // without it the result could end in bytes that nobody wrote.
    out.Trim();
    return bytes;
  }

 private:
  void* Record() { return const_cast<void*>(info_.In(ours_)); }
  const TypeInfo& info_;
  // Initialised from info_, so it has to stay declared after it.
  const ValueType type_{info_.id(), 0};
  Any ours_;

 public:
  std::unique_ptr<pb::Message> theirs;
};

// Walks the fields by reflection and calls itself for nested records. Range leaves out its upper
// bound: a single field is set in about half of the cases, a repeated one gets 0 to 3 elements.
void FillByChance(pb::Message& message, engine::Random& dice) {
  const pb::Reflection& members = *message.GetReflection();
  // Either -1 to -8999, which takes ten bytes on the wire, or a random number cut to between 31
  // bits and one bit, so that varints of every length from one to five bytes turn up.
  const auto whole = [&] {
    return dice.Chance(0.3) ? -dice.Range(1, 9000) : int(dice.Next() >> dice.Range(33, 64));
  };
  // Up to 199 letters, so the length passes 127, where its prefix grows to two bytes. The tail
  // brings a character of two bytes in UTF-8 and two that JSON must escape.
  const auto text = [&] {
    return std::string(size_t(dice.Range(0, 200)), 'a') + (dice.Chance(0.5) ? "ü\"\n" : "");
  };
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const pb::FieldDescriptor* const field = message.GetDescriptor()->field(i);
    for (int left = field->is_repeated() ? dice.Range(0, 4) : dice.Range(0, 2); left > 0; --left) {
      // A map also counts as repeated in the descriptor, so it has to be asked about first.
      if (field->is_map()) {
        pb::Message& entry = *members.AddMessage(&message, field);
        const auto* const type = entry.GetDescriptor();
        // The key has as many letters as there are rounds left: kkk, kk, k. So no key comes twice,
        // which reading would fold into one entry, and the bytes would no longer match.
        entry.GetReflection()->SetString(&entry, type->field(0), std::string(size_t(left), 'k'));
        entry.GetReflection()->SetInt32(&entry, type->field(1), whole());
      } else if (field->is_repeated()) {
        if (field->message_type()) {
          FillByChance(*members.AddMessage(&message, field), dice);
        } else {
          // Repeated fields that aren't records are taken to be int32; the library's reflection
          // stops the program on any other type.
          members.AddInt32(&message, field, whole());
        }
      } else {
        switch (field->type()) {
          case pb::FieldDescriptor::TYPE_STRING: members.SetString(&message, field, text()); break;
          case pb::FieldDescriptor::TYPE_INT32: members.SetInt32(&message, field, whole()); break;
          case pb::FieldDescriptor::TYPE_INT64:
            members.SetInt64(&message, field, int64_t(dice.Next()));
            break;
          case pb::FieldDescriptor::TYPE_BOOL: members.SetBool(&message, field, true); break;
          case pb::FieldDescriptor::TYPE_FLOAT:
            // Quarters from -10 to 9.75 are exact in binary, so their way through JSON text can't
            // make the two sides differ by rounding.
            members.SetFloat(&message, field, 0.25f * float(dice.Range(-40, 40)));
            break;
          case pb::FieldDescriptor::TYPE_ENUM: members.SetEnumValue(&message, field, dice.Range(0, 4)); break;
          default: FillByChance(*members.MutableMessage(&message, field), dice);
        }
      }
    }
  }
}

// Our JSON shows stars in place of a password or token, so theirs has to be changed alike before
// the two are compared. ListFields names only fields that are set, so an empty password stays
// absent and no nested record is created by asking for it.
void HideSecrets(pb::Message& message) {
  const pb::Reflection& members = *message.GetReflection();
  std::vector<const pb::FieldDescriptor*> fields;
  members.ListFields(message, &fields);
  for (const auto* const field : fields) {
    if (field->name() == "password" || field->name() == "token") members.SetString(&message, field, "***");
    if (!field->message_type() || field->is_map()) continue;
    if (!field->is_repeated()) HideSecrets(*members.MutableMessage(&message, field));
    for (int i = 0; field->is_repeated() && i < members.FieldSize(message, field); ++i)
      HideSecrets(*members.MutableRepeatedMessage(&message, field, i));
  }
}

// Our own descriptor, written by our own writer, is what the library builds its types from.
// BuildFile gives null if it finds the descriptor inconsistent, which a test has to check before
// it uses file.
struct FormatLibrary {
  FormatLibrary() {
    pb::FileDescriptorProto record;
    EXPECT_TRUE(record.ParseFromString(Written(room::OrvZqTransferReflection::Descriptor())));
    file = pool.BuildFile(record);
    pb::SetLogHandler(nullptr);  // it would tell of each text that isn't UTF-8
  }
  // The pool owns what file points to, and the factory uses its descriptors. Members are destroyed
  // from the last to the first, so the factory goes before the pool.
  pb::DescriptorPool pool;
  const pb::FileDescriptor* file;
  pb::DynamicMessageFactory factory;
};

}  // namespace

TEST(RoomMessages, HaveTheirNumbers) {
  const std::string record = Written(room::OrvZqTransferReflection::Descriptor());
  EXPECT_EQ(record.size(), 9110u);
  // The digest covers the whole descriptor, so a changed name, number, type or order of fields
  // shows up here even if the size stays the same.
  EXPECT_EQ(engine::ToHex(engine::Sha256(record)),
            "45e0dab3d5fea2057cc679559028ddef1a4dbf3014439e785b8cd3362e1587df");
  EXPECT_EQ(room::NumberOf(&room::ANNOUCERoomFinish::RoomId), 10);
  EXPECT_EQ(room::GeneralEmitFromServer::Descriptor().name, "GeneralEmitFromServer");
}

// Each of the 50 types gets 20 random records. The seed is fixed, so a failure comes again at the
// next run.
TEST(RoomMessages, AreReadAndWrittenAsByOthers) {
  FormatLibrary library;
  ASSERT_TRUE(library.file);
  ASSERT_EQ(library.file->message_type_count(), 50);
  // Finds a type by a URL whose part before the slash is the prefix given here, hence "room/"
  // before the type's name below.
  const std::unique_ptr<pb::util::TypeResolver> types(
      pb::util::NewTypeResolverForDescriptorPool("room", &library.pool));
  engine::Random dice(78);
  for (int i = 0; i < 50 * 20; ++i) {
    BothMessages both(*library.file->message_type(i % 50), library.factory);
    FillByChance(*both.theirs, dice);
    const std::string bytes = both.WrittenByThem();
    // Besides comparing the bytes, this leaves the record in ours_ that Said tells of further
    // down.
    ASSERT_EQ(both.Rewritten(bytes), bytes) << both.theirs->DebugString();
    // Only after the bytes were compared, as it changes their record for good.
    HideSecrets(*both.theirs);
    std::string said;
    ASSERT_TRUE(pb::util::BinaryToJsonString(types.get(), "room/" + both.theirs->GetTypeName(),
                                             both.WrittenByThem(), &said)
                    .ok());
    // Parsed values are compared instead of texts, so spacing and the manner of escaping don't
    // count.
    ASSERT_EQ(Json::Parse(both.Said()).value, Json::Parse(said).value) << both.Said() << "\n" << said;
  }
}

TEST(RoomMessages, RefuseWhatOthersRefuse) {
  FormatLibrary library;
  engine::Random dice(79);
  int refused = 0;
  // 2,500 records with 40 damaged copies each make 100,000 inputs. Each copy starts again from the
  // whole bytes, so damage doesn't pile up.
  for (int i = 0; i < 100'000 / 40; ++i) {
    BothMessages both(*library.file->message_type(dice.Range(0, 50)), library.factory);
    FillByChance(*both.theirs, dice);
    const std::string whole = both.WrittenByThem();
    for (int damage = 0; damage < 40; ++damage) {
      std::string bytes = whole;
      if (dice.Chance(0.3)) bytes.resize(size_t(dice.Range(0, int(whole.size()) + 1)));
      if (dice.Chance(0.3)) bytes.insert(size_t(dice.Range(0, int(bytes.size()) + 1)), 1, char(dice.Next()));
      // Overwrites up to three bytes. Cutting may have left nothing, and then there is no place to
      // choose.
      for (int changes = dice.Range(0, 4); changes > 0 && !bytes.empty(); --changes)
        bytes[size_t(dice.Range(0, int(bytes.size())))] = char(dice.Next());
      // ParseFromString clears the message first, so what an earlier copy left in it plays no
      // part.
      const bool isRead = both.theirs->ParseFromString(bytes);
      const std::optional<std::string> ours = both.Rewritten(bytes);
      ASSERT_EQ(ours.has_value(), isRead) << engine::ToHex(bytes) << " as " << both.theirs->GetTypeName();
      refused += !isRead;
      if (!isRead) continue;
      // A damaged tag can turn into a field that nobody declared. Their library keeps such a field
      // and would write it out again, ours drops it.
      both.theirs->DiscardUnknownFields();
      // Written by them, a map may have a key twice, and a float may be -0.0.
      ASSERT_EQ(ours, both.Rewritten(both.WrittenByThem())) << engine::ToHex(bytes);
    }
  }
  // Guards the test itself: if the damage were too mild, both sides would agree by accepting
  // nearly everything.
  EXPECT_GT(refused, 10'000);
}

TEST(RoomMessages, TakeTheseBytes) {
  using namespace room;
  // Goes both ways: the record must give exactly these bytes, and the bytes must give an equal
  // record with the same hash.
  const auto check = [](const auto& message, const char* hex) {
    EXPECT_EQ(engine::ToHex(Written(message)), engine::ToHex(Bytes(hex)));
    const auto [read, fault] = message.Parser(Bytes(hex));
    EXPECT_FALSE(fault) << hex;
    EXPECT_TRUE(read.Equals(message)) << hex;
    EXPECT_EQ(read.GetHashCode(), message.GetHashCode()) << hex;
  };
  // A tag is the field's number times 8 plus its wire type: 45 hex is 69, so field 8 in four fixed
  // bytes. 1.0 is 3F800000, lowest byte first.
  check(Made<DataSongInfor>([](auto& song) { song.SpeedBegin = 1; }), "45 00 00 80 3F");
  const auto player = Made<DataPlayerInfor>([](auto& one) { one.ListSong = {1, 2, 300}; });
  // The list is packed under one tag with its length of 4 bytes. 300 is AC 02: 44 in the low seven
  // bits, plus 2 times 128.
  check(player, "4A 04 01 02 AC 02");
  // The same list with a tag before each number, which a reader has to take as well.
  EXPECT_TRUE(DataPlayerInfor::Parser(Bytes("48 01 48 02 48 AC 02")).first.Equals(player));
  // A map entry is a small record of its own, with the key as field 1 and the value as field 2.
  check(Made<DataSyncContent>([](auto& sync) { sync.Notes["a"] = 1; }), "5A 05 0A 01 61 10 01");
  // A nested record that is set but empty still goes out, as a tag and length 0; otherwise the
  // reader couldn't tell which request was meant.
  check(Made<GeneralRequest>([](auto& request) {
          request.Type = 1;
          request.RqPing = std::make_shared<REQUESTPing>();
        }),
        "08 01 4A 00");
  // From field 16 on a tag needs two bytes: 16 times 8 plus 2 is 130, written 82 01.
  check(Made<GeneralRequest>(
            [](auto& request) { request.RqPlayerChooseSong = std::make_shared<REQUESTPlayerChooseSong>(); }),
        "82 01 00");
  // A negative int32 is widened to 64 bits before it is written, hence ten bytes for -1.
  check(Made<REQUESTPlayerReadySyncToPlay>([](auto& ready) { ready.TotalNode = -1; }),
        "08 FF FF FF FF FF FF FF FF FF 01");
  check(Made<GeneralResponse>([](auto& response) {
          response.RsKickOut = std::make_shared<RESPONSEPlayerKickout>();
          response.RsPlayerJoinTournament = std::make_shared<RESPONSEPlayerJoinTournament>();
        }),
        "72 00 AA 06 00");
  check(Made<GeneralEmitFromServer>([](auto& push) {
          push.AnKickout = std::make_shared<ANNOUCEKickout>();
          push.AnKickout->ResultCode = 1;
          push.AnKickout->RoomId = "r";
        }),
        "4A 05 08 01 52 01 72");
}

TEST(RoomMessages, TellWhereAnInputIsWrong) {
  using room::ANNOUCEKickout;
  // The two valid bytes in number go before each case, so positions count from there: for "08" the
  // tag stands at 2 and the fault is at 3, where its value should begin.
  const std::string nested(101, '\x1B'), number = "\x08\x01";
  struct Case {
    std::string bytes;
    size_t at;
  };
  for (const auto& [bytes, at] :
       {Case{Bytes("08"), 3}, Case{Bytes("52 05 72"), 4}, Case{Bytes("00"), 3}, Case{Bytes("52 01 FF"), 5},
        Case{Bytes("0E"), 3}, Case{Bytes("1B 24"), 4}, Case{nested, 103}}) {
    const auto [read, fault] = ANNOUCEKickout::Parser(number + bytes);
    ASSERT_TRUE(fault) << engine::ToHex(bytes);
    EXPECT_EQ(fault->at, at) << engine::ToHex(bytes) << " " << fault->what;
    // The parser hands back what it had read up to the fault, not an empty record.
    EXPECT_EQ(read.ResultCode, 1) << "what stood before it stays";
  }
}

TEST(RoomMessages, RefuseWhatIsNestedWithoutEnd) {
  // Each round wraps all that is there as field 3 of a new record, which makes some fifty thousand
  // levels. Outer headers are appended and the whole is turned round at the end, as putting them
  // in front would move the entire string each time.
  std::string nested;  // from its end
  while (nested.size() < 200'000) {
    uint8_t length[5];
    uint8_t* const end = pb::io::CodedOutputStream::WriteVarint32ToArray(uint32_t(nested.size()), length);
    // The bytes of the length go in backwards, because the final reversal turns them round too.
    nested.append(std::make_reverse_iterator(end), std::make_reverse_iterator(+length));
    nested += 3 << 3 | 2;
  }
  std::ranges::reverse(nested);
  // The parser has to answer with a fault; following every level by recursion could use up the
  // stack.
  EXPECT_TRUE(room::DescriptorMessage::Parser(nested).second);
}

TEST(RoomMessages, MergeAndCopy) {
  using namespace room;
  // A record that comes twice, a field that nobody declares, and one that is written otherwise.
  const auto [push, fault] =
      GeneralEmitFromServer::Parser(Bytes("4A 02 08 01 4A 03 52 01 72 A0 06 05 48 07"));
  // Both parts under 4A end up in one record. A0 06 is field 100, which is skipped, and 48 is
  // field 9 as a plain number where a record belongs, so it is skipped too.
  EXPECT_FALSE(fault);
  EXPECT_EQ(engine::ToHex(Written(push)),
            "4a05080152"
            "0172");

  DataRoomInfor one, other;
  other.ListPlayerView = {std::make_shared<DataPlayerInfor>(), std::make_shared<DataPlayerInfor>()};
  other.SongData = std::make_shared<DataSongInfor>();
  other.SongData->SongName = "Ode";
  other.Password = "secret";
  one.Status = 5;
  // A Status of 0 in other counts as not set and leaves the 5 alone. List elements are shared with
  // other afterwards, while the single record SongData is built anew.
  one.MergeFrom(other);
  EXPECT_EQ(one.Status, 5);
  EXPECT_EQ(one.ListPlayerView, other.ListPlayerView);
  EXPECT_NE(one.SongData, other.SongData);
  EXPECT_TRUE(one.SongData->Equals(*other.SongData));
  EXPECT_EQ(one.ToString(),
            R"({"status":5,"listPlayerView":[{},{}],"songData":{"songName":"Ode"},"password":"***"})");

  // Unlike merging, cloning copies the list's elements too, so a new score in one doesn't reach
  // the copy.
  const DataRoomInfor copy = one.Clone();
  one.ListPlayerView[0]->Score = 3;
  EXPECT_EQ(copy.ListPlayerView[0]->Score, 0);
  EXPECT_FALSE(copy.Equals(one));
  // The list is added to itself, 2 and 2 making 4, so merging must bear that its source grows
  // while it is read.
  one.MergeFrom(one);
  EXPECT_EQ(one.ListPlayerView.size(), 4u);
}
