#include "charts/chart_key.h"

#include "engine/data/crypto.h"

namespace {
constexpr int kIterations = 1000;
constexpr size_t kKeySize = 32, kVectorSize = 16;
}  // namespace

ChartKey::ChartKey(std::string_view passPhrase, std::string_view salt) {
  std::string derived =
      engine::DeriveKey(engine::Sha256(passPhrase), salt, kIterations, kKeySize + kVectorSize);
  key_ = derived.substr(0, kKeySize);
  vector_ = derived.substr(kKeySize);
}

std::string ChartKey::Protect(std::string_view chart) const {
  return engine::EncryptAes(chart, key_, vector_);
}

std::optional<std::string> ChartKey::Open(std::string_view bytes) const {
  return engine::DecryptAes(bytes, key_, vector_);
}
