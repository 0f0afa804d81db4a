/*
 * Works out what a book adds to a role's attributes, and orders, colours and names books for
 * display. calcAttrStr makes the lines for one book, measured against whatever is worn in the same
 * slot, and combSameValue joins the lines of several books into one list. Item records come from
 * GameData, and a book without one is sorted last and gets no name label.
 */
#include "Community/UniqueKungFu/BookAttributes.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "RoleData.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>

std::string tUKF_ATTR_DESC::valueText() const { return formatText("%s +%d", name, value); }
std::string tUKF_ATTR_DESC::percentText() const { return formatText("%s +%d%%", name, percent); }
std::string tUKF_ATTR_DESC::markedText() const { return formatText("$%s$ +%d%%", name, percent); }

// Points into role.books, so it must not be kept beyond a change to them.
const package_book_t* wornBook(const RoleData& role, int slot) {
    return role.hasUniqueKungFuItem(slot) ? &role.books.at(slot) : nullptr;
}

BookLines calcAttrStr(RoleData& role, const item& book) {
    struct Attribute {
        const char* nameKey;
        // A pointer to member, so that one loop can read the same field from the new book and from
        // the worn one.
        u32 item::*percent;
        i64 current;
    };
    // Must come before the getters below, which are read once into the table; this is why the role
    // is not const.
    role.refreshBaseAttr();
    const Attribute attributes[] = {{"txt_hp2", &item::life, role.getMaxHp()},
                                    {"txt_out_attack", &item::outAtt, role.getOutAttack()},
                                    {"txt_out_defend", &item::outDef, role.getOutDefence()},
                                    {"txt_in_attack", &item::inAtt, role.getInAttack()},
                                    {"txt_in_defend", &item::inDef, role.getInDefence()},
                                    {"txt_crit", &item::crit, role.getCrit()},
                                    {"txt_def_crit", &item::toughness, role.getToughness()}};

    const package_book_t* const worn = wornBook(role, book.item_type);
    const item* const rival = worn ? GameData::getItem(worn->item_id) : nullptr;

    BookLines lines;
    for (const auto& [nameKey, percent, current] : attributes) {
        if (book.*percent == 0) continue;
        // The current figure already holds the worn book's share, so that is divided out first.
        // With 1200 now, 20% worn and 30% new: 1200 * 30 / 120 = 300. With an empty slot the
        // divisor is 100, which gives 360. For the worn book itself it comes to what it adds now,
        // 200. The fraction is dropped.
        const double value = double(current) * (book.*percent) / (100.0 + (rival ? rival->*percent : 0));
        lines.push_back({LocalLanguage::getLocalString(nameKey), truncated<u32>(value), book.*percent});
    }
    return lines;
}

// Lines are matched by their displayed name: +5% and +3% under one name become +8%, and their
// values are added too.
BookLines combSameValue(const BookLines& lines) {
    BookLines merged;
    for (const tUKF_ATTR_DESC& line : lines) {
        const auto same = std::ranges::find(merged, line.name, &tUKF_ATTR_DESC::name);
        if (same == merged.end()) {
            merged.push_back(line);
        } else {
            same->value += line.value;
            same->percent += line.percent;
        }
    }
    return merged;
}

std::vector<package_book_t> sortBagUniqueKungFu(const std::map<u32, package_book_t>& books) {
    std::vector<package_book_t> sorted;
    for (const auto& [key, book] : books) sorted.push_back(book);
    // Quality is negated to put the highest first: (-5, 2) comes before (-5, 4), and that before
    // (-3, 1). INT32_MAX sends unknown books to the end, and the stable sort keeps the map's key
    // order among equals.
    std::ranges::stable_sort(sorted, {}, [](const package_book_t& book) {
        const item* const record = GameData::getItem(book.item_id);
        return record ? std::pair(-record->quarty, record->item_type) : std::pair(INT32_MAX, 0);
    });
    return sorted;
}

Color bookQualityColor(int quality) {
    static constexpr Color fromQuality2[] = {
        {150, 255, 0}, {0, 255, 255}, {214, 130, 255}, {250, 164, 42}, {255, 84, 72}};
    // Quality 2 takes the first colour and 6 the last; outside that range the name is white.
    return quality >= 2 && quality <= 6 ? fromQuality2[quality - 2] : Colors::white;
}

std::string bookQualityName(int quality) {
    return LocalLanguage::getLocalString(formatText("txt_kungfu_exchange_title_quarty%d", quality));
}

void addBookName(Node* icon, u32 itemId, float width) {
    const item* const book = GameData::getItem(itemId);
    if (!book) return;
    // The negative height puts the name under the icon's lower edge, so whoever places the icon
    // must leave room there.
    Label* const name = addOutlinedLabel(icon, book->item_name, 17, {icon->getContentSize().width / 2, -13});
    name->box.width = width;
    name->shrinksToFit = true;
}
