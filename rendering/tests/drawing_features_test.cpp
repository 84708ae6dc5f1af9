/*
 * Checks the drawing layer by its results. Most tests put squares, particles or a canvas before
 * the fixture's camera, run some frames and compare the colour shown at a place with the expected
 * one; others also look at the log, the number of draw calls or a texture's pixels. What a test
 * sets up has to be in place before the call to `Frames` that is to show it.
 */
#include <chrono>
#include <thread>

#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_renderer.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/graphic_watcher.h"
#include "platform/content/field_io.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/textures/cubemap.h"
#include "platform/particles/particle_system.h"
#include "platform/particles/sprite_renderer.h"
#include "platform/particles/trail_renderer.h"
#include "platform/scene/world.h"
#include "testing/drawn_test.h"

namespace zr {
namespace {

using Drawing = DrawnTest;

std::shared_ptr<Material> MaterialWith(const std::string& fragment) {
  return std::make_shared<Material>(Shader::Parse(
      "#vertex\nvoid main() { gl_Position = worldToClip * vec4(WorldPosition(), 1.0); }\n#fragment\n" +
      fragment));
}

TEST_F(Drawing, ABrokenShaderNamesItsLineAndDrawsInMagenta) {
  const std::shared_ptr<Material> broken = MaterialWith("void main() {\n  fragment = nonsense;\n}\n");
  broken->shader->path = "shaders/broken";
  AddSquare({0, 0, 5}, 2).materials = {broken};
  Frames(2);
  EXPECT_EQ(log.Take("content/shaders/broken.glsl:5:"), 1);
  EXPECT_TRUE(Resembles(Shown(), {1, 0, 1, 1}));

  broken->shader = Shader::Parse("#vertex\n#include \"nowhere.glsl\"\n");
  broken->shader->path = "shaders/torn";
  Frames(1);
  EXPECT_EQ(log.Take("content/shaders/torn.glsl:2:"), 1);
  EXPECT_TRUE(Resembles(Shown(), {1, 0, 1, 1}));
}

TEST_F(Drawing, ParticlesOfOneMaterialShareACallUnlessSomethingLiesBetweenThem) {
  const auto add = [](float x, float z, const std::string& material) {
    SceneObject& object = SceneObject::Create(material);
    object.SetPosition({x, 0, z});
    ParticleSystem& system = object.Add<ParticleSystem>();
    system.startSpeed = 0;
    system.Emit(1);
    object.Get<Renderer>()->materials = {Resources::Load<Material>("materials/particles/" + material)};
  };
  const auto drawCalls = [&] {
    Frames(1);
    return Device::LastFrame().drawCalls;
  };
  // The first two particles stand one behind the other, at depths 8 and 4, and may share a call as
  // nothing lies between them. The smoke at x 4 adds a call of its own but covers neither. The
  // smoke at depth 6 has to be drawn after the far particle and before the near one, which splits
  // the shared call: soft, both smokes, soft, so two calls more than at first.
  add(0, 8, "soft");
  const int ofOne = drawCalls();
  add(0, 4, "soft");
  EXPECT_EQ(drawCalls(), ofOne);
  add(4, 6, "smoke");  // beside them
  EXPECT_EQ(drawCalls(), ofOne + 1);
  add(0, 6, "smoke");  // between them
  EXPECT_EQ(drawCalls(), ofOne + 2);
}

TEST_F(Drawing, ValuesComeFromBlockThenMaterialThenGlobals) {
  const auto material = MaterialWith(R"(uniform vec4 colors[3]; uniform mat4 turn; uniform int which;
    void main() {
      fragment = turn * colors[which];
    #ifdef INVERTED
      fragment = 1.0 - fragment;
    #endif
    })");
  const Color palette[] = {colors::red, colors::green, colors::blue};
  Shader::Globals().SetArray("colors", palette);
  // Index 2 picks blue from the global palette. Nothing has set `turn` yet, so this check also
  // needs an unset matrix to leave the colour as it is.
  Shader::Globals().Set("which", 2.0f);
  MeshRenderer &left = AddSquare({-3, 0, 5}, 2), &right = AddSquare({3, 0, 5}, 2);
  left.materials = right.materials = {material};
  Frames(1);
  EXPECT_TRUE(Resembles(ShownAt({-3, 0, 5}), colors::blue));

  // The material's 1 beats the global 2, so the left square picks green, which its own keyword
  // inverts to magenta. The right square's block beats the material with 0, and its matrix halves
  // the red to 0.5.
  material->Set("which", 1.0f);
  right.properties.Set("which", 0.0f);
  right.properties.Set("turn", Matrix::Pose({}, {}, {0.5f, 1, 1}));
  left.properties.SetKeyword("INVERTED", true);
  Frames(1);
  EXPECT_TRUE(Resembles(ShownAt({-3, 0, 5}), {1, 0, 1, 1}));
  EXPECT_TRUE(Resembles(ShownAt({3, 0, 5}), {0.5f, 0, 0, 1}));
}

struct Painting : Component {
  Color color;
  // Both squares share one material and the same globals, so each hook overwrites what the other
  // has set. The colours come out right only if a renderer's values are read after its own hook
  // and before the next one.
  void OnBeforeRender(Camera&) override {
    Get<Renderer>()->materials[0]->Set("own", Vec4{color.r, 0, 0, 1});
    Shader::Globals().Set("global", Vec4{0, color.g, 0, 0});
  }
};

TEST_F(Drawing, ARendererIsDrawnWithWhatItsOwnHookHasSet) {
  const auto material = MaterialWith("uniform vec4 own, global; void main() { fragment = own + global; }");
  for (const auto& [x, color] : {std::pair(-3.0f, colors::red), std::pair(3.0f, colors::green)}) {
    MeshRenderer& square = AddSquare({x, 0, 5}, 2);
    square.materials = {material};
    square.Object().Add<Painting>().color = color;
  }
  Frames(1);
  EXPECT_TRUE(Resembles(ShownAt({-3, 0, 5}), colors::red));
  EXPECT_TRUE(Resembles(ShownAt({3, 0, 5}), colors::green));
}

TEST_F(Drawing, AQueuedMeshObeysTheStencilAndIsDrawnOnce) {
  AddSquare({-3, 0, 5}, 2, colors::red).materials[0]->stencil.reference = 1;
  MeshRenderer& cover = AddSquare({}, 20);
  // The disabled renderer just lends its mesh and material; what appears comes from the queue.
  cover.SetEnabled(false);
  cover.materials[0]->stencil = {.test = Material::Stencil::Test::NotEqual, .reference = 1};
  // The later order lets the red square write its 1 into the stencil first. The cover stands
  // nearer, at depth 2, and would otherwise hide the square.
  cover.materials[0]->order = 1;
  camera.Queue({.mesh = cover.mesh, .material = cover.materials[0], .pose = Matrix::Pose({0, 0, 2}, {})});
  Frames(1);
  EXPECT_TRUE(Resembles(ShownAt({-3, 0, 5}), colors::red));
  EXPECT_TRUE(Resembles(Shown(), colors::white));
  Frames(1);
  // The queue holds a mesh for one frame, so the second frame is black again.
  EXPECT_TRUE(Resembles(Shown(), colors::black));
}

TEST_F(Drawing, APassWritesTwoTargetsAndReadsACubemap) {
  const auto material = Material::ForScreen(Shader::Parse(R"(#vertex
    void main() { gl_Position = vec4(vertexPosition.xy * 2.0 - 1.0, 0.0, 1.0); }
#fragment
    uniform mediump samplerCube cube;
    layout(location = 1) out vec4 second;
    void main() { fragment = textureLod(cube, vec3(0, PASS, 0.1), 2.0); second = vec4(0, 0, 1, 1); })"));
  const auto cube = std::make_shared<Cubemap>(8);
  // In pass 1 the shader looks along (0, 1, 0.1), which hits the third face, the one filled here.
  // In pass 0 it would look along z at a face that isn't green. The shader reads level 2, so the
  // green also has to reach the smaller levels.
  std::ranges::fill(cube->Face(2), PackColor(colors::green));
  material->Set("cube", cube);
  const auto first = std::make_shared<RenderTexture>(4, 4, false),
             second = std::make_shared<RenderTexture>(4, 4, false);
  Immediate::SetTarget(first, second);
  Immediate::Draw(*AddSquare({}, 4).mesh, *material, {.pass = 1});
  EXPECT_TRUE(Resembles(ColorAt(*first->ReadBack(), {}), colors::green));
  // The second target is copied over the first, so that the same read shows its blue.
  Immediate::Blit(second, first);
  EXPECT_TRUE(Resembles(ColorAt(*first->ReadBack(), {}), colors::blue));
}

TEST_F(Drawing, AWorldCanvasIsHiddenByWhatStandsBeforeIt) {
  SceneObject& sign = SceneObject::Create("sign");
  sign.Add<AnchoredRect>().sizeDelta = {8, 2};
  sign.Add<Canvas>().space = Canvas::Space::World;
  sign.Add<CanvasRenderer>();
  Image& image = sign.Add<Image>();
  image.color = colors::green;
  sign.SetPosition({0, 0, 6});
  AddSquare({0, 0, 5}, 1, colors::red);
  int changes = 0;
  GraphicWatcher::OnChanged(image).Add(&image, [&] { ++changes; });
  Frames(2);
  // The sign is 8 wide and stands behind the square, which is 1 wide: the middle is red, while the
  // sign shows at x 3.
  EXPECT_TRUE(Resembles(Shown(), colors::red));
  EXPECT_TRUE(Resembles(ShownAt({3, 0, 6}), colors::green));

  sign.SetPosition({0, 0, 4});
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::green));
  // Moving the sign doesn't count as a change of the image. The new colour and the culling below
  // come before the same frame and are reported together, once.
  EXPECT_EQ(changes, 0);
  image.color = colors::blue;
  GraphicWatcher::SetCulled(image, true);
  Frames(2);
  EXPECT_EQ(changes, 1);
  EXPECT_TRUE(Resembles(Shown(), colors::red));
}

TEST_F(Drawing, ParticlesTrailsAndSpritesShowWhereTheyAre) {
  SceneObject &emitter = SceneObject::Create("emitter"), &runner = SceneObject::Create("runner");
  // The turn by -90 degrees points the emitter upwards, and a shape angle of 0 keeps the five
  // particles on one line. Yellow multiplied by red gives red, while the start colour alone would
  // leave green in it.
  emitter.SetPose({-3, -2, 5}, Quat::Euler(-90, 0, 0));
  FieldReader("test").Read(Json::Parse(R"({ "rateOverTime": 0, "bursts": [{ "count": 5 }], "startSpeed": 20,
    "shape": { "angle": 0 }, "startColor": "#FFFF00", "colorOverLife": [[0, "#FF0000"], [1, "#FF0000"]] })"),
                           emitter.Add<ParticleSystem>());
  TrailRenderer& trail = runner.Add<TrailRenderer>();
  trail.widthMultiplier = 1;
  trail.colorGradient = {colors::green, colors::green};
  SpriteRenderer& sprite = SceneObject::Create("sprite").Add<SpriteRenderer>();
  sprite.Object().SetPosition({3, 1, 5});
  sprite.sprite = std::make_shared<Sprite>(Texture::White());
  sprite.pixelsPerUnit = 1;
  for (int frame = 0; frame < 6; ++frame) {
    // The runner goes from x -1 to 4 in six frames, so its trail passes over x 1.5, where it is
    // looked for. Thirty frames later the trail must have faded from there.
    runner.SetPosition({static_cast<float>(frame) - 1, -2, 5});
    Frames(1);
  }
  EXPECT_TRUE(Resembles(ShownAt({-3, 0.16f, 5}), colors::red, 0.2f));
  EXPECT_TRUE(Resembles(ShownAt({1.5f, -2, 5}), colors::green, 0.2f));
  EXPECT_TRUE(Resembles(ShownAt({3, 1, 5}), colors::white));
  Frames(30);
  EXPECT_TRUE(Resembles(ShownAt({1.5f, -2, 5}), colors::black));
}

