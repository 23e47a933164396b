#include "base/file/KPakFile.h"
#include "tests/base/GameFolder.h"
#include "tests/bench/Bench.h"

#include <array>
#include <memory>
#include <ucl/ucl.h>

namespace {

/// Tables of 100 KB in a pack, and the same streams in memory. There are more of them than the packs keep unpacked, so each
/// is unpacked anew.
class Tables {
public:
    Tables() {
        PackWriter pack;
        unsigned random = 1;
        for (size_t i = 0; i < kCount; i++) {
            std::string text;
            while (text.size() < kSize) {
                random = random * 1664525 + 1013904223;
                text += "sword\t" + std::to_string(random >> 20) + "\t" + std::to_string(random >> 28) + "\r\n";
            }
            text.resize(kSize);
            pack.Add(Name(i), text);
            m_packed[i].resize(kSize * 2);
            auto length = static_cast<ucl_uint>(m_packed[i].size());
            ucl_nrv2b_99_compress(reinterpret_cast<const ucl_byte*>(text.data()), kSize, m_packed[i].data(), &length,
                                  nullptr, 7, nullptr, nullptr);
            m_packed[i].resize(length);
        }
        m_folder.OpenPacks({pack.Finish()});
    }

    void Read() { KPakFile::ReadBytes(Name(m_nextRead++ % kCount)); }

    void Unpack() {
        const auto& packed = m_packed[m_nextUnpack++ % kCount];
        ucl_uint length = kSize;
        ucl_nrv2b_decompress_safe_8(packed.data(), static_cast<ucl_uint>(packed.size()), m_out.data(), &length,
                                    nullptr);
    }

private:
    static constexpr size_t kCount = 20, kSize = 100'000;
    static std::string Name(size_t i) { return "\\settings\\item\\" + std::to_string(i) + ".txt"; }

    GameFolder m_folder;
    std::array<engine::Bytes, kCount> m_packed;
    engine::Bytes m_out = engine::Bytes(kSize);
    size_t m_nextRead = 0, m_nextUnpack = 0;  // apart, or a turn could begin with what the last one left unpacked
};

const Bench s_pack("packs: find and read 100 KB / unpack only", 1.11, [] {
    const auto tables = std::make_shared<Tables>();
    return BenchPair{[=] { tables->Read(); }, [=] { tables->Unpack(); }};
});

}  // namespace
