#pragma once

#include "engine/files/resources.h"
#include "game.h"

// Takes a text of the game through its codecs. What comes out is shown: the resources of an installed game
// can't be written.
class EncodeDecode : public Component {
 public:
  Ref<TextAsset> fileText;

  void Decode();
  void EndCode();
  void DecodeMidi();
  static std::optional<std::string> DeCryptMidiFile(std::string_view bytes);
  static std::string MidiName(std::string name);  // under which a protected one would be saved

 private:
  void SaveFileToResource(std::string_view bytes, const std::string& name);
};

// Opens protected files. A file that doesn't open leaves nothing behind.
class testCrypto : public Component {
 public:
  void OnCreated() override;  // makes the file that the first one opens
  bool onBtnRunClick();
  // A chart of the game, with its key or another one.
  bool DecryptFile(const std::string& midiKey);
  void TimeIt();

  static std::string Folder();
};
