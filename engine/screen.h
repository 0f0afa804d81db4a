// Where the frames go: a window, or a picture in memory. While neither is open the game runs without being
// drawn.
#pragma once

#include "engine/image.h"

class Node;
struct SDL_Renderer;
struct SDL_Window;

namespace Screen {

// Both answer false, with a log line, when it cannot be had. Sizes are pixels; a window without one gets what
// suits the display.
bool openWindow(const std::string& title, Size size);
bool openOffscreen(Size size);
void close();

SDL_Window* window();     // for the host; null without one
SDL_Renderer* renderer(); // null while nothing is open
Size size();              // which a resize changes, and the design size not: bars fill what is left

// From the window's coordinates, as its events give them, to the world's.
Point toWorld(Point inWindow);

void show(Node* root);     // draws it into the window: the director's presenter
Image capture(Node* root); // draws it and reads the pixels back; opens the offscreen kind if nothing is open

// Draws a node with all below it, where its position puts it, into a clear picture of that size: one pixel a
// point.
Image render(Node* node, Size size);

} // namespace Screen
