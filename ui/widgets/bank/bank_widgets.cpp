/*
 * Implements small widgets that pass their data on to labels, images and an animator. The card
 * writes its amount once on creation, the section follows its toggle, and the preview is filled
 * anew by each Setup. The Describe methods enter the fields these methods rely on in a table by
 * name.
 */
#include "ui/widgets/bank/bank_widgets.h"

#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/toggle.h"
#include "platform/core/format.h"
#include "rendering/quality/quality_profile.h"
#include "server/profile/profile.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// Explicit instantiation generates the registration code for these types here, even if nothing
// else refers to it.
template struct Registered<BankPackCard>;
template struct Registered<BankSectionChange>;
template struct Registered<DropItemPreview>;
template struct Registered<DropItemPreviewList>;

void BankPackCard::OnCreated() { amountLabel->text = std::to_string(amount); }

void BankPackCard::OnAdded() const { Profile::ChangeFictiveCash(currency, 1); }

void BankSectionChange::OnCreated() {
  Get<Toggle>()->onValueChanged.Add(this, &BankSectionChange::OnChanged);
}

// The subscription hears only of later changes, so the toggle's present state is passed on
// whenever the widget is enabled.
void BankSectionChange::OnEnabled() { OnChanged(Get<Toggle>()->IsOn()); }

// The parameter's name is a field, so each widget can drive a different one.
void BankSectionChange::OnChanged(bool value) const { animator->SetBool(animName, value); }

void DropItemPreview::Setup(const DropItemPreviewData& data, int) {
  ShowIcon(image, DropItemsInfo::GetHandler(data.dropItemId).GetIconByItemId(data.dropItemId));
  if (receivedImage) receivedImage->SetEnabled(data.isReceived);
  // The text is emptied for the other view types, or a reused preview would still show the count
  // of its previous item.
  if (countText)
    countText->text =
        data.viewType == DropItemPreviewData::ViewType::WithCount ? Format(countTextFormat, data.count) : "";
}

void BankPackCard::Describe(FieldTable& table) {
  table.Field("amount", &BankPackCard::amount);
  table.Field("currency", &BankPackCard::currency);
  table.Field("amountLabel", &BankPackCard::amountLabel);
}

void BankSectionChange::Describe(FieldTable& table) {
  table.Field("animator", &BankSectionChange::animator);
  table.Field("animName", &BankSectionChange::animName);
}

void DropItemPreview::Describe(FieldTable& table) {
  table.Field("image", &DropItemPreview::image);
  table.Field("receivedImage", &DropItemPreview::receivedImage);
  table.Field("countText", &DropItemPreview::countText);
  table.Field("countTextFormat", &DropItemPreview::countTextFormat);
}

}  // namespace zr
