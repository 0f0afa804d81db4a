// The things that landscapes are composed of, each in the colours of an hour or a season.
#pragma once

#include "canvas.h"
#include "chance.h"

struct Mood {
    Colour sky, mist, distance, summit, foot, ink, sun, leaves, blossom;

    static const Mood& named(const std::string& name); // throws when there is none
};

// A mountain whose foot is lost in mist. `nearness` goes from 0, a flat pale shape, to 1, with creases and
// moss.
struct Peak {
    Point foot;
    double halfWidth, height, nearness, seed;

    double ridgeAt(double x) const;
    void draw(Canvas& canvas, const Mood& mood) const;
};

void drawMist(Canvas& canvas, Colour colour, double y, double thickness, double seed);
void drawPine(Canvas& canvas, const Mood& mood, Point root, double height, double lean, Dice dice);
void drawBlossomTree(Canvas& canvas, const Mood& mood, Point root, double height, double lean, Dice dice);
void drawWillow(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice);
void drawSnag(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice); // a dead tree
void drawReeds(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice);
void drawBamboo(Canvas& canvas, const Mood& mood, Point root, double height, Dice dice);
void drawHall(Canvas& canvas, const Mood& mood, Point ground, double width, int storeys, double haze);
void drawBirds(Canvas& canvas, Colour colour, Point at, double size, Dice dice);
