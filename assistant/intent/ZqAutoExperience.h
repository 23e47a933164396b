#pragma once

namespace ZqAutoExperience {

/// Asks for leave to use an experience item. It is given once in five seconds, whoever asks: the server needs a while to tell
/// of the boost.
bool ReserveUse();

}  // namespace ZqAutoExperience
