#pragma once

#include <unordered_map>

#include "content/download_file.h"
#include "content/game_service.h"

namespace Music::QRD {

// A file of a song, as it was delivered.
struct DownloadInfo {
  int downloadedTime = 0;  // milliseconds; 0 for what was on the device
  std::string url, localPath;
  Content content;
  std::string bytes;
};

// Brings the files of songs: those that ship with the game, those that were fetched before, and all others
// from the media's address or from the second one. A file that is on its way already is waited for.
class SongDelivery : public Component {
 public:
  using Answered = GameService::Answered<DownloadInfo>;
  using Progress = std::function<void(float)>;  // 0 to 1

  // The file in a slot of the song; of several there the one with that content id.
  void DownloadContent(std::string slotId, std::string songId, std::string contentId, Answered done,
                       Progress progress);
  // The picture of an artist, by its address below that of the media.
  void ContentFile_DownloadArtist(std::string contentUrl, Answered done, Progress progress);

  void OnCreated() override;

 private:
  struct Errand;
  Routine Deliver(std::string slotId, std::string songId, std::string contentId, Answered done,
                  Progress progress);
  Routine DeliverPicture(std::string contentUrl, Answered done, Progress progress);
  Routine Fetch(const DownloadEngine& engine, std::shared_ptr<Errand> errand, Span span);
  Span BeginSpan(const char* name, const DownloadEngine& engine) const;

  Ref<GameService> service_;
  std::unordered_map<std::string, std::shared_ptr<Errand>> onTheWay_;  // by where the file goes
};

}  // namespace Music::QRD
