#pragma once

#include <string>

// Puts the player back into the tutorial, with the song it is taught with. `from` says who asked.
void PlayFirstLessonAgain(const std::string& from);
// Whoever comes home from it is past the tutorial again, and back in the settings.
void ReturnFromFirstLesson();
