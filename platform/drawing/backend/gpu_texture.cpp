/*
 * Brings textures and render textures to the graphics card and moves pixels between it and memory.
 * Use gives the name to bind, after uploading what has changed, or after resolving a render
 * texture whose samples are newer than its pixels. BindTarget marks such a target as unresolved,
 * and the next Use or whole Read settles that. Objects are made again when the version or the
 * opening of the device differs. Several functions leave their own frame buffer bound, so a pass
 * has to bind its target after them.
 */
#include <epoxy/gl.h>

#include <bit>
#include <utility>

#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/cubemap.h"
#include "platform/scene/fingerprint.h"

namespace zr {
namespace {

constexpr GLenum uploadUnit = GL_TEXTURE15;  // materials use the ones below

// Uploads have a unit to themselves, so they don't push out a texture that is already bound for
// the coming draw.
void BindForUpload(GLenum kind, unsigned name) {
  glActiveTexture(uploadUnit);
  glBindTexture(kind, name);
}

// Textures are made and resolved in the middle of a pass, which must go on drawing where it did.
class KeepsFrameBuffer {
 public:
  KeepsFrameBuffer() { glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &_bound); }
  KeepsFrameBuffer(const KeepsFrameBuffer&) = delete;
  // Sets the buffer for reading to the same one, whatever that was before.
  ~KeepsFrameBuffer() { glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(_bound)); }

 private:
  GLint _bound = 0;
};

// Attaches to the frame buffer that is bound at the moment, so the caller has to bind the right
// one first.
unsigned AttachBuffer(GLenum attachment, GLenum format, int samples, int width, int height) {
  unsigned buffer = 0;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  // 0 samples ask for an ordinary buffer, so 1 becomes 0 while 4 stays 4.
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
  return buffer;
}

unsigned MakeFrameBuffer() {
  unsigned buffer = 0;
  glGenFramebuffers(1, &buffer);
  glBindFramebuffer(GL_FRAMEBUFFER, buffer);
  return buffer;
}

