/*
 * Gathers input between frames and turns it into the state that one frame shows. The Push calls
 * fill queues, and NextFrame merges these into the touches, key bits, text and scroll that the
 * getters read. An event that would hide an earlier phase or key change of the same frame goes
 * back into its queue. The screen's measures are kept apart and change at once.
 */
#include "platform/input/input.h"

#include <algorithm>
#include <bitset>
#include <utility>

#include "platform/core/application.h"

namespace zr {
namespace {

// The number of a Key is its bit, so this must stay above the largest one; the bitset's [] doesn't
// check the range.
constexpr size_t keyCount = 128;

struct InputState {
  std::vector<Touch> touches;
  std::bitset<keyCount> down, wentDown, wentUp, strikes;
  std::string typed;
  std::optional<Rect> textField;
  float scroll = 0;
  Vec2 scrollPosition;

  // Reported since the frame began; become the state of the next one.
  std::vector<Touch> newTouches;
  std::vector<std::pair<Key, bool>> newKeys;
  std::string newTyped;
  float newScroll = 0;
  bool dropsEarlyPresses = false;
};

InputState input;

struct ScreenState {
  int width = 1280, height = 720;
  float dpi = 160;
  Rect safeArea{0, 0, 1280, 720};
};

ScreenState screen;

// The device doesn't tell when a finger or the mouse is lifted in another program.
const auto endsTouchesWithoutFocus = Application::onFocusChanged.AddForever([](bool hasFocus) {
  if (hasFocus) return;
  // PushTouch only adds to newTouches, so the list walked here doesn't change; the touches end in
  // the next frame.
  for (const Touch& touch : input.touches)
    Input::PushTouch(touch.finger, Touch::Phase::Cancelled, touch.position);
});

}  // namespace

const std::vector<Touch>& Input::Touches() { return input.touches; }
bool Input::IsDown(Key key) { return input.down[static_cast<size_t>(key)]; }
bool Input::WentDown(Key key) { return input.wentDown[static_cast<size_t>(key)]; }
bool Input::WentUp(Key key) { return input.wentUp[static_cast<size_t>(key)]; }
bool Input::Strikes(Key key) { return input.strikes[static_cast<size_t>(key)]; }
bool Input::AnyKeyWentDown() { return input.wentDown.any(); }
const std::string& Input::Typed() { return input.typed; }
void Input::ExpectText(const Rect& field) { input.textField = field; }
const std::optional<Rect>& Input::TextField() { return input.textField; }
float Input::Scroll() { return input.scroll; }
Vec2 Input::ScrollPosition() { return input.scrollPosition; }

void Input::PushTouch(int finger, Touch::Phase phase, Vec2 position) {
  input.newTouches.push_back({finger, phase, position, {}});
}
void Input::PushKey(Key key, bool down) { input.newKeys.emplace_back(key, down); }
void Input::PushText(std::string_view text) { input.newTyped += text; }
void Input::PushScroll(float steps, Vec2 position) {
  input.newScroll += steps;
  input.scrollPosition = position;
}

void Input::DropEarlyPresses() {
  // Releases stay in the queue, so a finger that is already shown still ends. Those whose press is
  // dropped here find no touch in NextFrame and vanish there.
  std::erase_if(input.newTouches, [](const Touch& event) { return event.phase == Touch::Phase::Began; });
  std::erase(input.newKeys, std::pair(Key::Back, true));  // it presses the back button, wherever that is
  input.dropsEarlyPresses = true;
}
bool Input::DropsEarlyPresses() { return input.dropsEarlyPresses; }

void Input::NextFrame() {
  input.dropsEarlyPresses = false;
  // Ended touches have been shown for their one frame. They go before the new events are read, so
  // the same finger can begin again at once.
  std::erase_if(input.touches, [](const Touch& touch) {
    return touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled;
  });
  for (Touch& touch : input.touches) {
    touch.phase = Touch::Phase::Stationary;
    touch.delta = {};
  }
  // A touch shows one phase a frame: whatever follows its beginning or end in the same frame waits for the next.
  std::vector<Touch> later;
  for (const Touch& event : input.newTouches) {
    auto isSame = [&](const Touch& touch) { return touch.finger == event.finger; };
    auto touch = std::find_if(input.touches.begin(), input.touches.end(), isSame);
    // Once one event of a finger waits, its later ones must wait too, or they would overtake it.
    bool mustWait = std::any_of(later.begin(), later.end(), isSame);
    // Without a touch to change, an event other than a beginning is dropped, unless an earlier one
    // of its finger waits.
    if (touch == input.touches.end()) {
      if (event.phase == Touch::Phase::Began && !mustWait)
        input.touches.push_back(event);
      else if (mustWait)
        later.push_back(event);
      continue;
    }
    bool changesPhase = event.phase != Touch::Phase::Moved && event.phase != Touch::Phase::Stationary;
    bool isMoving = touch->phase == Touch::Phase::Moved || touch->phase == Touch::Phase::Stationary;
    // For Began, Moved and Ended in one frame, the first frame shows Began while the others wait;
    // the second applies both and shows Ended.
    if (mustWait || !isMoving) {
      later.push_back(event);
      continue;
    }
    // Adds up, since several moves may fall into one frame: from 10 to 12 to 15 gives 5.
    touch->delta += event.position - touch->position;
    touch->position = event.position;
    touch->phase = changesPhase ? event.phase : Touch::Phase::Moved;
  }
  input.newTouches = std::move(later);

  input.wentDown.reset();
  input.wentUp.reset();
  input.strikes.reset();
  // Likewise a key that is let go in the frame of its press stays down until the next one: no short press is lost.
  std::vector<std::pair<Key, bool>> laterKeys;
  for (auto [key, down] : input.newKeys) {
    auto index = static_cast<size_t>(key);
    // One change for each key and frame: down, up, down in one queue takes three frames to show.
    if (input.wentDown[index] || input.wentUp[index]) {
      laterKeys.emplace_back(key, down);
      continue;
    }
    // A repeat of a held key changes nothing here and only sets its strike below.
    if (input.down[index] != down) (down ? input.wentDown : input.wentUp).set(index);
    input.down[index] = down;
    if (down) input.strikes.set(index);
  }
  input.newKeys = std::move(laterKeys);
  // Whoever takes text has to call ExpectText again in the new frame.
  input.textField.reset();
  input.typed = std::exchange(input.newTyped, {});
  input.scroll = std::exchange(input.newScroll, 0.0f);
}

// Also drops whatever is still queued, and puts the screen back to its default size.
void Input::Reset() {
  input = {};
  screen = {};
}

int Screen::Width() { return screen.width; }
int Screen::Height() { return screen.height; }
float Screen::Dpi() { return screen.dpi; }
Rect Screen::SafeArea() { return screen.safeArea; }

void Screen::Set(int width, int height, float dpi, Rect safeArea) {
  // An empty rectangle, the default, stands for the whole screen.
  if (safeArea == Rect{}) safeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
  screen = {width, height, dpi, safeArea};
}

}  // namespace zr
