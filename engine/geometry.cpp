#include "engine/geometry.h"

#include <algorithm>
#include <cmath>

float Point::length() const { return std::sqrt(x * x + y * y); }

bool Rect::contains(Point point) const {
    return point.x >= x && point.x <= right() && point.y >= y && point.y <= top();
}

bool Rect::intersects(const Rect& other) const {
    return x <= other.right() && other.x <= right() && y <= other.top() && other.y <= top();
}

Rect Rect::intersection(const Rect& other) const {
    const float left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left,
            bottom,
            std::max(std::min(right(), other.right()) - left, 0.f),
            std::max(std::min(top(), other.top()) - bottom, 0.f)};
}

Rect Transform::operator()(const Rect& rect) const {
    const Point corner = (*this)(rect.origin());
    const Point across{a * rect.width, b * rect.width}, up{c * rect.height, d * rect.height};
    return {corner.x + std::min(across.x, 0.f) + std::min(up.x, 0.f),
            corner.y + std::min(across.y, 0.f) + std::min(up.y, 0.f),
            std::abs(across.x) + std::abs(up.x),
            std::abs(across.y) + std::abs(up.y)};
}

Transform Transform::operator*(const Transform& first) const {
    const Point origin = (*this)(Point{first.tx, first.ty});
    return {a * first.a + c * first.b,
            b * first.a + d * first.b,
            a * first.c + c * first.d,
            b * first.c + d * first.d,
            origin.x,
            origin.y};
}

Transform Transform::inverse() const {
    const float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, -1e9f, -1e9f}; // so nothing hits a node that is scaled to nothing
    return {d / area, -b / area, -c / area, a / area, (c * ty - d * tx) / area, (b * tx - a * ty) / area};
}
