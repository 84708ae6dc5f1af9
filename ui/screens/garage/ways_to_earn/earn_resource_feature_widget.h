#pragma once

#include <functional>
#include <string>

#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/widgets/base_widget.h"

// The base of the rows of the ways-to-earn popup. Each stands for one feature and shows only while that can give the
// resource.

namespace zr {

class IEarnResourceFeatureWidget {
 public:
  virtual ~IEarnResourceFeatureWidget() = default;

  virtual void SetAllowed(bool isAllowed) = 0;
  virtual bool TryShow(const std::string& resourceId) = 0;  // whether it shows
};

struct EarnResourceFeatureViewModel : WidgetViewModel {
  bool isAvailable = false, isAllowed = false;

  bool CanShow() const { return isAllowed && isAvailable; }
};

template <class TModel>
struct EarnResourceFeatureViewModelHelper : WidgetViewModelHelper<TModel> {
  bool needShow = true;
  std::string resourceId;

  void UpdateModel(TModel& model) final {
    model = {};
    model.isAllowed = needShow;
    model.isAvailable = needShow && Find(model);
  }

  // Fills the model with the place that gives the resource. False when there is none, or no screen for it.
  virtual bool Find(TModel& model) const = 0;
};

template <class TModel>
class EarnResourceFeatureViewOf : public WidgetViewOf<TModel> {
 public:
  void Init(std::function<void()> onClickGo) { UIHelper::SetAction(_buttonGo, this, std::move(onClickGo)); }

  void Repaint(const TModel&) override {}
  static void Describe(FieldTable& table) { table.Field("buttonGo", &EarnResourceFeatureViewOf::_buttonGo); }

 protected:
  Ref<Button> _buttonGo;
};

// For the rows that show nothing but their button.
class EarnResourceFeatureView : public EarnResourceFeatureViewOf<EarnResourceFeatureViewModel> {};

template <class TView, class TModel, class THelper>
class BaseEarnResourceFeatureWidget : public WidgetOf<TModel, THelper, TView>,
                                      public IEarnResourceFeatureWidget {
 public:
  void SetAllowed(bool isAllowed) override { this->ViewModelHelper().needShow = isAllowed; }

  bool TryShow(const std::string& resourceId) override {
    this->ViewModelHelper().resourceId = resourceId;
    this->ViewModelHelper().UpdateModel(this->ViewModel());
    const bool canShow = this->ViewModel().CanShow();
    this->Object().SetActive(canShow);
    if (canShow) this->View()->Repaint(this->ViewModel());
    return canShow;
  }

  virtual void OnClickGo() {}

  void Setup() override {
    this->View()->Init([this] { OnClickGo(); });
  }
};

}  // namespace zr
