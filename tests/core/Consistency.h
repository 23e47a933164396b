#pragma once

#include <gtest/gtest.h>

/// What must hold of the model between any two calls, whatever came from outside: each placed character, ground object and
/// missile is in the list of its region and in no other, each cell counts exactly those who hold it, and each pool record
/// is in use or free. The cells' counts are only seen with `_mapRefModel` other than 1.
testing::AssertionResult WorldIsConsistent();
