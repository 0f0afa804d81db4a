/*
 * Lists the files of a folder, reads them whole and picks out the picture names quoted in them.
 * namesUsedIn() ties the other functions together: filesIn() finds the sources, contentsOf() loads
 * each, and staysInside() has the last word on a name.
 */
#include "sources.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

std::string contentsOf(const fs::path& file) {
    std::ostringstream contents;
    contents << std::ifstream(file, std::ios::binary).rdbuf();
    return std::move(contents).str();
}

std::vector<fs::path> filesIn(const fs::path& folder, const std::set<std::string>& endings) {
    std::vector<fs::path> files;
    if (!fs::is_directory(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (endings.contains(entry.path().extension())) files.push_back(entry.path());
    // The directory iterator promises no order, so sorting keeps the result the same from run to
    // run.
    std::ranges::sort(files);
    return files;
}

std::set<std::string> namesUsedIn(const fs::path& folder) {
    const auto inName = [](unsigned char letter) {
        return std::isalnum(letter) || std::string_view("_-./").find(letter) != std::string::npos;
    };
    std::set<std::string> names;
    for (const fs::path& file : filesIn(folder, {".xml", ".cpp", ".h"})) {
        const std::string text = contentsOf(file);
        // The closing quote belongs to the ending, so "gold.png.bak" is not found.
        for (const std::string_view ending : {".png\"", ".jpg\"", ".plist\""}) {
            // Each ending found is followed backwards to where the name begins, which must be
            // right after an opening quote.
            for (size_t dot = text.find(ending); dot != std::string::npos; dot = text.find(ending, dot + 1)) {
                size_t start = dot;
                while (start > 0 && inName(text[start - 1])) --start;
                // A format ("item_%d.png") or a mere ending ("_light.png") is no name.
                if (start == 0 || text[start - 1] != '"' ||
                    !std::isalpha(static_cast<unsigned char>(text[start])))
                    continue;
                // The 1 taken off leaves out the closing quote.
                const std::string name = text.substr(start, dot + ending.size() - 1 - start);
                if (staysInside(name)) names.insert(name);
            }
        }
    }
    return names;
}

bool staysInside(const std::string& name) {
    // Two dots are refused wherever they stand, even in the middle of a name.
    return !name.empty() && name[0] != '/' && name.find("..") == std::string::npos;
}
