#include "engine/particles.h"

#include "engine/director.h"
#include "engine/log_file.h"
#include "engine/pictures.h"
#include "engine/plist.h"
#include "engine/timers.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using Tint = ParticleRecipe::Tint;
using Positions = ParticleRecipe::Positions;

namespace {

constexpr int mostParticles = 10'000;

// Reads the values that a file has, and remembers the key of one that makes no sense.
class RecipeReader {
public:
    explicit RecipeReader(const Plist& plist) : plist(plist) {}

    std::string badKey;

    void read(const std::string& key, std::string& text) {
        if (const Plist* const entry = plist.find(key)) text = entry->text;
    }
    void read(const std::string& key, float& number) { readNumbers(key, {&number}); }
    void read(const std::string& key, Point& point) { readNumbers(key, {&point.x, &point.y}); }
    void read(const std::string& key, Tint& tint) {
        readNumbers(key, {&tint[0], &tint[1], &tint[2], &tint[3]});
    }

    void read(const std::string& key, int& count) {
        auto number = float(count);
        read(key, number);
        count = int(number);
    }

    template <class T> void read(const std::string& key, Varying<T>& varying) {
        read(key, varying.value);
        read(key + "Variance", varying.variance);
    }

    template <class Enum>
    void read(const std::string& key, Enum& choice, std::initializer_list<std::string_view> names) {
        const Plist* const entry = plist.find(key);
        if (!entry) return;
        const auto found = std::ranges::find(names, entry->text);
        if (found == names.end()) badKey = key;
        else choice = Enum(found - names.begin());
    }

private:
    void readNumbers(const std::string& key, std::initializer_list<float*> targets) {
        constexpr float largest = 1e6;
        const Plist* const entry = plist.find(key);
        if (!entry) return;
        const std::vector<float> numbers = entry->numbers();
        if (numbers.size() != targets.size() ||
            std::ranges::any_of(numbers, [](float number) { return std::abs(number) > largest; })) {
            badKey = key;
            return;
        }
        for (auto number = numbers.begin(); float* target : targets) *target = *number++;
    }

    const Plist& plist;
};

std::optional<ParticleRecipe> readRecipe(const std::string& file) {
    const auto plist = Plist::load(file);
    if (!plist) return {};

    ParticleRecipe recipe;
    RecipeReader reader(*plist);
    reader.read("picture", recipe.picture);
    reader.read("blend", recipe.blend, {"normal", "additive", "multiply"});
    reader.read("positions", recipe.positions, {"free", "relative", "grouped"});
    reader.read("total", recipe.total);
    reader.read("rate", recipe.rate);
    reader.read("duration", recipe.duration);
    reader.read("life", recipe.life);
    reader.read("start", recipe.start);
    reader.read("speed", recipe.speed);
    reader.read("angle", recipe.angle);
    reader.read("gravity", recipe.gravity);
    reader.read("radialAcceleration", recipe.radialAcceleration);
    reader.read("tangentialAcceleration", recipe.tangentialAcceleration);
    reader.read("startSize", recipe.startSize);
    reader.read("endSize", recipe.endSize);
    reader.read("startSpin", recipe.startSpin);
    reader.read("endSpin", recipe.endSpin);
    reader.read("startColor", recipe.startColor);
    reader.read("endColor", recipe.endColor);

    if (reader.badKey.empty()) return recipe;
    logFault("Particle file %s has a bad value for %s", file.c_str(), reader.badKey.c_str());
    return {};
}

SpriteFrame* softDot() {
    static SpriteFrame* const dot = [] {
        constexpr int side = 32;
        constexpr float radius = side / 2.f;
        Image image = Image::filled(side, side);
        for (int y = 0; y < side; ++y) {
            for (int x = 0; x < side; ++x) {
                const float distance =
                    Point{float(x) + 0.5f - radius, float(y) + 0.5f - radius}.length() / radius;
                const float fade = std::max(1 - distance * distance, 0.f);
                image.at(x, y) = Rgba::of(Colors::white, std::uint8_t(255 * fade * fade));
            }
        }
        return forever(SpriteFrame::create(Texture::create(std::move(image))));
    }();
    return dot;
}

float pick(Dice& dice, const Varying<float>& range) {
    return range.value + range.variance * dice.between(-1, 1);
}

Point pick(Dice& dice, const Varying<Point>& range) {
    return {pick(dice, Varying<float>{range.value.x, range.variance.x}),
            pick(dice, Varying<float>{range.value.y, range.variance.y})};
}

Tint pick(Dice& dice, const Varying<Tint>& range) {
    Tint tint;
    for (std::size_t i = 0; i < tint.size(); ++i)
        tint[i] = std::clamp(pick(dice, Varying<float>{range.value[i], range.variance[i]}), 0.f, 1.f);
    return tint;
}

Rgba mix(const Tint& from, const Tint& to, float share) {
    const auto channel = [&](int i) {
        return std::uint8_t(255 * (from[i] + (to[i] - from[i]) * share) + 0.5f);
    };
    return {channel(0), channel(1), channel(2), channel(3)};
}

Point direction(float degrees) {
    const float angle = degrees * (std::numbers::pi_v<float> / 180);
    return {std::cos(angle), std::sin(angle)};
}

std::uint32_t nextSeed() {
    static Dice seeds;
    return std::uint32_t(seeds.next());
}

} // namespace

