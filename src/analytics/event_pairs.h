#pragma once

#include "services/event_params.h"

// Pieces that events of several kinds share.
namespace Orvane::Utils {

Param Connection();                         // whether the player is online
ParamValue IfAny(const std::string& text);  // none for an empty one
Params operator+(Params params, const Params& more);

}  // namespace Orvane::Utils
