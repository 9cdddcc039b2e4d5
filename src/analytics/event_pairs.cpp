/*
 * Supplies the pieces that events put together: an online or offline pair, a value that stays
 * blank for empty text, and a joined list with the left side first.
 */
#include "analytics/event_pairs.h"

#include "engine/net/http.h"

namespace Orvane::Utils {

Param Connection() {
  return {"connection", engine::NetworkReachability() == engine::Reachability::None ? "offline" : "online"};
}

ParamValue IfAny(const std::string& text) {
  return text.empty() ? ParamValue() : text;
}

Params operator+(Params params, const Params& more) {
  params.insert(params.end(), more.begin(), more.end());
  return params;
}

}  // namespace Orvane::Utils
