#pragma once

#include "charts/note_data.h"
#include "engine/sound/clip.h"

class ConfigSongDataItem;

// Readies the open field, and the stars to be earned on it, for a song. Without a clip the song's own voice
// plays it.
void SetUpRun(ConfigSongDataItem& song, const Cantrel::NoteList& notes, const Ref<AudioClip>& clip = {});

// The first start ever of the chosen song is an event.
void TellFirstStart();
