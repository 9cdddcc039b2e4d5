/*
 * Gives the tap that changes the song's mood its picture and sound, in two forms. TileMoodChange
 * is a tile of its own, which announces the mood when it is hit. TileMoodChangeOverlay is laid
 * over another tile, copies its look and waits for the field to report that this tile was pressed.
 * Both play their sound through the one MoodTaps of the run, which picks a clip by mood and fits
 * its loudness to the song.
 */
#include "gameplay/tiles/moods/mood_change_tiles.h"

#include "audio/audio_effect_manager.h"
#include "audio/dsp_helper.h"
#include "base/logging/log_v2.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "gameplay/field/game_play_core.h"
#include "ui/fitting/orv_helpers.h"

using Norq::Gdk::DSPHelper;
using Orvane::InnerSpriteOutline;
using Orvane::TileMoodChange;
using Orvane::TileMoodChangeOverlay;

DESCRIBE(MoodTaps::Sound) {
  field("Clip", &MoodTaps::Sound::Clip);
  field("Average_dBs", &MoodTaps::Sound::Average_dBs);
}
DESCRIBE(InnerSpriteOutline) {
  field("_spriteRenderer", &InnerSpriteOutline::_spriteRenderer);
  field("padding", &InnerSpriteOutline::padding);
}
DESCRIBE(TileMoodChange) {
  base<TileBase>();
  field("_frame", &TileMoodChange::_frame).Required();
  field("_centerSprite", &TileMoodChange::_centerSprite).Required();
  field("_appearParticleEffect", &TileMoodChange::_appearParticleEffect);
}
DESCRIBE(TileMoodChangeOverlay) {
  using Overlay = TileMoodChangeOverlay;
  field("_sprite", &Overlay::_sprite).Required();
  field("_spriteLine", &Overlay::_spriteLine).Required();
  field("_frame", &Overlay::_frame).Required();
  field("_centerSprite", &Overlay::_centerSprite).Required();
  field("_appearParticleEffect", &Overlay::_appearParticleEffect);
  field("_outlineTexturePreprocessor", &Overlay::_outlineTexturePreprocessor).Required();
}

namespace {
constexpr FadeAudioData kTapFade{0.5f, 0};  // the end of a tap is silent before the next notes
// Subtracted from the song's average loudness to get the level a tap is aimed at. For a song at
// -10 that is -12 for the tile and -16 for the overlay.
constexpr float kTileBelowSong = 2, kOverlayBelowSong = 6;
}  // namespace

MoodTaps::MoodTaps() {
  const Ref<TextAsset> table = LoadResource<TextAsset>("sounds/moodTaps");
  // A missing table is read as an empty object, which leaves the taps silent.
  const Json::Parsed json = Json::Parse(table ? table->text : "{}");
  for (const auto& [code, tap] : json.value.members()) {
    // Keys that aren't numbers are skipped, and a fraction is cut off: "2.7" would be stored under
    // 2.
    if (const std::optional<double> mood = ParseNumber(code)) ReadJson(tap, _tapSFXDict[int(*mood)]);
  }
}

// A note without a mood, or with one that has no entry, gets the sound of mood 0. If that is
// missing too, or there is no clip or no field to ask for the song's loudness, nothing is played.
void MoodTaps::Play(std::optional<int> mood, float below) const {
  auto sound = _tapSFXDict.find(mood.value_or(0));
  if (sound == _tapSFXDict.end()) sound = _tapSFXDict.find(0);
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (sound == _tapSFXDict.end() || !sound->second.Clip || !field) return;
  const float gain = Gain(sound->second.Average_dBs, field->CurrengSongAVGdB(), below);
  AudioEffectManager::Instance()->PlayInKey(sound->second.Clip, gain, kTapFade);
}

float MoodTaps::Gain(float tap, float song, float below) {
  // A loudness that is infinite or not a number can't be compared, so the clip then plays at a
  // gain of 1.
  return std::isfinite(tap) && std::isfinite(song) ? DSPHelper::CalculateVolumeAdjustment(tap, song - below)
                                                   : 1;
}

namespace Orvane {

void InnerSpriteOutline::OnCreated() {
  if (!_spriteRenderer) _spriteRenderer = object().Get<SpriteRenderer>();
  // A material that is already set is kept.
  if (_spriteRenderer && !_spriteRenderer->material)
    _spriteRenderer->material = Material::Make(Shader::InnerOutline);
}

// The numbers describe the texture in use at this moment, so this has to be called again whenever
// the renderer gets another sprite, as CopyLook does.
void InnerSpriteOutline::AddTexturePadding() {
  if (!_spriteRenderer || !_spriteRenderer->sprite || !_spriteRenderer->sprite->texture) return;
  const Texture& texture = *_spriteRenderer->sprite->texture;
  Material& own = _spriteRenderer->OwnMaterial();
  own.SetFloat("_PaddingPixel", float(padding));
  own.SetFloat("_TextureSizeX", float(texture.width()));
  own.SetFloat("_TextureSizeY", float(texture.height()));
}

// ---- The tile

void TileMoodChange::OnCreated() {
  TileBase::OnCreated();
  if (_appearParticleEffect) _appearParticleEffect->object().SetActive(false);
}

void TileMoodChange::Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) {
  TileBase::Setup(std::move(note), setup);
  SetSize(setup.sizeX, setup.sizeY);
  PlaceAtStart();
  // A tween still running on the picture could overwrite the alpha that Show sets below.
  KillTweens(*sprite);
  sprite->SetEnabled(true);
  Show(true);
}

