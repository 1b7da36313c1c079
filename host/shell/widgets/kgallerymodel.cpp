#include "host/shell/widgets/kgallerymodel.h"

void KGalleryAbstractModel::addElement(KGalleryModelAbstractItem* item)
{
    item->setParent(this);
    m_items.append(item);
    update();
}
