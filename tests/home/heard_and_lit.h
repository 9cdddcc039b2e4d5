#pragma once

#include <string>

#include "audio/audio_effect_manager.h"
#include "audio/play_song_preview_manager.h"
#include "cards/song_card_ugui.h"

// The number in its table of the song that is heard in the menus, "-" for none. Says so where light and sound
// are apart: one song is lit, and if one sounds it is that one, with the sign on its card.
inline std::string HeardAndLit() {
  std::string heard;
  for (const AudioSource* source : AudioEffectManager::Instance()->object().GetAllInChildren<AudioSource>())
    if (source->loop() && source->IsPlaying() && source->volume() > 0) heard += source->clip()->name;
  const auto& lit = PlaySongPreviewManager::CurrentHighlightSong();
  if (!heard.empty() && (!lit || heard != lit->songName))
    return heard + " under the light of " + (lit ? lit->songName : "none");
  for (const auto* card : FindAllOfType<Orvane::Cantrels::SongCardUGUI>()) {
    if (!card->Model() || !card->CardVS || !card->PreviewCtrl || !card->object().IsActiveInHierarchy())
      continue;
    const bool isLit = lit && card->Model()->Equals(*lit);
    if ((card->CardVS->state() == 1) != isLit ||
        (card->PreviewCtrl->state() > 0) != (isLit && !heard.empty()))
      return "the card of " + card->Model()->songName + " is wrong";
  }
  return heard.empty() ? "-" : std::to_string(lit->GetIndexSong());
}
