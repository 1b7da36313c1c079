/*
 * Looks through the extension list in the shape's application properties; one entry with a true
 * p16:designElem is enough, and a missing list gives false.
 */
#include "host/document/designelements.h"

#include "host/document/shape.h"
#include "host/document/shapenode.h"

bool isDesignElement(const Shape& shape)
{
    const pugi::xml_node extensions = shapenode::applicationProperties(shape.node()).child("p:extLst");
    for (const pugi::xml_node extension : extensions.children("p:ext"))
        if (extension.child("p16:designElem").attribute("val").as_bool())
            return true;
    return false;
}
