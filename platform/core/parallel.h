#pragma once

#include <algorithm>
#include <future>
#include <thread>
#include <vector>

namespace zr {

// Shares the rows of a picture out among the processor's cores: calls paint(first, end) for each share, one of them on
// this thread, and waits for all. A call may write only to its own rows. Small pictures stay on this thread.
template <class Paint>
void ForRows(int width, int height, const Paint& paint) {
  constexpr int pixelsWorthAThread = 16384;
  const int cores = static_cast<int>(std::thread::hardware_concurrency());
  const int shares = std::clamp(width * height / pixelsWorthAThread, 1, std::max(std::min(cores, height), 1));
  std::vector<std::future<void>> others;
  for (int i = 1; i < shares; ++i)
    others.push_back(std::async(
        std::launch::async,
        [&paint, first = height * i / shares, end = height * (i + 1) / shares] { paint(first, end); }));
  paint(0, height / shares);
  for (std::future<void>& other : others) other.get();
}

}  // namespace zr
