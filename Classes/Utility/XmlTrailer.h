// What makes a text a table (".dat"): behind it stand the MD5 of text and salt in 32 hexadecimal digits, and
// one closing byte. The packer of the tables needs this source, Deployment's and Md5's, and nothing else of
// the game.
#pragma once

#include <string>
#include <string_view>

namespace XmlEncrypt {

inline constexpr std::size_t trailerSize = 33;

std::string getMd5keyStr(); // the salt

std::string withTrailer(std::string_view text); // the bytes of the table that holds this text
bool isIntact(std::string_view file);           // whether the trailer matches

} // namespace XmlEncrypt
