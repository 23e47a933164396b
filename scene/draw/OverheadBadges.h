#pragma once

class KuiShowSprite;
class OverheadNode;

// The two badges whose sprites a table names. Each answers the node's badge, which is made, and its table read, when the node
// has none. A badge without a sprite is an empty node.

KuiShowSprite* PaintHonor(int honour, OverheadNode& node);
KuiShowSprite* PaintPifeng(int fortune, OverheadNode& node);
