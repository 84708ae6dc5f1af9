#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/drawing/shader.h"

namespace zr {

// A shader with its named values and keywords, and how its pixels join the picture. Shared by all that hold it; to
// change it for one object, use the renderer's property block or make a copy.
class Material : public Asset, public ShaderValues {
 public:
  enum class Blend { Opaque, Alpha, Add, Multiply, Premultiplied };
  enum class Cull { Back, Front, None };

  // An opaque material without a test marks its pixels with `reference`. One with a test draws only where the bits of
  // `mask` in that mark are, or are not, those of its `reference`.
  struct Stencil {
    enum class Test { Always, Equal, NotEqual };
    Test test = Test::Always;
    uint8_t reference = 0;
    uint8_t mask = 0xFF;
    bool writes = false;  // marks its pixels although it is blended or has a test
    static void Describe(FieldTable& table);
  };

  static constexpr int opaqueQueue = 2000, skyQueue = 2500, blendedQueue = 3000;

  Material() = default;
  explicit Material(std::shared_ptr<Shader> program) : shader(std::move(program)) {}
  // For passes over a whole target: two-sided and without depth.
  static std::shared_ptr<Material> ForScreen(std::shared_ptr<Shader> shader, Blend blend = Blend::Opaque);

  std::string name;                // for people
  std::shared_ptr<Shader> shader;  // null: content/shaders/lit
  Blend blend = Blend::Opaque;
  Cull cull = Cull::Back;
  bool writesDepth = true;
  bool testsDepth = true;
  bool writesColor = true;
  bool addsGlow = false;  // of a blended one: its alpha is added to a target whose alpha holds data
  bool castsShadow = true;
  // Steps of the depth buffer; negative keeps a decal in front of the surface below it.
  float depthOffset = 0;
  Stencil stencil;
  int order = 0;  // added to the queue of its kind

  // Lower queues are drawn first.
  int Queue() const { return order + (blend == Blend::Opaque ? opaqueQueue : blendedQueue); }
  void SetQueue(int queue) { order += queue - Queue(); }

  const std::shared_ptr<Shader>& UsedShader() const;
  bool Has(ShaderId value) const;  // it holds the value, or its shader declares it
  Color MainColor() const;
  std::shared_ptr<Texture> MainTexture() const { return GetTexture(Shader::MainTextureId()); }
  std::shared_ptr<Material> Clone() const;

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  struct StoredValue {
    std::string name;
    std::vector<float> numbers;  // one to four; more are an array
    std::shared_ptr<Texture> texture;
    static void Describe(FieldTable& table);
  };
  std::vector<StoredValue> _stored;
  std::vector<std::string> _storedKeywords;
};

}  // namespace zr
