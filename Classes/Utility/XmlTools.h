// What tools make of XML files: tables, and scrambled or enciphered copies. Nothing in this game does.
#pragma once

#include <optional>
#include <string>

namespace XmlEncrypt {

// Writes the table beside the XML file, with the ending ".dat". Answers 1, or -1 when it could not.
int md5XmlFile(const std::string& xmlPath);

// Scrambled: XORed with a short key. Scrambling twice gives the text back.
std::string Makecode(std::string text);
inline std::string Cutecode(std::string text) { return Makecode(std::move(text)); }
bool encryptXmlFile1(const std::string& path, const std::string& outPath);

// Enciphered: four bytes of length, and the text in AES-128 blocks.
bool encryptXmlFile(const std::string& path, const std::string& outPath);
bool decryptXmlFile(const std::string& path, const std::string& outPath);
std::optional<std::string> readEnciphered(const std::string& path);

// Enciphers every file below a folder into its sibling "conf_out", and deciphers that into "conf_in".
bool listDir(const std::string& folder);

} // namespace XmlEncrypt
