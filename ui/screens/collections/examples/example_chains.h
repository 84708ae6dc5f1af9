#pragma once

namespace zr {

// Counts so much for every chain of achievements, such as wins.
void StartExampleChains(int wins);

}  // namespace zr
