/*
 * Turns a camera's view and the submitted overlay layers into OpenGL calls. For each camera, Draw
 * fills the sun's shadow map, then draws the opaque items, the sky and the blended items into the
 * camera's target or the shared scene texture. DrawOverlay follows once the cameras are done: it
 * brings the scene into the screen texture with smooth edges and draws the layers over it, and
 * Show copies that texture to the window. All passes share `own`, whose item list and buffers each
 * pass fills anew, so a pass has to finish its calls before the next one begins.
 */
#include "platform/drawing/painter.h"

#include <epoxy/gl.h>

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/frustum.h"
#include "platform/drawing/gpu.h"
#include "platform/drawing/light.h"
#include "platform/drawing/material.h"
#include "platform/drawing/mesh.h"
#include "platform/drawing/overlay_layers.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/texture.h"
#include "platform/drawing/visibility.h"
#include "platform/drawing/window.h"
#include "platform/input/input.h"

namespace zr {

Device::Figures Painter::figures;

namespace {

// What common.glsl declares as the block Frame.
struct FrameBlock {
  // The sun's matrix while the shadow map is drawn, the camera's afterwards; the block is uploaded
  // for each.
  Matrix worldToClip;
  Matrix worldToShadow;     // to 0..1
  Vec4 eye;                 // w: scaled seconds
  Vec4 right, up, forward;  // of the camera; the first two as long as half the image at distance 1
  Vec4 toSun;               // w: strength of its shadows, 0 without any
  Vec4 sunColor;
  Vec4 skyTop, skyHorizon, ground;  // w of skyTop: clouds, of ground: ambient share
  Vec4 fog;                         // w: where it begins
  Vec4 screen;                      // width, height; z: 1 / length of the fog
};

// One section of one renderer's mesh. The pointers are borrowed, so an item is good only for the
// pass that collected it.
struct DrawItem {
  const Material* material;
  const Mesh* mesh;
  uint32_t firstIndex, indexCount;
  const Renderer* renderer;
  float distance;   // from the camera along its forward axis
  bool isMirrored;  // by its scale: its triangles turn the other way

  // How far away, in a few steps: what is near is drawn first and hides the rest, and equal meshes still share calls.
  int Band() const { return distance < 15 ? 0 : distance < 60 ? 1 : 2; }
  bool IsBlended() const { return material->blend != Material::Blend::Opaque; }
  // `indexCount` needs no comparison, as the same mesh and first index mean the same section.
  // Mirrored items need a call of their own because the front face is set for a whole call.
  bool SharesCallWith(const DrawItem& o) const {
    return material == o.material && mesh == o.mesh && firstIndex == o.firstIndex &&
           isMirrored == o.isMirrored;
  }
};

struct Resources3d {
  std::shared_ptr<Shader> lit = Resources::Load<Shader>("shaders/lit");
  std::shared_ptr<Shader> overlay = Resources::Load<Shader>("shaders/overlay");
  Material sky, shadow, edges, plainOverlay;
  std::shared_ptr<RenderTexture> scene = std::make_shared<RenderTexture>(1, 1);  // what the cameras draw
  RenderTexture screen{1, 1, false};  // the same with smooth edges, and the interface over it
  bool hasScene = false;              // some camera has drawn in this frame
  unsigned sampled = 0, sampledColor = 0,
           sampledDepth = 0;  // frame buffer with several samples for each pixel
  int width = 0, height = 0;
  unsigned shadowMap = 0, shadowBuffer = 0;
  int shadowSize = 0;  // pixels
  unsigned frameBlock = 0, instances = 0, noVertices = 0;
  unsigned overlayArray = 0, overlayVertices = 0, overlayIndices = 0;
  float fineness = 6;  // a mesh that is nearer than so many times its size shows all its triangles
  std::vector<DrawItem> items;
  std::vector<Instance> instanceData;
};
// Null until the first Draw or DrawOverlay calls Open, and again after Close.
std::unique_ptr<Resources3d> own;

Vec4 ToVec4(const Vec3& v, float w) { return {v.x, v.y, v.z, w}; }
Vec4 ToVec4(const Color& c, float w) { return {c.r, c.g, c.b, w}; }

void ResizeShadowMap(int size) {
  // Stores the new size and compares the old one in a single step. The size starts at 0, so the
  // first call gets to allocate.
  if (size == std::exchange(own->shadowSize, size)) return;
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, own->shadowMap);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size, size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT,
               nullptr);
}

