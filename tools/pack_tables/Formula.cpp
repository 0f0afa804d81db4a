/*
 * Works formulas out straight from their characters, without building a tree first. A Reader keeps
 * the unread rest of the text; its parsing methods take their part off the front and hand back a
 * value, so the calls follow the order of the text. Control goes down from choice to operand, and
 * operand goes back up to choice for brackets, arguments and list keys. fillIn makes a Reader for
 * each pair of braces, holds makes one for a whole string, and both refuse what is left unread.
 */
#include "Formula.h"

#include "engine/from_chars.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <fmt/format.h>
#include <stdexcept>
#include <variant>

namespace {

// A name or a quoted text stays the text that it is until something counts with it.
using Value = std::variant<double, std::string>;

double roundedDown(double number) {
    return std::floor(number + 1e-6); // 100 * 1.15 is a hair below 115
}

// The number has to reach to the end of the text: '12px' throws instead of counting as 12.
double numberOf(const Value& value) {
    if (const auto* number = std::get_if<double>(&value)) return *number;
    const auto& text = std::get<std::string>(value);
    double number = 0;
    const auto [end, error] = from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size())
        throw std::runtime_error(fmt::format("'{}' is not a number", text));
    return number;
}

std::string textOf(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    return fmt::format("{:.0f}", roundedDown(std::get<double>(value)));
}

// Two texts are compared letter by letter, so '1' and '1.0' differ. A text beside a number has to
// be a number itself: '1.0' equals 1, and 'abc' throws.
bool equal(const Value& a, const Value& b) {
    return a.index() == b.index() ? a == b : numberOf(a) == numberOf(b);
}

// Works a formula out while it reads it; one function for each strength of binding, the weakest first.
class Reader {
public:
    Reader(std::string_view formula, const Names& names, const Lists& lists)
        : rest(formula), names(names), lists(lists) {}

    std::string text() {
        const Value value = choice();
        if (!take(":")) {
            expectEnd();
            return textOf(value);
        }
        // This way rounds to the decimals asked for, where textOf cuts off: 7/2:1 gives 3.5, and
        // 7/2 gives 3. A colon that belongs to a ? was already taken by choice.
        const int decimals = static_cast<int>(numberOf(operand()));
        expectEnd();
        return fmt::format("{:.{}f}", numberOf(value), decimals);
    }

    bool truth() {
        const Value value = choice();
        expectEnd();
        return numberOf(value) != 0;
    }

private:
    std::string_view rest;
    const Names& names;
    const Lists& lists;

