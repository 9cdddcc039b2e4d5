/*
 * Listens to the ads' events and shows in a label how many requests led to an ad. OnEnabled and
 * OnDisabled join and leave the event hook; the counts outlast a pause, since neither resets them.
 * LayAdsThere adds the component and a button that asks for an ad.
 */
#include "devtools/samples/fill_rate.h"

#include "ads/ad_helper.h"
#include "devtools/samples/sample_desk.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"

DESCRIBE(AdsV2_FillRate) {
  field("fillRateUI", &AdsV2_FillRate::fillRateUI);
}

void AdsV2_FillRate::OnEnabled() {
  orv::AdsV2::eventHook().Add(this, &AdsV2_FillRate::OnEvent);
  UpdateText();
}

void AdsV2_FillRate::OnEvent(orv::AdsEvent event) {
  if (event.type == orv::AdsEventType::INTER_SHOW_CALLED) {
    ++showCount;
  } else if (event.type == orv::AdsEventType::INTER_SHOW_SUCCESS) {
    ++successMap[event.adsNetworkId];
    ++successCount;
  } else {
    // Other events change no count, so the text stays as it is.
    return;
  }
  UpdateText();
}

void AdsV2_FillRate::UpdateText() {
  // The label is set only after the component was added, and before the first request there is
  // nothing to divide by.
  if (!fillRateUI || showCount < 1) return;
  const auto rate = [this](int count) {
    // Rounds to two decimals: 2 of 3 give 6666.67, then 6667, then 66.67. A network's share is
    // also of all requests, not of the successes.
    return ToText(std::nearbyint(count * 10000.0 / showCount) / 100) + "%\n";
  };
  std::string text = "FillRate: " + std::to_string(successCount) + "/" + std::to_string(showCount) + " : " +
                     rate(successCount);
  for (const auto& [network, count] : successMap)
    text += network + " " + std::to_string(count) + " : " + rate(count);
  fillRateUI->SetPlainText(text);
}

void LayAdsThere(SampleDesk& desk) {
  AdHelper::Instance();  // starts them
  SceneObject& report = desk.Put("Text", desk.Show(120));
  RectOf(report).Stretch();
  desk.Add<AdsV2_FillRate>().fillRateUI = report.Get<Label>();
  desk.Press("Ask for an ad", [] { orv::AdsV2::Api()->Inter_Show({}); });
}
