#pragma once

#include <chrono>
#include <string_view>
#include <vector>

// All times here are processor time: what else the machine does hardly changes them.

using Work = std::chrono::duration<double, std::micro>;

Work ThreadWork();   ///< of the calling thread, so far
Work ProcessWork();  ///< of all threads

Work Median(std::vector<Work>);

/// Prints the line that RoadBench.cpp reads.
void Tell(std::string_view name, Work subject, Work against);
