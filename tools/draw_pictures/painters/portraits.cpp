// People as pictures: whole and moving, or from close by.
#include "painters.h"
#include "person.h"
#include "scenery.h"

using namespace palette;

void painters::figure(Canvas& canvas, const Recipe& recipe) {
    const Look look(recipe);
    const double scale = recipe.number("tall", canvas.height * 0.78) / 200;
    canvas.place({canvas.width / 2.0, canvas.height - recipe.number("floor", canvas.height * 0.04)}, scale);
    const Pose pose = Pose::during(recipe.text("action", "stand"), recipe.time(), look);
    canvas.place({pose.toppled, 0}); // whoever falls stays in the middle of the frame
    drawPerson(canvas, look, pose, 0.95 / std::sqrt(scale));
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

    Canvas person(canvas.width, canvas.height);
    const double shown = recipe.number("shows", 150), scale = box.h / shown;
    const double aboveFace = std::min(52.0, shown * 0.47);
    person.place(Point{box.w * 0.52, aboveFace * scale} - faceCentre * scale, scale);
    Pose pose = Pose::during("stand", 0.2, look);
    pose.wind = 7;
    drawPerson(person, look, pose, 0.95 / std::sqrt(scale));
    if (recipe.has("mood")) person.halo(Mood::named(recipe.text("mood")).mist.faded(0.9), 14);
    if (recipe.has("fade"))
        person.keepOnly(Path::rounded({-500, -500, 1000, 1000}),
                        Paint::flowing(faceCentre + Point{0, shown * 0.8 - aboveFace},
                                       faceCentre + Point{0, shown - aboveFace},
                                       {black, none}));
    canvas.draw(person);
    canvas.grain(0.035);
    if (recipe.text("form") == "pill") canvas.keepOnly(Path::rounded(box, box.shorter() / 2));
    if (recipe.text("form") == "round") canvas.keepOnly(Path::rounded(box, 5));
}
