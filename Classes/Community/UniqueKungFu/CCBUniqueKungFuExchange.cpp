/*
 * Lists all collectable books by quality and, for the chosen one, shows its effects, its
 * collection reward and the price of composing it. onTouchItem sets the selection that the
 * details, the reward button and composing all work from. What was collected and claimed is known
 * from the server's counter alone: claiming a reward or composing a book ends with
 * askForCollection, and the answer redraws marks and button. Composing goes from the price check
 * through the request to a celebration popup, whose steps each start the next.
 */
#include "Community/UniqueKungFu/CCBUniqueKungFuExchange.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/PriceCheck.h"
#include "Community/UniqueKungFu/BookAttributes.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/BookCollection.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Celebrates a composed book: a burst, the book out of a light, and then the words.
class CCBUniqueKungFuCompose : public LayoutPanel<CCBUniqueKungFuCompose, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBUniqueKungFu/CCBUniqueKungFuCompose.ccbi";

    // To be called once the popup is shown, since it fills the layout's nodes. The first output is
    // the one celebrated, but all are kept, and onOK hands out the whole list.
    void setItem(const std::vector<item_unit_t>& made) {
        outputs = made;
        const item* const book = outputs.empty() ? nullptr : GameData::getItem(outputs.front().item_id);
        // Without a record no animation starts and title stays null; onOK still works, as it needs
        // the outputs alone.
        if (!book) return;
        Book->setItem(book->item_id);
        addBookName(Book, book->item_id, 200);

        const std::string words = formatLocalString("txt_kungfu_tip_result", bookQualityName(book->quarty));
        // Made and hidden before the burst starts, because onIconShowFinished uses the title
        // without a test.
        title =
            place(NodeIcon,
                  ColorLabelTTF::createParagraph(words, 26, Colors::yellow, {bookQualityColor(book->quarty)}),
                  {});
        title->visible = false;

        Sprite* const burst =
            EffectResource::createAnimateSprite("action/explode.plist",
                                                "explode%04d.png",
                                                1,
                                                12,
                                                {this, &CCBUniqueKungFuCompose::onExplodeFinished},
                                                1,
                                                0.125f);
        // The burst's end normally calls the next step. If there is no burst, it is called
        // directly, or the book would never appear.
        if (NodeIcon->addChild(burst)) burst->setScale(3);
        else onExplodeFinished();
    }

private:
    CCB_NODES(Node, NodeIcon, NodeTitle, Prize, SprLight)
    CCB_NODES(ItemView, Book)
    CCB_SELECTORS(onOK)

    void loadLayer() override { touch(-60, -61); }

    void onExplodeFinished() {
        SprLight->runAction(Act::forever(Act::rotateBy(1.5, 360)));
        Prize->visible = true;
        // Grows from 0.3 to 1.2 and settles at 1, so the words follow after 0.4 seconds.
        Prize->setScale(0.3f);
        Prize->runAction(Act::sequence({Act::scaleTo(0.3, 1.2f),
                                        Act::scaleTo(0.1, 1),
                                        Act::call(this, &CCBUniqueKungFuCompose::onIconShowFinished)}));
    }

    void onIconShowFinished() {
        title->visible = true;
        title->setScale(0.1f);
        // The title is a child of NodeIcon, so its goal is given relative to that node: with
        // NodeTitle at (200, 300) and NodeIcon at (200, 180) it moves to (0, 120).
        title->runAction(Act::together(
            {Act::scaleTo(0.3, 1), Act::moveTo(0.3, NodeTitle->position - NodeIcon->position)}));
    }

    void onOK() {
        // Uses outputs, a member of this popup, and so comes before the popup is removed.
        QzTopLayer::getInstance()->ShowRewards(outputs);
        removeFromParent();
    }

    std::vector<item_unit_t> outputs;
    Node* title = nullptr;
};

// Where he cannot, he is told how to get what is missing.
bool checkComposePrice(item_unit_t price) {
    // Gold has its own check with its own message. For the rest, a fragment opens the guide and
    // other items bring up a box with their name; an item without a record is refused silently.
    if (price.item_id == ItemId::gold) return checkPrice(price, "txt_kungfu_tip_err_charge");
    if (canPay(price)) return true;

    if (price.item_id == wildFragment) {
        CCBGetGuideLayer::showGetGuideLayer(GuideType::kungFuMaterial,
                                            getLocalString("txt_kungfu_tip_err_stuff"));
    } else if (const item* const pages = GameData::getItem(price.item_id)) {
        QzTopLayer::getInstance()->showOKMsgBox(
            formatLocalString("txt_kungfu_tip_err_chip", pages->item_name));
    }
    return false;
}

} // namespace

