#pragma once

#include <cstdint>

namespace engine {
struct Field;
class TypeInfo;
}  // namespace engine

// What comes out where two devices have changed the same member of the profile. Each member names its kind
// where it is described. Those of a kind that is marked "one thing" belong together: they come whole from the
// side that is further, which the first of them tells, then the next.
enum class JoinKind : uint8_t {
  Parts,   // a record, or a list or map of records: each of its members by its own kind
  Best,    // the higher figure
  Owned,   // all of both
  Amount,  // what both had, and both changes; never below 0
  Rating,  // the same, never below 100
  Chosen,  // what was added is there, what was removed is gone
  History,
  Further,   // one thing of a day by itself; the day comes first
  Level,     // with its experience, as one sum
  Missions,  // one thing, like all of these:
  WordHunt,
  SongPacks,
  Tournament,
  AdSongs,  // of a day
  Season,
  Own,    // this device's; when a guest joins an account, the account's
  Apart,  // doesn't leave the device
};

// In a description: Joined(field("star", &PlayerSongModel::star), JoinKind::Best);
engine::Field& Joined(engine::Field& field, JoinKind kind);
// None for a member that names no kind.
const JoinKind* JoinKindOf(const engine::Field& field);
