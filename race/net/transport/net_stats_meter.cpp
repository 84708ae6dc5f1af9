/*
 * Draws the traffic overlay from the counters that NetworkStatistic keeps. The static row builders
 * turn those counters into text, and OnFrame lays the rows out from top to bottom, with _top as
 * the cursor that DrawRow and DrawTable share and move down. The totals are cached and renewed by
 * a timer, while the detail rows are built anew in each frame in which they show. Column order is
 * a contract between a row builder and the header that OnFrame passes.
 */
#include "race/net/transport/net_stats_meter.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "platform/core/format.h"
#include "platform/core/time.h"
#include "server/rpc/network_statistic.h"

namespace zr {

namespace {

constexpr float meterCellWidth = 100, meterNameWidth = 200, meterRowHeight = 26;  // pixels
constexpr size_t meterRowsShown = 10;

std::string Kilobytes(double bytes) { return Format("{0:F2} Kb", bytes / 1024); }

}  // namespace

template struct Registered<NetStatsMeter>;

// Rates are the totals divided by the elapsed time, which is held at 0.001 s or more so that a
// fresh counter can't divide by zero. For example, 2048 bytes in 4 s give "2.00 Kb" and a rate of
// "0.50 Kb".
NetStatsMeter::Row NetStatsMeter::TotalsRow() {
  const NetworkTraffic &in = NetworkStatistic::Current().totalIncoming,
                       &out = NetworkStatistic::Current().totalOutgoing;
  const double seconds = std::max(NetworkStatistic::DeltaTime(), 1e-3);
  const auto inSize = static_cast<double>(in.size), outSize = static_cast<double>(out.size);
  return {"Total",
          Kilobytes(inSize),
          Kilobytes(outSize),
          Kilobytes(inSize / seconds),
          Kilobytes(outSize / seconds),
          Kilobytes(static_cast<double>(in.sizeMax)),
          Kilobytes(static_cast<double>(out.sizeMax)),
          Format("{0:F2} m", seconds / 60)};
}

std::vector<NetStatsMeter::Row> NetStatsMeter::MethodRows() {
  const NetworkStatistic::Counts& counts = NetworkStatistic::Current();
  std::vector<Row> rows;
  for (const auto& [method, out] : counts.outRpcMethods) {
    // The outgoing calls lead, and the matching incoming counter is looked up by method. A call
    // without one gets a default NetworkTraffic, and a method found only among the incoming ones
    // gets no row.
    const auto replies = counts.inRpcMethods.find(method);
    const NetworkTraffic in = replies == counts.inRpcMethods.end() ? NetworkTraffic() : replies->second;
    Row& row = rows.emplace_back(Row{ToText(method)});
    for (const int64_t value : {in.count, out.count, in.size, out.size, in.sizeMax, out.sizeMax})
      row.push_back(std::to_string(value));
  }
  return rows;
}

std::vector<NetStatsMeter::Row> NetStatsMeter::EventRows() {
  std::vector<Row> rows;
  for (const auto& [type, in] : NetworkStatistic::Current().serverEvents)
    rows.push_back(
        {ToText(type), std::to_string(in.count), std::to_string(in.size), std::to_string(in.sizeMax)});
  return rows;
}

void NetStatsMeter::OnCreated() {
  Object().SurviveSceneLoads();
  _panel.fontSize = 18;
}

void NetStatsMeter::OnFrame() {
  if (Time::RealNow() > _timeNextUpdate) {
    _totals = TotalsRow();
    _timeNextUpdate = Time::RealNow() + updateTime;
  }
  const Row header{"Name", "In", "Out", "In bps", "Out bps", "Max in", "Max out", "Time"};
  const float width = meterCellWidth * static_cast<float>(header.size());
  _panel.Begin();
  // The box must be drawn before the text that lies on it, so it takes the height the previous
  // frame reached. The same expression sets _top back to 0 for this frame; the box therefore
  // follows a change in height one frame late.
  _panel.Box({0, 0, width + meterCellWidth, std::exchange(_top, 0)}, {0, 0, 0, 0.85f});
  if (_panel.Button({width, 0, meterCellWidth, meterRowHeight}, "Details")) _showDetails = !_showDetails;
  DrawRow(header, meterCellWidth, {});
  DrawRow(_totals, meterCellWidth, {});
  if (_showDetails) {
    DrawTable({"Method", "Count In", "Count Out", "In size", "Out size", "In max size", "Out max size"},
              MethodRows(), _scrollMethods);
    DrawTable({"Event", "Count In", "In size", "In max size"}, EventRows(), _scrollEvents);
  }
  _panel.End();
}

void NetStatsMeter::DrawRow(const Row& row, float firstWidth, const Color& color) {
  float left = 0;
  for (const std::string& cell : row) {
    // Only the first cell starts at 0, so it alone gets the special width.
    const float width = left == 0 ? firstWidth : meterCellWidth;
    _panel.Text({left, _top, width, meterRowHeight}, cell, color, Anchor::MiddleCenter);
    left += width;
  }
  _top += meterRowHeight;
}

void NetStatsMeter::DrawTable(const Row& header, const std::vector<Row>& rows, size_t& scroll) {
  const float right = meterNameWidth + meterCellWidth * static_cast<float>(header.size() - 1);
  // The button exists only when the rows don't fit. With 25 rows, presses move the start from 0 to
  // 10 and 20, and then 30 is past the end and wraps to 0.
  if (rows.size() > meterRowsShown && _panel.Button({right, _top, meterCellWidth, meterRowHeight}, "More"))
    scroll += meterRowsShown;
  // Also catches a list that has become shorter since the last frame, and an empty one, for which
  // only the header is drawn.
  if (scroll >= rows.size()) scroll = 0;
  DrawRow(header, meterNameWidth, {});
  for (size_t i = scroll; i < std::min(rows.size(), scroll + meterRowsShown); ++i)
    DrawRow(rows[i], meterNameWidth, i % 2 == 0 ? Color{0, 1, 0, 1} : Color{});
}

void NetStatsMeter::Describe(FieldTable& table) { table.Field("updateTime", &NetStatsMeter::updateTime); }

}  // namespace zr
