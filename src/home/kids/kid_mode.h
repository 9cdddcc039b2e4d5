#pragma once

// What is kept of the child's mode. Whether the player is in it says ABTestManager::IsInKidMode.
struct KidMode {
  static bool IsChosen();
  static void Choose(bool isOn);

  // The first entry offers to ask for the device's lock on the way back.
  static bool IsOfferPast();
  static void EndOffer();
  static bool IsPasscodeUsed();
  static void UsePasscode(bool isUsed);
};