void ResizeScreen(int width, int height) {
  if (width == own->width && height == own->height) return;
  ResizeShadowMap(height > 500 ? 2048 : 1024);  // finer than the picture's own pixels would be wasted
  own->width = width;
  own->height = height;
  own->scene->SetSize(width, height);
  own->screen.SetSize(width, height);
}

// Appends one item for each section of the renderer's mesh that has indices. Materials are looked
// up by the section's number in the full mesh, so a coarse mesh has to keep its sections in the
// same order.
void AddItems(const Renderer& renderer, const Vec3& eye, const Vec3& forward, bool forShadow) {
  const Mesh* mesh = renderer.DrawnMesh();
  if (!mesh || mesh->indices.empty()) return;
  const Bounds& bounds = renderer.WorldBounds();
  const float distance = Dot(bounds.center - eye, forward);
  const float fine = own->fineness;
  // Compares squares to spare a root. With a fineness of 10.8 and extents of (3, 4, 0), whose
  // length is 5, the coarse mesh takes over beyond 54 metres. Shadows use it at any distance.
  const bool isCoarse = forShadow || distance * distance > fine * fine * LengthSquared(bounds.extents);
  const Mesh& drawn = isCoarse ? mesh->Coarse() : *mesh;
  const Matrix& pose = renderer.Object().LocalToWorld();
  // The sign of the triple product tells the handedness: a scale of -1 on one axis makes it
  // negative, on two axes positive again.
  const bool isMirrored = Dot(Cross(pose.Direction(Vec3::Right()), pose.Direction(Vec3::Up())),
                              pose.Direction(Vec3::Forward())) < 0;
  // Stands in for the section list of a mesh that has none, so that the loop runs once over all
  // its indices.
  const MeshSection whole{"", 0, static_cast<uint32_t>(drawn.indices.size())};
  for (size_t i = 0; i < std::max<size_t>(drawn.sections.size(), 1); ++i) {
    const MeshSection& section = drawn.sections.empty() ? whole : drawn.sections[i];
    const bool hasOwn = i < renderer.materials.size() && renderer.materials[i];
    const Material* material = (hasOwn ? renderer.materials[i] : mesh->MaterialOf(i)).get();
    // Asks the section's real material whether it casts a shadow, before the shared shadow
    // material takes its place in the item. That sharing lets sections of different materials lie
    // in the same call.
    if (!section.indexCount || (forShadow && !material->castsShadow)) continue;
    own->items.push_back({forShadow ? &own->shadow : material, &drawn, section.firstIndex, section.indexCount,
                          &renderer, distance, isMirrored});
  }
}

// Sorts by the material's `order` first, then opaque before blended. Blended items go from far to
// near, since each mixes with what is already there. Opaque ones go by band, then by material and
// mesh, so that items which can share a call become neighbours; DrawItems merges neighbours only.
void SortItems() {
  std::sort(own->items.begin(), own->items.end(), [](const DrawItem& a, const DrawItem& b) {
    if (a.material->order != b.material->order) return a.material->order < b.material->order;
    if (a.IsBlended() != b.IsBlended()) return b.IsBlended();
    if (a.IsBlended() && a.distance != b.distance) return a.distance > b.distance;
    if (a.Band() != b.Band()) return a.Band() < b.Band();
    return std::tie(a.material, a.mesh, a.firstIndex, a.isMirrored, a.distance) <
           std::tie(b.material, b.mesh, b.firstIndex, b.isMirrored, b.distance);
  });
}

// Fills the buffer that holds pose and tint of every item, in their order.
void UploadInstances() {
  // Entry i belongs to item i, and DrawItems finds its data by that index. The list must therefore
  // not be sorted or changed between this call and the drawing.
  own->instanceData.clear();
  for (const DrawItem& item : own->items) {
    const auto& m = item.renderer->Object().LocalToWorld().m;
    // Takes the matrix as three rows of four, with the translation from m[3] as the last number of
    // each. The fourth row is left out.
    own->instanceData.push_back({{{m[0][0], m[1][0], m[2][0], m[3][0]},
                                  {m[0][1], m[1][1], m[2][1], m[3][1]},
                                  {m[0][2], m[1][2], m[2][2], m[3][2]}},
                                 item.renderer->color});
  }
  glBindBuffer(GL_ARRAY_BUFFER, own->instances);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(own->instanceData.size() * sizeof(Instance)),
               own->instanceData.data(), GL_STREAM_DRAW);
}

