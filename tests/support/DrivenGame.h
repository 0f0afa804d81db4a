// Programs of the build, each in a process of its own, and the lines that a test exchanges with them.
//
//     DrivenGame game("game", {"--lang", "en"});
//     EXPECT_EQ(game.ask("tap BtnOk")["taken"]["name"], "BtnOk");
#pragma once

#include <json/json.h>

#include <optional>
#include <string>
#include <vector>

// Its standard error is the test's. If it still runs when this goes, it is killed.
class Process {
public:
    Process(const std::string& program, const std::vector<std::string>& arguments); // as for programPath()
    ~Process();
    Process(const Process&) = delete;

    void writeLine(const std::string& line);
    std::optional<std::string> readLine(); // nothing when its output has ended, or after two silent minutes
    Json::Value readJson();                // a line that is no JSON fails the test

    void sendSignal(int number);

    // Ends its input and waits for it. Answers the exit status, or -1 if a signal ended it.
    int finish();
    bool isFinished() const { return id < 0; }

private:
    int id = -1;
    int channel = -1;
    std::string unread;
};

// Started with `--drive -`. Unless it has been finished before, it must end well when this goes.
class DrivenGame : public Process {
public:
    explicit DrivenGame(const std::string& program = "game", std::vector<std::string> arguments = {});
    ~DrivenGame();

    Json::Value ask(const std::string& line);
    Json::Value must(const std::string& line); // the same, but an error or a wait in vain fails the test
};
