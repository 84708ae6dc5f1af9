/*
 * Feeds touches to an InputWrapper over a 100 by 100 rectangle, one frame for each Gesture, and
 * checks the drags, pinches and flags. Fingers stay down between calls until their end is pushed,
 * so the steps of a test build on each other and can't be reordered.
 */
#include "foundation/objects/input_wrapper.h"

#include "testing/world_test.h"

namespace zr {
namespace {

using enum Touch::Phase;

struct InputWrapperTest : OwnContentTest {
  // The drag to the right and the pinch after a frame with these touches.
  Vec2 Gesture(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) Input::PushTouch(touch.finger, touch.phase, touch.position);
    Frames(1);
    input.Update();
    return {input.Dx(), input.dz};
  }
  InputWrapper input{Rect{0, 0, 100, 100}};
};

TEST_F(InputWrapperTest, ReadsDragsAndPinches) {
  EXPECT_EQ(Gesture({{7, Began, {150, 50}}}), Vec2());
  EXPECT_EQ(Gesture({{7, Moved, {50, 50}}}), Vec2());  // it began outside
  EXPECT_FALSE(input.inputOccured);

  Gesture({{1, Began, {10, 10}}});
  EXPECT_TRUE(input.inputStart1);
  EXPECT_EQ(Gesture({{1, Moved, {20, 10}}}), Vec2(10, 0));
  // Finger 1 is still held, only at rest, so the drag returns to zero and the next finger can join
  // it for a pinch.
  EXPECT_EQ(Gesture({}), Vec2());

  Gesture({{2, Began, {50, 10}}});
  EXPECT_TRUE(input.inputStart2 && input.IsZoomGesture());
  // Finger 3 finds both places taken and changes nothing. Finger 2 widens the distance from 40 to
  // 50.
  Gesture({{2, Moved, {60, 10}}, {3, Began, {90, 90}}});
  EXPECT_EQ(Gesture({}), Vec2(0, 10));  // one frame later
  EXPECT_EQ(Gesture({{1, Ended, {20, 10}}}), Vec2());
  EXPECT_EQ(Gesture({{2, Moved, {65, 10}}}), Vec2(5, 0));  // the second finger drags now
  // The end of a touch still counts its last stretch, from 65 to 68.
  EXPECT_EQ(Gesture({{2, Ended, {68, 10}}}), Vec2(3, 0));
  EXPECT_TRUE(input.inputEnd1);
}

TEST_F(InputWrapperTest, KeepsTheSecondFingerSecondOnRequest) {
  input = InputWrapper({0, 0, 100, 100}, true);
  Gesture({{1, Began, {10, 10}}, {2, Began, {50, 10}}});
  Gesture({{1, Ended, {10, 10}}});
  // The first place stays empty, so the second finger's move is neither a drag nor a pinch.
  EXPECT_EQ(Gesture({{2, Moved, {60, 10}}}), Vec2());
  // A new finger fills the empty first place and pairs with the one still held.
  Gesture({{4, Began, {20, 10}}});
  EXPECT_TRUE(input.inputStart1 && input.IsZoomGesture());
}

}  // namespace
}  // namespace zr
