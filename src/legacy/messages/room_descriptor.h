#pragma once

#include <vector>

#include "legacy/messages/room_message.h"

// The messages as the format itself describes them: what another program needs to read them. Each of these
// records is a message of the format, too.
namespace Orvane::server::protobuf::ZQ::Dataclass {

struct DescriptorOptions : RoomMessage<DescriptorOptions> {
  bool isMapEntry = false;
  std::string codeNamespace;
};

struct DescriptorField : RoomMessage<DescriptorField> {
  std::string name;
  int32_t number = 0, label = 0, type = 0;
  std::string typeName;
};

struct DescriptorEnumValue : RoomMessage<DescriptorEnumValue> {
  std::string name;
  std::optional<int32_t> number;  // written also where it is 0
};
struct DescriptorEnum : RoomMessage<DescriptorEnum> {
  std::string name;
  std::vector<DescriptorEnumValue> values;
};

struct DescriptorMessage : RoomMessage<DescriptorMessage> {
  std::string name;
  std::vector<DescriptorField> fields;
  std::vector<DescriptorMessage> nested;
  std::vector<DescriptorEnum> enums;
  std::optional<DescriptorOptions> options;
};

struct DescriptorFile : RoomMessage<DescriptorFile> {
  std::string name, package;
  std::vector<DescriptorMessage> messages;
  std::optional<DescriptorOptions> options;
  std::string syntax;
};

struct OrvZqTransferReflection {
  static const DescriptorFile& Descriptor();  // made when it is first asked for
};

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
