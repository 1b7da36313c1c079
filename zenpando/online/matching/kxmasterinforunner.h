// Asks for the templates that a presentation was made with, and what masters they bring.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QVariantMap>

class _Presentation;
class _Slide;

class KxMasterInfoRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    using KxRunnerBase::KxRunnerBase;

    // Of all designs, or only of the slide's own. Where no template is known, `done` tells success inside the call,
    // with an empty document.
    enum class Scope { WholeDocument, OnlySlide };
    void request(const QString& entrance, _Presentation* presentation, _Slide* slide, QNetworkAccessManager* manager,
                 Scope scope);
    // Which designs the last request was about, as buildSlideDesignIndexes tells them.
    const QVariantMap& designIndexes() const { return m_indexes; }

private:
    QVariantMap m_indexes;
};
