#pragma once

// Whether ads that fill the screen are in force at a song's end, but the last one was just now.
bool IsAdAfterLossTooSoon();
void NoteAdAfterLoss();  // one was shown
