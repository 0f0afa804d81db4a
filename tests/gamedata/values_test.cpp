/*
 * Checks the small value formats the game reads and writes: two kinds of key=value files, JSON,
 * and digests and ciphers. Most inputs are literals compared with exact results, because other
 * programs must agree on them byte for byte. JSON text becomes a QzString that remembers the kind
 * of each value and can be written out and parsed again. Deployment keeps the settings loaded
 * last, so the steps of its test depend on their order.
 */
#include "Utility/BlockCiphers.h"
#include "Utility/ConfigTXT.h"
#include "Utility/Deployment.h"
#include "Utility/DictGenerator.h"
#include "Utility/FormatText.h"
#include "Utility/Md5.h"
#include "engine/files.h"
#include "tests/support/Sandbox.h"

#include <gmock/gmock.h>

using namespace std::string_literals;

TEST(Profile, ReadsLinesAsTheyStand) {
    Files::setResourceFolder(Files::writableFolder()); // what lies there is the shipped game
    // The first of two equal keys wins, and the line is cut at its first equals sign. Nothing is
    // trimmed: the carriage return stays in the text, though the number still reads as 2, and "
    // Off" is found only with its space. As a flag, 7 is true and -1 is not.
    writeFile("game.cfg", ";Index=3\nIndex=2\r\nIndex=1\n\nno value\nA=B=C\n Off=-1\nLast=7");
    const ConfigTXT* profile = ConfigTXT::getInstance();
    EXPECT_EQ(profile->readInt("Index"), 2);
    EXPECT_EQ(profile->readString("Index"), "2\r");
    EXPECT_EQ(profile->readString("A"), "B=C");
    EXPECT_EQ(profile->readString("no value"), "");
    EXPECT_EQ(profile->readInt(" Off"), -1);
    EXPECT_FALSE(profile->readBool(" Off"));
    EXPECT_TRUE(profile->readBool("Last"));
}

TEST(Deployment, ComesFromTheShippedFileUnlessItIsToldOtherwise) {
    const std::string salt(32, 's');
    const std::string other = writeFile("deployment.cfg", "salt=" + salt + "\r\nhost_2=https://two\r\n");
    EXPECT_NE(Deployment::salt(), salt);
    // The signature names the placeholders in order, s for a text and d for a number. Whoever
    // fills a template must pass arguments of those kinds in that order.
    EXPECT_EQ(formatSignature(Deployment::loginTemplate()), "ssd");
    EXPECT_EQ(formatSignature(Deployment::selectTemplate()), "ddd");
    EXPECT_EQ(formatSignature(Deployment::createTemplate()), "dddsd");
    EXPECT_EQ(formatSignature(Deployment::sdkTemplate()), "sd");

    // A salt that is too short makes load fail, and the hosts in use stay as they were.
    EXPECT_FALSE(Deployment::load(writeFile("short.cfg", "salt=short")));
    EXPECT_EQ(Deployment::configHost(9), "http://127.0.0.1:18080");
    EXPECT_TRUE(Deployment::load(other));
    // Line ends with a carriage return are accepted here, and it does not become part of the
    // value.
    EXPECT_EQ(Deployment::salt(), salt);
    EXPECT_EQ(Deployment::configHost(2), "https://two");

    // Replaces the host for any index asked below, and drops the slash at the end.
    Deployment::setHosts("http://127.0.0.1:5/");
    for (int index : {0, 1, 2, 3}) EXPECT_EQ(Deployment::configHost(index), "http://127.0.0.1:5");
}

TEST(Json, KeepsTheKindOfEachValue) {
    const QzString answer = *DictGenerator::dictionaryFromJSON(
        R"({"a": -1, /* note */ "b": [true, null, "7x", {}], "c": null, "u": 4000000000, "r": 0.1, "t": 1780315200123})");
    using enum QzString::ValueType;
    // Nulls are left out, so "7x" moves up to index 1 of b, and c is missing from the five entries
    // counted below. Looking inside the absent c yields an empty value instead of failing.
    for (const auto& [value, type, written] : {std::tuple{answer["a"], integer, "-1"},
                                               {answer["b"].elements()[0], boolean, "true"},
                                               {answer["b"].elements()[1], text, "7x"},
                                               {answer["u"], unsignedInteger, "4000000000"},
                                               {answer["r"], single, "0.100000"},
                                               {answer["t"], integer, "1780315200123"},
                                               {answer["c"]["deeper"], nothing, ""}}) {
        EXPECT_EQ(value.getValueType(), type) << written;
        EXPECT_EQ(value.text(), written);
    }
    // A text is read as a number up to its first character that is no digit.
    EXPECT_EQ(answer["b"].elements()[1].intValue(), 7);
    EXPECT_EQ(answer.entries().size(), 5u);
    EXPECT_EQ(DictGenerator::dictionaryFromJSON(DictGenerator::dictionaryToJSON(answer)), answer);
    EXPECT_EQ(DictGenerator::dictionaryToJSON(QzString::Map{}), "");
}

// The last text nests 5000 arrays and never closes them; it must be refused like the others,
// without exhausting the stack.
TEST(Json, WhatIsNoObjectIsNoDictionary) {
    for (const std::string& text :
         {""s, "[1]"s, "ok"s, "({})"s, "{\"a\":"s, "{\"a\":" + std::string(5000, '[')}) {
        EXPECT_FALSE(DictGenerator::dictionaryFromJSON(text)) << text.substr(0, 10);
    }
}

TEST(QzString, AMapKeepsTheOrderOfInsertion) {
    QzString fields;
    fields.set("zone_id", 3);
    fields.set("cmdid", "202");
    // Setting a key again changes the value where it stands, so zone_id stays ahead of cmdid.
    fields.set("zone_id", 4);
    EXPECT_EQ(fields, QzString(QzString::Map{{"zone_id", 4}, {"cmdid", "202"}}));
}

TEST(Digests, MatchThePublishedExamples) {
    EXPECT_EQ(md5Hex("a"), "0cc175b9c0f1b6a831c399e269772661");

    // The s suffix keeps the length. As a plain C string, the key would end at its first byte,
    // which is zero.
    const AES aes("\x00\x01\x02\x03\x04\x05\x06\x07\x08\x09\x0a\x0b\x0c\x0d\x0e\x0f"s);
    const auto plain = "\x00\x11\x22\x33\x44\x55\x66\x77\x88\x99\xaa\xbb\xcc\xdd\xee\xff"s;
    const auto secret = "\x69\xc4\xe0\xd8\x6a\x7b\x04\x30\xd8\xcd\xb7\x80\x70\xb4\xc5\x5a"s;
    // Two equal blocks give two equal results, so blocks are not chained and no padding is added.
    // The length must therefore be a multiple of 16; the 12 bytes below throw.
    EXPECT_EQ(aes.encrypt(plain + plain), secret + secret);
    EXPECT_EQ(aes.decrypt(secret), plain);
    EXPECT_THROW(aes.encrypt("half a block"), std::invalid_argument);

    EXPECT_EQ(DES("\x13\x34\x57\x79\x9b\xbc\xdf\xf1").encrypt("\x01\x23\x45\x67\x89\xab\xcd\xef"),
              "\x85\xe8\x13\x54\x0f\x0a\xb4\x05");
}
