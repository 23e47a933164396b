/*
 * Checks the memory helpers through their results: blocks given back more than once, a buffer that
 * keeps one block, bytes changed and restored, and a stack that cuts aligned pieces from chunks.
 * The last test allocates and frees in two threads at once.
 */
#include "base/common/KMem.h"

#include <cstring>
#include <gtest/gtest.h>
#include <thread>

TEST(KMem, ReleasingTwiceDoesNothing) {
    int outside = 5;
    void* block = g_MemAlloc(100);
    g_MemFree(block);
    g_MemFree(block);
    // The address of a local never came from g_MemAlloc, so it must be passed over with its value
    // untouched.
    g_MemFree(&outside);
    g_MemFree(nullptr);
    EXPECT_EQ(outside, 5);
}

TEST(KMem, BlockOfTheSameSizeIsKept) {
    KMemClass block;
    void* first = block.Alloc(64);
    std::memset(first, 7, 64);
    EXPECT_EQ(block.Alloc(64), first);
    EXPECT_EQ(static_cast<char*>(first)[63], 7);
    block.Alloc(65);
    EXPECT_EQ(block.GetMemLen(), 65u);
    block.Free();
    EXPECT_EQ(block.GetMemPtr(), nullptr);
}

TEST(KMem, XorTwiceGivesTheOldBytes) {
    char text[17] = "sixteen letters.";
    g_MemXore(text, 16, 0x1234567890ABCDEF);
    EXPECT_NE(std::string(text, 16), "sixteen letters.");
    g_MemXore(text, 16, 0x1234567890ABCDEF);
    EXPECT_STREQ(text, "sixteen letters.");
}

TEST(KMemStack, AlignedBlocksInChunks) {
    KMemStack stack;
    EXPECT_EQ(stack.Push(0), nullptr);
    auto* first = static_cast<std::byte*>(stack.Push(3));
    // Three bytes take up eight, so the next block begins at offset 8.
    EXPECT_EQ(stack.Push(5), first + 8);
    EXPECT_NE(stack.Push(100'000), nullptr);
    EXPECT_EQ(stack.GetChunkSize(), 100'000u);

    stack.Init(16);
    // Each push fills a chunk of 16 bytes; after 250 of them, 4000 bytes, even one byte is refused
    // until the chunks are freed.
    for (int i = 0; i < 250; i++) EXPECT_NE(stack.Push(16), nullptr);
    EXPECT_EQ(stack.Push(1), nullptr);
    EXPECT_EQ(stack.GetStackSize(), 250 * 16u);
    stack.FreeAllChunks();
    EXPECT_NE(stack.Push(1), nullptr);
}

TEST(KMemThreads, BlocksFromSeveralThreads) {
    const auto work = [] {
        for (int i = 0; i < 2000; i++) g_MemFree(g_MemAlloc(i));
    };
    std::thread other(work);
    work();
    other.join();
}
