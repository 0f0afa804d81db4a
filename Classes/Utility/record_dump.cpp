#include "Utility/record_dump.h"

#include <fmt/format.h>

void RecordDump::showReal(double value) { line += fmt::format("{:g}", value); }

// What a stranger has typed must not be able to end the text, or the line.
void RecordDump::showText(std::string_view text) {
    line += '"';
    for (const char character : text) {
        const u8 byte = character;
        if (byte < ' ' || byte == '"' || byte == '\\') line += fmt::format("\\x{:02x}", byte);
        else line += character;
    }
    line += '"';
}

void RecordDump::label(const char* name) {
    separate();
    line += name;
    line += ": ";
}

void RecordDump::separate() {
    if (!line.ends_with('{') && !line.ends_with('[')) line += ", ";
}