void CCBUniqueKungFuExchange::loadLayer() {
    createList();
    // The shelves come first because they fill icons. Choosing one at once gives the details and
    // buttons a selection to work with.
    if (!icons.empty()) onTouchItem(icons.front());
}

// The shelves

void CCBUniqueKungFuExchange::createList() {
    // The map keeps the qualities in rising order, so the lowest stands at the top of the list,
    // and a quality without books gets no shelf.
    std::map<int, std::vector<const item*>> byQuality;
    for (const auto& [id, book] : GameData::pItemConfig->getUniqueKungFuMap())
        byQuality[book->quarty].push_back(book);

    std::vector<Node*> rows;
    for (const auto& [quality, books] : byQuality) {
        // The title bar can be missing without harm: the shelf is added either way.
        if (Sprite* const bar = Sprite::create("public/label_bottom.png")) {
            addLabel(
                bar, bookQualityName(quality), 22, bar->getContentSize().centre(), bookQualityColor(quality));
            rows.push_back(bar);
        }
        rows.push_back(createContain(books));
    }
    NodeList->setCells(std::move(rows));
}

Node* CCBUniqueKungFuExchange::createContain(const std::vector<const item*>& books) {
    constexpr int columns = 3;
    constexpr Size cell{124, 114};
    // Rounds up: 7 books give (7 + 2) / 3 = 3 rows, and the shelf is 342 high.
    const int count = books.size(), rows = (count + columns - 1) / columns;

    Node* const shelf = Node::create();
    shelf->setContentSize({cell.width * columns, cell.height * rows});
    for (int index = 0; index < count; ++index) {
        // Heights count from the bottom, so rows are turned round to start at the top. With 3
        // rows, index 0 is at (62, 296), and index 4, in the second column and row, at (186, 182).
        const Point middle{cell.width * (index % columns + 0.5f),
                           cell.height * (rows - index / columns) - 46};
        ItemView* const icon = icons.emplace_back(place(shelf, ItemView::create(0), middle));
        icon->onTap = {this, &CCBUniqueKungFuExchange::onTouchItem};
        // The tag holds the item id, from which the selection and the collection marks are found
        // later.
        icon->tag = books[index]->item_id;
        icon->setItem(icon->tag);
        addBookName(icon, icon->tag, cell.width - 10);
    }
    return shelf;
}

// The chosen book

void CCBUniqueKungFuExchange::onTouchItem(Node* icon) {
    selected = icon->tag;
    // One frame exists at a time, so the old icon must lose its own before the new one is marked.
    if (selectionFrame) selectionFrame->removeFromParent();
    selectionFrame =
        place(icon, Sprite::create("public/public_bag_frame_sele.png"), icon->getContentSize().centre());

    // Dereferenced without a test: the id comes from an icon, and icons are made from the item
    // tables.
    showReelInfo(*GameData::getItem(selected));
    Reward->showRecipe(BookCollection::rewardRecipe(selected));
    const SwapItem_t* const recipe = GameData::getSwapItem(BookCollection::composeRecipe(selected));
    // A book without a recipe shows an empty price, and onCompose then does nothing.
    Price->show(recipe ? recipe->itemsIn : std::vector<item_unit_t>{});
    setGetState();
}

void CCBUniqueKungFuExchange::showReelInfo(const item& book) {
    SprBook->setPicture(formatText("item_%d.png", book.item_id));
    SprTitle->setPicture(formatText("CCBUniqueKungFu/title_%d.png", book.item_id));
    SprQuality->setPicture(formatText("CCBUniqueKungFu/quarty_%d.png", book.quarty));
    LblDescription->text = book.description;

    // Starts empty for each book, and the line break is put before all lines but the first.
    LblEffects->text.clear();
    for (const tUKF_ATTR_DESC& line : calcAttrStr(*UserData::sharedInstance()->hero, book))
        LblEffects->text += (LblEffects->text.empty() ? "" : "\n") + line.percentText();
}

