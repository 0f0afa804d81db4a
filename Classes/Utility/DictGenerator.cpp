/*
 * Converts between JSON text and QzString by way of JsonCpp's tree. Reading parses the text into a
 * tree that toValue() copies recursively; writing builds a tree with toJson() and has JsonCpp
 * print it. Text that cannot be parsed gives nullopt, which differs from a valid "null".
 */
#include "Utility/DictGenerator.h"

#include <json/json.h>

#include <memory>

namespace {

QzString toValue(const Json::Value& json) {
    switch (json.type()) {
    case Json::intValue:
    case Json::uintValue: {
        // The library calls whatever fits into 63 bits signed, also a u32 from 2^31 on.
        const bool isSigned = json.isInt() || (json.isInt64() && !json.isUInt());
        // So 5 is signed, 3000000000 unsigned, 5000000000 signed again as it exceeds a u32, and
        // anything from 2^63 on unsigned.
        return isSigned ? QzString(json.asInt64()) : QzString(json.asUInt64());
    }
    case Json::realValue:
        return json.asFloat();
    case Json::stringValue:
        return json.asString();
    case Json::booleanValue:
        return json.asBool();
    case Json::arrayValue: {
        QzString::List elements;
        for (const Json::Value& element : json) {
            // Dropping a null moves the later elements forward: in [1,null,3] the 3 ends up at
            // index 1.
            if (!element.isNull()) elements.push_back(toValue(element));
        }
        return elements;
    }
    case Json::objectValue: {
        QzString::Map entries;
        for (auto member = json.begin(); member != json.end(); ++member) {
            if (!member->isNull()) entries.push_back({member.name(), toValue(*member)});
        }
        return entries;
    }
    // Only a null gets here, and only as the root, because lists and objects skip theirs.
    default:
        return {};
    }
}

Json::Value toJson(const QzString& value) {
    using enum QzString::ValueType;
    switch (value.getValueType()) {
    case text:
        return value.text();
    case boolean:
        return value.boolValue();
    case integer:
        return Json::Int64{value.int64Value()};
    case unsignedInteger:
        // The number passes through a signed 64-bit integer. The cast brings one that arrives
        // negative back into the unsigned range: -1 becomes 2^64 - 1.
        return static_cast<Json::UInt64>(value.int64Value());
    case single:
    case real:
        return value.doubleValue();
    case list: {
        Json::Value array(Json::arrayValue);
        for (const QzString& element : value.elements()) {
            if (!element.isNothing()) array.append(toJson(element));
        }
        return array;
    }
    case map: {
        Json::Value object(Json::objectValue);
        for (const auto& [key, member] : value.entries()) {
            if (!member.isNothing()) object[key] = toJson(member);
        }
        return object;
    }
    // A value of no type handled above becomes null, so as a root it is written as "null".
    default:
        return {};
    }
}

std::string write(const QzString& value, const char* indentation) {
    Json::StreamWriterBuilder writer;
    // With an empty indentation JsonCpp puts everything on one line.
    writer["indentation"] = indentation;
    writer["emitUTF8"] = true;
    return Json::writeString(writer, toJson(value));
}

} // namespace

std::optional<QzString> DictGenerator::fromJSON(std::string_view text) {
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    Json::Value root;
    try {
        // An empty view may have a null data(), so it is turned away before the parser gets the
        // pointers. The last argument discards the parser's error text.
        if (text.empty() || !reader->parse(text.data(), text.data() + text.size(), &root, nullptr))
            return std::nullopt;
    } catch (const Json::Exception&) { // nested too deeply
        return std::nullopt;
    }
    return toValue(root);
}

std::optional<QzString> DictGenerator::dictionaryFromJSON(std::string_view text) {
    auto root = fromJSON(text);
    // Valid JSON with a list or a number at its root fails just like broken text.
    if (root && root->getValueType() != QzString::ValueType::map) root.reset();
    return root;
}

std::string DictGenerator::toCompactJSON(const QzString& value) { return write(value, ""); }

std::string DictGenerator::dictionaryToJSON(const QzString& dictionary) {
    return dictionary.entries().empty() ? "" : write(dictionary, "   ") + '\n';
}
