// The tip of a martial-arts book: what it raises and by how much, and what can be done with it.
#pragma once

#include "Community/Control/QzTips.h"
#include "Network/Messages/Sword.h"

class RoleData;
struct item;

class UniqueKungFuTip : public QzTips, public BookTip {
public:
    enum Mode {
        priceOnly,
        plain,
        inBag,       // go to the martial arts, sell
        inKungFuBag, // wear, decompose
        worn,        // take off
    };

    static UniqueKungFuTip* create() { return new UniqueKungFuTip; }

    // False, and it stays empty, for a book that the tables lack. The icon may be null.
    bool setInfo(RoleData& role, const package_book_t& book, Mode mode, Node* icon, bool isCurrent = false);

    void showBook(Node* icon, u32 itemId) override;

private:
    void addButtons(const item& record, Mode mode);
    void addEffects(RoleData& role, const item& record);

    void onEquip() { change(true); }
    void onUnload() { change(false); }
    void change(bool wear);
    void onSell();
    void onDecompose();
    void onGo();

    package_book_t book;
};

// Shows the hero that tip; beside it that of the book which he wears in the same slot.
void UniqueKungFuTipShow(Node* icon, const package_book_t& book, UniqueKungFuTip::Mode mode);

// Sells or decomposes one book of the bag: the first asks the player, the second does not.
void UniqueKungFuDeal(const package_book_t& book, eUniqueKungFuDealType kind);
void UniqueKungFuDealConfirm(const package_book_t& book, eUniqueKungFuDealType kind);

// Shows what such a deal has brought.
void showUniqueKungFuDeal(const cli_user_decompose_book_out& result);
