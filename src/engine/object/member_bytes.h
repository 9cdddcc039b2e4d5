#pragma once

#include <array>
#include <cstring>

namespace engine::detail {

// A pointer to any member function, kept as bytes: it can be compared, and a list of them needs no templates.
struct MemberBytes {
  std::array<unsigned char, 16> bytes{};
  friend bool operator==(const MemberBytes&, const MemberBytes&) = default;
  template <class M>
  static MemberBytes Of(M member) {
    static_assert(sizeof(M) <= sizeof(bytes));
    MemberBytes result;
    std::memcpy(result.bytes.data(), &member, sizeof(M));
    return result;
  }
  template <class M>
  M As() const {
    M member;
    std::memcpy(&member, bytes.data(), sizeof(M));
    return member;
  }
};

}  // namespace engine::detail
