/*
 * Draws pictures with Cairo and also works on their pixels directly. Shapes pass through trace()
 * and load() into Cairo's context, while dabs, blur and grain write to the same memory through a
 * pointer. Since Cairo does not notice such writes, load() and draw() mark the surface as changed
 * before using it. Pixels hold alpha in the top byte and colours already multiplied by it, so no
 * colour channel should exceed its alpha; pixel() and bytes() divide it out again. Transform, clip
 * and operator last until a Scope ends.
 */
#include "canvas.h"

#include "chance.h"

#include <cairo.h>
#include <functional>
#include <mutex>
#include <stdexcept>

namespace {
cairo_t* newContext(int width, int height) {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* cairo = cairo_create(surface);
    // Gives up only this function's reference: the context keeps the surface alive, and destroying
    // the context frees both.
    cairo_surface_destroy(surface);
    cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    return cairo;
}

void trace(cairo_t* cairo, const Path& path) {
    for (const auto& [kind, to, first, second] : path.steps) {
        switch (kind) {
        case Path::Step::Move:
            cairo_move_to(cairo, to.x, to.y);
            break;
        case Path::Step::Line:
            cairo_line_to(cairo, to.x, to.y);
            break;
        case Path::Step::Curve:
            // Cairo wants the two control points first and the end last, unlike the order in a
            // step.
            cairo_curve_to(cairo, first.x, first.y, second.x, second.y, to.x, to.y);
            break;
        case Path::Step::Close:
            cairo_close_path(cairo);
            break;
        }
    }
}

void load(cairo_t* cairo, const Paint& paint) {
    // Cairo does not see what is written to the pixels, and would take the sheet for an empty one.
    cairo_surface_mark_dirty(cairo_get_target(cairo));

    const auto& [colours, from, to, round] = paint;
    // A single colour needs no gradient, and would divide by zero in the stops below. Three
    // colours get the stops 0, 0.5 and 1.
    if (colours.size() == 1)
        return cairo_set_source_rgba(cairo, colours[0].r, colours[0].g, colours[0].b, colours[0].a);

    cairo_pattern_t* flow =
        round ? cairo_pattern_create_radial(from.x, from.y, 0, from.x, from.y, (to - from).length())
              : cairo_pattern_create_linear(from.x, from.y, to.x, to.y);
    for (size_t i = 0; i < colours.size(); ++i) {
        const auto [r, g, b, a] = colours[i];
        cairo_pattern_add_color_stop_rgba(flow, double(i) / (colours.size() - 1), r, g, b, a);
    }
    cairo_set_source(cairo, flow);
    cairo_pattern_destroy(flow);
}

// Full red at half opacity gives an alpha of 127.5, rounded to 128, and a red of 128 too:
// 0x80800000. Colours out of range are clamped first.
uint32_t packed(Colour colour) {
    const double alpha = std::clamp(colour.a, 0.0, 1.0) * 255;
    const auto channel = [&](double value) { return uint32_t(std::clamp(value, 0.0, 1.0) * alpha + 0.5); };
    return channel(1) << 24 | channel(colour.r) << 16 | channel(colour.g) << 8 | channel(colour.b);
}

// Averages each row over a window, and writes it as a column: twice over, both directions are done.
void blurAndTranspose(const uint8_t* from, uint8_t* to, int length, int rows, int radius) {
    // The division by the window's size as a 16-bit fraction. For radius 1 it is 21845, and three
    // values of 255 come to 255 again; radius 0 copies the row unchanged.
    const int share = 65536 / (2 * radius + 1);
    for (int row = 0; row < rows; ++row, from += 4 * length) {
        int sums[4] = {};
        // Starts before the row so that the sums are filled when the first pixel is written. Each
        // step adds the value entering on the right and takes off the one leaving on the left, so
        // the cost does not grow with the radius. Beyond the ends counts as transparent, which
        // fades the edges.
        for (int i = -radius; i < length; ++i) {
            for (int channel = 0; channel < 4; ++channel) {
                if (i + radius < length) sums[channel] += from[4 * (i + radius) + channel];
                if (i > radius) sums[channel] -= from[4 * (i - radius - 1) + channel];
                if (i >= 0)
                    to[4 * (i * rows + row) + channel] = uint8_t((sums[channel] * share + 32768) >> 16);
            }
        }
    }
}
} // namespace

