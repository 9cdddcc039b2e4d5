/*
 * Shows the card of a shared picture, in a view that holds it or in a popup around the same card.
 * Show turns on the card and its waiting mark, and the image's `loaded` event takes the mark away.
 * Close empties the card and then raises `closed`, which the popup answers by closing itself.
 */
#include "rankings/share/share_picture.h"

#include "navigation/view_stack/sv_view.h"

DESCRIBE(SharePicture) {
  field("picture", &SharePicture::picture).Required();
  field("waiting", &SharePicture::waiting).Required();
  method("CopyLink", &SharePicture::CopyLink);
  method("Close", &SharePicture::Close);
  method("ShowSample", &SharePicture::ShowSample);
}

void SharePicture::OnCreated() {
  // The mark goes whatever the event reports.
  picture->loaded.Add(this, [this](bool) { waiting->SetActive(false); });
}

void SharePicture::Show(const IResultShareRequest& result) {
  result_ = result;
  object().SetActive(true);
  waiting->SetActive(true);
  picture->SetAddress(result.image);
}

void SharePicture::Close() {
  object().SetActive(false);
  picture->SetAddress("");
  closed();
}

void SharePicture::ShowSample() {
  object().SetActive(true);
  waiting->SetActive(false);
  picture->sprite = LoadResource<Sprite>("covers/default");
}

// Where no view that is open shows it.
class SharePicturePopup : public SVView {
 public:
  Ref<SharePicture> card;

  void OnCreated() override {
    card->closed.Add(this, [this] { OnClose(); });
  }
  // Opened with anything but a result, the popup shows an empty one.
  void OnSet(const Any& shared) override { card->Show(shared.Or(IResultShareRequest())); }
  void ShowSample() { card->ShowSample(); }
};
DESCRIBE(SharePicturePopup) {
  base<SVView>();
  field("card", &SharePicturePopup::card).Required();
  method("ShowSample", &SharePicturePopup::ShowSample);
}
