/*
 * Expands a source document into a plain one by walking its elements. A few element names, and
 * those of templates, act as instructions; other elements are copied with their values filled in.
 * Lists and templates stay in the Expander from one expandFile to the next, so files that define
 * them must come before those that use them, while names and known rows start afresh. Names pass
 * by reference along siblings and are copied for inner scopes, so a let holds until its parent
 * ends. Faults get their file and line on the way out, in expandChildren.
 */
#include "Expander.h"

#include <fmt/format.h>
#include <ranges>
#include <stdexcept>

namespace {

const std::string twinEnding = ".zh";

// A fault that already says where it is.
struct PlacedError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A fault of whoever uses the template that makes the row.
struct RepeatedId : std::runtime_error {
    using runtime_error::runtime_error;
};

// The pieces between separators without the spaces around them; empty ones are dropped, unless they are
// cells.
std::vector<std::string> split(std::string_view text, char separator) {
    constexpr auto blanks = " \t\n";
    std::vector<std::string> pieces;
    for (const auto range : std::views::split(text, separator)) {
        const std::string_view piece(range.begin(), range.end());
        // Nothing but blanks gives npos, which is cut to the size of the piece so that substr
        // yields an empty cell instead of throwing.
        const size_t first = std::min(piece.find_first_not_of(blanks), piece.size());
        // "a||b" keeps three cells, the middle one empty, while two spaces in a row do not make an
        // empty word.
        if (first < piece.size() || separator == '|')
            pieces.emplace_back(piece.substr(first, piece.find_last_not_of(blanks) - first + 1));
    }
    return pieces;
}

Names makeRow(const std::vector<std::string>& columns, std::string_view line, char separator) {
    const auto cells = split(line, separator);
    // Cells go to columns by position, so a line with one too many or too few is refused rather
    // than shifted.
    if (cells.size() != columns.size())
        throw std::runtime_error(
            fmt::format("{} cells for {} columns: {}", cells.size(), columns.size(), line));
    Names row;
    for (size_t i = 0; i < columns.size(); ++i) row[columns[i]] = cells[i];
    return row;
}

const char* required(const tinyxml2::XMLElement& element, const char* attribute) {
    const char* value = element.Attribute(attribute);
    if (!value) throw std::runtime_error(fmt::format("<{}> needs '{}'", element.Name(), attribute));
    return value;
}

// In Chinese that of its twin, as name.zh, if it has one.
const char* valueOf(const tinyxml2::XMLElement& element, const char* attribute, bool chinese) {
    // Without a twin the plain value serves for Chinese too.
    const char* twin = chinese ? element.Attribute((attribute + twinEnding).c_str()) : nullptr;
    return twin ? twin : required(element, attribute);
}

// All but the condition, which any element may carry.
std::vector<std::pair<const char*, const char*>> attributesOf(const tinyxml2::XMLElement& element,
                                                              bool chinese) {
    std::vector<std::pair<const char*, const char*>> attributes;
    for (const auto* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next()) {
        // A twin is never passed on under its own name. It only demands that the plain attribute
        // exists, and does so in either language.
        const std::string_view name = attribute->Name();
        if (name.ends_with(twinEnding))
            required(element, std::string(name.substr(0, name.size() - twinEnding.size())).c_str());
        else if (name != "if")
            attributes.emplace_back(attribute->Name(), valueOf(element, attribute->Name(), chinese));
    }
    return attributes;
}

// What the game finds a row by, or null. Some rows lie in groups, and so do the heroes' levels; a group may
// come twice, and whatever else lies below a row may name the same thing as often as it likes.
const tinyxml2::XMLAttribute* idOf(const tinyxml2::XMLElement& element) {
    // The pairs are tried in order, so an NPC goes by its npcID if it has one and by its
    // ResourceID otherwise.
    constexpr std::pair<std::string_view, const char*> grouped[] = {
        {"ITEM", "item_id"}, {"NPC", "npcID"}, {"NPC", "ResourceID"}, {"DEGREE_ITEM", "id"}, {"param", "lv"}};
    const std::string_view name = element.Name();
    if (name == "ITEMS_KIND" || name == "ROLE_TYPE") return nullptr;
    // Only elements right below the root are looked up by the general keys further down; deeper
    // ones must be in the table above.
    if (element.Parent() != element.GetDocument()->RootElement()) {
        for (const auto& [row, key] : grouped)
            if (const auto* const id = name == row ? element.FindAttribute(key) : nullptr) return id;
        return nullptr;
    }
    for (const char* const key : {"ID", "id", "equip_id", "step", "LV", "lv"})
        if (const auto* const id = element.FindAttribute(key)) return id;
    return nullptr;
}

// The game cuts what is longer.
void checkLengthOfTalk(const tinyxml2::XMLElement& element) {
    // A Chinese character mostly takes three bytes in UTF-8, so about 42 of them fit.
    constexpr size_t longestTalk = 127; // in bytes, of whoever gives or takes a task
    const char* const talk = element.Attribute("msg");
    if (element.Name() == std::string_view("NpcTalk") && talk && std::string_view(talk).size() > longestTalk)
        throw std::runtime_error(fmt::format("longer than {} bytes: {}", longestTalk, talk));
}

} // namespace

