#pragma once

#include <string>
#include <string_view>

namespace engine {

// An MP3 with damaged places, from the web perhaps, in which as much silence stands as was lost there: what
// comes behind them keeps its time. Empty if it has none.
std::string FillMp3Gaps(std::string_view bytes);

}  // namespace engine
