#pragma once

/// Whether the item at pool index `source` may be put onto the stack at `target`: they are alike, and the stack has room.
bool ZqCanMergeItemStacks(int target, int source);
