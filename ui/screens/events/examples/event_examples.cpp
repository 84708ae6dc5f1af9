#include <algorithm>

#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/events/list/small_event_screens.h"
#include "ui/screens/events/result/event_result_screen.h"
#include "ui/screens/results/examples/example_races.h"

namespace zr {

namespace {

using enum ExampleRaces::Outcome;

Routine EventsList(bool areViewed) {
  if (areViewed)
    for (const GameEventPtr& event : GameEventsManager::Instance()->EventsList()) event->SetViewed();
  co_return EventsScreen::Show();
}

Routine ClosedChampionship() {
  co_await ExampleRaces::WinChampionship();
  EventsScreen::Show();
}

// One of the two weekly events runs on every day.
Routine RegularEventDetails() {
  const GameEventList events = GameEventsManager::Instance()->GetEventsHUB();
  co_return EventDetailsScreen::Open(*std::ranges::find_if(events, [](const GameEventPtr& event) {
    return event->IsStarted() && !event->IsEndless() && !event->IsChampionship();
  }));
}

Routine ChampionshipDetails(schema::CarClass carClass) {
  co_await ExampleRaces::DriveCarOfClass(carClass);
  EventDetailsScreen::OpenChampionshipEvent();
}

Routine NoRewardWarning() {
  co_await RegularEventDetails();
  EventNoRewardWarning::Show();
}

Routine EventRewards(ExampleRaces::Outcome outcome) {
  co_await ExampleRaces::RaceChampionship(outcome);
  co_await ExampleRaces::UntilServerAnswered();
  ScreenController::Instance().GetScreen<ResultScreenV6Event>()->OnNextBtn();
  co_await Seconds(3);  // until the buttons have come on
}

Routine PrizeOfThePlace() {
  co_await ExampleRaces::CollectChampionshipGoals();
  co_await EventRewards(Win);
}

const bool eventExamplesAdded = AddScreenExamples({
    {"EventsScreen", "", [] { return EventsList(true); }},
    {"EventsScreen", "fresh", [] { return EventsList(false); }},
    {"EventsScreen", "closed", ClosedChampionship, false, 0},
    {"EventDetailsScreen", "", RegularEventDetails},
    {"EventDetailsScreen", "championship", [] { return ChampionshipDetails(schema::CarClass::Muscle); }},
    {"EventDetailsScreen", "wrong_car", [] { return ChampionshipDetails(schema::CarClass::Sport); }},
    {"EventRaceStart", "", NoRewardWarning},
    {"ResultScreen_V6_event", "", [] { return ExampleRaces::RaceChampionship(Win); }, true},
    {"EventResult", "", [] { return EventRewards(Win); }, true},
    {"EventResult", "lost", [] { return EventRewards(Loss); }, true},
    {"EventResult", "place", PrizeOfThePlace, true},
    {"EventEndingReward", "", []() -> Routine { co_return EventEndingRewardScreen::Show("Gear", 1250); }},
    {"EventPackScreen", "", []() -> Routine { co_return EventPackScreen::Show(); }},
    {"EventDetailsScreenV2", "", []() -> Routine { co_return EventDetailsScreenV2::Show(); }},
});

}  // namespace

}  // namespace zr
