#pragma once

#include "engine/time/event.h"
#include "engine/ui/graphic.h"

namespace engine {

// A picture that comes from an address. It shows its default meanwhile and when nothing comes; an answer that
// arrives after another address was set is dropped.
class WebImage : public Image {
 public:
  Event<bool> loaded;  // whether the picture came
  Ref<Sprite> defaultSprite;

  const std::string& Address() const { return address_; }
  void SetAddress(std::string_view address);  // empty: the default alone
  bool IsLoading() const { return loading_; }
  // With neither there is nothing to see, not even the plain rectangle of other images.
  void Draw(Painter& painter, const Affine& place, float alpha) override {
    if (sprite) Image::Draw(painter, place, alpha);
  }

 private:
  std::string address_;
  uint32_t request_ = 0;
  bool loading_ = false;
};

// Where such pictures come from. Whoever keeps downloaded pictures takes this over; it answers at once with
// one that it has, else in a later frame, and none for what can't be had.
using PictureSource = std::function<void(const std::string& address, std::function<void(Ref<Sprite>)> done)>;
void SetPictureSource(PictureSource source);

}  // namespace engine
