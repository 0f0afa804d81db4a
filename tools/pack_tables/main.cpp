// Expands the table sources in both languages, and packs each into the ".dat" files that the game reads.
#include "Expander.h"
#include "Languages.h"
#include "Utility/Deployment.h"
#include "Utility/XmlTrailer.h"
#include "engine/files.h"

#include <fmt/format.h>
#include <set>

namespace fs = std::filesystem;

namespace {

constexpr auto usage = R"(usage: pack_tables SOURCES DEPLOYMENT PLAIN RESOURCES

Expands every SOURCES/*.xml, which may use the lists and templates of SOURCES/shared/*.xml.
Writes PLAIN/*.xml and PLAIN/zh/*.xml to be read by people and tools, and for the game
RESOURCES/config_dat/*.dat and RESOURCES/lang/zh/config_dat/*.dat, sealed with the salt of the
file DEPLOYMENT.

Fails when texts lack their Chinese, and names them.
)";

// Sorted by path, since a directory is listed in no certain order, and what one shared file
// defines is known only to those expanded after it.
std::set<fs::path> xmlFilesIn(const fs::path& folder) {
    std::set<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() == ".xml") files.insert(entry.path());
    }
    return files;
}

void write(const fs::path& path, std::string_view bytes) {
    if (!Files::writeSafely(fs::absolute(path), bytes))
        throw std::runtime_error("cannot write " + path.string());
}

void pack(const fs::path& sources, const fs::path& plain, const fs::path& resources) {
    const fs::path sharedFolder = sources / "shared";
    const auto shared = fs::exists(sharedFolder) ? xmlFilesIn(sharedFolder) : std::set<fs::path>{};
    // Each source and language gets an Expander of its own, which reads the shared files first for
    // their lists and templates. So nothing that one source defines reaches another.
    const auto expand = [&](const fs::path& source, bool chinese) {
        Expander expander(chinese);
        for (const fs::path& file : shared) expander.expandFile(file);
        return expander.expandFile(source);
    };

    // Gathered over all sources, so that one run names every text without Chinese. The tables are
    // written even then, and the throw comes last. Languages that differ in structure stop the run
    // at once, before that table is written.
    std::string complaints;
    for (const fs::path& source : xmlFilesIn(sources)) {
        const std::string english = expand(source, false), chinese = expand(source, true);
        for (const std::string& text : untranslatedTexts(source, english, chinese))
            complaints += fmt::format("\n{}: no Chinese for '{}'", source.string(), text);

        // From items.xml come the plain items.xml and the packed config_dat/items.dat.
        const fs::path table = source.filename(),
                       packed = "config_dat" / fs::path(table).replace_extension(".dat");
        write(plain / table, english);
        write(plain / "zh" / table, chinese);
        write(resources / packed, XmlEncrypt::withTrailer(english));
        write(resources / "lang/zh" / packed, XmlEncrypt::withTrailer(chinese));
    }
    if (!complaints.empty()) throw std::runtime_error(complaints);
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 5) {
        const bool asked = argc == 2 && argv[1] == std::string_view("--help");
        // The usage serves as the format string here, so a brace in it would have to be doubled.
        fmt::print(asked ? stdout : stderr, usage);
        return asked ? 0 : 2;
    }
    try {
        // Has to come before pack, which seals the tables with this salt.
        if (!Deployment::load(argv[2])) throw std::runtime_error(fmt::format("{} gives no salt", argv[2]));
        pack(argv[1], argv[3], argv[4]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "pack_tables: {}\n", error.what());
        return 1;
    }
}
