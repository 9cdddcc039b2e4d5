#pragma once

#include <string>
#include <vector>

#include "kit/content/build.h"
#include "kit/content/drawing.h"
#include "kit/content/picture.h"

namespace kit {

struct ContentFolders {
  std::string
      project;  // its assets/ are the sources; a change in the builder's own code makes anew what it makes
  std::string products;                   // what the game loads
  std::string names = "names.txt";        // below assets/: what is made, and its names. names/ has more
  std::function<void(int)> onSongs = {};  // hears how many songs will be rendered, before it begins
};

// Makes what assets/names.txt and the files in assets/names/ list.
BuildReport BuildContent(const ContentFolders& folders);

// A source's text; a missing file is a Fault.
std::string Read(const std::string& file);
// The .txt files in a folder. What an editor keeps beside them isn't ours.
std::vector<std::string> FindTexts(const std::string& folder);
bool IsDrawing(const std::string& file);

// The colours and definitions of the project's drawings, and the files in which they stand.
DrawingKit ReadDrawingKit(const std::string& assets);
std::vector<std::string> DrawingKitFiles(const std::string& assets);

// The pictures drawn in a folder of assets/, or one of them, at a scale, to be looked at.
std::vector<Picture> DrawPictures(const std::string& assets, const std::string& source, float scale);

}  // namespace kit
