#include "engine/data/describe.h"
#include "navigation/view_stack/sv_view.h"
#include "shop/open_shop_data.h"
#include "ui/text/text_orv.h"

// Tells what the player is short of.
class ShopPopup : public SVView {
 public:
  Ref<TextOrv> notice;
  void OnSet(const Any& data) override { notice->SetText(data.Or(OpenShopData()).notify); }
};

DESCRIBE(ShopPopup) {
  base<SVView>();
  field("notice", &ShopPopup::notice).Required();
}
