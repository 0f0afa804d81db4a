// Places, sizes and colours. Lengths are points of the design size; y points up.
#pragma once

#include <cstdint>

struct Point {
    float x = 0, y = 0;

    bool operator==(const Point&) const = default;
    constexpr Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    constexpr Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    constexpr Point operator-() const { return {-x, -y}; }
    constexpr Point operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Point operator/(float divisor) const { return {x / divisor, y / divisor}; }
    constexpr Point& operator+=(Point other) { return *this = *this + other; }
    float length() const;
};

// The usual anchors, as fractions of a node's size.
namespace Anchor {
inline constexpr Point topLeft{0, 1}, top{0.5f, 1}, topRight{1, 1};
inline constexpr Point left{0, 0.5f}, centre{0.5f, 0.5f}, right{1, 0.5f};
inline constexpr Point bottomLeft{0, 0}, bottom{0.5f, 0}, bottomRight{1, 0};
} // namespace Anchor

struct Size {
    float width = 0, height = 0;

    bool operator==(const Size&) const = default;
    constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
    constexpr Point at(Point anchor) const { return {width * anchor.x, height * anchor.y}; }
    constexpr Point centre() const { return at(Anchor::centre); }
};

// In a node's space x and y are the lower left corner; inside a picture they are the upper left one.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Rect&) const = default;
    static constexpr Rect of(Size size) { return {0, 0, size.width, size.height}; }
    constexpr Point origin() const { return {x, y}; }
    constexpr Size size() const { return {width, height}; }
    constexpr Point at(Point anchor) const { return origin() + size().at(anchor); }
    constexpr Point centre() const { return at(Anchor::centre); }
    constexpr float right() const { return x + width; }
    constexpr float top() const { return y + height; }
    constexpr bool isEmpty() const { return !(width > 0 && height > 0); }

    // The edges belong to it.
    bool contains(Point point) const;
    bool intersects(const Rect& other) const;
    Rect intersection(const Rect& other) const; // empty when they do not meet
};

// From one space into another: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Point operator()(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Rect operator()(const Rect& rect) const;           // the box around its four corners
    Transform operator*(const Transform& first) const; // `first`, then this one
    Transform inverse() const;                         // of a flattened space: all goes to one far point
};

struct Color {
    std::uint8_t r = 255, g = 255, b = 255;

    bool operator==(const Color&) const = default;
};

namespace Colors {
inline constexpr Color white{255, 255, 255}, black{0, 0, 0}, grey{166, 166, 166};
inline constexpr Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, yellow{255, 255, 0};
} // namespace Colors

// A colour with its opacity, and a pixel of a picture.
struct Rgba {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    bool operator==(const Rgba&) const = default;
    static constexpr Rgba of(Color color, std::uint8_t alpha = 255) {
        return {color.r, color.g, color.b, alpha};
    }
    constexpr Color color() const { return {r, g, b}; }
};
