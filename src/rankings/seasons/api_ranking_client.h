#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/describe.h"
#include "rankings/seasons/ranking_records.h"

namespace BattleMode {

// The wire of seasons and tournaments: a form goes out, a record comes back, always. What fails on this side
// comes as a record with kDataError and the reason.
class APIRankingClient : public Component {
 public:
  // Without a body the form has no "data".
  template <std::derived_from<ResultData> Reply>
  void SendRequest(const std::string& address, const std::optional<Json>& body,
                   std::function<void(const Reply&)> callback) {
    const auto reply = std::make_shared<Reply>();
    Send({address, body, reply, [reply](const Json& json) { return ReadJson(json, *reply); },
          [reply] { *reply = {}; }, [reply, callback = std::move(callback)] { callback(*reply); }});
  }

 private:
  struct Exchange {
    std::string address;
    std::optional<Json> body;
    std::shared_ptr<ResultData> reply;
    std::function<bool(const Json&)> read;  // on another thread
    std::function<void()> empty, done;
  };
  void Send(const Exchange& exchange);
};

}  // namespace BattleMode
