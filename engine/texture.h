// What is drawn from: textures, and the frames that are cut from them. One pixel is one point.
#pragma once

#include "engine/image.h"
#include "engine/object.h"

#include <string>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

// Hands its pixels to the renderer when it is first drawn: logic needs no renderer.
class Texture : public Object {
public:
    static Texture* create(Image image);

    // Decodes the file only when its pixels are needed, and lets go of them once the renderer has them. Null,
    // and a log line, for what is no picture.
    static Texture* load(const std::string& file);

    const Image& getImage() const; // from then on it keeps them: who asks once will ask again
    Size getSize() const { return size; }

    void prepare(); // does now what its first drawing would have to do; nothing without a renderer

    bool smooth = true; // else the nearest pixel

    // For the screen, before its renderer goes: each texture hands its pixels over anew when it is next
    // drawn.
    static void withdrawAll();

private:
    friend class Canvas;

    Texture(Size size, std::string file, Image image);
    ~Texture() override;

    Image decoded() const;

    // Not every renderer has shaders, so grey pixels, and those for multiplying, are copies made when needed.
    SDL_Texture* uploaded(SDL_Renderer* renderer, bool grey, bool multiplies);
    void withdraw();

    const Size size;
    const std::string file;                    // its full path
    mutable Image image;                       // empty while only the file has the pixels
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
