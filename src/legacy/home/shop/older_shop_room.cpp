#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"

// The room of the scene "OlderShop", which no screen leads to yet.
class OlderShopRoom : public Component {
 public:
  Ref<SceneObject> shop;

  void OnFirstFrame() override {
    LoadForSample(*this, [shop = shop] { shop->SetActive(true); });
  }
};

DESCRIBE(OlderShopRoom) {
  field("shop", &OlderShopRoom::shop).Required();
}
