// People as pictures: whole and moving, or from close by.
#include "painters.h"
#include "person.h"
#include "scenery.h"

using namespace palette;

void painters::figure(Canvas& canvas, const Recipe& recipe) {
    const Look look(recipe);
    // With a `body`, its middle is the middle of the picture, wherever the limbs reach.
    const double tall =
        recipe.has("body") ? recipe.numbers("body", 2)[1] : recipe.number("tall", canvas.height * 0.78);
    // A body of 120 in a picture 200 high leaves 80, so the feet stand 40 above the lower edge. A
    // `floor` in the recipe goes before that.
    const double floor =
        recipe.number("floor", recipe.has("body") ? (canvas.height - tall) / 2 : canvas.height * 0.04);
    const double scale = tall / (look.beast ? 130 : 200);
    canvas.place({canvas.width / 2.0, canvas.height - floor}, scale);
    // The width counts in the figure's own units, so dividing by the root lets the outline grow
    // more slowly than the figure: at 4 times the scale it is twice as thick.
    drawPerson(canvas, look, Pose::of(recipe, look), 0.95 / std::sqrt(scale));
}

void painters::portrait(Canvas& canvas, const Recipe& recipe) {
    const Look look(recipe);
    const Box box = canvas.box();
    if (recipe.has("mood"))
        landscape(canvas, {{{"mood", recipe.text("mood")}, {"seed", recipe.text("seed")}, {"bare", "yes"}}});
    if (recipe.has("colour")) {
        const Colour colour = recipe.colour("colour", paper);
        canvas.fill(Path::rounded(box),
                    Paint::radial(box.centre(), box.w * 0.75, {paper, mix(paper, colour, 0.45), colour}));
    }

    // The person gets a separate canvas, so that the halo and the fade follow the figure and leave
    // the backdrop alone.
    Canvas person(canvas.width, canvas.height);
    const double shown = recipe.number("shows", 150), scale = box.h / shown * (look.beast ? 0.8 : 1);
    const double aboveFace = std::min(52.0, shown * 0.47);
    const Point face = look.beast ? beastFaceCentre : faceCentre;
    // A beast is long, not tall: its head lies lower in the picture, and further to the right.
    const Point placeOfFace =
        look.beast ? box.at(shown > 100 ? 0.66 : 0.46, 0.52) : Point{box.w * 0.52, aboveFace * scale};
    person.place(placeOfFace - face * scale, scale);
    Pose pose = Pose::standing(0.2, look);
    pose.wind = 6;
    drawPerson(person, look, pose, 0.95 / std::sqrt(scale));
    if (recipe.has("mood")) person.halo(Mood::named(recipe.text("mood")).mist.faded(0.9), 14);
    // A person's face lies `aboveFace` below the upper edge, so `shown - aboveFace` below the face
    // is the lower edge, and the figure fades over the last fifth. With 150 shown that is from 68
    // to 98 below the face.
    if (recipe.has("fade"))
        person.keepOnly(Path::rounded({-500, -500, 1000, 1000}),
                        Paint::flowing(face + Point{0, shown * 0.8 - aboveFace},
                                       face + Point{0, shown - aboveFace},
                                       {black, none}));
    canvas.draw(person);
    canvas.grain(0.035);
    if (recipe.text("form") == "pill") canvas.keepOnly(Path::rounded(box, box.shorter() / 2));
    if (recipe.text("form") == "round") canvas.keepOnly(Path::rounded(box, 5));
}
