// Points, boxes and outlines. As on paper, y grows downwards; angles are degrees, clockwise.
#pragma once

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

constexpr double pi = std::numbers::pi;

struct Point {
    double x = 0, y = 0;

    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(double factor) const { return {x * factor, y * factor}; }
    double length() const { return std::hypot(x, y); }
    Point across() const; // of length 1, a quarter turn clockwise
};

inline Point mix(Point from, Point to, double part) { return from + (to - from) * part; }
inline double wave(double turns) { return std::sin(turns * 2 * pi); }

// The point at that distance from the origin; 0 degrees is to the right.
inline Point polar(double degrees, double distance) {
    return {std::cos(degrees * pi / 180) * distance, std::sin(degrees * pi / 180) * distance};
}

struct Box {
    double x = 0, y = 0, w = 0, h = 0;

    double right() const { return x + w; }
    double bottom() const { return y + h; }
    double shorter() const { return w < h ? w : h; }
    Point at(double across, double down) const { return {x + w * across, y + h * down}; }
    Point centre() const { return at(0.5, 0.5); }
    Box inset(double by) const { return {x + by, y + by, w - 2 * by, h - 2 * by}; }
    Box part(double across, double down, double wide, double high) const {
        return {x + w * across, y + h * down, w * wide, h * high};
    }
};

struct Path {
    struct Step {
        enum Kind { Move, Line, Curve, Close } kind;
        Point to, first, second; // a curve's control points come last
    };
    std::vector<Step> steps;

    Path& move(Point to);
    Path& line(Point to);
    Path& curve(Point first, Point second, Point to);
    Path& bend(Point towards, Point to);
    Path& close();
    Path& add(const Path& other);
    Box bounds() const;

    // M, L, H, V, C, Q and Z as in SVG; "O x y rx ry" is an ellipse, "R x y w h radius" a rounded box, and
    // "B width x y x y …" a brush stroke.
    static Path parse(const std::string& text);

    static Path rounded(Box box, double radius = 0);
    static Path notched(Box box, double radius); // corners bitten out, as on a plaque
    static Path ellipse(Point centre, double radiusX, double radiusY);
    static Path circle(Point centre, double radius) { return ellipse(centre, radius, radius); }
    static Path polygon(const std::vector<Point>& corners);
    static Path star(Point centre, int rays, double outer, double inner, double turn = -90);
    static Path through(const std::vector<Point>& points); // an open, smooth line

    // The outline of a stroke through the points that swells and tapers; `start` is its width at the first
    // point as a part of the greatest.
    static Path brush(const std::vector<Point>& points, double width, double start = 0.15);
};
