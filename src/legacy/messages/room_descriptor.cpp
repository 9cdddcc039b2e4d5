/*
 * Builds a protobuf file descriptor for the room messages from the field descriptions they already
 * have, so no separate schema is kept. DescribeFile walks the ordered list of message types,
 * DescribeMessage turns the fields of one type into descriptor fields, and the helpers below it
 * handle enums, maps and type names. The result is made once and shared. DescriptorOf finds a
 * message by its place in that same list, so list and file must keep the same order.
 */
#include "legacy/messages/room_descriptor.h"

#include "engine/object/type_name.h"
#include "legacy/messages/room_envelopes.h"
#include "legacy/messages/room_pushes.h"

using namespace Orvane::server::protobuf::ZQ::Dataclass;

// One record serves for two option messages of protobuf: map_entry belongs to a message's options,
// namespace to a file's. The numbers here and in the records below are those of protobuf's own
// descriptor format; a reader goes by them, so they can't be chosen freely.
DESCRIBE(DescriptorOptions) {
  field("map_entry", &DescriptorOptions::isMapEntry).Number(7);
  field("namespace", &DescriptorOptions::codeNamespace).Number(37);
}
DESCRIBE(DescriptorField) {
  field("name", &DescriptorField::name).Number(1);
  field("number", &DescriptorField::number).Number(3);
  field("label", &DescriptorField::label).Number(4);
  field("type", &DescriptorField::type).Number(5);
  field("type_name", &DescriptorField::typeName).Number(6);
}
DESCRIBE(DescriptorEnumValue) {
  field("name", &DescriptorEnumValue::name).Number(1);
  field("number", &DescriptorEnumValue::number).Number(2);
}
DESCRIBE(DescriptorEnum) {
  field("name", &DescriptorEnum::name).Number(1);
  field("value", &DescriptorEnum::values).Number(2);
}
DESCRIBE(DescriptorMessage) {
  field("name", &DescriptorMessage::name).Number(1);
  field("field", &DescriptorMessage::fields).Number(2);
  field("nested_type", &DescriptorMessage::nested).Number(3);
  field("enum_type", &DescriptorMessage::enums).Number(4);
  field("options", &DescriptorMessage::options).Number(7);
}
DESCRIBE(DescriptorFile) {
  field("name", &DescriptorFile::name).Number(1);
  field("package", &DescriptorFile::package).Number(2);
  field("message_type", &DescriptorFile::messages).Number(4);
  field("options", &DescriptorFile::options).Number(8);
  field("syntax", &DescriptorFile::syntax).Number(12);
}