Paint Paint::flowing(Point from, Point to, std::vector<Colour> colours) {
    Paint paint(palette::none);
    paint.colours = std::move(colours);
    paint.from = from;
    paint.to = to;
    return paint;
}

Paint Paint::downwards(Box box, std::vector<Colour> colours) {
    return flowing(box.at(0, 0), box.at(0, 1), std::move(colours));
}
Paint Paint::sideways(Box box, std::vector<Colour> colours) {
    return flowing(box.at(0, 0), box.at(1, 0), std::move(colours));
}

// The second point lies on the rim: load() takes its distance from the centre as the radius.
Paint Paint::radial(Point centre, double radius, std::vector<Colour> colours) {
    Paint paint = flowing(centre, centre + Point{radius, 0}, std::move(colours));
    paint.round = true;
    return paint;
}

// The pixels belong to the surface, so the pointer is good only as long as the context. Rows of
// this format have no padding, which is why y * width + x finds a pixel.
Canvas::Canvas(int width, int height)
    : width(width), height(height), cairo(newContext(width, height), cairo_destroy),
      pixels(reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(cairo_get_target(cairo.get())))) {
    if (!pixels) throw std::runtime_error("no picture can have that size");
}

void Canvas::fill(const Path& path, const Paint& paint) {
    trace(cairo.get(), path);
    load(cairo.get(), paint);
    cairo_fill(cairo.get());
}

void Canvas::stroke(const Path& path, const Paint& paint, double lineWidth) {
    trace(cairo.get(), path);
    load(cairo.get(), paint);
    cairo_set_line_width(cairo.get(), lineWidth);
    cairo_stroke(cairo.get());
}

// Either picture may have been written to directly, so both are marked. The place is in the
// current transform, not always in pixels.
void Canvas::draw(const Canvas& other, Point at, double opacity) {
    cairo_surface_mark_dirty(cairo_get_target(other.cairo.get()));
    cairo_surface_mark_dirty(cairo_get_target(cairo.get()));
    cairo_set_source_surface(cairo.get(), cairo_get_target(other.cairo.get()), at.x, at.y);
    cairo_paint_with_alpha(cairo.get(), opacity);
}

// This operator multiplies what is there by the new opacity, and in Cairo it also reaches outside
// the path, where it clears everything within the clip.
void Canvas::keepOnly(const Path& path, const Paint& opacity) {
    const Scope scope(*this);
    cairo_set_operator(cairo.get(), CAIRO_OPERATOR_DEST_IN);
    fill(path, opacity);
}

Canvas::Scope::Scope(Canvas& canvas) : cairo(canvas.cairo.get()) { cairo_save(cairo); }
Canvas::Scope::~Scope() { cairo_restore(cairo); }

// Cairo can only narrow a clip, so a Scope around the call is the way to widen it again.
void Canvas::clip(const Path& path) {
    trace(cairo.get(), path);
    cairo_clip(cairo.get());
}

// Points are scaled first, then turned, then moved, the reverse of the calls. With origin (100,
// 0), scale 2 and 90 degrees, (1, 0) becomes (2, 0), then (0, 2), then (100, 2).
void Canvas::place(Point origin, double scale, double degrees) {
    cairo_translate(cairo.get(), origin.x, origin.y);
    cairo_rotate(cairo.get(), degrees * pi / 180);
    stretch(scale, scale);
}

void Canvas::stretch(double x, double y) {
    // A scale of nothing would leave Cairo in an error state for good.
    const auto some = [](double factor) { return std::abs(factor) < 1e-3 ? 1e-3 : factor; };
    // Larger negative factors still mirror, but tiny ones of either sign become 0.001.
    cairo_scale(cairo.get(), some(x), some(y));
}

