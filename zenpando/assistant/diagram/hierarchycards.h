// The selected text as a hierarchy: the forms that it can have, and the one that it takes.
#pragma once

#include "zenpando/diagram/apply/aitexttosmartartdata.h"

#include <QObject>

class HierarchyCards : public QObject
{
    Q_OBJECT

public:
    using Data = std::shared_ptr<ai_text_to_smartart::AITextToSmartArtData>;
    explicit HierarchyCards(Data data);

    static int count();
    static QString picture(int index); // its address

    bool apply(int index); // in place of the former one; false for an index that is none

signals:
    void applied(bool ok);
    void unavailable(const QString& reason);

private:
    bool convert(int key);
    bool convert(_Presentation& presentation, int key);

    Data m_data;
};
