/*
 * Turns short texts into names, values and yes-or-no answers, and keeps nothing between calls.
 * expand() goes from a pattern to all its names, and match() from a name back to what the stars
 * stood for; both hand over the parts in the pattern's order. substitute() and holds() look
 * variables up through calculate(), and holds() tests the results with match(). Malformed text,
 * such as an unclosed bracket, ends in an exception.
 */
#include "patterns.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {
std::string valueOf(const std::string& name, const Values& variables) {
    const auto found = variables.find(name);
    return found == variables.end() ? "" : found->second;
}

// std::stoi stops at the first dot, so the first call can be given the whole text. Text without
// dots is no range; text with dots but without a number on either side throws from std::stoi.
std::optional<std::pair<int, int>> rangeIn(const std::string& text) {
    const auto dots = text.find("..");
    if (dots == std::string::npos) return {};
    return std::pair{std::stoi(text), std::stoi(text.substr(dots + 2))};
}

// A formula without a sign returns the variable's text untouched, so words and leading zeros
// survive. With ID 40321, "ID/100%10" becomes 403 and then 3.
std::string calculate(const std::string& formula, const Values& variables) {
    const auto end = formula.find_first_of("+-*/%");
    const std::string first = valueOf(formula.substr(0, end), variables);
    if (end == std::string::npos) return first;

    long long result = std::atoll(first.c_str());
    std::istringstream in(formula.substr(end));
    char sign = 0;
    // Only the first term is a variable; each later one is a literal whole number. There is no
    // precedence, and division by zero falls through to the exception.
    for (long long operand = 0; in >> sign >> operand;) {
        if (sign == '+') result += operand;
        else if (sign == '-') result -= operand;
        else if (sign == '*') result *= operand;
        else if (sign == '/' && operand != 0) result /= operand;
        else if (sign == '%' && operand != 0) result %= operand;
        else throw std::runtime_error("cannot calculate $(" + formula + ")");
    }
    return std::to_string(result);
}
} // namespace

std::vector<std::string> split(const std::string& text, char separator) {
    // Beginning with one piece means that empty text gives one empty piece, never none.
    // alternative() relies on this when it divides by the count.
    std::vector<std::string> pieces(1);
    for (char letter : text) {
        if (letter == separator) pieces.emplace_back();
        else pieces.back() += letter;
    }
    return pieces;
}

std::vector<Member> expand(const std::string& pattern) {
    const auto open = pattern.find('{'), close = pattern.find('}', open);
    if (open == std::string::npos) return {{pattern, {}}};
    if (close == std::string::npos) throw std::runtime_error("a { is not closed");

    std::vector<std::string> choices;
    for (const std::string& choice : split(pattern.substr(open + 1, close - open - 1), ',')) {
        // A range includes both ends; one that runs downwards, such as "3..1", gives no choices
        // and so no members at all.
        if (const auto range = rangeIn(choice))
            for (int number = range->first; number <= range->second; ++number)
                choices.push_back(std::to_string(number));
        else choices.push_back(choice);
    }

    std::vector<Member> members;
    // The rest of the pattern is expanded once and then joined to each choice, so the leftmost
    // braces change slowest: a_x1, a_x2, a_x3, a_y1. Text without braces gives one member with no
    // parts, which ends the recursion.
    const std::vector<Member> endings = expand(pattern.substr(close + 1));
    for (const std::string& choice : choices) {
        for (Member member : endings) {
            member.name = pattern.substr(0, open) + choice + member.name;
            member.parts.insert(member.parts.begin(), choice);
            members.push_back(std::move(member));
        }
    }
    return members;
}

std::optional<std::vector<std::string>> match(const std::string& pattern, const std::string& name) {
    const auto star = pattern.find('*');
    if (star == std::string::npos)
        return pattern == name ? std::optional(std::vector<std::string>{}) : std::nullopt;
    // A name shorter than the text before the star fails here too, so the substr calls below stay
    // within the name.
    if (name.compare(0, star, pattern, 0, star) != 0) return {};
    // The star takes as little as it can, possibly nothing: "*_*" on "a_b_c" gives "a" and "b_c".
    // Text after the last star has to equal the whole remainder.
    for (size_t end = star; end <= name.size(); ++end) {
        if (auto parts = match(pattern.substr(star + 1), name.substr(end))) {
            parts->insert(parts->begin(), name.substr(star, end - star));
            return parts;
        }
    }
    return {};
}

std::string substitute(const std::string& text, const Values& variables) {
    const auto dollar = text.find('$');
    if (dollar == std::string::npos) return text;

    const size_t start = dollar + 1;
    size_t end = start;
    std::string value;
    if (text[start] == '(') {
        end = text.find(')', start);
        if (end == std::string::npos) throw std::runtime_error("a $( is not closed");
        // The length uses the old end; the increment then steps over the closing bracket.
        value = calculate(text.substr(start + 1, end++ - start - 1), variables);
    } else {
        // A digit is a whole name by itself, so "$12" is the variable 1 followed by the character
        // 2.
        if (std::isdigit(static_cast<unsigned char>(text[start]))) ++end;
        else
            while (std::isalnum(static_cast<unsigned char>(text[end])) || text[end] == '_') ++end;
        value = valueOf(text.substr(start, end - start), variables);
    }
    // Only the text after the variable is searched again, so a $ inside a value stays as it is.
    return text.substr(0, dollar) + value + substitute(text.substr(end), variables);
}

std::string alternative(const std::string& text, size_t index) {
    const std::vector<std::string> all = split(text, '|');
    return all[index % all.size()];
}

// The left side may be a formula, as in "ID/100%10=3", and each allowed value may be a range or a
// pattern with stars. Empty conditions are skipped, so an empty text holds.
bool holds(const std::string& conditions, const Values& variables) {
    return std::ranges::all_of(split(conditions, ' '), [&](const std::string& condition) {
        if (condition.empty()) return true;
        const auto equals = condition.find('=');
        if (equals == std::string::npos)
            throw std::runtime_error("the condition \"" + condition + "\" has no =");
        const std::string value = calculate(condition.substr(0, equals), variables);
        return std::ranges::any_of(split(condition.substr(equals + 1), ','), [&](const std::string& allowed) {
            const auto range = rangeIn(allowed);
            // Text that is no number counts as 0 here, so a missing variable lies within "0..5".
            const int number = std::atoi(value.c_str());
            return range ? range->first <= number && number <= range->second
                         : match(allowed, value).has_value();
        });
    });
}
