#pragma once

#include <cstdint>

// The server computes figures in 32 bits that wrap round, and ours must equal its own whatever a table or a message holds.
// Compute in 64 bits and narrow once, `Wrap(int64_t{life} * percent)`, or use these.

constexpr int32_t Wrap(int64_t value) { return static_cast<int32_t>(value); }
constexpr int32_t WrapAdd(int32_t a, int32_t b) { return Wrap(int64_t{a} + b); }
constexpr int32_t WrapSub(int32_t a, int32_t b) { return Wrap(int64_t{a} - b); }
constexpr int32_t WrapMul(int32_t a, int32_t b) { return Wrap(int64_t{a} * b); }
constexpr int32_t WrapNeg(int32_t a) { return Wrap(-int64_t{a}); }