// The position must lie inside the picture. Dividing by alpha undoes packed(): 0x80800000 gives a
// red of 1 and an opacity of 128 / 255. A transparent pixel has no colour to recover.
Colour Canvas::pixel(int x, int y) const {
    const uint32_t value = pixels[y * width + x];
    if (value >> 24 == 0) return palette::none;
    const double share = 1.0 / (value >> 24);
    return {(value >> 16 & 255) * share,
            (value >> 8 & 255) * share,
            (value & 255) * share,
            (value >> 24) / 255.0};
}

void Canvas::setPixel(int x, int y, Colour colour) { pixels[y * width + x] = packed(colour); }

// Lays the colour over the pixel, ignoring Cairo's transform and clip; outside the picture it does
// nothing.
void Canvas::dab(int x, int y, Colour colour) {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    uint32_t& below = pixels[y * width + x];
    const uint32_t above = packed(colour), rest = 255 - (above >> 24);
    uint32_t showing = 0;
    for (int shift = 0; shift < 32; shift += 8)
        showing |= ((below >> shift & 255) * rest + 127) / 255 << shift;
    // One addition serves all four channels, as none can carry into the next: above alpha 128 at
    // most 127 of the old value remains, which makes 255.
    below = above + showing;
}

void Canvas::blur(int radius) {
    std::vector<uint8_t> turned(size_t(4) * width * height);
    auto* upright = reinterpret_cast<uint8_t*>(pixels);
    // Two passes are smoother than one, and their windows add up to the radius: 5 is split into 2
    // and 3. The first call of each pass leaves the picture on its side, the second turns it
    // upright, so the result ends in the canvas itself.
    for (int window : {radius / 2, (radius + 1) / 2}) {
        blurAndTranspose(upright, turned.data(), width, height, window);
        blurAndTranspose(turned.data(), upright, height, width, window);
    }
}

void Canvas::halo(Colour colour, int radius, Point offset) {
    uint32_t tinted[256];
    // The silhouette depends on the picture's alpha alone, so 256 colours worked out beforehand
    // serve all pixels.
    for (int alpha = 0; alpha < 256; ++alpha) tinted[alpha] = packed(colour.faded(alpha / 255.0));
    Canvas silhouette(width, height);
    for (int i = 0; i < width * height; ++i) silhouette.pixels[i] = tinted[pixels[i] >> 24];
    silhouette.blur(radius);

    const Scope scope(*this);
    // Without the transform the offset counts in pixels. The next operator puts the halo behind
    // what is already drawn.
    cairo_identity_matrix(cairo.get());
    cairo_set_operator(cairo.get(), CAIRO_OPERATOR_DEST_OVER);
    draw(silhouette, offset);
}

void Canvas::grain(double strength) {
    Dice dice(2);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            uint32_t& value = pixels[y * width + x];
            const int alpha = value >> 24;
            if (alpha == 0) continue;
            const double stain = noise(x * 0.3, y * 0.4) - 0.5,
                         fibre = noise(x * 4.3 + y * 1.7, y * 7.1) - 0.5;
            // Scaled by alpha because the channels are, so that faint pixels change less. The same
            // change goes to all three channels.
            const int change =
                int(std::lround((stain * 0.8 + fibre * 0.7 + dice.between(-0.25, 0.25)) * strength * alpha));
            const auto channel = [&](int shift) {
                // The upper bound is alpha, not 255: at alpha 128, a channel of 120 raised by 20
                // stops at 128.
                return uint32_t(std::clamp(int(value >> shift & 255) + change, 0, alpha)) << shift;
            };
            value = (value & 0xff000000) | channel(16) | channel(8) | channel(0);
        }
    }
}