namespace {

constexpr const char* kRoomPackage = "orv_server_proto_zq_package";

// type_info objects live until the program ends, so keeping their addresses is fine.
template <class... M>
std::vector<const std::type_info*> TypesOf() {
  return {&typeid(M)...};
}
// A message's place here is its position in the file.
const std::vector<const std::type_info*>& RoomMessagesInOrder() {
  // A room message that is missing here is missing from the file, and DescriptorOf throws for it.
  // A new one placed in the middle moves the position of those after it.
  static const auto kAll =
      TypesOf<DataSongInfor, DataPlayerInfor, DataSyncContent, DataRoomInfor, DataChat, REQUESTLogin,
              RESPONSELogin, REQUESTPlayerJoinRoom, RESPONSEPlayerJoinRoom, REQUESTPlayerReadySyncToPlay,
              RESPONSEPlayerReadySyncToPlay, REQUESTChangeRoomToGameplay, RESPONSEChangeRoomToGameplay,
              REQUESTBroadcastBehavior, RESPONSEBroadcastBehavior, REQUESTChatInRoom, RESPONSEChatInRoom,
              REQUESTPing, RESPONSEPing, REQUESTPlayerLeaveRoom, RESPONSEPlayerLeaveRoom,
              REQUESTPlayerCreateRoom, RESPONSEPlayerCreateRoom, REQUESTPlayerJoinCustom,
              RESPONSEPlayerJoinCustom, REQUESTPlayerKickout, RESPONSEPlayerKickout, REQUESTRoomInfo,
              RESPONSERoomInfo, REQUESTAllAvailableRoom, RESPONSEAllAvailableRoom,
              REQUESTPlayerJoinTournament, RESPONSEPlayerJoinTournament, REQUESTPlayerChooseSong,
              REQUESTAutoMode, ANNOUCERoomJoinStatus, ANNOUCERoomMoveToGameplay, ANNOUCERoomSyncStatus,
              ANNOUCERoomErrorToPlay, ANNOUCERoomReadyToPlay, ANNOUCERoomFinish, ANNOUCESyncBehaviorToRoom,
              ANNOUCERoomChat, ANNOUCEKickout, ANNOUCEPickedTournament, ANNOUCESetAutoMode,
              ANNOUCEUpdateRoomInfo, GeneralRequest, GeneralResponse, GeneralEmitFromServer>();
  return kAll;
}

// As the format numbers them.
enum FieldLabel : int32_t { kSingle = 1, kRepeated = 3 };
// Just the types that FieldTypeOf can return, not the full set of the format.
enum FieldType : int32_t {
  kFloat = 2,
  kInt64 = 3,
  kInt32 = 5,
  kBool = 8,
  kString = 9,
  kMessage = 11,
  kEnum = 14
};

// Expects a type already taken out of its list or box, since those would fall to the default and
// count as a message. A map is meant to fall there: on the wire it is a repeated entry message.
FieldType FieldTypeOf(const ValueType& type) {
  using Kind = ValueType::Kind;
  switch (type.kind) {
    case Kind::Text: return kString;
    case Kind::Float: return kFloat;
    case Kind::Bool: return kBool;
    case Kind::Enum: return kEnum;
    // Integers of 8 bytes become int64, narrower ones int32.
    case Kind::Int: return type.size == sizeof(int64_t) ? kInt64 : kInt32;
    default: return kMessage;
  }
}

DescriptorField DescribeField(std::string name, int number, FieldLabel label, FieldType type,
                              const std::string& typeName = "") {
  DescriptorField field;
  field.name = std::move(name);
  field.number = number;
  field.label = label;
  field.type = type;
  // The leading dot marks a full name that is looked up from the root. DataChat becomes
  // ".orv_server_proto_zq_package.DataChat". Plain types such as int32 pass no name and leave it
  // empty.
  if (!typeName.empty()) field.typeName = std::string(".") + kRoomPackage + "." + typeName;
  return field;
}

DescriptorEnum DescribeEnum(const std::type_info& type) {
  DescriptorEnum all;
  all.name = TypeName(type);
  // Stops at the first number without a name, so an enum has to count from 0 without gaps; values
  // after a gap would be left out. proto3 also wants the first value to be 0.
  for (int32_t number = 0; !EnumName(type, number).empty(); ++number) {
    DescriptorEnumValue& value = all.values.emplace_back();
    value.name = EnumName(type, number);
    value.number = number;
  }
  return all;
}

// The protobuf form of a map: a nested message with the key as field 1 and the value as field 2,
// marked as a map entry. The types are fixed to string and int32, so a map of other types needs
// more than this.
DescriptorMessage DescribeMapEntry(const std::string& name) {
  DescriptorMessage entry;
  entry.name = name;
  entry.fields = {DescribeField("key", 1, kSingle, kString), DescribeField("value", 2, kSingle, kInt32)};
  entry.options.emplace().isMapEntry = true;
  return entry;
}

DescriptorMessage DescribeMessage(const std::type_info& type) {
  using Kind = ValueType::Kind;
  DescriptorMessage message;
  message.name = TypeName(type);
  // The type must have a DESCRIBE block, even an empty one, because the result of Find is used
  // unchecked.
  for (const Field* const field : TypeInfo::Find(type)->fields()) {
    const ValueType* held = field->type;
    // Read from the outer type, before the loop below unwraps it; afterwards a list would look
    // like a single value.
    const FieldLabel label = held->kind == Kind::List || held->kind == Kind::Map ? kRepeated : kSingle;
    std::string typeName;
    if (held->kind == Kind::Map) {
      // A field named "scores" gets the entry "ScoresEntry". The entry is nested, so its type name
      // is the message's name, a dot and "ScoresEntry".
      const std::string entry = char(std::toupper(field->name[0])) + field->name.substr(1) + "Entry";
      message.nested.push_back(DescribeMapEntry(entry));
      typeName = message.name + "." + entry;
    } else {
      while (held->kind == Kind::List || held->kind == Kind::Box) held = held->item;
      if (held->kind == Kind::Record) typeName = TypeName(held->id);
    }
    if (held->kind == Kind::Enum) {
      // An enum is described inside the message that uses it, so its name carries the message's
      // name in front.
      message.enums.push_back(DescribeEnum(held->id));
      typeName = message.name + "." + message.enums.back().name;
    }
    message.fields.push_back(DescribeField(field->name, field->number, label, FieldTypeOf(*held), typeName));
  }
  return message;
}

DescriptorFile DescribeFile() {
  DescriptorFile file;
  file.name = "orv_zq_transfer.proto";
  file.package = kRoomPackage;
  for (const std::type_info* const type : RoomMessagesInOrder())
    file.messages.push_back(DescribeMessage(*type));
  file.options.emplace().codeNamespace = "Orvane.server.protobuf.ZQ.Dataclass";
  file.syntax = "proto3";
  return file;
}

}  // namespace

namespace Orvane::server::protobuf::ZQ::Dataclass {

const DescriptorFile& OrvZqTransferReflection::Descriptor() {
  // Built on the first call; a function's static is set up once even if several threads ask
  // together. Callers get a reference that stays valid while the program runs.
  static const DescriptorFile kFile = DescribeFile();
  return kFile;
}

const DescriptorMessage& DescriptorOf(const std::type_info& message) {
  const auto& all = RoomMessagesInOrder();
  // Compares the type_info objects and not their addresses, as one type may have more than one
  // such object.
  const auto place = std::ranges::find_if(all, [&](const std::type_info* type) { return *type == message; });
  // An unlisted type yields the position past the end, and at() throws std::out_of_range. The
  // descriptor records themselves aren't listed either.
  return OrvZqTransferReflection::Descriptor().messages.at(size_t(place - all.begin()));
}

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
