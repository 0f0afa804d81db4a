/*
 * Reads the XML descriptions, spells out each family into single recipes and provides for the
 * names in use that nothing describes. Catalogue::read drives a Reader through three steps whose
 * order matters: its constructor opens the files and gathers the styles, readDescriptions turns
 * the entries into shapes, sheets and pictures, and provideFor fills the gaps from wildcards and
 * then with labelled defaults. Within these, forEachMember walks through a family and hands on a
 * Place for each member, with the variables, table row and index that recipeOf needs to turn an
 * element into a recipe.
 */
#include "catalogue.h"

#include "patterns.h"
#include "sources.h"

#include <algorithm>
#include <functional>
#include <list>
#include <tinyxml2.h>

namespace fs = std::filesystem;
using Element = tinyxml2::XMLElement;

namespace {
// A missing attribute and an empty one look the same here; where the difference counts, as with
// "rows", callers ask the element itself.
std::string attribute(const Element* element, const char* name) {
    const char* value = element->Attribute(name);
    return value ? value : "";
}

Values attributesOf(const Element* element) {
    Values values;
    for (const auto* each = element->FirstAttribute(); each; each = each->Next())
        values[each->Name()] = each->Value();
    return values;
}

std::vector<const Element*> childrenOf(const Element* parent) {
    std::vector<const Element*> children;
    for (const Element* child = parent->FirstChildElement(); child; child = child->NextSiblingElement())
        children.push_back(child);
    return children;
}

// Searches depth first, so that the finds keep the order of the file; `parent` itself is not among
// them.
void findBelow(const Element* parent, const std::string& name, std::vector<const Element*>& found) {
    for (const Element* child : childrenOf(parent)) {
        if (child->Name() == name) found.push_back(child);
        findBelow(child, name, found);
    }
}

void addFirstOfEachKind(const Element* parent, Values& variables) {
    for (const Element* child : childrenOf(parent)) {
        // Only the first sibling of each name is followed: of two SPRITE children, the second is
        // never looked at, even if the first lacks an ID.
        if (child != parent->FirstChildElement(child->Name())) continue;
        for (const auto& [name, value] : attributesOf(child))
            variables.emplace(child->Name() + ('.' + name), value);
        addFirstOfEachKind(child, variables);
    }
}

// A row's own attributes and those of the elements around it, plainly and as "SPRITE.ID"; and in that second
// form those of the first element of each kind inside it.
Values variablesOf(const Element* row) {
    Values variables;
    // emplace keeps the first value, so the order of these steps ranks them: for "SPRITE.ID" what
    // lies inside the row comes before the row itself, and that before its parents. A plain ID is
    // the row's own or else that of the nearest element around it. The walk ends at the document,
    // which is no element.
    addFirstOfEachKind(row, variables);
    for (; row; row = row->Parent()->ToElement()) {
        for (const auto& [name, value] : attributesOf(row)) {
            variables.emplace(name, value);
            variables.emplace(row->Name() + ('.' + name), value);
        }
    }
    return variables;
}

// Where in a family we are.
struct Place {
    Values variables;
    const Element* row = nullptr;
    size_t index = 0; // chooses among "a|b|c"
};

// Parts are counted from 1 and replace variables of the same name, but only in this copy of the
// place.
Place withParts(Place place, const std::vector<std::string>& parts) {
    for (size_t i = 0; i < parts.size(); ++i) place.variables[std::to_string(i + 1)] = parts[i];
    return place;
}

// "hero%04d.png" and 7 give "hero0007.png".
std::string numbered(const std::string& name, int number) {
    const auto percent = name.find('%'), end = name.find('d', percent);
    if (end == std::string::npos) throw std::runtime_error("the name of an animation needs a %d");
    // atoi stops at the 'd', so "%04d" gives 4 and a plain "%d" gives 0, which means no padding. A
    // number longer than the width is kept whole.
    const size_t width = std::atoi(name.c_str() + percent + 1);
    const std::string digits = std::to_string(number);
    return name.substr(0, percent) + std::string(width - std::min(width, digits.size()), '0') + digits +
           name.substr(end + 1);
}

// The size of a picture that nothing describes is guessed from its name.
Recipe labelledDefault(const std::string& name) {
    static const std::pair<const char*, const char*> sizes[] = {{".jpg", "960 640"},
                                                                {"btn", "130 54"},
                                                                {"button", "130 54"},
                                                                {"title", "240 48"},
                                                                {"txt", "180 40"},
                                                                {"word", "180 40"},
                                                                {"bar", "240 24"},
                                                                {"cell", "400 100"},
                                                                {"bg", "240 160"},
                                                                {"window", "520 300"},
                                                                {"", "80 80"}};
    // The first match in the list counts, so "btn_title.png" gets 130 by 54 and not 240 by 48. The
    // last entry is found in any name, so the search cannot fail.
    const auto size = std::ranges::find_if(
        sizes, [&](const auto& each) { return name.find(each.first) != std::string::npos; });
    return {{{"painter", "placeholder"}, {"size", size->second}, {"text", fs::path(name).stem()}}};
}

// Keeps the XML documents for as long as it lives, since its entries, styles and table rows are
// mere pointers into them.
class Reader {
public:
    Catalogue catalogue;

