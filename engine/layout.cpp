#include "engine/layout.h"

#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/files.h"
#include "engine/layer.h"
#include "engine/layout_file.h"
#include "engine/log_file.h"
#include "engine/particles.h"
#include "engine/pictures.h"
#include "engine/progress.h"

#include <algorithm>

namespace {

template <class T> Node* plain(LayoutProperties&) { return new T; }

std::map<std::string, Layouts::Maker>& kinds() {
    static auto& all = *new std::map<std::string, Layouts::Maker>{
        {"Node", plain<Node>},
        {"Layer", plain<Layer>},
        {"ColorLayer", plain<ColorLayer>},
        {"ClippingNode", plain<ClippingNode>},
        {"Sprite", plain<Sprite>},
        {"NinePatch", plain<NinePatch>},
        {"Progress", plain<Progress>},
        {"Label", plain<Label>},
        {"DigitLabel", plain<DigitLabel>},
        {"ControlButton", plain<ControlButton>},
        {"EditBox", plain<EditBox>},
        {"Particles",
         [](LayoutProperties& from) { return ParticleSystem::create(from.get<std::string>("file")); }},
    };
    return all;
}

SpriteFrame* readPicture(LayoutProperties& from, const char* name = "picture") {
    std::string picture;
    return from.read(name, picture) ? Pictures::find(picture) : nullptr;
}

// The part of a nine-patch that stretches: "middle", or all but an "inset" on every side.
Rect readMiddle(LayoutProperties& from, Size size) {
    Rect middle;
    if (float inset; from.read("inset", inset))
        middle = {inset, inset, size.width - 2 * inset, size.height - 2 * inset};
    return from.get("middle", middle);
}

void readAlign(LayoutProperties& from, Align& align) {
    from.read("align", align, {"left", "centre", "right"});
}

void readLettering(LayoutProperties& from, Label& label) {
    from.read("font", label.font);
    constexpr float widestOutline = 10; // the time that it takes grows with its square
    label.outline.width = std::min(from.get("outline", label.outline.width), widestOutline);
    from.read("outlineColor", label.outline.color);
    from.read("shadow", label.shadow.offset);
    from.read("shadowColor", label.shadow.color);
    if (Color top; from.read("gradientTop", top)) label.gradient = {top, from.get("gradientBottom", top)};
}

void apply(LayoutProperties& from, Sprite& sprite) {
    sprite.setFrame(readPicture(from));
    from.read("flipX", sprite.flipX);
    from.read("flipY", sprite.flipY);
    from.read("grey", sprite.grey);
    from.read("blend", sprite.blend, {"normal", "additive", "multiply"});
}

void apply(LayoutProperties& from, NinePatch& patch) {
    SpriteFrame* const frame = readPicture(from);
    const Rect source = from.get("source", frame ? Rect::of(frame->fullSize) : Rect());
    const Rect middle = readMiddle(from, source.size());
    if (frame) patch.setFrame(frame, source, middle);
    from.read("grey", patch.grey);
}

void apply(LayoutProperties& from, Progress& progress) {
    if (SpriteFrame* frame = readPicture(from)) progress.setSprite(Sprite::create(frame));
    from.read("shape", progress.kind, {"bar", "radial"});
    from.read("percentage", progress.percentage);
    from.read("midpoint", progress.midpoint);
    from.read("changeRate", progress.changeRate);
    from.read("reversed", progress.reversed);
}

void apply(LayoutProperties& from, Label& label) {
    from.readText("text", label.text);
    from.read("fontSize", label.fontSize);
    from.read("shrinks", label.shrinksToFit);
    readAlign(from, label.align);
    from.read("verticalAlign", label.verticalAlign, {"top", "centre", "bottom"});
    readLettering(from, label);
}

void apply(LayoutProperties& from, DigitLabel& label) {
    from.read("text", label.text);
    if (std::string strip; from.read("picture", strip))
        label.setStrip(strip, from.get<Size>("cell"), from.get<std::string>("first", "0")[0]);
}

void applyBackgrounds(LayoutProperties& from, ControlButton& button) {
    using enum ControlButton::State;
    for (const auto& [state, name] : {std::pair{normal, "picture"},
                                      {highlighted, "highlightedPicture"},
                                      {selected, "selectedPicture"},
                                      {disabled, "disabledPicture"}}) {
        if (SpriteFrame* frame = readPicture(from, name))
            button.setBackground(NinePatch::create(frame, {}, readMiddle(from, frame->fullSize)), state);
    }
    from.read("enabled", button.enabled);
    from.read("zooms", button.zoomsOnPress);
}

void apply(LayoutProperties& from, EditBox& box) {
    applyBackgrounds(from, box);
    from.readText("text", box.text);
    from.readText("placeholder", box.placeholder);
    from.read("font", box.font);
    from.read("fontSize", box.fontSize);
    from.read("textColor", box.textColor);
    from.read("placeholderColor", box.placeholderColor);
    readAlign(from, box.align);
    from.read("maxLength", box.maxLength);
    from.read("password", box.password);
    from.read("singleLine", box.singleLine);
    from.read("returnType", box.returnType, {"done", "send"});
}

void apply(LayoutProperties& from, ControlButton& button) {
    applyBackgrounds(from, button);
    if (std::string title; from.readText("text", title)) button.setTitle(title);
    if (float size; from.read("fontSize", size)) button.setTitleSize(size);
    using enum ControlButton::State;
    for (const auto& [state, name] : {std::pair{normal, "textColor"},
                                      {highlighted, "highlightedTextColor"},
                                      {selected, "selectedTextColor"},
                                      {disabled, "disabledTextColor"}}) {
        if (Color color; from.read(name, color)) button.setTitleColor(color, state);
    }
    from.read("selected", button.selected);
    readAlign(from, button.getTitleLabel()->align);
    readLettering(from, *button.getTitleLabel());
}

// As the first of these classes that the node is.
template <class... Classes> void applyAs(LayoutProperties& from, Node& node) {
    (void)((dynamic_cast<Classes*>(&node) && (apply(from, static_cast<Classes&>(node)), true)) || ...);
}

void readAnchor(LayoutProperties& from, Point& anchor) {
    static const std::map<std::string, Point> named{
        {"topLeft", Anchor::topLeft},
        {"top", Anchor::top},
        {"topRight", Anchor::topRight},
        {"left", Anchor::left},
        {"centre", Anchor::centre},
        {"right", Anchor::right},
        {"bottomLeft", Anchor::bottomLeft},
        {"bottom", Anchor::bottom},
        {"bottomRight", Anchor::bottomRight},
    };
    const auto found = named.find(from.get<std::string>("anchor"));
    if (found != named.end()) anchor = found->second;
    else from.read("anchor", anchor);
}

void apply(LayoutProperties& from, Node& node) {
    applyAs<Sprite, NinePatch, Progress, Label, DigitLabel, EditBox, ControlButton>(from, node);

    from.read("name", node.name);
    from.read("tag", node.tag);
    from.read("at", node.position);
    readAnchor(from, node.anchor);
    from.read("ignoresAnchor", node.ignoresAnchor);
    if (Size size; from.read("size", size)) node.setContentSize(size);
    if (float scale; from.read("scale", scale)) node.setScale(scale);
    if (Size room; from.read("fit", room) && !node.getBounds().isEmpty())
        node.setScale(std::min(room.width / node.getBounds().width, room.height / node.getBounds().height));
    from.read("scaleX", node.scaleX);
    from.read("scaleY", node.scaleY);
    from.read("rotation", node.rotation);
    node.setZOrder(from.get("z", node.getZOrder()));
    from.read("visible", node.visible);
    from.read("isSwitch", node.isSwitch);
    from.read("paysAnew", node.paysAnew);
    from.read("isHarmless", node.isHarmless);
    node.opacity = std::clamp(from.get<int>("opacity", node.opacity), 0, 255);
    from.read("color", node.color);
    node.setTouchPriority(from.get("priority", node.getTouchPriority()));
    node.setTouchEnabled(from.get("touchEnabled", node.isTouchEnabled()));
}

struct Builder {
    Node* build(const LayoutNode& layout, Size parentSize, Node* node = nullptr) {
        LayoutProperties properties(file, layout, parentSize);
        if (!node) node = make(layout.kind, properties);
        if (!node) return nullptr;

        apply(properties, *node);
        if (layout.properties.contains("name")) members.push_back(node);
        if (std::string handler; node->isTouchEnabled() && properties.read("handler", handler))
            handlers.emplace_back(handler, node);
        properties.reportUnread();

        for (const LayoutNode& child : layout.children) node->addChild(build(child, node->getContentSize()));
        return node;
    }

