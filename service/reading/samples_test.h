// The slides of the sample talks, each as a file of its own.
#pragma once

#include "service/package/markup.h"
#include "service/package/slidefile.h"
#include "service/reading/slidecontent.h"

#include <QFile>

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

inline SlideFile sampleSlide(int number, const QString& talk = "en-16x9")
{
    QFile source("bin/samples/talk-" + talk + ".pptx");
    source.open(QIODevice::ReadOnly);
    SlideFile file = SlideFile::open(source.readAll()).value();
    const QString presentation = file.target("", "officeDocument");
    pugi::xml_node list = file.root(presentation).child("p:sldIdLst");
    for (pugi::xml_node entry = list.first_child(), next; entry; entry = next) {
        next = entry.next_sibling();
        if (--number == 0)
            continue;
        file.unrelate(presentation, entry.attribute("r:id").value());
        list.remove_child(entry);
    }
    return SlideFile::open(file.save()).value();
}

inline void colourTitle(const SlideFile& file)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            for (const pugi::xml_node run : descendants(shape.node, "a:r"))
                setFill(lettersOf(run), "#1F3864");
}
