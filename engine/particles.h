// Sparks, petals, snow. They move while the node is on stage, and draw nothing from the game's chance.
//
// A particle file is a property list whose keys are the members of ParticleRecipe. A value that varies has a
// second key that ends in "Variance"; points are texts "x,y", colours "r,g,b,a" from 0 to 1, and the two
// enumerations their names.
#pragma once

#include "engine/canvas.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/texture.h"

#include <array>
#include <vector>

// Each particle gets the value, give or take up to the variance.
template <class T> struct Varying { T value{}, variance{}; };

struct ParticleRecipe {
    static constexpr float endless = -1, sameSize = -1;
    using Tint = std::array<float, 4>;

    // Those under way stay where they are in the world, go with the emitter's parent, or go with the emitter.
    enum class Positions { free, relative, grouped };

    std::string picture; // empty: a soft dot
    Blend blend = Blend::normal;
    Positions positions = Positions::free;
    int total = 100;          // at one time
    float rate = 0;           // a second; 0: total / life
    float duration = endless; // of emitting

    Varying<float> life{1};
    Varying<Point> start;
    Varying<float> speed, angle; // degrees anticlockwise from the right
    Point gravity;
    Varying<float> radialAcceleration, tangentialAcceleration;
    Varying<float> startSize{16}, endSize{sameSize};
    Varying<float> startSpin, endSpin;
    Varying<Tint> startColor{{1, 1, 1, 1}}, endColor{{1, 1, 1, 0}};

    static ParticleRecipe snow(); // across the design width, from the emitter downwards
};

class ParticleSystem : public Node {
public:
    static ParticleSystem* create(const std::string& plist); // null, and a log line, for a bad file
    static ParticleSystem* create(const ParticleRecipe& recipe);

    ParticleRecipe recipe; // a change counts for the particles to come
    bool removesWhenFinished = false;

    void stopEmitting();
    void restart();
    bool isEmitting() const;
    int particleCount() const;

protected:
    void onEnter() override;
    void draw(Canvas& canvas) override;

private:
    struct Particle {
        Point birthplace;      // where the emitter was, in the space that the particles stay in
        Point place, velocity; // from there
        float age = 0, life = 0;
        float radialAcceleration = 0, tangentialAcceleration = 0;
        float startSize = 0, endSize = 0, startSpin = 0, endSpin = 0;
        ParticleRecipe::Tint startColor{}, endColor{};
    };

    explicit ParticleSystem(const ParticleRecipe& recipe);

    void update(float seconds);
    void emit(float seconds);
    Particle newParticle(Point birthplace);
    void move(Particle& particle, float seconds) const;
    Transform toParticleSpace() const;
    void findPicture();

    std::vector<Particle> particles;
    Dice dice;
    bool emitting = true;
    float emittedFor = 0; // seconds
    float owed = 0;       // the fraction of a particle that is left over from the last frame
    Ref<SpriteFrame> frame;
    std::string frameName;
};
