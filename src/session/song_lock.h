#pragma once

class ConfigSongDataItem;

// Whether the player may play a song. It is the one rule: StartPlay holds to it, and whoever shows a song
// asks it, too, so that a song that looks open is open. What the player made or won is, whatever its kind.
bool checkSongUnlock(const ConfigSongDataItem& song);
// The same without today's song, which is closed again tomorrow.
bool IsOpenEveryDay(const ConfigSongDataItem& song);

// What was played before songs had to be won stays open. Asked at each start, done at the first.
void KeepPlayedSongsOpen();
