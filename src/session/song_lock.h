#pragma once

class ConfigSongDataItem;
class ConfigSongPackItem;

// Whether the player may play a song. It is the one rule: StartPlay holds to it, and whoever shows a song
// asks it, too, so that a song that looks open is open. What the player made or won is, whatever its kind.
bool checkSongUnlock(const ConfigSongDataItem& song);
// Whether the player has it, which is the same without today's song: that is closed again tomorrow. Whoever
// offers, prices or gives a song asks this, as it is drawn, as it is pressed, and at each OnBuySong.
bool IsOpenEveryDay(const ConfigSongDataItem& song);
// An album is held by who has bought it, or has all its songs.
bool IsHeld(const ConfigSongPackItem& album);
bool IsForSale(const ConfigSongPackItem& album);  // to this player, for diamonds; a child has none

// What was played before songs had to be won stays open. Asked at each start, done at the first.
void KeepPlayedSongsOpen();
