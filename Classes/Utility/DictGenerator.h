// JSON to values and back. Null and nothing are left out of lists and maps, both ways. Any thread may use it.
#pragma once

#include "Utility/QzString.h"

#include <optional>

namespace DictGenerator {

// Comments are allowed. Members come sorted by name, and real numbers in single precision.
std::optional<QzString> fromJSON(std::string_view text);
std::optional<QzString> dictionaryFromJSON(std::string_view text); // the root must be an object

std::string toCompactJSON(const QzString& value);
std::string dictionaryToJSON(const QzString& dictionary); // indented; empty for an empty one

} // namespace DictGenerator
