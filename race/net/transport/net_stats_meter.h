#pragma once

#include <string>
#include <vector>

#include "foundation/dev/dev_panel.h"

namespace zr {

// A developers' overlay with the traffic of the connection to the game server: totals, and on request a row for each
// call and each push. It exists where a scene holds it, and then survives scene loads.
class NetStatsMeter : public Component {
 public:
  using Row = std::vector<std::string>;

  float updateTime = 1;  // seconds between two updates of the totals

  static Row TotalsRow();
  static std::vector<Row> MethodRows();  // of the calls that were sent
  static std::vector<Row> EventRows();

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void DrawRow(const Row& row, float firstWidth, const Color& color);
  void DrawTable(const Row& header, const std::vector<Row>& rows, size_t& scroll);

  DevPanel _panel;
  float _top = 0;  // of the next row, pixels
  bool _showDetails = false;
  size_t _scrollMethods = 0, _scrollEvents = 0;  // the first row that shows
  Row _totals;
  double _timeNextUpdate = 0;  // real seconds
};

}  // namespace zr
