/*
 * Fills and shows the panel that offers an album once its trial is over. ShowTrialStep stores the
 * album and then calls the virtual InitUI, so the themed panel can report the showing before the
 * shared texts, price and picture are set. The sample methods take the same path with fixed
 * albums.
 */
#include "shop/trial/trial_content.h"

#include "analytics/analytics_helper.h"
#include "cards/samples.h"
#include "catalogue/songs/config_song_pack.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "session/song_lock.h"
#include "ui/text/fill_text.h"

DESCRIBE(TrialContent) {
  field("lbName", &TrialContent::lbName).Required();
  field("lbDes", &TrialContent::lbDes).Required();
  field("lbPriceDiamond", &TrialContent::lbPriceDiamond).Required();
  field("trialImage", &TrialContent::trialImage).Required();
  method("ShowSample", &TrialContent::ShowSample);
  method("ShowSampleLong", &TrialContent::ShowSampleLong);
}
DESCRIBE(TrialThemesContent) {
  base<TrialContent>();
}

void TrialContent::ShowTrialStep(std::shared_ptr<ConfigSongPackItem> pack) {
  constexpr float kAppears = 0.25f;  // seconds
  object().SetActive(true);
  // InitUI reads dataPack, so the album is stored first; a null pack must not be passed in.
  dataPack = std::move(pack);
  InitUI();
  if (CanvasGroup* const group = object().Get<CanvasGroup>()) {
    group->alpha = 0;  // its texts are laid out with the next frame
    TweenNumber(*group, 0, 1, kAppears, [group](float alpha) { group->alpha = alpha; });
  }
}

void TrialContent::InitUI() {
  lbName->SetPlainText(dataPack->Title());
  lbDes->SetPlainText(FillText("639", "[author]", dataPack->By()));
  // An album of another type has no price in diamonds, so its tag is hidden and left unfilled.
  const bool isForSale = dataPack->TypeP() == TypesPack::DIAMOND;
  lbPriceDiamond->object().SetActive(isForSale);
  if (isForSale) lbPriceDiamond->Show(dataPack->priceDiamond);
  if (!dataPack->trialimage.empty()) trialImage->UpdateImageURL(dataPack->trialimage);
}

bool TrialContent::HasSold() const {
  // False until ShowTrialStep has stored an album, so it can be asked before the offer appears.
  return dataPack && IsHeld(*dataPack);
}

void TrialThemesContent::InitUI() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("popular_trial_show", "from",
                                                               dataPack->albumName);
  TrialContent::InitUI();
}

void TrialContent::ShowSample() {
  ShowTrialStep(shop_samples::Albums()[0]);
}
void TrialContent::ShowSampleLong() {
  ShowTrialStep(shop_samples::Albums()[1]);
}
