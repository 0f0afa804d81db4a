// What a node draws on. Everything is given in the node's own space; what follows each other with one texture
// and one blend mode goes out in one call.
#pragma once

#include "engine/geometry.h"

#include <span>

class SpriteFrame;
class Texture;

enum class Blend { normal, additive, multiply };

struct Paint {
    Rgba tint{255, 255, 255, 255};
    Blend blend = Blend::normal;
    bool grey = false;
    bool flipX = false, flipY = false;
};

struct Vertex {
    Point place;
    Point source; // in the texture, in pixels from its upper left
    Rgba color;
};

class Canvas {
public:
    Transform transform; // from the space of the node that is being drawn into the world's

    void picture(const SpriteFrame& frame, Rect place, const Paint& paint); // its full size fills the place
    void picture(Texture& texture, Rect source, Rect place, const Paint& paint);
    void triangles(Texture* texture, std::span<const Vertex> corners, Blend blend = Blend::normal);

    void fill(Rect rect, Rgba color);
    void fill(std::span<const Point> convexShape, Rgba color);
    void fillCircle(Point centre, float radius, Rgba color);
    void line(Point from, Point to, float width, Rgba color);

    // While it lives, nothing is drawn outside the upright box around this rectangle.
    class Clip {
    public:
        Clip(Canvas& canvas, Rect rect);
        ~Clip();
        Clip(const Clip&) = delete;
    };
};
