// Writes a first layout for a panel from what its class declares, so that people only have to move things.

#include "Controlls/LayoutPanel.h"
#include "engine/layout_file.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

namespace {

using Properties = std::map<std::string, std::string>;

// The nodes stand in a grid on a window, each with a look that can be seen and moved.
class Draft {
public:
    // Squeezes the rows when there are many nodes. Up to 29 nodes the height stays 80; 50 nodes
    // make 420 / 10 = 42. The inner max prevents a division by zero for fewer than five nodes.
    Draft(const std::string& panel, int mostNodes)
        : root{panel}, rowHeight(std::min(80, 420 / std::max(mostNodes / columns, 1))) {
        // The window has to stay the first child, as addHandler puts the close button into
        // children[0].
        root.children.push_back({"NinePatch", {{"style", "window"}, {"size", "880,560"}}});
    }

    // A name that begins with a digit is a path of tags, such as "3/12"; any other name becomes a
    // named node directly under the root.
    void addMember(const Binder::Member& member) {
        if (!std::isdigit(member.name[0]))
            return add(root, member.type, {{"name", member.name}}, member.name);
        LayoutNode* parent = &root;
        std::istringstream path(member.name);
        for (std::string tag; std::getline(path, tag, '/');) {
            const auto hasTag = [&](const LayoutNode& child) {
                // The check with contains comes first, because at throws for a node without a tag.
                return child.properties.contains("tag") && child.properties.at("tag") == tag;
            };
            if (std::ranges::none_of(parent->children, hasTag)) {
                // Reading the last tag runs into the end of the text, so eof tells it from the
                // steps before. For "3/12", tag 3 becomes a plain Node without a place in the
                // grid, and tag 12 inside it gets the member's type.
                if (path.eof()) add(*parent, member.type, {{"tag", tag}}, member.name);
                else parent->children.push_back({"Node", {{"tag", tag}}});
            }
            // Searched again after the insertion, since push_back may move the children. A tag
            // that was already there is entered as it is, so "3/12" and "3/14" share one parent.
            parent = &*std::ranges::find_if(parent->children, hasTag);
        }
    }

    // "onBuy" goes to the button whose name ends in "Buy", or else to a new one.
    void addHandler(const std::string& handler) {
        // "onBuy" gives "Buy", which fits a button named "BtnBuy". The match heeds upper and lower
        // case.
        const std::string verb = handler.starts_with("on") ? handler.substr(2) : handler;
        for (auto& [kind, properties, children] : root.children) {
            // A button that already has a handler is passed over, so that none is overwritten.
            // Only direct children of the root are looked at, not buttons inside tagged nodes.
            const bool isFree =
                kind.ends_with("Button") && properties.contains("name") && !properties.contains("handler");
            if (isFree && properties["name"].ends_with(verb)) return void(properties["handler"] = handler);
        }
        // A close button goes into the window itself and takes no place in the grid.
        if (handler == "onClose")
            root.children[0].children.push_back({"ControlButton", {{"style", "close"}}});
        else add(root, "ControlButton", {{"handler", handler}}, verb);
    }

    void print() const { print(root, 0); }

private:
    void add(LayoutNode& parent, const std::string& kind, Properties properties, const std::string& caption) {
        const Properties room{{"size", "140,70"}, {"anchor", "centre"}};
        const std::map<std::string, Properties> looks{
            {"Label", {{"text", caption}}},
            {"HRichLabelTTF", {{"text", caption}}},
            {"ColorLabelTTF", {{"string", caption}, {"anchor", "centre"}}},
            {"DigitLabel", {{"text", "123"}, {"picture", "BonusNew/number.png"}, {"cell", "22,29"}}},
            {"ControlButton", {{"style", "button"}, {"text", caption}}},
            {"QzButton", {{"picture", "public/public_btn_red.png"}, {"text", caption}}},
            {"QzSelectButton",
             {{"picture", "public/public_btn_menu.png"},
              {"selectedPicture", "public/public_btn_menu_sele.png"},
              {"text", caption}}},
            {"QzToggleButton", {{"style", "tickBox"}}},
            {"EditBox", {{"style", "field"}, {"size", "150,44"}, {"placeholder", caption}}},
            {"Sprite", {{"picture", "public/public_frame_0.png"}}},
            {"NinePatch", {{"style", "inset"}, {"size", "140,70"}}},
            {"Node", room},
            {"ListBox", room},
            {"RewardSlots", room},
            {"TabColumn", room},
        };
        // insert keeps what is already there, so name, tag and handler from the caller win over
        // the look. A kind that is not in the table gets just its position.
        if (looks.contains(kind)) properties.insert(looks.at(kind).begin(), looks.at(kind).end());
        // Five columns, filled from left to right and then downwards. With a row height of 80, the
        // eighth node (placed is 7) lands in column 2 of row 1, at "480,420".
        properties["at"] =
            fmt::format("{},{}", 160 + placed % columns * 160, 500 - placed / columns * rowHeight);
        ++placed;
        parent.children.push_back({kind, properties});
    }

    // Writes a node and then its children, two spaces further in. The empty text padded to the
    // width of indent makes the margin, and the properties come out sorted by name, as the map
    // keeps them.
    static void print(const LayoutNode& node, int indent) {
        fmt::print("{:{}}<{}", "", indent, node.kind);
        for (const auto& [name, value] : node.properties) fmt::print(" {}=\"{}\"", name, value);
        fmt::print("{}\n", node.children.empty() ? "/>" : ">");
        for (const LayoutNode& child : node.children) print(child, indent + 2);
        if (!node.children.empty()) fmt::print("{:{}}</{}>\n", "", indent, node.kind);
    }

    static constexpr int columns = 5;

    LayoutNode root;
    int rowHeight;
    int placed = 0;
};

} // namespace

int main(int argc, char** argv) {
    // Any number of arguments but one leaves the name empty, which ends in the usage text.
    const std::string name = argc == 2 ? argv[1] : "";
    const auto kind = panels().find(name);
    if (kind == panels().end() || !kind->second.construct) {
        fmt::print("first_layout CLASS > assets/layouts/Folder/Name.xml\n"
                   "Prints a layout with all members, tags and handlers that the CCB_PANEL of that name "
                   "declares.\n");
        return name == "--help" ? 0 : 2;
    }

    const Binder* const panel = kind->second.construct();
    // Members and handlers are counted together as the most nodes there can be, for a handler that
    // finds its button adds none.
    Draft draft(name, int(panel->declaredMembers().size() + panel->declaredHandlers().size()));
    // Members go first, so that the handlers find the buttons they belong to.
    for (const Binder::Member& member : panel->declaredMembers()) draft.addMember(member);
    for (const Binder::Handler& handler : panel->declaredHandlers()) draft.addHandler(handler.name);
    // A panel that declares no onClose still gets a way to be closed.
    if (!std::ranges::count(panel->declaredHandlers(), "onClose", &Binder::Handler::name))
        draft.addHandler("onClose");
    draft.print();
    endFrame();
}
