/*
 * The parts of byte_array_t that need no template: appending, texts, and the length in front of an
 * extensible record.
 */
#include "Utility/byte_array.h"

bool byte_array_t::append(const void* data, std::size_t size) {
    const auto* first = static_cast<const u8*>(data);
    output->insert(output->end(), first, first + size);
    return true;
}

bool byte_array_t::string(std::string& text, u32 cap) {
    u32 length = std::min<std::size_t>(text.size(), cap);
    if (!field(length)) return false;
    if (output) return bytes(text.data(), length);
    if (length > left()) return false;
    // Keeps the first `cap` bytes but steps over all: with a cap of 256 and a length of 300, the
    // next field is read 300 bytes on.
    text.assign(reinterpret_cast<const char*>(next), std::min(length, cap));
    next += length;
    return true;
}

std::size_t byte_array_t::beginExtensible() {
    write(u32{}); // the length, once it is known
    // An index and not a pointer, because the vector may move as it grows.
    return output->size();
}

bool byte_array_t::endExtensible(std::size_t start) {
    while (output->size() > start && output->back() == 0) output->pop_back();
    // Zeros at the end are gone by now, as the reader puts them back: 5 and 0 as two u32 take one
    // byte.
    const u32 length = output->size() - start;
    std::memcpy(output->data() + start - sizeof length, &length, sizeof length);
    return true;
}