std::string Expander::expandFile(const std::filesystem::path& path) {
    // Must keep its address: the document's user data points to the path in it, and templates
    // point to its elements.
    Source& source = sources.emplace_back();
    source.path = path;
    source.document.SetUserData(&source.path);
    if (source.document.LoadFile(path.c_str()) != tinyxml2::XML_SUCCESS || !source.document.RootElement())
        throw PlacedError(fmt::format("{}: {}", path.string(), source.document.ErrorStr()));

    tinyxml2::XMLDocument result;
    result.InsertEndChild(result.NewDeclaration());
    Element* root = result.NewElement(source.document.RootElement()->Name());
    result.InsertEndChild(root);
    Names names;
    // The rows point into the result of one call, which is gone when that call returns.
    rows.clear();
    expandChildren(*source.document.RootElement(), *root, names);

    tinyxml2::XMLPrinter printer;
    result.Print(&printer);
    return printer.CStr();
}

void Expander::expandChildren(const Element& source, Element& target, Names& names) {
    for (const Element* child = source.FirstChildElement(); child; child = child->NextSiblingElement()) {
        try {
            expand(*child, target, names);
        } catch (const PlacedError&) {
            // The innermost place is the exact one, so it is not wrapped again by the elements
            // around it.
            throw;
        } catch (const std::exception& error) {
            // Leaves the define without a place, so the element that uses the template gets the
            // blame, not the line in the template.
            if (std::string_view(source.Name()) == "define" && dynamic_cast<const RepeatedId*>(&error)) throw;
            // Taken from the child's own document, so a fault inside a template names the file in
            // which the template stands.
            const auto* path = static_cast<const std::filesystem::path*>(child->GetDocument()->GetUserData());
            throw PlacedError(fmt::format("{}:{}: {}", path->string(), child->GetLineNum(), error.what()));
        }
    }
}

void Expander::expand(const Element& source, Element& target, Names& names) {
    // Checked before the kind of element, so lists, templates and lets can be conditional as well.
    if (const char* condition = source.Attribute("if"); condition && !holds(condition, names, lists)) return;

    const std::string_view kind = source.Name();
    if (kind == "list") {
        readList(source);
    } else if (kind == "define") {
        // Only the element is remembered; its children are expanded at each use, with the names
        // known there. The built-in kinds are tested first, so a template called "each" would
        // never be reached.
        if (!templates.emplace(required(source, "name"), &source).second)
            throw std::runtime_error("there is a template of this name already");
    } else if (kind == "let") {
        // Reads from and writes to the same names, so an attribute may use those before it in the
        // same let.
        bindAttributes(source, names, names);
    } else if (kind == "attribute") {
        // Sets the attribute on the copy of the enclosing element, which allows its name to be
        // computed. One of the same name is replaced.
        target.SetAttribute(fillIn(required(source, "name"), names, lists).c_str(),
                            fillIn(valueOf(source, "value", chinese), names, lists).c_str());
    } else if (kind == "each") {
        const char* filter = source.Attribute("where");
        int number = 0;
        // The rows are copies, so the names added here never reach the list itself, and a let
        // inside the loop lasts for one pass.
        for (Names& row : rowsOf(source, names)) {
            // Counted before the filter, so if the second of three rows is left out the others are
            // still 1 and 3.
            row["row"] = std::to_string(++number);
            row.insert(names.begin(), names.end()); // the row's own names win
            if (!filter || holds(filter, row, lists)) expandChildren(source, target, row);
        }
    } else if (const auto found = templates.find(kind); found != templates.end()) {
        // The template sees everything known where it is used, with its arguments on top, and what
        // it binds itself does not leak out. Unlike in a let, the arguments cannot see one
        // another.
        Names inner = names;
        bindAttributes(source, names, inner);
        expandChildren(*found->second, target, inner);
    } else {
        copyElement(source, target, names);
    }
}

