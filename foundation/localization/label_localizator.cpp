/*
 * Keeps labels translated by comparing a label's text with the last translation written to it: a
 * difference means that someone wrote a new key. Localize stores key and result together, and the
 * virtual GetLocalizatedText is the step in which FormatLabel fills in its values. A language
 * change arrives through onTranslateLabels and runs the stored key again, so translations are
 * never translated themselves. The dropdown at the end shares nothing with this and only scrolls
 * its list.
 */
#include "foundation/localization/label_localizator.h"

#include <algorithm>
#include <ranges>

#include "platform/canvas/layout.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<LabelLocalizator>;
template struct Registered<FormatLabel>;
template struct Registered<DropdownAutoCenterOption>;

Ref<Label> LabelLocalizator::TextLabel() {
  if (!_label) _label = Get<Label>();
  return _label;
}

void LabelLocalizator::OnCreated() {
  LocaleContainer::onTranslateLabels.Add(this, &LabelLocalizator::ForceLocalize);
}

void LabelLocalizator::TryLocalize() {
  // An unset _localizatedText differs from every string, so the first run translates whatever the
  // label holds.
  if (TextLabel() && _label->text != _localizatedText) Localize(_label->text);
}

void LabelLocalizator::Localize(std::string text) {
  _originalText = std::move(text);
  _localizatedText = GetLocalizatedText(*_originalText);
  if (TextLabel()) _label->text = *_localizatedText;
}

void LabelLocalizator::ForceLocalize() {
  if (_originalText)
    Localize(*_originalText);
  else if (TextLabel())
    Localize(_label->text);
}

void LabelLocalizator::SetAsLocalizated() {
  // The stored key is left alone, so a language change still brings back the translation of the
  // older key, unless a listener writes its text afterwards.
  if (TextLabel()) _localizatedText = _label->text;
}

std::string LabelLocalizator::GetLocalizatedText(const std::string& originalText) {
  return LocaleContainer::Process(originalText);
}

void FormatLabel::Describe(FieldTable& table) { table.Field("format", &FormatLabel::format); }

void FormatLabel::OnCreated() {
  LabelLocalizator::OnCreated();
  // Two localisers on one label would each take the other's output for a new key.
  for (Ref<LabelLocalizator> other : Object().GetAll<LabelLocalizator>())
    if (other != Ref<LabelLocalizator>(this)) DestroyNow(Ref<Component>(other));
}

void FormatLabel::SetListText(const std::vector<std::string>& values) {
  _parameters.assign(values.begin(), values.end());
  Localize(format);
}

std::string FormatLabel::GetLocalizatedText(const std::string& originalText) {
  // Without values the placeholders stay visible: "{0} of {1}" is shown as it is translated.
  if (_parameters.empty()) return LabelLocalizator::GetLocalizatedText(originalText);
  std::vector<FormatValue> values;
  for (const Parameter& parameter : _parameters)
    values.push_back(std::visit([](const auto& value) { return FormatValue(value); }, parameter));
  return FormatValues(LocaleContainer::Process(format), values);
}

Ref<LabelLocalizator> GetTextLocalizator(Ref<Label> label) {
  if (!label) return {};
  Ref<LabelLocalizator> localizator = label->Get<LabelLocalizator>();
  if (!localizator) LogError("Can't find LabelLocalizator!");
  return localizator;
}

void SetAsLocalizated(Ref<Label> label) {
  if (!label) return;
  if (Ref<LabelLocalizator> localizator = label->Get<LabelLocalizator>()) localizator->SetAsLocalizated();
}

void DropdownAutoCenterOption::OnPointerClick(PointerEvent& event) {
  Dropdown::OnPointerClick(event);
  if (IsOpen()) CenterOnValueOption();
}

void DropdownAutoCenterOption::CenterOnValueOption() {
  Ref<ScrollView> scroll = list ? list->GetInChildren<ScrollView>() : Ref<ScrollView>();
  Ref<AnchoredRect> itemArea = item ? item->Get<AnchoredRect>() : Ref<AnchoredRect>();
  if (!scroll || !scroll->content || !itemArea) return;
  const float itemHeight = itemArea->Size().y;
  LayoutGroup::Rebuild(*scroll->content);  // or the view would pull the still empty content back
  const float anchorAboveMiddle = (scroll->content->anchorMax.y - 0.5f) * scroll->Viewport().Size().y;
  const auto above = options | std::views::take(Value());
  // Prompts take up no row. With rows of 40, five of them above, a viewport of 300 and anchorMax.y
  // of 1, the content goes to 40 * 5.5 - 150 = 70.
  const auto shownAbove = std::ranges::count(above, false, &Option::isPrompt);
  scroll->content->anchoredPosition.y =
      itemHeight * (0.5f + static_cast<float>(shownAbove)) - anchorAboveMiddle;
}

}  // namespace zr
