// Works out what a diagram is to hold: the points of selected texts, the items of a diagram, or pictures. One object for
// one question, which ends once with diagramStructFinished, in a later turn. It changes nothing.
#pragma once

#include "zenpando/diagram/run/texttodiagram_values.h"
#include "zenpando/document/slides/slidereference.h"

#include "host/document/shaperange.h"

#include <QObject>

#include <memory>

class CompleteCommonDataAttachments;
class KPandoBeautifyUnit;

namespace beautify_common_data
{
class Root;
}

class KxSmartDiagramRecDataService : public QObject
{
    Q_OBJECT

public:
    explicit KxSmartDiagramRecDataService(QObject* parent = nullptr);
    ~KxSmartDiagramRecDataService() override;

    void requestRecognition(_Slide& slide, const ShapeRange& texts);
    void fetchDiagramStructure(_Slide& slide, const ShapeRange& diagram); // all its shapes
    void fetchPictureStructure(_Slide& slide, const ShapeRange& pictures);

signals:
    void diagramStructFinished(bool ok, const RecognizeData& data);

private:
    void recognizeByModel(Shape& text);
    void requestSplitText(Shape& text);
    void recognizeLocally();
    void finishLater(const RecognizeData& data);
    void sendPictures(_Slide& slide, int items);

    SlideReference m_slide;
    int m_textId = -1;
    std::unique_ptr<beautify_common_data::Root> m_root;
    std::unique_ptr<CompleteCommonDataAttachments> m_uploader; // works on the tree
};

// Those of the diagram that the shapes belong to; none for shapes of no diagram.
ShapeRange shapesOfDiagramWith(_Slide& slide, const ShapeRange& shapes);