void Resolve(DeviceTexture& held, int width, int height) {
  // Takes the mark off at once, so further reads cost nothing until BindTarget sets it again.
  if (!std::exchange(held.isUnresolved, false)) return;
  const KeepsFrameBuffer keeper;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, held.sampledBuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, held.frameBuffer);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void UploadWhole(GLenum kind, int width, int height, const uint32_t* pixels) {
  glTexImage2D(kind, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void UploadPart(const Texture& texture, const Rect& part) {
  const int x = ToInt(part.x), y = ToInt(part.y);
  // The part's rows lie a whole picture width apart in memory. In a picture 256 wide, a part at x
  // 8, y 2 starts at pixel 2 * 256 + 8 = 520, and its next row at 776.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.Width());
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, ToInt(part.width), ToInt(part.height), GL_RGBA, GL_UNSIGNED_BYTE,
                  texture.pixels.data() + y * texture.Width() + x);
  // Other uploads count on rows that follow each other without gaps.
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

}  // namespace

DeviceTexture::~DeviceTexture() {
  if (device != Gpu::device) return;
  glDeleteTextures(1, &name);
  // A plain texture has 0 in these, which OpenGL ignores.
  for (unsigned buffer : {frameBuffer, sampledBuffer}) glDeleteFramebuffers(1, &buffer);
  for (unsigned buffer : {depth, sampledColor}) glDeleteRenderbuffers(1, &buffer);
}

void Gpu::SetSampling(const Texture& texture, unsigned kind) {
  using Filter = Texture::Filter;
  // The texture must already have its device side; Use sees to that before it calls this.
  DeviceTexture& held = *texture._device;
  const Device::Quality& quality = Device::CurrentQuality();
  // Both are needed: the filter may have been changed since the upload, and a filter that asks for
  // levels which don't exist would leave the texture unreadable.
  const bool usesLevels = held.hasLevels && texture.filter >= Filter::Mipmaps;
  DeviceTexture::Sampling wanted;
  wanted.minFilter = wanted.magFilter = texture.filter == Filter::Nearest ? GL_NEAREST : GL_LINEAR;
  if (usesLevels)
    wanted.minFilter =
        texture.filter == Filter::Trilinear ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
  wanted.wrap = texture.wrap == Texture::Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  wanted.anisotropy =
      quality.anisotropicFiltering ? std::clamp(texture.anisotropy, 1, Device::Info().anisotropy) : 1;
  if (usesLevels && kind == GL_TEXTURE_2D) {
    const int lastLevel =
        static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(texture.Width(), texture.Height())))) -
        1;
    // Small pictures keep all of them: without them the glow of a particle ends in a visible square.
    constexpr int levelsBelowLimit = 6;  // that begin at 64 texels
    // A picture 1024 wide has levels 0 to 10, so a limit of 2 is within 10 - 6 = 4 and reading
    // starts at 256 texels. One of 64 has levels 0 to 6, which leaves no room, so it starts at 0.
    wanted.firstLevel = std::clamp(quality.textureLimit, 0, std::max(lastLevel - levelsBelowLimit, 0));
  }
  // Stores the new settings and compares them with the old ones, so the calls below are made just
  // after a change. A new texture holds zeros, which match no real filter, and so gets its
  // settings on first use.
  if (wanted == std::exchange(held.sampling, wanted)) return;

  BindForUpload(kind, held.name);
  glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, wanted.minFilter);
  glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, wanted.magFilter);
  glTexParameteri(kind, GL_TEXTURE_WRAP_S, wanted.wrap);
  glTexParameteri(kind, GL_TEXTURE_WRAP_T, wanted.wrap);
  glTexParameteri(kind, GL_TEXTURE_BASE_LEVEL, wanted.firstLevel);
  if (Device::Info().anisotropy > 1) glTexParameteri(kind, GL_TEXTURE_MAX_ANISOTROPY_EXT, wanted.anisotropy);
}

unsigned Gpu::Use(const Texture& texture) {
  if (const auto* target = dynamic_cast<const RenderTexture*>(&texture)) {
    DeviceTexture& held = UseTarget(*target);
    Resolve(held, target->Width(), target->Height());
    SetSampling(texture, GL_TEXTURE_2D);
    return held.name;
  }
  const int width = texture.Width(), height = texture.Height();
  // Pixels may be gone from memory once the graphics card has them. They aren't needed while
  // device and version still match.
  if (const auto& kept = texture._device;
      texture.pixels.empty() && kept && kept->device == device && kept->version == texture._version) {
    SetSampling(texture, GL_TEXTURE_2D);
    return kept->name;
  }
  if (texture.pixels.empty() || texture.pixels.size() < static_cast<size_t>(width * height)) return 0;

  const GLenum kind = dynamic_cast<const Cubemap*>(&texture) ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
  std::shared_ptr<DeviceTexture>& held = texture._device;
  const bool isNew = !held || held->device != device;
  if (isNew) {
    held = std::make_shared<DeviceTexture>();
    held->device = device;
    glGenTextures(1, &held->name);
  }
  if (isNew || held->version != texture._version) {
    held->version = texture._version;
    // Takes the changed part and empties it, so that the next change is gathered from nothing.
    const Rect part = std::exchange(texture._changed, {});
    BindForUpload(kind, held->name);
    if (kind == GL_TEXTURE_CUBE_MAP) {
      // The faces lie one after another: at a width of 64, face 2 starts at pixel 2 * 64 * 64 =
      // 8192.
      for (int face = 0; face < Cubemap::faceCount; ++face)
        UploadWhole(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, width, width,
                    &texture.pixels[face * width * width]);
    } else if (isNew || part.width >= static_cast<float>(width)) {
      // This also creates the storage, which a partial upload needs to find in place, so a new
      // texture takes this way whatever its changed part is.
      UploadWhole(kind, width, height, texture.pixels.data());
    } else {
      UploadPart(texture, part);
    }
    held->hasLevels = texture.filter >= Texture::Filter::Mipmaps;
    if (held->hasLevels) {
      // Levels are made from the first level in use. If a quality limit had raised that, the
      // smaller levels would come from old pixels, so it goes back to 0 first. Noting it in
      // `sampling` lets SetSampling see the difference and apply the limit again.
      glTexParameteri(kind, GL_TEXTURE_BASE_LEVEL, held->sampling.firstLevel = 0);
      glGenerateMipmap(kind);
    }
  }
  SetSampling(texture, kind);
  return held->name;
}

