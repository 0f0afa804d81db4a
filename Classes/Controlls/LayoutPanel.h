// Panels that say what they take from their layout file and from the news, each name once:
//
//     CCB_NODES(Label, LblName, LblPrice)          nodes of the layout, by name
//     CCB_NUMBERED(Sprite, Slot, 1, 8)             "Slot1" to "Slot8", as Slot[1] to Slot[8]
//     CCB_AT(Node, facePlace, "100/1000")          a node of the layout, by its path of tags
//     CCB_SELECTORS(onBuy, onSell)                 functions behind buttons; "onClose" is there already
//     CCB_SELECTOR_AS("onRoleInfo", onDetail)      one that the layout calls by another name
//     CCB_OBSERVE("GOLD_NOTE", showGold)           a function called by a notification, on and off stage
//     CCB_OBSERVE_ON_STAGE("GOLD_NOTE", showGold)  the same, only while the panel is on stage
//     CCB_RENEW(askForGoods())                     done whenever it comes on stage, and there at "RENEW_NOTE"
//
// and, in the source file, CCB_PANEL(Class): then the router can open it by its name, the tests open it, and
// the gallery draws it. A handler takes its button as a Node*, or nothing. A constructor sends no request;
// behaviour starts in loadLayer(), which builds what never changes. What can change while the panel lies
// below another, or over a night, is shown by CCB_RENEW, which leaves alone what the player holds.
#pragma once

#include "Controlls/TouchLayer.h"
#include "engine/control_button.h"
#include "engine/each.h"
#include "engine/layout.h"
#include "engine/notifications.h"

#include <deque>
#include <optional>

