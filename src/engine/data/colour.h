#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/math.h"

namespace engine {

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a name; none when the text is no colour.
std::optional<Colour> ParseColour(std::string_view text);
// "#RRGGBB", with the opacity where there is one.
std::string ToText(Colour colour);

// Gives a colour a name, for the whole program; call it from a static initialiser. "white", "black" and
// "clear" are there.
bool NameColour(std::string_view name, Colour colour);

}  // namespace engine
