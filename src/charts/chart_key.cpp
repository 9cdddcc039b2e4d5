/*
 * Derives an AES key and start vector from a password and salt, then enciphers and deciphers whole
 * charts with them.
 */
#include "charts/chart_key.h"

#include "engine/data/crypto.h"

namespace {
constexpr int kIterations = 1000;
constexpr size_t kKeySize = 32, kVectorSize = 16;
}  // namespace

ChartKey::ChartKey(std::string_view passPhrase, std::string_view salt)
    : ChartKey(OfPassword(engine::Sha256(passPhrase), salt)) {}

ChartKey ChartKey::OfPassword(std::string_view password, std::string_view salt) {
  // One derivation yields 48 bytes, 32 for the key and 16 for the vector. Changing a size or the
  // iterations makes existing charts unreadable.
  const std::string derived = engine::DeriveKey(password, salt, kIterations, kKeySize + kVectorSize);
  ChartKey key;
  key.key_ = derived.substr(0, kKeySize);
  key.vector_ = derived.substr(kKeySize);
  return key;
}

std::string ChartKey::Protect(std::string_view chart) const {
  return engine::EncryptAes(chart, key_, vector_);
}

std::optional<std::string> ChartKey::Open(std::string_view bytes) const {
  return engine::DecryptAes(bytes, key_, vector_);
}
