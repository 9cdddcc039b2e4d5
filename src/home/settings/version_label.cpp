#include "base/game_const.h"
#include "engine/data/describe.h"
#include "ui/text/text_orv.h"

namespace Orvane {

// Makes the text beside it the game's version: "v1.0.3".
class VersionLabel : public Component {
 public:
  void OnEnabled() override { object().Get<TextOrv>()->SetText("v" + GameConst::VERSION()); }
};

}  // namespace Orvane

using Orvane::VersionLabel;
DESCRIBE(VersionLabel) {}
