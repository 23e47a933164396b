#include "startup/login/SecretText.h"

#include "base/common/KStrBase.h"
#include "base/file/KFile.h"
#include "engine/io/Files.h"

#include <array>
#include <cstdint>
#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <optional>
#include <span>
#include <vector>

namespace {

// A sealed text: the mark, then nonce, check value and encrypted bytes as hexadecimal digits.
constexpr std::string_view kMark = "aes-gcm:";
constexpr size_t kNonce = 12, kCheck = 16, kHead = kNonce + kCheck;

constexpr std::string_view kKeyFile = "\\accinfo.key";
using Key = std::array<uint8_t, 32>;
using Bytes = std::vector<uint8_t>;

std::optional<Key> ReadKey() {
    Key key;
    KFile file;
    if (!file.Open(kKeyFile) || file.Read(key.data(), key.size()) != key.size()) return {};
    return key;
}

std::optional<Key> MakeKey() {
    Key key;
    if (RAND_bytes(key.data(), key.size()) != 1) return {};
    if (!KFile::Save(kKeyFile, engine::asText(key), KFile::Readers::Owner)) return {};
    return key;
}

/// Runs the cipher over `in`. `check` is filled when sealing and compared when opening.
bool Crypt(bool seal, const Key& key, std::span<const uint8_t> nonce, std::span<uint8_t> check,
           std::span<const uint8_t> in, uint8_t* out) {
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    auto* const c = context.get();
    const int length = static_cast<int>(in.size());
    const int checkLength = static_cast<int>(check.size());
    int done = 0;
    return c && EVP_CipherInit_ex(c, EVP_aes_256_gcm(), nullptr, key.data(), nonce.data(), seal) == 1 &&
           EVP_CipherUpdate(c, out, &done, in.data(), length) == 1 &&
           (seal || EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_SET_TAG, checkLength, check.data()) == 1) &&
           EVP_CipherFinal_ex(c, out + done, &done) == 1 &&
           (!seal || EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_GET_TAG, checkLength, check.data()) == 1);
}

}  // namespace

std::string SealSecret(std::string_view text) {
    auto key = ReadKey();
    if (!key) key = MakeKey();
    if (!key) return {};
    Bytes sealed(kHead + text.size());
    const std::span nonce(sealed.data(), kNonce), check(sealed.data() + kNonce, kCheck);
    const std::span plain(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    if (RAND_bytes(nonce.data(), kNonce) != 1 || !Crypt(true, *key, nonce, check, plain, sealed.data() + kHead))
        return {};
    return std::string(kMark) + HexDigits(sealed);
}

std::string OpenSecret(std::string_view stored) {
    if (!stored.starts_with(kMark)) return std::string(stored);
    const std::string digits(stored.substr(kMark.size()));
    Bytes sealed(digits.size() / 2 + 1);
    size_t length = 0;
    const auto key = ReadKey();
    if (!key || OPENSSL_hexstr2buf_ex(sealed.data(), sealed.size(), &length, digits.c_str(), '\0') != 1) return {};
    if (length < kHead) return {};

    const std::span nonce(sealed.data(), kNonce), check(sealed.data() + kNonce, kCheck);
    const std::span hidden(sealed.data() + kHead, length - kHead);
    std::string text(hidden.size(), '\0');
    if (!Crypt(false, *key, nonce, check, hidden, reinterpret_cast<uint8_t*>(text.data()))) return {};
    return text;
}
