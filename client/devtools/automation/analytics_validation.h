#pragma once

// Checks of the files into which analytics echoes its events. Each logs the first fault; a file that cannot be read
// passes.
namespace Dunmere {

bool ValidateLevelSummaries(); // starts and ends take turns, and each end is that of its start
bool ValidateFunnelSteps();    // they are numbered from 1, without a gap

} // namespace Dunmere
