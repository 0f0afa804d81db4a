/*
 * Makes changed copies of pictures, small animations and star rows, picks random numbers and
 * names, and offers box tests, file writing and instance counts. The lit, grey and masked pictures
 * share one path: derive looks for a living result under the name and kind, and otherwise creates
 * a texture whose callback changes the source's pixels. Random names come from localized lists
 * that are cut up by setVec. The derived pictures and the class counts sit in maps that last as
 * long as the program.
 */
#include "Controlls/CRUtils.h"

#include "ResourcesManager/FrameAnimation.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/pictures.h"
#include "engine/random.h"

#include <algorithm>
#include <ctime>

namespace {

// Channels at 0 stay 0, so clear pixels stay clear and black stays black. The sum is an int and is
// capped before it goes back to 8 bits: 100 becomes 150, 230 becomes 255.
void lighten(Image& image) {
    for (Rgba& pixel : image.pixels) {
        for (std::uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b, &pixel.a}) {
            if (*channel != 0) *channel = std::uint8_t(std::min(*channel + 50, 255));
        }
    }
}

// The weights 1, 6 and 3 add up to 10, so white stays 255. For example (100, 200, 50) gives (100 +
// 1200 + 150) / 10 = 145. Alpha is kept.
void makeGrey(Image& image) {
    for (Rgba& pixel : image.pixels)
        pixel.r = pixel.g = pixel.b = std::uint8_t((pixel.r + 6 * pixel.g + 3 * pixel.b) / 10);
}

// The lower half is the mask of the upper one, pixel for pixel. In a picture 4 wide and 6 high,
// half is 12, so pixel 0 is judged by pixel 12.
void applyMask(Image& image) {
    constexpr int dark = 30;
    image.height /= 2;
    const std::size_t half = std::size_t(image.width) * image.height;
    for (std::size_t at = 0; at < half; ++at) {
        const Rgba mask = image.pixels[half + at];
        // All three channels must be at 30 or below; one brighter channel keeps the pixel.
        if (mask.r <= dark && mask.g <= dark && mask.b <= dark) image.pixels[at] = {255, 255, 255, 0};
    }
    // Cuts the mask rows off, so that the pixel count matches the halved height.
    image.pixels.resize(half);
}

// All who show it share it, and its pixels are made only when it is drawn.
SpriteFrame*
derive(const std::string& name, const char* kind, void (*change)(Image&), int heightDivisor = 1) {
    static auto& derived = *new std::map<std::string, Weak<SpriteFrame>>;
    if (name.empty()) return nullptr;
    // The kind is part of the key, so the light and the grey form of one picture do not replace
    // each other.
    Weak<SpriteFrame>& shared = derived[name + kind];
    if (shared) return shared;
    if (!name.ends_with(".png") && !name.ends_with(".jpg") && !Pictures::findInSheets(name)) {
        logLine("Do not support this file: %s", name.c_str());
        return nullptr;
    }

    // The callback captures this reference by value, which keeps the source alive until its pixels
    // are needed.
    const Ref<SpriteFrame> source = Pictures::find(name);
    if (!source) return nullptr;
    // The size is fixed before the pixels exist, so the divisor must match what the change does to
    // the height. A height of 101 gives 50 here and in applyMask.
    const Size size{source->fullSize.width, float(int(source->fullSize.height) / heightDivisor)};
    shared = SpriteFrame::create(Texture::create(size, [source, change] {
        Image image = source->getImage();
        change(image);
        return image;
    }));
    return shared;
}

// An empty list gives an empty string instead of a draw from nothing.
std::string oneOf(const char* listKey) {
    std::string list = LocalLanguage::getLocalString(listKey);
    trim_blank(list);
    std::vector<std::string> names;
    CRUtils::setVec(list, names);
    return names.empty() ? "" : names[Random::below(int(names.size()))];
}

std::map<std::string, int>& classCounts() {
    static auto& counts = *new std::map<std::string, int>;
    return counts;
}

} // namespace

SpriteFrame* CRUtils::initSpriteFrameWithName(const std::string& name) {
    return name.empty() ? nullptr : Pictures::find(name);
}

