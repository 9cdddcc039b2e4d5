#pragma once

#include "engine/app/log_news.h"
#include "game.h"

class ConfigSongDataItem;

// The base of what loads a song: it brings the song's files, from the device, else from what ships with the
// game, else from the network.
class SongFetcher : public Component {
 public:
  using SongRow = std::shared_ptr<ConfigSongDataItem>;

  Event<std::string> OnDownloadSongError;  // a text for the player
  Event<float> OnDownloadSongProgress;     // 0 to 1, of the notes and then of the sound

  // The bytes, or those of the file, as they are to be read; none with the reason. Any thread.
  static std::optional<std::string> PlainNotes(std::optional<std::string> bytes, const std::string& file,
                                               bool isProtected, std::string& error);

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  virtual bool IsLoading() const = 0;
  virtual void ShowPopUpOutOfStorage() = 0;

  struct SongFile {
    std::string url, path;  // where it comes from, and where it is on the device
    bool isLocal = false;
    double began = 0;  // real time
  };
  // The notes, or the sound. One that a tester has chosen comes each time anew.
  SongFile Find(bool areNotes) const;
  bool HasProtectedNotes() const;

  struct Download {
    bool isDone = false, hasCome = false;
    std::string bytes;

    bool IsDone() const { return isDone; }
    void End(std::optional<std::string> got);
  };
  using AttemptFailed = std::function<void(int attempt, const std::string& error)>;
  // What comes, or none. A retry of it waits two seconds. What has no address, or a dead one, the content
  // service may have.
  std::shared_ptr<Download> Fetch(bool areNotes, const std::string& url, float stallTime, int retries,
                                  AttemptFailed onFailed = {});
  bool HasRoomFor(size_t bytes) const;
  // In the native player, which then knows whether it is ready.
  static Routine OpenNatively(std::string path);

  SongRow song_;
  int load_ = 0;  // counts them

 private:
  void FetchContent(bool areNotes, std::shared_ptr<Download> download);
  void OnLogged(const LogLine& line);

  bool hasCheckedRoom_ = false;
};
