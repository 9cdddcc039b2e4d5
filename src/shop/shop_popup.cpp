#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "navigation/view_stack/sv_view.h"
#include "shop/open_shop_data.h"
#include "ui/text/text_orv.h"

// Tells what the player is short of, or that there is nothing to buy.
class ShopPopup : public SVView {
 public:
  Ref<TextOrv> notice;
  void OnSet(const Any& data) override {
    const std::string notify = data.Or(OpenShopData()).notify;
    notice->SetText(notify.empty() ? Localization::Get("ShopIsEmpty") : notify);
  }
  void ShowSample() { OnSet({}); }
};

DESCRIBE(ShopPopup) {
  base<SVView>();
  field("notice", &ShopPopup::notice).Required();
  method("ShowSample", &ShopPopup::ShowSample);
}
