// What is to be drawn: the descriptions of assets/pictures with their families spelled out.
// assets/pictures/README.md explains how they are written.
#pragma once

#include "recipe.h"

#include <filesystem>
#include <set>

struct Picture {
    Recipe recipe;
    std::string origin; // file and line of its description
};

using Pictures = std::map<std::string, Picture>;

struct Catalogue {
    Pictures pictures;
    std::map<std::string, Pictures> sheets;
    std::map<std::string, Recipe> shapes; // each part of a shape is a layer
    std::vector<std::string> undescribed; // names in use that only got a labelled default

    // Throws, naming file and line, when a description is wrong.
    static Catalogue read(const std::filesystem::path& descriptions,
                          const std::filesystem::path& tables,
                          const std::set<std::string>& namesInUse,
                          bool chinese);
};
