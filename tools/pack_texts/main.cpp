// Merges the texts, which are written by topic with all languages side by side, into one file a language.

#include "Utility/FormatText.h"
#include "engine/files.h"

#include <fmt/format.h>
#include <tinyxml2.h>

#include <array>
#include <map>

namespace {

constexpr auto usage = R"(usage: pack_texts FOLDER FILE...

Merges files of the form <texts><text key="word_ok" en="OK" zh="确定"/>...</texts> into
FOLDER/lang/en/local_string.xml and FOLDER/lang/zh/local_string.xml. A line break is written \n.

Fails, and writes nothing, when a text lacks a language, is too long for the game, or asks for other values
in one language than in the other. Of a repeated key the first text counts.
)";

// Each name serves as the attribute to read and as the folder to write. The first language is the
// measure for the values that the others take, and the wordings of a Text stand in this same
// order.
constexpr std::array languages{"en", "zh"};
// Counted in bytes, not characters: most Chinese characters take three in UTF-8, so 682 of them
// fill 2046.
constexpr std::size_t longestText = 2047; // the game cuts what is longer

struct Text {
    std::string place; // file and line
    std::array<std::string, languages.size()> wordings;
};

// Gathers the texts of all files first and writes afterwards. Faults are printed and remembered in
// failed instead of thrown, so one run shows those of every file. The caller has to look at failed
// between the last read and write.
class TextPacker {
public:
    void read(const std::string& path) {
        tinyxml2::XMLDocument document;
        if (document.LoadFile(path.c_str()) != tinyxml2::XML_SUCCESS) return fail(path, document.ErrorStr());
        if (!document.RootElement()) return fail(path, "there is no <texts> in it");
        for (auto* element = document.RootElement()->FirstChildElement(); element;
             element = element->NextSiblingElement()) {
            add(*element, fmt::format("{}:{}", path, element->GetLineNum()));
        }
    }

    void write(const std::string& folder) {
        for (std::size_t language = 0; language < languages.size(); ++language) {
            tinyxml2::XMLPrinter printer;
            printer.PushDeclaration(R"(xml version="1.0" encoding="UTF-8")");
            printer.OpenElement("resources");
            // The map is sorted by key, so the order of the files on the command line does not
            // change the order of the output.
            for (const auto& [key, text] : texts) {
                printer.OpenElement("string");
                printer.PushAttribute("name", key.c_str());
                printer.PushText(text.wordings[language].c_str());
                printer.CloseElement();
            }
            printer.CloseElement();

            const std::string path = fmt::format("{}/lang/{}/local_string.xml", folder, languages[language]);
            // A failure here does not keep the next language from being written, but it still sets
            // failed.
            if (!Files::writeSafely(path, printer.CStr())) fail(path, "cannot be written");
        }
    }

    bool failed = false;

private:
    // Stores the text only after all its languages have passed, so a faulty one leaves nothing
    // behind. An empty wording is accepted; only a missing attribute counts as a lack.
    void add(const tinyxml2::XMLElement& element, const std::string& place) {
        const char* key = element.Attribute("key");
        if (element.Name() != std::string_view("text") || !key || !*key) {
            return fail(place, "expected a <text> with a key");
        }

        Text text{place};
        for (std::size_t language = 0; language < languages.size(); ++language) {
            const char* wording = element.Attribute(languages[language]);
            if (!wording) return fail(place, fmt::format("'{}' lacks {}", key, languages[language]));
            text.wordings[language] = wording;
            if (text.wordings[language].size() > longestText) {
                return fail(place, fmt::format("'{}' is longer than {} bytes", key, longestText));
            }

            // The first round compares English with itself. It has to come first, because
            // wordings[0] is filled there and the later rounds measure against it.
            const std::string wanted = formatSignature(text.wordings[0]), found = formatSignature(wording);
            if (found != wanted) {
                return fail(place,
                            fmt::format("'{}' takes the values ({}) in {} but ({}) in {}",
                                        key,
                                        wanted,
                                        languages[0],
                                        found,
                                        languages[language]));
            }
        }

        // try_emplace leaves the earlier text as it is, and its place goes into the warning. This
        // does not set failed, so the run can still succeed. A repeated text has been checked like
        // any other by now.
        if (const auto [first, isNew] = texts.try_emplace(key, std::move(text)); !isNew) {
            fmt::print(
                stderr, "{}: warning: '{}' is left out; it stands in {}\n", place, key, first->second.place);
        }
    }

    void fail(const std::string& place, const std::string& reason) {
        fmt::print(stderr, "{}: error: {}\n", place, reason);
        failed = true;
    }

    std::map<std::string, Text> texts;
};

} // namespace

int main(int argc, char** argv) {
    const bool wantsHelp = argc == 2 && argv[1] == std::string_view("--help");
    if (wantsHelp || argc < 3) {
        std::fputs(usage, wantsHelp ? stdout : stderr);
        return wantsHelp ? 0 : 2;
    }

    TextPacker packer;
    for (int i = 2; i < argc; ++i) packer.read(argv[i]);
    // One fault in any file keeps both languages from being written. The exit code asks failed
    // once more, since write can set it too.
    if (!packer.failed) packer.write(argv[1]);
    return packer.failed ? 1 : 0;
}
