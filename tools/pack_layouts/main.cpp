// Packs each Folder/Name.xml into Folder/Name.ccbi. Styles and named values are filled in here, so the game's
// reader knows nothing of them.

#include "engine/files.h"
#include "engine/layout_file.h"

#include <fmt/format.h>

#include <filesystem>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// Read before the layouts and passed over among them, as it is not packed itself.
constexpr auto stylesFile = "styles.xml";

// A file that cannot be read is parsed as empty text. The error carries no path; main puts it in
// front.
LayoutNode readSource(const fs::path& path) {
    std::string error;
    const auto layout = LayoutNode::fromXml(Files::readPath(path).value_or(""), &error);
    if (!layout) throw std::runtime_error(error);
    return *layout;
}

// Filled once by read and then only looked up by apply. Both maps hold entries that are already
// resolved.
class Styles {
public:
    // A style may use those that stand before it.
    void read(const LayoutNode& sheet) {
        // A copy, since the id is taken out and the styles are filled in while the sheet stays as
        // it is.
        for (LayoutNode entry : sheet.children) {
            const std::string id = entry.properties["id"];
            // Without this every node that uses the style would inherit its id.
            entry.properties.erase("id");
            // Resolving an entry before it is stored means that a style never refers to another
            // one later, so using it takes a single step. A style that names a later one throws.
            apply(entry);
            // The key includes the dollar sign, so a property's text can be looked up as it
            // stands.
            if (entry.kind == "value") values["$" + id] = entry.properties["is"];
            else styles[id] = entry;
        }
    }

    // What the node says itself wins, then the first of its styles; their children come before its own.
    void apply(LayoutNode& node) const {
        // Runs before the styles add their children, which read has resolved already.
        for (LayoutNode& child : node.children) apply(child);
        for (auto& [name, value] : node.properties) {
            // A name must make up the whole value; it is not replaced in the middle of one. Text
            // is exempt, so it may begin with a dollar sign.
            if (value.starts_with('$') && name != "text") value = lookUp(values, value);
        }
        // Takes the property out of the node, so it is not packed, while its text lives on in the
        // handle.
        if (const auto named = node.properties.extract("style")) {
            std::istringstream ids(named.mapped());
            for (std::string id; ids >> id;) {
                const LayoutNode& style = lookUp(styles, id);
                // Inserting leaves keys that exist alone. If both styles of "a b" set a width,
                // that of a stays, unless the node has its own.
                node.properties.insert(style.properties.begin(), style.properties.end());
                // Each style goes to the front, so with "a b" the children of b come first, then
                // those of a, then the node's own.
                node.children.insert(node.children.begin(), style.children.begin(), style.children.end());
            }
        }
    }

private:
    template <class T> static const T& lookUp(const std::map<std::string, T>& known, const std::string& id) {
        const auto found = known.find(id);
        if (found == known.end()) throw std::runtime_error(fmt::format("{} has no \"{}\"", stylesFile, id));
        return found->second;
    }

    std::map<std::string, LayoutNode> styles;
    std::map<std::string, std::string> values;
};

} // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        fmt::print(
            "pack_layouts SOURCE_FOLDER RESOURCE_FOLDER\nPacks every layout's XML into its .ccbi file.\n");
        return argc == 2 && argv[1] == std::string_view("--help") ? 0 : 2;
    }
    const fs::path sources = argv[1], resources = argv[2];

    // Follows the file being worked on, so that the handler at the end can name it.
    fs::path current = sources / stylesFile;
    try {
        Styles styles;
        styles.read(readSource(current));
        for (const auto& entry : fs::recursive_directory_iterator(sources)) {
            current = entry.path();
            if (current.extension() != ".xml" || current == sources / stylesFile) continue;
            LayoutNode layout = readSource(current);
            styles.apply(layout);
            // Keeps the folders: Folder/Name.xml below the sources becomes Folder/Name.ccbi below
            // the resources.
            const fs::path packed =
                (resources / current.lexically_relative(sources)).replace_extension(".ccbi");
            const std::string bytes = layout.pack();
            // A file whose bytes are the same is not written again. A missing one compares as
            // different and is written.
            if (Files::readPath(packed) != bytes && !Files::writeSafely(packed, bytes))
                throw std::runtime_error("cannot write " + packed.string());
        }
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}: {}\n", current.string(), error.what());
        return 1;
    }
}
