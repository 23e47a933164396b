/*
 * Writes warnings with control characters in them and compares what reaches the error stream: a
 * tab stays, a line break becomes a blank, and the other control characters appear as readable hex
 * codes.
 */
#include "engine/io/Log.h"

#include <gtest/gtest.h>

TEST(Log, TextsDoNotSteerTheTerminal) {
    const struct {
        std::string_view text, shown;
    } rows[] = {
        {"a\tb\nc", "a\tb c"},
        {"\x1b[2Jx\x7f", "\\x1b[2Jx\\x7f"},
        {{"\0", 1}, "\\x00"},
        {"\xC3\x9B \xC2\x9B", "\xC3\x9B \xC2\\x9b"},  // a letter, and a control character of two bytes
    };
    for (const auto& [text, shown] : rows) {
        testing::internal::CaptureStderr();
        engine::log(engine::LogLevel::Warning, "net", text);
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning [net] " + std::string(shown) + "\n");
    }
}
