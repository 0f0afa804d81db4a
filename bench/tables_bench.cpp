// Loading all tables, against libxml2 alone reading and parsing the same files.
#include "ResourcesManager/GameData.h"
#include "bench/Bounds.h"
#include "engine/files.h"
#include "engine/log.h"

#include <libxml/parser.h>

namespace {

void parseOnly(const std::vector<std::string>& files) {
    for (const std::string& name : files) {
        const std::string bytes = Files::read(name).value_or("");
        const int size = static_cast<int>(bytes.rfind('>') + 1);
        xmlFreeDoc(xmlReadMemory(
            bytes.data(), size, nullptr, "UTF-8", XML_PARSE_RECOVER | XML_PARSE_NOBLANKS | XML_PARSE_NONET));
    }
}

// The two take turns, so that a busy machine slows both alike.
void LoadingAllTables(benchmark::State& state) {
    const std::vector<std::string> files = GameData::tableFiles();
    LogCapture log;
    double loading = 0, parsing = 0;
    for (auto _ : state) {
        bool loaded = false;
        const double seconds = secondsFor([&] { loaded = GameData::loadAllConf(); });
        const std::vector<std::string> lines = log.take();
        if (!loaded) return state.SkipWithError(lines.back().c_str());
        state.SetIterationTime(seconds);
        loading += seconds;
        parsing += secondsFor([&] { parseOnly(files); });
    }
    reportRatio(state, loading / parsing, 1.5);
}

} // namespace

BENCHMARK(LoadingAllTables)->UseManualTime()->Unit(benchmark::kMillisecond);
