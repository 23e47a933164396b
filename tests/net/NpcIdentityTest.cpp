#include "net/bridge/NpcIdentity.h"

#include <gtest/gtest.h>

using ZqLinuxNpcIdentity::Cache;

TEST(NpcIdentity, EntriesLastWhileSomethingIsKnown) {
    Cache cache;
    cache.setOwner(0, 7);
    EXPECT_FALSE(cache.find(0));
    cache.setOwner(5, 0);
    EXPECT_FALSE(cache.find(5));

    cache.setOwner(5, 7);
    cache.setOwner(5, 0);
    EXPECT_FALSE(cache.find(5));

    cache.setCamp(5, 2);
    cache.setOwner(5, 7);
    cache.setOwner(5, 0);
    ASSERT_TRUE(cache.find(5));
    EXPECT_EQ(cache.find(5)->camp, 2u);
    EXPECT_EQ(cache.find(5)->owner, 0u);

    cache.setTitle(5, 0);
    cache.setCamp(5, 0);
    EXPECT_TRUE(cache.find(5)) << "title 0 is a title";

    cache.clear();
    EXPECT_FALSE(cache.find(5));
    EXPECT_EQ(cache.generation(), 1u);
}
