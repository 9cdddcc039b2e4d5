#pragma once

#include "ui/text/gradient_text_effect.h"
#include "ui/text/text_orv.h"

namespace Orvane {

// The small coloured word on a song card: how hard the song is, or that it is new. The feature
// "SongDifficulty" says how each looks; one that it doesn't know shows its own text in plain colours.
class SongTagScript : public Component {
 public:
  Ref<TextOrv> _text;
  Ref<Image> _background;

  void UpdateUI(std::string_view tag);
};

}  // namespace Orvane