DeviceTexture& Gpu::UseTarget(const RenderTexture& target) {
  std::shared_ptr<DeviceTexture>& held = target._device;
  if (held && held->device == device && held->version == target._version) return *held;
  // The storage made below can't change its size, so a new version gets new objects instead of
  // altered ones.
  held = std::make_shared<DeviceTexture>();
  held->device = device;
  held->version = target._version;

  const KeepsFrameBuffer keeper;
  // OpenGL refuses storage without any pixels, so an empty target gets one.
  const int width = std::max(target.Width(), 1), height = std::max(target.Height(), 1);
  glGenTextures(1, &held->name);
  BindForUpload(GL_TEXTURE_2D, held->name);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  held->frameBuffer = MakeFrameBuffer();
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, held->name, 0);
  // Effects that feed on their last picture must not start from whatever the memory held.
  const GLfloat transparent[4] = {};
  // A clear obeys the colour mask, which the last material may have switched off.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearBufferfv(GL_COLOR, 0, transparent);
  if (target.Samples() > 1) {
    // From here on the buffer with several samples is the bound one, so the depth below goes to it
    // as well. The plain buffer then has just the colour texture, into which the samples are
    // resolved.
    held->sampledBuffer = MakeFrameBuffer();
    held->sampledColor = AttachBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, target.Samples(), width, height);
  }
  if (target.HasDepth())
    held->depth =
        AttachBuffer(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, target.Samples(), width, height);
  return *held;
}

void Gpu::BindTarget(const RenderTexture& target, const RenderTexture* second) {
  DeviceTexture& held = UseTarget(target);
  // Both targets are made before the binding below, so that creating one can't come between it and
  // the draws.
  const unsigned secondName = second ? UseTarget(*second).name : 0;
  glBindFramebuffer(GL_FRAMEBUFFER, held.sampledBuffer ? held.sampledBuffer : held.frameBuffer);
  glViewport(0, 0, target.Width(), target.Height());
  held.isUnresolved = held.sampledBuffer != 0;
  // Goes into VersionOf, so whatever shows this texture counts as changed.
  ++held.drawings;
  // A name may have passed to another texture meanwhile, so a second target is attached every time.
  if (!std::exchange(held.second, secondName) && !second) return;
  // Reached with a second target, or to take off the last one. In that case the name is 0, which
  // detaches it, and just the first output is drawn.
  constexpr GLenum outputs[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT1, GL_TEXTURE_2D, secondName, 0);
  glDrawBuffers(second ? 2 : 1, outputs);
}

void Gpu::Read(const RenderTexture& target, const Rect& pixels, std::vector<uint32_t>& picture) {
  const int left = RoundToInt(pixels.x), bottom = RoundToInt(pixels.y);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, UseTarget(target).frameBuffer);
  // `picture` must already have room for the whole target. The part lands at its own place in it,
  // and the pixels around it stay as they are.
  glPixelStorei(GL_PACK_ROW_LENGTH, target.Width());
  glReadPixels(left, bottom, RoundToInt(pixels.width), RoundToInt(pixels.height), GL_RGBA, GL_UNSIGNED_BYTE,
               picture.data() + bottom * target.Width() + left);
  glPixelStorei(GL_PACK_ROW_LENGTH, 0);
}

