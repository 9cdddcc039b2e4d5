/*
 * Lays out a word as a centred row of keys, copying the first key as needed and hiding spare ones
 * for reuse.
 */
#include "liveops/wordhunt/word_keys.h"

#include "engine/data/describe.h"
#include "engine/ui/graphic.h"

DESCRIBE(WordKeys) {
  field("key", &WordKeys::key).Required();
  field("spacing", &WordKeys::spacing);
}

void WordKeys::Show(const std::vector<HuntedKey>& word) {
  SceneObject& row = *key->parent();
  while (row.children().size() < word.size()) Instantiate(*key, &row);
  const float step = RectOf(*key).Width() + spacing, width = float(word.size()) * step - spacing;
  for (size_t i = 0; i < row.children().size(); ++i) {
    SceneObject& shown = *row.children()[i];
    shown.SetActive(i < word.size());
    if (i >= word.size()) continue;
    shown.GetInChildren<Label>(true)->SetText(word[i].Text());
    // With keys 100 wide, spacing 6 and five letters, the centres run from -212 through 0 to 212.
    RectOf(shown).position.x = (float(i) + 0.5f) * step - (width + spacing) / 2;
  }
  row.SetLocalScale(std::min(1.0f, RectOf(object()).Width() / std::max(width, 1.0f)));
}
