#pragma once

#include <string>

// Longer documents that GameConfigFirebase begins with.

// The welcome's questions: favourite genres, gender and age.
std::string DemographicSurvey();

// Missions by their kind, with the numbers to choose from.
inline constexpr const char* kFirstMissions =
    R"([{"mission":1,"values":[5]},{"mission":2,"values":[10]},{"mission":4,"values":[5]},)"
    R"({"mission":9,"values":[3]},{"mission":12,"values":[3]},{"mission":16,"values":[2]}])";
inline constexpr const char* kSecondMissions =
    R"([{"mission":3,"values":[2,3,4,5]},{"mission":6,"values":[1]},{"mission":7,"values":[1]},)"
    R"({"mission":8,"values":[5]},{"mission":11,"values":[1000,1500,2000]},{"mission":13,"values":[50,100]},)"
    R"({"mission":14,"values":[1]}])";
// What a mission pays, and how often each comes.
inline constexpr const char* kMissionRewards =
    R"([{"rewards":[4],"values":[3],"percent":225},{"rewards":[3],"values":[3],"percent":225},)"
    R"({"rewards":[4,3],"values":[1,2],"percent":225},{"rewards":[3,4],"values":[1,2],"percent":225},)"
    R"({"rewards":[9],"values":[1],"percent":5}])";
