/*
 * Times a piece of work by the steady clock, in milliseconds, and reads the resident memory of the
 * process from Linux's proc files.
 */
#pragma once

#include <chrono>
#include <fstream>
#include <functional>
#include <string>

inline double milliseconds(const std::function<void()>& work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

inline long memoryInMegabytes() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        /* The line is in kilobytes, and the division rounds down: 2047 becomes 1. */
        if (line.starts_with("VmRSS:")) return std::stol(line.substr(6)) / 1024;
    }
    /* Reached where there is no such file or line. */
    return 0;
}
