// Messages and their bytes. A record lists its fields once, in the order in which they travel:
//
//     RECORD(item_unit_t, (u32, item_id), (u32, count))
//     RECORD(cli_user_mail_out, (Text<16>, sender), (Str<256>, body), (List<item_unit_t>, gifts))
//
// A field is a number (little-endian), T[N] (held as a std::array), another record or one of the kinds below,
// and starts out as zero or empty. A record whose layout depends on its content is a plain struct that writes
// its fields() by hand. No code is made for a record until somebody reads or writes it.
#pragma once

#include "engine/each.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#define RECORD(Name, ...)                                                                                    \
    struct Name {                                                                                            \
        EACH(RECORD_MEMBER, member_t, __VA_ARGS__)                                                           \
        bool fields(auto& visit) { return true EACH(RECORD_VISITED, visit, __VA_ARGS__); }                   \
        bool operator==(const Name&) const = default;                                                        \
        using in_wire_order = Name;                                                                          \
    };
#define RECORD_MEMBER(as, ...) __VA_OPT__(as<RECORD_TYPE __VA_ARGS__> RECORD_NAME __VA_ARGS__{};)
#define RECORD_VISITED(visit, ...) __VA_OPT__(and visit(RECORD_LABEL __VA_ARGS__, RECORD_NAME __VA_ARGS__))
#define RECORD_TYPE(type, name) type
#define RECORD_NAME(type, name) name
#define RECORD_LABEL(type, name) #name

using u8 = std::uint8_t;
using u16 = std::uint16_t;
using u32 = std::uint32_t;
using u64 = std::uint64_t;
using i8 = std::int8_t;
using i16 = std::int16_t;
using i32 = std::int32_t;
using i64 = std::int64_t;
using f32 = float;

template <class T>
using member_t =
    std::conditional_t<std::is_array_v<T>, std::array<std::remove_extent_t<T>, std::extent_v<T>>, T>;

// N bytes, filled up with zeros; a text of all N has no closing one. Of a longer text, KEEP bytes are taken.
template <std::size_t N, std::size_t KEEP = N> struct Text {
    Text() = default;
    template <std::convertible_to<std::string_view> Other> Text(const Other& text) {
        std::string_view(text).copy(bytes, KEEP);
    }

    std::string_view view() const { return {bytes, std::find(bytes, bytes + N, '\0')}; }
    std::string str() const { return std::string(view()); }
    operator std::string_view() const { return view(); }
    friend bool operator==(const Text& text, std::string_view other) { return text.view() == other; }
    friend bool operator==(const Text& text, const Text& other) { return text.view() == other.view(); }
    friend bool operator==(const Text& text, const char* other) { return text.view() == other; }
    friend bool operator==(const Text& text, const std::string& other) { return text.view() == other; }

    char bytes[N] = {};
};

// N bytes that the server reads up to a zero, so that one is always left.
template <std::size_t N> using ClosedText = Text<N, N - 1>;

// A length and that many bytes, of which the first CAP are kept.
template <u32 CAP = UINT32_MAX> struct Str : std::string {
    Str() = default;
    template <std::convertible_to<std::string_view> Other>
    Str(const Other& text) : std::string(std::string_view(text)) {}
};

// A signed count and that many elements; none for a count below 1.
template <class T> using List = std::vector<T>;

// The same with an unsigned count.
template <class T> struct UList : List<T> {
    using List<T>::List;
    UList(List<T> values) : List<T>(std::move(values)) {}
};

// For fields() written by hand: elements whose number has travelled elsewhere.
template <class T> struct Uncounted {
    List<T>& values;
    std::size_t count;
};

// A length of at most 1024 and that many bytes of a record. What the sender leaves off is zero, and what it
// adds is skipped: so either side can learn new fields before the other.
template <class T> struct Extensible : T { static constexpr u32 limit = 1024; };

// Travels as T does, and is never shown in the log.
template <class T> struct Secret : T {
    using T::T;
    Secret() = default;
    Secret(T value) : T(std::move(value)) {}
};

class byte_array_t;

// Whatever lists its fields.
template <class T>
concept Cmessage = requires(T message, byte_array_t& bytes) {
    message.fields(bytes);
};

