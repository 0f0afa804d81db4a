// For tests that bring a small layout of their own.
#pragma once

#include "engine/layout_file.h"
#include "tests/support/Sandbox.h"

inline void writeLayout(const std::string& file, std::string_view xml) {
    writeFile(file, LayoutNode::fromXml(xml).value().pack());
}
