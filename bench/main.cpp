// Runs each row in a process of its own, with an empty writable folder: its singletons are fresh, it may
// launch the game, and no row's memory is another's.
#include "engine/files.h"
#include "engine/log_file.h"

#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>
#include <iterator>
#include <sstream>

namespace {

// One line a row, and no heading: the rows of many processes make one table.
struct RowReporter : benchmark::ConsoleReporter {
    explicit RowReporter(std::size_t nameWidth = 0) : ConsoleReporter(OO_None) {
        name_field_width_ = nameWidth;
        // Marked as printed already, or the base class would put its column heading above the
        // first row of every process.
        printed_header_ = true;
    }
    // The base class would print the machine's details here and set the name width anew from the
    // one row it runs; true lets the run go on.
    bool ReportContext(const Context&) override { return true; }
};

void setOption(std::string option) {
    char* words[] = {program_invocation_name, option.data()};
    int count = std::size(words);
    benchmark::Initialize(&count, words);
}

// In list mode the library writes one name a line to the reporter's stream, by the filter main was
// given. They are split at blanks, so a row's name must hold none.
std::vector<std::string> chosenRows() {
    std::stringstream lines;
    RowReporter lister;
    lister.SetOutputStream(&lines);
    setOption("--benchmark_list_tests=true");
    benchmark::RunSpecifiedBenchmarks(&lister);
    // The forked children inherit this flag; left on, they would list their row instead of running
    // it.
    setOption("--benchmark_list_tests=false");
    return {std::istream_iterator<std::string>(lines), {}};
}

bool runApart(const std::string& row, std::size_t nameWidth) {
    std::string folder = std::filesystem::temp_directory_path() / "game-bench-XXXXXX";
    if (!mkdtemp(folder.data())) return false;

    const pid_t child = fork();
    if (child == 0) {
        Files::setWritableFolder(folder);
        keepLogIn(folder + "/log");
        RowReporter reporter(nameWidth);
        // Anchored at both ends, so that a row whose name is part of another's does not run that
        // one too.
        benchmark::RunSpecifiedBenchmarks(&reporter, '^' + row + '$');
        // _Exit runs no destructors and flushes nothing, so the output has to be written out
        // first.
        std::fflush(nullptr);
        std::_Exit(0);
    }
    // Stays -1 when the fork fails, which counts as not ended. A row that reports an error by
    // SkipWithError still exits with 0.
    int status = -1;
    if (child > 0) waitpid(child, &status, 0);
    std::filesystem::remove_all(folder);
    return status == 0;
}

} // namespace

int main(int argc, char** argv) {
    // Read before Initialize, which takes the flags it knows out of argv.
    const bool onlyLists = std::any_of(
        argv, argv + argc, [](std::string_view word) { return word.starts_with("--benchmark_list_tests"); });
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 2;
    if (onlyLists) return benchmark::RunSpecifiedBenchmarks() == 0;

    const std::vector<std::string> rows = chosenRows();
    std::size_t nameWidth = 0;
    for (const std::string& row : rows) nameWidth = std::max(nameWidth, row.size());

    bool allEnded = !rows.empty();
    for (const std::string& row : rows) {
        if (runApart(row, nameWidth)) continue;
        std::cout << row << " HAS NOT COME TO ITS END" << std::endl;
        allEnded = false;
    }
    return allEnded ? 0 : 1;
}