// Draws the items from `first` up to but not including `end`, one call for each run of neighbours
// that differ only in pose and tint.
void DrawItems(size_t first, size_t end) {
  for (size_t next; first < end; first = next) {
    const DrawItem& item = own->items[first];
    // Finds the end of the run before anything can fail, so that a material that can't be bound
    // skips its whole run and the loop still moves on.
    for (next = first + 1; next < end && item.SharesCallWith(own->items[next]);) ++next;
    if (!Gpu::Bind(*item.material, own->lit)) continue;
    const DeviceMesh& mesh = Gpu::Use(*item.mesh);
    glBindVertexArray(mesh.vertexArray);
    // glVertexAttribPointer records the buffer that is bound at that moment, so the instances have
    // to be bound after the mesh.
    glBindBuffer(GL_ARRAY_BUFFER, own->instances);
    // An instanced call counts its copies from 0, so the pointers themselves are moved to the
    // run's first entry. For first = 3 and i = 2 that is three whole instances and two Vec4 into
    // the buffer.
    for (GLuint i = 0; i < 4; ++i)
      glVertexAttribPointer(4 + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                            reinterpret_cast<void*>(first * sizeof(Instance) + i * sizeof(Vec4)));
    glFrontFace(item.isMirrored ? GL_CCW : GL_CW);
    const auto count = static_cast<GLsizei>(item.indexCount), copies = static_cast<GLsizei>(next - first);
    // The offset is in bytes, at 4 for each index: first index 36 starts at byte 144.
    glDrawElementsInstanced(GL_TRIANGLES, count, GL_UNSIGNED_INT,
                            reinterpret_cast<void*>(item.firstIndex * size_t(4)), copies);
    ++Painter::figures.drawCalls;
    // 36 indices in 5 copies count as 12 * 5 = 60 triangles.
    Painter::figures.triangles += count / 3 * copies;
  }
}

// Hands the block over as raw bytes, so the layout of FrameBlock has to match the shaders'
// declaration. Calls issued earlier keep the values they were issued with.
void UploadFrame(const FrameBlock& block) {
  glBindBuffer(GL_UNIFORM_BUFFER, own->frameBlock);
  glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, own->frameBlock);
}

// Draws what the sun sees around the camera into the shadow map. The map moves in steps of its own pixels, so that
// shadows don't flicker while the camera moves.
void DrawShadows(const Sun& sun, const Vec3& eye, const Vec3& forward, FrameBlock& block) {
  const float radius = sun.shadowDistance / 2;
  const Quat rotation = sun.Object().Rotation();
  // The centre is turned into the sun's own axes, because the rounding below has to follow the
  // rows and columns of the map. For a shadow distance of 80 the radius is 40 and the centre lies
  // 34 metres ahead of the eye.
  Vec3 center = Inverse(rotation) * (eye + forward * (radius * 0.85f));
  // The map spans 2 * radius: 80 metres over 2048 pixels make steps of about 0.04 metres.
  const float pixel = 2 * radius / static_cast<float>(own->shadowSize);
  center.x = std::floor(center.x / pixel) * pixel;
  center.y = std::floor(center.y / pixel) * pixel;
  constexpr float depth = 150;  // metres towards the sun from where things still cast shadows
  Matrix toClip;
  // Scales without perspective: `radius` metres to the side become 1, and so do `depth` metres
  // along the sun's axis.
  toClip.m[0][0] = toClip.m[1][1] = 1 / radius;
  toClip.m[2][2] = 1 / depth;
  block.worldToClip = toClip * Inverse(Matrix::Pose(rotation * center, rotation));
  // Halves and shifts -1..1 to 0..1, the range of texture coordinates and stored depth.
  Matrix toShare = Matrix::Pose({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f});
  block.worldToShadow = toShare * block.worldToClip;

  own->items.clear();
  // Goes through all enabled renderers with the sun's own frustum, since something outside the
  // camera's view can still throw its shadow into it.
  const Frustum frustum(block.worldToClip);
  for (const Renderer* renderer : Renderer::All())
    if (renderer->castsShadow && frustum.Sees(renderer->WorldBounds()))
      AddItems(*renderer, eye, forward, true);
  SortItems();
  UploadInstances();
  UploadFrame(block);
  glBindFramebuffer(GL_FRAMEBUFFER, own->shadowBuffer);
  glViewport(0, 0, own->shadowSize, own->shadowSize);
  // glClear leaves the depth alone while depth writing is off, and a material drawn earlier may
  // have turned it off.
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  // Pushes the stored depth slightly away from the sun; otherwise lit surfaces would shadow
  // themselves in stripes.
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(2, 4);
  DrawItems(0, own->items.size());
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void ClearTarget(const Camera& camera, const Rect& pixels) {
  if (camera.clear == Camera::Clear::Nothing) return;
  // glClear ignores the viewport but keeps to the scissor rectangle. Without it, a camera that
  // fills part of the target would wipe the rest.
  glEnable(GL_SCISSOR_TEST);
  glScissor(ToInt(pixels.x), ToInt(pixels.y), ToInt(pixels.width), ToInt(pixels.height));
  glDepthMask(GL_TRUE);
  const Color& color = camera.background;
  glClearColor(color.r, color.g, color.b, color.a);
  // With a sky only the depth is cleared, as the sky is drawn over whatever colour is left.
  glClear(camera.clear == Camera::Clear::Color ? GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT
                                               : GL_DEPTH_BUFFER_BIT);
  glDisable(GL_SCISSOR_TEST);
}

}  // namespace