// Collecting

void CCBUniqueKungFuExchange::askForCollection() {
    OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::bookCollection);
}

void CCBUniqueKungFuExchange::getCollectInfo(const cli_user_get_daily_event_out* counter) {
    if (!counter) return;
    // The two values are bit sets, with one bit for each book as given by bitOf. They must be
    // stored before the update below, which reads the collection without testing it.
    collection = {.collected = counter->value, .claimed = counter->value_b};
    updateCollectInfo();
}

// A book that he has never owned lies in the shade; one whose reward waits has a badge.
void CCBUniqueKungFuExchange::updateCollectInfo() {
    // Marks share this tag so that the next update can find and remove the old one. No other child
    // of an icon may use it.
    constexpr int markTag = 1001;
    for (ItemView* icon : icons) {
        const i64 bit = BookCollection::bitOf(icon->tag);
        const Size size = icon->getContentSize();
        icon->removeChildByTag(markTag);

        Node* mark = nullptr;
        // Three cases: never collected gives the shade, collected but unclaimed the beating badge,
        // and claimed no mark at all.
        if (!hasBit(collection->collected, bit)) {
            mark = place(icon, Sprite::create("CCBUniqueKungFu/notcollect.png"), size.centre());
        } else if (!hasBit(collection->claimed, bit)) {
            mark = place(icon,
                         Sprite::create("CCBUniqueKungFu/getAward.png"),
                         size.at(Anchor::topRight) - Point{8, 14});
            if (mark)
                mark->runAction(Act::forever(
                    Act::sequence({Act::scaleTo(0.2, 1.1f), Act::scaleTo(0.2, 1), Act::delay(0.6)})));
        }
        if (mark) mark->tag = markTag;
    }
    // The selected book's state may have changed with the same answer.
    setGetState();
}

void CCBUniqueKungFuExchange::setGetState() {
    // A book can be chosen before the server has answered, as loadLayer does, so an empty
    // collection has to be accepted here.
    const auto [collected, claimed] = collection.value_or(Collection{});
    const i64 bit = BookCollection::bitOf(selected);
    // Sets the words for the disabled state alone, where they tell a claimed reward from a book
    // not yet collected.
    BtnGet->setTitle(
        getLocalString(hasBit(claimed, bit) ? "txt_kungfu_btn_hasget" : "txt_kungfu_btn_uncollect"),
        ControlButton::State::disabled);
    // Enabled only for collected and unclaimed: with collected 0110 and claimed 0010, what is left
    // is 0100, so just the book at bit 2 can be claimed.
    CommonUtility::setBtnState(BtnGet, hasBit(collected & ~claimed, bit));
}

void CCBUniqueKungFuExchange::onGet() {
    OnlineManager::sharedManager()->userGetPlatformBonusToOnline(PlatformBonusType::bookCollection,
                                                                 BookCollection::numberOf(selected));
}

void CCBUniqueKungFuExchange::getBonusSucc(const cli_user_get_platform_bonus_out* claim) {
    // Other kinds of bonus are answered by the same message and must not show rewards here.
    if (!claim || claim->bonus_type != PlatformBonusType::bookCollection) return;
    QzTopLayer::getInstance()->ShowRecipeRewards(int(claim->recipe_id));
    // Marks and button are left as they are until the new counter comes.
    askForCollection();
}

// Composing

void CCBUniqueKungFuExchange::onCompose() {
    const SwapItem_t* const recipe = GameData::getSwapItem(BookCollection::composeRecipe(selected));
    // Merged, the prices stand by their ids: so gold is looked at first.
    if (!recipe || !std::ranges::all_of(QzTopLayer::mergeItemUnit(recipe->itemsIn), checkComposePrice))
        return;
    // The recipe is captured with the request, so the popup shows what was ordered even if another
    // book has been selected meanwhile.
    composing.send(recipe->ID, 1, {this, [recipe](auto* self) { self->getComposeSwap(*recipe); }});
}

void CCBUniqueKungFuExchange::getComposeSwap(const SwapItem_t& recipe) {
    if (auto* popup = QzTopLayer::getInstance()->showPopup<CCBUniqueKungFuCompose>())
        popup->setItem(recipe.itemsOut);
    // Asked for even if no popup appears, since the new book may be one he had not collected
    // before.
    askForCollection();
}