// The bytes of a message, to read or to write, field after field. Reading answers false where they end too
// early; what has come by then stays.
class byte_array_t {
public:
    explicit byte_array_t(std::span<const u8> body) : next(body.data()), end(next + body.size()) {}
    explicit byte_array_t(std::vector<u8>* output) : output(output) {} // appends

    std::size_t left() const { return end - next; }

    template <class T> bool read(T& value) { return !output && field(value); }

    // One fields() serves both directions, so it cannot be const; writing changes nothing.
    template <class T> bool write(const T& value) { return output && field(const_cast<T&>(value)); }

    // What fields() calls.
    template <class T> bool operator()(const char* /*name*/, T&& value) { return field(value); }

private:
    static_assert(std::endian::native == std::endian::little);

    // Lies in memory just as it travels, so that a list of them is one copy.
    template <class T>
    static constexpr bool flat = std::is_arithmetic_v<T> ||
                                 (std::has_unique_object_representations_v<T> &&
                                  requires { requires std::same_as<typename T::in_wire_order, T>; });

    template <class T> bool field(T& value) {
        if constexpr (std::is_arithmetic_v<T>) return bytes(&value, sizeof value);
        else return value.fields(*this);
    }

    bool field(bool&) = delete; // a byte from outside may be neither true nor false

    template <std::size_t N, std::size_t KEEP> bool field(Text<N, KEEP>& text) {
        return bytes(text.bytes, N);
    }

    template <u32 CAP> bool field(Str<CAP>& text) { return string(text, CAP); }

    template <class T> bool field(Secret<T>& value) { return field(static_cast<T&>(value)); }

    template <class T, std::size_t N> bool field(std::array<T, N>& values) {
        if constexpr (std::is_arithmetic_v<T>) return bytes(values.data(), sizeof values);
        for (T& value : values)
            if (!field(value)) return false;
        return true;
    }

    template <class T> bool field(List<T>& values) {
        i32 count = values.size();
        return field(count) && elements(values, std::max(count, 0));
    }

    template <class T> bool field(UList<T>& values) {
        u32 count = values.size();
        return field(count) && elements(values, count);
    }

    template <class T> bool field(Uncounted<T>& list) {
        if (!output || list.values.size() == list.count) return elements(list.values, list.count);
        List<T> fitted = list.values;
        fitted.resize(list.count);
        return elements(fitted, list.count);
    }

    template <class T> bool field(Extensible<T>& record) {
        if (output) {
            const std::size_t start = beginExtensible();
            return field(static_cast<T&>(record)) && endExtensible(start);
        }
        u8 block[Extensible<T>::limit] = {};
        u32 length = 0;
        return field(length) && length <= sizeof block && bytes(block, length) &&
               byte_array_t(block).read(static_cast<T&>(record));
    }

    template <class T> bool elements(List<T>& values, std::size_t count) {
        if (output) {
            if constexpr (flat<T>) return bytes(values.data(), count * sizeof(T));
            for (T& value : values)
                if (!field(value)) return false;
            return true;
        }
        // Never more room than bytes have come, whatever the count promises.
        const std::size_t room = std::min(count, left() / sizeof(T));
        values.clear();
        if constexpr (flat<T>) {
            values.resize(room);
            bytes(values.data(), room * sizeof(T));
        } else {
            values.reserve(room);
        }
        while (values.size() < count) {
            T value{};
            if (!field(value)) return false;
            values.push_back(std::move(value));
        }
        return true;
    }

    bool bytes(void* data, std::size_t size) {
        if (size == 0) return true;
        if (output) return append(data, size);
        if (size > left()) return false;
        std::memcpy(data, next, size);
        next += size;
        return true;
    }

    bool append(const void* data, std::size_t size);
    bool string(std::string& text, u32 cap);
    std::size_t beginExtensible();
    bool endExtensible(std::size_t start);

    const u8* next = nullptr;
    const u8* end = nullptr;
    std::vector<u8>* output = nullptr;
};

template <class T> std::vector<u8> encoded(const T& message) {
    std::vector<u8> body;
    byte_array_t(&body).write(message);
    return body;
}

// True when the bytes are one whole message and nothing more.
template <class T> bool decode(std::span<const u8> body, T& message) {
    byte_array_t bytes(body);
    return bytes.read(message) && bytes.left() == 0;
}

// The bytes that it takes on the wire.
template <class T> u32 get_msg_len(const T& message) { return encoded(message).size(); }
