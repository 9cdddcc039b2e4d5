/*
 * Runs songs on the field without the rest of the game around it. OnFirstFrame reads the song
 * table and fills the list; a click leads through Choose to Load, which fetches notes and sound
 * one after the other, and on to Begin, which sets up the run and shows the start tile. After a
 * loss GoOn either continues or begins again from the same notes_, and the end of a song leads
 * back to the list. Choose and BackToList stop all running routines, so only one song is ever on
 * its way.
 */
#include "gameplay/field/bare_field.h"

#include "audio/audio_effect_manager.h"
#include "audio/cantrel_native_audio.h"
#include "audio/sp.h"
#include "charts/crypto_helper.h"
#include "charts/midi_generator_new.h"
#include "config/abtest/abtest_controller.h"
#include "config/remote/fire_base_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/scoring/set_up_run.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "gameplay/tiles/tile_provider.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

DESCRIBE(BareField) {
  field("field", &BareField::field).Required();
  field("startTile", &BareField::startTile).Required();
  field("room", &BareField::room).Required();
  field("list", &BareField::list).Required();
  field("menu", &BareField::menu).Required();
  field("message", &BareField::message).Required();
  method("ShowSample", &BareField::ShowSample);
  method("ShowSampleFever", &BareField::ShowSampleFever);
  method("ShowSampleLoss", &BareField::ShowSampleLoss);
  method("BackToList", &BareField::BackToList);
}

namespace {

constexpr std::string_view kOwnFile = "jar:";  // addresses of files that come with the game
constexpr int kStartLane = 2;
constexpr double kLossShown = 0.6;  // seconds

std::string FileOf(const std::string& address) {
  // "jar:songs/a.mid" becomes "songs/a.mid", which is then looked up as "songs/a" with the
  // extension ".mid".
  const std::string name = address.starts_with(kOwnFile) ? address.substr(kOwnFile.size()) : address;
  const size_t point = name.rfind('.');
  // Without an extension there is nothing to look up, and the empty result stands for no file.
  if (point == name.npos) return "";
  const std::string_view extensions[] = {std::string_view(name).substr(point)};
  return ResourceFile(name.substr(0, point), extensions);
}

// The notes of a song, or what is wrong with them.
std::string ReadNotesOf(ConfigSongDataItem& song, Cantrel::NoteList& notes) {
  // Stands until something more exact is known; decryption may replace it with its own reason.
  std::string error = "The notes of this song are missing.";
  std::optional<std::string> bytes = ReadFile(FileOf(song.GetMidiUrl()));
  if (bytes && song.GetMidiUrl().ends_with(".bin")) bytes = CryptoHelper::DeCryptMidiFile(*bytes, &error);
  if (!bytes) return error;
  // From here on an empty text means success, so the first message must not survive.
  error.clear();
  // The callbacks write to local variables and the result is returned right after, so they have to
  // run before GenerateNotes returns.
  MidiGeneratorNew().GenerateNotes(
      *bytes, &song, nullptr,
      [&](const Cantrel::NoteList& read, const std::optional<SpeedList>& speeds) {
        MidiGeneratorNew::SetSpeeds(speeds, song);
        notes = read;
      },
      [&](const std::string& problem) { error = problem; });
  return error;
}

}  // namespace

void BareField::OnCreated() {
  FireBaseConfigManager::Instance()->InitDefaultData();
  AbtestController::Instance()->RunAbSystem(false);
  field->OnGameEndTileGoOutOfScreen.Add(this, [this](TileBase&) { message->SetText("This one was missed"); });
  field->OnGameEndClickWrong.Add(this, [this](TileBase&, Vec3) { message->SetText("No tile was there"); });
  GamePlayLoseLogic::OnGameLose().Add(this, [this] { StartRoutine(GoOn()); });
  field->OnEndlessOffered.Add(this, [](const EndlessAnswers& answers) { answers.yes(); });
  field->OnGameStart.Add(this, [this](int) { message->SetText(""); });
  MessageBus::Subscribe(MessageBusType::EndGame, this, &BareField::OnOver);
  MessageBus::Subscribe(MessageBusType::FeverModeColor, this, &BareField::OnFever);
  StarCrownManager::onStarChange().Add(this, &BareField::OnStar);
  inputEvents().back.Add(this, &BareField::BackToList);
}

void BareField::OnFirstFrame() {
  MessageBus::Instance()->Initialize();
  AudioEffectManager::Instance()->StopBG(true, false);  // the song is all the music here
  field->SetTileTemplates({});
  room->FillView(*field->cam);
  GlobalService::Instance()->actionPhaseThemes = "DEFAULT";
  ReadSongs();
  FillList();
}

void BareField::ReadSongs() {
  const Ref<TextAsset> table = LoadResource<TextAsset>("main_song_list/songs");
  if (!table) return message->SetText("There are no songs. Has the content been built?");
  const std::vector<std::string> lines = Split(table->text, '\n');
  // Starts at 1 because the first line of the table is not read as a song.
  for (size_t i = 1; i < lines.size(); ++i) {
    const std::vector<std::string> cells = Split(lines[i], '\t');
    const std::vector<std::string_view> views(cells.begin(), cells.end());
    auto song = std::make_shared<ConfigSongDataItem>();
    // Lines with fewer than two cells, such as an empty last one, and those that ReadData refuses
    // are left out.
    if (cells.size() > 1 && song->ReadData(views)) songs_.push_back(std::move(song));
  }
  made_ = MadeSong::Read(songs_);
  // Put at the end, where ShowSample looks for it.
  if (made_) songs_.push_back(made_->song);
}

