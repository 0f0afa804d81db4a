// What holds for all commands alike. The replies are handed in directly, without a connection.
#include "Network/CommandInfo.h"
#include "Network/Replies.h"
#include "ResourcesManager/GameData.h"
#include "Utility/LocalLanguage.h"

#include <gmock/gmock.h>
#include <random>

using testing::UnorderedElementsAre;

class EveryReply : public testing::Test {
protected:
    // Loads texts and tables before the first reply, since the handlers look things up in them.
    // ASSERT_TRUE would not compile here, as a constructor cannot return a value.
    EveryReply() {
        LocalLanguage::loadLocalString();
        EXPECT_TRUE(GameData::loadAllConf());
    }

    // The body is only borrowed for the call. Of the head just the command is set, the rest keeps
    // its defaults.
    static void arrives(u16 command, std::span<const u8> body) {
        OnlineManager::sharedManager()->process_Online_CMD({.head = {.cmd = command}, .body = body});
    }

    LogCapture log;
};

TEST_F(EveryReply, IsKnownAndMayBeBlank) {
    for (const CommandInfo& command : allCommands()) {
        arrives(command.id, command.reply.blank());
        for (const char* complaint : {"unkown", "was dropped", "Assert"})
            EXPECT_EQ(log.count(complaint), 0) << command.name << ": " << complaint;
        // Emptied after each command, so that a complaint is counted against the one that caused
        // it.
        log.take();
    }
}

TEST_F(EveryReply, ThatIsTooLongIsDroppedOnlyWhereItIsChecked) {
    // The commands whose replies are checked for length. The comparison goes both ways: a check
    // that is added or removed has to be entered here.
    const std::vector<u16> checked = {
        502, 504, 507, 510, 512, 513, 515, 516, 518, 519, 521, 522, 528, 530, 531, 532, 533, 534, 536, 547,
        548, 549, 551, 552, 564, 565, 566, 567, 600, 601, 610, 611, 612, 620, 621, 630, 654, 670, 675, 677,
        678, 679, 680, 681, 682, 683, 694, 704, 705, 720, 721, 723, 724, 726, 727, 728, 731, 744, 750, 751,
        752, 753, 755, 762, 764, 765, 766, 767, 771, 772, 774, 803, 811, 812, 813, 851, 855, 856, 857};

    std::vector<u16> dropped;
    for (const CommandInfo& command : allCommands()) {
        std::vector<u8> body = command.reply.blank();
        // One byte more than the blank reply is enough to be too long.
        body.push_back(0);
        arrives(command.id, body);
        if (log.count("was dropped") > 0) dropped.push_back(command.id);
        log.take();
    }
    EXPECT_THAT(dropped, testing::UnorderedElementsAreArray(checked));
}

TEST_F(EveryReply, ButFiveEndsWithItsError) {
    // Collects the commands whose route has handleError set.
    std::vector<u16> goOn;
    for (const CommandInfo& command : allCommands())
        if (const ReplyRoute* route = Replies::find(command.id); route && route->handleError)
            goOn.push_back(command.id);
    EXPECT_THAT(goOn, UnorderedElementsAre(503, 620, 665, 666, 811));
}

// Words of pure chance would rarely pass a length check or name anything, so most are numbers that mean
// something: small counts and modes, ids, and the ends of the range. The sanitizers are the judges.
TEST_F(EveryReply, MayBeNonsense) {
    // Repeated values are drawn more often: 0 and 1 have three chances in 23 each, 2 has two.
    constexpr u32 telling[] = {0,     0,     0,     1,     1,          1,          2,         2,
                               3,     4,     5,     6,     8,          103,        1137,      2001,
                               21102, 40001, 60005, 70001, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF};
    // A fixed seed gives the same nonsense in every run, so a failure can be repeated.
    std::mt19937 chance(1);

    for (int round = 0; round < 100; ++round) {
        for (const CommandInfo& command : allCommands()) {
            std::vector<u8> body;
            // Even rounds keep the expected size. Odd rounds add 0 to 23 words, that is up to 92
            // bytes.
            const std::size_t size = command.reply.blank().size() + (round % 2) * 4 * (chance() % 24);
            // Seven words in eight come from the table, the eighth is any number.
            while (body.size() < size)
                byte_array_t(&body).write(chance() % 8 ? telling[chance() % std::size(telling)]
                                                       : u32(chance()));
            // The last word may reach past the size, as when a body of 10 bytes is filled with
            // three words, so the rest is cut off.
            body.resize(size);
            EXPECT_NO_THROW(arrives(command.id, body)) << command.name << " in round " << round;
        }
        log.take();
    }
}
