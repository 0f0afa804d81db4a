// Everything that can be shown, each on a stage of its own with a sample player: what the gallery draws and
// the tests open.
//
// A CCB_PANEL is among them by itself. What needs arguments, or looks empty without some, gets a sample in
// samples/:
//
//     SAMPLE(CCBItemTip) { stage.show(CCBItemTip::create())->setItem(10001); }
#pragma once

#include "Network/Commands.h"
#include "Utility/byte_array.h"
#include "engine/layer.h"

#include <map>

#define SAMPLE(name)                                                                                         \
    static void sampleOf##name(SampleStage& stage);                                                          \
    static const bool name##HasSample = SampleStage::addSample(#name, sampleOf##name);                       \
    static void sampleOf##name([[maybe_unused]] SampleStage& stage)

// What the practice server says in English, as it would say it in the player's language: names, titles and
// goods.
std::string said(const std::string& english);

// A running scene that stands in for the town: it has the menu node and the top overlay.
class SampleStage {
public:
    using Sample = std::function<void(SampleStage&)>;

    static bool addSample(const char* name, Sample sample);
    static std::map<std::string, Sample> samples(); // with the panels that have none

    SampleStage(); // loads the sample player, if that has not been done
    ~SampleStage();

    // Runs the sample, and lets it settle. Its requests get empty replies, unless it has said otherwise.
    void present(const Sample& sample);

    template <class In, class Out>
    void answer(Command<In, Out> command, const std::type_identity_t<Out>& reply) {
        byte_array_t(&(answers[command] = {})).write(reply);
    }

    template <class T> T* show(T* node) { return scene->addChild(node, panelZ); }
    static void step(double seconds);

    const Ref<Scene> scene = Scene::create();
    const Ref<Node> menuNode = Node::create();
    double settlingTime = 1; // until the picture is taken

private:
    static constexpr int panelZ = 129;

    std::map<u16, std::vector<u8>> answers;
};
