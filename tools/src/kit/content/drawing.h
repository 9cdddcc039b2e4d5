#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "kit/content/picture.h"

namespace kit {

// What all drawings share: named colours, written {coral} in a drawing, and the definitions of shared.svg
// (gradients, filters, symbols), which every drawing can refer to.
struct DrawingKit {
  std::map<std::string, std::string, std::less<>> colours;
  std::string definitions;

  // `colours`: lines of a name and a colour.
  static DrawingKit Read(const std::string& coloursFile, std::string_view colours,
                         const std::string& sharedFile, std::string_view shared);
};

// One picture to be, as SVG.
struct Drawing {
  std::string name;  // the file's own, or the one it has in its family
  std::string file;  // for messages
  std::string svg;
};

// A .svg file is one drawing. A .family file is many alike: an <svg> with gaps such as {hue} or {body}, and a
// <picture name="..." hue="...">body</picture> for each. Defaults stand as attributes of <family>. A further
// <svg> draws each of them once more; its `ending` is put behind their names.
std::vector<Drawing> ReadDrawings(const DrawingKit& kit, const std::string& file, std::string_view text);

// Invisible shapes say how a picture is used: <circle id="pivot"> is the point it stands on, else its centre;
// <rect id="stretch"> is the part that grows when it is drawn larger. `scale` is pixels per unit of the
// drawing.
Picture Rasterise(const Drawing& drawing, float scale);

}  // namespace kit
