#pragma once

#include <functional>
#include <string>

#include "engine/app/log.h"

// What a floor asks of one above it, which answers as the game starts:
//
//   Question<bool()> isPartyOn = [] { return false; };              // holds until then
//   AskedByHome().isPartyOn = [] { return Party::Now() != 0; };     // above
//
// A default may say that there is no such thing, never that something is done. Two answers are an error in
// the log, the later one holds. Tests answer `Anew()`.
template <class Signature>
class Question;

template <class Result, class... Args>
class Question<Result(Args...)> {
 public:
  Question() = default;
  template <class Answer>
  requires(!std::same_as<std::remove_cvref_t<Answer>, Question> &&
           std::constructible_from<std::function<Result(Args...)>, Answer>)
      Question(Answer answer, const engine::CodePlace& place = engine::CodePlace::current())
      : answer_(std::move(answer)), place_(place) {}
  Question(const Question&) = default;

  Question& operator=(const Question& answer) {
    if (isAnswered_) {
      engine::LogError("A question is answered at " + ToText(place_) + " and again at " +
                       ToText(answer.place_));
    }
    answer_ = answer.answer_;
    place_ = answer.place_;
    isAnswered_ = true;
    return *this;
  }
  Question& Anew() {
    isAnswered_ = false;
    return *this;
  }

  explicit operator bool() const { return bool(answer_); }
  Result operator()(Args... args) const { return answer_(std::forward<Args>(args)...); }

 private:
  std::function<Result(Args...)> answer_;
  engine::CodePlace place_;
  bool isAnswered_ = false;
};
