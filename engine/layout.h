// Layout files say what a screen is made of, and classes what it does. assets/layouts/README.md lists the
// kinds of nodes and their properties.
#pragma once

#include "engine/node.h"

#include <optional>
#include <span>

struct LayoutNode;

// What a layout says about one node. Each read() leaves the value alone where the layout says nothing, and
// answers whether it said something. A property that nobody reads, or that does not read as its type, is
// logged.
class LayoutProperties {
public:
    LayoutProperties(const std::string& file, const LayoutNode& node, Size parentSize);

    bool read(const char* name, std::string& value);
    bool read(const char* name, bool& value);
    bool read(const char* name, int& value);
    bool read(const char* name, float& value);
    bool read(const char* name, Point& value); // "x,y"; each may be "50%" of the parent's size, or "100%-20"
    bool read(const char* name, Size& value);  // likewise
    bool read(const char* name, Rect& value);  // "x,y,width,height"
    bool read(const char* name, Rgba& value);  // "#rrggbb" or "#rrggbbaa"
    bool read(const char* name, Color& value);
    bool readText(const char* name, std::string& value); // "@key" is looked up

    // One of several words, given in the order of the enumeration.
    template <class Enum>
    bool read(const char* name, Enum& value, std::initializer_list<std::string_view> words) {
        const auto chosen = choose(name, {words.begin(), words.size()});
        if (chosen) value = Enum(*chosen);
        return chosen.has_value();
    }

    template <class T> T get(const char* name, T fallback = {}) { return read(name, fallback), fallback; }

    void reportUnread() const;

private:
    const std::string* take(const char* name);
    bool readNumbers(const char* name, std::span<float> numbers);
    std::optional<int> choose(const char* name, std::span<const std::string_view> words);
    bool refuse(const char* name) const;

    const std::string& file;
    const LayoutNode& node;
    Size parentSize;
    std::vector<const std::string*> taken;
};

// For whom a layout is loaded. When all nodes stand, it is offered those with a name, and those with a
// handler.
class LayoutOwner {
public:
    virtual ~LayoutOwner() = default;
    virtual void offerMember(const std::string& name, Node* node) = 0;
    virtual void offerHandler(const std::string& name, Node* button) = 0;
    virtual void layoutLoaded() = 0; // last, once
};

namespace Layouts {

// Builds the file's nodes and answers their root, for the caller to add. `root`, if given, stands for the one
// that the file names. A missing ".ccbi" is added. A file that cannot be read, or was not written by the
// packer, is one log line and null.
Node* load(const std::string& file, Node* root = nullptr, LayoutOwner* owner = nullptr);

// A kind of the game's own. It reads the properties that only it has; those of the node classes that it is
// derived from are applied afterwards.
using Maker = std::function<Node*(LayoutProperties&)>;
bool addKind(const std::string& kind, Maker make);

void setTextLookUp(std::function<std::string(const std::string& key)> lookUp);

} // namespace Layouts
