#pragma once

#include <map>
#include <string>

#include "engine/object/any.h"

// A value that the console window shows while it changes. It is known by its name as long as it lives:
//
//   WatchFloat speed{"speed"};  ...  speed.Value = 2;
class WatchVar {
 public:
  explicit WatchVar(std::string name);  // throws where there is one of that name
  virtual ~WatchVar();
  WatchVar(const WatchVar&) = delete;

  const std::string name;
  virtual engine::Any GetValue() const = 0;
  virtual std::string Text() const = 0;

  static const std::map<std::string, WatchVar*>& All();  // of this run, by name
};

struct WatchFloat : WatchVar {
  using WatchVar::WatchVar;
  float Value = 0;
  engine::Any GetValue() const override { return Value; }
  std::string Text() const override;
};
struct WatchInt : WatchVar {
  using WatchVar::WatchVar;
  int32_t Value = 0;
  engine::Any GetValue() const override { return Value; }
  std::string Text() const override { return std::to_string(Value); }
};
struct WatchBool : WatchVar {
  using WatchVar::WatchVar;
  bool Value = false;
  engine::Any GetValue() const override { return Value; }
  std::string Text() const override { return Value ? "True" : "False"; }
};