void TileMoodChange::SetSize(float sizeX, float sizeY) {
  TileBase::SetSize(sizeX, sizeY);
  OrvHelpers::SetSize(sprite.Get(), {sizeX, sizeY});
  OrvHelpers::SetSize(_frame.Get(), {sizeX, sizeY});
  // Half the height up is the middle, as the tile's origin is on its lower edge.
  _centerSprite->object().SetLocalPosition({0, sizeY / 2});
}

// Hides by alpha and leaves the renderers enabled; only the particles are switched off as an
// object.
void TileMoodChange::Show(bool shows) {
  for (const Ref<SpriteRenderer>& part : {sprite, _frame, _centerSprite}) part->SetAlpha(shows ? 1 : 0);
  if (_appearParticleEffect) _appearParticleEffect->object().SetActive(shows);
}

void TileMoodChange::Hit(Vec3 worldPosition) {
  if (isHit) return;
  TileBase::Hit(worldPosition);
  // The base may leave the tile unhit, so the flag is read again. Only a hit that counted changes
  // the mood and completes the tile.
  if (!isHit) return;
  OnTap();
  OnHitCompleted();
}

void TileMoodChange::OnTap() {
  const std::optional<int> mood = noteData->MoodCode();
  // Without a mood nothing is announced, yet the tile still vanishes and sounds.
  if (mood) MessageBus::Announce(Message(MessageBusType::MoodChange, *mood));
  Show(false);
  PerRun<MoodTaps>().Play(mood, kTileBelowSong);
}

bool TileMoodChange::IsYInsideTouchableRange(Vec3 point) const {
  // Both edges count as inside.
  return Bottom() <= point.y && point.y <= GetYTop();
}

void TileMoodChange::LoseEffect() {
  Blink(*sprite);
}

Vec2 TileMoodChange::GetSizeRender() const {
  const Rect bounds = sprite->Bounds();
  return {bounds.width, bounds.height};
}

// ---- The overlay

void TileMoodChangeOverlay::OnCreated() {
  PerRun<MoodTaps>();  // reads its sounds now, not at the first tap
}

void TileMoodChangeOverlay::SetUp(TileBase& tile) {
  tile_ = tile;
  object().SetParent(&tile.object(), false);
  object().SetLocalPosition({});
  // Must come before CopyLook, which starts the guide line at the centre that is placed here.
  SetSize(tile.tileSizeX, tile.tileSizeY);
  CopyLook(tile.GetLook());
  if (_appearParticleEffect) {
    _appearParticleEffect->object().SetActive(true);
    _appearParticleEffect->Play();
  }
  // Undone in OnDisabled, which has to run before the overlay is set up on another tile, or it
  // would be subscribed twice.
  GamePlayCore::Instance()->OnTileHit_PointerDown.Add(this, &TileMoodChangeOverlay::OnTap);
}

void TileMoodChangeOverlay::CopyLook(const TileBase::Look& look) {
  _sprite->object().SetActive(look.body);
  _spriteLine->object().SetActive(look.line);
  if (look.body) {
    // The copy may bring the tile's colour with it, so the overlay's own is saved and put back.
    // The outline is refreshed last because it depends on the sprite just copied.
    const Colour own = _sprite->colour;
    SpriteRendereExtensions::CopyProperties(*_sprite, *look.body);
    _sprite->colour = own;
    _outlineTexturePreprocessor->AddTexturePadding();
  }
  if (!look.line) return;
  SpriteRendereExtensions::CopyProperties(*_spriteLine, *look.line);
  // Set after the copy, so that it holds whatever rule the tile's line had.
  _spriteLine->maskRule = MaskRule::Outside;
  MoveBottomUp(*_spriteLine, _centerSprite->object().LocalPosition());
}

void TileMoodChangeOverlay::SetSize(float sizeX, float sizeY) {
  OrvHelpers::SetSize(_sprite.Get(), {sizeX, sizeY});
  OrvHelpers::SetSizeY(_frame.Get(), sizeY);
  _centerSprite->object().SetLocalPosition({0, sizeY / 2});
}

// Its upper end stays where it is.
void TileMoodChangeOverlay::MoveBottomUp(SpriteRenderer& line, Vec3 to) {
  // The top is taken before the line moves. A line at 1 with a height of 9 ends at 10; moved to 2
  // it becomes 8 high. If the new place is at or above the top, a height of 0.01 is left, never
  // zero or less.
  const float top = line.object().LocalPosition().y + line.LocalBounds().height;
  line.object().SetLocalPosition(to);
  line.size = {line.LocalBounds().width, std::max(top - to.y, 0.01f)};
}

void TileMoodChangeOverlay::OnTap(TileBase& tile, Vec3) {
  // The field reports presses on other tiles as well, so those are passed over.
  if (&tile != tile_.Get()) return;
  LogV2::Log("Tile mood change overlay tapped");
  PerRun<MoodTaps>().Play(tile.noteData->MoodCode(), kOverlayBelowSong);
  OnTapComplete(*this);
}

void TileMoodChangeOverlay::OnDisabled() {
  tile_ = nullptr;
  if (_appearParticleEffect) _appearParticleEffect->object().SetActive(false);
  // Asks with false and checks the result, since the field may already be gone when the overlay is
  // disabled.
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Remove(this, &TileMoodChangeOverlay::OnTap);
}

}  // namespace Orvane
