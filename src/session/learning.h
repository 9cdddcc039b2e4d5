#pragma once

bool IsLearningInPhases();  // a new player, one thing after the other