// With the first frame: the shaders are content, which a world has to be there for.
void Painter::Open() {
  // Has to come first, because ResizeShadowMap and everything below work on `own`. An OpenGL
  // context must be current.
  own = std::make_unique<Resources3d>();
  own->sky.shader = Resources::Load<Shader>("shaders/sky");
  own->sky.writesDepth = false;
  own->sky.cull = Material::Cull::None;
  own->edges.shader = Resources::Load<Shader>("shaders/smooth_edges");
  own->edges.cull = Material::Cull::None;
  own->edges.testsDepth = own->edges.writesDepth = false;
  own->shadow.shader = Resources::Load<Shader>("shaders/shadow");
  own->shadow.cull = Material::Cull::None;
  own->plainOverlay.shader = own->overlay;
  own->plainOverlay.blend = Material::Blend::Alpha;
  own->plainOverlay.cull = Material::Cull::None;
  own->plainOverlay.testsDepth = own->plainOverlay.writesDepth = false;

  glGenBuffers(1, &own->frameBlock);
  glGenBuffers(1, &own->instances);
  // Stays empty. The passes that draw a single triangle without any vertex buffer still need a
  // vertex array bound.
  glGenVertexArrays(1, &own->noVertices);

  glGenTextures(1, &own->shadowMap);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, own->shadowMap);
  ResizeShadowMap(1024);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Reads of the map compare a given depth with the stored one and return the result instead of
  // the depth.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glGenFramebuffers(1, &own->shadowBuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, own->shadowBuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, own->shadowMap, 0);

  glGenVertexArrays(1, &own->overlayArray);
  glGenBuffers(1, &own->overlayVertices);
  glGenBuffers(1, &own->overlayIndices);
  glBindVertexArray(own->overlayArray);
  glBindBuffer(GL_ARRAY_BUFFER, own->overlayVertices);
  // The vertex array remembers this binding, which is why DrawOverlay binds only the vertex buffer
  // again.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, own->overlayIndices);
  Gpu::SetVertexInputs(sizeof(OverlayVertex), {{2, GL_FLOAT, offsetof(OverlayVertex, position)},
                                               {2, GL_FLOAT, offsetof(OverlayVertex, extra)},
                                               {2, GL_FLOAT, offsetof(OverlayVertex, uv)},
                                               {4, GL_UNSIGNED_BYTE, offsetof(OverlayVertex, color)}});
}

void Painter::Close() { own = nullptr; }  // the rest goes with the context

void Painter::Draw(Camera& camera) {
  static std::vector<Ref<Renderer>> spare;  // keeps its memory from frame to frame
  // Takes the list out of `spare` while it is in use, so a camera drawn from within an AfterRender
  // handler gets a list of its own.
  std::vector<Ref<Renderer>> seen = std::exchange(spare, {});
  Visibility::Find(camera, seen);
  if (Gpu::device) Draw(camera, seen);
  spare = std::move(seen);
}

