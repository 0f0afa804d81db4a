// The operator's notice, broken into lines:
//
//     <notice><PHASE fontSize="20" colorR="255" colorG="255" colorB="255"><LINE
//     text="Welcome"/></PHASE></notice>
#pragma once

#include "engine/geometry.h"

#include <optional>
#include <string>
#include <vector>

struct bulletin_text_node {
    Color color;
    int fontSize = 0;
    std::string text; // empty between two paragraphs
};

// Nothing when it is no XML.
std::optional<std::vector<bulletin_text_node>> readBulletin(std::string_view xml, float width);
