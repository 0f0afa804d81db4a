/*
 * Turns stored chat messages into what the lists display. inOrder copies the stores into lists
 * sorted by time, and createPublicLine and createFriendLine build one message into one row. Both
 * fill a ChatRow from left to right, with the names and fixed words before the text, since the
 * text is wrapped to the width that is left. finish comes last, because the height of the row is
 * not known until the tallest part is in.
 */
#include "Community/Chat/ChatLineView.h"

#include "Community/Control/QzTips.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzLblButton.h"
#include "Network/ChatLines.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

std::vector<messageBody> inOrder(const UserData::MessageStore& store) {
    std::vector<messageBody> lines;
    for (const auto& [slot, line] : store) lines.push_back(line);
    // The sort is stable, so lines with the same Time keep the order in which the store lists
    // them. They are copies, and a caller may take the list apart without touching the store.
    std::ranges::stable_sort(lines, {}, &messageBody::Time);
    return lines;
}

std::vector<messageBody> inOrder(const UserData::MessageStore& one, const UserData::MessageStore& another) {
    std::vector<messageBody> lines;
    // merge needs sorted input, so each store is put in order first. On equal times the lines of
    // the first store go ahead: 3, 7 and 5, 7 become 3, 5, 7, 7, with the first 7 from "one".
    std::ranges::merge(inOrder(one),
                       inOrder(another),
                       std::back_inserter(lines),
                       {},
                       &messageBody::Time,
                       &messageBody::Time);
    return lines;
}

bool isSystemLine(const messageBody& line) {
    return line.UnitID == systemSpeaker || line.UnitID == teamInvitation;
}

static bool isOwnLine(const messageBody& line) { return line.UserID == UserData::sharedInstance()->userId; }

u32 otherPartyOf(const messageBody& friendLine) {
    // A private line has the player at one end. If he sent it, the friend is the target, otherwise
    // the sender.
    return isOwnLine(friendLine) ? friendLine.TargetID : friendLine.UserID;
}

Node* createColorLabelTTF(const messageBody& line, float fontSize, float width, std::size_t mostCharacters) {
    const auto coloured = line.IsJson ? CommonUtility::readJsonMessage(line.Msg) : std::nullopt;
    // The raw text passes through fitToShow and carries no colours; a message that readJsonMessage
    // could read is taken as it was returned.
    CommonUtility::ColouredMessage message =
        coloured.value_or(CommonUtility::ColouredMessage{fitToShow(line.Msg)});
    // In UTF-8 the number of characters equals the number of bytes only if each character is plain
    // ASCII. One accented letter is enough to make this false.
    const bool isLatin = CommonUtility::getUTF8Length(message.text) == message.text.size();
    if (isLatin) mostCharacters *= 2; // its letters are half as wide
    // With a limit of 16, forty ASCII letters are cut to 32 and get the ellipsis on top. A limit
    // of 0 stays 0 when doubled, so it still means uncut.
    if (mostCharacters != 0 && CommonUtility::getUTF8Length(message.text) > mostCharacters)
        message.text = CommonUtility::getStringByLength(message.text, mostCharacters) + "…";

    const Color color = isSystemLine(line) ? Colors::yellow : Colors::white;
    return ColorLabelTTF::createParagraph(message.text, fontSize, color, message.colors, width);
}

namespace {

// Puts the parts of a line one after the other, hanging from its top.
class ChatRow {
public:
    static constexpr float fontSize = 22, gap = 6;

    explicit ChatRow(float width) : width(width) {}

    void addWord(const std::string& text, Color color) { add(word(text, color)); }

    void addColon() {
        // add leaves a gap after each part. Taking it back sets the colon right against the name:
        // after a name 50 wide, x goes from 56 to 50.
        x -= gap;
        addWord(getLocalString("chat_colon"), Colors::white);
    }

    static Node* link(const std::string& text, bool underlined, Callback<Node*> onTap) {
        QzLblButton* const button = QzLblButton::create(text, Fonts::bold, fontSize, 0);
        button->setColor(Colors::green);
        button->setLine(underlined);
        button->onTouchEnd = std::move(onTap);
        return button;
    }

