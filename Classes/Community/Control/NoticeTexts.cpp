/*
 * Turns a broadcast into a localized text with its colours. The line's text field holds packed
 * words and names for most kinds, which Content reads by position; makeNoticeText() picks the
 * layout by the line's kind. The helpers look up items and fill the numbered texts, and a record
 * that is not found gives no notice at all.
 */
#include "Community/Control/NoticeTexts.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/QualityColors.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>

namespace {

constexpr Color nameColor{152, 245, 255};

// What a broadcast carries in place of a line of chat. Whatever lies beyond its end reads as zero.
struct Content {
    // The index counts words of 4 bytes. The test comes first because copy() throws when it starts
    // beyond the end. Of 6 bytes, word(0) takes the first four, word(1) the last two with the rest
    // left at zero, and word(2) is 0. Copying also spares the bytes from having to be aligned.
    u32 word(std::size_t index) const {
        u32 value = 0;
        if (index * sizeof value < bytes.size())
            bytes.copy(reinterpret_cast<char*>(&value), sizeof value, index * sizeof value);
        return value;
    }

    std::string_view text(std::size_t offset = 0, std::size_t size = std::string_view::npos) const {
        // The offset is held to the length, since substr() throws beyond it; a field past the end
        // is then empty. The text stops at the first zero byte, so the padding of a fixed field is
        // cut off.
        const std::string_view field = bytes.substr(std::min(offset, bytes.size()), size);
        return {field.begin(), std::ranges::find(field, '\0')};
    }

    std::string name(std::size_t offset, std::size_t size = std::string_view::npos) const {
        return fitToShow(text(offset, size));
    }

    // A view of the line's own text, so it and what text() returns are good only as long as the
    // line is. What goes into a notice is copied into strings.
    std::string_view bytes;
};

template <class... Values> NoticeText notice(int number, std::vector<Color> colors, const Values&... values) {
    return {LocalLanguage::formatLocalString(formatText("NoticeNode_tip_%d", number), values...),
            std::move(colors),
            true};
}

// The values stand between the sender and the item's name.
template <class... Values>
std::optional<NoticeText>
itemNotice(int number, std::string_view sender, u32 itemId, const Values&... values) {
    const item* const goods = GameData::getItem(itemId);
    // An item that the game's data does not have has no name to show, so the whole notice is
    // dropped.
    if (!goods) return std::nullopt;
    return notice(number, {nameColor, itemQualityColor(goods->quarty)}, sender, values..., goods->item_name);
}

std::optional<NoticeText> productNotice(std::string_view sender, Content content) {
    const item* const material = GameData::getItem(content.word(0));
    const item* const product = GameData::getItem(content.word(1));
    if (!material || !product) return std::nullopt;

    // The words are material, product and count. Texts 5 and 6 are for gems with a level, 7 and 8
    // for other products, the first of each pair for more than one. Two gems of level 3 use text
    // 5, and one sword uses text 8.
    const u32 count = content.word(2);
    const std::vector colors{nameColor, itemQualityColor(product->quarty)};
    const std::string &from = material->item_name, &name = product->item_name;
    if (product->itemClass() == ItemClass::gem && product->level > 0)
        return notice(count > 1 ? 5 : 6, colors, sender, from, product->level, name, count);
    return notice(count > 1 ? 7 : 8, colors, sender, from, name, count);
}

// Green up to 3, then blue, purple, and orange from 10.
Color vipColor(u32 level) { return itemQualityColor(2 + (std::clamp(level, 1u, 10u) - 1) / 3); }

} // namespace

std::optional<NoticeText> makeNoticeText(const cli_user_chat_out& line) {
    const Content content{line.text};
    const std::string sender = fitToShow(line.nick);
    // Read before the kind is known. For a kind that carries plain text these are just its first
    // bytes and go unused.
    const u32 first = content.word(0), second = content.word(1);

    switch (line.kind) {
    case NoticeKind::announcement:
        return NoticeText{std::string(content.text()), {}, true};
    case NoticeKind::urgentAnnouncement:
        // The text begins after the first word, at byte 4. If that word is 0, there is no notice.
        if (first != 0) return NoticeText{std::string(content.text(sizeof first)), {}, true};
        break;
    case NoticeKind::found:
        // Only the lowest byte of the first word chooses the text. With 1 the third word is shown
        // as well, between the sender and the item.
        return u8(first) == 1 ? itemNotice(1, sender, second, content.word(2))
                              : itemNotice(2, sender, second);
    case NoticeKind::arenaStreak:
        return notice(3, {nameColor}, sender, first);
    case NoticeKind::activityBegins:
        if (const auto* activity = GameData::getActivityConf(first))
            return notice(4, {nameColor}, activity->name);
        break;
    case NoticeKind::rareProduct:
    case NoticeKind::product:
        return productNotice(sender, content);
    case NoticeKind::forged:
        return itemNotice(9, sender, first);
    case NoticeKind::bossSlain:
        if (const auto* boss = GameData::getMonsterConf(first))
            return notice(10, {nameColor, Colors::lightRed}, sender, boss->name);
        break;
    case NoticeKind::arenaChampion:
        return notice(11, {nameColor}, sender, 1);
    case NoticeKind::towerFloor:
        return notice(12, {nameColor}, sender, first);
    case NoticeKind::won:
        return itemNotice(2, sender, first);
    case NoticeKind::guildNews:
        // The first word tells the kind of news, the second is a number, and the name starts
        // behind both at byte 8.
        if (first == 1) return notice(13, {nameColor, nameColor}, sender, second, content.name(8));
        if (first == 2) return notice(25, {nameColor}, content.name(8), 2);
        break;
    case NoticeKind::strengthened:
        // The words are swapped against the other item notices: here the item is the second, and
        // the first is the value shown before its name.
        return itemNotice(14, sender, second, first);
    case NoticeKind::flySword:
        return notice(first == 1 ? 20 : 21,
                      {nameColor, itemQualityColor(5)},
                      sender,
                      LocalLanguage::getLocalString(formatText("txt_sword%d", first)));
    case NoticeKind::vipLevel:
        // The colour goes up one step every three levels: 1 to 3 give quality 2, and level 7 gives
        // 2 + 6 / 3 = 4. From 10 on it stays at 5, though the text shows the real level.
        return notice(22, {nameColor, vipColor(first)}, sender, first);
    case NoticeKind::guildFounded:
        // The first name fills a fixed field of 32 bytes, and the second takes what follows.
        return notice(23, {nameColor, nameColor}, content.name(0, 32), content.name(32));
    case NoticeKind::teamWanted:
        return notice(24, {nameColor}, sender);
    }
    // Reached by kinds without a case and by the cases that break off above, for want of a record
    // or a known first word.
    return std::nullopt;
}
