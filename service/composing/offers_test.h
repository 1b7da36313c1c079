// One offer for a slide within a talk, as the studio makes it.
#pragma once

#include "service/composing/studio.h"
#include "service/matching/choice.h"
#include "service/reading/recognition.h"

#include <gtest/gtest.h>

#include <QEventLoop>

// Takes the slide from file to finished offer: reads it, chooses designs for it and lets the
// studio compose one. Where several chosen designs are wanted, the last of them wins; where none
// is, order.design stays as the caller passed it.
inline Work offerFor(const SlideFile& file, const std::function<bool(const Design&)>& isWanted, Order order = {})
{
    // Static, so that the designs are loaded once per test program; the relative path ties it to
    // the working directory.
    static Designs designs;
    static const bool isLoaded = designs.load("bin/service-data");
    EXPECT_TRUE(isLoaded);
    Painters painters;
    Studio studio(designs, painters);
    SlideContent content = readSlide(file);
    content.index = 5;
    content.count = 20;
    order.slide = file.save();
    order.pictureWidth = 160;
    for (const Design* design : chooseDesigns(designs, content, recognise(content), {}))
        if (isWanted(*design))
            order.design = design;
    Work result;
    QEventLoop loop;
    // The callback writes to locals by reference, which the waiting loop below keeps alive until
    // it has run.
    studio.compose(order, [&](const Work& work) {
        result = work;
        loop.quit();
    });
    loop.exec();
    return result;
}

inline Work arrangedAs(const QString& name, const SlideFile& file, Order order = {})
{
    order.isWanted = true;
    return offerFor(
        file, [&](const Design& design) { return design.arrangement == name; }, order);
}

inline Work tidiedInPlace(const SlideFile& file)
{
    return offerFor(file, [](const Design& design) { return design.tidies() && !design.rearranges; });
}
