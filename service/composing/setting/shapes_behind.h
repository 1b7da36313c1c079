// What a slide's layout and master show behind its own shapes.
#pragma once

#include "service/package/markup.h"
#include "service/package/slidefile.h"

#include <utility>

// Calls `visit` with each of these shapes, and the part that it stands in.
template<class Visit>
void forEachBehind(const SlideFile& slide, Visit visit)
{
    QString above = slide.slide();
    for (const QString& page : {slide.layout(), slide.master()}) {
        if (!slide.root(std::exchange(above, page)).attribute("showMasterSp").as_bool(true))
            break;
        for (const pugi::xml_node shape : shapesIn(slide.root(page).child("p:cSld").child("p:spTree")))
            visit(shape, page);
    }
}
