#include "Utility/LocalLanguage.h"

#include "Utility/ConfReader.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"

#include <unordered_map>

namespace {

constexpr std::size_t longestEntry = 2047; // in bytes; of a key too
constexpr auto englishFile = "lang/en/local_string.xml";
constexpr auto chineseFile = "lang/zh/local_string.xml";

std::string unescape(std::string_view written) {
    std::string text;
    for (std::size_t i = 0; i < written.size(); ++i) {
        if (written[i] != '\\') {
            text += written[i];
        } else if (++i < written.size()) {
            const char letter = written[i];
            text += letter == 'n' ? '\n' : letter == 'r' ? '\r' : letter == 't' ? '\t' : letter;
        }
    }
    return text;
}

class LocalString {
public:
    bool loadFromFile(const std::string& path) {
        constexpr TableMessages messages{
            "LocalString::loadFromFile xmlParseDoc LocalString:.xml failded",
            "LocalString::loadFromFile xmlDocGetRootElement partner.xml failded"};
        return loadTable(path, false, messages, [&](ConfReader root) {
            for (ConfReader entry : root.children("string")) {
                texts[entry.get<Str<longestEntry>>("name")] =
                    unescape(entry.content().substr(0, longestEntry));
            }
            return true;
        });
    }

    const std::string* getString(std::string_view key) const {
        const auto found = texts.find(key);
        return found != texts.end() ? &found->second : nullptr;
    }

    void unload() { texts.clear(); }

private:
    // Lets a view be looked up without making a string of it.
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    std::unordered_map<std::string, std::string, Hash, std::equal_to<>> texts;
};

LocalString& table() {
    static auto& texts = *new LocalString;
    return texts;
}

const std::string& noText() {
    static const auto& empty = *new std::string;
    return empty;
}

} // namespace

void LocalLanguage::loadLocalString() {
    const std::string file = getFileWithCurLang();
    const auto read = [](const std::string& path) { return table().loadFromFile(path); };
    if (!Files::load(Files::exists(file) ? file : chineseFile, read)) logLine("Load local setting error!");
}

void LocalLanguage::unLoadLocalString() { table().unload(); }

std::string LocalLanguage::getFileWithCurLang() {
    const Device::Language language = Device::language();
    if (language == Device::Language::english) return englishFile;
    return language == Device::Language::chinese ? chineseFile : "";
}

const std::string& LocalLanguage::getLocalString(std::string_view key) {
    const std::string* text = table().getString(key);
    if (!text && !key.empty()) logLine("The text %s is missing", std::string(key).c_str());
    return text ? *text : noText();
}

const std::string& LocalLanguage::getLocalString(const char* key) {
    return key ? getLocalString(std::string_view(key)) : noText();
}
