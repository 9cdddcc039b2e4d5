#pragma once

#include "catalogue/songs/config_song_data_item.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "gameplay/field/game_play_core.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

// A song without a sound: it stands where the clock says.
class SilentSong : public SongPlayer {
 public:
  double length = 180;
  double rate = 1;  // of its clock against the game's
  float speed = 1, volume = -1;

  bool IsReady() const override { return length > 0; }
  double Length() const override { return length; }
  double Position() const override {
    return sounds_ ? std::min(place_ + (Time().RealTime() - since_) * rate * speed, length) : place_;
  }
  bool IsSounding() const override { return sounds_ && Position() < length; }
  void SetSpeed(float to, bool) override {
    Move([&] { speed = to; });
  }
  void SetVolume(float to) override { volume = to; }
  void Seek(double seconds) override {
    Move([&] { place_ = seconds; });
  }
  void Play() override {
    Move([&] { sounds_ = true; });
  }
  void Pause() override {
    Move([&] { sounds_ = false; });
  }
  void Close() override { Pause(); }

 private:
  template <class F>
  void Move(F change) {
    place_ = Position();
    since_ = Time().RealTime();
    change();
  }
  double place_ = 0, since_ = 0;
  bool sounds_ = false;
};

// The field with notes of a test's own.
struct PlayedField {
  explicit PlayedField(
      TestApp::Options options = {}, const char* stage = "templates/PlayField", void (*prepare)() = [] {})
      : app(std::move(options)) {
    GlobalService::Instance()->SetCurrentSongPlay(row);
    prepare();
    field = Instantiate(*LoadResource<Template>(stage)).Get<GamePlayCore>();
    field->SetTileTemplates({});
    MessageBus::Instance()->Initialize();
    app.step();
  }

  // A note a given second in the chart, on a lane that it keeps.
  Cantrel::NoteData& Add(float time, int lane = 0, Cantrel::NoteDataType type = Cantrel::NoteDataType::Single,
                         float duration = 0) {
    auto note = std::make_shared<Cantrel::NoteData>();
    note->timeAppear = note->timeAppearScaleApplied = time;
    note->duration = note->durationScaleApplied = duration;
    note->laneIndex = note->laneSlider = lane;
    note->forceLanePos = true;
    note->type = type;
    note->noteOrder = int(setup.notes.size());
    setup.notes.push_back(std::move(note));
    return *setup.notes.back();
  }
  void AddTaps(int count, float first, float apart) {
    for (int i = 0; i < count; ++i) Add(first + float(i) * apart, i % 4);
  }

  void Setup() {
    auto player = std::make_unique<SilentSong>();
    player->length = songLength;
    player->rate = songRate;
    song = player.get();
    setup.player = std::move(player);
    field->Setup(std::move(setup));
  }
  // Who has finished the tutorial may play on in faster rounds.
  void OfferEndless(std::function<void(const EndlessAnswers&)> answer) {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    field->OnEndlessOffered.Add(std::move(answer));
  }
  void Start() {
    Setup();
    if (!field->StartGame()) throw std::runtime_error("the run doesn't start");
  }

  // How far the middle of a tile is above the line.
  float Above(const TileBase& tile) const {
    return tile.Bottom() + tile.tileSizeY / 2 - field->perfectLine->Position().y;
  }
  TileBase& Tile(size_t index) const { return *field->activeTiles.at(index); }
  // Runs until the oldest tile that is still to be played is that high above the line, or lower.
  TileBase& RunUntil(float above) {
    for (int frames = 0; frames < 100000; ++frames) {
      for (const Ref<TileBase>& tile : field->activeTiles) {
        if (tile->isHit) continue;
        if (Above(*tile) <= above) return *tile;
        break;
      }
      app.step();
    }
    throw std::runtime_error("no tile comes");
  }

  // A finger on a place of the world, judged in the next frame.
  void Press(int finger, Vec3 place) { FingerDown(finger, field->cam->ToScreen(place).XY()); }
  void Press(int finger, const TileBase& tile, float above = 0) {
    const Vec3 place = tile.object().Position();
    Press(finger, {place.x, place.y + tile.tileSizeY / 2 + above});
  }
  void Tap(const TileBase& tile, float above = 0) {
    Press(1, tile, above);
    app.step();
    FingerUp(1);
    app.step();
  }

  TestApp app;
  std::shared_ptr<ConfigSongDataItem> row = std::make_shared<ConfigSongDataItem>();
  Ref<GamePlayCore> field;
  PlaySetup setup;
  SilentSong* song = nullptr;
  double songLength = 180, songRate = 1;
};
