#pragma once

#include "core/ports/NpcPicturePort.h"

/// Hands what the core says of a character to its picture, or to the nodes over its head.
NpcPicturePort& NpcPictures();
