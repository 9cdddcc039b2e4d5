#pragma once

#include "catalogue/assets/load_web_image.h"
#include "engine/time/routine.h"
#include "engine/ui/canvas.h"
#include "ui/text/text_orv.h"

// An ad of our own: one of the game's songs, and something worth knowing about it.
class HouseCard : public Component {
 public:
  Ref<LoadWebImage> cover;
  Ref<TextOrv> title, text;
  Ref<CanvasGroup> look;
  bool isShort = false;  // who wrote the song has to do
  // Of one that is watched for a reward.
  Ref<SceneObject> reward;
  Ref<Image> ring;
  Ref<TextOrv> left;

  struct Visit {
    float seconds = 0;  // until it closes by itself
    bool hasReward = false;
    std::function<void()> clicked = [] {}, rewarded = [] {}, closed = [] {};
  };

  bool TakeNext();  // the next song; false while there is none
  void Prepare();   // takes it ahead: nothing is left to do when the card opens
  void OpenStrip();
  void Open(Visit visit);
  void Close();
  void Tap() { visit_.clicked(); }
  void ShowSample();
  void ShowSampleReward();

 private:
  void Show(const std::string& cover, const std::string& name, const std::string& sentence);
  void ShowLeft(float seconds);
  Routine Stay();

  Visit visit_;
  bool isPrepared_ = false;
};
