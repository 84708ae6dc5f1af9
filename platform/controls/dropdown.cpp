/*
 * Shows a list of options as copies of one pattern item and reports the choice. Open makes the
 * copies, and _items, which holds them, also tells whether the list is open; Close destroys them.
 * A choice, a press elsewhere, a second click, disabling or CloseOpenOne closes the list.
 */
#include "platform/controls/dropdown.h"

#include <algorithm>

#include "platform/canvas/pointer.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/toggle.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"
#include "platform/input/input.h"

namespace zr {

namespace {

struct OpenDropdown {
  Ref<Dropdown> last;
};

}  // namespace

template struct Registered<Dropdown>;

void Dropdown::Option::Describe(FieldTable& table) {
  table.Field("text", &Option::text);
  table.Field("sprite", &Option::sprite);
}

void Dropdown::Describe(FieldTable& table) {
  Selectable::Describe(table);
  table.Field("options", &Dropdown::options);
  table.Field("caption", &Dropdown::caption);
  table.Field("list", &Dropdown::list);
  table.Field("item", &Dropdown::item);
  table.Field("value", &Dropdown::_value);
}

void Dropdown::SetValueSilently(int value) {
  // With three options 7 becomes 2. Without options the upper bound is raised from -1 to 0, as
  // clamp needs it no lower than the lower one.
  _value = std::clamp(value, 0, std::max(0, static_cast<int>(options.size()) - 1));
  if (caption) caption->text = options.empty() ? std::string() : options[_value].text;
}

void Dropdown::SetValue(int value) {
  int before = _value;
  SetValueSilently(value);
  // Compared after clamping, so a value out of range that ends at the old one raises nothing.
  if (_value != before) onValueChanged.SafetyInvoke(_value);
}

void Dropdown::SetOptions(std::vector<Option> value) {
  options = std::move(value);
  SetValueSilently(_value);
}

bool Dropdown::IsOpen() const { return !_items.empty(); }

void Dropdown::OnCreated() {
  if (list) list->SetActive(false);
  if (item) item->SetActive(false);
  SetValueSilently(_value);
}

void Dropdown::Open() {
  if (IsOpen() || !list || !item) return;
  for (int i = 0; i < static_cast<int>(options.size()); ++i) {
    Ref<SceneObject> copy = Copy(item, item->Parent());
    copy->name = Format("Item {0}", i);
    if (Ref<Label> label = copy->GetInChildren<Label>(true)) label->text = options[i].text;
    if (const Ref<SceneObject> icon = copy->Find("icon")) icon->Get<Image>()->sprite = options[i].sprite;
    if (Ref<Toggle> toggle = copy->GetInChildren<Toggle>(true)) {
      // Set before the listener is added, because marking the current choice would otherwise count
      // as a choice and close the list.
      toggle->SetIsOn(i == _value);
      toggle->onValueChanged.Add(this, [this, i](bool) {
        // Closed first, so that listeners of onValueChanged find the list shut and may open it
        // again.
        Close();
        SetValue(i);
      });
    }
    copy->SetActive(!options[i].isPrompt);
    _items.push_back(copy);
  }
  list->SetActive(true);
  WorldState<OpenDropdown>().last = this;
}

void Dropdown::Close() {
  for (const Ref<SceneObject>& copy : _items)
    if (copy) Destroy(copy);
  _items.clear();
  if (list) list->SetActive(false);
}

bool Dropdown::CloseOpenOne() {
  const Ref<Dropdown> open = WorldState<OpenDropdown>().last;
  // `last` isn't cleared by Close, so it may name a dropdown that is shut or gone.
  if (!open || !open->IsOpen()) return false;
  open->Close();
  return true;
}

void Dropdown::OnFrame() {
  if (!IsOpen()) return;
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase != Touch::Phase::Began) continue;
    const Ref<Graphic> hit = Pointers::HitTest(touch.position);
    // A press on the dropdown itself is left to OnPointerClick; closing here would make that click
    // open the list again. The list is asked separately, as it needn't lie below this object.
    if (hit && (hit->Object().IsChildOf(Object()) || hit->Object().IsChildOf(*list))) continue;
    Close();
    // Leaves the loop, so two presses in one frame dismiss only once.
    return onDismissed.SafetyInvoke();
  }
}

void Dropdown::OnDisabled() {
  Selectable::OnDisabled();
  if (IsOpen()) Close();
}

void Dropdown::OnPointerClick(PointerEvent&) {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  IsOpen() ? Close() : Open();
}

}  // namespace zr