    void skipSpaces() { rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size())); }

    // Blanks go even if the token does not follow. It matches beginnings, so a longer sign has to
    // be tried before a shorter one, as >= before >.
    bool take(std::string_view token) {
        skipSpaces();
        if (!rest.starts_with(token)) return false;
        rest.remove_prefix(token.size());
        return true;
    }

    void expect(std::string_view token) {
        if (!take(token)) throw std::runtime_error(fmt::format("'{}' is missing before '{}'", token, rest));
    }

    void expectEnd() {
        skipSpaces();
        if (!rest.empty()) throw std::runtime_error(fmt::format("cannot read '{}'", rest));
    }

    std::string_view word() {
        skipSpaces();
        const auto end =
            std::ranges::find_if(rest, [](unsigned char c) { return !std::isalnum(c) && c != '_'; });
        const std::string_view found(rest.begin(), end);
        rest.remove_prefix(found.size());
        return found;
    }

    // Both branches are read and thereby worked out, whatever the condition says, so a fault in
    // the one not chosen throws too. The last branch may hold another ? without brackets.
    Value choice() {
        Value value = both();
        if (!take("?")) return value;
        Value yes = choice();
        expect(":");
        Value no = choice();
        return numberOf(value) != 0 ? yes : no;
    }

    Value both() {
        Value value = comparison();
        while (take("and ")) {
            // Stands before the && because that would skip the right side after a false left one
            // and leave its text unread.
            const bool other = numberOf(comparison()) != 0;
            value = double(numberOf(value) != 0 && other);
        }
        return value;
    }

    // Answers 1 or 0 after a single comparison; in 3 > 2 > 1 the second sign stays unread, and
    // expectEnd refuses it.
    Value comparison() {
        Value value = sum();
        if (take("==")) return double(equal(value, sum()));
        if (take("!=")) return double(!equal(value, sum()));
        if (take(">=")) return double(numberOf(value) >= numberOf(sum()));
        if (take(">")) return double(numberOf(value) > numberOf(sum()));
        return value;
    }

    Value sum() {
        Value value = product();
        while (true) {
            if (take("+")) value = numberOf(value) + numberOf(product());
            else if (take("-")) value = numberOf(value) - numberOf(product());
            else return value;
        }
    }

    Value product() {
        Value value = power();
        while (true) {
            if (take("*")) value = numberOf(value) * numberOf(power());
            else if (take("/")) value = numberOf(value) / divisor();
            else if (take("%")) value = std::fmod(numberOf(value), divisor());
            else return value;
        }
    }

    double divisor() {
        const double number = numberOf(power());
        // Doubles would answer infinity or NaN here without a word, and that would end up in the
        // table.
        if (number == 0) throw std::runtime_error("division by zero");
        return number;
    }

    // The minus binds weaker than the ^ after it, so -2^2 is -4. Powers group from the right:
    // 2^3^2 is 2^9, which is 512.
    Value power() {
        if (take("-")) return -numberOf(power());
        Value value = operand();
        return take("^") ? Value(std::pow(numberOf(value), numberOf(power()))) : value;
    }

    Value operand() {
        if (take("(")) {
            Value value = choice();
            expect(")");
            return value;
        }
        if (take("'")) {
            std::string quoted(rest.substr(0, rest.find('\'')));
            rest.remove_prefix(quoted.size());
            expect("'");
            return quoted;
        }
        if (!rest.empty() && std::isdigit(static_cast<unsigned char>(rest.front()))) {
            double number = 0;
            const char* end = from_chars(rest.data(), rest.data() + rest.size(), number).ptr;
            rest.remove_prefix(end - rest.data());
            return number;
        }

        const std::string_view name = word();
        if (take("(")) return call(name);
        if (take("[")) return cell(name);
        return valueIn(names, name);
    }

    Value call(std::string_view function) {
        std::vector<Value> arguments;
        do arguments.push_back(choice());
        while (take(","));
        expect(")");

        // Comes before the others because its argument is a text, on which numberOf would throw.
        // 'The Old Mill' becomes 'the Old Mill'.
        if (function == "within" && arguments.size() == 1) {
            std::string name = textOf(arguments.front());
            return name.starts_with("The ") ? "the " + name.substr(4) : name;
        }
        const double first = numberOf(arguments.front());
        if (function == "floor" && arguments.size() == 1) return roundedDown(first);
        if (function == "min" && arguments.size() == 2) return std::min(first, numberOf(arguments.back()));
        if (function == "max" && arguments.size() == 2) return std::max(first, numberOf(arguments.back()));
        // The number itself sits at index 0, so the choices count from 1: pick(2, 'a', 'b') gives
        // 'b'. A fraction is cut off.
        if (function == "pick" && first >= 1 && first < static_cast<double>(arguments.size()))
            return arguments[static_cast<size_t>(first)];
        throw std::runtime_error(fmt::format("no {}() for these arguments", function));
    }

    Value cell(std::string_view listName) {
        // Keys are compared as texts: a counted 2 + 1 looks for '3', and a row keyed '03' is not
        // found.
        const std::string key = textOf(choice());
        expect("].");
        const std::string_view column = word();

        const auto list = lists.find(listName);
        if (list == lists.end()) throw std::runtime_error(fmt::format("no list '{}'", listName));
        for (const Names& row : list->second.rows) {
            if (row.at(list->second.keyColumn) == key) return valueIn(row, column);
        }
        throw std::runtime_error(fmt::format("no row '{}' in the list '{}'", key, listName));
    }

    static Value valueIn(const Names& known, std::string_view name) {
        const auto found = known.find(name);
        if (found == known.end()) throw std::runtime_error(fmt::format("unknown name '{}'", name));
        return found->second;
    }
};

} // namespace

std::string fillIn(std::string_view text, const Names& names, const Lists& lists) {
    std::string result;
    for (size_t open; (open = text.find('{')) != text.npos;) {
        // The first closing brace ends the formula, even inside quotes. What a formula yields is
        // not searched for braces again.
        const size_t close = text.find('}', open);
        if (close == text.npos) throw std::runtime_error(fmt::format("'}}' is missing in '{}'", text));
        result += text.substr(0, open);
        result += Reader(text.substr(open + 1, close - open - 1), names, lists).text();
        text.remove_prefix(close + 1);
    }
    return result += text;
}

bool holds(std::string_view formula, const Names& names, const Lists& lists) {
    return Reader(formula, names, lists).truth();
}
