// Small tables, written in the test that reads them.
#pragma once

#include "ResourcesManager/GameData.h"
#include "Utility/XmlTrailer.h"
#include "tests/support/Sandbox.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

// Takes the place of the shipped table of that name. Answers the name under which it is found.
inline std::string writeTable(const std::string& name, const std::string& rows) {
    const std::string file = "config_dat/" + name + ".dat";
    writeFile(file, XmlEncrypt::withTrailer("<root>" + rows + "</root>"));
    return file;
}

template <class Table> Table tableOf(const std::string& rows) {
    Table table;
    EXPECT_TRUE(table.loadFromFile(writeTable("table", rows)));
    return table;
}

// These tables, by name, and all others of the registry empty.
inline void writeTables(const std::map<std::string, std::string>& tables) {
    for (const std::string& file : GameData::tableFiles())
        writeFile(file, XmlEncrypt::withTrailer("<root/>"));
    for (const auto& [name, rows] : tables) writeTable(name, rows);
}

inline void loadTables(const std::map<std::string, std::string>& tables) {
    writeTables(tables);
    ASSERT_TRUE(GameData::loadAllConf());
}

// A row for each number from 1 to `count`, which stands for every '#'.
inline std::string numbered(int count, std::string_view row) {
    std::string rows;
    for (int number = 1; number <= count; ++number)
        for (char letter : row) rows += letter == '#' ? std::to_string(number) : std::string(1, letter);
    return rows;
}
