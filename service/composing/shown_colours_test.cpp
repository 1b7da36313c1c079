/*
 * Checks that the accent comes from a coloured headline of the slide, and from the theme when the
 * headline is black. The slide's lines are inked in memory and the page is a plain picture, so
 * nothing is painted.
 */
#include "service/composing/inks.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

TEST(ShownColours, accentsAreThoseThatThePageShows)
{
    struct Case {
        const char* paper;
        const char* headline;
        const char* accent; // the theme's only on pages that have nothing else
    };
    for (const Case& one : {Case{"#FFFFFF", "#000000", "accent1"},
                            {"#FFFFFF", "#B3672E", "#b3672e"},
                            {"#F7EEE9", "#7A5C6B", "#7a5c6b"}}) {
        const SlideFile file = sampleSlide(ShortPoints);
        SlideContent content = readSlide(file);
        for (SlideShape& shape : content.shapes)
            for (SlideLine& line : shape.lines)
                line.ink = shape.placeholder == "title" ? one.headline : "#000000";
        QImage page(320, 180, QImage::Format_RGB32);
        page.fill(QColor(one.paper));
        // The colours must be taken in before the accent is asked for. Found ones come as
        // lower-case values, as QColor names them, the theme's by name.
        Inks inks(Theme(file), file.size(), page);
        inks.takeColoursOf(content);
        EXPECT_EQ(inks.accentOn(QColor(one.paper)), one.accent);
    }
}
