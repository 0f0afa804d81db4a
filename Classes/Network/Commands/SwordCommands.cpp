// The flying sword, the unique books and the hero's titles.
#include "Network/Messages/Sword.h"
#include "Network/Replies.h"
#include "Network/Wearing.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserData.h"

// Requests

int OnlineManager::userProcessSword(u32 operation) {
    return sendDataToOnline(Cmd::flySword, {.operation = operation});
}

int OnlineManager::uniqueKungFuChangeToOnline(u32 key, u32 itemId, u32 mode) {
    return sendDataToOnline(Cmd::changeBook, {.mode = mode, .key = key, .item_id = itemId});
}

// Only the key and item id of each book go to the server, not the whole package entry.
int OnlineManager::uniqueKungFuDeal(const List<package_book_t>& books, u8 dealMode) {
    cli_user_decompose_book_in request = {.deal_mode = dealMode};
    for (const package_book_t& book : books) request.books.push_back({book.key, book.item_id});
    return sendDataToOnline(Cmd::decomposeBooks, request);
}

// The server answers with an empty body, so the title id is also handed over as the last argument
// and comes back to getHeroTitleCbk as `worn`.
int OnlineManager::getHeroTitle(u8 titleId) {
    return sendDataToOnline(Cmd::useHeroTitle, {.title_id = titleId}, titleId);
}

// Replies

static void userProcessSwordCbk(const cli_user_fly_sword_out& reply) {
    using namespace SwordOperation;
    // An operation may stand on several lines: obtain posts SWORD_GET_NOTE and then SWORD_ON_NOTE,
    // as a new sword is worn at once.
    static constexpr std::pair<u32, const char*> notes[] = {
        {obtain, "SWORD_GET_NOTE"},
        {obtain, "SWORD_ON_NOTE"},
        {raiseStar, "SWORD_STARUP_NOTE"},
        {forceStar, "SWORD_STARUP_NOTE"},
        {raiseLevel, "SWORD_LEVELUP_NOTE"},
        {forceLevel, "SWORD_LEVELUP_NOTE"},
        {show, "SWORD_ON_NOTE"},
        {hide, "SWORD_OFF_NOTE"},
        {strengthen, "SWORD_STRONGUP_NOTE"},
    };

    UserData& user = *UserData::sharedInstance();
    // A strengthening is counted up here by one; level, stars and silver are left as they are. For
    // other operations the reply's level and stars replace the old ones.
    if (reply.operation == strengthen) {
        ++user.hero->swordStrengthen;
    } else {
        user.hero->swordLevel = u8(reply.sword_level);
        user.hero->swordStars = u16(reply.sword_stars);
        applyCost(ItemId::silver, reply.silver_cost);
    }
    if (reply.operation == obtain || reply.operation == show) user.swordState = UserData::swordWorn;
    if (reply.operation == hide) user.swordState = UserData::swordHidden;
    // Showing or hiding does not ask for the package again, nor does it announce changed
    // attributes.
    if (reply.operation != show && reply.operation != hide) {
        OnlineManager::sharedManager()->userGetPackageToOnline();
        post("ATTRBITECHANGE_NOTE");
    }

    // The loop runs to the end without a break, or the second note of obtain would be lost.
    for (const auto& [operation, note] : notes)
        if (operation == reply.operation) post(note, reply);
}

static void uniqueKungFuChangeToOnlineCbk(const cli_user_change_book_out& reply) {
    HeroData& hero = *UserData::sharedInstance()->hero;
    const Wearing::KeyChange moved = {reply.acted_key, reply.new_key};
    // A mode that is neither off nor on moves no book, yet the four notes still go out.
    if (reply.mode == Wearing::off) Wearing::takeOff<package_book_t>(hero, moved);
    if (reply.mode == Wearing::on)
        Wearing::putOn<package_book_t>(hero, moved, {reply.displaced_worn_key, reply.displaced_bag_key});

    post("ATTRBITECHANGE_NOTE");
    post("BAGSIZECHANGE_NOTE");
    post("UNIQUE_KUNGFU_CHANGE_NOTE");
    post("BAGEQUIPCHANGE_NOTE");
}

// The rewards are added before the note; the package is then asked for anew, since this handler
// itself takes no book out of the bag.
static void uniqueKungFuDealCbk(const cli_user_decompose_book_out& reply) {
    for (const auto& [id, count] : reply.rewards) applyReward(id, count);
    post("UNIQUE_KUNG_FU_DEAL", reply);
    OnlineManager::sharedManager()->userGetPackageToOnline();
}

static void getHeroTitleCbk(const no_body&, u8 worn) {
    UserData::sharedInstance()->hero->titleIndex = worn;
    post("GET_HERO_TITLE_OR_DOWN");
    post("HEROTITLE_EFFECT_REFRESH", int(worn));
    post("ATTRBITECHANGE_NOTE");
}

static const Replies swordReplies = {
    handled(Cmd::flySword, userProcessSwordCbk),
    handled(Cmd::changeBook, uniqueKungFuChangeToOnlineCbk),
    handled(Cmd::decomposeBooks, uniqueKungFuDealCbk),
    handled(Cmd::useHeroTitle, getHeroTitleCbk),
};
