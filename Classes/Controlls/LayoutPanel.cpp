/*
 * Ties what a layout file contains to what a panel declared. Members, handlers and renewals enter
 * the Binder while the panel is constructed; load() then passes the Binder to the layout loader as
 * the owner, to be offered nodes and buttons by name. layoutLoaded() resolves the paths of tags,
 * logs what found no match, calls loadLayer() and only then listens for "RENEW_NOTE". Beside this
 * stands a map from class name to PanelKind, through which a panel is made by its name alone.
 */
#include "Controlls/LayoutPanel.h"

#include "Controlls/ButtonHolder.h"
#include "Controlls/QzBaseTouchSprite.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>
#include <sstream>

// In a function, since panels enter before main().
static std::map<std::string, PanelKind>& registered() {
    // Never deleted, so that static objects can still look into it while the program ends.
    static auto& all = *new std::map<std::string, PanelKind>;
    return all;
}

bool registerPanel(const char* name, PanelKind kind) {
    // The first entry under a name stays: a second one changes nothing and gets false.
    return registered().emplace(name, std::move(kind)).second;
}

const std::map<std::string, PanelKind>& panels() { return registered(); }

static Node* loadLayout(const std::string& file, Node* root, LayoutOwner* owner) {
    Layouts::setTextLookUp([](const std::string& key) {
        const std::string& text = LocalLanguage::getLocalString(key);
        if (text.empty()) logLine("A layout names the text %s, which there is not", key.c_str());
        return text;
    });
    return Layouts::load(file, root, owner);
}

Node* CCBDefine::createCCBNode(const std::string& className, const std::string& layoutFile) {
    const auto kind = panels().find(className);
    return kind == panels().end() ? nullptr : kind->second.create(layoutFile);
}

Node* CCBDefine::createSimpleCCBNode(const std::string& layoutFile) {
    return loadLayout(layoutFile, nullptr, nullptr);
}

void Binder::addMember(const char* type, std::string name, std::function<bool(Node*)> bind) {
    members.push_back({type, std::move(name), std::move(bind)});
}

// That of a derived panel takes the place of its base's.
void Binder::addSelector(const char* name, Callback<Node*> call) {
    // Bases are constructed first, so an entry that is already there comes from the base.
    std::erase_if(handlers, [name](const Handler& handler) { return handler.name == name; });
    handlers.push_back({name, std::move(call)});
}

bool Binder::load(Node* panel, const std::string& file) {
    // Both are set before loading, since the offers made meanwhile use the root and name the file
    // in the log.
    root = panel;
    loadedFile = file;
    return loadLayout(file, panel, this) != nullptr;
}

void Binder::offerMember(const std::string& name, Node* node) {
    for (Member& member : members) {
        // No early end: the name may be declared by a base and by its derived panel, and each gets
        // the node. A node of another type is refused by the cast in Bound and leaves the member
        // unmet.
        if (member.name == name) member.met = member.bind(node);
    }
}

void Binder::offerHandler(const std::string& name, Node* button) {
    // Looked up anew after addSelector(), which can move the vector's elements and so invalidate
    // an earlier iterator.
    const auto find = [&] { return std::ranges::find(handlers, name, &Handler::name); };
    // Added only when a layout asks for it, so a panel without a close button is not logged as
    // lacking one.
    if (name == "onClose" && find() == handlers.end())
        addSelector("onClose", {root, &Node::removeFromParent});
    const auto handler = find();
    if (handler == handlers.end())
        return logLine("%s calls %s, which its panel lacks", loadedFile.c_str(), name.c_str());
    handler->button = button;
    if (auto* control = dynamic_cast<Control*>(button)) control->addHandler(handler->call);
    else if (auto* sprite = dynamic_cast<QzBaseTouchSprite*>(button)) sprite->onTouchEnd = handler->call;
}

static Node* findByTags(Node* node, const std::string& path) {
    std::istringstream tags(path);
    // For "100/1000" it reads 100, skips the slash, reads 1000 and stops at the end of the text. A
    // tag without a child makes the node null, which ends the walk too.
    for (int tag; node && tags >> tag; tags.ignore()) node = node->getChildByTag(tag);
    return node;
}

void Binder::layoutLoaded() {
    for (Member& member : members) {
        // A C++ name cannot begin with a digit, so a digit marks a path of tags.
        if (std::isdigit(member.name[0])) member.met = member.bind(findByTags(root, member.name));
        if (!member.met) logLine("%s lacks the %s %s", loadedFile.c_str(), member.type, member.name.c_str());
    }
    for (const Handler& handler : handlers) {
        if (!handler.button) logLine("%s lacks a button for %s", loadedFile.c_str(), handler.name.c_str());
    }
    // Before the observer exists, so that no notification can renew a panel whose loadLayer() has
    // not run.
    loadLayer();
    renewing.emplace("RENEW_NOTE", root, Callback<const Payload&>(root, [this](auto&&...) { renew(); }));
}

void Binder::renew() {
    // A notification missed off stage is no loss: PanelBase renews at the next onEnter().
    if (!root->isOnStage() || !isStillHis()) return;
    for (const auto& renewal : renewals) renewal();
}

void Binder::touch(int own, int buttons) {
    root->setTouchPriority(own);
    root->setTouchEnabled(true);
    setButtonPriorities(root, buttons);
}
