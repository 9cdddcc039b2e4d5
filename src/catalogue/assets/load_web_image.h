#pragma once

#include <functional>
#include <string>

#include "engine/ui/web_image.h"
#include "game.h"

// A picture from a link, shared by all who show it and kept on the device. Callbacks are called when the
// picture is there or can't be had.
class LoadWebImage : public WebImage {
 public:
  const std::string& link() const { return Address(); }

  void Load(std::function<void()> callback = {});  // again, unless somebody has it already
  void UpdateImageURL(std::string_view link, std::function<void()> callback = {});
  void ForceUpdateImgUrl(std::string_view link, std::function<void()> callback = {});
  void LoadDefaultImg();
  void Refresh() { Load(); }

  // So that a popup opens with its picture: tells whether it came.
  static void PreloadImage(std::string_view link, std::function<void(bool)> callback = {});

  void OnCreated() override;
  void OnEnabled() override;  // a picture that failed is tried again

 private:
  std::vector<std::function<void()>> waiting_;
  bool hasFailed_ = false;
};
