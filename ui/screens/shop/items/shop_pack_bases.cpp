/*
 * Lets a widget that repaints itself asynchronously stand among the shop's sections; Repaint
 * starts that work without waiting for it.
 */
#include "ui/screens/shop/items/shop_pack_bases.h"

#include "ui/framework/widgets/base_widget.h"

namespace zr {

template struct Registered<ShopWidgetPack>;

void ShopWidgetPack::Repaint() { _widget->StartRepaintAsync(); }

void ShopWidgetPack::Describe(FieldTable& table) { table.Field("widget", &ShopWidgetPack::_widget); }

}  // namespace zr
