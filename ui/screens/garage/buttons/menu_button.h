#pragma once

#include <functional>

#include "platform/controls/button.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/widgets/base_widget.h"

namespace zr {

// What the views of the main menu's buttons share: the button and its badge.
template <class TModel>
class MenuButtonView : public WidgetViewOf<TModel> {
 public:
  void Init(std::function<void()> onClick) { UIHelper::SetAction(_button, this, std::move(onClick)); }

  static void Describe(FieldTable& table) {
    table.Field("button", &MenuButtonView::_button)
        .Field("notifications", &MenuButtonView::_notifications, "none");
  }

 protected:
  Ref<Button> _button;
  Ref<NotificationLayerView> _notifications;
};

}  // namespace zr
