// A deed on the local server, from the rule to the commit, among 2,000 roles and alone.
#include "Network/Commands.h"
#include "Network/Messages/All.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "bench/Bounds.h"
#include "engine/files.h"
#include "localserver/Rules.h"
#include "localserver/Store.h"

#include <fmt/format.h>

namespace {

// Times one deed, a wish for a single silver that the rules apply and the store then saves, in a
// town of 2,000 roles and in a town of one. Each town fills and saves its own world before the
// measuring starts, so that creating roles is no part of it.
struct Town {
    // The number of roles is in the file's name, which keeps the two towns from writing to the
    // same save.
    explicit Town(u32 roles) : store(fmt::format("{}{}.save", Files::writableFolder(), roles)) {
        for (u32 number = 1; number <= roles; ++number) {
            const std::string name = fmt::format("Hero{}", number);
            world.createRole(world.addAccount(name).id, 1, 1 + number % 3, name);
        }
        store.save(world);
    }

    void doDeed() {
        const std::vector<u8> wish = encoded(cli_user_cheat_item_in{ItemId::silver, 1});
        Server::Rules::apply(world, world.edit(*world.roles.begin()), Cmd::cheatItem, wish);
        store.save(world);
    }

    Server::World world{{.veterans = true}};
    Server::Store store;
};

void deedAmongTwoThousandRoles(benchmark::State& state) {
    GameData::loadAllConf();
    Town full(2000), empty(1);
    measureAgainst(
        state, 2, [&] { full.doDeed(); }, [&] { empty.doDeed(); });
}

} // namespace

BENCHMARK(deedAmongTwoThousandRoles)->Unit(benchmark::kMicrosecond)->UseRealTime();
