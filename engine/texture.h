// What is drawn from: textures, and the frames that are cut from them. One pixel is one point.
#pragma once

#include "engine/image.h"
#include "engine/object.h"

#include <functional>
#include <string>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

// Knows where its pixels come from, and hands them to the renderer when it is drawn: logic needs neither. The
// renderer holds only so much, and what has not been drawn for the longest time makes room.
class Texture : public Object {
public:
    using Source = std::function<Image()>; // may be asked again and again

    static constexpr std::size_t renderersShare = 32 << 20; // bytes; more only where one frame shows more

    static Texture* create(Image image);
    static Texture* create(Size size, Source source); // what is of another size is cut or padded

    Image getImage() const;
    Size getSize() const { return size; }

    bool smooth = true; // else the nearest pixel

    static std::size_t bytesInRenderer();

    // For the screen, before its renderer goes: each texture hands its pixels over anew when it is next
    // drawn.
    static void withdrawAll();

private:
    friend class Canvas;

    Texture(Size size, Source source);
    ~Texture() override;

    // Not every renderer has shaders, so grey pixels, and those for multiplying, are copies made when needed.
    SDL_Texture* uploaded(SDL_Renderer* renderer, bool grey, bool multiplies);
    void withdraw();
    static void endDrawing(); // of one frame

    const Size size;
    const Source source;
    std::optional<SDL_Texture*> uploads[2][2]; // by grey and multiplies; null where the renderer refused
    std::uint64_t lastDrawn = 0;
};

class SpriteFrame : public Object {
public:
    static SpriteFrame* create(Texture* texture); // all of it; null for null
    static SpriteFrame* create(Texture* texture, Rect rect);

    Image getImage() const;             // at its full size
    SpriteFrame* part(Rect rect) const; // from the upper left of its full size

    // What is left of its full size, counted from there too.
    Rect untrimmed() const { return {trimmed.x, trimmed.y, rect.width, rect.height}; }

    // What to draw at this scale. From half its size down, smooth scaling skips pixels and shimmers: there
    // the answer is a smaller copy, made when first needed.
    const SpriteFrame& forScale(float scale) const;

    Ref<Texture> texture;
    Rect rect;     // in the texture, from its upper left
    Size fullSize; // with the clear border that was trimmed away
    Point trimmed; // how much of that border lay to the left, and above

private:
    mutable Ref<SpriteFrame> half;
};

// Frames to be shown in turn, by Act::animate().
struct Animation {
    std::vector<Ref<SpriteFrame>> frames;
    float delay = 0;            // of each
    bool restoresFirst = false; // in the end the sprite shows again what it showed before
};