TEST_F(Drawing, ALongFrameLeavesOutOnlyWhatALoadingScreenCovers) {
  AddSquare({0, 0, 5}, 20, colors::red);
  for (const bool isCovered : {true, false}) {
    Device::SetCovered(isCovered);
    // The sleep makes the frame last at least 100 ms. Under a loading screen such a frame may be
    // left out and the picture stays black; without one it has to be drawn however long it took.
    World::Post([] { std::this_thread::sleep_for(std::chrono::milliseconds(100)); });
    Frames(1);
    EXPECT_TRUE(Resembles(Shown(), isCovered ? colors::black : colors::red));
  }
}

TEST_F(Drawing, APictureMayBeLeftToTheGraphicsCard) {
  const auto picture = std::make_shared<Texture>(32, 32);
  std::ranges::fill(picture->pixels, PackColor(colors::green));
  // Kept for the comparison at the end, since handing the picture over empties its own list. The
  // material holds the same texture and must still draw it then.
  const std::vector<uint32_t> pixels = picture->pixels;
  AddSquare({0, 0, 5}, 2).materials[0]->Set(Shader::MainTextureId(), picture);
  Immediate::HandOver(*picture);
  EXPECT_TRUE(picture->pixels.empty());
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::green));
  Immediate::TakeBack(*picture);
  EXPECT_EQ(picture->pixels, pixels);
}

}  // namespace
}  // namespace zr
