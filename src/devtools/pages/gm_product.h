#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "catalogue/songs/song_manager.h"

class ConfigSongPack;

// Tables that the product's makers write in a spreadsheet: looked at first, then put into the running game.
class GMProduct {
 public:
  enum class Kind { Pack, Song, Localize };  // songs with their packs, songs alone, texts

  // What can be chosen of these sheets. A song sheet and a pack sheet are a pair by the first word of their
  // names.
  static std::vector<std::string> Entries(const std::vector<std::string>& sheets, Kind kind);

  Kind kind = Kind::Song;
  std::vector<std::string> entries;  // below the first one, which asks to choose
  int chosen = 0;
  bool isBusy = false;  // a sheet is on its way
  std::string btnText = "close";

  void Check();            // asks for the list of sheets; the one that was chosen before is fetched anew
  void Choose(int entry);  // 0: none
  // Uses what was fetched, then tells. Where that can't be used, the page says why.
  void Append(std::function<void()> done);
  void SetKind(Kind wanted);
  bool HasNoSheets() const { return sheets_.empty() && !isBusy; }

 private:
  void Reset();
  void TakeList(const std::string& answer);
  void Ask(const std::string& sheet,
           void (GMProduct::*take)(const std::string& sheet, const std::string& text));
  void TakeSongs(const std::string& sheet, const std::string& text);
  void TakePacks(const std::string& sheet, const std::string& text);
  void TakeTexts(const std::string& sheet, const std::string& text);
  void Tell(const std::string& text, const char* colour = kPlain) const;  // and writes the page anew
  void End(const std::string& text, const char* colour = kPlain);

  static constexpr const char* kPlain = "#3DE0D0";
  std::vector<std::string> sheets_;
  std::string last_, packSheet_;
  int question_ = 0;  // counts them: an old answer is nobody's
  Orvane::SongManager::SongListManager::Table cf_songData;
  std::shared_ptr<ConfigSongPack> cf_songPack;
  std::string songDataText, LocalizationData;
};
