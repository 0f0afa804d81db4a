/*
 * Checks how messages are turned into bytes and back, how they are logged and how a frame's check
 * word is made. One test fills each request and reply of the command table with distinct values
 * and sends it through encoding and decoding, cutting it at every byte on the way. The others
 * compare with fixed bytes and sizes, because encoder and decoder could share a mistake and still
 * agree with each other. The helpers at the top build those byte strings.
 */
#include "Network/CommandInfo.h"
#include "Network/Commands.h"
#include "Network/Frame.h"
#include "Network/Messages/All.h"

#include <gmock/gmock.h>

#include <numeric>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Spaces may stand between bytes but not within one, as two digits are taken at a time: "33 34"
// gives 0x33 and 0x34. Other characters make stoi throw or end the number early.
std::vector<u8> hex(std::string_view digits) {
    std::vector<u8> bytes;
    for (std::size_t at = 0; (at = digits.find_first_not_of(' ', at)) != digits.npos; at += 2)
        bytes.push_back(std::stoi(std::string(digits.substr(at, 2)), nullptr, 16));
    return bytes;
}

// The left side is taken by value, so a chain of sums extends a temporary and leaves named vectors
// as they were.
std::vector<u8> operator+(std::vector<u8> first, const std::vector<u8>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

// The parentheses matter: in braces the count would be taken for an element.
std::vector<u8> times(std::size_t count, u8 byte) { return std::vector<u8>(count, byte); }

// Gives each number and text another value, and each list two elements.
struct Filler {
    // A message's fields() calls this for its members, as the filler is passed to it as the
    // visitor.
    template <class T> bool operator()(const char*, T&& value) {
        fill(value);
        return true;
    }

    // The order of the branches decides: numbers first, then texts, then nested messages, and
    // whatever remains is treated as a sequence of elements.
    template <class T> void fill(T& value) {
        if constexpr (std::is_arithmetic_v<T>) {
            // All bytes of the step are odd and differ, so the value also changes when cut to a
            // small type. From 0, the first number is 0x0F as a u8 and 0x0D0F as a u16.
            value = T(next += 0x01030507'090B0D0F);
        } else if constexpr (std::convertible_to<T, std::string_view>) {
            value = T(std::to_string(++next));
        } else if constexpr (Cmessage<T>) {
            value.fields(*this);
        } else {
            // Only lists that can grow get two elements; a fixed array keeps its size and is
            // filled as it is.
            if constexpr (requires { value.resize(2); }) value.resize(2);
            for (auto& element : value) fill(element);
        }
    }
    // The wrapper is filled through the list inside it.
    template <class T> void fill(Uncounted<T>& list) { fill(list.values); }

    // Shared by nested messages and list elements, so that two fields swapped or read twice show
    // up in the comparison.
    u64 next = 0;
};

// Each beginning lies in memory of just its size, where the sanitizer sees a step too far.
void expectNoPartIsWhole(const char* name,
                         const std::vector<u8>& bytes,
                         bool (*isWhole)(std::span<const u8>)) {
    // Runs from no bytes at all to one byte short of the whole. The failed assertion leaves only
    // this function, so the other messages are still tested.
    for (auto end = bytes.begin(); end != bytes.end(); ++end)
        ASSERT_FALSE(isWhole(std::vector<u8>(bytes.begin(), end)))
            << name << " cut at " << end - bytes.begin();
    // One byte too many is refused as well: decoding must use up exactly what it was given.
    EXPECT_FALSE(isWhole(bytes + hex("00"))) << name;
}

// The received message starts with its defaults while the sent one is filled, so a field that
// decoding passes over makes them differ. The lambda captures nothing, which lets it be passed as
// a plain function pointer.
template <class Message> bool survivesTheWay(const char* name) {
    Message sent, received;
    Filler().fill(sent);
    const std::vector<u8> bytes = encoded(sent);
    expectNoPartIsWhole(name, bytes, [](std::span<const u8> part) {
        Message message;
        return decode(part, message);
    });
    return decode(bytes, received) && received == sent;
}

} // namespace

TEST(Messages, ArriveAsTheyWereSentAndNoPartPassesForTheWhole) {
    // The template gives each message type a function of the same signature, so types that have
    // nothing in common fit into one table.
    const std::pair<const char*, bool (*)(const char*)> messages[] = {
#define MESSAGE(Name) {#Name, survivesTheWay<Name>},
#define BOTH(name, id, In, Out) MESSAGE(In) MESSAGE(Out)
        ALL_COMMANDS(BOTH) MESSAGE(cli_user_adjust_package_out)};
    for (const auto& [name, survives] : messages) EXPECT_TRUE(survives(name)) << name;
}

// Game and local server share the declarations, so only figures from outside show a field that is missing.
TEST(Messages, HaveTheSizesThatOtherServersExpect) {
    const struct {
        u16 command;
        std::size_t request, reply;
    } commands[] = {{500, 152, 437}, {601, 0, 265}, {547, 17, 28}, {548, 80, 68},  {591, 0, 56},
                    {596, 0, 40},    {597, 28, 0},  {641, 0, 366}, {642, 4, 1124}, {645, 8, 153},
                    {648, 0, 172},   {671, 44, 0},  {675, 32, 46}, {690, 4, 52},   {699, 0, 192},
                    {703, 4, 476},   {745, 0, 48},  {801, 8, 36},  {815, 10, 4},   {900, 88, 16}};
    // The numbers must belong to known commands, since the result of the search is used at once.
    for (const auto& [command, request, reply] : commands) {
        EXPECT_EQ(findCommand(command)->request.blank().size(), request) << command;
        EXPECT_EQ(findCommand(command)->reply.blank().size(), reply) << command;
    }

    EXPECT_EQ(get_msg_len(cli_proto_head_t()), 18);
    EXPECT_EQ(get_msg_len(package_equipment_t()), 64);
    EXPECT_EQ(get_msg_len(follower_info_t()), 14);
    EXPECT_EQ(get_msg_len(bulletin_templet_data_head_t()), 344);
    EXPECT_EQ(get_msg_len(escort_info()), 52);
    EXPECT_EQ(get_msg_len(activity_msglog_t()), 52);
    EXPECT_EQ(get_msg_len(partner_info_t()), 920);
    EXPECT_EQ(get_msg_len(cli_user_recall_partner_out()), 828);
    EXPECT_EQ(get_msg_len(login_extension_t()), 196);
}

TEST(Messages, AStoneTravelsKeyFirstUnlessItIsWorn) {
    const star_ston_info_t stone = {.star_key = 7, .item_id = 110005, .slot = 2, .level = 3};
    // The first list is preceded by its count of 1, while the closing 4 has none. 110005 is
    // 0x1ADB5, so it travels with its lowest byte first as b5ad0100.
    EXPECT_EQ(encoded(cli_user_astrology_out{1, 50, {stone}, {4}}),
              hex("01000000 32000000 01000000 07000000 b5ad0100 02000000 03000000 04000000"));
    EXPECT_EQ(encoded(worn_star_t{stone}), hex("b5ad0100 07000000 02000000 03000000"));
}

TEST(Messages, LongTextsAreCutInBothDirections) {
    // The length sent is that of the cut text, 255 or ff. Fixed fields differ: the nickname keeps
    // 31 letters and a closing zero, the guild's name fills all 32 bytes, and the last one is
    // padded to 64.
    EXPECT_EQ(encoded(cli_user_chat_in{.channel = 1, .text = std::string(300, 'a')}),
              hex("01000000 00000000 ff000000") + times(255, 'a'));
    EXPECT_EQ(encoded(cli_user_change_nick_in{std::string(40, 'a')}), times(31, 'a') + hex("00"));
    EXPECT_EQ(encoded(cli_guild_search_by_name_in{std::string(40, 'a')}), times(32, 'a'));
    EXPECT_EQ(encoded(cli_get_max_fight_role_in{std::string(40, 'a')}), times(32, 'a') + times(32, 0));

    cli_user_chat_out line;
    // The text announces 0x12c, or 300, bytes. Only 255 are kept, but all 300 have to be read, or
    // the rest would count as surplus.
    ASSERT_TRUE(
        decode(hex("09000000") + times(32, 'n') + times(24, 0) + hex("2c010000") + times(300, 'a'), line));
    EXPECT_EQ(line.nick, std::string(32, 'n'));
    EXPECT_EQ(line.text, std::string(255, 'a'));
}

TEST(Messages, TheLoginExtensionMayBeShorterOrLongerThanTheGameKnows) {
    // Puts the block, preceded by its length, between the part before it and a list of two
    // numbers. That list is read correctly only if the whole block was stepped over.
    const auto replyWith = [](const std::vector<u8>& block) {
        return times(257, 0) + encoded(u32(block.size())) + block + hex("02000000 05000000 06000000");
    };
    std::vector<u8> block(1024);
    std::iota(block.begin(), block.end(), 0); // each byte is its offset

    cli_user_login_ex_out reply;
    // The game knows 196 bytes, the last of which is at offset 195, and skips the other 828. A
    // value names its place: 0x3f3e3d3c was read from offset 60.
    ASSERT_TRUE(decode(replyWith(block), reply));
    EXPECT_EQ(reply.extension.tutorial_bytes[0], 16);
    EXPECT_EQ(reply.extension.double_exp_timer, 0x3f3e3d3c);
    EXPECT_EQ(reply.extension.energy_purchases, 0x9b9a9998);
    EXPECT_EQ(reply.extension.give_vip, 0xa8a7);
    EXPECT_EQ(reply.extension.active_title, 181);
    EXPECT_EQ(reply.extension.chaos_prize_state, 195);
    EXPECT_THAT(reply.pair, ElementsAre(5, 6));

    // Six bytes reach only to the first word. What is missing becomes 0, even where the same
    // object still held values from the longer block.
    ASSERT_TRUE(decode(replyWith(hex("01000000 0203")), reply));
    EXPECT_THAT(reply.extension.tutorial_words, ElementsAre(0x0302, 0, 0));
    EXPECT_EQ(reply.extension.chaos_prize_state, 0);

    // The limit is 1024 bytes; one more is refused.
    EXPECT_FALSE(decode(replyWith(block + hex("00")), reply));
}

TEST(Messages, CountsAndLengthsThatLieGetNoMemory) {
    cli_user_get_item_list_count_out counts;
    EXPECT_TRUE(decode(hex("ffffffff"), counts)); // signed, and so empty
    // About two thousand million items are announced, but one and a half follow. The list grows
    // with what is read, so the whole item stays, decoding fails and little memory is taken.
    EXPECT_FALSE(decode(hex("ffffff7f 01000000 02000000 03000000"), counts));
    EXPECT_THAT(counts.items, ElementsAre(item_unit_t{1, 2}));
    EXPECT_LE(counts.items.capacity(), 2);

    cli_guild_get_member_list_out members;
    // The 100 bytes hold two members and a part of a third.
    EXPECT_FALSE(decode(hex("ffffffff") + times(100, 0), members)); // unsigned
    EXPECT_EQ(members.members.size(), 2);
    EXPECT_LE(members.members.capacity(), 4);

    cli_user_deal_friend_reqeust_in answers;
    EXPECT_FALSE(decode(hex("ffffffff 01000000 07000000"), answers));
    EXPECT_THAT(answers.user_ids, ElementsAre(7));

    cli_user_get_pay_bill_no_out bill;
    // The length 0xfffffffc plus the 4 bytes that follow would wrap to 0 in 32 bits, so a careless
    // sum could pass as fitting. The id read before it stays.
    EXPECT_FALSE(decode(hex("05000000 fcffffff 41414141"), bill));
    EXPECT_EQ(bill, cli_user_get_pay_bill_no_out{.bill_id = 5});
}

TEST(Messages, TheLogShowsNeitherSecretsNorForgedLines) {
    cli_user_login_in login = {
        .nickname = "a\"\nb", .access_token = "hidden", .mac = "hidden", .imei = "hidden"};
    // Filled with one striking number, so that any byte of the token in the log would be found as
    // 77.
    login.session.token.fill(77);

    const std::string line = findCommand(Cmd::login)->request.describe(encoded(login));
    // The quote and the line break are written as codes, so a nickname can neither end its own
    // quotes nor begin a new line in the log.
    EXPECT_THAT(line, HasSubstr(R"(nickname: "a\x22\x0ab")"));
    EXPECT_THAT(line, Not(HasSubstr("hidden")));
    EXPECT_THAT(line, Not(HasSubstr("77")));
    EXPECT_EQ(testing::PrintToString(cli_touch_friend_out{{{0, 50}, {2, 1}}}),
              "{gains: [{item_id: 0, count: 50}, {item_id: 2, count: 1}]}");
}

TEST(Frames, TheCheckWordIsTheVersionOrAKeyedSum) {
    const auto body = hex("33 34 35 36 37 38 39"); // behind the key "12": the text by which a CRC is known
    // Only the key's lower half counts, lowest byte first: 0x3231 gives "12", and with the body
    // the sum runs over "123456789". Without a body the word is 0, and login and keep-alive carry
    // the version 7 instead.
    EXPECT_EQ(checkWordFor(Cmd::swap, 0xabcd'3231, 7, body), 0xcbf43926);
    EXPECT_EQ(checkWordFor(Cmd::getPackage, 1, 7, {}), 0);
    EXPECT_EQ(checkWordFor(Cmd::login, 1, 7, body), 7);
    EXPECT_EQ(checkWordFor(Cmd::keepAlive, 1, 7, {}), 7);
}
