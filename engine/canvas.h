// What a node draws on. Everything is given in the node's own space; what follows each other with one texture
// and one blend mode goes out in one call.
#pragma once

#include "engine/geometry.h"

#include <span>
#include <vector>

class SpriteFrame;
class Texture;
struct SDL_Renderer;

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
    // The world from its origin on fills `viewport`, which is in pixels from the target's upper left. Without
    // a renderer all is done but the drawing itself.
    Canvas(SDL_Renderer* renderer, Rect viewport, float pixelsPerPoint);
    ~Canvas(); // sends what is still waiting
    Canvas(const Canvas&) = delete;

    Transform transform; // from the space of the node that is being drawn into the world's

    void picture(const SpriteFrame& frame, Rect place, const Paint& paint); // its full size fills the place
    void picture(const SpriteFrame& frame, Rect part, Rect place, const Paint& paint); // from its upper left
    void picture(Texture& texture, Rect source, Rect place, const Paint& paint);
    void triangles(Texture* texture, std::span<const Vertex> corners, Blend blend = Blend::normal);

    void fill(Rect rect, Rgba color);
    void fill(std::span<const Point> convexShape, Rgba color);
    void line(Point from, Point to, float width, Rgba color);

    bool shows(Rect rect) const;           // false where nothing of it would be seen
    Point onWholePixel(Point point) const; // the nearest corner of a pixel, unless the node is turned
    float pixelsPerPoint() const;          // in the node's space
    float worldPixelsPerPoint() const { return worldToPixels.a; }
    int callCount() const { return calls; } // to the renderer, the waiting one included

    // While it lives, nothing is drawn outside the upright box around this rectangle.
    class Clip {
    public:
        Clip(Canvas& canvas, Rect rect);
        ~Clip();
        Clip(const Clip&) = delete;

    private:
        Canvas& canvas;
        Rect outer;
    };

private:
    // What those have in common that go out in one call.
    struct Material {
        Texture* texture = nullptr;
        Blend blend = Blend::normal;
        bool grey = false;
        bool operator==(const Material&) const = default;
    };

    Transform toPixels() const { return worldToPixels * transform; }
    bool showsPixels(Rect box) const;
    int extendBatch(const Material& wanted); // answers the number that the next vertex will have
    void flush();

    SDL_Renderer* renderer;
    bool readsBeyondEdges; // as graphics cards do when they scale smoothly
    Transform worldToPixels;
    Rect clip; // in pixels
    Material material;
    std::vector<Vertex> vertices; // their places in pixels, their sources in fractions of the texture
    std::vector<int> indices;
    int calls = 0;
};
