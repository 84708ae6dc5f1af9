/*
 * Gates the touches of a tab's view and holds the helpers that the tabs share. In each frame the
 * base view copies its screen's AcceptInput to the canvas group; the other functions keep no state
 * of their own.
 */
#include "ui/screens/collections/common/collections_tab_view.h"

#include <cmath>

#include "foundation/containers/lists.h"
#include "foundation/dev/cheat_menu.h"
#include "foundation/localization/numbers.h"
#include "platform/canvas/canvas.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/ui_shader_state.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

void CollectionsTabView::OnCreated() {
  // Looked up once, as they are needed in each frame. If either is missing, UpdateCanvasRaycaster
  // leaves the canvas group alone.
  _raycaster = Get<CanvasGroup>();
  _parentBaseScreen = Object().GetInParents<BaseScreen>(true);
}

void CollectionsTabView::UpdateCanvasRaycaster() {
  if (_raycaster && _parentBaseScreen) _raycaster->blocksRaycasts = _parentBaseScreen->AcceptInput();
}

// Only switches touches off. The next UpdateCanvasRaycaster may switch them on again, so this has
// to run after it, in each frame while the menu is visible.
void CollectionsTabView::DisableInputWhenCheatMenu() {
  if (_raycaster && CheatMenu::IsVisible()) _raycaster->blocksRaycasts = false;
}

Vec2 GetScrollShift(const Component& item) { return {0, -0.5f * item.Get<AnchoredRect>()->Size().y}; }

void GlideToItem(Ref<ScrollView> scroll, const Component& item) {
  // Stops what is left of the player's swipe, which would otherwise pull against the glide.
  scroll->velocity = {};
  CenterOnOptions options;
  options.shift = GetScrollShift(item);
  options.anchor = options.delay = 0;
  CoroutineStarter::StartCoroutine(UIHelper::CenterOn(scroll, item.Get<AnchoredRect>(), std::move(options)));
}

void LaunchFrom(SceneObject& start, const std::string& type, int count, std::function<void()> onEnd) {
  if (count > 0)
    ItemMovementLauncher::Launch(start.GetInParents<BaseScreen>(true), Ref<SceneObject>(start), type, count,
                                 {.onEnd = std::move(onEnd)});
  else if (onEnd)
    onEnd();
}

void ShowInColor(UIShaderStateController& tile, bool inColor) { tile.ApplyState(0, inColor ? 0 : 1); }

std::shared_ptr<OwnedCar> FindOwnedCar(schema::CarModel model) {
  const std::vector<Profile::CarPtr>& cars = Profile::Instance()->CarList();
  // Without a match the index is -1, for which At gives null.
  return At(cars, IndexOf(cars, &OwnedCar::ModelId, model));
}

// The casts avoid integer division: 3 of 4 gives 0.75, not 0.
float ShareOf(int value, int total) { return total == 0 ? 0 : float(value) / float(total); }

// In single precision: in double, 29 of 100 would come out as 28.
std::string PercentText(float progress) {
  // The cap comes before the rounding: 1.2 gives 100%, and 0.999 gives 99%, so 100% appears only
  // when all is done.
  return LocalizeNumber(Format("{0}%", ToInt(std::floor(std::min(progress, 1.0f) * 100.0f))));
}

std::string CollectorPointsText(const std::string& format, int points, int needed) {
  return needed > 0 ? Format(format, points, needed) : std::to_string(points);
}

}  // namespace zr
