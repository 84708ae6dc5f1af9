#pragma once

#include <array>
#include <memory>

#include "platform/content/resources.h"
#include "platform/drawing/shader_values.h"

namespace zr {

class Mesh;
class MeshRenderer;

// The timing and the look of a wave of small quads over the screen.
class RandomQuadsSettings : public Asset {
 public:
  Color color;                                // its alpha is the glow
  float randomness = 0;                       // by how much the quads' times are scattered
  float fadeInSoftness = 1, fadeInShift = 0;  // on the effect's clock
  float fadeOutSoftness = 1, fadeOutShift = 0;
  Vec2 center;               // -1..1 over the screen
  float directionality = 0;  // 0: the wave spreads from the centre; 1: it runs along the direction
  Vec2 direction;
  float vignetteSize = 0, vignetteSoftness = 1;  // of the middle that stays free
  float timeScale = 1;
  float timeShift = -1;   // seconds that have passed when a run starts
  float turnOffTime = 3;  // seconds that have passed when it ends

  int Version() const { return _version; }
  void Validate() { ++_version; }  // after a change
  void ApplyTo(PropertyBlock& block) const;
  static Color GenerateColor(const Color& color);  // with its alpha packed as glow

  void OnRestored() override { Validate(); }
  static void Describe(FieldTable& table);

 private:
  int _version = 0;
};

// A grid of quads over the screen, -1..1. All vertices of a quad lie at its centre; their texture coordinates lead to
// the corners, and the red of their colour is the quad's random number.
class RandomQuadsGenerator : public Asset {
 public:
  int seed = 0;
  std::array<int, 2> count{10, 10};

  const std::shared_ptr<Mesh>& GetMesh() const { return _mesh; }

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Mesh> _mesh;
};

// Plays the wave on the mesh renderer of its object. Both are enabled only while it runs.
class RandomQuadsController : public Component {
 public:
  struct DebugClass {
    bool debug = false;  // holds the clock at `t`
    float t = 0;
    bool play = false;
  };

  std::shared_ptr<RandomQuadsSettings> settings;
  std::shared_ptr<RandomQuadsGenerator> generator;  // gives the renderer its mesh
  DebugClass debug;

  void Play();
  void InitValues();  // hands the look to the renderer; a run with other settings takes only their timing
  void Validate();    // after a change of the settings or of the debug switches

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<MeshRenderer> _meshRenderer;
  int _version = 0;       // of the settings whose look the renderer has
  double _startTime = 0;  // seconds of game time
};

// The one in front of the race's cameras. Without one, playing does nothing.
class CameraRandomQuadsController : public RandomQuadsController {
 public:
  static Ref<CameraRandomQuadsController> Instance() { return _instance; }
  static void Play();  // with the settings that it was created with
  static void Play(std::shared_ptr<RandomQuadsSettings> settings);

  void OnCreated() override;

 private:
  static inline Ref<CameraRandomQuadsController> _instance;
  std::shared_ptr<RandomQuadsSettings> _defaultSettings;
};

}  // namespace zr
