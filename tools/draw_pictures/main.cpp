// Draws the game's pictures and sheets from their descriptions, and only those whose description has changed.
#include "chance.h"
#include "output.h"
#include "shapes.h"
#include "sources.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <functional>
#include <iostream>
#include <thread>

namespace fs = std::filesystem;

namespace {
constexpr auto usage = R"(Usage: draw_pictures [OPTION]... DESCRIPTIONS RESOURCES
Draws what the XML files in the folder DESCRIPTIONS describe into the folder RESOURCES, and what differs in
Chinese once more into its folder lang/zh.

  --tables FOLDER  the expanded tables: for families with rows="…", and for the names in them; in Chinese those in
                   its folder zh
  --names FOLDER   layouts or sources in which pictures are named; may be repeated
  --record FILE    remembers what was drawn, so that the next run draws only what has changed
)";

struct Options {
    fs::path descriptions, resources, tables, record;
    std::vector<fs::path> nameFolders;
};

// One drawing task. All its files share a fingerprint, and `frames` tells how long it may take.
// `draw` only refers to its pictures, so the catalogue must outlive the job. An empty `failure`
// means that nothing went wrong.
struct Job {
    std::vector<std::string> files;
    uint64_t fingerprint;
    size_t frames;
    std::function<void()> draw;
    std::string failure;
};

using Record = std::map<std::string, uint64_t>; // the fingerprint that each file was drawn with

bool readOptions(std::vector<std::string> words, Options& options) {
    // Options come in pairs before the two folders, so pairs are taken off until at most two words
    // remain. An odd number of words leaves one and is refused.
    for (; words.size() > 2; words.erase(words.begin(), words.begin() + 2)) {
        // The tables name pictures too, so their folder is also searched for names.
        if (words[0] == "--tables") options.nameFolders.push_back(options.tables = words[1]);
        else if (words[0] == "--names") options.nameFolders.push_back(words[1]);
        else if (words[0] == "--record") options.record = words[1];
        else return false;
    }
    if (words.size() != 2 || words[0].starts_with("--")) return false;
    options.descriptions = words[0];
    options.resources = words[1];
    return true;
}

Catalogue readCatalogue(const Options& options, bool chinese) {
    std::set<std::string> names;
    for (const fs::path& folder : options.nameFolders) names.merge(namesUsedIn(folder));
    // Particle files end like sheets, and are written by hand in the folder next to ours.
    std::erase_if(names, [&](const std::string& name) {
        return fs::exists(options.descriptions / "../particles" / name);
    });
    return Catalogue::read(options.descriptions, options.tables, names, chinese);
}

// Each goes into the folder, which counts from the resources.
std::vector<Job>
jobsFor(const Catalogue& catalogue, const fs::path& resources, const std::string& folder = "") {
    // The program's own file is part of each fingerprint, so that a newly built painter draws
    // everything again.
    const std::string painters = std::to_string(hashOf(contentsOf("/proc/self/exe") + figureShapesWritten()));
    const auto written = [](const Picture& picture) {
        return picture.recipe.written() + shapesWritten(picture.recipe);
    };

    std::vector<Job> jobs;
    for (const auto& [name, frames] : catalogue.sheets) {
        std::string all = painters;
        // The names of the frames count as well, since they are written into the sheet.
        for (const auto& [frameName, picture] : frames) all += frameName + written(picture);
        const std::string sheet = folder + name, texture = fs::path(sheet).replace_extension(".frames");
        jobs.push_back({{sheet, texture},
                        hashOf(all),
                        frames.size(),
                        std::bind(writeSheet, resources / sheet, resources / texture, std::cref(frames))});
    }
    // Neither name nor folder goes into the fingerprint; drawAll relies on this when it compares
    // the two languages.
    for (const auto& [name, picture] : catalogue.pictures)
        jobs.push_back({{folder + name},
                        hashOf(painters + written(picture)),
                        1,
                        std::bind(writePicture, resources / folder / name, std::cref(picture))});
    return jobs;
}

