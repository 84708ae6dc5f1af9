/*
 * In each late frame the main camera is pointed at one texture and the interface at another, and a
 * quad over the whole screen shows the first with the second on top. Release takes this back when
 * the main camera changes or the component is disabled.
 */
#include "foundation/dev/recorder_view_composer.h"

#include <utility>

#include "platform/drawing/overlay.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"

namespace zr {

namespace {

constexpr int composedLayer = 1'000'000;  // above all of the interface

void FitToScreen(std::shared_ptr<RenderTexture>& view) {
  if (!view) view = std::make_shared<RenderTexture>(Screen::Width(), Screen::Height());
  if (view->Width() != Screen::Width() || view->Height() != Screen::Height())
    view->SetSize(Screen::Width(), Screen::Height());
}

}  // namespace

void RecorderViewComposer::OnLateFrame() {
  FitToScreen(gameView);
  FitToScreen(uiView);
  if (Ref<Camera> main = Camera::Main(); main != _gameCamera) {
    // Has to run while _gameCamera is still the old camera, whose target it resets.
    Release();
    _gameCamera = main;
  }
  if (!_gameCamera) return;
  _gameCamera->target = gameView;
  if (!_uiCamera) {
    _uiCamera = Object().Add<Camera>();
    _uiCamera->layers = 0;
    _uiCamera->clear = Camera::Clear::Color;
    _uiCamera->background = {0, 0, 0, 0};
  }
  _uiCamera->target = uiView;
  Overlay::Divert(composedLayer, uiView);

  const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
  // Both pictures use the same six indices; gameView comes first so that the interface covers it.
  Overlay::Submit(composedLayer,
                  {{{0, 0}, {0, 0}}, {{0, height}, {0, 1}}, {{width, height}, {1, 1}}, {{width, 0}, {1, 0}}},
                  {0, 1, 2, 0, 2, 3}, {{0, 6, gameView}, {0, 6, uiView}});
}

void RecorderViewComposer::Release() {
  // A target that other code has set in the meantime is left alone.
  if (_gameCamera && _gameCamera->target == gameView) _gameCamera->target = nullptr;
  Overlay::Divert(composedLayer, nullptr);
  Overlay::Clear(composedLayer);
}

void RecorderViewComposer::OnDisabled() {
  Release();
  if (_uiCamera) Destroy(Ref<Component>(std::exchange(_uiCamera, {})));
  _gameCamera = {};
}

template struct Registered<RecorderViewComposer>;

}  // namespace zr
