/*
 * Hashes a text with the salt, and checks a table by cutting its trailer off and hashing the rest
 * again.
 */
#include "Utility/XmlTrailer.h"

#include "Utility/Deployment.h"
#include "Utility/Md5.h"

// A line feed that ends the text is not hashed.
static std::string digestOf(std::string_view text) {
    if (text.ends_with('\n')) text.remove_suffix(1);
    return md5Hex(std::string(text) + XmlEncrypt::getMd5keyStr());
}

std::string XmlEncrypt::getMd5keyStr() { return Deployment::salt(); }

std::string XmlEncrypt::withTrailer(std::string_view text) {
    return std::string(text) + digestOf(text) + '\0';
}

bool XmlEncrypt::isIntact(std::string_view file) {
    // Keeps the subtraction below from wrapping around. A trailer with no text before it does not
    // count as intact.
    if (file.size() <= trailerSize) return false;
    const std::string_view text = file.substr(0, file.size() - trailerSize);
    // Compares the 32 digits, not the closing byte.
    return file.substr(text.size(), trailerSize - 1) == digestOf(text);
}