void Painter::Draw(Camera& camera, std::span<const Ref<Renderer>> seen) {
  if (!own) Open();
  figures.renderers += static_cast<int>(seen.size());
  // A camera with a target of its own leaves the size of the shared textures alone.
  if (!camera.target) ResizeScreen(Screen::Width(), Screen::Height());

  const Vec3 eye = camera.Object().Position();
  const Quat rotation = camera.Object().Rotation();
  const Vec3 forward = rotation * Vec3::Forward();
  const Ref<Sun> sun = Sun::Current();
  const Surroundings* around = Surroundings::Current().Get();
  static const Surroundings defaults;
  if (!around) around = &defaults;
  const Rect pixels = camera.PixelRect();
  const Matrix projection = camera.Projection();
  // Grows with the picture's height and the zoom: 1080 pixels and a projection factor of 1 give
  // 10.8, twice the zoom 21.6.
  own->fineness = pixels.height * projection.m[1][1] / 100;

  FrameBlock block;
  // Starts again every hour, 7250.5 becoming 50.5, because a float that keeps growing loses the
  // small steps between frames.
  block.eye = ToVec4(eye, static_cast<float>(std::fmod(Time::Now(), 3600.0)));
  // Dividing by the projection factor gives half the image at distance 1: a factor of 2 makes a
  // vector of length 0.5.
  block.right = ToVec4(rotation * Vec3::Right() / projection.m[0][0], 0);
  block.up = ToVec4(rotation * Vec3::Up() / projection.m[1][1], 0);
  block.forward = ToVec4(forward, 0);
  // The shadow strength stays 0 until the map has been drawn, so without a shadow pass it remains
  // 0.
  block.toSun = ToVec4(sun ? -sun->Object().Forward() : Vec3::Up(), 0);
  block.sunColor = sun ? ToVec4(sun->color, sun->brightness) : Vec4();
  block.skyTop = ToVec4(around->skyTop, around->clouds);
  block.skyHorizon = ToVec4(around->skyHorizon, 0);
  block.ground = ToVec4(around->ground, around->ambient);
  block.fog = ToVec4(around->fog, around->fogStart);
  // Fog from 50 to 250 metres gives 0.005. The lower limit prevents a division by zero when both
  // distances are equal.
  block.screen = {pixels.width, pixels.height, 1 / std::max(around->fogEnd - around->fogStart, 0.01f), 0};

  Gpu::ForgetBound();
  glActiveTexture(GL_TEXTURE0);
  // The shadow map may still be bound here from the last camera or from a resize, and a texture
  // must not be readable while it is being drawn into.
  glBindTexture(GL_TEXTURE_2D, 0);
  if (sun && sun->castsShadows && sun->shadowStrength > 0) {
    DrawShadows(*sun, eye, forward, block);
    block.toSun.w = sun->shadowStrength;
  }
  // Replaces the sun's matrix that DrawShadows left in the block, while `worldToShadow` stays for
  // the lit shaders.
  block.worldToClip = projection * camera.View();
  UploadFrame(block);

  own->items.clear();
  for (const Ref<Renderer>& renderer : seen) AddItems(*renderer, eye, forward, false);
  SortItems();
  UploadInstances();

  // Stays true through later cameras that have their own targets, until SmoothEdges resets it.
  own->hasScene = own->hasScene || !camera.target;
  glBindFramebuffer(GL_FRAMEBUFFER, Gpu::UseTarget(camera.target ? *camera.target : *own->scene).frameBuffer);
  glViewport(ToInt(pixels.x), ToInt(pixels.y), ToInt(pixels.width), ToInt(pixels.height));
  ClearTarget(camera, pixels);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, own->shadowMap);
  // Splits the sorted list so that the sky comes in between: blended items have to mix with the
  // sky behind them. If there are none, this is the list's size and the second DrawItems does
  // nothing.
  const auto firstBlended =
      static_cast<size_t>(std::find_if(own->items.begin(), own->items.end(),
                                       [](const DrawItem& item) { return item.IsBlended(); }) -
                          own->items.begin());
  DrawItems(0, firstBlended);
  if (camera.clear == Camera::Clear::Sky && Gpu::Bind(own->sky, nullptr)) {
    glBindVertexArray(own->noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
  DrawItems(firstBlended, own->items.size());
  Camera::AfterRender().Raise(camera);
}

// Takes what the cameras have drawn over to the screen.
void Painter::SmoothEdges() {
  Gpu::ForgetBound();
  glBindFramebuffer(GL_FRAMEBUFFER, Gpu::UseTarget(own->screen).frameBuffer);
  glViewport(0, 0, own->width, own->height);
  // Reads the flag and resets it for the next frame. If no camera drew to the screen, the result
  // is black rather than an old scene.
  if (!std::exchange(own->hasScene, false)) {
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    return;
  }
  FrameBlock block;
  block.screen = {static_cast<float>(own->width), static_cast<float>(own->height), 0, 0};
  UploadFrame(block);
  own->edges.Set("texture0", std::shared_ptr<Texture>(own->scene));
  if (!Gpu::Bind(own->edges, nullptr)) return;
  glBindVertexArray(own->noVertices);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Painter::DrawOverlay() {
  if (!own) Open();
  // Comes before SmoothEdges, which uses the new width and height. It also covers frames in which
  // no camera has set them.
  ResizeScreen(Screen::Width(), Screen::Height());
  SmoothEdges();
  for (const OverlayLayer& layer : OverlayLayers()) {
    const std::shared_ptr<RenderTexture>& target = TargetOf(layer);
    const int width = target ? target->Width() : own->width;
    const int height = target ? target->Height() : own->height;
    FrameBlock block;
    block.eye.w = static_cast<float>(std::fmod(Time::RealNow(), 3600.0));
    block.screen = {static_cast<float>(width), static_cast<float>(height), 0, 0};
    UploadFrame(block);
    glBindFramebuffer(GL_FRAMEBUFFER, Gpu::UseTarget(target ? *target : own->screen).frameBuffer);
    glViewport(0, 0, width, height);
    // Binding the array also brings back its index buffer, which the second upload below writes
    // to.
    glBindVertexArray(own->overlayArray);
    glBindBuffer(GL_ARRAY_BUFFER, own->overlayVertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(layer.vertices.size() * sizeof(OverlayVertex)),
                 layer.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(layer.indices.size() * 4),
                 layer.indices.data(), GL_STREAM_DRAW);
    static const int textureId = Shader::ValueId("texture0");
    for (const OverlayBatch& batch : layer.batches) {
      Material& material = batch.material ? *batch.material : own->plainOverlay;
      // The plain material is shared by all batches, so it gets even a null texture; otherwise the
      // previous batch's would stay. A batch's own material keeps the texture it has when the
      // batch names none.
      if (batch.texture || !batch.material) material.Set(textureId, batch.texture);
      Gpu::ForgetBound();
      if (!Gpu::Bind(material, own->overlay)) continue;
      if (batch.clipped) {
        glEnable(GL_SCISSOR_TEST);
        // Rounds the edges and not the width, so that neighbouring clips meet without a gap. From
        // 10.4 to 15.7 this gives 10 to 16, so 6 pixels, where the rounded width would be 5. A
        // negative width would be an OpenGL error, hence the limit at 0.
        const int left = RoundToInt(batch.clip.x), bottom = RoundToInt(batch.clip.y);
        glScissor(left, bottom, std::max(RoundToInt(batch.clip.Right()) - left, 0),
                  std::max(RoundToInt(batch.clip.Top()) - bottom, 0));
      }
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                     reinterpret_cast<void*>(batch.firstIndex * size_t(4)));
      // Left on, the rectangle would also cut the batches and clears that follow.
      if (batch.clipped) glDisable(GL_SCISSOR_TEST);
      ++figures.drawCalls;
    }
  }
}

// Needs a Draw or DrawOverlay before it, as it reads `own` without opening it. With no visible
// window the commands are only sent off, and the picture stays in the screen texture for
// ReadScreen.
void Painter::Show() {
  const int width = own->width, height = own->height;
  if (!Window::IsVisible()) {
    glFlush();
    return;
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, Gpu::UseTarget(own->screen).frameBuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  Window::Show();
}

// Null before the first frame and after Close.
std::shared_ptr<Texture> Painter::ReadScreen() { return own ? own->screen.ReadBack() : nullptr; }

}  // namespace zr
