// AES-128, for the tools that encipher tables, and DES, which nothing uses today; each block by itself.
// Neither holds a key of its own.
#pragma once

#include <string>
#include <string_view>

// A key of the wrong length, or bytes that are not whole blocks, throw std::invalid_argument.
class BlockCipher {
public:
    std::string encrypt(std::string_view blocks) const { return run(blocks, true); }
    std::string decrypt(std::string_view blocks) const { return run(blocks, false); }

protected:
    BlockCipher(const char* algorithm, std::string key) : algorithm(algorithm), key(std::move(key)) {}

private:
    std::string run(std::string_view blocks, bool forwards) const;

    const char* algorithm;
    std::string key;
};

class AES : public BlockCipher {
public:
    static constexpr std::size_t blockSize = 16; // of the key too
    explicit AES(const std::string& key);
};

class DES : public BlockCipher {
public:
    explicit DES(const std::string& key); // of 8 bytes, like its blocks
};
