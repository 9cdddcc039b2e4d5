#pragma once

#include "engine/draw/particles.h"

// What a play knows of the word hunt: the letters that are still missing, and those that it has shown. Which
// tiles carry them is up to the hunt; while there is none, no letter appears.
class WordHuntLetters : public Component {
  DESCRIBED;

 public:
  enum class WordPosEnum : int32_t { CENTER, LEFT, RIGHT, TOP, BOTTOM };  // beside its tile, or on it
  struct LetterShownInfo {
    int index = 0;  // in the word
    std::string letter;
    float timeAppear = 0;
    WordPosEnum position = WordPosEnum::CENTER;
  };

  static bool HasBegun();  // a new player first gets to know the tiles
  static bool isWordHuntGame();
  // The last one shown of that letter, or none.
  const LetterShownInfo* GetLetterShownInfo(const std::string& letter) const;
  void OnLetterShown(const LetterShownInfo& shown);  // a tile has it
  void TileWord_OnHit(Vec3 place);                   // a letter there was found

  int letterShown = 0, letterCollected = 0;
  std::vector<int> lettersIndexInWord;
  std::vector<std::string> letters;  // still missing
  std::string FullWord;
  std::vector<LetterShownInfo> letterShownInfos;
  // Seconds of the song: when the next letter comes, and when the first one does.
  float timeToSpawnLetter = 0, timeToSpawn1stLetter = 10, timeToSpawnLetterCheckPoint = 5;

  void OnFirstFrame() override;

 private:
  void SetLettersToCollect();
  void WordHuntManager_OnCollected(const std::vector<std::string>& hunted);

  Ref<ParticleSystem> collected;
};
