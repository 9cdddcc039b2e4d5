#pragma once

class ConfigSongDataItem;

// For who wants to play a song that is closed: leads to the shop, to the battles, or says which level is
// missing. Nothing is bought.
void ShowWhatOpens(const ConfigSongDataItem& song);
