/*
 * Draws the same 2000 sprites in two ways and compares their times: through the scene graph, and
 * as one SDL_RenderGeometry call whose vertices were worked out beforehand. Each sprite is copied
 * into the bare buffers only once it has its place and rotation, so that both ways draw the same
 * thing. Both also end by reading a pixel back, which keeps the two times comparable.
 */
#include "bench/Bounds.h"
#include "engine/director.h"
#include "engine/layer.h"
#include "engine/random.h"
#include "engine/screen.h"
#include "engine/sprite.h"

#include <SDL_render.h>

namespace {

constexpr int cellsAcross = 8;
constexpr float cellSide = 16; // small, so that filling pixels does not hide what the layer itself costs

Texture* newSheet() {
    constexpr int side = cellsAcross * int(cellSide);
    return Texture::create(Image::filled(side, side, {200, 120, 40, 200}));
}

SpriteFrame* cellOf(Texture* sheet, int index) {
    // Cells run along a row, then down, and start again after 64: index 10 is column 2 in row 1,
    // so its corner is (32, 16), and index 64 is the first cell again.
    const Point corner =
        Point{float(index % cellsAcross), float(index / cellsAcross % cellsAcross)} * cellSide;
    return SpriteFrame::create(sheet, {corner.x, corner.y, cellSide, cellSide});
}

// What a program without any scene graph would hand to SDL for the same sprites.
struct BareSprites {
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;

    void add(const Sprite& sprite) {
        // The indices go first, while vertices.size() is still the number of this sprite's first
        // corner. The second sprite gets 4, 5, 6 and 4, 6, 7: two triangles that share a diagonal.
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(int(vertices.size()) + corner);
        for (const Point corner :
             {Anchor::topLeft, Anchor::topRight, Anchor::bottomRight, Anchor::bottomLeft}) {
            const Point place = sprite.toWorld(sprite.getContentSize().at(corner));
            // Anchors count y upwards but the sheet's rows run downwards, hence 1 - y. Dividing by
            // the sheet's 128 pixels gives the range from 0 to 1 that SDL expects.
            const Point source =
                sprite.getFrame()->rect.at({corner.x, 1 - corner.y}) / (cellsAcross * cellSide);
            vertices.push_back(
                {{place.x, Screen::size().height - place.y}, {255, 255, 255, 255}, {source.x, source.y}});
        }
    }
};

void drawTwoThousandSprites(benchmark::State& state) {
    if (!Screen::openOffscreen(Director::designSize())) return state.SkipWithError("no renderer");
    SDL_Renderer* const renderer = Screen::renderer();

    const Ref<Node> root = Node::create();
    Texture* const sheet = newSheet();
    BareSprites bare;
    Dice dice(1);
    for (int i = 0; i < 2000; ++i) {
        Sprite* const sprite = root->addChild(Sprite::create(cellOf(sheet, i)));
        sprite->position = Director::designSize().at({dice.between(0, 1), dice.between(0, 1)});
        sprite->rotation = dice.between(0, 360);
        bare.add(*sprite);
    }

    const Image image = sheet->getImage();
    SDL_Texture* const texture = SDL_CreateTexture(
        renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, image.width, image.height);
    SDL_UpdateTexture(texture, nullptr, image.pixels.data(), image.width * int(sizeof(Rgba)));
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);

    // Reading a pixel back waits until the driver has really drawn.
    const auto finish = [&] {
        const SDL_Rect corner{0, 0, 1, 1};
        Rgba pixel;
        SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    };
    const auto throughTheLayer = [&] {
        Screen::show(root);
        finish();
    };
    const auto inOneCall = [&] {
        SDL_RenderClear(renderer);
        SDL_RenderGeometry(renderer,
                           texture,
                           bare.vertices.data(),
                           int(bare.vertices.size()),
                           bare.indices.data(),
                           int(bare.indices.size()));
        SDL_RenderPresent(renderer);
        finish();
    };

    throughTheLayer(); // the driver compiles its shaders at the first call
    inOneCall();
    measureAgainst(state, 1.5, throughTheLayer, inOneCall);
    Screen::close();
}

} // namespace

// Wall time, because waiting for the driver would not show up as CPU time.
BENCHMARK(drawTwoThousandSprites)->Unit(benchmark::kMillisecond)->UseRealTime();
