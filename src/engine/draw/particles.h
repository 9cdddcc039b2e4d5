#pragma once

#include <vector>

#include "engine/data/curve.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

namespace engine {

enum class ParticleShape : uint8_t { Point, Circle, Ring, Box, Cone };

// One living particle. Its owner may change it.
struct Particle {
  Vec2 position, velocity;       // in the system's space
  float rotation = 0, spin = 0;  // degrees, and degrees a second
  Vec2 size{1, 1};               // at its start
  Colour colour;                 // at its start
  float age = 0, lifetime = 1;
  int picture = 0;  // of the slots, or the first cell of the sheet
  Vec4 custom;      // x and y are the cell of the sheet where the system says so
};

// Many small pictures that come, move and go.
class ParticleSystem : public Renderer {
 public:
  ParticleSystem();
  ~ParticleSystem() override;

  // A pair is the range from which each particle draws its value.
  float duration = 1;  // of one round, in seconds
  bool loops = true;
  bool playsAtOnce = true;  // whenever it is enabled
  float startDelay = 0;
  Vec2 lifetime{1, 1};
  Vec2 startSpeed{1, 1};
  Vec2 startSize{0.2f, 0.2f};
  float startSizeX = 1, startSizeY = 1;  // multiply the size on one axis
  Vec2 startRotation;
  Vec2 spin;
  Colour startColour, startColour2;  // between both
  float gravity = 0;                 // times 9.81 downwards
  float drag = 0;                    // share of the speed lost in a second
  float speed = 1;                   // of the whole simulation
  int maxParticles = 1000;

  Vec2 rate{10, 10};  // a second
  struct Burst {
    float time = 0;
    int count = 10, countTo = 0;  // up to countTo, if that is more
    friend bool operator==(const Burst&, const Burst&) = default;
  };
  std::vector<Burst> bursts;

  ParticleShape shape = ParticleShape::Cone;
  float radius = 0.5f;
  Vec2 shapeScale{1, 1};  // of circle and ring; the size of the box
  float angle = 25;       // of the cone, to both sides
  float direction = 90;   // of point, box and cone: 0 is to the right, 90 up

  Curve sizeOverLife;       // times the start size; without keys always 1
  Gradient colourOverLife;  // times the start colour
  Curve speedOverLife;      // times the velocity

  bool inWorld = false;              // particles stay where they are when the system moves
  std::vector<Ref<Sprite>> sprites;  // slots; each particle takes one. None: a soft dot
  int tilesX = 1, tilesY = 1;        // a sprite may be a sheet of cells
  float sheetRounds = 1;             // how often a particle runs through its cells; 0: keeps its first
  bool randomCell = false;           // begins with any cell
  bool cellFromCustom = false;       // shows the cell custom.x, custom.y
  bool stretches = false;            // points along its way, so many times longer as it is fast
  float stretch = 0.1f;

  float trail = 0;          // seconds of its way that each particle shows behind it
  float trailWidth = 0.5f;  // share of the size

  // `withChildren` also does it to all systems below.
  void Play(bool withChildren = true);
  void Stop(bool withChildren = true);   // no new ones; the living finish
  void Clear(bool withChildren = true);  // the living go at once
  void Emit(int count);
  void Simulate(float seconds);  // by hand, in one go

  bool IsPlaying() const { return isPlaying_; }  // still makes particles
  bool IsAlive() const { return isPlaying_ || !particles_.empty(); }
  float Time() const { return time_; }
  std::vector<Particle>& particles() { return particles_; }

  void OnEnabled() override;
  void OnDisabled() override;
  Rect BoundsAt(const Affine& world) const override;
  void Draw(Painter& painter, const Affine& world) override;

 private:
  static constexpr int kTrailPoints = 12;
  struct Way {
    Vec2 points[kTrailPoints];
    int count = 0;
    float sinceLast = 0;
  };

  float Random(Vec2 range);
  void Spawn();
  void Step(float seconds);
  template <class Action>
  void ForAll(bool withChildren, Action action);

  std::vector<Particle> particles_;
  std::vector<Way> ways_;  // beside the particles, where there are trails
  bool isPlaying_ = false;
  float time_ = 0;  // since the start of the round
  float owed_ = 0;  // share of a particle
  uint32_t random_;
};

}  // namespace engine
