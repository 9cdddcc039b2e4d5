#pragma once

// What a second game on one folder tells the player before it ends.
void TellGameIsOpen();
