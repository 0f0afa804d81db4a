/*
 * Uses a run-time cast to pass a page request to panels that accept one.
 */
#include "Community/RoutedPanel.h"

#include "engine/node.h"

void RoutedPanel::turnTo(Node* panel, Page page) {
    if (auto* routed = dynamic_cast<RoutedPanel*>(panel)) routed->showPage(page);
}