void runOnAllCores(std::vector<Job*> jobs) {
    std::ranges::stable_sort(jobs, std::greater{}, &Job::frames); // so that no long one is left for the end
    // Each index is handed out once, so no two threads touch the same job and its failure needs no
    // lock. The workers are declared after the counter and so are joined before it goes.
    std::atomic<size_t> next = 0;
    // hardware_concurrency may answer 0 when it does not know.
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& worker : workers) {
        worker = std::jthread([&] {
            for (size_t index = next++; index < jobs.size(); index = next++) {
                // An exception that left the thread would end the whole program; this way the
                // other jobs go on.
                try {
                    jobs[index]->draw();
                } catch (const std::exception& error) {
                    jobs[index]->failure = error.what();
                }
            }
        });
    }
}

// Each line is a fingerprint, a space and a name, which may itself contain spaces. A file that is
// not there gives an empty record, and then everything is due.
Record readRecord(const fs::path& file) {
    Record record;
    std::ifstream in(file);
    uint64_t fingerprint = 0;
    for (std::string name; in >> fingerprint >> std::ws && std::getline(in, name);)
        record[name] = fingerprint;
    return record;
}

bool drawAll(const Options& options) {
    const Catalogue catalogue = readCatalogue(options, false), chinese = readCatalogue(options, true);
    // Stands before jobsFor, whose fingerprints take in the shapes written out.
    useShapes(catalogue.shapes);
    std::vector<Job> jobs = jobsFor(catalogue, options.resources);
    Record english;
    // Keyed by the path that the Chinese counterpart would have, so that the loop below keeps only
    // what differs. A name that exists only in Chinese finds 0 here and is kept too.
    for (const Job& job : jobs) english["lang/zh/" + job.files.front()] = job.fingerprint;
    for (Job& job : jobsFor(chinese, options.resources, "lang/zh/"))
        if (english[job.files.front()] != job.fingerprint) jobs.push_back(std::move(job));

    Record record = readRecord(options.record);
    // These point into `jobs`, which must not grow from here on.
    std::vector<Job*> due;
    for (Job& job : jobs) {
        const auto upToDate = [&](const std::string& file) {
            return record[file] == job.fingerprint && fs::exists(options.resources / file);
        };
        if (!std::ranges::all_of(job.files, upToDate)) due.push_back(&job);
        // Whatever is described leaves the record, drawn or not, so that only obsolete files
        // remain in it. Among them is a Chinese picture that has become the same as the English
        // one.
        for (const std::string& file : job.files) record.erase(file);
    }
    for (const auto& [obsolete, fingerprint] : record)
        if (staysInside(obsolete)) fs::remove(options.resources / obsolete);

    runOnAllCores(due);

    // Opened only after the drawing, so a run that is broken off before leaves the old record as
    // it was.
    std::ofstream newRecord(options.record);
    // A set, so that a message that both languages give is printed once.
    std::set<std::string> failures;
    for (const Job& job : jobs) {
        if (!job.failure.empty()) failures.insert(job.failure);
        // A failed job is recorded with 0, which does not match its fingerprint, so the next run
        // tries it again.
        for (const std::string& file : job.files)
            newRecord << (job.failure.empty() ? job.fingerprint : 0) << ' ' << file << '\n';
    }
    for (const std::string& failure : failures) std::cerr << "draw_pictures: " << failure << '\n';

    if (!due.empty())
        std::cout << "Drew " << due.size() << " of " << jobs.size() << " pictures and sheets.\n";
    if (!catalogue.undescribed.empty()) {
        std::cout << "Not yet described in assets/pictures:";
        for (const std::string& name : catalogue.undescribed) std::cout << ' ' << name;
        std::cout << '\n';
    }
    return failures.empty();
}
} // namespace

// Answers 0 when all went well, 1 when something could not be read or drawn, and 2 when the words
// on the command line make no sense.
int main(int count, char** words) {
    if (count == 2 && words[1] == std::string("--help")) {
        std::cout << usage;
        return 0;
    }
    Options options;
    if (!readOptions({words + 1, words + count}, options)) {
        std::cerr << usage;
        return 2;
    }
    try {
        return drawAll(options) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "draw_pictures: " << error.what() << '\n';
        return 1;
    }
}