// The smallest box around all pixels that are not zero. An empty picture gives a box of one pixel
// at the corner, so the size is never zero.
Box Canvas::painted() const {
    const std::vector<uint32_t> nothing(width);
    int left = width, top = height, right = 0, bottom = 0;
    for (int y = 0; y < height; ++y) {
        const uint32_t* const row = pixels + y * width;
        if (std::equal(nothing.begin(), nothing.end(), row)) continue;
        top = std::min(top, y);
        bottom = y + 1;
        // Only the part left of the best edge so far is searched; if it is empty, the edge stays.
        // The right edge works likewise from the other end.
        left = int(std::find_if(row, row + left, std::identity{}) - row);
        int end = width;
        while (end > right && row[end - 1] == 0) --end;
        right = end;
    }
    return left < right ? Box{double(left), double(top), double(right - left), double(bottom - top)}
                        : Box{0, 0, 1, 1};
}

bool Canvas::isOpaque() const {
    return std::all_of(pixels, pixels + width * height, [](uint32_t value) { return value >> 24 == 255; });
}

// Four bytes for each pixel, in the order red, green, blue, alpha, with the colours no longer
// multiplied. Transparent pixels stay all zero.
std::vector<uint8_t> Canvas::bytes() const {
    std::vector<uint8_t> bytes(size_t(4) * width * height);
    for (int i = 0; i < width * height; ++i) {
        const uint32_t alpha = pixels[i] >> 24;
        if (alpha == 0) continue;
        // 255 / alpha as a 16-bit fraction: for alpha 128 it is 130560, which brings a channel of
        // 128 back to 255.
        const uint32_t share = (255 << 16) / alpha;
        for (int channel = 0; channel < 3; ++channel)
            bytes[4 * i + channel] =
                uint8_t(std::min(255u, ((pixels[i] >> (16 - 8 * channel) & 255) * share + 32768) >> 16));
        bytes[4 * i + 3] = uint8_t(alpha);
    }
    return bytes;
}

Path Canvas::letters(const std::string& text, double size, Face face) {
    // Glyphs are taken once, large and unhinted, and scaled: that is quick, and the same on every machine.
    constexpr double takenAt = 256;
    static std::mutex oneAtATime;
    // The context below is shared by all calls, and its font and path change with each.
    const std::lock_guard lock(oneAtATime);
    // An endless surface, since Cairo leaves out letters that lie far outside.
    static cairo_t* const type = cairo_create(cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr));

    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_set_font_options(type, options);
    cairo_font_options_destroy(options);
    cairo_select_font_face(type,
                           face == Face::Serif ? "Noto Serif CJK SC" : "Noto Sans CJK SC",
                           CAIRO_FONT_SLANT_NORMAL,
                           CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(type, takenAt);
    // Drops the outlines of the last call, so that the text starts at the origin, with its
    // baseline at y = 0.
    cairo_new_path(type);
    cairo_text_path(type, text.c_str());

    Path path;
    cairo_path_t* outlines = cairo_copy_path(type);
    for (int i = 0; i < outlines->num_data; i += outlines->data[i].header.length) {
        const cairo_path_data_t* step = &outlines->data[i];
        // Entry 0 of a step is its header, so the points count from 1. A size of 64 scales them by
        // 0.25.
        const auto point = [&](int n) { return Point{step[n].point.x, step[n].point.y} * (size / takenAt); };
        switch (step->header.type) {
        case CAIRO_PATH_MOVE_TO:
            path.move(point(1));
            break;
        case CAIRO_PATH_LINE_TO:
            path.line(point(1));
            break;
        case CAIRO_PATH_CURVE_TO:
            path.curve(point(1), point(2), point(3));
            break;
        case CAIRO_PATH_CLOSE_PATH:
            path.close();
            break;
        }
    }
    // Cairo ends a text with a move to where the next letter would start. Such moves draw nothing
    // and are taken off below; a text of spaces leaves an empty path.
    cairo_path_destroy(outlines);
    while (!path.steps.empty() && path.steps.back().kind == Path::Step::Move) path.steps.pop_back();
    return path;
}
