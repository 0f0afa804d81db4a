// The farm with a plot in each state, and the popups that combine.

#include "Community/Control/SythesisPopup.h"
#include "tools/gallery/SampleStage.h"

// Registers the villa's reply before creating the layer, with five lands listed for a land_count
// of 6. The two popups take no reply: they are shown first and then filled through loadView with
// an item and a count.
static Node* showFarm(SampleStage& stage) {
    stage.answer(Cmd::getVilla,
                 {.land_count = 6,
                  .items = {{10060, 7}, {10061, 1}, {10063, 3}, {10068, 2}},
                  .lands = {{1, 10060, 0}, {2, 10064, 2712}, {3, 0, 0}, {4, 10063, 0}, {5, 10066, 0}}});
    return stage.show(CCBDefine::createCCBNode("FarmlandLayer"));
}

SAMPLE(FarmlandLayer) { showFarm(stage); }

SAMPLE(CCBSeedSythesisLayer) { stage.show(CCBSeedSythesisLayer::create())->loadView(10060, 7); }
SAMPLE(CCBSwordSythesisLayer) { stage.show(CCBSwordSythesisLayer::create())->loadView(21102, 2); }
