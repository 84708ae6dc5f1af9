/*
 * Turns changes of interface controls into sounds. The bar and the text subscribe to the change
 * notices of their graphic while they are enabled, and the scroll view is polled each frame. The
 * bar needs both: a notice starts its sound, and the frame update ends it once the notices cease.
 */
#include "sound/components/control_sounds.h"

#include <charconv>
#include <utility>

#include "foundation/maths/approximately.h"
#include "platform/canvas/graphic_watcher.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "platform/core/time.h"

namespace zr {
namespace {

// The first decimal number outside rich-text tags. A thousands separator ends it.
std::optional<double> FirstNumberIn(std::string text) {
  // Each pass cuts one tag, so "<b>1,250</b>" becomes "1,250" and reads as 1. Without a '<' the
  // search for '>' starts at npos and fails too, which ends the loop and leaves a lone '>' in
  // place.
  for (size_t open, close; (close = text.find('>', open = text.find('<'))) != std::string::npos;)
    text.erase(open, close - open + 1);
  size_t start = text.find_first_of("0123456789");
  if (start == std::string::npos) return {};
  if (start > 0 && text[start - 1] == '-') start--;
  double number = 0;
  // The fixed format takes no exponent, so "1e5" reads as 1.
  if (std::from_chars(text.data() + start, text.data() + text.size(), number, std::chars_format::fixed).ec ==
      std::errc())
    return number;
  LogWarning("Can't read the number in '{0}'", text);
  return {};
}

}  // namespace

void SoundEventUIBar::OnCreated() { _image = Get<Image>(); }

void SoundEventUIBar::OnEnabled() {
  GraphicWatcher::OnChanged(*_image).Add(this, &SoundEventUIBar::OnGeometryChanged);
}

void SoundEventUIBar::OnDisabled() {
  // The image may already be gone here, but the sound has to stop either way.
  if (_image) GraphicWatcher::OnChanged(*_image).Remove(this, &SoundEventUIBar::OnGeometryChanged);
  soundEvent.Stop();
}

void SoundEventUIBar::OnGeometryChanged() {
  if (_image->type != Image::Type::Filled) return;
  const double passed = Time::Now() - std::exchange(_lastTime, Time::Now());
  // Two changes close together are needed: at 2.00 and 2.05 s the second starts the sound, while a
  // single jump stays silent. A repeated notice at the same time gives 0 and doesn't count.
  if (passed > 0 && passed < minDeltaTime) soundEvent.SetActive(true);
}

void SoundEventUIBar::OnFrame() {
  if (!soundEvent.IsPlaying()) return;
  soundEvent.SetRTPC("bar_fill", _image->fillAmount * 100);
  // While time stands still the wait would never end.
  if (Time::Now() - _lastTime > minDeltaTime || Time::Scale() == 0) soundEvent.Stop();
}

void SoundEventUIBar::Describe(FieldTable& table) { table.Field("soundEvent", &SoundEventUIBar::soundEvent); }
template struct Registered<SoundEventUIBar>;

void SoundEventUIScrollRect::OnCreated() { _scrollRect = Get<ScrollView>(); }

void SoundEventUIScrollRect::OnFrame() {
  constexpr float unitsPerSpeed = 100;
  // A velocity of 250 units gives 2.5. A missing or disabled view counts as standing still, which
  // switches the sound off.
  const float speed =
      _scrollRect && _scrollRect->IsEnabled() ? Length(_scrollRect->velocity) / unitsPerSpeed : 0;
  soundEvent.SetActive(!Approximately(speed, 0));
  soundEvent.SetRTPC("ScrollVelocity", speed);
}

void SoundEventUIScrollRect::Describe(FieldTable& table) {
  table.Field("soundEvent", &SoundEventUIScrollRect::soundEvent);
}
template struct Registered<SoundEventUIScrollRect>;

void SoundEventUIText::OnEnabled() {
  _label = Get<Label>();
  // What the label shows on enabling is the baseline, so it makes no sound by itself.
  _lastText = _label->text;
  GraphicWatcher::OnChanged(*_label).Add(this, &SoundEventUIText::OnGeometryChanged);
}

void SoundEventUIText::OnDisabled() {
  if (_label) GraphicWatcher::OnChanged(*_label).Remove(this, &SoundEventUIText::OnGeometryChanged);
}

void SoundEventUIText::OnGeometryChanged() {
  if (_lastText.empty() || _lastText == _label->text) return;
  // The baseline moves on even if the change is then rejected. With OnDigitalUp, "10" to "8" is
  // silent, and "8" to "9" plays.
  const std::string lastText = std::exchange(_lastText, _label->text);
  if (eventUI != TypeEvent::OnChange) {
    const std::optional<double> now = FirstNumberIn(_label->text), before = FirstNumberIn(lastText);
    // A text without a readable number on either side stays silent, as does an equal number in
    // both directions.
    if (!now || !before || !(eventUI == TypeEvent::OnDigitalUp ? *now > *before : *now < *before)) return;
  }
  LogInfo("PlaySound");
  soundEvent.Play();
}

void SoundEventUIText::Describe(FieldTable& table) {
  table.Field("eventUI", &SoundEventUIText::eventUI).Field("soundEvent", &SoundEventUIText::soundEvent);
}
template struct Registered<SoundEventUIText>;

}  // namespace zr
