// Expands the table sources and packs each into the ".dat" file that the game reads.
#include "Expander.h"
#include "Utility/Deployment.h"
#include "Utility/XmlTrailer.h"
#include "engine/files.h"

#include <fmt/format.h>
#include <set>

namespace fs = std::filesystem;

namespace {

constexpr auto usage = R"(usage: pack_tables SOURCES DEPLOYMENT PLAIN PACKED

Expands every SOURCES/*.xml, which may use the lists and templates of SOURCES/shared/*.xml.
Writes PLAIN/*.xml to be read by people and tools, and PACKED/*.dat for the game, sealed with
the salt of the file DEPLOYMENT.
)";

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

void pack(const fs::path& sources, const fs::path& plain, const fs::path& packed) {
    const fs::path sharedFolder = sources / "shared";
    const auto shared = fs::exists(sharedFolder) ? xmlFilesIn(sharedFolder) : std::set<fs::path>{};

    for (const fs::path& source : xmlFilesIn(sources)) {
        Expander expander;
        for (const fs::path& file : shared) expander.expandFile(file);
        const std::string text = expander.expandFile(source);

        write(plain / source.filename(), text);
        write(packed / source.filename().replace_extension(".dat"), XmlEncrypt::withTrailer(text));
    }
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 5) {
        const bool asked = argc == 2 && argv[1] == std::string_view("--help");
        fmt::print(asked ? stdout : stderr, usage);
        return asked ? 0 : 2;
    }
    try {
        if (!Deployment::load(argv[2])) throw std::runtime_error(fmt::format("{} gives no salt", argv[2]));
        pack(argv[1], argv[3], argv[4]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "pack_tables: {}\n", error.what());
        return 1;
    }
}