    Node* make(const std::string& kind, LayoutProperties& properties) const {
        const auto maker = kinds().find(kind);
        if (maker != kinds().end()) return maker->second(properties);
        logFault("%s: there is no kind of node called %s", file.c_str(), kind.c_str());
        return nullptr;
    }

    std::string file;
    std::vector<Node*> members;
    std::vector<std::pair<std::string, Node*>> handlers;
};

} // namespace

bool Layouts::addKind(const std::string& kind, Maker make) {
    return kinds().insert_or_assign(kind, std::move(make)).second;
}

Node* Layouts::load(const std::string& name, Node* root, LayoutOwner* owner) {
    Builder builder{name.ends_with(".ccbi") ? name : name + ".ccbi"};
    const auto layout = Files::load(builder.file, [](const std::string& path) {
        return LayoutNode::unpack(Files::readPath(path).value_or(""));
    });
    if (!layout) {
        const bool isThere = Files::exists(builder.file);
        logFault("The layout %s is %s", builder.file.c_str(), isThere ? "damaged" : "missing");
        return nullptr;
    }

    root = builder.build(*layout, Director::designSize(), root);
    if (!root || !owner) return root;
    for (Node* member : builder.members) owner->offerMember(member->name, member);
    for (const auto& [handler, button] : builder.handlers) owner->offerHandler(handler, button);
    owner->layoutLoaded();
    return root;
}
