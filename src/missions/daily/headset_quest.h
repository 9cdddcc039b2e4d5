#pragma once

#include "engine/time/routine.h"

// For a quest that asks for a headset.
void ReportHeadset();               // one is there
engine::Routine HeadsetReported();  // waits for one, then reports it
