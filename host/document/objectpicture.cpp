/*
 * Replaces the picture shown for an embedded object, in one change that deals with its legacy
 * picture first and then writes a picture fill into the element that ensureObjectPicture gives.
 */
#include "host/document/objectpicture.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/drawing/fill.h"
#include "host/package/controls.h"
#include "host/package/journal.h"

#include <string_view>

HRESULT setObjectPicture(Shape& object, const drawing::PictureAtomPtr& atom)
{
    const pugi::xml_node element = object.isFree() ? pugi::xml_node() : shapenode::embeddedObject(object.node());
    // A freed object leaves a null node, whose name is empty, so it fails here too.
    if (std::string_view(element.name()) != "p:oleObj")
        return E_FAIL;
    if (!atom)
        return E_POINTER;
    return object.presentation().transactionTool().change([&] {
        package::leaveLegacyPicture(object.journal(), element);
        drawing::Fill::picture(atom).writeTo(object.journal(), *object.part(),
                                             package::ensureObjectPicture(object.journal(), element));
        return S_OK;
    });
}
