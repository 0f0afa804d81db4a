/*
 * Builds outlines as lists of steps, from calls, from ready-made shapes or from a text of
 * commands. The shapes are composed of the basic steps, which return the path itself so that calls
 * can be chained. Brush strokes are outlines too: points are smoothed into a dense line, which is
 * then widened into a closed polygon. Steps hold absolute positions, and the end of the last one
 * is where the next begins.
 */
#include "path.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace {
constexpr double quarterCircle = 0.5523; // how far a curve's control points reach to make one

// Points at short distances on the smooth line through the given ones.
std::vector<Point> smoothed(const std::vector<Point>& points) {
    constexpr int stepsBetween = 8;
    const int last = int(points.size()) - 1;
    // Repeats the end points beyond the ends, so the first and last stretches have the neighbours
    // the formula needs. There must be at least one point.
    const auto at = [&](int index) { return points[std::clamp(index, 0, last)]; };
    std::vector<Point> line;
    for (int i = 0; i < last; ++i) {
        const Point a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        for (int step = 0; step < stepsBetween; ++step) {
            const double t = double(step) / stepsBetween;
            // A Catmull-Rom curve: t = 0 gives b and t = 1 would give c, so it passes through the
            // given points. As t stops at 7/8, the very last point is added after the loop; four
            // points become 3 * 8 + 1 = 25.
            line.push_back(b + ((c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
                                (b * 3 - a - c * 3 + d) * (t * t * t)) *
                                   0.5);
        }
    }
    line.push_back(points.back());
    return line;
}

// Each corner of the box in turn, with the directions in which the outline arrives and leaves.
template <class Draw> Path aroundCorners(Box box, double radius, Draw corner) {
    const Point corners[] = {box.at(1, 0), box.at(1, 1), box.at(0, 1), box.at(0, 0)};
    Path path;
    path.move({box.x + radius, box.y});
    for (int i = 0; i < 4; ++i) {
        // The corners run from the upper right, clockwise on screen. For i = 0 the outline arrives
        // heading right and leaves heading down, so the cut starts one radius before the corner
        // and ends one radius below it.
        const Point arriving = polar(90 * i, radius), leaving = polar(90 * i + 90, radius);
        path.line(corners[i] - arriving);
        corner(path,
               corners[i] - arriving,
               corners[i] + leaving,
               arriving * quarterCircle,
               leaving * quarterCircle);
    }
    return path.close();
}

void addCommand(Path& path, char command, const std::vector<double>& numbers) {
    std::vector<Point> points;
    // For 'B' the first number is the width, so the points start at index 1.
    for (size_t i = command == 'B'; i + 1 < numbers.size(); i += 2)
        points.push_back({numbers[i], numbers[i + 1]});
    // Lets 'H' and 'V' keep the coordinate they do not give; on an empty path that is the origin.
    const Point here = path.steps.empty() ? Point{} : path.steps.back().to;
    const size_t count = numbers.size();

    if ((command == 'M' || command == 'L') && count >= 2 && count % 2 == 0) {
        for (size_t i = 0; i < points.size(); ++i)
            i == 0 && command == 'M' ? path.move(points[i]) : path.line(points[i]);
    } else if (command == 'C' && count % 6 == 0) {
        for (size_t i = 0; i < points.size(); i += 3) path.curve(points[i], points[i + 1], points[i + 2]);
    } else if (command == 'Q' && count % 4 == 0) {
        for (size_t i = 0; i < points.size(); i += 2) path.bend(points[i], points[i + 1]);
    } else if (command == 'H' && count == 1) path.line({numbers[0], here.y});
    else if (command == 'V' && count == 1) path.line({here.x, numbers[0]});
    else if (command == 'Z' && count == 0) path.close();
    else if (command == 'O' && (count == 3 || count == 4))
        path.add(Path::ellipse(points[0], numbers[2], numbers.back()));
    else if (command == 'R' && count == 5)
        path.add(Path::rounded({numbers[0], numbers[1], numbers[2], numbers[3]}, numbers[4]));
    else if (command == 'B' && count >= 5 && count % 2 == 1) path.add(Path::brush(points, numbers[0]));
    else throw std::runtime_error(std::string("an outline has a bad \"") + command + "\"");
}
} // namespace

// Turned by a quarter and brought to length 1. The floor on the length avoids dividing by zero, so
// a zero vector stays zero.
Point Point::across() const { return Point{-y, x} * (1 / std::max(length(), 1e-9)); }

Path& Path::move(Point to) {
    steps.push_back({Step::Move, to});
    return *this;
}

Path& Path::line(Point to) {
    // A line on an empty path becomes its starting move, which is why polygon, star and through
    // can use line() alone.
    steps.push_back({steps.empty() ? Step::Move : Step::Line, to});
    return *this;
}

