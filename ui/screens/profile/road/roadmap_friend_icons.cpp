/*
 * Draws friends on the road as single helmets, as labels with name and trophies, and as groups
 * that open a list. A group collects friends from helmets or other groups through Take, which
 * deactivates the source instead of destroying it. Its list rows exist only between OpenFriendList
 * and the next ClearList. Helmets and labels need a friend set before they are repainted, because
 * Repaint dereferences it.
 */
#include "ui/screens/profile/road/roadmap_friend_icons.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/input/input.h"
#include "server/rules/currencies.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/profile/road/roadmap.h"
#include "ui/screens/social/community/friend_profile_popup.h"
#include "ui/screens/social/community/friend_rows.h"
#include "ui/widgets/controls/touch_controls.h"
#include "ui/widgets/kit/placed_tooltips.h"

namespace zr {

// The 64-bit sum keeps a long list from overflowing. Trophies of 100 and 101 give 201 / 2 = 100.
// An empty list would divide by zero. For a single friend the result is simply that friend's
// capped trophies, which is how the road's placing code uses it.
int AverageTrophies(const FriendList::Items& friends) {
  int64_t sum = 0;
  for (const FriendList::ItemPtr& item : friends) sum += CapAmount(item->friendship.trophies);
  return int(sum / std::ssize(friends));
}

void RoadmapFriendIcon::Describe(FieldTable& table) { table.Field("icon", &RoadmapFriendIcon::icon); }
template struct Registered<RoadmapFriendIcon>;

void RoadmapFriendIcon::Set(FriendList::ItemPtr item) {
  _friend = std::move(item);
  Repaint();
}

void RoadmapFriendIcon::Repaint() { IconManager::GetHelmetIconAsync(_friend->friendship.iconId, icon); }

// --- label ---

void RoadmapFriendLabel::Describe(FieldTable& table) {
  table.Field("icon", &RoadmapFriendLabel::icon);
  table.Field("nameLabel", &RoadmapFriendLabel::nameLabel);
  table.Field("trophiesLabel", &RoadmapFriendLabel::trophiesLabel);
  table.Field("bkg", &RoadmapFriendLabel::bkg);
  table.Field("normalBkgColor", &RoadmapFriendLabel::normalBkgColor);
  table.Field("selectedBkgColor", &RoadmapFriendLabel::selectedBkgColor);
  table.Field("contextMenuSpawner", &RoadmapFriendLabel::contextMenuSpawner);
}
template struct Registered<RoadmapFriendLabel>;

void RoadmapFriendLabel::OnCreated() { contextMenuSpawner->onMenu.Add(this, &RoadmapFriendLabel::OnMenu); }

void RoadmapFriendLabel::SetContextMenu(Ref<UIContextMenu> menu) { contextMenuSpawner->SetContextMenu(menu); }

void RoadmapFriendLabel::Repaint(bool selected) {
  const char* color = selected ? UIColor::Black : UIColor::White;
  IconManager::GetHelmetIconAsync(_friend->friendship.iconId, icon);
  // The name is escaped before the colour is put around it, so that markup typed into a name can't
  // mix with the label's own.
  nameLabel->text = UIColor::GetColoredString(EscapeRichText(FriendList::GetFriendName(*_friend)), color);
  trophiesLabel->text = TrophiesText(_friend->friendship.trophies, color);
  for (const Ref<Image>& image : bkg) image->color = selected ? selectedBkgColor : normalBkgColor;
}

// A free slot has no friend, so a choice made there does nothing.
void RoadmapFriendLabel::OnMenu(const std::string& choice) {
  if (choice == "profile" && _friend) FriendProfilePopup::Open(_friend->profileId);
}

// --- group ---

void RoadmapFriendGroupIcon::Describe(FieldTable& table) {
  table.Field("countLabel", &RoadmapFriendGroupIcon::countLabel);
  table.Field("friendListPanelRoot", &RoadmapFriendGroupIcon::friendListPanelRoot);
  table.Field("friendListPanel", &RoadmapFriendGroupIcon::friendListPanel);
  table.Field("listContent", &RoadmapFriendGroupIcon::listContent);
  table.Field("listItemProto", &RoadmapFriendGroupIcon::listItemProto);
  table.Field("hideFriendListBtn", &RoadmapFriendGroupIcon::hideFriendListBtn);
  table.Field("tooltip", &RoadmapFriendGroupIcon::tooltip);
}
template struct Registered<RoadmapFriendGroupIcon>;

void RoadmapFriendGroupIcon::OnCreated() {
  UIHelper::SetAction(hideFriendListBtn, this, [this] { CloseFriendList(); });
}

// Deactivating the source is what takes it out of play: the overlap search and the handing out of
// labels both skip inactive icons. The group itself stays where it is, even though its average may
// have changed.
void RoadmapFriendGroupIcon::Take(const FriendList::Items& more, SceneObject& from) {
  for (const FriendList::ItemPtr& item : more) AddOnce(friends, item);
  countLabel->text = std::to_string(friends.size());
  from.SetActive(false);
}

void RoadmapFriendGroupIcon::Add(const std::vector<Ref<RoadmapFriendIcon>>& icons) {
  for (const Ref<RoadmapFriendIcon>& icon : icons) Add(*icon);
}

void RoadmapFriendGroupIcon::Add(RoadmapFriendIcon& icon) { Take({icon.Friend()}, icon.Object()); }

// A group given to itself is ignored. Otherwise Take would loop over the same list that it adds
// to, and then hide the group.
void RoadmapFriendGroupIcon::Add(RoadmapFriendGroupIcon& other) {
  if (&other != this) Take(other.friends, other.Object());
}

// Clears the old rows first, so opening an open list again doesn't double them. The group has to
// sit below a Roadmap in the scene, as the rows borrow its context menu.
void RoadmapFriendGroupIcon::OpenFriendList() {
  Object().SetSiblingIndex(Object().Parent()->ChildCount());  // above the other icons
  SetOffset();
  friendListPanelRoot->SetActive(true);
  ClearList();
  for (const FriendList::ItemPtr& item : friends) {
    const Ref<RoadmapFriendLabel> label = Copy(listItemProto, listContent);
    label->Set(item);
    label->Repaint(false);
    label->SetContextMenu(Object().GetInParents<Roadmap>()->ContextMenu());
    label->Object().SetActive(true);
    friendLabels.push_back(label);
  }
}

void RoadmapFriendGroupIcon::CloseFriendList() {
  friendListPanelRoot->SetActive(false);
  ClearList();
}

void RoadmapFriendGroupIcon::ClearList() { DestroyAndClear(friendLabels); }

// Height is checked first, and the horizontal half matters only in the middle band. On a display
// 1000 high, a centre at 700 gives 0.7, above 0.66, so the list attaches one radius below the
// centre. At 500 it attaches to the icon's right edge in the left half of the display, and to its
// left edge in the right half.
void RoadmapFriendGroupIcon::SetOffset() {
  using Side = TooltipWithArrows::Side;
  constexpr float lowest = 0.25f,
                  highest = 0.66f;  // shares of the display's height with room beside the icon
  const Rect area = Get<AnchoredRect>()->ScreenRect();
  const float radius = area.width / 2, height = area.Center().y / float(Screen::Height());
  const Vec3 center = Object().Position();
  if (height > highest)
    tooltip->AttachTo(center - Vec3{0, radius, 0}, Side::Top);
  else if (height < lowest)
    tooltip->AttachTo(center + Vec3{0, radius, 0}, Side::Bottom);
  else if (area.Center().x < float(Screen::Width()) / 2)
    tooltip->AttachTo(center + Vec3{radius, 0, 0}, Side::Left);
  else
    tooltip->AttachTo(center - Vec3{radius, 0, 0}, Side::Right);
}

}  // namespace zr
