#include "Utility/Md5.h"

#include <fmt/ranges.h>
#include <openssl/evp.h>

#include <array>
#include <stdexcept>

std::string md5Hex(std::string_view bytes) {
    std::array<unsigned char, 16> digest{};
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr)) {
        throw std::runtime_error("MD5 is not available");
    }
    return fmt::format("{:02x}", fmt::join(digest, ""));
}
