/*
 * Runs a program as a child process whose standard input and output are one socket, and exchanges
 * lines with it. Incoming bytes gather in unread until a line is complete; ask() writes one line
 * and takes the next as its answer. The child's id doubles as the state: it becomes -1 once
 * finish() has waited for it. DrivenGame's destructor runs before that of Process, so a game gets
 * its orderly end before killing is considered.
 */
#include "tests/support/DrivenGame.h"

#include "tests/support/Sandbox.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <sstream>

#include <poll.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

Process::Process(const std::string& program, const std::vector<std::string>& arguments) {
    const std::string path = programPath(program);
    std::vector<const char*> words{path.c_str()};
    // With an emulator, that is the program started, and the path becomes its first argument.
    if (const char* const emulator = std::getenv("EMULATOR")) words.insert(words.begin(), emulator);
    for (const std::string& argument : arguments) words.push_back(argument.c_str());
    words.push_back(nullptr);

    // A socket rather than pipes: writing to a program that has died is then no signal.
    int ends[2];
    // Both ends close on exec, but the copies made by dup2 do not, so the child keeps just its
    // standard streams.
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw std::runtime_error("No socket");
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
    const int error = posix_spawn(&id, words[0], &files, nullptr, const_cast<char**>(words.data()), environ);
    posix_spawn_file_actions_destroy(&files);
    // While this copy stayed open, reading would never see the end of the child's output.
    close(ends[1]);
    channel = ends[0];
    if (error) {
        // The destructor does not run for a constructor that throws, so the channel is closed
        // here.
        close(channel);
        throw std::runtime_error(path + " cannot be started");
    }
}

Process::~Process() {
    if (!isFinished()) {
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
    close(channel);
}

void Process::writeLine(const std::string& line) {
    const std::string bytes = line + '\n';
    EXPECT_EQ(send(channel, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size())) << line;
}

std::optional<std::string> Process::readLine() {
    while (unread.find('\n') == unread.npos) {
        pollfd ready{channel, POLLIN};
        char bytes[65536];
        const auto count = poll(&ready, 1, 120'000) > 0 ? read(channel, bytes, sizeof bytes) : 0;
        if (count <= 0) return std::nullopt;
        unread.append(bytes, count);
    }
    const std::string line = unread.substr(0, unread.find('\n'));
    // Also drops the newline. What follows stays for the next call: "a\nb" gives "a" and leaves
    // "b".
    unread.erase(0, line.size() + 1);
    return line;
}

Json::Value Process::readJson() {
    // A missing line becomes text that is no JSON, so it fails the parse below and shows in the
    // message.
    std::istringstream line(readLine().value_or("(no answer)"));
    Json::Value value;
    EXPECT_TRUE(Json::parseFromStream(Json::CharReaderBuilder(), line, &value, nullptr)) << line.str();
    return value;
}

void Process::sendSignal(int number) {
    if (!isFinished()) kill(id, number);
}

int Process::finish() {
    if (isFinished()) return -1;
    // Ends the child's input but still lets its output be read. That is drained before waiting,
    // since a child stuck on a full socket would not end.
    shutdown(channel, SHUT_WR);
    while (readLine()) continue;
    int status = 0;
    waitpid(std::exchange(id, -1), &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

static std::vector<std::string> driven(std::vector<std::string> arguments) {
    arguments.insert(arguments.end(), {"--drive", "-"});
    return arguments;
}

DrivenGame::DrivenGame(const std::string& program, std::vector<std::string> arguments)
    : Process(program, driven(std::move(arguments))) {}

DrivenGame::~DrivenGame() {
    if (isFinished()) return;
    EXPECT_EQ(finish(), 0) << "The game did not end well";
}

Json::Value DrivenGame::ask(const std::string& line) {
    writeLine(line);
    return readJson();
}

Json::Value DrivenGame::must(const std::string& line) {
    const Json::Value answer = ask(line);
    // An answer without "found" passes as found.
    EXPECT_TRUE(!answer.isMember("error") && answer.get("found", true).asBool()) << line << ": " << answer;
    return answer;
}
