#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/object/ref.h"

// Asks the ranking model, with a signature. Its address and key are settings ("rankingModelUrl",
// "rankingModelKeyId", "rankingModelKey"); while one is unset nothing is sent.
struct AswPOST {
  using Answer = std::function<void(const std::optional<std::string>& text)>;  // none when that failed

  std::string service = "sagemaker", region = "us-east-1";
  std::string content_type = "application/json";

  void SendAmasonS3Request(std::string jsonData, Answer callback, engine::Ref<engine::Tracked> owner) const;
  // What the header "Authorization" says, for a moment written "20261223T184900Z".
  std::string Authorization(std::string_view host, std::string_view body, std::string_view time,
                            std::string_view keyId, std::string_view key) const;
};