    Reader(const fs::path& descriptions, fs::path tables, bool chinese)
        : tables(std::move(tables)), chinese(chinese) {
        // Styles are gathered before any description is read, so an entry may use a style from a
        // later file. Of two styles with one name the later replaces the earlier.
        for (const fs::path& file : filesIn(descriptions, {".xml"})) {
            for (const Element* element : childrenOf(open(file))) {
                const std::string kind = element->Name();
                if (kind == "style") styles[attribute(element, "name")] = element;
                else entries.push_back(element);
            }
        }
    }

    // Takes the entries in the order in which they were gathered, which matters to "from": it
    // finds only frames added before it. Pictures with a wildcard are passed over, for only the
    // names in use can tell what they stand for.
    void readDescriptions() {
        for (const Element* entry : entries) {
            naming(entry, [&] {
                const std::string kind = entry->Name(), name = attribute(entry, "name");
                if (kind == "shape") catalogue.shapes[name] = recipeOf(entry, {});
                else if (kind == "sheet") addSheets(entry);
                else if (kind != "picture") throw std::runtime_error("what is a <" + kind + ">?");
                else if (!isWildcard(name)) addPictures(entry, {}, catalogue.pictures);
            });
        }
    }

    // Must follow readDescriptions, since it compares the names in use with what the catalogue
    // holds by then. What neither a description nor a wildcard covers gets an empty sheet if it is
    // a .plist, else a placeholder.
    void provideFor(const std::set<std::string>& namesInUse) {
        std::set<std::string> provided; // also without their folder, which the code sometimes puts in front
        for (const auto& [name, frames] : catalogue.sheets) {
            provided.insert({name, fs::path(name).filename()});
            for (const auto& frame : frames) provided.insert(frame.first);
        }

        for (const auto& picture : catalogue.pictures)
            provided.insert({picture.first, fs::path(picture.first).filename()});

        for (const std::string& name : namesInUse) {
            if (provided.contains(name) || addByWildcard(name)) continue;
            catalogue.undescribed.push_back(name);
            if (name.ends_with(".plist")) catalogue.sheets[name];
            else catalogue.pictures[name] = {labelledDefault(name), name};
        }
    }

private:
    const fs::path tables;
    const bool chinese;
    // A list, because its documents stay where they are when more are added; a vector would have
    // to move them.
    std::list<tinyxml2::XMLDocument> documents;
    std::map<const tinyxml2::XMLDocument*, std::string> fileNames;
    std::map<std::string, const Element*> styles, tableRoots;
    std::vector<const Element*> entries;

    // Only a '*' that outlasts substitution counts.
    static bool isWildcard(const std::string& name) {
        return substitute(name, {}).find('*') != std::string::npos;
    }

