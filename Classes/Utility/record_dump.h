// A record as one line of text, for the log and for tests that fail:
//
//     {mission_id: 101, nick: "Li", access_token: <secret>, prizes: [{item_id: 0, count: 50}]}
#pragma once

#include "Utility/byte_array.h"

// Walks a record through the same fields() that byte_array_t uses, but appends names and values to
// `line`. Records and lists call show() again for what they hold, so nesting needs no further
// state.
class RecordDump {
public:
    template <class T> static std::string of(const T& record) {
        RecordDump dump;
        // fields() is not const because it also serves reading; nothing is changed here.
        dump.show(const_cast<T&>(record));
        return dump.line;
    }

    // What fields() calls.
    template <class T> bool operator()(const char* name, T&& value) {
        label(name);
        show(value);
        return true;
    }

private:
    // Texts are asked for before lists: a Str is a std::string and would otherwise be shown
    // character by character. A u8 is shown as a number.
    template <class T> void show(T& value) {
        if constexpr (std::is_floating_point_v<T>) showReal(value);
        else if constexpr (std::is_integral_v<T>) line += std::to_string(value);
        else if constexpr (std::convertible_to<T, std::string_view>) showText(value);
        else if constexpr (Cmessage<T>) showRecord(value);
        else showElements(value);
    }

    // The more specialised overload wins over the general one, so the value is not looked at.
    template <class T> void show(Secret<T>&) { line += "<secret>"; }
    template <class T> void show(Uncounted<T>& list) { showElements(list.values); }

    void showRecord(auto& record) {
        line += '{';
        record.fields(*this);
        line += '}';
    }

    void showElements(auto& values) {
        line += '[';
        for (auto& value : values) {
            separate();
            show(value);
        }
        line += ']';
    }

    void showReal(double value);
    void showText(std::string_view text);
    void label(const char* name);
    void separate();

    // separate() looks at its last character: after an opening bracket no comma is due.
    std::string line;
};