Path& Path::curve(Point first, Point second, Point to) {
    steps.push_back({Step::Curve, to, first, second});
    return *this;
}

Path& Path::bend(Point towards, Point to) {
    const Point from = steps.empty() ? towards : steps.back().to;
    // The cubic equal to a quadratic curve has its control points two thirds of the way from each
    // end to the single one.
    return curve(mix(from, towards, 2.0 / 3), mix(to, towards, 2.0 / 3), to);
}

Path& Path::close() {
    // Carries the last position along, so bounds() and a following step still find a real point
    // here.
    if (!steps.empty()) steps.push_back({Step::Close, steps.back().to});
    return *this;
}

Path& Path::add(const Path& other) {
    steps.insert(steps.end(), other.steps.begin(), other.steps.end());
    return *this;
}

// Measures the points where steps end and leaves control points out. For an ellipse this is exact,
// as its steps end at the four extremes.
Box Path::bounds() const {
    if (steps.empty()) return {};
    Point low = steps[0].to, high = low;
    for (const Step& step : steps) {
        low = {std::min(low.x, step.to.x), std::min(low.y, step.to.y)};
        high = {std::max(high.x, step.to.x), std::max(high.y, step.to.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Path Path::parse(const std::string& text) {
    Path path;
    const char* next = text.c_str();
    while (const char command = *next++) {
        if (std::isspace(static_cast<unsigned char>(command))) continue;
        std::vector<double> numbers;
        // strtod skips white space and sets end to next when no number follows, which leaves next
        // on the following command letter. A comma is not skipped: it would be taken for a command
        // and rejected.
        for (char* end = nullptr;; next = end) {
            const double number = std::strtod(next, &end);
            if (end == next) break;
            numbers.push_back(number);
        }
        addCommand(path, command, numbers);
    }
    return path;
}

Path Path::rounded(Box box, double radius) {
    return aroundCorners(
        box, std::min(radius, box.shorter() / 2), [](Path& path, Point from, Point to, Point in, Point out) {
            // The control points continue towards the corner, so the curve bulges outwards;
            // notched() swaps the two directions and so cuts inwards.
            path.curve(from + in, to - out, to);
        });
}

Path Path::notched(Box box, double radius) {
    return aroundCorners(box, radius, [](Path& path, Point from, Point to, Point in, Point out) {
        path.curve(from + out, to - in, to);
    });
}

Path Path::ellipse(Point centre, double radiusX, double radiusY) {
    const auto spoke = [&](int quarter) {
        return Point{polar(90 * quarter, radiusX).x, polar(90 * quarter, radiusY).y};
    };
    Path path;
    path.move(centre + spoke(0));
    for (int i = 0; i < 4; ++i) {
        const Point from = spoke(i), to = spoke(i + 1);
        path.curve(centre + from + to * quarterCircle, centre + to + from * quarterCircle, centre + to);
    }
    return path.close();
}

Path Path::polygon(const std::vector<Point>& corners) {
    Path path;
    for (Point corner : corners) path.line(corner);
    return path.close();
}

Path Path::star(Point centre, int rays, double outer, double inner, double turn) {
    Path path;
    // Even corners are outer and odd ones inner: 5 rays make 10 corners, 36 degrees apart.
    for (int i = 0; i < 2 * rays; ++i)
        path.line(centre + polar(turn + 180.0 * i / rays, i % 2 ? inner : outer));
    return path.close();
}

Path Path::through(const std::vector<Point>& points) {
    Path path;
    for (Point point : smoothed(points)) path.line(point);
    return path;
}

Path Path::brush(const std::vector<Point>& points, double width, double start) {
    const std::vector<Point> line = smoothed(points);
    const size_t last = line.size() - 1;
    // Picks the place on the sine's arch where pressure equals start: 0.98 begins at about 0.436,
    // close to the peak, and 0.3 at about 0.097, thin. At least two points are needed, as last is
    // a divisor.
    const double begun = std::asin(start) / pi;
    std::vector<Point> outline(2 * line.size());
    for (size_t i = 0; i <= last; ++i) {
        // Ending at 0.985 instead of 1 leaves about 5 % of the width at the tip.
        const double pressure = std::sin(pi * (begun + (0.985 - begun) * i / last));
        const Point side =
            (line[std::min(i + 1, last)] - line[i ? i - 1 : 0]).across() * (pressure * width / 2);
        // One side is filled from the front and the other from the back, so the polygon runs out
        // along the stroke and returns without crossing it.
        outline[i] = line[i] + side;
        outline[outline.size() - 1 - i] = line[i] - side;
    }
    return polygon(outline);
}
