/*
 * Keeps the menu items for another player and puts them together into one menu for friends and one
 * for strangers; the tapped item's id goes to OnMenu.
 */
#pragma once

#include <string>
#include <vector>

#include "schema/record.h"
#include "ui/framework/popups/context_menu.h"

namespace zr {

// The items that the menu of another player has wherever it opens.
struct PlayerMenuItems {
  // The first string is the id that OnMenu compares with, so a change here needs the same change
  // there.
  UIContextMenu::Item contextMenu_profile{"profile", UIContextMenu::Item::ButtonStyle::Blue, "Profile"};
  UIContextMenu::Item contextMenu_addFriend{"addFriend", UIContextMenu::Item::ButtonStyle::Blue,
                                            "Add friend"};
  UIContextMenu::Item contextMenu_removeFriend{"removeFriend", UIContextMenu::Item::ButtonStyle::Purple,
                                               "Remove friend"};

  std::vector<UIContextMenu::Item> GetFriendContextMenu() const {
    return {contextMenu_profile, contextMenu_removeFriend};
  }
  std::vector<UIContextMenu::Item> GetStrangerContextMenu() const {
    return {contextMenu_profile, contextMenu_addFriend};
  }
  static void OnMenu(const schema::Bytes& profileId, const std::string& itemId);  // ignores other items

  static void Describe(FieldTable& table);
};

}  // namespace zr
