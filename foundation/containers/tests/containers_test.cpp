/*
 * Exercises the fixed-size containers and the list helpers at their limits: full, empty, out of
 * range, freed twice. Each test builds its own data, but within a test the expectations depend on
 * the state that the lines before them left.
 */
#include "foundation/containers/containers.h"

#include <gtest/gtest.h>

#include "foundation/containers/lists.h"

namespace zr {
namespace {

TEST(FastList, RefusesWhatDoesNotFit) {
  FastList<char> list(2);
  EXPECT_EQ(list.Add('a'), 0);
  EXPECT_EQ(list.Add('b'), 1);
  EXPECT_EQ(list.Add('c'), -1);
  // The last element, 'b', moves into the gap. Index 1 is then beyond the count, although its slot
  // still exists.
  EXPECT_TRUE(list.Remove(0));
  EXPECT_EQ(list[0], 'b');
  EXPECT_FALSE(list.Remove(1));
  EXPECT_FALSE(list.Remove(-1));
  list.SetCount(9);
  EXPECT_EQ(list.Count(), 2);
}

TEST(FastListNonAlloc, HandsOutWhatWasMadeInAdvance) {
  int made = 0;
  FastListNonAlloc<int> list(3, [&] { return std::make_unique<int>(++made); });
  // The two calls may run in either order, so only the sum 1 + 2 is certain.
  EXPECT_EQ(*list.Get() + *list.Get(), 3);
  // Swaps objects 1 and 2 and lowers the count to 1, so the next `Get` hands out object 1 again.
  list.Remove(0);
  EXPECT_EQ(list[0], 2);
  EXPECT_EQ(*list.Get(), 1);
  EXPECT_FALSE(list.TryGrowNoCopy(2));
  // The length doubles from 1 to 8, the first power of two that holds 5. All 8 objects are made
  // anew: 3 + 8 = 11.
  EXPECT_TRUE(list.TryGrowNoCopy(5));
  EXPECT_EQ(list.Length(), 8);
  EXPECT_EQ(made, 11);
}

TEST(RingBuffer, KeepsTheNewest) {
  RingBuffer<int> buffer(3);
  for (int value : {1, 2, 3}) buffer.Add(value);
  // 4 overwrites 1 in slot 0, and slot 1, now the oldest, is next. Index -1 maps to (-1 + 1 + 3) %
  // 3 = 0, the slot of the 4.
  EXPECT_EQ(buffer.Add(4), 1);
  EXPECT_EQ(buffer[0], 2);
  EXPECT_EQ(buffer[2], 4);
  EXPECT_EQ(buffer[-1], 4);
  EXPECT_THROW(buffer[3], std::out_of_range);
}

TEST(GenericPool, TakesBackOnlyWhatItHandedOut) {
  GenericPool<int> pool(2);
  int *x = pool.Alloc(), *y = pool.Alloc(), foreign = 0;
  EXPECT_EQ(pool.Alloc(), nullptr);
  pool.Free(x);
  // Must change nothing: were `x` listed as free twice, the second `Alloc` below would succeed.
  pool.Free(x);
  pool.Free(&foreign);
  EXPECT_EQ(pool.Alloc(), x);
  EXPECT_EQ(pool.Alloc(), nullptr);
  pool.Free(y);
  EXPECT_EQ(pool.Alloc(), y);
}

// The gap before `Jump` shows that the container is sized by the largest value, 5 + 1 = 6, not by
// the number of members.
enum class Statistic { Speed, Drift, Jump = 5 };

TEST(ValuablesContainer, HoldsAValueForEachMember) {
  ValuablesContainer<Statistic> container;
  EXPECT_EQ(container.Count(), 6);
  container.SetValue(Statistic::Jump, 7);
  // `SetValue` has set both value and count to 7; this adds 3 to the one and 1 to the other.
  container.AddValueWithCost(Statistic::Jump, 3, 1);
  EXPECT_EQ(container.GetValueByType(Statistic::Jump), 10);
  EXPECT_EQ(container.GetCountByType(Statistic::Jump), 8);
  EXPECT_EQ(container.GetSum(), 10);
}

TEST(Lists, SortsStablyAndTellsWhetherAnythingMoved) {
  // The letters record the original order among equal scores.
  std::vector<std::pair<int, char>> list = {{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}};
  auto byScore = [](auto& a, auto& b) { return a.first > b.first; };
  EXPECT_TRUE(InsertionStableSort(list, byScore));
  std::string order;
  for (auto& [score, name] : list) order += name;
  EXPECT_EQ(order, "acbd");
  EXPECT_FALSE(InsertionStableSort(list, byScore));
}

TEST(Lists, AnswerOutsideTheirRange) {
  std::vector<int> list = {4, 5};
  EXPECT_EQ(At(list, 2), 0);
  EXPECT_EQ(At(list, -1, 9), 9);
  EXPECT_EQ(AtRandom(std::vector<int>()), 0);
  EXPECT_FALSE(AddOnce(list, 5));
  EXPECT_TRUE(AddOnce(list, 6));
  EXPECT_EQ(Join(list, ", "), "4, 5, 6");
}

}  // namespace
}  // namespace zr