    const Element* open(const fs::path& file) {
        tinyxml2::XMLDocument& document = documents.emplace_back();
        if (document.LoadFile(file.c_str()) != tinyxml2::XML_SUCCESS || !document.RootElement())
            throw std::runtime_error(file.string() + ": " + document.ErrorStr());
        fileNames[&document] = file.filename();
        return document.RootElement();
    }

    std::string originOf(const Element* element) const {
        return fileNames.at(element->GetDocument()) + ':' + std::to_string(element->GetLineNum());
    }

    // Puts the file and line of the whole entry before an error, even if the fault lies in a
    // child, a style or a table.
    void naming(const Element* entry, const std::function<void()>& work) const {
        try {
            work();
        } catch (const std::exception& error) {
            throw std::runtime_error(originOf(entry) + ": " + error.what());
        }
    }

    // "item:ITEM" are a table's elements; a mere "ANIMAT" are those inside the row that we are at.
    std::vector<const Element*> rowsFor(const std::string& wanted, const Element* within) {
        const std::vector<std::string> words = split(wanted, ':');
        if (words.size() > 1) {
            const fs::path file = tables / (words[0] + ".xml");
            // A table is read once and its root kept, as null if there is no such file; it then
            // simply has no rows.
            const auto [root, isNew] = tableRoots.emplace(words[0], nullptr);
            if (isNew && fs::exists(file)) root->second = open(file);
            within = root->second;
        }
        std::vector<const Element*> rows;
        if (within) findBelow(within, words.back(), rows);
        return rows;
    }

    // Calls `visit` for each member in turn. There is one place for each row, or just the outer
    // one without "rows", and each place may yield several names. "where" is tested before the
    // name is expanded, so it cannot ask about the parts.
    void forEachMember(const Element* element,
                       const Place& outer,
                       const std::function<void(const std::string&, const Place&)>& visit) {
        std::vector<Place> places;
        if (!element->Attribute("rows")) places.push_back(outer);
        else
            for (const Element* row : rowsFor(attribute(element, "rows"), outer.row)) {
                places.push_back({variablesOf(row), row});
                // insert leaves what is there, so the row's variables hide those of the outer
                // place.
                places.back().variables.insert(outer.variables.begin(), outer.variables.end());
            }

        size_t count = 0;
        for (const Place& place : places) {
            if (!holds(attribute(element, "where"), place.variables)) continue;
            for (const Member& member : expand(substitute(attribute(element, "name"), place.variables))) {
                if (!staysInside(member.name))
                    throw std::runtime_error("\"" + member.name + "\" is no name for a picture");
                Place inner = withParts(place, member.parts);
                // The count runs on through all rows, and those that "where" leaves out make no
                // gap: three rows with two names each give 0 to 5. A lone picture keeps the outer
                // index, so that it follows the sheet it is in.
                if (element->Attribute("rows") || !member.parts.empty()) inner.index = count++;
                // "pick" may use the parts too. It replaces the index, but the count has gone on
                // all the same.
                if (element->Attribute("pick"))
                    inner.index = std::stoul(substitute(attribute(element, "pick"), inner.variables));
                visit(member.name, inner);
            }
        }
    }

    // Spells out an element with all that it inherits. The alternative is chosen before the
    // variables are put in, so a '|' in a variable's value divides nothing.
    Recipe recipeOf(const Element* element, const Place& place) const {
        Recipe recipe;
        for (const auto& [key, value] : attributesOf(element))
            if (key != "name" && key != "rows" && key != "where" && key != "pick" && key != "like")
                recipe.values[key] = substitute(alternative(value, place.index), place.variables);
        // "text.zh" is taken out in either language. In Chinese it becomes the text, else it goes
        // back under its own name; putting back an empty handle does nothing.
        if (auto translated = recipe.values.extract("text.zh"); chinese && translated)
            recipe.values["text"] = translated.mapped();
        else recipe.values.insert(std::move(translated));

        const std::string like = attribute(element, "like");
        for (const std::string& name :
             split(substitute(alternative(like, place.index), place.variables), ' ')) {
            // merge takes over only the keys still missing, so the element's own values beat a
            // style's, and an earlier style beats a later one. Layers add up instead: first those
            // of the styles, then the element's own.
            if (const auto style = styles.find(name); style != styles.end()) {
                Recipe inherited = recipeOf(style->second, place);
                recipe.values.merge(inherited.values);
                recipe.layers.insert(recipe.layers.end(), inherited.layers.begin(), inherited.layers.end());
            } else if (!name.empty() && like.find('$') == std::string::npos) {
                // Only a name written out in full must exist. One made with a variable may miss,
                // so a family can have styles for just some of its members.
                throw std::runtime_error("there is no style \"" + name + "\"");
            }
        }
        for (const Element* layer : childrenOf(element)) recipe.layers.push_back(recipeOf(layer, place));
        return recipe;
    }

