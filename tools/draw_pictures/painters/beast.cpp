/*
 * Draws an animal from the side out of the pose that a person would have: the arms move the
 * forelegs. What lies farther off comes first, so that the body covers the upper ends of the far
 * legs and the near legs lie over the body. The canvas is left moved, as the last placings have no
 * scope of their own.
 */
#include "person.h"
#include "shapes.h"

void drawBeast(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth) {
    const Tints fur{look.robe, look.lining};
    // The bend is added to the upper part and taken from the lower, so the hind legs (14) and the
    // forelegs (-4) bend opposite ways.
    const auto leg = [&](Point hip, Limb limb, double bend, Colour colour) {
        const Point knee = hip + hanging(limb.upper * 1.2 + bend, 36),
                    paw = knee + hanging(limb.upper + limb.lower * 0.7 - bend, 33);
        const Point side = (knee - hip).across(), ankle = (paw - knee).across();
        Path outline = Path::through({hip + side * 12, knee + side * 5.5, paw + ankle * 4.5});
        outline.line(paw - ankle * 4.5)
            .bend(knee - side * 4, knee - side * 6)
            .bend(mix(knee, hip, 0.5) - side * 10, hip - side * 11);
        canvas.fill(outline, Paint::flowing(hip, paw, {colour.darker(0.04), colour, colour.lighter(0.3)}));
        canvas.stroke(outline, colour.darker(0.72), lineWidth);
        wash(canvas, Path::ellipse(paw + Point{2.5, -1}, 7.5, 4), colour.lighter(0.4), lineWidth);
    };

    constexpr Point middle{0, -66};
    canvas.place(middle + Point{pose.step, -pose.rise * 0.55}, 1, pose.lean - pose.toppled * 2);
    // Moving back again makes the lean turn the body about its middle instead of the origin.
    canvas.place(middle * -1);
    leg({-34, -68}, pose.farLeg, 14, look.robe.darker(0.3));
    leg({38, -68}, pose.farArm, -4, look.robe.darker(0.3));
    {
        const Canvas::Scope scope(canvas);
        canvas.place({-52, -82}, 1, 7 * wave(pose.flutter) + pose.wind * 1.5);
        drawShape(canvas, "beast:tail", fur, lineWidth);
    }
    drawShape(canvas, "beast:body", fur, lineWidth);
    leg({-42, -68}, pose.nearLeg, 14, look.robe);
    leg({26, -68}, pose.nearArm, -4, look.robe);
    // A cape without opacity means a beast without a mane.
    if (look.cape.a > 0) drawShape(canvas, "beast:mane", {look.cape}, lineWidth);

    // It keeps its eyes on its prey, however the body lies.
    canvas.place(beastFaceCentre + Point{8, 12} * pose.twist, 1, -pose.lean * 0.7 - 14 * pose.strain);
    {
        // The jaw swings open in its own scope, so the head, drawn over its hinge, does not turn
        // with it.
        const Canvas::Scope scope(canvas);
        canvas.place({3, 11}, 1, 46 * pose.strain);
        drawShape(canvas, "beast:jaw", fur, lineWidth);
    }
    drawShape(canvas, "beast:head", fur, lineWidth);
}
