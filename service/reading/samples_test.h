// The slides of the sample talks, each as a file of its own.
#pragma once

#include "service/package/markup.h"
#include "service/package/slidefile.h"
#include "service/reading/slidecontent.h"

#include <QFile>

// Counts from 1 in the order of the slides, because sampleSlide() counts down to zero to find its
// slide.
enum SampleSlide {
    Cover = 1,
    Agenda,
    Section,
    ShortPoints,
    LongPoints,
    Nested,
    Prose,
    Photo,
    Screenshot,
    Table,
    Chart,
    Flow,
    Cards,
    End
};

// Cuts a talk down to one slide. The path is relative, so tests must run from the folder that
// holds bin.
inline SlideFile sampleSlide(int number, const QString& talk = "en-16x9")
{
    QFile source("bin/samples/talk-" + talk + ".pptx");
    source.open(QIODevice::ReadOnly);
    SlideFile file = SlideFile::open(source.readAll()).value();
    const QString presentation = file.target("", "officeDocument");
    pugi::xml_node list = file.root(presentation).child("p:sldIdLst");
    for (pugi::xml_node entry = list.first_child(), next; entry; entry = next) {
        // Fetched before the entry may be removed, as a removed node has no sibling to go on to.
        next = entry.next_sibling();
        // With 3, the count reaches zero at the third entry and is negative from then on, so just
        // that one stays.
        if (--number == 0)
            continue;
        // Needs the entry's id, hence before the entry is removed.
        file.unrelate(presentation, entry.attribute("r:id").value());
        list.remove_child(entry);
    }
    return SlideFile::open(file.save()).value();
}

// Its ground, from the top to the foot.
inline void shadeOff(const SlideFile& file, const QString& from, const QString& to)
{
    pugi::xml_node page = file.shapeTree().parent();
    // Angles are in 60000ths of a degree, so 5400000 is 90 degrees, straight down.
    appendMarkup(page, "<p:bg><p:bgPr><a:gradFill><a:gsLst><a:gs pos=\"0\">" + colorMarkup(from) +
                           "</a:gs><a:gs pos=\"100000\">" + colorMarkup(to) +
                           "</a:gs></a:gsLst><a:lin ang=\"5400000\"/></a:gradFill><a:effectLst/></p:bgPr></p:bg>");
    // The schema wants the background ahead of the shape tree.
    page.prepend_move(page.last_child());
}

// Nodes are handles into the file's markup, so this changes the file although it is passed as
// const.
inline void colourTitle(const SlideFile& file)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            for (const pugi::xml_node run : descendants(shape.node, "a:r"))
                setFill(lettersOf(run), "#1F3864");
}
