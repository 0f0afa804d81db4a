#include "engine/director.h"
#include "engine/layer.h"
#include "engine/particles.h"
#include "engine/screen.h"
#include "tests/engine/Pixels.h"
#include "tests/support/Mutations.h"
#include "tests/support/Sandbox.h"

namespace {

using Positions = ParticleRecipe::Positions;

constexpr auto sparksText = R"(<plist><dict>
  <key>blend</key><string>additive</string>
  <key>positions</key><string>grouped</string>
  <key>total</key><integer>30</integer>
  <key>duration</key><real>0.5</real>
  <key>life</key><real>0.5</real><key>lifeVariance</key><real>0.25</real>
  <key>speed</key><real>80</real>
  <key>gravity</key><string>0, -90</string>
  <key>startColor</key><string>1,0.5,0,1</string>
</dict></plist>)";

void play(double seconds) {
    for (long frames = std::lround(seconds * 60); frames > 0; --frames) Director::frame(1.0 / 60);
}

class Particles : public testing::Test {
protected:
    Particles() {
        Director::replaceScene(scene);
        Director::frame(0);
    }

    Point centreOfInk() const {
        const Point centre = inkedBox(Screen::render(scene, {200, 200})).centre();
        return {centre.x, 200 - centre.y};
    }

    Scene* const scene = Scene::create();
};

TEST_F(Particles, FileIsPlayedToItsEndWithoutTheGamesChance) {
    writeFile("sparks.plist", sparksText);
    const Weak<ParticleSystem> sparks = scene->addChild(ParticleSystem::create("sparks.plist"));
    ASSERT_TRUE(sparks);
    EXPECT_EQ(sparks->recipe.blend, Blend::additive);
    EXPECT_EQ(sparks->recipe.life.variance, 0.25f);
    EXPECT_EQ(sparks->recipe.gravity, (Point{0, -90}));
    EXPECT_EQ(sparks->recipe.startColor.value[1], 0.5f);
    sparks->removesWhenFinished = true;

    play(0.2);
    EXPECT_NEAR(sparks->particleCount(), 12, 1);
    play(0.4);
    EXPECT_FALSE(sparks->isEmitting());
    EXPECT_GT(sparks->particleCount(), 0);
    play(0.8);
    EXPECT_FALSE(sparks);
    EXPECT_EQ(Random::next(), Dice(1).next());
}

TEST_F(Particles, NeverMoreThanTheTotalAndNoneAfterStopping) {
    ParticleSystem* const system =
        scene->addChild(ParticleSystem::create(ParticleRecipe{.total = 5, .rate = 1000}));
    play(0.5);
    EXPECT_EQ(system->particleCount(), 5);
    system->stopEmitting();
    play(1);
    EXPECT_EQ(system->particleCount(), 0);
    system->restart();
    play(0.1);
    EXPECT_EQ(system->particleCount(), 5);
}

TEST_F(Particles, FlyByAngleAndGravityAndFollowWhatTheirPositionsSay) {
    const std::pair<Positions, Point> cases[] = {
        {Positions::free, {70, 70}}, {Positions::relative, {100, 70}}, {Positions::grouped, {100, 120}}};
    for (const auto& [positions, expected] : cases) {
        Node* const parent = scene->addChild(Node::create());
        ParticleSystem* const system = parent->addChild(ParticleSystem::create({.positions = positions,
                                                                                .total = 1,
                                                                                .rate = 100,
                                                                                .life = {100},
                                                                                .speed = {50},
                                                                                .angle = {90},
                                                                                .gravity = {100, 0}}));
        system->position = {20, 20};
        play(1);
        parent->position.x += 30;
        system->position.y += 50;
        EXPECT_LT((centreOfInk() - expected).length(), 3) << int(positions);
        parent->removeFromParent();
    }
}

TEST_F(Particles, DamagedFileIsOneLogLineOrPlays) {
    for (const std::string& bytes : mutations(sparksText, 400)) {
        writeFile("sparks.plist", bytes);
        LogCapture log;
        const ParticleSystem* const system = scene->addChild(ParticleSystem::create("sparks.plist"));
        ASSERT_EQ(log.take().size(), system ? 0u : 1u) << bytes;
        play(0.05);
        {
            Canvas canvas(nullptr, Rect::of(Director::designSize()), 1);
            scene->visit(canvas);
        }
        scene->removeAllChildren();
    }
}

} // namespace
