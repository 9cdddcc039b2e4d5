#pragma once

#include "engine/data/json.h"

// Two states of one profile become one. Nothing here knows a network; from any thread.
namespace ProfileJoin {

enum class Who : bool { SameAccount, Guest };

// What both sides had, what is here and what is there, each as SharedPart gives it.
engine::Json Join(const engine::Json& common, const engine::Json& here, const engine::Json& there,
                  Who who = Who::SameAccount);

// What two states differ by in all that is counted, such as diamonds.
engine::Json Gain(const engine::Json& before, const engine::Json& after);
// The profile without what it got under names of gifts that the other side has got, too, since both had the
// same.
engine::Json CountedOnce(engine::Json profile, const engine::Json& common, const engine::Json& there);

// The profile without what belongs to this device alone.
engine::Json SharedPart(engine::Json profile);
// The whole profile again: `shared`, with what belongs to this device.
engine::Json WithOwnPart(engine::Json shared, const engine::Json& profile);

// Whether both say the same, in whatever order their members stand.
bool IsSame(const engine::Json& a, const engine::Json& b);

}  // namespace ProfileJoin
