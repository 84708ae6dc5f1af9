#pragma once

#include <functional>
#include <memory>

#include "platform/core/notification.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/object.h"

namespace zr {

// Takes a part of the screen as a picture; areas are pixels, y up. Without a display the picture is null.
class Screenshot {
 public:
  static std::shared_ptr<Texture> TakeScreenshotImmediate(const Rect& area);  // of the frame drawn last
  // At the end of this frame. The callback is skipped only when its owner is gone by then.
  static void TakeScreenshot(const Rect& area, const Living* owner,
                             std::function<void(std::shared_ptr<Texture>)> onTaken);
};

// Takes settings from a developer's editor into the running game: whoever connects sends one settings file,
// { "Type": { fields } }, and closes the connection. Off unless it is switched on, and only for this computer.
class AssetReceiver : public Component {
 public:
  bool listen = false;
  int port = 12211;
  static constexpr size_t largestFile = 2 * 1024 * 1024;  // bytes; more is dropped

  static Notification<Asset&> onAssetReceived;

  AssetReceiver();
  ~AssetReceiver() override;
  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  struct Listener;
  std::shared_ptr<Listener> _listener;
};

}  // namespace zr
