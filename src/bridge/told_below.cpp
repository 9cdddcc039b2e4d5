// What lower floors ask of the content service. Where none is set up, nothing is asked for and nobody hears
// of it.

#include "audio/audio_questions.h"
#include "bridge/qrd_helper.h"
#include "catalogue/catalogue_questions.h"
#include "catalogue/lazy_config_loader.h"
#include "session/session_questions.h"

namespace {

using SongsAnswer = SessionQuestions::SongsAnswer;

// The constant exists only for its initializer, which registers the step before anything reads it.
// The step itself puts functions into the question objects of lower floors, so that those needn't
// know QRDHelper.
[[maybe_unused]] const bool contentToldBelow = AddStartStep(StartStage::TypesDescribed, [] {
  SessionQuestions& session = AskedBySession();
  session.knownSong = [](int id, const std::string& qrdId) {
    return QRDHelper::Instance()->GetSongDataFromCache(id, qrdId);
  };
  // The page is cut down to its error and its songs; an empty error means success.
  session.fetchSong = [](const std::string& qrdId, SongsAnswer answer) {
    if (!QRDHelper::IsSetUp()) return;
    QRDHelper::Instance()->GetSong(qrdId, [answer](const SongPage& page) { answer(page.error, page.songs); });
  };
  session.fetchSongs = [](const std::vector<std::string>& qrdIds, int pageSize, SongsAnswer answer) {
    if (!QRDHelper::IsSetUp()) return;
    QRDHelper::Instance()->GetSongsByIds(qrdIds, pageSize,
                                         [answer](const SongPage& page) { answer(page.error, page.songs); });
  };
  // The songs aren't handed over, only whether there are more to fetch: true needs a page without
  // error and with a next token. A playlist that is complete in the cache answers false. The song
  // must not be null, as it is dereferenced.
  session.fetchRecommended = [](const SongRow& song, std::function<void(const std::string&, bool)> answer) {
    if (!QRDHelper::IsSetUp()) return;
    QRDHelper::Instance()->GetRecommendPlaylistBySong(*song, [answer](const SongPage& page) {
      answer(page.error, page.error.empty() && !page.next.empty());
    });
  };
  session.recommend = [](const std::string& address, const std::vector<std::string>& played,
                         Question<void(const std::vector<std::string>&)> answer) {
    // Depends on the address alone, not on IsSetUp, because the request goes to that address and
    // not through the service's client.
    if (!address.empty()) QRDHelper::RequestRecommendation(address, played, answer);
  };

  AskedByAudio().fetchContentSound = [](const std::string& qrdId, bool isPreview,
                                        AudioQuestions::Fetched fetched, AudioQuestions::Failed failed) {
    // Unlike the fetches of songs above, this one does tell its caller that there is no service.
    if (!QRDHelper::IsSetUp()) return failed("there is no content service");
    QRDHelper& content = *QRDHelper::Instance();
    // Two steps in a row: the file is downloaded, then its sound is read from the local path.
    // Either can end in `failed`.
    QRDHelper::FileAnswer answer{.OnDownloadError = failed, .OnDownloadSuccess = [=](const auto& file) {
                                   QRDHelper::GetAudioData(file.localPath, failed, fetched);
                                 }};
    // Just one branch runs, so the answer is moved from once. Only the full sound is asked for
    // with the current content id.
    isPreview ? content.DownloadPreviewMp3(qrdId, "", std::move(answer))
              : content.DownloadMp3(qrdId, content.CurrentBGMContentId, std::move(answer));
  };
  AskedByLazyConfig().clearContentState = [] {
    if (QRDHelper::IsSetUp()) QRDHelper::Instance()->ClearQrdState();
  };
  AskedByCatalogue().foundSong = [](int id, std::string_view contentId) {
    return QRDHelper::Instance()->GetSongDataFromCache(id, std::string(contentId));
  };
});

}  // namespace
