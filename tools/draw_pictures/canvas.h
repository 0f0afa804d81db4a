// A sheet to paint on. It is the only place that speaks to Cairo.
#pragma once

#include "palette.h"
#include "path.h"

#include <cstdint>
#include <memory>

typedef struct _cairo cairo_t;

// A colour, or colours that flow into each other at even distances.
struct Paint {
    std::vector<Colour> colours;
    Point from, to;
    bool round = false;

    Paint(Colour colour) : colours{colour} {}
    static Paint flowing(Point from, Point to, std::vector<Colour> colours);
    static Paint downwards(Box box, std::vector<Colour> colours);
    static Paint sideways(Box box, std::vector<Colour> colours);
    static Paint radial(Point centre, double radius, std::vector<Colour> colours);
};

class Canvas {
public:
    Canvas(int width, int height); // transparent

    const int width, height;
    Box box() const { return {0, 0, double(width), double(height)}; }

    void fill(const Path& path, const Paint& paint);
    void stroke(const Path& path, const Paint& paint, double lineWidth);
    void draw(const Canvas& other, Point at = {}, double opacity = 1);
    void keepOnly(const Path& path, const Paint& opacity = palette::black); // wipes the rest away

    // Clipping, moving, turning and scaling last until the innermost Scope ends.
    class Scope {
    public:
        explicit Scope(Canvas& canvas);
        Scope(const Scope&) = delete;
        ~Scope();

    private:
        cairo_t* cairo;
    };
    void clip(const Path& path);
    void place(Point origin, double scale = 1, double degrees = 0);
    void stretch(double x, double y);

    // These work on the pixels, whatever the scope.
    Colour pixel(int x, int y) const;
    void setPixel(int x, int y, Colour colour);
    void dab(int x, int y, Colour colour); // over what is there
    void blur(int radius);
    void halo(Colour colour, int radius, Point offset = {}); // a shadow or a glow behind all that is painted
    void grain(double strength);                             // the fibres and stains of paper

    Box painted() const; // the smallest box around all that is not transparent
    bool isOpaque() const;
    std::vector<uint8_t> bytes() const; // red, green, blue and straight alpha

    // The outlines of a line of text, beginning at the origin on the base line.
    enum class Face { Serif, Sans };
    static Path letters(const std::string& text, double size, Face face = Face::Serif);

private:
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> cairo;
    uint32_t* pixels; // premultiplied
};
