#pragma once

// How often this program has taken memory. Only in builds with the checkers, which count it; 0 otherwise.
int allocationCount();
