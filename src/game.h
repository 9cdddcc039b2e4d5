#pragma once

// What every piece of the game sees: the engine's objects, events and log under their plain names.
#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/object/object.h"
#include "engine/time/event.h"

using namespace engine;
