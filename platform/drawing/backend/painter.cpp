/*
 * Draws what cameras see into a texture the size of the screen and, at the end of the frame, hands
 * that picture to the window. For each camera it fills the shared `_frame` block and `_defaults`,
 * uploads the block, collects the visible meshes in `_list`, then draws them in two ranges with
 * the sky between. The first BindTarget to the screen in a frame finds out which areas have
 * changed, and later drawing keeps within them. FinishFrame comes last: it smooths the edges, adds
 * the interface and resets the flags for the next frame.
 */
#include "platform/drawing/backend/painter.h"

#include <utility>

#include <epoxy/gl.h>

#include "platform/core/time.h"
#include "platform/drawing/backend/window.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/light.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/input/input.h"

namespace zr {
namespace {

std::unique_ptr<Painter> currentPainter;  // belongs to the device, not to a world

Vec4 ToVec4(const Vec3& v, float w) { return {v.x, v.y, v.z, w}; }
Vec4 ToVec4(const Color& c, float w) { return {c.r, c.g, c.b, w}; }

void ClearViewport(const Camera& camera) {
  const Rect pixels = camera.PixelRect();
  // Set even for a camera that clears nothing, since its drawing still has to land in its own
  // rectangle.
  glViewport(ToInt(pixels.x), ToInt(pixels.y), ToInt(pixels.width), ToInt(pixels.height));
  if (camera.clear == Camera::Clear::Nothing) return;
  // OpenGL clears ignore the viewport, so without this limit a camera on half the screen would
  // wipe the other half too.
  Gpu::LimitTo(&pixels);
  Gpu::Clear(camera.clear == Camera::Clear::Color ? &camera.background : nullptr);
  Gpu::LimitTo(nullptr);
}

// The shading of a camera with a replacement shader; without a shader where the material is left out.
Shading Replaced(Shading shading, const Camera& camera) {
  if (!camera.replacementShader || !shading.shader) return shading;
  const bool isTagged =
      shading.shader->HasTag(camera.replacementTag) && shading.state->blend == Material::Blend::Opaque;
  // An empty tag replaces every shader. With a tag, only opaque materials whose shader carries it
  // are replaced, and the rest lose their shader.
  shading.shader = camera.replacementTag.empty() || isTagged ? camera.replacementShader.get() : nullptr;
  return shading;
}

// What a box may cover of the picture; all of it when the box reaches behind the camera.
Rect AreaOf(const Bounds& box, const Matrix& worldToClip) {
  constexpr float nearest = 0.01f;  // metres along the camera's forward axis
  Bounds seen;
  for (int corner = 0; corner < 8; ++corner) {
    // The three bits of the number choose the sides: corner 5 is binary 101, so it gives (1, -1,
    // 1).
    const Vec3 side{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
    const Vec3 point = box.center + Scale(side, box.extents);
    const Vec4 clip = worldToClip.Project({point.x, point.y, point.z, 1});
    // Dividing by a w near or below zero would throw the point far off or mirror it, so one such
    // corner gives up the estimate.
    if (clip.w < nearest) return Sight().area;
    const Vec3 place{clip.x / clip.w, clip.y / clip.w, 0};
    // Starts the box at the first corner, so that its initial centre does not count as a point of
    // it.
    if (corner == 0) seen.center = place;
    seen.Include(place);
  }
  const Vec3 low = seen.Min(), size = seen.extents * 2;
  return {low.x, low.y, size.x, size.y};
}

}  // namespace

Painter* Painter::Current() {
  if (!currentPainter && Device::IsOpen()) currentPainter = std::make_unique<Painter>();
  return currentPainter.get();
}

void Painter::Close() { currentPainter = nullptr; }

Painter::Painter()
    : _sky(Material::ForScreen(Shader::Find("sky"))),
      _shadow(std::make_shared<Material>(Shader::Find("shadow"))),
      _edges(Material::ForScreen(Shader::Find("smooth_edges"))),
      _plainOverlay(Material::ForScreen(Shader::Find("overlay"), Material::Blend::Alpha)) {
  // The sky is drawn after the queues below skyQueue, so the depth test keeps it off the pixels
  // they have covered.
  _sky->testsDepth = true;
  _shadow->cull = Material::Cull::None;
  _shadow->depthOffset = 3;  // more would let light through at the foot of a wall
  _defaults.Set(Shader::MainColorId(), Color());
  _defaults.Set("uvScale", Vec4{1, 1, 0, 0});
  _defaults.Set("_LowBufferInteractionConstants", Vec4{0, 0, 0, 1});  // a picture's alpha is its coverage
  glGenBuffers(1, &_frameBuffer);
  glGenVertexArrays(1, &_noVertices);
  UploadFrame(_frame);
  FitShadowMap(0);
  OpenOverlay();
}

void Painter::UploadFrame(const FrameBlock& block) const {
  // The bytes go over as they lie in memory, so a field added to FrameBlock needs its counterpart
  // at the same place in the shader block. Draws already issued keep the values they were issued
  // with.
  glBindBuffer(GL_UNIFORM_BUFFER, _frameBuffer);
  glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, _frameBuffer);
}

void Painter::BindTarget(const RenderTexture* target, const RenderTexture* second) {
  if (!target) {
    _screen->SetSize(Screen::Width(), Screen::Height());
    // Only the first call for the screen in a frame looks for changes; FinishFrame resets the
    // flag.
    if (!std::exchange(_isScreenDrawn, true)) _screenChanges = FindScreenChanges();
  }
  _isOnScreen = !target;
  Gpu::BindTarget(target ? *target : *_screen, second);
}

void Painter::SetProjection(const Matrix& worldToClip) {
  // The rest of `_frame`, such as eye and light, stays as the last camera left it.
  _frame.worldToClip = worldToClip;
  UploadFrame(_frame);
}

void Painter::DrawChanged(const std::function<void()>& draw) {
  if (!_isOnScreen || !_screenChanges) return draw();
  // Runs `draw` once per area, so it must be repeatable. An empty list means that nothing has
  // changed, and nothing is drawn.
  for (const Rect& area : *_screenChanges) {
    Gpu::LimitTo(&area);
    draw();
  }
  Gpu::LimitTo(nullptr);
}

void Painter::DrawNow(const Mesh& mesh, const Material& material, const Immediate::Options& options) {
  // This is the list that DrawCamera fills, so whatever it held is lost.
  _list.Clear();
  _list.Add(Shading::Of(material, options.properties, options.pass), mesh, options.section, options.pose);
  _list.Sort();
  const TargetRules rules{.usesStencil = material.stencil.writes || _list.TestsStencil(),
                          .keepsAlpha = options.keepsAlpha};
  DrawChanged([&] { _list.Draw(rules); });
}

void Painter::DrawFullScreen(const Material& material) {
  if (!Gpu::Bind(Shading::Of(material), _defaults)) return;
  // The three corners come from the vertex number in the shader, but a core context still wants a
  // vertex array bound.
  glBindVertexArray(_noVertices);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  ++figures.drawCalls;
}

void Painter::TakeView(const Camera& camera) {
  constexpr double clockPeriod = 3600;  // seconds; keeps the shaders' clock precise
  const Matrix view = camera.View(), toWorld = Inverse(view), projection = camera.Projection();
  const Rect pixels = camera.PixelRect();
  _frame.worldToClip = projection * view;
  // At 7325 s the shaders read 125. Below 3600 a float still resolves about a quarter of a
  // millisecond.
  _frame.eye = ToVec4(toWorld.Translation(), static_cast<float>(std::fmod(Time::Now(), clockPeriod)));
  // The projection's diagonal holds one over half the image's size at distance 1: with m[1][1] =
  // 2, `up` gets the length 0.5.
  _frame.right = ToVec4(toWorld.Direction(Vec3::Right()) / projection.m[0][0], 0);
  _frame.up = ToVec4(toWorld.Direction(Vec3::Up()) / projection.m[1][1], 0);
  _frame.forward = ToVec4(toWorld.Direction(Vec3::Forward()), 0);
  _frame.screen = {pixels.width, pixels.height, 0, 0};
}

void Painter::TakeLight() {
  static const Surroundings plain;
  static const ShaderId fogParams("global_FogParams"), fogColor("global_FogColor"), ambient("global_Ambient");
  const Ref<Sun> sun = Sun::Current();
  const Surroundings& around = Surroundings::Current() ? *Surroundings::Current() : plain;
  // The sun shines along its forward axis, so the way to it is the opposite. The w starts at 0 for
  // each camera, so no shadow strength is carried over from the one before.
  _frame.toSun = ToVec4(sun ? -sun->Object().Forward() : Vec3::Up(), 0);
  _frame.sunColor = sun ? ToVec4(sun->color, sun->brightness) : Vec4();
  _frame.skyTop = ToVec4(around.skyTop, around.clouds);
  _frame.skyHorizon = ToVec4(around.skyHorizon, 0);
  _frame.ground = ToVec4(around.ground, 0);
  _defaults.Set(fogParams, LinearFog(around.fogStart, around.fogEnd, 1));
  _defaults.Set(fogColor, around.fog);
  _defaults.Set(ambient, Vec3::One() * around.ambient);
}

void Painter::AddSeen(const Camera& camera, const Visibility& visibility) {
  const Vec3 eye = camera.Object().Position(), forward = camera.Object().Forward();
  for (const Visibility::Sighting& sighting : visibility.Seen()) {
    Renderer& renderer = *sighting.renderer;
    if (renderer.isBatched) continue;
    renderer.Prepare(camera);
    const Mesh* mesh = renderer.DrawnMesh();
    if (!mesh || mesh->indices.empty()) continue;
    const Bounds& bounds = renderer.WorldBounds();
    // Measured along the view axis, not as a straight line: something 10 ahead and 10 to the side
    // has the distance 10.
    const float distance = Dot(bounds.center - eye, forward);
    // Projects the local box with the full pose, which fits a turned object closer than its world
    // box. TakeView must have set worldToClip for this camera.
    const Rect area = AreaOf(renderer.LocalBounds(), _frame.worldToClip * renderer.Pose());
    const bool isCoarse = &mesh->Coarse() != mesh && renderer.IsCoarseFor(camera);
    const Visibility::Record* record = visibility.RecordOf(sighting);
    for (size_t i = 0; i < mesh->SectionCount(); ++i) {
      Shading shading = Shading::Of(*renderer.MaterialAt(i),
                                    renderer.properties.IsEmpty() ? nullptr : &renderer.properties);
      // Recorded values take the place of the live ones, as far as the record has materials for
      // the sections.
      if (record && i < record->materials.size())
        shading.values = {nullptr, &record->block, &record->materials[i], &record->globals};
      // Comes after the record, so a section's own properties win over those of the renderer.
      if (i < renderer.sectionProperties.size()) shading.values[0] = &renderer.sectionProperties[i];
      shading = Replaced(shading, camera);
      // A replacement shader often leaves nothing in which the sections differ.
      const Mesh& drawn = isCoarse ? mesh->Coarse() : *mesh;
      // The first section is left out because it must not be joined to an item of another
      // renderer.
      if (i > 0 && camera.replacementShader &&
          _list.Extend(shading, drawn, static_cast<int>(i), renderer.Pose(), renderer.color))
        continue;
      _list.Add(shading, drawn, static_cast<int>(i), renderer.Pose(), renderer.color,
                {distance, area, renderer.castsShadow});
    }
  }
  // The shift comes before the `&`: with layers 5, a mesh on layer 2 passes and one on layer 1
  // does not.
  for (const Camera::QueuedMesh& queued : camera.Queued())
    if (camera.layers >> queued.layer & 1)
      _list.Add(Replaced(Shading::Of(*queued.material, &queued.properties), camera), *queued.mesh,
                queued.section, queued.pose, {}, {Dot(queued.pose.Translation() - eye, forward)});
}

void Painter::StartFrame(bool isCovered) {
  constexpr std::chrono::milliseconds coveredFrame(80);
  using Clock = std::chrono::steady_clock;
  // The latest possible time stands for no deadline, so comparisons need no special case.
  _deadline = isCovered ? Clock::now() + coveredFrame : Clock::time_point::max();
}

void Painter::DrawCamera(const Camera& camera, const Visibility& visibility) {
  if (std::chrono::steady_clock::now() > _deadline) return;
  figures.renderers += static_cast<int>(visibility.Seen().size());
  const bool seesScene = camera.layers != 0;
  TakeView(camera);
  TakeLight();
  const Ref<Sun> sun = Sun::Current();
  const bool hasShadows = sun && seesScene && !camera.replacementShader && !camera.orthographic;
  if (hasShadows) DrawShadows(*sun, camera, false);
  // Waits for TakeView, TakeLight and the first shadow pass, so that the block holds all they have
  // written.
  UploadFrame(_frame);

  _list.Clear();
  AddSeen(camera, visibility);
  if (_stillCamera == &camera && StandsStill(camera)) {
    DrawStillScene(camera);
  } else {
    _list.Sort();
    // Must precede the clearing, which acts on whatever target is bound.
    BindTarget(camera.target.get());
    const bool isLimited = _isOnScreen && _screenChanges;
    if (!isLimited) ClearViewport(camera);  // else a composed picture covers what has changed
    _hasRoughEdges = _hasRoughEdges || (!visibility.Seen().empty() && !camera.target);
    const TargetRules rules{
        .usesStencil = _list.TestsStencil(), .keepsAlpha = camera.keepsAlpha, .deadline = _deadline};
    // The sky goes between the two ranges: after the first it fills only what is left open, and
    // before the second it lies behind what is drawn there.
    _list.Draw(rules, INT32_MIN, Material::skyQueue);
    if (camera.clear == Camera::Clear::Sky && seesScene) DrawFullScreen(*_sky);
    _list.Draw(rules, Material::skyQueue);
  }
  if (hasShadows) DrawShadows(*sun, camera, true);
}

// A software renderer waits for all its threads before it reads a picture that a place in its queue has drawn, however
// long ago, until that place is used again. The later places are only used while a scene loads, and would make every
// frame wait for the paint of its cars. So all of them are given something to do now and then, while the threads are busy.
void Painter::ReuseQueue() {
  constexpr int period = 60, places = 16;  // frames; as many as loading a race fills
  if (!Device::Info().IsSoftware() || Time::Frame() % period != 0) return;
  for (int i = 0; i < places; ++i) {
    // Submits the work so far, so that the clears are not gathered into one submission.
    glFlush();
    Gpu::BindTarget(*_queueFiller);
    Gpu::Clear(nullptr);
  }
}

void Painter::FinishFrame() {
  // Taken before BindTarget, which sets the flag itself.
  const bool isDrawn = _isScreenDrawn;
  BindTarget(nullptr);
  _isScreenDrawn = false;
  const Color black{0, 0, 0, 1};
  if (!isDrawn) {
    Gpu::Clear(&black);
    // No camera has drawn, so the black picture is new everywhere and the interface must be drawn
    // whole.
    _screenChanges.reset();
  }
  _shown = _screen.get();
  if (std::exchange(_hasRoughEdges, false)) {
    // A texture cannot be read while it is drawn into, so the smoothed picture needs its own.
    _shown = _smoothed.get();
    _smoothed->SetSize(_screen->Width(), _screen->Height());
    Gpu::BindTarget(*_smoothed);
    _edges->Set(Shader::MainTextureId(), _screen);
    DrawFullScreen(*_edges);
  }
  // Follows the smoothing, which would otherwise blur the interface's text and lines.
  DrawOverlay();
  ReuseQueue();

  // Without a window nothing is presented, so the flush sends the commands off. `_shown` still
  // holds the picture for ReadScreen.
  if (!Window::IsVisible()) return glFlush();
  const int width = _shown->Width(), height = _shown->Height();
  // Binds the source anew, because the overlay and ReuseQueue may have left another target bound.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, Gpu::UseTarget(*_shown).frameBuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  Window::Show(Device::CurrentQuality());
}

}  // namespace zr
