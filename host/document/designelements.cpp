#include "host/document/designelements.h"

#include "host/document/shape.h"
#include "host/document/shapetree.h"

bool isDesignElement(const Shape& shape)
{
    const pugi::xml_node extensions = shapetree::nonVisual(shape.node()).child("p:nvPr").child("p:extLst");
    for (const pugi::xml_node extension : extensions.children("p:ext"))
        if (extension.child("p16:designElem").attribute("val").as_bool())
            return true;
    return false;
}
