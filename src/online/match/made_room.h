#pragma once

// Puts made players in a room, for a look without a server. The first one is who looks.
void ShowMadeRoom(int players);
// A moment passes in it.
void PlayOnInMadeRoom(int ownScore);
