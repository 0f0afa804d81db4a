// AES-128 and DES, each block by itself, for the tools that encipher tables. Neither holds a key of its own.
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
    static constexpr std::size_t blockSize = 8; // of the key too
    explicit DES(const std::string& key);
};
