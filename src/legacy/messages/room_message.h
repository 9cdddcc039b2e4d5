#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/describe.h"

// The messages of an earlier battle, in Protocol Buffers (proto3). Each is a plain record: its description is
// the table by which it is written and read. An assigned copy shares the records inside, a Clone has its own.
namespace Orvane::server::protobuf::ZQ::Dataclass {

struct DescriptorMessage;
const DescriptorMessage& DescriptorOf(const std::type_info& message);

// What is wrong with an input, and at which byte.
struct BadInput {
  std::string what;
  size_t at = 0;
};

// All that messages do, whatever their fields.
struct MessageCodec {
  static void Write(const ValueType& type, const void* message, std::string& out);
  static std::optional<BadInput> Read(const ValueType& type, void* message, std::string_view input);
  static void Merge(const ValueType& type, void* to, const void* from);
  static void Unshare(const ValueType& type, void* message);
  static bool AreEqual(const ValueType& type, const void* a, const void* b);
  static size_t Hash(const ValueType& type, const void* message);
  static Json ToJson(const ValueType& type, const void* message);  // for logs: secrets are left out
};

template <class M>
struct RoomMessage {
  M Clone() const {
    M copy = Self();
    MessageCodec::Unshare(kValueType<M>, &copy);
    return copy;
  }
  // Lists grow, all else is replaced where the other has something. The items of lists are shared from then
  // on.
  void MergeFrom(const M& other) { MessageCodec::Merge(kValueType<M>, this, &other); }
  // What stands before a fault is taken.
  std::optional<BadInput> MergeFrom(std::string_view input) {
    return MessageCodec::Read(kValueType<M>, this, input);
  }
  void WriteTo(std::string& out) const { MessageCodec::Write(kValueType<M>, this, out); }
  int CalculateSize() const {
    std::string written;
    WriteTo(written);
    return int(written.size());
  }
  bool Equals(const M& other) const { return MessageCodec::AreEqual(kValueType<M>, this, &other); }
  int GetHashCode() const { return int(MessageCodec::Hash(kValueType<M>, this)); }
  std::string ToString() const { return MessageCodec::ToJson(kValueType<M>, this).Dump(); }

  static std::pair<M, std::optional<BadInput>> Parser(std::string_view input) {
    M message;
    std::optional<BadInput> fault = message.MergeFrom(input);
    return {std::move(message), std::move(fault)};
  }
  static const DescriptorMessage& Descriptor() { return DescriptorOf(typeid(M)); }

 private:
  const M& Self() const { return static_cast<const M&>(*this); }
};

// The number that a member has in its message: NumberOf(&ANNOUCERoomFinish::RoomId).
template <class M, class T>
int NumberOf(T M::*member) {
  const M message;
  for (const Field* const field : TypeInfo::Of<M>()->fields()) {
    if (field->In(&message) == &(message.*member)) return field->number;
  }
  return 0;
}

}  // namespace Orvane::server::protobuf::ZQ::Dataclass