void Expander::readList(const Element& source) {
    // GetText gives null for an element without text.
    const auto lines = split(source.GetText() ? source.GetText() : "", '\n');
    if (lines.empty()) throw std::runtime_error("a list needs a line that names its columns");

    const auto columns = split(lines.front(), '|');
    List list{.keyColumn = columns.at(0)};
    for (const std::string& line : lines | std::views::drop(1)) {
        Names row = makeRow(columns, line, '|');
        // An empty first cell marks a translation. Below "5 | Sword | Sharp", the line "| Jian |"
        // changes only the second cell. It is checked in either language but used only for
        // Chinese.
        if (!row[list.keyColumn].empty()) {
            list.rows.push_back(std::move(row));
            continue;
        }
        // The Chinese of the row above, in the cells that differ.
        if (list.rows.empty()) throw std::runtime_error("no row stands above this Chinese: " + line);
        for (const auto& [column, cell] : row)
            if (chinese && !cell.empty()) list.rows.back()[column] = cell;
    }
    if (!lists.emplace(required(source, "name"), std::move(list)).second)
        throw std::runtime_error("there is a list of this name already");
}

// Tries a list, then rows written in place, then a range. It returns copies that the caller may
// change.
std::vector<Names> Expander::rowsOf(const Element& loop, const Names& names) const {
    if (const char* name = loop.Attribute("of")) {
        const auto list = lists.find(name);
        if (list == lists.end()) throw std::runtime_error(fmt::format("no list '{}'", name));
        return list->second.rows;
    }

    std::vector<Names> rows;
    if (const char* fields = loop.Attribute("fields")) {
        const auto columns = split(fields, ' ');
        // With fields "id count", the text "3 10, 4 20" makes two rows. Names are filled in before
        // the cut, so a single name can stand for several rows.
        for (const std::string& line : split(fillIn(valueOf(loop, "in", chinese), names, lists), ','))
            rows.push_back(makeRow(columns, line, ' '));
        return rows;
    }

    // The range has to be the first attribute, ahead of any filter or condition.
    const auto* counter = loop.FirstAttribute();
    const std::string range = counter ? fillIn(counter->Value(), names, lists) : "";
    const size_t dots = range.find("..");
    if (dots == range.npos)
        throw std::runtime_error("<each> needs 'of', 'fields' or a range such as n=\"1..9\"");
    // Reading a number stops at the dots, so "2..4" gives 2, 3 and 4. A last number below the
    // first gives no rows.
    for (int n = std::stoi(range), last = std::stoi(range.substr(dots + 2)); n <= last; ++n)
        rows.push_back({{counter->Name(), std::to_string(n)}});
    return rows;
}

void Expander::bindAttributes(const Element& source, const Names& visible, Names& names) const {
    // An outer name that is bound again is replaced in this map; the values are filled in from the
    // visible names.
    for (const auto& [name, value] : attributesOf(source, chinese))
        names.insert_or_assign(name, fillIn(value, visible, lists));
}

// Carries over attributes and child elements only; text in the source is dropped. The check for
// repeated ids comes last, as it needs the finished copy.
void Expander::copyElement(const Element& source, Element& target, const Names& names) {
    Element* copy = target.InsertNewChildElement(source.Name());
    for (const auto& [name, value] : attributesOf(source, chinese))
        copy->SetAttribute(name, fillIn(value, names, lists).c_str());
    checkLengthOfTalk(*copy);
    if (source.FirstChildElement()) {
        // A copy, so that a let among the children ends with this element.
        Names inner = names;
        expandChildren(source, *copy, inner);
    }

    const tinyxml2::XMLAttribute* const id = idOf(*copy);
    if (!id) return;
    const std::string row = fmt::format("<{} {}=\"{}\">", copy->Name(), id->Name(), id->Value());
    // Keeps the first element for each key. The key holds the element's name as well, so different
    // kinds of rows may share a number.
    const Element* const first = rows.try_emplace(row, copy).first->second;
    // A repeat passes if it has no children and its attributes equal those of the first.
    // ShallowEqual does not look at children, hence the separate test.
    if (first != copy && (copy->FirstChild() || !first->ShallowEqual(copy)))
        throw RepeatedId(fmt::format("there is another {} already", row));
}