ParticleRecipe ParticleRecipe::snow() {
    return {.total = 700,
            .rate = 10,
            .life = {45, 15},
            .start = {{}, {Director::designSize().width / 2, 0}},
            .speed = {5, 1},
            .angle = {-90, 5},
            .gravity = {0, -1},
            .radialAcceleration = {0, 1},
            .tangentialAcceleration = {0, 1},
            .startSize = {10, 5}};
}

ParticleSystem::ParticleSystem(const ParticleRecipe& recipe) : recipe(recipe), dice(nextSeed()) {
    findPicture();
}

ParticleSystem* ParticleSystem::create(const ParticleRecipe& recipe) { return new ParticleSystem(recipe); }

ParticleSystem* ParticleSystem::create(const std::string& plist) {
    const auto recipe = readRecipe(plist);
    return recipe ? create(*recipe) : nullptr;
}

void ParticleSystem::stopEmitting() { emitting = false; }

void ParticleSystem::restart() {
    particles.clear();
    emitting = true;
    emittedFor = owed = 0;
}

bool ParticleSystem::isEmitting() const { return emitting; }
int ParticleSystem::particleCount() const { return int(particles.size()); }

void ParticleSystem::onEnter() {
    Node::onEnter();
    schedule(this, &ParticleSystem::update, everyFrame());
}

void ParticleSystem::update(float seconds) {
    for (Particle& particle : particles) move(particle, seconds);
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (emitting) emit(seconds);
    if (removesWhenFinished && !emitting && particles.empty()) removeFromParent();
}

void ParticleSystem::emit(float seconds) {
    if (recipe.duration >= 0 && emittedFor + seconds >= recipe.duration) {
        // A burst that is shorter than a frame, or has no length at all, still gets one frame's particles.
        if (emittedFor > 0) seconds = std::max(recipe.duration - emittedFor, 0.f);
        emitting = false;
    }
    emittedFor += seconds;

    const int total = std::clamp(recipe.total, 0, mostParticles);
    const float rate = recipe.rate > 0 ? recipe.rate : float(total) / std::max(recipe.life.value, 0.001f);
    owed = std::min(owed + rate * seconds, float(total - particleCount()));
    if (owed < 1) return;

    const Point birthplace = toParticleSpace()(Point{});
    for (; owed >= 1; --owed) particles.push_back(newParticle(birthplace));
}

ParticleSystem::Particle ParticleSystem::newParticle(Point birthplace) {
    Particle particle{.birthplace = birthplace, .place = pick(dice, recipe.start)};
    const Point heading = direction(pick(dice, recipe.angle));
    particle.velocity = heading * pick(dice, recipe.speed);
    particle.life = std::max(pick(dice, recipe.life), 0.001f);
    particle.radialAcceleration = pick(dice, recipe.radialAcceleration);
    particle.tangentialAcceleration = pick(dice, recipe.tangentialAcceleration);
    particle.startSize = std::max(pick(dice, recipe.startSize), 0.f);
    particle.endSize = recipe.endSize.value == ParticleRecipe::sameSize
                           ? particle.startSize
                           : std::max(pick(dice, recipe.endSize), 0.f);
    particle.startSpin = pick(dice, recipe.startSpin);
    particle.endSpin = pick(dice, recipe.endSpin);
    particle.startColor = pick(dice, recipe.startColor);
    particle.endColor = pick(dice, recipe.endColor);
    return particle;
}

void ParticleSystem::move(Particle& particle, float seconds) const {
    const float distance = particle.place.length();
    const Point outwards = distance > 0 ? particle.place / distance : Point{};
    const Point around{-outwards.y, outwards.x};
    const Point acceleration =
        recipe.gravity + outwards * particle.radialAcceleration + around * particle.tangentialAcceleration;
    particle.velocity += acceleration * seconds;
    particle.place += particle.velocity * seconds;
    particle.age += seconds;
}

Transform ParticleSystem::toParticleSpace() const {
    if (recipe.positions == Positions::free) return toWorldTransform();
    return recipe.positions == Positions::relative ? toParentTransform() : Transform{};
}

void ParticleSystem::findPicture() {
    if (frame && frameName == recipe.picture) return;
    frameName = recipe.picture;
    if (SpriteFrame* const found = frameName.empty() ? softDot() : Pictures::find(frameName)) frame = found;
    if (!frame) frame = softDot();
}

void ParticleSystem::draw(Canvas& canvas) {
    findPicture();
    const Transform own = canvas.transform, fromParticleSpace = toParticleSpace().inverse();
    for (const Particle& particle : particles) {
        const float share = particle.age / particle.life;
        const float size = std::lerp(particle.startSize, particle.endSize, share);
        const Point turn = direction(-std::lerp(particle.startSpin, particle.endSpin, share));
        const Point centre = fromParticleSpace(particle.birthplace) + particle.place;
        Rgba tint = mix(particle.startColor, particle.endColor, share);
        tint.a = std::uint8_t(tint.a * opacity / 255);

        canvas.transform = own * Transform{turn.x, turn.y, -turn.y, turn.x, centre.x, centre.y};
        canvas.picture(*frame, {-size / 2, -size / 2, size, size}, {tint, recipe.blend});
    }
    canvas.transform = own;
}
