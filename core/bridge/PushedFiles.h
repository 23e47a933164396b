#pragma once

/// The server has pushed its settings files, and the shop tables were read from them.
bool ZqZarvHasItemMallSync();