SpriteFrame* CRUtils::getlightSpriteFrame(const std::string& name) { return derive(name, "light", lighten); }
SpriteFrame* CRUtils::getGraySpriteFrame(const std::string& name) { return derive(name, "gray", makeGrey); }
SpriteFrame* CRUtils::getJpgImage(const std::string& file) { return derive(file, "masked", applyMask, 2); }

Animation CRUtils::createAni(const std::string& prefix, int first, int count) {
    return FrameAnimation::build(FrameAnimation::numbered(prefix, first, count),
                                 FrameAnimation::frameTime,
                                 [](const std::string& missing) { Device::showMessageBox(missing); });
}

// The second step takes 0.01 seconds to bring back full size and opacity, so every round starts
// from the same state.
Action* CRUtils::createPulse() {
    return Act::forever(Act::sequence({Act::together({Act::scaleTo(1, 1.15f), Act::fadeTo(1, 0)}),
                                       Act::together({Act::scaleTo(0.01, 1), Act::fadeTo(0.01, 255)})}));
}

Sprite*
CRUtils::createStar(int halves, float gap, const std::string& fullImage, const std::string& halfImage) {
    Sprite* const row = Sprite::create();
    row->setPicture("onePoint.png");
    float x = 0;
    // Each full star uses up two halves: 5 leaves 3, then 1, which makes two full stars and a half
    // one. Zero or less gives an empty row.
    for (int left = halves; left > 0; left -= 2) {
        Sprite* const star = row->addChild(Sprite::create(left >= 2 ? fullImage : halfImage));
        // A star without a picture takes no room, as x moves on only after this check.
        if (!star) continue;
        star->position = {x, 0};
        x += gap + star->getContentSize().width;
    }
    return row;
}

int CRUtils::getRandomNum(int a, int b) {
    if (a == b) return a;
    // 64 bits, because the span of two distant ints does not fit an int. For 3 and 1 the span is
    // 3, and a draw of 7 gives 1 + 7 % 3 = 2.
    const std::int64_t low = std::min(a, b), high = std::max(a, b);
    return int(low + Random::next() % (high - low + 1));
}

std::string CRUtils::randomName() {
    // Drawn in a statement of its own, since the order of two calls within one sum is not fixed.
    const std::string surname = oneOf("names_surnames");
    return surname + oneOf("names_given");
}

Rect CRUtils::getSpriteRect(const Node* sprite) {
    const Size size = sprite->getContentSize();
    const Point corner = sprite->position - size.centre();
    return {corner.x, corner.y, size.width, size.height};
}

bool CRUtils::SpriteIntersects(const Node* a, const Node* b) {
    return getSpriteRect(a).intersects(getSpriteRect(b));
}

bool CRUtils::isInScreen(const Node* node, const Node* parent) {
    // Only the node's position counts, not its width. Both screen edges are inside.
    const float x = parent->toWorld(node->position).x;
    return x >= 0 && x <= Director::designSize().width;
}

void CRUtils::setVec(std::string_view text, std::vector<std::string>& pieces) {
    std::vector<std::string> found = CommonUtility::split(text, ",");
    // Drops one empty piece at the end, so "a,b," adds two pieces; empty pieces between commas
    // stay.
    if (found.back().empty()) found.pop_back();
    pieces.insert(pieces.end(), found.begin(), found.end());
}

void CRUtils::writeToReadAbleFile(const std::string& fileName, std::string_view text) {
    if (Files::staysInside(fileName)) Files::writeSafely(Files::writableFolder() + fileName, text);
}

// Multiplies before dividing, so that parts of a second survive the integer division.
std::int64_t CRUtils::getNowTime() { return std::int64_t(std::clock()) * 1'000'000 / CLOCKS_PER_SEC; }

double CRUtils::diffBySec(std::int64_t since) { return double(getNowTime() - since) / 1e6; }

void CRUtils::addClassCount(const std::string& className) {
    ++classCounts()[className];
    prinfgClassleak();
}

void CRUtils::removeClassCount(const std::string& className) {
    const bool counted = classCounts().contains(className);
    SOFT_ASSERT(counted, "不可能没有");
    // Leaves before the map's [] could create an entry at -1. An entry that falls to 0 stays and
    // is still printed.
    if (!counted) return;
    --classCounts()[className];
    prinfgClassleak();
}

void CRUtils::prinfgClassleak() {
    for (const auto& [name, count] : classCounts()) logLine("%s---%d", name.c_str(), count);
}
