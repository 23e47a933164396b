#include "base/common/KCache.h"

#include <gtest/gtest.h>
#include <vector>

struct Loaded {
    explicit Loaded(std::string name) : name(std::move(name)) {}
    std::string name;
};

TEST(KCache, KeepsWhatIsInUse) {
    std::vector<std::string> loads;
    KCache<Loaded> cache([&](const std::string& name) {
        loads.push_back(name);
        return name == "missing" ? nullptr : std::make_unique<Loaded>(name);
    });
    cache.Init(2);
    auto* a = cache.NewNode("a");
    cache.NewNode("b");
    cache.NewNode("c");  // grows: a and b are in use
    EXPECT_EQ(cache.NewNode("a"), a);
    EXPECT_EQ(loads, (std::vector<std::string>{"a", "b", "c"}));

    cache.Prepare();
    cache.Prepare();  // one above the limit: the oldest lets go of its data
    EXPECT_EQ(a->data, nullptr);
    EXPECT_EQ(cache.GetNode("d", a), a);  // and its node is the next to be reused
    EXPECT_EQ(a->data->name, "d");
    EXPECT_EQ(cache.GetNode("d", a), a);
    EXPECT_EQ(cache.NewNode("a")->data->name, "a");

    EXPECT_EQ(cache.NewNode("missing")->data, nullptr);
    cache.NewNode("missing");
    EXPECT_EQ(loads.size(), 6u);  // a failed load is not tried again
    cache.ClearNode("missing");
    cache.NewNode("missing");
    EXPECT_EQ(loads.size(), 7u);
}

TEST(KCache, LoadingMayAskForOthers) {
    KCache<Loaded>* inner = nullptr;
    KCache<Loaded> cache([&](const std::string& name) {
        if (name == "outer") inner->NewNode("part");
        return std::make_unique<Loaded>(name);
    });
    inner = &cache;
    cache.Init(1);
    cache.NewNode("old");
    cache.Prepare();
    for (const char* name : {"outer", "part"}) EXPECT_EQ(cache.NewNode(name)->data->name, name);
}
