#pragma once

#include <functional>
#include <memory>

#include "platform/core/notification.h"
#include "platform/drawing/texture.h"
#include "platform/scene/object.h"

namespace zr {

// A part of the screen as a picture, at the end of this frame. None without a display. Pixels, y up.
void TakeScreenshot(const Rect& area, const Living* owner,
                    std::function<void(std::shared_ptr<Texture>)> onTaken);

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

// The frame of the developers' menu. While it shows, time stands still and some screens take no touches.
class CheatMenu {
 public:
  static bool IsVisible();
  static void SetVisible(bool visible);
};

}  // namespace zr
