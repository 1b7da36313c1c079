// Goes by the layout of slides that have nothing but placeholders, and has all others read from their picture.
#pragma once

#include "zenpando/convert/slide/iconverter.h"
#include "zenpando/document/slides/slidereference.h"

#include <QJsonDocument>

class KxRunnerBase;

namespace slide_convert
{

class KLayoutRecognizeRunner;

class CvModelConverter : public IConverter
{
    Q_OBJECT

public:
    CvModelConverter();
    ~CvModelConverter() override;

    void start(const ConvertParams& params) override;
    RootPtr buildTree(const ShapeGuids& guids) override; // the default tree when the answer can't be read

private:
    void askClassifier(const ConvertParams& params);

    SlideReference m_slide;
    std::unique_ptr<KLayoutRecognizeRunner> m_layoutRunner; // null when the classifier is asked
    QJsonDocument m_classifierAnswer;
};

} // namespace slide_convert
