#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/time/scheduler.h"

// Reads the text of a table on a worker thread.
struct FileHelpersThread {
  // The callback gets the table on that thread, whether its text was good or not. An empty text is left
  // alone.
  template <class TData>
  void LoadFromString(std::string text, std::function<void(std::shared_ptr<TData>)> callback) {
    if (text.empty()) return;
    engine::RunInBackground([text = std::move(text), callback = std::move(callback)] {
      const auto table = std::make_shared<TData>();
      table->AppendConfigFromData(text);
      if (callback) callback(table);
    });
  }
};
