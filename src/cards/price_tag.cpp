/*
 * Shows a price with the icon and frame colour of its currency; both icons are set on each call,
 * so a tag can change from one currency to the other.
 */
#include "cards/price_tag.h"

#include "engine/data/describe.h"

DESCRIBE(PriceTag) {
  field("label", &PriceTag::label).Required();
  field("diamond", &PriceTag::diamond).Required();
  field("coin", &PriceTag::coin).Required();
  field("frame", &PriceTag::frame).Required();
  field("diamondColour", &PriceTag::diamondColour);
  field("coinColour", &PriceTag::coinColour);
}

void PriceTag::Show(int amount, bool isCoins) {
  label->SetText(std::to_string(amount));
  diamond->SetActive(!isCoins);
  coin->SetActive(isCoins);
  frame->colour = isCoins ? coinColour : diamondColour;
}
