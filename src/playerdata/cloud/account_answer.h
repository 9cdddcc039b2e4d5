#pragma once

#include <cstdint>
#include <string>

// What the back end's functions Login and UpdateUserData answer.
struct AccountAnswer {
  enum Code { Stored = 1, Newer = 2, SessionOver = 3 };
  int result_code = 0;
  int64_t server_time = 0;  // ms since 1970
  int64_t revision = 0;     // of the copy
  std::string data;         // the copy: a profile as JSON, "" for none
  // Of Login alone
  std::string session, user_id, user_name;
  bool is_new = false;

  // Whether they may become part of a file's name, and be shown.
  bool HasSoundNames() const;
};
