// Nodes that show a picture. Names are looked up as in pictures.h: for a missing one a factory answers null,
// and a setter keeps the old picture.
#pragma once

#include "engine/canvas.h"
#include "engine/node.h"
#include "engine/texture.h"

// As large as its frame; tinted by its colour.
class Sprite : public Node {
public:
    Sprite() { anchor = Anchor::centre; }
    static Sprite* create() { return new Sprite; }
    static Sprite* create(const std::string& picture);
    static Sprite* create(const std::string& picture, Rect part); // from the picture's upper left
    static Sprite* create(SpriteFrame* frame);
    static Sprite* create(Texture* texture, Rect rect);

    // Each sets the content size too. Setting that afterwards changes the box, not the picture.
    bool setPicture(const std::string& picture);
    void setFrame(SpriteFrame* frame); // null changes nothing

    SpriteFrame* getFrame() const { return frame; }
    Texture* getTexture() const;

    bool flipX = false, flipY = false;
    bool grey = false;
    Blend blend = Blend::normal;

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<SpriteFrame> frame;
};

// A picture of any content size: the corners stay as they are, the edges and the middle stretch.
class NinePatch : public Node {
public:
    NinePatch() { anchor = Anchor::centre; }
    static NinePatch* create() { return new NinePatch; }

    // `source` is the part of the picture to use, `middle` the part of that which stretches, both from the
    // upper left. Left empty, they are the whole and its middle third. It starts as large as the source.
    static NinePatch* create(const std::string& picture, Rect source = {}, Rect middle = {});
    static NinePatch* create(SpriteFrame* frame, Rect source = {}, Rect middle = {});

    // Both keep the content size, unless there was none.
    bool setPicture(const std::string& picture, Rect source = {}, Rect middle = {});
    void setFrame(SpriteFrame* frame, Rect source = {}, Rect middle = {});
    SpriteFrame* getFrame() const { return frame; }
    Size getNaturalSize() const { return source.size(); }

    bool grey = false;

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<SpriteFrame> frame;
    Rect source, middle;
};
