// Slides of plain placeholders say by their layout what their parts are. Only a text that looks like a list is shown to
// the classifier.
#pragma once

#include <QJsonDocument>
#include <QObject>

class Shape;
class _Slide;

namespace beautify_ai_recognize
{
class KTextRecognizeRunner;
}

namespace slide_convert
{

bool isLayoutRecognizable(const _Slide& slide);
bool needsTextRecognition(Shape& shape);

class KLayoutRecognizeRunner : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // False when the slide has other things than placeholders, or an arrangement that its layout doesn't explain;
    // nothing follows then.
    bool recognize(_Slide& slide);

    int diagramShapeId() const { return m_diagramShapeId; }       // of the text that was shown; -1 without one
    QJsonObject diagramAnswer() const { return m_diagramAnswer; } // what the classifier made of it

signals:
    void identifyFinished(bool isUsable); // possibly inside the call

private:
    void askForText(Shape& shape);

    int m_diagramShapeId = -1;
    QJsonObject m_diagramAnswer;
};

} // namespace slide_convert
