/*
 * Runs whole blocks through OpenSSL in ECB mode; the subclasses choose only the cipher's name and
 * the key, while run() serves both directions and throws when something does not fit.
 */
#include "Utility/BlockCiphers.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

AES::AES(const std::string& key) : BlockCipher("AES-128-ECB", key) {}

// The library offers only triple DES by default, which with three equal keys is the single one.
DES::DES(const std::string& key) : BlockCipher("DES-EDE3-ECB", key + key + key) {}

std::string BlockCipher::run(std::string_view blocks, bool forwards) const {
    const EVP_CIPHER* cipher = EVP_get_cipherbyname(algorithm);
    if (!cipher || std::ssize(key) != EVP_CIPHER_get_key_length(cipher) ||
        blocks.size() % EVP_CIPHER_get_block_size(cipher) != 0) {
        throw std::invalid_argument("the key or the blocks do not fit the cipher");
    }

    // The copy is worked on in place, as input and output at once, so the caller's bytes stay
    // unchanged.
    std::string result(blocks);
    auto* const bytes = reinterpret_cast<unsigned char*>(result.data());
    const auto* const keyBytes = reinterpret_cast<const unsigned char*>(key.data());
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    int written = 0;
    // Padding is switched off after the key is set and before any data: with it on, decryption
    // would hold back the last block, and no final call follows to fetch it.
    if (!context || !EVP_CipherInit_ex(context.get(), cipher, nullptr, keyBytes, nullptr, forwards) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), false) ||
        !EVP_CipherUpdate(context.get(), bytes, &written, bytes, static_cast<int>(result.size()))) {
        throw std::runtime_error("the cipher is not available");
    }
    return result;
}