    const Picture& frameOf(const std::string& sheet, const std::string& name) const {
        const auto frames = catalogue.sheets.find(sheet);
        if (frames == catalogue.sheets.end() || !frames->second.contains(name))
            throw std::runtime_error("there is no " + name + " in " + sheet + " so far");
        return frames->second.at(name);
    }

    // Of two descriptions of a name the first holds.
    void addPictures(const Element* element, const Place& outer, Pictures& pictures) {
        forEachMember(element, outer, [&](const std::string& name, const Place& place) {
            if (pictures.contains(name)) return;
            if (element->Attribute("from")) {
                // Copies the frame of the same name together with its origin; no recipe is read
                // from this element.
                pictures.emplace(name, frameOf(attribute(element, "from"), name));
                return;
            }
            Picture picture{recipeOf(element, place), originOf(element)};
            if (!picture.recipe.has("frames")) {
                pictures.emplace(name, std::move(picture));
                return;
            }
            // An animation may have fewer drawings than frames; each is then held for a while.
            Values& values = picture.recipe.values;
            const int first = int(picture.recipe.number("first", 1)),
                      frames = int(picture.recipe.number("frames"));
            const int drawings = std::min(frames, int(picture.recipe.number("drawings", frames)));
            // What remains must describe the drawing alone: a different first number would make
            // equal drawings look different.
            values.erase("first");
            values["frames"] = std::to_string(drawings);
            for (int frame = 0; frame < frames; ++frame) {
                // With 8 frames and 3 drawings this gives 0, 0, 0, 1, 1, 1, 2, 2. Frames that hold
                // one drawing thus have equal recipes, which writeSheet draws once.
                values["frame"] = std::to_string(frame * drawings / frames);
                // The test at the top looked for the name with its %d; here emplace lets an
                // earlier frame of the same number stand.
                pictures.emplace(numbered(name, first + frame), picture);
            }
        });
    }

    void addSheets(const Element* element) {
        forEachMember(element, {}, [&](const std::string& name, const Place& place) {
            // A second entry for the same sheet adds to it. The children get the sheet's place, so
            // that their "rows" can look inside its row.
            Pictures& frames = catalogue.sheets[name];
            for (const Element* picture : childrenOf(element)) addPictures(picture, place, frames);
        });
    }

    bool addByWildcard(const std::string& name) {
        // The first entry that matches wins, so a narrow pattern must stand before a wide one.
        for (const Element* entry : entries) {
            const std::string pattern = attribute(entry, "name");
            if (pattern.find('*') == std::string::npos || !isWildcard(pattern)) continue;
            if (const auto parts = match(pattern, name)) {
                naming(entry, [&] {
                    catalogue.pictures[name] = {recipeOf(entry, withParts({}, *parts)), originOf(entry)};
                });
                return true;
            }
        }
        return false;
    }
};
} // namespace

Catalogue Catalogue::read(const fs::path& descriptions,
                          const fs::path& tables,
                          const std::set<std::string>& namesInUse,
                          bool chinese) {
    Reader reader(descriptions, chinese ? tables / "zh" : tables, chinese);
    reader.readDescriptions();
    reader.provideFor(namesInUse);
    // A member is not moved by a plain return; the whole catalogue would be copied.
    return std::move(reader.catalogue);
}
