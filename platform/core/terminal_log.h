#pragma once

namespace zr {

// Keeps information and warnings off the terminal, whatever SetInfoLog says: they speak to developers and would only
// worry a player. Errors are still printed, and listeners still get every line.
void PrintOnlyErrors();

// Off, not even errors are printed. Listeners still get every line.
void SetLogPrinting(bool on);

}  // namespace zr
