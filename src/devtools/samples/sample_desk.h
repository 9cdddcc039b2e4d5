#pragma once

#include "engine/data/colour.h"
#include "engine/ui/controls.h"
#include "game.h"

// What a sample answers: a line of the log, which its page shows too.
void SampleLog(std::string_view text, LogLevel level = LogLevel::Info);

// The page of the sample that is open. What is put on it goes with the sample.
class SampleDesk {
 public:
  SampleDesk(SceneObject& page, SceneObject& patterns, SceneObject& buttons, SceneObject& show)
      : page_(page), patterns_(patterns), buttons_(buttons), show_(show) {}

  template <class T>
  T& Add() {
    return page_.Add<T>();
  }
  // A room of that height above the buttons, for what is to be seen.
  SceneObject& Show(float height);
  // A piece by its name among the patterns.
  SceneObject& Put(std::string_view pattern, SceneObject& where) const;

  // All of these stand in cells below each other, two in a row.
  Button& Press(std::string_view text, std::function<void()> action);
  InputField& Type(std::string_view hint);
  DropDown& Choose(std::vector<std::string> options);
  Label& Say(std::string_view text);
  void ClearAnswers() const;

 private:
  SceneObject &page_, &patterns_, &buttons_, &show_;
};

// Each lays out its page.
void LayMetronome(SampleDesk& desk);
void LaySecondPlayer(SampleDesk& desk);
void LayServices(SampleDesk& desk);
void LayAdsThere(SampleDesk& desk);
void LayBattle(SampleDesk& desk);
void LayCodecs(SampleDesk& desk);
void LayTeamMessage(SampleDesk& desk);
void LayNetworkIds(SampleDesk& desk);
void LayTouches(SampleDesk& desk);
void LayTextWrap(SampleDesk& desk);
void LayAlbums(SampleDesk& desk);
void LayFrameCost(SampleDesk& desk);
void LayLogLines(SampleDesk& desk);
void LayPicture(SampleDesk& desk);
void LayTyping(SampleDesk& desk);
