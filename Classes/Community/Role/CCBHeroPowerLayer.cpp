// Where a role's fight points come from: each source's share, against the most that it can give. Nothing in
// the game opens it.
#include "Community/Control/ListBox.h"
#include "Community/Role/CCBHeroDetailInfoLayer.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/AttributeFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

namespace {

// Loading hands the player's hero to setHeroData; show then turns him into a list of shares, and
// createNode makes one row of each.
class CCBHeroPowerLayer : public LayoutPanel<CCBHeroPowerLayer, RoleView> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/HeroPowerLayer.ccbi";

private:
    // Marks in place of points, negative so that they cannot be mistaken for a real share. The
    // first may stand for either number, the second only for a maximum.
    static constexpr int none = -1, unlimited = -2;
    struct Share {
        const char* titleKey;
        int current, maximum;
    };

    CCB_NODES(Sprite, heroSprite)
    CCB_NODES(ListBox, Shares)

    void loadLayer() override { setHeroData(UserData::sharedInstance()->hero); }

    void show(RoleData& shown) override {
        showHeroPortrait(heroSprite);
        Shares->fill(sharesOf(shown), createNode);
    }

    // A missing row counts as 0 points. For a role without rows the level line therefore reads 0
    // against dashes.
    static int pointsOf(const RoleAttrConf_t* row) { return row ? LIB_FORMULA::getFightPoint(*row) : 0; }

    // The limits of training are put into an attribute row, so that the same formula turns them
    // into points. Without a row all limits are zero.
    static int mostFromTraining(const RoleAttrConf_t* row) {
        const RoleMaxTrainAttr_t most = row ? row->maxTrain : RoleMaxTrainAttr_t{};
        return LIB_FORMULA::getFightPoint(RoleAttrConf_t{.hp = u64(most.hp),
                                                         .outAttack = u32(most.outAttack),
                                                         .outDef = u32(most.outDef),
                                                         .inAttack = u32(most.inAttack),
                                                         .inDef = u32(most.inDef),
                                                         .toughness = u32(most.toughness)});
    }

    // A partner has no rows in the table of levels, and no sword.
    static std::vector<Share> sharesOf(const RoleData& shown) {
        using namespace LIB_FORMULA;
        constexpr int topLevel = 100;
        const UserData& user = *UserData::sharedInstance();
        const RoleAttrConf_t* const top = GameData::getRoleAttrConf(topLevel, shown.roleId);
        // Only the player's own hero has a share here, and only once his swordState has reached
        // swordWorn. Otherwise the current value and the maximum both become none, and the line
        // shows dashes on both sides.
        const auto sword = [&](int level, int stars) {
            const bool rides = &shown == user.hero && user.swordState >= UserData::swordWorn;
            return rides ? pointsOf(GameData::pSwordAttrConf->getSwordAttr(level, stars)) : none;
        };
        // Each entry is a title, the current points and the most possible. The maxima are worked
        // out for topLevel or for fixed top grades, not for the role's present level.
        return {
            {"role_level_power_factor",
             pointsOf(GameData::getRoleAttrConf(shown.getLV(), shown.roleId)),
             pointsOf(top)},
            {"role_equip_power_factor",
             shown.getEquipBaseAddedFightPoint(),
             getFightPointForSeriesEquipments(2, topLevel)},
            {"role_sword_power_factor",
             sword(shown.swordLevel, shown.swordStars),
             sword(SwordAttrConf::swordCount, SwordAttrConf::maxLevel)},
            {"role_train_power_factor", shown.getTrainAddedFightPoint(), mostFromTraining(top)},
            {"role_daimond_power_factor",
             shown.getEquipmentDiamondAddedFightPoint(),
             getFightPointForAllDiamonds(15)},
            {"role_star_power_factor", shown.getStarAddedFightPoint(), getFightPointForAllStarStone(10)},
            {"role_temper_power_factor", shown.getEquipmentAttachedFightPoint(), unlimited},
        };
    }

    static Node* createNode(const Share& share) {
        const std::string dashes = "-----";
        // A current share of 0 is a real value and is printed; only negative ones turn into
        // dashes.
        const std::string current = share.current < 0 ? dashes : std::to_string(share.current);
        // The mark for unlimited is tested first, because it is below 1 as well and would
        // otherwise end as dashes. A maximum of 0 does become dashes. So 250 against unlimited
        // reads 250/∞, and 0 against 0 reads 0/-----.
        const std::string maximum = share.maximum == unlimited ? "∞"
                                    : share.maximum < 1        ? dashes
                                                               : std::to_string(share.maximum);
        Node* const row = Node::create();
        row->setContentSize({380, 30});
        addLabel(
            row, LocalLanguage::getLocalString(share.titleKey), 20, {10, 15}, Colors::gold, Anchor::left);
        // This label ends at 278 and the next begins at 280, so the slashes of all rows stand in
        // one column however long the numbers are.
        addLabel(row, current, 20, {278, 15}, Colors::white, Anchor::right);
        addLabel(row, "/" + maximum, 20, {280, 15}, Colors::grey, Anchor::left);
        return row;
    }
};

} // namespace

CCB_PANEL(CCBHeroPowerLayer)
