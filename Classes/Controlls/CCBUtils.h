// Widgets in place of a layout's placeholders. Each takes its placeholder's place, size, z-order and tag, and
// removes it.
#pragma once

#include "Controlls/QzListScrollView.h"
#include "Controlls/QzListView.h"
#include "engine/progress.h"

class QzDownButton;

namespace CCBUtils {

Progress* createProcess(Sprite* sprite); // a bar of its picture that grows from the left; at 0 %
QzDownButton*
createDownButton(const std::string& normal, const std::string& light, int priority, Node* placeholder);

QzListView* createListView(int priority, Node* placeholder);
QzScrollView* createScrollView(int priority, Node* placeholder);
QzListScrollView* createListScrollView(int priority, Node* placeholder);

// Pages of cells which the creator places itself, in the space of the whole container.
QzListScrollView* createHorizontalListScrollView(
    int priority, Node* placeholder, int count, int columns, int rows, ScrollViewChildCreator* creator);
void resetHorizontalListScrollView(
    QzListScrollView* view, Node* layer, int count, int columns, int rows, ScrollViewChildCreator* creator);

} // namespace CCBUtils
