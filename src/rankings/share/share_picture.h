#pragma once

#include "catalogue/assets/load_web_image.h"
#include "rankings/share/social_post.h"

// The picture that came to be shared, and its link to copy.
class SharePicture : public Component {
 public:
  Ref<LoadWebImage> picture;
  Ref<SceneObject> waiting;

  void Show(const IResultShareRequest& result);
  void CopyLink() { SocialPost::CopyLink(result_); }
  void Close();
  Event<> closed;

  void OnCreated() override;
  void ShowSample();

 private:
  IResultShareRequest result_;
};
