#include "person.h"
#include "shapes.h"

void drawBeast(Canvas& canvas, const Look& look, const Pose& pose, double lineWidth) {
    const Tints fur{look.robe, look.lining};
    const auto leg = [&](Point hip, Limb limb, double bend, Colour colour) {
        const Point knee = hip + hanging(limb.upper * 1.2 + bend, 36),
                    paw = knee + hanging(limb.upper + limb.lower * 0.7 - bend, 33);
        wash(canvas, Path::ellipse(paw + Point{3, -1}, 8, 4.5), look.lining, lineWidth);
        wash(canvas,
             Path::brush({mix(hip, knee, -0.3), knee, mix(knee, paw, 1.08)}, 17, 0.98),
             colour,
             lineWidth);
    };

    constexpr Point middle{0, -66};
    canvas.place(middle + Point{pose.lean * 0.6, -pose.rise * 0.55}, 1, pose.lean * 0.3 - pose.toppled * 2);
    canvas.place(middle * -1);
    leg({-34, -68}, pose.nearLeg, 14, look.robe.darker(0.3));
    leg({38, -68}, pose.farLeg, -4, look.robe.darker(0.3));
    {
        const Canvas::Scope scope(canvas);
        canvas.place({-52, -82}, 1, 7 * wave(pose.flutter) + pose.wind * 1.5);
        drawShape(canvas, "beast:tail", fur, lineWidth);
    }
    drawShape(canvas, "beast:body", fur, lineWidth);
    leg({-42, -68}, pose.farLeg, 14, look.robe);
    leg({26, -68}, pose.nearLeg, -4, look.robe);
    canvas.place(beastFaceCentre, 1, pose.lean * 0.5);
    drawShape(canvas, "beast:head", fur, lineWidth);
}