std::vector<uint32_t> Gpu::PixelsOf(const Texture& texture) {
  if (!texture._device || texture._device->device != device) return {};
  const KeepsFrameBuffer keeper;
  // OpenGL ES reads pixels from frame buffers but not from textures, so the texture is attached to
  // a passing one.
  const unsigned buffer = MakeFrameBuffer();
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture._device->name, 0);
  std::vector<uint32_t> pixels(static_cast<size_t>(texture.Width()) * static_cast<size_t>(texture.Height()));
  glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  glDeleteFramebuffers(1, &buffer);
  return pixels;
}

uint64_t Gpu::VersionOf(const Texture& texture) {
  const uint32_t drawings = texture._device ? texture._device->drawings : 0;
  // The version fills the upper 32 bits and the count of drawings the lower ones, so neither can
  // be mistaken for the other.
  return uint64_t{texture._version} << 32 | drawings;
}

void Gpu::FinishPasses() {
  if (Device::Info().IsSoftware()) glFinish();
}

void Gpu::LimitTo(const Rect* pixels) {
  if (!pixels) return glDisable(GL_SCISSOR_TEST);
  // Rounds the edges rather than the size, so that neighbouring areas meet without a gap. From
  // 10.4 with a width of 5.3 the edges are 10 and 16, a width of 6, where rounding the width would
  // give 5.
  const int left = RoundToInt(pixels->x), bottom = RoundToInt(pixels->y);
  glEnable(GL_SCISSOR_TEST);
  // A negative size is an error in OpenGL, so an area turned inside out becomes an empty one.
  glScissor(left, bottom, std::max(RoundToInt(pixels->Right()) - left, 0),
            std::max(RoundToInt(pixels->Top()) - bottom, 0));
}

void Gpu::Copy(const RenderTexture& from, const RenderTexture& to, const Rect& pixels) {
  const int left = RoundToInt(pixels.x), bottom = RoundToInt(pixels.y), right = RoundToInt(pixels.Right()),
            top = RoundToInt(pixels.Top());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, UseTarget(from).frameBuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, UseTarget(to).frameBuffer);
  // Depth and stencil can't be copied with any other filter than GL_NEAREST. The buffers for
  // reading and drawing stay bound to `from` and `to`.
  glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top,
                    GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, GL_NEAREST);
}

void Gpu::Clear(const Color* color) {
  // The masks that materials set hold for clears too, so without these lines some of the old
  // picture, depth or stencil could remain. An area set by LimitTo also limits the clear.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
  glStencilMask(0xFF);
  if (color) glClearColor(color->r, color->g, color->b, color->a);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
}

void Gpu::Discard(const RenderTexture& target, bool color, bool depth) {
  const KeepsFrameBuffer keeper;
  const DeviceTexture& held = UseTarget(target);
  constexpr GLenum attachments[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
  glBindFramebuffer(GL_FRAMEBUFFER, held.sampledBuffer ? held.sampledBuffer : held.frameBuffer);
  // The sum is the number of entries, and `!color` skips the first. Depth alone thus means one
  // entry from the second place, and both mean two from the first.
  glInvalidateFramebuffer(GL_FRAMEBUFFER, color + depth, attachments + !color);
}

std::shared_ptr<Texture> Gpu::Read(const RenderTexture& target) {
  auto texture = std::make_shared<Texture>(target.Width(), target.Height());
  DeviceTexture& held = UseTarget(target);
  Resolve(held, target.Width(), target.Height());
  // Comes after Resolve, which puts back the earlier binding when it ends.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, held.frameBuffer);
  glReadPixels(0, 0, target.Width(), target.Height(), GL_RGBA, GL_UNSIGNED_BYTE, texture->pixels.data());
  return texture;
}

}  // namespace zr
