#pragma once

#include <string>
#include <vector>

#include "meta/events/active_game_event.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class AnchoredRect;
class EventsListItem;
class HorizontalLayout;
class ScrollView;

// The cards of the events that run or are coming, behind those of ended championships whose reward waits. It remembers
// on this device in which state the player last saw each event, so that a card announces a change only once.
class EventsScrollList : public Component {
 public:
  void Init(bool rebuild);  // without a rebuild, the cards get the newest state of their events
  void CenterOn(const std::string& eventId);  // also collects its reward for the first view
  int ItemsCount() const { return int(_items.size()); }
  bool LacksEvents() const;  // new ones have begun since the last rebuild
  const std::vector<Ref<EventsListItem>>& Items() const { return _items; }

  void OnDisabled() override { SaveEventStates(); }
  static void Describe(FieldTable& table);

 private:
  void Rebuild();
  void SaveActiveEvents() const;
  void CheckEventsChangeState() const;
  void SaveEventStates() const;

  // --- settings ---
  Ref<ScrollView> _scrollList;
  Ref<AnchoredRect> _contentRect;
  Ref<EventsListItem> _itemPrefab;

  // --- state ---
  std::vector<Ref<EventsListItem>> _items;
  GameEventList _events;
};

// The game events, as one row of cards.
class EventsScreen : public SimpleScreen<EventsScreen> {
 public:
  using SimpleScreen::Open;
  static Ref<EventsScreen> Open(std::string eventId);  // scrolled to that event

  // The campaign event whose goals have just been completed. Its card turns into that of the event it unlocks.
  static GameEventPtr& CompletedCampaignEvent();

  void Repaint(bool rebuild);

  void OnShow() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Center();
  Routine CenterOnOnceLaidOut(std::string eventId);

  // --- settings ---
  float _updateDelay = 30;  // seconds between two requests for the events
  Ref<EventsScrollList> _eventsScrollList;
  Ref<HorizontalLayout> _layoutGroup;
  Ref<AnchoredRect> _rootTransform, _itemTransform;
  int _defaultPadding = 40;  // canvas units
  Ref<SceneObject> _emptyState;

  // --- state ---
  float _timer = 0;  // seconds since the last request
  bool _waiting = false;
};

}  // namespace zr