void BareField::FillList() {
  const Ref<Template> row = LoadResource<Template>("kit/ListRow");
  if (!row) return;
  for (size_t i = 0; i < songs_.size(); ++i) {
    SceneObject& shown = Instantiate(*row, list.Get());
    if (Label* name = shown.GetInChildren<Label>()) name->SetPlainText(songs_[i]->songName);
    // The row keeps its index by value, so the order of songs_ must not change once the list is
    // filled.
    if (Button* button = shown.Get<Button>()) button->clicked.Add(this, [this, i] { Choose(int(i)); });
  }
}

void BareField::Choose(int song) {
  // Also catches the -1 that ShowSample passes when there are no songs.
  if (song < 0 || size_t(song) >= songs_.size()) return;
  menu->SetActive(false);
  // A load still under way would otherwise go on and begin its own song over this one.
  StopAllRoutines();
  StartRoutine(Load(songs_[size_t(song)]));
}

Routine BareField::Load(std::shared_ptr<ConfigSongDataItem> song) {
  song_ = std::move(song);
  GlobalService::Instance()->SetCurrentSongPlay(song_);
  message->SetText("Getting the notes");
  // Reading the notes doesn't wait in between, so the message gets a frame to be drawn first.
  co_await NextFrame();
  notes_.clear();
  const bool isMade = made_ && song_ == made_->song;
  // A made song brings its notes along and has no file of notes to read.
  if (isMade) notes_ = made_->TakeNotes();
  const std::string error = isMade ? "" : ReadNotesOf(*song_, notes_);
  if (!error.empty()) {
    message->SetPlainText(error);
    co_return;
  }
  const std::string sound = FileOf(song_->GetAudioUrl());
  CantrelNativeAudio::Instance()->OpenAudio(sound);
  // OpenAudio only begins the opening. Its end doesn't mean success, which is why isReadyToPlay is
  // asked afterwards.
  const auto isOpen = [] { return !SP::isOpeningAudio(); };
  co_await Until(isOpen);
  if (!SP::isReadyToPlay()) {
    message->SetText("The song's sound can't be played.");
    co_return;
  }
  Begin(notes_);
}

// Called both by Load and by GoOn, so it has to clear the score and stars of a run that came
// before.
void BareField::Begin(const Cantrel::NoteList& notes) {
  GlobalService::Instance()->SetInGamePlay(true);
  GlobalService::Instance()->ResetDataForNewGame();
  room->Init();
  SetUpRun(*song_, notes);
  StarCrownManager::Instance()->UpdateStar(0, false);
  field->object().Get<IncreaseScoreInGame>()->ResetScore();
  ShowStartTile();
}

void BareField::ShowStartTile() {
  message->SetPlainText(song_->songName);
  startTile->ShowAtLane(kStartLane);
  startTile->ToggleInteractableState(true);
}

void BareField::BackToList() {
  // Also ends a GoOn that is still waiting, which could otherwise continue the song behind the
  // list.
  StopAllRoutines();
  GlobalService::Instance()->SetInGamePlay(false);
  field->Stop();
  // StartWhenLoaded takes an active start tile to mean that a song is loaded, so it must not stay
  // active.
  startTile->object().SetActive(false);
  message->SetText("");
  menu->SetActive(true);
}

// At the next touch; or from the beginning, where nothing is left to play.
Routine BareField::GoOn() {
  co_await Seconds(kLossShown);
  message->SetText("");
  // With no tile left there is nothing to continue from, so the run begins again without loading
  // notes or sound anew.
  if (GamePlayLoseLogic::Instance()->GetLowestTile()) {
    field->Continue();
  } else {
    field->Stop();
    Begin(notes_);
  }
}

void BareField::OnOver(Message&) {
  message->SetText("The song is over");
  CallLater(3, [this] { BackToList(); }, {.owner = this, .id = "field_over"});
}

void BareField::OnStar(int star, bool) {
  // A star without a phase of its own leaves the room as it is.
  if (const std::optional<int> phase = PlayBackground::PhaseOf(star)) room->RunPhase(*phase);
}

// The parameter hides the label of the same name; here message is what came over the bus.
void BareField::OnFever(Message& message) {
  room->RunBgFeverMode(TileBase::IsFever(message));
}

void BareField::ShowSample() {
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  field->SetAutoplay(true);
  Choose(int(songs_.size()) - 1);
  // Must follow Choose, which stops all routines and would end this one too.
  StartRoutine(StartWhenLoaded());
}

void BareField::ShowSampleFever() {
  const auto begin = [] {
    // Announced directly, without a streak, so that OnFever hears it just like a real fever.
    MessageBus::Announce(Message(MessageBusType::FeverModeColor, Colour{1, 0.78f, 0.34f}));
  };
  // The four seconds run from this call and not from the start of the song.
  CallLater(4, begin, {.owner = this});
}

void BareField::ShowSampleLoss() {
  // Once nothing plays by itself, the tiles go untouched and one of them ends the run.
  CallLater(8, [this] { field->SetAutoplay(false); }, {.owner = this});
}

Routine BareField::StartWhenLoaded() {
  // Load has several waits and may stop early with a message; the start tile appears only when it
  // has got through to Begin.
  const auto isLoaded = [this] { return startTile->object().IsActive(); };
  co_await Until(isLoaded);
  field->StartGame();
}