#define CCB_NODES(Type, ...) EACH(CCB_NODE, Type, __VA_ARGS__)
#define CCB_NODE(Type, ...) __VA_OPT__(Bound<Type> __VA_ARGS__{this, #Type, #__VA_ARGS__};)
#define CCB_NUMBERED(Type, name, first, last) Numbered<Type> name{this, #Type, #name, first, last};
#define CCB_AT(Type, name, path) Bound<Type> name{this, #Type, path};
#define CCB_SELECTORS(...) EACH(CCB_SELECTOR, Self, __VA_ARGS__)
#define CCB_SELECTOR(Self, ...)                                                                              \
    __VA_OPT__(Selector __VA_ARGS__##_{this, #__VA_ARGS__, {this, &Self::__VA_ARGS__}};)
#define CCB_SELECTOR_AS(name, method)                                                                        \
    Selector CCB_JOIN(selector, __LINE__){this, name, {this, &Self::method}};
#define CCB_OBSERVE(name, method) Observer CCB_JOIN(observer, __LINE__){name, this, &Self::method};
#define CCB_OBSERVE_ON_STAGE(name, method)                                                                   \
    StageObserver CCB_JOIN(observer, __LINE__){name, this, &Self::method};
#define CCB_RENEW(...) Renewal CCB_JOIN(renewal, __LINE__){this, [this] { __VA_ARGS__; }};
#define CCB_JOIN(a, b) CCB_JOIN_2(a, b)
#define CCB_JOIN_2(a, b) a##b
#define CCB_PANEL(Class) static const bool Class##Known = registerPanel(#Class, panelKindOf<Class>());

// Lets layouts contain this class under its name, with the properties of the node class that it is derived
// from.
#define CCB_KIND(Class)                                                                                      \
    static const bool Class##IsAKind = Layouts::addKind(#Class, [](auto&) { return Class::create(); });

// What a panel takes from its layout. Its members enter themselves here while it is constructed. The work on
// the lists stands in the source file: each panel compiles in half the time.
class Binder : private LayoutOwner {
public:
    struct Member {
        const char* type;
        std::string name; // or path of tags
        std::function<bool(Node*)> bind;
        bool met = false;
    };
    struct Handler {
        std::string name;
        Callback<Node*> call;
        Weak<Node> button; // the last that calls it
    };

    void addMember(const char* type, std::string name, std::function<bool(Node*)> bind);
    void addSelector(const char* name, Callback<Node*> call);
    void addRenewal(std::function<void()> renewal) { renewals.push_back(std::move(renewal)); }
    const std::vector<Member>& declaredMembers() const { return members; }
    const std::vector<Handler>& declaredHandlers() const { return handlers; }

protected:
    virtual void loadLayer() {} // called once, when every member is there: behaviour starts here

    // The panel's own priority, and that of all buttons (touch sprites too) and edit boxes that are in it
    // now.
    void touch(int own, int buttons);

    bool load(Node* panel, const std::string& file);
    void renew();                              // what CCB_RENEW says; off stage nothing
    virtual bool isStillHis() { return true; } // false when the panel gives way instead

private:
    void offerMember(const std::string& name, Node* node) override;
    void offerHandler(const std::string& name, Node* button) override;
    void layoutLoaded() override;

    std::vector<Member> members;
    std::vector<Handler> handlers;
    std::vector<std::function<void()>> renewals;
    std::optional<Observer> renewing;
    Node* root = nullptr;
    std::string loadedFile;
};

// A node of the layout. Where the layout lacks it, one that never comes on stage stands in: the panel then
// shows less instead of crashing.
template <class T> class Bound {
public:
    Bound(Binder* panel, const char* type, std::string name) {
        panel->addMember(
            type, std::move(name), [this](Node* found) { return bool(node = dynamic_cast<T*>(found)); });
    }
    Bound(const Bound&) = delete;

    operator T*() const {
        if (!node) node = new T;
        return node;
    }
    T* operator->() const { return *this; }

private:
    mutable Ref<T> node;
};

// Nodes whose names differ in a number. One outside the range is a stand-in too.
template <class T> class Numbered {
public:
    Numbered(Binder* panel, const char* type, const char* name, int first, int last) : first(first) {
        for (int number = first; number <= last; ++number)
            nodes.emplace_back(panel, type, name + std::to_string(number));
    }

    T* operator[](int number) const {
        return number >= first && number - first < size() ? nodes[number - first] : new T;
    }
    int size() const { return nodes.size(); }
    auto begin() const { return nodes.begin(); }
    auto end() const { return nodes.end(); }

private:
    int first;
    std::deque<Bound<T>> nodes;
};

struct Selector {
    Selector(Binder* panel, const char* name, Callback<Node*> call) { panel->addSelector(name, call); }
};

struct Renewal {
    Renewal(Binder* panel, std::function<void()> renewal) { panel->addRenewal(std::move(renewal)); }
};

// An Observer for nodes that hear nothing while they are off stage.
class StageObserver : Observer {
public:
    template <class T, class Method>
    StageObserver(const std::string& name, T* owner, Method method)
        : Observer(name, owner, Callback<const Payload&>(owner, [method](T* owner, const Payload& news) {
                       if (owner->isOnStage()) deliver(owner, method, news);
                   })) {}
};

// Makes any node class the base of panels.
template <class Base> class PanelBase : public Base, public Binder {
protected:
    void onEnter() override {
        Base::onEnter();
        renew();
    }
};

// The base of panel D. Base is a node class or another panel.
template <class D, class Base = TouchLayer>
class LayoutPanel : public std::conditional_t<std::derived_from<Base, Binder>, Base, PanelBase<Base>> {
public:
    // Null when there is no such layout.
    static D* create(const std::string& file = D::layoutFile) {
        D* panel = new D;
        return panel->load(panel, file) ? panel : nullptr;
    }

protected:
    using Self = D;
};

// How to make a panel of which only the name is known.
struct PanelKind {
    std::string layoutFile;                   // empty for one that is built in code
    Node* (*create)(const std::string& file); // an empty name stands for its own
    Binder* (*construct)(); // without a layout, to see what it declares; null for one built in code
};

bool registerPanel(const char* name, PanelKind kind);
const std::map<std::string, PanelKind>& panels(); // every CCB_PANEL

template <class T> PanelKind panelKindOf() {
    if constexpr (std::derived_from<T, Binder>) {
        return {
            T::layoutFile,
            [](const std::string& file) -> Node* { return T::create(file.empty() ? T::layoutFile : file); },
            []() -> Binder* { return new T; }};
    } else {
        return {"", [](const std::string&) -> Node* { return T::create(); }, nullptr};
    }
}

namespace CCBDefine {

// The panel of that name, from its own layout or another; null when there is none. The caller adds it.
Node* createCCBNode(const std::string& className, const std::string& layoutFile = {});

// A layout that no class stands behind.
Node* createSimpleCCBNode(const std::string& layoutFile);

} // namespace CCBDefine
