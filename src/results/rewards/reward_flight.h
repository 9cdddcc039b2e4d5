#pragma once

enum class RewardKind { Coins, Diamonds };

// What was won flies to the counter that holds it, on the screen that has one.
void FlyToCounter(RewardKind kind);
