// Talks that take a theme as a whole.
#pragma once

#include "zenpando/beautify/apply/memory/covers/room_below_title.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/theme/oneclick/apply/applytheme_test.h"
#include "zenpando/theme/template/slide/agenda_entries.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/text_fitting.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <QDir>

// Numbers of slides in the sample talk, counted from 1 as on() takes them.
constexpr int Cover = 1;
constexpr int Agenda = 2;
constexpr int Section = 3;
constexpr int Points = 4;

// With a cover of words alone: one with a photo keeps its own arrangement.
inline Deck talkOfWords(const QString& name = "en-16x9")
{
    Deck made = deckFrom(readFile(sampleTalk(name)));
    for (Shape* shape : made.on(Cover).shapes().range())
        if (shape->drawing().isPicture())
            shape->remove();
    return made;
}

inline QByteArray slidesOfTalk(const QVector<int>& numbers)
{
    const Deck made = talkOfWords();
    // Goes from the last slide to the first, since a removal shifts just the slides behind it.
    // Those kept are numbered anew: of {Cover, Points}, Points becomes slide 2 and its constant no
    // longer fits.
    for (int number = made.slides().count(); number > 0; --number)
        if (!numbers.contains(number))
            made.on(number).remove();
    return made.saved();
}

inline QImage photo()
{
    QImage image(96, 54, QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, qRgb(x * 2, (x / 12 + y / 9) % 2 * 200, y * 4));
    return image;
}

class ApplyTheme : public WithThemes
{
};