    void addName(const std::string& nick) { add(narrowed(word(bracketed(nick), Colors::green))); }

    void addName(const std::string& nick, bool underlined, u32 userId, const ChatLineActions& actions) {
        // The tap comes after this ChatRow is gone, so the closure holds its own copies of the
        // actions, the id and the nick, and nothing of the ChatRow itself.
        add(narrowed(link(bracketed(nick), underlined, {row, [=](Node*) { actions.onName(userId, nick); }})));
    }

    void addText(const messageBody& line, float keptFree = 0) {
        // The text gets all the width that remains, so whatever stands before it must be in
        // already. With a width of 400, x at 150 and 66 kept free, it wraps at 184.
        add(createColorLabelTTF(line, fontSize, width - x - keptFree));
    }

    void add(Node* part) {
        place(row, part, {x, 0}, Anchor::topLeft);
        // The bounding box counts a part's scale, which the content size does not, so a name that
        // was scaled down takes no more room than it fills.
        x += part->getBoundingBox().width + gap;
        height = std::max(height, part->getBoundingBox().height);
    }

    Node* finish() {
        // Until now the parts hang below y = 0. Lifting their top edges to the final height brings
        // them inside the row: with parts 26 and 52 high, both tops end at 52.
        for (Node* part : row->getChildren()) part->position.y = height;
        row->setContentSize({width, height});
        return row;
    }

    Node* const row = Node::create();

private:
    static Node* word(const std::string& text, Color color) {
        Label* const label = Label::create(text, Fonts::bold, fontSize);
        label->color = color;
        return label;
    }

    static std::string bracketed(const std::string& nick) {
        return formatLocalString("CCBChatLayer1_tip_16", fitToShow(nick));
    }

    Node* narrowed(Node* name) const {
        // A long name may take a third of the row at most, so that room is left for the text.
        shrinkInto(name, {width / 3, name->getContentSize().height});
        return name;
    }

    const float width;
    float x = 0, height = 0;
};

} // namespace

Node* createPublicLine(const messageBody& line, float width, const ChatLineActions& actions) {
    ChatRow row(width);
    if (isSystemLine(line)) {
        row.addWord(getLocalString("CCBChatLayer1_tip_20"), Colors::lightRed);
    } else {
        // The level is shown only if knownRole gives the UnitID back unchanged.
        if (line.UnitID == knownRole(line.UnitID))
            row.addWord(formatLocalString("txt_new_re_vip", line.VipLevel), Colors::gold);
        if (isOwnLine(line)) row.addName(line.Nick);
        else row.addName(line.Nick, true, line.UserID, actions);
    }
    row.addColon();

    if (line.UnitID != teamInvitation) {
        row.addText(line);
    } else {
        // The link is made before the text but added after it, because its width must be known to
        // be kept free. A link 60 wide reserves 66 with the gap, and the text wraps before it. The
        // closure copies the line, which may be gone by the time of the tap.
        Node* const join = ChatRow::link(getLocalString("CCBChatLayer1_tip_21"),
                                         true,
                                         {row.row, [=](Node*) { actions.onJoinTeam(line); }});
        row.addText(line, join->getContentSize().width + ChatRow::gap);
        row.add(join);
    }
    return row.finish();
}

Node* createFriendLine(const messageBody& line,
                       const std::string& friendName,
                       float width,
                       const ChatLineActions& actions) {
    ChatRow row(width);
    if (isOwnLine(line)) row.addWord(getLocalString("CCBChatLayer1_tip_19"), Colors::gold);
    // The name is the friend's in both directions, so the tap must carry the other party's id and
    // not the sender's. The words around it tell who spoke.
    row.addName(friendName, false, otherPartyOf(line), actions);
    row.addWord(getLocalString(isOwnLine(line) ? "CCBChatLayer1_tip_18" : "CCBChatLayer1_tip_17"),
                Colors::gold);
    row.addText(line);
    return row.finish();
}
