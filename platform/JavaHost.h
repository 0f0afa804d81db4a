// The application around the library, as the static methods of one Java class.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// The first kind is Java's null, and the answer of a void method.
using JavaValue = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, std::string>;

struct JavaCall {
    std::string method;
    std::string signature; // "(ILjava/lang/String;)V"
    std::vector<JavaValue> arguments;

    bool operator==(const JavaCall&) const = default;
};

class JavaHost {
public:
    static constexpr auto className = "com/tarnix/battle/JniProxy";

    virtual ~JavaHost() = default;

    // Nothing when the class has no such method. Called on the main thread.
    virtual std::optional<JavaValue> call(const JavaCall& call) = 0;
};
