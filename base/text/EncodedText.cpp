#include "base/text/EncodedText.h"

#include <algorithm>

#include "base/text/..."
