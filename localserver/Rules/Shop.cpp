// The mall. Its shelves are empty.
#include "Network/Messages/Shop.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

cli_user_shop_info_out getShop(World&, Role&, const cli_user_shop_info_in& request) {
    return {.shop_kind = request.shop_kind, .page = request.page};
}

const Rules rules = {rule(Cmd::getShop, getShop)};

} // namespace

} // namespace Server
