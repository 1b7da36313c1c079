// "Table": a grid for the size of a plain one, and below it a page with designed ones.
#pragma once

#include "host/shell/kxmultimodecommand.h"
#include "zenpando/web/kpomracommoncommand.h"
#include "zenpando/web/webgallery.h"

class KxPandoWideTableGalleryModel;

class KxPandoOnlineGalleryTableCommand : public KPomraCommonCommand<KxBeautifyDocumentWebGalleryCommand>,
                                         public IDataPump
{
    Q_OBJECT

public:
    KxPandoOnlineGalleryTableCommand(KMainWindow* window, QObject* parent);

    void update() override;
    KCommand* clone(KMainWindow* window, QObject* parent) override;
    QWidget* createPocketWidget(QWidget* parent) override;
    KGalleryAbstractModel* model() const override;

    // "tableSize": the cell that was clicked last. Its row, from 1, in the low 16 bits, its column in the high ones.
    // "tablePlace": a free one on the slide, for the usual one.
    HRESULT namedValue(const QString& name, QVariant& value) override;
    bool isCommandEnabled() override;

public slots:
    void onIndexClicked(int index);

protected:
    QWidget* createContentWidget(QWidget* parent) override;

private:
    KxPandoWideTableGalleryModel* m_grid;
    quint32 m_lastPackedCell = 0;
};
