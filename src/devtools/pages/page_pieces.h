#pragma once

#include <functional>
#include <string>

#include "engine/ui/controls.h"
#include "engine/ui/recycling_list.h"

// What pages have in common that put something from outside into the running game.
struct PagePieces {
  // First on a page, in gold: what is on now. A touch takes it out.
  static void WhatIsOn(const std::string& text, const std::string& wayBack, std::function<void()> takeOut);
  // For a text of any length, with buttons to paste, copy and clear it.
  static InputField& LongField(const std::string& hint, const std::string& text);
  // The last two alone; what each says when it has.
  static void CopyAndClear(const Ref<InputField>& field, const char* copied = "Copied",
                           const char* cleared = "Cleared");
  // The lines of a text of any length, in a window that takes what `above` leaves of the panel.
  static RecyclingList& LongText(float above);
  static void ShowLines(RecyclingList& window, const std::string& text);
  static void MainButton(const std::string& text, std::function<void()> pressed);  // what most want next
};
