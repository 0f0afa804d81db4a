// Decoding a reply of 100 KB, against copying its bytes into lists of the same sizes.
#include "Network/Messages/Bag.h"
#include "bench/Bounds.h"

namespace {

void decodeBag(benchmark::State& state) {
    cli_user_get_package_out bag;
    bag.items.resize(2000);
    bag.cards.resize(1000);
    bag.stuff.resize(2000);
    bag.equipment.resize(600);
    bag.books.resize(200);
    const std::vector<u8> body = encoded(bag);

    const auto decodeIt = [&] {
        cli_user_get_package_out reply;
        decode(body, reply);
        benchmark::DoNotOptimize(reply);
    };
    const auto copyIt = [&] {
        cli_user_get_package_out copy = bag;
        benchmark::DoNotOptimize(copy);
    };
    measureAgainst(state, 4, decodeIt, copyIt);
}

} // namespace

BENCHMARK(decodeBag)->Unit(benchmark::kMicrosecond);
