#pragma once

#include "session/run_result.h"

// Books a run that has ended into the profile, once, and tells everybody (MessageBusType::RunBooked). What
// the profile knows of it, the best score before and whether this is a new one, is filled in here. A run that
// is started anew, or was a trial, is only remembered as the last one.
void BookRun(RunResult run);
