// What is drawn from: textures, and the frames that are cut from them. One pixel is one point.
#pragma once

#include "engine/image.h"
#include "engine/object.h"

#include <string>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

// Keeps its pixels, and hands them to the renderer when it is first drawn: logic needs no renderer.
class Texture : public Object {
public:
    static Texture* create(Image image);

    const Image& getImage() const { return image; }
    Size getSize() const { return {float(image.width), float(image.height)}; }

    bool smooth = true; // else the nearest pixel

    // For the screen, before its renderer goes: each texture hands its pixels over anew when it is next
    // drawn.
    static void withdrawAll();

private:
    friend class Canvas;

    explicit Texture(Image image);
    ~Texture() override;

    // Not every renderer has shaders, so grey pixels, and those for multiplying, are copies made when needed.
    SDL_Texture* uploaded(SDL_Renderer* renderer, bool grey, bool multiplies);
    void withdraw();

    Image image;
    std::optional<SDL_Texture*> uploads[2][2]; // by grey and multiplies; null where the renderer refused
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
